/*
 * Sets up a recharging button with the hint values of the game mode, and shows it as soon as the
 * base is initialised.
 */
#include "interface/int_button_hint.h"

#include "shared/profile.h"

int_button_hint::int_button_hint(Hub& hub)
    : RechargeButton(hub, {.allowed = &CustomGameMode::hint,
                           .time = &CustomGameMode::hint_value,
                           .setting = "hint",
                           .refusal = "hnt_hardcore",
                           .longest_wait = 5,
                           .is_heard = true}) {}

void int_button_hint::Init() {
  RechargeButton::Init();
  Show();
}

void int_button_hint::WideScreenUpdate() {
  scene["spr_corner_right"].visible = Get<Interface>().HasCorners();
}

void int_button_hint::Measure() {
  // While the button isn't added, hinttimer keeps the value it had.
  if (IsAdded()) zt_global.Played().common.hinttimer = GetTime();
}

template struct Registered<int_button_hint, "int_button_hint">;
