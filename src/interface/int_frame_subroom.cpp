#include "interface/int_frame_subroom.h"

#include "rules/travel.h"
#include "shared/names.h"

namespace {

constexpr double corner_size = 97, middle_size = 8, border = 20;

}  // namespace

void int_frame_subroom::Init() {
  const auto leave = [this] { Get<Travel>().FrameSubroom_Click(); };
  Get<interface>().MakeButton({"obj_int_frame_subroom_button", leave});
}

void int_frame_subroom::ShowFrame(const std::string& zone, const ZoneOpening& opening) {
  const std::string ending = "_" + zone;
  const bool under = opening.frame == "under_frame", none = opening.frame == "not_frame",
             locked = opening.frame == "lock";
  const Size size = scene.DrawSize(zone);

  HideFrame(zone);
  scene.Clone("int_frame_subroom", ending, zone);
  Object& frame = scene["int_frame_subroom" + ending];
  frame.pos_x = frame.pos_y = 0;
  frame.pos_z = under || locked ? -5 : 100;
  frame.visible = frame.active = frame.input = true;
  Get<interface>().FrameGridSet("int_frame_subroom" + ending, {size.w + border, size.h + border, corner_size,
                                                               corner_size, middle_size, middle_size});
  // The frame lies over the zone's objects and must not take their presses; the zone itself keeps
  // those on the frame from falling through.
  Object& grid = scene["grd_int_frame_subroom" + ending];
  grid.input = false;
  grid.visible = !none;
  scene[zone].inputrect = none ? Rect::Around(size) : grid.inputrect;

  const std::string anchor = "pnt_int_frame_subroom_rgt_top" + ending;
  const Point usual = none ? Point{190, -182} : Point{0.55 * size.w, -0.55 * size.h};
  const Point place = opening.button_position.value_or(usual);
  if (under || none) scene.Attach(anchor, zone);
  Object& corner = scene[anchor];
  corner.pos_x = place.x;
  corner.pos_y = place.y;
  if (under || none) corner.pos_z = 15;

  if (!locked) return;
  Object& button = scene["obj_int_frame_subroom_button" + ending];
  button.visible = button.input = false;
  Object& lock = scene["obj_" + GetObjectName(zone) + "_lock"];
  lock.active = lock.input = false;
  scene["subroom_input"].input = false;
}

void int_frame_subroom::HideFrame(const std::string& zone) {
  scene.Delete("int_frame_subroom_" + zone);
  scene.Delete("pnt_int_frame_subroom_rgt_top_" + zone);
}

const Registered<int_frame_subroom> registered("int_frame_subroom");
