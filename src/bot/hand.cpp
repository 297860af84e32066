/*
 * Turns a name or a point into pointer input, at a spot where the input really reaches the object.
 * The reason for a failure, or the deed that was done, stays in `obstacle_` for whoever has to
 * explain why nothing moved. A drag has two halves: Drag presses and moves, Drop aims again and
 * releases, and `dropping_on_` is filled in between.
 */
#include "bot/hand.h"

#include <cstdio>

namespace {

std::optional<Point> ReadPoint(const std::string& text) {
  Point at;
  int end = 0;
  // The whole text must be read: "300,200" ends at 7, its length, while "300,200x" also ends at 7
  // but has 8 characters and is taken for a name.
  const bool is_point =
      std::sscanf(text.c_str(), "%lf,%lf%n", &at.x, &at.y, &end) == 2 && size_t(end) == text.size();
  return is_point ? std::optional(at) : std::nullopt;
}

}  // namespace

// Where a press really reaches the object: in its middle, or wherever nothing lies over it.
std::optional<Point> Hand::PointOn(const std::string& name) {
  const Rect screen = platform_.VisibleField();
  if (const auto at = ReadPoint(name)) {
    if (screen.Contains(*at)) return at;
    obstacle_ = name + " lies outside the screen";
    return {};
  }
  const Object* object = platform_.scene().Find(name);
  const std::optional<Rect> area = object ? platform_.scene().PressRect(*object) : std::nullopt;
  if (!area) {
    obstacle_ = object         ? name + " takes no press"
                : name.empty() ? "nothing can be pressed for it"
                               : "there is no " + name;
    return {};
  }
  const Matrix matrix = platform_.scene().FieldMatrix(*object);
  std::string above;
  constexpr int fineness = 9;
  // Tries 81 points. `part` gives 0.5, then 0.61, 0.39, 0.72 and so on to 0.06, so they stay off
  // the very edge.
  for (int i = 0; i < fineness * fineness; ++i) {
    // From the middle outwards, in both directions by turns.
    const auto part = [](int n) { return 0.5 + (n % 2 ? 1 : -1) * ((n + 1) / 2) / double(fineness); };
    const Point at =
        matrix.Map({area->x + area->w * part(i % fineness), area->y + area->h * part(i / fineness)});
    if (!screen.Contains(at)) continue;
    const std::string reached = platform_.input().ReachedAt(at);
    if (reached == name) return at;
    if (i == 0) above = reached;
  }
  obstacle_ = above.empty() ? name + " can't be reached" : above + " lies over " + name;
  return {};
}

bool Hand::Tell(bool can, const std::string& deed) {
  platform_.Log("bot: " + (can ? deed : obstacle_), LogLevel::information);
  // After a deed that was done, the obstacle is that it didn't help.
  if (can) obstacle_ = deed + ", and nothing came of it";
  return can;
}

bool Hand::Show(const std::string& name) {
  const auto at = PointOn(name);
  if (!Tell(at.has_value(), name + " is pointed at")) return false;
  platform_.input().Move(*at);
  return true;
}

bool Hand::Press(const std::string& name) {
  const auto at = PointOn(name);
  if (!Tell(at.has_value(), name + " is pressed")) return false;
  platform_.input().Move(*at);
  platform_.input().Press(*at);
  platform_.input().Release(*at);
  return true;
}

// Several places for items may lie over each other, and a puzzle's places take no press: a drop is meant for
// all that it touches.
std::optional<Point> Hand::DropPointOn(const std::string& name) {
  if (const auto at = PointOn(name)) return at;
  const Object* object = platform_.scene().Find(name);
  const auto area = object ? platform_.scene().PressRect(*object) : std::nullopt;
  if (!area) return {};
  return platform_.scene().FieldMatrix(*object).Map({area->x + area->w / 2, area->y + area->h / 2});
}

bool Hand::Drag(const std::string& name, const std::string& to) {
  // The target comes first: its search can leave an obstacle although a point is found after all,
  // and the item's own failure must be the one told.
  const auto target = DropPointOn(to), from = PointOn(name);
  if (!Tell(from && target, name + " is dragged to " + to)) return false;
  platform_.input().Press(*from);
  platform_.input().Move(*target);
  dropping_on_ = to;
  return true;
}

void Hand::Drop() {
  // The place may have moved since.
  if (const auto target = DropPointOn(dropping_on_)) platform_.input().Move(*target);
  // If the place is gone, the item is let go where the pointer stands, so the button never stays
  // down.
  platform_.input().Release(platform_.input().Position());
  dropping_on_.clear();
}
