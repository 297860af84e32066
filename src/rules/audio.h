// The game's sounds, by the names that content gives them.
#pragma once

#include "shared/hub.h"

class Audio : public Module {
 public:
  using Module::Module;

  // Channels: "sfx", "env", "mus", "mus_env", "voc".
  void PlayAudio(const std::string& channel, const std::string& path, bool loop = false, double fade = 0) {
    platform.sounds.Play(channel, "assets/" + path, loop, fade);
  }
  // A bare name is one of the chapter's own.
  std::string PathOf(const std::string& sound) const;
  void PlayLoop(const std::string& sound) { PlayAudio("env", PathOf(sound), true, 0.3); }
  void StopLoop(const std::string& sound) { platform.sounds.Stop("env", "assets/" + PathOf(sound), 0.3); }
  // The ambience of a place, in place of the one before.
  void EnvPlay(const std::string& path);

 private:
  std::string env_;
};
