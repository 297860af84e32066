// Plays in a window that nobody sees, and looks at what it shows.
#include "player/window.h"

#include <SDL_image.h>

#include <algorithm>
#include <array>
#include <cstring>

#include "game/game_test.h"
#include "platform/files.h"
#include "player/painter.h"

// Plays the game in a window on SDL's dummy drivers and compares its pixels with drawings and
// colours. Shows runs the game and, after each step, copies the window into screen_ before it asks
// the wanted condition, so IsDrawn and HasLetters belong inside such a condition: before the first
// copy there is nothing to read. Points pass from an object's own area to the field and from there
// to the screen. Tests that need exact frames leave the window out and drive a Painter on a
// surface in memory.
class WindowTest : public GameTest {
 protected:
  WindowTest() {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
  }

  // Whether the window comes to show it: pictures are drawn and loaded while the game goes on.
  bool Shows(const std::function<bool()>& wanted) {
    constexpr double longest = 20;
    bool is_there = false;
    // The answer of the last step counts. A true one quits the game at once; otherwise it runs
    // until the longest time is over.
    app->platform.after_each_step = [&] {
      Photograph();
      is_there = wanted();
      if (is_there) app->platform.Quit();
    };
    const bool has_window = PlayInWindow(app->platform, longest);
    // The hook refers to variables of this call, so it has to go before they do.
    app->platform.after_each_step = nullptr;
    return has_window && is_there;
  }

  // Nearly all of some points of a drawing are seen where its object is. Dark ones don't count: an empty
  // screen would show them, too.
  bool IsDrawn(const std::string& name, const std::string& drawing) {
    const player::Surface loaded(IMG_Load(PictureFile("assets/levels/level1/rm_agency/" + drawing).c_str()));
    if (!loaded) return false;
    // ColourOf reads four bytes for each pixel, and a loaded file may come in another format.
    const player::Surface picture(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_ARGB8888, 0));
    const Object& object = scene()[name];
    const Rect area = scene().PictureRect(object);
    int bright = 0, seen = 0;
    // Ten by ten points, from 0.05 to 0.95 of the width and height, which keeps clear of the
    // edges.
    for (double x = 0.05; x < 1; x += 0.1)
      for (double y = 0.05; y < 1; y += 0.1) {
        const SDL_Color drawn = ColourOf(*picture, {x * picture->w, y * picture->h});
        if (drawn.r + drawn.g + drawn.b < 200) continue;
        // From a part of the picture to a point in the object's area, and through its matrix to
        // the field. So an object that is moved or scaled is still compared point by point.
        const Point there = scene().FieldMatrix(object).Map({area.x + x * area.w, area.y + y * area.h});
        ++bright;
        seen += IsLike(OnScreen(there), drawn);
      }
    // Other things may stand before the object, so three in ten may differ. With ten bright points
    // or fewer the drawing proves nothing, and the answer is false.
    return bright > 10 && seen > 0.7 * bright;
  }

  bool HasLetters(SDL_Color colour, const Rect& area) {
    int points = 0;
    for (double x = area.x; x < area.x + area.w; ++x)
      for (double y = area.y; y < area.y + area.h; ++y) points += IsLike(OnScreen({x, y}), colour);
    return points > 100;
  }

  static SDL_Color ColourOf(const SDL_Surface& surface, Point at) {
    // A point outside reads the nearest pixel at the edge instead of foreign memory.
    const int x = std::clamp(int(at.x), 0, surface.w - 1), y = std::clamp(int(at.y), 0, surface.h - 1);
    SDL_Color colour;
    // Rows are counted by width, not by pitch. That needs a surface with four bytes to a pixel and
    // no padding, as SDL makes them in this format.
    SDL_GetRGB(((const Uint32*)surface.pixels)[y * surface.w + x], surface.format, &colour.r, &colour.g,
               &colour.b);
    return colour;
  }

 private:
  void Photograph() {
    // SDL numbers windows from 1, so this is the first one that was opened.
    SDL_Renderer* window = SDL_GetRenderer(SDL_GetWindowFromID(1));
    int w, h;
    SDL_GetRendererOutputSize(window, &w, &h);
    // Made anew each time, because the window may have changed its size since the last step.
    screen_.reset(SDL_CreateRGBSurfaceWithFormat(0, w, h, 32, SDL_PIXELFORMAT_ARGB8888));
    SDL_RenderReadPixels(window, nullptr, screen_->format->format, screen_->pixels, screen_->pitch);
  }

  SDL_Color OnScreen(Point field) {
    // Worked out from the size of the copy, so it fits whatever size the window has just now.
    const player::View view({double(screen_->w), double(screen_->h)}, app->platform.VisibleField());
    return ColourOf(*screen_, view.Field().Map(field));
  }

  static bool IsLike(SDL_Color a, SDL_Color b) {
    // The three differences together: scaling and blending change a colour a little.
    return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) < 60;
  }

  player::Surface screen_;
};

