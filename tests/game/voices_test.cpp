// Who speaks is heard when he should be, and says what the player reads.
#include <filesystem>
#include <fstream>
#include <regex>

#include "game_test.h"
#include "interface/windows.h"
#include "platform/films.h"

// Whoever changes a line records it anew, and writes the new text into the list, or deletes its recording.
TEST(RecordingsTest, EachSaysWhatThePlayerReads) {
  // What the list tells of one recording: the id of the text and the words that were spoken. The
  // key in the map is the recording's path without its ending.
  struct Line {
    std::string text_id, text;
  };
  std::map<std::string, Line> lines;
  std::ifstream list("assets/audio/voices.tsv");
  // Four fields parted by tabs, none of them empty; the second isn't needed here.
  const std::regex fields("([^\t]+)\t[^\t]+\t([^\t]+)\t([^\t]+)");
  int number = 0;
  for (std::string line; std::getline(list, line);) {
    std::smatch found;
    ++number;
    ASSERT_TRUE(std::regex_match(line, found, fields))
        << "assets/audio/voices.tsv:" << number << ": " << line;
    lines[found[1]] = {found[2], found[3]};
  }

  std::map<std::string, Strings> texts;  // by the chapter; what comes before the menu has none
  for (const auto& file : std::filesystem::recursive_directory_iterator("assets/levels")) {
    if (file.path().filename() != "texts.xml") continue;
    // The third part of the path is the chapter. The menu is kept under the empty name, because
    // its recordings lie directly in assets/audio and so have an empty parent path below.
    const std::string chapter = std::next(file.path().begin(), 2)->string();
    texts[chapter == "menu" ? "" : chapter].Load(file.path().parent_path() / "texts");
  }
  int recorded = 0;
  for (const auto& file : std::filesystem::recursive_directory_iterator("assets/audio")) {
    if (!file.path().string().ends_with("_voc.ogg")) continue;
    ++recorded;
    const std::filesystem::path path = std::filesystem::relative(file.path(), "assets/audio");
    // For example, level1/aud_intro_2_voc.ogg is looked up as level1/aud_intro_2_voc.
    const auto line = lines.find(path.parent_path() / path.stem());
    ASSERT_NE(line, lines.end()) << path << " isn't in assets/audio/voices.tsv";
    const auto& [id, text] = line->second;
    if (id == "-") continue;  // it is told in other words
    const std::string read = texts[path.parent_path()][id];
    // Tags in the text are for the screen and aren't spoken, so they are taken out before
    // comparing.
    EXPECT_EQ(std::regex_replace(read, std::regex("<[^>]*>"), ""), text)
        << id << " has changed, its recording " << path << " has not";
  }
  // Without this, the test would also pass if no recording were found at all.
  EXPECT_GT(recorded, 0);
}

TEST(SoundNamesTest, EachLineNamesASoundThatIsMade) {
  std::set<std::string> made = {"silence"};
  for (const auto& file : std::filesystem::recursive_directory_iterator("assets/audio"))
    if (file.path().extension() == ".noise" || file.path().extension() == ".tune")
      made.insert(file.path().stem());
  std::ifstream list("assets/audio/names.txt");
  int number = 0;
  for (std::string line; std::getline(list, line);) {
    ++number;
    // What follows a # is a remark; a line with nothing but blanks before it is passed over.
    const std::string told = line.substr(0, line.find('#'));
    if (told.find_first_not_of(' ') == told.npos) continue;
    // The name goes from the start of the line up to the colon, or to the end without one. Blanks
    // aren't cut off, so the name must begin the line and the colon must follow it directly.
    EXPECT_TRUE(made.contains(told.substr(0, told.find(':'))))
        << "assets/audio/names.txt:" << number << ": " << line;
  }
}

class VoicesTest : public GameTest {
 protected:
  // The chapter's voice that has begun and not been stopped.
  std::string Speaks() const {
    // A voice from another folder keeps its whole path, so it can't be taken for one of this
    // chapter.
    const std::string folder = "assets/audio/level1/";
    return heard.voice.starts_with(folder) ? heard.voice.substr(folder.size()) : heard.voice;
  }
  // Sunk means quieter than the player has set it, which is how music makes room for a voice.
  bool HasMusicSunk() { return heard.volumes["mus"] < app->platform.settings["soundtrack"]; }
};

TEST_F(VoicesTest, AFilmIsToldPictureByPicture) {
  Start("level1");
  Listen();
  EXPECT_TRUE(HasMusicSunk());
  const auto pictures = PicturesOf(scene(), scene()["vid_agency_intro"]);
  ASSERT_EQ(pictures.size(), 5);
  const auto press = [this] { PressAt({512, 300}); };
  // The press skips the first picture. The voices are numbered from 1 and the pictures from 0, so
  // the second voice belongs to pictures[1].
  press();
  EXPECT_EQ(Speaks(), "aud_intro_2_voc");
  EXPECT_EQ(scene()["txt_int_dialog_video_subtitle"].text, pictures[1].line);
  // The picture is left alone from here: 0.1 s before its end the second voice still speaks, 0.1 s
  // after it the third has begun.
  Run(pictures[1].ends - pictures[1].begins - 0.1);
  EXPECT_EQ(Speaks(), "aud_intro_2_voc");
  Run(0.2);
  EXPECT_EQ(Speaks(), "aud_intro_3_voc") << "a picture that has stood long enough is over";
  Get<Windows>().DialogWindowShow("options");
  EXPECT_EQ(heard.paused, std::set<std::string>{""}) << "all of the film waits";
  // Far longer than the picture lasts: if the film's own time didn't stand still as well, it would
  // have moved on.
  Run(20);
  EXPECT_EQ(Speaks(), "aud_intro_3_voc");
  Get<Windows>().DialogWindowShow("");
  Escape();
  EXPECT_EQ(heard.paused, std::set<std::string>{});
  // Three presses from the third picture: to the fourth, to the fifth, and out of the film, where
  // the voice stops and the music comes back.
  press();
  Run(0.3);
  press();
  EXPECT_EQ(Speaks(), "aud_intro_5_voc");
  Run(0.3);
  press();
  EXPECT_EQ(Speaks(), "");
  EXPECT_FALSE(HasMusicSunk());
}

TEST_F(VoicesTest, APicturesNoiseComesBeforeItsVoice) {
  Start("level1", "see_breaking");
  Listen();
  Press("gzz_agency_cardindex");
  Run(2);
  EXPECT_EQ(Speaks(), "aud_breaking_1_voc");
  // The second picture begins with its noise. Its voice has to wait, so for a while nobody speaks.
  PressAt({512, 300});
  EXPECT_EQ(heard.sounds.back(), "sfx assets/audio/level1/aud_glass_shatters");
  EXPECT_EQ(Speaks(), "");
  Run(1.3);
  EXPECT_EQ(Speaks(), "aud_breaking_2_voc");
  // Leaving the film cuts the voice off at once, but the event still counts as done, or the story
  // couldn't go on.
  Escape(0);
  EXPECT_EQ(Speaks(), "");
  Run(2);
  EXPECT_TRUE(Done("see_breaking"));
}
