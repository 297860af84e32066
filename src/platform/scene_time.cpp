// The scene's clock: animations of properties, clips, videos and timers.
#include <algorithm>
#include <cmath>

#include "platform/scene.h"

namespace {

// Each ease maps 0 to 0 and 1 to 1, so a key's value is met exactly whatever the ease. Halfway
// there, accelerate gives 0.25, decelerate 0.75, and linear and smooth 0.5.
double Shape(Ease ease, double part) {
  switch (ease) {
    case Ease::linear:
      return part;
    case Ease::accelerate:
      return part * part;
    case Ease::decelerate:
      return part * (2 - part);
    case Ease::smooth:
      return part * part * (3 - 2 * part);
  }
  return part;
}

// Looks for the first key later than the time and blends towards it from the key before, with the
// ease of the key that is approached. With 10 at 0 s and 20 at 2 s, 0.5 s gives 12.5 when linear.
// Before the first key its own value holds, after the last one the last value, and two keys at the
// same time make a jump. There must be at least one key.
double ValueAt(const std::vector<Key>& keys, double time, int index) {
  const Key* from = &keys.front();
  for (const Key& to : keys) {
    if (time < to.time) {
      const double part = to.time > from->time ? (time - from->time) / (to.time - from->time) : 1;
      return from->values[index] + (to.values[index] - from->values[index]) * Shape(to.ease, part);
    }
    from = &to;
  }
  return from->values[index];
}

// In points, one for each step.
constexpr size_t longest_trail = 60;

// Somebody waits for an object with an end trigger, so it has to come to an end even if it wasn't
// started with Play.
bool Loops(const Object& object) {
  return object.kind != Kind::timer && object.kind != Kind::video && !object.once && !object.end_trigger;
}

// Moves a clip or video on by a step. True at its end.
bool AdvanceFrame(Object& object) {
  const int last = std::max(1, int(std::lround(object.length * frames_per_second))) - 1;
  // The tiny addition keeps a sum of steps that falls just short of a frame from showing the frame
  // before.
  const auto frame_now = [&] { return std::min(last, int(object.time * frames_per_second + 1e-6)); };
  // A frame that was chosen meanwhile is where it goes on; what had come to its end begins again.
  if (object.frame != frame_now())
    object.time = std::clamp(object.frame, 0, last) / frames_per_second;
  else if (object.time >= object.length)
    object.time = 0;
  // The time moves only after the comparison above, which needs the frame and the time as the last
  // step left them.
  object.time += step_time;
  const bool over = !(object.time < object.length - 1e-9);
  const bool loops = Loops(object);
  if (over) object.time = loops ? 0 : object.length;
  object.frame = frame_now();
  return over && !loops;
}

}  // namespace

// For an unknown name nothing happens, and the end is dropped without being run. The first value
// is written at once, so the object doesn't show its old state until the next step.
void Scene::Animate(std::string_view name, const Property& property, const std::vector<Key>& keys, Action end,
                    AnimationOptions options) {
  Object* object = Find(name);
  if (!object) return;
  // This has to come before the new entry is added, or it would be stopped as well.
  StopAnimation(name, property);

  Running running{
      .object = object, .property = property, .keys = keys, .options = options, .end = std::move(end)};
  std::array<double, 3> present{};
  for (int i = 0; i < property.count; ++i) present[i] = object->*property.fields[i];
  // The keys of a relative animation are offsets from where the object is now.
  if (options.relative) running.base = present;
  // Without a key at 0 s the way begins at the present value.
  if (keys.empty() || keys.front().time > 0) {
    Key start(0, Ease::linear, 0);
    if (!options.relative) start.values = present;
    running.keys.insert(running.keys.begin(), start);
  }
  // When no key lies after 0 s there is no way to go: the time far beyond the keys picks the last
  // value at once, and the next step ends the animation.
  const double first = running.keys.back().time <= 0 ? 1e9 : 0;
  for (int i = 0; i < property.count; ++i)
    object->*property.fields[i] = running.base[i] + ValueAt(running.keys, first, i);
  Touch(*object);
  running_.push_back(std::move(running));
}

