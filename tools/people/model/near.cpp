/*
 * Turns one line of orders into a picture and a line of answer. Request reads the file, the box
 * and the words; from these a solid form is built, and Page turns its millimetres into the
 * picture's units and hands box and form to a Sight, which draws and saves. Size and place must be
 * set before Crop and Look use them. CheckWords comes before Save, so that an unknown word stops
 * the order before a picture is saved.
 */
#include "near.h"

#include <iomanip>
#include <iostream>

#include "bride.h"
#include "large_hand.h"
#include "near_arm.h"
#include "sleeve.h"

namespace {

constexpr float scale = 2;  // units for a millimetre

// What is seen in a drawing, and where.
struct Page {
  float left, top, wide, high;   // its box
  float fine;                    // pixels for a unit
  float size = 1, x = 0, y = 0;  // of a form in it, and where its 0,0 lies
  float Across(V seen) const { return x + scale * size * seen.x; }
  float Down(V seen) const { return y - scale * size * seen.y; }

  // No more than there is to be seen.
  void Crop(const std::vector<V>& ends, float more) {
    float right = -1e9f, low = 1e9f, first = 1e9f, high_end = -1e9f;
    for (const V end : ends)
      first = std::min(first, end.x), right = std::max(right, end.x), low = std::min(low, end.y),
      high_end = std::max(high_end, end.y);
    // The right and lower edges come first, since they need the old left and top. With a box from
    // 0 to 400 across and a form from 50 to 120, margin included, left becomes 50 and wide 70.
    const float x1 = std::min(left + wide, Across({right + more, 0, 0})),
                y1 = std::min(top + high, Down({0, low - more, 0}));
    left = std::max(left, std::floor(Across({first - more, 0, 0})));
    top = std::max(top, std::floor(Down({0, high_end + more, 0})));
    wide = std::max(1.f, std::ceil(x1 - left)), high = std::max(1.f, std::ceil(y1 - top));
  }
  // Goes back from the box to the form's millimetres, the reverse of Across and Down. With fine 2
  // and size 1 a millimetre takes 2 * 2 * 1 = 4 pixels.
  Sight Look(const Solid& solid, const Eye& eye, float reach) const {
    return {solid,
            eye,
            (left - x) / (scale * size),
            (y - top) / (scale * size),
            int(std::round(wide * fine)),
            int(std::round(high * fine)),
            fine * scale * size,
            reach};
  }
};

// What each line begins with, and all that it says.
struct Request {
  Request(const std::string& kind, std::istream& orders) {
    said.kind = kind;
    orders >> file >> page.fine >> page.left >> page.top >> page.wide >> page.high >> said;
  }
  std::ostream& Tell(std::ostream& told) const {
    return told << std::fixed << std::setprecision(2) << "box " << page.left << ' ' << page.top << ' '
                << page.wide << ' ' << page.high;
  }
  std::string file;
  Page page;
  Piece said;
};

// Seen at 0,0 with its back towards us; turned round its own length, lifted, and turned in the picture.
Eye Turned(float around, float lift, float turn, bool is_left) {
  const float a = Rad(around), b = Rad(lift), c = Rad(turn);
  const auto seen = [&](V p) {
    // Mirrored first, so the turns that follow act on a left hand as on the right one.
    if (is_left) p.y = -p.y;
    p = {p.x, std::cos(a) * p.y - std::sin(a) * p.z, std::sin(a) * p.y + std::cos(a) * p.z};
    p = {std::cos(b) * p.x - std::sin(b) * p.z, p.y, std::sin(b) * p.x + std::cos(b) * p.z};
    return V{std::cos(c) * p.x - std::sin(c) * p.y, std::sin(c) * p.x + std::cos(c) * p.y, p.z};
  };
  // Where the three axes land gives the columns of the turn, and Eye takes its rows: a point's
  // product with the first row is how far to the right it is seen.
  const V x = seen({1, 0, 0}), y = seen({0, 1, 0}), z = seen({0, 0, 1});
  return {{x.x, y.x, z.x}, {x.y, y.y, z.y}, {x.z, y.z, z.z}};
}

// A lamp stands there: 0 is to the right, 90 above. Opposite there is the light of the evening.
Lamp Shining(float from) {
  Lamp lamp;
  lamp.way = {.8f * std::cos(Rad(from)), .8f * std::sin(Rad(from)), .62f}, lamp.warm = .42f, lamp.cool = .26f;
  return lamp;
}

}  // namespace

