// From the first start to the menu, into the story and back.
#include "game_test.h"
#include "platform/files.h"
#include "platform/sound_files.h"
#include "rules/collection.h"
#include "shared/profile.h"

// These tests walk through the menu as a player would: pressing signs and dialog buttons, letting
// time run, then asking which room and which window are shown. Several start the game a second
// time to see what was kept, while others switch levels within the running game or end a story
// directly to reach a late state quickly. Settings that have to hold from the beginning are put
// into config before Start.
class MenuTest : public GameTest {
 protected:
  std::string Place() { return Get<Rooms>().GetCurrent(); }
  // The last child of int_window is the dialog on top. A single child does not count as a dialog,
  // so the answer is then empty, as it is with no children.
  std::string Window() {
    const std::vector<std::string> shown = scene().Children("int_window");
    return shown.size() > 1 ? shown.back() : "";
  }
};

TEST_F(MenuTest, TheCardOfAStoryShowsThePuzzleAsItWasLeftAndTouchesNothing) {
  Start("level3", "win_mgotherside");
  // A full copy, so that the comparison at the end notices a change to any compared field and not
  // just to the progress.
  const ProfileTable before = app->zt_global;
  // No event follows the @, so the story is shown where it stands, which is the puzzle Start has
  // just led to.
  const Moment moment = app->platform.take_to("std@");
  EXPECT_EQ(moment.place, "mg_mgotherside");
  EXPECT_TRUE(moment.game->scene().Exists("obj_mgotherside_game"));  // it goes when that is solved
  EXPECT_EQ(app->zt_global, before);
}

TEST_F(MenuTest, AStoryThatWaitsForAChapterStillToComeHasAPictureOnItsCard) {
  Start();
  // A chapter that has no files. The card must still name a picture that exists on disk.
  app->zt_global.Played().common.chapter = "level99";
  Start("menu", "game");
  Press("menu_but_play");
  EXPECT_TRUE(FileExists(scene()["spr_dialog_playchoice_std_miniback"].res + ".svg"));
}

TEST_F(MenuTest, OnAPhoneTheRestOfTheFilesIsWaitedFor) {
  config["phone.files"] = "download";
  // With this setting nothing arrives by itself, and the test plays the part of the download by
  // sending its messages.
  config["phone.connection"] = "never";
  Start("menu");
  EXPECT_EQ(Place(), "rm_obb");
  const auto send = [this](const char* message, const Record& fields = {}) {
    app->platform.messages.Send(message, fields);
    Run(1);
  };
  // The label holds a string key, which is looked up here to compare the words the player reads.
  const auto told = [this] { return app->platform.strings[scene()["txt_obb_progress_download"].text]; };
  // 75 of 200 is 37.5 percent and is shown as 37. The next message has a total of 0, which must
  // neither be divided by nor change the number.
  send("Event_ObbDownloadProgress", {{"total", 200}, {"progress", 75}});
  send("Event_ObbDownloadProgress", {{"total", 0}, {"progress", 0}});
  EXPECT_EQ(scene()["txt_obb_progress"].param[0], "37");
  send("Event_ObbDownloadStateChanged", {{"stateCode", 11}, {"state", "OBB_STATE_PAUSED_NEED_WIFI"}});
  EXPECT_EQ(told(), "Waiting for Wi-Fi.");
  send("Event_ObbDownloadStateChanged", {{"stateCode", 17}, {"state", "OBB_STATE_FAILED_SDCARD_FULL"}});
  EXPECT_EQ(Window(), "wnd_dialog_common");
  // The right button gives up. A press on the screen then brings the question back, and the left
  // button tries again.
  Press("dialog_common_button_right");
  EXPECT_EQ(told(), "The files could not be loaded.");
  PressAt({512, 300});  // on second thoughts
  Run(1);
  Press("dialog_common_button_left");
  EXPECT_EQ(told(), "More files are on their way.");
  send("Event_ObbDownloadCompleted");
  EXPECT_EQ(Place(), "rm_intro");

  // Now the download runs without messages from the test: it has begun right after the start and
  // is through within 8 seconds.
  config["phone.connection"] = "";  // by itself
  Start("menu");
  EXPECT_EQ(Place(), "rm_obb");
  EXPECT_NE(scene()["txt_obb_progress"].param[0], "0");
  Run(8);
  EXPECT_EQ(Place(), "rm_intro");
}

