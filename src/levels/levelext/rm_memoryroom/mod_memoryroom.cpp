// The memory room: Vira's museum of forgotten things, barred from inside, with a dead man behind its door.
#include "content/story_room.h"

// The room is played in two rounds. First the map, the cupboard and the outfit yield what is
// needed up to the picklock, which opens the way to the hall. The guest there gives the second
// dog's head, and with it the player comes back for the pipe, the drawer and its two pockets.
// Their contents, the last piece of the tail and the copper tower, are then used in the hall.
// Events are therefore shared between the rooms, and a name changed here may be awaited there.
class rm_memoryroom : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

void rm_memoryroom::Describe() {
  zone({.name = "travelmap"});
  zone({.name = "halldoor", .frame = "not_frame", .close_at = Point{348, -228}});
  zone({.name = "glasscupboard"});
  zone({.name = "travelersoutfit"});

  // The opening is a chain in which each entry waits for the one before: the film, the room, the
  // talk with Vira, the scare. The first things to be taken wait for the scare, so a break in the
  // chain would block the whole room.
  story({.event = "beg_levelext", .plays = {Film("intro4")}});
  room({.after = {"beg_levelext"}});
  story({.event = "dlg_vira1", .after = {"opn_memoryroom"}, .plays = {Talk("vira1", {"vira"})}});
  // The pictures of the map and the bar on the door are shown only from here on. The safety pin
  // later exchanges them for loose ones, and they are deleted as the two things are taken.
  story({.event = "see_scareddorozu",
         .after = {"dlg_vira1"},
         .plays = {Film("scareddorozu", "audio/aud_danger_3_mus", {{1, "aud_china_crash"}})},
         .room_after = {Show(
             {"spr_memoryroom_halldoor_map", "spr_memoryroom_halldoor_part_redd", "spr_memoryroom_dorozu"})},
         .then = {Remark("bbt_memoryroom_open"), Task("task4_1")}});

  comment({.name = "dorozu", .after = {"see_scareddorozu"}});
  // The tail is put on in the boarding house's hall, at fireplace4, and yet its event ends the
  // remark here.
  comment({.name = "peacock", .until = "use_peacocktail33"});
  for (const Name there : {Name("chair"), Name("idol")}) comment({.name = there});
  comment({.name = "coat", .zone = "travelersoutfit"});

  // What Dorozu has strapped across the door
  take({.item = "safetypin", .zone = "travelmap", .after = {"see_scareddorozu"}});
  // The pictures in the room keep their names and only get other images, so the entries below can
  // delete them by the same names.
  use({.item = "safetypin",
       .zone = "halldoor",
       .at_drop = {Delete({"obj_halldoor_map_hh", "obj_halldoor_overmap_hh", "obj_halldoor_part_redd_4_hh"})},
       .room_after = {Picture("spr_memoryroom_halldoor_map",
                              "assets/levels/levelext/rm_memoryroom/halldoor_map_loose"),
                      Picture("spr_memoryroom_halldoor_part_redd",
                              "assets/levels/levelext/rm_memoryroom/halldoor_part_loose")},
       .glow = "anm_halldoor_door_hh",
       .glow_sound = "aud_xx_door"});
  // The latch bolt is named along with the map but has an entry of its own, and each entry clears
  // away only its own picture in the room.
  take({.item = "southmap",
        .zone = "halldoor",
        .after = {"use_safetypin"},
        .also = {"latchbolt"},
        .room_after = {Delete("spr_memoryroom_halldoor_map")}});
  take({.item = "latchbolt",
        .zone = "halldoor",
        .after = {"use_safetypin"},
        .zone_after = {Delete("anm_halldoor_use_safetypin")},
        .room_after = {Delete("spr_memoryroom_halldoor_part_redd")}});

  // The cupboard's glass door
  take({.item = "peacocktail13",
        .zone = "glasscupboard",
        .piece_of = "peacocktail33",
        .after = {"see_scareddorozu"}});
  // Its takes_first names the piece of the tail that lies in this same zone. The bolt itself comes
  // from the hall door.
  use({.item = "latchbolt",
       .zone = "glasscupboard",
       .takes_first = {"peacocktail13"},
       .room_after = {Show("spr_memoryroom_glasscupboard_door_open"),
                      Delete("spr_memoryroom_glasscupboard_door_close")},
       .glow_sound = "aud_xx_closet"});
  // The compass goes to the outfit's flap and the matches to the travel map, so both further
  // threads of the room start behind this glass.
  take({.item = "compass", .zone = "glasscupboard", .after = {"use_latchbolt"}, .in_sight = true});
  take({.item = "matches4", .zone = "glasscupboard", .after = {"use_latchbolt"}, .in_sight = true});
  collect({.piece = 18, .zone = "glasscupboard", .after = {"use_latchbolt"}, .in_sight = true});

  // The flap of the traveller's outfit
  take({.item = "shovel", .zone = "travelersoutfit", .after = {"see_scareddorozu"}});
  // Uncovers the western part of the travel map and the first of the two dogs' heads.
  use({.item = "compass",
       .zone = "travelersoutfit",
       .room_after = {Show("obj_memoryroom_travelersoutfit_cap_open"),
                      Delete("spr_memoryroom_travelersoutfit_cap_close")},
       .glow_sound = "aud_xx_wood_slot"});
  take({.item = "westmap", .zone = "travelersoutfit", .after = {"use_compass"}, .in_sight = true});
  take({.item = "lefthead", .zone = "travelersoutfit", .after = {"use_compass"}, .in_sight = true});

  // The travel map, whole and lit, leads to what its maker has hidden.
  use({.item = "matches4",
       .zone = "travelmap",
       .plays = {Play("anm_travelmap_use_matches4_1", "aud_use_matches4_memoryroom"),
                 Beside({Slowly({Show({"anm_travelmap_use_matches4_2", "spr_travelmap_westmap2",
                                       "spr_travelmap_southmap2"}),
                                 Run("anm_travelmap_light")},
                                0.4)}),
                 Hide("anm_travelmap_matches4_hh"),
                 Move("spr_travelmap_spider", {{"obj_travelmap_spider_away", 0.3, 1}})},
       .zone_after = {Delete("spr_travelmap_spider"), Ended("anm_travelmap_use_matches4_2"),
                      Delete({"spr_travelmap_westmap1", "spr_travelmap_southmap1"})},
       .room_after = {Run("anm_memoryroom_travelmap_fire"), Delete("spr_memoryroom_travelmap_over"),
                      Picture("spr_memoryroom_travelmap_map",
                              "assets/levels/levelext/rm_memoryroom/map_light"),
                      Picture("spr_memoryroom_travelmap_westmap",
                              "assets/levels/levelext/rm_memoryroom/map_lght_left"),
                      Picture("spr_memoryroom_travelmap_southmap",
                              "assets/levels/levelext/rm_memoryroom/map_lght_right")},
       .glow = "anm_travelmap_matches4_hh"});
  // Neither part of the map waits for the other or for the matches. The southern one comes from
  // the door, the western one from the outfit.
  use({.item = "southmap", .zone = "travelmap"});
  use({.item = "westmap", .zone = "travelmap"});
  // Runs for whichever of the three is last, so the clip of the whole map belongs to none of them
  // alone.
  together({.events = {"use_southmap", "use_westmap", "use_matches4"},
            .open = {PlayToEnd("anm_travelmap_whole", "aud_travelmap_whole")},
            .then = {Remark("bbt_travelmap_whole")}});
  // The same three events as in the group above; the two lists have to stay alike.
  door({.to = "ho_homuseum", .opened_by = {"use_southmap", "use_westmap", "use_matches4"}});
  // A group of one event, which no entry of this room brings about: it serves only to change the
  // room's picture. The picklock shown here is deleted again by the next group, once win_homuseum
  // has happened.
  together(
      {.events = {"map_open"},
       .room_after = {Delete("spr_memoryroom_travelmap_map"),
                      Show({"spr_memoryroom_travelmap_map_open", "spr_memoryroom_travelmap_picklock"})}});
  together({.events = {"win_homuseum"}, .room_after = {Delete("spr_memoryroom_travelmap_picklock")}});

  // The door glows by the same object as for the safety pin, but this use is the one that opens it
  // and the way to the hall.
  use({.item = "picklock4",
       .zone = "halldoor",
       .room_after = {Show("spr_memoryroom_halldoor_door_open"),
                      Delete("spr_memoryroom_halldoor_door_close")},
       .glow = "anm_halldoor_door_hh",
       .glow_sound = "aud_xx_door",
       .then = {Remark("bbt_halldoor_open")}});
  door({.to = "boardinghousehall", .opened_by = {"use_picklock4"}});

  // Two dogs without heads guard the flap below the cupboard.
  use({.item = "lefthead",
       .zone = "glasscupboard",
       .clip_goes = true,
       .zone_alone = {Show("spr_glasscupboard_lefthead")}});
  // This head is found on the guest in the hall after the pulse game, the left one under the flap
  // of the outfit. Each has a picture for when it is there alone.
  use({.item = "righthead",
       .zone = "glasscupboard",
       .clip_goes = true,
       .zone_alone = {Show("spr_glasscupboard_righthead")}});
  // The single heads are hidden before the clip that shows them together, or they would stand in
  // its way. The music box and the pipe appear in the room with the open flap and wait for both
  // events.
  together({.events = {"use_lefthead", "use_righthead"},
            .glow = "anm_glasscupboard_heads_hh",
            .open = {Hide({"spr_glasscupboard_lefthead", "spr_glasscupboard_righthead"}),
                     PlayToEnd("anm_glasscupboard_heads_open", "aud_dog_jaw")},
            .room_after = {
                Show({"spr_memoryroom_glasscupboard_head_open", "spr_memoryroom_glasscupboard_ipmusicbox",
                      "spr_memoryroom_glasscupboard_pipe"})}});
  take({.item = "ipmusicbox",
        .zone = "glasscupboard",
        .after = {"use_lefthead", "use_righthead"},
        .in_sight = true});
  // The pipe opens the outfit's drawer, without which neither pocket can be clicked.
  take({.item = "pipe",
        .zone = "glasscupboard",
        .after = {"use_lefthead", "use_righthead"},
        .in_sight = true});

  // The drawer of the outfit, with two pockets
  use({.item = "pipe",
       .zone = "travelersoutfit",
       .at_drop = {Show({"anm_travelersoutfit_clk_pocket_1", "anm_travelersoutfit_clk_pocket_2"})},
       .room_after = {Show("obj_memoryroom_travelersoutfit_drawer_open"),
                      Delete("spr_memoryroom_travelersoutfit_drawer_close")},
       .glow_sound = "aud_xx_drawer"});
  // The pockets wait for the pipe but not for each other. The click changes the image of an object
  // that the pipe's use has shown, so the names in both places must agree.
  click({.event = "clk_pocket_1",
         .zone = "travelersoutfit",
         .after = {"use_pipe"},
         .spots = {"obj_travelersoutfit_clk_pocket_1"},
         .sound = "aud_clk_pocket",
         .zone_after = {Picture("anm_travelersoutfit_clk_pocket_1",
                                "assets/levels/levelext/rm_memoryroom/anm_travelersoutfit_clk_pocket_1")},
         .room_after = {Show("spr_memoryroom_travelersoutfit_pocket_1")}});
  // The last piece bears the same name as the whole tail that it belongs to. The hall's fireplace
  // asks for the item by this name, too.
  take({.item = "peacocktail33",
        .zone = "travelersoutfit",
        .piece_of = "peacocktail33",
        .after = {"clk_pocket_1"}});
  click({.event = "clk_pocket_2",
         .zone = "travelersoutfit",
         .after = {"use_pipe"},
         .spots = {"obj_travelersoutfit_clk_pocket_2"},
         .sound = "aud_clk_pocket",
         .zone_after = {Picture("anm_travelersoutfit_clk_pocket_2",
                                "assets/levels/levelext/rm_memoryroom/anm_travelersoutfit_clk_pocket_2")},
         .room_after = {Show("spr_memoryroom_travelersoutfit_pocket_2")}});
  // One of the three parts of the river model in the hall, so the chest there can't be opened
  // before this pocket.
  take({.item = "coppertower", .zone = "travelersoutfit", .after = {"clk_pocket_2"}});
}

template struct Registered<rm_memoryroom, "rm_memoryroom">;
