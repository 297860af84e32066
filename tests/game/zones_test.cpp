// Zoom zones: opening, stacking and closing them.
#include "interface/int_frame_subroom.h"
#include "test_level.h"

// Opens and closes the two zones of rm_hall: zz_desk with 400 x 300 and the smaller zz_box with
// 240 x 220.
class ZonesTest : public LevelTest {
 protected:
  // Zooming takes about half a second, so the zone is at rest when this returns.
  void Open(const std::string& zone, const ZoneOpening& opening = {}) {
    Get<Travel>().GotoSubRoom(zone, opening);
    Run(0.6);
  }

  // Below a zone the room must neither take presses nor stay active.
  bool RoomRests() { return !scene()["rm_hall"].input && !scene()["rm_hall"].active; }
  // The dark sheet hangs in the scene while it is needed. Without a parent it isn't shown, and its
  // alp means nothing.
  double Darkness() {
    return scene().Parent("spr_subroom_black_screen").empty() ? 0 : scene()["spr_subroom_black_screen"].alp;
  }
  // Everything is as before the first zone.
  void ExpectNoZone() {
    // Both have to be asked: while a zone shrinks, Travel has already left it, but it is still on
    // top for Zones.
    EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "");
    EXPECT_EQ(Get<Zones>().Top(), "");
    EXPECT_TRUE(scene()["rm_hall"].input && scene()["rm_hall"].active);
    EXPECT_FALSE(scene()["subroom"].visible);
    EXPECT_FALSE(Get<int_lock>().IsLocked()) << "the player is locked out";
    EXPECT_EQ(Darkness(), 0);
  }

  // Beside both zones, also beside the larger one, which reaches from x 312 to 712 and from y 214
  // to 514.
  const Point outside{20, 700};
};

TEST_F(ZonesTest, WhatIsNoZoneOpensNothing) {
  // A room, a layer of the scene, an unknown name and no name at all.
  for (const char* other : {"rm_hall", "zt_level_internal", "zz_nothing", ""}) {
    SCOPED_TRACE(other);
    Open(other);
    ExpectNoZone();
  }
}

TEST_F(ZonesTest, AZoneGrowsFromThePointerAndShrinksBack) {
  app->platform.input().Move({100, 200});
  // The subscriber belongs to zz_desk, so an event sent while the zone is shut is kept for it. It
  // is delivered before the zone's own PreOpen.
  Get<Bus>().AddSubscriber("dust", [this] { log.push_back("> dust"); }, "zz_desk");
  Get<Bus>().CallEventHandler("dust");
  EXPECT_EQ(Moments(), Lines{}) << "waits for its zone";

  Get<Travel>().GotoSubRoom("zz_desk");
  EXPECT_EQ(Moments(), (Lines{"dust", "zz_desk PreOpen"}));
  // The zoom begins as a point under the pointer. The room rests and the player is locked out from
  // the first moment, so no press can fall between.
  EXPECT_EQ(scene().FieldPosition("zz_desk"), (Point{100, 200}));
  EXPECT_EQ(scene()["zz_desk"].scale_x, 0);
  EXPECT_TRUE(RoomRests());
  EXPECT_TRUE(Get<int_lock>().IsLocked());
  // The zoom takes 0.5 s: at 0.48 s nothing has happened yet, at 0.52 s the zone is open, in its
  // place and free to be used.
  Run(0.48);
  EXPECT_EQ(Moments(), Lines{});
  Run(0.04);
  EXPECT_EQ(Moments(), (Lines{"zz_desk Open"}));
  EXPECT_EQ(scene().FieldPosition("zz_desk"), (Point{512, 364}));
  EXPECT_EQ(scene()["zz_desk"].scale_x, 1);
  EXPECT_TRUE(scene()["zz_desk"].input);
  EXPECT_FALSE(Get<int_lock>().IsLocked());
  EXPECT_NEAR(Darkness(), 0.8, 1e-9);

  Get<Travel>().CloseSubRoom();
  EXPECT_EQ(Moments(), (Lines{"zz_desk PreClose"}));
  // From the request on the zone no longer counts as current, though it can still be seen. The
  // room must go on resting until it is gone.
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "");
  EXPECT_EQ(Get<Zones>().Top(), "zz_desk");
  EXPECT_TRUE(RoomRests());
  Run(0.48);
  EXPECT_EQ(Moments(), Lines{});
  Run(0.04);
  EXPECT_EQ(Moments(), (Lines{"zz_desk Close"}));
  ExpectNoZone();
}

