// The windows over the game: how they lie over one another, and what the player sets in them.
#include "interface/windows.h"

#include "interface/int_dialog_video.h"
#include "interface/int_pause.h"
#include "platform/text.h"
#include "test_level.h"

// Works on the windows through presses, keys and calls as a player and the game would, in the
// level of bare rooms.
class WindowsTest : public LevelTest {
 protected:
  // Waits until the window has stopped growing, since one that is still moving takes no presses.
  void Open(const std::string& window) {
    Get<Windows>().DialogWindowShow(window);
    Run(0.5);
  }
  // The windows that lie open, as long as they take presses "!".
  std::string Shown() {
    // The children come from the lowest to the topmost, and 11 is the length of "wnd_dialog_".
    // With the game mode over the options this gives "options gamemode! ", with a blank after each
    // window.
    std::string shown;
    for (const std::string& child : scene().Children("int_window"))
      if (child.starts_with("wnd_dialog_")) shown += child.substr(11) + (scene()[child].input ? "! " : " ");
    return shown;
  }
  // The common window holds the id of its text. Without its first 18 characters the short name
  // remains, such as "quit". A shorter text would make substr throw, so a message must have been
  // shown before.
  std::string Message() { return scene()["txt_dialog_common"].text.substr(18); }
  Input& input() { return app->platform.input(); }
  double Setting(const char* name) { return app->platform.settings[name]; }
};

TEST_F(WindowsTest, TheOneOnTopTakesPressesInWhateverOrderTheyClose) {
  Open("options");
  Open("gamemode");
  Open("gamemode_custom");
  EXPECT_EQ(Shown(), "options gamemode gamemode_custom! ");
  Open("gamemode");  // it is open already
  // Closed from the middle of the pile, and twice: the second call must not close anything else,
  // and the topmost keeps the presses.
  Get<Windows>().WindowHide("wnd_dialog_gamemode");
  Get<Windows>().WindowHide("wnd_dialog_gamemode");
  Run(0.5);
  EXPECT_EQ(Shown(), "options gamemode_custom! ");
  Get<Windows>().WindowHide("wnd_dialog_gamemode_custom");
  // While the topmost shrinks, neither it nor the one below takes presses, so a hasty press can't
  // reach the wrong window.
  Run(0.1);
  EXPECT_EQ(Shown(), "options gamemode_custom ");
  // Asked for again while it shrinks, the window has to grow back instead of vanishing at the end
  // of its way.
  Get<Windows>().DialogWindowShow("gamemode_custom");  // on its way out
  Run(0.35);
  EXPECT_EQ(Shown(), "options gamemode_custom! ");
  // Both are closed before the upper one has finished growing. The options may take presses again
  // when neither is left above them.
  Get<Windows>().DialogWindowShow("gamemode");
  Run(0.1);
  Get<Windows>().WindowHide("wnd_dialog_gamemode_custom");
  Get<Windows>().WindowHide("wnd_dialog_gamemode");
  Run(0.5);
  EXPECT_EQ(Shown(), "options! ");
  Get<Windows>().WindowHide("wnd_dialog_options");
  Run(0.5);
  EXPECT_EQ(Shown(), "");
  // The dark sheet behind the windows catches presses meant for the game, so it has to let go when
  // the last window is gone.
  EXPECT_FALSE(scene()["spr_int_window_blackback"].input) << "the game can be played again";
}

TEST_F(WindowsTest, EscapeClosesWhatLiesOnTopAndThenOpensTheOptions) {
  Get<Travel>().GotoSubRoom("zz_desk");
  Run(1);
  Open("options");
  Open("gamemode");
  // The lock must stop the player from acting in the game, but not from closing a window, so the
  // next two Escapes work.
  int_lock::Held lock = Get<int_lock>().Hold();  // it lies below the windows
  Escape();
  EXPECT_EQ(Shown(), "options! ");
  Escape();
  EXPECT_EQ(Shown(), "");
  Escape();
  EXPECT_TRUE(Get<Travel>().IsInSubRoom()) << "held back by the lock";
  // Giving up the hold frees the player, and the same key now closes the zone. With no zone left
  // either, the next Escape opens the options.
  lock = nullptr;
  Escape();
  EXPECT_FALSE(Get<Travel>().IsInSubRoom());
  Escape();
  EXPECT_EQ(Shown(), "options! ");
  // A change of rooms must not keep the player from closing an open window.
  Get<Travel>().GotoRoom("rm_attic");
  Run(0.1);
  Escape();
  EXPECT_EQ(Shown(), "");
}

