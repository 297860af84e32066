// The book that tells how everything is solved.
#pragma once

#include <optional>

#include "interface/interface.h"

class int_strategy_guide : public Panel {
 public:
  explicit int_strategy_guide(Hub& hub) : Panel(hub) { is_waited_for_ = true; }

  void Init() override;
  // Opens the book of the chapter played last, at a page, or where it was closed. -1: the contents, 0: an
  // empty page.
  void StrategyGuideShow(std::optional<int> page = {});

 private:
  struct Page {
    std::string title, text;
    std::vector<std::string> pictures;
  };

  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Opened() override;
  void Closed() override;

  struct Chapter {
    std::string title;
    int page;  // its first; without one, the empty page
  };

  void Read();
  int& Shown();
  void Turn(int page);
  void Leaf(int step);  // the contents lie before the first page and after the last
  void ShowPage();
  void ShowContents();
  void ShowPictures(const std::vector<std::string>& pictures);
  void Enlarge(const std::string& slot);

  std::string chapter_;  // in the menu another player may be in another one
  std::vector<Page> pages_;
  std::vector<Chapter> chapters_;
};
