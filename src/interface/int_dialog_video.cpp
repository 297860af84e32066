#include "interface/int_dialog_video.h"

#include "interface/timing.h"
#include "platform/films.h"
#include "shared/audio.h"

namespace {

constexpr char skip_film[] = "obj_int_dialog_video_skip", skip_film_timer[] = "tmr_int_dialog_video_skip",
               picture_timer[] = "tmr_int_dialog_video_picture", voice_timer[] = "tmr_int_dialog_video_voice",
               words[] = "obj_int_dialog_video_words", go_on[] = "txt_int_dialog_video_continue",
               subtitle[] = "txt_int_dialog_video_subtitle";
constexpr double noise_time = 1.2;  // until somebody speaks over it
constexpr double late = 1;          // who has just finished a line that has gone by itself still means that

}  // namespace

void int_dialog_video::Init() {
  Get<Interface>().MakeButton({skip_film, [this] { SkipClick(); }});
  scene[skip_film].input = false;
  const Size label = scene.DrawSize("txt_int_dialog_video_skip");
  scene[skip_film].inputrect = Rect{-label.w - 10, -25, label.w + 60, 50};  // with the arrows beside it
  // Who reads fast goes on by a press.
  Get<Interface>().MakeButton({"obj_int_dialog_video_input", [this] {
                                 if (GetState() != State::open) return;
                                 platform.input().ChangesByPress("obj_int_dialog_video_input");
                                 if (TurnToNextPicture(scene, scene[film_]))
                                   TellPicture(picture_ + 1);
                                 else
                                   Finish(false);
                               }});
  subtitles_ = platform.messages.Subscribe("Command_ShowSubtitles", [this](const Record& told, Record&) {
    const auto field = [&told](const char* key) { return told.contains(key) ? told.at(key) : Value(); };
    ShowSubtitle(field("show").Flag() ? field("text_id").Text() : "");
  });
}

void int_dialog_video::WideScreenUpdate() {
  const double wider = (platform.ApplicationWidth() - 1024) / 2;
  scene[skip_film].pos_x = 465 + wider;
  scene[go_on].pos_x = -497 - wider;
  scene[go_on].maxwidth = 104 + wider;                           // one line, beside the longest of the film
  scene[subtitle].maxwidth = platform.ApplicationWidth() - 280;  // between the words at both ends
}

void int_dialog_video::DialogVideoShow(const std::string& film, End end, const FilmSound& sound) {
  while (end_) Finish(true);
  GiveBack();  // the one before may still be fading out
  film_ = film;
  place_ = scene.Parent(film);
  end_ = std::move(end);
  sound_ = sound;
  scene[film].pos_z = -1000;
  scene[film].alp = 1;
  scene.Attach(film, name);
  awake_ = platform.phone.KeepAwake();
  platform.phone.Analytics("StartCutScene", {{"cutscene_name", film}});
  Show();
  const std::vector<FilmPicture> pictures = PicturesOf(scene, scene[film]);
  if (!pictures.empty()) scene[film].length = pictures.back().ends;
  Get<Timing>().AnimPlay(film, [this] {
    Finish(false);
    // The first phrase of a talk that follows, or a room that has never been seen.
    for (const char* next : {"int_dialog_character_impl", "zt_level_internal"})
      platform.input().ChangesByItself(next, late);
  });
  TellPicture(1);
}

// Its voice begins and ends with it.
void int_dialog_video::TellPicture(size_t number) {
  Get<Audio>().StopAudio("voc", Voice());
  scene.Stop(voice_timer);
  picture_ = number;
  const std::vector<FilmPicture> pictures = PicturesOf(scene, scene[film_]);
  if (number > pictures.size()) return;
  ShowSubtitle(pictures[number - 1].line);
  scene.Arm(picture_timer, pictures[number - 1].ends - scene[film_].frame / frames_per_second, [this] {
    platform.input().ChangesByItself("obj_int_dialog_video_input", late);
    TellPicture(picture_ + 1);
  });
  if (number == pictures.size() && sound_.with_last) sound_.with_last();
  const auto speak = [this] { Get<Audio>().PlayVoice(Voice()); };
  const auto noise = sound_.noises.find(number);
  if (noise == sound_.noises.end()) return speak();
  Get<Audio>().PlayAudio("sfx", noise->second);
  scene.Arm(voice_timer, noise_time, speak);
}

void int_dialog_video::Finish(bool is_skipped) {
  if (!end_) return;
  const End end = std::exchange(end_, nullptr);
  awake_.reset();
  scene.Stop(film_);
  scene.Stop(picture_timer);
  scene.Stop(voice_timer);
  Get<Audio>().StopAudio("voc", Voice(), is_skipped ? 0.2 : 0);
  Get<Audio>().VolumeFadingOff();
  if (is_skipped) Get<Audio>().PlayAudio("sfx", "audio/aud_click_menu");
  platform.phone.Analytics("EndCutScene",
                           {{"cutscene_name", film_}, {"skip", is_skipped ? "true" : "false"}});
  Hide();
  end(is_skipped);
}

// --- How it comes and goes. From its first moment nothing below takes a press.

void int_dialog_video::ShowAnim(Action end) {
  scene[name].input = true;
  scene[skip_film].alp = scene[words].alp = 0;  // until what lies below can't be seen any more
  scene.Animate(name, &Properties::alp, {{0, Ease::linear, 0}, {fade_time, Ease::smooth, 1}}, std::move(end));
}

void int_dialog_video::Opened() {
  platform.input().ChangesByItself("obj_int_dialog_video_input", fade_time);  // its first words come only now
  scene.Animate(words, &Properties::alp, {{fade_time, Ease::smooth, 1}});
  scene.Arm(skip_film_timer, sound_.skip_time, [this] {
    scene[skip_film].input = true;
    scene.Animate(skip_film, &Properties::alp, {{fade_time, Ease::smooth, 1}});
  });
}

void int_dialog_video::HideAnim(Action end) {
  // Whoever turns its pictures doesn't know which is the last.
  platform.input().ChangesByItself("zt_root", fade_time);
  scene.Stop(skip_film_timer);
  scene[skip_film].input = false;
  ShowSubtitle("");
  scene.Animate(name, &Properties::alp, {{fade_time, Ease::smooth, 0}}, std::move(end));
}

void int_dialog_video::GiveBack() {
  if (film_.empty()) return;
  scene[film_].alp = 0;
  if (scene.Exists(place_))
    scene.Attach(film_, place_);
  else
    scene.Detach(film_);
  film_.clear();
}

void int_dialog_video::ShowSubtitle(const std::string& text) {
  const double alp = scene[subtitle].alp, to = text.empty() ? 0 : 1;
  if (!text.empty()) scene[subtitle].text = text;
  scene.Animate(subtitle, &Properties::alp, {{std::abs(to - alp) * fade_time, Ease::smooth, to}});
}

template struct Registered<int_dialog_video, "int_dialog_video">;
