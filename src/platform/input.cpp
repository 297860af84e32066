#include "platform/input.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double drag_distance = 4;
constexpr double stray_distance = 30;  // of a finger that waits for what its press leads to
constexpr int to_notice = 30;

bool IsOff(const Object& object) { return !object.input || !object.active || object.paused; }

bool Answers(const Object& object) {
  return object.event_mdown || object.event_mup || object.drag || object.kind == Kind::entry;
}

}  // namespace

const std::string& Input::NameOf(const Held& object) {
  static const std::string none;
  return object ? object->name : none;
}

// Nothing is left of it but perhaps its like.
Input::Held Input::Gone(const std::string& name) {
  const Held object = std::make_shared<Object>(name);
  object->deleted = true;
  return object;
}

Object* Input::HitBelow(Object& object, const Matrix& space, Point at) const {
  if (IsOff(object) || &object == dragged_.get()) return nullptr;
  const Matrix inside = space * scene_.LocalMatrix(object);
  if (object.crop && !object.crop->Contains(inside.Unmap(at))) return nullptr;
  const std::vector<Object*>& children = scene_.InOrder(object);
  auto child = children.rbegin();
  for (; child != children.rend() && (*child)->pos_z >= 0; ++child)
    if (Object* hit = HitBelow(**child, inside, at)) return hit;
  if (scene_.Catches(object, inside.Unmap(at))) return &object;
  for (; child != children.rend(); ++child)
    if (Object* hit = HitBelow(**child, inside, at)) return hit;
  return nullptr;
}

bool Input::IsOpen(const Object& object) const {
  const Object* above = &object;
  for (; !IsOff(*above) && above != dragged_.get(); above = above->parent)
    if (!above->parent) return above->name == "zt_root";
  return false;
}

Object* Input::Hit(Point at) const { return HitBelow(*scene_.Find("zt_root"), {}, at); }

std::string Input::ReachedAt(Point at) const {
  const Object* object = Hit(at);
  return object ? object->name : "";
}

std::string Input::ReachedBelow(const std::string& cover, Point at) const {
  const bool takes_presses = std::exchange(scene_[cover].input, false);
  const std::string reached = ReachedAt(at);
  scene_[cover].input = takes_presses;
  return reached;
}

void Input::Call(const Handler& handler, const Object& sender, int turned, bool is_by_hand) {
  const Handler copy = handler;  // it may replace itself while it runs
  ++calling_;
  scene_.Run([&] { copy({sender.name, turned, is_by_hand}); });
  --calling_;
  Follow();
  if (calling_ == 0) DropLetGo();
}

void Input::Hover() {
  while (true) {
    const Object* hit = present_ ? Hit(position_) : nullptr;
    if (hit == hovered_.get()) return;
    if (const Held left = std::exchange(hovered_, nullptr)) {
      Call(left->event_mleave, *left);  // may change what lies under the pointer
      continue;
    }
    hovered_ = scene_.Hold(hit->name);
    return Call(hit->event_menter, *hit);
  }
}

void Input::Step() {
  ++steps_;
  DropLetGo();
  Follow();
  if (scene_.TakeChanged()) {
    const Held before = hovered_;
    Hover();
    if (hovered_ != before) scene_.Run(event_move);
  }
  if (dragged_) Call(dragged_->event_drag, *dragged_);
}

void Input::Move(Point to) {
  Follow();  // from where code has put the dragged object meanwhile
  position_ = to;
  moved_at_ = steps_;
  present_ = true;
  is_lifted_ = false;
  const double way = std::hypot(to.x - press_point_.x, to.y - press_point_.y);
  if (way >= slip_distance) is_on_spot_ = false;
  if (drag_candidate_ && drag_candidate_->drag && way >= drag_distance && IsOpen(*drag_candidate_)) {
    first_.object = nullptr;  // it was no press
    const Point origin = scene_.FieldMatrix(*drag_candidate_).Map({});
    BeginDrag(drag_candidate_, {origin.x - press_point_.x, origin.y - press_point_.y});
  }
  Follow();
  Hover();
  scene_.Run(event_move);
  if (dragged_) Call(dragged_->event_drag, *dragged_);
}

