#include "interface/int_dialog_video.h"

#include "interface/int_blackbartext.h"
#include "interface/timing.h"
#include "platform/films.h"
#include "shared/audio.h"

namespace {

constexpr char skip_film[] = "obj_int_dialog_video_skip", skip_film_timer[] = "tmr_int_dialog_video_skip",
               subtitle[] = "txt_int_dialog_video_subtitle";

}  // namespace

void int_dialog_video::Init() {
  Get<interface>().MakeButton({skip_film, [this] { SkipClick(); }});
  scene[skip_film].input = false;
  const Size label = scene.DrawSize("txt_int_dialog_video_skip");
  scene[skip_film].inputrect = Rect{-label.w - 10, -25, label.w + 60, 50};  // with the arrows beside it
  // Who reads fast goes on by a press.
  scene["obj_int_dialog_video_input"].event_mdown = [this] {
    if (GetState() == State::open && !TurnToNextPicture(scene, scene[film_])) Finish(false);
  };
  subtitles_ = platform.messages.Subscribe("Command_ShowSubtitles", [this](const Record& told, Record&) {
    const auto field = [&told](const char* key) { return told.contains(key) ? told.at(key) : Value(); };
    ShowSubtitle(field("show").Flag() ? field("text_id").Text() : "");
  });
}

void int_dialog_video::WideScreenUpdate() {
  scene[skip_film].pos_x = 465 + (platform.ApplicationWidth() - 1024) / 2;
}

void int_dialog_video::DialogVideoShow(const std::string& film, End end, double skip_time) {
  while (end_) Finish(true);
  GiveBack();  // the one before may still be fading out
  film_ = film;
  place_ = scene.Parent(film);
  end_ = std::move(end);
  skip_time_ = skip_time;
  scene[film].pos_z = -1000;
  scene[film].alp = 1;
  scene.Attach(film, name);
  platform.phone.Analytics("StartCutScene", {{"cutscene_name", film}});
  Get<int_blackbartext>().BBTHide();
  Show();
  Get<Timing>().AnimPlay(film, [this] { Finish(false); });
}

void int_dialog_video::Finish(bool is_skipped) {
  if (!end_) return;
  const End end = std::exchange(end_, nullptr);
  scene.Stop(film_);
  if (is_skipped) Get<Audio>().PlayAudio("sfx", "audio/aud_click_menu");
  platform.phone.Analytics("EndCutScene",
                           {{"cutscene_name", film_}, {"skip", is_skipped ? "true" : "false"}});
  Hide();
  end(is_skipped);
}

// --- How it comes and goes. From its first moment nothing below takes a press.

void int_dialog_video::ShowAnim(Action end) {
  Object& player = scene[name];
  player.SetThere(true);
  scene[skip_film].alp = skip_time_ > 0 ? 0 : 1;
  scene.Animate(name, &Properties::alp, {{0, Ease::linear, 0}, {fade_time, Ease::smooth, 1}}, std::move(end));
}

void int_dialog_video::Opened() {
  scene.Arm(skip_film_timer, skip_time_, [this] {
    scene[skip_film].input = true;
    scene.Animate(skip_film, &Properties::alp, {{fade_time, Ease::smooth, 1}});
  });
}

void int_dialog_video::HideAnim(Action end) {
  scene.Stop(skip_film_timer);
  scene[skip_film].input = false;
  ShowSubtitle("");
  scene.Animate(name, &Properties::alp, {{fade_time, Ease::smooth, 0}}, std::move(end));
}

void int_dialog_video::Closed() {
  GiveBack();
  scene[name].SetThere(false);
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
