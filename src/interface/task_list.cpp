/*
 * Writes the lines of a search and sends what was found to them. ShowTasks fills the lines and
 * keeps the picture of each in pictures_; SetTask and Collect index that vector, so ShowTasks must
 * come first. A place's own list is only borrowed: ShowTasks hangs it under frame_, and Closed
 * gives it back to the parent kept in own_list_home_.
 */
#include "interface/task_list.h"

#include <algorithm>

#include "interface/int_popup.h"
#include "interface/timing.h"
#include "shared/audio.h"
#include "shared/names.h"

std::string InText(const Colour& colour) {
  return "r='" + std::to_string(colour.r) + "' g='" + std::to_string(colour.g) + "' b='" +
         std::to_string(colour.b) + "'";
}

void SearchList::Vanish(const std::string& thing, Action end) {
  for (const char* companion : companions) scene.Delete(thing + companion);
  Get<Audio>().PlayAudio("sfx", "audio/aud_hide_sfx");
  Get<Timing>().PlayEffectHO(thing, std::move(end));
}

void SearchList::Slide(bool up, Action end) {
  constexpr double time = 0.45, shown = 700, hidden = 878;
  scene.Animate(name + "_impl", &Properties::pos_y,
                {{time, up ? Ease::decelerate : Ease::accelerate, up ? shown : hidden}}, std::move(end));
}

std::string TaskList::Line(const std::string& kind, size_t line) const {
  return kind + "_" + name + "_task_" + std::to_string(line + 1);
}

void TaskList::ShowTasks(const std::vector<TaskLine>& tasks, const std::string& own_list) {
  pictures_.assign(std::max(most_lines, tasks.size()), "");
  for (size_t line = 0; line < pictures_.size(); ++line)
    Write(line, line < tasks.size() ? tasks[line] : TaskLine());
  for (const TaskLine& task : tasks) scene[task.picture].alp = task.left < 1 ? 0 : 1;
  // A list that is already borrowed is passed over; otherwise frame_ would be taken for its home,
  // and Closed couldn't give it back.
  if (scene.Exists(own_list) && own_list != own_list_) {
    own_list_ = own_list;
    own_list_home_ = scene.Parent(own_list);
    scene.Attach(own_list, frame_);
    scene[own_list].alp = 1;
    scene[own_list].input = true;
  }
  scene[lines_].visible = own_list_.empty();
  Show();
}

void TaskList::SetTask(size_t line, const TaskLine& task) {
  Write(line, task);
  // A count that falls from 2 to 1 changes the text alone; the picture stays until nothing is
  // left.
  if (task.left > 0) return;
  if (task.fades)
    scene.Animate(task.picture, &Properties::alp,
                  {{0, Ease::linear, 1}, {picture_fade_time, Ease::smooth, 0}});
  else
    scene.Animate(task.picture, scale_xy,
                  {{0, Ease::linear, 1, 1}, {picture_shrink_time, Ease::smooth, 0, 0}});
}

void TaskList::Write(size_t line, const TaskLine& task) {
  const bool is_found = task.left < 1;
  pictures_[line] = task.picture;
  // The mark wins over the colour for found things.
  const Colour colour = task.is_marked ? TASK_MARKED_COLOR : is_found ? TASK_COMPLETED_COLOR : TASK_COLOR;
  Object& text = scene[Line("txt", line)];
  text.text = task.text.empty() ? ""
              : task.left > 1   ? "str_int_taskpanel_pattern_multiple"
                                : "str_int_taskpanel_pattern";
  text.param = {std::to_string(colour.r), std::to_string(colour.g), std::to_string(colour.b),
                platform.strings[task.text], std::to_string(task.left)};
  Object& strike = scene["spr_" + GetObjectName(name) + "_task_line_" + std::to_string(line + 1)];
  strike.visible = is_found;
  // Measured after the text and its parameters are set, since the strike must fit the new words.
  strike.draw_width = scene.DrawSize(Line("txt", line)).w + 16;
  // The pointer tells what a picture stands for.
  Object& picture = scene[task.picture];
  picture.input = !is_found;
  picture.event_menter = [this, name = task.text] { Get<int_popup>().PopupShow(name); };
}

void TaskList::Collect(const std::string& thing, size_t line, Action end) {
  // The line's picture is the first choice. Without one the thing flies to the line itself, or to
  // the own list as a whole if that is up.
  const std::string goal = scene.Exists(pictures_[line]) ? pictures_[line]
                           : own_list_.empty()           ? Line("obj", line)
                                                         : own_list_;
  // This must come before the positions and scales are read: the effect moves the thing under the
  // top widget and rewrites its scale, and the goal is measured in that widget. The effect lasts 1
  // second by default, as long as the flight below, and then deletes the thing.
  Vanish(thing, [this, end = std::move(end)] {
    Get<Audio>().PlayAudio("sfx", "audio/aud_holist_sfx");
    end();
  });
  const Point to = scene.PositionIn(goal, InterfaceWidget_Top_Name);
  const Object& found = scene[thing];
  const double x = found.scale_x, y = found.scale_y, small = 0.4;
  scene.Animate(thing, scale_xy,
                {{0.3, Ease::decelerate, 1.4 * x, 1.4 * y}, {1, Ease::smooth, small * x, small * y}});
  scene.Animate(thing, pos_xy,
                {{0.3, Ease::linear, found.pos_x, found.pos_y}, {1, Ease::smooth, to.x, to.y}});
  scene.Animate(Line("spr", line), &Properties::alp,
                {{0.6, Ease::linear, 0}, {0.9, Ease::decelerate, 1}, {1.2, Ease::decelerate, 0}});
}

void TaskList::Closed() {
  if (own_list_.empty()) return;
  scene[own_list_].alp = 0;
  scene[own_list_].input = false;
  scene.Attach(own_list_, own_list_home_);
  // Being empty again, it lets the next ShowTasks borrow a list and show the common lines.
  own_list_.clear();
}
