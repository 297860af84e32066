#include "rules/key_tasks.h"

#include "interface/int_button_task.h"
#include "interface/int_dialog_task.h"
#include "rules/progress.h"
#include "shared/profile.h"

void KeyTasks::KeyTaskSet(const std::string& task) {
  zt_global.Played().common.task_current = task;
  Get<int_button_task>().Update();
}

void KeyTasks::KeyTaskAdd(const std::string& task, Action end) {
  KeyTaskSet(task);
  Get<int_dialog_task>().ShowCard(task, "new_task", std::move(end));
}

void KeyTasks::KeyTaskDone(const std::string& task, const std::string& next, Action end) {
  Get<int_dialog_task>().ShowCard(task, "done_task", std::move(end));
  KeyTaskSet(next);
}

void KeyTasks::KeyTaskRecall() {
  std::string last;
  for (const ProgressRow& row : game.progress_names_room)
    if (given_by_.contains(row.event) && Get<Progress>().IsEventDone(row.event)) last = given_by_[row.event];
  KeyTaskSet(last);
}
