/*
 * Serves as the base for rooms outside the story, with their sound, their way out and a window
 * that explains what the pointer is on. PreOpen makes the story wait and Close lets it go on, so
 * the two must come in pairs. Explain hooks an object up; entering it fills and places the window,
 * leaving it starts a timer that hides it. Names of the room's own objects all go through Own.
 */
#include "levels/menu/bonus_room.h"

#include <algorithm>

#include "interface/interface.h"
#include "interface/timing.h"
#include "levels/menu/room_button.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "shared/cursors.h"
#include "shared/names.h"

namespace {

constexpr double explanation_time = 0.2, reading_time = 4, margin = 10;

}  // namespace

// The room's name goes between the object's prefix and the rest, so each room has a window and
// buttons of its own.
std::string BonusRoom::Own(const std::string& object) const {
  return GetObjectPrefix(object) + "_" + GetObjectName(name) + "_" + GetObjectName(object);
}

void BonusRoom::MakeExit(const std::string& button) {
  MakeRoomButton(hub, Own("obj_btn_" + button), [this] { Leave(); }, Own("spr_btn_exit_focus"));
}

void BonusRoom::PreOpen() {
  Get<Interface>().StoryWaits(true);
  if (ambience_.empty())
    Get<Audio>().StopAllEnv();
  else
    Get<Audio>().EnvPlay({ambience_}, 1);
  Get<Audio>().PlayMusEnv(music_, true);
}

void BonusRoom::Close() {
  HideExplanation();
  Get<Interface>().StoryWaits(false);
  Get<Audio>().LeaveMusEnv(music_);
}

bool BonusRoom::GoBack() {
  Get<Audio>().PlayAudio("sfx", "audio/aud_click_menu");
  Leave();
  return true;
}

void BonusRoom::Leave() {
  // Where there is no way to return, the player still lands in a fixed room.
  if (!Get<Travel>().Return()) Get<Travel>().GotoRoom("rm_extra");
}

// --- What the pointer is on

void BonusRoom::Explain(const std::string& object, std::function<std::vector<std::string>()> lines) {
  // The lines are asked for on each entry and not stored as text, so they show the state of that
  // moment.
  scene[object].event_menter = [this, object, lines = std::move(lines)] { ShowExplanation(object, lines()); };
  // A finger has gone again before it could be read.
  scene[object].event_mleave = [this] {
    Get<Cursors>().ShowCursor(CURSOR_DEFAULT);
    // A mouse hides the window without delay, a lifted finger leaves it for 4 seconds.
    Get<Timing>().DelayFunc(
        platform.input().IsLifted() ? reading_time : 0, [this] { HideExplanation(); }, name, "tmr_" + name);
  };
}

void BonusRoom::ShowExplanation(const std::string& object, const std::vector<std::string>& lines) {
  // A timer left from the previous object would hide the window that is about to open.
  scene.Delete("tmr_" + name);
  Get<Cursors>().ShowCursor(CURSOR_LOUPE);
  const std::string window = Own("obj_window");
  Size size{0, 0};
  auto line = lines.begin();
  for (const std::string& text : scene.Children(window)) {
    if (scene[text].kind != Kind::text) continue;
    // Texts beyond the last line are emptied and take no room; lines beyond the last text are
    // dropped.
    scene[text].text = line == lines.end() ? "" : *line++;
    if (scene[text].text.empty()) continue;
    const Size drawn = scene.DrawSize(text);
    // Positions are middles, counted from the top: heights 20 and 30 give 10 and 35, and a total
    // of 50. The next loop takes off half of it, leaving -15 and 10 around the window's centre.
    scene[text].pos_y = size.h + drawn.h / 2;
    size = {std::max(size.w, drawn.w), size.h + drawn.h};
  }
  for (const std::string& text : scene.Children(window))
    if (scene[text].kind == Kind::text) scene[text].pos_y -= size.h / 2;
  size = {size.w + 50, size.h + 34};
  Get<Interface>().FrameGridSet(GetObjectName(name) + "_window", {size.w, size.h, 20, 20, 2, 2});

  // Above it, or below where the screen ends.
  const Point middle = scene.PositionIn(object, name);
  const double away = (scene.DrawSize(object).h + size.h) / 2;
  // On a width of 1024 a window of 300 gives 352, so its middle stays between 160 and 864. The
  // window must leave room for both margins, as clamp needs its bounds in order.
  const double reach = (platform.ApplicationWidth() - size.w) / 2 - margin;
  Object& shown = scene[window];
  shown.pos_x = std::clamp(middle.x, 512 - reach, 512 + reach);
  // With an object 40 high and a window of 100, away is 70. At y 100 the top edge would be at -20,
  // so the window goes below, to 170.
  shown.pos_y = middle.y - away - size.h / 2 < margin ? middle.y + away : middle.y - away;
  scene.Animate(window, &Properties::alp, {{explanation_time, Ease::linear, 1}});
}

void BonusRoom::HideExplanation() {
  scene.Animate(Own("obj_window"), &Properties::alp, {{explanation_time, Ease::linear, 0}});
}
