/*
 * Enters a find in the profile, shows it flying to its button, reports it and hands it on as
 * progress. Recall goes the other way, from the profile to the done marks of the chapter's events.
 * The profile comes first in both, so a find is celebrated once, however many games are played.
 */
#include "rules/finds.h"

#include "interface/int_button_collectibles.h"
#include "interface/int_button_collectibles2.h"
#include "rules/achievements.h"
#include "rules/collection.h"
#include "rules/progress.h"
#include "rules/replays.h"
#include "rules/rooms.h"
#include "rules/travel.h"
#include "rules/tutorial.h"
#include "shared/audio.h"
#include "shared/profile.h"

// Without the collector's edition Has is true for every event, so all finds in the list are marked
// done.
void Finds::Recall() {
  for (const ProgressRow& row : game.progress_names_room)
    if (Collection::IsFind(row.event))
      Get<Progress>().RecordOf(row.event).done = Get<Collection>().Has(row.event);
}

void Finds::Find(const std::string& event, const std::string& picture) {
  // A find that is already in the set ends here, with no sound, flight or report. Since the new
  // one goes in at once, the counts below include it.
  if (!zt_global.collection.insert(event).second) return;
  // An empty id leaves the bare prefix. Cut off from "get_collect_item_1_2", it leaves "1_2" for
  // the button.
  const std::string thing = Collection::ThingEvent("");
  const bool is_thing = event.starts_with(thing);
  const std::string place = Get<Rooms>().GetCurrent();
  const auto explain = [this, is_thing] {
    Get<Tutorial>().TutorialShow(is_thing ? "tutorial_collectibles" : "tutorial_collectibles2");
  };
  if (is_thing) {
    Get<Audio>().PlayAudio("sfx", "audio/aud_hide_sfx");
    Get<int_button_collectibles>().pressed = [this] { Get<Travel>().GotoRoom("rm_collectibles", false); };
    Get<int_button_collectibles>().ShowFind(event.substr(thing.size()));
    Get<int_button_collectibles>().FlyIn(picture, 0.7, explain);
    platform.phone.Analytics("CollectibleInfo",
                             {{"loc_name", place},
                              {"collectible_found_count", std::to_string(Collection::Things(zt_global))},
                              {"collectible_all_count", std::to_string(Collection::all_things)},
                              {"place", Get<Replays>().IsOn("exp") ? "exp_room" : "main_game"}});
  } else {
    Get<Audio>().PlayAudio("sfx", "audio/aud_get_coin");
    Get<int_button_collectibles2>().pressed = [this] { Get<Travel>().GotoRoom("rm_collectibles2", false); };
    Get<int_button_collectibles2>().ShowCount(Collection::Pieces(zt_global), Collection::all_pieces);
    Get<int_button_collectibles2>().FlyIn(picture, 1, explain);
    platform.phone.Analytics("PuzzleInfo",
                             {{"loc_name", place}, {"puzzle_found_count", "1"}, {"puzzle_all_count", "24"}});
  }
  Get<Progress>().Happened(event);
  // Checked last, when the profile has the find and the progress has been told.
  Get<Achievements>().Check();
}
