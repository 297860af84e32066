/*
 * Rebuilds the chapter's map from the player's progress at each opening, then lets the player
 * travel by pressing a photograph. MapShow prepares the photographs, marks, clouds and legend
 * before the panel fades in. The panel's steps then follow: ShowAnim, Opened, HideAnim and Closed,
 * with the place beneath switched off once the map is open and on again as it begins to close. Go
 * starts the journey before it hides the map, so Closed can tell whether the player is on the way
 * elsewhere.
 */
#include "windows/int_map.h"

#include <algorithm>

#include "rules/map_rooms.h"
#include "rules/rooms.h"
#include "rules/travel.h"
#include "rules/tutorial.h"
#include "shared/audio.h"
#include "shared/cursors.h"
#include "shared/game_modes.h"
#include "shared/names.h"
#include "shared/place.h"
#include "shared/profile.h"

namespace {

constexpr char whole_map[] = "obj_int_map_impl_root", balloon[] = "obj_map_popup_window",
               clouds[] = "obj_map_clouds";
constexpr double balloon_time = 0.15;

// In the bonus rooms the player only looks round.
const std::pair<const char*, const char*> bonus_rooms[] = {{"obj_map_btn_collectibles2", "rm_collectibles2"},
                                                           {"obj_map_btn_collectibles", "rm_collectibles"},
                                                           {"obj_map_btn_achiev", "rm_achievements"}};

}  // namespace

// Sets up what is the same in every chapter; the photographs are wired in MakePhotograph.
void int_map::Init() {
  const auto leave = [this] { Hide(); };
  Get<Interface>().MakeWayOut("obj_map_back_empty_clk", leave);
  Get<Interface>().MakeButton({"obj_map_btn_close", leave});
  for (const auto& [button, room] : bonus_rooms)
    Get<Interface>().MakeButton({button, [this, room] { Go(room, false); }});
}

void int_map::MapShow() {
  // A press while the map is open or still fading changes nothing.
  if (GetState() != State::closed || !IsAdded()) return;
  const std::string chapter = "obj_map_" + zt_global.Played().common.chapter;
  for (const std::string& other : scene.Children("obj_map_chapters")) scene[other].SetThere(other == chapter);
  const MapRooms& rooms = Get<MapRooms>();
  const std::set<std::string> reachable = rooms.GetReachable();
  // Taken off first, since ShowRoom puts the marker only on the player's room. If that room isn't
  // on this map, no marker is shown.
  scene.Detach("obj_map_marker_player_here");
  // Clouds are made anew each time, so those of the last opening, drifted or not, have to go.
  for (const std::string& cloud : scene.Children(clouds)) scene.Delete(cloud);
  for (const std::string& spot : scene.Children(chapter)) {
    // Each call takes off one prefix: "obj_map_attic" becomes "map_attic", then "attic".
    const std::string room = GetObjectName(GetObjectName(spot));
    // The photograph must exist before ShowRoom sets its input and marks.
    MakePhotograph(room);
    ShowRoom(room, reachable.contains(room));
    ShowCloud(room);
  }
  // A bonus room gets a button only if this game has such a place.
  for (const auto& [button, room] : bonus_rooms) scene[button].SetThere(hub.Find<Place>(room) != nullptr);
  ShowLegend();
  Show();
}

// Only the marks that can be there. The hard modes don't tell where something is left to do.
void int_map::ShowLegend() {
  constexpr double row_height = 27, border = 41;
  const bool tells = Get<GameModes>().Has(&CustomGameMode::tasks);
  const bool has_pieces = tells && platform.config.Flag("edition.collector");
  const bool is_shown[] = {true, tells, tells, true, has_pieces};
  const double height = row_height * double(std::ranges::count(is_shown, true));
  // Centres the rows. With all five the height is 135 and the first row is at -56; with only the
  // first and fourth it is 54, and they are at -15.5 and 11.5.
  double y = (row_height - height) / 2 - 2;
  for (size_t mark = 0; mark < std::size(is_shown); ++mark) {
    for (const std::string part : {"spr_int_map_legend_", "txt_map_legend_"}) {
      Object& shown = scene[part + std::to_string(mark + 1)];
      shown.visible = is_shown[mark];
      shown.pos_y = y;
    }
    // Only a visible row moves y on, so hidden ones leave no gap.
    if (is_shown[mark]) y += row_height;
  }
  Get<Interface>().FrameGridSet("map_legend", {224, height + border, 40, 40, 8, 8});
}

// Clones the template once per room. Later openings find the clone and return, so whatever can
// change between openings belongs in ShowRoom.
void int_map::MakePhotograph(const std::string& room) {
  const std::string photograph = "obj_map_room_" + room;
  if (scene.Exists(photograph)) return;
  scene.Clone("obj_map_room", "_" + room, "obj_map_" + room);
  scene["spr_map_photo_" + room].res = scene.pictures["rm_" + room];
  scene["txt_map_name_" + room].text = "pop_" + room;
  Object& pressed = scene[photograph];
  pressed.event_menter = [this, room] { ShowName(room); };
  pressed.event_mleave = [this] { HideName(); };
  // Go records the journey by default, unlike for the bonus rooms.
  pressed.event_mup = [this, room] { Go("rm_" + room); };
}

