// The corridor: a bride in the moonlight, four locked things, and the door of the master's office.
#include "content/story_room.h"
#include "interface/interface.h"

// The steps of the room hang together by event names. A use raises use_ plus its item unless it
// gives an event of its own, and later entries list these names in after, opened_by or events.
// Rename one and whatever waits for it stays shut.
class rm_corridor : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

namespace {

// Gives back the interface that Haunt hides. It has to follow her clip in see_bride, as nothing
// else here shows it again.
void ShowBar(StoryPlace& place) { place.Get<Interface>().InterfaceSetVisible(true, 0.5); }

// The lantern goes out. She comes from the dark without a step, hears somebody, and leaves through the wall.
void Haunt(StoryPlace& place) {
  place.Get<Interface>().InterfaceSetVisible(false, 0.5);
  Scene& scene = place.scene;
  constexpr Ease even = Ease::linear, smooth = Ease::smooth, faster = Ease::accelerate;
  const auto fade = [&scene](std::string_view thing, const std::vector<Key>& keys) {
    scene.Animate(thing, &Properties::alp, keys);
  };
  // Each key is a time counted from the start, a way to get there and a value. Two neighbours with
  // the same value hold it, as here 1 from 0.9 to 8.3. The flicker at the end dies at 9.2, after
  // she has stopped moving at 8.8.
  fade("spr_corridor_bride_night", {{0.1, even, 0.8},
                                    {0.25, even, 0.2},
                                    {0.5, even, 0.9},
                                    {0.6, even, 0.6},
                                    {0.9, even, 1},
                                    {8.3, even, 1},
                                    {8.4, even, 0.4},
                                    {8.6, even, 0.8},
                                    {9.2, even, 0}});
  // Grows until 4.6, the moment she reaches full size below, and is gone by 7.8, when the wall
  // begins to fade.
  fade("spr_corridor_bride_light", {{1.8, even, 0}, {4.6, smooth, 1}, {6.6, even, 1}, {7.8, smooth, 0}});
  // Nearer
  fade("obj_corridor_bride", {{1, even, 0}, {2.6, smooth, 1}});
  // Coming nearer is nothing but growth, from half to full size between 1.2 and 4.6. The key at
  // 1.2 repeats the first one, so she keeps her size while she fades in.
  scene.Animate("anm_corridor_bride", scale_xy,
                {{0, even, 0.5, 0.5}, {1.2, even, 0.5, 0.5}, {4.6, smooth, 1, 1}});
  // She looks up.
  fade("spr_corridor_bride_breath", {{0, even, 0}, {3.4, even, 0}, {4.4, even, 1}});
  // Starts at 5, after the breath has come at 4.4 and her growth has ended at 4.6.
  fade("spr_corridor_bride_looks", {{0, even, 0}, {5, even, 0}, {5.2, even, 1}});
  // Into the wall
  for (const char* seen : {"anm_corridor_bride", "spr_corridor_bride_in_wall"}) {
    // Both pictures get the same keys for place and tilt, so they stay exactly over each other.
    // Change one and the other has to follow.
    scene.Animate(seen, &Properties::pos_x, {{6.2, even, 0}, {8.8, faster, 330}});
    scene.Animate(seen, &Properties::ang, {{6.2, even, 0}, {7.8, smooth, -0.06}});
  }
  // Stays at 0.3 until 7.8 and is gone at 8.7, just before her way ends at 8.8.
  fade("obj_corridor_wall", {{0, even, 0.3}, {7.8, even, 0.3}, {8.7, even, 0}});
}

}  // namespace

