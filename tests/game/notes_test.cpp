// Notes that can be read, and the remarks that the heroine makes on what she sees.
#include <set>

#include "story_test.h"
#include "test_level.h"

// Lays notes in a test level, opens and closes them by presses, and reads back which remark the
// heroine makes. Lay builds the four sprites of a note, and ExpectOpen and ExpectClosed judge its
// state by their opacity and by what Notes says. Remark takes the text out of the widget that the
// constructor adds, so a later reading can tell a new remark from an old one. Opening, closing and
// remarks take time, so the tests let it pass with Run between a deed and its check. The last test
// plays levels of the story instead.
class NotesTest : public LevelTest {
 protected:
  NotesTest() { Get<Interface>().WidgetAdd("int_blackbartext", 1480); }

  // A note in a room or a zone; its picture opens in the middle of the place.
  void Lay(const std::string& note, const std::string& place, Point middle) {
    for (const std::string& sprite : {note, note + "_shadow", note + "_big", note + "_dark"}) {
      Object& object = scene().Create(Kind::sprite, sprite);
      object.draw_width = object.draw_height = 60;
      scene().Attach(sprite, place);
    }
    Object &small = scene()[note], &big = scene()[note + "_big"];
    // For a middle of {500, 350} the small picture lies at {400, 300} and the big one at {500,
    // 350}. They have to differ, or the flight from one to the other couldn't be seen.
    small.pos_x = middle.x - 100;
    small.pos_y = middle.y - 50;
    small.input = true;
    big.pos_x = middle.x;
    big.pos_y = middle.y;
    big.draw_width = big.draw_height = 300;
    Get<Notes>().NoteSet(note);
  }

  std::string Remark() { return std::exchange(scene()["txt_int_blackbartext"].text, ""); }

  void ExpectOpen(const std::string& note) {
    EXPECT_EQ(Get<Notes>().GetOpenedNoteName(), note);
    EXPECT_TRUE(scene()[note + "_big"].alp == 1 && scene()[note + "_dark"].alp == 1);
    EXPECT_TRUE(scene()[note].alp == 0 && scene()[note + "_shadow"].alp == 0);
  }
  void ExpectClosed(const std::string& note) {
    EXPECT_TRUE(Get<Notes>().NoteIsClose());
    EXPECT_TRUE(scene()[note + "_big"].alp == 0 && scene()[note + "_dark"].alp == 0);
    EXPECT_TRUE(scene()[note].alp == 1 && scene()[note + "_shadow"].alp == 1);
    EXPECT_FALSE(Get<int_lock>().IsLocked()) << "the player is locked out";
  }
};

TEST_F(NotesTest, ANoteZoomsUpFromWhereItLiesAndBack) {
  Lay("spr_hall_note", "rm_hall", {500, 350});
  Lay("spr_desk_note", "zz_desk", {0, 0});
  for (const std::string note : {"spr_hall_note", "spr_desk_note"}) {
    SCOPED_TRACE(note);
    if (note == "spr_desk_note") {
      Get<Travel>().GotoSubRoom("zz_desk");
      Run(0.6);
    }
    const std::string big = note + "_big";
    // Both places are taken before the first press, because that press puts the big picture on the
    // small one.
    const Point small_place = scene().FieldPosition(note), big_place = scene().FieldPosition(big);
    for (int time = 0; time < 2; ++time) {
      PressAt(small_place);
      EXPECT_EQ(scene().FieldPosition(big), small_place);
      EXPECT_FALSE(Get<Notes>().NoteIsClose()) << "nothing can be used over a note";
      Run(0.15);
      // The opening is still under way after 0.15 seconds. If this press closed the note,
      // ExpectOpen would fail 0.2 seconds later.
      PressAt(small_place);  // too early to close it
      Run(0.2);
      EXPECT_EQ(scene().FieldPosition(big), big_place);
      ExpectOpen(note);
      Run(0.4);
      EXPECT_EQ(Remark(), "bbt_" + GetObjectName(note));

      PressAt({20, 700});  // a press anywhere closes it
      Run(0.28);
      EXPECT_NEAR(scene().FieldPosition(big).x, small_place.x, 5);
      Run(0.04);
      ExpectClosed(note);
      EXPECT_EQ(scene().FieldPosition(big), big_place);
    }
    // The press that closes the note must not close the zone below it as well.
    EXPECT_EQ(Get<Travel>().IsInSubRoom(), note == "spr_desk_note");
  }
}

TEST_F(NotesTest, ContentCanOpenANoteInItsOwnWay) {
  Lay("spr_hall_note", "rm_hall", {500, 350});
  int_lock::Held held;
  // The picture still starts on the small one at {400, 300}, though pos is {100, 200}. That pos
  // shows when the note closes: x then comes near 100 and not near 400.
  Get<Notes>().NoteScale({.event = "open",
                          .source_name = "spr_hall_note",
                          .func_after = [&] { held = Get<int_lock>().Hold(); },
                          .need_bbt = false,
                          .pos = Point{100, 200}});
  EXPECT_EQ(scene().FieldPosition("spr_hall_note_big"), (Point{400, 300}));
  Run(0.4);
  ExpectOpen("spr_hall_note");
  EXPECT_EQ(Remark(), "");
  EXPECT_TRUE(Get<int_lock>().IsLocked()) << "the callback's lock lasts";
  // Clearing the handle gives the lock back. It has to happen before ExpectClosed, which demands
  // that the player is free.
  held = nullptr;
  Get<Notes>().NoteScale({.event = "close", .source_name = "spr_hall_note"});
  Run(0.28);
  EXPECT_NEAR(scene().FieldPosition("spr_hall_note_big").x, 100, 20);
  Run(0.1);
  ExpectClosed("spr_hall_note");
}

