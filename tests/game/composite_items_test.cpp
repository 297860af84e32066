// Things that are put together: from pieces in the bar, or in the opened item.
#include "content/chapter.h"
#include "content/code_puzzle.h"
#include "content/composite_item.h"
#include "content/story_room.h"
#include "platform/scene_file.h"
#include "story_test.h"

namespace {

// Where everything lies at hand that chapter 1 puts together later than its first rooms.
class rm_workshop : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    // The room's name stands twice in the path, as folder and as file: rm_hall is read from
    // assets/levels/level1/rm_hall/rm_hall. The scenes come first, before anything is laid into
    // the zones.
    for (const std::string room : {"rm_hall", "rm_rizidursoffice", "rm_guestroom"})
      LoadScene(scene, "assets/levels/level1/" + room + "/" + room);
    // A zone's name gives both its gate and its close-up: the tests press gzz_workshop_bench and
    // go to zz_bench.
    zone({.name = "bench"});
    zone({.name = "shelf"});
    // The test of the close-up that shuts itself takes these six by name. A seventh item on the
    // bench would keep it open, and that test would wait for ever.
    for (const Name& item : Names{"ipbrokenladder", "boards", "nails", "hammer", "ipturtle", "grayelephant"})
      take({.item = item, .zone = "bench"});
    for (const Name& item : Names{"whiteelephant", "earthmodel", "ipdoll", "smalldress", "windingkey"})
      take({.item = item, .zone = "shelf"});
    // Both pieces count towards star24, and the second bears the name of the whole. The bar shows
    // inv_star24 from the first piece on, whichever it is.
    take({.item = "star14", .piece_of = "star24"});
    take({.item = "star24", .piece_of = "star24"});
    use({.item = "star24"});
  }
};

class workshop_level : public Chapter {
  using Chapter::Chapter;
  void Describe() override {
    game.room_names = {"rm_workshop", "inv_ipbrokenladder", "inv_ipturtle", "inv_ipdoll"};
  }
};

// A lock that is hard to open, and explains itself anew once it has been touched.
class Bolts : public CodePuzzle {
 public:
  // The presses have to come as 2, 1, 3. The test presses bolt 2, starts the game again and
  // presses 1 and 3, which opens the lock only if the first press was kept.
  explicit Bolts(Hub& hub) : CodePuzzle(hub, {.signs = 3, .code = {2, 1, 3}}) {}
  // This is an ending for the name of the explanation: none gives ifo_ipchest, and "begun" gives
  // ifo_ipchest_begun after the first press.
  std::string GetInfo() const override { return board_.Presses().empty() ? "" : "begun"; }
  // The log is how the test learns that the difficulty button has reached the puzzle, so this has
  // to be the last line written.
  void ChangeDifficulty(int difficulty) override { platform.Log("difficulty " + std::to_string(difficulty)); }

 private:
  bool HasDifficulty() const override { return true; }
  // The skip button then takes 100 to fill instead of 30, which the test reads from the length of
  // its animation.
  bool HasLongWait() const override { return true; }
  // The numbers are those of the code, from 1 to 3, and the names must be the ones that
  // inv_ipchest needs as props.
  std::string Sign(int bolt) const override { return "obj_ipchest_bolt" + std::to_string(bolt); }
  double Respond(int) override { return 0; }
  // Nothing is shown for a wrong code, so the puzzle gets its turn back at once.
  void Refuse(Action end) override { end(); }
};

class inv_ipchest : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    for (const char* bolt : {"obj_ipchest_bolt1", "obj_ipchest_bolt2", "obj_ipchest_bolt3"})
      props.Need(Kind::plain, bolt, "shut");
    puzzle<Bolts>({.name = "bolts", .area = "obj_ipchest_lock"});
    // The puzzle called bolts reports its end as win_bolts. The talk waits for that, and the medal
    // waits for both, so the prize can't be taken while somebody still speaks.
    story({.event = "dlg_chest", .after = {"win_bolts"}, .plays = {Talk("chest", {"selvane"})}});
    take({.item = "medal", .after = {"win_bolts", "dlg_chest"}});
  }
};

class inv_ipbasket : public CompositeItem {
  using CompositeItem::CompositeItem;

  // The things to find are spr_ipbasket_egg and spr_ipbasket_plum. When both are found, the ribbon
  // takes the place of the basket in the bar.
  void Describe() override { search({.tasks = {"egg", "plum"}, .prize = "ribbon"}); }
};

