// A game without a window, played by pressing and dragging what is on the screen.
#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <nlohmann/json.hpp>
#include <set>
#include <string>
#include <vector>

#include "alone.h"
#include "heard.h"
#include "interface/int_blackbartext.h"
#include "interface/int_inventory.h"
#include "interface/int_lock.h"
#include "interface/timing.h"
#include "rules/application.h"
#include "rules/composite_items.h"
#include "rules/hint_marks.h"
#include "rules/hints.h"
#include "rules/items.h"
#include "rules/levels.h"
#include "rules/notes.h"
#include "rules/progress.h"
#include "rules/remarks.h"
#include "rules/rooms.h"
#include "rules/saves.h"
#include "rules/travel.h"
#include "shared/bus.h"
#include "shared/cursors.h"
#include "shared/names.h"
#include "shared/place.h"
#include "temp_folder.h"

class GameTest : public testing::Test {
 protected:
  // Starts the game anew on the same profiles, as after closing the window.
  void Start(const std::string& level = "level1", const std::string& param = "") {
    if (app) app->Close();
    app = std::make_unique<Application>(
        Platform::Options{.home = home, .trace = [this](const std::string& line) { log.push_back(line); }});
    for (const auto& [key, value] : config) app->platform.config.Set(key, value);
    app->Start(level, param);
    Run(1.5);
  }

  void Run(double seconds) { app->platform.Update(seconds); }

  Scene& scene() { return app->platform.scene(); }
  Hub& hub() { return *app->hub; }
  template <class T>
  T& Get() {
    return hub().Get<T>();
  }
  bool Done(const std::string& event) { return Get<Progress>().IsEventDone(event); }
  bool Carries(const std::string& item) {
    return scene().Parent("inv_" + item) == "itm_int_inventory_" + item;
  }

  Point MiddleOf(const std::string& name) {
    const Object* object = scene().Find(name);
    if (!object) return {-1e4, -1e4};
    const Rect area = scene().PressRect(*object).value_or(Rect());
    return scene().FieldMatrix(*object).Map({area.x + area.w / 2, area.y + area.h / 2});
  }

  // Without giving the game any time.
  void PressAt(Point at) {
    app->platform.input().Press(at);
    app->platform.input().Release(at);
  }

  // What the story waits for: talks, films, cards and tips.
  void PutAway() {
    const std::set<std::string> waiting = {"int_dialog_video", "int_dialog_character", "int_dialog_task",
                                           "int_tutorial"};
    for (int i = 0; i < 10 && waiting.contains(Get<Interface>().GetIntShown()); ++i) {
      Escape();
    }
  }

  // The back key, which closes what lies open.
  void Escape(double then = 1) {
    app->platform.messages.Send("Event_Android_BackPressed");
    Run(then);
  }

  // From now on `heard` tells what sounds.
  void Listen() {
    heard = {};
    app->platform.sounds.SetOutput(&heard);
  }

  // Presses where the object is; whatever lies on top gets it, as for a player.
  void Press(const std::string& name) {
    PressAt(MiddleOf(name));
    Run(1);
  }

  void Drag(const std::string& name, const std::string& to) {
    Input& input = app->platform.input();
    input.Press(MiddleOf(name));
    const Point target = MiddleOf(to);
    input.Move(target);
    Run(0.4);
    input.Release(target);
    Run(1);
  }

  // The table that lies on the disk: of the current player, or of another.
  nlohmann::json SavedTable(int player = 0) const {
    Alone<Profiles> profiles(home + "/profiles");
    nlohmann::json table;
    profiles.Load(player ? player : profiles.CurrentNumber(), table);
    return table;
  }

  TempFolder folder;
  const std::string& home = folder.path;
  Heard heard;
  std::unique_ptr<Application> app;
  std::vector<std::string> log;
  std::map<std::string, std::string> config;  // without it: no tutorial, and the standard edition
};
