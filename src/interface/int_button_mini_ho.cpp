/*
 * Sums up a search as "found/all" on a badge that hangs in a zone while it is in use. ShowTasks
 * takes the tasks and the picture, SetTask and Collect keep the sum right, and Closed sends badge
 * and picture back to their parents.
 */
#include "interface/int_button_mini_ho.h"

#include <algorithm>

namespace {

constexpr char badge[] = "int_button_mini_ho_impl";
constexpr double above_frame_and_list = 150;

}  // namespace

void int_button_mini_ho::PutInto(const std::string& zone, Point at) {
  const Size size = scene.DrawSize(zone);
  // A point equal to the default one counts as none: in a zone of 800 by 600 the badge then stands
  // at -370, 260.
  const Point place = at == Point() ? Point{30 - size.w / 2, size.h / 2 - 40} : at;
  scene.Attach(name, zone);
  scene[name].pos_z = above_frame_and_list;
  scene[badge].pos_x = place.x;
  scene[badge].pos_y = place.y;
}

void int_button_mini_ho::ShowTasks(const std::vector<TaskLine>& tasks, const std::string& picture) {
  tasks_ = tasks;
  Count();
  // A picture that already hangs here is left alone, or the badge would be noted as its home.
  if (scene.Exists(picture) && picture != picture_) {
    picture_ = picture;
    picture_home_ = scene.Parent(picture);
    scene.Attach(picture, "obj_int_button_mini_ho_picture");
    scene[picture].pos_x = scene[picture].pos_y = 0;
    scene[picture].alp = 1;
  }
  Show();
}

void int_button_mini_ho::SetTask(size_t line, const TaskLine& task) {
  tasks_[line] = task;
  Count();
}

void int_button_mini_ho::Count() {
  int found = 0, all = 0;
  for (const TaskLine& task : tasks_) {
    // A line with more left than it counts adds 0 and doesn't lower the sum.
    found += std::max(0, task.counts - task.left);
    all += task.counts;
  }
  scene["txt_int_button_mini_ho_count"].text = std::to_string(found) + "/" + std::to_string(all);
}

void int_button_mini_ho::Collect(const std::string& thing, size_t line, Action end) {
  --tasks_[line].left;
  Count();
  Vanish(thing, std::move(end));
}

void int_button_mini_ho::Fade(double alp, Action end) {
  scene.Animate(name, &Properties::alp, {{fade_time, Ease::decelerate, alp}}, std::move(end));
}

void int_button_mini_ho::Closed() {
  scene.Attach(name, Parent());
  scene[picture_].alp = 0;
  scene.Attach(picture_, picture_home_);
  picture_.clear();
}

template struct Registered<int_button_mini_ho, "int_button_mini_ho">;
