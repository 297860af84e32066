// The main menu: the agency's street at night.
#include <numbers>

#include "interface/int_lock.h"
#include "interface/int_strategy_guide.h"
#include "interface/timing.h"
#include "interface/windows.h"
#include "rules/levels.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "shared/game_modes.h"
#include "shared/place.h"
#include "shared/profile.h"

namespace {

// GoBack goes by the visibility of the first of these two to choose between closing the plate and
// asking about quitting.
constexpr char behind_gear[] = "menu_port_hub_sub_menu", gear_exit[] = "spr_menu_but_back_button";
constexpr double answer_time = 0.5;  // a press is answered before it goes on
constexpr Scene::AnimationOptions decoration{.loop = true, .relative = true, .is_decoration = true};

}  // namespace

class rm_menu : public Place {
 public:
  using Place::Place;

  void Init() override {
    Windows& windows = Get<Windows>();
    // The click comes before the action, so it sounds for every sign made this way, whatever its
    // press leads to. The action is moved into the closure because that outlives Init.
    const auto sign = [this](const char* button, Action press) {
      Get<Interface>().MakeButton({button, [this, press = std::move(press)] {
                                     Get<Audio>().PlayAudio("sfx", "audio/aud_click_menu");
                                     press();
                                   }});
    };
    // Here and in the helpers below names are kept as bare pointers. That is enough for string
    // literals, which last as long as the program; the c_str() of a passing string would dangle by
    // the time of the press.
    const auto window = [&windows](const char* name) {
      return [&, name] { windows.DialogWindowShow(name); };
    };
    const auto room = [this](const char* name) { return [this, name] { Get<Travel>().GotoRoom(name); }; };
    const auto light_up = [this](const char* light, Action then) {
      return [this, light, then = std::move(then)] { LightUp(light, then); };
    };
    sign("menu_but_play", light_up("spr_menu_button_play_add", [this] { Play(); }));
    sign("menu_but_options", window("options"));
    sign("menu_but_profile", window("profile"));
    sign("menu_but_credits", room("rm_credits"));
    sign("menu_but_extra", light_up("spr_menu_button_extra_light", room("rm_extra")));
    const bool is_collector = platform.config.Flag("edition.collector");
    // The collector's edition has the guide inside the game; otherwise a page named in the
    // configuration is opened. The flag is captured by value, since it is a local of Init.
    sign("menu_but_guide", [=, this] {
      is_collector ? Get<int_strategy_guide>().StrategyGuideShow() : OpenPage("guide_page", "noguide");
    });
    sign("menu_but_moregames", [this] {
      platform.phone.Analytics("MoreGames", {});
      Get<Travel>().GotoRoom("rm_moregames");
    });
    sign("menu_but_sequel", room("rm_sequel"));
    // GoBack asks about quitting only while the plate behind the gear is hidden; with the plate up
    // the same call closes it.
    sign("menu_but_quit", [this] { GoBack(); });
    sign("menu_but_gear", [this] {
      // The energy panel goes at once, not half a second later when the gear has finished growing.
      // LookBehindGear(true) then asks for the same again.
      ShowEnergy(false);
      Grow("menu_but_gear", [this] { LookBehindGear(true); });
    });
    // Made without `sign`, because LeaveGear plays the click itself: it is also reached from
    // GoBack, where no sign is pressed. With `sign` the click would sound twice.
    Get<Interface>().MakeButton({gear_exit, [this] { LeaveGear(); }});
    sign("menu_button_fb", [this] { OpenSocialPage(); });
    sign("menu_but_support", [&windows] { windows.Tell("support"); });
    // The phone shows these in a dialog of its own, so they go through PortWindow and not through
    // Windows.
    const auto ask_phone = [this](const char* dialog, const char* argument = "") {
      return [=, this] { platform.phone.PortWindow("dialog", dialog, argument); };
    };
    sign("menu_but_terms", ask_phone("privacy", "terms"));
    sign("menu_but_personaldata", ask_phone("personaldata"));
    if (IsOnPhone())
      sign("menu_but_privacy", ask_phone("privacy", "policy"));
    else
      sign("menu_but_privacy", [&windows] { windows.Tell("privacy"); });
    ArrangeBehindGear();

    scene["menu_buttons_ce"].SetThere(is_collector);
    const bool is_free = platform.phone.SellsEnergy();  // both signs hang at one place
    scene["menu_but_guide"].SetThere(!is_free);
    scene["menu_but_sequel"].SetThere(is_free);
    scene["txt_menu_sub_menu_version_txt"].param[0] = zt_global.project.version;
    scene["txt_menu_sub_menu_info_txt"].param[0] =
        platform.strings[is_collector ? "window_title_ce" : "window_title"];
    TurnGear();
  }

