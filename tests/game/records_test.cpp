// A small chapter that uses the records in the ways that the first rooms don't.
#include "content/chapter.h"
#include "content/composite_item.h"
#include "content/story_room.h"
#include "interface/int_blackbartext.h"
#include "interface/int_button_hint.h"
#include "interface/int_frame_subroom.h"
#include "story_test.h"

namespace {

// A small story with one of each dependency. The crowbar frees the key, the barrel's lock frees
// the coin, the coin wakes the pump, and the oil opens the way to the loft. The tests below lean
// on these names and on this order, so a moved or renamed record changes several of them.
class rm_cellar : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    room({.first_visit = {Remark("bbt_wrongapply_1")}});
    take({.item = "crowbar"});
    use({.item = "crowbar"});
    take({.item = "key", .after = {"use_crowbar"}});
    // Both spots must be pressed, each with its own clip, before the barrel opens. Pressing the
    // right one twice doesn't complete clk_lock, and a spot once pressed stays pressed in a saved
    // game.
    click({.event = "clk_lock",
           .zone = "barrel",
           .spots = {"obj_barrel_left", "obj_barrel_right"},
           .plays = {Play("anm_barrel_left"), Play("anm_barrel_right")},
           .open = {Play("anm_barrel_open")},
           .zone_after = {Ended("anm_barrel_open")}});
    // The coin is the last thing to do in the barrel, so the zone closes and its gate disappears
    // once it is taken.
    take({.item = "coin", .zone = "barrel", .after = {"clk_lock"}});
    click({.event = "clk_pump",
           .after = {"get_coin"},
           .spots = {"obj_cellar_pump"},
           .plays = {Play("anm_cellar_pump1"), Play("anm_cellar_pump2")}});
    zone({.name = "barrel"});  // the order of lines means nothing but that of the story
    zone({.name = "crate"});
    take({.item = "oil", .zone = "crate"});
    take({.item = "rag", .zone = "crate"});
    // No room of this chapter gives wax, so the use is marked never and inv_wax stands among the
    // things still to come.
    use({.item = "wax", .zone = "crate", .never = true});
    // The clip plays before use_oil counts as done. What room_after shows and hangs must not
    // appear while the use has merely begun, even if the game is left and loaded in between.
    use({.item = "oil",
         .plays = {Play("anm_cellar_hatch")},
         .room_after = {Hang("spr_cellar_hook", "obj_cellar_hatch"), Show("obj_cellar_hatch")}});
    // One item with a second use, where another still lies.
    use({.item = "key",
         .zone = "crate",
         .event = "use_key_crate",
         .takes_first = {"rag"},
         .at_drop = {Show("spr_crate_dust")},
         .then = {At(0.5, {Take("candle")})}});
    // The candle isn't found by the player. The use of the key in the crate takes it half a second
    // after that use is done, but it needs this record to be an item at all.
    take({.item = "candle"});
    // Until use_oil is done a press on grm_cellar_loft leads nowhere. The first passage is an
    // event of its own, opn_loft, which the loft's blinking gate refers to.
    door({.to = "loft", .opened_by = {"use_oil"}});
    // What happens in the attic changes the cellar.
    together({.events = {"use_candle"}, .room_after = {Show("spr_cellar_light")}});
    // Coin and rag are taken but never used in this chapter, and wax is used but never taken.
    // Listing them keeps the check for mistakes from telling of them.
    still_to_come({"inv_wax", "inv_coin", "inv_rag"});
  }
};

class rm_loft : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    // A layer's first number is its whole way from one edge of the screen to the other, so 40
    // moves the beam by 20 when the pointer goes from the middle to the edge. The sky's 0.5 halves
    // that to 10, and its 30 is added when the wide screen is off.
    room({.blinks = {{.gate = "grm_loft_cellar", .after = {"opn_loft"}, .until = "use_candle"}},
          .fades_over = true,
          .layers = {{"obj_loft_beam", 40}, {"obj_loft_sky", 40, 0.5, 30}},
          .clips_by_chance = 1});
    // There is nothing to take or use on the shelf, and it stays all the same. The travel test
    // needs it as an open zone to come back to.
    zone({.name = "shelf", .stays = true});
    // Using the candle sends the player back to the cellar, where the light that hangs on this
    // event can be seen.
    use({.item = "candle", .then = {Go("rm_cellar")}});
    door({.to = "cellar"});
  }
};

