// What is said and shown: talks, films, clues, the short word in a bubble, and the sounds that go with them.
#include "rules/talks.h"

#include "interface/int_cluepopup.h"
#include "interface/int_dialog.h"
#include "interface/int_dialog_character.h"
#include "interface/int_dialog_video.h"
#include "interface/int_pause.h"
#include "interface/mouth.h"
#include "platform/sound_files.h"
#include "shared/audio.h"
#include "test_level.h"

// Two records show what a test did: pressed_ counts the presses that got through to the thing in
// the room, and ends collects what the talks, films and clues reported when they were over.
class TalksTest : public LevelTest {
 protected:
  TalksTest() {
    for (const char* widget : {"int_inventory", "int_cluepopup", "int_dialog_character", "int_dialog_video",
                               "int_dialog", "int_popup"})
      Get<Interface>().WidgetAdd(widget);
    Object& thing = scene().Create(Kind::plain, "obj_hall_thing");
    thing.inputrect = Rect{300, 300, 50, 50};
    thing.event_mdown = [this] { ++pressed_; };
    scene().Attach("obj_hall_thing", "rm_hall");
    Listen();
  }

  // One speaker stands for each phrase, so this talk has three, and the empty third name means
  // that nobody is named. The end keeps only the pointer to the name, which therefore has to
  // outlive the talk, as a literal does.
  void StartTalk(const char* talk = "tea") {
    Get<Talks>().DialogCharacterStart(
        talk, {"rizidur", "selvane", ""}, [=, this] { ends += talk; }, "obj_hall_thing");
  }
  // The film lasts four seconds and lies unseen in the room until the player borrows it. Its end
  // is told whether it was skipped, and the space after each word keeps several ends apart in one
  // string.
  void StartFilm(const char* name = "vid_hall_storm", double skip_time = 0) {
    Object& film = scene().Create(Kind::video, name);
    film.length = 4;
    film.look = "film";
    film.alp = 0;
    scene().Attach(name, "rm_hall");
    Get<int_dialog_video>().DialogVideoShow(
        name, [=, this](bool skipped) { ends += skipped ? "skip " : "end "; }, {.skip_time = skip_time});
  }
  // With nothing left to close the options would open.
  void GoBack() {
    if (!Get<Interface>().GetIntShown().empty()) Escape(0);
  }
  std::string Said() { return scene()["txt_int_dialog_character"].text; }
  std::string Speaker() { return scene()["txt_int_dialog_character_name"].text; }

  // Nothing is left in the way of the next press.
  void ExpectTheRoomIsFree() {
    // Whatever still fades gets a second to finish; without it the press could be caught by
    // something that is just leaving.
    Run(1);
    // Compared with the count before, since a test may have pressed the thing already.
    const int before = pressed_;
    PressAt(MiddleOf("obj_hall_thing"));
    EXPECT_EQ(pressed_, before + 1) << app->platform.input().Hovered();
    EXPECT_EQ(Get<Interface>().GetIntShown(), "");
    EXPECT_TRUE(scene()["int_inventory"].input && scene()["int_inventory"].alp == 1);
    // The music has to be back at the player's own volume, whatever a talk or a film did to it.
    EXPECT_EQ(heard.volumes["mus"], app->platform.settings["soundtrack"]);
    EXPECT_EQ(app->platform.cursor.kind, 2);
  }

  // Ends are only ever appended, so one that comes twice shows as a repeated word and one that is
  // lost as a missing word.
  std::string ends;
  int pressed_ = 0;
};

TEST_F(TalksTest, ATalkGoesOnPhraseByPhraseWhileTheRestMakesRoom) {
  const double music = heard.volumes["mus"];
  StartTalk();
  // Presses and goes back at once and again after 0.9 seconds, while the talk is still coming in.
  // None of this may turn a phrase or end the talk.
  for (const double waited : {0.0, 0.9}) {
    Run(waited);
    PressAt({500, 300});
    GoBack();
  }
  Run(1);
  EXPECT_EQ(Said(), "str_hall_tea_1") << "that was meant for what was there before";
  EXPECT_EQ(Speaker(), "str_dialog_character_rizidur");
  EXPECT_EQ(heard.volumes["mus"], music) << "nobody has recorded this voice";
  EXPECT_EQ(scene()["int_inventory"].alp, 0);
  EXPECT_EQ(scene()["obj_hall_thing"].alp, 0);
  // Who speaks is drawn brighter than who listens; after the next phrase it is the other way
  // round.
  EXPECT_GT(scene()["spr_int_dialog_character_rizidur"].color_r,
            scene()["spr_int_dialog_character_selvane"].color_r);
  PressAt({500, 300});
  // The second press follows after 0.15 seconds, too soon to count. If it did, the talk would
  // already stand at its third phrase.
  Run(0.15);
  PressAt({500, 300});
  Run(1);
  EXPECT_EQ(Said(), "str_hall_tea_2") << "who presses twice misses nothing";
  EXPECT_EQ(Speaker(), "str_dialog_character_selvane");
  EXPECT_GT(scene()["spr_int_dialog_character_selvane"].color_r,
            scene()["spr_int_dialog_character_rizidur"].color_r);
  PressAt({500, 300});
  Run(1);
  EXPECT_EQ(scene()["obj_int_dialog_character_name"].alp, 0) << "nobody is named";
  EXPECT_EQ(ends, "");
  // The first of these ends the talk, and the second must neither report the end again nor reach
  // the room.
  PressAt({500, 300});
  PressAt({500, 300});
  Run(1);
  EXPECT_EQ(ends, "tea");
  EXPECT_EQ(scene()["obj_hall_thing"].alp, 1);
  ExpectTheRoomIsFree();
}

