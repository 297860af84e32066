// Looking for hidden things: a scene in which some must be freed, a search in a zone, and one for pairs.
#include "content/chapter.h"
#include "content/story_room.h"
#include "interface/int_dialog_ho.h"
#include "interface/task_list.h"
#include "rules/pairs.h"
#include "story_test.h"

namespace {

// The room that leads through heap_level. The scene ho_heap comes first, its win opens the hearth,
// the hearth the dresser, and the dresser the sill and the two other scenes. The tests rely on
// this chain when they start at one of its events.
class rm_den : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    zone({.name = "hearth"});
    zone({.name = "dresser"});
    zone({.name = "sill"});
    zone({.name = "box"});
    door({.to = "ho_heap"});
    door({.to = "ho_shelf", .opened_by = {"win_dresser"}});
    door({.to = "ho_row", .opened_by = {"win_dresser"}});
    // The coin is the last of the three tasks and waits behind the brick: it can be found only
    // after the coal and the nut.
    search({.zone = "hearth",
            .after = {"win_heap"},
            .tasks = {"coal", "nut", "coin"},
            .last_appears = "anm_hearth_brick",
            .last_event = "see_brick",
            .prize = "ember",
            .room_after = {Show("spr_den_smoke")}});
    note({.name = "dresser_card", .event = "clk_dresser", .zone = "dresser", .after = {"win_hearth"}});
    // A search for pairs. The suffixes name the two sides, so the comb is spr_dresser_comb and
    // spr_dresser_comb_m. The card has to be read, which is the event clk_dresser, before it can
    // be found.
    search({.zone = "dresser",
            .after = {"win_hearth"},
            .tasks = {"comb", "pin", "card"},
            .read_first = {"card", "clk_dresser"},
            .pair = {"", "_m"},
            .prize = "glass"});
    // The hint for fly_3 leads on into the zone box: while that is open, the lid there is shown
    // instead. As the search is counted, a badge shows the finds, such as 1/3.
    search({.zone = "sill",
            .after = {"win_dresser"},
            .tasks = {"fly_1", "fly_2", "fly_3"},
            .hints = {{"fly_3", {"spr_box_lid"}, "box"}},
            .counted = true,
            .prize = "wing"});
  }
};

// Two things must be freed before they can be found: the lamp by laying both its wick and its
// shade, the bell by a press on its own spot. The win also sets the task sew.
class ho_heap : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    search({.host = "den",
            .after = {"opn_den"},
            .tasks = {"hat", "shoe", "lamp", "bell"},
            .freed = {{.task = "lamp", .pieces = {"wick", "shade"}}, {.task = "bell"}},
            .prize = "thread",
            .new_task = "sew"});
  }
};

// The things lie in the item panel and are carried back to their places. The clock isn't accepted
// until something has been done for it in the scene.
class ho_shelf : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    search({.host = "den",
            .after = {"win_dresser"},
            .tasks = {"jar", "book", "clock", "vase"},
            .freed = {{.task = "clock"}},
            .put_back = true,
            .prize = "lens"});
  }
};

// The strip shows two silhouettes at a time, and only what it shows can be found. The fourth line
// stands for two things, so there are five to find.
class ho_row : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    search({.host = "den",
            .after = {"win_dresser"},
            .tasks = {"obj_1", "obj_2", "obj_3", "obj_4"},
            .many = {{"obj_4", 2}},
            .strip = 2,
            .prize = "needle"});
  }
};

// Holds in close-ups what the other level has in scenes: something to be freed, things to be put
// back and several of one kind. The coupon won in the bin is used in the tray, so the tray can't
// be won before the bin.
class rm_garret : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    room({});
    door({.to = "ho_trunk"});
    door({.to = "ho_rack"});
    // In close-ups, what scenes can do as well.
    zone({.name = "bin"});
    search({.zone = "bin",
            .after = {"opn_garret"},
            .tasks = {"ring", "stamp"},
            .freed = {{.task = "ring", .pieces = {"lid"}}},
            .prize = "coupon"});
    zone({.name = "tray"});
    use({.item = "coupon", .zone = "tray"});
    // Putting back the fork and the knife doesn't win this one. It stays open until the coupon has
    // been used as well.
    search({.zone = "tray",
            .after = {"opn_garret"},
            .tasks = {"fork", "knife"},
            .put_back = true,
            .open_until = "use_coupon",
            .prize = "salt"});
    zone({.name = "pane"});
    // Three flies and one moth make four things on two lines, so the badge counts to 4.
    search({.zone = "pane",
            .after = {"opn_garret"},
            .tasks = {"fly", "moth"},
            .many = {{"fly", 3}},
            .counted = true,
            .prize = "web"});
  }
};

// The list is frozen until the lid has been pressed, and until then nothing can be found. The
// key's line stands for three keys.
class ho_trunk : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    click({.event = "clk_trunk", .after = {"opn_garret"}, .spots = {"obj_trunk_lid"}});
    search({.host = "garret",
            .after = {"opn_garret"},
            .tasks = {"key", "cap"},
            .many = {{"key", 3}},
            .title = "ho_trunk",
            .frozen_until = "clk_trunk",
            .prize = "ticket"});
  }
};

// The cup lies in the scene and must be picked up before it is in the panel, while the pan is
// there from the start. What has been put back shows itself only half a second later.
class ho_rack : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    search({.host = "garret",
            .after = {"opn_garret"},
            .tasks = {"cup", "pan"},
            .put_back = true,
            .seen_after = 0.5,
            .picked_up = {"cup"},
            .enlarged = "",
            .prize = "spoon"});
    // The shadow has to exist for the test that sees it appear together with the cup.
    props.Need(Kind::sprite, "spr_rack_cup_shadow", "small");
  }
};

class garret_level : public Chapter {
  using Chapter::Chapter;

  void Describe() override {
    // The widget with the two flaps, which the test of the bar and the list presses.
    Get<Interface>().WidgetAdd("int_taskheader", 15);
    game.room_names = {"ho_trunk", "ho_rack", "rm_garret"};
  }
};

class heap_level : public Chapter {
  using Chapter::Chapter;

