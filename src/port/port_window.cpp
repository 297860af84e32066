/*
 * Gives the phone's windows buttons, links, rows and drags that adapt to their words. Buttons made
 * here log their presses and take the edge of their words from the colour of their picture.
 * FitButton, MakeLink and SetObjectsCentered measure what is drawn at that moment, so the words
 * have to be set before and the call repeated when they change.
 */
#include "port/port_window.h"

#include <algorithm>

namespace {

constexpr double ends = 60, glow = 1.2;
constexpr double link_height = 44;

struct ButtonColour {
  const char* name;
  Colour shade, edge;
};
constexpr ButtonColour button_colours[] = {{"red", {0.42, 0.12, 0.12}, {0.6, 0.06, 0.06}},
                                           {"green", {0.07, 0.29, 0.07}, {0.07, 0.4, 0.04}},
                                           {"blue", {0.12, 0.2, 0.42}, {0.05, 0.26, 0.46}},
                                           {"gray", {0.13, 0.18, 0.33}, {0.24, 0.25, 0.55}}};

}  // namespace

void EdgeWords(Scene& scene, const std::string& button) {
  for (const auto& [colour, shade, edge] : button_colours) {
    // The colour is read from the end of the picture's name, so the picture has to be set first.
    // With another picture the words stay as they are.
    if (!scene[button].res.ends_with(std::string("grd_button_") + colour)) continue;
    for (const std::string& part : scene.Children(button)) {
      Object& words = scene[part];
      if (words.kind != Kind::text) continue;
      words.shadow = true;
      words.shade = shade;
      words.shadow_at = {1.75, 2.5};
      words.outline = 1;
      words.edge = edge;
    }
  }
}

void PortWindow::MakeButton(const std::string& button, Action press) {
  const auto tell_and_press = [this, button, press = std::move(press)] {
    LogTrace(ObjectName(button) + " is pressed", LogLevel::information);
    press();
  };
  Window::MakeButton(button, tell_and_press);
  EdgeWords(scene, ObjectName(button));
}

void PortWindow::SetButtonColor(const std::string& button, const std::string& colour) {
  scene[ObjectName(button)].res = port_folder + ("common/grd_button_" + colour);
  // The new picture calls for another edge and shadow.
  EdgeWords(scene, ObjectName(button));
}

void PortWindow::FitButton(const std::string& control, double least) {
  const std::string button = ObjectName(control);
  const auto is_glow = [](const std::string& part) { return part.find("_focus") != part.npos; };
  const std::vector<std::string> parts = scene.Children(button);
  double width = ends;
  // The glow is left out of the sum, since its own width follows from the result.
  for (const std::string& part : parts)
    if (!is_glow(part)) width += scene.DrawSize(part).w * scene[part].scale_x + 10;
  // Words 100 wide give 60 + 100 + 10 = 170; with a least width of 166 it stays 170, and the glow
  // gets 204.
  scene[button].draw_width = width = std::max(width, least);
  for (const std::string& part : parts)
    if (is_glow(part)) scene[part].draw_width = glow * width;
}

void PortWindow::SetObjectsCentered(const std::vector<std::string>& objects, double gap) {
  const auto width = [this](const std::string& object) {
    return scene.DrawSize(object).w * scene[object].scale_x;
  };
  // Widths of 30 and 20 with a gap of 4 start at 2 - (34 + 24) / 2 = -27. The middles come to -12
  // and 17, and the row ends at 27.
  double left = gap / 2;
  for (const std::string& object : objects) left -= (width(object) + gap) / 2;
  for (const std::string& object : objects) {
    scene[object].pos_x = left + width(object) / 2;
    left += width(object) + gap;
  }
}

void PortWindow::MakeLink(const std::string& words, Action press) {
  const std::string link = ObjectName(words);
  MakeButton(words, std::move(press));
  const double width = scene.DrawSize(link).w;
  // A link begins at its own position and runs to the right, so the area for presses starts at 0
  // and its lines are centred at half the width.
  scene[link].inputrect = {0, -link_height / 2, width, link_height};
  for (const std::string& line : scene.Children(link)) {
    scene[line].draw_width = width;
    scene[line].pos_x = width / 2;
  }
}

void PortWindow::MakeDrag(const std::string& name, std::function<void(double)> push, Action end) {
  const auto move = [this, push = std::move(push)] {
    const double y = platform.input().Position().y;
    // Hands on only the way since the last call, and remembers the new place: from 100 to 112
    // gives 12.
    push(y - std::exchange(pointer_y_, y));
  };
  Object& object = scene[name];
  object.input = object.drag = true;
  // Without this the first step would be measured from where an earlier drag ended.
  object.event_mdown = [this] { pointer_y_ = platform.input().Position().y; };
  object.event_drag = move;
  object.event_drop = [move, end = std::move(end)] {
    // The last stretch still counts before the end is told.
    move();
    if (end) end();
  };
}
