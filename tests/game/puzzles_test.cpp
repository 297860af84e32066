// The puzzles of chapter 1, played by pressing and dragging.
#include "rules/minigames.h"
#include "story_test.h"

// Plays puzzles as a player would, by pressing and dragging pieces, then reads the outcome from
// the progress record, the scene and the current room. Start with a level and an event puts the
// player at that point of the story; Start without an event takes the game up again, so whatever
// is checked after it must have been kept. Moves and room changes take time, which is why Run or
// WaitUntilFree often stands between a move and its check. The tests on StoryTest carry the same
// steps into other levels.
class PuzzlesTest : public StoryTest {
 protected:
  // In field units from where it is.
  void DragBy(const std::string& name, Point way) {
    Input& input = app->platform.input();
    // The whole drag is reckoned from the place before the press, so the piece's own movement does
    // not add to the way.
    const Point from = MiddleOf(name);
    input.Press(from);
    input.Move({from.x + way.x, from.y + way.y});
    Run(0.1);
    input.Release({from.x + way.x, from.y + way.y});
    Run(0.5);
  }

  // The buttons reach the place that is shown.
  nlohmann::json Board(const std::string& puzzle, const char* field) {
    // A field that is absent from the state object gives null, so the comparison in the test fails
    // instead of the lookup throwing.
    return Get<Progress>().RecordOf("win_" + puzzle).state.value(field, nlohmann::json());
  }
};

TEST_F(PuzzlesTest, EscapeLeavesWhatFillsTheScreenAndOpensTheOptionsWhereNothingIsToBeLeft) {
  for (const auto& [event, place, led_to] : {std::tuple{"win_mggripsack", "mg_mggripsack", "rm_frontarea"},
                                             {"win_hodecoration", "ho_hodecoration", "rm_frontarea"},
                                             {"win_hoghost", "ho_hoghost", "ho_hoghost"}}) {
    SCOPED_TRACE(event);
    Start("level1", event);
    ASSERT_EQ(Get<Rooms>().GetCurrent(), place);
    Escape(1.5);
    EXPECT_EQ(Get<Rooms>().GetCurrent(), led_to);
    // Both are plain character pointers here, and a bare == would compare addresses; making one a
    // std::string compares the text. Where the two are equal, Escape leaves nothing and the
    // options window must show instead.
    const bool stays = std::string(place) == led_to;
    EXPECT_EQ(Get<Interface>().GetIntShown(), stays ? "int_window" : "");
  }
}

TEST_F(PuzzlesTest, TheSafeOpensOnlyToItsCode) {
  Start("level1", "win_cardindex1");
  GoTo("zz_cardindex");
  for (int button : {2, 1, 5}) Press("spr_cardindex_button" + std::to_string(button));
  Run(1);
  EXPECT_EQ(scene()["spr_cardindex_button1"].alp, 0) << "the wrong order goes dark again";
  EXPECT_FALSE(Get<int_lock>().IsLocked());
  Press("spr_cardindex_button1");

  // Button 1 was pressed just before, so it comes back lit and the hint already points at button
  // 2. Pressing 1 once more below does not spoil the order.
  Start();
  GoTo("zz_cardindex");
  EXPECT_EQ(scene()["spr_cardindex_button1"].alp, 1);
  EXPECT_EQ(Get<Hints>().hint["win_cardindex1"].clk_place, "spr_cardindex_button2");
  for (int button : {1, 2, 5}) Press("spr_cardindex_button" + std::to_string(button));
  WaitUntilFree();
  EXPECT_TRUE(Done("win_cardindex1"));
  Press("spr_cardindex_keycard");
  EXPECT_TRUE(Carries("keycard"));
}

TEST_F(PuzzlesTest, TheRopesAreUntangledByDraggingTheirKnots) {
  const std::string knot = "spr_cardindex_mmg_knot3";
  Start("level1", "win_cardindex");
  GoTo("zz_cardindex");
  const nlohmann::json start = Board("cardindex", "pos");
  DragBy(knot, {120, 0});
  EXPECT_EQ(Board("cardindex", "pos"), start) << "off the paper";
  EXPECT_EQ(scene()[knot].pos_x, 118);
  DragBy(knot, {10, 10});
  const nlohmann::json moved = Board("cardindex", "pos");
  EXPECT_NE(moved, start);
  EXPECT_EQ(SavedTable()["progress"]["std"]["events"]["win_cardindex"]["state"]["pos"], moved)
      << "though the computer may fail";

  Start();
  GoTo("zz_cardindex");
  EXPECT_EQ(Board("cardindex", "pos"), moved);
  // 118 + 10, from the one drag that counted; the refused drag of 120 has left no trace.
  EXPECT_EQ(scene()[knot].pos_x, 128);
  Get<Minigames>().Reset();
  EXPECT_EQ(scene()[knot].pos_x, 149);
  // The way is goal minus present place: x from 149 to -185 is -334, y from -42 to 250 is 292. It
  // holds only from where Reset has just put the knot.
  DragBy(knot, {-185 - 149, 250 + 42});  // to the corner, half over the edge
  WaitUntilFree();
  EXPECT_TRUE(Done("win_cardindex"));
  Press("spr_cardindex_address");
  EXPECT_TRUE(Done("get_address"));
}

