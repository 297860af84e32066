// Plays a story with nothing but what its hints tell.
#pragma once

#include <map>

#include "game_test.h"

class StoryTest : public GameTest {
 protected:
  // Plays to the end, and after each event leaves the game and takes it up again: everything must stand
  // as it did.
  void PlayThrough(const std::string& level) {
    Start(level);
    for (std::string event = PlayOn(); !event.empty(); event = PlayOn()) {
      ASSERT_TRUE(Done(event)) << "stuck at " << event;
      const auto before = Look();
      Start(level);
      EXPECT_EQ(Look(), before) << "after " << event;
    }
    for (const ProgressRow& row : app->game.progress_names_room) EXPECT_TRUE(Done(row.event)) << row.event;
  }

  // Does the next thing that can be done; "" when there is none.
  std::string PlayOn() {
    for (const ProgressRow& row : app->game.progress_names_room) {
      const auto found = hub().cmn.hint.find(row.event);
      if (Done(row.event) || found == hub().cmn.hint.end() || !hub().cmn.IsParentEventsDone(row.event))
        continue;
      const Hint hint = found->second;
      GoTo(hint.zz);
      if (hint.type == "get") Press(hint.get_obj);
      if (hint.type == "use") Drag(hint.inv_obj, hint.use_place);
      for (int presses = 0; presses < 5 && !hint.clk_place.empty() && !Done(row.event); ++presses) {
        Press(hub().cmn.hint[row.event].clk_place);
        Run(1);
      }
      Run(4);
      return row.event;
    }
    return "";
  }

  std::string Room() { return GetObjectName(hub().room.GetCurrent()); }

  void GoTo(const std::string& zone) {
    const std::string open = hub().common.GetCurrentSubRoom();
    if (open == zone) return;
    if (!open.empty()) Press("obj_int_frame_subroom_button_" + open);
    if (!zone.empty()) Press("gzz_" + Room() + "_" + GetObjectName(zone));
  }

  // How everything stands that the player could see or press, with every zone visited.
  std::map<std::string, std::string> Look() {
    std::map<std::string, std::string> seen;
    for (const std::string& gate : scene().Children("obj_" + Room() + "_gates")) {
      const std::string zone = "zz_" + gate.substr(("gzz_" + Room() + "_").size());
      GoTo(zone);
      Describe(zone, seen);
    }
    GoTo("");
    Describe("rm_" + Room(), seen);
    for (const std::string& slot : scene().Children("obj_int_inventory")) seen[slot] = "carried";
    return seen;
  }

  void Describe(const std::string& name, std::map<std::string, std::string>& seen) {
    for (const std::string& child : scene().Children(name)) {
      const Object& object = scene()[child];
      const bool pressed = object.input && object.active;
      if (object.alp > 0 || pressed)
        seen[child] = (object.alp > 0 ? "seen " : "") + std::string(pressed ? "pressed" : "");
      Describe(child, seen);
    }
  }
};