class rm_pantry : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    for (const Name& item : Names{"ipchest", "ipbasket"}) take({.item = item});
    use({.item = "medal"});
    use({.item = "ribbon"});
  }
};

class pantry_level : public Chapter {
  using Chapter::Chapter;
  void Describe() override { game.room_names = {"rm_pantry", "inv_ipchest", "inv_ipbasket"}; }
};

}  // namespace

// Nothing else names these classes as types. Each explicit instantiation brings in the members of
// Registered for one of them, so that a string such as "pantry_level" leads to it.
template struct Registered<inv_ipchest, "inv_ipchest">;
template struct Registered<inv_ipbasket, "inv_ipbasket">;
template struct Registered<rm_pantry, "rm_pantry">;
template struct Registered<pantry_level, "pantry_level">;
template struct Registered<rm_workshop, "rm_workshop">;
template struct Registered<workshop_level, "workshop_level">;

class CompositeItemsTest : public StoryTest {
 protected:
  // Takes the name without inv_, so "ipdoll" is compared with deploy_inv_ipdoll. With nothing or
  // another item open, the names differ.
  bool IsOpen(const std::string& item) {
    return Get<CompositeItems>().GetCurrentInv() == "deploy_inv_" + item;
  }
  bool IsLit(const std::string& item) { return scene()["inv_" + item + "_plus_add"].visible; }
};

TEST_F(CompositeItemsTest, AllCanBePutTogetherAndLeftAtAnyMoment) {
  PlayThrough("workshop_level");
  // The two lists run side by side: what was put together is carried, and the item it was made
  // from has left the bar.
  for (const char* made : {"woodenladder", "flatworld", "automaticdoll"}) EXPECT_TRUE(Carries(made)) << made;
  for (const char* used : {"ipbrokenladder", "ipturtle", "ipdoll"}) EXPECT_FALSE(Carries(used)) << used;
}

TEST_F(CompositeItemsTest, APressOpensItAndADragDoesNot) {
  Start("workshop_level", "use_windingkey");
  Drag("inv_ipdoll", "rm_workshop");
  EXPECT_FALSE(IsOpen("ipdoll")) << "it was tried somewhere";
  // The lock stays held as long as this handle lives. A press must then be ignored just as a drag
  // is, and the null below gives the lock back.
  int_lock::Held busy = Get<int_lock>().Hold();
  Drag("inv_ipdoll", "rm_workshop");
  Press("inv_ipdoll");
  EXPECT_FALSE(IsOpen("ipdoll")) << "it waits there to be tried";
  busy = nullptr;
  Run(1);
  Input& input = app->platform.input();
  const Point at = MiddleOf("inv_ipdoll");
  // The first round presses without moving, the second lets the pointer slip by 9 before the
  // release. That is still a press and no drag.
  for (const double slip : {0, 9}) {  // in haste
    input.Press(at);
    input.Move({at.x + slip, at.y});
    input.Release({at.x + slip, at.y});
    // The second press follows so soon that it belongs to the first. If it counted by itself, it
    // could close the item again or touch something inside it.
    Run(0.15);
    PressAt(at);
    Run(1);
    EXPECT_TRUE(IsOpen("ipdoll")) << "a double press is one";
    CloseItem();
  }
}

TEST_F(CompositeItemsTest, ItIsHeardLikeAZone) {
  Start("workshop_level", "use_windingkey");
  // Listening begins after the start, so that the sounds of entering the level stay out of the
  // list, which must match exactly.
  Listen();
  OpenItem("inv_ipdoll");
  Escape();
  EXPECT_EQ(heard.sounds, (std::vector<std::string>{"sfx assets/audio/aud_zoom_in_zz",
                                                    "sfx assets/audio/aud_zoom_out_zz"}));
}

TEST_F(CompositeItemsTest, ClosingTakesWhatIsFinished) {
  Start("workshop_level", "use_windingkey");
  EXPECT_TRUE(IsLit("ipdoll"));
  OpenItem("inv_ipdoll");
  // The bar may hold more than it shows, so the key is brought into view before it is dragged.
  Scroll("inv_windingkey");
  Drag("inv_windingkey", "obj_ipdoll_use_windingkey");
  // Time enough for the key to be put in. The doll is whole by then, but it stays open and isn't
  // taken until it is closed.
  Run(4);
  EXPECT_TRUE(IsOpen("ipdoll"));
  EXPECT_FALSE(Done("get_automaticdoll"));
  Escape();
  EXPECT_TRUE(Carries("automaticdoll"));
  EXPECT_FALSE(Carries("ipdoll"));
  EXPECT_FALSE(IsOpen("ipdoll"));
}

