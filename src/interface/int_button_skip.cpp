/*
 * Sets up a recharging button with the skip values of the game mode and a longest wait of 15; the
 * behaviour is RechargeButton's.
 */
#include "interface/int_button_skip.h"

#include "shared/profile.h"

int_button_skip::int_button_skip(Hub& hub)
    : RechargeButton(hub, {.allowed = &CustomGameMode::skip,
                           .time = &CustomGameMode::skip_value,
                           .setting = "skip",
                           .refusal = "str_skip_hardcore",
                           .longest_wait = 15}) {}

template struct Registered<int_button_skip, "int_button_skip">;
