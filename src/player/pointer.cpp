#include "player/pointer.h"

#include <SDL_image.h>

#include "player/canvas.h"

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

}  // namespace

void Pointer::Show(const Cursor& wanted, bool system_kind) {
  if (wanted.picture == shown_.picture && wanted.kind == shown_.kind && system_kind == shown_system_) return;
  shown_ = wanted;
  shown_system_ = system_kind;

  const Surface picture(system_kind ? nullptr : IMG_Load((wanted.picture + ".png").c_str()));
  decltype(cursor_) fresh(picture ? SDL_CreateColorCursor(picture.get(), 0, 0)
                                  : SDL_CreateSystemCursor(SystemCursor(wanted.kind)));
  SDL_SetCursor(fresh.get());
  SDL_ShowCursor(picture || wanted.kind != 0 ? SDL_ENABLE : SDL_DISABLE);
  cursor_ = std::move(fresh);
}

}  // namespace player
