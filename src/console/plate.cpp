/*
 * Builds a plate from a plain object that holds the place and takes the press, with sprites for
 * frame and back and a text as its children. The parts are attached from the lowest to the
 * topmost: frame, back, word. The area counts from its upper left corner, while objects are placed
 * by their middle, so half the size is added. Handlers for the pointer are set only if the plate
 * has a press.
 */
#include "console/plate.h"

#include "shared/hub.h"

void PutPlate(Application& game, const std::string& parent, const Plate& plate) {
  Scene& scene = game.platform.scene();
  const std::string name = "spr_cheater_" + plate.name, back = "bck_cheater_" + plate.name,
                    word = "txt_cheater_" + plate.name;
  const Rect whole = Rect::Around({plate.area.w, plate.area.h});
  Object& object = scene.Create(Kind::plain, name);  // it takes the press also where it leads to nothing
  object.pos_x = plate.area.x + whole.w / 2;
  object.pos_y = plate.area.y + whole.h / 2;
  object.inputrect = object.crop = whole;
  scene.Attach(name, parent);

  const auto paint = [&](const std::string& part, const Colour& colour, double less) {
    Object& painted = scene.Create(Kind::sprite, part);
    painted.look = "white";
    painted.color_r = colour.r;
    painted.color_g = colour.g;
    painted.color_b = colour.b;
    painted.draw_width = whole.w - less;
    painted.draw_height = whole.h - less;
    scene.Attach(part, name);
  };
  constexpr double gap = 1, frame = 3;  // a thin line parts it from the next
  if (plate.is_framed) paint("frm_cheater_" + plate.name, {0.25, 0.25, 0.25}, gap);
  // A framed plate of 100 by 22 gets a frame of 99 by 21 and a back of 93 by 15, which leaves 3 of
  // the frame on each side.
  paint(back, plate.colour, plate.is_framed ? gap + 2 * frame : gap);

  Object& letters = scene.Create(Kind::text, word);
  letters.text = plate.text;
  letters.disprawtext = true;
  letters.fontsize = plate.fontsize;
  letters.align = 0;
  letters.pos_x = whole.x + 6;
  // Weighted brightness decides the colour of the letters: pure green gives 0.59 and black
  // letters, pure red 0.3 and white ones.
  const double light = 0.3 * plate.colour.r + 0.59 * plate.colour.g + 0.11 * plate.colour.b;
  letters.font = light > 0.4 ? Colour{0, 0, 0} : Colour{1, 1, 1};
  scene.Attach(word, name);

  if (!plate.press) return;
  object.event_mdown = plate.press;
  // The plate may be a temporary of the caller, so what the handlers need from it is copied.
  object.event_menter = [&game, &scene, back, enter = plate.enter, cursor = plate.cursor] {
    game.hub->Get<Cursors>().ShowCursor(cursor);
    scene[back].alp = 0.75;
    if (enter) enter();
  };
  object.event_mleave = [&game, &scene, back, leave = plate.leave] {
    game.hub->Get<Cursors>().ShowCursor(CURSOR_DEFAULT);
    scene[back].alp = 1;
    if (leave) leave();
  };
}
