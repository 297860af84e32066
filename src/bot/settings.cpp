#include "bot/settings.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr std::pair<const char*, double> usual[] = {{"all_objs_touch", 1},
                                                    {"use_place_clicks", 1},
                                                    {"no_hint_skip", 1},
                                                    {"clicks_before_fake", 4},
                                                    {"clicks_before_stop", 6},
                                                    {"hint_screenshot_time", -1},
                                                    {"step_wait_time", 1.5},
                                                    {"game_lock_check_max", 30},
                                                    {"game_prg_repeats_count", 100},
                                                    {"speed", 5}};

}  // namespace

double BotSetting(const Config& config, const std::string& name) {
  const auto found = std::ranges::find(usual, name, &std::pair<const char*, double>::first);
  return config.Number("bot." + name, found == std::end(usual) ? 0 : found->second);
}
