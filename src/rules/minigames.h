// The minigame that the player is at: a place of its own ("mg_..."), or a puzzle in a zone or in a composite
// item. How its board stands lies in the record of its win.
#pragma once

#include <string>

#include "shared/place.h"

class Minigame : public Place {
 public:
  using Place::Place;

  virtual void Leave() {}  // the player has gone, be it to the menu
  virtual void Skip() {}
  virtual void Reset() {}                               // the player wants it back as it began
  virtual void ChangeDifficulty(int /*difficulty*/) {}  // 0: easy, 1: hard
  // How it stands, if its explanation depends on that: "two" makes it "ifo_<name>_two".
  virtual std::string GetInfo() const { return ""; }
  std::string explained_as;  // "ifo_<that>"; "": by the minigame's name
};

class Minigames : public Module {
 public:
  using Module::Module;

  // When the minigame comes on the screen and is not won. Without a name it is the place itself. A hard one
  // can let the player wait longer until it may be skipped. True the first time.
  bool MiniGameShow(Minigame& shown, const std::string& name = "", bool has_difficulty = false,
                    bool has_long_wait = false);
  void UpdateInfoText();  // its explanation, when it stands otherwise
  // When the minigame is left, and when it is won, before its win is marked. False when it was not running.
  bool MiniGameHide(const std::string& name = "");

  void Leave();  // whatever is shown

  // The player's buttons. False when nothing runs here that could be skipped.
  bool Skip();
  void Reset();
  void ChangeDifficulty();

  void Measure() override { SaveSkip(); }

  std::string Win() const { return "win_" + current_mg; }  // the event
  std::string current_mg;                                  // its name without "mg_"; "" outside

 private:
  std::string NameOf(const std::string& name) const;
  std::string Explanation() const;
  void SaveSkip();

  Minigame* shown_ = nullptr;  // the last one
};
