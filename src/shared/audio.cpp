/*
 * Hands sounds to the platform by channel and path, and keeps its own record of them: `started_`
 * for ambience and voices, `music_` for the one piece of music. Names go through PathOf first,
 * since records and stops are compared by path. Background music keeps itself going through a
 * scene timer that is armed again with each track; a second timer tells when a voice has ended.
 */
#include "shared/audio.h"

#include <algorithm>

#include "platform/sound_files.h"
#include "shared/profile.h"

namespace {

constexpr char rotation[] = "tmr_mus_env", voice_end[] = "tmr_voice";
constexpr int rotating_tracks = 8;
// `fade_time` serves twice: background music takes that long to fade out, and the next track
// begins that long before the end of the last.
constexpr double one_moment = 0.1, fade_time = 2;

}  // namespace

std::string Audio::PathOf(const std::string& sound) const {
  // "audio/x" becomes "assets/audio/x" wherever the player is; a bare name gives another path in
  // each chapter.
  if (sound.find('/') != std::string::npos) return "assets/" + sound;
  const std::string chapter = hub.is_inmenunow ? "" : zt_global.Played().common.chapter + "/";
  return "assets/audio/" + chapter + sound;
}

bool Audio::Loops(const std::string& channel, const std::string& path) const {
  if (channel.starts_with("mus")) return music_.loop && music_.path == path;
  const auto sounds = started_.find(channel);
  return sounds != started_.end() && std::ranges::any_of(sounds->second, [&](const Sound& sound) {
           return sound.loop && sound.path == path;
         });
}

// Two of the same noise in one moment are no more than a louder one.
bool Audio::HasJustBegun(const std::string& path) {
  const std::string file = SoundFile(path);
  const double now = platform.GameTime();
  // A repeat that is dropped doesn't move the time: of hits at 0, 0.06 and 0.12 the first and the
  // third are heard.
  const auto [heard, is_first] = begun_.try_emplace(file.empty() ? path : file, now);
  if (!is_first && now - heard->second < one_moment) return true;
  heard->second = now;
  return false;
}

void Audio::PlayAudio(const std::string& channel, const std::string& sound, bool loop, double fade) {
  const std::string path = PathOf(sound);
  // A looping effect is never dropped. On the other channels only a loop on record is left alone;
  // what plays once starts again.
  if (channel == "sfx" ? !loop && HasJustBegun(path) : loop && Loops(channel, path)) return;
  if (channel.starts_with("mus")) {
    // This empties `music_` and stops the rotation's timer, so it has to come before the new
    // record, and a caller arms the timer only after PlayAudio.
    StopAllMus();
    music_ = {channel, path, loop};
    // A background track begins anew by the clock, so that its end fades into its beginning.
    loop = loop && channel == "mus";
  } else if (channel != "sfx") {
    std::vector<Sound>& started = started_[channel];
    // Sounds that run out stay on record, so a line spoken again replaces its old entry.
    std::erase_if(started, [&](const Sound& other) { return !other.loop && other.path == path; });
    started.push_back({path, loop});
  }
  const std::string file = SoundFile(path);
  const bool is_music = channel.starts_with("mus"), is_known = is_music ? IsMusic(path) : !file.empty();
  if (is_known)
    platform.Log(channel + " " + sound + ": " + file, LogLevel::information);
  else if (missing_.insert(path).second)
    platform.Log("Error:: sound could not find \"" + path + "\" file!", LogLevel::information);
  if (is_known || !is_music) platform.sounds.Play(channel, path, loop, fade);
}

void Audio::StopAudio(const std::string& channel, const std::string& sound, double fade) {
  const std::string path = PathOf(sound);
  std::erase_if(started_[channel], [&](const Sound& started) { return started.path == path; });
  if (music_.channel == channel && music_.path == path) music_ = {};
  platform.sounds.Stop(channel, path, fade);
}

void Audio::StopAll(const std::string& channel, const std::vector<std::string>& but) {
  std::erase_if(started_[channel], [&](const Sound& sound) {
    const bool stays =
        std::ranges::any_of(but, [&](const std::string& kept) { return PathOf(kept) == sound.path; });
    if (!stays) platform.sounds.Stop(channel, sound.path, 0.5);
    return !stays;
  });
}

// The rotation waits with the music.
void Audio::PauseAll(bool paused) {
  platform.sounds.Pause("", paused);
  scene[rotation].paused = paused;
}

