/*
 * Answers what number a bot setting has, and whether a clicker setting names an event that exists.
 * The numbers come from the configuration, with the table below to fall back on. The check relies
 * on no list of events: it starts the chapters one after another, each in a game of its own, and
 * asks there.
 */
#include "bot/settings.h"

#include <algorithm>
#include <iterator>

#include "rules/application.h"
#include "shared/chapters.h"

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

constexpr std::string_view clicker = "bot.clicker.";

}  // namespace

// For "speed" it asks for "bot.speed" and hands 5 along; a name without a row gets 0.
double BotSetting(const Config& config, const std::string& name) {
  const auto found = std::ranges::find(usual, name, &std::pair<const char*, double>::first);
  return config.Number("bot." + name, found == std::end(usual) ? 0 : found->second);
}

std::string FaultOfClicker(const std::string& key) {
  // Other keys pass without the cost of starting a game.
  if (!key.starts_with(clicker)) return "";
  const std::string event = key.substr(clicker.size());
  const bool can_happen = std::ranges::any_of(chapters, [&](const ChapterRecord& chapter) {
    Application game({.home = "/dev/null", .trace = [](const std::string&) {}});  // nothing is kept there
    game.Start(chapter.level);
    game.platform.Update(1);
    return game.game.Row(event) != nullptr;
  });
  return can_happen ? "" : "there is no event called " + event;
}
