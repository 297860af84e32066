// Going from room to room.
#include "test_level.h"

// Checks the switch from one room to another in a small test level, by the order and the time of
// its steps. A request to Travel starts it, the steps PreClose, Close, PreOpen and Open write
// themselves into a log, and Moments hands that log over and empties it, so each check sees what
// came since the last. Rooms tells which room is shown, while Travel keeps the room the story is
// in; the two differ when a visit isn't recorded. Run moves the clock, and several tests step in
// halfway to see that requests, open zones or a level switch leave nothing half done.
class RoomsTest : public LevelTest {
 protected:
  // Read from what was saved and not from the running game, so it shows where a restart would
  // resume.
  std::string SavedRoom() const { return SavedTable()["progress"]["std"]["common"]["currentroom"]; }
  // Both flags count: a room that is being left can still be active while it takes no input.
  bool TakesPresses(const std::string& name) { return scene()[name].input && scene()[name].active; }
};

TEST_F(RoomsTest, ASwitchCallsTheRoomsInOrderBehindABlackScreen) {
  EXPECT_EQ(scene().Parent("rm_attic"), "room_hub");
  Get<Travel>().GotoRoom("rm_attic");
  // The first step happens within the call itself, before any time has run.
  EXPECT_EQ(Moments(), (Lines{"rm_hall PreClose"}));
  EXPECT_FALSE(scene()["rm_hall"].input || scene()["rm_hall"].active);
  EXPECT_FALSE(scene()["zt_interface_internal"].input);
  Run(0.24);
  EXPECT_EQ(Moments(), Lines{});
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_hall");

  // The rooms change places between 0.24 and 0.26 seconds, behind the full black. Open follows
  // between 0.48 and 0.51 seconds, and only then do the room and the interface take presses again.
  Run(0.02);
  EXPECT_EQ(Moments(), (Lines{"rm_hall Close", "rm_attic PreOpen"}));
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_attic");
  EXPECT_EQ(scene().Parent("rm_hall"), "room_hub");
  EXPECT_TRUE(scene()["rm_hall"].active) << "what still runs there comes to its end";
  EXPECT_DOUBLE_EQ(scene()["spr_room_black_screen"].alp, 1);
  EXPECT_FALSE(TakesPresses("rm_attic"));

  Run(0.22);
  EXPECT_EQ(Moments(), Lines{});
  // The new room is saved before it has opened, so a game that is closed at this moment resumes
  // there.
  EXPECT_EQ(SavedRoom(), "rm_attic");
  Run(0.03);
  EXPECT_EQ(Moments(), (Lines{"rm_attic Open"}));
  EXPECT_TRUE(TakesPresses("rm_attic"));
  EXPECT_TRUE(scene()["zt_interface_internal"].input);
  EXPECT_EQ(scene().Parent("spr_room_black_screen"), "room_hub");
}

TEST_F(RoomsTest, OnlyAStoryRoomIsRecorded) {
  // A visit is recorded only if it is asked for and no menu is open. The third row asks for it
  // from a menu and isn't recorded either.
  struct Case {
    const char* what;
    bool in_menu;
    bool record;
    bool recorded;
  };
  for (const Case& c : {Case{"plain", false, true, true},
                        {"not recorded", false, false, false},
                        {"menu", true, true, false}}) {
    SCOPED_TRACE(c.what);
    Start("test_level");
    Moments();
    hub().is_inmenunow = c.in_menu;
    // The handler belongs to rm_attic and waits in the queue. It runs only if the switch is
    // recorded; a mere look must not set off what the story has in store there.
    Get<Bus>().AddSubscriber("knock", [this] { log.push_back("> knock"); }, "rm_attic");
    Get<Bus>().AddSubscribersToQueue("knock");
    Get<Travel>().GotoRoom("rm_attic", c.record);
    // What waits for a room changes it while the old one is still shown.
    EXPECT_EQ(Moments(), c.recorded ? (Lines{"knock", "rm_hall PreClose"}) : (Lines{"rm_hall PreClose"}));
    Run(1);
    EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_attic");
    EXPECT_EQ(Get<Travel>().GetCurrentRoom(), c.recorded ? "rm_attic" : "rm_hall");
    EXPECT_EQ(Get<Travel>().GetPrevRoom(), c.recorded ? "rm_hall" : "");
    EXPECT_EQ(SavedRoom(), c.recorded ? "rm_attic" : "rm_hall");
    // Set back before the way home, or that switch wouldn't be recorded and the next round would
    // begin from a wrong state.
    hub().is_inmenunow = false;
    Get<Travel>().GotoRoom("rm_hall");
    Run(1);
  }
}