// The way through the room: the nameplate from the armor opens the weapon stand with the fabric,
// and the birdpendant opens the little door with the visor. Visor and gauntlet open the armor for
// flail and screwdriver, the screwdriver frees the sword, and flail and sword together uncover
// ho_howeapon. Oiler and then fabric loosen the stampkey, which opens the office until see_glow
// shuts it again.
void rm_corridor::Describe() {
  // Her arm comes from the side of the screw, so that the showcase stays in sight.
  constexpr Name from_left = "vid_showcase_use_screwdriver",
                 from_right = "vid_showcase_use_screwdriver_right";
  // The four screws share the sound and the last number; only the screwdriver clip and the screw
  // differ.
  constexpr auto turn_out = [](Name screwdriver, Name screw) {
    return TurnOut(screwdriver, screw, "aud_use_screwdriver_corridor", 0.3);
  };
  zone({.name = "weaponstand"});
  zone({.name = "armor", .frame = "under_frame", .at = {512, 396}});
  zone({.name = "showcase", .frame = "not_frame", .close_at = Point{320, -196}});
  zone({.name = "officedoor"});
  door({.to = "hall"});

  // Haunt comes before Play, so that its fades are set going when her clip starts, and ShowBar
  // comes after it. What the scene needed is then deleted from the room.
  story({.event = "see_bride",
         .after = {"opn_corridor"},
         .plays = {Wait(0.7), Now(Haunt), Play("anm_corridor_bride", "aud_see_bride"), Now(ShowBar)},
         .room_after = {Delete({"obj_corridor_bride", "obj_corridor_wall", "spr_corridor_bride_light",
                                "spr_corridor_bride_night"})},
         .then = {Remark("bbt_corridor_bride"), Music("audio/aud_danger_3_mus")}});
  collect({.thing = "1_3"});
  comment({.name = "bluedoor", .until = "see_glow"});
  comment({.name = "clock", .after = {"see_bride"}});
  comment({.name = "portrait"});
  comment({.name = "groom"});
  comment({.name = "vase"});
  comment({.name = "ancestor"});
  clue({.name = "amulets", .after = {"see_bride"}});
  clue({.name = "keys", .zone = "showcase", .after = {"see_bride"}, .counts = true});
  collect({.piece = 4, .zone = "showcase"});

  // The grille of the weapon stand
  take({.item = "nameplate", .zone = "armor"});
  take({.item = "grayelephant", .zone = "weaponstand"});
  use({.item = "nameplate",
       .zone = "weaponstand",
       .takes_first = {"grayelephant"},
       .room_after = {Show("spr_corridor_weaponstand_doors_open"),
                      Delete("spr_corridor_weaponstand_doors_close")},
       .glow_sound = "aud_xx_fence"});
  take({.item = "fabric", .zone = "weaponstand", .after = {"use_nameplate"}, .in_sight = true});
  take({.item = "poker",
        .zone = "weaponstand",
        .after = {"use_nameplate"},
        .also = {"fabric"},
        .in_sight = true});

  // The little door beside the office
  use({.item = "birdpendant",
       .zone = "officedoor",
       .room_after = {Show("spr_corridor_officedoor_cap_open"), Delete("spr_corridor_officedoor_cap_close")},
       .glow_sound = "aud_xx_cabinet_door2"});
  // The place for use_cobweb goes away with the visor, so the fabric can be tried there only as
  // long as the visor hangs behind it.
  take({.item = "visor",
        .zone = "officedoor",
        .after = {"use_birdpendant"},
        .zone_after = {Delete("obj_officedoor_use_cobweb")}});
  take({.item = "turnlock1", .zone = "officedoor", .after = {"use_birdpendant"}});

  // A knight that is whole again opens his breastplate.
  use({.item = "gauntlet", .zone = "armor"});
  use({.item = "visor", .zone = "armor", .not_with = {"fabric"}});
  // Gauntlet and visor may come in either order; the breastplate waits for both events. Flail and
  // screwdriver below wait for the same two.
  together({.events = {"use_gauntlet", "use_visor"},
            .glow = "anm_armor_armor_hh",
            .glow_sound = "aud_metal_glow2",
            .open = {PlayToEnd("anm_armor_open_armor", "aud_armor_open")},
            .room_after = {Delete("spr_corridor_armor_cap")},
            .then = {Remark("bbt_armor_open")}});
  take({.item = "flail", .zone = "armor", .after = {"use_gauntlet", "use_visor"}});
  take({.item = "screwdriver", .zone = "armor", .after = {"use_gauntlet", "use_visor"}});

  // The lid of the showcase
  use({.item = "screwdriver",
       .zone = "showcase",
       .plays = {turn_out(from_left, "spr_showcase_screw_1"), turn_out(from_left, "spr_showcase_screw_4"),
                 Beside({Move(from_left, {{"obj_showcase_away_left"}})}),
                 turn_out(from_right, "spr_showcase_screw_3"), turn_out(from_right, "spr_showcase_screw_2"),
                 Beside({Move(from_right, {{"obj_showcase_away_right"}})}),
                 Hide("anm_showcase_screwdriver_hh"), Play("anm_showcase_use_screwdriver")},
       .zone_after = {Delete("obj_showcase_use_glass")},
       .room_after = {Delete("spr_corridor_showcase_cap")},
       .glow = "anm_showcase_screwdriver_hh"});  // the glass stays until the last screw is out
  // The event has its own name to match obj_showcase_use_glass. The screwdriver step deletes that
  // object, so the ring has nothing left to be tried on once the lid is off.
  use({.item = "diamondring",
       .zone = "showcase",
       .event = "use_glass",
       .glow_sound = "aud_xx_window",
       .never = true});  // it is glass, too
  take({.item = "sword", .zone = "showcase", .after = {"use_screwdriver"}, .in_sight = true});
  take({.item = "folio", .zone = "showcase", .after = {"use_screwdriver"}, .in_sight = true});

  // Both weapons back in their places open the frame behind them.
  use({.item = "flail", .zone = "weaponstand", .after = {"use_nameplate"}});
  use({.item = "sword", .zone = "weaponstand", .after = {"use_nameplate"}});
  // The pictures of both weapons and the still frame are deleted before the clip of the opening
  // frame, or they would stand there beside it. In the room the closed frame and the weapons give
  // way to the open one.
  together(
      {.events = {"use_flail", "use_sword"},
       .open = {Delete({"anm_weaponstand_use_sword", "anm_weaponstand_use_flail", "spr_weaponstand_frame"}),
                PlayToEnd("anm_weaponstand_open_frame", "aud_hide_open2")},
       .room_after = {Delete({"spr_corridor_weaponstand_frame_close", "spr_corridor_weaponstand_flail",
                              "spr_corridor_weaponstand_sword"}),
                      Show("spr_corridor_weaponstand_frame_open"), Reveal("gho_corridor_howeapon")},
       .then = {Remark("bbt_weaponstand_open")}});
  // No opening event is named here: the way in is gho_corridor_howeapon, which the step above
  // reveals.
  door({.to = "ho_howeapon"});
  // With a single event, together serves to change the room when something is won in another
  // place.
  together({.events = {"win_howeapon"}, .room_after = {Delete("spr_corridor_weaponstand_ho")}});

  // The rusty fist lets go of what it holds.
  use({.item = "oiler", .zone = "armor", .glow_sound = "aud_xx_metal_squeak"});
  // The oiler's picture goes as soon as the fabric is dropped. Both things are then taken without
  // a click; their own take entries below wait for use_fabric, the event of this step.
  use({.item = "fabric",
       .zone = "armor",
       .after = {"use_oiler"},
       .at_drop = {Delete("anm_armor_use_oiler")},
       .room_after = {Delete({"spr_corridor_armor_gauntlet_items", "spr_corridor_armor_gauntlet_2"})},
       .glow_sound = "aud_xx_metal_squeak",
       .then = {Take("earthmodel"), Take("stampkey")}});
  // Needs a name of its own: use_fabric already belongs to the armor, and earthmodel and stampkey
  // wait for it.
  use({.item = "fabric",
       .zone = "officedoor",
       .event = "use_cobweb",
       .after = {"use_birdpendant"},
       .glow_sound = "aud_xx_window",
       .never = true});
  take({.item = "earthmodel", .zone = "armor", .after = {"use_fabric"}, .in_sight = true});
  take({.item = "stampkey", .zone = "armor", .after = {"use_fabric"}, .in_sight = true});

  // The closed door is hidden and not deleted, because see_glow shows it again further down.
  use({.item = "stampkey",
       .zone = "officedoor",
       .room_after = {Show("spr_corridor_officedoor_door_open"), Hide("spr_corridor_officedoor_door_close")},
       .glow_sound = "aud_xx_door",
       .then = {Remark("bbt_officedoor_open")}});
  // Passable only between the two events: from the stampkey until the ghost's glow.
  door({.to = "rizidursoffice", .opened_by = {"use_stampkey"}, .closed_by = "see_glow"});

  // The ghost has been in the guest room. Now it is in the office.
  together({.events = {"see_glow"},
            .room_after = {Delete({"spr_corridor_officedoor_door_open", "spr_corridor_guestroom_close"}),
                           Show({"spr_corridor_officedoor_door_close", "spr_corridor_guestroom_open"}),
                           Reveal({"grm_corridor_guestroom", "obj_corridor_clk_rizidursoffice"})}});
  // Opens with the very event that closes the office, so the player is led to the guest room
  // instead.
  door({.to = "guestroom", .opened_by = {"see_glow"}, .leads_back = true});
  // Its spot is revealed by see_glow and deleted after the click. The film comes first and the
  // next chapter last, since that leaves this room.
  click({.event = "clk_rizidursoffice",
         .after = {"see_glow"},
         .spots = {"obj_corridor_clk_rizidursoffice"},
         .plays = {Film("outro")},
         .room_after = {Delete("obj_corridor_clk_rizidursoffice")},
         .then = {NextChapter("level2", "rm_rizidursoffice2")}});
}

template struct Registered<rm_corridor, "rm_corridor">;
