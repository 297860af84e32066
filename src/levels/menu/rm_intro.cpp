// What comes before the menu: the logos, one after the other, and a film. A press or Escape goes on.
#include "interface/int_dialog_video.h"
#include "interface/windows.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "shared/place.h"

namespace {

constexpr char logo[] = "obj_intro_logo";

}  // namespace

class rm_intro : public Place {
 public:
  using Place::Place;

  void Init() override {
    scene["rm_intro"].event_mdown = [this] { GoOn(); };
  }

  // A phone's player has to agree first to what is kept.
  void Open() override {
    platform.phone.Analytics("StartIntro", {});
    const auto begin = [this] { ShowLogo("bw", 2); };
    if (IsOnPhone() && !platform.phone.GetMemory().consent)
      Get<Windows>().DialogWindowShow("gdpr", "", begin);
    else
      begin();
  }

  bool GoBack() override {
    GoOn();
    return true;
  }

 private:
  void ShowLogo(const std::string& name, double time) {
    shown_ = name;
    for (const char* part : {"back", "logo"})
      scene[std::string("spr_intro_logo") + (*part == 'b' ? "_back" : "")].res =
          "assets/levels/menu/rm_intro/" + std::string(part) + "_" + name;
    scene["obj_intro_sound"].alp = name == "sound" ? 1 : 0;
    if (name == "sound") {
      Get<Audio>().PlayAudio("sfx", "audio/aud_play_with_sound");
      scene.Play("vid_intro_cylinder");
    }
    Fade(0.8, time);
  }

  // In, a while there, and out.
  void Fade(double in, double time) {
    scene.Animate(logo, &Properties::alp,
                  {{in, Ease::linear, 1}, {in + time, Ease::linear, 1}, {in + time + 0.8, Ease::linear, 0}},
                  [this] { Next(); });
  }

  void Next() {
    if (shown_ == "bw") return ShowLogo("sound", 5);
    Get<Audio>().StopAudio("sfx", "audio/aud_play_with_sound", 1.3);
    if (IsOnPhone())
      WaitForPhone();
    else
      ShowFilm();
  }

  // It looks first whether all is still in order.
  void WaitForPhone() {
    platform.phone.PortWindow("loading", "show");
    ready_ = platform.messages.Subscribe("Event_Application_LoadingComplete", [this](const Record&, Record&) {
      ready_ = {};
      platform.phone.PortWindow("loading", "hide");
      ShowFilm();
    });
    platform.messages.Send("Event_Menu_LoadingComplete");
  }

  void ShowFilm() {
    Get<Audio>().PlayAudio("mus", "audio/aud_preintro");
    const auto end = [this](bool is_skipped) {
      platform.phone.Analytics("EndIntro", {{"skip", is_skipped ? "true" : "false"}});
      Get<Travel>().GotoRoom("rm_menu");
    };
    Get<int_dialog_video>().DialogVideoShow("vid_intro_video", end, {"aud_intro_video"});
    if (!platform.config.Flag("edition.collector")) return;
    const double last = scene["vid_intro_video"].length;
    scene.Animate("spr_intro_ce", &Properties::alp,
                  {{last - 4, Ease::linear, 0}, {last - 3.5, Ease::linear, 1}, {last, Ease::linear, 1}});
  }

  // Only once for each logo, and not before it can be read.
  void GoOn() {
    if (scene[logo].alp == 1) Fade(0, 0);
  }

  bool IsOnPhone() const { return platform.config.Flag("edition.free_to_play"); }

  std::string shown_;
  Messages::Subscription ready_;
};

template struct Registered<rm_intro, "rm_intro">;
