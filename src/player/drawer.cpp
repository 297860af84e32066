#include "player/drawer.h"

#include <csignal>

#include "platform/files.h"

namespace player {

Drawer::~Drawer() { Stop(); }

void Drawer::Start(bool beside_game) {
  // Players have no tools, but all pictures.
  if (tool_ || !FileExists("tools/pictures.py")) return;
  std::signal(SIGPIPE, SIG_IGN);  // it ends when everything is drawn
  is_beside_game_ = beside_game;
  began_ = std::filesystem::file_time_type::clock::now();
  tool_ = popen(beside_game ? "exec nice -n 5 /usr/bin/python3 tools/pictures.py --draw"
                            : "exec /usr/bin/python3 tools/pictures.py --asked",
                "w");
}

void Drawer::Stop() {
  if (tool_) pclose(tool_);
  tool_ = nullptr;
  asked_.clear();
}

bool Drawer::IsToCome(const std::string& file) {
  std::error_code missing;
  if (std::filesystem::file_size(file, missing) > 0 || missing) return false;
  // It knows nothing of a drawing that has changed since it began.
  if (std::filesystem::last_write_time(file, missing) > began_) Stop();
  Start(is_beside_game_);
  if (!tool_) return false;
  // An empty line only shows whether it still listens. What it has left empty can't be drawn.
  std::fputs(asked_.insert(file).second ? (file + '\n').c_str() : "\n", tool_);
  return std::fflush(tool_) == 0;
}

}  // namespace player