class cellar_level : public Chapter {
  using Chapter::Chapter;

  void Describe() override { game.room_names = {"rm_cellar", "rm_loft"}; }
};

// What only some rooms would ask for.
class rm_study : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    // The seal plays at the first look and not again, also not after loading. The remark is one of
    // four in turn, so the first three openings speak bbt_wrongapply_1, _2 and _3. When closed,
    // the letter flies to back_to, and the lamp appears once it is back.
    note({.name = "study_letter",
          .event = "see_letter",
          .first_look = {Play("anm_study_seal"), Ended("anm_study_seal")},
          .silent = true,
          .back_to = Point{100, 200},
          .when_open = {Remark("bbt_wrongapply", 4)},
          .when_back = {Show("spr_study_lamp")}});
    clue({.name = "ink", .bubbles = 1, .notes_at = Point{300, 150}});
    // The desk grows out of the point in from. BlockClose keeps its cross from working until
    // somebody calls BlockClose(false), and the dust lasts from opening to closing.
    zone({.name = "desk",
          .from = Point{900, 100},
          .on_open = {BlockClose()},
          .when_opening = {Show("spr_study_dust")},
          .when_closing = {Hide("spr_study_dust")}});
    take({.item = "ring", .zone = "desk"});
    take({.item = "screwdriver"});
    // After this use the screwdriver stays at the pointer instead of going back, ready for the
    // second place. The second use waits for the first and spends the item.
    use({.item = "screwdriver", .event = "use_screwdriver_1", .stays = true});
    use({.item = "screwdriver",
         .event = "use_screwdriver_2",
         .after = {"use_screwdriver_1"},
         .in_sight = true});
    door({.to = "loft"});
    still_to_come({"inv_ring"});
  }

  // The owl on the shelf shows the way, and then the lamp does.
  bool AnmForHint(const Action& again) override {
    // The exchange returns the old value and sets the new one in one step. The first call
    // therefore finds false, puts off the hint by 1.5 seconds and returns true; when again asks a
    // second time it finds true and returns false, so the usual hint can follow. Without the flag
    // it would put itself off forever.
    if (std::exchange(has_flown_, true)) return false;
    Get<Timing>().DelayFunc(1.5, again);
    return true;
  }
  // Nothing sets this back, so the owl flies once in the life of the room object.
  bool has_flown_ = false;
};

class inv_iptube : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override { use({.item = "corkscrew"}); }
};

class rm_vault : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    zone({.name = "niche"});
    take({.item = "wondermagnifier"});
    take({.item = "lamp"});
    // The record names no item, but it is the wondermagnifier that is laid over the spot. Before
    // the lamp is taken it shows nothing there, and afterwards it must rest on the rune for a
    // while before see_rune is done.
    loupe({.event = "see_rune", .after = {"get_lamp"}});
    take({.item = "tracemagnifier"});
    take({.item = "iptube"});
    // Both points must be found with the tracemagnifier, though not in one go. Then the item
    // leaves the inventory and the iptube unfolds.
    loupe({.event = "see_traces",
           .points_count = 2,
           .opens = "iptube",
           .room_after = {Remove("tracemagnifier")}});
  }
};

// Each waits for the one before, whatever kind that is.
class rm_porch : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    zone({.name = "basket"});
    take({.item = "pear", .zone = "basket"});
    // The list stands between two things from the same basket, so the basket must outlast the pear
    // and stay until the plum is taken.
    note({.name = "porch_list", .event = "see_list", .after = {"get_pear"}});
    take({.item = "plum", .zone = "basket", .after = {"see_list"}});
    click({.event = "clk_gate", .after = {"get_plum"}, .spots = {"obj_porch_gate"}});
    // The gate already waits for the plum, so the second name adds no delay. It has the
    // collectible wait for two events at once. Its own event is called get_collect_item_1_1.
    collect({.thing = "1_1", .after = {"clk_gate", "get_plum"}});
  }
};

class study_level : public Chapter {
  using Chapter::Chapter;
  void Describe() override {
    // The composite item stands in the list beside the rooms. Loft and cellar are used again
    // because the study's door leads to the loft and the loft's leads to the cellar.
    game.room_names = {"rm_study", "rm_vault", "rm_porch", "inv_iptube", "rm_loft", "rm_cellar"};
  }
};

