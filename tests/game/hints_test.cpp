// The hint button, the game modes and the controls of the play screen.
#include "content/chapter.h"
#include "content/story_room.h"
#include "interface/int_button_hint.h"
#include "interface/int_button_skip.h"
#include "interface/int_dialog_hint.h"
#include "rules/minigames.h"
#include "shared/game_modes.h"
#include "story_test.h"

namespace {

class rm_lobby : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override {}
};

// A minigame with nothing to play. It passes on to the log what the controls ask of it, so a test
// can read there which call has arrived, and skipping it counts as winning.
class mg_dial : public Minigame {
  using Minigame::Minigame;
  void Init() override {
    scene.Create(Kind::plain, name);
    // Links the event to this place; the same name is reported by Skip and used to look up the
    // saved record.
    game.AddRow({"win_dial", name});
  }
  void Open() override { Get<Minigames>().MiniGameShow(*this, "", true); }
  void PreClose() override { Get<Minigames>().MiniGameHide(); }
  void Reset() override { platform.Log("reset"); }
  void ChangeDifficulty(int difficulty) override { platform.Log("difficulty " + std::to_string(difficulty)); }
  void Skip() override {
    Get<Minigames>().MiniGameHide();
    Get<Progress>().Happened("win_dial");
  }
};

class dial_level : public Chapter {
  using Chapter::Chapter;
  void Describe() override { game.room_names = {"mg_dial", "rm_lobby"}; }
};

}  // namespace

// The level lists its rooms by name and the tests start and enter them by name, so each class is
// registered under exactly that string.
template struct Registered<rm_lobby, "rm_lobby">;
template struct Registered<mg_dial, "mg_dial">;
template struct Registered<dial_level, "dial_level">;

class HintsTest : public StoryTest {
 protected:
  // What the player sees after a press on the button.
  std::vector<std::string> Ask() {
    Run(2);
    // GetTime runs from 1 down to 0, and 0 means ready. Clearing the wait here lets a test ask
    // again and again; a test about the wait itself must press the button directly instead.
    Get<int_button_hint>().Reload(0);
    Press("obj_int_button_hint_button");
    return Get<HintMarks>().GetShown();
  }

  void Play(GameMode mode) {
    app->zt_global.gamemode = mode;
    // Setting the field isn't enough in these tests; the modes are told to take it over.
    Get<GameModes>().UpdateGameMode();
  }
};

using Marks = std::vector<std::string>;

TEST_F(HintsTest, LeadFromAnywhereInTheRoomToTheStep) {
  Start("level1", "use_decorativehandle");
  EXPECT_EQ(Ask(), Marks{"gzz_agency_desktop"});
  EXPECT_EQ(Get<int_button_hint>().GetTime(), 0) << "the way there costs nothing";
  GoTo("zz_cardindex");
  // This zone isn't on the way to the step, so the hint points at the button that leaves it.
  EXPECT_EQ(Ask(), Marks{"obj_int_frame_subroom_button_zz_cardindex"});
  GoTo("zz_desktop");
  EXPECT_EQ(Ask(), (Marks{"inv_decorativehandle", "obj_desktop_use_decorativehandle"}));
  // A wait has begun, and the second that Press lets pass has already taken a little off it: with
  // thirty seconds in all, about 0.97 is left.
  EXPECT_GT(Get<int_button_hint>().GetTime(), 0.9);
  Run(8);
  // The ring on the carried item goes first, while the one on its target stays.
  EXPECT_EQ(Get<HintMarks>().GetShown(), Marks{"obj_desktop_use_decorativehandle"});
  EXPECT_GT(scene()["obj_hint_obj_desktop_use_decorativehandle"].alp, 0.8)
      << "not everybody looks up at once";
  Press("inv_decorativehandle");
  EXPECT_EQ(Get<HintMarks>().GetShown().size(), 1) << "where does it belong?";
  Press("obj_int_button_menu");
  Escape();
  EXPECT_EQ(Get<HintMarks>().GetShown().size(), 1) << "a control is no answer to a hint";
  Press("inv_decorativehandle");
  PressAt({512, 700});
  // PressAt gives the game no time, so the marks must be gone with the press itself and not after
  // a fade.
  EXPECT_EQ(Get<HintMarks>().GetShown(), Marks());
  Run(1);
  EXPECT_EQ(Ask().size(), 2);
  Press("obj_desktop_telephone");
  EXPECT_EQ(Get<HintMarks>().GetShown(), Marks()) << "something else was pressed";
  EXPECT_EQ(Ask().size(), 2);
  GoTo("");
  EXPECT_EQ(Get<HintMarks>().GetShown(), Marks());
}