TEST_F(TalksTest, ThePlayerAsksWhatHeLikesEachQuestionOnce) {
  // 1 leads to the questions of 2; among their answers 4 leads to one more; 7 ends it.
  const std::vector<Turn> turns = {{.phrase = 2, .answers = {3, 4, 6}}, {.phrase = 4, .answers = {5}}};
  // Seven phrases, all by one speaker. The way through them is 1, 2, 4, 5, 6, 3, 7: after 5 the
  // questions of 2 that are left come back, and when none is left the talk goes on behind the last
  // answer.
  const std::vector<std::string> speakers(7, "rizidur");
  Get<Talks>().DialogCharacterStart("tea", speakers, [this] { ends += "tea"; }, "", turns);
  Run(1);
  // Lists the questions on offer. The first 13 characters, "str_hall_tea_", are cut off, so
  // "str_hall_tea_2_question_1" becomes "2_question_1".
  const auto rows = [this] {
    std::string texts;
    for (const char* row : {"1", "2", "3"})
      if (scene()[std::string("obj_int_dialog_character_choise_") + row].visible)
        texts += scene()[std::string("txt_int_dialog_character_choise_") + row].text.substr(13) + " ";
    return texts;
  };
  // The first press brings up the questions of the present phrase. The second lands beside them
  // and must not turn the talk, as only a question can lead on now.
  const auto ask = [this](const char* row) {
    PressAt({500, 300});
    Run(1);
    PressAt({500, 300});  // past the questions
    Press(std::string("obj_int_dialog_character_choise_") + row);
    Run(1);
    return Said();
  };
  PressAt({500, 300});
  Run(1);
  EXPECT_EQ(Said(), "str_hall_tea_2");
  EXPECT_EQ(rows(), "2_question_1 2_question_2 2_question_3 ");
  EXPECT_EQ(ask("2"), "str_hall_tea_4");
  EXPECT_EQ(rows(), "4_question_1 ");
  EXPECT_EQ(ask("1"), "str_hall_tea_5");
  EXPECT_EQ(rows(), "2_question_1 2_question_3 ") << "what was open before is open again";
  // Nobody presses for ten seconds, so the row can be chosen without a press before it. Rows move
  // up when a question is gone: the second row now holds question 3, which leads to 6.
  Run(10);
  Press("obj_int_dialog_character_choise_2");
  Run(1);
  EXPECT_EQ(Said(), "str_hall_tea_6") << "the questions came by themselves";
  EXPECT_EQ(ask("1"), "str_hall_tea_3");
  // Phrase 3 was the last answer, so a press leads to 7 and not to 4, which has been heard.
  PressAt({500, 300});
  Run(1);
  EXPECT_EQ(Said(), "str_hall_tea_7");
  PressAt({500, 300});
  ExpectTheRoomIsFree();
  EXPECT_EQ(ends, "tea");
}

TEST_F(TalksTest, TheHeroineStandsByWhereOnlyOthersSpeak) {
  // Only one speaker is given, yet the heroine has to be there too, to the right of him or her.
  Get<Talks>().DialogCharacterStart("tea", {"vira"}, {});
  const Object &vira = scene()["spr_int_dialog_character_vira"],
               &selvane = scene()["spr_int_dialog_character_selvane"];
  EXPECT_TRUE(vira.visible && selvane.visible);
  EXPECT_LT(vira.pos_x, selvane.pos_x);
}

TEST_F(TalksTest, HerFaceShowsWhomSheHearsWheneverSheDoesntSpeak) {
  const std::string she = "spr_int_dialog_character_selvane";
  // What stands behind the speaker's name, such as "_grieves", is the speaker's pose. The second
  // value is the ending of the heroine's drawing that answers it; an empty one is her plain
  // drawing.
  for (const auto& [speaker, face] : {std::pair{"vira", ""},
                                      {"rizidur_grieves", "_asks"},
                                      {"tobrin", "_doubts"},
                                      {"rivoru_hurt", ""},
                                      {"rivoru_confesses", "_worries"}}) {
    SCOPED_TRACE(speaker);
    // She speaks between two phrases of the same speaker, so her listening face is checked both
    // before and after her own pose.
    Get<Talks>().DialogCharacterStart("tea", {speaker, "selvane_reads", speaker}, {});
    Run(1);
    EXPECT_TRUE(scene()[she + face].visible);
    PressAt({500, 300});
    Run(1);
    EXPECT_TRUE(scene()[she + "_reads"].visible && !scene()[she + face].visible);
    PressAt({500, 300});
    Run(1);
    EXPECT_TRUE(scene()[she + "_reads"].visible) << "she ends her gesture first";
    Run(2);
    EXPECT_TRUE(scene()[she + face].visible && !scene()[she + "_reads"].visible);
    // The talk is closed and gets a second to leave, so that the next speaker doesn't begin by
    // interrupting it.
    GoBack();
    Run(1);
  }
}

