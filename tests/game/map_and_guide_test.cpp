// The two things to look things up in: the map of the chapter, and the strategy guide.
#include <pugixml.hpp>
#include <regex>

#include "interface/int_strategy_guide.h"
#include "platform/files.h"
#include "shared/profile.h"
#include "story_test.h"

// The tests play the real game by simulated presses and simulated seconds, then read names, texts,
// visibility and alpha from the scene. MapTest supplies opening the map and asking what is shown,
// and GuideTest builds on it for the strategy guide. The usual order is to start a chapter at an
// event, open the map or guide, let time run and only then check. Other tests leave the screen
// aside: they compare the guide's XML files with the hints and item names of the game, or ask the
// platform for a picture of a given step.
class MapTest : public StoryTest {
 protected:
  void OpenMap() {
    Press("obj_int_button_map_button");
    Run(0.5);
  }
  // Holds one name at a time, so with an empty string it asks whether nothing is open.
  bool IsOpen(const std::string& widget) { return Get<Interface>().GetIntShown() == widget; }
  // One hidden ancestor is enough to hide an object. Alpha is not looked at, so whatever fades has
  // to be checked by its alp. A name that is not in the scene counts as unseen, which means
  // EXPECT_FALSE holds for hidden and for missing objects alike.
  bool IsSeen(const std::string& object) {
    for (std::string above = object; !above.empty(); above = scene().Parent(above))
      if (!scene()[above].visible) return false;
    return scene().Exists(object);
  }
};

TEST_F(MapTest, ShowsWhereThePlayerIsAndTravelsWherePressAndReleaseAre) {
  Start("level1", "use_sailboatmodel");
  GoTo("zz_window");
  OpenMap();
  ASSERT_TRUE(IsOpen("int_map"));
  // The player was sent to zz_window, yet the marker hangs on the room.
  EXPECT_EQ(scene().Parent("obj_map_marker_player_here"), "obj_map_room_hall");
  EXPECT_TRUE(IsSeen("spr_map_task_hall"));
  EXPECT_TRUE(IsSeen("spr_map_locked_agency")) << "no way leads back there";
  EXPECT_FALSE(IsSeen("obj_map_corridor")) << "nobody has been there";
  // A press on a locked room must leave the map open instead of travelling.
  Press("obj_map_room_agency");
  EXPECT_TRUE(IsOpen("int_map"));
  Input& input = app->platform.input();
  // Press and release are sent apart here: holding shows the popup, and letting go at another
  // place must cancel the journey. The full press on the same room further down then does travel.
  input.Press(MiddleOf("obj_map_room_frontarea"));
  Run(0.5);
  EXPECT_EQ(scene()["obj_map_popup_window"].alp, 1) << "a finger may look first";
  input.Release({512, 20});
  Run(1);
  EXPECT_TRUE(IsOpen("int_map"));
  Press("obj_map_room_frontarea");
  WaitUntilFree();
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_frontarea");
  EXPECT_FALSE(IsOpen("int_map"));
  EXPECT_TRUE(scene()["rm_frontarea"].active);
}

TEST_F(MapTest, RoomsAreClosedAsLongAsNoWayLeadsThere) {
  const auto is_locked = [this](const char* room) { return IsSeen("spr_map_locked_" + std::string(room)); };
  // Start stops just before the named event, so each of the two starts shows the map as it stands
  // while that step is still to be done.
  Start("level1", "get_chisel");
  OpenMap();
  EXPECT_EQ(scene().Parent("obj_map_marker_player_here"), "obj_map_room_guestroom");
  for (const char* room : {"frontarea", "hall", "corridor", "rizidursoffice"}) EXPECT_TRUE(is_locked(room));
  Start("level1", "clk_rizidursoffice");
  OpenMap();
  for (const char* room : {"frontarea", "hall", "corridor"}) EXPECT_FALSE(is_locked(room)) << room;
  // The office stays locked while its neighbours are open, so the marks are decided room by room.
  EXPECT_TRUE(is_locked("rizidursoffice"));
}