  void Describe() override { game.room_names = {"ho_heap", "ho_shelf", "ho_row", "rm_den"}; }
};

}  // namespace

// These instantiations tie the classes to the names by which doors, room lists and Start ask for
// them. A new room or level in this file needs its own.
template struct Registered<rm_den, "rm_den">;
template struct Registered<ho_heap, "ho_heap">;
template struct Registered<ho_shelf, "ho_shelf">;
template struct Registered<ho_row, "ho_row">;
template struct Registered<heap_level, "heap_level">;
template struct Registered<rm_garret, "rm_garret">;
template struct Registered<ho_trunk, "ho_trunk">;
template struct Registered<ho_rack, "ho_rack">;
template struct Registered<garret_level, "garret_level">;

class SearchesTest : public StoryTest {
 protected:
  // The third parameter of a line's text field, counted from 0, carries the name of the thing; the
  // field's own text isn't what the tests compare.
  std::string LineOf(const std::string& panel, int line) {
    return scene()["txt_" + panel + "_task_" + std::to_string(line)].param[3];
  }
  bool IsStruckOut(const std::string& panel, int line) {
    return scene()["spr_" + GetObjectName(panel) + "_task_line_" + std::to_string(line)].visible;
  }

  // What is there after a failure of the computer.
  size_t SavedFinds(const std::string& search) {
    return SavedTable()["progress"]["std"]["events"]["win_" + search]["state"]["found"].size();
  }

  void FindTheLast() {
    // Frees the bell, finds three of the four things by their hints and presses the last without
    // letting time run, so a test can step in right after the win. The limit of 20 leaves room for
    // steps that only free something and ends the loop if no find is made.
    Press("obj_heap_clk_bell");
    for (int steps = 0; steps < 20 && Get<Searches>().Found("heap").size() < 3; ++steps) FindNext();
    PressAt(MiddleOf(Get<Searches>().GetHints().at(0).at(0)));
  }

  // Returns a reference into the progress itself, so a test can put any state there before the
  // next Start reads it.
  nlohmann::json& Record(const std::string& search) {
    return Get<Progress>().RecordOf("win_" + search).state;
  }
};

TEST_F(SearchesTest, CanBePlayedByTheirHintsAndLeftAtAnyMoment) {
  PlayThrough("heap_level");
  EXPECT_TRUE(Carries("thread"));
  EXPECT_TRUE(Carries("ember"));
  EXPECT_TRUE(Carries("glass"));
  EXPECT_TRUE(Carries("lens"));
  EXPECT_TRUE(Carries("needle"));
}

TEST_F(SearchesTest, CanDoTheSameInCloseUps) {
  PlayThrough("garret_level");
  // The coupon isn't in this list, as it was won in one close-up and used up in another.
  for (const char* prize : {"ticket", "spoon", "salt", "web"}) EXPECT_TRUE(Carries(prize)) << prize;
}

TEST_F(SearchesTest, ACloseUpStaysForAnotherThatLiesInIt) {
  Start("garret_level");
  // Moves the gate of the pane into the bin. The bin would close after its win, but now it has to
  // stay for the pane, and both close once that is won too.
  scene().Attach("gzz_garret_pane", "zz_bin");
  for (const std::string zone : {"zz_bin", "zz_pane"}) {
    Get<Travel>().GotoSubRoom(zone);
    WaitUntilFree();
    FindAll();
    WaitUntilFree();
    EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), zone == "zz_bin" ? "zz_bin" : "");
  }
  EXPECT_FALSE(scene().Exists("gzz_garret_bin"));
}

TEST_F(SearchesTest, OnlyWhatTheStripShowsCanBeFound) {
  Start("heap_level", "win_row");
  WaitUntilFree();
  // Joins the numbers of the things that take input: "12" means that the first and the second can
  // be found, and the third can't yet.
  const auto can_be_found = [this] {
    std::string tasks;
    for (const char* task : {"1", "2", "3", "4"})
      if (scene()[std::string("spr_row_obj_") + task].input) tasks += task;
    return tasks;
  };
  EXPECT_EQ(can_be_found(), "12");
  PressAt(MiddleOf("spr_row_obj_1"));
  Run(0.5);
  // The first is found, but its successor counts only when its silhouette has come. So for a
  // moment one thing alone can be found, and 2.5 seconds after the press there are two again.
  EXPECT_EQ(can_be_found(), "2") << "the next silhouette isn't there yet";
  Run(2);
  EXPECT_EQ(can_be_found(), "23");
  Start("heap_level");
  WaitUntilFree();
  EXPECT_EQ(can_be_found(), "23") << "left and resumed";

  // A hint shows the thing together with its silhouette.
  Get<Searches>().ShowHint();
  const std::vector<std::string> shown = Get<HintMarks>().GetShown();
  ASSERT_EQ(shown.size(), 2);
  // The number is cut from the thing's name and put into that of the silhouette: spr_row_obj_2
  // gives spr_row_task_2.
  EXPECT_EQ(shown[1], "spr_row_task_" + shown[0].substr(std::string("spr_row_obj_").size()));
}

TEST_F(SearchesTest, TheStripMovesUpOnceASilhouetteHasGone) {
  Start("heap_level", "win_row");
  WaitUntilFree();
  PressAt(MiddleOf("spr_row_obj_1"));
  Run(1);
  PressAt(MiddleOf("spr_row_obj_2"));
  Run(1.4);
  // The second silhouette is still fading and still stands left of the third. If the strip moved
  // up now, the two would lie on each other.
  EXPECT_GT(scene()["spr_row_task_2"].alp, 0);
  EXPECT_LT(scene()["spr_row_task_2"].pos_x, scene()["spr_row_task_3"].pos_x);
  Run(1.5);
  EXPECT_TRUE(scene()["spr_row_obj_3"].input && scene()["spr_row_obj_4_2"].input);
}

