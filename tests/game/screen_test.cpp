// What lies on the screen while something else takes it.
#include "interface/int_achievements.h"
#include "interface/int_dialog.h"
#include "interface/int_dialog_character.h"
#include "interface/int_dialog_hint.h"
#include "interface/int_dialog_ho.h"
#include "interface/int_dialog_task.h"
#include "interface/int_dialog_video.h"
#include "interface/int_strategy_guide.h"
#include "rules/talks.h"
#include "story_test.h"
#include "windows/int_map.h"

// Checks what becomes of a medal, a card, a remark or a hint when something larger takes the
// screen. The tests call the interface's parts directly, let time run and ask IsSeen, which goes
// by position and visibility rather than by any part's own account. What a taker covers must
// vanish at once; whether it returns after Escape depends on whether the player had time to read
// it. Time therefore matters as much as order here, and several tests look at every single step.
class ScreenTest : public StoryTest {
 protected:
  // Set in the constructor, so it is there before any test calls Start.
  ScreenTest() { config = {{"edition.collector", "true"}}; }

  bool IsSeen(const std::string& name) {
    // Seen means two things: the object lies within the left, right and upper limits, and neither
    // it nor any of its parents is hidden or fully transparent. A visible child of a hidden parent
    // doesn't count.
    const Point at = scene().FieldPosition(name);
    if (at.x < -130 || at.x > 1154 || at.y < -50) return false;
    for (const Object* object = scene().Find(name); object; object = object->parent)
      if (!object->visible || object->alp == 0) return false;
    return true;
  }
};

TEST_F(ScreenTest, WhateverTakesItPutsAsideWhatLiesThereAlsoWhatIsStillComing) {
  const struct {
    const char *name, *seen;
    std::function<void()> show;
    // Tells whether the thing returns once the taker has gone, after it was read and before. Left
    // out, the second follows the first; only the new task differs, as it returns if nobody could
    // read it.
    bool comes_again, comes_again_unread = comes_again;
  } things[] = {
      {"medal", "obj_int_achievements", [this] { Get<int_achievements>().ShowAchievement("ho_one_min"); },
       true},
      {"new task", "obj_int_dialog_task", [this] { Get<int_dialog_task>().ShowCard("task1_2", "new_task"); },
       false, true},
      {"task", "obj_int_dialog_task", [this] { PressAt(MiddleOf("obj_int_button_task")); }, false},
      {"remark", "obj_int_blackbartext", [this] { Get<Remarks>().WrongApply(); }, false},
      {"word", "obj_int_dialog_impl", [this] { Get<int_dialog>().DialogShow("hnt_not_ready"); }, false},
      {"photograph", "spr_int_dialog_hint",
       [this] { Get<int_dialog_hint>().DialogHintShow("rm_hall", [] {}); }, false},
  };
  const struct {
    const char* name;
    std::function<void()> begin;
  } takers[] = {
      {"talk", [this] { Get<Talks>().DialogCharacterStart("rizidur1", {"rizidur"}, [] {}); }},
      {"film", [this] { Get<int_dialog_video>().DialogVideoShow("vid_agency_trip", [](bool) {}); }},
      {"map", [this] { Get<int_map>().MapShow(); }},
      {"guide", [this] { Get<int_strategy_guide>().StrategyGuideShow(); }},
      {"prize", [this] { Get<int_dialog_ho>().ShowPrize("", [] {}); }},
      {"medals' room", [this] { Get<Travel>().GotoRoom("rm_achievements", false); }},
  };
  Start("level1", "see_trip");
  for (const auto& thing : things)
    for (const auto& taker : takers)
      for (const bool is_read : {false, true}) {
        SCOPED_TRACE(std::string(is_read ? "" : "coming ") + thing.name + " and " + taker.name);
        thing.show();
        // Three seconds are enough to read the thing, 0.2 only to see it coming. With six things
        // and six takers this makes 72 rounds.
        Run(is_read ? 3 : 0.2);
        EXPECT_TRUE(!is_read || IsSeen(thing.seen));
        taker.begin();
        Run(1.2);
        EXPECT_FALSE(IsSeen(thing.seen));
        // A second look four seconds later, as something put aside could creep back while the
        // taker is still there.
        Run(4);
        EXPECT_FALSE(IsSeen(thing.seen));
        Escape(2.5);
        EXPECT_EQ(IsSeen(thing.seen), is_read ? thing.comes_again : thing.comes_again_unread);
        // What has returned gets up to ten seconds to leave by itself, so that the next round
        // begins with an empty screen.
        for (int i = 0; i < 20 && IsSeen(thing.seen); ++i) Run(0.5);
        EXPECT_FALSE(IsSeen(thing.seen));
        Run(1);
      }
}

TEST_F(ScreenTest, NothingLeavesOverTheCredits) {
  Start("level1", "see_trip");
  Get<int_dialog_task>().ShowCard("task1_2", "new_task");
  Get<int_achievements>().ShowAchievement("ho_one_min");
  Run(2);
  Get<Travel>().GotoRoom("rm_credits", false);
  for (int step = 0; step < 60; ++step) {
    Run(step_time);
    // The switch takes a while, and until the credits are there the card may still be seen. From
    // then on every step has to be free of it.
    if (Get<Rooms>().GetCurrent() != "rm_credits") continue;
    EXPECT_FALSE(IsSeen("obj_int_dialog_task") || IsSeen("obj_int_achievements")) << step;
  }
}