void int_map::ShowRoom(const std::string& room, bool is_reachable) {
  const MapRooms& rooms = Get<MapRooms>();
  Object& spot = scene["obj_map_" + room];
  // Places not yet visited are left out altogether; a visited one that can't be reached is shown
  // but can't be pressed.
  spot.SetThere(rooms.IsVisited(room));
  scene["obj_map_room_" + room].input = is_reachable;
  // The hard modes don't tell where something is left to do.
  const bool tells = Get<GameModes>().Has(&CustomGameMode::tasks), has_task = rooms.HasTask(room);
  // The lock excludes the other marks, since each of them needs a reachable room.
  scene["spr_map_locked_" + room].visible = !is_reachable;
  scene["spr_map_task_" + room].visible = is_reachable && has_task;
  scene["spr_map_pin_" + room].visible = is_reachable && tells && !has_task;
  scene["spr_map_piece_" + room].visible = is_reachable && tells && rooms.HasPiece(room);
  if (room == rooms.GetPlayerRoom()) scene.Attach("obj_map_marker_player_here", "obj_map_room_" + room);
}

// Over a place that is still unknown. It clears once, when the player looks at the map after the discovery.
void int_map::ShowCloud(const std::string& room) {
  constexpr char cleared[] = "anm_map";
  auto& events = zt_global.Played().events;
  const auto opened = events.find("opn_" + room);
  const bool is_known = Get<MapRooms>().IsVisited(room);
  // A known place gets a cloud only if its "opn_" event is on record and hasn't been marked as
  // cleared.
  if (is_known && (opened == events.end() || opened->second.state.contains(cleared))) return;

  const Object &spot = scene["obj_map_" + room], &thread = scene["spr_map_thread_" + room];
  const std::string cloud = "spr_map_cloud_" + room;
  Object& made = scene.Create(Kind::sprite, cloud);
  made.res = "assets/interface/map_cloud";
  // With the spot at 400 and the thread at 30 from it, the cloud is at 460.
  made.pos_x = spot.pos_x + 2 * thread.pos_x;  // where the thread ends
  made.pos_y = spot.pos_y + 2 * thread.pos_y;
  scene.Attach(cloud, clouds);
  // Over an unknown place the cloud stays. Past this line opened is a valid entry, because a known
  // place without one has returned above.
  if (!is_known) return;
  // Noted before the animation runs, so closing the map early doesn't bring the cloud back.
  opened->second.state[cleared] = true;
  // Waits until the map has faded in and 0.3 more, then drifts and fades for 1.6.
  const double wait = fade_time + 0.3, gone = wait + 1.6;
  scene.Animate(cloud, &Properties::pos_x,
                {{wait, Ease::linear, made.pos_x}, {gone, Ease::accelerate, made.pos_x + 90}});
  scene.Animate(cloud, &Properties::alp, {{wait, Ease::linear, 1}, {gone, Ease::smooth, 0}});
}

// Beside the photograph, where there is more room.
void int_map::ShowName(const std::string& room) {
  Get<Cursors>().ShowCursor(CURSOR_HAND);
  const Object& spot = scene["obj_map_" + room];
  Object& shown = scene[balloon];
  // A spot at 500 has the balloon on its right, at 725; one at 900 has it on its left, at 675.
  shown.pos_x = spot.pos_x + (spot.pos_x < 700 ? 225 : -225);
  // Keeps the balloon from going too high or low: beside a spot at 60 it is at 150.
  shown.pos_y = std::clamp(spot.pos_y, 150.0, 590.0);
  scene["spr_map_popup_window_ico"].res = scene.pictures["rm_" + room];
  scene["txt_map_popup_window_title"].text = "pop_" + room;
  scene.Animate(balloon, &Properties::alp, {{balloon_time, Ease::linear, 1}});
  scene["spr_map_light_" + room].alp = 1;
  scene["obj_map_" + room].pos_z = 1;  // its light falls on its neighbours
}

// Resets the light and depth of every room, as it isn't told which one was left. Closed can
// therefore call it too, when the map goes away under the pointer.
void int_map::HideName() {
  Get<Cursors>().ShowCursor(CURSOR_DEFAULT);
  scene.Animate(balloon, &Properties::alp, {{balloon_time, Ease::linear, 0}});
  for (const std::string& spot : scene.Children("obj_map_chapters"))
    for (const std::string& room : scene.Children(spot)) {
      scene["spr_map_light_" + GetObjectName(GetObjectName(room))].alp = 0;
      scene[room].pos_z = 0;
    }
}

void int_map::Go(const std::string& room, bool record) {
  // Pressing the room where the player already is just closes the map.
  if (Get<Rooms>().GetCurrent() != room) Get<Travel>().GotoRoom(room, record);
  Hide();
}

void int_map::ShowAnim(Action end) {
  scene.Animate(whole_map, &Properties::alp, {{fade_time, Ease::smooth, 1}}, [this, end = std::move(end)] {
    // The panel's own step comes before the tutorial, which so meets a map that is fully shown.
    end();
    Get<Tutorial>().TutorialShow("tutorial_map_2");
  });
}

// The zones that it has closed come to their end first.
void int_map::Opened() {
  if (GetState() != State::open) return;
  // Tries again every 0.1 until the movement is over. The state is checked each time, so a map
  // closed meanwhile doesn't switch the place off.
  if (Get<Travel>().IsMoving()) return scene.Arm("tmr_int_map", 0.1, [this] { Opened(); });
  Get<Interface>().PlaceSetActive(false);
}

void int_map::HideAnim(Action end) {
  // Undoes what Opened did, before the fade, so the place is active again while the map
  // disappears.
  Get<Interface>().PlaceSetActive(true);
  Get<Audio>().PlayAudio("sfx", "audio/aud_map_close");
  scene.Animate(whole_map, &Properties::alp, {{fade_time, Ease::smooth, 0}}, std::move(end));
}

void int_map::Closed() {
  HideName();
  // What was due when it opened has waited for it.
  Place* place = Get<Rooms>().GetPlace();
  // During a journey the place isn't told, since the player is leaving it. There may also be no
  // place at all.
  if (place && !Get<Travel>().IsMoving()) place->ZoneClosed(name);
}

template struct Registered<int_map, "int_map">;
