#include "content/playback.h"

#include "content/story_place.h"
#include "interface/int_lock.h"
#include "interface/mod_interface.h"
#include "interface/timing.h"
#include "rules/progress.h"
#include "rules/replays.h"
#include "shared/audio.h"

void Playback::Run(const Steps& steps, Action end) {
  if (steps.empty()) {
    if (end) end();
    return;
  }
  const Steps rest(steps.begin() + 1, steps.end());
  steps.front().run(place_, [this, rest, end = std::move(end)] { Run(rest, end); });
}

Action Playback::Unlocked(Action next) {
  int_lock& lock = place_.Get<int_lock>();
  const bool was_locked = place_.scene["obj_int_lock"].input;
  lock.Lock(false);
  return [&lock, was_locked, next = std::move(next)] {
    lock.Lock(was_locked);
    next();
  };
}

void Playback::PlayClip(const std::string& clip, const std::string& sound, Action end) {
  Scene& scene = place_.scene;
  const bool is_film = scene[clip].look == "film";
  const auto show_interface = [this, is_film](bool on) {
    if (is_film) place_.Get<interface>().InterfaceSetVisible(on);
  };
  const auto over = [=, this, &scene, end = std::move(end)] {
    scene[clip].alp = 0;
    if (is_film) place_.Get<Audio>().StopAudio("sfx", sound, 0.6);
    show_interface(true);
    end();
  };
  show_interface(false);
  const bool appears = scene[clip].alp == 0;
  place_.Get<Timing>().AnimPlay(clip, over, sound);
  if (appears) scene.Animate(clip, &Properties::alp, {{0, Ease::linear, 0}, {appear_time, Ease::linear, 1}});
}

void Playback::PlayThen(const Steps& plays, const std::string& event, const Steps& then) {
  Steps all = plays, after = then;
  if (const TogetherRecord* group = place_.outcomes.GetGroups().CompletedBy(event, true)) {
    all.insert(all.end(), group->open.begin(), group->open.end());
    after.insert(after.end(), group->then.begin(), group->then.end());
  }
  if (all.empty()) return Happened(event, after);
  place_.Get<int_lock>().Lock(true);
  ++under_way_;
  Run(all, [=, this] {
    --under_way_;
    place_.Get<int_lock>().Lock(false);
    Happened(event, after);
  });
}

void Playback::Happened(const std::string& event, const Steps& then) {
  if (place_.Get<Replays>().Win(event)) return;
  place_.Get<Progress>().Happened(event);
  ++under_way_;
  Run(then, [this] {
    --under_way_;
    place_.GoOn();
  });
}