TEST_F(ZonesTest, ThePlayerClosesTheTopZoneByItsButtonOrBesideIt) {
  Open("zz_desk");
  Open("zz_box");
  EXPECT_EQ(Get<Travel>().GetListSubRoom(), (Lines{"zz_desk", "zz_box"}));
  // Beside the upper zone, though on the lower one.
  for (int press = 0; press < 2; ++press) PressAt({512 - 170, 364});
  Get<Travel>().CloseSubRoom();  // while it zooms, neither a double press nor another request closes more
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_desk");
  Run(0.6);
  EXPECT_NEAR(Darkness(), 0.8, 1e-9) << "the lower zone keeps the room dark";
  EXPECT_TRUE(RoomRests());

  PressAt({512, 364});
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_desk") << "a press on the zone keeps it";
  Press("obj_int_frame_subroom_button_zz_desk");
  ExpectNoZone();

  Get<Travel>().GotoSubRoom("zz_box");
  Run(0.3);
  // A press during the zoom is dropped, not kept for later: a second afterwards the zone is still
  // open.
  Get<Travel>().FrameSubroom_Click();  // a press that comes too early
  Run(1);
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_box");
  PressAt(outside);
  Run(0.6);
  ExpectNoZone();
}

TEST_F(ZonesTest, ABlockedCrossIsThatOfItsZoneAlone) {
  const std::string cross = "obj_int_frame_subroom_button_";
  Open("zz_desk");
  // The block is for the zone on top at this moment, the desk. The box that opens over it has a
  // free cross.
  Get<int_frame_subroom>().BlockClose(true);
  Open("zz_box");
  Press(cross + "zz_box");
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_desk");
  Press(cross + "zz_desk");
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_desk");
  // The block concerns the cross alone, so a press beside the zone still closes it.
  PressAt(outside);
  Run(1);
  Open("zz_desk");
  // The block has gone with the zone; opened anew, its cross works again.
  Press(cross + "zz_desk");
  ExpectNoZone();
}

TEST_F(ZonesTest, WhatContentAsksForDuringAZoomFollowsInOrder) {
  // What is asked for while zz_desk opens, and the zones that must be open when all has come to
  // rest, the lowest first.
  struct Case {
    const char* what;
    std::function<void()> ask;
    Lines open;
  };
  const Case cases[] = {
      {"another opened", [this] { Get<Travel>().GotoSubRoom("zz_box"); }, {"zz_desk", "zz_box"}},
      {"the same opened", [this] { Get<Travel>().GotoSubRoom("zz_desk"); }, {"zz_desk"}},
      {"closed", [this] { Get<Travel>().CloseSubRoom(); }, {}},
      {"closed twice",
       [this] {
         Get<Travel>().CloseSubRoom();
         Get<Travel>().CloseSubRoom();
       },
       {}},
      {"another instead",
       [this] {
         Get<Travel>().CloseSubRoom();
         Get<Travel>().GotoSubRoom("zz_box");
       },
       {"zz_box"}},
      {"closed and opened again",
       [this] {
         Get<Travel>().CloseSubRoom();
         Get<Travel>().GotoSubRoom("zz_desk");
       },
       {"zz_desk"}},
      {"all closed",
       [this] {
         Get<Travel>().GotoSubRoom("zz_box");
         Get<Travel>().CloseSubRoomAll();
       },
       {}},
      {"a zone that does not exist", [this] { Get<Travel>().GotoSubRoom("zz_nowhere"); }, {"zz_desk"}},
  };
  for (const Case& c : cases) {
    // In the call that opens the zone, half-way, when it is open, and from its own operations.
    for (const char* moment : {"at once", "half-way", "open", "zz_desk PreOpen", "zz_desk Open"}) {
      SCOPED_TRACE(std::string(c.what) + ", " + moment);
      // Has to be arranged before the zone opens, or PreOpen would be missed. Subscriptions from
      // earlier rounds are still there, but they have used up their actions and do nothing.
      if (std::string(moment).starts_with("zz_")) At(moment, c.ask);
      Get<Travel>().GotoSubRoom("zz_desk");
      // A quarter of a second is half of the zoom.
      if (moment == std::string("half-way")) Run(0.25);
      if (moment == std::string("open")) Run(1);
      if (!std::string(moment).starts_with("zz_")) c.ask();
      // Long enough for several zooms one after another, since requests made during a zoom wait
      // for it to end.
      Run(2);
      EXPECT_EQ(Get<Travel>().GetListSubRoom(), c.open);
      EXPECT_FALSE(Get<int_lock>().IsLocked());
      // Each round must leave nothing behind, or the next one would begin with a zone open.
      Get<Travel>().CloseSubRoomAll();
      Run(1);
      ExpectNoZone();
    }
  }
}

