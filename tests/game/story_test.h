// For levels that tell a story.
#pragma once

#include "bot/bot.h"
#include "bot/progress_tools.h"
#include "game_test.h"
#include "rules/searches.h"
#include "shared/chapters.h"

// For what holds in every chapter.
inline std::vector<std::string> ChapterNames() {
  std::vector<std::string> names;
  for (const ChapterRecord& chapter : chapters) names.push_back(chapter.level);
  return names;
}
inline std::string ChapterName(const testing::TestParamInfo<std::string>& chapter) { return chapter.param; }

class StoryTest : public GameTest {
 protected:
  void Start(const std::string& level = "level1", const std::string& param = "") {
    GameTest::Start(level, param);
    WaitUntilFree();
  }

  // A bot plays the chapter to its end, and does as one of its settings says: by default it leaves the game
  // and takes it up again after each event, and everything must stand as it did.
  void PlayThrough(const std::string& level, const std::string& setting = "force_quit") {
    config["bot." + setting] = config["bot.one_chapter"] = "1";
    Start(level);
    Bot bot(*app);
    while (!bot.HasEnded()) Run(1);
    EXPECT_TRUE(bot.HasWon() || bot.Missing().empty()) << bot.Report();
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
          Get<int_lock>().IsLocked() || Get<Zones>().IsAnim() || !scene()["zt_interface_internal"].input;
      free = busy ? 0 : free + 0.25;
    }
  }

  std::string Room() { return GetObjectName(Get<Rooms>().GetCurrent()); }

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

  // As if what is used there were still to be found.
  void LoseItemFor(const std::string& use) {
    const std::string place = Get<Rooms>().GetCurrent();
    Get<ProgressTools>().Undo({"get_" + GetObjectName(Get<Hints>().hint[use].inv_obj)});
    WaitUntilFree();
    Get<Travel>().GotoRoom(place);  // it may lie elsewhere
    WaitUntilFree();
  }

  void CloseItem() {
    if (!Get<CompositeItems>().GetCurrentInv().empty()) Press("spr_int_deploy_inv_close");
  }

  // Until the item lies in one of the bar's slots.
  void Scroll(const std::string& item) {
    for (const char* arrow : {"obj_int_inventory_btn_left", "obj_int_inventory_btn_right"})
      while (scene()["hub_int_inventory_" + GetObjectName(item)].scale_x < 1 && scene()[arrow].input)
        Press(arrow);
  }
};
