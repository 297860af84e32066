/*
 * Draws objects by name: a table leads from the name to a function that fills, strokes, shades and
 * writes on a canvas. PaintLook puts the look, the canvas and the fonts into a Painting, and the
 * functions share its measures and helpers. The table also says which looks are mere background;
 * LookAnswers and LookArea go by that. Within a function the order of calls is the order of
 * layers, later ones on top.
 */
#include "player/looks.h"

#include <map>

namespace player {
namespace {

// Red isn't masked, so rgb must not exceed 0xffffff. 0xc9 gives 201 / 255, about 0.79.
constexpr Ink Hex(unsigned rgb, float a = 1) {
  return {(rgb >> 16) / 255.f, (rgb >> 8 & 255) / 255.f, (rgb & 255) / 255.f, a};
}

constexpr Ink night = Hex(0x1f2a33), wall = Hex(0x33444c), ground = Hex(0x26313a), brass = Hex(0xc9a35a),
              lamp = Hex(0xffdf9a), paper = Hex(0xf3e9d2), ink = Hex(0x2b2118), wine = Hex(0x8c4a4a),
              black = Hex(0x000000);

constexpr double round = 1e9;  // a radius as large as it can be

// Mixes alpha as well, and doesn't limit the part: callers keep it from 0 to 1.
Ink Mix(Ink from, Ink to, double part) {
  const float p = float(part);
  return {from.r + (to.r - from.r) * p, from.g + (to.g - from.g) * p, from.b + (to.b - from.b) * p,
          from.a + (to.a - from.a) * p};
}

// Paints one look; the middle of the object is at 0,0.
struct Painting {
  // PaintLook gives the first three; the rest is worked out from them in this order, so w and h
  // must stay before the sides.
  const Look& look;
  Canvas& canvas;
  Fonts& fonts;
  const double w = look.size.w, h = look.size.h;
  const double left = -w / 2, top = -h / 2, right = w / 2, bottom = h / 2;

  // A radius can't be more than half the shorter side, so `round` makes a circle of a square and
  // rounds off the ends of anything longer.
  Box Outline(double radius) const { return {{left, top, w, h}, std::min({radius, w / 2, h / 2})}; }

  // A thing that answers the pointer.
  void Body(const Box& box, Ink fill, double rim_width, Ink rim, double shadow = 0) {
    // Shadow and light come first, so that the fill covers the part of them that lies under the
    // body.
    if (shadow > 0) Soft(box.Moved(3, 4), 4, black.Faint(shadow));
    if (look.lit) Glow(box, 6, lamp.Faint(0.6));
    // The lamp's colour gets the alpha of the fill, so that a body that can be seen through stays
    // so when it is lit.
    canvas.Fill(box, look.lit ? Mix(fill, {lamp.r, lamp.g, lamp.b, fill.a}, 0.07) : fill);
    canvas.Stroke(box, rim_width, Rim(rim));
  }
  Ink Rim(Ink usual) const { return look.lit ? lamp : usual; }

  static double SoftCover(const Box& box, double softness, Point p) {
    // Half at the edge itself: with a softness of 4 it is whole 2 pixels inside and gone 2 pixels
    // outside.
    return std::clamp(0.5 - box.Distance(p) / softness, 0.0, 1.0);
  }
  void Soft(const Box& box, double softness, Ink colour) {
    canvas.Shade(box.Grown(softness).rect,
                 [&](Point p) { return colour.Faint(SoftCover(box, softness, p)); });
  }
  void Glow(const Box& box, double width, Ink colour) {
    // At twice the width the light is down to exp(-4), about 0.02, so it can end there without a
    // visible edge.
    canvas.ShadeAlong(box, 2 * width, [&](Point p) {
      const double away = box.Distance(p) / width;
      return colour.Faint(std::exp(-away * away));
    });
  }