// Something has opened, closed, come or gone where the first press went: what lies beside that was there
// before. A piece that has only moved on makes room for the next.
bool Input::HasChanged() const {
  const Object& first = *first_.object;
  if (!hovered_ || hovered_->is_cover || first.is_cover || ReachedAt(press_point_) == first.name)
    return false;
  const bool is_gone = first.deleted || first.parent != first_.parent || !IsOpen(first);
  return is_gone || scene_.IsAt(first, press_point_);
}

void Input::ChangesByItself(const std::string& object, double takes) {
  too_soon_[object] = steps_ + std::lround(takes / step_time) + to_notice;
}

void Input::LeadsOn(double takes) {
  if (steps_ - first_.step >= slow_double_press_steps) return;
  first_.step = steps_ + std::lround(takes / step_time);
  first_.around = stray_distance;
}

bool Input::IsTooSoon(const std::string& name) const {
  const auto changes = [this](const Object& object) {
    const auto until = too_soon_.find(object.name);
    return until != too_soon_.end() && steps_ < until->second;
  };
  const Object* object = scene_.Find(name);
  while (object && !changes(*object)) object = object->parent;
  return object != nullptr;
}

// When the press ends; nothing else hears of it. The second one of a quick hand belongs to the one before.
void Input::LayDown(Point at) {
  const bool is_there = std::hypot(at.x - press_point_.x, at.y - press_point_.y) < slip_distance;
  const bool is_second = is_there && steps_ - first_.step < slow_double_press_steps;
  press_point_ = at;
  Move(at);
  is_on_spot_ = is_second || IsTooSoon(Hovered());
  if (!is_on_spot_) first_ = {Gone(""), nullptr, steps_};
}

void Input::Press(Point at) {
  if (IsHandFull()) {
    Move(at);
    const bool is_covered = hovered_ && hovered_->is_cover;
    const Object* meant = scene_.Find(is_covered ? ReachedBelow(hovered_->name, at) : Hovered());
    if (!meant || !(meant->clings || meant->takes_nothing)) return LayDown(at);
    EndDrag();  // who presses another such thing, or a button, wants that
  }
  LetGo(true);  // its release was lost
  if (calling_ == 0) DropLetGo();
  Move(at);
  const bool is_there = first_.object && calling_ == 0 &&
                        std::hypot(at.x - press_point_.x, at.y - press_point_.y) < first_.around;
  const long since = is_there ? steps_ - first_.step : never;
  if ((since < slow_double_press_steps && HasChanged()) || IsTooSoon(Hovered())) return;
  pressed_ = drag_candidate_ = hovered_;
  press_point_ = at;
  is_on_spot_ = true;
  if (pressed_ && pressed_->kind == Kind::entry) {
    focus_ = pressed_;
    scene_[focus_->name].marked = false;  // the player goes on writing it
  }
  if (!pressed_ || !Answers(*pressed_)) {
    if (!is_there) first_.object = nullptr;  // the next is no second press on it
    return scene_.Run(event_unanswered);
  }
  if (!is_there || !pressed_->is_cover) first_ = {pressed_, pressed_->parent};
  first_.step = std::max(first_.step, steps_);  // what it leads to may still be coming
  since_first_ = since;
  scene_.Run(event_answered);
  Call(pressed_->event_mdown, *pressed_);
  since_first_ = never;
}

void Input::PressLate(Point at) {
  const Held pressed = scene_.Hold(ReachedAt(at));
  if (!pressed || IsTooSoon(pressed->name)) return;
  const bool is_held = pressed_ && at == press_point_;  // and may still become a drag
  if (is_held) pressed_ = drag_candidate_ = pressed;
  const Point now = std::exchange(position_, at);
  Call(pressed->event_mdown, *pressed);
  if (!is_held) Call(pressed->event_mup, *pressed);
  position_ = now;
}

void Input::Release(Point at) {
  Move(at);
  const Held pressed = std::exchange(pressed_, nullptr), taken = dragged_ ? dragged_ : drag_candidate_;
  const bool stays = std::exchange(is_on_spot_, false) && taken && taken->clings;
  drag_candidate_ = nullptr;
  if (stays && (dragged_ || IsOpen(*taken))) return BeginDrag(taken, {});
  LetGo(true);
  if (calling_ == 0) DropLetGo();
  if (pressed && pressed == hovered_ && !pressed->deleted) Call(pressed->event_mup, *pressed);
}