TEST_F(CompositeItemsTest, TheBarShowsItsPartsAndThenWhatItBecomes) {
  Start("levelext", "use_cable");
  EXPECT_TRUE(scene().Exists("spr_inv_ipleatherbelts_ashtray"));
  // At this moment all parts are in. The item keeps its old name in the scene, inv_ipleatherbelts,
  // while its picture and its popup are those of inv_bolas.
  Start("levelext", "get_bolas");
  EXPECT_FALSE(scene().Exists("spr_inv_ipleatherbelts_ashtray"));
  EXPECT_EQ(scene()["inv_ipleatherbelts"].res, scene().pictures["inv_bolas"]);
  app->platform.input().Move(MiddleOf("inv_ipleatherbelts"));
  Run(1);
  EXPECT_EQ(scene()["txt_int_popup"].text, "inv_bolas");
}

TEST_F(CompositeItemsTest, ItsTitleTellsWhatItIsNow) {
  struct Change {
    std::string level, before, item, title;
  };
  // Three sorts of title are covered: the item's own while it is unfinished, that of the finished
  // thing, and one with an ending, as in inv_ipwaxbox_lighter, for something still inside it.
  for (const Change& change :
       {Change{"level2", "use_pliers", "ipmetalhanger", "inv_ipmetalhanger"},
        Change{"level2", "get_minicable", "ipmetalhanger", "inv_minicable"},
        Change{"level2", "get_workingspotlight", "ipspotlightbody", "inv_workingspotlight"},
        Change{"level2", "get_dial", "ipwaxbox", "inv_ipwaxbox_lighter"},
        Change{"levelext", "get_cashboxlever", "ipbookstash", "inv_ipbookstash_solvent"}}) {
    Start(change.level, change.before);
    EXPECT_EQ(scene()["inv_" + change.item].title, change.title);
  }
}

TEST_F(CompositeItemsTest, APartIsTakenInTheBarWhileAnotherItemIsOpen) {
  Start("workshop_level", "use_windingkey");
  OpenItem("inv_ipturtle");
  Scroll("inv_ipdoll");
  // The key is dropped on the doll's picture in the bar, not on its place inside. The doll has to
  // open for that, in place of the turtle.
  Drag("inv_windingkey", "inv_ipdoll");
  WaitUntilFree();
  EXPECT_TRUE(IsOpen("ipdoll"));
  EXPECT_TRUE(Done("use_windingkey"));
}

TEST_F(CompositeItemsTest, TwoItemsAreTriedOnEachOtherEitherWay) {
  Start("workshop_level", "use_windingkey");
  Drag("inv_flatworld", "inv_windingkey");
  // Just the beginning of the name is compared, so any of the refusals will do.
  EXPECT_TRUE(scene()["txt_int_blackbartext"].text.starts_with("bbt_wrongapply"));
  Drag("inv_ipdoll", "inv_windingkey");
  WaitUntilFree();
  EXPECT_TRUE(Done("use_windingkey"));
}

TEST_F(CompositeItemsTest, AnOpenedItemSaysWhereverItIsPressedWhatItLacks) {
  Start("level2", "use_hacksawblade");
  // Without the blade in the bar, a press on the item has something to complain about.
  LoseItemFor("use_hacksawblade");
  OpenItem("inv_iphacksaw");
  const Point hole = MiddleOf("obj_iphacksaw_use_hacksawblade");
  // The press lands 150 below the hole, to show that the whole opened item answers and not just
  // the place where the blade belongs.
  PressAt({hole.x, hole.y + 150});
  Run(1);
  EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_iphacksaw_use_hacksawblade");
  Escape(3);
  EXPECT_FALSE(Get<int_blackbartext>().IsThere()) << "it was about what has been put away";
}

