// What a clue tells: notes on pins, one growing out of the other, joined by a thread.
#pragma once

#include "interface/interface.h"

class int_cluepopup : public Panel {
 public:
  using Panel::Panel;

  void Init() override;
  // The notes of the clue "frontentrance_doorbell" grow out of that point of the screen, or out of its light,
  // or, where it has none, out of the pointer. The end comes when the player has put them away.
  void CluePopupShow(const std::string& clue, int count, Action end, std::optional<Point> start = {});
  void SkipClick() override;

 private:
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Opened() override;
  void Closed() override;

  std::string Ending(int note) const { return "_" + clue_ + "_" + std::to_string(note); }
  std::string Light() const { return "spr_" + clue_ + "_popup_light"; }
  double MakeNotes();
  void Grow(Action end);
  void Press();
  bool IsOverThing() const;

  std::string clue_;
  int count_ = 0;
  Action end_, next_;  // what follows when they are gone; another clue that was pressed meanwhile
  std::optional<Point> start_;
};
