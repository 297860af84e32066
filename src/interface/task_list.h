// The list of a search: a line for each thing, struck out when it is found.
#pragma once

#include "interface/mod_interface.h"

constexpr Colour TASK_COLOR{0.91765, 0.88235, 0.8549};
constexpr Colour TASK_MARKED_COLOR{0.99216, 0.61176, 0.16863};
constexpr Colour TASK_COMPLETED_COLOR{0.63529, 0.56078, 0.50196};

struct TaskLine {
  std::string text;        // an id
  std::string picture;     // that stands for it in a place's own list
  int left = 1;            // still to be found
  bool is_marked = false;  // something must be done before it can be found
};

class TaskList : public Panel {
 public:
  // `lines` holds them. A place can have a list of its own: that object hangs under `frame` instead.
  TaskList(Hub& hub, const char* lines, const char* frame) : Panel(hub), lines_(lines), frame_(frame) {
    is_modal_ = false;
  }

  void Init() override { scene[name].input = false; }
  void ShowTasks(const std::vector<TaskLine>& tasks, const std::string& own_list);
  void SetTask(size_t line, const TaskLine& task);
  // What was found flies to its line and is gone.
  void Collect(const std::string& thing, size_t line, Action end);

 protected:
  void Closed() override;

 private:
  std::string Line(const std::string& kind, size_t line) const;

  const std::string lines_, frame_;
  std::vector<std::string> pictures_;  // by line
  std::string own_list_, own_list_home_;
};
