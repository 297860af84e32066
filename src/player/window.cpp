#include "player/window.h"

#include <malloc.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <iostream>
#include <limits>

#include "player/painter.h"
#include "player/pointer.h"
#include "player/sound_player.h"
#include "player/zoom.h"

namespace player {
namespace {

constexpr char game_name[] = "The Agency";  // also before there are texts
constexpr double longest_update = 0.25;     // after a stall the game goes on from where it stood

struct Video {
  const bool ready = SDL_Init(SDL_INIT_VIDEO) == 0 && IsSeen();
  ~Video() { SDL_QuitSubSystem(SDL_INIT_VIDEO); }

  // Without a display SDL goes on with a driver that nobody sees, unless that was asked for.
  static bool IsSeen() {
    if (SDL_getenv("SDL_VIDEODRIVER") || std::string(SDL_GetCurrentVideoDriver()) != "offscreen") return true;
    SDL_SetError("there is no display");
    return false;
  }
};

struct CloseWindow {
  void operator()(SDL_Window* window) const { SDL_DestroyWindow(window); }
};

class Window {
 public:
  explicit Window(Platform& platform);
  ~Window();
  bool IsOpen() const { return renderer_ != nullptr; }
  bool IsManaged() const;
  void Play(double until);

 private:
  void ShowIcon();
  bool ApplyScreenMode();
  void Handle(const SDL_Event& event);
  void HandleWindow(const SDL_WindowEvent& event);
  void HandleButton(const SDL_MouseButtonEvent& button);
  void HandleKey(const SDL_Keysym& pressed);
  bool IsSeen() const;
  bool IsWithin(const SDL_Rect& screen) const;
  void FollowDesktop();
  View InWindow() const;
  Point FieldPoint(int x, int y) const { return InWindow().ToField({double(x), double(y)}); }
  void FindPointer();
  void Draw();
  bool HasScene();
  void DrawAll();
  void DrawChanges();
  void ApplyGamma(const SDL_Rect* piece);

