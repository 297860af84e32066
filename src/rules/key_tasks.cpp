/*
 * Keeps the current task and its mark as new in the progress being played, and shows the cards
 * that announce a task or close it.
 */
#include "rules/key_tasks.h"

#include "interface/int_button_task.h"
#include "interface/int_dialog_task.h"
#include "rules/progress.h"
#include "shared/profile.h"

void KeyTasks::KeyTaskSet(const std::string& task) {
  ProgressCommon& common = zt_global.Played().common;
  common.task_current = task;
  common.task_is_new = false;
  Get<int_button_task>().Update();
}

void KeyTasks::KeyTaskAdd(const std::string& task) {
  KeyTaskSet(task);
  zt_global.Played().common.task_is_new = true;
}

void KeyTasks::KeyTaskTell() {
  const ProgressCommon& common = zt_global.Played().common;
  if (!common.task_is_new || told_ == common.task_current) return;
  told_ = common.task_current;
  Get<int_dialog_task>().ShowCard(told_, "new_task", [this, task = told_] {
    ProgressCommon& now = zt_global.Played().common;
    // Another task may be current by now, and its mark must stay for its own card.
    if (now.task_current == task) now.task_is_new = false;
  });
}

void KeyTasks::KeyTaskDone(const std::string& task, const std::string& next) {
  Get<int_dialog_task>().ShowCard(task, "done_task");
  KeyTaskSet(next);
}

void KeyTasks::KeyTaskRecall() {
  std::string last;
  // A later row overwrites an earlier one, and with none done the task ends up empty.
  for (const ProgressRow& row : game.progress_names_room)
    if (given_by_.contains(row.event) && Get<Progress>().IsEventDone(row.event)) last = given_by_[row.event];
  KeyTaskSet(last);
}