TEST_F(WindowTest, GoesOnOnlyWhenTheRoomIsSeen) {
  Start("level1", "use_cipher");
  app->platform.Update(2);
  int steps = 0;
  // The first step is counted but not looked at. If the game went on while the room was still
  // being loaded, more than two steps would pass before it is seen.
  EXPECT_TRUE(Shows([&] { return ++steps > 1 && IsDrawn("rm_agency", "rm_agency"); }));
  EXPECT_EQ(steps, 2) << "the first comes before the window draws";
}

TEST_F(WindowTest, ShowsFilmsRoomsAndZones) {
  const SDL_Color letters{242, 232, 209, 255};
  Start("level1");
  scene().LetDecorationsMove(false);  // a camera that stands still shows each shot as it is drawn
  // One of its first shots: on a busy machine the very first may be drawn too late.
  EXPECT_TRUE(Shows([&] {
    const auto is_drawn = [&](const char* shot) { return IsDrawn("vid_agency_intro", shot); };
    // Letters and shot must be there in the same step, not one after the other.
    return HasLetters(letters, {212, 700, 600, 50}) &&
           std::ranges::any_of(std::array{"film_intro_1", "film_intro_2", "film_intro_3"}, is_drawn);
  }));
  Start("level1", "use_cipher");
  EXPECT_TRUE(Shows([&] { return IsDrawn("rm_agency", "rm_agency"); }));
  Start("level1", "use_cipher");
  Get<Travel>().GotoSubRoom("zz_desktop");
  EXPECT_TRUE(Shows([&] { return IsDrawn("zz_desktop", "zz_desktop"); }));
  for (const std::string& line : log) EXPECT_EQ(line.find("no picture"), line.npos) << line;
}

// Without a drawing of its own, the light on a place falls on what stands there, and shows no frame.
TEST_F(WindowTest, WhatLacksSomethingShinesInItsOwnShape) {
  Start("level1", "use_cipher");
  app->platform.Update(2);
  Object& glow = scene()["anm_agency_address_hh"];
  ASSERT_EQ(glow.look, "glow");
  const player::Surface screen(SDL_CreateRGBSurfaceWithFormat(0, 1366, 768, 32, SDL_PIXELFORMAT_ARGB8888));
  const player::Renderer renderer(SDL_CreateSoftwareRenderer(screen.get()));
  player::Drawer drawer;
  player::Painter painter(renderer.get(), app->platform, drawer);
  const auto draw = [&](int frame) {
    // Frame 0 stands for the light at rest; any other frame is shown as playing.
    glow.alp = 1, glow.playing = frame > 0, glow.frame = frame;
    // Pictures are loaded while this goes on, so it draws again until nothing is missing.
    for (painter.Draw(); !painter.IsComplete(); painter.Draw()) SDL_Delay(2);
    SDL_RenderFlush(renderer.get());
    std::vector<int> light;
    const Rect area = scene().PictureRect(glow);
    const player::View view({1366, 768}, app->platform.VisibleField());
    // Both calls walk over the same points in the same order, so the two lists can be compared by
    // index.
    for (double y = area.y; y < area.y + area.h; ++y)
      for (double x = area.x; x < area.x + area.w; ++x) {
        const SDL_Color colour = ColourOf(*screen, view.Field().Map(scene().FieldMatrix(glow).Map({x, y})));
        light.push_back(colour.r + colour.g + colour.b);
      }
    return light;
  };
  // The resting light is drawn first, then the one halfway through its frames.
  const std::vector<int> before = draw(0), shining = draw(int(glow.length * frames_per_second / 2));
  // At most twice as bright, but for a breath of light: so no shape comes that wasn't there.
  constexpr int breath = 220;
  int gained = 0, drawn_anew = 0;
  for (size_t i = 0; i < before.size(); ++i) {
    // A point with a sum of 100 has gained from 131 on, and counts as drawn anew above 2 * 100 +
    // 220 = 420. A black one may reach 220.
    gained += shining[i] > 1.3 * before[i];
    drawn_anew += shining[i] > 2 * before[i] + breath;
  }
  EXPECT_GT(gained, int(before.size()) / 2);
  EXPECT_EQ(drawn_anew, 0);
}

