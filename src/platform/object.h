// What a scene is made of: named objects with plain fields that the game writes and the engine reads.
#pragma once

#include <array>
#include <concepts>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "platform/geometry.h"

using Action = std::function<void()>;

// What a handler is told: the name of the object it was called for.
struct Event {
  std::string sender;
  int turned = 0;           // the wheel: up is positive
  bool is_by_hand = false;  // a drop: the player himself has let it go
};

// A reaction to the pointer. Takes any callable, with or without the event.
class Handler {
 public:
  Handler() = default;
  Handler(Action action) {  // an empty action makes an empty handler
    if (action) call_ = [action = std::move(action)](const Event&) { action(); };
  }
  template <std::invocable F>
    requires(!std::same_as<std::remove_cvref_t<F>, Action>)
  Handler(F f) : call_([f = std::move(f)](const Event&) mutable { f(); }) {}
  template <std::invocable<const Event&> F>
    requires(!std::same_as<std::remove_cvref_t<F>, Handler>)
  Handler(F f) : call_(std::move(f)) {}

  explicit operator bool() const { return bool(call_); }
  void operator()(const Event& event) const {
    if (call_) call_(event);
  }

 private:
  std::function<void(const Event&)> call_;
};

enum class Kind { plain, sprite, text, entry, clip, video, timer, particles, grid };

struct Colour {
  double r = 1, g = 1, b = 1;
};

// All that can be copied from one object to another. Lengths are field units, angles radians,
// opacities and colours 0..1.
struct Properties {
  Kind kind = Kind::plain;

  double pos_x = 0, pos_y = 0;
  double pos_z = 0;  // order among siblings, higher is nearer; below 0 it lies behind its parent's picture
  double scale_x = 1, scale_y = 1;
  double ang = 0;  // counter-clockwise as seen
  double alp = 1;
  double color_r = 1, color_g = 1, color_b = 1;
  bool visible = true;
  bool active = true;   // off: no time passes below, no input arrives
  bool paused = false;  // stands still as if it were not active, for the level pause
  bool input = false;

  std::string res;    // picture, clip, font ...: a path below the game folder, without its file ending
  std::string look;   // how the object is drawn while it has no picture
  std::string title;  // the text id written on such a drawing
  int blendmode = 0;  // 2: added to what lies below
  double drawoff_x = 0, drawoff_y = 0;     // moves the picture, not the position
  double draw_width = 0, draw_height = 0;  // of the picture, without the object's own scale

  std::optional<Rect> inputrect;  // press area around the origin; without it the drawn picture
  std::vector<Point> inputshape;  // the outline of that area, where it is no rectangle
  bool is_cover = false;          // hands on what it takes: a press there is meant for what lies below
  std::optional<Rect> crop;       // clips the drawing and input of everything below
  bool drag = false;              // a press and a few units of movement start a drag
  bool clings = false;            // a press alone starts a drag, and the next one ends it
  bool takes_nothing = false;     // what clings is not laid down there: that press is meant for it

  std::string text;  // an id of the string tables, or the text itself with `disprawtext`
  std::array<std::string, 5> param;
  bool disprawtext = false;
  double fontsize = 20;
  double maxwidth = 0;        // wraps there; 0: never
  int align = 1, valign = 1;  // which point of the text stands on the origin: 0 left or top, 1 middle, 2
  Colour font;
  double outline = 0;
  Colour edge{0, 0, 0};  // of the outline
  bool shadow = false;
  Colour shade{0, 0, 0};  // of the shadow
  Point shadow_at{0, 0};  // how far it falls; 0: as the letters' size asks
  int maxlength = 0;      // of a text entry, in letters; 0: any
  Handler event_enter;    // the Enter key in a text entry
  bool marked = false;    // the text of an entry: what is typed next replaces it

  std::string animfunc;  // the clip to play, of those that the file holds
  int frame = 0;
  bool playing = false;
  bool once = false;  // ends on the last frame instead of beginning again
  double length = 0;  // of a clip or video, in seconds
  double time = 0;    // left on a timer; passed on a stopwatch
  bool stopwatch = false;
  Action end_trigger;

  std::vector<Point> vertices;  // of a grid, row by row from the top left
  std::string outline_of;       // particles are drawn only within this object's outline

  Handler event_mdown, event_mup, event_menter, event_mleave, event_mwheel;
  Handler event_dragstart, event_drag, event_drop;
};

struct Object : Properties {
  explicit Object(std::string name) : name(std::move(name)) {}
  Object(const Object&) = delete;

  const std::string name;

  // Kept by the scene.
  Object* parent = nullptr;
  std::vector<Object*> children;    // in drawing order
  long age = 0;                     // attached later, higher
  std::optional<Point> carried_at;  // the field point where a drag or flight shows the object's origin
  Point carried_from;               // its own position when that began; one written since counts instead
  std::vector<Point> trail;         // of particles: where on the field they were in each step of late
  bool touched = false;             // may have changed since the last step
  bool deleted = false;

  // Seen, pressed, and with time passing below it; or nothing of that.
  void SetThere(bool is_there) { visible = active = input = is_there; }

  void CarryTo(Point at) {
    carried_at = at;
    carried_from = {pos_x, pos_y};
  }
  bool IsCarried() const { return carried_at && carried_from == Point{pos_x, pos_y}; }
};

// One property or a group that moves together; a member pointer does for a single one.
struct Property {
  Property(double Properties::* field) : fields{field}, count(1) {}
  Property(std::initializer_list<double Properties::*> group) {
    for (auto field : group) fields[count++] = field;
  }

  bool Shares(const Property& other) const {
    for (int i = 0; i < count; ++i)
      for (int k = 0; k < other.count; ++k)
        if (fields[i] == other.fields[k]) return true;
    return false;
  }

  std::array<double Properties::*, 3> fields{};
  int count = 0;
};

inline const Property pos_xy{&Properties::pos_x, &Properties::pos_y};
inline const Property scale_xy{&Properties::scale_x, &Properties::scale_y};
inline const Property color_rgb{&Properties::color_r, &Properties::color_g, &Properties::color_b};

enum class Ease { linear, accelerate, decelerate, smooth };

// A value, or a group's values, at a time; the ease shapes the stretch that ends here.
struct Key {
  Key(double time, Ease ease, double first, double second = 0, double third = 0)
      : time(time), ease(ease), values{first, second, third} {}

  double time;
  Ease ease;
  std::array<double, 3> values;
};
