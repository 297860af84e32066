// The bubble that explains the game, with arrows at what it speaks of.
#pragma once

#include "interface/queue_panel.h"
#include "rules/tutorial.h"

class int_tutorial : public QueuePanel {
 public:
  explicit int_tutorial(Hub& hub) : QueuePanel(hub) { is_waited_for_ = true; }

  void Init() override;
  void ShowPage(const std::string& page, Action end);
  void SkipClick() override { Press("yes"); }

 private:
  void Fill(const TutorialPage& page);
  void PlaceArrows(double time);
  void Press(const std::string& button);

  void ShowAnim(Action end) override { Fade(1, std::move(end)); }
  void HideAnim(Action end) override { Fade(0, std::move(end)); }
  void Closed() override;
  void Fade(double alp, Action end);

  std::string page_;
  std::vector<TutorialArrow> arrows_;
};
