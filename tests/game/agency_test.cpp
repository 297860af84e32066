// Chapter 1 as far as it is told.
#include "rules/collection.h"
#include "story_test.h"

// Plays scenes of the first chapter through presses, drags and pointer moves, and then looks at
// the objects of the scene, the things carried and the events done. Each test starts "level1" at a
// named event, so none depends on another. Time passes only where a test lets it, which is why the
// length of a Run is often part of what is tested. ShownName serves the tests about the small name
// shown at the pointer.
class AgencyTest : public StoryTest {
 protected:
  std::string ShownName() {
    // The text object is read only while the popup is visible, so an empty result means that no
    // name is seen, whatever text was set before.
    return scene()["obj_int_popup_impl"].visible ? scene()["txt_int_popup"].text : std::string();
  }
};

TEST_F(AgencyTest, WhatAUseUncoversIsSeenFromTheRoom) {
  Start("level1", "get_gloves");
  // No zone is opened before this, so the picture has to be right in the room itself.
  EXPECT_EQ(scene()["spr_frontarea_car_gloves"].alp, 1);
}

TEST_F(AgencyTest, WhatLiesTogetherIsTakenTogether) {
  Start("level1", "get_glasscutter");
  GoTo("zz_correspondence");
  // One press takes both things and opens the note; a press on the enlarged note closes it again.
  Press("spr_correspondence_note");
  EXPECT_TRUE(Carries("decorativehandle"));
  EXPECT_TRUE(Carries("glasscutter"));
  EXPECT_FALSE(Get<Notes>().NoteIsClose());
  EXPECT_EQ(ShownName(), "") << "would cover what is read";
  Press("spr_correspondence_note_big");
  EXPECT_TRUE(Get<Notes>().NoteIsClose());
}

TEST_F(AgencyTest, TheNameBesideThePointerGoesWhenAWindowOpens) {
  Start("level1", "get_glasscutter");
  app->platform.input().Move(MiddleOf("gzz_agency_desktop"));
  // The name needs time to appear. Without this second the last check would hold even if the
  // window left the name standing.
  Run(1);
  EXPECT_EQ(ShownName(), "zz_desktop");
  Escape();
  // Looked at without another Run, since the name has to go at once and not at some later step.
  EXPECT_EQ(ShownName(), "") << "no time passes there";
}

TEST_F(AgencyTest, TheControlsAroundTheBarTellWhatTheyAreFor) {
  config["edition.collector"] = "true";
  Start("level1", "get_glasscutter");
  for (const auto& [control, told] : {std::pair{"obj_int_button_task", "str_dialog_task_header_current_task"},
                                      std::pair{"obj_int_button_lock", "str_int_button_lock_stays"},
                                      std::pair{"obj_int_inventory_cat", "str_int_inventory_cat"},
                                      std::pair{"obj_int_button_hint_button", "str_int_button_hint"},
                                      std::pair{"obj_int_button_menu", "str_int_button_menu"}}) {
    app->platform.input().Move(MiddleOf(control));
    Run(1);
    EXPECT_EQ(ShownName(), told) << control;
    // The popup holds a key and not the words, so a key without an entry in the strings would pass
    // the check above.
    EXPECT_TRUE(app->platform.strings.Has(told)) << told;
  }
  Press("obj_int_button_lock");
  EXPECT_EQ(ShownName(), "") << "who presses it knows its name";
  // The pointer has to leave the lock and come back before the name is shown again. It now has the
  // other key, since the press changed what the lock does.
  app->platform.input().Move({500, 300});
  app->platform.input().Move(MiddleOf("obj_int_button_lock"));
  Run(1);
  EXPECT_EQ(ShownName(), "str_int_button_lock_hides");
  Press("obj_int_button_lock");

  // One thing and two pieces, which come back below as the "1" and the "2" among the counts.
  app->zt_global.collection = {Collection::ThingEvent("1_1"), Collection::PieceEvent(3),
                               Collection::PieceEvent(7)};
  Press("obj_int_inventory_cat");
  EXPECT_EQ(ShownName(), "str_int_inventory_cat_tells");
  // Four texts for five places: the fifth stays empty and is compared, too.
  const std::array<std::string, 5> counts = {"1", "12", "2", "23"};
  EXPECT_EQ(scene()["txt_int_popup"].param, counts);
}

TEST_F(AgencyTest, AfterTheGhostsStoryTheMapIsOfferedAgainAndAMedalWaitsForTheTalk) {
  config["edition.collector"] = "true";
  Start("level1", "win_hoghost");
  // A reference, as is the notice below, so the later checks see the object as it is by then and
  // not as it was here.
  const Object& map = scene()["obj_int_button_map_impl"];
  EXPECT_FALSE(map.input);
  FindAll();
  Run(4);
  EXPECT_EQ(Get<Interface>().GetIntShown(), "int_dialog_character");
  const Object& notice = scene()["int_achievements_impl"];
  // Both halves must be false: a medal is waiting to be told, and its notice isn't seen yet.
  EXPECT_FALSE(app->zt_global.untold.empty() || notice.visible);
  WaitUntilFree();
  Run(1);
  EXPECT_FALSE(notice.visible);  // what she says is read first
  // So the notice comes between one and six seconds after the talk.
  Run(5);
  EXPECT_TRUE(notice.visible);
  EXPECT_EQ(Room(), "agency");
  EXPECT_TRUE(map.input);
}

