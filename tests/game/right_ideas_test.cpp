// An item that is dropped where it belongs is taken or answered, at whatever moment of the story.
#include "story_test.h"

// Drops items in the story at moments when they don't quite fit yet and checks that they are
// either taken or answered. The chapter test lets the events happen one by one and, after each,
// drops whatever is carried for a use that still lacks something; the fixture's helpers bring it
// to the place, name what is lacking and read the remark. The tests below it set up one moment
// each with Start, go to the place, press or drop there, and read the result from the inventory,
// the progress or the text of the remark. Where clips could still play, WaitUntilFree comes first,
// as an unfinished clip would change what the next step finds.
class RightIdeasTest : public StoryTest, public testing::WithParamInterface<std::string> {
 protected:
  // False when the place can't be reached yet.
  bool GoToPlaceOf(const Hint& use) {
    // Here the target is another item, opened from the inventory, and zz_gate names that item. It
    // has to be carried to be opened; after that there is no room to travel to, so nothing else is
    // checked.
    if (use.room == "int_deploy_inv") {
      if (!Carries(GetObjectName(use.zz_gate))) return false;
      OpenItem(use.zz_gate);
      WaitUntilFree();
      return true;
    }
    CloseItem();
    // A room whose opening event hasn't happened would be entered ahead of the story, and whatever
    // was found there would prove nothing. For rm_attic, say, the event is opn_attic.
    if (!Done("opn_" + GetObjectName(use.room))) return false;
    if (Get<Rooms>().GetCurrent() != use.room) Get<Travel>().GotoRoom(use.room);
    WaitUntilFree();
    // Looked up only after the journey. The gate has to exist, take input and be active, or the
    // zone counts as shut; a use in the room itself has an empty zz and needs no gate.
    const Object* gate = scene().Find(use.zz_gate);
    if (!use.zz.empty() && (!gate || !gate->input || !gate->active)) return false;
    GoTo(use.zz);
    // GoTo alone proves nothing, so the zone that is open now is compared with the one that was
    // wanted. For a use in the room itself there is nothing to compare.
    return use.zz.empty() || Get<Travel>().GetCurrentSubRoom() == use.zz;
  }

  // Lists the parents of an event that haven't happened, each with a blank before it, so that it
  // can follow the word "without" directly. With parents a (done) and b (not done) it gives " b";
  // an empty result means that nothing holds the event back. The event needs a row, since the
  // result of Row is used unchecked.
  std::string MissingFor(const std::string& event) {
    std::string missing;
    for (const std::string& parent : app->game.Row(event)->parents)
      if (!Done(parent)) missing += " " + parent;
    return missing;
  }

  std::string Remark() {
    // The text field can keep its last words after the bar has gone, so the bar's position
    // decides: at y of 0 or less it is off the screen and the remark counts as empty. Otherwise an
    // old remark would pass as an answer.
    const bool is_shown = scene().FieldPosition("obj_int_blackbartext").y > 0;
    return is_shown ? scene()["txt_int_blackbartext"].text : "";
  }
};

