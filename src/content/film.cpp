/*
 * Builds steps that play a film and then give the place its sounds and light back. The step waits
 * for rest, silences the surroundings, starts the film's sound, darkens the place and shows the
 * video. The story goes on only from the callback that ends the video, whether it was skipped or
 * not.
 */
#include "content/film.h"

#include "content/story_place.h"
#include "interface/int_dialog_video.h"
#include "interface/int_inventory.h"
#include "interface/timing.h"
#include "rules/levels.h"
#include "rules/travel.h"
#include "shared/audio.h"

namespace {

// A film begins when nothing moves any more: no zone, and nothing that is on its way into the bar.
void AtRest(StoryPlace& place, const Action& begin) {
  if (!place.Get<Travel>().IsMoving() && !place.Get<int_inventory>().IsReceiving()) return begin();
  // Looks again after each step_time until both are at rest; the place must outlive this waiting.
  place.Get<Timing>().DelayFunc(step_time, [&place, begin] { AtRest(place, begin); });
}

}  // namespace

Step Film(Name name, Name track, const std::map<size_t, std::string>& noises, double skip_time) {
  const std::string sound = "aud_" + name;
  // Copies the name, track and noises, since the step runs after Film has returned; noises came in
  // as a reference.
  const auto play = [=](StoryPlace& place, const Action& next) {
    Audio& audio = place.Get<Audio>();
    audio.StopAllEnv();
    audio.PlayAudio("mus", sound);
    const auto end = [=, &place, &audio, go_on = place.playback.Unlocked(next)](bool is_skipped) {
      if (is_skipped) audio.StopAudio("mus", sound, 0.2);  // then nothing plays any more
      audio.LeaveMusEnv(is_skipped ? "" : sound);
      place.PlayAmbience();
      if (!track.IsEmpty()) audio.PlayMusEnv(track);
      place.Lighten();
      go_on();
    };
    place.Darken(fade_time);
    place.Get<int_dialog_video>().DialogVideoShow("vid_" + place.Own() + "_" + name, end,
                                                  {.name = sound, .noises = noises, .skip_time = skip_time});
  };
  Step film(
      [play](StoryPlace& place, const Action& next) { AtRest(place, [=, &place] { play(place, next); }); },
      "film_" + name);
  // For "trip" in "agency" this asks for "vid_agency_trip", with the title "str_agency_trip", and
  // for the first line "str_agency_trip_1".
  film.prepare = [name](StoryPlace& place) {
    const std::string own = place.Own() + "_" + name, video = "vid_" + own;
    place.props.Need(Kind::video, video, "film");
    place.scene[video].title = "str_" + own;
    place.props.NeedText("str_" + own + "_1");
  };
  return film;
}

Step LastFilm(Name name) {
  Step film = Film(name);
  // The former run is copied into show before it is replaced, or the step would call itself. The
  // end is reported before the film begins, so skipping the film doesn't matter to it.
  film.run = [show = film.run](StoryPlace& place, const Action& next) {
    place.Get<Levels>().ReportEnd();
    show(place, next);
  };
  return film;
}
