// What the pointer and the keys reach, and what they set going.
#include "platform/input.h"

#include <algorithm>

#include "stage.h"

class InputTest : public StageTest {
 protected:
  // Who takes a press there.
  std::string Hit(Point at) {
    // A move brings the hovered object up to date at once, so no step is needed before asking.
    input().Move(at);
    return input().Hovered();
  }

  static constexpr Point off_screen{9999, 9999};
};

TEST_F(InputTest, WhatHasChangedByItselfTakesNoPressForAMoment) {
  Make("film");
  Make("picture", {}, "film");
  Make("bar", {300, 0});
  for (const char* name : {"film", "picture", "bar"}) Listen(name);
  // Presses the film's picture and then the bar, and counts the presses that were answered. The
  // first Heard() throws away what earlier rounds left behind.
  const auto pressed = [this] {
    Heard();
    for (const Point at : {Point{0, 0}, Point{300, 0}}) Press(at);
    return int(
        std::ranges::count_if(Heard(), [](const std::string& what) { return what.ends_with("down"); }));
  };
  // The picture is covered by this too, as a child of the film. The bar beside them answers all
  // the while.
  input().ChangesByItself("film", 1);
  // The waits add up: presses come after 0, 0.7 and 1.4 seconds. At 1.4 the announced second is
  // over, but the film still refuses. After 1.6 it answers again.
  for (const double waited : {0.0, 0.7, 0.7}) {
    Run(waited);
    EXPECT_EQ(pressed(), 1) << "only what was there before";
  }
  Run(0.2);
  EXPECT_EQ(pressed(), 2);
}

// --- What is hit

TEST_F(InputTest, TheTopmostObjectTakesThePressWithoutAWordToItsParent) {
  Make("below");
  Make("window");
  // The cover has no handlers and still uses up the press. It is passed neither to the window that
  // holds it nor to what lies below.
  Make("cover", {}, "window");
  Listen("below");
  Listen("window");
  Press({0, 0});
  EXPECT_EQ(Heard(), Names());
  scene().Delete("cover");
  Press({0, 0});
  EXPECT_EQ(Heard(), (Names{"window enter", "window down", "window up"}));
}

TEST_F(InputTest, OnlyInputAndActiveKeepAPressAway) {
  struct Case {
    const char* what;
    std::function<void(Object&)> change;
    bool takes;
  };
  // Each change is made once to the thing itself and once to its holder, and must have the same
  // effect both ways. So input, active, paused and crop count down through the tree, while alp and
  // visible don't matter to a press.
  const Case cases[] = {{"as it is", [](Object&) {}, true},
                        {"transparent", [](Object& o) { o.alp = 0; }, true},
                        {"invisible", [](Object& o) { o.visible = false; }, true},
                        {"no input", [](Object& o) { o.input = false; }, false},
                        {"inactive", [](Object& o) { o.active = false; }, false},
                        {"level paused", [](Object& o) { o.paused = true; }, false},
                        {"clipped elsewhere", [](Object& o) { o.crop = Rect{20, 20, 10, 10}; }, false},
                        {"clipped around the press", [](Object& o) { o.crop = Rect{-5, -5, 10, 10}; }, true}};
  for (const Case& c : cases)
    for (const std::string changed : {"thing", "holder"}) {
      SCOPED_TRACE(changed + ", " + c.what);
      // Both objects are made anew in each round, so no change lasts into the next one.
      MakeHolder("holder");
      Make("thing", {}, "holder");
      c.change(scene()[changed]);
      EXPECT_EQ(Hit({0, 0}), c.takes ? "thing" : "");
    }
}

TEST_F(InputTest, AnObjectIsPressedOnItsPictureOrItsPressArea) {
  MakeHolder("holder");
  EXPECT_EQ(Hit({0, 0}), "") << "without either it catches nothing";
  scene()["holder"].inputrect = Rect{0, 0, 2000, 10};
  EXPECT_EQ(Hit({1500, 5}), "holder");

  Object& picture = Make("picture", {200, 200});
  // The mirrored scale turns the offset round as well: the picture's middle lies at 200 + 100 * -1
  // = 100, not at 300.
  picture.drawoff_x = 100;
  picture.scale_x = -1;
  EXPECT_EQ(Hit({100, 200}), "picture");
  EXPECT_EQ(Hit({300, 200}), "");
}