TEST_F(SearchesTest, AnAchievementIsToldWhenTheSearchIsOver) {
  config["edition.collector"] = "true";
  Start("heap_level", "win_heap");
  WaitUntilFree();
  Press("obj_heap_clk_bell");
  // Pressed one after the other without any time between them, which earns the achievement. It is
  // recorded at once, but the message waits until the player has left the scene.
  for (const char* thing : {"spr_heap_hat", "spr_heap_shoe", "spr_heap_bell"}) PressAt(MiddleOf(thing));
  EXPECT_TRUE(app->zt_global.achievements.contains("ho_three_obj_three"));
  const auto is_told = [this] { return scene()["int_achievements_impl"].visible; };
  Run(5);
  EXPECT_FALSE(is_told());
  Get<Travel>().GotoRoom("rm_den");
  Run(3);
  EXPECT_TRUE(is_told());
}

TEST_F(SearchesTest, ABadgeCountsEachThingOfMany) {
  Start("garret_level");
  GoTo("zz_pane");
  WaitUntilFree();
  const auto count = [this] { return scene()["txt_int_button_mini_ho_count"].text; };
  EXPECT_EQ(count(), "0/4");
  // One fly of three and the moth make 2 of 4. If lines were counted, this would read otherwise.
  Press("spr_pane_fly_2");
  PressAt(MiddleOf("spr_pane_moth"));
  EXPECT_EQ(count(), "2/4");
  Start("garret_level");
  GoTo("zz_pane");
  WaitUntilFree();
  EXPECT_EQ(count(), "2/4");
}

TEST_F(SearchesTest, OneThatStaysOpenIsWonByWhatIsStillToBeDone) {
  Start("garret_level", "use_coupon");
  GoTo("zz_tray");
  WaitUntilFree();
  // Both things are back in their places, so nothing is left to be found, but the search isn't
  // won.
  for (const std::string thing : {"fork", "knife"}) Drag("spr_tray_" + thing, "obj_tray_use_" + thing);
  for (const bool is_resumed : {false, true}) {
    if (is_resumed) {
      Start("garret_level");
      GoTo("zz_tray");
    }
    WaitUntilFree();
    EXPECT_FALSE(Done("win_tray"));
    // The panel with the items must stay, or the coupon couldn't be used here. The same holds
    // after a restart, hence the two rounds.
    EXPECT_TRUE(scene()["int_itempanel_impl"].visible);
    EXPECT_EQ(scene()["spr_tray_fork"].alp, 1);
    Get<Hints>().ShowNextStep();
    EXPECT_EQ(Get<HintMarks>().GetShown(), (std::vector<std::string>{"inv_coupon", "obj_tray_use_coupon"}));
  }
  Drag("inv_coupon", "obj_tray_use_coupon");
  WaitUntilFree();
  EXPECT_TRUE(Done("win_tray"));
  Press("obj_int_dialog_ho_button");
  WaitUntilFree();
  EXPECT_TRUE(Carries("salt"));
}

TEST_F(SearchesTest, WhatIsPutInItsPlaceCountsBeforeItsClipHasPlayed) {
  Start("level3", "win_hocriminalintent");
  Press("spr_hocriminalintent_obj_1");
  WaitUntilFree();
  Press("spr_hocriminalintent_obj_2_icon");
  PressAt(MiddleOf("obj_hocriminalintent_use_obj_2"));
  // A tenth of a second is too short for the clip to end. The find must be saved nevertheless, and
  // the restart right after it has to go on with the third thing.
  Run(0.1);
  EXPECT_EQ(SavedFinds("hocriminalintent"), 2u);
  Start("level3");
  Press("spr_hocriminalintent_obj_3");
  EXPECT_EQ(SavedFinds("hocriminalintent"), 3u) << "it goes on with the next";
}

TEST_F(SearchesTest, WhoLeavesWithAThingInTheHandFindsItWhereItWas) {
  struct Case {
    std::string level, event, thing, place;
  };
  // Two ways to hold something: a loose piece that frees a thing, and a thing that is put back.
  // The end of the test therefore accepts either a second find or something freed.
  for (const Case& held : {Case{"level1", "win_howeapon", "spr_howeapon_obj_1_3", "obj_howeapon_use_obj_1"},
                           Case{"level3", "win_hocriminalintent", "spr_hocriminalintent_obj_2_icon",
                                "obj_hocriminalintent_use_obj_2"}}) {
    SCOPED_TRACE(held.thing);
    Start(held.level, held.event);
    if (held.level == "level3") Press("spr_hocriminalintent_obj_1"), WaitUntilFree();
    const std::string scene_name = Get<Rooms>().GetCurrent();
    app->platform.input().Press(MiddleOf(held.thing));
    app->platform.input().Move(MiddleOf(held.place));
    // The back key comes while the thing hangs on the pointer over its place, and the pointer is
    // let go only afterwards. The release must not count as a drop in a scene that is being left.
    app->platform.messages.Send("Event_Android_BackPressed");
    app->platform.input().Release(MiddleOf(held.place));
    WaitUntilFree();
    ASSERT_NE(Get<Rooms>().GetCurrent(), scene_name);
    Get<Travel>().GotoRoom(scene_name);
    WaitUntilFree();
    // The same move once more. It works only if the thing had returned to where it was gripped.
    Drag(held.thing, held.place);
    WaitUntilFree();
    EXPECT_FALSE(scene().Exists(held.thing));
    const auto search = GetObjectName(held.event);
    EXPECT_TRUE(Get<Searches>().Found(search).size() == 2 || !Get<Searches>().Freed(search).empty());
  }
}

TEST_F(SearchesTest, WhatFliesToTheListGoesWithItsScene) {
  Start("heap_level", "win_heap");
  WaitUntilFree();
  PressAt(MiddleOf("spr_heap_hat"));
  // The hat is found and on its way to the list when the scene is left. It must not stay behind on
  // the screen, nor keep the search from being finished after the return.
  Run(0.1);
  Get<Travel>().GotoRoom("rm_den");
  Run(0.3);
  EXPECT_FALSE(scene().Exists("spr_heap_hat"));
  Run(0.25);
  Get<Travel>().GotoRoom("ho_heap");
  Run(1);
  Press("obj_heap_clk_bell");
  FindAll();
  EXPECT_TRUE(Carries("thread"));
}

