/*
 * Makes one pass over what may cover the game: the table's dialogs in their order, then a window
 * or a phone's lesson, then an open note. The first that gets an answer ends the pass, and the
 * text returned names it, so that the caller can count how long it stays.
 */
#include "bot/answers.h"

#include "bot/hand.h"
#include "bot/settings.h"
#include "interface/interface.h"
#include "rules/notes.h"

namespace {

// The table holds the address of this very array, and the loop compares addresses, not text. A
// literal with the same words in the table would not count as `tips`.
constexpr char tips[] = "obj_int_tutorial_buttons_left", no_more_tips[] = "obj_int_tutorial_buttons_right";

// What comes up over the game and wants an answer, and where that is pressed.
constexpr std::pair<const char*, const char*> answers[] = {
    {"int_dialog_video", "obj_int_dialog_video_skip"},
    {"int_dialog_character", "obj_int_dialog_character_choise_1"},
    {"int_dialog_character", "obj_int_dialog_character_input"},
    {"int_tutorial", tips},
    {"int_dialog", "obj_dialog_transpanent"},
    {"int_dialog_task", "obj_int_dialog_task"},
    {"int_dialog_hint", "obj_int_dialog_hint_teleport_button"},
    {"int_cluepopup", "obj_int_cluepopup_click"},
    {"wnd_dialog_gdpr", "dialog_gdpr_button_accept"},
    {"wnd_dialog_system_with_check", "dialog_system_with_check_button_right"},
    {"int_dialog_ho", "obj_int_dialog_ho_button"},
    {"int_map", "obj_map_btn_close"},
    {"int_strategy_guide", "btn_int_strategy_guide_button_close"}};

}  // namespace

std::string AnswerWhatCameUp(Application& game) {
  Platform& platform = game.platform;
  Hand hand(platform);  // what stands in the way of the story is another matter
  Scene& scene = platform.scene();
  for (const auto& [shown, answer] : answers) {
    const char* button =
        answer == tips && BotSetting(platform.config, "tutorial_skip") ? no_more_tips : answer;
    // CanReach goes first, because a failed Press would be logged; so a row whose button is
    // covered or missing is passed over in silence.
    if (scene[shown].input && scene[shown].active && hand.CanReach(button) && hand.Press(button))
      return std::string(shown) + " is on the screen";
  }
  // A window, or one of the phone's lessons.
  if (const std::string shown = game.hub->Get<Interface>().GetIntShown();
      shown == "int_window" || shown.starts_with("port_")) {
    // Told as an answer whether or not the window closes.
    platform.messages.Send("Event_Android_BackPressed");  // Escape
    return shown + " is on the screen";
  }
  const std::string on_note = game.hub->Get<Notes>().WhatToPress();
  return !on_note.empty() && hand.Press(on_note) ? "a note is open" : "";
}