TEST_F(InputTest, AnObjectWithAnOutlineIsPressedOnlyWithinIt) {
  Make("below");
  Object& arch = Make("arch");
  // Two pillars and what joins them; then, by a way that is gone twice, a foot that stands alone.
  arch.inputshape = {{-40, 40}, {-40, -40}, {40, -40}, {40, 40}, {20, 40}, {20, -20}, {-20, -20},
                     {-20, 40}, {-40, 40},  {-5, 30},  {5, 30},  {5, 60},  {-5, 60},  {-5, 30}};
  EXPECT_EQ(Hit({-30, 30}), "arch");
  EXPECT_EQ(Hit({0, -30}), "arch");
  EXPECT_EQ(Hit({0, 10}), "below") << "through the arch";
  // The way from (-40, 40) to (-5, 30) is gone there and back, so it encloses nothing. A line to
  // the left of this point crosses it twice, and the count stays even, as for any point outside.
  EXPECT_EQ(Hit({-14, 39}), "below") << "on the way to the foot";
  // The foot reaches down to y 60, while the picture ends at 50. Where there is an outline, it
  // alone decides.
  EXPECT_EQ(Hit({0, 55}), "arch") << "beyond its picture";
  arch.ang = 3.14159265358979 / 2;
  EXPECT_EQ(Hit({10, 0}), "below") << "it turns with its object";
  EXPECT_EQ(Hit({-30, 0}), "arch");
}

TEST_F(InputTest, WhatIsShownNearerIsHitFirst) {
  Make("parent");
  // Pictures are 100 units wide around their origin. So the child covers x -80 to 20, the parent
  // -50 to 50 and this one -20 to 80. The points below pick out one after the other from the
  // front.
  Make("behind", {30, 0}, "parent").pos_z = -1;
  Make("child", {-30, 0}, "parent");
  EXPECT_EQ(Hit({0, 0}), "child");
  EXPECT_EQ(Hit({40, 0}), "parent");
  EXPECT_EQ(Hit({70, 0}), "behind");
  // At equal depth the object made later lies on top.
  Make("later");
  EXPECT_EQ(Hit({0, 0}), "later");
  // A greater pos_z is nearer, and it lifts the children along with the parent: the child comes
  // out over the later object again.
  scene()["parent"].pos_z = 1;
  EXPECT_EQ(Hit({0, 0}), "child");
}

// --- Press and hover

TEST_F(InputTest, AReleaseBelongsToThePressedObjectWhileThePointerIsOnIt) {
  Make("a");
  Make("b", {200, 0});
  Listen("a");
  Listen("b");
  input().Press({0, 0});
  // The release first moves the pointer, which leaves a and enters b. Neither hears an up: a is no
  // longer under the pointer, and b was not pressed.
  input().Release({200, 0});
  EXPECT_EQ(Heard(), (Names{"a enter", "a down", "a leave", "b enter"}));
  input().Press({200, 0});
  input().Release({200, 0});
  input().Leave();  // a finger lifted
  EXPECT_EQ(Heard(), (Names{"b down", "b up", "b leave"}));
  input().Press({0, 0});
  // The old object still hears its leave, though it has been replaced. The new one is entered but
  // gets no up, as the press was not made on it.
  Make("a");
  Listen("a");
  input().Release({0, 0});
  EXPECT_EQ(Heard(), (Names{"a enter", "a down", "a leave", "a enter"})) << "another object of the same name";
}