// A chapter full of mistakes.
class rm_mess : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    // The records from here on are wrong on purpose, and the names that the check must tell are
    // listed in MistakesInAChapterAreTold. This note takes a ghost for which there is no take, so
    // get_ghost is told.
    note({.name = "mess_letter", .takes = "ghost"});
    // The misspelt use_frok is an event that nothing brings about. The next line takes the same
    // spoon again, which is told as get_spoon.
    take({.item = "spoon", .after = {"use_frok"}});
    take({.item = "spoon"});
    use({.item = "fork"});
    story({.event = "dlg_echo", .plays = {Talk("echo", {""})}});
    door({.to = "nowhere"});
    door({.to = "larder"});
    search({.tasks = Names(13, "pea")});  // the list has twelve lines
    // The rope lies here but is used at the cliff. The fall can happen before it is taken, and no
    // door leads back from the cliff, so the player could be stuck. The jam from the larder has
    // the same trouble.
    take({.item = "rope"});
    story({.event = "see_fall", .then = {Go("rm_cliff")}});
    // Two mistakes in one line: no zone oven is declared, and the egg waits for its own use, which
    // can't happen without the egg.
    take({.item = "egg", .zone = "oven", .after = {"use_egg"}});
    use({.item = "egg"});
    click({.event = "clk_stove"});
    // The fall gives the pan before it is used. The next line gives it again by its own use, which
    // must not be mistaken for a circle like that of the egg.
    together({.events = {"see_fall"}, .room_after = {Give("pan")}});
    use({.item = "pan", .room_after = {Give("pan")}});
    // This sprite is put straight into the scene instead of coming from a record, and its name
    // must be told.
    scene.Create(Kind::sprite, "spr_mess_blot");
    scene.Attach("spr_mess_blot", name);
    // The spoon has a take and no use, so listing it is right. The plate occurs nowhere else and
    // is told as inv_plate.
    still_to_come({"inv_spoon", "inv_plate"});
  }
};

class rm_larder : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    take({.item = "jam"});
    // Taking the lid brings the jar along, while the jar's own record wants the jam first. The two
    // disagree, so get_jar is told.
    take({.item = "lid", .also = {"jar"}});
    take({.item = "jar", .after = {"get_jam"}});
    door({.to = "mess"});
  }
};

class rm_cliff : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override {
    // The cliff is reached by the fall alone and has no door, so what is used here must have been
    // taken before.
    room({.after = {"see_fall"}});
    use({.item = "rope"});
    use({.item = "jam"});
  }
};

class mess_level : public Chapter {
  using Chapter::Chapter;
  // No class is registered under rm_forgotten, so the chapter names a room that can't be made.
  void Describe() override { game.room_names = {"rm_mess", "rm_larder", "rm_cliff", "rm_forgotten"}; }
};

}  // namespace

// Rooms and chapters are asked for by their names, and no code here names these classes directly.
// An explicit instantiation makes the compiler emit the template's members all the same. It must
// stand outside the unnamed namespace, since the template isn't declared there.
template struct Registered<rm_cellar, "rm_cellar">;
template struct Registered<rm_loft, "rm_loft">;
template struct Registered<rm_study, "rm_study">;
template struct Registered<rm_vault, "rm_vault">;
template struct Registered<inv_iptube, "inv_iptube">;
template struct Registered<rm_porch, "rm_porch">;
template struct Registered<rm_larder, "rm_larder">;
template struct Registered<rm_cliff, "rm_cliff">;
template struct Registered<study_level, "study_level">;
template struct Registered<rm_mess, "rm_mess">;
template struct Registered<cellar_level, "cellar_level">;
template struct Registered<mess_level, "mess_level">;

class RecordsTest : public StoryTest {
 protected:
  void SetUp() override { Start("cellar_level"); }
  // The colon before the name and the space after it make this a match of the whole name. Looking
  // for get_jar, for instance, doesn't find a line about get_jar_2.
  bool IsMistake(const std::string& name) {
    return std::ranges::any_of(log, [&](const std::string& line) {
      return line.starts_with("mistake") && line.find(": " + name + " ") != line.npos;
    });
  }
};

TEST_F(RecordsTest, AChapterCanBePlayedBeforeItHasSceneFiles) { PlayThrough("cellar_level"); }

