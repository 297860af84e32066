/*
 * Keeps the fixed table of a chapter's widgets and answers questions about their flags by name.
 * QueuePanel walks the rows to learn whether something holds the screen.
 */
#include "interface/widgets.h"

#include <algorithm>

std::span<const WidgetRow> ChapterWidgets() {
  // Static, so that the span that is returned stays valid after the call. QueuePanel looks for
  // each name with "_impl" added, so a row must be spelled like its object in the scene. The third
  // value is a sum of bits: with_task is 1 + 2 and of_place 32, so int_button_reset has 35. Layers
  // may be fractions: 25.5 puts int_cluepopup between 25 and 26.
  static constexpr WidgetRow widgets[] = {
      {"int_infopanel", 12, with_task | of_place | at_foot},
      {"int_button_reset", 2, with_task | of_place},
      {"int_button_cd", 3, with_task | of_place},
      {"int_inventory", 14, in_story | of_place | gives_way | at_foot},
      {"int_button_lock", 5, in_story | of_place},
      {"int_button_menu", 15, always | of_place | gives_way | at_foot},
      {"int_button_map", 15, in_story | of_place | gives_way | at_foot},
      {"int_button_back", 15, in_replay | in_visit | of_place | at_foot},
      {"int_button_hint", 15, with_task | of_place | gives_way | at_foot},
      {"int_button_skip", 15, with_task | of_place | at_foot},
      {"int_taskheader", 15, of_place | at_foot},  // only where a chapter adds it
      {"int_button_guide", 16, in_story | for_collectors | of_place | gives_way | at_foot},
      {"int_frame_subroom", 8, always},
      {"int_cluepopup", 25.5, always | of_place},
      {"int_dialog_hint", 25, in_story},
      {"int_dialog_character", 26, always | takes_screen},
      {"int_dialog_video", 26, always | takes_screen},
      {"int_deploy_inv", 10, in_story | of_place},
      {"int_taskminipanel", 11, in_story | of_place},
      {"int_button_mini_ho", 11, in_story},
      {"int_taskpanel", 12, with_task | of_place | at_foot},
      {"int_itempanel", 12, with_task | of_place | at_foot},
      {"int_dialog_ho", 16, in_story | takes_screen},
      {"int_map", 26, in_story | takes_screen},
      {"int_strategy_guide", 28, in_story | takes_screen},
      {"int_popup", 30, always},
      {"int_button_task", 0, in_story | of_place | gives_way},
      {"int_dialog_task", 20, in_story},
      {"int_achievements", 25, always},
      {"int_panel_notification", 25, always},
      {"int_button_collectibles", 25, always},
      {"int_button_collectibles2", 25, always},
      {"int_tutorial", 27, always},
      {"int_dialog", 60, always},
      {"int_blackbartext", 1480, always},
      {"int_lock", 1490, always},
      {"int_window", 1500, always},
      {"int_pause", 2000, always},
  };
  return widgets;
}

bool HasUse(const std::string& name, WidgetUse use) {
  // One common bit is enough: int_button_reset answers true for `always`, since 35 & 7 is 3,
  // though it lacks in_visit. A name that isn't in the table gives false. As `name` is a
  // std::string, the text is compared and not the pointer.
  return std::ranges::any_of(
      ChapterWidgets(), [&](const WidgetRow& widget) { return widget.name == name && (widget.use & use); });
}