TEST_F(InputTest, HoverFollowsTheSceneOneStepLater) {
  struct Case {
    const char* what;
    Action change;
    Names heard;
  };
  // What is heard belongs to the step after the change. A replaced object counts as left and the
  // new one as entered, a deleted one is told through the handler it had last, and a cover that
  // comes and goes between two steps goes unnoticed.
  const Case cases[] = {{"covered", [this] { Make("cover"); }, {"thing leave"}},
                        {"moved", [this] { scene()["thing"].pos_x = 500; }, {"thing leave"}},
                        {"without input", [this] { scene()["thing"].input = false; }, {"thing leave"}},
                        {"detached", [this] { scene().Detach("thing"); }, {"thing leave"}},
                        {"deleted", [this] { scene().Delete("thing"); }, {"thing leave"}},
                        {"replaced by one of the same name",
                         [this] {
                           Make("thing");
                           Listen("thing");
                         },
                         {"thing leave", "thing enter"}},
                        {"with another handler, then deleted",
                         [this] {
                           scene()["thing"].event_mleave = Note("new leave");
                           scene().Delete("thing");
                         },
                         {"new leave"}},
                        {"locked and unlocked again",
                         [this] {
                           Make("cover");
                           scene().Delete("cover");
                         },
                         {}}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    // Undoes what the last case may have left, then enters the thing and empties the list, so that
    // only the change is heard.
    scene().Delete("cover");
    Make("thing");
    Listen("thing");
    input().Move({0, 0});
    Step();
    Heard();
    c.change();
    EXPECT_EQ(Heard(), Names()) << "never inside the call";
    Step();
    EXPECT_EQ(Heard(), c.heard);
    Step();
    EXPECT_EQ(Heard(), Names());
  }
}

TEST_F(InputTest, ALeaveThatChangesTheSceneCostsNoOneAnEnterOrALeave) {
  Make("first");
  Make("second", {200, 0});
  Listen("second");
  // This runs in the middle of the move from first to second. By the time the enter is due, its
  // object is gone, so there must be neither an enter nor a later leave for it.
  scene()["first"].event_mleave = [this] { scene().Delete("second"); };
  input().Move({0, 0});
  input().Move({200, 0});
  input().Move({0, 0});
  EXPECT_EQ(Heard(), Names()) << "it was never entered";
}

TEST_F(InputTest, APressComesAfterTheEnterThatItCauses) {
  Make("thing", {300, 0});
  Listen("thing");
  input().Move({0, 0});
  // No step follows, so the pointer hasn't noticed the thing yet. The press has to look again
  // itself and send the enter before the down.
  scene()["thing"].pos_x = 0;
  input().Press({0, 0});
  EXPECT_EQ(Heard(), (Names{"thing enter", "thing down"}));
}

TEST_F(InputTest, ADoublePressReachesNothingThatTheFirstHasBrought) {
  MakeHolder("bar");
  // Each change is made by the first press. After the first three the place would be the next to
  // answer at that spot, although the player still means the thing. In the last case the thing has
  // merely moved away, and the place may answer at once.
  const std::pair<const char*, Action> changes[] = {{"taken", [this] { scene().Attach("thing", "bar"); }},
                                                    {"closed", [this] { scene()["thing"].input = false; }},
                                                    {"covered",
                                                     [this] {
                                                       Make("place");  // another one, over it
                                                       Listen("place");
                                                     }},
                                                    {"moved on", [this] { scene()["thing"].pos_x = 500; }}};
  for (const auto& [change, happens] : changes) {
    SCOPED_TRACE(change);
    Make("place");
    Make("thing");
    Listen("place");
    scene()["thing"].event_mdown = happens;
    Press({0, 0});
    Run(0.5);
    Heard();
    // 12 units aside and half a second later still counts as the same press made twice. With 0.2
    // seconds more it counts as a new one.
    Press({12, 0});  // a finger slips
    // The std::string makes this a comparison of the text. Two plain character pointers would be
    // compared by address.
    EXPECT_EQ(std::ranges::count(Heard(), "place down"), change == std::string("moved on") ? 1 : 0);
    Run(0.2);
    Press({0, 0});
    EXPECT_EQ(std::ranges::count(Heard(), "place down"), 1) << "it was meant";
    // Lets the time after the last press run out, so that it can't hold back the first press of
    // the next case.
    Run(1);
  }
}

