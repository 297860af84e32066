#include "interface/mouth.h"

#include <algorithm>
#include <cctype>
#include <map>

namespace {

// What a consonant that isn't named does: between two vowels the mouth closes halfway, if there is time.
const std::map<char, Mouth> shapes = {
    {'a', Mouth::open},  {'i', Mouth::open},  {'e', Mouth::half_open}, {'y', Mouth::half_open},
    {'o', Mouth::round}, {'u', Mouth::round}, {'w', Mouth::round},     {'m', Mouth::shut},
    {'b', Mouth::shut},  {'p', Mouth::shut},  {'.', Mouth::shut},      {',', Mouth::shut},
    {';', Mouth::shut},  {':', Mouth::shut},  {'?', Mouth::shut},      {'!', Mouth::shut}};
constexpr double quickest = 0.1;  // seconds; what changes faster flickers

// Against a letter.
double Length(char sign) {
  if (std::isalnum(static_cast<unsigned char>(sign))) return 1;
  return sign == ',' ? 4 : shapes.contains(sign) ? 7 : sign == ' ' ? 0.6 : 0;
}

}  // namespace

std::vector<Spoken> MouthThatSays(const std::string& text, double seconds) {
  double length = 0;
  for (const char sign : text) length += Length(sign);
  std::vector<Spoken> spoken = {{0, Mouth::shut}};
  double time = 0, next = 0;  // when it can change again
  const auto take = [&](Mouth mouth) {
    if (mouth == spoken.back().mouth) return;
    const double begins = std::max(time, next);
    spoken.push_back({begins, mouth});
    next = begins + quickest;
  };
  for (const char sign : text) {
    const auto shape = shapes.find(char(std::tolower(static_cast<unsigned char>(sign))));
    if (shape != shapes.end()) {
      if (time + quickest / 2 >= next) take(shape->second);
    } else if (std::isalpha(static_cast<unsigned char>(sign)) && time >= next) {
      take(Mouth::half_open);
    }
    time += seconds * Length(sign) / length;
  }
  take(Mouth::shut);
  return spoken;
}
