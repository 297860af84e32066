#include "rules/collection.h"

#include <algorithm>

#include "interface/int_button_collectibles.h"
#include "interface/int_button_collectibles2.h"
#include "interface/int_popup.h"
#include "rules/achievements.h"
#include "rules/progress.h"
#include "rules/replays.h"
#include "rules/rooms.h"
#include "rules/travel.h"
#include "rules/tutorial.h"
#include "shared/audio.h"
#include "shared/profile.h"

std::vector<std::string> Collection::ThingIds() {
  std::vector<std::string> ids;
  for (const ChapterRecord& chapter : chapters)
    for (int thing = 1; thing <= things_in_chapter; ++thing)
      ids.push_back(std::to_string(chapter.number) + "_" + std::to_string(thing));
  return ids;
}

int Collection::Pieces(const Profile& profile) {
  int count = 0;
  for (int number = 1; number <= all_pieces; ++number)
    count += int(profile.collection.contains(PieceEvent(number)));
  return count;
}

int Collection::Things(const Profile& profile) {
  return int(std::ranges::count_if(
      ThingIds(), [&](const std::string& id) { return profile.collection.contains(ThingEvent(id)); }));
}

bool Collection::Has(const std::string& event) const {
  return !platform.config.Flag("edition.collector") || zt_global.collection.contains(event);
}

void Collection::Recall() {
  for (const ProgressRow& row : game.progress_names_room)
    if (IsFind(row.event)) Get<Progress>().RecordOf(row.event).done = Has(row.event);
}

void Collection::SetCat() {
  if (!platform.config.Flag("edition.collector")) return;
  const auto tell = [this] {
    Get<Audio>().PlayAudio("sfx", "audio/aud_xx_cat");
    Get<int_popup>().PopupTell("str_int_inventory_cat_tells",
                               {std::to_string(Things(zt_global)), std::to_string(all_things),
                                std::to_string(Pieces(zt_global)), std::to_string(all_pieces)});
  };
  Get<interface>().MakeButton({"obj_int_inventory_cat", tell});
}

void Collection::Find(const std::string& event, const std::string& picture) {
  if (!zt_global.collection.insert(event).second) return;
  const bool is_thing = event.starts_with(thing_);
  const std::string place = Get<Rooms>().GetCurrent();
  const auto explain = [this, is_thing] {
    Get<Tutorial>().TutorialShow(is_thing ? "tutorial_collectibles" : "tutorial_collectibles2");
  };
  if (is_thing) {
    Get<Audio>().PlayAudio("sfx", "audio/aud_hide_sfx");
    Get<int_button_collectibles>().pressed = [this] { Get<Travel>().GotoRoom("rm_collectibles", false); };
    Get<int_button_collectibles>().ShowFind(event.substr(thing_.size()));
    Get<int_button_collectibles>().FlyIn(picture, 0.7, explain);
    platform.phone.Analytics("CollectibleInfo",
                             {{"loc_name", place},
                              {"collectible_found_count", std::to_string(Things(zt_global))},
                              {"collectible_all_count", std::to_string(all_things)},
                              {"place", Get<Replays>().IsOn("exp") ? "exp_room" : "main_game"}});
  } else {
    Get<Audio>().PlayAudio("sfx", "audio/aud_get_coin");
    Get<int_button_collectibles2>().pressed = [this] { Get<Travel>().GotoRoom("rm_collectibles2", false); };
    Get<int_button_collectibles2>().ShowCount(Pieces(zt_global), all_pieces);
    Get<int_button_collectibles2>().FlyIn(picture, 1, explain);
    platform.phone.Analytics("PuzzleInfo",
                             {{"loc_name", place}, {"puzzle_found_count", "1"}, {"puzzle_all_count", "24"}});
  }
  Get<Progress>().Happened(event);
  Get<Achievements>().Check();
}
