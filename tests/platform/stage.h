// A scene that runs, a pointer to press with, and a list of what was heard in which order.
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "platform/platform.h"
#include "temp_folder.h"

using Names = std::vector<std::string>;

inline void PrintTo(const Point& point, std::ostream* out) { *out << point.x << "," << point.y; }

class StageTest : public testing::Test {
 protected:
  // Shown 100 x 100 units large around its place, unless it is only a holder.
  Object& Make(const std::string& name, Point at = {}, const std::string& parent = "zt_level_internal",
               Kind kind = Kind::plain) {
    Object& object = scene().Create(kind, name);
    object.pos_x = at.x;
    object.pos_y = at.y;
    if (kind != Kind::timer) object.draw_width = object.draw_height = 100;
    scene().Attach(name, parent);
    return object;
  }
  Object& MakeHolder(const std::string& name, const std::string& parent = "zt_level_internal") {
    Object& object = Make(name, {}, parent);
    object.draw_width = object.draw_height = 0;
    return object;
  }

  // Notes each event of the pointer as "name event".
  void Listen(const std::string& name) {
    Object& object = scene()[name];
    const auto note = [this](const char* what) {
      return [this, what](const Event& event) { heard.push_back(event.sender + what); };
    };
    object.event_mdown = note(" down");
    object.event_mup = note(" up");
    object.event_menter = note(" enter");
    object.event_mleave = note(" leave");
    object.event_dragstart = note(" start");
    object.event_drop = note(" drop");
  }

  Action Note(const std::string& what) {
    return [this, what] { heard.push_back(what); };
  }
  Names Heard() { return std::exchange(heard, {}); }

  void Step(int steps = 1) { platform.Update(steps * step_time); }
  void Run(double seconds) { platform.Update(seconds); }

  void Press(Point at) {
    input().Press(at);
    input().Release(at);
  }

  Scene& scene() { return platform.scene(); }
  Input& input() { return platform.input(); }

  TempFolder home;
  Names heard, log;
  Platform platform{{.home = home.path, .trace = [this](const std::string& line) { log.push_back(line); }}};
};