TEST_F(HintsTest, RingAlsoWhatIsOnItsWay) {
  // Must be set before Start, which hands the settings to the new game. With only two slots the
  // item lies outside the visible part of the bar.
  config["inventory.slots"] = "2";
  Start("level1", "use_diamondring");
  Ask();
  Run(0.5);
  const Point item = MiddleOf("inv_diamondring"), ring = scene().FieldPosition("obj_hint_inv_diamondring");
  EXPECT_LT(std::hypot(ring.x - item.x, ring.y - item.y), 1) << "it was scrolled away";
  const std::string place = "obj_rizidursoffice_use_diamondring";
  const double before = scene().FieldPosition("obj_hint_" + place).x;
  // The object is moved under its ring, and the ring has to follow within a tenth of a second.
  scene()[place].pos_x += 50;
  Run(0.1);
  EXPECT_NEAR(scene().FieldPosition("obj_hint_" + place).x, before + 50, 1);
}

TEST_F(HintsTest, LeaveTheBarOpenForWhoLooksAtTheItem) {
  Start("level1", "use_letterknife");
  app->zt_global.inventory_autohide = true;
  // The mark is shown directly, without the button, so only its own effect on the bar is tested:
  // open after 8 seconds, closed again by 14.
  Get<HintMarks>().HintShowAnim("inv_letterknife");
  Run(8);
  EXPECT_TRUE(Get<int_inventory>().IsOpen());
  Run(6);
  EXPECT_FALSE(Get<int_inventory>().IsOpen());
}

TEST_F(HintsTest, PointPastTheOpenedItemAtAStepInTheRoom) {
  Start("level1", "use_diamondring");
  OpenItem("inv_ipturtle");
  EXPECT_EQ(Ask(), (Marks{"inv_diamondring", "obj_rizidursoffice_use_diamondring"}));
  EXPECT_EQ(Get<CompositeItems>().GetCurrentInv(), "");
  EXPECT_GT(Get<int_button_hint>().GetTime(), 0.9);
}

TEST_F(HintsTest, LeadThroughOneZoneIntoTheOther) {
  Start("level1", "use_decorativehandle");
  // The way to the desktop now leads through the card index. From the room the hint shows the
  // first zone, inside it the second, and in a zone off this way the button that leads out.
  scene().Attach("gzz_agency_desktop", "zz_cardindex");
  EXPECT_EQ(Ask(), Marks{"gzz_agency_cardindex"});
  GoTo("zz_cardindex");
  EXPECT_EQ(Ask(), Marks{"gzz_agency_desktop"});
  GoTo("zz_correspondence");
  EXPECT_EQ(Ask(), Marks{"obj_int_frame_subroom_button_zz_correspondence"});
}

TEST_F(HintsTest, CostEnergyOnlyWhenTheyShowTheStepItself) {
  config["edition.free_to_play"] = "true";
  config["phone.energy"] = "0";
  Start("level1", "use_decorativehandle");
  // With no energy at all the way is still shown, since only the step itself has a price.
  EXPECT_EQ(Ask(), Marks{"gzz_agency_desktop"});
  GoTo("zz_desktop");
  EXPECT_TRUE(Ask().empty());
  // The left button declines, and nothing is remembered. Next time the box against asking again is
  // ticked before the right button agrees, which is why later hints come without a question.
  Press("dialog_system_with_check_button_left");
  EXPECT_TRUE(Ask().empty()) << "who has said no is asked again";
  Press("dialog_system_with_check_ask_check");
  Press("dialog_system_with_check_button_right");
  // Consent alone shows nothing; the energy is checked as well.
  EXPECT_TRUE(Get<HintMarks>().GetShown().empty()) << "there is no energy";
  Press("spr_tutorial_close");
  app->platform.phone.Buy("free");
  EXPECT_EQ(Ask().size(), 2) << "without another question";
  EXPECT_EQ(app->platform.phone.GetEnergy(), 2);
  EXPECT_EQ(app->zt_global.agreed, std::set<std::string>{"hint"}) << "a skip is another matter";
}

