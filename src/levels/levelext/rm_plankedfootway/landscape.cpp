/*
 * Keeps a strip of three picture parts in step with a search: sketches, landmarks, arrows and the
 * hint's way. Only shown_ is stored here; Show works out the rest from it and the found set of
 * Searches, so it can run again after each change. Move changes shown_, calls Show and then slides
 * the strip.
 */
#include "levels/levelext/rm_plankedfootway/landscape.h"

#include <algorithm>
#include <array>

#include "interface/interface.h"
#include "rules/searches.h"
#include "shared/audio.h"

namespace {

constexpr char strip[] = "obj_mholandscape_back";

struct StripPart {
  double strip_at;
  std::array<const char*, 2> tasks;
};
// The index is the place along the strip: the left arrow goes one down, the right one up. Index 1
// rests at 0.
constexpr StripPart strip_parts[] = {
    {723, {"obj1", "obj5"}}, {0, {"obj3", "obj6"}}, {-697, {"obj2", "obj4"}}};

struct Arrow {
  const char* name;
  int by;
};
constexpr Arrow arrows[] = {{"spr_mholandscape_arrow_l", -1}, {"spr_mholandscape_arrow_r", 1}};

std::string Landmark(const std::string& task) { return "spr_spotlight4_" + task; }
std::string Sketch(const std::string& task) { return "spr_mholandscape_" + task; }
std::string LightOf(const Arrow& arrow) { return std::string(arrow.name) + "_add"; }

}  // namespace

void Landscape::Need() {
  for (const StripPart& part : strip_parts)
    for (const char* task : part.tasks) place_.props.Need(Kind::sprite, Sketch(task), "small");
  for (const Arrow& arrow : arrows) place_.props.Need(Kind::sprite, LightOf(arrow), "highlight");
}

bool Landscape::IsClear(int part) const {
  const std::set<std::string> found = place_.Get<Searches>().Found("spotlight4");
  return std::ranges::all_of(strip_parts[part].tasks,
                             [&](const char* task) { return found.contains(Landmark(task)); });
}

void Landscape::Show() {
  Scene& scene = place_.scene;
  const std::set<std::string> found = place_.Get<Searches>().Found("spotlight4");
  for (int part = 0; part < int(std::size(strip_parts)); ++part)
    for (const char* task : strip_parts[part].tasks) {
      const bool is_found = found.contains(Landmark(task));
      scene.Animate(Sketch(task), &Properties::alp, {{0.6, Ease::smooth, is_found ? 1.0 : 0.0}});
      if (!is_found) scene[Landmark(task)].input = part == shown_;
    }
  for (const Arrow& arrow : arrows) {
    place_.Get<Interface>().MakeButton({arrow.name, [this, by = arrow.by] { Move(by); }, LightOf(arrow)});
    // From part 1 both neighbours, 0 and 2, exist; from part 0 the left arrow would give -1 and is
    // switched off. Move checks no range itself and relies on this.
    const int next = shown_ + arrow.by;
    Object& pressed = scene[arrow.name];
    pressed.input = next >= 0 && next < int(std::size(strip_parts));
    pressed.alp = pressed.input ? 1 : 0.3;
  }
  PointOn();
}

// Where all is found, a hint leads on.
void Landscape::PointOn() {
  // Ends at the first part with something left, or at 3. With part 1 in sight and clear, an
  // unfinished part 0 gives the left arrow, otherwise it is the right one.
  int next = 0;
  while (next < int(std::size(strip_parts)) && IsClear(next)) ++next;
  std::vector<std::string> way;
  if (IsClear(shown_)) way = {arrows[next < shown_ ? 0 : 1].name};
  place_.Get<Searches>().PointAt(way);
}

void Landscape::Move(int by) {
  place_.Get<Audio>().PlayAudio("sfx", "aud_clk_arrow");
  shown_ += by;
  // shown_ has changed by now, so the new part's landmarks take input while the strip still
  // slides.
  Show();
  place_.scene.Animate(strip, &Properties::pos_x, {{1, Ease::smooth, strip_parts[shown_].strip_at}});
}