TEST_F(MenuTest, AGameBeginsWithTheIntroAndANameAndGoesOnWhereItWasLeft) {
  Start("menu");
  EXPECT_EQ(Place(), "rm_intro");
  // The number of presses the intro takes is left open; the limit of 20 keeps a stuck intro from
  // hanging the test.
  for (int presses = 0; Place() == "rm_intro" && presses < 20; ++presses) {
    PressAt({512, 300});
    Run(1);
  }
  Run(1);
  // Typing makes sense only while this dialog is open, so the test stops here if it is not.
  ASSERT_EQ(Window(), "wnd_dialog_addprofile");
  app->platform.input().Type("Ann");
  app->platform.input().Enter();
  Run(1);
  Press("menu_but_play");
  Press("dialog_gamemode_advanced_check");
  Press("dialog_gamemode_button_center");
  Run(1);
  EXPECT_EQ(Place(), "rm_agency");
  Get<Progress>().SetEventDone("get_cipher");
  Get<Travel>().GotoRoom("rm_frontarea");
  Run(2);

  // A new start, so the room, the event and the mode checked below must come from what was saved.
  Start("menu", "game");
  Press("menu_but_play");
  Press("dialog_playchoice_std_button_play");
  Run(1);
  EXPECT_EQ(Place(), "rm_frontarea");
  EXPECT_TRUE(Done("get_cipher"));
  EXPECT_EQ(app->zt_global.gamemode, advanced);

  // Anew: nothing is lost before the new game begins.
  Start("menu", "game");
  Press("menu_but_play");
  Press("dialog_playchoice_std_button_reset");
  Press("dialog_common_button_left");
  // Leaves at the choice of the mode, after the reset was already confirmed. The old progress must
  // still be there; only going through with the choice, as in the second round, clears it.
  Escape();
  EXPECT_TRUE(app->zt_global.progress["std"].events["get_cipher"].done);
  Press("menu_but_play");
  Press("dialog_playchoice_std_button_reset");
  Press("dialog_common_button_left");
  Press("dialog_gamemode_button_center");
  Run(1);
  EXPECT_EQ(Place(), "rm_agency");
  EXPECT_FALSE(Done("get_cipher"));
}

TEST_F(MenuTest, EverySignLeadsSomewhereAndEscapeLeadsBack) {
  Start("menu", "game");
  // The game is already running, so the setting is changed in the platform and the menu is loaded
  // again to take it up.
  app->platform.config.Set("edition.collector", "true");
  Get<Levels>().LevelSwitch("menu", "game");
  Run(1.5);
  app->platform.input().Enter();  // the first player
  Run(1);
  for (const char* sign :
       {"play", "options", "profile", "credits", "extra", "moregames", "guide", "gear", "quit"}) {
    SCOPED_TRACE(sign);
    Press(std::string("menu_but_") + sign);
    // A sign may lead to another room, a dialog, the sub menu or the guide; one of them is enough.
    // After Escape the first three are checked to be gone again.
    EXPECT_TRUE(Place() != "rm_menu" || !Window().empty() || scene()["menu_port_hub_sub_menu"].visible ||
                Get<Interface>().GetIntShown() == "int_strategy_guide");
    Escape();
    EXPECT_EQ(Place(), "rm_menu");
    EXPECT_EQ(Window(), "");
    EXPECT_FALSE(scene()["menu_port_hub_sub_menu"].visible);
  }
  Press("menu_but_extra");
  for (const char* thing : {"bonus_chapter", "mysteryroom", "expedition", "achievements", "collectibles"}) {
    SCOPED_TRACE(thing);
    Press(std::string("btn_extra_") + thing);
    EXPECT_TRUE(Place() != "rm_extra" || !Window().empty());
    Escape();
    EXPECT_EQ(Place(), "rm_extra");
    EXPECT_EQ(Window(), "");
  }
  Escape();
  // The first Escape went from the extras to the menu. This one asks whether to quit, and the left
  // button agrees.
  Escape();
  Press("dialog_common_button_left");
  EXPECT_TRUE(app->platform.HasQuit());
}

TEST_F(MenuTest, ASecondPressOnASignBelongsToIt) {
  config["edition.collector"] = "true";
  // With a story begun, play offers the stories to choose from; a new player would be asked for
  // the mode instead.
  Start("level1");
  const struct {
    std::string sign, leads_to;
    // Seconds between the first and the second press, chosen for each sign.
    double later;
  } signs[] = {{"play", "rm_menu wnd_dialog_playchoice", 1},
               {"extra", "rm_extra ", 1.3},
               {"moregames", "rm_moregames ", 0.8}};
  for (const auto& [sign, leads_to, later] : signs) {
    Start("menu", "game");
    // Measured once, because the sign may be gone or covered when the same spot is pressed again.
    const Point at = MiddleOf("menu_but_" + sign);
    for (const double waited : {later, 2.0}) {
      PressAt(at);
      Run(waited);
    }
    // Room and window are compared as one text, so "rm_extra " with its closing blank also says
    // that no window is open.
    EXPECT_EQ(Place() + " " + Window(), leads_to);
  }
}

