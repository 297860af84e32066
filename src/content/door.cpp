/*
 * Makes a gate that takes the player to another room or to a hidden-object scene, and ties its
 * coming and going to events. A scene's gate goes when the scene is won; a room's gate goes with
 * the event that closes it, if one is named. Only doors between rooms are entered in MapRooms, but
 * Check hears of both kinds.
 */
#include "content/door.h"

#include "content/check.h"
#include "content/story_room.h"
#include "rules/map_rooms.h"
#include "rules/travel.h"
#include "shared/names.h"

namespace {

class DoorFact : public Fact {
 public:
  DoorFact(StoryPlace& place, const DoorRecord& record) : Fact(place), record_(record) {}

  void Make() override {
    const std::string to = record_.to;
    const bool is_scene = to.starts_with("ho_");
    // "hall" becomes "rm_hall", while "ho_howeapon" stays as it is.
    const std::string target = is_scene ? to : "rm_" + to;
    const std::string gate = GateTo(place.name, target);
    place.props.Need(Kind::sprite, gate, "gate", target);
    place.props.PressGate(
        gate, CURSOR_HAND, [this, target] { place.Get<Travel>().GotoRoom(target); }, target);
    if (place.platform.config.Flag("phone.notch")) ReachAboveBar(place.scene[gate]);
    const std::vector<std::string> opened_by(record_.opened_by.begin(), record_.opened_by.end());
    const std::string closed_by = record_.closed_by;
    place.Get<Check>().Leads({place.name, target, opened_by, closed_by});
    if (!opened_by.empty()) place.outcomes.ChangeAfter(opened_by, "", {gate});
    if (is_scene) return place.outcomes.ChangeAfter({"win_" + GetObjectName(target)}, "", {gate}, Delete);
    if (!closed_by.empty()) place.outcomes.ChangeAfter({closed_by}, "", {gate}, Delete);
    place.Get<MapRooms>().AddDoor({place.Own(), to, opened_by, closed_by});
    if (!opened_by.empty() && !record_.leads_back) place.outcomes.LeadsTo(target, opened_by, gate);
  }

 private:
  // One at the lower edge, of which the raised bar leaves little to be pressed.
  void ReachAboveBar(Object& gate) const {
    constexpr double bar = 660, higher = 20;
    Rect area = place.scene.PressRect(gate).value_or(Rect());
    // The area is relative to the gate. With pos_y 600, y -40 and height 120 it ends at 680, past
    // 660, so it becomes y -60 and height 140: 20 higher at the top, with the lower edge still at
    // 680.
    if (gate.pos_y + area.y + area.h < bar) return;
    area.y -= higher;
    area.h += higher;
    gate.inputrect = area;
  }

  const DoorRecord record_;
};

}  // namespace

void StoryRoom::door(const DoorRecord& record) { Add<DoorFact>(record); }