TEST_F(MapTest, CloudsClearOnceOverAPlaceThatWasDiscovered) {
  // Joins the name endings of the clouds that still show, in the order of the scene's children:
  // spr_map_cloud_hall adds "_hall". Another order of the children changes the expected strings
  // too.
  const auto clouds = [this] {
    std::string seen;
    for (const std::string& cloud : scene().Children("obj_map_clouds"))
      if (scene()[cloud].alp > 0) seen += cloud.substr(std::string("spr_map_cloud").size());
    return seen;
  };
  Start("level1", "use_sailboatmodel");
  OpenMap();
  // OpenMap has run only half a second, so even the clouds over known places have not faded out
  // yet.
  EXPECT_EQ(clouds(), "_agency_frontarea_hall_corridor_rizidursoffice_guestroom");
  Run(3);
  EXPECT_EQ(clouds(), "_corridor_rizidursoffice_guestroom");
  Press("obj_map_btn_close");
  // Without an event the chapter goes on as it was left. The clouds that cleared before must now
  // be gone at the first look, with no second fade.
  Start("level1");
  OpenMap();
  EXPECT_EQ(clouds(), "_corridor_rizidursoffice_guestroom");
}

TEST_F(MapTest, TheHardModeHasNoPinsAndDoesNotExplainThem) {
  for (const int mode : {casual, hardcore}) {
    Start("level1", "use_sailboatmodel");
    // The mode has to be set after Start and before the map opens, because the checks are about
    // what the map shows on opening.
    app->zt_global.gamemode = mode;
    OpenMap();
    // A place may carry a pin or a task mark, and either will do in casual mode; in hardcore mode
    // both must be missing. The last two checks make sure that the rest of the map stays.
    EXPECT_EQ(IsSeen("spr_map_pin_frontarea") || IsSeen("spr_map_task_frontarea"), mode == casual);
    EXPECT_EQ(IsSeen("txt_map_legend_2"), mode == casual);
    EXPECT_TRUE(IsSeen("txt_map_legend_4"));
    EXPECT_TRUE(IsSeen("obj_map_room_frontarea"));
  }
}

class GuideTest : public MapTest {
 protected:
  // Set in the constructor so that it is in place before a test calls Start.
  GuideTest() { config["edition.collector"] = "true"; }
  void OpenGuide() {
    Press("obj_int_button_guide");
    Run(0.5);
  }
  // The raw text of the title: a chapter title straight from the guide's XML, or the string key of
  // the contents page, which is not translated here.
  std::string Title() { return scene()["txt_int_strategy_guide_title"].text; }
};

TEST_F(GuideTest, TurnsItsPagesAndRemembersTheLastOne) {
  Start("level1", "get_cipher");
  OpenGuide();
  EXPECT_EQ(Title(), "str_int_strategy_guide_contents");
  // The pages form a ring. Going back from the contents reaches the last page, and one step
  // forward returns to the contents, which the press on the second chapter needs.
  Press("btn_int_strategy_guide_button_prev");
  EXPECT_EQ(Title(), "The guest room") << "the last page lies before the first";
  Press("btn_int_strategy_guide_button_next");
  Press("obj_int_strategy_guide_toc_chapter_2");
  EXPECT_EQ(Title(), "The front yard");
  Press("btn_int_strategy_guide_button_close");
  Run(0.5);
  EXPECT_FALSE(IsOpen("int_strategy_guide"));
  Start("level1");
  OpenGuide();
  EXPECT_EQ(Title(), "The front yard");
  // Far more pages than there are, as if the guide had become shorter since the last visit. It is
  // written while the guide is open, so the test also relies on closing not putting the old page
  // back.
  app->zt_global.Played().common.strategy_guide_page = 1000000;
  Press("btn_int_strategy_guide_button_close");
  Run(0.5);
  OpenGuide();
  EXPECT_EQ(Title(), "str_int_strategy_guide_contents") << "the saved page is no longer there";
}

