// The game's sounds. It remembers what it has started, so that one place's ambience gives way to the next
// one's, music to music, and all of it to a voice.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "shared/hub.h"

class Audio : public Module {
 public:
  using Module::Module;

  // Channels: "sfx", "env", "mus", "mus_env", "voc". A path is one below the assets; a bare name is one of
  // the chapter's own sounds. What loops already does not start again, unless it is an effect. Effects that
  // sound alike are heard once in a moment.
  void PlayAudio(const std::string& channel, const std::string& sound, bool loop = false, double fade = 0);
  void StopAudio(const std::string& channel, const std::string& sound, double fade = 0);
  void StopAllEnv(const std::string& but = "") { StopAll("env", {but}); }
  void StopAllVoc(const std::string& but = "") { StopAll("voc", {but}); }
  void PauseAll(bool paused);
  std::string PathOf(const std::string& sound) const;

  // The ambience of a place, in place of the one before. What both have plays on.
  void EnvPlay(const std::vector<std::string>& sounds, double fade = 0);

  // Of music one piece plays at a time: whatever begins takes the place of the one before.
  void StopAllMus();
  // Background music: a track, and then the rotation, or with `loop` that track again and again. Without a
  // track the rotation goes on.
  void PlayMusEnv(const std::string& track = "", bool loop = false);
  // What the track belongs to is over, or nothing has played yet: after a moment the rotation goes on, unless
  // other music has begun.
  void LeaveMusEnv(const std::string& track = "");

  // Somebody speaks. Where that was recorded, music and ambience sink: until VolumeFadingOff, since he may
  // have more to say, or with `spoken` until that comes, after his last word.
  void PlayVoice(const std::string& sound, const Action& spoken = {});
  void EndVoice();                                     // for who waits until it has spoken
  double VoiceLength(const std::string& sound) const;  // in seconds; 0: nobody has recorded it
  // Music and ambience sink to a share of what the player has set; the voice stays as loud as he wants it.
  void VolumeFadingOn();
  void VolumeFadingOff();
  void VoiceWaits(bool flag);  // the voice pauses, and nothing sinks for it meanwhile

 private:
  struct Sound {
    std::string path;
    bool loop;
  };
  struct Music {
    std::string channel, path;
    bool loop;
  };

  bool HasJustBegun(const std::string& path);
  bool Loops(const std::string& channel, const std::string& path) const;
  void PlayLater(const std::string& track, double seconds);
  void StopAll(const std::string& channel, const std::vector<std::string>& but);

  std::map<std::string, std::vector<Sound>> started_;  // ambience and voices, by channel
  std::map<std::string, double> begun_;                // when an effect was last heard, by its file
  Music music_ = {};                                   // what plays now
  int random_track_ = 0;                               // the last one
  bool is_sunk_ = false;                               // for a voice
  std::set<std::string> missing_;                      // that developers have been told of
};