// Only marks the entries, since an end that Step is running may call this while Step goes through
// the list; Sweep takes them out. The fields keep their present values, and the end of a stopped
// animation isn't run.
void Scene::StopAnimation(std::string_view name, const Property& property) {
  const Object* object = Find(name);
  for (Running& running : running_)
    if (object && running.object == object && running.property && running.property->Shares(property))
      running.stopped = true;
}

bool Scene::FadesForEver(const Object& object) const {
  return std::ranges::any_of(running_, [&](const Running& running) {
    return running.object == &object && running.property && running.property->Shares(&Properties::alp) &&
           !running.stopped && running.IsEndless();
  });
}

void Scene::LetDecorationsMove(bool on) {
  do_decorations_move_ = on;
  // LookAtTouched returns early when nothing is touched. With the root touched, the next step
  // decides anew for all running entries whether they rest. The root has to exist by now.
  Touch(*Find("zt_root"));
}

void Scene::Play(std::string_view name, Action end, const std::string& animfunc) {
  if (!Exists(name)) return;
  // Takes away the entry and the end of an earlier Play, so that the object isn't moved on twice
  // in a step. It also resets `once`, which is why the fields are set after it.
  Stop(name);
  Object& object = (*this)[name];
  if (!animfunc.empty()) object.animfunc = animfunc;
  object.frame = 0;
  object.time = 0;
  object.once = true;
  object.playing = true;
  object.end_trigger = std::move(end);
  running_.push_back({.object = &object});
}

void Scene::Stop(std::string_view name) {
  Object& object = (*this)[name];
  object.playing = false;
  object.once = false;
  object.end_trigger = nullptr;
  // Entries with a property are left alone: a clip that is stopped can still be moving or fading.
  for (Running& running : running_)
    if (running.object == &object && !running.property) running.stopped = true;
}

void Scene::Arm(std::string_view timer, double seconds, Action end, bool playing) {
  if (!Exists(timer)) return;
  Stop(timer);
  Object& object = (*this)[timer];
  object.time = seconds;
  object.playing = playing;
  object.end_trigger = std::move(end);
  // A timer armed without playing keeps its seconds. LookAtTouched gives it an entry once
  // `playing` is set and the object touched.
  if (playing) running_.push_back({.object = &object});
}

// Fields are plain, so what was written to them since the last step takes effect here.
void Scene::LookAtTouched() {
  if (touched_.empty()) return;
  // The list is emptied before the loop, and each flag is reset in it, so that a later change can
  // enter the object again.
  const std::vector<Object*> touched = std::exchange(touched_, {});
  for (Object* object : touched) {
    if (object->deleted) continue;
    object->touched = false;
    // An object that has a live entry already must not get a second one, or it would run at double
    // speed.
    const auto plays = [&](const Running& r) { return r.object == object && !r.property && !r.stopped; };
    if (object->playing && std::ranges::none_of(running_, plays)) running_.push_back({.object = object});
  }
  for (Running& running : running_) {
    const bool stands = !do_decorations_move_ && !running.stopped && running.IsDecoration();
    if (stands) running.Stand();
    // What is endless can rest while it is hidden, since nobody waits for its end. What has an end
    // goes on unseen, so that its end still runs.
    running.rests = stands || Frozen(*running.object) || (running.IsEndless() && !IsShown(*running.object));
  }
}

bool Scene::Running::IsEndless() const {
  // A loop without length counts as finite, in agreement with AdvanceAnimation, which ends it.
  if (property) return options.loop && keys.back().time > 0;
  return object->playing && Loops(*object);
}

// A clip that is played once shows what somebody does, and so does its movement.
bool Scene::Running::IsDecoration() const {
  return property ? options.is_decoration && !object->once : object->kind == Kind::clip && IsEndless();
}

