// Objects that fly between the scene, the inventory bar and the pointer.
#include "platform/flights.h"

#include "stage.h"

// The thing is shown at (200, 100), because its holder lies at x 100 with scale 2: 100 + 50 * 2
// across and 50 * 2 down. The part inside it is shown 20 units further right.
class FlightsTest : public StageTest {
 protected:
  FlightsTest() {
    MakeHolder("zone");
    scene()["zone"].scale_x = scene()["zone"].scale_y = 2;
    scene()["zone"].pos_x = 100;
    Make("thing", {50, 50}, "zone");
    Make("part", {10, 0}, "thing");
    Make("slot", {500, 700}, "zt_interface_internal");
  }

  using Way = Flight::Way;

  // Heard() empties the list it returns, so a second look at it tells whether an end came twice.
  void Fly(Way way) { Fly(way, Note("end")); }
  void Fly(Way way, Action end) {
    platform.flights().Start(
        {.way = way, .object = "thing", .target = "slot", .end = std::move(end), .show = true, .scale = 0.8});
  }
  void Stop(const char* name) { platform.flights().Stop(name); }
  Point Shown(const char* name = "thing") { return scene().FieldPosition(name); }
};

TEST_F(FlightsTest, AThingFliesFromWhereItIsShownToTheInventoryAndWaitsThere) {
  // With show set, the target keeps scale 0 while the thing is under way and gets scale 1 at the
  // end.
  scene()["slot"].scale_x = scene()["slot"].scale_y = 0;
  Fly(Way::scene_to_inventory);
  EXPECT_EQ(scene().Parent("thing"), "zt_interface_transporter");
  EXPECT_EQ(Shown(), (Point{200, 100}));
  EXPECT_EQ(Shown("part"), (Point{220, 100})) << "as large as before";
  // The thing hangs on the transporter by now, so its old holder must not take it along.
  scene().Delete("zone");
  Step();
  EXPECT_NEAR(Shown().x, 200, 30);
  // The first look falls shortly before the end of the flight, the second, 0.1 seconds later,
  // right after it.
  Run(0.4);
  EXPECT_EQ(Heard(), Names());
  EXPECT_EQ(scene()["slot"].scale_x, 0);
  Run(0.1);
  EXPECT_EQ(Heard(), Names{"end"});
  EXPECT_EQ(scene()["slot"].scale_x, 1);
  EXPECT_EQ(Shown(), (Point{500, 700}));
  Run(2);
  EXPECT_EQ(Heard(), Names());
}

TEST_F(FlightsTest, ACarriedThingFollowsThePointerUntilStopped) {
  // The scale of the old holder passes into the thing with the sign kept: -1 * 2 gives -2.
  scene()["thing"].scale_x = -1;
  input().Move({300, 300});
  Fly(Way::inventory_to_cursor);
  EXPECT_EQ(scene()["thing"].scale_x, -2) << "still mirrored";
  Run(0.25);
  EXPECT_EQ(Shown(), (Point{300, 300}));
  EXPECT_EQ(Heard(), Names{"end"});
  // The end has been reported, yet the thing keeps to the pointer until Stop.
  input().Move({350, 300});
  Step();
  EXPECT_EQ(Shown(), (Point{350, 300}));
  Stop("thing");
  Stop("slot");  // flies nowhere
  input().Move({400, 300});
  Run(1);
  EXPECT_EQ(Shown(), (Point{350, 300}));
  EXPECT_EQ(Heard(), Names());
}

TEST_F(FlightsTest, AThingReturnsIntoItsPlaceInTheInventory) {
  Fly(Way::cursor_to_inventory);
  Run(0.35);
  EXPECT_EQ(scene().Parent("thing"), "slot");
  EXPECT_EQ(Shown(), (Point{500, 700}));
  EXPECT_EQ(scene()["thing"].scale_x, 0.8);
  EXPECT_EQ(Heard(), Names{"end"});
}