TEST_F(WindowsTest, AnAnswerGrowsOutOfThePointerAndWhatComesByItselfOutOfTheMiddle) {
  const auto begins_at = [this] {
    const Object& window = scene()["wnd_dialog_common"];
    // Read before any time passes, this is the point from which the window begins to grow.
    // Afterwards it is left to grow and closed, to make room for the next one.
    const Point at{window.pos_x, window.pos_y};
    Run(0.5);
    Escape();
    return at;
  };
  scene()["rm_hall"].inputrect = Rect{0, 0, 1024, 768};
  // The window has to be asked for from within a press for the pointer to count. The second
  // message comes outside of one and so begins in the middle of the 1024 x 768 screen.
  scene()["rm_hall"].event_mdown = [this] { Get<Windows>().Tell("support"); };
  PressAt({200, 100});
  EXPECT_EQ(begins_at(), (Point{200, 100}));
  Get<Windows>().Tell("noaudio");
  EXPECT_EQ(begins_at(), (Point{512, 384}));
}

TEST_F(WindowsTest, TimeStandsStillUntilTheLastReasonIsGone) {
  // Lets 0.1 s pass and looks whether the stopwatch has moved. It runs time itself, so each call
  // also brings the game forward.
  const auto stands_still = [this] {
    const double before = scene()["tmr_clock"].time;
    Run(0.1);
    return scene()["tmr_clock"].time == before;
  };
  scene().Create(Kind::timer, "tmr_clock").stopwatch = true;
  // The clock must hang in the part of the scene that is paused; anywhere else it might go on
  // below an open window.
  scene().Attach("tmr_clock", "zt_level_internal");
  scene()["tmr_clock"].playing = true;
  EXPECT_FALSE(stands_still());
  Open("options");
  EXPECT_TRUE(stands_still());
  // Two more reasons join the open options: a pause and a wait. They may end in another order than
  // they came, and time goes on when the last of the three is gone.
  app->platform.messages.Send("Command_Pause_Show");
  Get<int_pause>().WaitingShow();
  // The pause covers the options, so Escape must not close them unseen. They are still there when
  // both covers are gone.
  Escape();  // nobody sees the options now
  app->platform.messages.Send("Command_Pause_Hide");
  Run(1);
  EXPECT_TRUE(scene()["obj_int_pause_pause"].visible);
  // The pause is over but the wait isn't, so the cover stays and tells the player that he has to
  // wait.
  EXPECT_EQ(scene()["spr_int_pause_pause_text"].text, "str_common_waiting");
  Get<int_pause>().WaitingHide();
  Run(1);
  EXPECT_FALSE(scene()["obj_int_pause_pause"].visible);
  EXPECT_EQ(Shown(), "options! ");
  EXPECT_TRUE(stands_still());
  Escape();
  EXPECT_FALSE(stands_still());
  // A message stops time just as the options do.
  Get<Windows>().Tell("corrupt");
  EXPECT_TRUE(stands_still()) << "no film begins below it";
}

TEST_F(WindowsTest, WhoeverDesignsALevelSeesItMoveWhileHeWorksElsewhere) {
  config["level_designer"] = "true";
  // The fixture has already started the level once without this setting, so it is started again.
  Start("test_level");
  app->platform.messages.Send("Command_Pause_Show");
  Run(0.1);
  EXPECT_FALSE(scene()["obj_int_pause_pause"].visible || scene()["zt_level_internal"].paused);
}

TEST_F(WindowsTest, AQuestionIsAnsweredOnceAndMayLeadToTheNext) {
  int answers = 0;
  Get<Windows>().Ask("reset", [&] {
    // The first answer counts 1 and the second 10, so the sum tells which of the questions were
    // answered and how often.
    ++answers;
    Get<Windows>().Ask("quit", [&] { answers += 10; });
  });
  Run(0.5);
  PressAt(MiddleOf("dialog_common_button_left"));
  // The second press comes too soon to be meant for anything else. It must neither repeat the
  // answer nor say yes to the next question, which would make 11.
  PressAt(MiddleOf("dialog_common_button_left"));
  Run(0.5);
  EXPECT_EQ(answers, 1);
  EXPECT_EQ(Message(), "quit");
  // The right button declines: the window goes, and the action isn't run.
  Press("dialog_common_button_right");
  EXPECT_EQ(answers, 1);
  EXPECT_EQ(Shown(), "");
  Get<Windows>().Tell("corrupt");
  Run(1);
  // A message has nothing to choose, so its one button is in the middle and the left one of the
  // question before must be switched off.
  EXPECT_FALSE(scene()["dialog_common_button_left"].active);
  Press("dialog_common_button_center");
  EXPECT_EQ(answers, 1);
  EXPECT_EQ(Shown(), "");
}

