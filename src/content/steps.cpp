#include "content/steps.h"

#include "content/story_place.h"
#include "interface/int_lock.h"
#include "rules/key_tasks.h"
#include "rules/remarks.h"
#include "rules/timing.h"
#include "rules/tutorial.h"
#include "shared/travel.h"

namespace {

// One that is over at once.
template <class Act>
Step::Run Now(Act act) {
  return [act](StoryPlace& place, const Action& next) {
    act(place);
    next();
  };
}

// One that lasts until the player has answered; meanwhile a lock of the event that plays is off.
template <class Ask>
Step::Run Answered(Ask ask) {
  return [ask](StoryPlace& place, const Action& next) {
    int_lock& lock = place.Get<int_lock>();
    const bool was_locked = lock.IsLocked();
    lock.Lock(false);
    ask(place, [&lock, was_locked, next] {
      lock.Lock(was_locked);
      next();
    });
  };
}

}  // namespace

Step::Step(const Change& change) : run(Now([change](StoryPlace& place) { place.Apply(change); })) {
  changes = {change};
}

Step Play(Name clip, Name sound) {
  return {[=](StoryPlace& place, Action next) { place.PlayClip(clip, sound, std::move(next)); }, clip};
}

Step Wait(double seconds) {
  return {[=](StoryPlace& place, Action next) { place.Get<Timing>().DelayFunc(seconds, std::move(next)); }};
}

Step Remark(Name id) {
  return {Now([id](StoryPlace& place) { place.Get<Remarks>().ShowBbt(id); }), id};
}

Step Take(Name item) {
  const std::string event = "get_" + std::string(item);
  return {Now([event](StoryPlace& place) { place.Do(event); }), event};
}

Step Task(Name id) {
  return {
      Answered([id](StoryPlace& place, Action end) { place.Get<KeyTasks>().KeyTaskAdd(id, std::move(end)); }),
      "str_dialog_task_" + std::string(id)};
}

Step Tip(Name page) {
  return {Answered([page](StoryPlace& place, Action end) {
            place.Get<Tutorial>().TutorialShow(page, std::move(end));
          }),
          "str_" + std::string(page)};
}

Step CloseZone() {
  return {Now([](StoryPlace& place) { place.Get<Travel>().CloseSubRoom(); })};
}

Step Go(Name room) {
  return {Now([room](StoryPlace& place) { place.Get<Travel>().GotoRoom(room); }), room};
}

Step At(double seconds, const Steps& steps) {
  Step step(Now([=](StoryPlace& place) {
    place.Get<Timing>().DelayFunc(seconds, [&place, steps] { place.RunSteps(steps, {}); });
  }));
  step.inside = steps;
  return step;
}

Step Beside(const Steps& steps) { return At(0, steps); }