  Platform& platform_;
  const std::unique_ptr<SDL_Window, CloseWindow> window_;
  const Renderer renderer_;
  Drawer drawer_;
  Painter painter_;
  SoundPlayer sounds_;
  Pointer pointer_;
  Zoom zoom_;
  Uint32 looked_at_ = 0;  // the desktop, in milliseconds
  SDL_Rect screen_;       // that the window lies on, without the desktop's own bars
  bool has_icon_ = false;
  bool is_ended_ = false;     // full screen, unless the desktop still takes its time over it
  bool is_repeated_ = false;  // the key that is held was meant once
  bool is_exposed_ = true;    // a picture that has not changed must be drawn, too
  bool is_waiting_ = false;   // for pictures
  double gamma_ = 1;
  Uint32 waits_since_ = 0;  // milliseconds
  int missing_most_ = 0;    // pictures that were still to be drawn since then
};

// As Windows numbers the keys; 0 for one that developers don't use.
int KeyNumber(const SDL_Keysym& key) {
  constexpr std::pair<int, int> others[] = {
      {SDLK_TAB, 9},    {SDLK_LSHIFT, 16},  {SDLK_SPACE, 32},     {SDLK_PAGEUP, 33}, {SDLK_PAGEDOWN, 34},
      {SDLK_END, 35},   {SDLK_HOME, 36},    {SDLK_DELETE, 46},    {SDLK_PAUSE, 123}, {SDLK_KP_PLUS, 107},
      {SDLK_PLUS, 107}, {SDLK_EQUALS, 107}, {SDLK_KP_MINUS, 109}, {SDLK_MINUS, 109}, {SDLK_NUMLOCKCLEAR, 144},
      {SDLK_KP_2, 98},  {SDLK_KP_3, 99},    {SDLK_KP_4, 100},     {SDLK_KP_6, 102},  {SDLK_KP_8, 104},
      {SDLK_KP_9, 105}};
  if (key.scancode == SDL_SCANCODE_GRAVE) return 192;  // above Tab, whatever letter it has
  if (key.sym >= SDLK_F1 && key.sym <= SDLK_F12) return int(key.sym - SDLK_F1) + 112;
  if (key.sym >= SDLK_a && key.sym <= SDLK_z) return int(key.sym - SDLK_a) + 'A';
  if (key.sym >= SDLK_1 && key.sym <= SDLK_9) return int(key.sym - SDLK_1) + '1';
  const auto found = std::ranges::find(others, int(key.sym), &std::pair<int, int>::first);
  return found == std::end(others) ? 0 : found->second;
}

// Whoever holds a key means it once. Only what erases, moves or sizes by small steps goes on: Backspace, the
// number pad, plus and minus.
bool GoesOn(const SDL_Keysym& key) {
  const int number = KeyNumber(key);
  return key.sym == SDLK_BACKSPACE || (number >= 98 && number <= 109);
}

SDL_Rect ScreenOf(SDL_Window* window) {
  SDL_Rect screen{0, 0, 1366, 768};
  SDL_GetDisplayUsableBounds(window ? std::max(0, SDL_GetWindowDisplayIndex(window)) : 0, &screen);
  return screen;
}

// As large as the screen leaves room for, with a title bar and borders.
SDL_Rect PlaceOn(const SDL_Rect& screen) {
  constexpr double title_bar = 48, borders = 16;
  const double scale = std::min((screen.w - borders) / 1366, (screen.h - title_bar) / 768);
  const int width = int(1366 * scale), height = int(768 * scale);
  const int x = screen.x + (screen.w - width) / 2;
  const int y = screen.y + int(screen.h - height - title_bar / 2) / 2;  // few title bars need all that room
  return {x, y, width, height};
}

// A desktop may give it any other size, and the picture follows that. It is asked for a second one only when
// the screen has become too small.
SDL_Window* OpenWindow() {
  const SDL_Rect place = PlaceOn(ScreenOf(nullptr));
  return SDL_CreateWindow("", place.x, place.y, place.w, place.h,
                          SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
}

// Without a graphics card the processor draws by itself: several times faster than when it has to play the
// card's part, and in a third of the memory. Not every desktop takes what it has drawn.
SDL_Renderer* OpenRenderer(SDL_Window* window) {
  const bool has_card = std::filesystem::exists("/dev/dri");
  if (!has_card) SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  SDL_Renderer* wanted =
      SDL_CreateRenderer(window, -1, has_card ? SDL_RENDERER_PRESENTVSYNC : SDL_RENDERER_SOFTWARE);
  return wanted ? wanted : SDL_CreateRenderer(window, -1, 0);
}

Window::Window(Platform& platform)
    : platform_(platform),
      window_(OpenWindow()),
      renderer_(OpenRenderer(window_.get())),
      painter_(renderer_.get(), platform, drawer_),
      sounds_([&platform](const std::string& line) { platform.Log(line); },
              [&platform] { platform.messages.Send("Event_Sound_NoDevice"); }),
      pointer_(drawer_),
      zoom_(platform),
      screen_(ScreenOf(window_.get())) {
  if (!IsOpen()) return;
  drawer_.Start(true);
  ShowIcon();
  platform_.apply_screen_mode = [this] { return ApplyScreenMode(); };
  platform_.open_link = [](const std::string& link) { return SDL_OpenURL(link.c_str()) == 0; };
  const auto keep_awake = [](bool awake) { awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); };
  platform_.phone.keep_awake = keep_awake;
  keep_awake(!platform_.phone.IsReal());  // a phone has to spare its battery
  platform_.sounds.SetOutput(&sounds_);
  platform_.files.WriteBeside(true);  // nobody waits for the disk
}

Window::~Window() {
  SDL_HideWindow(window_.get());  // the sound system may keep the rest waiting
  platform_.apply_screen_mode = nullptr;
  platform_.open_link = nullptr;
  platform_.phone.keep_awake = nullptr;
  platform_.sounds.SetOutput(nullptr);
  platform_.files.WriteBeside(false);
}

// At the first start it is still to be drawn.
void Window::ShowIcon() {
  const char* const picture = "assets/interface/agency";
  if (has_icon_ || IsToCome(picture, drawer_)) return;
  has_icon_ = true;
  if (const Surface icon = LoadImage(picture, {}, 1).surface) SDL_SetWindowIcon(window_.get(), icon.get());
}

bool Window::ApplyScreenMode() {
  const bool full = platform_.settings["full_screen"] != 0;
  return SDL_SetWindowFullscreen(window_.get(), full ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0) == 0;
}

// By a desktop that can let it fill the screen, and give it back its size. That has put a title bar above it,
// a moment after it has opened.
bool Window::IsManaged() const {
  constexpr Uint32 longest = 300;
  if (SDL_GetCurrentVideoDriver() == std::string("wayland")) return true;
  int title_bar = 0;
  for (const Uint32 begun = SDL_GetTicks(); title_bar == 0 && SDL_GetTicks() - begun < longest;
       SDL_Delay(5)) {
    SDL_PumpEvents();
    if (SDL_GetWindowBordersSize(window_.get(), &title_bar, nullptr, nullptr, nullptr) != 0) return false;
  }
  return title_bar > 0;
}

bool Window::IsSeen() const {
  return (SDL_GetWindowFlags(window_.get()) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) == 0;
}

bool Window::IsWithin(const SDL_Rect& screen) const {
  SDL_Rect place, seen;
  SDL_GetWindowPosition(window_.get(), &place.x, &place.y);
  SDL_GetWindowSize(window_.get(), &place.w, &place.h);
  return SDL_IntersectRect(&place, &screen, &seen) && SDL_RectEquals(&place, &seen);
}

// A desktop tells in many ways, or in none, that it has ended full screen or that the screen is smaller now.
void Window::FollowDesktop() {
  const SDL_Rect screen = ScreenOf(window_.get());
  int w, h;
  SDL_GetWindowSize(window_.get(), &w, &h);
  const bool is_full = platform_.settings["full_screen"] != 0;
  const bool was_ended = std::exchange(is_ended_, is_full && (w < screen.w || h < screen.h));
  if (was_ended && is_ended_) platform_.SetScreenMode(false, platform_.settings["wide_screen"] != 0);
  if (is_full) return;
  const SDL_Rect before = std::exchange(screen_, screen);
  if ((screen.w >= before.w && screen.h >= before.h) || IsWithin(screen)) return;
  const SDL_Rect place = PlaceOn(screen);
  SDL_SetWindowSize(window_.get(), place.w, place.h);
  SDL_SetWindowPosition(window_.get(), place.x, place.y);
}

void Window::Play(double until) {
  using Clock = std::chrono::steady_clock;
  platform_.Update(step_time);  // the first step brings the texts
  SDL_SetWindowTitle(window_.get(), platform_.strings["window_title"].c_str());
  platform_.SetScreenMode(platform_.settings["full_screen"] != 0, platform_.settings["wide_screen"] != 0);
  Draw();
  double since_step = 0;
  for (auto last = Clock::now(); !platform_.HasQuit() && platform_.GameTime() < until;) {
    for (SDL_Event event; SDL_PollEvent(&event);) Handle(event);
    if (const Uint32 ticks = SDL_GetTicks(); ticks - looked_at_ > 500) {
      looked_at_ = ticks;
      FollowDesktop();
      ShowIcon();
    }
    const double drawn = platform_.GameTime();
    const auto now = Clock::now();
    const double passed =
        std::min(std::chrono::duration<double>(now - std::exchange(last, now)).count(), longest_update);
    if (!is_waiting_) platform_.Update(passed);
    const bool has_stepped = platform_.GameTime() != drawn;
    since_step = has_stepped ? 0 : since_step + passed;
    if (!IsSeen())
      SDL_Delay(10);
    else if (has_stepped || is_waiting_)
      Draw();
    else  // nearly until the next step
      SDL_Delay(Uint32(std::max(1.0, (step_time - since_step) * 1000 - 1)));
  }
}

// The game stands still until what the player is to see has been drawn and loaded: no thing lies there before
// its room, and no fade is over before it can be seen. If drawing takes long, he sees how far it is.
bool Window::HasScene() {
  constexpr Uint32 long_wait = 300;
  const bool has_changed = painter_.Arrange();
  const int missing = painter_.BeingDrawn();
  const bool has_waited = std::exchange(is_waiting_, missing > 0 || painter_.IsLoading());
  if (!is_waiting_) return true;
  is_exposed_ |= has_changed;  // it isn't drawn yet
  if (!has_waited) waits_since_ = SDL_GetTicks();
  missing_most_ = has_waited ? std::max(missing_most_, missing) : missing;
  SDL_Delay(missing > 0 ? 20 : 1);
  if (missing == 0 || SDL_GetTicks() - waits_since_ < long_wait) return false;
  painter_.ArrangeProgress(1 - double(missing) / missing_most_);
  return is_exposed_ = true;
}

void Window::Draw() {
  if (!HasScene()) return;
  is_exposed_ |= std::exchange(gamma_, platform_.settings["gamma"]) != platform_.settings["gamma"];
  if (std::exchange(is_exposed_, false) || (painter_.HasCard() && !painter_.Changed().empty()))
    DrawAll();
  else if (!painter_.Changed().empty())
    DrawChanges();
  pointer_.Show(platform_.cursor, platform_.settings["system_cursor"] != 0, InWindow().Scale());
  sounds_.Step();
}

void Window::DrawAll() {
  painter_.Repeat();
  ApplyGamma(nullptr);
  SDL_RenderPresent(renderer_.get());
}

// Without a graphics card each pixel takes its time, and the rest of the window is still there.
void Window::DrawChanges() {
  const std::vector<SDL_Rect>& changed = painter_.Changed();
  for (const SDL_Rect& piece : changed) {
    painter_.Repeat(piece);
    ApplyGamma(&piece);
  }
  SDL_RenderFlush(renderer_.get());
  if (SDL_UpdateWindowSurfaceRects(window_.get(), changed.data(), int(changed.size())) != 0) DrawAll();
}

// Multiplies what has been drawn.
void Window::ApplyGamma(const SDL_Rect* piece) {
  if (gamma_ == 1) return;
  const Uint8 more = Uint8(255 * std::max(0.0, gamma_ - 1)), less = Uint8(255 * std::max(0.0, 1 - gamma_));
  SDL_SetRenderDrawBlendMode(renderer_.get(), SDL_BLENDMODE_MUL);
  SDL_SetRenderDrawColor(renderer_.get(), more, more, more, less);
  SDL_RenderFillRect(renderer_.get(), piece);
}

// In the desktop's units, which may be several pixels large: the mouse and its picture are measured in them.
View Window::InWindow() const {
  int w, h;
  SDL_GetWindowSize(window_.get(), &w, &h);
  return {{double(w), double(h)}, platform_.VisibleField()};
}

// Where it rests on the screen, something else may have come below it.
void Window::FindPointer() {
  int x, y, left, top;
  SDL_GetGlobalMouseState(&x, &y);
  SDL_GetWindowPosition(window_.get(), &left, &top);
  if (platform_.input().IsPresent()) platform_.input().Move(FieldPoint(x - left, y - top));
}

void Window::Handle(const SDL_Event& event) {
  Input& input = platform_.input();
  switch (event.type) {
    case SDL_QUIT:
      platform_.Quit();
      break;
    case SDL_WINDOWEVENT:
      HandleWindow(event.window);
      break;
    case SDL_MOUSEMOTION: {
      const Point at = FieldPoint(event.motion.x, event.motion.y);
      if (!zoom_.Move(at)) input.Move(at);
      break;
    }
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.button == SDL_BUTTON_LEFT) HandleButton(event.button);
      break;
    case SDL_MOUSEWHEEL: {
      if (input.Wheel(event.wheel.y)) break;
      int x, y;
      SDL_GetMouseState(&x, &y);
      zoom_.Enlarge(std::pow(1.15, event.wheel.y), FieldPoint(x, y));
      break;
    }
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
      int w, h;
      SDL_GetWindowSize(window_.get(), &w, &h);
      const Point at = FieldPoint(int(event.tfinger.x * float(w)), int(event.tfinger.y * float(h)));
      zoom_.Finger(event.tfinger.fingerId,
                   event.type == SDL_FINGERUP ? std::optional<Point>() : std::optional(at));
      break;
    }
    case SDL_AUDIODEVICEREMOVED:
      if (event.adevice.which && !event.adevice.iscapture) sounds_.Connect();
      break;
    case SDL_TEXTINPUT:
      if (!is_repeated_) input.Type(event.text.text);
      break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      is_repeated_ = event.key.repeat && !GoesOn(event.key.keysym);
      if (event.type == SDL_KEYDOWN && !is_repeated_) HandleKey(event.key.keysym);
      break;
  }
}

