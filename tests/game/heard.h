// Writes down what would be heard: "sfx assets/audio/aud_press", "stop mus ...".
#pragma once

#include <string>
#include <vector>

#include "platform/sounds.h"

class Heard : public SoundOutput {
 public:
  void Play(const std::string& channel, const std::string& path, bool, double) override {
    sounds.push_back(channel + " " + path);
  }
  void Stop(const std::string& channel, const std::string& path, double) override {
    sounds.push_back("stop " + channel + " " + path);
  }
  void StopAll(double) override {}
  void Pause(bool) override {}
  void SetVolume(const std::string& channel, double volume) override { volumes[channel] = volume; }

  std::vector<std::string> sounds;
  std::map<std::string, double> volumes;
};
