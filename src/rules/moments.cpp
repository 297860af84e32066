#include "rules/moments.h"

#include <filesystem>

#include "interface/int_frame_subroom.h"
#include "rules/application.h"
#include "rules/composite_items.h"
#include "rules/travel.h"
#include "shared/hub.h"
#include "shared/names.h"

namespace {

constexpr char nowhere[] = "/dev/null";  // where no folder can be made, nothing is read or kept
constexpr double way_time = 1.5;         // until a place has opened

}  // namespace

Moment TakeTo(const std::string& picture, const Config& config) {
  const size_t at = picture.find('@');
  const std::filesystem::path drawing = picture.substr(0, at);
  const std::string place = drawing.filename(), room = drawing.parent_path().filename(),
                    level = drawing.parent_path().parent_path().filename();

  const auto game =
      std::make_shared<Application>(Platform::Options{.home = nowhere, .trace = [](const std::string&) {}});
  game->platform.config = config;
  game->platform.config.Set("edition.free_to_play", "false");
  game->platform.config.Set("tutorial", "false");
  game->platform.settings.Set("performance_mode", 1);  // without sparkles over what can be pressed
  game->Start(level, picture.substr(at + 1));
  game->platform.Update(way_time);
  if (GetObjectPrefix(place) == "deploy") {
    game->hub->Get<CompositeItems>().ShowDeployInv(GetObjectName(place));
  } else {
    game->hub->Get<Travel>().GotoRoom(room);
    if (place != room) game->hub->Get<Travel>().GotoSubRoom(place);
  }
  game->platform.Update(way_time);
  game->hub->Get<int_frame_subroom>().HideFrame(place);
  return {{game, &game->platform}, place};
}
