// The old warehouse: a plan that is found step by step, and a book that lies on a note.
#include "story_test.h"

// Plays three scenes of the third level: a search that asks for one thing after another, a
// notebook that lies on an open note, and an address that comes out at the forge. Asked and Found
// read the search's task and its count. The tests press and drag as a player would, and wait with
// WaitUntilFree or Run before they look at the outcome.
class OldWarehouseTest : public StoryTest {
 protected:
  std::string Asked() { return scene()["txt_hocriminalintent_taskpanel"].text; }
  size_t Found() { return Get<Searches>().Found("hocriminalintent").size(); }
};

TEST_F(OldWarehouseTest, ThePlanIsFoundInItsOrder) {
  const std::string thing = "spr_hocriminalintent_obj_", place = "obj_hocriminalintent_use_obj_";
  Start("level3", "win_hocriminalintent");
  EXPECT_EQ(Asked(), "tsk_hocriminalintent_obj_1");
  PressAt(MiddleOf(thing + "3"));
  // The third thing can be pressed but isn't asked for yet, so it isn't counted. The same press
  // counts further down, once its turn has come.
  EXPECT_EQ(Found(), 0);
  Press(thing + "1");
  WaitUntilFree();
  EXPECT_EQ(Asked(), "tsk_hocriminalintent_obj_2") << "where the picture beside it belongs";

  const std::string icon = thing + "2_icon";
  const Point home = MiddleOf(icon);
  Drag(icon, thing + "5");
  WaitUntilFree();
  EXPECT_EQ(MiddleOf(icon), home) << "what misses its place flies back";

  // Starting without a moment goes on from the saved game, so the second thing must still be the
  // one that is asked for.
  Start("level3");
  EXPECT_EQ(Asked(), "tsk_hocriminalintent_obj_2");
  Press("spr_hocriminalintent_note");
  EXPECT_FALSE(Get<Notes>().NoteIsClose());
  Drag(icon, place + "2");
  EXPECT_TRUE(Get<Notes>().NoteIsClose()) << "it lay over the place";
  WaitUntilFree();
  EXPECT_EQ(Found(), 2);
  EXPECT_EQ(Asked(), "tsk_hocriminalintent_obj_3");
  Press(thing + "3");
  WaitUntilFree();
  FindAll();
  WaitUntilFree();
  EXPECT_TRUE(Carries("hook"));
  EXPECT_EQ(Room(), "oldwarehouse");
}

TEST_F(OldWarehouseTest, TheNotebookLiesOnTheOpenNoteAndGoesWithIt) {
  Start("level3", "get_tobrinsnotebook");
  GoTo("zz_hatch");
  PressAt(MiddleOf("spr_hatch_note"));
  Run(0.5);
  EXPECT_TRUE(Get<int_lock>().IsLocked()) << "its first look takes longer than the opening";
  Run(2);
  EXPECT_FALSE(Get<int_lock>().IsLocked());
  PressAt({20, 700});
  Run(1);
  EXPECT_FALSE(Done("get_tobrinsnotebook")) << "it was only read";

  Press("spr_hatch_note");
  Run(0.5);
  // While the note is open, the next step is to press the notebook on it and not the note.
  EXPECT_EQ(Get<Notes>().WhatToPress(), "spr_hatch_tobrinsnotebook");
  Press("spr_hatch_tobrinsnotebook");
  Run(1);
  EXPECT_TRUE(Carries("tobrinsnotebook"));
  EXPECT_TRUE(Get<Notes>().NoteIsClose());
  EXPECT_FALSE(scene().Exists("spr_hatch_note"));
}

TEST_F(OldWarehouseTest, TheAddressIsReadOnceTheWarmthHasBroughtItOut) {
  Start("level3", "use_tobrinsnotebook");
  GoTo("zz_forge");
  Drag("inv_tobrinsnotebook", "obj_forge_use_tobrinsnotebook");
  Run(8);
  EXPECT_EQ(Get<Notes>().GetOpenedNoteName(), "spr_forge_address3");
  EXPECT_TRUE(Carries("address3")) << "whoever leaves without closing it needs it all the same";
  PressAt({20, 700});
  Run(1);
  EXPECT_TRUE(Get<Notes>().NoteIsClose());
  Press("spr_forge_transporterkey");
  EXPECT_TRUE(Carries("transporterkey"));
}