TEST_F(TalksTest, LipsFollowTheWordsWithoutHasteAndEndShut) {
  // Writes each shape of the mouth as one character, with "-" for shut. On the way it checks that
  // shapes follow each other by a tenth of a second or more, less a little for rounding, from the
  // third shape on, and that the last comes no later than 0.2 seconds after the words.
  const auto said = [](const char* text, double seconds) {
    std::string shapes;
    double last = 0;
    for (const Spoken& now : MouthThatSays(text, seconds)) {
      EXPECT_TRUE(shapes.size() < 2 || now.time > last + 0.099) << text << " at " << now.time;
      shapes += "-=Oo"[int(now.mouth)];
      last = now.time;
    }
    EXPECT_LT(last, seconds + 0.2);
    return shapes;
  };
  // Each m shuts the lips and each a opens them, and a shut mouth is added at the end.
  EXPECT_EQ(said("Mama", 1), "-O-O-");
  EXPECT_EQ(said("Oh! You?", 2), "-o=-=o-");
  // Without any letters there is still one entry, so the mouth is told to be shut.
  EXPECT_EQ(said("", 0), "-");
  EXPECT_EQ(said("...", 1), "-");
  // Some sixty characters in two seconds leave room for only about twenty shapes, so letters have
  // to be passed over, and the mouth must still end shut.
  const std::string quick = said("Bandages in the box on the table, medicine over the hearth.", 2);
  EXPECT_TRUE(quick.size() > 8 && quick.ends_with('-')) << quick;
}

TEST_F(TalksTest, OnlyWhoSpeaksShowsAnOpenMouth) {
  Get<Talks>().DialogCharacterStart("tea", {"vira", "selvane"}, {});
  // The mouth is seen through a window, the crop of its object. It counts as open when the left
  // edge of the drawing, its middle less half its width, lies left of the window's right edge.
  const auto opened = [this](const std::string& person) {
    const Object& mouths = scene()["spr_int_dialog_character_" + person + "_mouth"];
    const Rect seen = *scene()["obj_int_dialog_character_" + person + "_mouth"].crop;
    return mouths.pos_x - mouths.draw_width / 2 < seen.x + seen.w;
  };
  bool vira = false, selvane = false;
  // Looks sixty times within 1.2 seconds and remembers whether the mouth was ever open, since a
  // single look could fall on a moment when the lips are shut.
  for (int i = 0; i < 60; ++i) Run(0.02), vira |= opened("vira"), selvane |= opened("selvane");
  EXPECT_TRUE(vira && !selvane);
  // By now the words are over, though the phrase still stands because nobody has pressed.
  Run(5);
  EXPECT_FALSE(opened("vira"));
}

TEST_F(TalksTest, WhoTakesAnotherPoseStandsWhereHeStood) {
  Get<Talks>().DialogCharacterStart("tea", {"selvane", "rivoru", "selvane_asks"}, {});
  Run(1);
  const Object &calm = scene()["spr_int_dialog_character_selvane"],
               &asking = scene()["spr_int_dialog_character_selvane_asks"];
  EXPECT_TRUE(calm.visible && !asking.visible);
  // After the first press the second phrase gets its full second. After the second only one step
  // passes, so the loop below sees the change of pose from its beginning.
  for (int phrase = 0; phrase < 2; ++phrase) PressAt({500, 300}), Run(phrase == 0 ? 1 : step_time);
  for (double waited = 0; waited < 1; waited += step_time, Run(step_time)) {
    // One of the two drawings has to be opaque at every step. If both faded at once, the room
    // would shine through the figure.
    EXPECT_TRUE((calm.visible && calm.alp == 1) || (asking.visible && asking.alp == 1)) << "seen through";
    // The new pose lies in front, so it can come in over the old one, which stays until it is
    // covered.
    EXPECT_GT(asking.pos_z, calm.pos_z);
  }
  EXPECT_TRUE(asking.visible && !calm.visible);
  EXPECT_EQ(asking.pos_x, calm.pos_x);
}

TEST_F(TalksTest, QuestionsHaveIconsAndCanKeepThePlayerWaiting) {
  Get<Talks>().DialogCharacterStart("tea", {"rizidur", "rizidur", "rizidur"}, {}, "",
                                    {{.phrase = 1, .answers = {2, 3}, .icons = {"", "lamp"}, .wait = 6}});
  // The turn asks for a wait of six seconds, so the questions are still hidden at 6 and there by
  // 9.
  Run(6);
  EXPECT_FALSE(scene()["obj_int_dialog_character_choise"].visible);
  Run(3);
  EXPECT_TRUE(scene()["obj_int_dialog_character_choise"].visible);
  // The first question has an empty icon and so shows no picture; the second has its name made
  // into a path.
  EXPECT_FALSE(scene()["spr_int_dialog_character_choise_1_picture"].visible);
  EXPECT_TRUE(scene()["spr_int_dialog_character_choise_2_picture"].visible);
  EXPECT_EQ(scene()["spr_int_dialog_character_choise_2_picture"].res, "assets/interface/icons/lamp");
}

