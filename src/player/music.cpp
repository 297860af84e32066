/*
 * Plays Ogg Vorbis files by decoding them while the mixer asks for samples. Play opens a decoder
 * and puts a piece into the list; from then on the mixer's callback adds the pieces that aren't
 * paused to its buffer and takes out those that have ended. Stop and StopAll mark pieces, which
 * the callback then fades and removes. The list and the volumes are shared with that callback, so
 * the lock is held wherever they are used.
 */
#include "player/music.h"

#include <SDL_mixer.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>

namespace player {
namespace {

// How far a loudness between 0 and 1 moves in one stereo sample to go the whole way in that time:
// 0.4 seconds give 1/17640. No time at all gives 1, a single step.
double Step(double seconds) { return 1 / std::max(1.0, seconds * Music::rate); }

}  // namespace

// Gives out stereo samples at the mixer's rate, whatever the file holds.
class Music::Decoder {
 public:
  Decoder(const std::string& file, bool loop) : loop_(loop) {
    is_open_ = ov_fopen(file.c_str(), &file_) == 0;
    if (!is_open_) return;
    const vorbis_info* info = ov_info(&file_, -1);
    converted_.reset(
        SDL_NewAudioStream(AUDIO_S16SYS, Uint8(info->channels), int(info->rate), AUDIO_S16SYS, 2, rate));
  }
  ~Decoder() {
    if (is_open_) ov_clear(&file_);
  }
  Decoder(const Decoder&) = delete;

  bool IsOpen() const { return is_open_ && converted_; }

  // Less than asked for at the end.
  int Read(Sint16* samples, int bytes) {
    while (SDL_AudioStreamAvailable(converted_.get()) < bytes && Decode()) {
    }
    return std::max(0, SDL_AudioStreamGet(converted_.get(), samples, bytes));
  }

 private:
  bool Decode() {
    char buffer[8192];
    int section;
    const long count =
        ov_read(&file_, buffer, sizeof buffer, SDL_BYTEORDER == SDL_BIG_ENDIAN, 2, 1, &section);
    if (count > 0) return SDL_AudioStreamPut(converted_.get(), buffer, int(count)) == 0;
    // A gap in the data is no end: the next read goes on behind it.
    if (count == OV_HOLE) return true;
    // The length is asked first, for a looped file without any sound would be begun anew for ever.
    if (loop_ && ov_pcm_total(&file_, -1) > 0) return ov_pcm_seek(&file_, 0) == 0;
    // The converter keeps back some of the last samples until it is told that no more will come.
    SDL_AudioStreamFlush(converted_.get());
    return false;
  }

  struct Free {
    void operator()(SDL_AudioStream* stream) const { SDL_FreeAudioStream(stream); }
  };

  OggVorbis_File file_{};
  std::unique_ptr<SDL_AudioStream, Free> converted_;
  bool is_open_, loop_;
};

Music::Music() = default;
Music::~Music() = default;

void Music::Connect() {
  Mix_HookMusic(
      [](void* music, Uint8* samples, int bytes) { static_cast<Music*>(music)->Mix(samples, bytes); }, this);
}

bool Music::Play(const std::string& channel, const std::string& path, const std::string& file, bool loop,
                 double fade) {
  auto decoder = std::make_unique<Decoder>(file, loop);
  if (!decoder->IsOpen()) return false;
  // Locked after the file has been opened, so the mixer doesn't wait for the disk.
  const std::lock_guard lock(mutex_);
  pieces_.push_back({channel, path, std::move(decoder), Step(fade), 0, volumes_[channel]});
  return true;
}

void Music::End(Piece& piece, double fade) {
  // A paused piece isn't mixed, so its fade would not move on: it ends at once.
  piece.ended = piece.paused || fade <= 0;
  piece.fade = -Step(fade);
}

void Music::Stop(const std::string& channel, const std::string& path, double fade) {
  const std::lock_guard lock(mutex_);
  for (Piece& piece : pieces_)
    if (piece.channel == channel && piece.path == path) End(piece, fade);
}

void Music::StopAll(double fade) {
  const std::lock_guard lock(mutex_);
  for (Piece& piece : pieces_) End(piece, fade);
}

void Music::Pause(const std::string& channel, bool paused) {
  const std::lock_guard lock(mutex_);
  for (Piece& piece : pieces_)
    if (channel.empty() || piece.channel == channel) piece.paused = paused;
}

void Music::SetVolume(const std::string& channel, double volume) {
  const std::lock_guard lock(mutex_);
  volumes_[channel] = volume;
}

void Music::Mix(Uint8* samples, int bytes) {
  const std::lock_guard lock(mutex_);
  for (Piece& piece : pieces_)
    if (!piece.paused) Mix(piece, reinterpret_cast<Sint16*>(samples), bytes / int(sizeof(Sint16)));
  std::erase_if(pieces_, [](const Piece& piece) { return piece.ended; });
}

void Music::Mix(Piece& piece, Sint16* samples, int count) {
  decoded_.resize(size_t(count));
  const int read = piece.decoder->Read(decoded_.data(), count * int(sizeof(Sint16))) / int(sizeof(Sint16));
  const double volume = volumes_[piece.channel], glide = Step(0.4);
  for (int i = 0; i < read; ++i) {
    // Left and right alternate, so both values move once for the pair and the two sides stay
    // equally loud.
    if (i % 2 == 0) {
      piece.level = std::clamp(piece.level + piece.fade, 0.0, 1.0);
      piece.volume += std::clamp(volume - piece.volume, -glide, glide);
    }
    const double sum = samples[i] + decoded_[size_t(i)] * piece.level * piece.volume;
    samples[i] = Sint16(std::clamp(sum, -32768.0, 32767.0));
  }
  if (read < count || (piece.fade < 0 && piece.level == 0)) piece.ended = true;
}

}  // namespace player
