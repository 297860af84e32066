// What is kept on the disk: profiles, settings and the configuration.
#include <sys/stat.h>

#include <functional>
#include <nlohmann/json.hpp>
#include <thread>

#include "alone.h"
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
  Alone<Profiles> Open() { return Alone<Profiles>(home.path); }

  // Lets a test pass the temporary that Open() returns. Inside, the parameter has a name and so is
  // an lvalue, which selects the overload below and not this one again.
  static Names List(Profiles&& profiles) { return List(profiles); }
  static Names List(Profiles& profiles) {
    Names names;
    for (const Profiles::Player& player : profiles.List()) names.push_back(player.name);
    return names;
  }

  // None when it can't be read.
  static Json Load(Profiles&& profiles, int number) { return Load(profiles, number); }
  // The result of the loading is dropped. A table that was not filled stays null, and a key looked
  // up in it gives null too, so a comparison with a real value fails.
  static Json Load(Profiles& profiles, int number) {
    Json table;
    profiles.Load(number, table);
    return table;
  }

  std::string Path(const std::string& file) { return home.path + "/" + file; }

  // Must stand before the profiles: members are made in this order and destroyed in reverse, so
  // the folder is there as long as they use it.
  TempFolder home;
  Alone<Profiles> profiles{home.path};
};

TEST_F(ProfilesTest, NamesAreListedAsCreatedAndTakenWhateverTheirCase) {
  EXPECT_EQ(profiles.Current(), "zt_noprofiles");
  // Nobody has been added yet, so the number 1 belongs to no one and the table is refused.
  EXPECT_FALSE(profiles.Save(1, {{"lost", 1}}));
  // Slashes, a line break, quotes, a byte that is not UTF-8 and a name like that of a file: these
  // must neither lead out of the folder nor spoil the list.
  const Names names = {"Zoë", "Ann",    "../Ann", "a/b\\c",   "line\nbreak",
                       " ",   "\"{}\"", "алёша",  "\xFF odd", "1.json"};
  for (const std::string& name : names) EXPECT_TRUE(profiles.Add(name)) << name;
  // Case is ignored beyond ASCII too: "ZOË" is taken by "Zoë". The last two are what Current()
  // returns when there is no player, so nobody may bear them.
  for (const char* name : {"", "ann", "ZOË", "АЛЁША", "zt_error", "zt_noprofiles"})
    EXPECT_FALSE(profiles.Add(name)) << name;
  EXPECT_EQ(List(Open()), names);
  for (const Profiles::Player& player : profiles.List()) {
    profiles.SetCurrent(player.number);
    EXPECT_EQ(Open().Current(), player.name);
  }
}

TEST_F(ProfilesTest, ATableComesBackAsItWas) {
  const Json table = {{"flag", false},
                      {"whole", 0},
                      {"real", 1.0},
                      {"list", {1, "two", {{"three", 3.5}}}},
                      {"7", "number key"},
                      {"empty", Json::object()},
                      {"text", "a \"quoted\"\nline ë"}};
  const int ann = profiles.Add("Ann");
  ASSERT_TRUE(profiles.Save(ann, table));
  // Compares the text, because the library's == holds 1 and 1.0 to be equal.
  EXPECT_EQ(Load(Open(), ann).dump(), table.dump()) << "0 is not false, and 1.0 not 1";

  // By default the library throws when it writes a string that isn't valid UTF-8. One such name
  // must not cost the player the rest of his table.
  ASSERT_TRUE(profiles.Save(ann, {{"name", "\xFF no letter"}, {"progress", 5}}));
  EXPECT_EQ(Load(Open(), ann)["progress"], 5);
}

