// The agency, played with nothing but what its hints tell.
#include <map>
#include <set>

#include "game_test.h"

class AgencyTest : public GameTest {
 protected:
  // Does the next thing that can be done; "" when there is none.
  std::string PlayOn() {
    for (const ProgressRow& row : app->game.progress_names_room) {
      const auto found = hub().cmn.hint.find(row.event);
      if (Done(row.event) || found == hub().cmn.hint.end() || !hub().cmn.IsParentEventsDone(row.event))
        continue;
      const Hint hint = found->second;
      GoTo(hint.zz);
      if (hint.type == "get") Press(hint.get_obj);
      if (hint.type == "use") Drag(hint.inv_obj, hint.use_place);
      Run(4);
      return row.event;
    }
    return "";
  }

  void GoTo(const std::string& zone) {
    const std::string open = hub().common.GetCurrentSubRoom();
    if (open == zone) return;
    if (!open.empty()) Press("obj_int_frame_subroom_button_" + open);
    if (!zone.empty()) Press("gzz_agency_" + GetObjectName(zone));
  }

  // How everything stands that the player could see or press, with every zone visited.
  std::map<std::string, std::string> Look() {
    const std::vector<std::string> zones = {"zz_correspondence", "zz_desktop", "zz_cardindex"};
    for (const std::string& zone : zones) GoTo(zone);
    GoTo("");
    std::map<std::string, std::string> seen;
    for (const std::string& zone : zones) Describe(zone, seen);
    Describe("rm_agency", seen);
    for (const std::string& slot : scene().Children("obj_int_inventory")) seen[slot] = "carried";
    return seen;
  }

  void ExpectTitles(const std::string& name) {
    const std::string title = scene()[name].title;
    EXPECT_TRUE(title.empty() || app->platform.strings[title] != title) << title;
    for (const std::string& child : scene().Children(name)) ExpectTitles(child);
  }

  void Describe(const std::string& name, std::map<std::string, std::string>& seen) {
    for (const std::string& child : scene().Children(name)) {
      const Object& object = scene()[child];
      const bool pressed = object.input && object.active;
      if (object.alp > 0 || pressed)
        seen[child] = (object.alp > 0 ? "seen " : "") + std::string(pressed ? "pressed" : "");
      Describe(child, seen);
    }
  }
};

TEST_F(AgencyTest, CanBePlayedToItsEndAndLeftAtAnyMoment) {
  Start();
  for (int steps = 0; !Done("see_trip"); ++steps) {
    const std::string event = PlayOn();
    ASSERT_TRUE(Done(event)) << "stuck at " << event;
    ASSERT_LT(steps, 40);
    const auto before = Look();
    Start();
    EXPECT_EQ(Look(), before) << "after " << event;
  }
  EXPECT_FALSE(Carries("address"));
}

TEST_F(AgencyTest, WhatLiesTogetherIsTakenTogether) {
  Start();
  GoTo("zz_correspondence");
  Press("spr_correspondence_note");
  EXPECT_TRUE(Carries("decorativehandle"));
  EXPECT_TRUE(Carries("glasscutter"));
  EXPECT_FALSE(hub().cmn.NoteIsClose());
  Press("spr_correspondence_note_big");
  EXPECT_TRUE(hub().cmn.NoteIsClose());
}

TEST_F(AgencyTest, ADropOnAGateOpensItsZone) {
  Start();
  GoTo("zz_correspondence");
  Press("spr_correspondence_decorativehandle");
  GoTo("");
  Drag("inv_decorativehandle", "gzz_agency_desktop");
  EXPECT_EQ(hub().common.GetCurrentSubRoom(), "zz_desktop");
  EXPECT_TRUE(Carries("decorativehandle"));
  EXPECT_FALSE(Done("use_decorativehandle"));
}

// Mistakes in the chapter's lists and texts, found without playing.
TEST_F(AgencyTest, EventsStandInOrderAndEverythingHasItsText) {
  Start();
  std::set<std::string> earlier;
  for (const ProgressRow& row : app->game.progress_names_room) {
    for (const std::string& parent : row.parents) EXPECT_TRUE(earlier.contains(parent)) << row.event;
    EXPECT_TRUE(earlier.insert(row.event).second) << row.event << " stands there twice";
  }
  const auto has_text = [this](const std::string& id) { return app->platform.strings[id] != id; };
  for (const auto& [event, hint] : hub().cmn.hint) {
    EXPECT_TRUE(earlier.contains(event) || event == "use_address") << event;
    if (hint.type != "use") continue;
    EXPECT_TRUE(has_text("bbt_" + GetObjectName(hint.use_place))) << hint.use_place;
    EXPECT_TRUE(has_text(hint.inv_obj)) << hint.inv_obj;
  }
  for (const char* top : {"rm_agency", "zz_correspondence", "zz_desktop", "zz_cardindex"}) ExpectTitles(top);
}
