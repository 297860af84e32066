#include "shared/audio.h"

#include <algorithm>

#include "platform/sound_files.h"
#include "shared/profile.h"

namespace {

constexpr char rotation[] = "tmr_mus_env";
constexpr int rotating_tracks = 8;
constexpr char sample[] = "levels/common/ad_temp_mus";  // lets the options be heard, beside the music

// In seconds. A track rings on for a moment, while the next one begins.
constexpr std::pair<const char*, double> lengths[] = {{"aud_track1_mus_env", 229},
                                                      {"aud_track2_mus_env", 130},
                                                      {"aud_track3_mus_env", 180},
                                                      {"aud_track4_mus_env", 170},
                                                      {"aud_track5_mus_env", 130},
                                                      {"aud_track6_mus_env", 180},
                                                      {"aud_track7_mus_env", 90},
                                                      {"aud_track8_mus_env", 150},
                                                      {"aud_track9_mus_env", 130},
                                                      {"aud_track10_mus_env", 80},
                                                      {"aud_track11_mus_env", 173},
                                                      {"aud_danger_1_mus", 70},
                                                      {"aud_danger_2_mus", 40},
                                                      {"aud_danger_3_mus", 70},
                                                      {"aud_danger_4_mus", 35},
                                                      {"aud_danger_moment1_mus", 30},
                                                      {"aud_danger_moment2_mus", 60},
                                                      {"aud_before_action_mus", 9},
                                                      {"aud_main_theme_mus", 73},
                                                      {"aud_mg_mus", 68},
                                                      {"aud_ho_mus", 125}};

}  // namespace

std::string Audio::PathOf(const std::string& sound) const {
  if (sound.find('/') != std::string::npos) return "assets/" + sound;
  const std::string chapter = hub.is_inmenunow ? "" : zt_global.Played().common.chapter + "/";
  return "assets/audio/" + chapter + sound;
}

bool Audio::Loops(const std::string& channel, const std::string& path) const {
  const auto sounds = started_.find(channel);
  return sounds != started_.end() && std::ranges::any_of(sounds->second, [&](const Sound& sound) {
           return sound.loop && sound.path == path;
         });
}

void Audio::PlayAudio(const std::string& channel, const std::string& sound, bool loop, double fade) {
  const std::string path = PathOf(sound);
  if (channel != "voc" && platform.config.Flag("developer") && SoundFile(path).empty())
    LogTrace("nothing sounds like " + sound);
  if (channel != "sfx") {
    if (loop && Loops(channel, path)) return;
    if (channel == "mus" && sound != sample) StopAllMus();
    std::vector<Sound>& started = started_[channel];
    std::erase_if(started, [&](const Sound& other) { return !other.loop && other.path == path; });
    started.push_back({path, loop});
  }
  platform.sounds.Play(channel, path, loop, fade);
}

void Audio::StopAudio(const std::string& channel, const std::string& sound, double fade) {
  const std::string path = PathOf(sound);
  std::erase_if(started_[channel], [&](const Sound& started) { return started.path == path; });
  platform.sounds.Stop(channel, path, fade);
}

void Audio::StopAll(const std::string& channel, const std::string& but) {
  const std::string kept = PathOf(but);
  std::erase_if(started_[channel], [&](const Sound& sound) {
    if (sound.path == kept) return false;
    platform.sounds.Stop(channel, sound.path, 0.5);
    return true;
  });
}

void Audio::StopAllMus(const std::string& but) {
  StopAll("mus", but);
  StopMusEnv();
}

void Audio::EnvPlay(const std::vector<std::string>& sounds, double fade) {
  std::erase_if(started_["env"], [&](const Sound& sound) {
    const bool stays =
        std::ranges::any_of(sounds, [&](const std::string& wanted) { return PathOf(wanted) == sound.path; });
    if (!stays) platform.sounds.Stop("env", sound.path, 0.5);
    return !stays;
  });
  for (const std::string& sound : sounds) PlayAudio("env", sound, true, fade);
}

void Audio::PlayMusEnv(const std::string& track, bool loop) {
  std::string path = track;
  if (track.empty()) {
    int number = random_track_;
    while (number == random_track_) number = platform.Random(1, rotating_tracks);
    random_track_ = number;
    path = "audio/mus_env/aud_track" + std::to_string(number) + "_mus_env";
  } else {
    random_track_ = 0;
  }
  StopTrack();
  PlayAudio("mus_env", path, false, 0.5);

  const auto known =
      std::ranges::find_if(lengths, [&](const auto& length) { return path.find(length.first) != path.npos; });
  const double length =
      known != std::end(lengths) ? known->second : std::max(1.0, platform.sounds.Length(PathOf(path)));
  if (!scene.Exists(rotation)) {
    scene.Create(Kind::timer, rotation);
    scene.Attach(rotation, "cmn_timers");
  }
  scene.Arm(rotation, length, [=, this] { PlayMusEnv(loop ? track : "", loop); });
}

void Audio::StopTrack() {
  for (const Sound& sound : std::exchange(started_["mus_env"], {}))
    platform.sounds.Stop("mus_env", sound.path, 2);
}

void Audio::StopMusEnv() {
  scene.Stop(rotation);
  StopTrack();
}

void Audio::PlayVoice(const std::string& sound) {
  if (SoundFile(PathOf(sound)).empty())
    VolumeFadingOff();
  else
    VolumeFadingOn();
  PlayAudio("voc", sound);
}

void Audio::VolumeFadingOn() {
  const double voice = platform.settings["voice"], music = platform.settings["soundtrack"],
               ambience = platform.settings["env"];
  if (voice <= 0.15 || music <= 0.15) return;
  std::map<std::string, double> levels;
  const auto sink = [&](double lead, double voice_level, double music_level) {
    levels = {{"voice", voice_level}, {"soundtrack", music_level}};
    if (voice - ambience < lead) levels["env"] = 0.6;
  };
  if (voice - music < 0.3)
    sink(0.3, 0.7, 0.2);
  else if (voice - music < 0.9)
    sink(0.9, 0.8, 0.3);
  platform.sounds.SetLevels(levels);
}

void Audio::VolumeFadingOff() { platform.sounds.SetLevels({}); }