TEST_F(RecordsTest, ThingsInTheRoomItselfAreTakenAndUsedThere) {
  Press("spr_cellar_key");
  EXPECT_FALSE(Carries("key")) << "it is still hidden";
  Press("spr_cellar_crowbar");
  // The barrel is the wrong place for the crowbar. The item must come back unspent, and the remark
  // for a near miss must be spoken.
  Drag("inv_crowbar", "gzz_cellar_barrel");
  EXPECT_TRUE(Carries("crowbar")) << "not there";
  EXPECT_EQ(scene()["txt_int_blackbartext"].text, "bbt_beside") << "its own place lights up";
  Drag("inv_crowbar", "obj_cellar_use_crowbar");
  Run(1);
  EXPECT_TRUE(Done("use_crowbar"));
  EXPECT_FALSE(Carries("crowbar"));
  Press("spr_cellar_key");
  EXPECT_TRUE(Carries("key"));
}

TEST_F(RecordsTest, ARoomCanComeOutOfTheOneBeforeItAndMoveByItself) {
  // The places are read before the loft is entered, while the pointer has not moved its layers
  // yet.
  const double usual = scene()["obj_loft_beam"].pos_x, sky = scene()["obj_loft_sky"].pos_x;
  Get<Travel>().GotoRoom("rm_loft");
  // The fade takes about half a second. After a quarter the loft is half visible and the cellar
  // still lies beneath it, and after three quarters the cellar is back in the hub.
  Run(0.25);
  EXPECT_EQ(scene().Parent("rm_cellar"), "zt_level_internal") << "both can be seen";
  EXPECT_NEAR(scene()["rm_loft"].alp, 0.5, 0.05);
  Run(0.5);
  EXPECT_EQ(scene().Parent("rm_cellar"), "room_hub");
  EXPECT_TRUE(scene()["rm_loft"].input);

  GoTo("zz_shelf");
  Get<Travel>().GotoRoom("rm_credits", false);
  Run(1);
  Get<Travel>().Return();
  Run(0.1);
  EXPECT_FALSE(scene()["subroom"].visible) << "it would lie over the credits";
  Run(1);
  EXPECT_TRUE(scene()["subroom"].visible);
  GoTo("");

  // The stage is 1024 wide with its middle at 512, so this is the last pixel at the right edge of
  // a screen that may be wider than the stage.
  app->platform.input().Move({512 + 0.5 * app->platform.ApplicationWidth() - 1, 384});
  Run(3);
  EXPECT_NEAR(scene()["obj_loft_beam"].pos_x, usual + 20, 1);
  EXPECT_NEAR(scene()["obj_loft_sky"].pos_x, sky + 10, 1);
  app->platform.settings.Set("wide_screen", 0);
  Run(0.1);
  EXPECT_NEAR(scene()["obj_loft_sky"].pos_x, sky + 10 + 30, 1.5);
  app->platform.settings.Set("wide_screen", 1);
  EXPECT_FALSE(scene()["vid_loft_videonoise_1"].playing);
  double played = 0;
  // Clips come by chance, so six seconds are sampled in steps of 0.1 and the playing time is
  // summed up. No single moment could be relied on.
  for (int i = 0; i < 60; ++i, Run(0.1)) played += scene()["vid_loft_videonoise_1"].playing ? 0.1 : 0;
  EXPECT_GT(played, 0.5);
  Get<Travel>().GotoRoom("rm_cellar");
  Run(1);
  // The timer must go with the room, or clips would go on starting in a room that was left.
  EXPECT_FALSE(scene().Exists("tmr_noise_loft"));
}

TEST_F(RecordsTest, ARemarkLeavesWithWhatItSpokeOfOnceItWasRead) {
  // Each call lets a second pass before it looks. After a turn the remark is thus still there at
  // one second and gone at three.
  const auto is_shown = [this] {
    Run(1);
    return scene().FieldPosition("txt_int_blackbartext").y > 0;
  };
  // The order matters: the second turn closes the zone that the first one opened, and the third
  // leaves the room.
  const Action turns[] = {[this] { Press("gzz_cellar_barrel"); }, [this] { Get<Travel>().CloseSubRoom(); },
                          [this] { Get<Travel>().GotoRoom("rm_loft"); }};
  for (const Action& turn : turns) {
    Get<int_blackbartext>().BBTShow("dark");
    EXPECT_TRUE(is_shown());
    turn();
    EXPECT_TRUE(is_shown());
    Run(1);
    EXPECT_FALSE(is_shown());
  }
}

