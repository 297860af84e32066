/*
 * Finds the asset path for a sound's name and keeps track of the ambience.
 */
#include "rules/audio.h"

std::string Audio::PathOf(const std::string& sound) const {
  if (sound.find('/') != std::string::npos) return sound;
  const auto section = zt_global.progress.find(hub.prg_current);
  return "audio/" + (section == zt_global.progress.end() ? "" : section->second.common.chapter) + "/" + sound;
}

void Audio::EnvPlay(const std::string& path) {
  // The same ambience plays on unbroken; an empty path only stops the old one.
  if (path == env_) return;
  if (!env_.empty()) platform.sounds.Stop("env", "assets/" + env_, 1);
  env_ = path;
  if (!path.empty()) PlayAudio("env", path, true, 1);
}
