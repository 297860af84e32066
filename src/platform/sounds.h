// Sounds by channel and path. Without anything to play them on they are silence.
#pragma once

#include <map>
#include <string>

#include "platform/settings.h"

// What really plays them; a window has one.
class SoundOutput {
 public:
  virtual ~SoundOutput() = default;
  virtual void Play(const std::string& channel, const std::string& path, bool loop, double fade) = 0;
  virtual void Stop(const std::string& channel, const std::string& path, double fade) = 0;
  virtual void StopAll(double fade) = 0;
  // What plays now, on one channel or with "" on all; later sounds are heard.
  virtual void Pause(const std::string& channel, bool paused) = 0;
  virtual void SetVolume(const std::string& channel, double volume) = 0;
};

class Sounds {
 public:
  explicit Sounds(Settings& settings) : settings_(settings) {}

  void SetOutput(SoundOutput* output);

  // Channels: "sfx", "env", "mus", "mus_env", "voc".
  void Play(const std::string& channel, const std::string& path, bool loop = false, double fade = 0);
  void Stop(const std::string& channel, const std::string& path, double fade = 0);
  void StopAll(double fade);
  void Pause(const std::string& channel, bool paused) {
    if (output_) output_->Pause(channel, paused);
  }
  double Length(const std::string& path) const;  // in seconds; 0 for one that can't be read

  // Mixers: "sfx", "env", "soundtrack", "voice". Sounds that are playing follow.
  void SetVolume(const std::string& mixer, double volume);
  void ApplyVolumes();    // when they were set at once
  bool is_muted = false;  // a developer has silenced all
  // For a while some mixers have only this share of what the player has set, or sets meanwhile.
  void SetShares(std::map<std::string, double> shares) {
    shares_ = std::move(shares);
    ApplyVolumes();
  }

 private:
  double VolumeOf(const std::string& mixer) const;

  Settings& settings_;
  SoundOutput* output_ = nullptr;
  std::map<std::string, double> shares_;
};
