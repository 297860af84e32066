/*
 * Runs a list of steps one after another, each starting the next from its callback, and turns the
 * end of such a run into an event of the story. PlayThen holds the player's lock during the plays;
 * then Happened records the event, runs what follows without a lock and lets the place go on. A
 * shared Turn, carried by the callbacks, keeps the lock and marks that something is under way.
 */
#include "content/playback.h"

#include <algorithm>

#include "content/story_place.h"
#include "interface/int_lock.h"
#include "interface/timing.h"
#include "rules/progress.h"
#include "rules/replays.h"

void Playback::Run(const Steps& steps, Action end) {
  RunFrom(0, std::make_shared<const Steps>(steps), std::move(end));
}

// The list is shared, since a step may call back long after Run has returned.
void Playback::RunFrom(size_t step, const std::shared_ptr<const Steps>& steps, Action end) {
  if (step == steps->size()) {
    HideClips(*steps, step);
    if (end) end();
    return;
  }
  const Step& now = (*steps)[step];
  if (now.IsClip()) HideClips(*steps, step);
  now.run(place_, [=, this, end = std::move(end)] { RunFrom(step + 1, steps, end); });
}

void Playback::HideClips(const Steps& steps, size_t before) {
  // Later steps count even before they run. Of the clips A, B, A, the first A stays when B begins,
  // because the last step names it again; at the end B and the second A are hidden.
  for (size_t i = 0; i < before; ++i) {
    const std::string& clip = steps[i].names;
    const auto changes_it = [&](const Step& step) {
      return std::ranges::any_of(step.changes, [&](const Change& change) {
        return std::ranges::find(change.names, clip) != change.names.end();
      });
    };
    const auto speaks_of_it = [&](const Step& later) { return later.names == clip || changes_it(later); };
    if (!steps[i].IsClip() || changes_it(steps[i]) ||
        std::any_of(steps.begin() + i + 1, steps.end(), speaks_of_it))
      continue;
    place_.stage.Fade(Hide.To({clip}));
  }
}

Action Playback::Unlocked(Action next) {
  const std::shared_ptr<Turn> turn = waited_for_.lock();
  if (!turn || !turn->lock) return next;
  // This frees the player. The returned action takes a new lock before it goes on, and keeps the
  // turn alive to hold it.
  turn->lock = nullptr;
  return [this, turn, next = std::move(next)] {
    turn->lock = place_.Get<int_lock>().Hold();
    next();
  };
}

void Playback::PlayClip(const std::string& clip, const std::string& sound, Action end) {
  PlayToLastPicture(clip, sound, [this, clip, end = std::move(end)] {
    place_.scene[clip].alp = 0;
    end();
  });
}

bool Playback::LooksLike(const std::string& look, const std::string& clip) const {
  const Object* shown = place_.scene.Find(clip);
  return shown && shown->look == look && place_.platform.LivingTime() > 0;
}

void Playback::PlayToLastPicture(const std::string& clip, const std::string& sound, Action end) {
  Scene& scene = place_.scene;
  const bool appears = scene[clip].alp == 0;
  place_.Get<Timing>().AnimPlay(clip, std::move(end), sound);
  if (appears && (Acts(clip) || HasHand(clip)))
    scene[clip].alp = 1;
  else if (appears)
    scene.Animate(clip, &Properties::alp, {{0, Ease::linear, 0}, {appear_time, Ease::linear, 1}});
}

void Playback::PlayThen(const Steps& plays, const std::string& event, const Steps& then) {
  Steps all = plays, after = then;
  if (const TogetherRecord* group = place_.outcomes.GetGroups().CompletedBy(event, true)) {
    all.insert(all.end(), group->open.begin(), group->open.end());
    after.insert(after.end(), group->then.begin(), group->then.end());
  }
  if (all.empty()) return Happened(event, after);
  const auto last_clip =
      std::find_if(all.rbegin(), all.rend(), [](const Step& step) { return step.IsClip(); });
  if (last_clip != all.rend()) {
    // The name is copied before the insert makes last_clip invalid. The base of a reverse iterator
    // lies one past its element: if the last clip has index 3, base has index 4, and the new step
    // goes in right before the clip.
    const std::string clip = Acts(last_clip->names) ? last_clip->names : "";
    all.insert(std::prev(last_clip.base()),
               Now([event, clip](StoryPlace& place) { place.outcomes.Uncover(event, clip); }));
  }
  const auto turn = std::make_shared<Turn>(under_way_, place_.Get<int_lock>().Hold());
  waited_for_ = turn;
  Run(all, [=, this] {
    *turn = {};
    // The turn was emptied first, so the lock is off even if a callback still holds the turn.
    Happened(event, after);
  });
}

void Playback::Happened(const std::string& event, const Steps& then) {
  // When this answers true, nothing more follows: no outcome, no further steps and no GoOn.
  if (place_.Get<Replays>().Win(event)) return;
  place_.outcomes.Happen(event);
  const auto turn = std::make_shared<Turn>(under_way_);
  Run(then, [this, turn] {
    *turn = {};
    place_.GoOn();
  });
}