TEST_F(TalksTest, AThingCanBeSeenToDuringATalk) {
  Object& letter = scene().Create(Kind::plain, "obj_hall_letter");
  letter.inputrect = Rect{500, 200, 100, 100};
  scene().Attach("obj_hall_letter", "rm_hall");
  Action go_on;
  int times = 0;
  // Keeps the way on instead of taking it, so that the test decides when the thing that comes
  // first is done.
  const auto first = [&](Action next) { ++times, go_on = std::move(next); };
  // Phrase 2 goes on only by a press on the letter. Phrase 3 names no thing, so a press anywhere
  // starts what has to come first.
  const std::vector<Turn> turns = {{.phrase = 2, .thing = "obj_hall_letter", .left = first},
                                   {.phrase = 3, .left = first}};
  const auto start = [&] {
    Get<Talks>().DialogCharacterStart(
        "tea", {"rizidur", "", "selvane", "rizidur"}, [this] { ends += "tea"; }, "", turns);
    Run(1);
    PressAt({500, 300});
    Run(1);
  };
  start();
  PressAt({300, 300});
  Run(1);
  // Phrase 2 has no speaker and puts up no words, so those of phrase 1 still stand there. The
  // press beside the letter did nothing.
  EXPECT_EQ(Said(), "str_hall_tea_1") << "it waits until the letter is seen to";
  Press("obj_hall_letter");
  Press("obj_hall_letter");
  EXPECT_EQ(times, 1) << "what comes first begins once";
  go_on();
  Run(1);
  EXPECT_EQ(Said(), "str_hall_tea_3");
  // The letter was lent to the talk and has to be back in its room once its phrase is over.
  EXPECT_EQ(scene().Parent("obj_hall_letter"), "rm_hall");
  PressAt({500, 300});
  PressAt({500, 300});
  Run(1);
  EXPECT_EQ(Said(), "str_hall_tea_3") << "something has to come first";
  // Called twice, it may lead on by one phrase only. Counted twice, it would run past phrase 4,
  // the last.
  go_on();
  go_on();
  Run(1);
  EXPECT_EQ(Said(), "str_hall_tea_4");
  PressAt({500, 300});
  ExpectTheRoomIsFree();

  start();  // and is skipped while the letter is there
  GoBack();
  ExpectTheRoomIsFree();
  EXPECT_EQ(scene().Parent("obj_hall_letter"), "rm_hall");
  // The talk let the letter take presses for its phrase; after the skip it must not take them any
  // more.
  EXPECT_FALSE(scene()["obj_hall_letter"].input);
  EXPECT_EQ(ends, "teatea");
}

TEST_F(TalksTest, ATalkThatIsSkippedAtAnyMomentCountsAsHeld) {
  // Goes back twice and presses at once, one, 1.3 and two seconds into the talk. However these
  // fall together, the end must come exactly once.
  for (const double moment : {1.0, 1.3, 2.0}) {
    SCOPED_TRACE(moment);
    ends.clear();
    StartTalk();
    Run(moment);
    GoBack();
    GoBack();
    PressAt({500, 300});
    ExpectTheRoomIsFree();
    EXPECT_EQ(ends, "tea");
  }
}

TEST_F(TalksTest, WhoInterruptsATalkForgetsNobodysEnd) {
  StartTalk();
  Run(1);
  // A new talk ends the one before at once, before any time has passed, so its end is already
  // there on the next line.
  StartTalk("rain");
  EXPECT_EQ(ends, "tea");
  Run(1);
  EXPECT_EQ(Said(), "str_hall_rain_1");
  StartFilm();  // covers the talk
  Run(1.2);
  // This closes the film on top and not the talk below, which is still there for the next step
  // back to end.
  GoBack();
  Run(1);
  EXPECT_EQ(ends,
            "tea"
            "skip ");
  GoBack();
  ExpectTheRoomIsFree();
  EXPECT_EQ(ends,
            "tea"
            "skip "
            "rain");
}

TEST_F(TalksTest, LeavingTheGameDuringATalkKeepsThePlayersVolumes) {
  const double music = heard.volumes["mus"];
  StartTalk();
  Run(1);
  Start("test_level");
  EXPECT_EQ(heard.volumes["mus"], music);
}

TEST_F(TalksTest, AFilmEndsOnceFromWhateverSide) {
  StartFilm();
  PressAt(MiddleOf("obj_hall_thing"));
  Run(0.4);
  PressAt(MiddleOf("obj_hall_thing"));  // before anybody has seen that a film has begun
  // 3.9 of the four seconds are over, and neither press has ended the film or reached the room.
  // With the next 0.2 it ends by itself.
  Run(3.5);
  EXPECT_EQ(ends, "");
  EXPECT_EQ(pressed_, 0);
  Run(0.2);
  // Comes just after the film's own end and must not add a "skip" to it.
  GoBack();
  EXPECT_EQ(ends, "end ");
  Run(0.5);
  ExpectTheRoomIsFree();
  // The film is handed back to its room, unseen as before, so that it can be shown again.
  EXPECT_EQ(scene().Parent("vid_hall_storm"), "rm_hall");
  EXPECT_EQ(scene()["vid_hall_storm"].alp, 0);

  StartFilm();
  Run(0.6);
  Press("obj_int_dialog_video_skip");
  // The second press finds the film already ended, and the five seconds after it run past the
  // moment when it would have ended by itself. Neither may report anything more.
  Press("obj_int_dialog_video_skip");
  Run(5);
  EXPECT_EQ(ends, "end skip ");
  ExpectTheRoomIsFree();
}

