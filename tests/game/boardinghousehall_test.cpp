// The upper house of the bonus chapter: a museum of halves, a guest who may be dead, and a peacock of stone.
#include "board_test.h"
#include "levels/levelext/mg_mgstonefeathers/feathers_board.h"
#include "levels/levelext/rm_boardinghousehall/pulse_board.h"
#include "story_test.h"

// Plays the upper house with presses and drags, and checks the scene, the recorded progress and
// the room after each. Start with a chapter and an event sets the story at that event, while Start
// with the chapter alone, in the middle of a test, goes on from what was recorded. WaitUntilFree
// or Run has to stand between a deed and the check of its outcome, except where the state during
// the animation is itself the point. The helpers build object names from numbers, so a test can
// speak of souvenirs, tools and points.
class BoardinghouseHallTest : public StoryTest {
 protected:
  void PressAll(const std::vector<std::string>& names) {
    for (const std::string& name : names) Press(name);
  }
  // Both ends are included: PressBothHalves(3, 3) presses spr_homuseum_obj3_1 and then
  // spr_homuseum_obj3_2, which is one pair.
  void PressBothHalves(int first, int last) {
    for (int souvenir = first; souvenir <= last; ++souvenir) {
      const std::string half = "spr_homuseum_obj" + std::to_string(souvenir);
      PressAll({half + "_1", half + "_2"});
    }
  }
  std::string PanelText() { return scene()["txt_homuseum_taskpanel"].text; }
  // The number of pairs is the first parameter of the panel's text and comes as a string, hence
  // the comparison with "12" and not 12.
  std::string PairsLeft() { return scene()["txt_homuseum_taskpanel"].param[0]; }
  // Exists is asked first, so an object that has left the scene counts as unseen. One that is
  // still fading counts as seen.
  bool IsSeen(const std::string& name) { return scene().Exists(name) && scene()[name].alp > 0; }
};

TEST_F(BoardinghouseHallTest, ItsPuzzlesCanBeLeftSkippedAndBegunAnew) {
  ExpectItCanBeLeftSkippedAndBegunAnew<PulseBoard>("cur_level", {0, 1, 3, "x"});
  ExpectItCanBeLeftSkippedAndBegunAnew<PulseBoard>("cur_task", {0, 5, "x"});
  // The copies are made before anything is changed, so far and exchanged still hold every feather
  // when obj4 is erased from lost. far sets obj6 to step 7, where untouched feathers lie at 6, and
  // exchanged gives obj1 a position that begins with 2.
  json lost = Saved(FeathersBoard())["cur_positions"], far = lost, exchanged = lost;
  lost.erase("obj4");
  far["obj6"] = "6_7";
  exchanged["obj1"] = "2_3";
  ExpectItCanBeLeftSkippedAndBegunAnew<FeathersBoard>("cur_positions", {lost, far, exchanged, 5});
}

TEST_F(BoardinghouseHallTest, APressEndsTheCall) {
  GameTest::Start("levelext", "see_police_call");
  Run(1);
  Listen();
  EXPECT_TRUE(Get<int_lock>().IsLocked());
  EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_boardinghousehall_police_call");
  PressAt({600, 400});
  Run(0.1);
  // The whole list is compared, so the voice must stop before the effect sounds, and nothing else
  // may sound in that tenth of a second.
  EXPECT_EQ(heard.sounds, (std::vector<std::string>{"stop voc assets/audio/levelext/aud_see_police_call_voc",
                                                    "sfx assets/audio/levelext/aud_see_police_call"}));
}

TEST_F(BoardinghouseHallTest, WhatIsPressedAsTheCallBeginsOpensAfterIt) {
  GameTest::Start("levelext", "see_police_call");
  // Without the lock the press below would open the zone in the usual way, and the test would
  // prove nothing about a press that has to wait.
  ASSERT_TRUE(Get<int_lock>().IsLocked());
  Press("gzz_boardinghousehall_diorama");
  EXPECT_FALSE(Done("see_police_call"));
  WaitUntilFree();
  EXPECT_TRUE(Done("see_police_call"));
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_diorama");
}

TEST_F(BoardinghouseHallTest, OnlyHalvesOfOneSouvenirAreAPair) {
  Start("levelext", "win_homuseum");
  EXPECT_EQ(PairsLeft(), "12");
  // The second press on the same half undoes the first. The second that follows gives a remark
  // time to appear if this were taken for a wrong pair.
  PressAll({"spr_homuseum_obj3_1", "spr_homuseum_obj3_1"});  // put back
  Run(1);
  EXPECT_FALSE(Get<int_blackbartext>().IsThere());
  PressAll({"spr_homuseum_obj14_1", "spr_homuseum_obj3_2"});  // the other half is lost
  Run(1);
  EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_homuseum_wrong_pair_1");
  PressAll({"spr_homuseum_obj3_1", "spr_homuseum_obj4_1"});  // two that look alike
  Run(1);
  // After a wrong pair neither half may stay chosen, or the next press would be matched with a
  // leftover. All four halves from both attempts are looked at.
  for (const char* half : {"obj14_1", "obj3_2", "obj3_1", "obj4_1"})
    EXPECT_FALSE(IsSeen(std::string("spr_homuseum_") + half + "_add")) << half;
  EXPECT_EQ(PairsLeft(), "12");
  PressBothHalves(3, 3);
  EXPECT_EQ(PairsLeft(), "11");
}