TEST_F(CompositeItemsTest, WhatACloseUpThatShutsItselfUncoversIsNotMeantYet) {
  Start("workshop_level");
  // Measured before the close-up opens, as the gate is needed at the very moment when the close-up
  // has gone.
  const Point gate = MiddleOf("gzz_workshop_bench");
  GoTo("zz_bench");
  for (const char* item : {"ipbrokenladder", "boards", "nails", "hammer", "ipturtle", "grayelephant"})
    Press("spr_bench_" + std::string(item));
  while (Get<Travel>().IsInSubRoom() || Get<Zones>().IsAnim()) Run(0.1);
  // Escape and the press come without any time between. Both were meant for the close-up, so
  // neither the menu nor the gate may answer. A second later the same Escape opens int_window.
  Escape(0);
  PressAt(gate);
  EXPECT_EQ(Get<Interface>().GetIntShown(), "");
  EXPECT_FALSE(Get<Zones>().IsAnim());
  Run(1);
  Escape(0);
  EXPECT_EQ(Get<Interface>().GetIntShown(), "int_window");
}

TEST_F(CompositeItemsTest, APartIsRefusedUntilItsTurnAndInOtherItems) {
  Start("workshop_level", "use_grayelephant");
  // The turtle is lit for the sake of the gray elephant, whose turn it is. The earth model comes
  // later and is refused although its own item is open.
  EXPECT_TRUE(IsLit("ipturtle"));
  OpenItem("inv_ipturtle");
  Scroll("inv_earthmodel");
  Drag("inv_earthmodel", "obj_ipturtle_use_earthmodel");
  Drag("inv_earthmodel", "obj_ipdoll_use_smalldress");
  WaitUntilFree();
  EXPECT_TRUE(Carries("earthmodel"));
  EXPECT_FALSE(Done("use_earthmodel"));
}

TEST_F(CompositeItemsTest, AnItemInPiecesCountsThemAndIsUsedOnlyWhenWhole) {
  Start("workshop_level");
  // Either piece may come first. This one is called star14, yet the count belongs to star24.
  Press("spr_workshop_star14");
  EXPECT_EQ(scene()["txt_inv_star24_count"].param[0], "1");
  // One piece of two is not enough, so the drag must change nothing.
  Drag("inv_star24", "obj_workshop_use_star24");
  WaitUntilFree();
  EXPECT_FALSE(Done("use_star24"));
  // The start goes on from what was saved, so the count of 1 has to come back before the second
  // piece makes it 2.
  Start("workshop_level");
  EXPECT_EQ(scene()["txt_inv_star24_count"].param[0], "1");
  Press("spr_workshop_star24");
  EXPECT_EQ(scene()["txt_inv_star24_count"].param[0], "2");
  Drag("inv_star24", "obj_workshop_use_star24");
  WaitUntilFree();
  EXPECT_TRUE(Done("use_star24"));
  EXPECT_FALSE(Carries("star24"));
}

TEST_F(CompositeItemsTest, APuzzleInAnItemIsLeftAndTakenUpAgain) {
  Start("pantry_level");
  Press("spr_pantry_ipchest");
  OpenItem("inv_ipchest");
  // Asked anew each time, since the text changes with the first press and the scene with the next
  // start.
  const auto explanation = [this] { return scene()["txt_int_infopanel_text"].text; };
  EXPECT_EQ(explanation(), "ifo_ipchest");
  EXPECT_EQ(scene()["anm_int_button_skip_reload"].length, 100) << "not 30: it is a hard one";
  Press("obj_int_button_cd");
  EXPECT_EQ(log.back(), "difficulty 0");
  Press("obj_ipchest_bolt2");
  EXPECT_EQ(explanation(), "ifo_ipchest_begun");
  CloseItem();
  WaitUntilFree();
  // The skip button belongs to the puzzle and has to vanish with it, though the puzzle isn't won.
  EXPECT_EQ(scene()["obj_int_button_skip_impl"].alp, 0);

  Start("pantry_level");
  OpenItem("inv_ipchest");
  for (const char* bolt : {"obj_ipchest_bolt1", "obj_ipchest_bolt3"}) Press(bolt);
  WaitUntilFree();
  EXPECT_TRUE(Done("win_bolts"));
  EXPECT_TRUE(Done("dlg_chest"));
  EXPECT_EQ(scene()["txt_int_dialog_character"].text, "str_ipchest_chest_1");
}

