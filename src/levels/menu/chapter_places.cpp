/*
 * Asks each chapter's own module for its places, keeps those of one prefix and pairs them with the
 * events that count as finds. A module is built just for this question and is destroyed when its
 * turn in the loop ends.
 */
#include "levels/menu/chapter_places.h"

#include "content/chapter.h"
#include "content/story_place.h"
#include "platform/files.h"
#include "rules/collection.h"
#include "shared/chapters.h"
#include "shared/names.h"

namespace {

std::vector<std::string> FindsIn(Hub& hub, const std::string& place) {
  std::vector<std::string> events = StoryPlace::EventsOf(hub, place);
  std::erase_if(events, [](const std::string& event) { return !Collection::IsFind(event); });
  return events;
}

}  // namespace

std::vector<ChapterPlace> PlacesOfChapters(Hub& hub, const std::string& prefix) {
  std::vector<ChapterPlace> places;
  for (const ChapterRecord& record : chapters) {
    const std::string level = record.level;
    if (!MakerOf(level)) continue;  // still to come
    const std::unique_ptr<Module> module = MakerOf(level)(hub);
    Chapter* chapter = dynamic_cast<Chapter*>(module.get());
    if (!chapter) continue;
    for (const std::string& place : chapter->Places()) {
      // A place without a registered maker is left out, as a chapter without one is.
      if (GetObjectPrefix(place) != prefix || !MakerOf(place)) continue;
      const std::string texts = "assets/levels/" + level + "/" + place + "/texts";
      // A place without a text file is listed all the same.
      if (FileExists(texts + ".xml")) hub.platform.strings.Load(texts);
      places.push_back({level, place, FindsIn(hub, place)});
    }
  }
  return places;
}
