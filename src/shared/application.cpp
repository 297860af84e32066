#include "shared/application.h"

#include "shared/hub.h"
#include "shared/levels.h"
#include "shared/saves.h"
#include "shared/travel.h"

Application::Application(const Platform::Options& options) : platform(options) {
  // Messages reach whatever level runs when they are sent.
  back_key_ = platform.messages.Subscribe("Event_Android_BackPressed", [this](const Record&, Record&) {
    if (hub) hub->Get<Travel>().GoBack();
  });
}

Application::~Application() = default;

// Saved only at the very end, so that what was written after the end was asked for counts too.
void Application::LeaveLevel() {
  if (!hub) return;
  hub->Leaving();
  hub->Get<Saves>().ProfileSave();
}

void Application::Start(const std::string& point, const std::string& param) {
  platform.SwitchLevel([this, point, param] {
    LeaveLevel();
    hub.reset();
    hub = std::make_unique<Hub>(*this);
    hub->Get<Levels>().Start(point, param);
  });
}

void Application::Close() {
  platform.messages.Send("Event_Application_Closing");
  LeaveLevel();
  platform.settings.Save();
  back_key_.Cancel();
}
