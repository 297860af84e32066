/*
 * Makes an object for a name that the scene doesn't have yet, and leaves alone what exists. Need
 * takes the size from the look, ParentOf finds the parent from the parts of the name, and
 * FreePlace looks for the first free cell of that parent's grid. Parents have to be made before
 * what lies in them, since only existing ones are found.
 */
#include "content/placeholders.h"

#include <map>

namespace {

// Where placeholders stand in a parent: side by side, row under row.
struct Grid {
  Point first, pitch;
  int columns, rows;
};

const Grid room_grid{{142, 220}, {246, 180}, 4, 3};
const Grid zone_grid{{-255, -110}, {170, 100}, 4, 4};
const Grid gate_grid{{-78, -46}, {52, 30}, 4, 4};

const std::map<std::string, Size> usual_sizes = {
    {"room", {1366, 768}}, {"zone", {740, 500}}, {"gate", {220, 150}}, {"card", {140, 64}},
    {"small", {40, 22}},   {"place", {150, 84}}, {"note", {110, 76}},  {"sheet", {460, 420}},
    {"clip", {150, 84}},   {"open", {44, 24}},   {"shut", {80, 50}},   {"tag", {110, 60}},
    {"light", {56, 56}}};

}  // namespace

// Goes by the name's second part, then its third. In the room "attic", "spr_box_lid" lies in
// "zz_box" if that exists, or else in "deploy_inv_box"; "spr_attic_box_lid" lies in the gate to
// "zz_box". What fits nowhere lies in the place itself.
std::string Placeholders::ParentOf(const std::string& name) const {
  const std::string rest = GetObjectName(name), prefix = GetObjectPrefix(name);
  if (name == place_ || prefix == "zz" || prefix == "deploy") return "";
  const bool is_gate = prefix == "gzz" || prefix == "grm" || prefix == "gho" || prefix == "gmg";
  if (is_gate) return "obj_" + room_ + "_gates";
  const std::string place = GetObjectPrefix(rest);
  for (const std::string view : {"zz_", "deploy_inv_"})
    if (scene_.Exists(view + place)) return view + place;
  const std::string gate = GateTo("rm_" + room_, "zz_" + GetObjectPrefix(GetObjectName(rest)));
  return scene_.Exists(gate) ? gate : place_;
}

bool Placeholders::IsFree(const std::string& parent, const Rect& area) const {
  for (const std::string& child : scene_.Children(parent)) {
    const Object& other = *scene_.Find(child);
    // Positions are centres, so twice their distance is compared with the sum of both sizes. Two
    // things 150 wide and 170 apart are free of each other, as 340 is at least 300; touching edges
    // count as free.
    const bool apart = std::abs(other.pos_x - area.x) * 2 >= other.draw_width + area.w ||
                       std::abs(other.pos_y - area.y) * 2 >= other.draw_height + area.h;
    if (!apart && other.look != "sheet") return false;
  }
  return true;
}

Point Placeholders::FreePlace(const std::string& parent, Size size) const {
  const std::string prefix = GetObjectPrefix(parent);
  const Grid& grid = prefix == "zz" || prefix == "deploy" ? zone_grid
                     : prefix == "gzz"                    ? gate_grid
                                                          : room_grid;
  // Gates and loose things share the room's wall.
  const std::string gates = "obj_" + room_ + "_gates";
  const bool in_room = parent == place_ || parent == gates;
  // Row by row: in the room's grid of four columns, cell 4 begins the second row, at 142 and 220 +
  // 180 = 400.
  for (int i = 0; i < grid.columns * grid.rows; ++i) {
    const Point place{grid.first.x + grid.pitch.x * (i % grid.columns),
                      grid.first.y + grid.pitch.y * (i / grid.columns)};
    const Rect area{place.x, place.y, size.w, size.h};
    if (in_room ? IsFree(place_, area) && IsFree(gates, area) : IsFree(parent, area)) return place;
  }
  // With every cell taken, things pile up on the first one.
  return grid.first;
}

void Placeholders::Need(Kind kind, const std::string& name, const std::string& look, const std::string& title,
                        const std::string& beside) {
  if (name.empty() || scene_.Exists(name)) return;
  const auto usual = usual_sizes.find(look);
  Size size = usual == usual_sizes.end() ? Size() : usual->second;
  std::string parent = ParentOf(name);
  Point place;
  // A neighbour outweighs the look and the name: its parent, position and size are taken, and no
  // free cell is sought.
  if (const Object* neighbour = scene_.Find(beside)) {
    parent = scene_.Parent(beside);
    place = {neighbour->pos_x, neighbour->pos_y};
    size = {neighbour->draw_width, neighbour->draw_height};
  } else if (!parent.empty() && look != "sheet" && size.w > 0) {
    place = FreePlace(parent, size);
  }
  // Keeps the first place that made the name, should it be made again.
  scene_.made_by.try_emplace(name, place_);
  Object& object = scene_.Create(kind, name);
  object.look = look;
  object.title = title;
  object.pos_x = place.x;
  object.pos_y = place.y;
  object.draw_width = size.w;
  object.draw_height = size.h;
  if (look == "room") {
    object.drawoff_x = 512;
    object.drawoff_y = 384;
  }
  if (look == "sheet") object.pos_z = 50;
  scene_.Attach(name, parent);
}
