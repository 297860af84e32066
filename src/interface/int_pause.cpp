#include "interface/int_pause.h"

#include <algorithm>

#include "interface/int_dialog_video.h"
#include "shared/audio.h"

namespace {

constexpr char cover[] = "obj_int_pause_pause", cover_text[] = "spr_int_pause_pause_text";
constexpr char away[] = "str_int_pause";

}  // namespace

void int_pause::Init() {
  // Whoever builds places looks at them while he works in another window.
  if (platform.config.Flag("level_designer")) return;
  const auto on = [this](const char* message, bool covered) {
    subscriptions_.push_back(platform.messages.Subscribe(message, [=, this](const Record&, Record&) {
      Get<Audio>().PauseAll(covered);
      Cover(away, covered);
    }));
  };
  on("Command_Pause_Show", true);
  on("Command_Pause_Hide", false);
}

void int_pause::PauseLevel(const std::string& reason, bool paused) {
  if (paused)
    reasons_.insert(reason);
  else
    reasons_.erase(reason);
  platform.PauseLevel(!reasons_.empty());
  // Who speaks waits with the picture, and so does all that is heard of a film. Other music plays on.
  const bool is_film = !Get<int_dialog_video>().GetDialogVideoActive().empty();
  platform.sounds.Pause(is_film ? "" : "voc", !reasons_.empty());
  Get<Audio>().VoiceWaits(!reasons_.empty());
}

void int_pause::Cover(const std::string& word, bool covered) {
  if (covered == (std::ranges::find(words_, word) != words_.end())) return;
  PauseLevel(word, covered);
  if (covered) {
    words_.push_back(word);
    Get<Interface>().AddIntToList(name);
  } else {
    std::erase(words_, word);
    Get<Interface>().RemoveIntFromList(name);
  }
  Object& shown = scene[cover];
  if (!words_.empty()) {
    scene[cover_text].text = words_.back();
    scene.StopAnimation(cover, &Properties::alp);
    shown.SetThere(true);
    shown.alp = 1;
    return;
  }
  if (Scene::Frozen(shown)) return shown.SetThere(false);  // no time passes in which it could fade
  shown.input = false;
  scene.Animate(cover_text, scale_xy,
                {{0, Ease::linear, 1, 1}, {0.2, Ease::smooth, 1.2, 1.2}, {0.4, Ease::smooth, 1, 1}});
  scene.Animate(cover, &Properties::alp, {{0.2, Ease::linear, 1}, {0.5, Ease::smooth, 0}},
                [this] { scene[cover].SetThere(false); });
}

template struct Registered<int_pause, "int_pause">;
