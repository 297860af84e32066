/*
 * Keeps one table of settings, from which come both the check of a key with its value and the list
 * that explains them. GameConfig hands FaultOfSetting to the loader of the configuration file as
 * its check. FaultOfSetting looks for the first row whose pattern fits the key and then holds the
 * value against that row. A row added to the table is thereby accepted and listed without further
 * code.
 */
#include "shared/game_config.h"

#include <algorithm>
#include <iterator>
#include <regex>

#include "platform/files.h"

namespace {

// Both are patterns; a point in a key is no more than that, and a word stands for what can't be listed.
struct Setting {
  // A pattern has to fit the whole text: "pictures|music" is one row for two keys, and "[1-7]"
  // takes 7 but neither 8 nor 17.
  const char *key, *values, *meaning;
};

// Put in place of the word wherever it stands in `values`: "-1|NUMBER" takes -1, 0 and 2.5, but
// not -2 or .5. A dollar sign in a replacement would be read by regex_replace as a reference, and
// a later word in it would be replaced in turn.
constexpr std::pair<const char*, const char*> words[] = {
    {"NUMBER", "[0-9]+([.][0-9]+)?"}, {"LINK", "https?://.+"}, {"TEXT", ".+"}};

// The first row that fits a key decides, so a narrow pattern has to stand before a wider one that
// covers it. "phone.file" and "phone.files" don't get in each other's way, as the whole key must
// fit.
constexpr Setting settings[] = {
    {"developer", "true|false", "the console, and a log of all that happens"},
    {"level_designer", "true|false", "the game goes on while its window is not the active one"},
    {"project.version", "TEXT", "of the game, as the menu shows it"},
    {"edition.collector", "true|false", "has the bonus chapter, the extras and the guide"},
    {"edition.free_to_play", "true|false", "the phone's edition"},
    {"edition.currency", "energy|coins", "what scenes, hints and skips cost there"},
    {"tutorial", "true|false", "gives tips"},
    {"inventory.slots", "[1-7]", "of the bar"},
    {"(hint|skip).(casual|adv)", "NUMBER", "seconds until it is ready again (60); casual: half of them"},
    {"language", "[a-z]+", "of the guide"},
    {"pictures|music", "TEXT", "the folder that the player's copies go to"},
    {"guide_page|social_page|store_page", "LINK", "what the menu's buttons and the phone open"},
    {"shop.vy[12].(win|mac)_(ce|se)", "LINK", "where the two earlier cases are sold"},
    {"vyr_crosspromo.(endgame|empty)", "LINK", "where the invitation to another game leads"},
    {"platform", "pc|mac|ios|android", "the system that the game takes for its own"},
    {"server.host|content.contentHost", "TEXT", "what a phone's log names"},

    // How the phone answers that the computer plays
    {"phone.(shop|connection)", "late|never|error", "how that answers, if not at once"},
    {"phone.signin", "late|never|error|canceled|unknown", "how the player's account answers"},
    {"phone.start", "late|never", "how the phone lets the game begin"},
    {"phone.files", "download", "the large files are loaded first"},
    {"phone.mail", "changed|used|wrong", "what becomes of a new address"},
    {"phone.(user|email)", "TEXT", "who has signed in"},
    {"phone.energy", "NUMBER", "what a new phone begins with"},
    {"phone.slow", "true|false", "it is too slow for the game"},
    {"phone.notch", "true|false", "its lower edge belongs to the phone"},
    {"phone.system", "TEXT", "the version of its system"},
    {"phone.says",
     "gdpr|privacy|promovyr|signin|forgot|resetpassword|passwordchange|myaccount|birthdaychange|port_shop|"
     "system_with_check|serverversion|anotheruser|login_choice|contentsaveerror|netexit|serverexit|"
     "connectrestored|mail_notfound|mail_used|mail_wrong|mail_changed|no_account|name_used|personaldata|"
     "loaddata|try_sign_error|account_info|slow|reminders|review",
     "the game begins with that window of src/port/"},
    {"phone.file", "TEXT", "what its shop sells, if not assets/phone.json"},

    // Developers
    {"jump.F[1-4]", "TEXT", "the event, and perhaps the room, to which that key of the console leads"},
    {"bot.start", "[0-4]",
     "the bot plays from the level that is started to the credits, and ends the game; "
     "in the menu it begins that chapter anew, 4 for the bonus chapter"},
    {"bot.one_chapter", "0|1", "ends with the chapter that it began in"},
    {"bot.auto_bonus", "0|1", "goes on with the bonus chapter after the credits"},
    {"bot.force_quit", "NUMBER",
     "after each event leaves for the menu and comes back, so many times; "
     "everything must stand as it did. Broken off, it goes on there the next time"},
    {"bot.use_alternate_progress", "0|1", "takes any event that is possible, by chance"},
    {"bot.hint_on_step", "0|1",
     "presses the hint button and what it marks, like a player who has no idea; "
     "where there is no such button it goes its own way"},
    {"bot.all_objs_touch", "NUMBER", "presses everything else, too, so many times (1)"},
    {"bot.use_place_clicks", "NUMBER", "presses a place before an item is used there (1)"},
    {"bot.get_collect", "0|1", "picks up the collection's things, also when it touches nothing else"},
    {"bot.get_screensaver", "0|1", "the same for the pieces of its puzzle, which becomes a screen saver"},
    {"bot.map_open", "NUMBER", "opens the map for each event and place, so many times"},
    {"bot.tutorial_skip", "0|1", "wants no more tips"},
    {"bot.ho_skip", "0|1", "ends searches with the developers' key"},
    {"bot.stop_on_mg", "0|1", "ends at a puzzle in a zone or an item, for a person to play it"},
    {"bot.clicker.\\w+", "TEXT", "goes to that event's place, and waits while a person plays it"},
    {"bot.no_hint_skip", "0|1",
     "leaves out events that have no record for the hint button (1); 0: it gives up"},
    {"bot.clicks_before_fake", "NUMBER",
     "presses of one thing in a row, after which it is told of them "
     "directly (4). That is no success: the report names what a player "
     "could not have done"},
    {"bot.clicks_before_stop", "NUMBER", "... after which the bot gives the event up (6)"},
    {"bot.allow_skip", "NUMBER", "lets an event happen that was given up, and goes on"},
    {"bot.screenshot_steps_wait", "NUMBER", "saves a picture each so many tries at an event"},
    {"bot.hint_screenshot_time", "-1|NUMBER", "... and so many seconds after a hint (-1: never)"},
    {"bot.step_wait_time", "NUMBER", "seconds between two steps (1.5)"},
    {"bot.game_lock_check_max", "NUMBER", "steps until it gives up while the game is locked (30)"},
    {"bot.game_prg_repeats_count", "NUMBER", "... and at an event (100)"},
    {"bot.speed", "NUMBER", "of the game in a window (5)"}};

// Each point of the key is put in brackets, so "project.version" doesn't fit "project-version". A
// key's pattern therefore can't use a point for any character, nor bring brackets of its own
// around one.
bool IsCalled(const Setting& setting, const std::string& key) {
  return std::regex_match(key, std::regex(std::regex_replace(setting.key, std::regex("[.]"), "[.]")));
}

// Here a point keeps its meaning as a pattern, which TEXT relies on: it takes any text of one line
// that isn't empty.
bool CanBe(const Setting& setting, const std::string& value) {
  std::string pattern = setting.values;
  for (const auto& [word, meant] : words) pattern = std::regex_replace(pattern, std::regex(word), meant);
  return std::regex_match(value, std::regex(pattern));
}

}  // namespace

