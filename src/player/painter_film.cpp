// Films: still pictures that are told like one.
#include "platform/films.h"
#include "player/living.h"
#include "player/painter.h"

namespace player {

// Still pictures with a slow move over each, between the dark bars of a film.
bool Painter::ShowFilm(const Object& film, const Rect& place, const Appearance& shown) {
  constexpr double fade = 0.35, soon = 2.5;  // seconds
  constexpr double top = 40, bottom = 84;    // heights of the black bars
  size_t stills = 0;
  const std::vector<FilmPicture> pictures = PicturesOf(platform_.scene(), film);
  const int count = int(pictures.size());
  if (count == 0) return false;

  const double time = film.frame / frames_per_second;
  int now = 0;
  while (now + 1 < count && pictures[now + 1].begins <= time) ++now;
  Appearance picture_shown = shown;
  const Rect seen{place.x, place.y + top, place.w, place.h - top - bottom};
  const SDL_Rect window = OnScreen(seen, shown.space);
  if (!SDL_IntersectRect(&window, &shown.clip, &picture_shown.clip)) return true;
  // The earlier picture comes first, so that the later one fades in over it.
  for (const int picture : {now - 1, now, now + 1}) {
    if (picture < 0 || picture >= count) continue;
    const double each = pictures[picture].ends - pictures[picture].begins;
    const double age = time - pictures[picture].begins;
    // With a picture from 10 to 14 seconds: as the next one it is asked for from 7.5 on, it is
    // added from 10 on, and it stays until 14.35, as the ground on which its follower fades in.
    if (age < -soon || age > each + fade) continue;
    const bool is_seen = age >= 0;  // the next one is already loaded
    const Picture still = pictures_.FromFilm(pictures[picture].path, {place.w, place.h}, is_seen, age);
    if (!is_seen) continue;
    is_loading_ |= still.is_coming;
    picture_shown.alp = shown.alp * (picture == 0 ? 1 : std::min(1.0, age / fade));
    const double near = 1 + 0.07 * age / (each + fade), side = picture % 2 ? -1 : 1;
    Rect moved = Scaled(place, near);
    // At its largest, 1.07, the picture reaches 0.035 of the width beyond each side, and this
    // shift takes at most 0.07 / 3, about 0.023. So the move by itself never bares an edge.
    // Neighbours drift to opposite sides.
    moved.x += side * (near - 1) * place.w / 3;
    const Matrix camera = still.living ? still.living->Camera(age) : Matrix();
    // The camera enlarges from the corner of the place, not from its middle, and its x and y are
    // parts of the width and height.
    moved = {place.x + camera.a * (moved.x - place.x) + camera.x * place.w,
             place.y + camera.a * (moved.y - place.y) + camera.y * place.h, camera.a * moved.w,
             camera.a * moved.h};
    Add(film, still, moved, picture_shown);
    // A picture with a `before` counts as two copies. The sum is taken off the end of `copies_`
    // below, so that only what was there before the film is covered.
    stills += still.before ? 2 : 1;
  }
  // Behind it the room needn't be drawn.
  if (shown.alp == 1 && !is_fading_ && fades_.empty() && !is_loading_ && stills < copies_.size())
    Cover(OnScreen(place, shown.space), copies_.size() - stills);
  // The bars take `shown`, because the clip in `picture_shown` ends where they begin.
  const auto bar = [&](const char* look, double y, double height) {
    Add(film, pictures_.FromLook(look, "", {place.w, height}, false).texture, {place.x, y, place.w, height},
        shown);
  };
  bar("shade", place.y, top);
  bar("line", place.y + top, 1);
  bar("shade", place.y + place.h - bottom, bottom);
  bar("line", place.y + place.h - bottom, 1);
  return true;
}

}  // namespace player