TEST_F(BoardinghouseHallTest, TheMapOpensAfterTheLastPair) {
  const std::string picklock = "spr_ho_homuseum_picklock", in_room = "spr_memoryroom_travelmap_picklock";
  Start("levelext", "win_homuseum");
  // Eleven of the twelve pairs, so the picklock must still be hidden.
  PressBothHalves(1, 11);
  EXPECT_FALSE(IsSeen(picklock));
  PressAll({"spr_homuseum_obj12_1"});
  // The lock and the panel are checked straight after this press, before WaitUntilFree lets the
  // ending play out.
  PressAt(MiddleOf("spr_homuseum_obj12_2"));
  EXPECT_TRUE(Get<int_lock>().IsLocked()) << "nobody leaves meanwhile";
  EXPECT_EQ(PanelText(), "tsk_homuseum_win");
  WaitUntilFree();
  EXPECT_TRUE(IsSeen(picklock));

  // The room is left with the picklock still lying there. It must then show in the memory room
  // too, also after a restart, or the player could not know to come back for it.
  Press("grm_homuseum_memoryroom");
  WaitUntilFree();
  EXPECT_TRUE(IsSeen(in_room));
  Start("levelext");
  EXPECT_TRUE(IsSeen(in_room)) << "the game was left";
  Press("gho_memoryroom_homuseum");
  WaitUntilFree();
  EXPECT_EQ(PanelText(), "tsk_homuseum_win");
  Press(picklock);
  WaitUntilFree();
  // The way back to the room comes only after this button of the dialog is pressed.
  Press("obj_int_dialog_ho_button");
  WaitUntilFree();
  EXPECT_EQ(Room(), "memoryroom");
  EXPECT_TRUE(Carries("picklock4"));
  EXPECT_FALSE(IsSeen(in_room));
}

TEST_F(BoardinghouseHallTest, ToolsFollowThePointerToOnePointAfterTheOther) {
  const std::string stethoscope = "spr_corpse_stethoscope", hand = "obj_corpse_hand";
  // press(1, 2) presses spr_mmgpulse_level1_obj2: tool 1, point 2.
  const auto press = [this](int tool, int point) {
    Press("spr_mmgpulse_level" + std::to_string(tool) + "_obj" + std::to_string(point));
  };
  Start("levelext", "win_pulse");
  GoTo("zz_corpse");
  EXPECT_FALSE(scene()["obj_mmgpulse_level2"].input) << "her hand comes after the stethoscope";
  // Point 2 before point 1 is a miss: the tool stays in the hand and a remark is made.
  press(1, 2);
  EXPECT_TRUE(IsSeen(stethoscope));
  EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_mmgpulse_missclick");
  // The drag begins on a wrong point and ends on the right one, and it counts as a hit. The remark
  // is then above the upper edge, at a y below 0.
  Drag("spr_mmgpulse_level1_obj3", "spr_mmgpulse_level1_obj1");
  EXPECT_LT(scene().FieldPosition("txt_int_blackbartext").y, 0) << "a hit clears away what was said";
  for (int point : {2, 3}) press(1, point);
  EXPECT_FALSE(IsSeen(stethoscope));
  EXPECT_TRUE(IsSeen(hand));
  press(2, 1);

  // Whoever closes the zone has the usual pointer again, and goes on later.
  Escape(0);
  WaitUntilFree();
  EXPECT_FALSE(IsSeen(hand));
  EXPECT_EQ(app->platform.input().Dragged(), "");
  Start("levelext");
  GoTo("zz_corpse");
  // The hand's first point was found before the zone was closed, so it stays hidden after the
  // restart and point 2 is the next to press.
  EXPECT_FALSE(IsSeen("spr_mmgpulse_level2_obj1"));
  press(2, 2);
  EXPECT_FALSE(Done("see_police_call"));
  press(2, 3);
  WaitUntilFree();
  EXPECT_TRUE(Done("win_pulse"));
  GoTo("");
  WaitUntilFree();
  EXPECT_TRUE(Done("see_police_call"));
}

TEST_F(BoardinghouseHallTest, AnItemStaysInTheHandOverTheBody) {
  Start("levelext", "win_pulse");
  GoTo("zz_corpse");
  const std::string item = "inv_peacocktail33";
  Input& input = app->platform.input();
  input.Press(MiddleOf(item));
  input.Move(MiddleOf("spr_mmgpulse_level1_obj1"));
  Run(0.5);
  // The pointer is over the stethoscope's first point, but the tool must not take the place of an
  // item that is already held.
  EXPECT_EQ(input.Dragged(), item);
  input.Release(input.Position());
  Run(1);
  EXPECT_EQ(input.Dragged(), "spr_corpse_stethoscope") << "the hand is free again";
}

