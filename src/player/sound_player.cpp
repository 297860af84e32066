#include "player/sound_player.h"

#include <cmath>
#include <utility>

#include "platform/sound_files.h"

namespace player {
namespace {

constexpr int voices = 64;
constexpr Uint32 between_attempts = 5000;  // milliseconds

template <class Result>
bool IsReady(const Result& result) {
  return result.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

template <class Work>
auto Beside(Work work) {
  return std::async(std::launch::async, [work = std::move(work)] {
    auto result = work();
    SDL_TLSCleanup();  // nobody else frees what SDL keeps for a thread
    return result;
  });
}

// The driver is the system's own, or one that nobody hears.
bool OpenDevice(const char* driver) {
  if (SDL_WasInit(SDL_INIT_AUDIO)) {
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  Mix_Init(MIX_INIT_OGG);
  SDL_SetHint(SDL_HINT_AUDIODRIVER, driver);
  // Without any device the system's own libraries would fill the log with their complaints.
  return SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && SDL_GetNumAudioDevices(false) != 0 &&
         Mix_OpenAudio(Music::rate, AUDIO_S16SYS, 2, 1024) == 0 && Mix_AllocateChannels(voices) > 0;
}

int Milliseconds(double seconds) { return int(std::lround(seconds * 1000)); }

}  // namespace

SoundPlayer::SoundPlayer(Log log, std::function<void()> no_device)
    : log_(std::move(log)), no_device_(std::move(no_device)) {
  // At the first conversion the library chooses how it converts. Threads that come to that together can leave
  // it without any way, and then no voice is heard: so it chooses before there are any.
  SDL_FreeAudioStream(SDL_NewAudioStream(AUDIO_S16SYS, 1, Music::rate / 2, AUDIO_S16SYS, 2, Music::rate));
  Connect();
}

// The device is left to the system: closing one that sleeps would take half a minute.
SoundPlayer::~SoundPlayer() {
  sounds_.clear();  // freeing a sound ends it
  device_.wait();
  Mix_HookMusic(nullptr, nullptr);
}

// Until somebody can hear it, all plays on for nobody: so music is there, and where it should be, as soon as
// the system has a device.
void SoundPlayer::Connect() {
  if (device_.valid()) device_.wait();
  sounds_.clear();
  connected_at_ = SDL_GetTicks();
  device_ = Beside([this] {
    const bool is_heard = OpenDevice(nullptr);
    if (is_heard || OpenDevice("dummy")) music_.Connect();
    return is_heard;
  });
}

void SoundPlayer::Play(const std::string& channel, const std::string& path, bool loop, double fade) {
  const std::string file = SoundFile(path);
  if (file.empty()) return;
  if (loop || channel.starts_with("mus")) {
    if (!music_.Play(channel, path, file, loop, fade)) CannotPlay(path);
    return;
  }
  auto loading = Beside([device = device_, file] {
    device.wait();  // tells how sounds are kept
    return Chunk(Mix_LoadWAV(file.c_str()));
  });
  sounds_.push_back({channel, path, fade, std::move(loading)});
}

void SoundPlayer::Step() {
  if (!IsReady(device_)) return;
  const bool is_heard = device_.get();
  if (const auto tell = std::exchange(no_device_, nullptr); tell && !is_heard) {  // only when the game starts
    log_("no sound device: the game is silent until there is one");
    tell();
  }
  if (!is_heard && SDL_GetTicks() - connected_at_ > between_attempts) return Connect();
  // Only when all have let go of their voices are these given to others.
  std::erase_if(sounds_, [](const Sound& sound) { return sound.chunk && !Mix_Playing(sound.voice); });
  std::erase_if(sounds_,
                [this](Sound& sound) { return !sound.chunk && IsReady(sound.loading) && !Start(sound); });
}

void SoundPlayer::CannotPlay(const std::string& path) {
  if (missing_.insert(path).second) log_("can't play " + path);
}

bool SoundPlayer::Start(Sound& sound) {
  sound.chunk = sound.loading.get();
  if (!sound.chunk) CannotPlay(sound.path);
  if (!sound.chunk || sound.stopped) return false;
  ApplyVolume(sound);
  sound.voice = Mix_FadeInChannel(-1, sound.chunk.get(), 0, Milliseconds(sound.fade));
  if (sound.paused) Mix_Pause(sound.voice);
  return sound.voice >= 0;
}

void SoundPlayer::End(Sound& sound, double fade) {
  sound.stopped = true;
  if (!sound.chunk) return;
  // The mixer refuses to fade what is not heard yet.
  const bool fades = fade > 0 && !Mix_Paused(sound.voice) &&
                     (Mix_FadingChannel(sound.voice) == MIX_FADING_OUT ||
                      Mix_FadeOutChannel(sound.voice, Milliseconds(fade)) > 0);
  if (!fades) Mix_HaltChannel(sound.voice);
}

void SoundPlayer::Stop(const std::string& channel, const std::string& path, double fade) {
  for (Sound& sound : sounds_)
    if (sound.channel == channel && sound.path == path) End(sound, fade);
  music_.Stop(channel, path, fade);
}

void SoundPlayer::StopAll(double fade) {
  for (Sound& sound : sounds_) End(sound, fade);
  music_.StopAll(fade);
}

void SoundPlayer::Pause(const std::string& channel, bool paused) {
  music_.Pause(channel, paused);
  for (Sound& sound : sounds_) {
    if (!channel.empty() && sound.channel != channel) continue;
    sound.paused = paused;
    if (!sound.chunk) continue;
    if (paused)
      Mix_Pause(sound.voice);
    else
      Mix_Resume(sound.voice);
  }
}

void SoundPlayer::SetVolume(const std::string& channel, double volume) {
  volumes_[channel] = volume;
  music_.SetVolume(channel, volume);
  for (Sound& sound : sounds_) ApplyVolume(sound);
}

// The volume goes with the sound's own data: the voice's volume belongs to the mixer while it fades.
void SoundPlayer::ApplyVolume(Sound& sound) {
  if (sound.chunk)
    Mix_VolumeChunk(sound.chunk.get(), int(std::lround(volumes_[sound.channel] * MIX_MAX_VOLUME)));
}

}  // namespace player