TEST_F(GuideTest, AChapterWithoutPagesOpensAnEmptyPage) {
  config["language"] = "de";
  Start("level1", "get_cipher");
  std::filesystem::create_directories(home + "/assets/interface");
  // The language set above is what makes the game look for the ending _de. Chapter One has two
  // pages and chapter Two has none.
  folder.Write("assets/interface/strategy_guide_level1_de.xml",
               R"(<guide><chapter title="One"><page/><page/></chapter><chapter title="Two"/></guide>)");
  const auto game_folder = std::filesystem::current_path();
  // The guide is found by a path relative to the working folder. That folder is moved only while
  // the guide opens and is put back at once, because the other assets lie in the game's own
  // folder.
  std::filesystem::current_path(home);
  OpenGuide();
  std::filesystem::current_path(game_folder);
  const auto count = [this] { return scene()["txt_int_strategy_guide_count"].text; };
  EXPECT_EQ(scene()["txt_int_strategy_guide_toc_chapter_2"].text, "Two");
  Press("obj_int_strategy_guide_toc_chapter_2");
  // The title is empty and the count is 0 of the 2 pages that chapter One has.
  EXPECT_EQ(Title() + count(), "0/2");
  // There is no page to step from, so both directions lead to the contents. The chapter is then
  // opened again for the next round.
  for (const char* way : {"prev", "next"}) {
    Press("btn_int_strategy_guide_button_" + std::string(way));
    EXPECT_EQ(Title(), "str_int_strategy_guide_contents");
    Press("obj_int_strategy_guide_toc_chapter_2");
  }
  Press("btn_int_strategy_guide_button_close");
  Run(0.5);
  // Page 2 is the second page of chapter One, hence the title One and the count 2/2. A page below
  // the range, as -1 further down, falls back to the contents.
  Get<int_strategy_guide>().StrategyGuideShow(2);
  EXPECT_EQ(Title() + count(), "One2/2");
  Run(0.7);
  Press("btn_int_strategy_guide_button_close");
  Run(0.7);
  Get<int_strategy_guide>().StrategyGuideShow(-1);
  EXPECT_EQ(Title(), "str_int_strategy_guide_contents");
}

TEST_F(GuideTest, AWrongPictureIsToldWithItsLineEachTime) {
  config["language"] = "de";
  const auto game_folder = std::filesystem::current_path();
  std::filesystem::create_directories(home + "/assets/interface");
  // In turn: no attribute, only blanks, an unknown event beside a known one, a solved value that
  // is no number, one that is far too large, and a quote left open, which makes the file itself
  // malformed.
  for (const char* picture : {"", "at='  '", "at='get_cipher get_nothing'", "at='win_hoghost' solved='yes'",
                              "at='win_hoghost' solved='2000000000'", "at='get_cipher"}) {
    SCOPED_TRACE(picture);
    Start("level1", "get_cipher");
    folder.Write("assets/interface/strategy_guide_level1_de.xml",
                 "<guide><chapter title='One'><page>\n<picture " + std::string(picture) +
                     "/></page></chapter></guide>");
    std::filesystem::current_path(home);
    log.clear();
    // Opening twice must give two messages, so a failed guide may not be remembered as already
    // reported. The log was emptied just before, so nothing from Start is counted.
    for (int i = 0; i < 2; ++i) OpenGuide(), Run(2);
    std::filesystem::current_path(game_folder);
    EXPECT_EQ(std::ranges::count_if(
                  log, [](const std::string& line) { return line.find("level1_de.xml:2: ") != line.npos; }),
              2);
    EXPECT_TRUE(IsOpen(""));
  }
}

