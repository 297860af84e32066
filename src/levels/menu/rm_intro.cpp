// What comes before the menu: the logos, one after the other, and a film. A press or Escape goes on.
#include <numbers>

#include "interface/int_dialog_video.h"
#include "interface/timing.h"
#include "interface/windows.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "shared/place.h"
#include "shared/profile.h"

namespace {

constexpr char logo[] = "obj_intro_logo", loading[] = "obj_intro_loading";
constexpr char timer[] = "tmr_intro";
constexpr char film[] = "vid_intro_video", badge[] = "spr_intro_ce";
constexpr double message_time = 3;

}  // namespace

// Each step starts the next from its callback: on a phone first consent and the question about
// reminders, then the two logos, then perhaps the wait for the connection, then the film, whose
// end leads to the menu.
class rm_intro : public Place {
 public:
  using Place::Place;

  void Init() override {
    scene["rm_intro"].event_mdown = [this] { GoOn(); };
  }

  void Open() override {
    platform.phone.Analytics("StartIntro", {});
    if (platform.phone.IsThere())
      WaitForPhone();
    else
      ShowFirstLogo();
  }

  // Whatever would still come is over, too.
  void PreClose() override {
    scene.StopAnimation(logo, &Properties::alp);
    scene.Stop(timer);
  }

  // Also called in the middle of the intro by ShowNextLoadingMsg, to clear the loading picture
  // away before the film. So it must not do anything that ends the room itself.
  void Close() override {
    scene.Stop(timer);
    scene[loading].visible = false;
  }

  bool GoBack() override {
    GoOn();
    return true;
  }

 private:
  void ShowFirstLogo() { ShowLogo("bw", 2); }

  void ShowLogo(const std::string& name, double time) {
    // Next reads this to know which logo has just gone.
    shown_ = name;
    const std::string pictures = "assets/levels/menu/rm_intro/";
    scene["spr_intro_logo_back"].res = pictures + "back_" + name;
    scene["spr_intro_logo"].res = pictures + "logo_" + name;
    scene["obj_intro_sound"].alp = name == "sound" ? 1 : 0;
    if (name == "sound") {
      Get<Audio>().PlayAudio("sfx", "audio/aud_play_with_sound");
      scene.Play("vid_intro_cylinder");
    }
    // The first logo, with a time of 2, is full at 0.8 seconds, begins to go at 2.8 and is gone at
    // 3.6.
    Fade(0.8, time);
  }

  // In, a while there, and out.
  void Fade(double in, double time) {
    // The times count from the start of the animation, not from the step before, hence the sums.
    scene.Animate(logo, &Properties::alp,
                  {{in, Ease::linear, 1}, {in + time, Ease::linear, 1}, {in + time + 0.8, Ease::linear, 0}},
                  [this] { Next(); });
  }

  void Next() {
    // After "bw" comes "sound"; after that the logos are over.
    if (shown_ == "bw") return ShowLogo("sound", 5);
    Get<Audio>().StopAudio("sfx", "audio/aud_play_with_sound", 1.3);
    // The loading picture is for a phone that sells energy and has not started yet. Otherwise the
    // film follows directly.
    if (platform.phone.SellsEnergy() && !platform.phone.HasStarted())
      CheckConnection();
    else
      ShowFilm();
  }

  // It may have something else to do first. Then its player has to agree to what is kept.
  void WaitForPhone() {
    // Asks again every second until the phone allows the start. The window for consent comes after
    // that, and only if none is stored.
    if (!platform.phone.MayStart())
      Wait(1, [this] { WaitForPhone(); });
    else if (!platform.phone.GetMemory().consent)
      Get<Windows>().DialogWindowShow("gdpr", "", [this] { AskForReminders(); }, false);
    else
      AskForReminders();
  }

