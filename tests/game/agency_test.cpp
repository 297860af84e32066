// Chapter 1 as far as it is told.
#include <set>

#include "story_test.h"

class AgencyTest : public StoryTest {
 protected:
  void ExpectTitles(const std::string& name) {
    const std::string title = scene()[name].title;
    EXPECT_TRUE(title.empty() || app->platform.strings[title] != title) << title;
    for (const std::string& child : scene().Children(name)) ExpectTitles(child);
  }
};

TEST_F(AgencyTest, CanBePlayedToItsEndAndLeftAtAnyMoment) {
  PlayThrough("level1");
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

TEST_F(AgencyTest, TheBackKeyLeavesTheNoteAndThenItsZone) {
  const auto go_back = [this] {
    app->platform.messages.Send("Event_Android_BackPressed");
    Run(1);
  };
  Start();
  GoTo("zz_correspondence");
  Press("spr_correspondence_note");
  go_back();
  EXPECT_TRUE(hub().cmn.NoteIsClose());
  EXPECT_EQ(hub().common.GetCurrentSubRoom(), "zz_correspondence");
  go_back();
  EXPECT_EQ(hub().common.GetCurrentSubRoom(), "");
  go_back();
  EXPECT_EQ(hub().room.GetCurrent(), "rm_agency");
}

TEST_F(AgencyTest, ADropOnAGateOpensItsZone) {
  Start("level1", "use_decorativehandle");
  EXPECT_TRUE(Carries("decorativehandle"));
  Drag("inv_decorativehandle", "gzz_agency_desktop");
  EXPECT_EQ(hub().common.GetCurrentSubRoom(), "zz_desktop");
  EXPECT_TRUE(Carries("decorativehandle"));
  EXPECT_FALSE(Done("use_decorativehandle"));
}

// Mistakes in the chapter's lists, records and texts, found without playing.
TEST_F(AgencyTest, EventsStandInOrderAndEverythingHasItsText) {
  Start();
  for (const std::string& line : log) EXPECT_EQ(line.find("rm_"), line.npos) << line;
  std::set<std::string> earlier;
  for (const ProgressRow& row : app->game.progress_names_room) {
    for (const std::string& parent : row.parents) EXPECT_TRUE(earlier.contains(parent)) << row.event;
    EXPECT_TRUE(earlier.insert(row.event).second) << row.event << " stands there twice";
  }
  const auto has_text = [this](const std::string& id) { return app->platform.strings[id] != id; };
  for (const auto& [event, hint] : hub().cmn.hint) {
    if (hint.type != "use") continue;
    EXPECT_TRUE(has_text("bbt_" + GetObjectName(hint.use_place))) << hint.use_place;
    EXPECT_TRUE(has_text(hint.inv_obj)) << hint.inv_obj;
  }
  for (const char* top : {"rm_agency", "zz_correspondence", "zz_desktop", "zz_cardindex"}) ExpectTitles(top);
}
