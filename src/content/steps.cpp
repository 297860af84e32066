/*
 * Builds the steps that a story is told with. The run of a step acts on a StoryPlace and calls
 * next when the following step may begin: at once for those made with Now, or after a clip, a
 * movement, a delay or a voice. Beside that, a step can carry what is known without running it,
 * such as its changes, its task and what it needs prepared. ChangesOf gathers those changes, also
 * from steps inside others, and At makes them wait while its inner steps are under way.
 */
#include "content/steps.h"

#include "content/story_place.h"
#include "interface/int_frame_subroom.h"
#include "interface/int_inventory.h"
#include "interface/int_lock.h"
#include "interface/timing.h"
#include "rules/key_tasks.h"
#include "rules/levels.h"
#include "rules/remarks.h"
#include "rules/travel.h"
#include "shared/audio.h"

namespace {

// Who has just left a close-up may go on pressing for so long, and means the room, not who begins to speak.
constexpr double longest_haste = 2;

constexpr double reaching_time = 0.2;  // of her hand, for a tool that lies there

// What moves is whole from its first moment. A video is a tool: it lies still until her hand has come for it,
// as its drawing shows.
void TakeUp(StoryPlace& place, const std::string& thing, Action next) {
  Scene& scene = place.scene;
  if (scene[thing].alp == 0) scene[thing].alp = 1;
  // Only a video still on its first frame is reached for, and only once the place has lived for
  // some time. Anything else goes on at once.
  const bool is_reached_for =
      scene[thing].kind == Kind::video && scene[thing].frame == 0 && place.platform.LivingTime() > 0;
  if (!is_reached_for) return next();
  scene.Play(thing);
  for (const std::string& part : scene.Children(thing))
    if (scene[part].kind == Kind::video) scene.Play(part);
  place.Get<Timing>().DelayFunc(reaching_time, std::move(next));
}

// Until then the clips play, or are still to come.
void LeaveNothingBefore(const std::shared_ptr<bool>& is_over, Steps& steps) {
  for (Step& step : steps) {
    // The earlier condition is kept and must hold as well, so a change inside nested At steps
    // waits for each of them.
    for (Change& change : step.changes)
      change.is_due = [is_over, before = change.is_due] { return *is_over && (!before || before()); };
    LeaveNothingBefore(is_over, step.inside);
  }
}

}  // namespace

// The next step follows within the same call, so whatever act sets going runs on beside the rest
// of the story.
Step Now(std::function<void(StoryPlace&)> act, std::string names) {
  return {[act = std::move(act)](StoryPlace& place, const Action& next) {
            act(place);
            next();
          },
          std::move(names)};
}

// The story does not wait for the fade. The change is also kept in the step, where ChangesOf finds
// it without a run.
Step::Step(const Change& change) : Step(Now([change](StoryPlace& place) { place.stage.Fade(change); })) {
  changes = {change};
}

Changes ChangesOf(const Steps& steps) {
  Changes all;
  // The order is that of the steps, with a step's own changes before those inside it. A later
  // change to the same object thus comes later in the list, too.
  for (const Step& step : steps)
    for (const Changes& changes : {step.changes, ChangesOf(step.inside)})
      all.insert(all.end(), changes.begin(), changes.end());
  return all;
}

Step Play(Name clip, Name sound) {
  return {
      [=](StoryPlace& place, Action next) { place.playback.PlayToLastPicture(clip, sound, std::move(next)); },
      clip};
}

Step PlayToEnd(Name clip, Name sound) {
  // Runs just as Play does; what it adds is the change that tells how the clip is left.
  Step step = Play(clip, sound);
  step.changes = {Ended(clip)};
  return step;
}

Step Wait(double seconds) {
  return {[=](StoryPlace& place, Action next) {
    // The delayed function owns the hold on the lock, so the lock lasts through the wait.
    place.Get<Timing>().DelayFunc(seconds,
                                  [next = std::move(next), lock = place.Get<int_lock>().Hold()] { next(); });
  }};
}

