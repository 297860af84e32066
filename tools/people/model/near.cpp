#include "near.h"

#include <iomanip>
#include <iostream>
#include <sstream>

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
    const float x1 = std::min(left + wide, Across({right + more, 0, 0})),
                y1 = std::min(top + high, Down({0, low - more, 0}));
    left = std::max(left, std::floor(Across({first - more, 0, 0})));
    top = std::max(top, std::floor(Down({0, high_end + more, 0})));
    wide = std::max(1.f, std::ceil(x1 - left)), high = std::max(1.f, std::ceil(y1 - top));
  }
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

std::istream& operator>>(std::istream& words, Page& page) {
  return words >> page.fine >> page.left >> page.top >> page.wide >> page.high;
}

std::vector<float> Numbers(std::string text) {
  std::replace(text.begin(), text.end(), ',', ' ');
  std::istringstream words(text);
  std::vector<float> numbers;
  for (float number; words >> number;) numbers.push_back(number);
  return numbers;
}

// Seen at 0,0 with its back towards us; turned round its own length, lifted, and turned in the picture.
Eye Turned(float around, float lift, float turn, bool is_left) {
  const float a = Rad(around), b = Rad(lift), c = Rad(turn);
  const auto seen = [&](V p) {
    if (is_left) p.y = -p.y;
    p = {p.x, std::cos(a) * p.y - std::sin(a) * p.z, std::sin(a) * p.y + std::cos(a) * p.z};
    p = {std::cos(b) * p.x - std::sin(b) * p.z, p.y, std::sin(b) * p.x + std::cos(b) * p.z};
    return V{std::cos(c) * p.x - std::sin(c) * p.y, std::sin(c) * p.x + std::cos(c) * p.y, p.z};
  };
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

void DrawHand(std::istream& orders, std::ostream& told) {
  std::string line;
  std::getline(orders, line);
  std::istringstream words(line);
  std::string file, only;
  Page page;
  HandSaid said;
  words >> file >> page >> said.who >> said.pose;
  bool is_left = false;
  for (std::string name, value; words >> name;) {
    if (name == "left")
      is_left = true;
    else if (name == "only")
      words >> only;
    else
      words >> value, said.numbers[name] = Numbers(value);
  }
  const LargeHand hand(said);
  const Eye eye = Turned(said("view", 0), said("view", 0, 1), said("turn", 0), is_left);
  const V held = eye.Seen(hand.Held());
  page.size = said("size", said.numbers.count("at") ? .5f : 1);
  page.x = said("moved", 0), page.y = said("moved", 0, 1);
  if (said.numbers.count("at"))
    page.x = said("at", 0) - page.size * scale * held.x,
    page.y = said("at", 0, 1) + page.size * scale * held.y;
  std::vector<V> ends;
  for (const V end : hand.Ends()) ends.push_back(eye.Seen(end));
  float reach = 0;
  for (const V end : ends) reach = std::max(reach, std::abs(end.z) + 60);
  page.Crop(ends, 24);
  Sight sight = page.Look(hand, eye, reach);
  const int first = only == "thumb"     ? LargeHand::thumb
                    : only == "fingers" ? 10
                                        : 0,
            last = only == "thumb"     ? 59
                   : only == "fingers" ? 49
                                       : 99;
  sight.Draw(first, last, 1.5f, hand.Ink(), said.numbers.count("lamp") ? Shining(said("lamp", 0)) : Lamp{});
  sight.Save(file);
  told << std::fixed << std::setprecision(2) << "box " << page.left << ' ' << page.top << ' ' << page.wide
       << ' ' << page.high;
  const auto tell = [&](const char* name, V place) {
    told << ' ' << name << ' ' << page.Across(place) << ' ' << page.Down(place);
  };
  tell("wrist", {}), tell("held", held);
  for (int finger = 0; finger < 5; ++finger)
    tell(std::array{"index", "middle", "ring", "little", "thumb"}[finger], eye.Seen(hand.Tip(finger)));
  const V back = eye.Seen(hand.Back());
  told << " arm " << back.x << ' ' << -back.y;
  if (said("sleeve", 0) > 0) told << " shape " << sight.Outline(scale);
  told << std::endl;
}

void DrawSleeve(std::istream& orders, std::ostream& told) {
  std::string line, file;
  std::getline(orders, line);
  std::istringstream words(line);
  Page page;
  SleeveSaid said;
  words >> file >> page >> said.who;
  for (std::string name, value; words >> name;) {
    if (name == "upper") {
      said.is_upper = true;
    } else if (name != "wrist" && name != "elbow" && name != "thick" && name != "size" && name != "cuff") {
      said.shoulder = name;
    } else {
      words >> value;
      const std::vector<float> numbers = name == "cuff" ? std::vector<float>{} : Numbers(value);
      if (name == "cuff") said.cuff = value.substr(1);
      if (name == "size") said.size = numbers.at(0);
      if (name == "wrist") said.wrist = {numbers.at(0), numbers.at(1), numbers.at(2)};
      if (name == "elbow") said.elbow = {numbers.at(0), numbers.at(1), numbers.at(2)};
      if (name == "thick") std::copy_n(numbers.begin(), 3, said.thick);
    }
  }
  const Sleeve sleeve(said);
  Lamp lamp;
  lamp.shadows = .3f;  // his body isn't there
  if (!said.is_upper) lamp.warm = .4f, lamp.cool = .36f;
  const float reach = said.thick[2] / said.size;
  page.Crop(sleeve.Ends(), reach);
  Sight sight = page.Look(sleeve, {}, 150 + reach);
  sight.Draw(0, 99, sleeve.HasOutline() ? 1.6f : 0, {43, 26, 20}, lamp);
  sight.Save(file);
  told << std::fixed << std::setprecision(2) << "box " << page.left << ' ' << page.top << ' ' << page.wide
       << ' ' << page.high << std::endl;
}

void DrawArm(std::istream& orders, std::ostream& told) {
  std::string line, file;
  std::getline(orders, line);
  std::istringstream words(line);
  Page page;
  words >> file >> page;
  std::map<std::string, float> said;
  for (std::string name; words >> name;) words >> said[name];
  const NearArm arm(said["bend"], said["long"]);
  page.size = 1 / scale;
  page.Crop(arm.Ends(), 8);
  Sight sight = page.Look(arm, {}, 90 + .22f * said["long"] + 300);
  sight.Draw(0, 99, 1.7f, {43, 26, 20}, Shining(said["lamp"]));
  sight.Save(file);
  told << std::fixed << std::setprecision(2) << "box " << page.left << ' ' << page.top << ' ' << page.wide
       << ' ' << page.high << std::endl;
}

void DrawBride(std::istream& orders, std::ostream& told) {
  std::string line, file, light = "moon";
  std::getline(orders, line);
  std::istringstream words(line);
  Page page;
  words >> file >> page;
  std::map<std::string, std::vector<float>> said{
      {"head", {0, 0, 0}}, {"body", {0}}, {"blows", {1}}, {"size", {1}}};
  Lamp lamp;
  for (std::string name, value; words >> name >> value;) {
    if (name == "light")
      light = value;
    else if (name == "only")
      lamp.is_alone = value == "candle";
    else
      said[name] = Numbers(value);
  }
  const bool is_stone = light == "stone";
  const std::vector<float>&head = said["head"], &candle = said["candle"];
  Bride bride({head.at(0), head.at(1), head.at(2)}, said["body"].at(0), said["blows"].at(0),
              is_stone ? "0d1623 2b3c4e 6a7f90 b9c6cd ffffff" : "081e27 1b4c57 4b8f93 a4d4cb f4fffa");
  page.size = said["size"].at(0) / scale;
  if (said.count("moved")) page.x = said["moved"].at(0), page.y = said["moved"].at(1);
  const std::map<std::string, Lamp> lights = {{"moon", {{-.62f, .5f, .62f}, 1.75f, 1, .34f}},
                                              {"right", {{.62f, .5f, .6f}, 1.75f, 1, .34f}},
                                              {"window", {{-.8f, .4f, .4f}, 1.6f, 1, .6f}},
                                              {"stone", {{.78f, .42f, .34f}, 2.2f, 1, .3f}}};
  const Lamp& own = lights.at(light);
  lamp.way = own.way, lamp.contrast = own.contrast, lamp.behind = own.behind;
  if (candle.size() == 3) lamp.candle = {candle[0], candle[1], 0}, lamp.reach = candle[2];
  if (is_stone) bride.fades = bride.gone = -1478;  // she stands on something
  if (said.count("mist")) {
    const auto height = [&](float part) {
      return (page.y - page.top - part * page.high) / (scale * page.size);
    };
    bride.fades = height(said["mist"].at(0)), bride.gone = height(.98f);
  }
  Sight sight = page.Look(bride, {}, 620);
  sight.Draw(0, 99, 0, {8, 30, 39}, lamp);
  sight.Save(file);
  told << std::fixed << std::setprecision(2) << "box " << page.left << ' ' << page.top << ' ' << page.wide
       << ' ' << page.high << std::endl;
}
