#include "interface/mouth.h"

#include <algorithm>
#include <cctype>
#include <map>

namespace {

struct Shape {
  double wide, open;
};

// Between shut and this far open nothing is drawn.
const std::map<char, Shape> shapes = {
    {'a', {1, 1}},     {'e', {1, .92}},   {'i', {1, .84}},   {'y', {1, .84}}, {'o', {.95, 1}},
    {'u', {.94, .88}}, {'w', {.94, .84}}, {'r', {.97, .86}}, {'l', {1, .88}}, {'s', {1, .82}},
    {'t', {1, .82}},   {'d', {1, .82}},   {'m', {1, 0}},     {'b', {1, 0}},   {'p', {1, 0}},
    {'.', {1, 0}},     {',', {1, 0}},     {';', {1, 0}},     {':', {1, 0}},   {'?', {1, 0}},
    {'!', {1, 0}}};
constexpr double quickest = 0.07;  // seconds in which lips take another shape

// Against a letter.
double Length(char sign) {
  if (std::isalnum(static_cast<unsigned char>(sign))) return 1;
  return sign == ',' ? 4 : shapes.contains(sign) ? 7 : sign == ' ' ? 0.6 : 0;
}

}  // namespace

std::vector<Key> MouthThatSays(const std::string& text, double seconds) {
  double length = 0;
  for (const char sign : text) length += Length(sign);
  std::vector<Key> keys;
  Shape now{1, 0};
  double time = 0, last = 0;
  const auto take = [&](const Shape& shape) {
    constexpr double at_once = 0.001;
    last = std::max(time, last) + quickest;
    if ((shape.open == 0) != (now.open == 0)) {
      keys.emplace_back(last - at_once, Ease::linear, now.wide, now.open);
      keys.emplace_back(last, Ease::linear, shape.wide, shape.open);
    } else {
      keys.emplace_back(last, Ease::smooth, shape.wide, shape.open);
    }
    now = shape;
  };
  for (const char sign : text) {
    const auto shape = shapes.find(char(std::tolower(static_cast<unsigned char>(sign))));
    if (shape != shapes.end() && time + quickest / 2 >= last) take(shape->second);
    time += seconds * Length(sign) / length;
  }
  take({1, 0});
  return keys;
}
