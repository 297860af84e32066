/*
 * Finds the way from place to place and goes it one press at a time. GoTo looks at where the game
 * stands now, deals with the first thing in the way and answers true, so that a caller can repeat
 * it until it answers false. No route is kept between calls: NextGate searches anew from the room
 * that is shown.
 */
#include "bot/walk.h"

#include <map>

#include "rules/composite_items.h"
#include "rules/rooms.h"
#include "rules/travel.h"
#include "shared/names.h"

namespace {

// "gzz_agency_desktop" leads to "zz_desktop".
std::string PlaceBehind(const std::string& gate) {
  // The first part, "gzz", loses its g; GetObjectName then drops "gzz_" and, called again,
  // "agency_".
  return GetObjectPrefix(gate).substr(1) + "_" + GetObjectName(GetObjectName(gate));
}

}  // namespace

bool Walk::IsGate(const std::string& name) { return name.starts_with('g') && !name.starts_with("gfx_"); }

std::string Walk::Here() const {
  const std::string panel = game_.hub->Get<CompositeItems>().GetCurrentInv();
  const std::string zone = game_.hub->Get<Travel>().GetCurrentSubRoom();
  // From the top down: an opened item goes before the zone, and the zone before the room.
  return !panel.empty() ? panel : !zone.empty() ? zone : game_.hub->Get<Rooms>().GetCurrent();
}

bool Walk::IsInRoom() const { return Here() == game_.hub->Get<Rooms>().GetCurrent(); }

std::vector<std::string> Walk::Gates(const std::string& place) const {
  std::vector<std::string> gates = scene().Children("obj_" + GetObjectName(place) + "_gates");
  std::erase_if(gates, [](const std::string& gate) { return !IsGate(gate); });
  return gates;
}

std::vector<std::string> Walk::OpenGates(const std::string& place) const {
  std::vector<std::string> gates = Gates(place);
  std::erase_if(gates, [this](const std::string& gate) { return !scene()[gate].input; });
  return gates;
}

// The first gate on the shortest way; "" when there is none. What has opened in other rooms is only seen
// there.
std::string Walk::NextGate(const std::string& from, const std::string& to) const {
  // The search goes outward from `from`: `reached` grows while it is walked, so nearer places come
  // first. Each place inherits the gate by which its way set out.
  std::map<std::string, std::string> first_gate;  // on the way to each place
  std::vector<std::string> reached = {from};
  for (size_t i = 0; i < reached.size(); ++i) {
    // A copy, since push_back may move the strings in `reached`.
    const std::string place = reached[i];
    for (const std::string& gate : place == from ? OpenGates(from) : Gates(place)) {
      const std::string behind = PlaceBehind(gate);
      const std::string& first = place == from ? gate : first_gate[place];
      if (behind == to) return first;
      // One can't go on from a zone.
      if (behind != from && !behind.starts_with("zz_") && first_gate.try_emplace(behind, first).second)
        reached.push_back(behind);
    }
  }
  return "";
}

void Walk::Leave() {
  const std::string here = Here();
  hand_.Press(here.starts_with("deploy_") ? "spr_int_deploy_inv_close"
                                          : "obj_int_frame_subroom_button_" + here);
}

bool Walk::GoTo(const std::string& room, const std::string& place, const std::string& gate) {
  const std::string here = Here(), target = place.empty() ? room : place;
  if (here == target) return false;
  if (!IsInRoom()) {
    // Whatever is open is closed first, even on the way to another view of the same room.
    Leave();
  } else if (here != game_.hub->Get<Travel>().GetCurrentRoom()) {
    game_.platform.messages.Send("Event_Android_BackPressed");  // from a room beside the story
  } else if (gate.starts_with("inv_") && !here.starts_with("rm_")) {
    for (const std::string& way_out : OpenGates(here)) hand_.Press(way_out);  // there the bar is hidden
  } else if (gate.starts_with("inv_")) {
    // The bot needn't walk to `room` for an item in the bar. If the bar had to move, that was this
    // call's press, and the item waits for the next.
    ShowItem(gate) || hand_.Press(gate);
  } else if (here == room) {
    hand_.Press(gate);
  } else {
    const std::string next = NextGate(here, room);
    hand_.Press(next.empty() ? "way from " + here + " to " + room : next);
  }
  return true;
}

// Answers what came of the press that moves the bar; false without a press when the item is shown
// at full scale or has no slot.
bool Walk::ShowItem(const std::string& item) {
  const std::string slot = "hub_int_inventory_" + GetObjectName(item);
  if (!scene().Exists(slot)) return false;
  const Point at = scene().FieldPosition(slot);
  if (at.y > 768) return hand_.Press("spr_int_inventory_header");  // the bar is down
  if (scene()[slot].scale_x == 1) return false;
  const bool is_before = at.x < 512;
  return hand_.Press(is_before ? "obj_int_inventory_btn_left" : "obj_int_inventory_btn_right");
}

std::vector<Walk::View> Walk::Views() const {
  std::vector<View> views;
  for (const std::string& gate : OpenGates(game_.hub->Get<Rooms>().GetCurrent()))
    if (gate.starts_with("gzz_")) views.push_back({PlaceBehind(gate), gate});
  if (!Here().starts_with("rm_")) return views;  // there is no bar in scenes and minigames
  for (const std::string& slot : scene().Children("obj_int_inventory")) {
    // What follows the last "_" of the slot names the item: "ipfolder" gives "inv_ipfolder".
    const std::string item = "inv_" + slot.substr(slot.rfind('_') + 1);
    if (scene().Exists("deploy_" + item)) views.push_back({"deploy_" + item, item});
  }
  return views;
}
