/*
 * Lets the player drag the halves of the dolls and keeps the pictures in step with the board. The
 * board alone decides whether a stand takes a half; HolderOf and PlaceOf then read from it where
 * the picture belongs, so they must be asked after the board has changed. A drop ends in a fall
 * onto the stand or a glide back, and afterwards it is settled anew which halves can be taken.
 */
#include "levels/level1/rm_guestroom/dolls.h"

#include "interface/timing.h"

namespace {

using Half = DollsBoard::Half;

constexpr double fall_time = 0.5, above_place = 40;
constexpr char shelf[] = "obj_dollhouse_mmg_shelf";  // of the upper halves

std::string Stand(int stand) { return "obj_dollhouse_mmg_doll" + std::to_string(stand); }
std::string Picture(int doll, int part) {
  return "spr_dollhouse_mmg_doll" + std::to_string(doll) + "_" + std::to_string(part);
}
std::string Picture(Half half) { return Picture(half.doll, half.part); }

template <class Do>
void ForAllHalves(Do act) {
  for (int doll = 1; doll <= DollsBoard::dolls; ++doll)
    for (int part : {1, 2}) act(Half{doll, part});
}

}  // namespace

void Dolls::Init() {
  Need(shelf);
  ForAllHalves([this](Half half) {
    OnDrag(
        Picture(half), "obj_dollhouse_transporter", [this] { Sound("audio/level1/aud_get_doll"); },
        [this, half](const ::Event& drop) { Drop(half, drop); });
  });
}

std::string Dolls::HolderOf(Half half) const {
  for (int stand = 1; stand <= DollsBoard::dolls; ++stand)
    for (const Half& standing : board_.On(stand))
      if (standing == half) return Stand(stand);
  // On no stand, so it lies aside in the free holder of its own doll.
  return Stand(half.doll) + "_free";
}

// On what stands below it.
Point Dolls::PlaceOf(Half half) const {
  for (int stand = 1; stand <= DollsBoard::dolls; ++stand) {
    const Object* base = scene.Find(Picture(stand, 3));
    // A smaller y is higher up. With a base at 0 and 20 high, top is -10; a lower half of 60 gets
    // its middle at -40 and leaves top at -70; an upper half of 50 comes to -95.
    double top = base ? base->pos_y - base->draw_height / 2 : 0;
    for (const Half& standing : board_.On(stand)) {
      const double height = scene.DrawSize(Picture(standing)).h;
      if (standing == half) return {0, top - height / 2};
      top -= height;
    }
  }
  return {};
}

void Dolls::Show() {
  ForAllHalves([this](Half half) { Put(Picture(half), HolderOf(half), PlaceOf(half)); });
  LetTopBeTaken();
}

void Dolls::LetTopBeTaken() {
  ForAllHalves([this](Half half) { scene[Picture(half)].input = board_.IsFree(half); });
}

// Onto what stands there.
void Dolls::Fall(Half half) {
  const std::string falling = Picture(half);
  const Point place = PlaceOf(half);
  // The place is measured within the holder, so the half changes holders before it is moved.
  scene.AttachInPlace(falling, HolderOf(half));
  scene.Animate(falling, pos_xy,
                {{fall_time / 2, Ease::smooth, place.x, place.y - above_place},
                 {fall_time, Ease::accelerate, place.x, place.y}});
}

// For joy, where it is whole.
void Dolls::Hop(int doll) {
  for (int part : {1, 2, 3}) Shine(Picture(doll, part));
  for (const Half half : {Half{doll, 1}, Half{doll, 2}}) {
    const auto [x, y] = PlaceOf(half);
    scene.Animate(Picture(half), pos_xy,
                  {{0.14, Ease::decelerate, x, y - 16},
                   {0.28, Ease::accelerate, x, y},
                   {0.38, Ease::decelerate, x, y - 7},
                   {0.48, Ease::accelerate, x, y}});
  }
}

void Dolls::Drop(Half half, const ::Event& drop) {
  Sound("audio/level1/aud_drop_doll");
  bool is_taken = false;
  // Move changes the board, so it is asked only for a stand under the drop, and the first success
  // ends the search.
  for (int stand = 1; stand <= DollsBoard::dolls && !is_taken; ++stand)
    is_taken = IsDroppedOn(drop, Stand(stand)) && board_.Move(half, stand);
  if (is_taken) {
    Fall(half);
    HoldFor(fall_time);
    // The hop waits for the fall to end, as both animate the same position.
    if (board_.IsWhole(half.doll))
      Get<Timing>().DelayFunc(fall_time, [this, doll = half.doll] { Hop(doll); });
  } else {
    // A lower half is not laid aside; it glides back to the stand it came from.
    if (IsDroppedOn(drop, shelf)) board_.LayAside(half);
    Glide(Picture(half), HolderOf(half), PlaceOf(half));
  }
  LetTopBeTaken();
  Moved(fall_time);
}
