// What the player does: pointing, pressing, dragging and typing.
#pragma once

#include "platform/scene.h"

class Input {
 public:
  explicit Input(Scene& scene) : scene_(scene) {}

  // The pointer, in field units; points off the screen count too.
  void Move(Point to);
  void Press(Point at);
  void Release(Point at);
  void Leave();  // off the window, or a finger lifted
  Point Position() const { return position_; }
  const std::string& Hovered() const { return hovered_; }

  // A drag started by code puts the object's origin on the pointer. Each drag gets one drop.
  void StartDrag(const std::string& name);
  void EndDrag() { drag_ending_ = true; }
  const std::string& Dragged() const { return dragged_; }

  void Type(std::string_view letters);
  void Backspace();
  void Enter();

  // Enter and leave follow the scene once a step.
  void Step();

 private:
  void Call(const Handler& handler, const std::string& sender);
  void Hover();
  void BeginDrag(const std::string& name, Point grab);
  void Follow();
  void Drop();
  Object* Hit(Point at) const;
  Object* HitBelow(Object& object, const Matrix& space, Point at) const;
  bool TakesPress(const Object& object, const Matrix& space, Point at) const;

  Scene& scene_;
  Point position_{1e6, 1e6};
  bool present_ = false;
  std::string hovered_, pressed_, dragged_, focus_;
  Handler leave_;  // of the hovered object, should it be deleted
  std::string drag_candidate_;
  Point press_point_;
  Point grab_;         // from the pointer to the dragged object's origin
  Point home_;         // the dragged object's own position when last seen
  bool drag_ending_ = false;
  int calling_ = 0;
};