TEST_P(RightIdeasTest, AreAnsweredThoughTheyComeTooEarly) {
  Start(GetParam());
  // The key in tried joins the event with what it lacks, so one use is dropped again once the lack
  // has changed: "use_x without a b" and later "use_x without b" are two tries. The set shut goes
  // by event alone, so a closed gate is tested once for each use.
  std::set<std::string> tried, shut;
  const std::vector<ProgressRow> rows = app->game.progress_names_room;
  for (const ProgressRow& row : rows) {
    // An earlier drop may have been taken and have made this event happen already, so it is
    // triggered only if it is still open.
    if (!Done(row.event)) Get<Progress>().Happened(row.event);
    if (Get<int_inventory>().IsReceiving()) WaitUntilFree();
    for (const ProgressRow& later : rows) {
      const Hint use = Get<Hints>().hint[later.event];
      // Three filters leave the interesting cases: the step is a use, it hasn't been done, and its
      // item is in the player's hands now.
      if (use.type != "use" || Done(later.event) || !Carries(GetObjectName(use.inv_obj))) continue;
      const std::string missing = MissingFor(later.event);
      if (missing.empty() || !tried.insert(later.event + " without" + missing).second) continue;
      if (!GoToPlaceOf(use)) {
        // The try is taken back, because nothing was dropped. Once the place can be reached, the
        // same lack gets its turn after all.
        tried.erase(later.event + " without" + missing);
        // In the right room with the gate still shut, the item is dropped on the gate itself.
        // Neither the zone nor another room may open through that.
        if (Get<Rooms>().GetCurrent() == use.room && shut.insert(later.event).second) {
          GoTo("");
          Drag(use.inv_obj, use.zz_gate);
          EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "") << use.inv_obj << " opens what is shut";
          EXPECT_EQ(Get<Rooms>().GetCurrent(), use.room) << use.inv_obj << " opens what is shut";
        }
        continue;
      }
      // The old remark has to be off the screen before the drop, or Remark would read it as the
      // answer to this one. The half second gives it time to leave.
      Get<int_blackbartext>().BBTHide();
      Run(0.5);
      Scroll(use.inv_obj);
      Drag(use.inv_obj, use.use_place);
      Run(1);  // it may fall off again
      // What was missing may have happened on the way there.
      const bool is_taken = !Carries(GetObjectName(use.inv_obj));
      const std::string answer = Remark();
      // Either the item is gone from the inventory or there is a remark of some use. No remark at
      // all fails, and so does any text that begins with bbt_wrongapply, the general refusal.
      EXPECT_TRUE(is_taken || (!answer.empty() && !answer.starts_with("bbt_wrongapply")))
          << later.event << " without" << missing << ": " << answer;
      WaitUntilFree();
    }
  }
}

// One run for each name in ChapterNames. ChapterName makes the ending of the test's name, so a
// failure tells which chapter it was.
INSTANTIATE_TEST_SUITE_P(Chapters, RightIdeasTest, testing::ValuesIn(ChapterNames()), ChapterName);

// What it is meant for is larger than the spot where it comes to lie.
TEST_F(StoryTest, AnItemIsTakenWhereverItsPurposeIsSeen) {
  // An empty zone means the room itself, and one that begins with inv_ an item to be opened. In
  // each row onto is a neighbour or the whole picture, not the item's own spot: the dish is let go
  // over the crate's.
  struct Idea {
    std::string level, moment, zone, item, onto;
  };
  for (const Idea& idea : {
           Idea{"level3", "use_dish", "zz_firecorner", "dish", "obj_firecorner_use_crate"},
           Idea{"level3", "use_cream", "zz_firecorner", "cream", "obj_firecorner_use_crate"},
           Idea{"level3", "use_fognozzle", "", "fognozzle", "obj_docks_use_fire"},
           Idea{"level3", "use_lead", "zz_forge", "lead", "anm_forge_use_castingmold"},
           Idea{"level3", "use_handstarter", "zz_boat", "fuel", "obj_boat_use_handstarter"},
           Idea{"levelext", "use_handbattery", "zz_spotlight4", "handbattery",
                "obj_spotlight4_use_wetpapers"},
           Idea{"levelext", "use_glue4", "zz_oldnewspapers", "glue4",
                "obj_oldnewspapers_use_newspaperpart44"},
           Idea{"level3", "use_wedge", "inv_ipaxehandle", "wedge", "deploy_inv_ipaxehandle"},
           Idea{"level2", "use_pliers", "inv_ipmetalhanger", "pliers", "deploy_inv_ipmetalhanger"},
       }) {
    Start(idea.level, idea.moment);
    WaitUntilFree();
    if (idea.zone.starts_with("inv_"))
      OpenItem(idea.zone);
    else if (!idea.zone.empty())
      GoTo(idea.zone);
    // Without this the check after the drop would also pass for an item that was never there.
    ASSERT_TRUE(Carries(idea.item)) << idea.item;
    Drag("inv_" + idea.item, idea.onto);
    EXPECT_FALSE(Carries(idea.item)) << idea.item << " on " << idea.onto;
  }
}

