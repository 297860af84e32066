// Long pieces, decoded while they are heard: whole, a single one would fill forty megabytes.
#pragma once

#include <SDL.h>

#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace player {

class Music {
 public:
  static constexpr int rate = 44100;

  Music();
  ~Music();

  void Connect();  // to the mixer, once its device is open

  bool Play(const std::string& channel, const std::string& path, const std::string& file, bool loop,
            double fade);
  void Stop(const std::string& channel, const std::string& path, double fade);
  void StopAll(double fade);
  void Pause(const std::string& channel, bool paused);
  void SetVolume(const std::string& channel, double volume);

  // Adds what is heard now. Called by the mixer, beside the game.
  void Mix(Uint8* samples, int bytes);

 private:
  class Decoder;
  struct Piece {
    std::string channel, path;
    std::unique_ptr<Decoder> decoder;
    double fade;       // of its loudness, in a sample
    double level = 0;  // 0..1
    double volume;     // follows that of its channel
    bool paused = false;
    bool ended = false;
  };

  static void End(Piece& piece, double fade);
  void Mix(Piece& piece, Sint16* samples, int count);

  std::mutex mutex_;
  std::list<Piece> pieces_;
  std::map<std::string, double> volumes_;
  std::vector<Sint16> decoded_;
};

}  // namespace player
