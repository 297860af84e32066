// The game as it is given to players: without the options, the console and the bot of main.cpp.
#include <chrono>
#include <filesystem>

#include "platform/files.h"
#include "player/window.h"
#include "rules/application.h"
#include "shared/game_config.h"

int main() {
  try {
    // What belongs to it lies beside it, wherever that is and from wherever it is started.
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe");
    std::filesystem::current_path(program.parent_path() / "../share/agency");
    const std::string home = UserFolder();
    const FolderLock lock(home, 5);
    if (lock.IsTaken()) throw BadFile("The game is running already, with the same saved games: " + home);
    const auto now = std::chrono::system_clock::now().time_since_epoch().count();
    Application application({.home = home, .seed = unsigned(now)});
    application.platform.config = GameConfig();
    application.Start("menu");
    const bool has_played = PlayInWindow(application.platform, {}, true);
    application.Close();
    if (!has_played) ShowFault("The game can't open a window.");
    return has_played ? 0 : 1;
  } catch (const std::exception& error) {  // a damaged file
    ShowFault(error.what());
    return 2;
  }
}