// The place that wants it lights up, and doesn't ask for what the player has in his hand.
TEST_F(StoryTest, AnItemThatIsDroppedBesideItsPlaceIsAnsweredFromThere) {
  // The counterpart of the test above: here the drop misses, on the bare zone, on the room or on
  // the spot of some other use, and the item has to stay with the player.
  struct Slip {
    std::string level, moment, zone, item, onto;
  };
  for (const Slip& slip : {
           Slip{"level1", "use_gloves", "zz_topiary", "gloves", "zz_topiary"},
           Slip{"level2", "use_bandage", "", "bandage", "rm_indoorroom"},
           Slip{"level2", "use_snowflake1", "zz_fridge", "snowflake2", "obj_fridge_use_ceramiccandy"},
           Slip{"level2", "use_padbike", "zz_bicycle", "padbike", "obj_bicycle_use_scissors"},
           Slip{"levelext", "use_pendulum", "zz_clock4", "pendulum", "obj_clock4_use_clockweight"},
       }) {
    Start(slip.level, slip.moment);
    WaitUntilFree();
    if (!slip.zone.empty()) GoTo(slip.zone);
    ASSERT_TRUE(Carries(slip.item)) << slip.item;
    Drag("inv_" + slip.item, slip.onto);
    EXPECT_TRUE(Carries(slip.item)) << slip.item;
    EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_beside") << slip.item;
  }
}

TEST_F(StoryTest, NothingIsPutTogetherWhereItStillLies) {
  Start("level2", "get_ipspotlightbody");
  // The bulb is handed over directly. The body still lies in its zone, as the story stands right
  // before it is taken, so the two may not be joined yet.
  Get<Items>().ItemAdd("bulb", "");
  GoTo("zz_roots");
  Drag("inv_bulb", "spr_roots_ipspotlightbody");
  EXPECT_TRUE(Carries("bulb"));
  EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_take_out_first");
}

// The first one's clip still plays when the second is taken up and let go.
TEST_F(StoryTest, AQuickHandUsesOneThingAfterTheOther) {
  // The items are used in the order of the list, and each is let go on the spot made from place
  // and item: zz_weaponstand and flail give obj_weaponstand_use_flail.
  struct Used {
    std::string level, moment, place;
    std::vector<std::string> items;
  };
  for (const Used& used :
       {Used{"level1", "use_flail", "zz_weaponstand", {"flail", "sword"}},
        Used{"level3", "use_cartwheel", "zz_gardencart", {"firehammer", "cartwheel", "fastener"}},
        Used{"workshop_level", "use_grayelephant", "inv_ipturtle", {"grayelephant", "whiteelephant"}}}) {
    Start(used.level, used.moment);
    WaitUntilFree();
    const bool is_item = used.place.starts_with("inv_");
    is_item ? OpenItem(used.place) : GoTo(used.place);
    for (const std::string& item : used.items) {
      ASSERT_TRUE(Carries(item)) << item;
      Input& input = app->platform.input();
      // Pressed, moved and released by hand to keep the time short: 0.2 + 0.4 seconds for each
      // item, so three items take 1.8 seconds and the next is gripped while the last one's clip
      // plays.
      input.Press(MiddleOf("inv_" + item));
      const Point place = MiddleOf("obj_" + GetObjectName(used.place) + "_use_" + item);
      input.Move(place);
      Run(0.2);
      input.Release(place);
      input.Move({20, 20});
      Run(0.4);
    }
    // Shows that the hand really was quicker than the clips. If the last use were done by now, the
    // test would no longer cover the queue.
    EXPECT_FALSE(Done("use_" + used.items.back())) << "it waits";
    WaitUntilFree();
    for (const std::string& item : used.items) EXPECT_TRUE(Done("use_" + item)) << item;
  }
}