void Scene::Running::Stand() {
  // A clip stands at the frame in the middle of its length, a movement at the place it started
  // from.
  if (!property) object->frame = int(object->length * frames_per_second / 2);
  for (int i = 0; property && i < property->count; ++i) object->*property->fields[i] = base[i];
}

void Scene::AdvanceAnimation(Running& running) {
  running.time += step_time;
  const double length = running.keys.back().time;
  // Whole steps add up to a length only nearly. One that is no number ends, too.
  if (!(running.time < length - 1e-9)) {
    // The remainder carries over into the next round: 2.01 s in a loop of 2 s goes on at 0.01 s.
    if (running.options.loop && length > 0)
      running.time = std::fmod(running.time, length);
    else
      running.ended = true;
  }
  // As smooth as a film, for half of what it costs.
  const bool is_between = std::lround(running.time / step_time) % 2 == 1;
  // The time has already moved on, so the skipped step costs no speed, only a value in between.
  if (running.options.loop && running.options.is_decoration && is_between) return;
  for (int i = 0; i < running.property->count; ++i)
    running.object->*running.property->fields[i] =
        running.base[i] + ValueAt(running.keys, running.ended ? 1e9 : running.time, i);
  changed_ |= running.object->input;
}

void Scene::AdvancePlaying(Running& running) {
  Object& object = *running.object;
  // Somebody has reset the field directly. The entry goes without running its end.
  if (!object.playing) {
    running.stopped = true;
    return;
  }
  if (object.kind == Kind::particles && !object.res.empty()) {
    if (object.trail.size() == longest_trail) object.trail.erase(object.trail.begin());
    object.trail.push_back(FieldMatrix(object).Map({}));
  }
  if (object.kind != Kind::timer && object.kind != Kind::particles) {
    running.ended = AdvanceFrame(object);
  } else if (object.stopwatch) {
    object.time += step_time;
  } else {
    object.time -= step_time;
    running.ended = !(object.time > 1e-9);
    if (running.ended) object.time = 0;
  }
  // Reset before Step runs the end, so that the end finds the object at rest and can start it
  // again.
  if (running.ended) object.playing = object.once = false;
}

void Scene::Advance(Running& running) {
  if (running.stopped || running.rests) return;
  if (running.property)
    AdvanceAnimation(running);
  else
    AdvancePlaying(running);
}

void Scene::Step() {
  LookAtTouched();
  // All values are set before the first end runs, and what an end starts begins with the next step.
  const size_t count = running_.size();
  // The hurry holds for this one step. An entry with eight steps or fewer left comes to its end in
  // it.
  const Object* hurried = std::exchange(hurried_, nullptr);
  for (size_t i = 0; i < count; ++i) {
    Running& running = running_[i];
    // What never ends is in nobody's way.
    const bool can_hurry = !running.object->stopwatch && !running.IsEndless();
    int steps = hurried && can_hurry && Hangs(*running.object, *hurried) ? 8 : 1;
    while (steps-- > 0 && !running.ended) Advance(running);
  }
  for (size_t i = 0; i < count; ++i) {
    Running& running = running_[i];
    // An end that ran earlier in this loop may have stopped this entry, and then its own end is no
    // longer wanted.
    if (!running.ended || running.stopped) continue;
    running.stopped = true;
    // The end is moved out before it runs: it may start something, which can move the list's
    // entries in memory or give the same object a new end trigger. For the same reason `running`
    // isn't used after Run.
    const Action end = std::exchange(running.property ? running.end : running.object->end_trigger, nullptr);
    Run(end);
  }
  Sweep();
}

void Scene::Sweep() {
  std::erase_if(running_, [](const Running& running) { return running.stopped; });
  if (deleted_.empty()) return;
  // The touched objects are plain pointers, so the deleted ones have to leave this list before
  // `deleted_` is emptied.
  std::erase_if(touched_, [](const Object* object) { return object->deleted; });
  std::exchange(deleted_, {}).clear();
}
