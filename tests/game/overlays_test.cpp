// What comes over a room without being a part of it: the magnifying glass and the notification.
#include "interface/int_panel_notification.h"
#include "story_test.h"
#include "test_level.h"
#include "windows/int_loupe.h"

// Carries the magnifying glass over traces in a room, and lets notifications come and go.
// LoupeTest puts two traces on a layer of the hall and ties them to the event get_key, and
// CarryOver moves the glass along a way as one unbroken drag. The other two tests need no such
// layer: one takes the glass up from the inventory bar, the other sends two notifications at once
// and watches them take turns.
class LoupeTest : public LevelTest {
 protected:
  LoupeTest() {
    Get<Interface>().WidgetAdd("int_loupe");
    scene().Create(Kind::plain, "rm_hall_loupe");
    scene().Attach("rm_hall_loupe", "rm_hall");
    for (const auto& [name, x] : {std::pair("spr_hall_trace1", 300.0), {"spr_hall_trace2", 600.0}}) {
      Object& trace = scene().Create(Kind::sprite, name);
      trace.draw_width = trace.draw_height = 40;
      trace.pos_x = x, trace.pos_y = 300;
      trace.input = true;
      scene().Attach(name, "rm_hall_loupe");
    }
    Get<int_loupe>().list = {{"rm_hall", {"get_key"}}};
  }

  // Rests half a second at each point, so the glass has time to find what lies there, and lets go
  // at the last one. The tests end at {100, 500}, away from both traces at {300, 300} and {600,
  // 300}.
  void CarryOver(const std::vector<Point>& way) {
    Input& input = app->platform.input();
    input.Press(MiddleOf("obj_int_loupe_drag"));
    for (const Point at : way) {
      input.Move(at);
      Run(0.5);
    }
    input.Release(way.back());
    Run(1);
  }
};

TEST_F(LoupeTest, FindsWhatItComesOverAndLeavesNothingBehind) {
  CarryOver({{300, 300}, {100, 500}});
  EXPECT_FALSE(Done("get_key")) << "there is a second trace";
  // Letting go must leave the layer hidden in its own room, or the second carrying couldn't begin
  // like the first.
  EXPECT_EQ(scene().Parent("rm_hall_loupe"), "rm_hall");
  EXPECT_FALSE(scene()["rm_hall_loupe"].visible);
  CarryOver({{600, 300}, {100, 500}});
  EXPECT_TRUE(Done("get_key"));
  EXPECT_FALSE(scene()["obj_int_loupe"].active);
}

// The glass also works when an opened item has to close first.
TEST_F(StoryTest, AMagnifierIsTakenUpWhileAnItemIsOpen) {
  Start("level1", "use_letterknife");
  Get<Interface>().WidgetAdd("int_loupe", 16);
  scene().Create(Kind::plain, "rm_agency_loupe").visible = false;
  scene().Attach("rm_agency_loupe", "rm_agency");
  Get<int_loupe>().LieInBar("inv_letterknife");
  OpenItem("inv_ipfolder");
  Scroll("inv_letterknife");
  Input& input = app->platform.input();
  input.Press(MiddleOf("inv_letterknife"));
  input.Move({512, 300});
  Run(1);
  EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_loupe_active");
  EXPECT_TRUE(scene()["rm_agency_loupe"].visible);
  // What lies under the glass must still be hovered, though the glass moves with the pointer and
  // lies above it.
  for (const char* below : {"gzz_agency_desktop", "gzz_agency_cardindex"}) {
    input.Move(MiddleOf(below));
    EXPECT_EQ(input.Hovered(), below);
    EXPECT_EQ(app->platform.cursor.picture, "") << "the glass itself shows where it is";
  }
  input.Release(input.Position());
  Run(1);
  EXPECT_FALSE(scene()["rm_agency_loupe"].visible);
  EXPECT_TRUE(Carries("letterknife"));
}

TEST_F(LevelTest, NotificationsComeOneAfterAnotherAndGoByAPress) {
  app->platform.config.Set("developer", "true");
  Get<Interface>().WidgetAdd("int_panel_notification");
  std::string pressed;
  const auto hears = app->platform.messages.Subscribe(
      "Event_PanelNotification_Click",
      [&](const Record& fields, Record&) { pressed += fields.at("notification_type").Text(); });
  Get<int_panel_notification>().PanelNotificationShow("coin", "one");
  Get<int_panel_notification>().PanelNotificationShow("achievement", "two");
  Run(1.2);
  EXPECT_EQ(scene()["txt_int_panel_notification"].text, "one");
  EXPECT_TRUE(scene()["spr_int_panel_notification_coin"].visible);
  // The press sends the type of the shown notification and sends it away, so that the second one
  // can take its place within a second.
  Press("obj_int_panel_notification_button");
  EXPECT_EQ(pressed, "coin");
  EXPECT_TRUE(WasLogged("Notification type: coin"));
  Run(1);
  EXPECT_FALSE(scene()["spr_int_panel_notification_coin"].visible);
  EXPECT_EQ(scene()["txt_int_panel_notification"].text, "two");
  app->platform.input().Move({512, 700});  // it stays while the pointer rests on it
  Run(3.8);
  EXPECT_TRUE(scene()["int_panel_notification_impl"].visible);
  Run(2.2);
  EXPECT_FALSE(scene()["int_panel_notification_impl"].visible);
  // The press on the notification must not have reached a door of the room behind it.
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_hall");
}
