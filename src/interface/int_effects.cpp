/*
 * Lays a clip of stars over each given object and deletes it after three seconds. Clip and timer
 * carry the object's name, so hints on several objects run side by side.
 */
#include "interface/int_effects.h"

#include "rules/timing.h"

namespace {

constexpr double hint_time = 3;
constexpr double stars_size = 1.4;

}  // namespace

void int_effects::HoHintShow(const std::vector<std::string>& objects) {
  for (const std::string& object : objects) {
    const std::string stars = "anm_int_effects_ho_hint_" + object;
    // Taken once: the stars don't follow an object that moves.
    const Point at = scene.FieldPosition(object);
    Object& shown = scene.Create(Kind::clip, stars);  // those of a hint before are gone
    shown.res = "assets/interface/resources/fx/hint/anm_hint_inventory";
    shown.animfunc = "DoAnim";
    shown.pos_x = at.x;
    shown.pos_y = at.y;
    shown.scale_x = shown.scale_y = stars_size;
    shown.playing = true;
    scene.Attach(stars, "obj_int_effects_impl");
    Get<Timing>().DelayFunc(
        hint_time, [this, stars] { scene.Delete(stars); }, stars, "tmr_int_effects_ho_hint_" + object);
  }
}

const Registered<int_effects> registered("int_effects");
