#include "platform/input.h"

#include <cmath>

namespace {

constexpr double drag_distance = 4;

bool EffectivelyOff(const Object& object) { return !object.input || !object.active || object.paused; }

}  // namespace

bool Input::TakesPress(const Object& object, const Matrix& space, Point at) const {
  const std::optional<Rect> area = scene_.PressRect(object);
  return area && area->Contains(space.Unmap(at));
}

Object* Input::HitBelow(Object& object, const Matrix& space, Point at) const {
  if (EffectivelyOff(object) || object.name == dragged_) return nullptr;
  const Matrix inside = space * scene_.LocalMatrix(object);
  if (object.crop && !object.crop->Contains(inside.Unmap(at))) return nullptr;
  const std::vector<Object*>& children = scene_.InOrder(object);
  auto child = children.rbegin();
  for (; child != children.rend() && (*child)->pos_z >= 0; ++child)
    if (Object* hit = HitBelow(**child, inside, at)) return hit;
  if (TakesPress(object, inside, at)) return &object;
  for (; child != children.rend(); ++child)
    if (Object* hit = HitBelow(**child, inside, at)) return hit;
  return nullptr;
}

Object* Input::Hit(Point at) const {
  for (Object* object : scene_.HitFirst())
    if (!EffectivelyOff(*object) && TakesPress(*object, scene_.FieldMatrix(*object), at)) return object;
  return HitBelow(*scene_.Find("zt_root"), {}, at);
}

void Input::Call(const Handler& handler, const std::string& sender) {
  const Handler copy = handler;  // it may replace itself while it runs
  ++calling_;
  copy({sender});
  --calling_;
  if (drag_ending_ && calling_ == 0) Drop();
}

void Input::Hover() {
  Object* hit = present_ ? Hit(position_) : nullptr;
  const std::string name = hit ? hit->name : "";
  if (name == hovered_) return;
  const std::string left = std::exchange(hovered_, name);
  const Handler leave = std::exchange(leave_, hit ? hit->event_mleave : Handler());
  if (const Object* object = scene_.Find(left)) Call(object->event_mleave, left);
  else if (!left.empty()) Call(leave, left);
  if (const Object* object = scene_.Find(name)) Call(object->event_menter, name);
}

void Input::Step() {
  Follow();
  if (scene_.TakeChanged()) Hover();
  if (!dragged_.empty()) Call(scene_[dragged_].event_drag, dragged_);
  if (drag_ending_) Drop();
}

void Input::Move(Point to) {
  position_ = to;
  present_ = true;
  const double way = std::hypot(to.x - press_point_.x, to.y - press_point_.y);
  if (!drag_candidate_.empty() && way >= drag_distance) {
    const std::string name = std::exchange(drag_candidate_, "");
    const Point origin = scene_.FieldPosition(name);
    if (scene_.Exists(name)) BeginDrag(name, {origin.x - press_point_.x, origin.y - press_point_.y});
  }
  Follow();
  Hover();
  if (!dragged_.empty()) Call(scene_[dragged_].event_drag, dragged_);
}

void Input::Press(Point at) {
  Move(at);
  pressed_ = hovered_;
  focus_.clear();
  const Object* object = scene_.Find(pressed_);
  if (!object) return;
  if (object->kind == Kind::entry) focus_ = pressed_;
  if (object->drag) {
    drag_candidate_ = pressed_;
    press_point_ = at;
  }
  Call(object->event_mdown, pressed_);
}

void Input::Release(Point at) {
  Move(at);
  drag_candidate_.clear();
  const std::string pressed = std::exchange(pressed_, "");
  if (!dragged_.empty()) Drop();
  else if (const Object* object = scene_.Find(pressed); object && pressed == hovered_)
    Call(object->event_mup, pressed);
}

void Input::Leave() {
  present_ = false;
  Hover();
}

void Input::StartDrag(const std::string& name) {
  if (scene_.Exists(name)) BeginDrag(name, {});
}

void Input::BeginDrag(const std::string& name, Point grab) {
  if (!dragged_.empty()) scene_[dragged_].carried_at.reset();
  dragged_ = name;
  drag_ending_ = false;
  grab_ = grab;
  const Object& object = scene_[name];
  home_ = {object.pos_x, object.pos_y};
  Call(object.event_dragstart, name);
  Follow();
}

void Input::Follow() {
  if (dragged_.empty()) return;
  Object* object = scene_.Find(dragged_);
  if (!object || !object->parent) {
    if (object) object->carried_at.reset();
    dragged_.clear();
    return;
  }
  object->carried_at.reset();
  // A flight that carries something above already brings the object to the pointer.
  for (const Object* above = object->parent; above; above = above->parent)
    if (above->carried_at) return;
  // A position written meanwhile counts, and following goes on from there.
  const Point home{object->pos_x, object->pos_y};
  if (home != home_) {
    home_ = home;
    const Point origin = scene_.FieldPosition(dragged_);
    grab_ = {origin.x - position_.x, origin.y - position_.y};
  }
  scene_[dragged_].carried_at = Point{position_.x + grab_.x, position_.y + grab_.y};
}

void Input::Drop() {
  if (calling_ > 0) {
    drag_ending_ = true;
    return;
  }
  drag_ending_ = false;
  Follow();
  const std::string name = std::exchange(dragged_, "");
  const Object* object = scene_.Find(name);
  if (!object) return;
  // The object stays where it was let go until its handler has returned.
  Call(object->event_drop, name);
  if (dragged_ != name) scene_[name].carried_at.reset();
}

void Input::Type(std::string_view letters) {
  if (!scene_.Exists(focus_)) return;
  Object& entry = scene_[focus_];
  for (size_t at = 0; at < letters.size();) {
    const size_t length = LetterLength(letters, at);
    if (entry.maxlength == 0 || LetterCount(entry.text) < entry.maxlength) entry.text += letters.substr(at, length);
    at += length;
  }
}

void Input::Backspace() {
  std::string& text = scene_[focus_].text;
  while (!text.empty() && (text.back() & 0xC0) == 0x80) text.pop_back();
  if (!text.empty()) text.pop_back();
}

void Input::Enter() {
  if (scene_.Exists(focus_)) Call(scene_[focus_].event_enter, focus_);
}
