#include "player/zoom.h"

#include <algorithm>
#include <cmath>

namespace player {
namespace {

constexpr char picture[] = "zt_level_internal";  // all but the interface
constexpr double largest = 2.5;
constexpr double drag_distance = 8;

}  // namespace

Zoom::Zoom(Platform& platform) : platform_(platform) {
  subscriptions_.push_back(
      platform.messages.Subscribe("Command_Level_SetZoom", [this](const Record& fields, Record&) {
        is_allowed_ = fields.at("zoom").Flag();
        if (!is_allowed_) SetBack();
      }));
  subscriptions_.push_back(platform.messages.Subscribe("Command_Level_ResetZoomHO",
                                                       [this](const Record&, Record&) { SetBack(); }));
}

// Nor on a button or a window that lies over it.
bool Zoom::IsMeant(Point at) const {
  const Object* reached = platform_.scene().Find(platform_.input().ReachedAt(at));
  while (reached && reached->name != picture) reached = reached->parent;
  return is_allowed_ && reached;
}

bool Zoom::IsLarge() const { return platform_.scene()[picture].scale_x > 1; }

// It always fills the screen.
void Zoom::Place(double scale, Point corner) {
  const double width = platform_.ApplicationWidth(), left = 512 - width / 2, right = left + width;
  Object& level = platform_.scene()[picture];
  level.scale_x = level.scale_y = scale;
  level.pos_x = std::clamp(corner.x, right * (1 - scale), left * (1 - scale));
  level.pos_y = std::clamp(corner.y, 768 * (1 - scale), 0.0);
}

void Zoom::Enlarge(double by, Point around) {
  if (!IsMeant(around)) return;
  const Object& level = platform_.scene()[picture];
  const double scale = std::clamp(level.scale_x * by, 1.0, largest), grown = scale / level.scale_x;
  Place(scale, {around.x - (around.x - level.pos_x) * grown, around.y - (around.y - level.pos_y) * grown});
}

void Zoom::Finger(SDL_FingerID finger, std::optional<Point> at) {
  const auto before = fingers_;
  if (at)
    fingers_[finger] = *at;
  else
    fingers_.erase(finger);
  if (fingers_.size() != 2 || !is_allowed_) return;
  is_dragging_ = pressed_.has_value();  // it was no press
  if (before.size() != 2) return;
  const auto span = [](const std::map<SDL_FingerID, Point>& both) {
    const Point a = both.begin()->second, b = both.rbegin()->second;
    return std::pair(Point{(a.x + b.x) / 2, (a.y + b.y) / 2}, std::hypot(a.x - b.x, a.y - b.y));
  };
  const auto [old_middle, old_way] = span(before);
  const auto [middle, way] = span(fingers_);
  const Object& level = platform_.scene()[picture];
  Place(level.scale_x, {level.pos_x + middle.x - old_middle.x, level.pos_y + middle.y - old_middle.y});
  if (old_way > 0) Enlarge(way / old_way, middle);
}

bool Zoom::Press(Point at, bool is_finger) {
  if (!IsMeant(at) || (!is_finger && !IsLarge())) return false;
  pressed_ = dragged_from_ = at;
  is_dragging_ = false;
  return true;
}

bool Zoom::Move(Point to) {
  if (!pressed_) return false;
  const bool is_far = std::hypot(to.x - pressed_->x, to.y - pressed_->y) >= drag_distance;
  if (!is_dragging_ && !is_far) return true;
  const Object* thing = platform_.scene().Find(platform_.input().ReachedAt(*pressed_));
  if (!is_dragging_ && thing && thing->drag) {  // that is what is dragged
    platform_.input().Press(*std::exchange(pressed_, {}));
    return false;
  }
  is_dragging_ = true;
  const Point from = std::exchange(dragged_from_, to);
  const Object& level = platform_.scene()[picture];
  if (fingers_.size() < 2) Place(level.scale_x, {level.pos_x + to.x - from.x, level.pos_y + to.y - from.y});
  return true;
}

bool Zoom::Release(Point at) {
  if (!pressed_) return false;
  pressed_.reset();
  if (!is_dragging_) platform_.input().Press(at);
  return std::exchange(is_dragging_, false);
}

}  // namespace player
