// What needs no window: a shot of the scene, and how long a frame takes.
#include <SDL_image.h>

#include <chrono>

#include "platform/files.h"
#include "player/painter.h"
#include "player/window.h"

namespace player {
namespace {

// A screen in memory, drawn by the processor.
struct Offscreen {
  explicit Offscreen(Platform& platform)
      : surface(SDL_CreateRGBSurfaceWithFormat(0, int(platform.ApplicationWidth()), 768, 32,
                                               SDL_PIXELFORMAT_RGB888)),
        renderer(SDL_CreateSoftwareRenderer(surface.get())),
        painter(renderer.get(), platform, drawer) {}

  void DrawWhole() {
    for (painter.Draw(); !painter.IsComplete(); painter.Draw()) SDL_Delay(2);
  }

  // The order matters: the renderer draws into the surface and the painter uses the renderer and
  // the drawer, so they are made in this order and destroyed in the reverse one.
  Surface surface;
  Renderer renderer;
  Drawer drawer;
  Painter painter;
};

double Median(std::vector<double> values) {
  // Puts only the middle value in its place. Of 100 values it is the 51st smallest; there must be
  // at least one.
  std::ranges::nth_element(values, values.begin() + values.size() / 2);
  return values[values.size() / 2];
}

}  // namespace
}  // namespace player

bool SaveShot(Platform& platform, const std::string& file) {
  player::Offscreen screen(platform);
  screen.DrawWhole();
  // The renderer gathers its commands, so they have to be carried out before the surface is read.
  SDL_RenderFlush(screen.renderer.get());

  // Room for the raw pixels and 100,000 bytes more, as this memory can't grow while the picture is
  // packed.
  std::string png(size_t(screen.surface->pitch) * screen.surface->h + 100'000, '\0');
  SDL_RWops* memory = SDL_RWFromMem(png.data(), int(png.size()));
  const bool packed = IMG_SavePNG_RW(screen.surface.get(), memory, false) == 0;
  // The position tells how much was written, and has to be asked before closing.
  png.resize(SDL_RWtell(memory));
  SDL_RWclose(memory);
  if (packed && WriteFileSafely(file, png)) return true;
  platform.Log(file + ": the picture can't be written", LogLevel::error);
  return false;
}

FrameCost MeasureFrame(Platform& platform) {
  constexpr int rounds = 100;
  player::Offscreen screen(platform);
  const auto seconds = [&](auto draw) {
    const auto began = std::chrono::steady_clock::now();
    draw();
    // Within the measured time, else much of the work would only be queued.
    SDL_RenderFlush(screen.renderer.get());
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
  };
  const double first = seconds([&] { screen.DrawWhole(); });
  std::vector<double> frame, bare;
  for (int i = 0; i < rounds; ++i) {
    frame.push_back(seconds([&] { screen.painter.Draw(); }));
    // Without arranging: what the other one takes beyond this is the cost of walking through the
    // scene.
    bare.push_back(seconds([&] { screen.painter.Repeat(); }));
  }
  return {first, player::Median(frame), player::Median(bare)};
}
