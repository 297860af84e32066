/*
 * Carries out the movements that the inventory bar asks for, by the names of its scene objects,
 * and keeps no state of its own. The bar itself slides between two heights. An arriving object
 * first changes into its inventory picture under a common carrier, then the carrier flies to the
 * slot, and the caller's callback runs at the landing. Dragging and dropping move an item's
 * holder, while scrolling moves the slot around it.
 */
#include "interface/int_inventory_impl.h"

#include <algorithm>
#include <cmath>

#include "shared/audio.h"
#include "shared/names.h"

namespace {

constexpr char bar[] = "obj_int_inventory", way[] = "spr_int_inventory_way";
constexpr double bar_shown_y = 0, bar_hidden_y = 94;
constexpr double bar_time = 0.4, item_move_time = 0.3, morph_time = 0.3, item_zoom_time = 0.15, lift = 26;
constexpr double focus_scale = 0.9;

// The longer side as drawn, with lower limits that keep it above zero, since ItemFlyAnim divides
// by it. A 200 by 120 drawing at scale 0.5 gives 100.
double SizeOf(const Object& thing) {
  return std::max({thing.draw_width, thing.draw_height, 1.0}) * std::max(std::abs(thing.scale_y), 0.1);
}

}  // namespace

// Places 0, 3 and 6 lie at -235.5, 4.5 and 244.5; everything outside the window waits at 340 to
// either side.
Point int_inventory_impl::SlotPosition(int place) {
  if (place < 0) return {-340, 13};
  if (place >= MOST_SLOTS) return {340, 13};
  return {-235.5 + 80 * place, 13};
}

// False during the whole slide, as the exact height is reached only at its end. The press on an
// opening bar relies on this.
bool int_inventory_impl::IsUp() const { return scene[bar].pos_y == bar_shown_y; }

void int_inventory_impl::ForceShow() {
  // A slide still running would move the bar away again.
  scene.StopAnimation(bar, &Properties::pos_y);
  scene[bar].pos_y = bar_shown_y;
  scene[way].scale_y = -1;
}

void int_inventory_impl::ShowAnim() {
  scene.Animate(bar, &Properties::pos_y, {{bar_time, Ease::decelerate, bar_shown_y}});
  scene[way].scale_y = -1;
  Get<Audio>().PlayAudio("sfx", "audio/aud_inv_slide_open");
}

void int_inventory_impl::HideAnim() {
  scene.Animate(bar, &Properties::pos_y, {{bar_time, Ease::accelerate, bar_hidden_y}});
  scene[way].scale_y = 1;
  Get<Audio>().PlayAudio("sfx", "audio/aud_inv_slide_close");
}