TEST_F(TalksTest, APictureThatComesByItselfIsSeen) {
  const std::string film = "vid_hall_storm";
  for (const char* picture : {"1", "2", "3", "4"})
    scene().pictures[std::string("film_storm_") + picture] = "storm";
  StartFilm();  // two seconds for each picture
  // The frame as seconds, divided by the two seconds of each picture: at 3.3 seconds this is 1.65,
  // the second picture, counted from 0.
  const auto picture = [&, this] { return scene()[film].frame / frames_per_second / 2; };
  Run(2.1);
  // The second picture came by itself 0.1 seconds ago, so the press is ignored, and so is the one
  // 1.3 seconds after it came. At about 1.55 seconds a press counts again.
  PressAt({500, 300});
  EXPECT_LT(picture(), 2);
  Run(1.2);
  PressAt({500, 300});
  EXPECT_LT(picture(), 2) << "it was meant for the picture before";
  Run(0.25);
  for (const int shown : {2, 3}) {
    PressAt({500, 300});
    PressAt({500, 300});
    EXPECT_EQ(int(picture()), shown) << "a double press turns one";
    // A picture that was brought by a press needs no such long wait: 0.3 seconds are enough here.
    Run(0.3);
  }
  // The last picture began at 6 seconds and has stood for 0.3, so this passes the end at 8 by 0.4.
  // A press so soon after must not fall through to the room.
  Run(2.1);
  PressAt(MiddleOf("obj_hall_thing"));
  EXPECT_EQ(pressed_, 0) << "that was meant for the film";
  EXPECT_EQ(ends, "end ");
  Run(0.5);
  ExpectTheRoomIsFree();
}

TEST_F(TalksTest, ALatePressForAFilmLeavesTheTalkAfterItAsItIs) {
  // Without a press the film ends by itself and the talk ignores a press that comes 1.2 seconds
  // after its start. When a press has ended the film, the same press turns the phrase.
  for (const bool by_press : {false, true}) {
    SCOPED_TRACE(by_press);
    ends.clear();
    StartFilm();
    Run(2);
    if (by_press) PressAt({500, 300});
    while (ends.empty()) Run(step_time);
    // The film was run in single steps until it ended, so the talk begins right at its end and the
    // 1.2 seconds count from there.
    StartTalk();
    Run(1.2);
    PressAt({500, 300});
    Run(1);
    EXPECT_EQ(Said(), by_press ? "str_hall_tea_2" : "str_hall_tea_1")
        << "only what ends by itself is pressed late";
    PressAt({500, 300});
    Run(1);
    EXPECT_EQ(Said(), by_press ? "str_hall_tea_3" : "str_hall_tea_2");
    GoBack();
    Run(2);
  }
}

TEST_F(TalksTest, TheHandOverAFilmTellsThatAPressGoesOn) {
  // The pointer rests where the film will appear and doesn't move again, so the cursor has to
  // change without it.
  app->platform.input().Move(MiddleOf("obj_hall_thing"));
  StartFilm();
  Run(1);
  PressAt(MiddleOf("obj_hall_thing"));
  EXPECT_EQ(ends, "") << "its words have only just come";
  Run(0.2);
  EXPECT_EQ(app->platform.cursor.picture, "assets/interface/cursors/cursor_hand");
  PressAt(MiddleOf("obj_hall_thing"));
  // A press that goes on counts as seen to the end; only the button and going back report a skip.
  EXPECT_EQ(ends, "end ");
  ExpectTheRoomIsFree();
}

TEST_F(TalksTest, TheButtonThatSkipsAFilmMayComeLater) {
  StartFilm("vid_hall_storm", 2);
  const std::string button = "obj_int_dialog_video_skip";
  Run(2.2);
  // Until its time has come the button may neither take a press nor be seen.
  EXPECT_FALSE(scene()[button].input || scene()[button].alp > 0);
  Run(0.5);
  Press(button);
  EXPECT_EQ(ends, "skip ");
}

TEST_F(TalksTest, AFilmsSubtitleComesAndGoesOnRequest) {
  StartFilm();
  // Sends the request, gives the words half a second to fade and returns how opaque they are.
  const auto alp_after = [this](const Record& told) {
    app->platform.messages.Send("Command_ShowSubtitles", told);
    Run(0.5);
    return scene()["txt_int_dialog_video_subtitle"].alp;
  };
  EXPECT_EQ(alp_after({{"show", 1}, {"text_id", "str_rain"}}), 1);
  EXPECT_EQ(scene()["txt_int_dialog_video_subtitle"].text, "str_rain");
  EXPECT_EQ(alp_after({{"show", 0}}), 0);
}

TEST_F(TalksTest, AFilmsWordsWaitUntilNothingBelowIsSeen) {
  StartFilm();
  app->platform.messages.Send("Command_ShowSubtitles", {{"show", 1}, {"text_id", "str_rain"}});
  // Multiplies the opacity of the words by that of everything around them, up to the film's widget
  // but without it. The words' own value alone would not tell whether something around them hides
  // them.
  const auto words_alp = [this] {
    double alp = 1;
    for (std::string name = "txt_int_dialog_video_subtitle"; name != "int_dialog_video";
         name = scene().Parent(name))
      alp *= scene()[name].alp;
    return alp;
  };
  // The fade of the widget is followed step by step: as long as the room shines through it, the
  // words must stay wholly unseen.
  for (; scene()["int_dialog_video"].alp < 1; Run(step_time)) EXPECT_EQ(words_alp(), 0);
  Run(0.5);
  EXPECT_EQ(words_alp(), 1);
}

TEST_F(TalksTest, OneFilmAfterAnotherLosesNeither) {
  StartFilm();
  Run(1);
  StartFilm("vid_hall_fire");  // while the first still plays
  EXPECT_EQ(ends, "skip ");
  Run(1);
  GoBack();
  // The second film is still fading and can no longer be handed back to its room. It must neither
  // break anything nor stay in the player.
  scene().Delete("rm_hall");    // where both belong
  StartFilm("vid_hall_storm");  // while the second still fades
  // Long enough for the third film to end by itself, so the ends read skip, skip, end, one for
  // each film.
  Run(6);
  EXPECT_EQ(ends, "skip skip end ");
  EXPECT_TRUE(scene().Children("int_dialog_video").size() <= 2) << "a film has stayed in the player";
}