TEST_F(HintsTest, PointAtTheNoteThatIsInTheWay) {
  Start("level1", "get_glasscutter");
  GoTo("zz_correspondence");
  Press("spr_correspondence_note");
  EXPECT_EQ(Ask(), Marks{"spr_correspondence_note_big"});
  Start("level1", "win_hodecoration");
  Press("spr_hodecoration_note");
  EXPECT_EQ(Ask(), Marks{"spr_hodecoration_note_big"});
  // Pointing at a note to be put away starts no wait, just like showing the way.
  EXPECT_EQ(Get<int_button_hint>().GetTime(), 0);
}

TEST_F(HintsTest, TakeThePlayerToAnotherRoom) {
  Start("level1", "use_sickle");
  Get<Travel>().GotoRoom("rm_agency");
  Run(2);
  GoTo("zz_desktop");
  Ask();
  // The step is in another room, so the hint closes the open zone and offers the journey in a
  // dialog instead of ringing something.
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "");
  EXPECT_EQ(Get<Interface>().GetIntShown(), "int_dialog_hint");
  Press("obj_int_dialog_hint_teleport_button");
  WaitUntilFree();
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_frontarea");
  EXPECT_EQ(Get<Interface>().GetIntShown(), "");
}

TEST_F(HintsTest, LeadToWhereSomethingHappensByItself) {
  Start("level1", "win_dressingtable");
  Get<Travel>().GotoRoom("rm_hall");
  Run(2);
  // Marked as done from elsewhere. What follows needs no action of the player, only presence, so
  // arriving by the hint is enough to set it off.
  Get<Progress>().SetEventDone("win_dressingtable");
  Ask();
  Press("obj_int_dialog_hint_teleport_button");
  WaitUntilFree();
  EXPECT_TRUE(Done("see_visit"));
}

TEST_F(HintsTest, FillUpAgainAsFastAsTheModeSays) {
  Start();
  RechargeButton& button = Get<int_button_hint>();
  app->zt_global.gamemode_custom.hint_value = 45;
  for (const auto& [mode, seconds] : {std::pair{casual, 30.0}, {advanced, 60.0}, {custom, 45.0}}) {
    Play(mode);
    button.Reload(1);
    Run(seconds - 1);
    // One second before the end 1 / seconds is left, for example 0.033 of thirty. The next 1.1
    // seconds go slightly past the end, where the value must stop at exactly 0.
    EXPECT_NEAR(button.GetTime(), 1 / seconds, 0.002) << mode;
    Run(1.1);
    EXPECT_EQ(button.GetTime(), 0) << mode;
  }
}

TEST_F(HintsTest, KeepTheWaitThroughAChangeOfModeAndThroughLeavingTheGame) {
  Start("level1", "use_decorativehandle");
  Play(advanced);
  Get<int_button_hint>().Reload(0.5);
  Run(6);
  Play(casual);
  // Six of sixty seconds take 0.1 off the 0.5. The change of mode keeps the share that is left,
  // not the number of seconds; from here it merely falls faster.
  EXPECT_NEAR(Get<int_button_hint>().GetTime(), 0.4, 0.01);
  Start();
  // Start itself runs the game for 1.5 seconds, hence the wide tolerance.
  EXPECT_NEAR(Get<int_button_hint>().GetTime(), 0.3, 0.1) << "a few seconds later";
}

