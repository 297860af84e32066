#include "player/pointer.h"

#include "platform/files.h"
#include "player/images.h"

namespace player {
namespace {

SDL_SystemCursor SystemCursor(int kind) {
  switch (kind) {
    case 4:
    case 14:
      return SDL_SYSTEM_CURSOR_HAND;  // there is no arrow that points up
    case 10:
      return SDL_SYSTEM_CURSOR_SIZEALL;
    default:
      return SDL_SYSTEM_CURSOR_ARROW;
  }
}

// A picture of the scene is enlarged while it is drawn; a pointer must be as large as it is shown.
Surface Enlarged(Surface picture, int w, int h) {
  if (!picture || w <= picture->w) return picture;
  Surface larger(SDL_CreateRGBSurfaceWithFormat(0, w, h, 32, picture->format->format));
  SDL_SoftStretchLinear(picture.get(), nullptr, larger.get(), nullptr);
  return larger;
}

}  // namespace

void Pointer::Show(const Cursor& wanted, bool system_kind, double pixels_per_unit) {
  if (wanted.picture == shown_.picture && wanted.kind == shown_.kind && system_kind == shown_system_ &&
      pixels_per_unit == shown_scale_)
    return;
  const bool has_picture = !system_kind && !wanted.picture.empty();
  if (has_picture && IsToCome(wanted.picture, drawer_)) return;
  shown_ = wanted;
  shown_system_ = system_kind;
  shown_scale_ = pixels_per_unit;

  // 0,0 of the drawing is the point that it points with.
  const Rect box = PictureBox(wanted.picture);
  const auto pixels = [&](double units) { return int(std::lround(units * pixels_per_unit)); };
  Surface picture;
  if (has_picture)
    picture = Enlarged(LoadImage(wanted.picture, {}, pixels_per_unit).surface, pixels(box.w), pixels(box.h));
  decltype(cursor_) fresh(picture ? SDL_CreateColorCursor(picture.get(), pixels(-box.x), pixels(-box.y))
                                  : SDL_CreateSystemCursor(SystemCursor(wanted.kind)));
  SDL_SetCursor(fresh.get());
  SDL_ShowCursor(picture || wanted.kind != 0 ? SDL_ENABLE : SDL_DISABLE);
  cursor_ = std::move(fresh);
}

}  // namespace player