void Window::HandleButton(const SDL_MouseButtonEvent& button) {
  Input& input = platform_.input();
  const Point at = FieldPoint(button.x, button.y);
  const bool is_finger = button.which == SDL_TOUCH_MOUSEID;
  if (button.type == SDL_MOUSEBUTTONDOWN) {
    if (!zoom_.Press(at, is_finger)) input.Press(at);
    return;
  }
  if (!zoom_.Release()) input.Release(at);
  if (is_finger) input.Lift();
}

void Window::HandleKey(const SDL_Keysym& pressed) {
  const SDL_Keycode key = pressed.sym;
  if (key == SDLK_BACKSPACE) platform_.input().Backspace();
  const bool has_alt = pressed.mod & KMOD_ALT;  // then it is the desktop's, or a developer's
  if ((key == SDLK_RETURN || key == SDLK_KP_ENTER) && !has_alt) platform_.input().Enter();
  if (key == SDLK_ESCAPE) platform_.messages.Send("Event_Android_BackPressed");
  if (!platform_.config.Flag("developer")) return;
  if (const int number = KeyNumber(pressed))
    platform_.messages.Send("Event_Level_CheatKeyPressed", {{"key", number}, {"alt", has_alt}});
}

void Window::HandleWindow(const SDL_WindowEvent& event) {
  switch (event.event) {
    case SDL_WINDOWEVENT_LEAVE:
      platform_.input().Leave();
      break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
      zoom_.CutOff();
      platform_.input().CutOff();
      platform_.messages.Send("Command_Pause_Show");
      break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      platform_.messages.Send("Command_Pause_Hide");
      break;
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      platform_.messages.Send("Command_Interface_UpdateTextures");
      FindPointer();
      [[fallthrough]];
    case SDL_WINDOWEVENT_EXPOSED:
      is_exposed_ = true;
      break;
  }
}

}  // namespace
}  // namespace player

void ShowFault(const std::string& fault) {
  std::cerr << fault << '\n';
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, player::game_name, fault.c_str(), nullptr);
}

bool PlayInWindow(Platform& platform, std::optional<double> seconds, bool is_for_player) {
  mallopt(M_MMAP_THRESHOLD, 256 * 1024);  // pictures that are shown no more leave no gaps behind
  SDL_SetHint(SDL_HINT_APP_NAME, player::game_name);
  // Who plays moves the mouse, and no film is as long as a screen saver waits.
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  const player::Video video;
  std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });  // a closed terminal quits like a closed window
  std::optional<player::Window> window;
  if (video.ready) window.emplace(platform);
  if (!window || !window->IsOpen()) {
    platform.Log(std::string("no window: ") + SDL_GetError(), LogLevel::error);
    return false;
  }
  if (is_for_player && platform.settings.IsFirstStart() && window->IsManaged())
    platform.settings.Set("full_screen", 1);
  window->Play(seconds ? platform.GameTime() + *seconds : std::numeric_limits<double>::infinity());
  return true;
}
