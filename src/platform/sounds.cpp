#include "platform/sounds.h"

#include "platform/files.h"

void Sounds::SetOutput(SoundOutput* output) {
  output_ = output;
  ApplyVolumes();
}

void Sounds::Play(const std::string& channel, const std::string& path, bool loop, double fade) {
  if (!FileExists(path + ".ogg")) {
    if (missing_.insert(path).second) log_("no sound " + path + ".ogg");
    return;
  }
  if (output_) output_->Play(channel, path, loop, fade);
}

void Sounds::Stop(const std::string& channel, const std::string& path, double fade) {
  if (output_) output_->Stop(channel, path, fade);
}

void Sounds::StopAll(double fade) {
  if (output_) output_->StopAll(fade);
}

void Sounds::SetVolume(const std::string& mixer, double volume) {
  settings_.Set(mixer, volume);
  ApplyVolumes();
}

void Sounds::ApplyVolumes() {
  if (!output_) return;
  output_->SetVolume("sfx", settings_["sfx"]);
  output_->SetVolume("env", settings_["env"]);
  output_->SetVolume("mus", settings_["soundtrack"]);
  output_->SetVolume("mus_env", settings_["soundtrack"]);
  output_->SetVolume("voc", settings_["voice"]);
}
