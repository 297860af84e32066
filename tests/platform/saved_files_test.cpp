// What is kept on the disk: profiles, settings and the configuration.
#include <nlohmann/json.hpp>

#include "platform/config.h"
#include "platform/files.h"
#include "platform/profiles.h"
#include "platform/settings.h"
#include "temp_folder.h"

using Json = nlohmann::json;
using Names = std::vector<std::string>;

class ProfilesTest : public testing::Test {
 protected:
  // As after a new start of the game.
  Profiles Open() { return Profiles(home.path); }

  // The files that hold a text.
  Names FilesWith(const std::string& text) {
    Names found;
    for (const auto& entry : std::filesystem::directory_iterator(home.path))
      if (entry.is_regular_file() && ReadFile(entry.path()).find(text) != std::string::npos)
        found.push_back(entry.path());
    return found;
  }

  TempFolder home;
  Profiles profiles{home.path};
};

TEST_F(ProfilesTest, NamesAreListedAsCreatedAndTakenWhateverTheirCase) {
  EXPECT_EQ(profiles.Current(), "zt_noprofiles");
  EXPECT_FALSE(profiles.Save({{"lost", 1}}));
  const Names names = {"Zoë", "Ann",    "../Ann", "a/b\\c",   "line\nbreak",
                       " ",   "\"{}\"", "алёша",  "\xFF odd", "1.json"};
  for (const std::string& name : names) EXPECT_TRUE(profiles.Add(name)) << name;
  for (const char* name : {"", "ann", "ZOË", "АЛЁША", "zt_error", "zt_noprofiles"})
    EXPECT_FALSE(profiles.Add(name)) << name;
  EXPECT_EQ(Open().List(), names);
  for (const std::string& name : names) {
    EXPECT_TRUE(profiles.SetCurrent(name));
    EXPECT_EQ(Open().Current(), name);
  }
  for (const char* name : {"Nobody", "zt_error", "zt_noprofiles"})
    EXPECT_FALSE(profiles.SetCurrent(name) || profiles.Delete(name)) << name;
  EXPECT_EQ(Open().Current(), names.back());
}

TEST_F(ProfilesTest, ATableComesBackAsItWas) {
  const Json table = {{"flag", false},
                      {"whole", 0},
                      {"real", 1.0},
                      {"list", {1, "two", {{"three", 3.5}}}},
                      {"7", "number key"},
                      {"empty", Json::object()},
                      {"text", "a \"quoted\"\nline ë"}};
  profiles.Add("Ann");
  profiles.Load();
  ASSERT_TRUE(profiles.Save(table));
  EXPECT_EQ(Open().Load()->dump(), table.dump()) << "0 is not false, and 1.0 not 1";

  ASSERT_TRUE(profiles.Save({{"name", "\xFF no letter"}, {"progress", 5}}));
  EXPECT_EQ((*Open().Load())["progress"], 5);
}

TEST_F(ProfilesTest, ATableThatWasNeitherLoadedNorNewlyMadeIsNotSaved) {
  profiles.Add("Ann");
  EXPECT_TRUE(profiles.Save({{"of", "Ann"}})) << "newly made";
  profiles.Add("Bob");
  EXPECT_TRUE(profiles.Save({{"of", "Ann again"}})) << "still the current one";
  profiles.SetCurrent("Bob");
  EXPECT_TRUE(profiles.Save({{"of", "Bob"}}));
  profiles.SetCurrent("Ann");
  EXPECT_FALSE(profiles.Save({{"of", "Bob"}}));
  EXPECT_FALSE(Open().Save({{"of", "nobody"}}));
  EXPECT_EQ(*profiles.Load(), (Json{{"of", "Ann again"}}));
  EXPECT_TRUE(profiles.Save({{"of", "Ann"}}));
}

