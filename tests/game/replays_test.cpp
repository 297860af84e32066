// Scenes, minigames and rooms are played again from the extras.
#include "interface/int_button_skip.h"
#include "levels/menu/chapter_places.h"
#include "rules/collection.h"
#include "shared/profile.h"
#include "story_test.h"

class ReplaysTest : public StoryTest {
 protected:
  // The story is brought to a point in its middle first, and the copy is taken last, so that it
  // holds what TearDown must find again.
  void SetUp() override {
    config["edition.collector"] = "true";
    Start("level1", "use_poker");
    app->zt_global.secretunlock = true;
    story_ = Story();
  }

  // The story must stand as it was left, whatever is played beside it.
  void TearDown() override { EXPECT_EQ(Story(), story_); }
  // This covers the progress of the main story alone. What replays store elsewhere may change
  // without failing the comparison.
  nlohmann::json Story() { return ToJson(app->zt_global)["progress"]["std"]; }

  // Goes through the menu as a player would, which also leaves whatever was being played. A failed
  // ASSERT returns from this function but not from the test that called it.
  void Enter(const std::string& room) {
    Start("menu", "game");
    Press("menu_but_extra");
    Press("btn_extra_" + room);
    ASSERT_EQ(Place(), "rm_" + room);
  }
  std::string Place() { return Get<Rooms>().GetCurrent(); }
  bool IsMarked() { return scene()["spr_mysteryroom_won"].visible; }

 private:
  nlohmann::json story_;
};

TEST_F(ReplaysTest, EachMinigameIsPlayedToItsEndAnyNumberOfTimes) {
  Enter("mysteryroom");
  for (const char* minigame : {"mg_mggripsack", "mg_mgstar", "mg_mgshell"}) {
    SCOPED_TRACE(minigame);
    EXPECT_FALSE(IsMarked());
    // The second time begins with the minigame already won, which must neither keep it from
    // starting nor take the mark away.
    for (int times = 0; times < 2; ++times) {
      Press("obj_mysteryroom_button_play");
      WaitUntilFree();
      ASSERT_EQ(Place(), minigame);
      // A skip may finish one part of a minigame and not the whole, so it is pressed up to three
      // times, until the room has changed. Reload(0) makes the button ready without waiting.
      for (int part = 0; part < 3 && Place() == minigame; ++part) {
        Get<int_button_skip>().Reload(0);
        Press("obj_int_button_skip_button");
        WaitUntilFree();
      }
      ASSERT_EQ(Place(), "rm_mysteryroom");
      EXPECT_TRUE(IsMarked());
    }
    Press("obj_mysteryroom_button_arrow_right");
  }
  EXPECT_TRUE(app->zt_global.feats.minigames.empty());
}

TEST_F(ReplaysTest, WhatIsWonAgainCountsForNoAchievement) {
  Start("level1", "mg_mggripsack");
  // The minigame is solved stone by stone and not skipped, so that it is a real and quick win that
  // still must not count.
  for (int stone :
       {8, 15, 1, 14, 2, 18, 19, 10, 2, 18, 9, 11, 17, 3, 15, 2, 18, 9, 14, 1, 15, 2, 15, 1, 14, 12, 7})
    Press("spr_mggripsack_gem" + std::to_string(stone));
  Run(5);
  EXPECT_TRUE(Done("win_mggripsack"));
  EXPECT_EQ(app->zt_global.feats.quick_minigames, 0);
  EXPECT_TRUE(app->zt_global.feats.minigames.empty());
}