TEST_F(RoomsTest, WhoOnlyLooksIntoAnotherRoomFindsHisZonesAsTheyWere) {
  for (const double zoom : {0.2, 1.0}) {  // also one that was still opening
    SCOPED_TRACE(zoom);
    Get<Travel>().GotoSubRoom("zz_desk");
    Run(zoom);
    Get<Travel>().GotoRoom("rm_attic", false);
    EXPECT_EQ(app->platform.input().ReachedAt({20, 700}), "") << "what a zone does now would never end";
    Run(1);
    EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_attic");
    EXPECT_TRUE(TakesPresses("rm_attic"));
    EXPECT_FALSE(scene()["subroom"].visible || Get<Travel>().IsInSubRoom());
    Get<Travel>().GotoRoom("rm_hall");
    Run(1.5);
    EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_desk");
    EXPECT_TRUE(scene()["subroom"].visible);
    // The zone is open again and lies over the room, so the room itself must not take presses
    // until the zone is closed.
    EXPECT_FALSE(TakesPresses("rm_hall"));
    Get<Travel>().CloseSubRoom();
    Run(1);
    EXPECT_TRUE(TakesPresses("rm_hall"));
  }
  Get<Travel>().GotoSubRoom("zz_desk");
  Run(1);
  Get<Travel>().GotoRoom("rm_attic", false);
  Run(1);
  // A recorded switch from the room that was only looked into. The story now moves on, so the
  // zones left open in the hall are forgotten.
  Get<Travel>().GotoRoom("rm_yard");
  Run(1);
  EXPECT_TRUE(TakesPresses("rm_yard"));
  Get<Travel>().GotoRoom("rm_hall");
  Run(1);
  EXPECT_FALSE(Get<Travel>().IsInSubRoom()) << "they were left for good";
  EXPECT_TRUE(TakesPresses("rm_hall"));
}

TEST_F(RoomsTest, ASceneThatCostsTooMuchEnergyIsNotEnteredAndNothingChanges) {
  config["edition.free_to_play"] = "true";
  config["phone.energy"] = "0";
  Start("test_level");
  Get<Travel>().GotoSubRoom("zz_desk");
  Run(1);
  Get<Travel>().GotoRoom("ho_stars");
  Run(1);
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_hall");
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_desk");
  // With energy the same request succeeds, and the entry uses up what was bought. The restart that
  // follows finds none left and still returns to the scene, so resuming costs nothing.
  app->platform.phone.Buy("free");
  Run(1);
  Get<Travel>().GotoRoom("ho_stars");
  Run(1.5);
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "ho_stars");
  EXPECT_EQ(app->platform.phone.GetEnergy(), 0);
  Start("test_level");
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "ho_stars") << "a scene that was left open is taken up again";
}

TEST_F(RoomsTest, ARoomLoadedAnewReplacesTheOldOne) {
  Moments();
  Get<Bus>().AddSubscribersToQueue("opn_attic");
  // Loading by hand takes three steps: the objects, Init of the new place, and Define to make it
  // known. If the old room's handler outlived this, the log would show opn_attic twice.
  hub().Load("rm_attic", "assets/levels/test_level/rm_attic");
  hub().Find<Place>("rm_attic")->Init();
  Get<Rooms>().Define("rm_attic");
  Get<Bus>().CallEventHandler("opn_attic", "rm_attic");
  EXPECT_EQ(Moments(), (Lines{"opn_attic"})) << "once, by the new one";
}

TEST_F(RoomsTest, OneSwitchAtATimeAndTheLatestRequestWins) {
  const Lines to_attic = {"rm_hall PreClose", "rm_hall Close", "rm_attic PreOpen", "rm_attic Open"};
  const Lines to_yard = {"rm_attic PreClose", "rm_attic Close", "rm_yard PreOpen", "rm_yard Open"};
  Lines both = to_attic;
  both.insert(both.end(), to_yard.begin(), to_yard.end());

  // The empty string stands for a change of mind right after the request; the others name the step
  // at which it comes. The request for the hall is overtaken by the one for the yard and leaves no
  // trace in the log.
  for (const char* moment : {"", "rm_hall PreClose", "rm_attic PreOpen", "rm_attic Open"}) {
    SCOPED_TRACE(moment);
    const auto change_mind = [this] {
      Get<Travel>().GotoRoom("rm_hall");
      Get<Travel>().GotoRoom("rm_yard");
    };
    // Set before the request, because PreClose is logged while GotoRoom still runs.
    if (*moment) At(moment, change_mind);
    Get<Travel>().GotoRoom("rm_attic");
    if (!*moment) change_mind();
    Run(1.5);
    EXPECT_EQ(Moments(), both);
    EXPECT_EQ(Get<Travel>().GetCurrentRoom(), "rm_yard");
    EXPECT_TRUE(TakesPresses("rm_yard"));
    EXPECT_TRUE(scene()["zt_interface_internal"].input);
    EXPECT_FALSE(scene()["spr_room_black_screen"].visible);
    Get<Travel>().GotoRoom("rm_hall");
    Run(1);
    Moments();
  }
}