TEST_F(StoryTest, WhatWaitsForItsCounterpartSaysWhatThatIs) {
  // Two things belong together at one place: laid is there already, lacking is still to come.
  struct Waiting {
    std::string level, moment, place, laid, lacking;
  };
  for (const Waiting& waiting : {
           Waiting{"level3", "use_record", "gramophone", "gramophonehandle", "record"},
           Waiting{"level3", "use_lead", "forge", "castingmold", "lead"},
           Waiting{"levelext", "use_bonesamulet", "gueststhings", "skullamulet", "bonesamulet"},
       }) {
    Start(waiting.level, waiting.moment);
    WaitUntilFree();
    GoTo("zz_" + waiting.place);
    ASSERT_TRUE(Done("use_" + waiting.laid)) << waiting.laid;
    const std::string spot = "obj_" + waiting.place + "_use_" + waiting.laid;
    PressAt(MiddleOf(spot));
    Run(1);
    // First with the counterpart in the inventory. The remark then points to what is at hand and
    // doesn't speak of a lack.
    EXPECT_TRUE(scene()["txt_int_blackbartext"].text.starts_with("bbt_at_hand"))
        << "nobody misses what he carries";
    // Now the counterpart is taken away and the same spot pressed again. The answer is named after
    // what is lacking and not after what was pressed: a press on the handle gives
    // bbt_gramophone_use_record.
    LoseItemFor("use_" + waiting.lacking);
    GoTo("zz_" + waiting.place);
    ASSERT_FALSE(Carries(waiting.lacking));
    PressAt(MiddleOf(spot));
    Run(1);
    EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_" + waiting.place + "_use_" + waiting.lacking);
  }
}

TEST_F(StoryTest, WhoTouchesAPuzzleBeforeItIsWholeHearsWhatItLacks) {
  struct Touched {
    std::string level, moment, zone, piece;
  };
  for (const Touched& touched :
       {Touched{"level2", "use_clocknumbers44", "clock", "obj_clock_arrow1_input"},
        Touched{"levelext", "use_lockelement", "chest4", "obj_chestcode_mmg_wheel1"}}) {
    Start(touched.level, touched.moment);
    // The piece that makes the puzzle whole is taken away, so a press on its moving part must name
    // that piece, as in bbt_clock_use_clocknumbers44.
    LoseItemFor(touched.moment);
    if (touched.zone == "chest4")
      Get<Progress>().Happened("use_chestcode");  // its frame says nothing any more
    GoTo("zz_" + touched.zone);
    Press(touched.piece);
    EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_" + touched.zone + "_" + touched.moment);
  }
}

TEST_F(StoryTest, AClocksCordIsPulledOnlyByAnEmptyHandThatMovesThere) {
  Start("level2", "use_clocknumbers44");
  GoTo("zz_clock");
  const std::string cord = "obj_clock_arrow1_input";
  // The angle before anything was done. It is compared after two drops on the cord, of the item
  // that belongs to the clock and of one that doesn't, so neither may have turned the hand.
  const double begun = scene()["obj_clock_arrow1"].ang;
  Drag("inv_clocknumbers44", cord);
  WaitUntilFree();
  ASSERT_TRUE(Done("use_clocknumbers44"));
  Drag("inv_ipbrokencandy", cord);
  EXPECT_EQ(scene()["obj_clock_arrow1"].ang, begun);
  // Two moves without a press: first to a point away from the cord, then onto it. The cord answers
  // to the pointer's coming, so the pointer has to be elsewhere before.
  for (const Point at : {Point{512, 300}, MiddleOf(cord)}) app->platform.input().Move(at);
  EXPECT_NE(scene()["obj_clock_arrow1"].ang, begun);
}