TEST_F(ProfilesTest, WhatThisGameDoesNotKnowIsNeverWrittenOver) {
  const int ann = profiles.Add("Ann"), bob = profiles.Add("Bob");
  EXPECT_TRUE(profiles.Save(ann, {{"of", "Ann"}})) << "newly made";
  EXPECT_TRUE(profiles.Save(bob, {{"of", "Bob"}}));
  EXPECT_TRUE(profiles.Save(ann, {{"of", "Ann again"}})) << "by the number, whoever is the current one";

  // A second game on the same folder. It knows the players from List() but has not loaded Ann's
  // table, so it may not replace it.
  Alone<Profiles> other(home.path);
  other.List();
  EXPECT_FALSE(other.Save(ann, {{"of", "nobody"}})) << "not read";
  for (const char* name : {"Ann 2", "Ann 3"}) {
    // Puts the refused table under a new player and tells which old number became which new one.
    // Ann's own file stays as it is.
    const std::map<int, Profiles::Player> moved = other.KeepBoth();
    ASSERT_EQ(moved.size(), 1u);
    const auto& [old, player] = *moved.begin();
    EXPECT_EQ(player.name, name) << "counted from the first";
    EXPECT_EQ(Load(Open(), player.number)["of"], "nobody");
    EXPECT_EQ(Load(Open(), ann)["of"], "Ann again");
    // Makes the copy's own file foreign as well, so the save below is refused and the next round
    // has to move that table. It gets "Ann 3" and not "Ann 2 2".
    home.Write(std::to_string(player.number) + ".json", "{}");  // by somebody else
    EXPECT_FALSE(other.Save(player.number, {{"of", "nobody"}, {"news", 1}}));
  }
  // Once it has read the table, the second game may write over it. For the first game, the file
  // has now been changed by somebody else.
  Load(other, ann);
  EXPECT_TRUE(other.Save(ann, {{"of", "the other game"}}));

  EXPECT_TRUE(profiles.LookAgain(ann));
  // With false as the last argument the caller says that there is nothing worth keeping, so the
  // foreign file is no conflict and nothing is left for KeepBoth().
  EXPECT_TRUE(profiles.Save(ann, {{"of", "Ann"}}, false)) << "nothing new";
  EXPECT_TRUE(profiles.KeepBoth().empty());
  EXPECT_FALSE(profiles.Save(ann, {{"of", "Ann"}})) << "changed meanwhile";
  // The conflict belongs to Ann's file alone; Bob's can still be written.
  EXPECT_TRUE(profiles.Save(bob, {{"of", "Bob again"}}));
  EXPECT_EQ(Load(Open(), ann)["of"], "the other game");
}

