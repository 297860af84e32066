// The book that tells how everything is solved.
#pragma once

#include "interface/mod_interface.h"

class int_strategy_guide : public Panel {
 public:
  explicit int_strategy_guide(Hub& hub) : Panel(hub) { is_waited_for_ = true; }

  void Init() override;
  // Of the chapter played last, at the page where it was closed.
  void StrategyGuideShow();

 private:
  struct Page {
    std::string title, text;
    std::vector<std::string> pictures;
  };

  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Opened() override;
  void Closed() override;

  void Read();
  int& Shown();         // the page; 0: the contents
  void Turn(int page);  // 0: the contents; beyond the last page it begins again
  void ShowPage();
  void ShowContents();
  void ShowPictures(const std::vector<std::string>& pictures);
  void Enlarge(const std::string& slot);

  std::string chapter_;  // in the menu another player may be in another one
  std::vector<Page> pages_;
  std::vector<int> chapters_;  // the first page of each
};
