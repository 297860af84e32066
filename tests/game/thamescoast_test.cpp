// The Thames shore: one zone leads to another.
#include "story_test.h"

class ThamesCoastTest : public StoryTest {};

TEST_F(ThamesCoastTest, TheOpenEngineIsLookedAtFromTheTruckAndFromTheRoom) {
  // Here the lever is still to be used, so a press on the engine must leave the player in
  // zz_truck.
  Start("level3", "use_hoodlever");
  GoTo("zz_truck");
  PressAt(MiddleOf("obj_truck_engine"));
  WaitUntilFree();
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_truck") << "the hood is still shut";

  Start("level3", "use_hoseclamp3");
  GoTo("zz_truck");
  // Dropped on the engine, the clamp merely leads into zz_hood. It takes the second drag, onto the
  // place inside, before the test expects the event to be done.
  Drag("inv_hoseclamp3", "obj_truck_engine");
  WaitUntilFree();
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_hood") << "and there it belongs";
  Press("obj_int_frame_subroom_button_zz_hood");
  WaitUntilFree();
  PressAt(MiddleOf("obj_truck_engine"));
  WaitUntilFree();
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_hood");
  Drag("inv_hoseclamp3", "obj_hood_use_hoseclamp3");
  WaitUntilFree();
  EXPECT_TRUE(Done("use_hoseclamp3"));
  // Closing zz_hood uncovers zz_truck, from which it was opened, and not the bare room.
  Press("obj_int_frame_subroom_button_zz_hood");
  WaitUntilFree();
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_truck");
}
