/*
 * Runs a search where two halves of a thing are pressed one after the other. Pick hands each press
 * to Pairs, which keeps what is picked on either side, and then derives light, hint and remark
 * from the state before and after. If the halves match, both are reported to Searches as found.
 * Show gives the halves without a partner the same Pick, and ClearAway removes them.
 */
#include "content/search_halves.h"

#include "content/check.h"
#include "content/light.h"
#include "interface/int_blackbartext.h"
#include "rules/remarks.h"
#include "rules/searches.h"
#include "shared/audio.h"

Halves::Halves(StoryPlace& place, const std::string& search, const std::string& view,
               const SearchRecord& record)
    : place_(place),
      search_(search),
      view_(view),
      ends_(record.pair),
      sound_(record.pair_sound),
      wrong_pairs_(record.wrong_pairs) {}

std::string Halves::Half(const std::string& task, size_t side) const {
  return "spr_" + search_ + "_" + task + std::string(ends_[side]);
}

void Halves::Make() {
  for (const std::string& half : place_.scene.Children(Lost()))
    for (const char* part : {"", "_add"}) place_.Get<Check>().MayHave(half + part);
  for (int i = 1; i <= wrong_pairs_; ++i)
    place_.props.NeedText(RemarkOnWrongPair() + "_" + std::to_string(i));
}

void Halves::Show() {
  const size_t before = ("spr_" + search_ + "_").size();
  for (const std::string& half : place_.scene.Children(Lost()))
    for (size_t side : {0, 1}) {
      const std::string end = ends_[side];
      if (!half.ends_with(end)) continue;
      // Cuts off the front and the end: with the search "a" and the end "_l", "spr_a_hat_l" has 11
      // characters, and 11 - 6 - 2 leaves the 3 of "hat".
      const std::string task = half.substr(before, half.size() - before - end.size());
      place_.scene[half].input = true;
      place_.scene[half].event_mdown = [this, task, side] { Pick(task, side); };
    }
  PointAtOther();
}

void Halves::ClearAway() { place_.scene.Delete(Lost()); }

void Halves::PickTo(const std::string& task) {
  if (pairs_.Picked(1) == task) Pick(task, 0);
}

void Halves::Pick(const std::string& task, size_t side) {
  place_.platform.input().SwitchesByPress(Half(task, side));
  // A copy, because Pick on the next line changes the pairs and the rest compares the two states.
  const Pairs before = pairs_;
  const bool is_pair = pairs_.Pick(task, side);
  place_.Get<Audio>().PlayAudio("sfx", sound_);
  Light(Half(task, side), pairs_.Picked(side).empty() ? 0 : 1);
  // Puts out the light of a half that was picked before this press and no longer is.
  for (size_t each : {0, 1})
    if (!before.Picked(each).empty() && pairs_.Picked(each).empty())
      Light(Half(before.Picked(each), each), 0);
  PointAtOther();
  const bool is_second = !before.Picked(0).empty() || !before.Picked(1).empty();
  // Pressing the picked half again puts it back, which is no wrong pair and gets no remark.
  const bool is_put_back = before.Picked(side) == task;
  if (is_second && !is_pair && !is_put_back && wrong_pairs_ > 0)
    place_.Get<Remarks>().ShowBbt(RemarkOnWrongPair(), wrong_pairs_);
  if (!is_pair) return;
  if (wrong_pairs_ > 0) place_.Get<int_blackbartext>().PutAside();  // that on the last one
  for (size_t each : {0, 1}) place_.Get<Searches>().Find(Half(task, each));
}

// A hint shows what is missing to the half that is picked.
void Halves::PointAtOther() {
  std::vector<std::string> other;
  for (size_t side : {0, 1}) {
    const std::string picked = pairs_.Picked(side), fits = Half(picked, 1 - side);
    if (!picked.empty() && place_.scene.Exists(fits)) other = {fits};
  }
  // The list goes there even when it is empty, as with nothing picked or a half whose partner does
  // not exist.
  place_.Get<Searches>().PointAt(other);
}

// What is let go at once was lit for a moment, too. The light lies over all that hides the half.
void Halves::Light(const std::string& half, double stays) {
  constexpr double above_all = 100;
  const std::string light = half + "_add";
  NeedLight(place_.scene, half, light);
  // True only until the light has moved to the view, so the setup is done once and later picks
  // just animate.
  if (place_.scene.Parent(light) == half) {
    const Object& lit = place_.scene[half];
    Object& shown = place_.scene[light];
    shown.ang = lit.ang;
    shown.scale_x = lit.scale_x;
    shown.scale_y = lit.scale_y;
    shown.pos_z = above_all;
    place_.scene.AttachInPlace(light, view_);
  }
  // Key times count from the start: full at 0.3 seconds, and at 0.6 either still full or gone.
  place_.scene.Animate(light, &Properties::alp, {{0.3, Ease::smooth, 1}, {0.6, Ease::smooth, stays}});
}