TEST_F(ProfilesTest, ADamagedTableIsNeitherLoadedNorLost) {
  profiles.Add("Ann");
  profiles.Add("Bob");
  const std::string deep = "{\"a\":" + std::string(100'000, '[') + std::string(100'000, ']') + "}";
  for (const std::string& damage : {std::string("{\"progress\": 5"), std::string(), std::string("[1, 2]"),
                                    std::string("\xFF\xFE"), deep}) {
    SCOPED_TRACE(damage.substr(0, 50));
    profiles.Load();
    ASSERT_TRUE(profiles.Save({{"mark", 1}}));
    const Names files = FilesWith("mark");
    ASSERT_EQ(files.size(), 1u);
    std::ofstream(files.front()) << damage;
    EXPECT_FALSE(profiles.Load());
    EXPECT_FALSE(profiles.Save({{"other", 1}}));
    EXPECT_EQ(ReadFile(files.front()), damage);

    const size_t kept = FilesWith(damage).size();
    EXPECT_TRUE(profiles.SetAside());
    EXPECT_TRUE(profiles.Save({{"anew", 1}}));
    EXPECT_GE(FilesWith(damage).size(), kept);
    EXPECT_EQ(profiles.List(), (Names{"Ann", "Bob"}));
  }
}

TEST_F(ProfilesTest, AProfileWhoseNameIsLostCanStillBePlayed) {
  profiles.Add("Ann");
  profiles.Save({{"progress", 5}});
  std::ofstream(FilesWith("Ann").front(), std::ios::trunc);
  ASSERT_EQ(Open().List().size(), 1u);
  EXPECT_EQ((*Open().Load())["progress"], 5);
}

TEST_F(ProfilesTest, ASaveWithoutANameIsNeverOverwritten) {
  profiles.Add("Ann");
  profiles.Save({{"progress", 5}});
  std::filesystem::remove(FilesWith("Ann").front());
  for (const char* stray : {"notes.txt", "x.json", "07.name", "3.json.damaged", "-1.json"})
    home.Write(stray, "?");
  std::filesystem::create_directory(home.path + "/9.json");
  EXPECT_EQ(profiles.List(), Names{"1"});
  EXPECT_TRUE(profiles.Add("Bob"));
  EXPECT_EQ(profiles.List(), (Names{"1", "Bob"}));
  EXPECT_EQ((*Open().Load())["progress"], 5);
}

TEST_F(ProfilesTest, OneGameAtATimeHasTheFolder) {
  {
    const FolderLock first(home.path + "/new");
    EXPECT_FALSE(first.IsTaken());
    EXPECT_TRUE(FolderLock(home.path + "/new").IsTaken());
  }
  EXPECT_FALSE(FolderLock(home.path + "/new").IsTaken());
  EXPECT_FALSE(FolderLock(home.Write("file", "") + "/x").IsTaken()) << "nothing can be lost there";
}

TEST_F(ProfilesTest, ADeletedProfileLeavesNothingToTheNextOne) {
  for (const char* name : {"Ann", "Bob"}) profiles.Add(name);
  profiles.SetCurrent("Bob");
  profiles.Save({{"of", "Bob"}});
  EXPECT_TRUE(profiles.Delete("Bob"));
  EXPECT_EQ(profiles.Current(), "Ann");
  EXPECT_TRUE(profiles.Add("Cid"));
  EXPECT_EQ(profiles.Current(), "Ann") << "adding doesn't choose";
  profiles.SetCurrent("Cid");
  EXPECT_EQ(*profiles.Load(), Json::object());
}

TEST_F(ProfilesTest, AWriteThatFailsLeavesAllAsItWas) {
  profiles.Add("Ann");
  profiles.Add("Bob");
  profiles.Save({{"mark", 1}});
  profiles.SetCurrent("Ann");
  profiles.Load();
  const std::string table = FilesWith("mark").front();
  const std::pair<const char*, std::function<void(const std::string&)>> faults[] = {
      {"full disk", [](const std::string& path) { std::filesystem::create_symlink("/dev/full", path); }},
      {"no right to write",
       [](const std::string& path) { std::filesystem::create_directories(path + "/x"); }}};
  for (const auto& [fault, prepare] : faults) {
    SCOPED_TRACE(fault);
    for (const std::string& path : {table, home.path + "/current", home.path + "/3.json"})
      prepare(path + ".new");
    EXPECT_FALSE(profiles.Save({{"mark", 2}}));
    EXPECT_FALSE(profiles.SetCurrent("Bob"));
    EXPECT_FALSE(profiles.Add("Cid"));
    EXPECT_EQ((*Open().Load())["mark"], 1);
    EXPECT_EQ(Open().Current(), "Ann");
    EXPECT_EQ(Open().List(), (Names{"Ann", "Bob"}));
  }
  std::filesystem::remove_all(table + ".new");
  EXPECT_TRUE(profiles.Save({{"mark", 2}})) << "as soon as there is room again";
}

TEST_F(ProfilesTest, BesideTheGameTheNewestTableIsWrittenAndAFaultToldLater) {
  profiles.Add("Ann");
  profiles.SaveBesideGame(true);
  constexpr int last = 30;
  for (int i = 0; i <= last; ++i) EXPECT_TRUE(profiles.Save({{"mark", i}}));
  EXPECT_EQ((*profiles.Load())["mark"], last) << "written or not";
  profiles.SaveBesideGame(false);
  EXPECT_EQ((*Open().Load())["mark"], last);
  EXPECT_FALSE(profiles.TakeFault());

  const std::string in_the_way = FilesWith("mark").front() + ".new";
  std::filesystem::create_directories(in_the_way + "/x");
  profiles.SaveBesideGame(true);
  EXPECT_TRUE(profiles.Save({{"mark", "kept"}}));
  profiles.SaveBesideGame(false);
  EXPECT_TRUE(profiles.TakeFault());
  EXPECT_FALSE(profiles.TakeFault()) << "once";
  std::filesystem::remove_all(in_the_way);
  profiles.Add("Bob");
  profiles.SetCurrent("Bob");
  EXPECT_TRUE(profiles.Save({{"of", "Bob"}}));
  EXPECT_EQ(FilesWith("kept").size(), 1u) << "with the next one";
}

TEST_F(ProfilesTest, WithoutAFolderThereIsAnErrorAndNoCrash) {
  Profiles nowhere(home.Write("file", "") + "/profiles");
  EXPECT_EQ(nowhere.Current(), "zt_error");
  EXPECT_EQ(nowhere.List(), Names());
  EXPECT_FALSE(nowhere.CanBeKept());
  EXPECT_TRUE(Profiles(home.path + "/new").CanBeKept());
  EXPECT_FALSE(nowhere.Add("Ann") || nowhere.Save({}) || nowhere.Load() || nowhere.SetAside());
}

TEST(FolderTest, OneThatCantBeLookedIntoIsNoReasonNotToStart) {
  const TempFolder home;
  const char* before = std::getenv("HOME");
  const std::string own = before ? before : "";
  setenv("HOME", home.path.c_str(), 1);
  EXPECT_EQ(FolderFor("Pictures"), home.path);
  std::filesystem::create_directory(home.path + "/Pictures");
  EXPECT_EQ(FolderFor("Pictures"), home.path + "/Pictures");
  std::filesystem::create_symlink("Music", home.path + "/Music");
  EXPECT_EQ(FolderFor("Music"), home.path);
  for (const char* own : {"/.config", "/Bilder"}) std::filesystem::create_directory(home.path + own);
  home.Write(".config/user-dirs.dirs",
             "# named by the desktop\nXDG_PICTURES_DIR=\"$HOME/Bilder\"\nXDG_MUSIC_DIR=");
  EXPECT_EQ(FolderFor("Pictures"), home.path + "/Bilder");
  EXPECT_EQ(FolderFor("Music"), home.path);
  before ? setenv("HOME", own.c_str(), 1) : unsetenv("HOME");
}

TEST(SettingsTest, ASettingWorksAtOnceWithinItsRangeAndOutlivesTheGame) {
  const TempFolder home;
  const std::string path = home.path + "/settings.json";
  Settings settings(path);
  const std::pair<const char*, double> usual[] = {{"sfx", 0.7},
                                                  {"env", 0.7},
                                                  {"soundtrack", 0.7},
                                                  {"voice", 0.7},
                                                  {"gamma", 1},
                                                  {"full_screen", 0},
                                                  {"wide_screen", 1},
                                                  {"system_cursor", 0},
                                                  {"performance_mode", 0},
                                                  {"unknown", 0},
                                                  {"notification_prompt", 0}};
  for (const auto& [name, value] : usual) EXPECT_EQ(settings[name], value) << name;
  settings.Set("gamma", 9);
  settings.Set("sfx", -1);
  settings.Set("voice", 0.25);
  settings.Set("unknown", 1);
  EXPECT_EQ(Settings(path)["gamma"], 1) << "not yet saved";
  ASSERT_TRUE(settings.Save());
  const Settings again(path);
  EXPECT_EQ(again["gamma"], 1.5);
  EXPECT_EQ(again["sfx"], 0);
  EXPECT_EQ(again["voice"], 0.25);
  EXPECT_EQ(again["unknown"], 0);

  for (const char* damaged : {"", "{\"gamma\": 1.5", "[1.5]", "5", "{\"gamma\": \"dark\"}"}) {
    home.Write("settings.json", damaged);
    EXPECT_EQ(Settings(path)["gamma"], 1) << damaged;
  }
  EXPECT_FALSE(Settings(home.path + "/no folder/settings.json").Save());
}

TEST(ConfigTest, IsReadAsTextAndNamesTheLineOfADamage) {
  const TempFolder home;
  Config config;
  config.Load(
      home.Write("config.json", R"({"recharge.hint.casual": "30.5", "developer": "true", "odd": "True"})"));
  EXPECT_EQ(config["developer"], "true");
  EXPECT_EQ(config["absent"], "");
  EXPECT_EQ(config.Number("recharge.hint.casual", 60), 30.5);
  EXPECT_EQ(config.Number("recharge.hint.adv", 60), 60);
  EXPECT_TRUE(config.Flag("developer"));
  EXPECT_FALSE(config.Flag("odd") || config.Flag("absent"));

  const std::pair<const char*, const char*> damages[] = {{"{\n\"developer\": \"false\",\n\"b\" 5}", ":3: "},
                                                         {"{\"developer\": \"false\", \"number\": 5}", ": "},
                                                         {"[\"a\"]", ": "}};
  for (const auto& [text, place] : damages) {
    const std::string path = home.Write("damaged.json", text);
    try {
      config.Load(path);
      FAIL() << text;
    } catch (const BadFile& error) {
      EXPECT_EQ(std::string(error.what()).find(path + place), 0u) << error.what();
    }
    EXPECT_TRUE(config.Flag("developer")) << "nothing of a damaged file counts";
  }
}
