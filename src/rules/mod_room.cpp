/*
 * Changes the room on the screen in one of two ways. Switch normally darkens the old room, lets
 * Covered exchange it for the new one under the black screen, and lightens again; rooms in
 * fading_over come out of the old one by FadeOver instead. Both ways end in Revealed, which gives
 * back the input that Switch took. Under the black screen the old place gets Close before the new
 * one gets PreOpen, but in a fade the old one closes only when the new one is fully there.
 */
#include "rules/mod_room.h"

#include "interface/mod_interface.h"
#include "rules/mod_subroom.h"
#include "rules/notes.h"
#include "rules/travel.h"
#include "shared/place.h"

namespace {

constexpr char room_black[] = "spr_room_black_screen";
constexpr double room_black_time = 0.25;

}  // namespace

void room::Define(const std::string& name) { scene.Attach(name, "room_hub"); }

Place* room::GetPlace() const { return hub.Find<Place>(current_); }

void room::SetCurrentRoomActive(bool flag) {
  if (!current_.empty()) scene[current_].active = flag;
}

void room::SetCurrentRoomInput(bool flag) {
  if (!current_.empty()) scene[current_].input = flag;
}

void room::PlaceBlackScreen(double alp) {
  scene.Attach(room_black, "zt_level_internal");
  Object& black = scene[room_black];
  black.pos_x = 512;
  black.pos_y = 384;
  black.scale_x = 21.3438;
  black.scale_y = 12;
  black.active = black.visible = true;
  black.alp = alp;
}

void room::Switch(const std::string& newroom) {
  Get<interface>().InterfaceSetInput(false);
  scene["zt_level_internal"].input = false;  // an open zone may stay until the player comes back
  const bool comes_out = fading_over.contains(newroom) && !current_.empty() && current_ != newroom;
  if (comes_out && !Get<subroom>().IsWaiting()) return FadeOver(newroom);  // open zones would lie over both
  PlaceBlackScreen(0);
  // Without an old room there is nothing to darken, and Covered sets the screen to full black
  // itself.
  if (current_.empty()) return Covered(newroom);
  if (Place* place = GetPlace()) place->PreClose();
  SetCurrentRoomInput(false);
  SetCurrentRoomActive(false);
  scene.Animate(room_black, &Properties::alp, {{room_black_time, Ease::linear, 1}},
                [this, newroom] { Covered(newroom); });
}

void room::Covered(const std::string& newroom) {
  if (!current_.empty()) Leave(current_);
  Show(newroom, 1);
  PlaceBlackScreen(1);
  scene.Animate(room_black, &Properties::alp, {{room_black_time, Ease::linear, 0}}, [this] { Revealed(); });
}

// The old room stays below until the new one hides it.
void room::FadeOver(const std::string& newroom) {
  // Kept because Show overwrites current_, and the old room is left only when the fade is over.
  const std::string old = current_;
  if (Place* place = GetPlace()) place->PreClose();
  SetCurrentRoomInput(false);
  Show(newroom, 0);
  scene.Animate(newroom, &Properties::alp, {{0, Ease::linear, 0}, {2 * room_black_time, Ease::linear, 1}},
                [this, old] {
                  Leave(old);
                  Revealed();
                });
}

void room::Leave(const std::string& left) {
  if (Place* place = hub.Find<Place>(left)) place->Close();
  Define(left);
  Get<Notes>().CloseAtOnce();
  // Switch may have turned it off for the dark; it is put away active again.
  scene[left].active = true;
}

void room::Show(const std::string& newroom, double alp) {
  current_ = newroom;
  // Reads the place of current_, so that must be the new room by now.
  OfferZoom();
  Get<interface>().OfferMap(!GetPlace() || GetPlace()->has_map);
  scene.Attach(newroom, "zt_level_internal");
  Get<subroom>().RoomShown(newroom);
  if (Place* place = hub.Find<Place>(newroom)) place->PreOpen();
  Object& shown = scene[newroom];
  shown.input = false;
  shown.active = alp == 0;  // a room that comes out of another one moves already
  shown.visible = true;
  shown.alp = alp;
}

void room::OfferZoom() {
  const std::string object = GetPlace() ? GetPlace()->enlarged : "";
  platform.messages.Send("Command_Level_SetZoom", {{"zoom", !object.empty()}, {"object", object}});
}

void room::Revealed() {
  const bool rests = !Get<subroom>().GetOpen().empty();  // below the zones that were open when it was left
  // A room below an open zone stays inactive and without input, though the level as a whole takes
  // input again.
  SetCurrentRoomInput(!rests);
  if (Place* place = GetPlace()) place->Open();
  Get<interface>().InterfaceSetInput(true);
  scene["zt_level_internal"].input = true;
  SetCurrentRoomActive(!rests);
  scene[room_black].active = scene[room_black].visible = false;
  Define(room_black);
  Get<Travel>().RoomSwitched();
}
