#include "console/plate.h"

void PutPlate(Scene& scene, const std::string& parent, const Plate& plate) {
  const std::string name = "spr_cheater_" + plate.name, back = "bck_cheater_" + plate.name,
                    word = "txt_cheater_" + plate.name;
  const Rect whole = Rect::Around({plate.area.w, plate.area.h});
  Object& object = scene.Create(Kind::plain, name);  // it takes the press also where it leads to nothing
  object.pos_x = plate.area.x + whole.w / 2;
  object.pos_y = plate.area.y + whole.h / 2;
  object.inputrect = object.crop = whole;
  scene.Attach(name, parent);

  Object& paint = scene.Create(Kind::sprite, back);
  paint.look = "white";
  paint.color_r = plate.colour.r;
  paint.color_g = plate.colour.g;
  paint.color_b = plate.colour.b;
  paint.draw_width = whole.w - 1;  // a thin line parts it from the next
  paint.draw_height = whole.h - 1;
  scene.Attach(back, name);

  Object& letters = scene.Create(Kind::text, word);
  letters.text = plate.text;
  letters.disprawtext = true;
  letters.fontsize = plate.fontsize;
  letters.align = 0;
  letters.pos_x = whole.x + 6;
  const double light = 0.3 * plate.colour.r + 0.59 * plate.colour.g + 0.11 * plate.colour.b;
  letters.font = light > 0.4 ? Colour{0, 0, 0} : Colour{1, 1, 1};
  scene.Attach(word, name);

  if (!plate.press) return;
  object.event_mdown = plate.press;
  object.event_menter = [&scene, back, enter = plate.enter] {
    scene[back].alp = 0.75;
    if (enter) enter();
  };
  object.event_mleave = [&scene, back, leave = plate.leave] {
    scene[back].alp = 1;
    if (leave) leave();
  };
}
