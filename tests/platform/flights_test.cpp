// Objects that fly between the scene, the inventory bar and the pointer.
#include "platform/flights.h"

#include "stage.h"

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

  void Fly(const char* type, Record more = {}) {
    Record fields = {
        {"type", type}, {"obj_name", "thing"}, {"toobj_name", "slot"}, {"end_trig", Note("end")}};
    more.merge(fields);
    platform.messages.Send("Command_Transporter_MoveObject", more);
  }
  void Stop(const char* name) {
    platform.messages.Send("Command_Transporter_StopAnim", {{"obj_name", name}});
  }
  Point Shown(const char* name = "thing") { return scene().FieldPosition(name); }
};

TEST_F(FlightsTest, AThingFliesFromWhereItIsShownToTheInventoryAndWaitsThere) {
  scene()["slot"].scale_x = scene()["slot"].scale_y = 0;
  Fly("Trans_SceneToInventory", {{"show", 1}});
  EXPECT_EQ(scene().Parent("thing"), "zt_interface_transporter");
  EXPECT_EQ(Shown(), (Point{200, 100}));
  EXPECT_EQ(Shown("part"), (Point{220, 100})) << "as large as before";
  scene().Delete("zone");
  Step();
  EXPECT_NEAR(Shown().x, 200, 30);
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
  scene()["thing"].scale_x = -1;
  input().Move({300, 300});
  Fly("Trans_InventoryToCursor");
  EXPECT_EQ(scene()["thing"].scale_x, -2) << "still mirrored";
  Run(0.25);
  EXPECT_EQ(Shown(), (Point{300, 300}));
  EXPECT_EQ(Heard(), Names{"end"});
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
  Fly("Trans_CursorToInventory", {{"scale", 0.8}});
  Run(0.35);
  EXPECT_EQ(scene().Parent("thing"), "slot");
  EXPECT_EQ(Shown(), (Point{500, 700}));
  EXPECT_EQ(scene()["thing"].scale_x, 0.8);
  EXPECT_EQ(Heard(), Names{"end"});
}

TEST_F(FlightsTest, TheEndComesOnceThoughTheThingOrItsTargetIsDeletedOnTheWay) {
  for (const std::string type :
       {"Trans_SceneToInventory", "Trans_CursorToInventory", "Trans_InventoryToCursor"})
    for (const std::string deleted : {"thing", "slot"}) {
      if (type == "Trans_InventoryToCursor" && deleted == "slot") continue;  // doesn't go there
      SCOPED_TRACE(type + " without " + deleted);
      Make("thing", {50, 50});
      Make("slot", {500, 700});
      Fly(type.c_str());
      Step(5);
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
  Fly("Trans_InventoryToCursor");
  Run(1);
  Make("thing", {5, 5});
  Run(1);
  EXPECT_EQ(Shown(), (Point{5, 5}));
  EXPECT_EQ(Heard(), Names{"end"});
}

TEST_F(FlightsTest, AStoppedOrReplacedFlightHasNoEnd) {
  Fly("Trans_SceneToInventory");
  Step(5);
  Fly("Trans_CursorToInventory", {{"end_trig", Note("second end")}});
  Step(5);
  const Point place = Shown();
  Stop("thing");
  EXPECT_EQ(Shown(), place);
  Run(1);
  EXPECT_EQ(Shown(), place);
  EXPECT_EQ(Heard(), Names());
}

TEST_F(FlightsTest, AFlightRestsWhileTheInterfaceIsInactive) {
  Fly("Trans_SceneToInventory");
  scene()["zt_interface"].active = false;
  Run(1);
  EXPECT_EQ(Shown(), (Point{200, 100}));
  scene()["zt_interface"].active = true;
  Run(0.5);
  EXPECT_EQ(Heard(), Names{"end"});
}

TEST_F(FlightsTest, OneFlightMayStartTheNext) {
  Fly("Trans_SceneToInventory", {{"end_trig", Action([this] {
                                    Make("next", {900, 700});
                                    for (const char* name : {"thing", "next"})
                                      platform.flights().Start({.way = Flight::Way::cursor_to_inventory,
                                                                .object = name,
                                                                .target = "slot",
                                                                .end = Note(name)});
                                  })}});
  Run(1);
  EXPECT_EQ(Heard(), (Names{"thing", "next"}));
}

TEST_F(FlightsTest, AThingDraggedInsideACarriedHolderIsCarriedAlong) {
  MakeHolder("holder", "slot");
  scene().Delete("part");
  scene().Attach("thing", "holder");
  Object& thing = scene()["thing"];
  thing.pos_x = thing.pos_y = 0;
  thing.drag = true;
  thing.event_dragstart = [this] {
    platform.flights().Start({.way = Flight::Way::inventory_to_cursor, .object = "holder"});
  };
  input().Press({520, 700});
  input().Move({400, 300});
  Run(0.3);
  EXPECT_EQ(Shown(), (Point{400, 300})) << "on the pointer, wherever it was grabbed";
  EXPECT_EQ(scene().Children("zt_interface_transporter"), Names{"holder"});
  Stop("holder");
  input().Move({410, 300});
  EXPECT_EQ(Shown(), (Point{410, 300}));
  input().Release({410, 300});
  EXPECT_EQ(Shown(), (Point{400, 300})) << "where the holder was left";
}