TEST_F(ZonesTest, AZoneOpenedRightAfterAnotherClosesStaysOpen) {
  Open("zz_desk");
  Moments();
  Get<Travel>().CloseSubRoom();
  // The box waits until the desk has quite gone: its PreOpen comes after the desk's Close, and
  // that Close must not take the box along.
  Get<Travel>().GotoSubRoom("zz_box");
  Run(1.2);
  EXPECT_EQ(Moments(), (Lines{"zz_desk PreClose", "zz_desk Close", "zz_box PreOpen", "zz_box Open"}));
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_box");
}

TEST_F(ZonesTest, AllZonesCloseTogetherTheUpperFirst) {
  Open("zz_desk");
  Open("zz_box");
  Moments();
  Get<Travel>().CloseSubRoomAll();
  EXPECT_FALSE(Get<Travel>().IsInSubRoom());
  // Both shrink at the same time, so one zoom's time is enough for two zones. One after the other
  // would take twice as long.
  Run(0.52);
  EXPECT_EQ(Moments(), (Lines{"zz_box PreClose", "zz_desk PreClose", "zz_box Close", "zz_desk Close"}));
  ExpectNoZone();

  // Also when one is closing already.
  Open("zz_desk");
  Open("zz_box");
  Moments();
  Get<Travel>().CloseSubRoom();
  Run(0.3);
  Get<Travel>().CloseSubRoomAll();
  // The box began to close at 0 s and the desk at 0.3 s. At 0.55 s the box is gone and the desk is
  // half-way, so the lock must outlast the first of the two. By 0.85 s the desk is gone as well.
  Run(0.25);
  EXPECT_EQ(Moments(), (Lines{"zz_box PreClose", "zz_desk PreClose", "zz_box Close"}));
  EXPECT_TRUE(Get<int_lock>().IsLocked()) << "the lower zone still closes";
  EXPECT_LT(Darkness(), 0.5);
  Run(0.3);
  ExpectNoZone();
}

TEST_F(ZonesTest, ANoteLeftOpenIsPutBackWithItsZone) {
  // A note is a pair: the small sprite that lies in the zone and the large one, with _big after
  // its name, that is read.
  for (const char* sprite : {"spr_letter", "spr_letter_big"}) {
    scene().Create(Kind::sprite, sprite).draw_width = 50;
    scene()[sprite].draw_height = 50;
    scene().Attach(sprite, "zz_desk");
  }
  scene()["spr_letter"].input = true;
  Get<Notes>().NoteSet("spr_letter");
  Open("zz_desk");
  Press("spr_letter");
  // While the note is read, the small letter is hidden. Closing the zone has to turn both back, or
  // the letter would be missing the next time.
  EXPECT_FALSE(Get<Notes>().NoteIsClose());
  EXPECT_EQ(scene()["spr_letter"].alp, 0);
  Get<Travel>().CloseSubRoom();
  Run(0.6);
  EXPECT_TRUE(Get<Notes>().NoteIsClose());
  EXPECT_EQ(scene()["spr_letter"].alp, 1);
  EXPECT_EQ(scene()["spr_letter_big"].alp, 0);
}

TEST_F(ZonesTest, AHandlerMayCloseTheZoneThatIsBeingOpened) {
  Get<Bus>().AddSubscriber("shut", [this] { Get<Travel>().CloseSubRoomAll(); }, "zz_desk");
  // The event is queued and reaches its handler as zz_desk opens, so the request to close
  // everything comes in the middle of opening.
  Get<Bus>().AddSubscribersToQueue("shut");
  Get<Travel>().GotoSubRoom("zz_desk");
  Run(1);
  ExpectNoZone();
  // The queued event was used up the first time, so now the zone stays open.
  Open("zz_desk");
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_desk");
}

