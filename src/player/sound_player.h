// Plays the game's sounds on the computer's loudspeakers. The device opens and effects load beside the game,
// which never waits for them; what is long or goes round is decoded while it is heard.
#pragma once

#include <SDL.h>
#include <SDL_mixer.h>

#include <future>
#include <list>
#include <map>
#include <memory>
#include <set>

#include "platform/log.h"
#include "platform/sounds.h"
#include "player/music.h"

namespace player {

class SoundPlayer : public SoundOutput {
 public:
  SoundPlayer(Log log, std::function<void()> no_device);
  ~SoundPlayer() override;

  void Play(const std::string& channel, const std::string& path, bool loop, double fade) override;
  void Stop(const std::string& channel, const std::string& path, double fade) override;
  void StopAll(double fade) override;
  void Pause(const std::string& channel, bool paused) override;
  void SetVolume(const std::string& channel, double volume) override;

  void Connect();  // to the system's device, at first and whenever that was lost
  void Step();     // starts what has been loaded and frees what has ended

 private:
  struct Free {
    void operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
  };
  using Chunk = std::unique_ptr<Mix_Chunk, Free>;

  struct Sound {
    std::string channel, path;
    double fade;
    std::future<Chunk> loading;
    Chunk chunk;  // none: not yet loaded
    int voice;    // of the mixer, once it plays
    bool paused = false, stopped = false;
  };

  bool Start(Sound& sound);  // false: it can't be played, or need not be any more
  static void End(Sound& sound, double fade);
  void ApplyVolume(Sound& sound);
  void CannotPlay(const std::string& path);

  Log log_;
  std::function<void()> no_device_;  // called once, when none is found
  Music music_;
  std::shared_future<bool> device_;  // false: nobody hears it
  Uint32 connected_at_ = 0;          // milliseconds
  std::list<Sound> sounds_;
  std::map<std::string, double> volumes_;
  std::set<std::string> missing_;
};

}  // namespace player
