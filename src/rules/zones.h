// The zoom zones that lie open over the room, one on the other.
#pragma once

#include <map>
#include <optional>

#include "shared/hub.h"

// How a zoom zone opens; what is not given is worked out.
struct ZoneOpening {
  std::string frame = "over_frame";        // "under_frame", "not_frame", "lock"
  std::optional<Point> zz_position_start;  // where the zoom begins and ends: the pointer
  std::optional<Point> zz_position_show;   // where the open zone's centre stands: a little above the middle
  std::optional<Point> button_position;    // of the close button, from the zone's centre
};

// What a zone does at its moments, when it does anything by itself. Its room hears of them in any case.
struct ZoneTable {
  Action PreOpen, Open, PreClose, Close;
};

class Zones : public Module {
 public:
  using Module::Module;

  // `leave`: the player presses what leads out of a zone. `at_rest`: none moves any more.
  void Init(const Action& leave, const Action& at_rest);
  ZoneTable& Define(const std::string& name) { return tables_[name] = {}; }

  std::map<std::string, ZoneOpening> usual_opening;  // by zone

  // Only while no zone moves.
  void Open(const std::string& subroom_name, const ZoneOpening& opening);
  void Close();  // the top zone
  void CloseAll();
  // The one on top goes by itself. For a moment longer a press on its cross is meant for it, and not for what
  // lay behind that.
  void KeepCross();

  bool IsWaiting() const { return is_waiting_; }  // for the player, who looks into another place
  std::vector<std::string> GetOpen() const;       // bottom first, without those that close
  std::string Top() const;  // also one that closes, until it is gone; "" when there is none
  bool IsAnim() const;      // a zone zooms in or out

  // While the player only looks into another room, the zones wait as they are.
  void RoomShown(const std::string& room);
  // Who goes on from there to a third room has left them.
  void LeaveWaiting(const std::string& next_room);

 private:
  enum class State { opening, open, closing };

  struct OpenZone {
    std::string name;
    Point start;  // where it zooms out of and back to
    State state = State::opening;
  };

  void Run(const std::string& zone, Action ZoneTable::* operation);
  void ZoomIn(const std::string& name, Point start, Point show);
  void Leave(const std::string& name);
  void ZoomOut(OpenZone& zone);
  void Opened(const std::string& name);
  void Closed(const std::string& name);
  void LockWhileMoving();
  void SetLayer(bool on);
  void Rest();

  Action leave_, at_rest_;
  std::vector<OpenZone> zones_;  // bottom first
  std::string room_;             // that they were opened in
  bool is_waiting_ = false;
  std::shared_ptr<void> lock_;
  std::optional<Point> late_press_;  // in the room, while the zone over it closes
  std::map<std::string, ZoneTable> tables_;
};
