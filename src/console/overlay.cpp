/*
 * Shows the frame rate and lights up what takes a press, over the running game, and lets a
 * developer choose and move an object. Show builds the overlay from the two switches; from then on
 * Tick renews its contents and arms the timer again, every 0.2 seconds. Choosing and moving need
 * no overlay and share only the name in chosen_. Walks through the scene skip whatever has
 * "cheater" in its name, so the console and the overlay never find themselves.
 */
#include "console/overlay.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "console/plate.h"

namespace {

constexpr char overlay[] = "cheater_overlay", rate[] = "txt_cheater_rate",
               overlay_timer[] = "tmr_cheater_overlay";
constexpr double overlay_tick = 0.2;

}  // namespace

void Overlay::Show() {
  Scene& scene = platform_.scene();
  scene.Delete(overlay);
  if (!is_rate_shown_ && !are_lights_shown_) return;
  Object& hub = scene.Create(Kind::plain, overlay);
  hub.pos_z = 1e4 - 1;  // below the console
  // The overlay lies over the game, so it must not take the presses meant for what is below.
  hub.input = false;
  scene.Attach(overlay, "zt_root");
  scene.Create(Kind::timer, overlay_timer);
  scene.Attach(overlay_timer, overlay);
  if (is_rate_shown_) PutPlate(game_, overlay, {.name = "rate", .area = {944, 0, 80, 26}});
  Tick();
}

void Overlay::Tick() {
  Scene& scene = platform_.scene();
  if (is_rate_shown_) scene[rate].text = FrameRate();
  // Old lights go before new ones are laid, since objects may have moved or vanished meanwhile.
  // The count ends at 0, so the names start at 1 again.
  for (; lights_ > 0; --lights_) scene.Delete("spr_cheater_light_" + std::to_string(lights_));
  if (are_lights_shown_) LightBelow(*scene.Find("zt_root"));
  scene.Arm(overlay_timer, overlay_tick, [this] { Tick(); });
}

std::string Overlay::FrameRate() {
  const auto now = std::chrono::steady_clock::now();
  const std::chrono::duration<double> passed = now - counted_;
  if (passed.count() > overlay_tick / 2) {  // else another display has just asked
    // The exchange stores the new count and gives back the old one: from 600 to 612 frames in 0.2
    // seconds makes 12 / 0.2 = 60.
    const long drawn = platform_.drawn.frames, frames = drawn - std::exchange(frames_, drawn);
    rate_ = std::lround(double(frames) / passed.count());
    counted_ = now;
  }
  return "fps: " + std::to_string(rate_);
}

void Overlay::LightBelow(const Object& object) {
  Scene& scene = platform_.scene();
  // This ends the whole branch: children of an object that is inactive or takes no input are not
  // lit either.
  if (!object.input || !object.active || object.name.find("cheater") != std::string::npos) return;
  const std::optional<Rect> area = scene.PressRect(object);
  if (area && (object.event_mdown || object.drag)) {
    const Matrix matrix = scene.FieldMatrix(object);
    // Middle and corner are mapped into the field, and twice their distance is the size. An object
    // of 40 by 20, drawn at double scale, has its corner 40 and 20 away and gets a light of 80 by
    // 40. A mirrored or turned object may have that corner on the other side, hence the absolute
    // values.
    const Point middle = matrix.Map({area->x + area->w / 2, area->y + area->h / 2}),
                corner = matrix.Map({area->x + area->w, area->y + area->h});
    Object& light = scene.Create(Kind::sprite, "spr_cheater_light_" + std::to_string(++lights_));
    light.look = "white";
    light.color_b = 0.2;
    light.alp = 0.25;
    light.pos_x = middle.x;
    light.pos_y = middle.y;
    light.draw_width = 2 * std::abs(corner.x - middle.x);
    light.draw_height = 2 * std::abs(corner.y - middle.y);
    scene.Attach(light.name, overlay);
  }
  for (const std::string& child : scene.Children(object.name)) LightBelow(scene[child]);
}

// --- The object that is moved

void Overlay::FindAt(Point at, const Object& object, std::vector<std::string>& found) const {
  const Scene& scene = platform_.scene();
  if (!object.visible || object.alp <= 0 || object.name.find("cheater") != std::string::npos) return;
  const std::vector<Object*>& children = scene.InOrder(object);
  // Goes from the last child to the first and adds the object itself after them, so that what lies
  // on top comes first in found.
  for (auto child = children.rbegin(); child != children.rend(); ++child) FindAt(at, **child, found);
  const bool is_picture = object.kind == Kind::sprite || object.kind == Kind::text;
  // The point is brought into the object's own space, so its turn and scale need no care here.
  if (is_picture && scene.PictureRect(object).Contains(scene.FieldMatrix(object).Unmap(at)))
    found.push_back(object.name);
}

std::string Overlay::ChooseObject() {
  std::vector<std::string> found;
  FindAt(platform_.input().Position(), *platform_.scene().Find("zt_root"), found);
  if (found.empty()) return "Nothing is seen there";
  const auto chosen = std::ranges::find(found, chosen_);
  // Goes round: with a, b and c under the pointer, b is followed by c and c by a. If the former
  // choice isn't among them, it begins with the topmost.
  chosen_ = chosen == found.end() || chosen + 1 == found.end() ? found.front() : chosen[1];
  return WhereIsObject();
}

std::string Overlay::WhereIsObject() const {
  const Object* object = platform_.scene().Find(chosen_);
  if (!object) return "Error: no such object <" + chosen_ + "> press Z again";
  std::ostringstream text;
  text << chosen_ << " @ " << platform_.scene().Parent(chosen_) << " pos_x:" << object->pos_x
       << " pos_y:" << object->pos_y << " ang:" << std::round(object->ang * 100) / 100;
  return text.str();
}

bool Overlay::MoveObject(int key) {
  constexpr struct {
    int key;
    double Properties::* property;
    double step;
  } steps[] = {{105, &Properties::ang, -0.01}, {99, &Properties::ang, 0.01},  {104, &Properties::pos_y, -1},
               {98, &Properties::pos_y, 1},    {100, &Properties::pos_x, -1}, {102, &Properties::pos_x, 1}};
  const auto step = std::ranges::find(steps, key, [](const auto& each) { return each.key; });
  if (step == std::end(steps)) return false;
  // Key 102 adds 1 to pos_x, or 10 with large steps; key 99 adds 0.01 to the angle, or 0.1.
  platform_.scene()[chosen_].*(step->property) += step->step * (are_steps_large_ ? 10 : 1);
  return true;
}