TEST_F(RecordsTest, ARemarkCanBeReadWhenItsPlaceClosesByItself) {
  // Eighty letters take longer to read than the waits up to the first check, so the remark would
  // still be due when its zone has shut.
  const std::string remark(80, 'a');
  const auto is_shown = [this] { return scene().FieldPosition("txt_int_blackbartext").y > 0; };
  // The pass without turning away must come first, because the other one ends in the loft, where
  // there is no barrel to press. At the first check 3.6 seconds have passed since the remark
  // began, and three seconds later it must be gone in both passes.
  for (const bool turns_away : {false, true}) {
    Press("gzz_cellar_barrel");
    Run(2);
    Get<int_blackbartext>().BBTShow(remark);
    Run(0.4);
    Get<Travel>().ShutSubRoom();
    Run(1);
    if (turns_away) Get<Travel>().GotoRoom("rm_loft");
    Run(2.2);
    EXPECT_EQ(is_shown(), !turns_away);
    Run(3);
    EXPECT_FALSE(is_shown());
  }
}

TEST_F(RecordsTest, AllSpotsOpenWhatAClickOpensAndAFinishedZoneGoes) {
  Press("gzz_cellar_barrel");
  Press("obj_barrel_right");
  Press("obj_barrel_right");
  EXPECT_FALSE(Done("clk_lock"));
  // Without a second argument the saved game goes on, so the spot pressed before still counts and
  // the left one alone completes the lock.
  Start("cellar_level");
  Press("gzz_cellar_barrel");
  EXPECT_FALSE(scene()["obj_barrel_right"].input) << "that was pressed before the game was left";
  Press("obj_barrel_left");
  Run(2);
  EXPECT_TRUE(Done("clk_lock"));
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_barrel");
  // The checks look at the moments right after the press: at 0.3 seconds the barrel is still open
  // so that the coin is seen going, and about a second later it has closed by itself.
  PressAt(MiddleOf("spr_barrel_coin"));
  Run(0.3);
  EXPECT_TRUE(Get<Travel>().IsInSubRoom()) << "what was done last is seen first";
  Run(1);
  EXPECT_TRUE(Carries("coin"));
  EXPECT_FALSE(scene().Exists("gzz_cellar_barrel"));
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "");

  Start("cellar_level");
  EXPECT_FALSE(scene().Exists("gzz_cellar_barrel"));
  EXPECT_TRUE(Carries("coin"));
}

TEST_F(RecordsTest, AUseMayPlayClipsOfItsOwn) {
  GoTo("zz_crate");
  Press("spr_crate_oil");
  GoTo("");
  Input& input = app->platform.input();
  // The drag is done by hand here, so that the test can look in half a second after the drop,
  // while the clip is still playing.
  input.Press(MiddleOf("inv_oil"));
  input.Move(MiddleOf("obj_cellar_use_oil"));
  input.Release(input.Position());
  Run(0.5);
  EXPECT_TRUE(scene()["anm_cellar_hatch"].playing);
  EXPECT_FALSE(Done("use_oil")) << "the clip is still playing";
  Run(3);
  EXPECT_TRUE(Done("use_oil"));
  EXPECT_EQ(scene().Parent("spr_cellar_hook"), "obj_cellar_hatch");
}

TEST_F(RecordsTest, AUseTakesWhatStillLiesThereAndThePlaceChangesWhenTheItemHasArrived) {
  Start("cellar_level", "use_key_crate");
  // Starting at use_key_crate counts the rag as taken already. Its record is emptied and the
  // chapter started again, so that the rag lies in the crate when the key is used.
  Get<Progress>().RecordOf("get_rag") = {};
  Start("cellar_level");
  GoTo("zz_crate");
  Input& input = app->platform.input();
  input.Press(MiddleOf("inv_key"));
  input.Move(MiddleOf("obj_crate_use_key_crate"));
  Run(0.3);
  input.Release(input.Position());
  // Counted from the release, the rag is taken at once, the dust is absent at 0.3 seconds and
  // there at 0.7, the use is done by 1.6, and the candle follows by 2.2.
  EXPECT_TRUE(Done("get_rag"));
  Run(0.3);
  EXPECT_EQ(scene()["spr_crate_dust"].alp, 0);
  Run(0.4);
  EXPECT_EQ(scene()["spr_crate_dust"].alp, 1);
  EXPECT_FALSE(Done("use_key_crate"));
  Run(0.9);
  EXPECT_TRUE(Done("use_key_crate"));
  EXPECT_FALSE(Done("get_candle"));
  Run(0.6);
  EXPECT_TRUE(Done("get_candle"));
}

