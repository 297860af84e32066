#include "rules/application.h"

#include "interface/window.h"
#include "interface/windows.h"
#include "rules/levels.h"
#include "rules/moments.h"
#include "rules/saves.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "shared/hub.h"

Application::Application(const Platform::Options& options) : platform(options) {
  platform.take_to = [this](const std::string& picture) {
    return TakeTo(picture, zt_global, platform.config);
  };
  // Messages reach whatever level runs when they are sent.
  const auto hear = [this](const char* message, auto handle) {
    subscriptions_.push_back(
        platform.messages.Subscribe(message, [this, handle](const Record& fields, Record&) {
          if (hub) handle(*hub, fields);
        }));
  };
  hear("Event_Android_BackPressed", [](Hub& level, const Record&) {
    const bool stands_still = !level.platform.scene()["zt_application"].active;
    if (!stands_still) level.Get<Travel>().GoBack();
  });
  hear("Event_Application_ToggleFullScreen", [](Hub& level, const Record& fields) {
    const std::string refused = fields.at("refused").Text();  // "full", "wide"
    if (!refused.empty()) level.Get<Windows>().Tell(refused + "screen");
    if (Window* options = level.Find<Window>("wnd_dialog_options")) options->Fill();
  });
  hear("Event_Application_Step", [](Hub& level, const Record&) { level.Get<Saves>().SaveChanges(); });
  // A phone may end the game while the player is away.
  hear("Command_Pause_Show", [](Hub& level, const Record&) { level.Get<Saves>().ProfileSave(); });
  hear("Event_Profile_Unsaved", [](Hub& level, const Record&) { level.Get<Saves>().CheckSaved(); });
  hear("Event_Sound_NoDevice", [](Hub& level, const Record&) { level.Get<Windows>().Tell("noaudio"); });
}

Application::~Application() = default;

// Saved only at the very end, so that what was written after the end was asked for counts too.
void Application::LeaveLevel() {
  if (!hub) return;
  hub->Get<Audio>().VolumeFadingOff();
  hub->Get<Saves>().ProfileSave();
}

void Application::Start(const std::string& point, const std::string& param) {
  platform.scene()["zt_root"].input = false;  // what is left takes no press any more
  platform.SwitchLevel([this, point, param] {
    LeaveLevel();
    hub.reset();
    hub = std::make_unique<Hub>(platform, zt_global, game);
    const auto start_another = [this](const std::string& level, const std::string& with) {
      Start(level, with);
    };
    hub->Get<Levels>().Start(start_another, point, param);
    platform.messages.Send("Event_Level_Started");
  });
}

void Application::Close() {
  platform.messages.Send("Event_Application_Closing");
  LeaveLevel();
  platform.settings.Save();
  // Nobody would hear of it any more: the next start goes on with the story that stands in the player's file.
  platform.profiles.KeepBoth();
  subscriptions_.clear();
}
