/*
 * Enlarges one picture of the scene and moves it within limits tied to its frame. Messages choose
 * the picture and set it back. A press on it is held back until Move or Release shows whether it
 * drags the picture or goes to the game's input. Two fingers drag and enlarge at once through
 * Finger, and every change ends in Place, which keeps the limits.
 */
#include "player/zoom.h"

#include <algorithm>
#include <cmath>

namespace player {
namespace {

constexpr char whole_scene[] = "zt_level_internal";  // all but the interface
constexpr double largest = 2.5;

}  // namespace

Zoom::Zoom(Platform& platform) : platform_(platform) {
  subscriptions_.push_back(
      platform.messages.Subscribe("Command_Level_SetZoom", [this](const Record& fields, Record&) {
        // The old picture goes home before the new place is read: if the same one is chosen again
        // while enlarged, its shifted place would otherwise become home_.
        SetBack();
        const auto object = fields.find("object");
        picture_ = object == fields.end() ? whole_scene : object->second.Text();
        if (!fields.at("zoom").Flag()) picture_.clear();
        const Object& picture = platform_.scene()[picture_];
        home_ = {picture.pos_x, picture.pos_y};
      }));
  subscriptions_.push_back(platform.messages.Subscribe("Command_Level_ResetZoomHO",
                                                       [this](const Record&, Record&) { SetBack(); }));
}

// Nor on a button or a window that lies over it.
bool Zoom::IsMeant(Point at) const {
  // Walks up through the parents, so that a part of the picture counts as the picture.
  const Object* reached = platform_.scene().Find(platform_.input().ReachedAt(at));
  while (reached && reached->name != picture_) reached = reached->parent;
  return reached;
}

bool Zoom::IsLarge() const { return platform_.scene()[picture_].scale_x > 1; }

// What it always fills: the screen, or its own place in the scene.
Rect Zoom::Frame() const {
  if (picture_ == whole_scene) return platform_.VisibleField();
  return platform_.scene().PictureRect(platform_.scene()[picture_]);
}

// pos_x and pos_y count in the parent's space, so points of the field are turned into it first.
Point Zoom::InFrame(Point at) const {
  const Object* parent = platform_.scene()[picture_].parent;
  return parent ? platform_.scene().FieldMatrix(*parent).Unmap(at) : at;
}

// With a frame from 0 to 1000 and scale 1.5, the corner may lie from home_.x - 500 to home_.x. At
// scale 1 both limits meet in home_.
void Zoom::Place(double scale, Point corner) {
  const Rect frame = Frame();
  Object& picture = platform_.scene()[picture_];
  const double grown = scale - 1;
  picture.scale_x = picture.scale_y = scale;
  picture.pos_x = std::clamp(corner.x, home_.x - (frame.x + frame.w) * grown, home_.x - frame.x * grown);
  picture.pos_y = std::clamp(corner.y, home_.y - (frame.y + frame.h) * grown, home_.y - frame.y * grown);
}

void Zoom::Enlarge(double by, Point around) {
  if (!IsMeant(around)) return;
  const Object& picture = platform_.scene()[picture_];
  const Point at = InFrame(around);
  // The ratio is taken after clamping: from 2, a step of 2 ends at 2.5, so grown is 1.25 and the
  // point at "around" stays put unless Place clamps the corner.
  const double scale = std::clamp(picture.scale_x * by, 1.0, largest), grown = scale / picture.scale_x;
  Place(scale, {at.x - (at.x - picture.pos_x) * grown, at.y - (at.y - picture.pos_y) * grown});
}

void Zoom::Drag(Point from, Point to) {
  const Object& picture = platform_.scene()[picture_];
  const Point before = InFrame(from), now = InFrame(to);
  Place(picture.scale_x, {picture.pos_x + now.x - before.x, picture.pos_y + now.y - before.y});
}

void Zoom::Finger(SDL_FingerID finger, std::optional<Point> at) {
  const auto before = fingers_;
  if (!at)
    fingers_.erase(finger);
  else if (fingers_.contains(finger) || IsMeant(*at))
    fingers_[finger] = *at;
  const Input& input = platform_.input();
  if (fingers_.size() != 2 || (!input.Dragged().empty() && !input.IsHandFull())) return;
  is_dragging_ = pressed_.has_value();  // it was no press
  // The event that brings the second finger only sets the start; there is no earlier pair to
  // compare.
  if (before.size() != 2) return;
  const auto span = [](const std::map<SDL_FingerID, Point>& both) {
    const Point a = both.begin()->second, b = both.rbegin()->second;
    return std::pair(Point{(a.x + b.x) / 2, (a.y + b.y) / 2}, std::hypot(a.x - b.x, a.y - b.y));
  };
  const auto [old_middle, old_way] = span(before);
  const auto [middle, way] = span(fingers_);
  Drag(old_middle, middle);
  if (old_way > 0) Enlarge(way / old_way, middle);
}

bool Zoom::Press(Point at, bool is_finger) {
  if (is_finger) fingers_.clear();  // it is the first: the system has not told how the others ended
  // A finger is held back even at scale 1, as a second one may follow; the mouse only when there
  // is something to drag.
  if (!IsMeant(at) || (!is_finger && !IsLarge())) return false;
  pressed_ = dragged_from_ = at;
  is_dragging_ = false;
  return true;
}

bool Zoom::Move(Point to) {
  if (!pressed_) return false;
  const bool is_far = std::hypot(to.x - pressed_->x, to.y - pressed_->y) >= slip_distance;
  if (!is_dragging_ && !is_far) return true;
  // What lay under the press decides, not what lies under the pointer now. Once the press is
  // handed on, pressed_ is empty, so later moves and the release are left to the game too.
  const Object* thing = platform_.scene().Find(platform_.input().ReachedAt(*pressed_));
  const bool is_full = platform_.input().IsHandFull();
  if (!is_dragging_ && (is_full ? !IsLarge() : thing && thing->drag)) {  // that is what is dragged
    platform_.input().Press(*std::exchange(pressed_, {}));
    return false;
  }
  if (!is_dragging_ && !IsLarge()) return true;  // there is nowhere to drag it: the finger has slipped
  is_dragging_ = true;
  const Point from = std::exchange(dragged_from_, to);
  // With two fingers, Finger does the dragging; dragged_from_ still follows, so that the picture
  // doesn't jump when one is lifted.
  if (fingers_.size() < 2) Drag(from, to);
  return true;
}

bool Zoom::Release() {
  if (!pressed_) return false;
  const Point at = *std::exchange(pressed_, {});
  if (is_dragging_) return true;
  // The game hears of the press only now, at the spot first touched, even if the finger has
  // slipped a little.
  platform_.input().Press(at);
  platform_.input().Release(at);
  return true;
}

void Zoom::CutOff() {
  pressed_.reset();
  fingers_.clear();
}

}  // namespace player