TEST_F(InputTest, WhoHasJustMissedAThingReachesIt) {
  for (const bool answers : {true, false}) {
    Make("taken", {300, 0}).event_mdown = [this] { scene().Delete("taken"); };
    Make("place");
    // The thing covers x 10 to 110. The press at 5 misses it and falls on the place, and the one
    // at 15 hits it. They are close together, but the thing was there all along, so the second
    // press must not be swallowed. It makes no difference whether the place answers.
    Make("thing", {60, 0});  // over its edge
    if (answers) Listen("place");
    Listen("thing");
    for (const Point at : {Point{300, 0}, Point{5, 0}, Point{15, 0}}) Press(at);
    EXPECT_EQ(std::ranges::count(Heard(), "thing down"), 1) << answers;
  }
}

TEST_F(InputTest, ALatePressIsAnsweredForWhereItWasMade) {
  Make("place");
  Point answered;
  // While the handler runs, the position is that of the press. Afterwards the pointer is back
  // where it really is.
  scene()["place"].event_mdown = [&] { answered = input().Position(); };
  input().Move({300, 0});
  input().PressLate({10, 0});
  EXPECT_EQ(answered, (Point{10, 0}));
  EXPECT_EQ(input().Position(), (Point{300, 0}));
}

TEST_F(InputTest, TheWheelTurnsWhatLiesUnderThePointerOrHoldsThat) {
  MakeHolder("dial");
  // The pointer has no wheel handler, so the turn goes up to the dial that holds it. A press would
  // have stopped here.
  Make("pointer", {}, "dial");
  int turned = 0;
  scene()["dial"].event_mwheel = [&](const Event& event) { turned += event.turned; };
  input().Move({0, 0});
  EXPECT_TRUE(input().Wheel(2));
  EXPECT_TRUE(input().Wheel(-1));
  EXPECT_EQ(turned, 1);
  input().Move(off_screen);
  // The result tells whether anyone took the turn, and off the screen no one does.
  EXPECT_FALSE(input().Wheel(1));
}

TEST_F(InputTest, AHandlerMayReplaceItself) {
  Make("thing");
  // The assignment replaces the very handler that is running, and its text is read afterwards. So
  // the running handler must outlive its own replacement. A text of this length lies on the heap,
  // where a handler destroyed too early would do real harm.
  scene()["thing"].event_mdown = [this, text = std::string("first, with a text too long to lie inside")] {
    scene()["thing"].event_mdown = Note("second");
    heard.push_back(text);
  };
  Press({0, 0});
  Press({0, 0});
  EXPECT_EQ(Heard(), (Names{"first, with a text too long to lie inside", "second"}));
}

TEST_F(InputTest, AHandlerMayDeleteWhateverItLikes) {
  using Slot = Handler Properties::*;
  // The presses, moves and updates below set off all seven events in one go, so one sequence
  // serves for every handler.
  const std::pair<const char*, Slot> events[] = {
      {"enter", &Properties::event_menter},    {"leave", &Properties::event_mleave},
      {"down", &Properties::event_mdown},      {"up", &Properties::event_mup},
      {"start", &Properties::event_dragstart}, {"drag", &Properties::event_drag},
      {"drop", &Properties::event_drop}};
  for (const auto& [event, slot] : events)
    for (const std::string doomed : {"thing", "holder", "zt_level", "zt_root"}) {
      SCOPED_TRACE(std::string(event) + " deletes " + doomed);
      // Each round needs a platform of its own, since the handler may delete even the root of the
      // scene.
      Platform other({.home = home.path});
      Scene& scene = other.scene();
      for (const char* name : {"holder", "thing"}) {
        scene.Create(Kind::plain, name).draw_width = 100;
        scene[name].draw_height = 100;
      }
      scene.Attach("holder", "zt_level_internal");
      scene.Attach("thing", "holder");
      int count = 0;
      scene["thing"].drag = true;
      scene["thing"].*slot = [&, text = std::string("a text too long to lie inside the handler")] {
        // This reference is used again after the object has been deleted and another has taken its
        // name. The platform must therefore keep the deleted object alive until the handler
        // returns.
        Object& thing = scene["thing"];
        scene.Delete(doomed);
        scene.Create(Kind::plain, "thing");
        thing.pos_x += text.size();
        ++count;
      };
      other.input().Press({0, 0});
      other.input().Release({0, 0});
      other.input().Press({0, 0});
      other.input().Move({50, 0});
      other.Update(0.1);
      other.input().Release({500, 0});
      other.Update(0.1);
      // Whichever object is deleted takes the thing and its handler along. The new thing has no
      // handler, so the rest of the sequence adds nothing to the count.
      EXPECT_EQ(count, 1);
    }
}

