// The bubble that explains the game, with arrows at what it speaks of.
#pragma once

#include "interface/queue_panel.h"

struct TutorialArrow {
  std::string target;  // an object, or an item in the bar; "": the page itself
  Point from;          // where the arrow stands, from the target's middle
};

struct TutorialPage {
  Point at = {512, 350};
  std::vector<TutorialArrow> arrows = {};
  bool asks = false;      // has to be answered by one of its buttons
  bool matters = false;   // is shown also to who wants only what matters
  bool is_local = false;  // only where it was asked for
  bool of_room = false;   // only in that room: who looks closer there comes back to it
  std::string next = {};
};

class int_tutorial : public QueuePanel {
 public:
  using QueuePanel::QueuePanel;

  void Init() override;
  // When its turn comes, `wanted` answers the page, or none when it isn't wanted any more. The player's
  // answer is "yes", "no" or "skipall", or "empty" for a press beside the page.
  void ShowPage(const std::string& page, std::function<const TutorialPage*()> wanted,
                std::function<void(const std::string&)> answer, Action end);
  std::function<bool()> is_busy;  // also a place that comes or goes: then a page waits
  bool IsSeen(const std::string& target) const;
  void SkipClick() override;

 private:
  void Fill(const TutorialPage& page);
  void PlaceArrows(double time);
  void Press(const std::string& button);

  void ShowAnim(Action end) override { Fade(1, std::move(end)); }
  void HideAnim(Action end) override { Fade(0, std::move(end)); }
  void Opened() override;
  void Closed() override;
  bool MustWait() const override;
  bool HasBeenRead() const override { return false; }  // unless it is answered
  bool IsPlayerBusy() const;
  void Fade(double alp, Action end);

  std::string page_;
  std::function<void(const std::string&)> answer_;
  std::vector<TutorialArrow> arrows_;
  bool asks_ = false, points_into_bar_ = false;
};