TEST_F(WindowsTest, MessagesWaitForEachOtherAndForTheEndOfAFilm) {
  scene().Create(Kind::video, "vid_hall").length = 3;
  scene().Attach("vid_hall", "rm_hall");
  // The test level doesn't bring the widget that shows films, so it is added here.
  Get<Interface>().WidgetAdd("int_dialog_video", 26);
  Get<int_dialog_video>().DialogVideoShow("vid_hall", [](bool) {});
  // The same message twice in a row is shown once. After "corrupt" and one "noaudio" nothing may
  // be left.
  for (const char* message : {"corrupt", "noaudio", "noaudio"}) Get<Windows>().Tell(message);
  Run(1);
  EXPECT_EQ(Shown(), "") << "nobody would read it";
  // The film lasts 3 s. At 1 s the messages are held back, and at 5 s the first one is there.
  Run(4);
  EXPECT_EQ(Message(), "corrupt");
  Press("dialog_common_button_center");
  EXPECT_EQ(Message(), "noaudio");
  Press("dialog_common_button_center");
  EXPECT_EQ(Shown(), "");
}

TEST_F(WindowsTest, OptionsCountAtOnceAndAreKept) {
  Open("options");
  Drag("dialog_options_sfx_scroll_slider", "txt_dialog_options_sfx");  // as far as it goes
  EXPECT_EQ(Setting("sfx"), 0);
  EXPECT_EQ(scene()["txt_dialog_options_sfx_value"].param[0], "0");
  Press("dialog_options_env_scroll");  // the middle of the track
  EXPECT_NEAR(Setting("env"), 0.5, 0.01);
  // Both presses count, however quick, so the setting ends where it began: the old width and no
  // tick.
  for (int press = 0; press < 2; ++press) PressAt(MiddleOf("dialog_options_widescreen_check"));  // in haste
  EXPECT_EQ(app->platform.ApplicationWidth(), 1024);
  EXPECT_EQ(scene()["spr_dialog_options_widescreen_check_light"].alp, 0);

  // The platform refuses the new mode. The player has to be told, and the tick must go back, so
  // that the options show how the screen really is.
  app->platform.apply_screen_mode = [] { return false; };
  Press("dialog_options_fullscreen_check");
  EXPECT_EQ(Message(), "fullscreen");
  Press("dialog_common_button_center");
  EXPECT_EQ(scene()["spr_dialog_options_fullscreen_check_light"].alp, 0);
  app->platform.apply_screen_mode = nullptr;
  // A change that didn't come from the options must show in them too, while they lie open.
  app->platform.SetScreenMode(true, false);  // as the window does when the desktop has changed that
  EXPECT_EQ(scene()["spr_dialog_options_fullscreen_check_light"].alp, 1);
  app->platform.SetScreenMode(false, false);

  // Closed while the player still holds the knob.
  input().Press(MiddleOf("dialog_options_voc_scroll_slider"));
  input().Move({0, 0});
  Escape();
  // Closing the window has to let go of the knob. Otherwise this move would still turn up the
  // voice, which was set to 0 above.
  input().Move({700, 0});
  EXPECT_EQ(Setting("voice"), 0);
  input().Release({700, 0});

  // A new start finds the settings as they were left.
  Start("test_level");
  EXPECT_EQ(Setting("sfx"), 0);
  EXPECT_EQ(app->platform.ApplicationWidth(), 1024);
}

TEST_F(WindowsTest, TheGameModeIsChosenWithOkAndLeftWithCancel) {
  Open("options");
  Press("dialog_options_button_gamemode");
  Press("dialog_gamemode_hardcore_check");
  // The right button cancels, so the tick at hardcore is forgotten.
  Press("dialog_gamemode_button_right");
  EXPECT_EQ(app->zt_global.gamemode, casual);
  Press("dialog_options_button_gamemode");
  Press("dialog_gamemode_custom_check");
  // The hint is switched off here and the skip value is set by the slider. Both wait, with the
  // mode itself, for the OK of the window below.
  Press("dialog_gamemode_custom_hint_check");
  Drag("dialog_gamemode_custom_skip_scroll_slider", "dialog_gamemode_custom_hint_check");
  Press("dialog_gamemode_custom_button_center");
  EXPECT_EQ(app->zt_global.gamemode, casual) << "not before the OK";
  Press("dialog_gamemode_button_left");
  EXPECT_EQ(scene()["txt_dialog_options_button_gamemode_mode"].text, "str_dialog_custom");
  Escape();
  // The choice must outlast a new start, with the details of the custom mode.
  Start("test_level");
  EXPECT_EQ(app->zt_global.gamemode, custom);
  EXPECT_FALSE(app->zt_global.gamemode_custom.hint);
  EXPECT_EQ(app->zt_global.gamemode_custom.skip_value, 15);
}