TEST_F(BoardinghouseHallTest, AFeatherIsLetGoWithItsRoom) {
  Start("levelext", "win_mgstonefeathers");
  Input& input = app->platform.input();
  const Point feather = MiddleOf("obj_mgstonefeathers_obj1");
  input.Press(feather);
  // The feather is still held when the room is left: no Release comes before Escape.
  input.Move({feather.x, feather.y - 10});
  Escape(0);
  WaitUntilFree();
  // Taken after the room has closed and before the long move. Had the feather still been held, 300
  // units would carry it over several steps and change this state.
  const json before = Get<Progress>().RecordOf("win_mgstonefeathers").state;
  input.Move({feather.x, feather.y - 300});
  Run(1);
  EXPECT_EQ(Room(), "boardinghousehall");
  EXPECT_EQ(Get<Progress>().RecordOf("win_mgstonefeathers").state, before);
}

TEST_F(BoardinghouseHallTest, ThePoliceCallWaitsUntilTheMapIsClosed) {
  Start("levelext", "win_pulse");
  GoTo("zz_corpse");
  // The tool is the outer loop because the hand's points take no presses until all three of the
  // stethoscope are found.
  for (const std::string tool : {"1", "2"})
    for (const std::string point : {"1", "2", "3"}) Press("spr_mmgpulse_level" + tool + "_obj" + point);
  WaitUntilFree();
  Press("obj_int_button_map_button");
  Run(3);
  EXPECT_FALSE(Done("see_police_call")) << "nobody would see it";
  Press("obj_map_btn_close");
  WaitUntilFree();
  EXPECT_TRUE(Done("see_police_call"));
}

TEST_F(BoardinghouseHallTest, WhoBringsTheTailInPiecesHearsThatSomeAreMissing) {
  Start("levelext", "get_jug");
  GoTo("zz_fireplace4");
  Drag("inv_peacocktail33", "obj_fireplace4_use_peacocktail33");
  Run(1);
  EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_incomplete");
  // The refused piece goes back to the bar, so the player can still complete the tail.
  EXPECT_TRUE(Carries("peacocktail33"));
}

TEST_F(BoardinghouseHallTest, AFeatherTakesOthersAlong) {
  Start("levelext", "win_mgstonefeathers");
  const auto drag = [&](int feather, const std::vector<double>& ways) {
    Input& input = app->platform.input();
    Point at = MiddleOf("obj_mgstonefeathers_obj" + std::to_string(feather));
    input.Press(at);
    for (const double way : ways) {
      // Each way counts from the last position, and at is moved along with the pointer, so Release
      // happens where the drag ended. {-5, -45} ends 50 units above the start.
      input.Move({at.x, at.y += way});
      Run(0.2);
    }
    input.Release(at);
    Run(1);
  };
  // Joins the last character of each position, obj1 first: "566566" means that feathers 1 and 4
  // are at step 5 and the others at 6.
  const auto steps = [this] {
    std::string all;
    for (const json& position : Get<Progress>().RecordOf("win_mgstonefeathers").state["cur_positions"])
      all += position.get<std::string>().back();
    return all;
  };
  const std::string taken = "spr_mgstonefeathers_obj4";
  const double lay = scene()[taken].pos_y;
  const Point first = MiddleOf("obj_mgstonefeathers_obj1");
  app->platform.input().Press(first);
  app->platform.input().Release(first);
  Run(0.2);
  EXPECT_LT(scene()[taken].pos_y, lay) << "a press stirs what a pull would take along";
  Run(1);
  EXPECT_EQ(scene()[taken].pos_y, lay);
  // The way is 50 units in all and moves nothing, while the 56 units of the next drag make one
  // step.
  drag(1, {-5, -45});
  EXPECT_EQ(steps(), "666666") << "too short a way";
  drag(1, {-5, -51});
  EXPECT_EQ(steps(), "566566") << "the third is at its end already";
  // Downwards, feathers 1 and 4 return to 6 and the third goes the other way, from 6 to 5. On the
  // pull before, it should have gone down but had no step left.
  drag(1, {5, 51});
  EXPECT_EQ(steps(), "665666");
  // One move of 275 units, five times 55, has to count for all the steps it passes. The restart
  // then shows that they were recorded, since the final "111111" builds on them.
  drag(6, {-5, -275});  // quickly
  Start("levelext");
  drag(1, {-5, -55, -55, -55, -55, -55});
  drag(5, {-5, -55, -55, -55});
  drag(2, {-5, -55, -55, -55});
  EXPECT_EQ(steps(), "111111");
  WaitUntilFree();
  EXPECT_TRUE(Done("win_mgstonefeathers"));
  Press("spr_mgstonefeathers_blade");
  // Two things lie behind the feathers, and the room may not close until the second is taken as
  // well.
  EXPECT_EQ(Room(), "mgstonefeathers");
  Press("spr_mgstonefeathers_drawerkey");
  WaitUntilFree();
  EXPECT_EQ(Room(), "boardinghousehall");
}