void DrawHand(const Person& person, std::istream& orders, std::ostream& told) {
  Request order("hand", orders);
  Page& page = order.page;
  const Piece& said = order.said;
  const LargeHand hand(person, said);
  const Eye eye = Turned(said("view"), said("view", 0, 1), said("turn"), said.Has("left"));
  const V held = eye.Seen(hand.Held());
  page.size = said("size", said.Has("at") ? .5f : 1);
  page.x = said("moved"), page.y = said("moved", 0, 1);
  // Chosen so that what is held falls on `at`: for 100, with held.x 30 and size .5, x is 70, and
  // Across gives 70 + 30 again.
  if (said.Has("at"))
    page.x = said("at") - page.size * scale * held.x, page.y = said("at", 0, 1) + page.size * scale * held.y;
  std::vector<V> ends;
  for (const V end : hand.Ends()) ends.push_back(eye.Seen(end));
  float reach = 0;
  // The box says nothing of depth, so the reach comes from the end that lies farthest from 0
  // either way, with 60 more for what lies round it.
  for (const V end : ends) reach = std::max(reach, std::abs(end.z) + 60);
  page.Crop(ends, 24);
  Sight sight = page.Look(hand, eye, reach);
  const bool is_only = said.Has("only"), is_thumb = is_only && said.Has("thumb"),
             is_fingers = is_only && said.Has("fingers");
  // Parts are numbered by tens, the thumb from 50 and the fingers from 10 to 49; if both are said
  // the thumb wins. Without `only` the range takes in cuff and sleeve too.
  const int first = is_thumb     ? LargeHand::thumb
                    : is_fingers ? 10
                                 : 0,
            last = is_thumb     ? 59
                   : is_fingers ? 49
                                : 99;
  sight.Draw(first, last, 1.5f, hand.Ink(), said.Has("lamp") ? Shining(said("lamp")) : Lamp{});
  said.CheckWords();
  sight.Save(order.file);
  order.Tell(told);
  const auto tell = [&](const char* name, V place) {
    told << ' ' << name << ' ' << page.Across(place) << ' ' << page.Down(place);
  };
  tell("wrist", {}), tell("held", held);
  for (int finger = 0; finger < 5; ++finger)
    tell(std::array{"index", "middle", "ring", "little", "thumb"}[finger], eye.Seen(hand.Tip(finger)));
  const V back = eye.Seen(hand.Back());
  // A direction, not a place: y is turned over because the picture counts downwards, but neither
  // size nor place comes in.
  told << " arm " << back.x << ' ' << -back.y;
  if (said("sleeve") > 0) told << " shape " << sight.Outline(scale);
  told << std::endl;
}

void DrawSleeve(const Person& person, std::istream& orders, std::ostream& told) {
  Request order("sleeve", orders);
  const Piece& said = order.said;
  const Sleeve sleeve(person, said);
  Lamp lamp;
  lamp.shadows = .3f;  // his body isn't there
  if (!said.Has("upper")) lamp.warm = .4f, lamp.cool = .36f;
  // Twice the half thickness at the shoulder, for Sleeve divides by 2 * size: 33 / .35 is 94,
  // where its own is 47.
  const float reach = said("thick", 33, 2) / said("size", .35f);
  said.CheckWords();
  order.page.Crop(sleeve.Ends(), reach);
  Sight sight = order.page.Look(sleeve, {}, 150 + reach);
  sight.Draw(0, 99, sleeve.HasOutline() ? 1.6f : 0, {43, 26, 20}, lamp);
  sight.Save(order.file);
  order.Tell(told) << std::endl;
}

void DrawArm(const Person& person, std::istream& orders, std::ostream& told) {
  Request order("arm", orders);
  const Piece& said = order.said;
  const float length = said("long");
  const NearArm arm(said("bend"), length, person.Get("large_arm").Dye(""));
  // Cancels scale, so the arm's own units are the picture's, with the wrist at its 0,0.
  order.page.size = 1 / scale;
  order.page.Crop(arm.Ends(), 8);
  // The upper arm comes towards us by .22 of its length: for 1000 it ends at a depth of 85 + 220 =
  // 305, and the 610 leaves room for its thickness.
  Sight sight = order.page.Look(arm, {}, 90 + .22f * length + 300);
  sight.Draw(0, 99, 1.7f, {43, 26, 20}, Shining(said("lamp")));
  said.CheckWords();
  sight.Save(order.file);
  order.Tell(told) << std::endl;
}

void DrawBride(const Person& person, std::istream& orders, std::ostream& told) {
  Request order("bride", orders);
  Page& page = order.page;
  const Piece& said = order.said;
  const std::map<std::string, Lamp> lights = {{"moon", {{-.62f, .5f, .62f}, 1.75f, 1, .34f}},
                                              {"right", {{.62f, .5f, .6f}, 1.75f, 1, .34f}},
                                              {"window", {{-.8f, .4f, .4f}, 1.6f, 1, .6f}},
                                              {"stone", {{.78f, .42f, .34f}, 2.2f, 1, .3f}}};
  Lamp lamp = lights.at("moon");
  // The names are asked for only beside `light`, so a bare `window` stays unknown and stops at
  // CheckWords. If several are said, the last by alphabet holds.
  for (const auto& [name, light] : lights)
    if (said.Has("light") && said.Has(name)) lamp = light;
  lamp.is_alone = said.Has("only") && said.Has("candle");
  lamp.candle = {said("candle"), said("candle", 0, 1), 0}, lamp.reach = said("candle", 0, 2);
  const bool is_stone = said.Has("stone");
  Bride bride({said("head"), said("head", 0, 1), said("head", 0, 2)}, said("body"), said("blows", 1),
              person.Get("large_veil").Dye(is_stone ? "stone" : ""));
  page.size = said("size", 1) / scale, page.x = said("moved"), page.y = said("moved", 0, 1);
  if (is_stone) bride.fades = bride.gone = -1478;  // she stands on something
  if (said.Has("mist")) {
    // Page::Down the other way round, for a share of the box's height: with y 300, top 0, high 400
    // and scale * size 1, .98 gives 300 - 392 = -92. It needs the size and y set above.
    const auto height = [&](float part) {
      return (page.y - page.top - part * page.high) / (scale * page.size);
    };
    bride.fades = height(said("mist")), bride.gone = height(.98f);
  }
  said.CheckWords();
  Sight sight = page.Look(bride, {}, 620);
  sight.Draw(0, 99, 0, {8, 30, 39}, lamp);
  sight.Save(order.file);
  order.Tell(told) << std::endl;
}
