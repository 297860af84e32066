/*
 * Turns waits, clips and typed texts into timers and animations of the scene that end in
 * callbacks. AnimDelay and CubicInterpolation go through DelayFunc, while PrintText and PlayTimer
 * arm timers of their own. Timers are scene objects found by name, so the name decides whether two
 * waits share one. For a text, typing_ holds an entry from PrintText until ShowText, which is
 * reached by the last letter or by a caller in a hurry.
 */
#include "interface/timing.h"

#include <cmath>

#include "interface/int_lock.h"
#include "interface/interface.h"
#include "shared/audio.h"
#include "shared/names.h"

void Timing::AnimPlay(const std::string& object, Action end, const std::string& sound) {
  if (!scene.Exists(object)) {
    if (end) end();
    return;
  }
  // A clip on an object with alp 0 would run unseen.
  if (scene[object].alp == 0) scene[object].alp = 1;
  scene.Play(object, std::move(end));
  // Plays a path under "audio/" or a bare name; a text with a slash that starts otherwise is
  // passed over.
  if (sound.starts_with("audio/") || (!sound.empty() && sound.find('/') == std::string::npos))
    Get<Audio>().PlayAudio("sfx", sound);
}

void Timing::DelayFunc(double delay, Action callback, const std::string& parent, const std::string& name) {
  ++delay_count_;
  // Without a name the count gives each call a timer of its own; with one, an existing timer is
  // armed again.
  const std::string timer = name.empty() ? "tmr_delayfunc_timer_" + std::to_string(delay_count_) : name;
  if (!scene.Exists(timer)) scene.Create(Kind::timer, timer);
  scene.Attach(timer, parent.empty() ? "cmn_timers" : parent);
  scene.Arm(timer, delay, [this, timer, callback = std::move(callback)] {
    // Deleted before the callback runs, since that may ask for the same name again, as each step
    // of CubicInterpolation does. The other way round, the new timer would be deleted.
    scene.Delete(timer);
    if (callback) callback();
  });
}

void Timing::PlayEffectHO(const std::string& object, Action end, double duration,
                          const std::string& resource) {
  const std::string particles = "pfx_effect_ho_" + object;
  scene[object].input = false;
  // Read before the object changes its parent, because it holds the size at which it is shown now.
  // The length of each axis becomes the new scale: a = 3 and b = 4 give a scale_x of 5, and
  // copysign keeps a mirrored object mirrored.
  const Matrix shown = scene.Exists(object) ? scene.FieldMatrix(*scene.Find(object)) : Matrix();
  scene.AttachInPlace(object, InterfaceWidget_Top_Name);
  scene[object].scale_x = std::copysign(std::hypot(shown.a, shown.b), scene[object].scale_x);
  scene[object].scale_y = std::copysign(std::hypot(shown.c, shown.d), scene[object].scale_y);
  Object& effect = scene.Create(Kind::particles, particles);
  effect.res = resource;
  effect.pos_x = scene[object].pos_x + scene[object].drawoff_x;
  effect.pos_y = scene[object].pos_y + scene[object].drawoff_y;
  effect.pos_z = 10;
  effect.blendmode = 2;
  effect.outline_of = object;
  scene.Attach(particles, InterfaceWidget_Top_Name);

  const auto fade = [&](const std::string& name, double held, Action after) {
    scene.Animate(name, &Properties::alp,
                  {{0, Ease::linear, 1}, {held * duration, Ease::linear, 1}, {duration, Ease::linear, 0}},
                  std::move(after));
  };
  // With a duration of 1, the thing starts to fade at 0.5 and the particles at 0.8; both are gone
  // at 1. Only the fade of the thing carries the callback, which deletes both and then calls the
  // end.
  fade(particles, 0.8, {});
  fade(object, 0.5, [this, object, particles, end = std::move(end)] {
    scene.Delete(particles);
    scene.Delete(object);
    if (end) end();
  });
}

void Timing::EndEffectHO(const std::string& object) {
  for (const std::string& shown : {object, "pfx_effect_ho_" + object})
    if (scene.Parent(shown) == InterfaceWidget_Top_Name)
      scene.Animate(shown, &Properties::alp, {{0.2, Ease::linear, 0}},
                    [this, shown] { scene.Delete(shown); });
}