Config GameConfig() {
  Config config;
  // Both folders are set before the file is loaded, since they are settings that the file may name
  // as well.
  config.Set("pictures", FolderFor("Pictures"));
  config.Set("music", FolderFor("Music"));
  config.Load("assets/config.json", FaultOfSetting);
  return config;
}

std::string FaultOfSetting(const std::string& key, const std::string& value) {
  // Builds the patterns anew for each row that it tries, which is fit for loading but slow for a
  // check in each frame.
  const auto* setting =
      std::ranges::find_if(settings, [&](const Setting& each) { return IsCalled(each, key); });
  if (setting == std::end(settings)) return "there is no setting called " + key;
  // The key has been looked up by now: a misspelt one is a fault even without a value.
  if (value.empty() || CanBe(*setting, value)) return "";  // "": as if it weren't there
  // Shows the pattern as the table has it, words included: "inventory.slots can't be 9, only
  // [1-7]".
  return key + " can't be " + value + ", only " + setting->values;
}

std::string ListOfSettings() {
  // Where the explanations begin. "tutorial=true|false" has 19 characters and is followed by 16
  // spaces.
  constexpr size_t column = 35;
  std::string list;
  for (const auto& [key, values, meaning] : settings) {
    const std::string setting = std::string(key) + "=" + values;
    // Less than, not equal, so that at least one space is left. A longer setting gets a line to
    // itself, and its explanation stands below it, 35 spaces in.
    const bool fits = setting.size() < column;
    list += setting + (fits ? "" : "\n") + std::string(column - (fits ? setting.size() : 0), ' ') + meaning +
            '\n';
  }
  return list;
}
