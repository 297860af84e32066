/*
 * Reads the profile's set of find events: whether one find counts as made, and how many of each
 * sort there are. The counts go through the possible events and ask for each, so anything else in
 * the set doesn't add to them. The cat on the bar tells both counts.
 */
#include "rules/collection.h"

#include <algorithm>

#include "interface/int_popup.h"
#include "shared/audio.h"
#include "shared/profile.h"

std::vector<std::string> Collection::ThingIds() {
  std::vector<std::string> ids;
  // Grouped by chapter, from 1: "1_1", "1_2", "1_3", then those of the next.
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

void Collection::SetCat() {
  constexpr char cat[] = "obj_int_inventory_cat";
  if (!platform.config.Flag("edition.collector") || !scene.Exists(cat)) return;  // a replay has no bar
  // The counts are worked out when this runs, not when the button is made, so they include later
  // finds.
  const auto tell = [this] {
    Get<Audio>().PlayAudio("sfx", "audio/aud_xx_cat");
    Get<int_popup>().PopupTell("str_int_inventory_cat_tells",
                               {std::to_string(Things(zt_global)), std::to_string(all_things),
                                std::to_string(Pieces(zt_global)), std::to_string(all_pieces)});
  };
  Get<Interface>().MakeButton({cat, tell});
}
