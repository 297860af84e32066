// Plays a story with nothing but what its hints tell.
#pragma once

#include <map>
#include <set>

#include "game_test.h"
#include "interface/int_button_hint.h"
#include "interface/int_button_skip.h"
#include "rules/minigames.h"
#include "rules/searches.h"

class StoryTest : public GameTest {
 protected:
  void Start(const std::string& level = "level1", const std::string& param = "") {
    GameTest::Start(level, param);
    WaitUntilFree();
  }

  // Plays to the end, and after each event leaves the game and takes it up again: everything must stand
  // as it did.
  void PlayThrough(const std::string& level) {
    Start(level);
    WaitUntilFree();
    for (std::string event = PlayOn(); !event.empty(); event = PlayOn()) {
      ASSERT_TRUE(Done(event)) << "stuck at " << event;
      const auto before = Look();
      Start(level);
      EXPECT_EQ(Difference(before, Look()), "") << "after " << event;
    }
    ExpectTheEnd();
  }

  // What is still to come keeps only itself waiting. No hint leads to a clue, and none must be seen.
  void ExpectTheEnd() {
    for (const ProgressRow& row : app->game.progress_names_room)
      EXPECT_TRUE(Done(row.event) || row.event.starts_with("see_clue_") ||
                  !Get<Progress>().IsParentEventsDone(row.event))
          << row.event;
  }

  // Presses nothing but the hint button and what it marks, like a player who has no idea.
  void PlayByHints(const std::string& level) {
    Start(level);
    WaitUntilFree();
    const auto count = [this] {
      return std::ranges::count_if(app->game.progress_names_room,
                                   [this](const ProgressRow& row) { return Done(row.event); });
    };
    long done = -1;
    for (int in_vain = 0; !Get<Hints>().GetNextStep().empty(); ++in_vain) {
      if (const long now = count(); std::exchange(done, now) != now) in_vain = 0;
      ASSERT_LT(in_vain, 40) << "the hints lead nowhere at " << Get<Hints>().GetNextStep();
      FollowHint();
    }
    // Only clues and the like can be passed by.
    for (const ProgressRow& row : app->game.progress_names_room)
      EXPECT_TRUE(Done(row.event) || !Get<Hints>().hint.contains(row.event)) << row.event;
  }

  void FollowHint() {
    const bool plays = !Get<Minigames>().current_mg.empty();
    RechargeButton& button =
        plays ? static_cast<RechargeButton&>(Get<int_button_skip>()) : Get<int_button_hint>();
    button.Reload(0);
    Press("obj_" + button.name + "_button");
    const std::vector<std::string> marks = Get<Hints>().GetShown();
    if (marks.size() > 1 && scene()[marks[0]].drag)
      Drag(marks[0], marks[1]);
    else
      for (const std::string& mark : marks) Press(mark);
    const std::string window = Get<interface>().GetIntShown();
    if (window == "int_dialog_hint") Press("obj_int_dialog_hint_teleport_button");
    if (window == "int_dialog_ho") Press("obj_int_dialog_ho_button");
    WaitUntilFree();
  }

  // Does the next thing that can be done; "" when there is none.
  std::string PlayOn() {
    for (const ProgressRow& row : app->game.progress_names_room) {
      const auto found = Get<Hints>().hint.find(row.event);
      if (Done(row.event) || found == Get<Hints>().hint.end() ||
          !Get<Progress>().IsParentEventsDone(row.event))
        continue;
      const Hint hint = found->second;
      if (hint.type == "win" && hint.zz.starts_with("ho_")) {
        CloseItem();
        GoToScene(hint);
      } else if (hint.room == "int_deploy_inv") {
        OpenItem(hint.zz_gate);
      } else if (hint.zz.empty() || hint.zz != Get<room>().GetCurrent()) {
        CloseItem();
        GoToRoom(hint.room);
        GoTo(hint.zz);
      }
      if (hint.type == "win" && Get<Searches>().HasHint()) FindAll();
      // A puzzle may have several parts.
      for (int part = 0; part < 3 && hint.type == "win" && !Done(row.event); ++part) {
        if (Get<Searches>().HasHint()) break;
        hub().Find<Place>(Get<room>().GetCurrent())->Skip(row.event);
        WaitUntilFree();
      }
      if (hint.type == "get") Press(hint.get_obj);
      if (hint.type == "use") {
        Scroll(hint.inv_obj);
        Drag(hint.inv_obj, hint.use_place);
      }
      for (int presses = 0; presses < 5 && hint.type == "click" && !Done(row.event); ++presses) {
        Press(Get<Hints>().hint[row.event].clk_place);
        WaitUntilFree();
      }
      WaitUntilFree();
      return row.event;
    }
    return "";
  }

  void GoToScene(const Hint& hint) {
    if (Get<room>().GetCurrent() == hint.zz) return;
    GoToRoom(hint.room);
    Press(hint.zz_gate);
    WaitUntilFree();
  }