  void AskForReminders() {
    // Any value but 0 means that the question was put before. The callback stores 1 before it goes
    // on, so the next start skips it.
    if (platform.settings["notification_prompt"] != 0) return ShowFirstLogo();
    const auto go_on = [this] {
      platform.settings.Set("notification_prompt", 1);
      ShowFirstLogo();
    };
    Get<Windows>().DialogWindowShow("system", "reminders", go_on, false);
  }

  // The phone looks whether all is still in order. Meanwhile the player reads what else is being done.
  void CheckConnection() {
    scene["txt_intro_info"].param = {zt_global.project.version, platform.phone.GetTypeServer(),
                                     platform.phone.GetUserId()};
    platform.Log("[Info] client: " + zt_global.project.version + " | content: " + zt_global.project.version +
                     " | host_content: " + platform.config["content.contentHost"] +
                     " | server: " + platform.phone.GetTypeServer() +
                     " | host_server: " + platform.config["server.host"] + " | ",
                 LogLevel::information);
    scene.Animate("spr_intro_loading_cup", &Properties::ang,
                  {{0, Ease::linear, 0}, {2, Ease::linear, -2 * std::numbers::pi}}, {}, {.loop = true});
    scene[loading].visible = true;
    scene.Animate(loading, &Properties::alp, {{0.8, Ease::linear, 1}});
    platform.messages.Send("Event_Menu_LoadingComplete");
    // Begins with message 2; the rule number % 3 + 1 then gives 3, 1, 2 and so on.
    ShowNextLoadingMsg(2);
  }

  void ShowNextLoadingMsg(int number) {
    // Looked at just when a message is due, so the film can come up to message_time later than the
    // phone is ready.
    if (platform.phone.HasStarted()) {
      Close();
      return ShowFilm();
    }
    // Two text objects take turns: the hidden one gets the new text and fades in while the other
    // fades out. The first call therefore writes into "txt_intro_loading_2".
    std::swap(shown_line_, hidden_line_);
    scene[shown_line_].text = "str_loading_" + std::to_string(number);
    scene.Animate(shown_line_, &Properties::alp, {{0.5, Ease::smooth, 1}});
    scene.Animate(hidden_line_, &Properties::alp, {{0.5, Ease::smooth, 0}});
    Wait(message_time, [this, next = number % 3 + 1] { ShowNextLoadingMsg(next); });
  }

  // All waits of this room share one timer name, so that PreClose and Close can stop whichever is
  // pending.
  void Wait(double seconds, Action then) { Get<Timing>().DelayFunc(seconds, std::move(then), "", timer); }

  void ShowFilm() {
    Get<Audio>().PlayAudio("mus", "audio/aud_preintro");
    // Runs for a film seen to its end as well as for a skipped one; both lead to the menu.
    const auto end = [this](bool is_skipped) {
      platform.phone.Analytics("EndIntro", {{"skip", is_skipped ? "true" : "false"}});
      Get<Travel>().GotoRoom("rm_menu");
    };
    FilmSound told{"aud_intro_video"};
    // Hidden for every edition; with the collector's flag it returns during the last picture,
    // starting at 3.4 seconds and full at 3.9.
    scene[badge].alp = 0;
    constexpr double name_shines = 3.4;  // seconds of the last picture
    if (platform.config.Flag("edition.collector"))
      told.with_last = [this] {
        scene.Animate(badge, &Properties::alp,
                      {{name_shines, Ease::linear, 0}, {name_shines + 0.5, Ease::linear, 1}});
      };
    Get<int_dialog_video>().DialogVideoShow(film, end, told);
  }

  // Only once for each logo, and not before it can be read.
  void GoOn() {
    // The logo is fully opaque just while it stands still. Fade(0, 0) puts both first steps at 0,
    // so it goes out within 0.8 seconds and Next follows. As soon as it fades, further presses
    // find less than 1 and do nothing.
    if (scene[logo].alp == 1) Fade(0, 0);
  }

  std::string shown_;
  std::string shown_line_ = "txt_intro_loading_1", hidden_line_ = "txt_intro_loading_2";
};

template struct Registered<rm_intro, "rm_intro">;