TEST_F(RecordsTest, ADoorOpensAndWhatHappensBehindItChangesTheRoomBefore) {
  Press("grm_cellar_loft");
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_cellar");
  Start("cellar_level", "opn_loft");
  EXPECT_EQ(Get<Hints>().hint["opn_loft"].clk_place, "grm_cellar_loft");
  Press("grm_cellar_loft");
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_loft");
  Start("cellar_level", "use_candle");
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_loft") << "the event's own room";
  EXPECT_EQ(scene()["spr_cellar_light"].alp, 0);
  Drag("inv_candle", "obj_loft_use_candle");
  Run(3);
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_cellar");
  EXPECT_EQ(scene()["spr_cellar_light"].alp, 1);
}

TEST_F(RecordsTest, AWayBackBlinksFromOneEventToAnother) {
  Start("cellar_level", "opn_loft");
  const std::string light = "grm_loft_cellar_focus";
  // This chapter has no scene files, so the light that the gate blinks with is made by hand, dark
  // at first, before the loft is entered.
  scene().Create(Kind::sprite, light).alp = 0;
  scene().Attach(light, "rm_loft");
  Press("grm_cellar_loft");
  double most = 0;
  // A blinking light may be dark at any one moment, so the brightest of thirty looks over three
  // seconds is kept.
  for (int i = 0; i < 30; ++i, Run(0.1)) most = std::max(most, scene()[light].alp);
  EXPECT_GT(most, 0.9);
  Get<Progress>().Happened("use_candle");
  // The light gets a moment to go out before the looks begin, because afterwards even one bright
  // look would fail the test.
  Run(0.2);
  most = 0;
  for (int i = 0; i < 30; ++i) Run(0.1), most = std::max(most, scene()[light].alp);
  EXPECT_EQ(most, 0);
}

TEST_F(RecordsTest, WhatHasOnlyBegunChangesNothingYet) {
  // The event is marked as begun but not as done, as if the game had been left in the middle of
  // the use.
  Get<Progress>().SetEventStart("use_oil");
  Start("cellar_level");
  EXPECT_EQ(scene()["obj_cellar_hatch"].alp, 0);
  EXPECT_TRUE(scene().Exists("obj_cellar_use_oil"));
}

TEST_F(RecordsTest, MistakesInAChapterAreTold) {
  for (const std::string& line : log)
    EXPECT_TRUE(!line.starts_with("mistake") || line.ends_with("has no text")) << line;
  // The log still holds the lines of cellar_level from SetUp, which must not count for the chapter
  // with the mistakes.
  log.clear();
  Start("mess_level", "anew");
  for (const char* name : {"get_ghost", "use_frok", "get_spoon", "inv_fork", "rm_nowhere", "rm_forgotten",
                           "bbt_mess_use_fork", "inv_plate", "obj_mess_mho_taskpanel", "get_rope", "get_jam",
                           "get_jar", "zz_oven", "get_egg", "clk_stove", "spr_mess_blot"})
    EXPECT_TRUE(IsMistake(name)) << name;
  EXPECT_FALSE(IsMistake("use_pan")) << "the pan is there before";
  EXPECT_FALSE(IsMistake("inv_spoon")) << "a use for it is still to come";
  EXPECT_TRUE(IsMistake("str_mess_echo_1"));
  EXPECT_FALSE(IsMistake("str_dialog_character_")) << "nobody says it";
}

class StudyTest : public StoryTest {
 protected:
  void SetUp() override { Start("study_level"); }
  std::string Remark() { return scene()["txt_int_blackbartext"].text; }
};

TEST_F(StudyTest, ANoteHasStepsOfItsOwnAndGoesBackElsewhere) {
  for (const char* remark : {"bbt_wrongapply_1", "bbt_wrongapply_2"}) {
    PressAt(MiddleOf("spr_study_letter"));
    Run(0.6);
    EXPECT_EQ(scene()["anm_study_seal"].alp, 1);
    // Both sides change together. In the first pass the seal is still playing, so neither the
    // remark nor the event is there; in the second the letter was seen before, and the remark
    // comes at once.
    EXPECT_EQ(Remark() == remark, Done("see_letter")) << "it unfolds only once, and before the remark";
    Run(1.5);
    EXPECT_EQ(Remark(), remark);
    PressAt({20, 700});
    Run(0.28);
    EXPECT_NEAR(scene()["spr_study_letter_big"].pos_x, 100, 20);
    Run(1);
    EXPECT_EQ(scene()["spr_study_lamp"].alp, 1);
  }
  Start("study_level");
  PressAt(MiddleOf("spr_study_letter"));
  Run(0.6);
  EXPECT_EQ(Remark(), "bbt_wrongapply_3") << "nor does it unfold again in a saved game";
}