  // Searches with nothing but its hints, and takes the prize.
  void FindAll() {
    for (int steps = 0; steps < 60 && Get<Searches>().HasHint(); ++steps) {
      FindNext();
      WaitUntilFree();
    }
    Press("obj_int_dialog_ho_button");
  }

  // What one hint shows: a thing, a piece and its place, or a pair.
  void FindNext() {
    const auto hints = Get<Searches>().GetHints();
    if (hints.empty()) return;
    const std::vector<std::string>& shown = hints.front();
    if (scene()[shown.front()].drag)
      Drag(shown.front(), shown.back());
    else
      for (const std::string& thing : shown) Press(thing);
  }

  // Until nothing plays that the player has to wait for.
  void WaitUntilFree() {
    double free = 0;
    for (double waited = 0; free < 1.5 && waited < 60; waited += 0.25) {
      Run(0.25);
      PutAway();
      const bool busy =
          Get<int_lock>().IsLocked() || Get<subroom>().IsAnim() || !scene()["zt_interface_internal"].input;
      free = busy ? 0 : free + 0.25;
    }
  }

  std::string Room() { return GetObjectName(Get<room>().GetCurrent()); }

  void GoTo(const std::string& zone) {
    const std::string open = Get<Travel>().GetCurrentSubRoom();
    if (open == zone) return;
    if (!open.empty()) Press("obj_int_frame_subroom_button_" + open);
    if (zone.empty()) return;
    Press("g" + GetObjectPrefix(zone) + "_" + Room() + "_" + GetObjectName(zone));
    WaitUntilFree();
  }

  void OpenItem(const std::string& item) {
    if (Get<CompositeItems>().GetCurrentInv() == "deploy_" + item) return;
    CloseItem();
    GoTo("");
    Scroll(item);
    Press(item);
  }

  void CloseItem() {
    if (!Get<CompositeItems>().GetCurrentInv().empty()) Press("spr_int_deploy_inv_close");
  }

  // Through as few doors as possible.
  void GoToRoom(const std::string& target) {
    if (target == Get<room>().GetCurrent()) return;
    GoTo("");
    std::map<std::string, std::string> door;  // to each room, from the one before
    std::vector<std::string> reached = {Get<room>().GetCurrent()};
    for (size_t i = 0; i < reached.size() && !door.contains(target); ++i) {
      const std::string from = GetObjectName(reached[i]);
      for (const std::string& gate : scene().Children("obj_" + from + "_gates")) {
        if (!gate.starts_with("grm_") || !scene()[gate].input) continue;
        const std::string to = "rm_" + gate.substr(("grm_" + from + "_").size());
        if (to != reached.front() && door.try_emplace(to, gate).second) reached.push_back(to);
      }
    }
    std::vector<std::string> way;
    for (std::string to = target; door.contains(to); to = "rm_" + GetObjectPrefix(GetObjectName(door[to])))
      way.push_back(door[to]);
    for (; !way.empty(); way.pop_back()) {
      Press(way.back());
      WaitUntilFree();
    }
  }

  // Until the item lies in one of the bar's slots.
  void Scroll(const std::string& item) {
    for (const char* arrow : {"obj_int_inventory_btn_left", "obj_int_inventory_btn_right"})
      while (scene()["hub_int_inventory_" + GetObjectName(item)].scale_x < 1 && scene()[arrow].input)
        Press(arrow);
  }

  using Seen = std::map<std::string, std::string>;

  static std::string Difference(Seen before, Seen after) {
    std::string lines;
    for (const auto& [object, state] : before)
      if (after[object] != state) lines += object + ": " + state + " -> " + after[object] + "\n";
    for (const auto& [object, state] : after)
      if (!before.contains(object)) lines += object + ": -> " + state + "\n";
    return lines;
  }

  // How everything stands that the player could see or press, with every zone visited.
  Seen Look() {
    Seen seen;
    CloseItem();
    for (const std::string& gate : scene().Children("obj_" + Room() + "_gates")) {
      if (!gate.starts_with("gzz_")) continue;
      const std::string zone = "zz_" + gate.substr(("gzz_" + Room() + "_").size());
      GoTo(zone);
      Describe(zone, seen);
    }
    GoTo("");
    Describe(Get<room>().GetCurrent(), seen);
    for (const std::string& slot : scene().Children("obj_int_inventory")) {
      seen[slot] = "carried";
      const std::string item = "inv_" + slot.substr(slot.rfind('_') + 1);
      Describe(item, seen);
      if (!scene().Exists("deploy_" + item)) continue;
      OpenItem(item);
      Describe("deploy_" + item, seen);
      CloseItem();
    }
    return seen;
  }

  void Describe(const std::string& name, Seen& seen) {
    for (const std::string& child : scene().Children(name)) {
      // Sparkles come and go by themselves, and gates shine for the pointer.
      if (child.starts_with("gfx_") || child.ends_with("_focus")) continue;
      const Object& object = scene()[child];
      const bool pressed = object.input && object.active;
      if (object.alp > 0 || pressed)
        seen[child] = (object.alp > 0 ? "seen " : "") + std::string(pressed ? "pressed" : "");
      Describe(child, seen);
    }
  }
};
