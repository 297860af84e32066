// The backyard and the storeroom of chapter 2: what hangs together there, played by pressing and dragging.
#include "story_test.h"

class StoreroomTest : public StoryTest {
 protected:
  nlohmann::json Board(const std::string& puzzle) {
    // A puzzle's board is kept in the record of its "win_" step, under "value"; a record without
    // that entry yields a null json.
    return Get<Progress>().RecordOf("win_" + puzzle).state.value("value", nlohmann::json());
  }

  void Pour(const std::vector<int>& flasks) {
    // The numbers name the flask buttons, not places in the bottle, and Run(1) lets the game move
    // on between two presses.
    for (const int flask : flasks) {
      Press("obj_mgchemistry_button" + std::to_string(flask));
      Run(1);
    }
  }
};

TEST_F(StoreroomTest, WhatLiesInTheCageIsTakenAlongWhenTheAviaryOpens) {
  Start("level2", "use_wingamulet");
  ASSERT_TRUE(Done("use_coin"));
  // Only the bulb's step is taken back, while use_coin stays done. The second Start names no step,
  // so it goes on from this edited progress with the bulb not yet taken.
  Get<Progress>().RecordOf("get_bulb").done = 0;
  Start("level2");
  EXPECT_FALSE(Carries("bulb"));
  GoTo("zz_birdcages");
  Drag("inv_wingamulet", "obj_birdcages_use_wingamulet");
  WaitUntilFree();
  EXPECT_TRUE(Carries("bulb"));
  EXPECT_FALSE(scene().Exists("gzz_backyard_birdcages"));
  Press("gho_backyard_hodragonflies");
  WaitUntilFree();
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "ho_hodragonflies");
}

TEST_F(StoreroomTest, WhatNobodyNeedsGetsAWordOnlyWhileItIsThere) {
  Start("level2", "use_workingspotlight");
  EXPECT_FALSE(scene()["obj_storeroom_owl"].input) << "it sits in the dark";
  // The step is marked as done directly, without dragging the lamp, because only its effect on the
  // owl matters here.
  Get<Progress>().Happened("use_workingspotlight");
  Press("obj_storeroom_owl");
  EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_storeroom_owl");
  for (const char* waits : {"use_vantryid", "get_gardengnome33"}) {
    Start("level1", waits);
    // The furniture is expected while use_vantryid is still open and gone by get_gardengnome33.
    // Making one side a std::string compares the text, not the pointers.
    EXPECT_EQ(scene().Exists("obj_hall_furniture"), waits == std::string("use_vantryid")) << waits;
  }
}

TEST_F(StoreroomTest, ALampHeldIntoTheDarkIsSentToItsBracket) {
  Start("level2", "use_workingspotlight");
  GoTo("rm_storeroom");
  for (const char* dark : {"use_lamp_archway", "use_lamp_cabinet"}) {
    Drag("inv_workingspotlight", "obj_storeroom_" + std::string(dark));
    WaitUntilFree();
    EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_storeroom_" + std::string(dark));
    EXPECT_TRUE(Carries("workingspotlight"));
  }
}

TEST_F(StoreroomTest, TheDrawerOpensWhenThePlantGrowsThroughTheMiddleRow) {
  Start("level2", "use_flowerkeysbunch");
  GoTo("zz_plantsshelf");
  Drag("inv_flowerkeysbunch", "obj_plantsshelf_use_flowerkeysbunch");
  WaitUntilFree();
  const auto exchange = [this](int tile, int other) {
    for (const int pressed : {tile, other}) Press("spr_plantsshelf_mmg_item" + std::to_string(pressed));
  };
  // Tiles 5 to 8 are each exchanged once with a tile outside that range. Two exchanges come before
  // the restart and two after it, so the win depends on the half-finished board being restored.
  exchange(5, 10);
  exchange(6, 3);
  const nlohmann::json left = Board("plantsshelf");

  Start("level2");
  GoTo("zz_plantsshelf");
  EXPECT_EQ(Board("plantsshelf"), left);
  exchange(7, 2);
  EXPECT_FALSE(Done("win_plantsshelf"));
  exchange(8, 11);
  WaitUntilFree();
  ASSERT_TRUE(Done("win_plantsshelf"));
  Press("spr_plantsshelf_pulverizer");
  EXPECT_TRUE(Carries("pulverizer"));
}

TEST_F(StoreroomTest, FourFlasksInTheRightOrderMakeTheWeedKiller) {
  Start("level2", "win_mgchemistry");
  ASSERT_EQ(Get<Rooms>().GetCurrent(), "mg_mgchemistry");
  // These are the right four flasks with the last two swapped: the order that wins below is 9, 7,
  // 4, 5. A wrong fourth flask empties the board.
  Pour({9, 7, 5, 4});
  WaitUntilFree();
  EXPECT_EQ(Board("mgchemistry"), nlohmann::json::array()) << "the bottle is clean again";
  Pour({9, 7, 4});

  Start("level2");
  EXPECT_EQ(scene()["anm_mgchemistry_use_flask4"].alp, 0);
  EXPECT_EQ(scene()["spr_mgchemistry_water4"].alp, 1);
  // Bottle symbols are numbered by place, flasks by their own number: three pours leave the fourth
  // place blank, and the first shows flask 9.
  EXPECT_EQ(scene()["spr_mgchemistry_bottle_symbol4"].alp, 0);
  EXPECT_TRUE(scene()["spr_mgchemistry_bottle_symbol1"].res.ends_with("symbol_9"));
  // Pressing 4 again adds nothing, so 5 becomes the fourth entry and completes the order.
  Pour({4, 5});  // the first of them is empty
  WaitUntilFree();
  ASSERT_TRUE(Done("win_mgchemistry"));
  EXPECT_EQ(scene()["anm_mgchemistry_use_flask1"].alp, 1) << "it wasn't needed";
  Press("spr_mgchemistry_herbicide");
  WaitUntilFree();
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_storeroom");
  EXPECT_TRUE(Carries("herbicide"));
  EXPECT_FALSE(scene().Exists("gmg_storeroom_mgchemistry"));
}
