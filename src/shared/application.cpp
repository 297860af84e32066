#include "shared/application.h"

#include "shared/hub.h"

Application::Application(const Platform::Options& options) : platform(options) { SubscribeEvents(); }

Application::~Application() = default;

// Messages reach whatever level runs when they are sent.
void Application::SubscribeEvents() {
  const auto on = [this](const char* id, void (common::*answer)()) {
    subscriptions_.push_back(platform.messages.Subscribe(id, [this, answer](const Record&, Record&) {
      if (hub) (hub->common.*answer)();
    }));
  };
  on("Event_FrameSubroom_Click", &common::FrameSubroom_Click);
  on("Event_Android_BackPressed", &common::GoBack);
}

void Application::Start(const std::string& point, const std::string& param) {
  platform.SwitchLevel([this, point, param] {
    // Saved only now, so that what was written after the switch was asked for counts too.
    if (hub) hub->common.ProfileSave();
    hub.reset();
    hub = std::make_unique<Hub>(*this);
    hub->common.Start(point, param);
  });
}

void Application::Close() {
  platform.messages.Send("Event_Application_Closing");
  if (hub) hub->common.ProfileSave();
  platform.settings.Save();
  subscriptions_.clear();
}