// ... so that the player sees each.
TEST_F(StoryTest, WhatIsTakenAlongComesAfterTheFirst) {
  Start("level1", "get_glasscutter");
  GoTo("zz_correspondence");
  PressAt(MiddleOf("spr_correspondence_decorativehandle"));
  // Both count as taken at once; only what the player is shown comes one after the other. The name
  // of the second appears between 0.7 and 1.1 seconds after the press.
  EXPECT_TRUE(Done("get_decorativehandle") && Done("get_glasscutter"));
  Run(0.7);
  EXPECT_NE(scene()["txt_int_popup"].text, "inv_glasscutter");
  Run(0.4);
  EXPECT_EQ(scene()["txt_int_popup"].text, "inv_glasscutter");
  EXPECT_TRUE(scene()["obj_int_popup_impl"].visible);
  app->platform.input().Move(MiddleOf("obj_int_frame_subroom_button_zz_correspondence"));
  Run(0.3);
  EXPECT_FALSE(scene()["obj_int_popup_impl"].visible) << "it isn't the name of that";
  app->platform.input().Move(MiddleOf("inv_glasscutter"));
  Run(1);
  EXPECT_TRUE(scene()["obj_int_popup_impl"].visible);
  app->platform.input().Leave();
  Run(1);
  EXPECT_FALSE(scene()["obj_int_popup_impl"].visible) << "the pointer has left the window";

  // As they were once saved: one that is taken along, and one that a use lets go of.
  for (const std::string second : {"glasscutter", "stampkey"}) {
    if (second == "stampkey") Start("level1", "use_stampkey");
    // An emptied record stands for the old save. Starting without a moment resumes the level,
    // which has to make up for the event and hand over the item.
    app->zt_global.Played().events["get_" + second] = {};
    Start("level1");
    EXPECT_TRUE(Done("get_" + second) && Carries(second)) << second;
  }
}

TEST_F(StoryTest, OnlyWhatIsSeenAnswersAPress) {
  Start("level1", "use_star44");  // behind the zone hang pictures that nobody reaches
  LoseItemFor("use_star44");
  GoTo("zz_corridordoor");
  Press("obj_corridordoor_use_star44");
  EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_corridordoor_use_star44");
}

TEST_F(StoryTest, WhatIsLaidOnAPictureRattlesWithItAndWhatStandsBesideItDoesNot) {
  struct Pressed {
    std::string moment, zone, place, laid;
    bool moves;
  };
  for (const Pressed& pressed :
       {Pressed{"use_bonesamulet", "zz_gueststhings", "obj_gueststhings_use_bonesamulet",
                "spr_gueststhings_use_skullamulet", true},
        Pressed{"use_righthead", "zz_glasscupboard", "obj_glasscupboard_use_righthead",
                "spr_glasscupboard_lefthead", false}}) {
    Start("levelext", pressed.moment);
    WaitUntilFree();
    GoTo(pressed.zone);
    // The position at rest is the measure for both checks: after 0.05 seconds the thing has
    // shifted or not, as the row says, and a second later it must be back at exactly this place.
    const double at_rest = scene()[pressed.laid].pos_x;
    PressAt(MiddleOf(pressed.place));
    Run(0.05);
    EXPECT_EQ(scene()[pressed.laid].pos_x != at_rest, pressed.moves) << pressed.laid;
    Run(1);
    EXPECT_EQ(scene()[pressed.laid].pos_x, at_rest) << pressed.laid;
  }
}

TEST_F(StoryTest, WhatWontDoHearsWhy) {
  Start("level3", "use_firehammer");
  WaitUntilFree();
  GoTo("zz_firecorner");
  // The hammer is the item for this moment, but not for this spot. The spot answers with its own
  // remark, and the hammer stays in the inventory.
  Drag("inv_firehammer", "obj_firecorner_use_helmet");
  EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_firecorner_use_helmet");
  EXPECT_TRUE(Carries("firehammer"));
}

// Its place tells apart what only has to be put together first from what never belongs there.
TEST_F(StoryTest, HalfAToolHearsThatItIsNotWhole) {
  Start("levelext", "use_woodenstick");
  Get<Travel>().GotoRoom("rm_plankedfootway");
  WaitUntilFree();
  GoTo("zz_carexstash");
  // Only a part of the tool is carried. The place must answer that it is incomplete, and not
  // refuse it like something foreign.
  Drag("inv_iphooknozzle", "obj_carexstash_use_hook4");
  EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_incomplete");
  EXPECT_TRUE(Carries("iphooknozzle"));
}