TEST_F(SearchesTest, ABadgeCountsWhatIsFound) {
  Start("heap_level", "win_sill");
  WaitUntilFree();
  const auto count = [this] { return scene()["txt_int_button_mini_ho_count"].text; };
  Get<Travel>().GotoSubRoom("zz_sill");
  WaitUntilFree();
  EXPECT_EQ(count(), "0/3");
  Press("spr_sill_fly_2");
  Run(2);
  EXPECT_EQ(count(), "1/3");
  EXPECT_EQ(SavedFinds("sill"), 1u);
  // Asked several times, because a hint picked at random could name the first fly by chance.
  for (int times = 0; times < 5; ++times) {
    Get<Searches>().ShowHint();
    EXPECT_EQ(Get<HintMarks>().GetShown(), std::vector<std::string>{"spr_sill_fly_1"}) << "in their order";
  }
  EXPECT_FALSE(scene().Exists("spr_den_sill_fly_2")) << "gone from the room's view, too";
  EXPECT_TRUE(scene().Exists("spr_den_sill_fly_1"));
  Escape();
  WaitUntilFree();
  EXPECT_FALSE(scene()["int_button_mini_ho_impl"].visible);
  Get<Travel>().GotoSubRoom("zz_sill");
  WaitUntilFree();
  EXPECT_EQ(count(), "1/3");
  // The badge hangs in the zone while it is open, so it also has to be brought back there after
  // the zone was left.
  EXPECT_EQ(scene().Parent("int_button_mini_ho"), "zz_sill");
  Listen();
  Press("spr_sill_fly_1");
  Press("spr_sill_fly_3");
  WaitUntilFree();
  // Two finds close together, one of them the last, and the sound of the win is still played
  // exactly once.
  EXPECT_EQ(std::ranges::count(heard.sounds, "sfx assets/audio/heap_level/aud_win_miniho"), 1);
  Press("obj_int_dialog_ho_button");
  WaitUntilFree();
  EXPECT_TRUE(Done("win_sill"));
  EXPECT_FALSE(scene()["int_button_mini_ho_impl"].visible);
}

TEST_F(SearchesTest, ThingsArePutBackWhereTheyBelong) {
  // Set before Start. With two slots the jar and the book are in view, and the clock, third in the
  // list, has to wait.
  config["inventory.slots"] = "2";
  Start("heap_level", "win_shelf");
  WaitUntilFree();
  // The right parent isn't enough: what lies outside the slots in view must not pass, so the thing
  // has to be fully opaque as well.
  const auto is_in_panel = [this](const std::string& thing) {
    return scene().Parent(thing) == "itm_int_itempanel" && scene()[thing].alp == 1;
  };
  EXPECT_TRUE(is_in_panel("spr_shelf_jar") && is_in_panel("spr_shelf_book"));
  EXPECT_FALSE(is_in_panel("spr_shelf_clock"));
  Drag("spr_shelf_jar", "obj_shelf_use_vase");
  EXPECT_TRUE(is_in_panel("spr_shelf_jar")) << "it belongs elsewhere";
  Press("spr_shelf_jar");
  EXPECT_EQ(Get<Searches>().Found("shelf").size(), 0);
  Press("obj_shelf_use_jar");
  EXPECT_EQ(Get<Searches>().Found("shelf").size(), 1);
  EXPECT_TRUE(is_in_panel("spr_shelf_clock")) << "the next moves up";
  // The right place, but the clock hasn't been freed yet, so the number of finds stays at 1.
  Drag("spr_shelf_clock", "obj_shelf_use_clock");
  EXPECT_EQ(Get<Searches>().Found("shelf").size(), 1) << "something has to be done for it first";
  Press("obj_int_itempanel_btn_right");
  EXPECT_TRUE(is_in_panel("spr_shelf_vase"));
  EXPECT_FALSE(is_in_panel("spr_shelf_book"));

  Start("heap_level");  // after a break
  WaitUntilFree();
  // The jar was put back before the break and stands visible in the scene. The vase wasn't, so
  // outside the scene it goes back to its old parent, unseen.
  EXPECT_EQ(scene().Parent("spr_shelf_jar"), "ho_shelf");
  EXPECT_EQ(scene()["spr_shelf_jar"].alp, 1);
  Get<Travel>().GotoRoom("rm_den");
  WaitUntilFree();
  EXPECT_EQ(scene().Parent("spr_shelf_vase"), "ho_shelf");
  EXPECT_EQ(scene()["spr_shelf_vase"].alp, 0);
  // A second picture for the clock, for as long as it isn't free. The press on its spot frees it
  // and brings back the ordinary picture.
  scene().pictures["spr_shelf_clock_marked"] = "stopped_clock";
  Press("gho_den_shelf");
  WaitUntilFree();
  EXPECT_EQ(scene()["spr_shelf_clock"].res, "stopped_clock");
  Press("obj_shelf_clk_clock");
  EXPECT_EQ(scene()["spr_shelf_clock"].res, "");
  FindAll();
  EXPECT_TRUE(Carries("lens"));
}

TEST_F(SearchesTest, SeveralThingsOfOneLineAreFoundOnceTheListIsUncovered) {
  Start("garret_level");
  Get<Travel>().GotoRoom("ho_trunk");
  WaitUntilFree();
  const auto left = [this] { return scene()["txt_int_taskpanel_task_1"].param[4]; };
  EXPECT_TRUE(scene()["spr_int_taskpanel_freeze"].visible);
  EXPECT_EQ(scene()["txt_int_taskpanel_title"].text, "ho_trunk");
  Press("spr_trunk_key_2");
  // The key was pressed while the list was still covered, so it doesn't count. The hint leads to
  // the lid first.
  EXPECT_EQ(Get<Searches>().Found("trunk").size(), 0);
  Get<Hints>().ShowNextStep();
  EXPECT_EQ(Get<HintMarks>().GetShown(), std::vector<std::string>{"obj_trunk_lid"});
  Press("obj_trunk_lid");
  WaitUntilFree();
  EXPECT_FALSE(scene()["spr_int_taskpanel_freeze"].visible);
  Press("spr_trunk_key_2");
  WaitUntilFree();
  // One key of three is found, so the line shows 2 and isn't struck out. That happens only when
  // none is left.
  EXPECT_EQ(left(), "2");
  EXPECT_FALSE(IsStruckOut("int_taskpanel", 1));
  Start("garret_level");
  WaitUntilFree();
  EXPECT_EQ(left(), "2");
  FindAll();
  EXPECT_TRUE(Carries("ticket"));
}

