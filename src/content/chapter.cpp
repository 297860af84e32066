/*
 * Starts a chapter: the derived class names its places, the steps of the story's other chapters
 * are counted, then widgets are added and the level is loaded. Describe has to come early, since
 * the replay section and the first room are looked up in the list it leaves in `game`. Places
 * gives the same list without starting anything, and StepsOf uses that to count another chapter on
 * a hub of its own.
 */
#include "content/chapter.h"

#include <algorithm>
#include <map>
#include <set>

#include "content/check.h"
#include "content/story_place.h"
#include "interface/int_button_task.h"
#include "interface/interface.h"
#include "interface/widgets.h"
#include "rules/achievements.h"
#include "rules/gates.h"
#include "rules/levels.h"
#include "rules/progress.h"
#include "rules/replays.h"
#include "shared/audio.h"
#include "shared/chapters.h"
#include "shared/game_modes.h"
#include "shared/names.h"

namespace {

// Counted beside the running game, in a chapter that isn't started; once, since it is the same in every game.
int StepsOf(Platform& platform, Profile& profile, const std::string& level) {
  static std::map<std::string, int> counted;
  // A chapter without a maker is remembered too, with 0 steps, so its mistake is logged once.
  if (const auto known = counted.find(level); known != counted.end()) return known->second;
  LevelDescription description;
  Hub aside(platform, profile, description);
  const MakeModule make = MakerOf(level);
  if (!make) platform.Log("mistake in chapters.h: there is no chapter " + level);
  const std::unique_ptr<Module> module = make ? make(aside) : nullptr;
  Chapter* chapter = dynamic_cast<Chapter*>(module.get());
  // An event stated by several places counts once, as this is a set.
  std::set<std::string> steps;  // some can be done in two ways
  for (const std::string& place : chapter ? chapter->Places() : std::vector<std::string>()) {
    if (!MakerOf(place)) continue;
    if (place.starts_with("rm_")) steps.insert("opn_" + GetObjectName(place));  // not every room states it
    for (const std::string& event : StoryPlace::EventsOf(aside, place))
      if (Progress::IsStep(event)) steps.insert(event);
  }
  return counted[level] = int(steps.size());
}

}  // namespace

void Chapter::Start(const std::string& param) {
  game = {};
  Describe();
  // The pointer switches at the chapter's own row, which isn't counted itself. With 10 and 20
  // steps in the rows above it and 5 below, all of one story, steps_before is 30 and steps_after
  // 5.
  int* steps = &game.steps_before;
  for (const ChapterRecord& other : chapters)
    if (other.level == name)
      steps = &game.steps_after;
    else if (StoryOf(name) == other.story)
      *steps += StepsOf(platform, zt_global, other.level);
  // Only a parameter that names one of the chapter's places can ask for a replay; with any other
  // the story is played.
  const bool is_place = std::ranges::find(game.room_names, param) != game.room_names.end();
  const std::string replay = is_place ? Replays::SectionOf(param) : "";
  AddWidgets(replay);
  // The list may hold other places ahead of the first room, so the prefix decides.
  const auto first_room = std::ranges::find_if(
      game.room_names, [](const std::string& place) { return place.starts_with("rm_"); });
  if (first_room == game.room_names.end()) throw BadFile("The chapter " + name + " has no room to begin in");
  const std::string section = replay.empty() ? StoryOf(name) : replay;
  std::vector<std::string> beside_story = {"rm_credits"};
  if (platform.config.Flag("edition.collector"))
    beside_story.insert(beside_story.end(), {"rm_achievements", "rm_collectibles", "rm_collectibles2"});
  Get<Levels>().LevelLoad(name, section, *first_room, param, beside_story);
  Get<int_button_task>().Update();
  Get<GameModes>().UpdatePerformanceMode();
  Get<Gates>().StartSparkles();
  Get<Achievements>().TellSoon();
  Get<Audio>().LeaveMusEnv();
  // A replay isn't checked, only the chapter as the story plays it.
  if (replay.empty()) Get<Check>().Run();
}

std::vector<std::string> Chapter::Places() {
  game = {};
  Describe();
  // Leaves `game` empty again, so that asking for the places has no trace in it.
  return std::exchange(game, {}).room_names;
}

void Chapter::AddWidgets(const std::string& replay) {
  // One bit of the widgets' `use` mask: no section is the story, `scr` a replay, any other section
  // a visit.
  const int now = replay.empty() ? in_story : replay == "scr" ? in_replay : in_visit;
  const bool is_collector = platform.config.Flag("edition.collector") && !platform.phone.SellsEnergy();
  for (const WidgetRow& widget : ChapterWidgets())
    if ((widget.use & now) && (is_collector || !(widget.use & for_collectors)))
      Get<Interface>().WidgetAdd(widget.name, widget.layer);
}
