// The widgets of a chapter, each with its layer and with when it is there.
#pragma once

#include <span>
#include <string>

#include "platform/config.h"

enum WidgetUse {
  // Who plays a scene again has nothing to carry and no way to find; who visits a room has no task, either.
  in_story = 1,
  in_replay = 2,
  in_visit = 4,
  with_task = in_story | in_replay,
  always = in_story | in_replay | in_visit,
  for_collectors = 8,  // in their edition alone
  // It makes room for a talk or a film.
  gives_way = 16,
  // It belongs to the place, and waits while the player is in a room beside the story.
  of_place = 32,
  // It lies at the lower edge of the screen, where a phone with a notch keeps a strip for itself.
  at_foot = 64,
  // Nothing else lies on the screen while it does.
  takes_screen = 128
};

// What lies at the foot moves up for that strip: this part of its distance from the upper edge is left.
inline constexpr double above_notch = 0.96;
// What hangs above the foot moves, too.
inline double AboveFoot(double y, const Config& config) {
  return config.Flag("phone.notch") ? y * above_notch : y;
}

// The strip that is kept for a notch. Only chapters have it.
inline constexpr char notch_strip[] = "spr_bottom_background_ui";

struct WidgetRow {
  const char* name;
  double layer;
  int use;
};

std::span<const WidgetRow> ChapterWidgets();
bool HasUse(const std::string& widget, WidgetUse use);