// Works with the players' list through its windows. Unless a test makes other ones, there is one
// player to begin with.
class ProfilesTest : public WindowsTest {
 protected:
  std::vector<std::string> Names() {
    std::vector<std::string> names;
    for (const Profiles::Player& player : app->platform.profiles.List()) names.push_back(player.name);
    return names;
  }
  // Needs the list of players on top. If the name is refused, the window for it stays open below
  // the message, and the caller has to leave both.
  void Add(const std::string& name) {
    Press("dialog_profile_button_center");
    input().Type(name);
    Press("dialog_addprofile_button_left");
  }
};

TEST_F(ProfilesTest, ANameIsWhatThePlayerTypedInAnyLanguage) {
  struct Case {
    const char* typed;
    const char* name;  // or the message that refuses it
  };
  Open("profile");
  // Blanks around a name are cut off, also the no-break space, and a line break inside is dropped.
  // Names that differ in capitals alone are the same one, also beyond ASCII. The last name has 20
  // letters and keeps 10: letters are counted, not bytes, since four of them take two bytes each.
  for (const Case& c :
       {Case{"  Zo\xC3\xAB ", "Zo\xC3\xAB"},
        {"ZO\xC3\x8B", "existprofile"},
        {" \xC2\xA0\t", "emptyfield"},
        {"../a\n{0}<b", "../a{0}<b"},
        {"\xE5\x90\x8D\xE5\x89\x8D", "\xE5\x90\x8D\xE5\x89\x8D"},
        {"\xD0\x90\xD0\xBD\xD0\xBD\xD0\xB0 ---------------", "\xD0\x90\xD0\xBD\xD0\xBD\xD0\xB0 -----"}}) {
    SCOPED_TRACE(c.typed);
    Add(c.typed);
    // The common window on top means that the name was refused; then the second field of the case
    // is the message.
    if (Shown().find("common!") != std::string::npos) {
      EXPECT_EQ(Message(), c.name);
      Press("dialog_common_button_center");
      Press("dialog_addprofile_button_right");
    } else {
      EXPECT_EQ(Names().back(), c.name);
    }
  }
  // Four of the six names were accepted, and there was one player before.
  EXPECT_EQ(Names().size(), 5u);
  EXPECT_FALSE(scene()["dialog_profile_button_center"].input) << "five are the most";
  // The width is that of the plain characters: {0} isn't filled in as a parameter, and < doesn't
  // begin a tag.
  EXPECT_EQ(scene().DrawSize("txt_dialog_profile_names_3").w, TextWidth("../a{0}<b", 22));
  const std::vector<std::string> names = Names();
  Start("test_level");
  EXPECT_EQ(Names(), names);
}

TEST_F(ProfilesTest, EnterAlsoPutsAwayWhatItBroughtUp) {
  Open("profile");
  Press("dialog_profile_button_center");
  input().Type(" ");
  // The first Enter tries the blank name and brings up the refusal. The second follows at once and
  // must not take it away unread; one that comes a second later may.
  input().Enter();
  input().Enter();
  Run(1);
  EXPECT_EQ(Shown(), "profile addprofile common! ") << "still to be read";
  input().Enter();
  Run(1);
  EXPECT_EQ(Shown(), "profile addprofile! ");
  Get<Windows>().Ask("quit", [] { FAIL() << "nobody has said so"; });
  Run(1);
  // Enter puts away a message but doesn't answer a question, since that could do something that
  // the player hasn't chosen.
  input().Enter();
  Run(1);
  EXPECT_EQ(Shown(), "profile addprofile common! ");
}

TEST_F(ProfilesTest, TheKeysOnTheScreenWriteAName) {
  Open("profile");
  Press("dialog_profile_button_center");
  // The x is taken back by the backspace. The keys give small letters, and the name still begins
  // with a capital.
  for (const char* key : {"a", "n", "n", "x", "backspace", "a"})
    PressAt(MiddleOf(std::string("wnd_dialog_addprofile_") + key));
  input().Enter();
  EXPECT_EQ(Names().back(), "Anna");
}

