#include "platform/sounds.h"

#include "platform/files.h"
#include "platform/sound_files.h"

void Sounds::SetOutput(SoundOutput* output) {
  output_ = output;
  ApplyVolumes();
}

void Sounds::Play(const std::string& channel, const std::string& path, bool loop, double fade) {
  if (output_) output_->Play(channel, path, loop, fade);
}

void Sounds::Stop(const std::string& channel, const std::string& path, double fade) {
  if (output_) output_->Stop(channel, path, fade);
}

void Sounds::StopAll(double fade) {
  if (output_) output_->StopAll(fade);
}

// The file says it itself: its first page names the rate, its last one the number of the last sample. A piece
// of music that has not been made yet is as long as its text says.
double Sounds::Length(const std::string& path) const {
  if (const double length = TuneLength(path)) return length;
  const std::string file = TextOf(SoundFile(path));
  const auto number = [&](size_t at, int bytes) {
    double value = 0;
    for (int i = bytes; i-- > 0;) value = value * 256 + static_cast<unsigned char>(file[at + i]);
    return value;
  };
  const size_t head = file.find("vorbis"), last_page = file.rfind("OggS");
  if (head == file.npos || head + 15 > file.size() || last_page + 14 > file.size()) return 0;
  const double rate = number(head + 11, 4);
  return rate > 0 ? number(last_page + 6, 8) / rate : 0;
}

void Sounds::SetVolume(const std::string& mixer, double volume) {
  settings_.Set(mixer, volume);
  ApplyVolumes();
}

double Sounds::VolumeOf(const std::string& mixer) const {
  if (is_muted) return 0;
  const auto share = shares_.find(mixer);
  return settings_[mixer] * (share == shares_.end() ? 1 : share->second);
}

void Sounds::ApplyVolumes() {
  if (!output_) return;
  output_->SetVolume("sfx", VolumeOf("sfx"));
  output_->SetVolume("env", VolumeOf("env"));
  output_->SetVolume("mus", VolumeOf("soundtrack"));
  output_->SetVolume("mus_env", VolumeOf("soundtrack"));
  output_->SetVolume("voc", VolumeOf("voice"));
}