TEST_F(StudyTest, NothingHappensBeforeWhatComesFirst) {
  // SetUp has already started the chapter without this setting, so it is started again.
  config["edition.collector"] = "true";
  Start("study_level");
  Get<Travel>().GotoRoom("rm_porch");
  WaitUntilFree();
  const auto press_all = [this] {
    GoTo("zz_basket");
    Press("spr_basket_plum");
    GoTo("");
    // The list comes last. In the first round after the pear nothing else can give way yet, so
    // that round ends with see_list alone, and the restart makes the rest depend on the saved
    // event.
    for (const char* thing : {"obj_porch_gate", "spr_porch_collect", "spr_porch_list"}) {
      Press(thing);
      WaitUntilFree();
      if (!Get<Notes>().GetOpenedNoteName().empty()) {
        EXPECT_EQ(Remark(), "bbt_porch_list");
        PressAt({20, 700});
      }
      Run(1);
    }
  };
  press_all();
  for (const char* event : {"see_list", "get_plum", "clk_gate", "get_collect_item_1_1"})
    EXPECT_FALSE(Done(event)) << event;
  GoTo("zz_basket");
  Press("spr_basket_pear");
  const std::vector<std::string> order = {"see_list", "get_plum", "clk_gate", "get_collect_item_1_1"};
  for (const std::string& event : order) {
    press_all();
    EXPECT_TRUE(Done(event)) << event;
    if (event == order.front()) Start("study_level");
  }
}

TEST_F(StudyTest, AClueTellsAgainAndLetsAPressBesideItThrough) {
  const std::string clue = "spr_study_ink_popup_light";
  for (int time = 0; time < 2; ++time) {
    Press(clue);
    Run(1);
    // The bubble sits 30 to the right and 65 below the corner given in notes_at, that is 300 + 30
    // and 150 + 65.
    EXPECT_EQ(scene().FieldPosition("obj_int_cluepopup_study_ink_1"), (Point{330, 215}));
    PressAt(scene().FieldPosition("obj_int_cluepopup_study_ink_1"));
    Run(1);
    EXPECT_TRUE(Done("see_clue_ink"));
    // The light is gone after the first reading, yet the same place can still be pressed to read
    // the clue again.
    EXPECT_EQ(scene()[clue].alp, 0);
  }
  Press(clue);
  Run(1);
  Press("spr_study_screwdriver");
  EXPECT_TRUE(Carries("screwdriver"));
  EXPECT_FALSE(scene().Exists("obj_int_cluepopup_study_ink_1"));
}

TEST_F(StudyTest, AZoneGrowsOutOfItsPlaceAndItsCrossMayWait) {
  PressAt(MiddleOf("gzz_study_desk"));
  Run(0.05);
  EXPECT_NEAR(scene().FieldPosition("zz_desk").x, 900, 30);
  EXPECT_TRUE(scene()["spr_study_dust"].alp > 0);
  Run(1);
  Press("obj_int_frame_subroom_button_zz_desk");
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "zz_desk");
  Get<int_frame_subroom>().BlockClose(false);
  Press("obj_int_frame_subroom_button_zz_desk");
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "");
  EXPECT_EQ(scene()["spr_study_dust"].alp, 0);
}

TEST_F(StudyTest, AnItemStaysAtThePointerForItsNextPlace) {
  Press("spr_study_screwdriver");
  Drag("inv_screwdriver", "obj_study_use_screwdriver_1");
  EXPECT_EQ(app->platform.input().Dragged(), "inv_screwdriver");
  EXPECT_TRUE(Done("use_screwdriver_1"));
  app->platform.input().Move({20, 20});
  // While the lock is held the game is busy. A press beside any place must then leave the item at
  // the pointer, and the press over the right place further down must not be lost.
  int_lock::Held busy = Get<int_lock>().Hold();
  PressAt({20, 20});
  busy = nullptr;
  Run(0.1);
  EXPECT_EQ(app->platform.input().Dragged(), "inv_screwdriver") << "a press in haste doesn't put it back";
  app->platform.input().Move(MiddleOf("obj_study_use_screwdriver_2"));
  busy = Get<int_lock>().Hold();
  PressAt(MiddleOf("obj_study_use_screwdriver_2"));
  busy = nullptr;
  WaitUntilFree();
  EXPECT_TRUE(Done("use_screwdriver_2"));
  EXPECT_FALSE(Carries("screwdriver"));
}

