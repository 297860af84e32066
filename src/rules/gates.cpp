/*
 * Lights gates under the pointer, lets some blink, and sends a star over those where something is
 * left to do. Hovering and blinking move the same "_focus" picture, so blinking_ keeps the
 * pointer's light off a gate that blinks. StartSparkles renews itself by a timer and takes the
 * gates in turn. AreLit joins the player's aid with the developers' switch, and rules the sparkles
 * as well as the lights, which hear of a change by "update_game_mode".
 */
#include "rules/gates.h"

#include <algorithm>

#include "interface/int_popup.h"
#include "interface/interface.h"
#include "interface/timing.h"
#include "rules/hints.h"
#include "rules/notes.h"
#include "rules/progress.h"
#include "rules/replays.h"
#include "rules/rooms.h"
#include "rules/travel.h"
#include "shared/bus.h"
#include "shared/game_modes.h"
#include "shared/names.h"
#include "shared/profile.h"

namespace {

constexpr double sparkle_pause = 2.5, sparkle_time = 1.2;

}  // namespace

void Gates::Light(const std::string& gate, double alp) {
  const std::string light = gate + "_focus";
  if (!scene.Exists(light) || blinking_.contains(gate)) return;
  // The time shrinks with the way that is left: from 0.75 to 1 takes a quarter of fade_time, so
  // the speed stays the same when the pointer turns back halfway.
  const double way = std::abs(alp - scene[light].alp);
  scene.Animate(light, &Properties::alp, {{fade_time * way, Ease::linear, alp}});
}

void Gates::GateMouseEnter(CursorId cursor, const std::string& name, const std::string& gate) {
  Get<Cursors>().ShowCursor(cursor);
  Light(gate, 1);
  if (!name.empty()) Get<int_popup>().PopupShow(name);
}

void Gates::GateMouseLeave(const std::string& gate) {
  Get<Cursors>().ShowCursor(CURSOR_DEFAULT);
  Light(gate, 0);
}

void Gates::PointAtWayBack(CursorId cursor, const std::string& gate) {
  GateMouseEnter(cursor, "pop_" + Get<Replays>().Menu(), gate);
}

void Gates::LeadBack(const std::string& scene_name) {
  // The handler keeps its own copy of the name, since the list is gone by the time the pointer
  // comes.
  for (const std::string& gate : scene.Children("obj_" + GetObjectName(scene_name) + "_gates"))
    scene[gate].event_menter = [this, gate] { PointAtWayBack(CURSOR_DOWN, gate); };
}

void Gates::GrmEventLightOn(const std::string& gate) {
  // Only the first call starts the loop; another would begin it afresh with a different length.
  if (!blinking_.insert(gate).second) return;
  // A drawn 50 makes this 2: full at 1, held until 2, dark at 3, and over again at 3.6.
  const double shine = 1.5 + platform.Random(0, 100) / 100.0;  // so that two don't blink in step
  scene.Animate(gate + "_focus", &Properties::alp,
                {{0, Ease::linear, 0},
                 {shine / 2, Ease::linear, 1},
                 {shine, Ease::linear, 1},
                 {1.5 * shine, Ease::linear, 0},
                 {1.8 * shine, Ease::linear, 0}},
                {}, {.loop = true});
}

void Gates::GrmEventLightOff(const std::string& gate) {
  // A gate that doesn't blink is left alone, so a light the pointer has turned on stays.
  if (blinking_.erase(gate) > 0) scene.Animate(gate + "_focus", &Properties::alp, {{0.1, Ease::linear, 0}});
}

// Any step behind the gate that isn't done counts, even one whose turn hasn't come, whereas
// Hints::GetSteps also asks for the events before it.
bool Gates::IsNeeded(const std::string& gate) const {
  return std::ranges::any_of(Get<Hints>().hint, [&](const auto& step) {
    return step.second.zz_gate == gate && !Get<Progress>().IsEventDone(step.first);
  });
}

// One after the other, where something is left to do. Doors can be seen anyway.
void Gates::StartSparkles() {
  const std::string place = Get<Rooms>().GetCurrent();
  std::vector<std::string> gates = scene.Children("obj_" + GetObjectName(place) + "_gates");
  std::erase_if(gates, [this](const std::string& gate) { return !scene[gate].input || !IsNeeded(gate); });
  const bool wanted = AreLit() && Get<Notes>().NoteIsClose() && platform.settings["performance_mode"] != 1 &&
                      !Get<Travel>().IsInSubRoom() && Get<Interface>().GetIntShown().empty();
  // With three gates the first to sparkle is number 1, then 2, then 0. The count moves only when
  // one does sparkle, so a pause doesn't skip a gate.
  if (wanted && !gates.empty()) Sparkle(gates[++last_ % gates.size()]);
  // Set also when nothing sparkled, or the sparkles would never come back after a note or a zone
  // was closed.
  Get<Timing>().DelayFunc(sparkle_pause, [this] { StartSparkles(); }, "", "tmr_gates_sparkle");
}

void Gates::Sparkle(const std::string& gate) {
  const std::string star = "gfx_" + gate, place = Get<Rooms>().GetCurrent();
  const Point middle = scene.PositionIn(gate, place);
  const Size size = scene.DrawSize(gate);
  // At most a quarter of the size to either side: on a gate 200 wide the star lies within 50 of
  // the middle.
  const auto aside = [this](double way) { return way * platform.Random(-25, 25) / 100; };
  Object& made = scene.Create(Kind::sprite, star);
  made.res = "assets/levels/common/fx/inv/fx_flash";
  made.pos_x = middle.x + aside(size.w);
  made.pos_y = middle.y + aside(size.h);
  made.pos_z = 30;
  scene.Attach(star, place);
  const double half = sparkle_time / 2;
  scene.Animate(star, &Properties::ang, {{0, Ease::linear, 0}, {sparkle_time, Ease::linear, 1}});
  // Grows for half the time and shrinks to nothing in the other half, and then removes the star.
  // The turning above lasts just as long.
  scene.Animate(star, scale_xy,
                {{0, Ease::linear, 0, 0}, {half, Ease::smooth, 0.5, 0.5}, {sparkle_time, Ease::smooth, 0, 0}},
                [this, star] { scene.Delete(star); });
}

// --- Lights

bool Gates::AreLit() const { return are_wanted_ && Get<GameModes>().Has(&CustomGameMode::sparkle_area); }

void Gates::MakeLights() {
  for (const std::string& place : game.room_names)
    AddSubscriber("update_game_mode", [this, place] { UpdateLights(place); }, place);
}

void Gates::UpdateLights(const std::string& place) {
  const std::string own = GetObjectName(place), to_zone = GateTo(place, "zz_");
  std::vector<std::string> views = {place, "deploy_" + place};
  // What follows to_zone in a gate's name is the zone's name without its "zz_", so the zones these
  // gates lead into are switched along with the place.
  for (const std::string& gate : scene.Children("obj_" + own + "_gates"))
    if (gate.starts_with(to_zone)) views.push_back("zz_" + gate.substr(to_zone.size()));
  Get<Timing>().TurnChildGfx(views, AreLit());
}

void Gates::ToggleLights() {
  // The game mode stays as it is; the event alone makes each place ask AreLit again.
  are_wanted_ = !are_wanted_;
  Get<Bus>().CallEventHandler("update_game_mode");
}