TEST_F(ProfilesTest, OfADamagedTableACopyIsKept) {
  const int ann = profiles.Add("Ann");
  profiles.Add("Bob");
  // Well-formed JSON, but nested 100,000 levels deep. It has to be reported as damaged and must
  // not exhaust the stack.
  const std::string deep = "{\"a\":" + std::string(100'000, '[') + std::string(100'000, ']') + "}";
  std::string copy = Path("1.json.damaged");
  for (const std::string& damage : {std::string("{\"progress\": 5"), std::string(), std::string("[1, 2]"),
                                    std::string("\xFF\xFE"), deep}) {
    // Cut to 50 characters, or a failure would print the whole of the deep table.
    SCOPED_TRACE(damage.substr(0, 50));
    home.Write("1.json", damage);
    Json table;
    // Loads the same damage twice, as two starts in a row would. The second must find the copy
    // already there and not make another.
    for (int start = 0; start < 2; ++start) EXPECT_EQ(profiles.Load(ann, table), Found::damaged);
    EXPECT_FALSE(FileExists(copy + "+")) << "one is enough";
    EXPECT_TRUE(profiles.Save(ann, {{"anew", 1}}));
    EXPECT_EQ(ReadFile(copy), damage);
    // Each different damage gets a name of its own, longer by one plus: 1.json.damaged, then
    // 1.json.damaged+, and so on. Earlier copies are not replaced.
    copy += "+";
    EXPECT_EQ(List(Open()), (Names{"Ann", "Bob"}));
  }

  home.Write("1.json", "damaged");
  // After five damages this is the name with five pluses, the next one free. A folder there keeps
  // the copy from being made, and without a copy the damaged file must not be overwritten.
  std::filesystem::create_directory(copy);  // in the way
  Load(profiles, ann);
  EXPECT_FALSE(profiles.Save(ann, {{"anew", 1}})) << "there is no copy";
  EXPECT_EQ(ReadFile(Path("1.json")), "damaged");

  profiles.Delete(ann);
  EXPECT_FALSE(FileExists(Path("1.json.damaged"))) << "nothing is left of him";
}

TEST_F(ProfilesTest, WhatCantBeReadNowIsNeitherDamagedNorGone) {
  const int ann = profiles.Add("Ann");
  ASSERT_TRUE(profiles.Save(ann, {{"progress", 5}}));
  const std::string file = Path("1.json"), away = Path("away");
  // Things that can stand in the place of the file and can't be read as one. Simply opening the
  // pipe would wait for a writer that never comes, and the test would hang.
  const std::pair<const char*, std::function<void()>> faults[] = {
      {"a folder", [&] { std::filesystem::create_directory(file); }},
      {"a pipe", [&] { mkfifo(file.c_str(), 0600); }},
      {"a link that leads nowhere", [&] { std::filesystem::create_symlink("nowhere", file); }}};
  for (const auto& [fault, prepare] : faults) {
    SCOPED_TRACE(fault);
    // The real file is only moved aside, so that it can be put back below.
    std::filesystem::rename(file, away);
    prepare();
    Alone<Profiles> now(home.path);
    Json table;
    EXPECT_EQ(List(now), Names{"Ann"});
    EXPECT_EQ(now.Load(ann, table), Found::unreadable);
    std::filesystem::remove(file);
    std::filesystem::rename(away, file);
    // The file is in its place again, but this game has never read it. Writing now would replace
    // progress that it doesn't know of.
    EXPECT_FALSE(now.Save(ann, {{"progress", 0}}));
    EXPECT_EQ(Load(Open(), ann)["progress"], 5);
  }
}

TEST_F(ProfilesTest, AFileThatIsALinkStaysOne) {
  const int ann = profiles.Add("Ann");
  std::filesystem::create_directory(Path("elsewhere"));
  // The target is relative to the folder of the link, so it leads to the file written below.
  std::filesystem::create_symlink("elsewhere/ann", Path("1.json"));
  // Valid JSON but no object, so it counts as damaged. The copy is put beside the link, while the
  // new table goes to the file that the link leads to.
  home.Write("elsewhere/ann", "[]");
  Load(profiles, ann);
  ASSERT_TRUE(profiles.Save(ann, {{"progress", 5}}));
  EXPECT_TRUE(std::filesystem::is_symlink(Path("1.json")));
  EXPECT_EQ(Json::parse(ReadFile(Path("elsewhere/ann")))["progress"], 5);
  EXPECT_EQ(ReadFile(Path("1.json.damaged")), "[]");
}

TEST_F(ProfilesTest, ASaveWithoutANameIsNeverOverwritten) {
  const int ann = profiles.Add("Ann");
  profiles.Save(ann, {{"progress", 5}});
  // None of these may be taken for a player: a number has to be written plainly, without a zero in
  // front or a sign, and the folder 9.json is no table.
  for (const char* stray : {"notes.txt", "x.json", "07.name", "3.json.damaged", "-1.json"})
    home.Write(stray, "?");
  std::filesystem::create_directory(Path("9.json"));
  const std::function<void()> losses[] = {[&] { home.Write("1.name", ""); },
                                          [&] { std::filesystem::remove(Path("1.name")); }};
  for (const auto& lose : losses) {
    lose();
    Alone<Profiles> now(home.path);
    // A table without a usable name is listed under its number, whether the name file is empty or
    // gone.
    EXPECT_EQ(List(now), Names{"1"});
    EXPECT_EQ(Load(now, ann)["progress"], 5);
  }
  Alone<Profiles> now(home.path);
  EXPECT_TRUE(now.Add("Bob"));
  // Bob gets another number, though no name is found for 1. Otherwise his first save would replace
  // Ann's table.
  EXPECT_EQ(List(Open()), (Names{"1", "Bob"}));
  EXPECT_EQ(Load(Open(), ann)["progress"], 5);
  // Loses the name once more, to show that Delete() removes the table as well. If it stayed, the
  // player would be listed as "1" again.
  home.Write("1.name", "");
  now.Delete(ann);
  EXPECT_EQ(List(Open()), Names{"Bob"});
}

TEST_F(ProfilesTest, TheHighestNumberHidesNobody) {
  // The largest 32-bit int. One more would overflow, so new players have to get numbers that are
  // still free below it, and they are listed before it.
  home.Write("2147483647.json", "{}");
  for (const char* name : {"Ann", "Bob"}) EXPECT_TRUE(Open().Add(name));
  EXPECT_EQ(List(Open()), (Names{"Ann", "Bob", "2147483647"}));
}

TEST_F(ProfilesTest, OneGameAtATimeHasTheFolder) {
  {
    const FolderLock first(home.path + "/new");
    EXPECT_FALSE(first.IsTaken());
    // The lock counts between two objects of one process as well, which is what lets a single test
    // check it.
    EXPECT_TRUE(FolderLock(home.path + "/new").IsTaken());
  }
  EXPECT_FALSE(FolderLock(home.path + "/new").IsTaken());
  // The path goes through a plain file, so the folder can't exist and no lock can be had. That is
  // not the same as being taken by another game.
  EXPECT_FALSE(FolderLock(home.Write("file", "") + "/x").IsTaken()) << "nothing can be lost there";
}

TEST_F(ProfilesTest, WhoStartsTheGameWhileItStillClosesHasTheFolderAMomentLater) {
  auto closing = std::make_unique<FolderLock>(home.path);
  std::thread close([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    closing.reset();
  });
  // The second argument allows for waiting, here far longer than the 200 milliseconds until the
  // other lock is released. A failed EXPECT goes on to join(), without which the thread's
  // destructor would end the program.
  EXPECT_FALSE(FolderLock(home.path, 60).IsTaken());
  close.join();
}

TEST_F(ProfilesTest, ADeletedProfileLeavesNothingToTheNextOne) {
  const int ann = profiles.Add("Ann"), bob = profiles.Add("Bob");
  profiles.SetCurrent(bob);
  profiles.Save(bob, {{"of", "Bob"}});
  profiles.Delete(bob);
  // Deleting the current player makes one who is left the current one.
  EXPECT_EQ(profiles.CurrentNumber(), ann);
  const int cid = profiles.Add("Cid");
  EXPECT_EQ(profiles.Current(), "Ann") << "adding doesn't choose";
  // Null and not Bob's table, even if Cid is given the number that Bob had.
  EXPECT_EQ(Load(profiles, cid), Json());
  EXPECT_EQ(List(Open()), (Names{"Ann", "Cid"}));
}

TEST_F(ProfilesTest, WhoHasTakenADeletedOnesPlaceStays) {
  profiles.Add("Ann");
  home.Write("1.name", "Bob");  // by a backup
  home.Write("1.json", "{}");
  // In memory the number 1 is still Ann, on the disk it is Bob. Ann goes from the list, but Bob's
  // files must not be deleted in her place.
  profiles.Delete(1);
  EXPECT_EQ(List(profiles), Names());
  EXPECT_EQ(List(Open()), Names{"Bob"});
}

TEST_F(ProfilesTest, AStoryComesWithTheNameOfWhomItBelongsTo) {
  profiles.Add("Ann");
  home.Write("1.name", "Bob");  // by a backup
  home.Write("1.json", R"({"of": "Bob"})");
  // The loading has to come before the list: it notices that the number has changed hands and
  // takes over the name together with the table.
  EXPECT_EQ(Load(profiles, 1), Json({{"of", "Bob"}}));
  EXPECT_EQ(List(profiles), Names{"Bob"});
}

TEST_F(ProfilesTest, AWriteThatFailsLeavesTheFileAndIsMadeUpFor) {
  const int ann = profiles.Add("Ann");
  profiles.Save(ann, {{"mark", 1}});
  // A table is first written to a file with .new at its end. The link sends that to a device on
  // which writing fails for want of space, so 1.json itself is never touched.
  std::filesystem::create_symlink("/dev/full", Path("1.json.new"));
  EXPECT_FALSE(profiles.Save(ann, {{"mark", 2}})) << "full disk";
  EXPECT_EQ(Load(Open(), ann)["mark"], 1);

  const char* files[] = {"1.json", "current", "2.name", "settings.json"};
  // A folder with something in it can neither be opened for writing nor be replaced by a file, so
  // these four writes fail until it is removed.
  for (const char* file : files) std::filesystem::create_directories(Path(file) + ".new/x");
  EXPECT_FALSE(profiles.Save(ann, {{"mark", 3}})) << "no right to write";
  const int bob = profiles.Add("Bob");
  profiles.SetCurrent(bob);
  EXPECT_EQ(profiles.Current(), "Bob") << "he can play";
  EXPECT_EQ(Load(profiles, ann)["mark"], 3) << "as it was saved last";
  // Memory has 3 while the disk still has 1, so a new start would not know of the last save, nor
  // of Bob.
  EXPECT_EQ(Load(Open(), ann)["mark"], 1);
  EXPECT_EQ(List(Open()), Names{"Ann"});

  // Shares the file writer of the profiles. This is why a later save of a profile can also make up
  // for the settings that could not be written.
  Settings settings(profiles.files, Path("settings.json"));
  settings.Set("voice", 0.25);
  EXPECT_FALSE(settings.Save());

  for (const char* file : files) std::filesystem::remove_all(Path(file) + ".new");
  // One successful save also brings the earlier failures to the disk: the settings, Ann's table,
  // and Bob as the current player.
  EXPECT_TRUE(profiles.Save(bob, {{"of", "Bob"}})) << "as soon as there is room again";
  EXPECT_EQ(Alone<Settings>(Path("settings.json"))["voice"], 0.25) << "whatever is saved next";
  EXPECT_EQ(Load(Open(), ann)["mark"], 3);
  EXPECT_EQ(Open().Current(), "Bob");
}

TEST_F(ProfilesTest, WhatIsOnTheDiskThoughAFaultWasReportedIsOurs) {
  const int ann = profiles.Add("Ann");
  profiles.Save(ann, {{"mark", 1}});
  std::filesystem::create_directories(Path("1.json.new/x"));
  const Json tried = {{"mark", 2}};
  EXPECT_FALSE(profiles.Save(ann, tried));
  std::filesystem::remove_all(Path("1.json.new"));
  // Puts there just what the failed save had tried to write, as if the fault had been reported
  // after the data arrived. The next save must see its own table in it and not a foreign change.
  home.Write("1.json", tried.dump(1));
  EXPECT_TRUE(profiles.Save(ann, {{"mark", 3}}));
  EXPECT_EQ(Load(Open(), ann)["mark"], 3);
}

TEST_F(ProfilesTest, AFileThatChangesWhileItIsWrittenIsLookedAtAgain) {
  const int ann = profiles.Add("Ann");
  profiles.Save(ann, {{"mark", 1}});
  // Writing the new file goes through the link into 1.json itself. The save then finds the file
  // changed, and has to recognise its own contents before it can succeed.
  std::filesystem::create_symlink("1.json", Path("1.json.new"));  // so it changes before its time
  EXPECT_TRUE(profiles.Save(ann, {{"mark", 2}}));
  EXPECT_EQ(Load(Open(), ann)["mark"], 2);
}

TEST_F(ProfilesTest, ADeletedFolderIsMadeAgain) {
  Alone<Profiles> inside(Path("profiles"));
  const int ann = inside.Add("Ann");
  // The second round finds the whole folder gone and must make it again, with the name as well as
  // the table.
  for (const int mark : {1, 2}) {
    EXPECT_TRUE(inside.Save(ann, {{"mark", mark}}));
    std::filesystem::remove_all(Path("profiles"));
    EXPECT_EQ(inside.Current(), "Ann");
  }
  inside.Save(ann, {{"mark", 3}}, false);
  EXPECT_FALSE(FileExists(Path("profiles/1.name"))) << "nothing new: whoever deleted her meant it";
  // The same table as in the last round. Comparing it with what was written last is not enough to
  // skip the write, since the file is no longer there.
  EXPECT_TRUE(inside.Save(ann, {{"mark", 2}})) << "though it has been written before";
  Alone<Profiles> again(Path("profiles"));
  EXPECT_EQ(again.Current(), "Ann");
  EXPECT_EQ(Load(again, ann)["mark"], 2);
  std::filesystem::remove_all(Path("profiles"));
  EXPECT_TRUE(again.CanBeKept());
}

TEST_F(ProfilesTest, BesideTheGameTheNewestTableIsWrittenAndAFaultToldLater) {
  const int ann = profiles.Add("Ann");
  profiles.files.WriteBeside(true);
  constexpr int last = 30;
  // While files are written beside the game, true means that the table was accepted. Tables in
  // between may be passed over, but the last one has to arrive.
  for (int i = 0; i <= last; ++i) EXPECT_TRUE(profiles.Save(ann, {{"mark", i}}));
  EXPECT_EQ(Load(profiles, ann)["mark"], last) << "written or not";
  // Switching back has to wait for the writing to end, or the new start below could read an older
  // table.
  profiles.files.WriteBeside(false);
  EXPECT_EQ(Load(Open(), ann)["mark"], last);
  EXPECT_TRUE(profiles.files.Works());

  const std::string in_the_way = Path("1.json.new");
  std::filesystem::create_directories(in_the_way + "/x");
  profiles.files.WriteBeside(true);
  // Reported as a success although the write can't work. The fault shows afterwards, in Works().
  EXPECT_TRUE(profiles.Save(ann, {{"mark", "kept"}}));
  profiles.files.WriteBeside(false);
  EXPECT_FALSE(profiles.files.Works());
  std::filesystem::remove_all(in_the_way);
  EXPECT_TRUE(profiles.Save(profiles.Add("Bob"), {{"of", "Bob"}}));
  EXPECT_EQ(Load(Open(), ann)["mark"], "kept") << "with the next one";
}

TEST_F(ProfilesTest, WithoutAFolderThereIsAnErrorAndNoCrash) {
  // The folder would have to lie inside a plain file, so it can't be made. The answer is
  // "zt_error" and not "zt_noprofiles", which would mean a readable folder without players.
  Alone<Profiles> nowhere(home.Write("file", "") + "/profiles");
  EXPECT_EQ(nowhere.Current(), "zt_error");
  EXPECT_EQ(List(nowhere), Names());
  EXPECT_FALSE(nowhere.CanBeKept());
  EXPECT_TRUE(Alone<Profiles>(home.path + "/new").CanBeKept());
  EXPECT_FALSE(nowhere.Add("Ann") || nowhere.Save(1, {}));

  std::filesystem::remove(Path("file"));
  Alone<Profiles>(Path("file/profiles")).Add("Ann");
  // The same object looks at the folder again, so no new start is needed once the fault is gone.
  EXPECT_EQ(nowhere.Current(), "Ann") << "as soon as it can be read";

  // A link whose target doesn't exist yet, like a disk that is mounted late. It must not be taken
  // for an empty folder.
  std::filesystem::create_symlink("disk", Path("link"));
  Alone<Profiles> later(Path("link/profiles"));
  EXPECT_EQ(later.Current(), "zt_error") << "the disk isn't there yet";
  Alone<Profiles>(Path("disk/profiles")).Add("Ann");
  EXPECT_EQ(later.Current(), "Ann");
}

TEST(FolderTest, OneThatCantBeLookedIntoIsNoReasonNotToStart) {
  const TempFolder home;
  const char* before = std::getenv("HOME");
  // Copied, because setenv() may invalidate the pointer that getenv() returned.
  const std::string own = before ? before : "";
  setenv("HOME", home.path.c_str(), 1);
  EXPECT_EQ(FolderFor("Pictures"), home.path);
  std::filesystem::create_directory(home.path + "/Pictures");
  EXPECT_EQ(FolderFor("Pictures"), home.path + "/Pictures");
  // A link to itself: looking it up fails with an error instead of a plain "not there". The home
  // folder has to be the answer here too.
  std::filesystem::create_symlink("Music", home.path + "/Music");
  EXPECT_EQ(FolderFor("Music"), home.path);
  for (const char* own : {"/.config", "/Bilder"}) std::filesystem::create_directory(home.path + own);
  // Has a comment, a path beginning with $HOME, and an entry without a value. The first entry goes
  // before the folder Pictures, which still exists; the last one changes nothing.
  home.Write(".config/user-dirs.dirs",
             "# named by the desktop\nXDG_PICTURES_DIR=\"$HOME/Bilder\"\nXDG_MUSIC_DIR=");
  EXPECT_EQ(FolderFor("Pictures"), home.path + "/Bilder");
  EXPECT_EQ(FolderFor("Music"), home.path);
  before ? setenv("HOME", own.c_str(), 1) : unsetenv("HOME");
}

TEST(SettingsTest, ASettingWorksAtOnceWithinItsRangeAndOutlivesTheGame) {
  const TempFolder home;
  const std::string path = home.path + "/settings.json";
  Alone<Settings> settings(path);
  const std::pair<const char*, double> usual[] = {{"sfx", 0.7},
                                                  {"env", 0.7},
                                                  {"soundtrack", 0.7},
                                                  {"voice", 0.7},
                                                  {"gamma", 1},
                                                  {"full_screen", 0},
                                                  {"wide_screen", 1},
                                                  {"system_cursor", 0},
                                                  {"performance_mode", 0},
                                                  {"notification_prompt", 0}};
  for (const auto& [name, value] : usual) EXPECT_EQ(settings[name], value) << name;
  // Values out of range are drawn to the nearest end: 9 becomes 1.5 for gamma, and -1 becomes 0
  // for sfx.
  settings.Set("gamma", 9);
  settings.Set("sfx", -1);
  settings.Set("voice", 0.25);
  settings.Set("unknown", 1);
  EXPECT_EQ(Alone<Settings>(path)["gamma"], 1) << "not yet saved";
  EXPECT_TRUE(Alone<Settings>(path).IsFirstStart());
  ASSERT_TRUE(settings.Save());
  const Alone<Settings> again(path);
  EXPECT_FALSE(again.IsFirstStart());
  EXPECT_EQ(again["gamma"], 1.5);
  EXPECT_EQ(again["sfx"], 0);
  EXPECT_EQ(again["voice"], 0.25);
  // Another hand changes the file. A save without a change of its own leaves 1.2 there, but after
  // the next Set() the whole set is written, and gamma is 1.5 again.
  home.Write("settings.json", "{\"gamma\": 1.2}");
  ASSERT_TRUE(settings.Save());
  EXPECT_EQ(Alone<Settings>(path)["gamma"], 1.2) << "nothing was changed here";
  settings.Set("sfx", 1);
  ASSERT_TRUE(settings.Save());
  EXPECT_EQ(Alone<Settings>(path)["gamma"], 1.5) << "the player sees what he has set";

  // An empty file, one that is cut off, values that are no object, and a gamma that is no number:
  // each leaves the usual value of 1.
  for (const char* damaged : {"", "{\"gamma\": 1.5", "[1.5]", "5", "{\"gamma\": \"dark\"}"}) {
    home.Write("settings.json", damaged);
    EXPECT_EQ(Alone<Settings>(path)["gamma"], 1) << damaged;
  }
  EXPECT_FALSE(Alone<Settings>(path + "/settings.json").Save());

  home.Write("settings.json", "{\"gamma\": 1.5}");
  std::filesystem::rename(path, path + ".away");
  // A folder stands in for the file while the settings are read, and the real file comes back
  // before Save(). Writing the usual values then would put 1 in place of 1.5.
  std::filesystem::create_directory(path);
  Alone<Settings> unread(path);
  std::filesystem::remove(path);
  std::filesystem::rename(path + ".away", path);
  unread.Save();
  EXPECT_EQ(Alone<Settings>(path)["gamma"], 1.5) << "what could not be read isn't lost for good";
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
  // Only the exact text "true" switches a flag on; "True" and a missing key don't.
  EXPECT_FALSE(config.Flag("odd") || config.Flag("absent"));

  const std::pair<const char*, const char*> damages[] = {
      {"{\n\"developer\": \"false\",\n\"b\" 5}", ":3: "},
      {"{\"developer\": \"false\",\n\"number\": 5}", ":2: number "},
      {"{\"b\": \"a\",\n\"a\": \"b\",\n\"b\": \"\"}", ":3: "},
      {"{\"b\": \"odd\",\n\"odd\": \"5\"}", ":2: "},
      {"[\"a\"]", ": "}};
  // A text that isn't empty is a complaint about the key; an empty one lets it pass.
  const auto check = [](const std::string& key, const std::string&) { return key == "odd" ? "odd" : ""; };
  for (const auto& [text, place] : damages) {
    const std::string path = home.Write("damaged.json", text);
    try {
      config.Load(path, check);
      FAIL() << text;
    } catch (const BadFile& error) {
      // Found at 0 means that the message begins with the path and the line.
      EXPECT_EQ(std::string(error.what()).find(path + place), 0u) << error.what();
    }
    // Still "true" from the first file, though two of the damaged ones set it to "false" before
    // the place of the damage.
    EXPECT_TRUE(config.Flag("developer")) << "nothing of a damaged file counts";
  }
}
