// The things of a scene that must be put back in their places: a window of slots, out of which each is
// dragged to where it belongs.
#pragma once

#include "interface/task_list.h"

class int_itempanel : public SearchList {
 public:
  using SearchList::SearchList;

  void Init() override;
  void ShowTasks(const std::vector<TaskLine>& tasks, const std::string& own_list) override;
  void SetTask(size_t line, const TaskLine& task) override;
  void Collect(const std::string& thing, size_t line, Action end) override;
  void BringIntoSight(const std::string& thing) override;
  void Conceal(const std::string& thing);  // it lies in its place already, and doesn't count yet
  void ArrowClick(int direction);          // -1: left, 1: right

  std::function<void(const std::string& thing)> put_back;  // the player has found its place

 private:
  struct Item {
    std::string thing, place;
    std::string parent;  // in the scene, where it belongs
    Properties there = {};
    double size = 1;  // that fits into a slot
    bool is_concealed = false;
  };

  void ShowAnim(Action end) override { Slide(true, std::move(end)); }
  void HideAnim(Action end) override { Slide(false, std::move(end)); }
  void Closed() override;
  Item* Find(const std::string& thing);
  void TakeOut(const TaskLine& task);
  void FlyIn(const TaskLine& task);
  void PutBack(const Item& item, double alp);
  void StartDrag(const std::string& thing);
  void Drop(const Event& drop);
  void Zoom(const std::string& thing, double zoom);
  void Arrange(double time);

  std::vector<Item> items_;
  int slots_ = 7;
  int left_ = 0;  // index of the leftmost visible item
};