TEST_F(StudyTest, TheMagnifierShowsWhatIsHidden) {
  Get<Travel>().GotoRoom("rm_vault");
  WaitUntilFree();
  Press("spr_vault_wondermagnifier");
  WaitUntilFree();
  const std::string spot = "obj_vault_use_wondermagnifier", hidden = "anm_vault_rune";
  Input& input = app->platform.input();
  const auto lay_over_spot = [&] {
    input.Press(MiddleOf("inv_wondermagnifier"));
    input.Move(MiddleOf(spot));
    Run(0.5);
    EXPECT_FALSE(Carries("wondermagnifier"));
  };
  const auto put_away = [&] {
    input.Release(input.Position());
    Run(1);
    EXPECT_TRUE(Carries("wondermagnifier"));
    EXPECT_FALSE(scene()["rm_vault_loupe"].visible);
    EXPECT_EQ(scene()[hidden].alp, 0);
  };
  lay_over_spot();
  EXPECT_EQ(scene()[hidden].alp, 0) << "it is too dark yet";
  put_away();
  Press("spr_vault_lamp");
  GoTo("zz_niche");
  lay_over_spot();
  EXPECT_FALSE(scene()["rm_vault_loupe"].visible) << "the niche lies over it";
  put_away();
  GoTo("");
  // The short visit comes first, since see_rune stays done once it has happened. Half a second
  // shows the rune but doesn't count, and three seconds more do.
  for (const bool stays : {false, true}) {
    lay_over_spot();
    EXPECT_EQ(Remark(), "bbt_loupe_active");
    EXPECT_EQ(scene()[hidden].alp, 1);
    if (stays) Run(3);
    put_away();
    EXPECT_EQ(Done("see_rune"), stays);
  }
}

TEST_F(StudyTest, AnotherMagnifierFindsSeveralPointsAndMayBeGoneThen) {
  Get<Travel>().GotoRoom("rm_vault");
  WaitUntilFree();
  for (const char* item : {"tracemagnifier", "iptube"}) Press("spr_vault_" + std::string(item));
  WaitUntilFree();
  for (const char* point : {"1", "2"}) {
    // The points are set far apart so that one pass finds just one of them. This is repeated in
    // each pass because the restart builds the scene anew.
    scene()["spr_vault_point_1"].pos_x = 200;
    scene()["spr_vault_point_2"].pos_x = 800;
    Input& input = app->platform.input();
    EXPECT_TRUE(Carries("tracemagnifier"));
    EXPECT_FALSE(Done("see_traces"));
    input.Press(MiddleOf("inv_tracemagnifier"));
    input.Move({512, 100});
    Run(0.5);
    input.Move(MiddleOf("spr_vault_point_" + std::string(point)));
    Run(0.5);
    input.Release(input.Position());
    Run(1);
    // The first point must survive leaving the game, since the second pass looks for the other one
    // alone.
    if (!Done("see_traces")) Start("study_level");
    WaitUntilFree();
  }
  EXPECT_TRUE(Done("see_traces"));
  EXPECT_FALSE(Carries("tracemagnifier"));
  EXPECT_FALSE(scene()["obj_int_loupeext_drag"].visible);
  EXPECT_EQ(Get<CompositeItems>().GetCurrentInv(), "deploy_inv_iptube");
}

TEST_F(StudyTest, APlaceMayShowItsHintItself) {
  Press("obj_int_button_hint_button");
  EXPECT_TRUE(Get<HintMarks>().GetShown().empty());
  // While the room shows the way itself, no mark appears and the button has not begun to reload.
  // Both follow when the hint is asked for again.
  EXPECT_EQ(Get<int_button_hint>().GetTime(), 0);
  Run(1);
  EXPECT_FALSE(Get<HintMarks>().GetShown().empty());
  EXPECT_GT(Get<int_button_hint>().GetTime(), 0.9);
}
