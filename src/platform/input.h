// What the player does: pointing, pressing, dragging and typing.
#pragma once

#include <map>

#include "platform/scene.h"

// A finger slips so far. What is farther away is another place, or a drag.
inline constexpr double slip_distance = 16;
// Who presses twice means the same, and some take their time over it.
inline constexpr int double_press_steps = 15, slow_double_press_steps = 36;

class Input {
 public:
  explicit Input(Scene& scene) : scene_(scene) {}

  // The pointer, in field units; points off the screen count too.
  void Move(Point to);
  void Press(Point at);
  void Release(Point at);
  // The wheel turns by so many notches. False: nothing under the pointer answers.
  bool Wheel(int turned);
  void Leave();  // off the window
  void Lift();   // a finger, which then is nowhere
  bool IsLifted() const { return is_lifted_; }
  bool IsPresent() const { return present_; }
  Point Position() const { return position_; }
  // The pointer has moved just now. If not, what it has come upon has come below it.
  bool HasMoved() const { return moved_at_ == steps_; }
  Action event_move;        // the pointer has moved, or something else has come below it
  Action event_unanswered;  // for a press on nothing that takes one
  Action event_answered;    // before one that is answered, and before what was in the hand is dropped
  Action event_enter;       // for the Enter key while nobody types
  const std::string& Hovered() const { return NameOf(hovered_); }
  const std::string& Pressed() const { return NameOf(pressed_); }  // and not yet let go
  // The object comes, changes or goes by itself, and is done after so many seconds. Until half a second later
  // whoever presses it, or anything that hangs under it, meant what was there before. The same holds for
  // keys.
  void ChangesByItself(const std::string& object, double takes = 0);
  bool IsTooSoon(const std::string& object) const;
  // The object changes as a page that is turned does: a second press right after the one that did it belongs
  // to that.
  void ChangesByPress(const std::string& object) { too_soon_[object] = steps_ + double_press_steps; }
  // The object changes as a switch does, which a second press would turn back.
  void SwitchesByPress(const std::string& object) { too_soon_[object] = steps_ + slow_double_press_steps; }
  // What the last press leads to is there only after so many seconds. Until a moment later a second one on
  // the same spot belongs to it, too.
  void LeadsOn(double takes);
  // The press that is answered now comes so soon after another on the same spot.
  bool IsSecondPress(int within = double_press_steps) const { return since_first_ < within; }
  // Presses again at a point, for what was covered when the player did. Whoever answers that finds the
  // pointer there, too.
  void PressLate(Point at);
  bool IsAnswering() const { return calling_ > 0; }  // what happens now, the player has called for
  bool IsOpen(const Object& object) const;           // input reaches it through all that it hangs under
  std::string ReachedAt(Point at) const;             // what a press there would reach; "" nothing
  std::string ReachedBelow(const std::string& cover, Point at) const;  // as if the cover were not there

  // A drag started by code puts the object's origin on the pointer. Each drag gets one drop, also when
  // it is ended by code or handed on to another object; the drop then follows after the running handler.
  void StartDrag(const std::string& name);
  void EndDrag() { LetGo(false); }
  // The window may never hear how the press ends.
  void CutOff() {
    pressed_ = nullptr;
    EndDrag();
  }
  const std::string& Dragged() const { return NameOf(dragged_); }
  // An object clings to the pointer, and no button holds it: the next press lays it down, unless
  // that is for another such thing or a control.
  bool IsHandFull() const { return dragged_ && dragged_->clings && !pressed_; }

  // What is typed goes to the text entry that was pressed last, or that was given the focus, as long as it
  // can be reached: a press elsewhere doesn't end that.
  void SetFocus(const std::string& entry) { focus_ = scene_.Hold(entry); }
  bool IsTyping() { return Focus() != nullptr; }
  bool HasFocus(const Object& object) const { return focus_.get() == &object && IsOpen(object); }
  void Type(std::string_view letters);
  void Backspace();
  void Enter();

  // Enter and leave follow the scene once a step.
  void Step();

  // The pointer moves on from another scene, and leaves what it was on there.
  void ComeFrom(Input& other);

 private:
  // Known by identity, since another object can get the name of one that was deleted.
  using Held = std::shared_ptr<Object>;
  static const std::string& NameOf(const Held& object);
  static Held Gone(const std::string& name);

  void Call(const Handler& handler, const Object& sender, int turned = 0, bool is_by_hand = false);
  void Hover();
  void BeginDrag(Held object, Point grab);
  void LayDown(Point at);
  void LetGo(bool is_by_hand);
  void Follow();
  void DropLetGo();
  Object* Focus();
  Object* Hit(Point at) const;
  Object* HitBelow(Object& object, const Matrix& space, Point at) const;
  bool HasChanged() const;  // what lies there, by the first press

  Scene& scene_;
  Point position_{1e6, 1e6};
  bool present_ = false, is_lifted_ = false;
  Held hovered_, pressed_, dragged_, focus_;
  Held drag_candidate_;  // pressed, but not yet moved far enough
  Point press_point_;
  bool is_on_spot_ = false;  // since it was pressed there
  struct {
    Held object;
    const Object* parent = nullptr;  // at that moment
    long step = 0;
    double around = slip_distance;  // what still counts as the same spot
  } first_;                         // the last press that was answered
  static constexpr long never = 1e6;
  long since_first_ = never;  // steps, of the press that is answered now, when that was on the same spot
  long steps_ = 0, moved_at_ = never;
  std::map<std::string, long> too_soon_;  // until that step, for what has changed by itself
  Point grab_;                            // from the pointer to the dragged object's origin
  struct Drop {
    Held object;
    bool is_by_hand;
  };
  std::vector<Drop> let_go_;  // still to be dropped
  int calling_ = 0;
};
