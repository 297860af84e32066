#include "content/film.h"

#include "content/story_place.h"
#include "interface/int_dialog_video.h"
#include "interface/int_inventory.h"
#include "interface/timing.h"
#include "platform/films.h"
#include "rules/travel.h"
#include "shared/audio.h"

namespace {

constexpr double picture_time = 5.5;  // to look at one, and to read its line

// A film begins when nothing moves any more: no zone, and nothing that is on its way into the bar.
void AtRest(StoryPlace& place, const Action& begin) {
  if (!place.Get<Travel>().IsMoving() && !place.Get<int_inventory>().IsReceiving()) return begin();
  place.Get<Timing>().DelayFunc(step_time, [&place, begin] { AtRest(place, begin); });
}

}  // namespace

Step Film(Name name, Name track) {
  const std::string sound = "aud_" + std::string(name), voice = sound + "_voc";
  const auto play = [=](StoryPlace& place, const Action& next) {
    Audio& audio = place.Get<Audio>();
    audio.StopAllEnv();
    audio.PlayAudio("mus", sound);
    audio.PlayAudio("voc", voice);
    const auto end = [=, &place, &audio, go_on = place.playback.Unlocked(next)](bool is_skipped) {
      if (is_skipped) audio.StopAudio("voc", voice, 0.2);
      audio.LeaveMusEnv(sound);
      place.PlayAmbience();
      if (!track.IsEmpty()) audio.PlayMusEnv(track);
      place.Lighten();
      go_on();
    };
    place.Darken();
    place.Get<int_dialog_video>().DialogVideoShow("vid_" + place.Own() + "_" + std::string(name), end);
  };
  Step film(
      [play](StoryPlace& place, const Action& next) { AtRest(place, [=, &place] { play(place, next); }); },
      "film_" + std::string(name));
  film.prepare = [name](StoryPlace& place) {
    const std::string own = place.Own() + "_" + std::string(name), video = "vid_" + own;
    place.props.Need(Kind::video, video, "film");
    Object& film = place.scene[video];
    film.title = "str_" + own;
    film.length = picture_time * double(PicturesOf(place.scene, film).size());
    place.props.NeedText("str_" + own + "_1");
  };
  return film;
}
