/*
 * Builds the frame of an open zone by cloning the node that Init attaches, fitting its grid to the
 * zone's drawn size and placing the anchor of the close button. Show begins with HideOf, so
 * showing a zone again replaces its frame instead of adding a second one.
 */
#include "shared/interface/int_frame_subroom.h"

#include "interface/int_frame_subroom_impl.h"
#include "shared/hub.h"

void int_frame_subroom::Init(double layer) {
  interface.LoadImplementation("frame_subroom");
  scene.Attach("int_frame_subroom", "zt_interface_internal");
  scene["int_frame_subroom"].pos_z = layer;
}

void int_frame_subroom::Show(const std::string& zone, const ZoneOpening& opening) {
  using Measures = int_frame_subroom_impl;
  const std::string ending = "_" + zone;
  const bool under = opening.frame == "under_frame", none = opening.frame == "not_frame",
             locked = opening.frame == "lock";
  const Size size = scene.DrawSize(zone);

  HideOf(zone);
  scene.Clone("int_frame_subroom", ending, zone);
  Object& frame = scene["int_frame_subroom" + ending];
  frame.pos_x = frame.pos_y = 0;
  frame.pos_z = under || locked ? -5 : 100;
  frame.visible = frame.active = frame.input = true;
  interface.FrameGridSet(
      "int_frame_subroom" + ending,
      {size.w + Measures::GRID_BORDER, size.h + Measures::GRID_BORDER, Measures::GRID_CORNER,
       Measures::GRID_CORNER, Measures::GRID_MID, Measures::GRID_MID});
  // The frame lies over the zone's objects and must not take their presses; the zone itself keeps
  // those on the frame from falling through.
  Object& grid = scene["grd_int_frame_subroom" + ending];
  grid.input = false;
  grid.visible = !none;
  // FrameGridSet has to run first, because it fills grid.inputrect. Without a visible frame, the
  // zone's own drawn size is used.
  scene[zone].inputrect = none ? Rect::Around(size) : grid.inputrect;

  const std::string anchor = "pnt_int_frame_subroom_rgt_top" + ending;
  // A framed zone of 400 by 300 puts the button at 220, -165, a little outside the corner at 200,
  // -150.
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

void int_frame_subroom::HideOf(const std::string& zone) {
  scene.Delete("int_frame_subroom_" + zone);
  // Show may have attached the anchor to the zone instead of the frame, so it is deleted by its
  // own name.
  scene.Delete("pnt_int_frame_subroom_rgt_top_" + zone);
}

const Registered<int_frame_subroom> registered("int_frame_subroom");
