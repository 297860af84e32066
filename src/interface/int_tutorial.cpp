/*
 * Shows the tutorial one page at a time, as a bubble with arrows. ShowPage queues a function that
 * looks the page up when its turn comes; Fill then sets text, frame and arrows, and PlaceArrows
 * rearms a timer to keep the arrows at their targets. Press, or a press beside a page that asks
 * nothing, hands the answer to the caller and hides the bubble. Closed stops the timer before it
 * deletes the arrows.
 */
#include "interface/int_tutorial.h"

#include <cmath>

#include "interface/int_blackbartext.h"
#include "interface/int_inventory.h"
#include "interface/int_lock.h"
#include "shared/profile.h"

namespace {

constexpr char bubble[] = "int_tutorial_impl", tip_text[] = "txt_int_tutorial";
constexpr char arrow_name[] = "spr_int_tutorial_arrow";

std::string ArrowName(size_t i) { return arrow_name + std::string("_") + std::to_string(i); }

}  // namespace

void int_tutorial::Init() {
  scene[name].alp = 0;
  const std::pair<const char*, const char*> buttons[] = {
      {"left", "yes"}, {"mid", "no"}, {"right", "skipall"}};
  for (const auto& [place, answer] : buttons)
    Get<Interface>().MakeButton({"obj_int_tutorial_buttons_" + std::string(place),
                                 [this, answer = std::string(answer)] { Press(answer); }});
}

void int_tutorial::ShowPage(const std::string& page, std::function<const TutorialPage*()> wanted,
                            std::function<void(const std::string&)> answer, Action end) {
  Tell(
      [=, this] {
        // page_ and answer_ are set only now, since until its turn comes an earlier page may still
        // be using them.
        const TutorialPage* shown = wanted();
        if (!shown) return false;
        page_ = page;
        answer_ = answer;
        Fill(*shown);
        return true;
      },
      std::move(end));
}

// A room behind an open zone isn't active.
bool int_tutorial::IsSeen(const std::string& target) const {
  if (target.empty()) return true;
  const Object* object = scene.Find(target);
  // The climb ends at the first object that is hidden, inactive or transparent, or that has no
  // parent. Only a target whose climb gets as far as zt_root is seen; one that doesn't exist gives
  // null, and so false.
  while (object && object->parent && object->visible && object->active && object->alp > 0)
    object = object->parent;
  return object && object->name == "zt_root";
}

// What he is doing may open something else.
bool int_tutorial::IsPlayerBusy() const {
  return Get<int_lock>().IsBehind() || !platform.input().Dragged().empty();
}

// What lies open has been read and put away by then, and what it points at lies in the bar.
bool int_tutorial::MustWait() const {
  // Seconds since the last change of state. since_ starts at -1, so a panel that has never opened
  // needn't wait even at game time 0.
  constexpr double pause = 1;
  const std::string open = Get<Interface>().GetIntShown();
  const bool is_covered = !open.empty() || Get<Interface>().IsPlaceHidden();
  const bool has_new_task = zt_global.Played().common.task_is_new;  // that is told first
  // An open map doesn't hold a page back, though it may cover the place.
  return (is_covered && open != "int_map") || has_new_task || is_busy() || Get<int_lock>().IsLocked() ||
         Get<int_blackbartext>().HasItsTime() || Get<int_inventory>().IsReceiving() || IsPlayerBusy() ||
         TimeInState() < pause;
}