TEST_F(PuzzlesTest, KnotsThatAreDroppedBesideThePaperAllGoBack) {
  Start("level1", "win_cardindex");
  GoTo("zz_cardindex");
  const auto knot = [](int number) { return "spr_cardindex_mmg_knot" + std::to_string(number); };
  const Point first = MiddleOf(knot(1)), second = MiddleOf(knot(2));
  Input& input = app->platform.input();
  // Nothing runs between the release of the first knot and the press on the second, so the second
  // is taken up before the first has had time to go back. The middles were noted beforehand for
  // the same reason.
  for (const Point from : {first, second}) {
    input.Press(from);
    input.Move({from.x + 600, from.y});
    Run(0.05);
    input.Release({from.x + 600, from.y});
  }
  Run(1);
  EXPECT_EQ(MiddleOf(knot(1)), first);
  EXPECT_EQ(MiddleOf(knot(2)), second);
}

TEST_F(PuzzlesTest, TheBagIsEnteredLeftTakenUpAndWon) {
  const auto slide = [this](const std::vector<int>& stones) {
    for (int stone : stones) Press("spr_mggripsack_gem" + std::to_string(stone));
  };
  Start("level1", "win_mggripsack");
  WaitUntilFree();
  ASSERT_EQ(Get<Rooms>().GetCurrent(), "mg_mggripsack") << "the player is led there";
  slide({8, 15, 1});
  EXPECT_EQ(Board("mggripsack", "position")[14], 15);
  Press("grm_mggripsack_frontarea");
  WaitUntilFree();
  ASSERT_EQ(Get<Rooms>().GetCurrent(), "rm_frontarea") << "and not led there again";

  Start();
  GoTo("mg_mggripsack");
  // These slides go on from where 8, 15, 1 left the stones, so they win only if that position
  // outlived both leaving the room and the new start. Changing the first slides means finding new
  // ones here.
  slide({14, 2, 18, 19, 10, 2, 18, 9, 11, 17, 3, 15, 2, 18, 9, 14, 1, 15, 2, 15, 1, 14, 12, 7});
  WaitUntilFree();
  ASSERT_TRUE(Done("win_mggripsack"));
  Press("spr_mggripsack_messengerpigeon");
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "mg_mggripsack");
  Press("spr_mggripsack_mechanism");
  WaitUntilFree();
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_frontarea") << "all is taken";
  EXPECT_FALSE(scene().Exists("gmg_frontarea_mggripsack"));
  EXPECT_TRUE(Carries("mechanism"));
}

TEST_F(PuzzlesTest, AMinigameThatIsWonWithoutHavingBegunLetsThePlayerGo) {
  Start("level1", "win_mggripsack");
  // Replaces the whole record: the fields not named fall back to their defaults, so the win stands
  // without any board state behind it.
  Get<Progress>().RecordOf("win_mggripsack") = {.done = 1};  // as a mended save has it
  Start();
  Press("grm_mggripsack_frontarea");
  WaitUntilFree();
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_frontarea");
}