TEST_F(GuideTest, EachStoryKeepsItsPageAndANewChapterBeginsWithTheContents) {
  Start("level1", "get_cipher");
  OpenGuide();
  Press("obj_int_strategy_guide_toc_chapter_2");
  const std::string read = Title(), contents = "str_int_strategy_guide_contents";
  ASSERT_NE(read, contents);
  // The order matters: the bonus story is read in between and must leave the page of the main
  // story alone, which level1 then shows again. Only after that does level2, a new chapter of the
  // same story, begin with the contents.
  for (const auto& [chapter, event, title] : {std::tuple{"levelext", "get_basementkey", contents},
                                              {"level1", "", read},
                                              {"level2", "get_herbicide", contents}}) {
    SCOPED_TRACE(chapter);
    Start(chapter, event);
    PutAway();
    OpenGuide();
    EXPECT_EQ(Title(), title);
    EXPECT_TRUE(IsOpen("int_strategy_guide"));
  }
}

TEST_F(GuideTest, APictureOpensLargeAndAPressOrTheBackKeyClosesItFirst) {
  const auto go_back = [this] { Escape(); };
  Start("level1", "get_cipher");
  OpenGuide();
  Press("btn_int_strategy_guide_button_next");
  Press("obj_int_strategy_guide_page_image_1");
  EXPECT_TRUE(IsOpen("int_window"));
  // Only moves the pointer, since the cursor must change before anything is pressed.
  app->platform.input().Move({512, 384});
  EXPECT_EQ(app->platform.cursor.picture, "assets/interface/cursors/cursor_down");
  PressAt({512, 384});
  Run(1);
  EXPECT_TRUE(IsOpen("int_strategy_guide"));
  Press("obj_int_strategy_guide_page_image_1");
  EXPECT_TRUE(IsOpen("int_window"));
  go_back();
  EXPECT_TRUE(IsOpen("int_strategy_guide"));
  // The first step back closed just the large picture; the second one closes the guide.
  go_back();
  EXPECT_TRUE(IsOpen(""));
}

// So that whoever is stuck finds a picture of it.
TEST_F(GuideTest, ShowsEachThingToTakeEachUseAndEachPuzzle) {
  for (const std::string& chapter : ChapterNames()) {
    SCOPED_TRACE(chapter);
    Start(chapter, "anew");
    // A reference to the game's own map, where looking up an unknown event by brackets would add
    // it. That is why contains is asked before place_of below.
    std::map<std::string, Hint>& steps = Get<Hints>().hint;
    // The close-up where the step is done, or the room if the step names no close-up.
    const auto place_of = [&](const std::string& event) {
      return steps[event].zz.empty() ? steps[event].room : steps[event].zz;
    };
    // What appears by something else that is done there needs no picture of its own.
    std::map<std::string, std::set<std::string>> places_before;
    // Each row takes over the places of its parents and adds the parents' own, so the set covers
    // the whole chain before it. This needs parents to stand above their children in the table. If
    // A is done in the hall and B follows from it, B's set holds the hall, and a thing to take
    // there as B needs no picture.
    for (const ProgressRow& row : app->game.progress_names_room)
      for (const std::string& earlier : row.parents) {
        // merge empties the set it takes from, so it is given a copy; the parent's set is still
        // needed by other rows.
        places_before[row.event].merge(std::set(places_before[earlier]));
        if (steps.contains(earlier)) places_before[row.event].insert(place_of(earlier));
      }
    std::set<std::string> shown;
    const XmlFile guide("assets/interface/strategy_guide_" + chapter + ".xml");
    for (const pugi::xpath_node& picture : guide.Root().select_nodes("//picture")) {
      // One picture may stand for several events, parted by blanks. The first one sets the place,
      // and no other may come before it in the progress table.
      std::istringstream words(picture.node().attribute("at").value());
      const std::vector<std::string> events(std::istream_iterator<std::string>(words), {});
      ASSERT_FALSE(events.empty());
      for (const std::string& event : events) {
        EXPECT_TRUE(steps.contains(event)) << event;
        EXPECT_EQ(place_of(event), place_of(events.front())) << event;
        EXPECT_GE(app->game.Row(event), app->game.Row(events.front())) << event << " comes first";
        shown.insert(event);
      }
    }
    for (const auto& [event, step] : steps) {
      const std::string kind = GetObjectPrefix(event);
      const bool is_wanted = kind == "use" || kind == "win" ||
                             (kind == "get" && !places_before[event].contains(place_of(event)));
      EXPECT_TRUE(!is_wanted || shown.contains(event)) << event;
    }
  }
}