void Timing::PrintText(const std::string& text_object, const std::string& id, double total_time, Action end) {
  const int letters = LetterCount(platform.strings[id]);
  // Ten letters in 3 seconds get 0.3 each. A text without letters gets 0, which avoids a division
  // by zero and lets TypeLetters complete it at once.
  typing_[text_object] = {id, letters > 0 ? total_time / letters : 0, std::move(end)};
  const std::string timer = "tmr_" + text_object;
  scene.Create(Kind::timer, timer);
  scene.Attach(timer, text_object);
  scene[text_object].disprawtext = true;
  TypeLetters(text_object, 0);
}

// A letter waits for the step of the clock at which it is due, so that the whole text takes its time.
void Timing::TypeLetters(const std::string& text_object, size_t shown) {
  const Typing& typing = typing_[text_object];
  const std::string& text = platform.strings[typing.id];
  const auto due = [&](size_t letters) {
    // Gives the step at which a letter is due: at 2.5 steps a letter, these are 3, 5, 8 and 10.
    // The small subtrahend keeps a rounding error from costing a whole step.
    return std::ceil(double(letters) * typing.letter_time / step_time - 1e-6);
  };
  const double now = due(shown);
  size_t letters = 0, bytes = 0;
  // Goes on by whole letters, whose lengths in bytes can differ, so that substr never cuts one in
  // two. Several letters may fall due at one step.
  for (; bytes < text.size() && due(letters) <= now; ++letters) bytes += LetterLength(text, bytes);
  if (due(letters) <= now) return ShowText(text_object);
  scene[text_object].text = text.substr(0, bytes);
  scene.Arm("tmr_" + text_object, (due(letters) - now) * step_time,
            [this, text_object, letters] { TypeLetters(text_object, letters); });
}

void Timing::ShowText(const std::string& text_object) {
  const auto found = typing_.find(text_object);
  if (found == typing_.end()) return;
  // Taken out of the map before anything else, so a second call finds nothing and the end runs
  // once.
  const Typing typing = std::move(found->second);
  typing_.erase(found);
  scene.Delete("tmr_" + text_object);
  scene[text_object].text = typing.id;
  scene[text_object].disprawtext = false;
  if (typing.end) typing.end();  // last, since it may type the next text
}

void Timing::PlayTimer(Action callback, double delay) {
  // All callers share this one timer: a second call arms it again, and StopTimer stops it whoever
  // set it.
  if (!scene.Exists("tmr_common_anm")) scene.Create(Kind::timer, "tmr_common_anm");
  scene.Attach("tmr_common_anm", "cmn_timers");
  scene.Arm("tmr_common_anm", delay, std::move(callback));
}

void Timing::AnimDelay(const std::string& animation, double delay, Action end) {
  if (!scene.Exists(animation)) return;
  scene[animation].active = true;
  DelayFunc(
      delay,
      [this, animation, end = std::move(end), lock = Get<int_lock>().Hold()] {
        scene[animation].alp = 1;
        scene.Play(animation, [end, lock] {
          if (end) end();
        });
      },
      animation, "tmr_" + GetObjectName(animation));
}

void Timing::CubicInterpolation(const std::string& object, double t, double step,
                                const std::vector<Point>& points, Action end) {
  // The weights of a cubic Bezier curve, which add up to 1: at t = 0.5 they are 0.125, 0.375,
  // 0.375 and 0.125. `points` must hold at least four.
  const double u = 1 - t, weights[] = {u * u * u, 3 * u * u * t, 3 * u * t * t, t * t * t};
  Point at;
  for (int i = 0; i < 4; ++i) at = {at.x + weights[i] * points[i].x, at.y + weights[i] * points[i].y};
  scene[object].pos_x = at.x;
  scene[object].pos_y = at.y;
  // One step of the path for each step of the game's clock.
  if (t + step <= 1) {
    DelayFunc(
        0, [=, this] { CubicInterpolation(object, t + step, step, points, end); }, object, object + "_timer");
  } else if (end) {
    end();
  }
}

void Timing::TurnChildGfx(const std::vector<std::string>& parents, bool on) {
  for (const std::string& parent : parents) {
    const std::vector<std::string> children = scene.Children(parent);
    for (const std::string& child : children) {
      const std::string kind = GetObjectPrefix(child);
      // A "gfx" is switched whatever its name, these three kinds only when it ends in "_focus".
      // The parents given are not switched themselves, only what hangs below them, at any depth.
      const bool is_way_on = kind == "gzz" || kind == "gho" || kind == "gmg";
      if (kind == "gfx" || (is_way_on && child.ends_with("_focus"))) scene[child].visible = on;
    }
    TurnChildGfx(children, on);
  }
}
