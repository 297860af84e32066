/*
 * Lets the scraps of the page be dragged to their places and glued there. Init notes where each
 * scrap lies before anything moves it; a scrap that misses its place glides back to that spot. A
 * glued one takes no more input.
 */
#include "levels/levelext/rm_basement/torn_page.h"

namespace {

constexpr char scraps[] = "obj_mmgoldnewspapers_objects";
constexpr double glue_time = 0.5;

std::string Piece(int piece) { return "spr_mmgoldnewspapers_obj" + std::to_string(piece); }
std::string PlaceOf(int piece) { return "obj_mmgoldnewspapers_targ" + std::to_string(piece); }

}  // namespace

void TornPage::Init() {
  for (int piece = 1; piece <= TornPageBoard::pieces; ++piece) {
    Need(PlaceOf(piece));
    homes_[piece] = SpotOf(Piece(piece));
    OnDrag(
        Piece(piece), scraps, [this] { Sound("aud_get_bit_of_paper"); },
        [this, piece](const ::Event& drop) { Drop(piece, drop); });
  }
}

Point TornPage::SpotOf(const std::string& object) const {
  const Object* found = scene.Find(object);
  // An object that is not found gives a default point instead of a failure.
  return found ? Point{found->pos_x, found->pos_y} : Point();
}

void TornPage::Show() {
  for (int piece = 1; piece <= TornPageBoard::pieces; ++piece) {
    const bool is_glued = board_.IsGlued(piece);
    Put(Piece(piece), scraps, is_glued ? SpotOf(PlaceOf(piece)) : homes_[piece]);
    // One assignment sets both: a loose scrap gets pos_z 1 and takes input, a glued one gets 0 and
    // takes none.
    scene[Piece(piece)].pos_z = scene[Piece(piece)].input = !is_glued;
  }
}

void TornPage::Drop(int piece, const ::Event& drop) {
  if (!IsDroppedOn(drop, PlaceOf(piece))) return Glide(Piece(piece), scraps, homes_[piece]);
  Sound("aud_gluing");
  board_.Glue(piece);
  // Shut off before the glide begins, so that the scrap cannot be picked up again on its way.
  scene[Piece(piece)].pos_z = scene[Piece(piece)].input = false;
  Glide(Piece(piece), scraps, SpotOf(PlaceOf(piece)), glue_time);
  Moved(glue_time);
}
