// How much of a small search in a zone is found: a badge in its corner, instead of a list.
#pragma once

#include "interface/task_list.h"

class int_button_mini_ho : public SearchList {
 public:
  using SearchList::SearchList;

  // Without a place of its own it hangs in the lower left corner.
  void PutInto(const std::string& zone, Point at);
  void ShowTasks(const std::vector<TaskLine>& tasks, const std::string& picture) override;
  void SetTask(size_t line, const TaskLine& task) override;
  void Collect(const std::string& thing, size_t line, Action end) override;

 private:
  void ShowAnim(Action end) override { Fade(1, std::move(end)); }
  void HideAnim(Action end) override { Fade(0, std::move(end)); }
  void Closed() override;
  void Fade(double alp, Action end);
  void Count();

  std::vector<TaskLine> tasks_;
  std::string picture_, picture_home_;
};