TEST_F(ProfilesTest, EachPlayerHasAStoryAndTheNextOneTakesTheDeletedOnesPlace) {
  // This belongs to the first player. Ann, who plays as soon as she is added, must begin with a
  // story of her own.
  Get<Progress>().SetEventDone("get_key");
  Open("profile");
  Add("Ann");
  EXPECT_FALSE(Done("get_key"));
  // Sets the mode for Ann, so that it can be told from the first player's when they change places.
  app->zt_global.gamemode = hardcore;
  // A press on a name marks it; it takes the OK to change who plays.
  Press("dialog_profile_names_1");
  EXPECT_EQ(app->platform.profiles.Current(), "Ann") << "not before the OK";
  Press("dialog_profile_button_left");
  EXPECT_TRUE(Done("get_key"));
  EXPECT_EQ(app->zt_global.gamemode, casual);

  Open("profile");
  // Deletes the first player, who is both marked and playing. Ann moves up and plays, with the
  // mode that she had.
  Press("dialog_profile_button_right");
  Press("dialog_common_button_left");
  EXPECT_EQ(Names(), Lines{"Ann"});
  EXPECT_EQ(app->zt_global.gamemode, hardcore);

  // The last one: somebody must play.
  Press("dialog_profile_button_right");
  Press("dialog_common_button_left");
  // Without a player Escape can't leave the window for the name; the game waits until one is
  // entered.
  Escape();
  EXPECT_EQ(Shown(), "profile addprofile! ");
  // The new Ann has the name of the deleted one but must not inherit her hardcore mode.
  input().Type("Ann");
  input().Enter();
  Run(0.5);
  EXPECT_EQ(Shown(), "profile! ");
  EXPECT_EQ(app->zt_global.gamemode, casual) << "nothing is left of the deleted one";
}

TEST_F(ProfilesTest, ManyPlayersAreAllListedAlsoUnderOneName) {
  // The running game is ended first, so that the folder can be filled by hand without the game
  // working on it too.
  app.reset();
  Alone<Profiles> folder(home + "/profiles");
  // Each added player becomes the current one, so Fay plays in the end. With the first player
  // there are seven, more than the window can add or show at once.
  for (const char* name : {"Ann", "Bob", "Cid", "Dan", "Eve", "Fay"}) folder.SetCurrent(folder.Add(name));
  // Overwrites the name of the fifth player, Dan. Now two are called Bob, which the window itself
  // would refuse.
  std::ofstream(home + "/profiles/5.name") << "Bob";
  Start("test_level");
  Open("profile");
  const auto listed = [this](int slot) {
    return scene()["txt_dialog_profile_names_" + std::to_string(slot)].text;
  };
  EXPECT_EQ(listed(5), "Fay") << "who plays is seen";
  EXPECT_FALSE(scene()["dialog_profile_button_center"].input);
  // The list has moved to its end and shows Bob, Cid, Bob, Eve and Fay. The third line is the
  // second Bob, who was Dan. Deleting has to go by the place in the list, because the name would
  // also fit the first Bob.
  Press("dialog_profile_names_3");
  Press("dialog_profile_button_right");
  Press("dialog_common_button_left");
  EXPECT_EQ(Names(), (Lines{"Player", "Ann", "Bob", "Cid", "Eve", "Fay"})) << "not the other Bob";
  // Six players in five lines leave one step to move: one press up reaches the first name and
  // switches the arrow off, one press down shows Fay again.
  Press("dialog_profile_up");
  EXPECT_EQ(listed(1), Names().front());
  EXPECT_FALSE(scene()["dialog_profile_up"].input);
  Press("dialog_profile_down");
  EXPECT_EQ(listed(5), "Fay");
}

TEST_F(ProfilesTest, TheMarkedPlayerIsDeletedWhoeverPlays) {
  Open("profile");
  Add("Ann");
  Add("Bob");
  // Bob was added last and plays, while the mark goes to Ann.
  Press("dialog_profile_names_2");
  Press("dialog_profile_button_right");
  Press("dialog_common_button_right");
  // After a No the mark is still on Ann, so the next Yes deletes her and not Bob, who goes on
  // playing.
  Press("dialog_profile_button_right");  // still the same
  Press("dialog_common_button_left");
  EXPECT_EQ(Names().size(), 2u);
  EXPECT_EQ(Names().back(), "Bob");
  EXPECT_EQ(app->platform.profiles.Current(), "Bob");
}

TEST_F(WindowsTest, AnyObjectCanBeOneAndRestWhereItIsWanted) {
  scene().Create(Kind::sprite, "wnd_letter");
  // The object needs neither a "wnd_dialog_" name nor any preparation. It comes to rest at the
  // second of the two points.
  Get<Windows>().WindowShow("wnd_letter", {100, 100}, {300, 400});
  Run(0.5);
  EXPECT_EQ(scene().FieldPosition("wnd_letter"), (Point{300, 400}));
}
