// What the game remembers about a player: the table that a profile keeps.
#pragma once

#include <map>
#include <memory>
#include <nlohmann/json.hpp>
#include <set>
#include <string>

struct EventRecord {
  int done = 0;
  int start = 0;
  nlohmann::json state = {};  // an event's own: what was found in a scene, how the board of a puzzle stands

  double Number(const char* key) const;  // of the state; 0 where it has none
  bool operator==(const EventRecord&) const = default;
};

struct TutorialRecord {
  enum Wanted { unasked, everything, matters, nothing };
  int wanted = unasked;
  std::set<std::string> shown;  // pages
  bool operator==(const TutorialRecord&) const = default;
};

struct ProgressCommon {
  bool gamestart = false;  // a run is under way
  bool gamewin = false;    // won at least once
  std::string chapter = "level";
  std::string currentroom;  // to resume in; "" for the chapter's first
  double hinttimer = 0;     // share of the hint's recharge that is left
  std::string task_current;
  bool task_is_new = false;      // its card has not been put away yet
  int strategy_guide_page = -1;  // where the book was closed; -1: its contents, 0: an empty page
  TutorialRecord tutorial;
  std::set<std::string> looked_at;  // notes and items that show something the first time

  bool IsOver() const { return gamewin && !gamestart; }
  bool operator==(const ProgressCommon&) const = default;
};

struct ProgressSection {
  ProgressCommon common;
  std::map<std::string, EventRecord, std::less<>> events;
  bool operator==(const ProgressSection&) const = default;
};

struct CustomGameMode {
  bool skip = true, hint = true, cursor = true, plus_inv = true;
  bool sparkle_area = true, tutorial = true, tasks = true, text = true;
  double hint_value = 60, skip_value = 60;  // seconds of recharge
  bool operator==(const CustomGameMode&) const = default;
};

struct Project {
  std::string name, version;
  bool operator==(const Project&) const = default;
};

// What achievements are earned with.
struct Feats {
  std::set<std::string> minigames, scenes;  // won without a skip, or without a hint
  int quick_minigames = 0;
  int quick_scenes = 0;  // in a row
  int hints = 0;
  std::set<std::string> modes;  // that this run of the main story was played in
  bool operator==(const Feats&) const = default;
};

// Scenes and minigames that are played again.
struct Replayed {
  std::string place;                           // the one that was begun last, until it is settled
  std::set<std::string> won;                   // places
  std::map<std::string, nlohmann::json> left;  // place -> how it was left
  std::string kind = "mg";                     // shown in the mystery room: "mg" or "ho"
  std::map<std::string, int> number;           // kind -> which of its places is shown there, from 0
  bool operator==(const Replayed&) const = default;
};

enum GameMode { casual, advanced, hardcore, custom };
inline constexpr const char* mode_names[] = {"casual", "advanced", "hardcore", "custom"};

// What is stored of a profile.
struct ProfileTable {
  Project project;
  int gamemode = casual;
  CustomGameMode gamemode_custom;
  bool inventory_autohide = false;
  std::set<std::string> agreed;         // "hint", "skip": may cost energy without a question
  std::string currentprogress = "std";  // the story that is played, or was played last
  std::map<std::string, ProgressSection, std::less<>> progress;
  bool bonusunlock = false;            // the player knows that the bonus chapter is open
  bool secretunlock = false;           // he knows that all scenes and places can be played again
  int puzzle_page = 1;                 // of the puzzle that the found pieces make
  std::set<std::string> achievements;  // earned
  std::vector<std::string> untold;     // achievements whose notice is still to come or to go
  Feats feats;
  std::set<std::string> collection;  // the events of all finds, in whatever game they were made
  std::set<std::string> finished;    // "main_game", "bonus_game"
  int level = 0;                     // scenes and puzzles won
  std::map<std::string, int> bbt;    // remark with variants -> the next one, or the last of the random ones
  int wrongapply = 0;                // the last wrong-use remark
  Replayed replayed;
  int expedition_page = 0;
  std::string bot_level;           // the chapter in which the developers' bot leaves the game and comes back
  bool notification_test = false;  // reminders that take days come after minutes
  std::string previous_scene;      // the last hidden-object scene or minigame entered
  nlohmann::json unknown = {};     // what a newer version has saved: kept as it is
  bool operator==(const ProfileTable&) const = default;
};

struct Profile : ProfileTable {
  int owner = 0;                               // the player's number; 0: nobody's yet
  bool has_news = false;                       // something was played since it was saved last
  std::vector<std::string> happened;           // events, as they came since the game was started
  std::shared_ptr<const Profile> before_look;  // while somebody only looks round: what is kept
  std::string replay;                          // while something is played again: its section, "scr" or "exp"

  ProgressSection& Played() { return progress[replay.empty() ? currentprogress : replay]; }
};

nlohmann::json ToJson(const ProfileTable& profile);

struct StoredProfile {
  Profile profile;
  bool is_mended = false;       // something that stood there can't be read
  bool has_lost_story = false;  // a story's events can't be read
};
// What is missing, or makes no sense, comes from the defaults.
StoredProfile ProfileFromJson(nlohmann::json table, const Profile& defaults);