TEST_F(ReplaysTest, AllThatTheLanternShowsCanBePlayed) {
  Enter("mysteryroom");
  std::set<std::string> played;
  for (const std::string kind : {"mg", "ho"}) {
    Press("obj_mysteryroom_button_" + kind);
    for (int slide = 0; slide < 13; ++slide, Press("obj_mysteryroom_button_arrow_right")) {
      const std::string shown = scene()["txt_mysteryroom_name"].text;
      SCOPED_TRACE(shown);
      Press("spr_mysteryroom_screen");
      EXPECT_EQ(Place(), shown);
      played.insert(shown);
      WaitUntilFree();
      Escape(1.5);
      ASSERT_EQ(Place(), "rm_mysteryroom");
    }
  }
  // Two lists of thirteen make 26. As a set keeps no duplicates, this also proves that no slide
  // leads to the same place as another.
  EXPECT_EQ(played.size(), 26);
  EXPECT_EQ(app->zt_global.Played().common.chapter, "level1") << "the guide is still that of the story";
}

TEST_F(ReplaysTest, ASceneGoesOnAsItWasLeftAndBeginsAnewOnceItIsWon) {
  Enter("mysteryroom");
  Press("obj_mysteryroom_button_ho");
  for (const char* searched : {"ho_hoghost", "ho_hodecoration", "ho_howeapon"}) {
    SCOPED_TRACE(searched);
    const std::string own = GetObjectName(searched);
    Press("obj_mysteryroom_button_play");
    WaitUntilFree();
    ASSERT_EQ(Place(), searched);
    // The first steps in a scene may find nothing that counts, so up to five are tried until
    // something is found. The comma keeps both calls in the loop.
    for (int steps = 0; steps < 5 && Get<Searches>().Found(own).empty(); ++steps) FindNext(), WaitUntilFree();
    const std::set<std::string> found = Get<Searches>().Found(own);
    EXPECT_FALSE(found.empty());
    Escape(1.5);
    ASSERT_EQ(Place(), "rm_mysteryroom");
    EXPECT_FALSE(IsMarked());

    Press("obj_mysteryroom_button_play");
    WaitUntilFree();
    EXPECT_EQ(Get<Searches>().Found(own), found);
    FindAll();
    WaitUntilFree();
    ASSERT_EQ(Place(), "rm_mysteryroom");
    EXPECT_TRUE(IsMarked());

    // The scene was won, so this start must be empty, while leaving it unfinished must not take
    // away the mark.
    Press("obj_mysteryroom_button_play");
    WaitUntilFree();
    EXPECT_TRUE(Get<Searches>().Found(own).empty());
    Press("obj_int_button_back");
    Run(1);
    ASSERT_EQ(Place(), "rm_mysteryroom");
    EXPECT_TRUE(IsMarked());
    Press("obj_mysteryroom_button_arrow_right");
  }
}

TEST_F(ReplaysTest, OnePressLeavesAlsoWithALoosePieceInTheHand) {
  Enter("mysteryroom");
  Get<Levels>().LevelSwitch("level1", "ho_howeapon");
  WaitUntilFree();
  Press("spr_howeapon_obj_1_1");
  ASSERT_EQ(app->platform.input().Dragged(), "spr_howeapon_obj_1_1");
  Press("obj_int_button_back");
  Run(1);
  EXPECT_EQ(Place(), "rm_mysteryroom");
}

TEST_F(ReplaysTest, ThePhotographsShowThePlacesAsAVisitFindsThem) {
  Enter("expedition");
  for (const char* place : {"1", "3"}) {
    SCOPED_TRACE(place);
    const std::string slot = std::string("expedition_location") + place;
    // The picture's name leads to the moment at which it was taken, with the place and the game of
    // that time. The visit that follows is compared with it thing by thing.
    const Moment photograph = app->platform.take_to(scene()["spr_" + slot + "_back"].res);
    Press("obj_" + slot);
    WaitUntilFree();
    EXPECT_EQ(photograph.place, Place());
    for (const std::string& thing : scene().Children(Place()))
      EXPECT_EQ(photograph.game->scene()[thing].visible, scene()[thing].visible) << thing;
    Enter("expedition");
  }
}

