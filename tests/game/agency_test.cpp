// The whole agency, played with nothing but what its hints tell.
#include "game_test.h"

class AgencyTest : public GameTest {
 protected:
  // The first event that can happen now, and how.
  const Hint* NextHint(std::string& event) {
    for (const ProgressRow& row : app->game.progress_names_room) {
      const auto hint = hub().cmn.hint.find(row.event);
      if (Done(row.event) || hint == hub().cmn.hint.end() || !hub().cmn.IsParentEventsDone(row.event)) continue;
      event = row.event;
      return &hint->second;
    }
    return nullptr;
  }

  void Follow(const Hint& hint) {
    const std::string open = hub().common.GetCurrentSubRoom();
    if (!open.empty() && open != hint.zz) Press("obj_int_frame_subroom_button_" + open);
    if (!hint.zz.empty() && open != hint.zz) Press(hint.zz_gate);
    if (hint.type == "get") Press(hint.get_obj);
    if (hint.type == "use") Drag(hint.inv_obj, hint.use_place);
    Run(4);
  }
};

TEST_F(AgencyTest, CanBePlayedToItsEnd) {
  Start();
  std::string event;
  for (int steps = 0; const Hint* hint = NextHint(event); ++steps) {
    ASSERT_LT(steps, 40) << "stuck at " << event;
    Follow(*hint);
    EXPECT_TRUE(Done(event)) << event;
  }
  EXPECT_TRUE(Done("see_trip"));
}