TEST_F(PuzzlesTest, TheTilesOfTheStarAreTurnedOnTheWheelAndSet) {
  Start("level1", "win_mgstar");
  ASSERT_EQ(Get<Rooms>().GetCurrent(), "mg_mgstar");
  const auto tile = [](int stage, int item, int part) {
    return "item" + std::to_string(stage) + "_" + std::to_string(item) + "_" + std::to_string(part);
  };
  // Brings a tile to the wheel, turns it by one press per turn and sets it on its own place. The
  // number of turns also picks how the tile gets to the wheel: 1 by a drag, 2 by a press, 3 by a
  // drag of only 6 units, and 0 skips the wheel.
  const auto set = [&](const std::string& own, int turns) {
    if (turns == 1) Drag("spr_mgstar_" + own, "obj_mgstar_rotate");
    // A press lays it there, too, and so does one that slips.
    if (turns == 2) Press("spr_mgstar_" + own), Run(0.5);
    if (turns == 3) DragBy("spr_mgstar_" + own, {6, 0});
    for (int turn = 0; turn < turns; ++turn) Press("spr_mgstar_" + own);
    Drag("spr_mgstar_" + own, "obj_mgstar_use_" + own);
    EXPECT_TRUE(scene().Parent("spr_mgstar_" + own) == "obj_mgstar_use_" + own) << own;
  };
  Drag("spr_mgstar_item1_1_1", "obj_mgstar_use_item1_1_1");
  EXPECT_EQ(scene().Parent("spr_mgstar_item1_1_1"), "obj_mgstar_item1_1_1") << "it lies on its side";
  // Odd items take 1 turn for part 1 and 2 for part 2, even items 3 and 0, so the twelve tiles use
  // every branch of set.
  for (int item = 1; item <= 6; ++item) {
    set(tile(1, item, 1), item % 2 ? 1 : 3);
    set(tile(1, item, 2), item % 2 ? 2 : 0);
  }
  WaitUntilFree();
  EXPECT_EQ(Board("mgstar", "stage"), 2);
  set("item2_2_1", 0);

  Start();
  WaitUntilFree();
  EXPECT_EQ(scene().Parent("spr_mgstar_item2_2_1"), "obj_mgstar_use_item2_2_1");
  Get<Minigames>().Skip();
  WaitUntilFree();
  EXPECT_TRUE(Done("win_mgstar"));
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_hall");
}

TEST_F(PuzzlesTest, TheRingOfShellIsPutInOrderByExchanging) {
  Start("level1", "win_mgshell");
  const auto press = [this](int segment) { Press("spr_mgshell_earth_" + std::to_string(segment)); };
  press(2);
  // A second press on the same segment takes the choice back. Without that, the next press on 2
  // would not begin a new exchange.
  press(2);
  EXPECT_EQ(Board("mgshell", "loadPosition")[1], 13) << "chosen no longer";
  press(2);
  press(3);
  EXPECT_EQ(Board("mgshell", "loadPosition")[1], 7);
  Run(2);
  Get<Minigames>().Reset();
  // Each segment from 2 to 16 must hold 18 minus its number: 2 holds 16, 16 holds 2. The ring is
  // read anew for each segment because the exchange before has changed it. Segment 1 needs no turn
  // of its own, as the one value left over falls to it.
  for (int segment = 2; segment <= 16; ++segment) {
    const nlohmann::json ring = Board("mgshell", "loadPosition");
    const int right = 18 - segment;
    for (int there = 1; there <= 16; ++there)
      if (ring[there - 1] == right && there != segment) press(segment), press(there), Run(2);
  }
  WaitUntilFree();
  ASSERT_TRUE(Done("win_mgshell"));
  Press("spr_mgshell_keyshammers");
  // The first thing taken must stay taken across the new start, since taking the second is then
  // enough to lead the player out.
  Start();
  WaitUntilFree();
  Press("spr_mgshell_decorativemirror");
  WaitUntilFree();
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_rizidursoffice");
}

TEST_F(PuzzlesTest, TheDollsArePutTogether) {
  Start("level1", "win_dollhouse");
  GoTo("zz_dollhouse");
  const auto move = [this](const std::string& half, int stand) {
    Drag("spr_dollhouse_mmg_doll" + half, "obj_dollhouse_mmg_doll" + std::to_string(stand));
  };
  move("3_2", 3);
  move("1_2", 1);
  // The first entry is stand 1, and the pair 1, 2 is the half named 1_2. Parsing text avoids
  // nested braces, which nlohmann can read as another shape.
  EXPECT_EQ(Board("dollhouse", "value")[0], nlohmann::json::parse("[[1, 2]]"));

  Start();
  GoTo("zz_dollhouse");
  EXPECT_EQ(scene().Parent("spr_dollhouse_mmg_doll1_2"), "obj_dollhouse_mmg_doll1");
  move("3_2", 1);
  move("2_2", 2);
  move("2_1", 2);
  move("3_2", 3);
  move("1_1", 1);
  // Half 3_1 has not been brought to a stand yet, so the third doll is still incomplete.
  EXPECT_FALSE(Done("win_dollhouse"));
  Drag("spr_dollhouse_mmg_doll1_1", "spr_dollhouse_mmg_doll3_1");
  EXPECT_EQ(scene().Parent("spr_dollhouse_mmg_doll1_1"), "obj_dollhouse_mmg_doll1_free")
      << "on its shelf again";
  move("1_1", 1);
  move("3_1", 3);
  WaitUntilFree();
  EXPECT_TRUE(Done("win_dollhouse"));
}

