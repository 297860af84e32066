/*
 * Makes the objects that a room's records name and the scene lacks. Need leaves an existing object
 * alone; for a new one it finds the parent from the name, then a place from the neighbour or from
 * the parent's grid, and a size from the look. The counts in placed_ move each grid on, so places
 * depend on the order of the calls.
 */
#include "levels/common/placeholders.h"

#include "shared/names.h"

namespace {

// Where placeholders stand in a parent: side by side, row under row.
struct Grid {
  Point first, pitch;
  int columns;
};

const Grid room_grid{{212, 260}, {300, 220}, 3};
const Grid zone_grid{{-255, -110}, {170, 120}, 4};
const Grid gate_grid{{-84, -50}, {56, 36}, 4};

const std::map<std::string, Size> sizes = {{"room", {1366, 768}}, {"zone", {740, 500}},  {"gate", {270, 190}},
                                           {"card", {140, 64}},   {"small", {40, 24}},   {"place", {150, 90}},
                                           {"note", {120, 84}},   {"sheet", {460, 420}}, {"open", {48, 30}},
                                           {"shut", {48, 30}}};

}  // namespace

std::string Placeholders::ParentOf(const std::string& name) const {
  const std::string rest = GetObjectName(name), prefix = GetObjectPrefix(name);
  // Rooms and zones have no parent here.
  if (prefix == "rm" || prefix == "zz") return "";
  if (prefix == "gzz") return "obj_" + room_ + "_gates";
  const std::string place = GetObjectPrefix(rest);
  if (scene_.Exists("zz_" + place)) return "zz_" + place;
  // In the room "agency", "spr_agency_desktop_note" has no zone "zz_agency" and so leads to
  // "gzz_agency_desktop".
  const std::string gate = "gzz_" + room_ + "_" + GetObjectPrefix(GetObjectName(rest));
  return scene_.Exists(gate) ? gate : "rm_" + room_;
}

Point Placeholders::NextPlace(const std::string& parent) {
  const std::string prefix = GetObjectPrefix(parent);
  const bool in_room = prefix != "zz" && prefix != "gzz";  // gates and loose things share its wall
  const Grid& grid = in_room ? room_grid : prefix == "zz" ? zone_grid : gate_grid;
  // The fifth thing in a room has index 4: column 1, row 1, hence 512, 480.
  const int index = placed_[in_room ? "" : parent]++;
  return {grid.first.x + grid.pitch.x * (index % grid.columns),
          grid.first.y + grid.pitch.y * (index / grid.columns)};
}

void Placeholders::Need(Kind kind, const std::string& name, const std::string& look, const std::string& title,
                        const std::string& beside) {
  if (name.empty() || scene_.Exists(name)) return;
  const Properties neighbour = scene_[beside];
  const std::string parent = beside.empty() ? ParentOf(name) : scene_.Parent(beside);
  Object& object = scene_.Create(kind, name);
  object.look = look;
  object.title = title;
  object.length = kind == Kind::clip ? 1 : 0;
  const auto size = sizes.find(look);
  // A neighbour goes before the look's own rule, and takes no cell of the grid.
  if (!beside.empty()) {
    object.pos_x = neighbour.pos_x;
    object.pos_y = neighbour.pos_y;
    object.draw_width = neighbour.draw_width;
    object.draw_height = neighbour.draw_height;
  } else if (look == "room") {
    object.drawoff_x = 512;
    object.drawoff_y = 384;
  } else if (size != sizes.end()) {
    const Point place = parent.empty() ? Point{} : NextPlace(parent);
    object.pos_x = place.x;
    object.pos_y = place.y;
  }
  // Also catches a neighbour without a width; a look that is not in the table keeps what it has.
  if (size != sizes.end() && object.draw_width == 0) {
    object.draw_width = size->second.w;
    object.draw_height = size->second.h;
  }
  scene_.Attach(name, parent);
}