  // Writes the look's text in the middle of the room that there is, smaller if need be.
  void Write(const Rect& room, double fontsize, Ink colour, size_t most_lines = 1, int align = 1) {
    Properties letters;
    letters.text = look.text;
    letters.disprawtext = true;
    letters.align = align;
    letters.font = {colour.r, colour.g, colour.b};
    // Only text that may have several lines gets a width to be broken at; a single line has to
    // shrink instead.
    letters.maxwidth = most_lines > 1 ? room.w : 0;
    TextLayout layout;
    // Each try is 4 percent smaller: 44, 42.24, 40.55, until lines, width and height fit. The
    // first size must be above 6, or nothing is laid out.
    for (letters.fontsize = fontsize; letters.fontsize > 6; letters.fontsize *= 0.96) {
      layout = LayOutText(letters, Strings());
      if (layout.lines.size() <= most_lines && layout.size.w <= room.w && layout.size.h <= room.h) break;
    }
    // With align 0 it starts at the left edge of the room, with 1 it goes to the middle. Its
    // height is always centred.
    layout.corner.x += room.x + room.w * align / 2;
    layout.corner.y += room.y + room.h / 2;
    fonts.Write(canvas, letters, layout, colour.a);
  }
};

void Room(Painting& p) {
  const double floor_edge = 0.729;
  p.canvas.Shade({p.left, p.top, p.w, p.h}, [&](Point at) {
    // Parts of the width and height, x from -0.5 to 0.5 and y from 0 to 1, so the lamp's light and
    // the darkness become ellipses in a wide room.
    const double x = at.x / p.w, y = at.y / p.h + 0.5;
    Ink colour = y < floor_edge ? Mix(wall, night, y) : ground;
    if (std::abs(y - floor_edge) * p.h < 1.5) colour = Mix(colour, black, 0.4);
    const double from_lamp = std::sqrt(x * x + (y - 0.32) * (y - 0.32)) / 0.62;
    if (from_lamp < 1) colour = Mix(colour, lamp, 0.3 * (1 - from_lamp));
    const double from_middle = std::sqrt(x * x + (y - 0.5) * (y - 0.5)) / 0.75;
    // Comes last, so that it darkens the lamp's light too. In an upper corner from_middle is 0.707
    // / 0.75 = 0.94, which mixes in 0.55 * 0.86 = 0.47 of black.
    if (from_middle > 0.6) colour = Mix(colour, black, 0.55 * std::min(1.0, (from_middle - 0.6) / 0.4));
    return colour;
  });
  // Below the band that remarks appear on.
  p.Write({p.left + 200, p.top + 58, p.w - 400, 52}, 44, lamp.Faint(0.32));
}

void Zone(Painting& p) {
  const Box inside = p.Outline(14);
  const double floor_edge = p.top + 0.7 * p.h;
  p.canvas.Shade(inside.rect, [&](Point at) {
    const double cover = p.canvas.Cover(inside.Distance(at));
    // The cover turns from wall to ground where at.y passes the floor's edge; the other one cuts
    // the whole to the rounded outline.
    return Mix(wall, ground, p.canvas.Cover(floor_edge - at.y)).Faint(cover);
  });
  p.Write({p.left + 40, p.top + 12, p.w - 80, 44}, 30, lamp.Faint(0.6));
}

void Frame(Painting& p) {
  const Box outside = p.Outline(24), inside{outside.Grown(-14).rect, 16}, shadow = outside.Moved(4, 5);
  p.canvas.ShadeAlong(shadow, 8, [&](Point at) {
    // The second cover leaves out all that lies inside the frame, so the shadow doesn't darken
    // what is seen through it.
    return black.Faint(0.5 * p.SoftCover(shadow, 4, at) * p.canvas.Cover(-outside.Distance(at)));
  });
  p.canvas.ShadeAlong(outside, 16, [&](Point at) {
    // Within the outer edge but not within the inner one: a band 14 wide, with the middle left
    // clear.
    return wall.Faint(p.canvas.Cover(outside.Distance(at)) * p.canvas.Cover(-inside.Distance(at)));
  });
  p.canvas.Stroke(outside, 6, brass);
  p.canvas.Stroke(inside, 1, brass.Faint(0.4));
}

void Close(Painting& p) {
  // Drawn in a little, so that the rim has room within the object's size. The cross grows with the
  // radius.
  const Box body = p.Outline(round).Grown(-3);
  p.Body(body, wine, 3, brass);
  const double arm = body.radius / 3;
  p.canvas.Line({-arm, -arm}, {arm, arm}, 4, paper);
  p.canvas.Line({arm, -arm}, {-arm, arm}, 4, paper);
}

void Gate(Painting& p) {
  p.Body(p.Outline(16), ground, 3, brass, 0.4);
  // Goes through Rim as the outer edge does, so both light up together.
  p.canvas.Stroke({p.Outline(16).Grown(-7).rect, 11}, 1, p.Rim(brass).Faint(0.35));
  p.Write({p.left + 14, p.bottom - 38, p.w - 28, 30}, 20, lamp);
}

void Card(Painting& p) {
  p.Body(p.Outline(9), paper, p.look.lit ? 2.5 : 1.5, ink.Faint(0.55), 0.4);
  p.canvas.Line({p.left + 10, p.top + 7}, {p.right - 10, p.top + 7}, 2, brass);
  // The size of the letters follows the height: 60 gives 16.2, and it stays between 13 and 20.
  p.Write({p.left + 8, p.top + 11, p.w - 16, p.h - 16}, std::clamp(0.27 * p.h, 13.0, 20.0), ink, 2);
}

void Small(Painting& p) { p.Body(p.Outline(3), paper.Faint(0.9), 1, paper); }

void Shut(Painting& p) { p.canvas.Dash(p.Outline(6), 1.2, p.Rim(brass), 6, 5); }

void Open(Painting& p) {
  p.Soft(p.Outline(6), 4, lamp.Faint(0.14));
  p.Glow(p.Outline(6), 4, lamp.Faint(0.3));
  p.canvas.Stroke(p.Outline(6), 1.2, p.Rim(brass));
}

void Place(Painting& p) {
  const Box outline = p.Outline(12);
  if (p.look.lit) p.Glow(outline, 5, lamp.Faint(0.5));
  p.canvas.Fill(outline, black.Faint(0.22));
  p.canvas.Dash(outline, 2.5, p.Rim(brass), 9, 7);
  const Ink colour = p.Rim(brass);
  // A disc with its middle at 0,-4, and below it a foot that grows wider downwards: half its width
  // is 4 at the top and nearly 7 at the bottom.
  p.canvas.Fill({{-7, -11, 14, 14}, 7}, colour);
  p.canvas.Shade({-7, 0, 14, 15}, [&](Point at) {
    const double half_width = 4 + at.y / 5;
    return colour.Faint(p.canvas.Cover(std::abs(at.x) - half_width) *
                        p.canvas.Cover(std::abs(at.y - 7.5) - 7.5));
  });
}

// Falls on what stands there, which shines in its own shape and colours: clear, since it adds nothing itself.
void Glow(Painting& p) {
  p.canvas.Shade({p.left, p.top, p.w, p.h}, [&](Point at) {
    const auto fade = [](double side) {
      // Full light up to half way to the edge, then a smooth fall: at 0.75, out is 0.5 and the
      // light is half.
      const double out = std::clamp(2 * side - 1, 0.0, 1.0);
      return 1 - out * out * (3 - 2 * out);
    };
    const float light = 0.7f * float(fade(std::abs(at.x) * 2 / p.w) * fade(std::abs(at.y) * 2 / p.h));
    return Ink{lamp.r * light, lamp.g * light, lamp.b * light, 0};
  });
}

void Highlight(Painting& p) {
  const Box outline = p.Outline(12);
  p.Glow(outline, 4, lamp.Faint(0.6));
  p.canvas.Stroke(outline, 2, lamp);
}

void Clip(Painting& p) {
  p.Body(p.Outline(9), Mix(night, brass, 0.16), 1.5, brass.Faint(0.5), 0.4);
  p.Write({p.left + 10, p.top + 8, p.w - 20, p.h - 24}, std::clamp(0.2 * p.h, 13.0, 20.0), lamp.Faint(0.85),
          2);
}

void Film(Painting& p) {
  p.Body(p.Outline(12), Mix(night, black, 0.45), 2.5, brass.Faint(0.7), 0.5);
  p.Write({p.left + 40, p.top + 30, p.w - 80, p.h - 60}, 28, paper, 6);
}

void Light(Painting& p) {
  p.canvas.Shade({p.left, p.top, p.w, p.h}, [&](Point at) {
    // Reaches 1 at the middle of each side, so the corners get no light. Half way out, 0.75 * 0.25
    // = 0.19 is left.
    const double away = std::min(1.0, std::hypot(at.x / p.w, at.y / p.h) * 2);
    return lamp.Faint(0.75 * (1 - away) * (1 - away));
  });
}

// On a piece of furniture that can be looked at: brightest in the middle, gone at its edges.
void Gleam(Painting& p) {
  p.canvas.Shade({p.left, p.top, p.w, p.h}, [&](Point at) {
    // Falls smoothly and is flat at both ends, so neither the middle nor the edge shows a crease.
    const auto fade = [](double side) { return 1 - side * side * (3 - 2 * side); };
    return lamp.Faint(0.16 * fade(std::min(1.0, std::abs(at.x) * 2 / p.w)) *
                      fade(std::min(1.0, std::abs(at.y) * 2 / p.h)));
  });
}

void Note(Painting& p) {
  p.Body(p.Outline(0), paper, p.look.lit ? 2.5 : 1, ink.Faint(0.4), 0.3);
  constexpr double lengths[] = {1, 0.88, 0.76};
  const double margin = 0.113 * p.w, room = p.w - 2 * margin;
  int line = 0;
  // Lines that stand for writing, 16 apart, their lengths repeating after three. A height of 100
  // has room for five, from 22 to 86.
  for (double y = p.top + 22; y < p.bottom - 12; y += 16)
    p.canvas.Line({p.left + margin, y}, {p.left + margin + room * lengths[line++ % 3], y}, 3,
                  ink.Faint(0.45));
}

void Sheet(Painting& p) {
  p.Body(p.Outline(3), paper, 1, ink.Faint(0.4), 0.5);
  const double margin = 0.09 * std::min(p.w, p.h);
  // So many lines are allowed that in practice the height of the room decides the size. The text
  // starts at the left.
  p.Write({p.left + margin, p.top + margin, p.w - 2 * margin, p.h - 2 * margin}, 28, ink, 100, 0);
}

void Bar(Painting& p) { p.Body(p.Outline(22), night.Faint(0.92), 2.5, brass); }

void Slot(Painting& p) { p.Body(p.Outline(10), black.Faint(0.35), 1, brass.Faint(0.4)); }

void Button(Painting& p) {
  const Box body = p.Outline(round).Grown(-2);
  p.Body(body, ground, 3, brass);
  const double side = 0.3 * body.radius;
  // The text keeps away from the round ends. Its size is 16 at a radius of 30 and stops growing at
  // 50.
  p.Write({p.left + side, p.top, p.w - 2 * side, p.h}, std::min(10 + 0.2 * body.radius, 20.0), lamp);
}

void Tag(Painting& p) {
  // The colour goes with the word, so that it is the same each time.
  constexpr Ink tints[] = {Hex(0x6b5a48), Hex(0x7a5f55), Hex(0x55636a), Hex(0x4d5a6b),
                           Hex(0x5f6b57), Hex(0x746a4d), Hex(0x5b4a60)};
  unsigned word = 0;
  // Unsigned numbers may overflow, they just wrap. The letters have no sign either, so those
  // beyond ASCII count the same everywhere. "ab" gives 97 * 31 + 98 = 3105, and 3105 % 7 = 4 picks
  // the fifth tint; no text picks the first.
  for (const unsigned char letter : p.look.text) word = word * 31 + letter;
  p.Body(p.Outline(12), tints[word % std::size(tints)], 1, black.Faint(0.35), 0.35);
  p.Write({p.left + 6, p.top + 4, p.w - 12, p.h - 8}, 18, Hex(0xe9dfc6, 0.78f));
}

void Band(Painting& p) { p.canvas.Fill(p.Outline(0), black.Faint(0.78)); }
void Shade(Painting& p) { p.canvas.Fill(p.Outline(0), black); }
void Dusk(Painting& p) { p.canvas.Fill(p.Outline(0), Mix(night, black, 0.6).Faint(0.8)); }
void White(Painting& p) { p.canvas.Fill(p.Outline(0), Hex(0xffffff)); }
void Line(Painting& p) { p.canvas.Fill(p.Outline(0), brass); }

struct Style {
  void (*paint)(Painting&);
  bool background = false;  // without a shadow, or light around it while the pointer is there
};

// A new look needs its function and an entry here. `true` takes away both its answer to the
// pointer and its margin, so it must not stand with a function that paints beyond the outline.
const std::map<std::string, Style> styles = {
    {"room", {Room, true}}, {"zone", {Zone, true}},   {"frame", {Frame}},       {"close", {Close}},
    {"gate", {Gate}},       {"card", {Card}},         {"small", {Small}},       {"shut", {Shut}},
    {"open", {Open}},       {"place", {Place}},       {"glow", {Glow, true}},   {"highlight", {Highlight}},
    {"clip", {Clip}},       {"film", {Film}},         {"light", {Light, true}}, {"gleam", {Gleam, true}},
    {"note", {Note}},       {"sheet", {Sheet}},       {"bar", {Bar}},           {"slot", {Slot}},
    {"button", {Button}},   {"tag", {Tag}},           {"band", {Band, true}},   {"shade", {Shade, true}},
    {"line", {Line, true}}, {"white", {White, true}}, {"dusk", {Dusk, true}}};

// An unknown name is painted as a clip and answers the pointer; only LookExists tells it from a
// known one. What is returned lasts as long as the program.
const Style& StyleOf(const std::string& name) {
  static const Style plain_card{Clip};
  const auto found = styles.find(name);
  return found == styles.end() ? plain_card : found->second;
}

}  // namespace

bool LookExists(const std::string& name) { return styles.contains(name); }

bool LookAnswers(const std::string& name) { return !StyleOf(name).background; }

Rect LookArea(const Look& look) {
  // Room for the light of a lit Body, which is 6 wide and drawn to twice that; its shadow reaches
  // only 4 + 4 = 8 down. An object of 100 by 60 takes 124 by 84.
  const double margin = StyleOf(look.name).background ? 0 : 12;
  return Rect::Around({look.size.w + 2 * margin, look.size.h + 2 * margin});
}

void PaintLook(const Look& look, Canvas& canvas, Fonts& fonts) {
  // Only holds references, so all three must last until the painting is done.
  Painting painting{look, canvas, fonts};
  StyleOf(look.name).paint(painting);
}

}  // namespace player
