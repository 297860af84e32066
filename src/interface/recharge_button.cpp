/*
 * Runs a help that recharges: a press passes a row of checks, then `use` is called, and a true
 * answer drains the light and starts the wait. No remaining time is stored apart: Reload writes
 * the length and time of the light's clip, and GetTime reads the share back from it. MouseDown
 * refuses while that share is above zero. A change of game mode goes through the same pair, so the
 * share is kept while the seconds change.
 */
#include "interface/recharge_button.h"

#include "interface/int_dialog.h"
#include "interface/timing.h"
#include "interface/windows.h"
#include "shared/audio.h"
#include "shared/energy_gate.h"
#include "shared/game_modes.h"
#include "shared/profile.h"

namespace {

constexpr double announced_before = 2;
constexpr double shortest_pause = 2;  // a second press in haste is none

}  // namespace

RechargeButton::RechargeButton(Hub& hub, const Help& help) : Panel(hub), help_(help) {
  is_modal_ = false;
  DIRECTION = 1;
}

void RechargeButton::Init() {
  scene["obj_" + name + "_impl"].alp = 0;
  Get<Interface>().MakeButton({"obj_" + name + "_button", [this] { MouseDown(); }});
  AddSubscriber("update_game_mode", [this] { UpdateGameMode(); });
}

void RechargeButton::Fade(double alp, Action end) {
  scene.Animate("obj_" + name + "_impl", &Properties::alp, {{fade_time, Ease::smooth, alp}}, std::move(end));
}

// It refills meanwhile, and the corner behind it stays.
void RechargeButton::Closed() { scene[name + "_impl"].SetThere(true); }

void RechargeButton::MouseDown() {
  // With last_press_ starting at -10, a press at game time 0 already counts. It is set only below
  // the two refusals, so a refused press doesn't hold up the next one.
  if (platform.GameTime() - last_press_ < shortest_pause) return;
  if (!Get<GameModes>().Has(help_.allowed)) return Get<int_dialog>().DialogShow(help_.refusal);
  if (GetTime() > 0) return Get<int_dialog>().DialogShow("hnt_not_ready");
  last_press_ = platform.GameTime();
  if (is_free()) {
    // A free use neither drains the light nor starts a wait.
    use();
  } else if (platform.phone.SellsEnergy()) {
    AskToPay();
  } else {
    GiveHelp();
  }
}

void RechargeButton::AskToPay() {
  const auto pay = [this] {
    if (Get<EnergyGate>().check(help_.setting, false)) GiveHelp();
  };
  if (zt_global.agreed.contains(help_.setting)) return pay();
  Get<Windows>().DialogWindowShow("system_with_check", help_.setting, pay);
}

void RechargeButton::GiveHelp() {
  if (!use()) return;
  Get<Audio>().PlayAudio("sfx", "audio/aud_hint_close");
  scene[Part("drain")].visible = true;
  scene.Play(Part("drain"), [this] { scene[Part("drain")].visible = false; });
  Reload(1);
}

double RechargeButton::FullTime() const {
  const auto setting = [this](const char* mode) {
    return platform.config.Number(help_.setting + std::string(".") + mode, 60);
  };
  if (zt_global.gamemode == custom) return zt_global.gamemode_custom.*help_.time;
  // The casual setting counts half: 60 there makes 30 seconds.
  return zt_global.gamemode == casual ? setting("casual") / 2 : setting("adv");
}

// The rising light is the clock: what is left of its clip is what is left to wait.
void RechargeButton::Reload(double share) {
  double full = FullTime() * times;
  // The cap comes after `times`, so a longer recharge can't pass longest_wait here.
  if (platform.phone.SellsEnergy()) full = std::min(full, help_.longest_wait);
  const double wait = std::clamp(share, 0.0, 1.0) * full;
  const std::string soon = "spr_" + name + "_soon";
  const auto show = [this, soon](bool is_ready) {
    scene["spr_" + name + "_ready"].visible = is_ready;
    scene[Part("reload")].visible = !is_ready;
    scene[soon].visible = false;
  };
  // The old clip and its announcement go first, or they would end in the middle of the new wait.
  scene.Stop(Part("reload"));
  scene.Delete("tmr_" + name);
  show(!(wait > 0));
  if (!(wait > 0)) return;
  scene.Play(Part("reload"), [show] { show(true); });
  const auto announce = [this, soon] {
    scene[soon].visible = true;
    if (help_.is_heard && GetState() == State::open) Get<Audio>().PlayAudio("sfx", "audio/aud_hint_open");
  };
  Get<Timing>().DelayFunc(std::max(0.0, wait - announced_before), announce, name, "tmr_" + name);
  Object& light = scene[Part("reload")];
  light.length = full;
  // The clip is entered part of the way: with a full time of 60 and a share of 0.25, wait is 15
  // and time 45, and GetTime gives 1 - 45 / 60 = 0.25 again. The small addend keeps a product just
  // below a whole number from losing a frame.
  light.time = full - wait;
  light.frame = int(light.time * frames_per_second + 1e-6);
}

double RechargeButton::GetTime() const {
  const Object& light = scene[Part("reload")];
  // A light that doesn't play means ready. Reload starts no clip for a wait of 0, so length isn't
  // 0 in this division.
  return light.playing ? 1 - light.time / light.length : 0;
}

void RechargeButton::UpdateGameMode() {
  const bool is_allowed = Get<GameModes>().Has(help_.allowed);
  scene["obj_" + name + "_active"].visible = is_allowed;
  scene["obj_" + name + "_hardcore"].visible = !is_allowed;
  Reload(GetTime());
}