void int_inventory_impl::ItemFlyAnim(const std::string& flight, const std::string& item, bool first_piece,
                                     const std::string& res, Action end) {
  // Read before the clone is attached, while the carrier has the object as its only child. A
  // carrier without children isn't allowed here.
  const std::string picked_up = scene.Children(flight).front();
  // Several pieces of one item can fly at once, so each picture has a name of its own.
  const std::string ending = "_" + flight, morph = "inv_" + item + ending;
  scene.Clone("inv_" + item, ending, flight);
  Object& picture = scene[morph];
  if (!res.empty()) {  // a piece flies alone, without those that the item has already
    picture.res = res;
    for (const std::string& child : scene.Children(morph)) scene.Delete(child);
  }
  picture.input = false;
  picture.pos_z = 1000;
  const std::string flash = "fx_" + GetObjectName(picked_up) + "_top",
                    smoke = "fx_" + GetObjectName(picked_up) + "_bot";
  const auto effect = [this, flight](const std::string& name, const char* res, double order) {
    Object& particles = scene.Create(Kind::particles, name);
    particles.res = res;
    particles.pos_z = order;
    scene.Attach(name, flight);
  };
  effect(flash, "assets/levels/common/fx/inv/fx_flash", 1001);
  scene[flash].blendmode = 2;

  // It is lifted off its place, and becomes what it is in the bar: mostly the same drawing.
  const Object& thing = scene[picked_up];
  // Makes both drawings equally large throughout. If the object measures 200 and the picture 100,
  // this is 2: the picture shrinks from scale 2 to 1 while the object goes to half its scale.
  const double from = SizeOf(thing) / SizeOf(picture), ang = thing.ang;
  scene.Animate(flight, &Properties::pos_y, {{morph_time, Ease::decelerate, scene[flight].pos_y - lift}});
  scene.Animate(picked_up, scale_xy,
                {{morph_time, Ease::smooth, thing.scale_x / from, thing.scale_y / from}});
  scene.Animate(picked_up, &Properties::ang, {{morph_time, Ease::smooth, 0}});
  // The object keeps its opacity until the picture has fully appeared, and only then fades, so
  // nothing shines through between them.
  scene.Animate(picked_up, &Properties::alp,
                {{morph_time / 2, Ease::linear, thing.alp}, {morph_time, Ease::linear, 0}});
  scene.Animate(morph, &Properties::ang, {{0, Ease::linear, ang}, {morph_time, Ease::smooth, 0}});
  scene.Animate(morph, &Properties::alp, {{0, Ease::linear, 0}, {morph_time / 2, Ease::linear, 1}});
  // The end of this animation starts the flight, so the carrier leaves once the change is
  // complete.
  scene.Animate(
      morph, scale_xy, {{0, Ease::linear, from, from}, {morph_time, Ease::smooth, 1, 1}}, [=, this] {
        effect(smoke, "assets/levels/common/fx/inv/fx_smoke", 0);
        platform.flights().Start({.way = Flight::Way::scene_to_inventory,
                                  .object = flight,
                                  .target = "sub_int_inventory_" + item,
                                  .end =
                                      [=, this] {  // its smoke settles after it
                                        // Taken off the carrier before end() is called, because
                                        // the bar's callback deletes the carrier, and the smoke
                                        // has to outlast it.
                                        scene.AttachInPlace(smoke, "int_inventory");
                                        scene.Animate(smoke, &Properties::alp, {{0.4, Ease::linear, 0}},
                                                      [=, this] { scene.Delete(smoke); });
                                        end();
                                      },
                                  .show = first_piece});
      });
}

void int_inventory_impl::ItemDragAnim(const std::string& item) {
  platform.flights().Start({.way = Flight::Way::inventory_to_cursor, .object = "itm_int_inventory_" + item});
}

void int_inventory_impl::ItemDropAnim(const std::string& item, Action end) {
  // Gives the holder its resting scale again, which zooming may have changed.
  platform.flights().Start({.way = Flight::Way::cursor_to_inventory,
                            .object = "itm_int_inventory_" + item,
                            .target = "sub_int_inventory_" + item,
                            .end = std::move(end),
                            .scale = ITEM_SCALE});
}

void int_inventory_impl::ItemMoveAnim(const std::string& item, Move move, Point to, Action end) {
  const std::string slot = "hub_int_inventory_" + item;
  // An item that stays in sight only moves; one that crosses the edge also grows and fades in, or
  // shrinks and fades out.
  if (move != Move::within) {
    const double size = move == Move::enters ? 1 : 0;
    const Ease ease = move == Move::enters ? Ease::accelerate : Ease::decelerate;
    scene.Animate(slot, scale_xy, {{item_move_time, ease, size, size}});
    scene.Animate(slot, &Properties::alp, {{item_move_time, ease, size}});
  }
  // The callback hangs on the position, the one animation that runs for each kind of move.
  scene.Animate(slot, pos_xy, {{item_move_time, Ease::smooth, to.x, to.y}}, std::move(end));
}

void int_inventory_impl::ItemZoomAnim(const std::string& item, bool focused) {
  const double scale = focused ? focus_scale : ITEM_SCALE;
  scene.Animate("itm_int_inventory_" + item, scale_xy, {{item_zoom_time, Ease::smooth, scale, scale}});
}