// --- Drags

class DragTest : public InputTest {
 protected:
  DragTest() {
    Make("piece", {100, 100}).drag = true;
    Make("place", {400, 100});
    Listen("piece");
  }

  // By default the piece is held 10 units to the right of its origin, and the start of a drag
  // keeps that distance. What the press itself sets off is thrown away.
  void Grab(Point at = {110, 100}) {
    input().Press(at);
    Heard();
  }
  Point Shown() { return scene().FieldPosition("piece"); }
};

TEST_F(DragTest, APressAndAFewUnitsStartADragThatMovesOnlyWhatIsShown) {
  input().Press({110, 100});
  // Two units are too few for a drag, so nothing is heard after the down.
  input().Move({112, 100});
  EXPECT_EQ(Heard(), (Names{"piece enter", "piece down"}));
  input().Move({310, 105});
  EXPECT_EQ(Shown(), (Point{300, 105})) << "held where it was grabbed";
  // The drag shifts only what is shown. The object's own position stays, and that is where it
  // returns after the drop.
  EXPECT_EQ(scene()["piece"].pos_x, 100);
  EXPECT_EQ(input().Dragged(), "piece");
  scene()["piece"].event_drop = [this] {
    // During the drop the piece still counts where it is shown, at x 380, and so it overlaps the
    // place at 400.
    heard.push_back(scene().Overlap("piece", "place") ? "dropped on the place" : "missed");
  };
  input().Release({390, 100});
  EXPECT_EQ(Heard(), (Names{"piece start", "piece leave", "dropped on the place"}));
  EXPECT_EQ(Shown(), (Point{100, 100})) << "home again";
  EXPECT_EQ(input().Dragged(), "");
}

TEST_F(DragTest, OnePressTakesUpWhatClingsAndTheNextLaysItDown) {
  scene()["piece"].clings = true;
  Listen("place");
  // The second round slips by 10 units during the press. That must still take the piece up and not
  // end as a short drag.
  for (const double slip : {0, 10}) {
    input().Press({110, 100});
    input().Move({110 + slip, 100});
    input().Release({110 + slip, 100});
    EXPECT_EQ(input().Dragged(), "piece");
    // Without this rule the second press of a quick pair would lay down at once what the first has
    // just taken up.
    Press({110, 100});  // a quick hand presses twice
    EXPECT_EQ(input().Dragged(), "piece");
    Step();
    Heard();
    input().Move({400, 100});
    // Once it clings, the origin sits on the pointer, and the 10 units from the grab are gone.
    EXPECT_EQ(Shown(), (Point{400, 100}));
    for (int twice = 0; twice < 2; ++twice) Press({400, 100});
    EXPECT_EQ(Heard(), (Names{"place enter", "piece drop"})) << "the place itself isn't pressed";
  }
  input().Press({110, 100});
  // A long way out and back makes it an ordinary drag, so the release ends it instead of leaving
  // the piece on the pointer.
  for (const Point at : {Point{400, 100}, Point{110, 100}}) input().Move(at);
  input().Release({110, 100});
  EXPECT_EQ(input().Dragged(), "") << "a drag, though it ends where it began";
  // Lets the time pass in which another press would count as a repeated one.
  Run(1);
  Press({100, 100});
  input().Lift();
  Step();
  EXPECT_EQ(Shown(), (Point{100, 50})) << "a finger sees that it has it";
}