TEST_F(SearchesTest, TwoFlapsBringTheBarOrTheListToTheFront) {
  Start("garret_level", "win_trunk");
  // With this setting the bar would go down after it is closed. In a scene with flaps it must stay
  // up, and back in the room it has to go down again.
  app->zt_global.inventory_autohide = true;
  const auto is_up = [this] { return scene().FieldPosition("obj_int_inventory").y == 716; };
  Get<Travel>().GotoRoom("ho_trunk");
  WaitUntilFree();
  Get<int_inventory>().InventoryClose();
  Run(1);
  EXPECT_TRUE(is_up()) << "while the flaps are there";
  // The greater depth value lies in front. The result is a plain C string, so the checks compare
  // with EXPECT_STREQ; EXPECT_EQ would compare the pointers.
  const auto in_front = [this] {
    return scene()["int_inventory"].pos_z > scene()["int_taskpanel"].pos_z ? "bar" : "list";
  };
  EXPECT_STREQ(in_front(), "list");
  Press("obj_int_taskheader_inventory");
  EXPECT_STREQ(in_front(), "bar");
  EXPECT_TRUE(scene()["int_inventory_impl"].input);
  // The list is frozen until the lid is pressed, so the cap could not be found without this. The
  // find then brings the list back to the front.
  Press("obj_trunk_lid");
  WaitUntilFree();
  Press("spr_trunk_cap");
  EXPECT_STREQ(in_front(), "list") << "where one sees what was found";
  Get<Travel>().GotoRoom("rm_garret");
  WaitUntilFree();
  EXPECT_STREQ(in_front(), "bar");
  EXPECT_FALSE(scene()["int_taskheader_impl"].visible || is_up());
}

TEST_F(SearchesTest, ASceneMayBeTooSmallToLookCloser) {
  Start("garret_level");
  bool can_be_enlarged = false;
  // Listens to the command that the game sends to the platform, and keeps the last answer. The
  // scene's description decides it, and the two scenes differ.
  const auto told = app->platform.messages.Subscribe(
      "Command_Level_SetZoom",
      [&](const ::Record& fields, ::Record&) { can_be_enlarged = fields.at("zoom").Flag(); });
  for (const auto& [scene, expected] : {std::pair("ho_trunk", true), {"ho_rack", false}}) {
    Get<Travel>().GotoRoom(scene);
    WaitUntilFree();
    EXPECT_EQ(can_be_enlarged, expected) << scene;
  }
}

TEST_F(SearchesTest, WhatIsPickedUpFliesIntoThePanel) {
  Start("garret_level");
  Get<Travel>().GotoRoom("ho_rack");
  WaitUntilFree();
  // The cup waits for its press in the scene, the pan is in the panel already. Once picked up, the
  // cup is in the panel after a restart as well.
  EXPECT_NE(scene().Parent("spr_rack_cup"), "itm_int_itempanel");
  EXPECT_EQ(scene().Parent("spr_rack_pan"), "itm_int_itempanel");
  EXPECT_FALSE(scene()["spr_rack_cup"].input) << "it isn't seen yet";
  Press("spr_rack_cup_lying");
  EXPECT_FALSE(scene().Exists("spr_rack_cup_lying"));
  Start("garret_level");
  WaitUntilFree();
  EXPECT_FALSE(scene().Exists("spr_rack_cup_lying"));
  EXPECT_EQ(scene().Parent("spr_rack_cup"), "itm_int_itempanel");
  Input& input = app->platform.input();
  input.Press(MiddleOf("spr_rack_cup"));
  input.Move(MiddleOf("obj_rack_use_cup"));
  Run(0.4);
  EXPECT_EQ(scene()["spr_rack_cup"].scale_x, 1) << "full size in the hand";
  input.Release(MiddleOf("obj_rack_use_cup"));
  // Saved a tenth of a second after the release, but not visible yet, since the scene shows what
  // is put back only after half a second.
  Run(0.1);
  EXPECT_EQ(SavedFinds("rack"), 1u);
  EXPECT_EQ(scene()["spr_rack_cup"].alp, 0) << "it is seen a little later";

  // What is held meanwhile stays in the hand.
  input.Press(MiddleOf("spr_rack_pan"));
  input.Move({500, 300});
  Run(1);
  EXPECT_EQ(scene()["spr_rack_cup"].alp, 1);
  EXPECT_EQ(scene()["spr_rack_cup_shadow"].alp, 1);
  EXPECT_LT(std::abs(MiddleOf("spr_rack_pan").y - 300), 30);
  input.Release({500, 300});
  Run(1);
  FindAll();
  EXPECT_TRUE(Carries("spoon"));
}

TEST_F(SearchesTest, WhatIsNotFreeCannotBeFound) {
  Start("heap_level", "win_heap");
  WaitUntilFree();
  Press("spr_heap_lamp");
  Press("obj_heap_use_lamp");
  EXPECT_EQ(Get<Searches>().Found("heap").size(), 0);
  Get<int_blackbartext>().BBTHide();
  Run(1);
  // Hiding the bar leaves the old words in the field. They are cleared, so that the check below
  // can pass only with a new remark.
  scene()["txt_int_blackbartext"].text.clear();
  Press("spr_heap_wick");
  Press("spr_heap_hat");  // where it doesn't belong
  EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_heap_use_lamp")
      << "what is loose says where it is missing";
  EXPECT_EQ(Get<Searches>().Found("heap").size(), 0);

  Press("spr_heap_wick");
  Press("obj_heap_use_lamp");
  EXPECT_FALSE(scene().Exists("spr_heap_wick")) << "one press takes it up, the next lays it there";
  // The wick is laid but the shade isn't, and the lamp needs both, so it still can't be found. The
  // next steps bring the shade and then the lamp counts.
  Press("spr_heap_lamp");
  EXPECT_EQ(Get<Searches>().Found("heap").size(), 0);

  Drag("spr_heap_shade", "obj_heap_use_lamp");
  Press("spr_heap_lamp");
  EXPECT_EQ(Get<Searches>().Found("heap"), std::set<std::string>{"spr_heap_lamp"});
}