TEST_F(ReplaysTest, WhatWasOverlookedIsTakenOnAVisitAndKept) {
  Enter("expedition");
  for (int place = 0; place < 6; ++place) {
    SCOPED_TRACE(place);
    // Six places on pages of four give the slots 1, 2, 3, 4, 1, 2. The page is turned after the
    // fourth.
    const std::string slot = "expedition_location" + std::to_string(place % 4 + 1);
    const std::string photograph = scene()["spr_" + slot + "_back"].res;
    Press("obj_" + slot);
    WaitUntilFree();
    const std::string visited = Place();
    ASSERT_NE(visited, "rm_expedition");
    const int had = Collection::Pieces(app->zt_global);
    // The rows are copied because the loop plays the game while it goes through them, and a change
    // to the list would break the iteration.
    for (const ProgressRow& row : std::vector(app->game.progress_names_room)) {
      if (row.place != visited) continue;
      if (!row.event.starts_with("get_collect")) {
        EXPECT_TRUE(Done(row.event)) << row.event;
        continue;
      }
      EXPECT_FALSE(Done(row.event));
      const std::string ending = row.event.starts_with("get_collect2") ? "_collect2" : "_collect";
      // The empty name stands for the room itself, and the zones follow. A gate gzz_cellar_barrel
      // in the room cellar loses its first part and becomes zz_barrel, whose find would be
      // spr_barrel_collect.
      std::vector<std::string> views = {""};
      for (const std::string& gate : scene().Children("obj_" + Room() + "_gates"))
        if (gate.starts_with("gzz_")) views.push_back("zz_" + gate.substr(("gzz_" + Room() + "_").size()));
      for (const std::string& zone : views) {
        const std::string find = "spr_" + (zone.empty() ? Room() : GetObjectName(zone)) + ending;
        if (!scene().Exists(find) || Done(row.event)) continue;
        GoTo(zone);
        Press(find);
        WaitUntilFree();
      }
      EXPECT_TRUE(Done(row.event)) << row.event;
      GoTo("");
    }
    EXPECT_EQ(Collection::Pieces(app->zt_global), had + 1);
    Get<Travel>().GotoRoom("rm_collectibles", false);  // as its notice does
    Run(1.5);
    EXPECT_EQ(Place(), "rm_collectibles");
    Escape(1.5);
    EXPECT_EQ(Place(), visited);
    // The places are left in turn by Escape and by the button, as both ways must keep what was
    // taken.
    if (place % 2)
      Press("obj_int_button_back");
    else
      Escape(1.5);
    Run(1);
    ASSERT_EQ(Place(), "rm_expedition");
    EXPECT_LT(scene()["spr_" + slot + "_collectibles2_icon"].color_r, 1);
    EXPECT_NE(scene()["spr_" + slot + "_back"].res, photograph) << "it still shows what was taken";
    if (place == 3) Press("obj_expedition_button_arrow_right");
  }
  // The game is closed and thrown away, so the six pieces can come from nothing but what was
  // saved.
  app->Close();
  app.reset();
  Start("menu", "game");
  EXPECT_EQ(Collection::Pieces(app->zt_global), 6);
}

TEST_F(ReplaysTest, OnAVisitNothingIsMissingAndNoDoorCallsThePlayer) {
  for (const ChapterPlace& visited : PlacesOfChapters(*app->hub, "rm")) {
    SCOPED_TRACE(visited.name);
    Start(visited.chapter, visited.name);
    ASSERT_EQ(Place(), visited.name);
    std::vector<std::string> things = scene().Children(visited.name);
    for (const std::string& gate : scene().Children("obj_" + Room() + "_gates")) {
      // Gates into zones remain on a visit, but those to other rooms, which begin with grm_, must
      // be gone.
      EXPECT_TRUE(gate.starts_with("gzz_")) << gate;
      const std::string zone = "zz_" + gate.substr(("gzz_" + Room() + "_").size());
      GoTo(zone);
      const std::vector<std::string> there = scene().Children(zone);
      things.insert(things.end(), there.begin(), there.end());
    }
    // Names such as obj_cellar_use_oil belong to places that wait for an item. On a visit none may
    // be left, in the room or in its zones.
    for (const std::string& thing : things)
      EXPECT_FALSE(thing.starts_with("obj_") && thing.find("_use_") != thing.npos) << thing;
  }
}
