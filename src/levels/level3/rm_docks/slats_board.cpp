/*
 * Keeps the places of the slats and judges their moves. Push tries a small step along a slat's own
 * way and takes it back when Lies finds the frame or another slat there. The puzzle is solved when
 * no slat reaches into the bolt's strip, and a saved layout must pass the same test as a push.
 */
#include "levels/level3/rm_docks/slats_board.h"

#include <algorithm>

namespace {

constexpr Size slat_sizes[SlatsBoard::slats] = {{54, 174}, {54, 174}, {54, 114}, {54, 174},
                                                {54, 114}, {114, 54}, {114, 54}, {114, 54}};
constexpr Rect frame{-180, -180, 360, 360}, way_of_bolt{-170, -50, 340, 40};
constexpr double longest_step = 3;
constexpr double ahead = 1.1;  // a slat stops before it touches

bool IsUpright(int slat) { return slat_sizes[slat - 1].h > slat_sizes[slat - 1].w; }

Rect AreaOf(int slat, Point at) {
  const Size size = slat_sizes[slat - 1];
  return {at.x - size.w / 2, at.y - size.h / 2, size.w, size.h};
}

bool Touch(const Rect& a, const Rect& b) { return Overlap(a, {}, b, {}); }

}  // namespace

bool SlatsBoard::Lies(int slat, Point at) const {
  const Rect area = AreaOf(slat, at);
  if (area.x < frame.x || area.y < frame.y || area.x + area.w > frame.x + frame.w ||
      area.y + area.h > frame.y + frame.h)
    return false;
  for (int other = 1; other <= slats; ++other)
    if (other != slat && Touch(area, AreaOf(other, PlaceOf(other)))) return false;
  return true;
}

bool SlatsBoard::Push(int slat, Point by) {
  double& moved = IsUpright(slat) ? places_[size_t(slat) - 1].y : places_[size_t(slat) - 1].x;
  // Steps this short cannot carry a slat over another, however far the hand has jumped.
  const double from = moved, step = std::clamp(IsUpright(slat) ? by.y : by.x, -longest_step, longest_step);
  // A step of 3 is tested at 3.3 but taken as 3, which leaves a gap of at least 0.3.
  moved = from + step * ahead;
  const bool is_free = Lies(slat, PlaceOf(slat));
  moved = is_free ? from + step : from;
  return is_free;
}

bool SlatsBoard::IsSolved() const {
  for (int slat = 1; slat <= slats; ++slat)
    if (Touch(AreaOf(slat, PlaceOf(slat)), way_of_bolt)) return false;
  return true;
}

void SlatsBoard::Solve() {
  places_ = {{{90, 90}, {-30, 90}, {30, 60}, {150, 90}, {-90, -120}, {0, -150}, {0, -90}, {-120, 90}}};
}

void SlatsBoard::Save(nlohmann::json& record) const {
  nlohmann::json& items = record["items"] = nlohmann::json::array();
  for (const Point& place : places_) items.push_back({place.x, place.y});
}

void SlatsBoard::Load(const nlohmann::json& record) {
  // Each return below leaves the starting layout, not a half-read one.
  Reset();
  const auto items = SavedField<std::vector<std::array<double, 2>>>(record, "items");
  if (!items || items->size() != slats) return;
  SlatsBoard saved;
  for (int slat = 1; slat <= slats; ++slat) {
    const auto [x, y] = (*items)[size_t(slat) - 1];
    const Point start = PlaceOf(slat);
    // Push never writes this coordinate, so it can be compared exactly.
    if (IsUpright(slat) ? x != start.x : y != start.y) return;  // nothing moves it there
    saved.places_[size_t(slat) - 1] = {x, y};
  }
  // Lies looks at the other slats, so it has to wait until all are placed.
  for (int slat = 1; slat <= slats; ++slat)
    if (!saved.Lies(slat, saved.PlaceOf(slat))) return;
  *this = saved;
}