TEST_F(SearchesTest, OnePressLeavesAlsoWithALoosePieceInTheHand) {
  Start("level1", "win_howeapon");
  WaitUntilFree();
  Get<Travel>().GotoRoom("ho_howeapon");
  WaitUntilFree();
  Press("spr_howeapon_obj_1_1");
  // One press has taken up the loose piece. The press on the way out must now lead out at once,
  // and not merely put the piece back.
  ASSERT_EQ(app->platform.input().Dragged(), "spr_howeapon_obj_1_1");
  Press("grm_howeapon_corridor");
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_corridor");
}

TEST_F(SearchesTest, NothingWaitsUntilItIsToldWhatIsMissing) {
  Start("heap_level", "win_heap");
  WaitUntilFree();
  // No time runs between the three presses. The first brings a remark, and the hat must count
  // although that remark is only just coming.
  for (const char* pressed : {"obj_heap_use_lamp", "spr_heap_hat", "obj_heap_use_lamp"})
    PressAt(MiddleOf(pressed));
  EXPECT_EQ(Get<Searches>().Found("heap").size(), 1);
  Get<Travel>().GotoRoom("rm_den");
  Run(2);
  EXPECT_FALSE(Get<int_blackbartext>().IsThere());
}

TEST_F(SearchesTest, WhatWasFreedCanBeShutAgain) {
  Start("heap_level", "win_heap");
  WaitUntilFree();
  const std::string not_yet = std::to_string(TASK_MARKED_COLOR.r);
  const auto colour = [this] { return scene()["txt_int_taskpanel_task_4"].param[0]; };
  EXPECT_EQ(colour(), not_yet);
  Press("obj_heap_clk_bell");
  EXPECT_NE(colour(), not_yet);
  // Takes the freedom back: the line has its old colour again and a press finds nothing, until
  // Free is called once more.
  Get<Searches>().Free("bell", false);
  EXPECT_EQ(colour(), not_yet);
  Press("spr_heap_bell");
  EXPECT_EQ(Get<Searches>().Found("heap").size(), 0);
  Get<Searches>().Free("bell");
  Press("spr_heap_bell");
  EXPECT_EQ(Get<Searches>().Found("heap").size(), 1);
}

TEST_F(SearchesTest, AHintCanLeadIntoAnotherZone) {
  Start("heap_level", "win_sill");
  WaitUntilFree();
  Get<Travel>().GotoSubRoom("zz_sill");
  WaitUntilFree();
  EXPECT_EQ(Get<Searches>().GetHints().size(), 3);
  Get<Travel>().GotoSubRoom("zz_box");
  WaitUntilFree();
  // In the sill there was a hint for each of the three flies. In the box, which belongs to none of
  // them but the third, the lid alone is left.
  EXPECT_EQ(Get<Searches>().GetHints(), std::vector<std::vector<std::string>>{{"spr_box_lid"}});
}

TEST_F(SearchesTest, ALandmarkIsStruckAtOnce) {
  Start("levelext", "win_spotlight4");
  GoTo("zz_spotlight4");
  WaitUntilFree();
  PressAt(MiddleOf("spr_spotlight4_obj3"));
  // No time runs after the press. The line is struck out and the thing gone at once, without a
  // flight to the list.
  EXPECT_TRUE(IsStruckOut("int_taskminipanel", 3));
  EXPECT_FALSE(scene().Exists("spr_spotlight4_obj3"));
}

TEST_F(SearchesTest, ARemarkLeavesThePictureOnceItWasReadAndSomethingIsFound) {
  Start("heap_level", "win_heap");
  WaitUntilFree();
  const auto is_seen = [this] { return scene().FieldPosition("txt_int_blackbartext").y > 0; };
  Get<Remarks>().ShowBbt("bbt_heap");
  Run(1);
  EXPECT_TRUE(is_seen());
  Press("spr_heap_hat");
  Run(1);
  // The find alone doesn't drive the remark away, since one second isn't enough to read it. Two
  // seconds later it has gone.
  EXPECT_TRUE(is_seen()) << "it has only just come";
  Run(2);
  EXPECT_FALSE(is_seen());
}

TEST_F(SearchesTest, GoOnWhereTheyWereLeft) {
  Start("heap_level", "win_heap");
  WaitUntilFree();
  Press("spr_heap_hat");
  Press("obj_heap_clk_bell");
  Drag("spr_heap_wick", "obj_heap_use_lamp");
  // The same checks after two kinds of break: first the scene is left and entered again, then the
  // game is started anew. Finds, laid pieces and freed things have to survive both.
  for (const bool closes_the_game : {false, true}) {
    if (closes_the_game) {
      Start("heap_level");
    } else {
      Get<Travel>().GotoRoom("rm_den");
      WaitUntilFree();
      Press("gho_den_heap");
    }
    WaitUntilFree();
    EXPECT_FALSE(scene().Exists("spr_heap_hat"));
    EXPECT_FALSE(scene().Exists("spr_heap_wick"));
    EXPECT_FALSE(scene().Exists("obj_heap_clk_bell"));
    EXPECT_TRUE(scene().Exists("spr_heap_shade"));
    EXPECT_TRUE(IsStruckOut("int_taskpanel", 1));
    EXPECT_FALSE(IsStruckOut("int_taskpanel", 2));
  }
  FindAll();
  WaitUntilFree();
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_den");
  EXPECT_TRUE(Carries("thread"));
}