TEST_F(HintsTest, AreRefusedWhileFillingUpAndInHardcoreMode) {
  Start("level1", "use_decorativehandle");
  Get<int_button_hint>().Reload(1);
  // Pressed directly, because Ask would clear the wait that is to cause the refusal.
  Press("obj_int_button_hint_button");
  EXPECT_TRUE(Get<HintMarks>().GetShown().empty());
  EXPECT_EQ(scene()["txt_int_dialog"].text, "hnt_not_ready");
  PressAt({512, 20});
  Play(hardcore);
  // Ask has cleared the wait, so this refusal comes from the mode alone.
  EXPECT_TRUE(Ask().empty());
  EXPECT_EQ(scene()["txt_int_dialog"].text, "hnt_hardcore");
  PressAt({512, 20});
  EXPECT_TRUE(scene()["obj_int_button_hint_hardcore"].visible);
  Play(casual);
  EXPECT_FALSE(Ask().empty());
}

TEST_F(HintsTest, ShineOnTheirButtons) {
  Start();
  for (const std::string name : {"int_button_hint", "int_button_skip"})
    for (const std::string& light : {"anm_" + name + "_reload", "spr_" + name + "_ready_icon"}) {
      // Compares the middles on the screen, so a light that is shifted against its button by a
      // pixel or more is found.
      const Point lit = MiddleOf(light), button = MiddleOf("obj_" + name + "_button");
      EXPECT_LT(std::hypot(lit.x - button.x, lit.y - button.y), 1) << light;
    }
}

class MinigameButtonsTest : public HintsTest {
 protected:
  // Each test of this group begins inside the running minigame, with two seconds of its wait
  // already gone.
  MinigameButtonsTest() {
    Start("dial_level");
    Enter("mg_dial");
  }
  void Enter(const std::string& place) {
    Get<Travel>().GotoRoom(place);
    Run(2);
  }
};

TEST_F(MinigameButtonsTest, ReachTheMinigameThatRuns) {
  Press("obj_int_button_reset_impl");
  // The last line of the log was written by the minigame itself, which proves that the button
  // reached it.
  EXPECT_EQ(log.back(), "reset");
  Press("obj_int_button_cd");
  EXPECT_EQ(log.back(), "difficulty 0");
  Press("obj_int_button_skip_button");
  EXPECT_FALSE(Done("win_dial")) << "a new minigame wants to be tried first";
  EXPECT_EQ(scene()["txt_int_dialog"].text, "hnt_not_ready");
  PressAt({512, 20});
  // Enough for the wait to run out, after which the same button wins the game and the record notes
  // the skip.
  Run(30);
  Press("obj_int_button_skip_button");
  EXPECT_TRUE(Done("win_dial"));
  EXPECT_TRUE(Get<Progress>().RecordOf("win_dial").state["skip_clk"]);
}

TEST_F(MinigameButtonsTest, StandThereOnlyDuringTheMinigame) {
  const auto standing = [this] {
    Marks names;
    for (const std::string name :
         {"int_button_hint", "int_button_skip", "int_infopanel", "int_inventory_impl"})
      if (scene()[name].input) names.push_back(name);
    return names;
  };
  EXPECT_EQ(standing(), (Marks{"int_button_skip", "int_infopanel"}));
  // Showing the whole interface again must not bring back the inventory, which has no place in a
  // minigame.
  Get<Interface>().InterfaceSetVisible(true, 0);
  EXPECT_FALSE(app->platform.input().IsOpen(scene()["spr_int_inventory"])) << "a talk has ended";
  Enter("rm_lobby");
  EXPECT_EQ(standing(), (Marks{"int_button_hint", "int_inventory_impl"}));
}

TEST_F(MinigameButtonsTest, KeepTheWaitWhileThePlayerIsAway) {
  Run(10);
  Enter("rm_lobby");
  // Leaving writes the rest of the wait into the record of the minigame's event.
  const double left = Get<Progress>().RecordOf("win_dial").Number("skiptimer");
  EXPECT_LT(left, 0.7);
  // A minute would empty the wait if it ran on in the lobby. Coming back must find nearly the
  // stored value; the tolerance covers the time that Enter lets pass.
  Run(60);
  Enter("mg_dial");
  EXPECT_NEAR(Get<int_button_skip>().GetTime(), left, 0.06);
}