TEST_F(DragTest, APressAfterALostReleaseDropsWhatWasHeld) {
  Make("other", {100, 300}).drag = true;
  Grab();
  input().Move({310, 105});
  Heard();
  // The release never arrived. The new press first drops the piece, which goes home, and then
  // takes hold of the other object.
  input().Press({100, 300});
  EXPECT_EQ(Heard(), (Names{"piece drop"}));
  EXPECT_EQ(Shown(), (Point{100, 100}));
  input().Move({200, 300});
  EXPECT_EQ(input().Dragged(), "other");
}

TEST_F(DragTest, APlacedPieceStandsInItsPlace) {
  Grab();
  input().Move({350, 100});
  scene()["piece"].event_drop = [this] {
    // The drop gives the piece a new home. Its own position counts again from here on, without the
    // shift of the drag, so it isn't sent back to (100, 100).
    scene().Attach("piece", "place");
    scene()["piece"].pos_x = scene()["piece"].pos_y = 0;
    EXPECT_EQ(Shown(), (Point{400, 100})) << "what was written counts at once";
  };
  input().Release({350, 100});
  EXPECT_EQ(Shown(), (Point{400, 100}));
}

TEST_F(DragTest, EachStartGetsExactlyOneDrop) {
  struct Case {
    const char* what;
    Action change;
    Names heard;
  };
  // A start is answered by one drop however the drag ends, unless the object has left the scene or
  // been replaced, when there is none. Ended by code, the drop waits a little, so detaching the
  // piece right after EndDrag still cancels it. Handing on tells the new object of its start
  // before the old one of its drop.
  const Case cases[] = {{"released off the screen", [] {}, {"piece drop"}},
                        {"ended by code", [this] { input().EndDrag(); }, {"piece drop"}},
                        {"ended twice",
                         [this] {
                           input().EndDrag();
                           input().EndDrag();
                         },
                         {"piece drop"}},
                        {"covered", [this] { Make("cover", {200, 100}); }, {"piece drop"}},
                        {"without input", [this] { scene()["zt_level"].input = false; }, {"piece drop"}},
                        {"parked with all around it",
                         [this] {
                           MakeHolder("room");
                           scene().Attach("piece", "room");
                           scene().Attach("room", "room_hub");
                         },
                         {"piece drop"}},
                        {"hung elsewhere", [this] { scene().Attach("piece", "place"); }, {"piece drop"}},
                        {"detached", [this] { scene().Detach("piece"); }, {}},
                        {"deleted", [this] { scene().Delete("piece"); }, {}},
                        {"ended and detached",
                         [this] {
                           input().EndDrag();
                           scene().Detach("piece");
                         },
                         {}},
                        {"replaced by one of the same name",
                         [this] {
                           Make("piece", {100, 100});
                           Listen("piece");
                         },
                         {}},
                        {"handed on to another",
                         [this] {
                           Listen("place");
                           input().StartDrag("place");
                         },
                         {"place start", "piece drop", "place drop"}}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    // Puts back whatever the last case changed, so that the cases don't depend on their order.
    scene()["zt_level"].input = true;
    scene().Delete("cover");
    Make("place", {400, 100});
    Make("piece", {100, 100}).drag = true;
    Listen("piece");
    Grab();
    input().Move({200, 100});
    Heard();
    c.change();
    Step(2);
    // For the first case this is what ends the drag. In the others it must not bring a second
    // drop.
    input().Release(off_screen);
    Step(2);
    EXPECT_EQ(Heard(), c.heard);
    EXPECT_EQ(input().Dragged(), "");
  }
}

TEST_F(DragTest, ADropTellsWhetherThePlayerHasLetGo) {
  Make("place", {200, 100});
  std::vector<bool> by_hand;
  // A drop is by hand when a release caused it, and not when EndDrag did.
  scene()["piece"].event_drop = [&](const Event& drop) { by_hand.push_back(drop.is_by_hand); };
  for (const Action& end :
       {Action([this] { input().EndDrag(); }), Action([this] { input().Release({200, 100}); })}) {
    Grab();
    input().Move({200, 100});
    end();
    Step(2);
    // After EndDrag the press is still held and is let go here. After the release this is one too
    // many. Neither adds a drop.
    input().Release({200, 100});
  }
  EXPECT_EQ(by_hand, (std::vector<bool>{false, true}));
}