void int_tutorial::Fill(const TutorialPage& page) {
  // Set anew for each page, since Opened and a press beside the bubble clear it.
  is_waited_for_ = true;
  Get<int_blackbartext>().BBTHide();  // one thing after the other
  asks_ = page.asks;
  scene[tip_text].text = "str_" + page_;
  scene[tip_text].param = platform.phone.Prices();
  scene["txt_int_tutorial_buttons_left"].text = page.asks ? "str_int_tutorial_yes" : "str_int_tutorial_ok";
  Object& decline = scene["obj_int_tutorial_buttons_mid"];
  decline.SetThere(zt_global.Played().common.tutorial.wanted != TutorialRecord::matters);
  // A page that asks gets an empty handler, so a press beside it does nothing. Otherwise the flag
  // has to be cleared before PressBeside, or Come would hold int_lock while the bubble goes.
  scene["obj_int_tutorial_beside"].event_mdown = page.asks ? Handler() : [this] {
    answer_("empty");
    is_waited_for_ = false;  // what it points at may have to be dragged
    PressBeside();
  };

  // A text 100 high gets the least height, 200; one 180 high gets 230.
  constexpr GridRule height{.border = 50, .min = 200};
  constexpr double corner = 79, middle = 2;
  const Size size{420, height.SizeFor(scene.DrawSize(tip_text).h)};
  Get<Interface>().FrameGridSet("int_tutorial", {size.w, size.h, corner, corner, middle, middle});
  Object& paper = scene[bubble];
  paper.inputrect = Rect::Around(size);
  paper.pos_x = page.at.x;
  paper.pos_y = page.at.y;

  arrows_ = page.arrows;
  points_into_bar_ = false;
  for (size_t i = 0; i < arrows_.size(); ++i) {
    scene.Clone(arrow_name, "_" + std::to_string(i), name);
    const TutorialArrow& arrow = arrows_[i];
    // With x before y the angle is 0 for an arrow straight below its target and pi/2 for one to
    // the right of it.
    scene[ArrowName(i)].ang = std::atan2(arrow.from.x, arrow.from.y);
    if (!arrow.target.starts_with("inv_")) continue;
    points_into_bar_ = true;
    Get<int_inventory>().InventoryOpen();
    Get<int_inventory>().InventoryShowObject(arrow.target);
  }
  PlaceArrows(0);
}

// They go with their targets, and beckon.
void int_tutorial::PlaceArrows(double time) {
  if (arrows_.empty()) return;
  for (size_t i = 0; i < arrows_.size(); ++i) {
    Object& arrow = scene[ArrowName(i)];
    const std::string& pointed_at = arrows_[i].target.empty() ? bubble : arrows_[i].target;
    const Point target = scene.PositionIn(pointed_at, name), from = arrows_[i].from;
    // The arrow swings 0 to 10 units further out than `from`, whatever its length: with {0, 50} it
    // moves between 50 and 60. `from` must not be {0, 0}, as its length divides.
    const double away = 1 + 5 / std::hypot(from.x, from.y) * (1 + std::sin(5 * time));
    arrow.pos_x = target.x + from.x * away;
    arrow.pos_y = target.y + from.y * away;
    arrow.alp = IsSeen(arrows_[i].target) ? 1 : 0;
  }
  scene.Arm("tmr_int_tutorial", 0, [=, this] { PlaceArrows(time + step_time); });
}

void int_tutorial::Press(const std::string& button) {
  // Presses while the bubble moves are dropped, so a button can't answer twice.
  if (GetState() != State::open) return;
  const std::string told = button == "yes" ? "yes" : button == "no" ? "special_features" : "skip";
  platform.phone.Analytics("Tutorial", {{"name", told}});
  answer_(button);
  Hide();
}

void int_tutorial::SkipClick() {
  // The back key counts as "yes", but a page that asks stays until a button is pressed.
  if (!asks_) Press("yes");
}

// While it came, he may have taken up something in the bar.
void int_tutorial::Opened() {
  if (!IsPlayerBusy()) return;
  // Cleared first, so that the bubble doesn't hold int_lock while the player is dragging.
  is_waited_for_ = false;
  ComeAgain();
}

void int_tutorial::Closed() {
  scene.Stop("tmr_int_tutorial");
  // The names are made from the indices, so arrows_ may be cleared only after this.
  for (size_t i = 0; i < arrows_.size(); ++i) scene.Delete(ArrowName(i));
  arrows_.clear();
  if (points_into_bar_) Get<int_inventory>().InventoryRelease();
  QueuePanel::Closed();
}

void int_tutorial::Fade(double alp, Action end) {
  scene.Animate(name, &Properties::alp, {{fade_time, Ease::linear, alp}}, std::move(end));
}

template struct Registered<int_tutorial, "int_tutorial">;