TEST_F(FlightsTest, TheEndComesOnceThoughTheThingOrItsTargetIsDeletedOnTheWay) {
  for (const Way way : {Way::scene_to_inventory, Way::cursor_to_inventory, Way::inventory_to_cursor})
    for (const std::string deleted : {"thing", "slot"}) {
      if (way == Way::inventory_to_cursor && deleted == "slot") continue;  // doesn't go there
      SCOPED_TRACE("way " + std::to_string(int(way)) + " without " + deleted);
      Make("thing", {50, 50});
      Make("slot", {500, 700});
      Fly(way);
      Step(5);
      // A thing that loses its target stays where it was at that moment, and the end is still
      // reported.
      const Point place = Shown();
      scene().Delete(deleted);
      Make(deleted, {5, 5});  // takes no part in the flight
      Run(2);
      EXPECT_EQ(Heard(), Names{"end"});
      EXPECT_EQ(Shown(deleted.c_str()), (Point{5, 5}));
      if (deleted == "slot") {
        EXPECT_EQ(Shown(), place);
      }
    }
}

TEST_F(FlightsTest, AThingOfTheSameNameIsNotCarriedInPlaceOfADeletedOne) {
  input().Move({300, 300});
  Fly(Way::inventory_to_cursor);
  Run(1);
  // The flight is bound to the object it began with, not to the name.
  Make("thing", {5, 5});
  Run(1);
  EXPECT_EQ(Shown(), (Point{5, 5}));
  EXPECT_EQ(Heard(), Names{"end"});
}

TEST_F(FlightsTest, AStoppedOrReplacedFlightHasNoEnd) {
  Fly(Way::scene_to_inventory);
  Step(5);
  // A new flight of the same thing replaces the first, whose end is dropped with it.
  Fly(Way::cursor_to_inventory, Note("second end"));
  Step(5);
  const Point place = Shown();
  Stop("thing");
  EXPECT_EQ(Shown(), place);
  Run(1);
  EXPECT_EQ(Shown(), place);
  EXPECT_EQ(Heard(), Names());
}

TEST_F(FlightsTest, AFlightRestsWhileTheInterfaceIsInactive) {
  Fly(Way::scene_to_inventory);
  scene()["zt_interface"].active = false;
  Run(1);
  EXPECT_EQ(Shown(), (Point{200, 100}));
  scene()["zt_interface"].active = true;
  Run(0.5);
  EXPECT_EQ(Heard(), Names{"end"});
}

TEST_F(FlightsTest, OneFlightMayStartTheNext) {
  Fly(Way::scene_to_inventory, [this] {
    // This runs inside the end of the first flight, so the thing must be free to fly again by
    // then. Both new flights end in the order of their start.
    Make("next", {900, 700});
    for (const char* name : {"thing", "next"})
      platform.flights().Start(
          {.way = Way::cursor_to_inventory, .object = name, .target = "slot", .end = Note(name)});
  });
  Run(1);
  EXPECT_EQ(Heard(), (Names{"thing", "next"}));
}

TEST_F(FlightsTest, AThingDraggedInsideACarriedHolderIsCarriedAlong) {
  MakeHolder("holder", "slot");
  // The part would lie over the thing and take the press itself.
  scene().Delete("part");
  scene().Attach("thing", "holder");
  Object& thing = scene()["thing"];
  thing.pos_x = thing.pos_y = 0;
  thing.drag = true;
  thing.event_dragstart = [this] {
    platform.flights().Start({.way = Way::inventory_to_cursor, .object = "holder"});
  };
  // The thing is grabbed 20 units beside its origin. The move starts its drag, and that sends the
  // holder to the pointer.
  input().Press({520, 700});
  input().Move({400, 300});
  Run(0.3);
  EXPECT_EQ(Shown(), (Point{400, 300})) << "on the pointer, wherever it was grabbed";
  EXPECT_EQ(scene().Children("zt_interface_transporter"), Names{"holder"});
  Stop("holder");
  // The holder stays at (400, 300) while the thing is still dragged. On release the thing goes
  // back to (0, 0) within it.
  input().Move({410, 300});
  EXPECT_EQ(Shown(), (Point{410, 300}));
  input().Release({410, 300});
  EXPECT_EQ(Shown(), (Point{400, 300})) << "where the holder was left";
}