void Audio::EnvPlay(const std::vector<std::string>& sounds, double fade) {
  // What both places share stays on record here, and PlayAudio then finds it looping and leaves it
  // alone.
  StopAll("env", sounds);
  for (const std::string& sound : sounds) PlayAudio("env", sound, true, fade);
}

void Audio::StopAllMus() {
  scene.Stop(rotation);
  const Music before = std::exchange(music_, {});
  if (!before.path.empty())
    platform.sounds.Stop(before.channel, before.path, before.channel == "mus" ? 0.5 : fade_time);
}

void Audio::PlayMusEnv(const std::string& track, bool loop) {
  std::string path = track;
  if (track.empty()) {
    // Beginning with the last number forces at least one draw. After track 5 another 5 is drawn
    // again; 0 means that no number is barred.
    int number = random_track_;
    while (number == random_track_) number = platform.Random(1, rotating_tracks);
    random_track_ = number;
    path = "audio/mus_env/aud_track" + std::to_string(number) + "_mus_env";
  } else {
    random_track_ = 0;
  }
  if (loop && Loops("mus_env", PathOf(path))) return;
  // A track of 90 seconds has the next one follow after 88; a very short one after 1.
  PlayAudio("mus_env", path, loop, 0.5);

  // It rings on for a moment, while the next one begins.
  PlayLater(loop ? track : "", std::max(1.0, platform.sounds.Length(PathOf(path)) - fade_time));
}

// The timer belongs to no layer: the options stop the game, but not its music.
void Audio::PlayLater(const std::string& track, double seconds) {
  if (!scene.Exists(rotation)) scene.Create(Kind::timer, rotation);
  scene.Arm(rotation, seconds, [=, this] {
    // Otherwise PlayMusEnv would take the track for one that still loops and return, and the music
    // would end there.
    music_.loop = false;
    PlayMusEnv(track, !track.empty());
  });
}

void Audio::LeaveMusEnv(const std::string& track) {
  if (music_.path != (track.empty() ? "" : PathOf(track))) return;
  StopAllMus();
  PlayLater("", fade_time);
}

double Audio::VoiceLength(const std::string& sound) const { return platform.sounds.Length(PathOf(sound)); }

void Audio::PlayVoice(const std::string& sound, const Action& spoken) {
  if (SoundFile(PathOf(sound)).empty())
    VolumeFadingOff();
  else
    VolumeFadingOn();
  PlayAudio("voc", sound);
  // Also without `spoken`: the end of an earlier line must not be reported during this one.
  scene.Stop(voice_end);
  if (!spoken) return;
  if (!scene.Exists(voice_end)) scene.Create(Kind::timer, voice_end);
  scene.Attach(voice_end, "cmn_timers");
  scene.Arm(voice_end, VoiceLength(sound), [this, spoken] {
    // Before `spoken`, which may begin the next line and sink the music again.
    VolumeFadingOff();
    spoken();
  });
}

void Audio::EndVoice() {
  // The timer runs only for a voice that was given `spoken`; any other is not cut short.
  if (!scene[voice_end].playing) return;
  StopAllVoc();
  scene[voice_end].time = 0;
}

void Audio::VolumeFadingOn() {
  // Set even where nothing needs to sink, so that VoiceWaits can work the shares out anew from the
  // settings.
  is_sunk_ = true;
  const double voice = platform.settings["voice"], music = platform.settings["soundtrack"],
               ambience = platform.settings["env"];
  if (voice <= 0.15 || music <= 0.15) return;
  std::map<std::string, double> shares;
  // With voice 1, music 0.5 and ambience 0.6 the music leads to (0.9, 0.3): it sinks to 0.3, and
  // the ambience, only 0.4 below the voice, to 0.6.
  const auto sink = [&](double lead, double share) {
    shares = {{"soundtrack", share}};
    if (voice - ambience < lead) shares["env"] = 0.6;
  };
  if (voice - music < 0.3)
    sink(0.3, 0.2);
  else if (voice - music < 0.9)
    sink(0.9, 0.3);
  platform.sounds.SetShares(std::move(shares));
}

void Audio::VolumeFadingOff() {
  is_sunk_ = false;
  platform.sounds.SetShares({});
}

void Audio::VoiceWaits(bool flag) {
  // `is_sunk_` stays set during the pause; VolumeFadingOff would clear it, and nothing would sink
  // afterwards.
  if (is_sunk_) flag ? platform.sounds.SetShares({}) : VolumeFadingOn();
}
