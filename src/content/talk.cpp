#include "content/talk.h"

#include "content/story_place.h"
#include "interface/int_lock.h"
#include "rules/talks.h"

Step Talk(Name name, const Names& speakers, Name stands) {
  const auto start = [=](StoryPlace& place, const Action& next) {
    int_lock& lock = place.Get<int_lock>();
    const bool was_locked = lock.IsLocked();
    lock.Lock(false);  // the player leads on
    const auto end = [=, &lock] {
      lock.Lock(was_locked);
      next();
    };
    place.Get<Talks>().DialogCharacterStart(name, {speakers.begin(), speakers.end()}, end, stands);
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