TEST_F(MenuTest, TheStandardEditionHasPicturesAndMusicAndSaysWhereTheRestIs) {
  Start("menu", "game");
  // With a player in place the second start does not ask for a name, which would cover the menu.
  app->platform.profiles.Add("Ann");
  Start("menu", "game");
  Press("menu_but_extra");
  Press("btn_extra_collectibles");
  EXPECT_EQ(scene()["txt_dialog_common"].text, "str_dialog_common_forcollectors");
  Escape();
  // Comes after the presses above so that their clicks are not counted.
  Listen();
  const auto clicks = [&] { return std::ranges::count(heard.sounds, "sfx assets/audio/aud_click_menu"); };
  Press("btn_extra_wallpapers");
  EXPECT_EQ(clicks(), 0) << "they are shown already";
  Press("btn_extra_music");
  EXPECT_EQ(clicks(), 1);
}

TEST_F(MenuTest, AroundALargePictureThePointerShowsTheWayBack) {
  config["edition.collector"] = "true";
  Start("menu", "extra");
  // The thing has to be found before its large picture can be opened.
  app->zt_global.collection.insert(Collection::ThingEvent("1_2"));
  Press("btn_extra_collectibles");
  Press("obj_collectibles_collect_1_2");
  EXPECT_TRUE(app->platform.cursor.picture.ends_with("cursor_down")) << app->platform.cursor.picture;
}

TEST_F(MenuTest, WhoeverIsToBeDeletedIsNamed) {
  Start("menu", "game");
  app->platform.profiles.Add("Ann of Kestrelmoor");
  Start("menu", "game");
  Press("menu_but_profile");
  Press("dialog_profile_button_right");
  EXPECT_EQ(scene()["txt_dialog_common"].text, "str_dialog_common_delprofile");
  // The sentence is a string key and the name travels beside it as a parameter, so both are
  // checked.
  EXPECT_EQ(scene()["txt_dialog_common"].param[0], "Ann of Kestrelmoor");
}

TEST_F(MenuTest, PicturesAndMusicCanBeKept) {
  // Points both folders at the test's own, so nothing is written into the player's real ones.
  config["pictures"] = config["music"] = home;
  config["edition.collector"] = "true";
  Start("menu", "extra");
  Listen();
  // Agrees to keep the file, reads the answer and closes it. The common beginning is cut off, so
  // str_dialog_common_picturekept returns as picturekept.
  const auto keep = [this](const std::string& button) {
    Press("btn_extra_" + button);
    Press("dialog_common_button_left");
    const std::string answer = scene()["txt_dialog_common"].text;
    Press("dialog_common_button_center");
    return answer.substr(std::string("str_dialog_common_").size());
  };
  // Both are made when the game is built.
  const bool has_picture = FileExists(PictureFile("assets/levels/menu/rm_menu/rm_menu"));
  EXPECT_EQ(keep("set"), has_picture ? "picturekept" : "nopicture");
  EXPECT_EQ(FileExists(home + "/The agency at midnight.webp"), has_picture);
  Press("btn_extra_music");
  EXPECT_EQ(scene()["spr_extra_stop_1"].alp, 1) << "it plays already";
  const bool has_music = FileExists(SoundFile("assets/audio/aud_main_theme_mus"));
  EXPECT_EQ(keep("save"), has_music ? "musickept" : "nomusic");
  EXPECT_EQ(FileExists(home + "/The lamp in the window.ogg"), has_music);
}

TEST_F(MenuTest, TheBonusChapterIsOpenToWhoeverBeganWithIt) {
  config["edition.collector"] = "true";
  Start("level1");
  // Beginning the bonus chapter is enough to open it: the main story was started but not ended.
  Start("levelext");
  Start("menu", "game");
  Press("menu_but_play");
  Press("spr_dialog_playchoice_ext");
  Run(1);
  EXPECT_EQ(Place(), "rm_memoryroom");
}

