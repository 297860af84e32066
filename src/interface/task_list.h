// The list of a search: a line for each thing, struck out when it is found.
#pragma once

#include "interface/interface.h"

constexpr Colour TASK_COLOR{0.91765, 0.88235, 0.8549};
constexpr Colour TASK_MARKED_COLOR{0.99216, 0.61176, 0.16863};
constexpr Colour TASK_COMPLETED_COLOR{0.63529, 0.56078, 0.50196};
std::string InText(const Colour& colour);  // for a word whose text leaves its colour open

constexpr size_t most_lines = 12;  // longer lists have a picture of their own
// What lies with a thing, and comes and goes with it.
constexpr const char* companions[] = {"_shadow", "_over"};
constexpr double picture_fade_time = 0.5, picture_shrink_time = 0.3;

struct TaskLine {
  std::string text;          // an id
  std::string picture;       // that stands for it in a place's own list, or is itself what is asked for
  int left = 1;              // still to be found
  int counts = 1;            // on a badge; a pair is one
  bool is_marked = false;    // something must be done before it can be found
  std::string place = {};    // where a thing of the item panel belongs
  bool fades = false;        // its picture, when it is found; others shrink
  std::string lies_as = {};  // while it is marked it isn't in the item panel, but lies in the scene as this
};

class SearchList : public Panel {
 public:
  explicit SearchList(Hub& hub) : Panel(hub) { is_modal_ = false; }

  virtual void ShowTasks(const std::vector<TaskLine>& tasks, const std::string& own_list) = 0;
  virtual void SetTask(size_t line, const TaskLine& task) = 0;
  // What was found goes where it belongs.
  virtual void Collect(const std::string& thing, size_t line, Action end) = 0;
  virtual void BringIntoSight(const std::string& /*thing*/) {}

 protected:
  void Vanish(const std::string& thing, Action end);  // with what belongs to it
  // A list at the foot of the screen comes up into it, or goes down again.
  void Slide(bool up, Action end);
};

class TaskList : public SearchList {
 public:
  // `lines` holds them. A place can have a list of its own: that object hangs under `frame` instead.
  TaskList(Hub& hub, const char* lines, const char* frame) : SearchList(hub), lines_(lines), frame_(frame) {}

  void ShowTasks(const std::vector<TaskLine>& tasks, const std::string& own_list) override;
  void SetTask(size_t line, const TaskLine& task) override;
  // What was found flies to its line and is gone.
  void Collect(const std::string& thing, size_t line, Action end) override;

 protected:
  void Closed() override;

 private:
  std::string Line(const std::string& kind, size_t line) const;
  void Write(size_t line, const TaskLine& task);

  const std::string lines_, frame_;
  std::vector<std::string> pictures_;  // by line
  std::string own_list_, own_list_home_;
};