TEST_F(DragTest, WhatAHandlerEndsIsDroppedRightAfterIt) {
  scene()["piece"].event_drag = [this] {
    // The drop waits until this handler has returned, so "still running" is heard first. A second
    // EndDrag inside the drop has nothing left to end.
    input().EndDrag();
    heard.push_back("still running");
  };
  scene()["piece"].event_drop = [this] {
    input().EndDrag();
    heard.push_back("drop");
  };
  Grab();
  input().Move({200, 100});
  EXPECT_EQ(Heard(), (Names{"piece start", "piece leave", "still running", "drop"}));
  EXPECT_EQ(Shown(), (Point{100, 100}));
  // The press is still held, but its drag is over. Moving on brings an enter and no new start.
  input().Move({120, 100});
  EXPECT_EQ(Heard(), Names{"piece enter"}) << "one press, one drag";
}

TEST_F(DragTest, ADropMayStartTheNextDrag) {
  for (const std::string next : {"piece", "place"}) {
    SCOPED_TRACE(next);
    Make("piece", {100, 100}).drag = true;
    Make("place", {400, 100});
    Listen("place");
    Listen("piece");
    scene()["piece"].event_drop = [this, next] {
      heard.push_back("piece drop");
      // When next is the piece, this replaces the running handler, which still needs its own copy
      // of the name on the following line.
      scene()[next].event_drop = Note("last drop");
      input().StartDrag(next);
    };
    Grab();
    input().Move({200, 100});
    Heard();
    input().Release({200, 100});
    EXPECT_EQ(Heard(), (Names{"piece drop", next + " start"}));
    // No press is held now. A drag begun by code follows the pointer all the same, with the origin
    // on it, and ends with the next release.
    input().Move({300, 100});
    EXPECT_EQ(scene().FieldPosition(next), (Point{300, 100}));
    input().Release({300, 100});
    EXPECT_EQ(Heard(), Names{"last drop"});
  }
}

TEST_F(DragTest, ADragByCodePutsTheOriginOnThePointerAtOnce) {
  input().Move({250, 250});
  scene()["place"].event_dragstart = [this] {
    // The object has moved to the pointer before its start is told, although its home is at (400,
    // 100).
    EXPECT_EQ(scene().FieldPosition("place"), (Point{250, 250}));
    // Starting the same drag again from within its start must not tell the start a second time.
    input().StartDrag("place");  // does no harm
    heard.push_back("start");
  };
  input().StartDrag("place");
  EXPECT_EQ(scene().FieldPosition("place"), (Point{250, 250}));
  input().Release({260, 250});
  EXPECT_EQ(Heard(), Names{"start"});
  EXPECT_EQ(scene().FieldPosition("place"), (Point{400, 100}));
}

TEST_F(DragTest, ThePressedPileMayHandOverACopy) {
  scene()["piece"].event_mdown = [this] {
    // The copy is called by the old name with the ending added. It takes over the drag while the
    // press is still held, and the piece stays where it is.
    scene().Clone("piece", "_copy", "zt_level_internal");
    input().StartDrag("piece_copy");
  };
  Grab();
  input().Move({300, 100});
  EXPECT_EQ(input().Dragged(), "piece_copy");
  EXPECT_EQ(Shown(), (Point{100, 100}));
}