TEST_F(ZonesTest, FramesDifferInWhatTheyShowAndWhereTheirButtonStands) {
  struct Case {
    const char* frame;
    std::optional<Point> button;
    Point place;  // of the close button's corner, from the middle of the 400 x 300 zone
    bool grid, over, closes;
  };
  // Without a place of its own the button goes by the frame: {220, -165} is 20 to the right of and
  // 15 above the zone's corner at {200, -150}. A place that is given counts from the middle of the
  // zone, whatever the frame.
  const Case cases[] = {
      {"over_frame", {}, {220, -165}, true, true, true},
      {"over_frame", Point{50, 60}, {50, 60}, true, true, true},
      {"under_frame", {}, {220, -165}, true, false, true},
      {"not_frame", {}, {190, -182}, false, true, true},
      {"not_frame", Point{50, 60}, {50, 60}, false, true, true},
      {"lock", {}, {220, -165}, true, false, false},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(std::string(c.frame) + (c.button ? " with a button place" : ""));
    Open("zz_desk", {.frame = c.frame, .zz_position_show = Point{500, 400}, .button_position = c.button});
    const std::string button = "obj_int_frame_subroom_button_zz_desk";
    const Point corner = scene().FieldPosition("pnt_int_frame_subroom_rgt_top_zz_desk");
    // The zone rests at (500, 400), so the first case must give (720, 235).
    EXPECT_EQ(corner, (Point{500 + c.place.x, 400 + c.place.y}));
    EXPECT_EQ(scene()["grd_int_frame_subroom_zz_desk"].visible, c.grid);
    EXPECT_EQ(scene()["int_frame_subroom_zz_desk"].pos_z > 0, c.over);
    // Both ways to close are tried, beside the zone and on the button. A locked zone ignores
    // either.
    for (const bool by_button : {false, true}) {
      PressAt(by_button ? MiddleOf(button) : outside);
      EXPECT_EQ(Get<Travel>().IsInSubRoom(), !c.closes);
      // Needed for the locked zone, which the press has left open. The other frames have closed
      // already.
      Get<Travel>().CloseSubRoom();
      Run(0.6);
      Open("zz_desk", {.frame = c.frame, .zz_position_show = Point{500, 400}, .button_position = c.button});
    }
    Get<Travel>().CloseSubRoom();
    Run(0.6);
    // The button carries its zone's name and has to go with it.
    EXPECT_FALSE(scene().Exists(button));
  }
  Open("zz_desk");
  PressAt(outside);
  EXPECT_FALSE(Get<Travel>().IsInSubRoom()) << "a locked zone leaves the next one free";
  Open("zz_desk", {.frame = "lock"});
  Open("zz_box");
  // The first press closes the box, and the second one reaches the locked desk and changes
  // nothing. The loop lets a second pass after each press, so neither is lost in a zoom.
  for (int presses = 0; presses < 2; ++presses, Run(1)) PressAt(outside);
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_desk") << "also one over it, and stays locked";
}

TEST_F(ZonesTest, AnItemCountsAsDroppedOnlyWhereThePlayerCanReach) {
  // The item and the place are equal squares on the same spot, so they overlap until the item is
  // moved.
  scene().Create(Kind::plain, "inv_key").inputrect = Rect{-20, -20, 40, 40};
  scene().Create(Kind::plain, "obj_place").inputrect = Rect{-20, -20, 40, 40};
  for (const char* object : {"inv_key", "obj_place"}) scene().Attach(object, "zt_interface");
  // The last argument tells where the place is: true for in a zone, false for in the room, and
  // none if either will do.
  const auto drop = [this](std::optional<bool> in_zone) {
    return Get<Travel>().ApplyObj("inv_key", "obj_place", in_zone);
  };
  EXPECT_TRUE(drop(false) && drop({}));
  EXPECT_FALSE(drop(true));
  Get<Travel>().GotoSubRoom("zz_desk");
  // During the zoom nothing counts as reached, not even where it wouldn't matter.
  EXPECT_FALSE(drop(true) || drop(false) || drop({})) << "the zone still opens";
  Run(0.6);
  EXPECT_TRUE(drop(true) && drop({}));
  EXPECT_FALSE(drop(false));
  // Now the item covers x 80 to 120 and the place -20 to 20, so they no longer touch.
  scene()["inv_key"].pos_x = 100;
  EXPECT_FALSE(drop(true)) << "beside the place";
  scene()["inv_key"].pos_x = 0;
  Get<Travel>().GotoRoom("rm_attic");
  Run(0.6);
  // The item is back on its place and no zone is open, so it is the change of rooms alone that
  // refuses the drop.
  EXPECT_FALSE(drop(false)) << "on the way to another room";
}
