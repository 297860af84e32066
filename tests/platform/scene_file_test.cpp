// The artists' scene files.
#include "platform/scene_file.h"

#include "platform/files.h"
#include "stage.h"

// Writes small scene files into a temporary home folder, loads them and checks the objects that
// result, both at rest and after time has moved on. Load puts its text into one fixed file and
// hands the path to LoadScene; the tests then look the objects up by name through scene().
// Pictures have to be written beside the file before the load that should find them. A load can
// end in three ways that are checked here: true or false from LoadScene, entries in
// scene().mistakes, or a thrown BadFile.
class SceneFileTest : public StageTest {
 protected:
  // The name is the same at each call, so a second Load in one test counts as the same file read
  // again, not as a second file. LoadScene gets the path without ".xml".
  bool Load(const std::string& text) {
    home.Write("room.xml", text);
    return LoadScene(scene(), home.path + "/room");
  }
};

TEST_F(SceneFileTest, BringsTheTreeWithItsRootsDetached) {
  ASSERT_TRUE(Load(R"(<scene>
    <!-- a zone -->
    <sprite name="zz_desk" size="740,500" z="-3" look="zone">
      <plain name="gzz_drawer" at="-110,13.5" area="-20,-10,40,20" shape="0,0 9,0 9,7.5"/>
      <clip name="anm_open" visible="off" length="2.5"/>
      <clip name="anm_usual"/>
      <text name="txt_desk" text="desk" font="1,0.5,0" align="0"/>
    </sprite>
    <timer name="tmr_desk"/>
  </scene>)"));
  // Parent gives an empty name for a detached object, so the joined text is empty only if both
  // roots are detached.
  EXPECT_EQ(scene().Parent("zz_desk") + scene().Parent("tmr_desk"), "");
  EXPECT_EQ(scene().Children("zz_desk"), (Names{"gzz_drawer", "anm_open", "anm_usual", "txt_desk"}));
  EXPECT_EQ(scene().DrawSize("zz_desk").w, 740);
  EXPECT_EQ(scene()["zz_desk"].pos_z, -3);
  EXPECT_EQ(scene()["gzz_drawer"].pos_y, 13.5);
  EXPECT_EQ(scene()["gzz_drawer"].inputrect->w, 40);
  EXPECT_EQ(scene()["gzz_drawer"].inputshape, (std::vector<Point>{{0, 0}, {9, 0}, {9, 7.5}}));
  EXPECT_EQ(scene()["anm_open"].length, 2.5);
  // A clip for which the file gives no length gets 1.
  EXPECT_EQ(scene()["anm_usual"].length, 1);
  EXPECT_FALSE(scene()["anm_open"].visible);
  EXPECT_EQ(scene()["txt_desk"].font.g, 0.5);
  EXPECT_TRUE(scene()["gzz_drawer"].input);
  EXPECT_FALSE(scene()["zz_desk"].input) << "pictures catch no press unless the file says so";
}

// Rain drifts by (-8, 32) in 2 seconds and then starts over; the lamp's flicker is a factor on its
// own alp.
TEST_F(SceneFileTest, WhatMovesByItselfRestsWhereNobodySeesIt) {
  Load(R"(<scene><plain name="room">
    <sprite name="rain" at="5,0" drift="-8,32,2"/>
    <sprite name="lamp" sway="0.1,4" flicker="0.5,2" alp="0.8"/>
  </plain></scene>)");
  // One second passes while the room is still detached. It must not count: the motion begins when
  // the room is attached.
  Step(60);
  EXPECT_EQ(scene()["rain"].pos_y, 0);
  scene().Attach("room", "zt_level_internal");
  Step(60);
  // After 1 of 2 seconds half the way is done: x = 5 - 4 = 1 and y = 32 / 2 = 16.
  EXPECT_NEAR(scene()["rain"].pos_x, 1, 1e-6);
  EXPECT_NEAR(scene()["rain"].pos_y, 16, 1e-6);
  // The flicker is at its low point halfway through its 2 seconds: 0.8 * 0.5 = 0.4.
  EXPECT_NEAR(scene()["lamp"].alp, 0.4, 1e-6);
  EXPECT_NEAR(scene()["lamp"].ang, 0, 1e-6);
  // 150 steps are 2.5 seconds since attaching, half a second into the second round: 32 * 0.25 = 8.
  Step(90);
  EXPECT_NEAR(scene()["rain"].pos_y, 8, 1e-6) << "from the beginning";
}

TEST_F(SceneFileTest, WhatOnlyDecoratesRestsWhenTheSceneIsTold) {
  Load(R"(<scene><plain name="room">
    <sprite name="rain" at="5,0" drift="-8,32,2"/>
    <sprite name="lamp" sway="0.1,4" flicker="0.5,2" alp="0.8"/>
    <clip name="flames" look="glow" length="2" playing="on"/>
    <clip name="saw" wander="0,8,2" length="1"/>
  </plain></scene>)");
  scene().Attach("room", "zt_level_internal");
  Step(50);
  scene().LetDecorationsMove(false);
  // Three samples at different moments, so that a value which merely passes through its resting
  // place would not be taken for rest.
  for (int i = 0; i < 3; ++i) {
    Step(25);
    EXPECT_EQ(scene()["rain"].pos_y, 0);
    EXPECT_EQ(scene()["lamp"].ang, 0);
    EXPECT_EQ(scene()["lamp"].alp, 0.8) << "it is lit";
    // The clip has 2 * 30 = 60 frames, and 30 is the middle one.
    EXPECT_EQ(scene()["flames"].frame, 30) << "they glow brightest";
  }
  // A clip started by Play still wanders while decorations rest.
  scene().Play("saw");
  Step(30);
  EXPECT_GT(scene()["saw"].pos_y, 0) << "what somebody does is seen";
  scene().LetDecorationsMove(true);
  Step(20);
  EXPECT_GT(scene()["rain"].pos_y, 0);
  EXPECT_NE(scene()["flames"].frame, 30);
}

// The first load is changed in three ways: an object moved, one added below it, and the whole
// branch deleted. The second load must undo them all, and detaches the root again, too.
TEST_F(SceneFileTest, LoadedAgainItBringsEverythingAfresh) {
  const std::string text = "<scene><plain name='desk'><plain name='drawer' at='5,5'/></plain></scene>";
  Load(text);
  scene().Attach("desk", "zt_level_internal");
  scene()["drawer"].pos_x = 50;
  Make("note", {}, "drawer");
  scene().Delete("drawer");
  Load(text);
  EXPECT_EQ(scene()["drawer"].pos_x, 5);
  EXPECT_EQ(scene().Parent("desk"), "");
  // A file that does not exist gives false, whereas a damaged one throws BadFile.
  EXPECT_FALSE(LoadScene(scene(), home.path + "/no such room"));
}

TEST_F(SceneFileTest, APictureBesideTheFileIsUsedAndGivesItsSize) {
  // Width and height as PNG stores them, four bytes each with the highest first: 1 * 256 + 44 =
  // 300, and 80. The list of characters keeps the zero bytes, at which a plain literal would end.
  const std::string size{0, 0, 1, 44, 0, 0, 0, 80};
  home.Write("spr_lamp.png", "\x89PNG\r\n\x1A\n" + std::string{0, 0, 0, 13} + "IHDR" + size);
  home.Write("spr_broken.png", "no picture");
  Load("<scene><sprite name='spr_lamp'/><sprite name='spr_broken'/></scene>");
  EXPECT_EQ(scene()["spr_lamp"].res, home.path + "/spr_lamp");
  EXPECT_EQ(scene().DrawSize("spr_lamp").w, 300);
  EXPECT_EQ(scene().DrawSize("spr_lamp").h, 80);
  // An unreadable picture gives no size, and the load still goes through.
  EXPECT_EQ(scene().DrawSize("spr_broken").w, 0);
}

TEST_F(SceneFileTest, AnObjectStandsWhereItsDrawingSaysUnlessTheFileDoes) {
  // The viewBox gives corner and size, here with spaces and a comma mixed. Its middle is (100 + 60
  // / 2, 50 + 40 / 2) = (130, 70).
  home.Write("spr_lamp.svg", "<svg xmlns='x' viewBox=\"100 50 60,40\">");
  Load("<scene><sprite name='zz_desk' size='740,500'><sprite name='spr_lamp'/></sprite></scene>");
  const auto place = [this] { return Point{scene()["spr_lamp"].pos_x, scene()["spr_lamp"].pos_y}; };
  // Places count from the parent's middle, which for 740 x 500 is (370, 250).
  EXPECT_EQ(place(), (Point{130 - 370, 70 - 250})) << "from the zone's middle";
  EXPECT_EQ(scene()["spr_lamp"].draw_width, 60);
  // A size in the file changes how large the object is drawn, but its place still comes from the
  // middle of the viewBox.
  Load("<scene><sprite name='rm_hall'><sprite name='spr_lamp' size='30,20'/></sprite></scene>");
  EXPECT_EQ(place(), (Point{130 - 171, 70}));
  EXPECT_EQ(scene()["spr_lamp"].draw_width, 30);
  Load("<scene><sprite name='spr_lamp' at='5,6'/></scene>");
  EXPECT_EQ(place(), (Point{5, 6}));
}

TEST_F(SceneFileTest, ANameInTwoFilesAndAMissingTextAreToldWithTheirLine) {
  Load("<scene><plain name='desk'/><text name='txt_a' text='12:30'/></scene>");
  // Loading the same file again makes "desk" no duplicate.
  Load("<scene><plain name='desk'/></scene>");
  EXPECT_EQ(scene().mistakes, Names{}) << "the same file again";
  const std::string other =
      home.Write("other.xml", "<scene>\n<plain name='desk'/>\n<text name='a' text='str_paly'/></scene>");
  LoadScene(scene(), home.path + "/other");
  // Both mistakes are collected and the load goes on, so the second is told as well as the first.
  EXPECT_EQ(scene().mistakes, (Names{other + ":2: desk stands in " + home.path + "/room.xml, too",
                                     other + ":3: a: there is no text str_paly"}));
}

TEST_F(SceneFileTest, ADamagedFileNamesFileAndLine) {
  const std::pair<const char*, int> cases[] = {{"", 1},
                                               {"<scene>\n<plain name='a'>\n</scene>", 3},
                                               {"<plain name='a'/>", 1},
                                               {"<scene>\n\n<plane name='a'/></scene>", 3},
                                               {"<scene>\n<plain/></scene>", 2},
                                               {"<scene>\n<plain name='a'/>\n<plain name='a'/></scene>", 3},
                                               {"<scene>\n<plain name='a'\n at='1'/></scene>", 2},
                                               {"<scene>\n<plain name='a' at='1,b'/></scene>", 2},
                                               {"<scene>\n<plain name='a' at='1,2,3'/></scene>", 2},
                                               {"<scene>\n<plain name='a' at='nan,0'/></scene>", 2},
                                               {"<scene>\n<plain name='a' ang='1e308'/></scene>", 2},
                                               {"<scene>\n<plain name='a' size='10,-10'/></scene>", 2},
                                               {"<scene>\n<plain name='a' shape='0,0 9,0'/></scene>", 2},
                                               {"<scene>\n<plain name='a' shape='0,0 9,0 9'/></scene>", 2},
                                               {"<scene>\n<text name='a' fontsize='-1'/></scene>", 2},
                                               {"<scene>\n<plain name='zt_interface_internal'/></scene>", 2},
                                               {"<scene>\n<plain name='a' input='yes'/></scene>", 2},
                                               {"<scene>\n<plain name='a' colour='red'/></scene>", 2},
                                               {"<scene>\n<plain name='a' sway='much'/></scene>", 2}};
  std::string deep = "<scene>\n";
  for (int i = 0; i < 100'000; ++i) deep += "<plain name='a" + std::to_string(i) + "'>";
  for (int i = 0; i < 100'000; ++i) deep += "</plain>";
  std::vector<std::pair<std::string, int>> all(std::begin(cases), std::end(cases));
  all.emplace_back(deep + "</scene>", 2);
  for (const auto& [text, line] : all) {
    // Cut short because the nested text is more than a million characters long.
    SCOPED_TRACE(text.substr(0, 60));
    try {
      Load(text);
      // FAIL returns from the test, so the first text that is accepted ends the loop.
      FAIL();
    } catch (const BadFile& error) {
      const std::string place = home.path + "/room.xml:" + std::to_string(line) + ": ";
      // Found at position 0 means that the message begins with file and line; the words after that
      // are left open.
      EXPECT_EQ(std::string(error.what()).find(place), 0u) << error.what();
    }
  }
}
