/*
 * Slides a notice in from one edge of the screen, lets it stay a while and slides it out again.
 * Announce queues the filling, ShowAnim moves the body in, and Opened starts Stay, whose timer
 * ends in Hide. A press on its button hides it sooner. FlyIn sends a copy of a found thing to the
 * notice's icon, and HideAnim ends that effect.
 */
#include "interface/notice.h"

#include "interface/timing.h"
#include "shared/audio.h"

namespace {

constexpr double beyond_edge = 150, within_edge = 110, notice_time = 0.6, rise_time = 0.25;

}  // namespace

// With edge 1 the body waits at 150 and is shown at -110; with -1 the signs are the other way
// round.
Notice::Notice(Hub& hub, int edge, double stay_time)
    : QueuePanel(hub), hidden_x_(edge * beyond_edge), shown_x_(-edge * within_edge), stay_time_(stay_time) {
  is_modal_ = false;
  DIRECTION = edge;
}

void Notice::Init() {
  scene[Body()].pos_x = hidden_x_;
  Get<Interface>().MakeButton({Body() + "_button", [this] {
                                 // Hidden first, so that whatever `pressed` opens finds the notice
                                 // already leaving.
                                 Hide();
                                 if (pressed) pressed();
                               }});
}

void Notice::Announce(Action fill, Action told) {
  Tell(
      [fill = std::move(fill)] {
        fill();
        return true;
      },
      std::move(told));
}

void Notice::ShowAnim(Action end) {
  has_been_read_ = false;
  Get<Audio>().PlayAudio("sfx", "audio/aud_achievement_show");
  scene.Animate(Body(), &Properties::pos_x, {{notice_time, Ease::decelerate, shown_x_}}, std::move(end));
}

void Notice::HideAnim(Action end) {
  // A press can hide it before the time is up, with the timer still running.
  scene.Stop("tmr_" + name + "_hide");
  Get<Timing>().EndEffectHO(flying_);
  Get<Audio>().PlayAudio("sfx", "audio/aud_achievement_hide");
  scene.Animate(Body(), &Properties::pos_x, {{notice_time, Ease::accelerate, hidden_x_}}, std::move(end));
}

void Notice::Opened() {
  scene[Particles()].active = true;
  scene.Animate(Particles(), &Properties::alp, {{0, Ease::linear, 0}, {rise_time, Ease::smooth, 1}});
  Stay(stay_time_);
}

// No time passes while the pointer rests on it. After something else that the player has to read, its time
// begins anew.
void Notice::Stay(double seconds) {
  constexpr double step = 0.5;
  // Looks every half second: 3 seconds pass in six steps, and the last one, with 0.5 left, hides
  // it.
  scene.Arm("tmr_" + name + "_hide", step, [=, this] {
    const bool is_read = platform.input().Hovered() == Body() + "_button";
    has_been_read_ |= is_read;
    const std::string above = Get<Interface>().GetIntShown();
    if (!above.empty() && above != "int_deploy_inv")
      Stay(stay_time_);
    else if (is_read)
      Stay(seconds);
    else if (seconds > step)
      Stay(seconds - step);
    else
      Hide();
  });
}

void Notice::Closed() {
  scene[Particles()].active = false;
  QueuePanel::Closed();
}

void Notice::FlyIn(const std::string& found, double seconds, Action end) {
  const std::string icon = "spr_" + name + "_icon", flying = found + "_found";
  // `end` is called here too, so that the caller goes on even if nothing can fly.
  if (!scene.Exists(found) || !scene.Exists(icon)) return end();
  flying_ = flying;
  // A copy, since the thing itself is gone from its place.
  scene.Clone(found, "_found", scene.Parent(found));
  Get<Timing>().PlayEffectHO(flying, {}, seconds);
  Get<Timing>().DelayFunc(seconds, std::move(end));
  const Object& shown = scene[flying];
  const double big = shown.scale_x * 1.5, small = scene[icon].draw_width / shown.draw_width;
  Point goal = scene.PositionIn(icon, InterfaceWidget_Top_Name);
  // The body may still be sliding in. Adding the rest of its way aims at where the icon will be,
  // not where it is now.
  goal.x += (shown_x_ - scene[Body()].pos_x) * scene[name].scale_x;
  scene.Animate(flying, scale_xy,
                {{rise_time, Ease::decelerate, big, big}, {seconds, Ease::smooth, small, small}});
  // It keeps its place while it grows, and only then flies.
  scene.Animate(
      flying, pos_xy,
      {{rise_time, Ease::linear, shown.pos_x, shown.pos_y}, {seconds, Ease::smooth, goal.x, goal.y}});
}