// The moments between the last find and the prize.
TEST_F(SearchesTest, AWinStandsWhateverThePlayerDoesNext) {
  config["developer"] = "true";  // who has it told what is won
  // The three moments fall between the last find and the taking of the prize. Wherever the restart
  // cuts in, the level has to complete the win by itself.
  for (const double later : {0.1, 1.2, 2.5}) {
    Start("heap_level", "win_heap");
    WaitUntilFree();
    FindTheLast();
    Run(later);
    Start("heap_level");
    Run(5);
    // The win is reported once, neither lost through the restart nor told again by it.
    EXPECT_EQ(std::ranges::count_if(
                  log, [](const std::string& line) { return line.starts_with("phone: levelUp"); }),
              1)
        << later;
    // The log runs on through the rounds, so the next count would include this one's report.
    log.clear();
    EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_den") << later;
    EXPECT_TRUE(Carries("thread")) << later;
    EXPECT_EQ(app->zt_global.Played().common.task_current, "sew") << later;
    EXPECT_FALSE(scene().Exists("gho_den_heap")) << later;
  }
}

TEST_F(SearchesTest, TheBackKeyTakesThePrizeButNeverLeavesAWinBehind) {
  Start("heap_level", "win_heap");
  WaitUntilFree();
  FindTheLast();
  Run(0.1);
  Escape();
  // Right after the last find the back key does nothing: leaving now would part the player from
  // his prize. Once the prize is shown, the same key takes it.
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "ho_heap");
  Run(2);
  EXPECT_FALSE(Carries("thread"));
  Escape();
  WaitUntilFree();
  EXPECT_TRUE(Carries("thread"));
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_den");
}

TEST_F(SearchesTest, ADamagedRecordBeginsAnew) {
  // The first record has values of the wrong type. The second has a list in which a name belongs
  // to something else in the level, beside a number and a null.
  for (const char* damage :
       {R"({"found": 7, "freed": "all"})", R"({"found": ["rm_den", 3, null], "freed": {}})"}) {
    Start("heap_level", "win_heap");
    Record("heap") = nlohmann::json::parse(damage);
    Start("heap_level");
    WaitUntilFree();
    // Finds are removed from the scene on resuming. A name that isn't one of the search's things
    // must not be removed with them, or the whole room would be gone.
    EXPECT_TRUE(scene().Exists("rm_den"));
    FindAll();
    WaitUntilFree();
    EXPECT_TRUE(Carries("thread")) << damage;
  }
}

TEST_F(SearchesTest, OneThatHadMoreToFindInAnEarlierVersionIsWon) {
  Start("heap_level", "win_heap");
  // Five finds where the scene has four things, the last of them unknown here. The search has to
  // count as won on entering, and the prize can be taken at once.
  Record("heap")["found"] = {"spr_heap_hat", "spr_heap_shoe", "spr_heap_lamp", "spr_heap_bell",
                             "spr_heap_cup"};
  Start("heap_level");
  WaitUntilFree();
  Press("obj_int_dialog_ho_button");
  WaitUntilFree();
  EXPECT_TRUE(Carries("thread"));
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_den");
}

TEST_F(SearchesTest, TheListBesideAZoneLiesWhollyOnANarrowScreen) {
  Start("levelext", "win_spotlight4");
  GoTo("zz_spotlight4");
  WaitUntilFree();
  const auto right_edge = [this] {
    // The right edge of the frame's picture in the coordinates of the field, with the scale and
    // position of all that lies above it worked in.
    const Object& frame = scene()["grd_int_taskminipanel"];
    const Rect area = scene().PictureRect(frame);
    return scene().FieldMatrix(frame).Map({area.x + area.w, area.y}).x;
  };
  const double wide = right_edge();
  app->platform.SetScreenMode(false, false);
  EXPECT_LT(right_edge(), 1024);
  app->platform.SetScreenMode(false, true);
  // Back in the wide mode the edge must be exactly where it was, so switching to and fro doesn't
  // shift the list.
  EXPECT_EQ(right_edge(), wide);
}

TEST_F(SearchesTest, InAZoneTheListComesAndGoesWithIt) {
  Start("heap_level", "win_hearth");
  GoTo("zz_hearth");
  WaitUntilFree();
  EXPECT_EQ(LineOf("int_taskminipanel", 1), "tsk_hearth_coal");
  Press("spr_hearth_coin");  // still behind its brick
  Press("spr_hearth_coal");
  GoTo("");
  EXPECT_FALSE(Get<Searches>().HasHint());
  EXPECT_FALSE(scene()["int_taskminipanel_impl"].visible);
  GoTo("zz_hearth");
  WaitUntilFree();
  EXPECT_TRUE(IsStruckOut("int_taskminipanel", 1));
  Press("spr_hearth_nut");
  WaitUntilFree();
  // The coal and the nut are found, so the brick gives way and the coin becomes the only hint. The
  // restart that follows has to keep it free.
  EXPECT_EQ(Get<Searches>().GetHints(), std::vector<std::vector<std::string>>{{"spr_hearth_coin"}});
  Start("heap_level");
  GoTo("zz_hearth");
  WaitUntilFree();
  Press("spr_hearth_coin");
  WaitUntilFree();
  Press("obj_int_dialog_ho_button");
  EXPECT_TRUE(Carries("ember"));
}

TEST_F(SearchesTest, AHintOnAPairShowsWhatIsMissing) {
  Start("heap_level", "win_dresser");
  GoTo("zz_dresser");
  WaitUntilFree();
  Press("spr_dresser_pin_m");
  for (const bool is_back : {false, true}) {
    // One half of the pair is picked, so only the other half is of use. The pick also outlasts
    // leaving the zone.
    EXPECT_EQ(Get<Searches>().GetHints(), std::vector<std::vector<std::string>>{{"spr_dresser_pin"}})
        << is_back;
    GoTo("");
    GoTo("zz_dresser");
    WaitUntilFree();
  }
  Press("spr_dresser_comb");
  // The comb doesn't match the pin, so both are let go, and there is one hint for each of the
  // three pairs again.
  EXPECT_EQ(Get<Searches>().GetHints().size(), 3);
}

