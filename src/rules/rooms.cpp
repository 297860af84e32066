/*
 * Moves the player from one room to another, through black or by fading the new room in over the
 * old. Both ways take input away in Switch, put the new room up in Show, put the old one back in
 * Leave, and end in Revealed, which gives input back and calls at_rest. The places are told in
 * step: PreClose for the old, PreOpen and Open for the new, with Close once the old one is out of
 * sight.
 */
#include "rules/rooms.h"

#include "interface/interface.h"
#include "rules/notes.h"
#include "rules/zones.h"
#include "shared/place.h"

namespace {

constexpr char room_black[] = "spr_room_black_screen";
constexpr double room_black_time = 0.25;

}  // namespace

void Rooms::Define(const std::string& name) { scene.Attach(name, "room_hub"); }

Place* Rooms::GetPlace() const { return hub.Find<Place>(current_); }

void Rooms::SetCurrentRoomActive(bool flag) {
  if (!current_.empty()) scene[current_].active = flag;
}

void Rooms::SetCurrentRoomInput(bool flag) {
  if (!current_.empty()) scene[current_].input = flag;
}

void Rooms::PlaceBlackScreen(double alp) {
  scene.Attach(room_black, "zt_level_internal");
  Object& black = scene[room_black];
  black.pos_x = 512;
  black.pos_y = 384;
  black.scale_x = 21.3438;
  black.scale_y = 12;
  black.active = black.visible = true;
  black.alp = alp;
}

void Rooms::Switch(const std::string& newroom) {
  Get<Interface>().InterfaceSetInput(false);
  scene["zt_level_internal"].input = false;  // an open zone may stay until the player comes back
  // Fading over needs an old room to lie below, and it must be another than the new one.
  const bool comes_out = fading_over.contains(newroom) && !current_.empty() && current_ != newroom;
  if (comes_out && !Get<Zones>().IsWaiting()) return FadeOver(newroom);  // open zones would lie over both
  PlaceBlackScreen(0);
  // With no room yet there is nothing to darken or close, so the black is set up at once.
  if (current_.empty()) return Covered(newroom);
  if (Place* place = GetPlace()) place->PreClose();
  SetCurrentRoomInput(false);
  SetCurrentRoomActive(false);
  scene.Animate(room_black, &Properties::alp, {{room_black_time, Ease::linear, 1}},
                [this, newroom] { Covered(newroom); });
}

void Rooms::Covered(const std::string& newroom) {
  // Still the old room: Show changes current_ only afterwards.
  if (!current_.empty()) Leave(current_);
  Show(newroom, 1);
  // Placed again after Show has attached the room to the same parent, so that the black lies over
  // it.
  PlaceBlackScreen(1);
  scene.Animate(room_black, &Properties::alp, {{room_black_time, Ease::linear, 0}}, [this] { Revealed(); });
}

// The old room stays below until the new one hides it.
void Rooms::FadeOver(const std::string& newroom) {
  // Kept by name, as Show overwrites current_ long before the fade ends and Leave needs it.
  const std::string old = current_;
  if (Place* place = GetPlace()) place->PreClose();
  SetCurrentRoomInput(false);
  Show(newroom, 0);
  // Takes 0.5 seconds, as long as the two halves of 0.25 through black.
  scene.Animate(newroom, &Properties::alp, {{0, Ease::linear, 0}, {2 * room_black_time, Ease::linear, 1}},
                [this, old] {
                  Leave(old);
                  Revealed();
                });
}

// Returns the room to the hub and closes a note left open in it, without animation.
void Rooms::Leave(const std::string& left) {
  if (Place* place = hub.Find<Place>(left)) place->Close();
  Define(left);
  Get<Notes>().CloseAtOnce();
  // Undoes the pause from Switch, so the room isn't still halted when it is next used.
  scene[left].active = true;
}

void Rooms::Show(const std::string& newroom, double alp) {
  // Comes first, since GetPlace, and with it the zoom and the map, go by current_.
  current_ = newroom;
  OfferZoom();
  Get<Interface>().OfferMap(!GetPlace() || GetPlace()->has_map);
  scene.Attach(newroom, "zt_level_internal");
  Get<Zones>().RoomShown(newroom);
  if (Place* place = hub.Find<Place>(newroom)) place->PreOpen();
  Object& shown = scene[newroom];
  // No presses until Revealed, even if the room is already moving.
  shown.input = false;
  shown.active = alp == 0;  // a room that comes out of another one moves already
  shown.visible = true;
  shown.alp = alp;
}

void Rooms::OfferZoom() {
  const std::string object = GetPlace() ? GetPlace()->enlarged : "";
  platform.messages.Send("Command_Level_SetZoom", {{"zoom", !object.empty()}, {"object", object}});
}

void Rooms::Revealed() {
  // With zones still open, the room itself stays without input and movement, while the level above
  // it gets its input back.
  const bool rests = !Get<Zones>().GetOpen().empty();  // below the zones that were open when it was left
  SetCurrentRoomInput(!rests);
  if (Place* place = GetPlace()) place->Open();
  Get<Interface>().InterfaceSetInput(true);
  scene["zt_level_internal"].input = true;
  SetCurrentRoomActive(!rests);
  scene[room_black].active = scene[room_black].visible = false;
  Define(room_black);
  // Last of all, when input is back and the black screen is put away.
  at_rest();
}
