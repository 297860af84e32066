// What a source of particles sends out, and how it moves. All of it follows from the time that has passed.
#include <numbers>

#include "player/painter.h"

namespace player {
namespace {

// Copies of one picture, each with a life of its own.
struct Stream {
  const char* picture;  // how its path ends
  int at_once = 0;      // so many together, at the beginning; none: one after the other
  double every = 0;     // ... after so many seconds
  double life = 1;
  double first_size = 1, last_size = 1;
  double way = 0;  // in units, outwards
  double rise = 0;
  double alp = 1;
};

constexpr Stream streams[] = {
    {.picture = "/fx_flash", .at_once = 1, .life = 0.45, .first_size = 0.4, .last_size = 1.5, .alp = 0.5},
    {.picture = "/fx_flash",
     .at_once = 9,
     .life = 0.6,
     .first_size = 0.28,
     .last_size = 0.05,
     .way = 85,
     .alp = 0.6},
    {.picture = "/fx_smoke",
     .every = 0.025,
     .life = 0.55,
     .first_size = 0.35,
     .last_size = 0.9,
     .way = 12,
     .rise = 14,
     .alp = 0.55},
    {.picture = "/fx_spark", .every = 0.02, .life = 0.5, .first_size = 0.9, .last_size = 0.1, .way = 18}};

// The same for each number, and as good as any from 0 to 1.
double Chance(int number) {
  const double mixed = std::sin(number * 12.9898) * 43758.5453;
  return mixed - std::floor(mixed);
}

}  // namespace

void Painter::ShowParticles(const Object& source, const Appearance& shown) {
  if (const Object* thing = platform_.scene().Find(source.outline_of))
    return ShowSparkle(source, *thing, shown);
  const double size = std::hypot(shown.space.a, shown.space.b);
  for (const Stream& stream : streams) {
    if (!source.res.ends_with(stream.picture)) continue;
    const Picture picture = pictures_.FromFile(source.res, {});
    const int last = stream.at_once > 0 ? stream.at_once - 1 : int(source.time / stream.every);
    for (int i = 0; i <= last; ++i) {
      const double age = source.time - i * stream.every, part = age / stream.life;
      if (part >= 1 || source.trail.empty()) continue;
      // It stays where the source was when it left it.
      const size_t steps = std::min(size_t(std::lround(age / step_time)), source.trail.size() - 1);
      const Point from = view_.Field().Map(source.trail[source.trail.size() - 1 - steps]);
      const double round = stream.at_once > 0 ? (i + 0.6 * Chance(i)) / stream.at_once : Chance(i);
      const double side = 2 * std::numbers::pi * round;
      const double gone = part * (2 - part) * stream.way * (0.6 + 0.4 * Chance(i + 50));
      Appearance own = shown;
      const double turn = side + part,
                   scale = size * (stream.first_size + (stream.last_size - stream.first_size) * part);
      own.space = {scale * std::cos(turn),
                   scale * std::sin(turn),
                   -scale * std::sin(turn),
                   scale * std::cos(turn),
                   from.x + size * gone * std::cos(side),
                   from.y + size * (gone * std::sin(side) - stream.rise * part)};
      own.alp *= stream.alp * (1 - part * part);
      Add(source, picture.texture, picture.area, own);
    }
  }
}

// Light runs over the thing, and nowhere else.
void Painter::ShowSparkle(const Object& source, const Object& thing, const Appearance& shown) {
  constexpr int lights = 3;
  constexpr double between = 0.16, life = 0.55;
  const std::string& path = PathOf(thing);
  const Rect place = platform_.scene().PictureRect(thing);
  if (path.empty()) return;
  for (int i = 0; i < lights; ++i) {
    const Picture light = pictures_.FromLight(source.res, i, path, {place.w, place.h});
    const double part = (source.time - i * between) / life;
    if (part <= 0 || part >= 1) continue;
    Appearance own = shown;
    own.space = view_.Field() * platform_.scene().FieldMatrix(thing);
    own.alp *= std::sin(part * std::numbers::pi);
    Add(source, light.texture, WithMargin(place, light.margin), own);
  }
}

}  // namespace player