  // Entering starts with the plate hidden, even if the room was left from behind the gear.
  // LookBehindGear(false) also brings the energy panel back, which PreClose has hidden.
  void PreOpen() override {
    LookBehindGear(false);
    SpareThePhone();
  }

  void PreClose() override { ShowEnergy(false); }

  void Open() override {
    Get<Windows>().is_quiet = false;
    Audio& audio = Get<Audio>();
    audio.EnvPlay({"audio/aud_rm_menu_env"});
    audio.PlayAudio("mus", "audio/aud_main_theme_mus", true);
    // Without a profile the player is asked for one first, and the news waits for a later opening.
    // Where profiles can't be kept the question is left out.
    if (platform.profiles.List().empty() && platform.profiles.CanBeKept())
      Get<Windows>().DialogWindowShow("addprofile", "", {}, false);
    else
      TellWhatIsNew();
  }

  bool GoBack() override {
    if (scene[behind_gear].visible)
      LeaveGear();
    else
      Get<Windows>().Ask("quit", [this] { platform.Quit(); });
    return true;
  }

 private:
  // A window of the house lights up.
  void LightUp(const std::string& light, const Action& then) {
    Get<Audio>().PlayAudio("sfx", "audio/aud_guidance_" + std::to_string(platform.Random(1, 8)));
    // The second key repeats the value 1 to hold the light at full; without it the light would
    // begin to fade as soon as it had come up.
    scene.Animate(
        light, &Properties::alp,
        {{0.3, Ease::linear, 1}, {answer_time, Ease::linear, 1}, {2 * answer_time, Ease::linear, 0}});
    platform.input().LeadsOn(answer_time + fade_time);
    // Nothing reads `held`: the closure only carries it, so the lock is held at least until `then`
    // has run. `then` is captured as a copy, as the reference would not outlive this call.
    Get<Timing>().DelayFunc(answer_time, [then, held = Get<int_lock>().Hold()] { then(); });
  }

  // Shows the button at 1.1 of its size for answer_time, with the lock held as in LightUp, and
  // then goes on. It takes the normal scale to be 1, and restores it before `then`, so that the
  // button is itself again whatever `then` does.
  void Grow(const std::string& button, const Action& then) {
    scene[button].scale_x = scene[button].scale_y = 1.1;
    Get<Timing>().DelayFunc(answer_time, [=, this, held = Get<int_lock>().Hold()] {
      scene[button].scale_x = scene[button].scale_y = 1;
      then();
    });
  }

  void LeaveGear() {
    Get<Audio>().PlayAudio("sfx", "audio/aud_click_menu");
    Grow(gear_exit, [this] { LookBehindGear(false); });
  }

  void OpenSocialPage() {
    platform.phone.Analytics("ClickFB", {});
    OpenPage("social_page", "nopage");
  }

  // `page` is a key of the configuration, not an address. An absent key reads as "", and the
  // message `if_none` is shown whenever OpenLink answers false.
  void OpenPage(const char* page, const char* if_none) {
    if (!platform.OpenLink(platform.config[page])) Get<Windows>().Tell(if_none);
  }