TEST_F(SearchesTest, WhatCanBeReadIsReadBeforeItIsFound) {
  Start("heap_level", "clk_dresser");
  GoTo("zz_dresser");
  WaitUntilFree();
  const auto press_pair = [this](const std::string& thing) {
    Press("spr_dresser_" + thing);
    Press("spr_dresser_" + thing + "_m");
  };
  // The first press reads the card, which is the event clk_dresser, and doesn't pick it. No pair
  // can come of these two presses.
  press_pair("card");
  EXPECT_EQ(Get<Searches>().Found("dresser").size(), 0) << "the second press has put it back";
  EXPECT_TRUE(Done("clk_dresser"));
  press_pair("comb");
  press_pair("card");
  // Each half counts as a find of its own, so two pairs make 4.
  EXPECT_EQ(Get<Searches>().Found("dresser").size(), 4);
}

// Plays the searches of each chapter by their hints, with a break after each of the first finds.
// It has the helpers of SearchesTest and gets the chapter's name as its parameter.
class EachSearchTest : public SearchesTest, public testing::WithParamInterface<std::string> {
 protected:
  // Comes there, or back, as the story leads.
  void Enter(const Hint& way) {
    WaitUntilFree();
    // The level may have resumed in the search already, and going there once more would be of no
    // use.
    if (Get<Searches>().HasHint()) return;
    if (way.zz.starts_with("ho_"))
      Get<Travel>().GotoRoom(way.zz);
    else
      Get<Travel>().GotoSubRoom(way.zz);
    WaitUntilFree();
  }

  // Each name keeps clear of its neighbours and of the frame.
  void ExpectThatNamesFit() {
    const double margin = 12;
    // The width a name may take. In a scene it is the distance between two neighbouring lines, in
    // a zone the frame less a margin; the margin is taken off once more at the check.
    const std::map<std::string, double> room = {
        {"int_taskpanel",
         scene()["obj_int_taskpanel_task_2"].pos_x - scene()["obj_int_taskpanel_task_1"].pos_x},
        {"int_taskminipanel", scene().DrawSize("grd_int_taskminipanel").w - margin}};
    for (const auto& [panel, width] : room)
      for (int line = 1; line <= 12; ++line) {
        const std::string text = "txt_" + panel + "_task_" + std::to_string(line);
        // A line without a name is hidden through the parent of its parent, so that is what is
        // asked. Lines that aren't shown have nothing to fit.
        const bool is_seen = scene()[scene().Parent(scene().Parent(text))].visible;
        if (!is_seen) continue;
        const Size size = scene().DrawSize(text);
        EXPECT_LE(size.w, width - margin) << scene()[text].param[3];
        // Text that had been broken would be at least about twice as high as its letters: at a
        // size of 20, a height of 40 or more fails.
        EXPECT_LT(size.h, 2 * scene()[text].fontsize) << "in one line: " << scene()[text].param[3];
      }
  }
};

INSTANTIATE_TEST_SUITE_P(, EachSearchTest, testing::ValuesIn(ChapterNames()), ChapterName);

TEST_P(EachSearchTest, CanBeLeftAndGoneOnWithUntilItsPrize) {
  Start(GetParam());
  const std::vector<ProgressRow> rows = app->game.progress_names_room;
  for (const ProgressRow& row : rows) {
    const Hint way = Get<Hints>().hint[row.event];
    // Only wins are of interest, and those in scenes whose name begins with mg_ are left out.
    // Other puzzles are recognised later, as they have no hint for a search.
    if (!row.event.starts_with("win_") || way.zz.starts_with("mg_")) continue;
    Start(GetParam(), row.event);
    Enter(way);
    if (!Get<Searches>().HasHint()) continue;  // a puzzle
    SCOPED_TRACE(row.event);
    ExpectThatNamesFit();
    // Ends when the search has no hint left. The limit keeps a search that never ends from holding
    // up the whole run.
    for (int finds = 1; finds < 40 && Get<Searches>().HasHint(); ++finds) {
      FindNext();
      WaitUntilFree();
      if (finds > 3 || !Get<Searches>().HasHint()) continue;
      // After the first and the second find the game is started anew, after the third the scene is
      // left for its room. From the fourth on, the search is played without a break.
      if (finds < 3) {
        Start(GetParam());
      } else {
        Get<Travel>().GotoRoom(way.room);
        WaitUntilFree();
      }
      Enter(way);
    }
    for (const std::string& prize : scene().Children("obj_int_dialog_ho"))
      EXPECT_TRUE(scene()[prize].visible && scene()[prize].alp == 1) << prize;
    Press("obj_int_dialog_ho_button");
    WaitUntilFree();
    EXPECT_TRUE(Done(row.event));
    // The lock that holds off presses during the win has to be released, or the game would stand
    // still from here on.
    EXPECT_FALSE(Get<int_lock>().IsLocked());
  }
}

TEST(PairsTest, FindsWhatBelongsTogether) {
  // One press: the thing's name, the side it lies on, and whether this press completes a pair.
  struct Pick {
    const char* name;
    size_t side;
    bool is_pair;
  };
  // In the second game the pin and the comb don't match and both are let go, so the pin of side 1
  // starts afresh and pairs with the pin of side 0. In the last, a second press on the same pin
  // puts it back, and the other half then finds nothing to join.
  const std::vector<std::vector<Pick>> games = {
      {{"pin", 0, false}, {"pin", 1, true}, {"comb", 1, false}, {"comb", 0, true}},
      {{"pin", 0, false},
       {"comb", 1, false},
       {"pin", 1, false},
       {"pin", 0, true}},                                           // a mismatch lets both go
      {{"pin", 0, false}, {"comb", 0, false}, {"comb", 1, false}},  // twice on one side, too
      {{"pin", 0, false}, {"pin", 0, false}, {"pin", 1, false}}};
  for (const auto& game : games) {
    // A new object for each game, as a thing still picked in the last one would spoil the first
    // press of the next.
    Pairs pairs;
    for (size_t i = 0; i < game.size(); ++i)
      EXPECT_EQ(pairs.Pick(game[i].name, game[i].side), game[i].is_pair)
          << "game " << &game - &games[0] << ", " << i;
  }
}
