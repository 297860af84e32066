// Writes down what would be heard: "sfx assets/audio/aud_press", "stop mus ...".
#pragma once

#include <set>
#include <string>
#include <vector>

#include "platform/sounds.h"

class Heard : public SoundOutput {
 public:
  void Play(const std::string& channel, const std::string& path, bool, double) override {
    sounds.push_back(channel + " " + path);
    if (channel.starts_with("mus")) music.insert(path);
  }
  void Stop(const std::string& channel, const std::string& path, double) override {
    sounds.push_back("stop " + channel + " " + path);
    music.erase(path);
  }
  void StopAll(double) override {}
  void Pause(bool) override {}
  void SetVolume(const std::string& channel, double volume) override { volumes[channel] = volume; }

  std::vector<std::string> sounds;
  std::set<std::string> music;  // that nobody has stopped
  std::map<std::string, double> volumes;
};