  // A story that has been begun or won leaves a choice to the player, so a window asks first; only
  // an untouched one starts straight away.
  void Play() {
    const ProgressCommon& story = zt_global.progress["std"].common;
    if (story.gamestart || story.gamewin)
      Get<Windows>().DialogWindowShow("playchoice");
    else
      Get<Levels>().PlayInMode("std");
  }

  // The plate and the energy panel take turns: one is shown while the other is hidden. The user's
  // number is filled in each time, but seen only where the phone sells energy.
  void LookBehindGear(bool on) {
    Object& plate = scene[behind_gear];
    plate.SetThere(on);
    plate.alp = on ? 1 : 0;
    scene["txt_menu_sub_menu_user"].param[0] = platform.phone.GetUserId();
    scene["txt_menu_sub_menu_user"].visible = platform.phone.SellsEnergy();
    ShowEnergy(!on);
  }

  // One kind does without what only moves; the other tells by itself when that is too much.
  void SpareThePhone() {
    const std::string system = platform.config["platform"];
    // Set at every PreOpen, and before UpdatePerformanceMode, so that the update already finds the
    // new value.
    if (system == "android") platform.settings.Set("performance_mode", 1);
    Get<GameModes>().UpdatePerformanceMode();
    if (system == "ios") Get<Timing>().DelayFunc(0.5, [this] { platform.phone.WarnIfSlow(); }, name);
  }

  void ShowEnergy(bool on) { platform.phone.PortWindow("energy_panel", on ? "show" : "hide", name); }

  // On a phone there is more to be read and to be decided.
  void ArrangeBehindGear() {
    const bool is_phone = IsOnPhone();
    std::vector<std::string> buttons = {"menu_but_support", "menu_but_privacy"};
    const std::vector<std::string> of_phone = {"menu_but_terms", "menu_but_personaldata"};
    for (const std::string& button : of_phone) scene[button].SetThere(is_phone);
    if (is_phone) buttons.insert(buttons.end(), of_phone.begin(), of_phone.end());
    const double middle = is_phone ? -54 : -50, height = is_phone ? 56 : 80;
    // The buttons are spread evenly around `middle`. On a phone there are four, 56 apart around
    // -54: -138, -82, -26 and 30. Elsewhere there are two, 80 apart around -50: -90 and -10.
    for (size_t i = 0; i < buttons.size(); ++i)
      scene[buttons[i]].pos_y = middle + (double(i) - (buttons.size() - 1) / 2.0) * height;
  }

  bool IsOnPhone() const { return platform.phone.IsThere(); }

  // Once for each player: what the end of a story has opened.
  void TellWhatIsNew() {
    const auto is_over = [this](const char* story) { return zt_global.progress[story].common.IsOver(); };
    // The member pointer lets one helper serve both flags. The flag is set in the function handed
    // to Tell and not beside the call.
    const auto tell = [this](bool Profile::* known, const char* message) {
      Get<Windows>().Tell(message, {}, [=, this] { zt_global.*known = true; });
    };
    if (!platform.config.Flag("edition.collector")) return;
    // One message at an opening: if both stories are over and neither has been told, "std" comes
    // first and "ext" has to wait for a later visit.
    if (is_over("std") && !zt_global.bonusunlock)
      tell(&Profile::bonusunlock, "bonusunlock");
    else if (is_over("ext") && !zt_global.secretunlock)
      tell(&Profile::secretunlock, "secretunlock");
  }

  // By a tooth at a time.
  void TurnGear() {
    // The first key keeps the gear still, the second turns it by pi/4, an eighth of a full turn.
    // Looped, this makes it step instead of spinning evenly.
    scene.Animate("spr_menu_but_gear", &Properties::ang,
                  {{0.5, Ease::linear, 0}, {1.5, Ease::smooth, std::numbers::pi / 4}}, {}, decoration);
  }
};

template struct Registered<rm_menu, "rm_menu">;