// Whoever looks for a thing finds it by the name that the game shows.
TEST_F(GuideTest, NamesEachItemAsTheGameDoes) {
  const auto in_small_letters = [](std::string text) {
    // tolower is undefined for negative values, and bytes beyond ASCII can be negative as a plain
    // char; hence the unsigned letter.
    std::ranges::transform(text, text.begin(),
                           [](unsigned char letter) { return char(std::tolower(letter)); });
    return text;
  };
  for (const std::string& chapter : ChapterNames()) {
    SCOPED_TRACE(chapter);
    // The guide is searched as raw text, while the item names come out of parsed XML. A name
    // broken up by a tag or written with an entity in the guide is therefore not found.
    const std::string guide =
        in_small_letters(ReadFile("assets/interface/strategy_guide_" + chapter + ".xml"));
    for (const auto& place : std::filesystem::directory_iterator("assets/levels/" + chapter)) {
      if (!FileExists(place.path().string() + "/texts.xml")) continue;
      const XmlFile texts(place.path().string() + "/texts.xml");
      for (const pugi::xpath_node& found : texts.Root().select_nodes("text[starts-with(@id, 'inv_')]")) {
        const std::string name = found.node().child_value();
        EXPECT_NE(guide.find(in_small_letters(name)), guide.npos) << name;
      }
    }
  }
}

TEST_F(GuideTest, WhatItSaysToPressSolvesThePuzzle) {
  // The order is that of the gem numbers: star stands at index 2 and becomes gem 3. A word that is
  // not among the 19 would ask for gem 20.
  const std::vector<std::string> stones = {
      "sun",  "moon", "star", "heart",     "anchor",    "key",    "fish",     "bell",      "leaf", "crown",
      "drop", "eye",  "boat", "lightning", "hourglass", "clover", "umbrella", "snowflake", "house"};
  const auto told = [](const std::string& chapter) {
    const std::string guide = ReadFile("assets/interface/strategy_guide_" + chapter + ".xml");
    const std::string begin = "From the start, press";
    const size_t from = guide.find(begin) + begin.size();
    // Takes the sentence up to the next full stop and turns tags and commas into blanks, so
    // "<b>sun</b>, moon" gives sun and moon. Other words in that sentence would be taken for
    // things to press.
    const std::string list =
        std::regex_replace(guide.substr(from, guide.find('.', from) - from), std::regex("<[^>]*>|,"), " ");
    std::istringstream words(list);
    return std::vector<std::string>(std::istream_iterator<std::string>(words), {});
  };
  Start("level1", "win_mggripsack");
  for (const std::string& stone : told("level1"))
    Press("spr_mggripsack_gem" + std::to_string(std::ranges::find(stones, stone) - stones.begin() + 1));
  WaitUntilFree();
  EXPECT_TRUE(Done("win_mggripsack"));
  Start("level2", "win_sideboard");
  GoTo("zz_sideboard");
  // What is pressed is the parent of the item's picture, looked up afresh before each press.
  for (const std::string& tile : told("level2")) Press(scene().Parent("spr_sideboard_mmg_item" + tile));
  WaitUntilFree();
  EXPECT_TRUE(Done("win_sideboard"));
}