TEST_F(StoryTest, AMinigameOpensOnce) {
  Start("level1", "use_star44");
  GoTo("zz_corridordoor");
  // Listening starts just before the drag, so the count covers the opening alone; a minigame
  // opened twice would start its music twice.
  Listen();
  Drag("inv_star44", "obj_corridordoor_use_star44");
  WaitUntilFree();
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "mg_mgstar");
  const auto is_music = [](const std::string& sound) { return sound.ends_with("aud_mg_mus"); };
  EXPECT_EQ(std::ranges::count_if(heard.sounds, is_music), 1);
}

TEST_F(StoryTest, AMinigameHasItsOwnMusicAlsoBesideAPianola) {
  Start("level1", "mg_mgshell");
  Listen();
  // Started a second time on the same app, now that Listen is in place, so the music is heard from
  // its beginning. The set must match exactly, so a pianola's tune beside it would fail the test.
  app->Start("level1", "mg_mgshell");
  Run(3);
  EXPECT_EQ(heard.music, std::set<std::string>{"assets/audio/aud_mg_mus"});
}

TEST_F(StoryTest, AMoveCountsThoughTheGameIsClosedBeforeItIsSeen) {
  // The value expected after the move is json, so one table can hold a flag, a number, a text or a
  // list. A piece in chosen is pressed first where the move needs one: whiteknight1, then
  // step_2_3, gives cur_pos 2_3.
  struct Case {
    std::string level, puzzle, zone, chosen, pressed, field;
    nlohmann::json after;
  };
  const Case cases[] = {
      {"level2", "mgmedicinebox", "", "", "spr_mgmedicinebox_paper_1_chose", "paper", true},
      {"level3", "berth", "zz_berth", "", "obj_berth_mmg_cell1_1", "click_count", 5},
      {"level3", "mgotherside", "", "spr_mgotherside_item_6", "spr_mgotherside_item_1", "/left/0", 1},
      {"levelext", "mgchess", "", "spr_mgchess_whiteknight1", "spr_mgchess_step_2_3", "cur_pos", "2_3"},
      {"levelext", "mgfight", "", "", "obj_mgfight_rotate", "pos", {3, 1, 2}}};
  for (const Case& tried : cases) {
    Start(tried.level, "win_" + tried.puzzle);
    GoTo(tried.zone);
    if (!tried.chosen.empty()) Press(tried.chosen);
    PressAt(MiddleOf(tried.pressed));
    // Follows the press with no Run between, so the move must be recorded at once and not when its
    // animation ends.
    Start(tried.level);
    const nlohmann::json& board = Get<Progress>().RecordOf("win_" + tried.puzzle).state;
    // Plain names become JSON pointers, paper turning into /paper, while /left/0 stays as it is
    // and reaches the first element of left.
    const std::string field = (tried.field[0] == '/' ? "" : "/") + tried.field;
    EXPECT_EQ(board.value(nlohmann::json::json_pointer(field), nlohmann::json()), tried.after)
        << tried.puzzle;
  }
}

TEST_F(StoryTest, WhatIsSkippedIsWonThoughTheGameIsClosedAtOnce) {
  Start("level1", "win_mggripsack");
  Get<Minigames>().Skip();
  // Asked straight after Skip, with no time run, so the win may not wait for the closing
  // animation. The new start must then still offer the mechanism to be taken.
  EXPECT_TRUE(Done("win_mggripsack"));
  Start();
  Press("spr_mggripsack_mechanism");
  EXPECT_TRUE(Carries("mechanism"));

  Start("level2", "win_sideboard");
  GoTo("zz_sideboard");
  Press("spr_sideboard_photo");
  ASSERT_FALSE(Get<Notes>().NoteIsClose());
  Get<Minigames>().Skip();
  // The note gets time to close; it was opened from the puzzle and must not outlast the skip.
  Run(0.5);
  EXPECT_TRUE(Get<Notes>().NoteIsClose()) << "it would cover what is seen now";
}

TEST_F(StoryTest, WhatLiesRightShowsItAsLongAsItDoes) {
  Start("level2", "win_mgorder");
  const auto is_marked = [this](int gear) {
    return scene()["spr_mgorder_gear" + std::to_string(gear) + "_home"].alp == 1;
  };
  Press("spr_mgorder_gear2");
  Press("spr_mgorder_gear5");  // upright, and now on its place
  EXPECT_TRUE(is_marked(5));
  EXPECT_FALSE(is_marked(2));
  // The mark has to be rebuilt from the kept board, as nothing is pressed after this start. Reset
  // then moves the gear off its place, and the mark must go with it.
  Start("level2");
  Run(1);
  EXPECT_TRUE(is_marked(5));
  Press("obj_int_button_reset_impl");
  EXPECT_FALSE(is_marked(5));
}
