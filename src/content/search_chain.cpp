/*
 * Leads through a search whose things are found one after the other, where some only count when
 * what they lack has been dragged there. GoOn, called after each change, asks for the first task
 * not yet found; if that lacks something, its icon appears in the panel and can be dragged. Drop
 * then either counts the thing and plays its clip, or sends the icon home. What is found is asked
 * of Searches each time, so the order of the tasks decides what comes next.
 */
#include "content/search_chain.h"

#include <algorithm>
#include <cmath>

#include "interface/int_lock.h"
#include "interface/int_popup.h"
#include "interface/timing.h"
#include "rules/notes.h"
#include "rules/searches.h"
#include "shared/audio.h"
#include "shared/names.h"

namespace {

constexpr double rest_size = 0.7, text_time = 0.6, icon_grow_time = 0.6, icon_zoom_time = 0.3;
constexpr Rect small_area{-10, -10, 20, 20}, large_area{-50, -50, 100, 100};

}  // namespace

SearchChain::SearchChain(StoryPlace& place, const std::string& search, const std::string& text,
                         const Names& tasks, const std::vector<LackRecord>& lacks)
    : place_(place), scene_(place.scene), tasks_(tasks), lacks_(lacks), search_(search), text_(text) {}

const LackRecord* SearchChain::LackOf(const std::string& task) const {
  const auto lack = std::ranges::find_if(lacks_, [&](const LackRecord& one) { return one.task == task; });
  return lack == lacks_.end() ? nullptr : &*lack;
}

// With three tasks and the first found, the answer is the second; it is empty when all are found.
std::string SearchChain::Next() const {
  const std::set<std::string> found = place_.Get<Searches>().Found(search_);
  const auto next =
      std::ranges::find_if(tasks_, [&](const std::string& task) { return !found.contains(Thing(task)); });
  return next == tasks_.end() ? "" : std::string(*next);
}

void SearchChain::Make() {
  place_.props.Need(Kind::text, text_, "");
  for (const LackRecord& lack : lacks_) {
    const std::string task = lack.task, icon = Icon(task), name = "str_" + search_ + "_" + task + "_icon";
    place_.props.Need(Kind::plain, PlaceOf(task), "place");
    place_.props.Need(Kind::clip, Clip(task), "clip");
    place_.props.Need(Kind::sprite, icon, "tag", name);
    Object& lying = scene_[icon];
    lying.drag = lying.clings = true;
    lying.event_menter = [this, icon, name] {
      place_.Get<int_popup>().PopupShow(name);
      Zoom(icon, rest_size, 1);
    };
    lying.event_mleave = [this, icon] {
      // The pointer may leave the icon while it is dragged, and it must keep its full size then.
      if (!is_dragged_) Zoom(icon, 1, rest_size);
    };
    lying.event_dragstart = [this, icon] { Drag(icon); };
    // Its home is read here, before any drag can have moved it.
    lying.event_drop = [this, lack, home = Point{lying.pos_x, lying.pos_y}](const Event& drop) {
      Drop(lack, home, drop.is_by_hand);
    };
  }
}

// A task that lacks something is never found by a press, only by Drop.
bool SearchChain::CanBePressed(const std::string& task) const { return task == Next() && !LackOf(task); }

std::vector<std::string> SearchChain::Hint(const std::string& task) const {
  if (!LackOf(task)) return {Thing(task)};
  return {Icon(task), PlaceOf(task)};
}

void SearchChain::Restore() {
  const std::set<std::string> found = place_.Get<Searches>().Found(search_);
  for (const LackRecord& lack : lacks_)
    if (found.contains(Thing(lack.task)))
      for (const std::string& done : {Icon(lack.task), PlaceOf(lack.task)}) scene_.Delete(done);
}

// --- What the panel shows

void SearchChain::GoOn() {
  const std::string next = Next();
  // GoOn can run several times for the same task; asked_ keeps the text and the spark from
  // starting again.
  if (next.empty() || next == asked_) return;
  const std::string before = std::exchange(asked_, next);
  // After a find the icon comes with a spark, and Offer calls LieReady and Ask itself. On the
  // first call nothing was asked before, so the icon lies there at once.
  if (!before.empty() && LackOf(next)) return Offer(next, Thing(before));
  if (LackOf(next)) LieReady(next);
  Ask(next);
}

void SearchChain::Ask(const std::string& task) {
  scene_[text_].text = "tsk_" + search_ + "_" + task;
  scene_.Animate(text_, &Properties::alp, {{0, Ease::smooth, 0}, {text_time, Ease::smooth, 1}});
}