TEST_F(GuideTest, APictureShowsWhatIsToBeDoneWithoutTouchingTheGame) {
  Start("level1", "get_cipher");
  // Writes the profile first, so that there is a file to compare with once the pictures have been
  // taken.
  Get<Saves>().ProfileSave();
  const std::string saved = ReadFile(home + "/profiles/1.json");
  struct Case {
    const char* picture;
    const char* place;
    // How many things the picture lights up, followed by the width of the part of the place it
    // shows. The last width is 768 * 1.48 = 1136.64, and a difference of 1 is allowed.
    size_t lit;
    double width;
  };
  for (const auto& [picture, name, lit, width] :
       {Case{"get_glasscutter get_decorativehandle", "zz_correspondence", 2, 740},
        {"use_vantryid", "rm_hall", 1, 740},  // not the whole room
        {"use_letterknife", "deploy_inv_ipfolder", 1, 740},
        {"use_glue use_carvedpiece", "zz_dollhouse", 1, 740},  // the second needs the first
        {"win_fireplace", "zz_fireplace", 6, 740},             // what can be found at once
        {"win_mgstar", "mg_mgstar", 0, 768 * 1.48}}) {
    SCOPED_TRACE(picture);
    const Moment moment = app->platform.take_to(std::string("level1@") + picture);
    const Object* place = moment.game->scene().Find(moment.place);
    EXPECT_EQ(moment.place, name);
    // The place must have arrived completely, not be caught halfway through fading or growing.
    EXPECT_TRUE(place && place->visible && place->alp == 1 && place->scale_x == 1);
    EXPECT_EQ(moment.lit.size(), lit);
    EXPECT_NEAR(moment.area.w, width, 1);
    for (const Rect& thing : moment.lit)
      EXPECT_TRUE(moment.area.Contains({thing.x + thing.w / 2, thing.y + thing.h / 2}));
  }
  // Gives a late save the time to reach the file before it is compared.
  Run(1);
  EXPECT_EQ(ReadFile(home + "/profiles/1.json"), saved);
  // The pictures showed other steps, but the game being played still stands just before
  // get_cipher.
  EXPECT_TRUE(Done("get_cipher") == false && Done("use_decorativehandle"));
}

TEST_F(GuideTest, APictureCanShowAPuzzleSolved) {
  Start();
  // The ending =1 asks for the puzzle as solved, so the hand of the clock must stand at another
  // angle than without it.
  const auto hand = [this](const char* picture) {
    return app->platform.take_to(picture).game->scene()["obj_clock_arrow1"].ang;
  };
  EXPECT_NE(hand("level2@win_clock"), hand("level2@win_clock=1"));
}

TEST_F(GuideTest, BelowTheMapAndTheGuideThePlaceStandsStill) {
  Start("level1", "use_sailboatmodel");
  // A stopwatch tied to the hall serves as a probe: its time grows only while the place goes on.
  scene().Create(Kind::timer, "tmr_clock").stopwatch = true;
  scene().Attach("tmr_clock", "rm_hall");
  scene()["tmr_clock"].playing = true;
  for (const auto& [open, close] : {std::pair("obj_int_button_map_button", "obj_map_btn_close"),
                                    {"obj_int_button_guide", "btn_int_strategy_guide_button_close"}}) {
    SCOPED_TRACE(open);
    GoTo("zz_window");
    Press(open);
    Run(0.5);
    // Read only after the window has opened. From here on not even a fraction may be added, hence
    // the exact comparison.
    const double before = scene()["tmr_clock"].time;
    Run(1);
    EXPECT_EQ(scene()["tmr_clock"].time, before);
    Press(close);
    // The stopwatch hangs on the hall and not on zz_window, so a close-up that is still open is
    // shut before time is expected to pass again.
    if (Get<Travel>().IsInSubRoom()) Get<Travel>().CloseSubRoom();
    Run(1);
    EXPECT_GT(scene()["tmr_clock"].time, before);
  }
}

TEST_F(GuideTest, WhileItFadesInNothingBelowItIsPressed) {
  Start("level1", "get_cipher");
  // Measured before the guide opens, while the desk is still free. The press at 0.3 seconds falls
  // into the fade and must neither reach the desk nor close the guide.
  const Point desk = MiddleOf("gzz_agency_desktop");
  PressAt(MiddleOf("obj_int_button_guide"));
  Run(0.3);
  PressAt(desk);
  Run(2);
  EXPECT_TRUE(IsOpen("int_strategy_guide"));
  EXPECT_EQ(Get<Travel>().GetCurrentSubRoom(), "");
}