TEST_F(RoomsTest, AHandlerOfTheRoomThatIsEnteredMayLeadOn) {
  Get<Bus>().AddSubscriber("fire", [this] { Get<Travel>().GotoRoom("rm_yard"); }, "rm_attic");
  Get<Bus>().AddSubscribersToQueue("fire");
  Get<Travel>().GotoRoom("rm_attic");
  Run(1.5);
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_yard");
  EXPECT_EQ(Get<Travel>().GetCurrentRoom(), "rm_yard");
  EXPECT_TRUE(TakesPresses("rm_yard"));
}

TEST_F(RoomsTest, AMissingRoomIsRefusedBeforeAnythingChanges) {
  scene().Delete("rm_attic");
  // An object with a room's name that isn't a room. Together with a deleted room and an unknown
  // name it makes three ways to ask for nothing.
  scene().Create(Kind::plain, "rm_facade");
  for (const char* room : {"rm_attic", "rm_facade", "rm_nowhere"}) {
    Get<Travel>().GotoRoom(room);
    EXPECT_TRUE(WasLogged(room));
    Run(1);
    EXPECT_EQ(Moments(), Lines{});
    EXPECT_EQ(Get<Travel>().GetCurrentRoom(), "rm_hall");
    EXPECT_EQ(app->zt_global.progress["std"].common.currentroom, "rm_hall");
    EXPECT_TRUE(TakesPresses("rm_hall"));
  }
}

TEST_F(RoomsTest, AGameIsResumedInItsRoomUnlessThatIsGone) {
  // The second name belongs to no room and the third to a zone. Both fall back to the hall, and
  // the saved room is corrected as well.
  for (const auto& [saved, entered] :
       {std::pair{"rm_attic", "rm_attic"}, {"rm_torndown", "rm_hall"}, {"zz_desk", "rm_hall"}}) {
    app->zt_global.progress["std"].common.currentroom = saved;
    Start("test_level");
    EXPECT_EQ(Get<Rooms>().GetCurrent(), entered);
    EXPECT_EQ(SavedRoom(), entered);
  }
}

TEST_F(RoomsTest, ALevelSwitchEndsWhateverIsUnderWay) {
  for (const char* moment : {"rm_attic PreOpen", "rm_attic Open", "zz_desk PreOpen", "zz_desk Close"}) {
    SCOPED_TRACE(moment);
    Moments();
    At(moment, [this] { Get<Levels>().LevelSwitch("test_level"); });
    if (std::string(moment).starts_with("rm_")) Get<Travel>().GotoRoom("rm_attic");
    Get<Travel>().GotoSubRoom("zz_desk");
    Get<Travel>().CloseSubRoom();
    Run(3);
    // How much was logged before depends on the step at which the level switch broke in, so only
    // the end is checked: the current room has opened.
    EXPECT_EQ(Moments().back(), Get<Rooms>().GetCurrent() + " Open");
    EXPECT_TRUE(TakesPresses(Get<Rooms>().GetCurrent()));
    EXPECT_FALSE(Get<Travel>().IsInSubRoom());
    Get<Travel>().GotoRoom("rm_hall");
    Run(1);
  }
}

TEST_F(RoomsTest, OpenZonesCloseBeforeTheRoomIsLeft) {
  Get<Travel>().GotoSubRoom("zz_desk");
  Run(1);
  Get<Travel>().GotoSubRoom("zz_box");
  // The box is still opening when the room is left. Inner zones go first: both get PreClose, then
  // both Close, and only after that does the room begin to close.
  Run(0.2);
  Moments();
  Get<Travel>().GotoRoom("rm_attic");
  Run(2);
  EXPECT_EQ(Moments(), (Lines{"zz_box PreClose", "zz_desk PreClose", "zz_box Close", "zz_desk Close",
                              "rm_hall PreClose", "rm_hall Close", "rm_attic PreOpen", "rm_attic Open"}));
  EXPECT_TRUE(TakesPresses("rm_attic"));
  EXPECT_FALSE(scene()["subroom"].visible);
}
