// Starts the game, in a window or without one.
#include <sys/resource.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <limits>
#include <optional>

#include "console/console.h"
#include "console/script.h"
#include "platform/files.h"
#include "player/window.h"
#include "rules/application.h"
#include "rules/travel.h"
#include "shared/game_config.h"
#include "shared/hub.h"

namespace {

// Read has to agree with this list: an option added in one place needs the other.
constexpr char usage[] =
    "--start POINT [PARAM]  as after a level switch, such as --start level1: the story goes on where it is.\n"
    "                       With an event of the chapter, as if all before it had happened; with \"anew\",\n"
    "                       from its beginning; with one of its places, that is played beside the story\n"
    "--open ZONE            looks closer, such as --open zz_desktop\n"
    "--press OBJECT         presses it; any number of times, a second apart. OBJECT=ONTO drags it there;\n"
    "                       each can be a point: 300,200=500,300, counted from 171 inside the left edge\n"
    "                       of a wide picture. A number waits so many seconds more, FILE.png saves the\n"
    "                       picture at that moment. What has a blank is said to the console:\n"
    "                       \"point spr_desktop_note\"; \"what else\" lists all that it knows\n"
    "--headless             no window; game time runs as fast as it can\n"
    "--for SECONDS          ends after that much game time (headless: 1)\n"
    "--set KEY=VALUE        a configuration value, any number of times; with developer=true the key above\n"
    "                       Tab opens the console\n"
    "--home DIR             where profiles and settings lie (otherwise the user's data folder)\n"
    "--seed N               of the random numbers\n"
    "--shot FILE.png        at the end writes the picture as it stands\n"
    "--help                 this list\n";

// Carries a message for whoever typed the command. main catches it with the other exceptions,
// prints it and ends with 2.
struct WrongUse : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct Options {
  std::string point = "menu", param;
  bool headless = false, help = false;
  bool is_for_player = false;  // who works on the game has something to say here
  // Without a value a headless run lasts one second, or with a bot until the bot comes to an end.
  std::optional<double> seconds;
  std::vector<std::string> config, presses;
  std::string home, shot, zone;
  // The clock makes each start different; --seed makes a run repeatable.
  unsigned seed = unsigned(std::chrono::system_clock::now().time_since_epoch().count());
};

// The whole text has to be a number of zero or more: "1.5" passes, "2x" and "-1" don't. Empty text
// is tested by itself, because strtod would leave it as a 0 with nothing behind. The test !(number
// >= 0) refuses "nan" too, and "inf" is too large. The limit is that of unsigned, as the seed is
// converted to it.
double NumberOf(const std::string& option, const std::string& text) {
  char* end;
  const double number = std::strtod(text.c_str(), &end);
  constexpr double largest = std::numeric_limits<unsigned>::max();
  if (text.empty() || *end || !(number >= 0)) throw WrongUse(option + ": " + text + " is no number");
  if (number > largest) throw WrongUse(option + ": " + text + " is too large");
  return number;
}

Options Read(const std::vector<std::string>& words) {
  Options options;
  options.is_for_player = words.empty();
  for (size_t i = 0; i < words.size(); ++i) {
    const std::string& option = words[i];
    // Steps on to the next word, so the loop goes on behind the value. `option` still refers to
    // the word before, which the message names. An empty word counts as a missing one.
    const auto value = [&] {
      if (++i >= words.size() || words[i].empty()) throw WrongUse(option + " needs a value");
      return words[i];
    };
    if (option == "--start") {
      options.point = value();
      // The second word may be left out, so it is taken only if it doesn't look like an option: in
      // "--start level1 anew --headless" the parameter is "anew".
      if (i + 1 < words.size() && !words[i + 1].starts_with("--")) options.param = words[++i];
    } else if (option == "--headless")
      options.headless = true;
    else if (option == "--for")
      options.seconds = NumberOf(option, value());
    else if (option == "--set")
      options.config.push_back(value());
    else if (option == "--home")
      options.home = value();
    else if (option == "--seed")
      options.seed = unsigned(NumberOf(option, value()));
    else if (option == "--open")
      options.zone = value();
    else if (option == "--press")
      options.presses.push_back(value());
    else if (option == "--shot") {
      options.shot = value();
      // Refused here, before the game has run, and not only when the picture is to be written at
      // the end.
      if (!options.shot.ends_with(".png")) throw WrongUse("--shot: " + options.shot + " is no FILE.png");
    } else if (option == "--help")
      options.help = true;
    else
      throw WrongUse("unknown option " + option + "; --help lists them");
  }
  return options;
}

// Does one step of --press; pictures are dealt with by the caller. The order of the tests decides
// what a step means: digits and dots only are a time to wait, anything with a blank goes to the
// console, and the rest is an object or a point. "300,200" has a comma and so isn't taken for a
// time.
void Press(Application& application, const std::string& step) {
  Platform& platform = application.platform;
  if (step.find_first_not_of("0123456789.") == std::string::npos)
    return platform.Update(NumberOf("--press", step));
  if (step.find(' ') != std::string::npos) {
    Script& script = application.hub->Get<Script>();
    // The answers are logged before the failure is looked at, so that they can be read in either
    // case.
    for (const std::string& answer : script.Run(step)) platform.Log(answer);
    if (script.has_failed) throw WrongUse("--press: " + step);
    return platform.Update(1);
  }
  Hand hand(platform);
  const size_t onto = step.find('=');
  // Without "=" it is a press. "300,200=500,300" is split there and drags from the first point to
  // the second.
  if (onto == std::string::npos ? !hand.Press(step) : !hand.Drag(step.substr(0, onto), step.substr(onto + 1)))
    throw WrongUse("--press: " + hand.Obstacle());
  platform.Update(1);
  // After a second the hand may still hold something; it is let go, and the drop gets a second of
  // its own, so that the next step starts with an empty hand.
  if (!hand.IsDragging()) return;
  hand.Drop();
  platform.Update(1);
}

// Whoever asks for a picture of the screen finds it in the folder, as the next number.
Messages::Subscription SaveScreenshots(Platform& platform, const std::string& folder) {
  // Whoever calls this has to keep the subscription for as long as pictures may be asked for. The
  // folder is copied into the handler, the platform only referred to.
  return platform.messages.Subscribe(
      "Event_Level_CheaterSaveScreenshot", [&platform, folder](const Record&, Record&) {
        std::error_code ignored;  // the picture then can't be written, either
        std::filesystem::create_directories(folder, ignored);
        // Counts from 1 each time and takes the first free number, so gaps are filled: beside
        // 1.png and 3.png the next is 2.png.
        int number = 1;
        while (FileExists(folder + "/" + std::to_string(number) + ".png")) ++number;
        const std::string file = folder + "/" + std::to_string(number) + ".png";
        if (SaveShot(platform, file)) platform.Log("The screen is saved as " + file);
      });
}

// Begins with the game's own configuration and lays the settings over it in order; of two with the
// same key the later one counts.
Config ReadConfig(const std::vector<std::string>& settings) {
  Config config = GameConfig();
  for (const std::string& setting : settings) {
    // Split at the first "=", so a value may contain more of them: "a=b=c" sets a to "b=c".
    const size_t equals = setting.find('=');
    if (equals == std::string::npos) throw WrongUse("--set needs KEY=VALUE");
    const std::string key = setting.substr(0, equals), value = setting.substr(equals + 1);
    if (const std::string fault = FaultOfSetting(key, value); !fault.empty())
      throw WrongUse("--set: " + fault + "; --help lists all");
    if (const std::string fault = FaultOfClicker(key); !fault.empty()) throw WrongUse("--set: " + fault);
    config.Set(key, value);
  }
  return config;
}

// Answers the exit code: 0 if all was done, 1 if a picture couldn't be saved, the window's run
// reported failure or the bot didn't win. Wrong use is thrown instead. The folders, level and
// settings are checked first, before anything in the home folder is touched.
int Play(const Options& options) {
  if (!std::filesystem::is_directory("assets"))
    throw WrongUse("There is no folder assets/ here: start the game where that lies, or by ./play");
  if (!MakerOf(options.point) || !std::filesystem::is_directory("assets/levels/" + options.point))
    throw WrongUse("--start: there is no level called " + options.point);
  const auto began = std::chrono::steady_clock::now();
  const Config config = ReadConfig(options.config);
  const bool plays_by_itself = BotSetting(config, "start") > 0;
  std::string home = options.home.empty() ? UserFolder() : options.home, goes_on_in;
  // The bot gets a folder of its own only if none was named. With --home it plays in that one, and
  // nothing there is cleared below.
  const bool has_own_home = plays_by_itself && options.home.empty();
  if (has_own_home) home += "/bot";  // beside the player's own
  if (FileExists(home)) throw WrongUse("--home: " + home + " is no folder");
  // Taken before profiles are removed or the application opens them, so a second game can't
  // disturb the first. Declared before the application, it is released after that is gone.
  const FolderLock lock(home, 5);
  if (lock.IsTaken()) throw WrongUse("The game is running already, with the same saved games: " + home);
  // With force_quit a bot takes up what an earlier one broke off. If there is nothing of the kind,
  // its own folder is emptied of profiles and it starts afresh.
  if (plays_by_itself && BotSetting(config, "force_quit") > 0) goes_on_in = Bot::BrokenOffIn(home);
  if (has_own_home && goes_on_in.empty()) std::filesystem::remove_all(home + "/profiles");
  Application application({.home = home, .seed = options.seed});
  Platform& platform = application.platform;
  platform.config = config;
  Console console(application);
  // Not used by name, but it has to live on: it holds the subscription for the rest of the run.
  const auto screenshots = SaveScreenshots(platform, home + "/screenshots");
  goes_on_in.empty() ? application.Start(options.point, options.param) : application.Start(goes_on_in);
  if (!options.zone.empty()) {
    platform.Update(1);  // until the room is there
    Travel& travel = application.hub->Get<Travel>();
    if (!travel.IsZone(options.zone)) throw WrongUse("--open: " + options.zone + " is no zone");
    travel.GotoSubRoom(options.zone);
  }
  // A second for the room, or for the zone just opened, before the first press.
  if (!options.presses.empty()) platform.Update(1);
  bool done = true;
  for (const std::string& step : options.presses)
    if (step.ends_with(".png"))
      done = SaveShot(platform, step) && done;
    else
      Press(application, step);

  std::optional<Bot>& bot = console.bot;
  // Only now, so that the bot begins where the zone and the presses have led.
  if (plays_by_itself) bot.emplace(application);
  if (!options.headless)
    done =
        PlayInWindow(platform, options.seconds, options.is_for_player && !config.Flag("developer")) && done;
  else if (!bot)
    platform.Update(options.seconds.value_or(1));
  else {
    platform.speed = 1;  // the bot's is for those who watch it: it would pass the end, or stand still
    // Without --for this is infinity, which stays infinite when 1 is taken away, so only the other
    // conditions end the loop. With 2.5 the updates are 1, 1 and 0.5 seconds.
    double left = options.seconds.value_or(HUGE_VAL);
    for (; left > 0 && !bot->HasEnded() && !bot->WaitsForPerson() && !platform.HasQuit(); --left)
      platform.Update(std::min(left, 1.0));  // without a window there is no person
  }
  if (bot) {
    std::cout << bot->Report() << '\n';
    done = done && bot->HasWon();
  }
  if (!options.shot.empty()) done = SaveShot(platform, options.shot) && done;
  // After the last picture, which needs the game as it stands, and before the clock is read, so
  // that closing counts in the time.
  application.Close();

  if (options.headless) {
    const std::chrono::duration<double> took = std::chrono::steady_clock::now() - began;
    rusage used;
    getrusage(RUSAGE_SELF, &used);
    // Linux gives ru_maxrss in kilobytes, hence the division for MB.
    std::printf("game %.1f s, took %.2f s, peak %ld MB\n", platform.GameTime(), took.count(),
                used.ru_maxrss / 1024);
  }
  return done ? 0 : 1;
}

}  // namespace

// Ends with 0 for help or when all was done, 1 when Play says that something wasn't, and 2 when an
// exception has stopped it.
int main(int count, char** words) {
  try {
    // The first word is the program's own name and is skipped; with nothing after it the list is
    // empty, which Read takes as a player's start.
    const Options options = Read({words + 1, words + count});
    if (options.help)
      std::cout << usage << "\nWhat can be set:\n" << ListOfSettings();
    else
      return Play(options);
    return 0;
  } catch (const std::exception& error) {  // a wrong option or a damaged file
    std::cerr << error.what() << '\n';
    return 2;
  }
}
