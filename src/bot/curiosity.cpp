/*
 * Searches the present place breadth first and presses the first thing that has a handler for it,
 * still has presses left and is named by no hint. Gates and things without input are left out
 * together with what lies below them. The counts last until Forget, so repeated calls come to
 * false once nothing more is to be had.
 */
#include "bot/curiosity.h"

#include <algorithm>

#include "bot/settings.h"
#include "rules/hints.h"

bool Curiosity::Touch() {
  const Config& config = game_.platform.config;
  Scene& scene = game_.platform.scene();
  const auto is_wanted = [&](const std::string& name) {
    return (name.ends_with("_collect") && BotSetting(config, "get_collect")) ||
           (name.ends_with("_collect2") && BotSetting(config, "get_screensaver"));
  };
  const auto belongs = [this](const std::string& name) {
    return std::ranges::any_of(game_.hub->Get<Hints>().hint, [&](const auto& record) {
      const Hint& hint = record.second;
      return name == hint.get_obj || name == hint.use_place || name == hint.clk_place;
    });
  };
  std::vector<std::string> below = scene.Children(walk_.Here());
  for (size_t i = 0; i < below.size(); ++i) {
    // A copy, because the children added below can move the vector's storage.
    const std::string name = below[i];
    const Object& object = scene[name];
    const bool leads_away = Walk::IsGate(name) || name.starts_with("obj_int_frame_subroom_button");
    if (!object.input || leads_away) continue;
    for (const std::string& child : scene.Children(name)) below.push_back(child);
    // What was found is gone; what is still there is tried again.
    const double most =
        is_wanted(name) ? BotSetting(config, "clicks_before_stop") : BotSetting(config, "all_objs_touch");
    if (!object.event_mdown || touched_[name] >= most || belongs(name) || !hand_.Press(name)) continue;
    ++touched_[name];
    return true;
  }
  return false;
}