TEST_F(CompositeItemsTest, ASearchInAnItemHasItsListBesideIt) {
  Start("pantry_level");
  Press("spr_pantry_ipbasket");
  OpenItem("inv_ipbasket");
  // The list hangs under the opened item, so it comes and goes with it, and the bar stays in sight
  // beneath.
  EXPECT_EQ(scene().Parent("int_taskminipanel"), "deploy_inv_ipbasket");
  EXPECT_TRUE(scene()["int_inventory_impl"].visible);
  Press("spr_ipbasket_egg");
  // The find gets time to settle before the game is started again. After that the egg must be gone
  // and the plum alone must be enough.
  Run(2);
  Start("pantry_level");
  OpenItem("inv_ipbasket");
  EXPECT_FALSE(scene().Exists("spr_ipbasket_egg"));
  Press("spr_ipbasket_plum");
  WaitUntilFree();
  Press("obj_int_dialog_ho_button");
  WaitUntilFree();
  EXPECT_TRUE(Carries("ribbon"));
  EXPECT_FALSE(Carries("ipbasket"));
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_pantry");
}

TEST_F(CompositeItemsTest, TheFolderKeepsItsMatchesAndItsLetterUntilTheyAreWanted) {
  Start("level1", "use_letterknife");
  Drag("inv_letterknife", "inv_ipfolder");
  WaitUntilFree();
  EXPECT_TRUE(IsOpen("ipfolder") && Done("use_letterknife")) << "what belongs into the closed folder fits";
  CloseItem();
  // Unlike the doll, the folder doesn't hand over its contents when it is closed. The matches must
  // be taken by a press.
  EXPECT_FALSE(Done("get_matches"));
  OpenItem("inv_ipfolder");
  Press("spr_ipfolder_matches");
  EXPECT_TRUE(Carries("matches"));
  // With the matches gone the folder has left the bar, but it is still open, so the note in it can
  // still be read.
  EXPECT_FALSE(Carries("ipfolder"));
  Press("spr_ipfolder_note");
  EXPECT_EQ(Get<Notes>().GetOpenedNoteName(), "spr_ipfolder_note");
  const auto go_back = [this] { Escape(); };
  // The first Escape closes the note alone and the second the folder. If one closed both, the note
  // would take the item with it.
  go_back();
  EXPECT_TRUE(Get<Notes>().NoteIsClose());
  EXPECT_TRUE(IsOpen("ipfolder"));
  go_back();
  EXPECT_FALSE(IsOpen("ipfolder"));
}

TEST_F(CompositeItemsTest, ANoteInTheRoomIsPutAwayWhenAnItemIsOpened) {
  Start("level2", "use_nylonstocking");
  Press("spr_rivorusroom_threads");
  // Has to hold before the item is opened, or the last line would prove nothing.
  ASSERT_FALSE(Get<Notes>().NoteIsClose());
  Press("inv_iptornstrainer");
  EXPECT_TRUE(IsOpen("iptornstrainer"));
  EXPECT_TRUE(Get<Notes>().NoteIsClose());
}

TEST_F(CompositeItemsTest, WhatDoesntBelongIntoAClosedItemHearsSo) {
  Start("level1", "use_letterknife");
  Drag("inv_cipher", "inv_ipfolder");
  EXPECT_FALSE(IsOpen("ipfolder"));
  EXPECT_TRUE(scene()["txt_int_blackbartext"].text.starts_with("bbt_wrongapply"));
}

TEST_F(CompositeItemsTest, WhatItLacksIsTakenInTheBarThoughNobodyLookedCloserYet) {
  // The revolver hasn't been opened at this moment. Dropping the round on its picture must both
  // open it and put the round in.
  Start("levelext", "use_ammo4");
  WaitUntilFree();
  Drag("inv_ammo4", "inv_iprevolver");
  Run(3);
  EXPECT_TRUE(IsOpen("iprevolver"));
  EXPECT_TRUE(Done("use_ammo4"));
}

TEST_F(CompositeItemsTest, WhatItLacksIsTakenInTheBarAlsoWhileItIsOpen) {
  Start("levelext", "use_ammo4");
  OpenItem("inv_iprevolver");
  WaitUntilFree();
  // The item is already open here, so the drop on the bar must not close it or be lost.
  Drag("inv_ammo4", "inv_iprevolver");
  Run(3);
  EXPECT_TRUE(IsOpen("iprevolver"));
  EXPECT_TRUE(Done("use_ammo4"));
}

TEST_F(CompositeItemsTest, ThePlusTellsWhetherSomethingCanBeDone) {
  Start("level1", "get_letterknife");
  // The folder has its place for the knife, but the plus stays dark until the knife itself is in
  // the bar.
  EXPECT_FALSE(IsLit("ipfolder"));
  GoTo("zz_desktop");
  Press("spr_desktop_letterknife");
  EXPECT_TRUE(IsLit("ipfolder"));
}