bool Input::Wheel(int turned) {
  Hover();
  const Object* under = hovered_.get();
  while (under && !under->event_mwheel) under = under->parent;
  if (under) Call(under->event_mwheel, *under, turned);
  return under != nullptr;
}

void Input::Leave() {
  present_ = false;
  Hover();
  if (!is_lifted_) scene_.Run(event_move);
}

void Input::Lift() {
  is_lifted_ = true;
  if (IsHandFull()) position_.y -= 50;  // where it lay, nobody would see that it was taken up
  Leave();
}

void Input::ComeFrom(Input& other) {
  position_ = other.position_;
  present_ = other.present_;
  if (other.first_.object) {
    first_.object = Gone(other.first_.object->name);
    first_.step = other.first_.step - other.steps_;
    press_point_ = other.press_point_;
  }
  other.Leave();
}

void Input::StartDrag(const std::string& name) {
  const Held object = scene_.Hold(name);
  if (!object) return;
  ++calling_;  // the drop of an object dragged until now waits for the running handler
  BeginDrag(object, {});
  --calling_;
}

void Input::LetGo(bool is_by_hand) {
  drag_candidate_ = nullptr;
  if (dragged_) let_go_.push_back({std::exchange(dragged_, nullptr), is_by_hand});
}

void Input::BeginDrag(Held object, Point grab) {
  const bool goes_on = object == dragged_;
  if (!goes_on) EndDrag();
  dragged_ = object;
  grab_ = grab;
  scene_[object->name].CarryTo({position_.x + grab.x, position_.y + grab.y});
  if (!goes_on) Call(object->event_dragstart, *object);
}

void Input::Follow() {
  if (!dragged_) return;
  Object& object = *dragged_;
  if (object.deleted || !object.parent) {
    object.carried_at.reset();
    dragged_ = nullptr;
    return;
  }
  // A flight that carries something above brings the object along.
  const Object* above = object.parent;
  while (above && !above->carried_at) above = above->parent;
  if (above) object.carried_at.reset();
  // Where code or a flight has put it, following goes on from there.
  if (!object.IsCarried()) {
    const Point shown = scene_.FieldMatrix(object).Map({});
    grab_ = {shown.x - position_.x, shown.y - position_.y};
  }
  if (!above) object.CarryTo({position_.x + grab_.x, position_.y + grab_.y});
}

void Input::DropLetGo() {
  ++calling_;  // what a drop handler lets go is dropped after it
  for (size_t i = 0; i < let_go_.size(); ++i) {
    const auto [object, is_by_hand] = let_go_[i];
    if (is_by_hand) scene_.Run(event_answered);
    // It stays where it was let go until its handler has returned.
    if (object->parent) Call(object->event_drop, *object, 0, is_by_hand);
    if (!object->deleted && object != dragged_) scene_[object->name].carried_at.reset();
  }
  let_go_.clear();
  --calling_;
}

Object* Input::Focus() { return focus_ && IsOpen(*focus_) ? &scene_[focus_->name] : nullptr; }

void Input::Type(std::string_view letters) {
  Object* entry = Focus();
  if (!entry) return;
  if (std::exchange(entry->marked, false)) entry->text.clear();
  for (size_t at = 0; at < letters.size();) {
    const size_t length = LetterLength(letters, at);
    const bool is_letter = (unsigned char)letters[at] >= ' ' && letters[at] != 127;
    if (is_letter && (entry->maxlength == 0 || LetterCount(entry->text) < entry->maxlength))
      entry->text += letters.substr(at, length);
    at += length;
  }
}

void Input::Backspace() {
  Object* entry = Focus();
  if (!entry) return;
  std::string& text = entry->text;
  if (std::exchange(entry->marked, false)) text.clear();
  while (!text.empty() && (text.back() & 0xC0) == 0x80) text.pop_back();
  if (!text.empty()) text.pop_back();
}

void Input::Enter() {
  if (const Object* entry = Focus())
    Call(entry->event_enter, *entry);
  else
    scene_.Run(event_enter);
}
