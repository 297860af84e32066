// How the bot gets from place to place: through the gates that are open on the screen.
#pragma once

#include <string>
#include <vector>

#include "bot/hand.h"
#include "rules/application.h"
#include "shared/hub.h"

class Walk {
 public:
  Walk(Application& game, Hand& hand) : game_(game), hand_(hand) {}

  static bool IsGate(const std::string& name);
  // An opened item ("deploy_inv_ipfolder"), a zone, or the room.
  std::string Here() const;
  bool IsInRoom() const;  // and nothing lies over it

  // One press on the way. `gate` leads into the place from its room: a gate, or the item in the bar. True:
  // that was needed; the bot has come nearer.
  bool GoTo(const std::string& room, const std::string& place = "", const std::string& gate = "");
  void Leave();  // what lies over the room
  // Moves the bar until the item is among those that it shows.
  bool ShowItem(const std::string& item);

  // The zones of the room, and the items in the bar that can be opened.
  struct View {
    std::string place, gate;
  };
  std::vector<View> Views() const;

 private:
  Scene& scene() const { return game_.platform.scene(); }
  std::vector<std::string> Gates(const std::string& place) const;
  std::vector<std::string> OpenGates(const std::string& place) const;
  std::string NextGate(const std::string& from, const std::string& to) const;

  Application& game_;
  Hand& hand_;
};