TEST_F(AgencyTest, AfterAFilmTheRoomBehindAnOpenZoneIsSeenAgain) {
  Start("level1", "see_breaking");
  Press("gzz_agency_cardindex");
  Run(2);
  // The room is black during the film, while the zone has already been opened over it.
  EXPECT_EQ(scene()["rm_agency"].color_r, 0);
  // Ends the film but not the zone: both the open zone and the full colour of the room behind it
  // are checked.
  Escape();
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_cardindex");
  EXPECT_EQ(scene()["rm_agency"].color_r, 1);
}

TEST_F(AgencyTest, TheBackKeyLeavesTheNoteAndThenItsZone) {
  const auto go_back = [this] { Escape(); };
  Start("level1", "get_glasscutter");
  GoTo("zz_correspondence");
  Press("spr_correspondence_note");
  go_back();
  EXPECT_TRUE(Get<Notes>().NoteIsClose());
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_correspondence");
  go_back();
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "");
  // With note and zone closed there is nothing left to leave, and the player stays in the room.
  go_back();
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_agency");
}

TEST_F(AgencyTest, WhatLiesUnderThePointerTellsItsName) {
  Start("level1", "use_decorativehandle");
  Input& input = app->platform.input();
  input.Move(MiddleOf("gzz_agency_desktop"));
  // Too short for the name of the gate. The wait begins anew at the next object: after 0.3 seconds
  // there is still no name, after 0.6 there is.
  Run(0.2);
  input.Move(MiddleOf("inv_glasscutter"));
  Run(0.3);
  EXPECT_EQ(ShownName(), "") << "not while the pointer only passes";
  Run(0.3);
  EXPECT_EQ(ShownName(), "inv_glasscutter");
  input.Move({5, 5});
  Run(0.3);
  EXPECT_EQ(ShownName(), "");
}

TEST_F(AgencyTest, TheLastPieceHasANameOfItsOwn) {
  Start("level1", "get_star44");
  GoTo("zz_pictures");
  app->platform.input().Move(MiddleOf("spr_pictures_star44"));
  Run(0.6);
  // The piece in the picture is named with "_piece" at the end, unlike a thing such as
  // "inv_glasscutter", which goes by its plain name.
  EXPECT_EQ(ShownName(), "inv_star44_piece");
}

TEST_F(AgencyTest, ADropOnAGateOpensItsZone) {
  Start("level1", "use_decorativehandle");
  EXPECT_TRUE(Carries("decorativehandle"));
  // Dropped on the way into the zone and not on the place of use, so the thing is kept and its
  // event stays undone.
  Drag("inv_decorativehandle", "gzz_agency_desktop");
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_desktop");
  EXPECT_TRUE(Carries("decorativehandle"));
  EXPECT_FALSE(Done("use_decorativehandle"));
}

TEST_F(AgencyTest, WhatDoesNotHoldYetFallsOffAndComesBack) {
  Start("level1", "use_glue");
  GoTo("zz_dollhouse");
  // Two rounds: the empty text tries the piece without glue, and the second glues first. So *glued
  // is zero in the first round, where the piece must come back, and not in the second, where it
  // must stay.
  for (const char* glued : {"", "glue"}) {
    if (*glued) {
      Scroll("inv_glue");
      Drag("inv_glue", "obj_dollhouse_use_glue");
      WaitUntilFree();
    }
    Scroll("inv_carvedpiece");
    Drag("inv_carvedpiece", "obj_dollhouse_use_carvedpiece");
    WaitUntilFree();
    EXPECT_EQ(Carries("carvedpiece"), !*glued);
    EXPECT_EQ(Done("use_carvedpiece"), *glued != 0);
  }
}

TEST_F(AgencyTest, ThePianolaIsHeardFromTheFirstKeyOn) {
  Start("level1", "use_keyshammers");
  GoTo("zz_pianola");
  // Has to come before the drag, or the first start of the music would be missed.
  Listen();
  const auto times = [&] {
    // Counts the starts of this one sound, so a second start would show as 2 even if the music
    // seemed to go on.
    return std::ranges::count(heard.sounds, "mus_env assets/audio/level1/aud_piano_playing_zz_env");
  };
  Drag("inv_keyshammers", "obj_pianola_use_keyshammers");
  Run(3);
  EXPECT_FALSE(Done("use_keyshammers")) << "its cap is still shut";
  EXPECT_EQ(times(), 1);
  WaitUntilFree();
  EXPECT_TRUE(Done("use_keyshammers"));
  EXPECT_EQ(times(), 1) << "it goes on";
  GoTo("");
  Run(1);
  // The whole set is compared: the music of the zone must have stopped when that of the room
  // began.
  EXPECT_EQ(heard.music, std::set<std::string>{"assets/audio/level1/aud_piano_playing_rm_env"})
      << "farther away";
}