TEST_F(TalksTest, AClueCountsWhenItsNotesArePutAway) {
  // The notes grow out of this light; the next test does without it.
  scene().Create(Kind::sprite, "spr_hall_pearl_popup_light");
  scene().Attach("spr_hall_pearl_popup_light", "rm_hall");
  const auto show = [this] {
    Get<int_cluepopup>().CluePopupShow("hall_pearl", 3, [this] { ends += "pearl "; });
  };
  // The first three moments are too early to have read the notes, so going back leaves the clue
  // open. At 3 seconds it puts the clue away and the end comes.
  for (const double moment : {0.1, 0.5, 1.5, 3.0}) {
    SCOPED_TRACE(moment);
    ends.clear();
    show();
    // Showing the same clue again must not lead to a second end.
    show();
    Run(moment);
    GoBack();
    PressAt(MiddleOf("obj_hall_thing"));
    Run(3);
    EXPECT_EQ(ends, moment < 2 ? "" : "pearl ") << "only what could be read counts";
    EXPECT_EQ(pressed_, 0);
    // Puts away the notes that were still there. Where they had gone already, it must not add
    // another end.
    PressAt({50, 50});
    Run(1);
    EXPECT_EQ(ends, "pearl ");
    ExpectTheRoomIsFree();
    // The check of the room has pressed the thing once, and the next round expects to start from
    // 0.
    pressed_ = 0;
    EXPECT_FALSE(scene().Exists("obj_int_cluepopup_hall_pearl_1"));
  }
}

TEST_F(TalksTest, TheNotesOfAClueWithoutALightGrowOutOfThePointerAtOnce) {
  app->platform.input().Move({400, 300});
  Get<int_cluepopup>().CluePopupShow("hall_pearl", 1, {});
  Run(0.35);
  // One note, 0.35 seconds after the start, is 30 to the right of the pointer and 65 below it.
  EXPECT_EQ(scene().FieldPosition("obj_int_cluepopup_hall_pearl_1"), (Point{430, 365}));
}

TEST_F(TalksTest, TheNotesOfAClueStayOnTheScreen) {
  // Two lights lie beyond opposite corners, where notes placed around them would leave the screen,
  // and one in the middle.
  for (const Point light : {Point{-150, 100}, Point{1170, 740}, Point{512, 384}}) {
    scene().Create(Kind::sprite, "spr_hall_pearl_popup_light");
    scene()["spr_hall_pearl_popup_light"].pos_x = light.x;
    scene()["spr_hall_pearl_popup_light"].pos_y = light.y;
    scene().Attach("spr_hall_pearl_popup_light", "rm_hall");
    Get<int_cluepopup>().CluePopupShow("hall_pearl", 3, {});
    Run(3);
    for (const char* note : {"_1", "_2", "_3"}) {
      const std::string name = std::string("int_cluepopup_hall_pearl") + note;
      const Rect frame = *scene()["grd_" + name].inputrect;
      const Point at = scene().FieldPosition("obj_" + name);
      // The frame is measured from the middle of its note, so its x is negative and adding it
      // gives the left edge. Taking it away gives the right edge, as the frame reaches equally far
      // to both sides. From -171 to 1195 the screen is 1366 wide.
      EXPECT_GE(at.x + frame.x, -171);
      EXPECT_LE(at.x - frame.x, 1195);
      EXPECT_LE(at.y - frame.y, 620);
    }
    GoBack();
    Run(1);
  }
}

TEST_F(TalksTest, AShortWordStandsInABubbleOfItsSize) {
  const auto size = [this] {
    const Rect frame = *scene()["grd_int_dialog"].inputrect;
    return std::pair(frame.w, frame.h);
  };
  // Nothing is shown yet, and hiding it all the same must not disturb the word that follows.
  Get<int_dialog>().DialogHide();
  Get<int_dialog>().DialogShow("No");
  EXPECT_EQ(size(), std::pair(220.0, 200.0));
  Run(1);
  std::string speech;
  // Two thousand characters: the bubble grows with its text, but its height stops at 500.
  for (int i = 0; i < 400; ++i) speech += "word ";
  Get<int_dialog>().DialogShow(speech, {300, 200});
  EXPECT_EQ(size().second, 500);
  EXPECT_EQ(scene().FieldPosition("int_dialog"), (Point{300, 200}));
  Run(1);
  PressAt({50, 700});
  ExpectTheRoomIsFree();
}

// --- Sounds

TEST_F(TalksTest, WhatAPlaceSoundsLikeGivesWayToTheNext) {
  Audio& audio = Get<Audio>();
  audio.EnvPlay({"audio/rain", "audio/clock"});
  heard.sounds.clear();
  // Rain is in both lists and so plays on without a new start; only the clock stops and only the
  // fire begins.
  audio.EnvPlay({"audio/rain", "audio/fire"});
  EXPECT_EQ(heard.sounds, (Lines{"stop env assets/audio/clock", "env assets/audio/fire"}));
  heard.sounds.clear();
  // The name given is the one sound that may stay. Asking for it again starts nothing, since it
  // still plays.
  audio.StopAllEnv("audio/fire");
  audio.PlayAudio("env", "audio/fire", true);
  EXPECT_EQ(heard.sounds, (Lines{"stop env assets/audio/rain"}));
}

