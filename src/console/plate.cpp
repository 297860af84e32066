#include "console/plate.h"

void PutPlate(Scene& scene, const std::string& parent, const Plate& plate) {
  const std::string name = "spr_cheater_" + plate.name, word = "txt_cheater_" + plate.name;
  const auto paint = [&scene, name, colour = plate.colour](double light) {
    Object& back = scene[name];
    back.color_r = colour.r * light;
    back.color_g = colour.g * light;
    back.color_b = colour.b * light;
  };
  Object& back = scene.Create(Kind::sprite, name);
  back.look = "white";
  back.pos_x = plate.area.x + plate.area.w / 2;
  back.pos_y = plate.area.y + plate.area.h / 2;
  back.draw_width = plate.area.w - 1;  // a thin line parts it from the next
  back.draw_height = plate.area.h - 1;
  back.crop = Rect::Around({back.draw_width, back.draw_height});
  back.input = true;  // what lies below is not pressed through it
  if (plate.press) {
    back.event_mdown = plate.press;
    back.event_menter = [paint, enter = plate.enter] {
      paint(0.8);
      if (enter) enter();
    };
    back.event_mleave = [paint, leave = plate.leave] {
      paint(1);
      if (leave) leave();
    };
  }
  paint(1);
  scene.Attach(name, parent);

  Object& letters = scene.Create(Kind::text, word);
  letters.text = plate.text;
  letters.disprawtext = true;
  letters.fontsize = plate.fontsize;
  letters.align = 0;
  letters.pos_x = 6 - plate.area.w / 2;
  const double light = 0.3 * plate.colour.r + 0.59 * plate.colour.g + 0.11 * plate.colour.b;
  letters.font = light > 0.4 ? Colour{0, 0, 0} : Colour{1, 1, 1};
  scene.Attach(word, name);
}
