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
    if (channel == "voc") voice = path;
  }
  void Stop(const std::string& channel, const std::string& path, double) override {
    sounds.push_back("stop " + channel + " " + path);
    music.erase(path);
    if (voice == path) voice.clear();
  }
  void StopAll(double) override {}
  void Pause(const std::string& channel, bool on) override {
    const auto plays = [&](const std::string& sound) { return sound.starts_with(channel); };
    if (on)
      paused.insert(channel);
    else
      std::erase_if(paused, plays);
  }
  void SetVolume(const std::string& channel, double volume) override { volumes[channel] = volume; }

  std::vector<std::string> sounds;
  std::set<std::string> music;   // that nobody has stopped
  std::string voice;             // the last one, unless somebody has stopped it
  std::set<std::string> paused;  // channels; "" stands for all
  std::map<std::string, double> volumes;
};
