/*
 * Lets the player push the slats by hand. A press notes where the slat is gripped and starts a
 * drag of one shared object; each drag event then pushes the slat on the board and draws it where
 * the board allows. held_ is the slat in hand, 0 for none.
 */
#include "levels/level3/rm_docks/slats.h"

namespace {

constexpr char slats[] = "obj_gardencart_items", bolt[] = "spr_gardencart_mmg_fastener";
constexpr char dragged_slat[] =
    "obj_gardencart_drag";  // is dragged in place of a slat, which has its own way

std::string Slat(int slat) { return "spr_gardencart_item_" + std::to_string(slat); }

}  // namespace

void Slats::Init() {
  for (const char* needed : {slats, bolt, dragged_slat}) Need(needed);
  for (int slat = 1; slat <= SlatsBoard::slats; ++slat) OnPress(Slat(slat), [this, slat] { Grab(slat); });
  scene[dragged_slat].event_drag = [this] { Follow(); };
  scene[dragged_slat].event_drop = [this] {
    held_ = 0;
    Moved(0);
  };
}

void Slats::Show() {
  for (int slat = 1; slat <= SlatsBoard::slats; ++slat) Put(Slat(slat), slats, board_.PlaceOf(slat));
}

Point Slats::Pointer() const {
  const Object* frame = scene.Find(slats);
  return frame ? scene.FieldMatrix(*frame).Unmap(platform.input().Position()) : Point();
}

void Slats::Grab(int slat) {
  const Point pointer = Pointer(), middle = board_.PlaceOf(slat);
  held_ = slat;
  grip_ = {pointer.x - middle.x, pointer.y - middle.y};
  Sound("audio/level3/aud_clk_block");
  platform.input().StartDrag(dragged_slat);
}

// As far as the hand is, however quick. Against another slat or the frame it slips out of it.
void Slats::Follow() {
  if (!held_) return;
  const Point pointer = Pointer();
  Point before;
  bool is_free = true;
  // A push goes 3 at most, so a pointer 10 away takes steps of 3, 3, 3 and 1. It ends when the
  // slat stays put or is stopped.
  do {
    before = board_.PlaceOf(held_);
    is_free = board_.Push(held_, {pointer.x - grip_.x - before.x, pointer.y - grip_.y - before.y});
  } while (is_free && board_.PlaceOf(held_) != before);
  Put(Slat(held_), slats, board_.PlaceOf(held_));
  if (is_free) return;
  // Cleared first, so that later drag events do nothing until the next press.
  held_ = 0;
  Sound("audio/level3/aud_occlusion");
  platform.input().EndDrag();
}

void Slats::GoOn(double seconds) {
  if (!board_.IsSolved()) return;
  const double drawn_out = -scene[bolt].pos_x;
  // The bolt at x ends at -x. The hold lives in the callback and so lasts until then.
  scene.Animate(bolt, &Properties::pos_x, {{2, Ease::smooth, drawn_out}},
                [=, this, held = Get<int_lock>().Hold()] { PuzzleModule::GoOn(seconds); });
}