TEST_F(MenuTest, WhoCannotBeSavedIsToldAndPlaysAllTheSame) {
  // A plain file takes the name of the folder, so the profiles cannot be written there.
  folder.Write("profiles", "no folder");
  Start("menu", "game");
  EXPECT_EQ(scene()["txt_dialog_common"].text, "str_dialog_common_cannotsave");
  Press("dialog_common_button_center");
  EXPECT_EQ(Window(), "") << "no name is asked for";
  Press("menu_but_profile");
  Press("dialog_profile_button_right");
  EXPECT_EQ(Window(), "wnd_dialog_profile") << "there is nobody to delete";
  Press("dialog_profile_button_left");
  Press("menu_but_play");
  Press("dialog_gamemode_button_center");
  Run(1);
  EXPECT_EQ(Place(), "rm_agency");
  Get<Progress>().SetEventDone("get_cipher");
  // Switches within the running game instead of calling Start, since the progress lives in memory
  // only.
  Get<Levels>().LevelSwitch("menu", "game");
  Run(1.5);
  EXPECT_EQ(Window(), "");
  EXPECT_TRUE(app->zt_global.progress["std"].events["get_cipher"].done) << "as long as the game runs";
}

TEST_F(MenuTest, AStoryThatIsOverEndsWithTheCreditsAndCanBeginAgain) {
  Start("level1");
  Get<Levels>().EndStory();
  Run(1);
  EXPECT_EQ(Place(), "rm_credits");
  // Long enough for the credits to run out and return to the menu without a press.
  Run(60);
  EXPECT_EQ(Place(), "rm_menu");
  Press("menu_but_play");
  Press("spr_dialog_playchoice_std");
  EXPECT_EQ(scene()["txt_dialog_common"].text, "str_dialog_common_finishstd");
  Press("dialog_common_button_left");
  Press("dialog_gamemode_button_center");
  Run(1);
  EXPECT_EQ(Place(), "rm_agency");
}

TEST_F(MenuTest, ALongEntryOfTheCreditsBeginsTheNextPage) {
  Start("menu");
  std::string names, people = "<strings>";
  // Eight times 23 letters make 184 for each entry, so that the three cannot share one page.
  for (int i = 0; i < 8; ++i) names += "Maximilian Montgomery, ";
  for (const char* entry : {"2_1", "2_2", "2_3"})
    people += "<text id=\"credits_text_" + std::string(entry) + "\">" + names + "</text>";
  folder.Write("people.xml", people + "</strings>");
  // Loaded before going to the credits, so that these names replace the usual entries.
  app->platform.strings.Load(home + "/people");
  Get<Travel>().GotoRoom("rm_credits");
  std::set<std::string> entries;
  // Looks once a second for 30 seconds, because the pages follow one another. The set counts a
  // line once however often it is met, and all lines seen, not only the long ones, must end at 300
  // or above.
  for (int waited = 0; waited < 30; ++waited, Run(1))
    for (const std::string& page : scene().Children("obj_credits_middle"))
      for (const std::string& line : scene().Children(page)) {
        if (line.starts_with("txt_credits_text_2_")) entries.insert(line);
        EXPECT_LE(scene()[line].pos_y + scene().DrawSize(line).h, 300) << line;
      }
  EXPECT_EQ(entries.size(), 3);
}

TEST_F(MenuTest, AStoryThatIsOverOpensTheBonusChapter) {
  config["edition.collector"] = "true";
  Start("level1");
  Get<Levels>().EndStory();
  Run(60);
  EXPECT_EQ(Place(), "rm_menu");
  EXPECT_EQ(scene()["txt_dialog_common"].text, "str_dialog_common_bonusunlock");
  Escape();
  Press("menu_but_extra");
  Press("btn_extra_bonus_chapter");
  // From the extras the bonus chapter first asks for the mode. The test backs out twice and takes
  // the way over play instead, which begins without that question.
  EXPECT_EQ(Window(), "wnd_dialog_gamemode");
  Escape();
  Escape();
  Press("menu_but_play");
  Press("dialog_playchoice_ext_button_play");
  Run(1);
  EXPECT_EQ(Place(), "rm_memoryroom") << "at once";
  EXPECT_EQ(app->zt_global.currentprogress, "ext");

  // Ending the second story must give another message than the first did, and its card now says
  // that it is finished.
  Get<Levels>().EndStory();
  Run(60);
  EXPECT_EQ(scene()["txt_dialog_common"].text, "str_dialog_common_secretunlock");
  Escape();
  Press("menu_but_play");
  Press("dialog_playchoice_ext_button_play");
  EXPECT_EQ(scene()["txt_dialog_common"].text, "str_dialog_common_finishext");
}
