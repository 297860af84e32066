// The black bar at the top of the screen that shows one remark of the heroine until it is pressed,
// or something that takes no press, the next one comes, or the player turns to something else.
#pragma once

#include "interface/interface.h"

class int_blackbartext : public Panel {
 public:
  explicit int_blackbartext(Hub& hub) : Panel(hub) { is_modal_ = false; }

  void Init() override;
  void BBTShow(const std::string& text);
  void BBTHide();
  void PutAside();   // as soon as it has been read
  void LetBeRead();  // the same, but nobody is in a hurry: what it speaks of goes by itself
  void MakeRoom(bool at_once) override { at_once ? BBTHide() : PutAside(); }
  // Somebody may still need the remark: nothing else takes its place by itself.
  bool HasItsTime() const;

 private:
  void ShowAnim(Action end) override { Slide(30, std::move(end)); }
  void HideAnim(Action end) override { Slide(-100, std::move(end)); }
  void Closed() override;
  void Slide(double to, Action end);

  bool IsBeingRead() const { return GetState() != State::closed && !HasBeenRead(); }

  void GoAfter(double seconds);

  double goes_at_ = 0;  // while it is put aside
  std::string next_;    // comes down when the remark before it is out of view
};