TEST_F(DragTest, NothingJumpsWhenTheObjectIsHungElsewhereOrMovedByCode) {
  Grab();
  input().Move({210, 100});
  // The new parent would shift the piece, but it stays where it is shown. Writing a property other
  // than the position changes nothing about that either.
  scene().Attach("piece", "place");
  scene()["piece"].inputrect = Rect{0, 0, 5, 5};
  EXPECT_EQ(Shown(), (Point{200, 100}));
  Step();
  EXPECT_EQ(Shown(), (Point{200, 100}));
  // A written position counts at once and ends the shift made so far: 400 - 100 across and 100 +
  // 100 down give (300, 200). Later moves are added to that, and on release it is the new home.
  scene()["piece"].pos_x = -100;
  EXPECT_EQ(Shown(), (Point{300, 200}));
  Step();
  input().Move({220, 100});
  EXPECT_EQ(Shown(), (Point{310, 200})) << "following goes on from there";
  input().Release({220, 100});
  EXPECT_EQ(Shown(), (Point{300, 200}));
}

TEST_F(DragTest, OthersAreHoveredBelowWhatIsDragged) {
  // The handle covers the piece and takes the press. When the piece is dragged, its children are
  // passed over too, so the place below can be entered.
  Make("handle", {}, "piece");
  Listen("place");
  input().Press({60, 100});
  scene()["piece"].event_drag = Note("drag");
  input().StartDrag("piece");
  Heard();
  input().Move({400, 100});
  // The enter comes before the drag event, so a drag handler already finds the new object under
  // the pointer.
  EXPECT_EQ(Heard(), (Names{"place enter", "drag"}));
  Step(2);
  EXPECT_EQ(Heard(), (Names{"drag", "drag"})) << "also while the pointer rests";
}

TEST_F(DragTest, APressThatWasCutOffStartsNoDrag) {
  // In each case the press is still held when its claim to the piece is lost. The move of 90 units
  // that follows would otherwise start a drag. An object of the same name does not inherit the
  // press.
  const std::pair<const char*, Action> cases[] = {
      {"the object lost its input", [this] { scene()["piece"].input = false; }},
      {"the object is gone", [this] { Make("piece", {100, 100}).drag = true; }},
      {"the window lost the pointer", [this] { input().CutOff(); }}};
  for (const auto& [what, change] : cases) {
    SCOPED_TRACE(what);
    Make("piece", {100, 100}).drag = true;
    Grab();
    change();
    input().Move({200, 100});
    EXPECT_EQ(input().Dragged(), "");
  }
  EXPECT_EQ(input().Pressed(), "");
}

// --- Typing

TEST_F(InputTest, ATextEntryTakesWhatIsTypedWhileItHasTheFocus) {
  Object& entry = Make("name", {}, "zt_level_internal", Kind::entry);
  entry.inputrect = Rect{-50, -10, 100, 20};
  // The typed name has six letters in seven bytes. The limit of 5 cuts off the last letter and
  // keeps the two bytes of the third together. Backspace takes them away together as well, so
  // three of them leave "Zo".
  entry.maxlength = 5;
  entry.event_enter = Note("enter");
  // No entry has the focus yet, so this goes nowhere.
  input().Type("lost");
  Press({0, 0});
  input().Type("Zo\xC3\xABlle");
  EXPECT_EQ(scene()["name"].text, "Zo\xC3\xABll") << "letters count, not bytes";
  for (int i = 0; i < 3; ++i) input().Backspace();
  input().Enter();
  EXPECT_EQ(scene()["name"].text, "Zo");
  EXPECT_EQ(Heard(), Names{"enter"});

  // Away from the level the entry takes neither letters nor Enter, but it keeps the focus. Once it
  // is back, typing goes on without another press.
  scene().Attach("name", "room_hub");
  input().Type("x");
  input().Enter();
  EXPECT_EQ(Heard(), Names());
  scene().Attach("name", "zt_level_internal");
  Press({300, 300});
  input().Type("x");
  EXPECT_EQ(scene()["name"].text, "Zox") << "a press beside it changes nothing";
  Make("town", {200, 0}, "zt_level_internal", Kind::entry).inputrect = Rect{-50, -10, 100, 20};
  // Only a press on another entry moves the focus. The x then goes to the town, and the name stays
  // as it was.
  Press({200, 0});
  input().Type("x");
  EXPECT_EQ(scene()["name"].text + "+" + scene()["town"].text, "Zox+x");
}