Step Move(Name thing, const std::vector<Pose>& way, Name sound) {
  const auto move = [=](StoryPlace& place, Action next) {
    Scene& scene = place.scene;
    const std::string moved = thing, space = scene.Parent(moved);
    // Carried from pose to pose: one that names no place stays where the last one led, or where
    // the thing lay.
    Point at{scene[moved].pos_x, scene[moved].pos_y};
    const double ang = scene[moved].ang;
    std::vector<Key> path, turns;
    double time = 0;
    for (const Pose& pose : way) {
      // A pose gives its own duration, but a key wants the time since the start: poses of 0.5 and
      // 0.3 seconds become keys at 0.5 and 0.8.
      time += pose.seconds;
      // Looked up when the step runs, and in the space of the thing's parent, which its own
      // position is measured in.
      if (!pose.at.IsEmpty()) at = scene.PositionIn(pose.at.text, space);
      path.push_back({time, Ease::smooth, at.x, at.y});
      // Each angle is added to the one at the start, not to that of the pose before.
      turns.push_back({time, Ease::smooth, ang + pose.ang});
    }
    if (!sound.IsEmpty()) place.Get<Audio>().PlayAudio("sfx", sound);
    scene.Animate(moved, &Properties::ang, turns);
    scene.Animate(moved, pos_xy, path, std::move(next));
  };
  Step step(
      [=](StoryPlace& place, Action next) {
        TakeUp(place, thing, [=, &place, next = std::move(next)] { move(place, next); });
      },
      thing);
  step.prepare = [thing, way](StoryPlace& place) {
    place.props.Need(Kind::sprite, thing, "open");
    for (const Pose& pose : way) place.props.Need(Kind::plain, pose.at, "");
  };
  return step;
}

Step TurnOut(Name tool, Name screw, Name sound, double swing, double seconds) {
  // With 1.6 seconds, the tool takes 0.4 to reach the screw, turns for 0.9, and has 0.3 left to
  // swing back.
  const double way = seconds / 4, turn = seconds * 9 / 16;
  Step step = Move(tool, {{screw, 0, way}, {screw, swing, turn}, {screw, 0, seconds - way - turn}}, sound);
  // The run that Move made is copied into the capture before it is replaced, and is called from
  // within the new one.
  step.run = [=, move = step.run](StoryPlace& place, const Action& next) {
    TakeUp(place, tool, [=, &place] {
      const double ang = place.scene[screw.text].ang;
      // The screw keeps its angle until the tool has arrived, and then turns along with it.
      place.scene.Animate(screw.text, &Properties::ang,
                          {{way, Ease::linear, ang}, {way + turn, Ease::smooth, ang + 3}});
      move(place, [=, &place] {
        // Only when the whole movement is over does the screw go, or the tool would swing back
        // over nothing.
        place.stage.Fade(Delete(screw));
        next();
      });
    });
  };
  step.changes = {Delete(screw)};
  return step;
}

Step Slowly(const Changes& changes, double seconds) {
  Step step([=](StoryPlace& place, Action next) {
    for (const Change& change : changes) {
      // Without a function to apply there is no new look to approach, so Fade does these in its
      // own time.
      if (!change.after) {
        place.stage.Fade(change);
        continue;
      }
      for (const std::string& object : change.names) {
        // Read before the change, which may set the final opacity at once; the animation then
        // starts from here.
        const double before = place.scene[object].alp;
        change.after(place.scene, object);
        if (Scene::Frozen(place.scene[object])) continue;  // nobody sees it come
        place.scene.Animate(object, &Properties::alp,
                            {{0, Ease::linear, before}, {seconds, Ease::linear, place.scene[object].alp}});
      }
    }
    place.Get<Timing>().DelayFunc(seconds, std::move(next));
  });
  step.changes = changes;
  return step;
}

Step Remark(Name id, int variants, bool by_chance) {
  Step step = Now([=](StoryPlace& place) { place.Get<Remarks>().ShowBbt(id, variants, by_chance); });
  step.prepare = [=](StoryPlace& place) {
    // One variant uses the bare id, while three need the id with "_1", "_2" and "_3".
    for (int i = 1; i <= variants; ++i)
      place.props.NeedText(std::string(id) + (variants > 1 ? "_" + std::to_string(i) : ""));
  };
  return step;
}

Step Noise(Name sound) {
  return Now([sound](StoryPlace& place) { place.Get<Audio>().PlayAudio("sfx", sound); });
}

