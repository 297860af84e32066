#include "content/talk.h"

#include "content/story_place.h"
#include "rules/talks.h"

Step Talk(Name name, const Names& speakers, Name stands) {
  const auto start = [=](StoryPlace& place, const Action& next) {
    place.Get<Talks>().DialogCharacterStart(name, {speakers.begin(), speakers.end()}, place.Unlocked(next),
                                            stands);
  };
  Step talk(start);
  talk.prepare = [=](StoryPlace& place) {
    for (size_t phrase = 1; phrase <= speakers.size(); ++phrase) {
      place.NeedText("str_" + place.Own() + "_" + std::string(name) + "_" + std::to_string(phrase));
      place.NeedText("str_dialog_character_" + std::string(speakers[phrase - 1]));
    }
  };
  return talk;
}
