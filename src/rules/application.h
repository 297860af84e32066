// The game as a whole: what outlives a level start, and the hub of the level that runs.
#pragma once

#include <memory>
#include <string>

#include "platform/platform.h"
#include "shared/level_description.h"
#include "shared/profile.h"

struct Hub;

class Application {
 public:
  explicit Application(const Platform::Options& options);
  ~Application();

  // Starts a level once the running callback has returned: "menu" or a chapter.
  void Start(const std::string& point, const std::string& param = "");
  // Saves everything; nothing may run afterwards.
  void Close();

  Platform platform;
  Profile zt_global;
  LevelDescription game;
  std::unique_ptr<Hub> hub;

 private:
  void LeaveLevel();

  std::vector<Messages::Subscription> subscriptions_;
};