Step Voice(Name sound) {
  return {[sound](StoryPlace& place, const Action& next) {
    place.Get<Audio>().PlayVoice(sound, next);
    // Shared by the press handler and the action that waits for the lock to end. With presses at
    // 0.5 and 1.1 seconds, the first registers that action and the second only moves the point, so
    // one press is made, at the later position.
    const auto hasty = std::make_shared<std::optional<Point>>();  // of several presses, the last
    place.Get<int_lock>().OnPress([&place, hasty, begun = place.platform.GameTime()] {
      const Input& input = place.platform.input();
      // From two seconds on, a press means the voice and ends it; an earlier one is kept for what
      // lies below.
      if (place.platform.GameTime() - begun >= longest_haste) return place.Get<Audio>().EndVoice();
      if (input.IsTooSoon(input.ReachedBelow("obj_int_lock", input.Position()))) return;
      const bool is_first = !*hasty;
      *hasty = input.Position();
      if (is_first)
        place.Get<int_lock>().DoAfterwards([&place, hasty] { place.platform.input().PressLate(**hasty); });
    });
  }};
}

Step Music(Name track, bool loop) {
  return Now([=](StoryPlace& place) { place.Get<Audio>().PlayMusEnv(track, loop); });
}

Step Take(Name item) {
  const std::string event = "get_" + item;
  return Now([event](StoryPlace& place) { place.Do(event); }, event);
}

Step Task(Name id) {
  Step step = Now([id](StoryPlace& place) { place.Get<KeyTasks>().KeyTaskAdd(id); }, "str_dialog_task_" + id);
  step.task = id;
  return step;
}

Step TaskDone(Name id, Name next) {
  Step step =
      Now([=](StoryPlace& place) { place.Get<KeyTasks>().KeyTaskDone(id, next); }, "str_dialog_task_" + id);
  // The step stands for the task that follows, not for the one just done.
  step.task = next;
  return step;
}

Step KeepTask(Name id) {
  Step step = Now([id](StoryPlace& place) { place.Get<KeyTasks>().KeyTaskSet(id); });
  step.task = id;
  return step;
}

Step CloseZone() {
  return Now([](StoryPlace& place) {
    // What is in the hand goes back before the zone is shut.
    place.Get<int_inventory>().GiveBack();
    place.Get<Travel>().ShutSubRoom();
  });
}

Step BlockClose(bool is_blocked) {
  return Now([=](StoryPlace& place) { place.Get<int_frame_subroom>().BlockClose(is_blocked); });
}

Step Go(const std::string& room) {
  return Now(
      [room](StoryPlace& place) {
        place.Get<Interface>().PlaceComesByItself();
        place.Get<Travel>().GotoRoom(room);
      },
      room);
}

Step AskForReview() {
  return Now([](StoryPlace& place) { place.platform.phone.AskPlayer("review"); });
}

Step OfferOtherGames() {
  return Now([](StoryPlace& place) { place.platform.phone.PortWindow("dialog", "promovyr", "endgame"); });
}

Step NextChapter(Name level, Name room) {
  return Now([=](StoryPlace& place) { place.Get<Levels>().NextChapter(level, room); });
}

Step EndStory() {
  return Now([](StoryPlace& place) { place.Get<Levels>().EndStory(); });
}

Step At(double seconds, const Steps& steps) {
  // True at first, so the changes inside are due as long as this step has not been run. Running it
  // sets this to false until the inner steps have ended.
  const auto is_over = std::make_shared<bool>(true);
  Step step = Now([=](StoryPlace& place) {
    *is_over = false;
    // Only the start is put off here: the story goes on at once, and the inner steps play beside
    // it.
    place.Get<Timing>().DelayFunc(seconds,
                                  [=, &place] { place.playback.Run(steps, [is_over] { *is_over = true; }); });
  });
  step.inside = steps;
  // This marks only the list that ChangesOf reads. A step made from a change runs with its own
  // copy, so its fade is not held back.
  LeaveNothingBefore(is_over, step.inside);
  return step;
}

// Even with no delay the inner steps start through Timing, and the story does not wait for them.
Step Beside(const Steps& steps) { return At(0, steps); }