TEST_F(NotesTest, ANoteThatIsLeftLiesClosed) {
  Lay("spr_hall_note", "rm_hall", {500, 350});
  Lay("spr_desk_note", "zz_desk", {0, 0});
  // The player leaves at the moment of the press, in the middle of the opening, and with the note
  // fully open.
  for (const double reading : {0.0, 0.2, 0.5}) {
    SCOPED_TRACE(reading);
    Get<Travel>().GotoSubRoom("zz_desk");
    Run(0.6);
    PressAt(scene().FieldPosition("spr_desk_note"));
    Run(reading);
    Get<Travel>().CloseSubRoom();
    Run(1);
    ExpectClosed("spr_desk_note");

    PressAt(scene().FieldPosition("spr_hall_note"));
    Run(reading);
    Get<Travel>().GotoRoom("rm_attic");
    Run(1.5);
    ExpectClosed("spr_hall_note");
    Get<Travel>().GotoRoom("rm_hall");
    Run(1);
    Press("spr_hall_note");
    ExpectOpen("spr_hall_note");
    PressAt({20, 700});
    Run(0.4);
  }
}

TEST_F(NotesTest, RemarksWithVariantsShowThemInTurnOrAtRandom) {
  const auto show = [this](int count, bool random) {
    Get<Remarks>().ShowBbt("bbt_door", count, random);
    Run(0.7);
    return Remark();
  };
  EXPECT_EQ(show(1, false), "bbt_door");
  for (const char* variant : {"bbt_door_1", "bbt_door_2", "bbt_door_3", "bbt_door_1"})
    EXPECT_EQ(show(3, false), variant);
  // Start builds the level anew, so the widget for the remarks has to be added again.
  Start("test_level");
  Get<Interface>().WidgetAdd("int_blackbartext", 1480);
  EXPECT_EQ(show(3, false), "bbt_door_2") << "the profile remembers";

  std::set<std::string> seen;
  std::string before = "bbt_door_3";  // it would come next
  for (int time = 0; time < 40; ++time) {
    const std::string variant = show(3, true);
    EXPECT_NE(variant, before);
    seen.insert(before = variant);
  }
  EXPECT_EQ(seen, (std::set<std::string>{"bbt_door_1", "bbt_door_2", "bbt_door_3"}));
}

TEST_F(NotesTest, SomeGameModesHaveNoRemarks) {
  struct Case {
    GameMode mode;
    bool texts, shown;
  };
  // In the first three cases the custom setting is the opposite of what is expected, which shows
  // that it counts for nothing there. In the custom mode it decides.
  for (const Case& c : {Case{casual, false, true},
                        {advanced, false, true},
                        {hardcore, true, false},
                        {custom, true, true},
                        {custom, false, false}}) {
    SCOPED_TRACE(c.mode);
    Profile& profile = app->zt_global;
    profile.gamemode = c.mode;
    profile.gamemode_custom.text = c.texts;
    profile.bbt.clear();
    Get<Remarks>().ShowBbt("bbt_door", 2);
    Run(1);
    EXPECT_EQ(Remark(), c.shown ? "bbt_door_1" : "");
    EXPECT_EQ(profile.bbt.size(), c.shown ? 1u : 0u) << "what isn't shown isn't counted";
  }
}

TEST_F(NotesTest, WrongUsesAreNeverRemarkedOnTwiceInTheSameWay) {
  std::string before;
  for (int time = 0; time < 20; ++time) {
    Get<Remarks>().WrongApply();
    Run(0.7);
    const std::string remark = Remark();
    EXPECT_TRUE(remark.starts_with("bbt_wrongapply_")) << remark;
    EXPECT_NE(remark, before);
    before = remark;
  }
}

// What a note's first look adds to it stays there, also when the game was closed over it.
TEST_F(StoryTest, ANoteIsLookedAtForTheFirstTimeOnce) {
  struct FirstLook {
    std::string level, moment, zone, note, added;
  };
  for (const FirstLook& look : {
           FirstLook{"level1", "clk_dressingtable", "zz_dressingtable", "spr_dressingtable_letter",
                     "anm_dressingtable_letter"},
           FirstLook{"level3", "get_cream", "zz_gardencart", "spr_gardencart_note",
                     "anm_gardencart_note_big"},
           FirstLook{"level3", "get_tobrinsnotebook", "zz_hatch", "spr_hatch_note",
                     "anm_hatch_tobrinsnotebook"},
       }) {
    Start(look.level, look.moment);
    for (const bool is_first : {true, false}) {
      SCOPED_TRACE(look.note + (is_first ? "" : " again"));
      GoTo(look.zone);
      ASSERT_TRUE(scene()[look.note].input);
      PressAt(MiddleOf(look.note));
      Run(0.2);
      // The first look adds its object later, so after 0.2 seconds it is still unseen. At the
      // second look it is there from the beginning.
      EXPECT_EQ(scene()[look.added].alp, is_first ? 0 : 1);
      Run(4);
      EXPECT_EQ(scene()[look.added].alp, 1);
      // Without a moment to start from, the level goes on from what was saved while the note was
      // open.
      Start(look.level);
    }
  }
}