// Only what has changed is drawn anew: the rest must be as if all had been.
TEST_F(WindowTest, PiecesMakeTheWholePicture) {
  // At 0.8 the screen is 1092 by 614, so edges of pieces no longer fall on whole pixels by
  // themselves.
  for (const double size : {1.0, 0.8}) {
    Start("level1", "use_cipher");
    app->platform.Update(2);
    const player::Surface screen(
        SDL_CreateRGBSurfaceWithFormat(0, int(1366 * size), int(768 * size), 32, SDL_PIXELFORMAT_RGB888));
    const player::Renderer renderer(SDL_CreateSoftwareRenderer(screen.get()));
    player::Drawer drawer;
    player::Painter painter(renderer.get(), app->platform, drawer);
    // The picture has to be complete first; the pieces are then measured against a whole one.
    for (painter.Draw(); !painter.IsComplete(); painter.Draw()) SDL_Delay(2);
    int pieces = 0;
    for (int i = 0; i < 200; ++i) {
      // A zoom in the middle of the run brings large changes besides the small ones under the
      // moving pointer.
      if (i == 60) Get<Travel>().GotoSubRoom("zz_desktop");
      app->platform.input().Move({double(300 + 2 * i), 400});
      app->platform.Update(1.0 / 30);
      painter.Arrange();
      for (const SDL_Rect& piece : painter.Changed()) painter.Repeat(piece);
      pieces += int(painter.Changed().size());
      SDL_RenderFlush(renderer.get());
      // A copy, because the whole picture is drawn next on the same surface. The two must then
      // agree in every byte.
      const std::vector<Uint8> shown((Uint8*)screen->pixels,
                                     (Uint8*)screen->pixels + screen->h * screen->pitch);
      painter.Repeat();
      SDL_RenderFlush(renderer.get());
      ASSERT_EQ(std::memcmp(shown.data(), screen->pixels, shown.size()), 0) << i;
    }
    // Without changes the comparison would hold for nothing at all.
    EXPECT_GT(pieces, 100);
  }
}

TEST_F(WindowTest, AKeyThatIsHeldCountsOnceUnlessItErases) {
  Start("level1", "use_cipher");
  std::map<std::string, int> heard;
  const auto count = [&](const char* message, const std::string& what) {
    return app->platform.messages.Subscribe(message,
                                            [&heard, what](const Record&, Record&) { ++heard[what]; });
  };
  const auto escape = count("Event_Android_BackPressed", "escape");
  Object& entry = scene().Create(Kind::entry, "ted_name");
  entry.text = "Zoe and Ann";
  entry.event_enter = [&] { ++heard["enter"]; };
  scene().Attach("ted_name", "zt_root");
  app->platform.input().SetFocus("ted_name");
  // The keys are pushed at the first step alone; later steps wait until something has been heard.
  // The flag lives in the closure, which is why it is mutable.
  EXPECT_TRUE(Shows([&, is_pressed = false]() mutable {
    if (std::exchange(is_pressed, true)) return !heard.empty();
    for (const SDL_Keycode key : {SDLK_ESCAPE, SDLK_BACKSPACE, SDLK_RETURN})
      for (const int repeated : {0, 1, 1}) {
        SDL_Event event{.key = {.type = SDL_KEYDOWN, .repeat = Uint8(repeated), .keysym = {.sym = key}}};
        SDL_PushEvent(&event);
        // SDL copies an event when it is pushed, so this one can be changed and used again. Return
        // with Alt must not count as enter.
        event.key.keysym.mod = KMOD_ALT;
        if (key == SDLK_RETURN) SDL_PushEvent(&event);
      }
    return false;
  }));
  EXPECT_EQ(heard, (std::map<std::string, int>{{"enter", 1}, {"escape", 1}}));
  // Backspace is the key whose repeats count: three of them take away "Ann".
  EXPECT_EQ(scene()["ted_name"].text, "Zoe and ");
}