void SearchChain::Offer(const std::string& task, const std::string& found) {
  place_.Get<Audio>().PlayAudio("sfx", "aud_see_sweep");
  scene_.Animate(text_, &Properties::alp, {{0, Ease::smooth, 1}, {text_time, Ease::smooth, 0}});
  Spark(found, Icon(task), [this, task, held = place_.Get<int_lock>().Hold()] {
    LieReady(task);
    Ask(task);
    scene_.Animate(Icon(task), scale_xy,
                   {{0, Ease::smooth, 0, 0}, {icon_grow_time, Ease::smooth, rest_size, rest_size}});
  });
}

// From the thing that was found to where the next one appears, faster and faster.
void SearchChain::Spark(const std::string& found, const std::string& icon, const Action& end) {
  const std::string spark = "pfx_" + GetObjectName(icon), panel = scene_.Parent(icon);
  // The spark hangs under the panel, so its start must be in the panel's coordinates; the found
  // thing must still be in the scene to give them.
  const Point from = scene_.PositionIn(found, panel), to{scene_[icon].pos_x, scene_[icon].pos_y};
  Object& made = scene_.Create(Kind::particles, spark);
  made.res = "assets/levels/common/fx/inv/fx_spark";
  made.blendmode = 2;
  made.pos_z = 10;
  made.pos_x = from.x;
  made.pos_y = from.y;
  scene_.Attach(spark, panel);
  place_.Get<Timing>().CubicInterpolation(spark, 0, 0.015, {from, from, from, to}, [this, spark, end] {
    scene_.Animate(spark, &Properties::alp, {{0, Ease::linear, 1}, {0.3, Ease::smooth, 0}},
                   [this, spark] { scene_.Delete(spark); });
    // Called when the spark arrives, while it is still fading.
    end();
  });
}

void SearchChain::LieReady(const std::string& task) {
  Object& icon = scene_[Icon(task)];
  icon.alp = 1;
  icon.input = scene_[PlaceOf(task)].input = true;
  icon.inputrect = large_area;
}

void SearchChain::Zoom(const std::string& icon, double from, double to) {
  scene_.Animate(icon, scale_xy, {{0, Ease::smooth, from, from}, {icon_zoom_time, Ease::smooth, to, to}});
}

// --- What is dragged out of it

void SearchChain::Drag(const std::string& icon) {
  is_dragged_ = true;
  place_.Get<Notes>().Close();  // where it belongs may lie beneath what is read
  place_.Get<Cursors>().SetCursor(CURSOR_NULL);
  place_.Get<Audio>().PlayAudio("sfx", "audio/aud_ho_all_take");
  // Zoom or Fly may still be running and would work against the drag.
  scene_.StopAnimation(icon, pos_xy);
  scene_.StopAnimation(icon, scale_xy);
  scene_[icon].scale_x = scene_[icon].scale_y = 1;
  scene_[icon].inputrect = small_area;
}

void SearchChain::Drop(const LackRecord& lack, Point home, bool is_by_hand) {
  const std::string task = lack.task, icon = Icon(task);
  is_dragged_ = false;
  place_.Get<Cursors>().ShowAgain();
  if (!is_by_hand || !scene_.Overlap(icon, PlaceOf(task))) return Fly(icon, home);
  for (const std::string& done : {icon, PlaceOf(task)}) scene_.Delete(done);
  place_.Get<Searches>().Find(Thing(task), [&](const Action& leave) {
    // The find is finished only after the clip: the thing leaves when this has run, and the hold
    // on int_lock lasts until then.
    const auto seen = [this, clip = Clip(task), leave, held = place_.Get<int_lock>().Hold()] {
      place_.stage.Apply(Ended.To({clip}));
      leave();
    };
    place_.playback.PlayClip(Clip(task), lack.sound, seen);
  });
}

void SearchChain::Fly(const std::string& icon, Point home) {
  const Point from{scene_[icon].pos_x, scene_[icon].pos_y};
  // A drop 500 units from home takes 0.3 + 0.2 = 0.5 seconds to return, one right at home still
  // 0.3.
  const double seconds = 0.3 + 0.0004 * std::hypot(from.x - home.x, from.y - home.y);
  place_.Get<Audio>().PlayAudio("sfx", "audio/aud_ho_all_drop");
  scene_[icon].inputrect = large_area;
  scene_.Animate(icon, pos_xy, {{0, Ease::smooth, from.x, from.y}, {seconds, Ease::smooth, home.x, home.y}});
  scene_.Animate(icon, scale_xy, {{0, Ease::smooth, 1, 1}, {seconds, Ease::smooth, rest_size, rest_size}});
}