TEST_F(TalksTest, MusicTurnsGivesWayAndComesBack) {
  Audio& audio = Get<Audio>();
  const auto last = [this] { return heard.sounds.empty() ? "" : heard.sounds.back(); };
  audio.PlayMusEnv("audio/aud_dangr_2_mus");
  EXPECT_EQ(last(), "") << "a misspelt piece is no noise, either";
  audio.PlayMusEnv("audio/aud_danger_2_mus");
  EXPECT_EQ(last(), "mus_env assets/audio/aud_danger_2_mus");
  // The piece still plays after 39 seconds. Two more and the rotation has taken over.
  Run(39);
  EXPECT_EQ(last(), "mus_env assets/audio/aud_danger_2_mus");
  std::string before;
  for (int track = 0; track < 12; ++track) {
    // Each wait of 230 seconds must have brought another track, and never the one before it again.
    Run(track == 0 ? 2 : 230);
    EXPECT_TRUE(last().starts_with("mus_env assets/audio/mus_env/aud_track")) << last();
    EXPECT_NE(last(), before);
    before = last();
  }
  audio.PlayMusEnv("audio/aud_mg_mus", true);
  // The list is emptied, so the same piece can only show up in it if it has begun again: with true
  // it repeats instead of giving way to the rotation.
  heard.sounds.clear();
  Run(69);
  EXPECT_EQ(last(), "mus_env assets/audio/aud_mg_mus");
  audio.PlayAudio("mus", "audio/aud_outro");
  heard.sounds.clear();
  Run(300);
  EXPECT_EQ(heard.sounds, Lines{}) << "the rotation has given way";
}

TEST_F(TalksTest, OnePieceOfMusicPlaysAtATime) {
  Audio& audio = Get<Audio>();
  using Music = std::set<std::string>;
  const auto is_rotation = [this] {
    return heard.music.size() == 1 && heard.music.begin()->starts_with("assets/audio/mus_env/");
  };
  // A repeating piece doesn't end by itself, so the next call has to stop it, or two would be
  // heard.
  audio.PlayMusEnv("audio/aud_mg_mus", true);
  audio.PlayAudio("mus", "audio/aud_sailing");
  EXPECT_EQ(heard.music, Music{"assets/audio/aud_sailing"});
  audio.PlayMusEnv("audio/aud_danger_2_mus");
  EXPECT_EQ(heard.music, Music{"assets/audio/aud_danger_2_mus"});
  // Leaving a piece that no longer plays must not stop the one that took its place.
  audio.LeaveMusEnv("audio/aud_mg_mus");
  Run(39);
  EXPECT_EQ(heard.music, Music{"assets/audio/aud_danger_2_mus"}) << "it came after the music of the place";
  app->platform.PauseLevel(true);
  Run(2);
  EXPECT_TRUE(is_rotation()) << "the options don't stop the music";
  audio.PlayMusEnv("audio/aud_mg_mus", true);
  audio.LeaveMusEnv("audio/aud_mg_mus");
  audio.PauseAll(true);
  Run(5);
  EXPECT_EQ(heard.music, Music{}) << "nothing begins while all sounds wait";
  audio.PauseAll(false);
  Run(3);
  EXPECT_TRUE(is_rotation());
}

TEST_F(TalksTest, OfNoisesThatSoundAlikeOneBeginsAtATime) {
  Audio& audio = Get<Audio>();
  // The first two differ only in the ending "_sfx" and count as one noise, so only the first
  // begins. The door is another noise and is heard in the same moment.
  for (const char* noise : {"aud_get_inv", "aud_get_inv_sfx", "aud_door_open"}) audio.PlayAudio("sfx", noise);
  EXPECT_EQ(heard.sounds,
            (Lines{"sfx assets/audio/test_level/aud_get_inv", "sfx assets/audio/test_level/aud_door_open"}));
  // After 0.2 seconds the noise may begin again.
  Run(0.2);
  audio.PlayAudio("sfx", "aud_get_inv_sfx");
  EXPECT_EQ(heard.sounds.size(), 3);
}

// Whatever else stands in the table of names.
TEST_F(TalksTest, WhatIsTriedInVainNeverSoundsLikeASuccess) {
  // The words name doors, an engine or a key, but each has to resolve to the one sound for what
  // doesn't work.
  for (const char* tried : {"door_open", "chest_open", "engine", "revolver", "key", "fire_env"})
    EXPECT_EQ(SoundFile("assets/audio/aud_xx_" + std::string(tried)), "build/sounds/stuck.ogg") << tried;
}

TEST_F(TalksTest, TheRestSinksForAVoiceThatWasRecorded) {
  const double music = heard.volumes["mus"];
  // An empty file is enough, since what matters here is that a recording exists.
  folder.Write("voice.ogg", "");
  const auto play = [this](const std::string& name) {
    // Voices are named from the assets folder and without their ending, so the test's own folder
    // has to be expressed relative to it.
    Get<Audio>().PlayVoice(std::filesystem::relative(home + "/" + name, "assets"));
  };
  play("voice");
  EXPECT_LT(heard.volumes["mus"], music);
  EXPECT_EQ(app->platform.settings["soundtrack"], music) << "the player's own volume stays as it is";
  // While the options are open the music is back at full volume, though the voice has not been
  // stopped; when they close it sinks again.
  for (const bool is_paused : {true, false}) {
    Get<int_pause>().PauseLevel("options", is_paused);
    EXPECT_EQ(heard.volumes["mus"] == music, is_paused) << "he sets it by ear";
  }
  // Nobody has recorded this one, so nothing sinks for it, and the sinking for the voice before it
  // is undone.
  play("another_voc");
  EXPECT_EQ(heard.volumes["mus"], music);
}

