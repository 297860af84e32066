// Things that are put together: from pieces in the bar, or in a close-up of their own.
#include "content/chapter.h"
#include "content/room_module.h"
#include "heard.h"
#include "platform/scene_file.h"
#include "story_test.h"

namespace {

// Where everything lies at hand that chapter 1 puts together later than its first rooms.
class rm_workshop : public RoomModule {
  using RoomModule::RoomModule;

  void Describe() override {
    for (const std::string room : {"rm_hall", "rm_rizidursoffice", "rm_guestroom"})
      LoadScene(scene, "assets/levels/level1/" + room + "/" + room);
    zone({.name = "bench"});
    zone({.name = "shelf"});
    for (const Name& item : Names{"ipbrokenladder", "boards", "nails", "hammer", "ipturtle", "grayelephant"})
      take({.item = item, .zone = "bench"});
    for (const Name& item : Names{"whiteelephant", "earthmodel", "ipdoll", "smalldress", "windingkey"})
      take({.item = item, .zone = "shelf"});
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

}  // namespace

template struct Registered<rm_workshop, "rm_workshop">;
template struct Registered<workshop_level, "workshop_level">;

class CompositeItemsTest : public StoryTest {
 protected:
  bool IsOpen(const std::string& item) {
    return Get<CompositeItems>().GetCurrentInv() == "deploy_inv_" + item;
  }
  bool IsLit(const std::string& item) { return scene()["inv_" + item + "_plus_add"].visible; }
};

TEST_F(CompositeItemsTest, AllCanBePutTogetherAndLeftAtAnyMoment) {
  PlayThrough("workshop_level");
  for (const char* made : {"woodenladder", "flatworld", "automaticdoll"}) EXPECT_TRUE(Carries(made)) << made;
  for (const char* used : {"ipbrokenladder", "ipturtle", "ipdoll"}) EXPECT_FALSE(Carries(used)) << used;
}

TEST_F(CompositeItemsTest, APressOpensItAndADragDoesNot) {
  Start("workshop_level", "use_windingkey");
  Drag("inv_ipdoll", "rm_workshop");
  EXPECT_FALSE(IsOpen("ipdoll")) << "it was tried somewhere";
  Input& input = app->platform.input();
  const Point at = MiddleOf("inv_ipdoll");
  input.Press(at);
  input.Move({at.x + 9, at.y});  // in haste
  input.Release({at.x + 9, at.y});
  Run(1);
  EXPECT_TRUE(IsOpen("ipdoll"));
}

TEST_F(CompositeItemsTest, ItIsHeardLikeAZone) {
  Start("workshop_level", "use_windingkey");
  Heard heard;
  app->platform.sounds.SetOutput(&heard);
  OpenItem("inv_ipdoll");
  app->platform.messages.Send("Event_Android_BackPressed");
  Run(1);
  EXPECT_EQ(heard.sounds, (std::vector<std::string>{"sfx assets/audio/aud_zoom_in_zz",
                                                    "sfx assets/audio/aud_zoom_out_zz"}));
  app->platform.sounds.SetOutput(nullptr);
}

TEST_F(CompositeItemsTest, ClosingTakesWhatIsFinished) {
  Start("workshop_level", "use_windingkey");
  EXPECT_TRUE(IsLit("ipdoll"));
  OpenItem("inv_ipdoll");
  Scroll("inv_windingkey");
  Drag("inv_windingkey", "obj_ipdoll_use_windingkey");
  Run(4);
  EXPECT_TRUE(IsOpen("ipdoll"));
  EXPECT_FALSE(Done("get_automaticdoll"));
  app->platform.messages.Send("Event_Android_BackPressed");
  Run(1);
  EXPECT_TRUE(Carries("automaticdoll"));
  EXPECT_FALSE(Carries("ipdoll"));
  EXPECT_FALSE(IsOpen("ipdoll"));
}

TEST_F(CompositeItemsTest, TheBarShowsItsPartsAndThenWhatItBecomes) {
  Start("levelext", "use_cable");
  EXPECT_TRUE(scene().Exists("spr_inv_ipleatherbelts_ashtray"));
  Start("levelext", "get_bolas");
  EXPECT_FALSE(scene().Exists("spr_inv_ipleatherbelts_ashtray"));
  EXPECT_EQ(scene()["inv_ipleatherbelts"].res, scene().pictures["inv_bolas"]);
}

TEST_F(CompositeItemsTest, APartIsRefusedUntilItsTurnAndInOtherItems) {
  Start("workshop_level", "use_grayelephant");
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
  Press("spr_workshop_star14");
  EXPECT_EQ(scene()["txt_inv_star24_count"].param[0], "1");
  Drag("inv_star24", "obj_workshop_use_star24");
  WaitUntilFree();
  EXPECT_FALSE(Done("use_star24"));
  Start("workshop_level");
  EXPECT_EQ(scene()["txt_inv_star24_count"].param[0], "1");
  Press("spr_workshop_star24");
  EXPECT_EQ(scene()["txt_inv_star24_count"].param[0], "2");
  Drag("inv_star24", "obj_workshop_use_star24");
  WaitUntilFree();
  EXPECT_TRUE(Done("use_star24"));
  EXPECT_FALSE(Carries("star24"));
}

TEST_F(CompositeItemsTest, TheFolderKeepsItsMatchesAndItsLetterUntilTheyAreWanted) {
  Start("level1", "use_letterknife");
  Drag("inv_letterknife", "inv_ipfolder");
  WaitUntilFree();
  EXPECT_TRUE(IsOpen("ipfolder") && Carries("letterknife"))
      << "what is dropped on the closed folder opens it";
  Drag("inv_letterknife", "obj_ipfolder_use_letterknife");
  WaitUntilFree();
  CloseItem();
  EXPECT_FALSE(Done("get_matches"));
  OpenItem("inv_ipfolder");
  Press("spr_ipfolder_matches");
  EXPECT_TRUE(Carries("matches"));
  EXPECT_FALSE(Carries("ipfolder"));
  Press("spr_ipfolder_note");
  EXPECT_EQ(Get<Notes>().GetOpenedNoteName(), "spr_ipfolder_note");
  const auto go_back = [this] {
    app->platform.messages.Send("Event_Android_BackPressed");
    Run(1);
  };
  go_back();
  EXPECT_TRUE(Get<Notes>().NoteIsClose());
  EXPECT_TRUE(IsOpen("ipfolder"));
  go_back();
  EXPECT_FALSE(IsOpen("ipfolder"));
}

TEST_F(CompositeItemsTest, ThePlusTellsWhetherSomethingCanBeDone) {
  Start("level1", "get_letterknife");
  EXPECT_FALSE(IsLit("ipfolder"));
  GoTo("zz_desktop");
  Press("spr_desktop_letterknife");
  EXPECT_TRUE(IsLit("ipfolder"));
}
