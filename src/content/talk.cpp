/*
 * Makes a step out of a dialogue: running it starts the talk with the next step as what follows,
 * and its prepare asks for the texts and pictures when the place is built.
 */
#include "content/talk.h"

#include "content/story_place.h"

Step Talk(Name name, const Names& speakers, Name stands, const std::vector<Turn>& turns) {
  const auto start = [=](StoryPlace& place, const Action& next) {
    place.Get<Talks>().DialogCharacterStart(name, {speakers.begin(), speakers.end()},
                                            place.playback.Unlocked(next), stands, turns, place.Own());
  };
  Step talk(start);
  talk.prepare = [=](StoryPlace& place) {
    const std::string talk_text = "str_" + place.Own() + "_" + name + "_";
    // Phrases count from 1, as answers do. If a turn at phrase 2 shows a thing, phrase 2 needs
    // neither text nor speaker's name, while phrases 1 and 3 still need their text.
    std::set<size_t> silent;
    for (const Turn& turn : turns) {
      if (!turn.thing.empty()) {
        silent.insert(turn.phrase);
        place.props.Need(Kind::sprite, turn.thing, "card");
      }
      for (size_t i = 1; i <= turn.answers.size(); ++i)
        place.props.NeedText(talk_text + std::to_string(turn.phrase) + "_question_" + std::to_string(i));
    }
    for (size_t phrase = 1; phrase <= speakers.size(); ++phrase) {
      if (silent.contains(phrase)) continue;
      place.props.NeedText(talk_text + std::to_string(phrase));
      if (!speakers[phrase - 1].IsEmpty())
        place.props.NeedText("str_dialog_character_" + std::string(speakers[phrase - 1]));
    }
  };
  return talk;
}