TEST_F(TalksTest, WhoHandsSomethingOverHoldsItOut) {
  Get<Talks>().DialogCharacterStart("tea", {"selvane", "rizidur", "selvane"}, {}, "",
                                    {{.phrase = 2, .hands = "inv_cup"}});
  const auto is_held_out = [this] {
    Run(1);
    // The hand counts as held out when it has risen above 700, as y grows downwards. It does so
    // for phrase 2 only and is gone in phrase 3.
    return scene()["spr_int_dialog_character_hand"].pos_y < 700;
  };
  EXPECT_FALSE(is_held_out());
  Press("obj_int_dialog_character_input");
  EXPECT_TRUE(is_held_out());
  EXPECT_EQ(scene()["spr_int_dialog_character_held"].title, "inv_cup");
  Press("obj_int_dialog_character_input");
  EXPECT_FALSE(is_held_out());
}

TEST_F(TalksTest, WhoSpeaksHasHisGestureAndTheOtherAnswersIt) {
  Get<Talks>().DialogCharacterStart("tea", {"selvane", "rizidur", "selvane_asks"}, {});
  const auto second = [this](const std::string& person) {  // of his drawing; -1: he stands still
    const Object& drawn = scene()["spr_int_dialog_character_" + person];
    return drawn.playing ? drawn.frame / frames_per_second : -1;
  };
  Run(1);
  EXPECT_NEAR(second("selvane"), 1, 0.1);
  // The listener's drawing starts at its third second, where the answering gesture lies, so after
  // one second it stands at 4.
  EXPECT_NEAR(second("rizidur"), 4, 0.1);
  Press("obj_int_dialog_character_input");
  EXPECT_NEAR(second("rizidur"), 1, 0.1);
  // Her own gesture goes on from 1 to 2 instead of jumping to the answer at 3.
  EXPECT_NEAR(second("selvane"), 2, 0.1) << "her hand doesn't vanish on its way";
  Run(5);
  // Both gestures are over, and each of the two gives -1.
  EXPECT_EQ(second("selvane") + second("rizidur"), -2);
  // With the decorations at rest a new pose is still taken, but its gesture doesn't play.
  scene().LetDecorationsMove(false);
  Press("obj_int_dialog_character_input");
  EXPECT_EQ(second("selvane_asks"), -1);
}

TEST_F(TalksTest, OfThreeTheOneBetweenTheOthersStaysBehindThemWhoeverSpeaks) {
  Get<Talks>().DialogCharacterStart("tea", {"russell", "oscar", "selvane"}, {});
  const Object &left = scene()["spr_int_dialog_character_russell"],
               &between = scene()["spr_int_dialog_character_oscar"],
               &right = scene()["spr_int_dialog_character_selvane"];
  for (const char* speaker : {"russell", "oscar", "selvane"}) {
    Run(1);
    EXPECT_EQ(Speaker(), std::string("str_dialog_character_") + speaker);
    EXPECT_TRUE(left.pos_x < between.pos_x && between.pos_x < right.pos_x);
    // The one in the middle is farther back and smaller than both others, even during his own
    // phrase.
    EXPECT_LT(between.pos_z, std::min(left.pos_z, right.pos_z)) << speaker;
    EXPECT_LT(between.scale_x, std::min(left.scale_x, right.scale_x)) << speaker;
    Press("obj_int_dialog_character_input");
  }
}

TEST_F(TalksTest, WhileSomebodySpeaksTheRestSinks) {
  struct Case {
    double voice, music, env;
    double music_share, env_share;
  };
  // How far the rest sinks depends on how loud it is beside the voice: music at 0.8 goes down to
  // 0.16 and at 0.5 to 0.15, while music at 0.1 is quiet enough to stay, as is a background at
  // 0.05.
  for (const Case& c : {Case{1, 0.8, 0.8, 0.2, 0.6}, Case{0.2, 0.2, 0.2, 0.2, 0.6},
                        Case{1, 0.5, 0.05, 0.3, 1}, Case{1, 0.5, 0.3, 0.3, 0.6}, Case{1, 0.1, 0.5, 1, 1}}) {
    app->platform.sounds.SetVolume("voice", c.voice);
    app->platform.sounds.SetVolume("soundtrack", c.music);
    app->platform.sounds.SetVolume("env", c.env);
    Get<Audio>().VolumeFadingOn();
    // Sinking twice must not sink further: 0.8 becomes 0.16 and not 0.032.
    Get<Audio>().VolumeFadingOn();
    EXPECT_EQ(heard.volumes["voc"], c.voice);
    EXPECT_DOUBLE_EQ(heard.volumes["mus"], c.music_share * c.music);
    EXPECT_DOUBLE_EQ(heard.volumes["env"], c.env_share * c.env);
    // The new setting is lowered by the same share, 0.2 of 0.9 being 0.18 in the first case, and
    // is what comes back in full afterwards, not the volume from before.
    app->platform.sounds.SetVolume("soundtrack", 0.9);  // in the options, meanwhile
    EXPECT_DOUBLE_EQ(heard.volumes["mus"], c.music_share * 0.9);
    Get<Audio>().VolumeFadingOff();
    EXPECT_EQ(heard.volumes["mus"], 0.9);
  }
}