TEST_F(WindowTest, WhatIsHeldIsLetGoWhenAnotherWindowIsChosen) {
  Start("level1", "use_cipher");
  Input& input = app->platform.input();
  const Point desk = MiddleOf("gzz_agency_desktop");
  input.Press(desk);
  // If nothing were held, the check below would be true from the start.
  ASSERT_NE(input.Pressed(), "");
  EXPECT_TRUE(Shows([&] {
    SDL_Event event{.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}};
    SDL_PushEvent(&event);
    return input.Pressed().empty();
  }));
}

TEST_F(WindowTest, FitsOnTheScreenAndStaysAsItWasMade) {
  Start("level1", "use_cipher");
  EXPECT_TRUE(Shows([&] {
    SDL_Window* window = SDL_GetWindowFromID(1);
    const auto size = [&] {
      int w, h;
      SDL_GetWindowSize(window, &w, &h);
      return std::pair(w, h);
    };
    SDL_Rect screen;
    SDL_GetDisplayUsableBounds(0, &screen);
    EXPECT_LT(size().first, screen.w);
    EXPECT_LT(size().second, screen.h);
    // A size chosen by hand has to outlast a call that sets the mode to a window again.
    SDL_SetWindowSize(window, 700, 500);
    app->platform.SetScreenMode(false, false);
    EXPECT_EQ(size(), std::pair(700, 500));
    return true;
  }));
}

TEST_F(WindowTest, ThePictureFollowsAtOnceWhileItsEdgeIsPulled) {
  Start("level1", "use_cipher");
  const player::Surface screen(SDL_CreateRGBSurfaceWithFormat(0, 1366, 768, 32, SDL_PIXELFORMAT_RGB888));
  const player::Renderer renderer(SDL_CreateSoftwareRenderer(screen.get()));
  player::Drawer drawer;
  player::Painter painter(renderer.get(), app->platform, drawer);
  for (painter.Draw(); !painter.IsComplete(); painter.Draw()) SDL_Delay(2);
  const player::Texture smaller(
      SDL_CreateTexture(renderer.get(), SDL_PIXELFORMAT_RGB888, SDL_TEXTUREACCESS_TARGET, 700, 400));
  // With a target set, the renderer reports the target's size, so the painter meets a new size as
  // it would in a window that is being pulled.
  SDL_SetRenderTarget(renderer.get(), smaller.get());
  painter.Draw();
  EXPECT_FALSE(painter.IsComplete()) << "the room is still being loaded for the new size";
  EXPECT_FALSE(painter.IsLoading()) << "the game would stand still, and show the old size";
}

TEST_F(WindowTest, ARestingPointerIsOnWhatANewSizeBringsBelowIt) {
  Start("level1", "use_cipher");
  EXPECT_TRUE(Shows([&] {
    SDL_Window* window = SDL_GetWindowFromID(1);
    const Input& input = app->platform.input();
    // First the pointer is put at 350,200; once the game knows of it, the window becomes 700 by
    // 400, of which that is the middle. The pointer doesn't move, yet must then be at 512,384 of
    // the field.
    if (input.IsPresent()) {
      SDL_SetWindowSize(window, 700, 400);
    } else {
      SDL_SetWindowPosition(window, 0, 0);
      SDL_WarpMouseInWindow(window, 350, 200);
    }
    return std::hypot(input.Position().x - 512, input.Position().y - 384) < 1;
  }));
}