TEST_F(ScreenTest, EachOfSeveralMedalsIsSeenAlsoAfterATalk) {
  Start("level1", "see_trip");
  std::vector<std::string> told;
  const std::vector<std::string> earned = {"ho_ten_min", "ho_one_min", "mg_one_min"};
  // The callback copies the id but refers to told, so the list shows which medals were reported as
  // read, and in what order.
  for (const std::string& id : earned)
    Get<int_achievements>().ShowAchievement(id, [&told, id] { told.push_back(id); });
  Run(2.5);
  Get<Talks>().DialogCharacterStart("rizidur1", {"rizidur"}, [] {});
  Run(3);
  EXPECT_TRUE(told.empty()) << "nobody could read it";
  Escape(0);
  std::map<std::string, double> seen;
  // The time each medal is in view is summed in steps of 0.1 seconds, by the name on the card.
  // Each must reach more than 2.9 seconds, also the one that the talk had interrupted.
  for (double time = 0; time < 20; time += 0.1) {
    Run(0.1);
    if (IsSeen("obj_int_achievements")) seen[scene()["txt_int_achievements_name"].text] += 0.1;
  }
  EXPECT_EQ(told, earned);
  for (const std::string& id : earned) EXPECT_GT(seen["str_achievements_name_" + id], 2.9) << id;
}

TEST_F(ScreenTest, AMedalThatStillComesHasNotBeenReadWithTheOneBefore) {
  Start("level1", "see_trip");
  int told = 0;
  for (const char* id : {"ho_ten_min", "ho_one_min"})
    Get<int_achievements>().ShowAchievement(id, [&told] { ++told; });
  Run(0.8);
  app->platform.input().Move(MiddleOf("obj_int_achievements_button"));
  Run(1);
  app->platform.input().Move({300, 300});
  while (told == 0) Run(0.1);
  // The first medal has just been reported and the second is on its way in. The map now covers it,
  // so it must come again afterwards.
  Run(0.2);
  Get<int_map>().MapShow();
  Run(1);
  Escape(2);
  EXPECT_TRUE(IsSeen("obj_int_achievements"));
}

TEST_F(ScreenTest, NothingFlashesUpBetweenATalkAndTheFilmThatFollows) {
  // Three reading times, so that Escape falls on different moments of the medal's wait. The medal
  // must not appear in the gap before the film begins.
  for (const double read : {1.0, 1.1, 1.2}) {
    GameTest::Start("level2", "dlg_russell1");
    Run(4);
    ASSERT_EQ(Get<Interface>().GetIntShown(), "int_dialog_character");
    Get<int_achievements>().ShowAchievement("ho_one_min");
    Run(read);
    Escape();
    for (int step = 0; step < 120; ++step) {
      Run(step_time);
      ASSERT_FALSE(scene()["int_achievements_impl"].visible);
    }
    EXPECT_EQ(Get<Interface>().GetIntShown(), "int_dialog_video");
  }
}

TEST_F(ScreenTest, ThePuzzleHasItsWholeFrameAgainAfterALookAtTheMedals) {
  Start("level2", "win_plantsshelf");
  GoTo("zz_plantsshelf");
  Get<Travel>().GotoRoom("rm_achievements", false);
  Run(2);
  Escape(2);
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_plantsshelf");
  EXPECT_TRUE(IsSeen("int_button_hint_impl"));
}

TEST_F(ScreenTest, BelowTheGuideTheLightsOfAHintWait) {
  Start("level1", "use_vantryid");
  Get<HintMarks>().HintShowAnim("inv_vantryid");
  Get<HintMarks>().HintShowAnim("obj_hall_use_vantryid");
  Run(1);
  Get<int_strategy_guide>().StrategyGuideShow();
  // Ten seconds under the guide, and still both lights are there at nearly full strength. Their
  // time stands still while they are covered, and runs on after Escape.
  Run(10);
  Escape(0.5);
  EXPECT_EQ(Get<HintMarks>().GetShown().size(), 2u);
  for (const std::string& target : Get<HintMarks>().GetShown())
    EXPECT_GT(scene()["obj_hint_" + target].alp, 0.9) << target;
  Run(3);
  EXPECT_EQ(Get<HintMarks>().GetShown().size(), 1u) << "that on the place stays until something is pressed";
}

TEST_F(ScreenTest, ACloseUpWhereAllIsDoneStaysWhileANoteIsReadThere) {
  Start("levelext", "get_wantedsign");
  GoTo("zz_faxrack");
  // Takes the last thing of the zone, after which the zone would close by itself. The note is
  // opened a tenth of a second later and has to hold it open until it is put away.
  PressAt(MiddleOf(Get<Hints>().hint["get_wantedsign"].get_obj));
  Run(0.1);
  PressAt(MiddleOf("spr_faxrack_note"));
  Run(4);
  EXPECT_FALSE(scene().Exists("gzz_houseboat_faxrack")) << "all is done";
  EXPECT_EQ(Get<Notes>().GetOpenedNoteName(), "spr_faxrack_note");
  Escape(3);
  EXPECT_FALSE(Get<Travel>().IsInSubRoom());
}
