// The hall of Kestrelmoor: the butler lets the heroine in, and a star of four pieces opens the way on.
#include "content/story_room.h"

// Lays out the hall so that two talks with Rivoru come first and four zones then feed each other.
// The first talk enables the drop of the vantryid, the drop leads to the second talk, and the work
// in the zones waits for that. The sailboatmodel from the window opens the stand at corridordoor;
// the knightstatuette from there and the crestshield from the pictures open the fireplace shelf;
// its pincers open the flap under the window. The seamripper from the flap frees a piece of the
// star, and the star leads through mgstar to the corridor.
class rm_hall : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

void rm_hall::Describe() {
  zone({.name = "window"});
  zone({.name = "fireplace", .frame = "under_frame"});
  zone({.name = "pictures"});
  zone({.name = "corridordoor"});
  note({.name = "fireplace_photo"});
  door({.to = "frontarea"});

  // Rivoru wants to see who comes at night, and then gives his piece of the star.
  story({.event = "dlg_rivoru1",
         .after = {"opn_hall"},
         .plays = {Wait(0.8), Talk("rivoru1", {"rivoru_refuses", "selvane_muses"}, "obj_hall_rivoru")},
         .room_after = {Enable("obj_hall_use_vantryid")},
         .then = {Music("audio/aud_before_action_mus")}});
  // anm_hall_rivoru is hidden at the drop because dlg_rivoru2 follows from this use and shows him
  // through obj_hall_rivoru.
  use({.item = "vantryid", .after = {"dlg_rivoru1"}, .at_drop = {Hide("anm_hall_rivoru")}});
  // Phrases are counted from one: selvane's, the first, goes with the vantryid, and Rivoru's, the
  // second, with the star34 that GiveFrom then adds to star44. gzz_hall_pictures is not revealed
  // with the other zones, because it waits for the woodenladder.
  story({.event = "dlg_rivoru2",
         .after = {"use_vantryid"},
         .plays = {Talk("rivoru2", {"selvane", "rivoru_welcomes"}, "obj_hall_rivoru",
                        {{.phrase = 1, .hands = "inv_vantryid"}, {.phrase = 2, .hands = "inv_star34"}})},
         .room_after = {GiveFrom("spr_hall_star34", "star34", "star44"), Delete("obj_hall_rivoru"),
                        Reveal({"gzz_hall_window", "gzz_hall_fireplace", "gzz_hall_corridordoor"}),
                        Enable("obj_hall_use_woodenladder")},
         .then = {Remark("bbt_hall_rivoru2"), Task("task1_4")}});
  tip({.page = "tutorial_location", .after = {"dlg_rivoru2"}});
  // dlg_rivoru2 ends this remark and starts the three single ones below, so the general and the
  // single remarks do not overlap.
  comment({.name = "furniture", .until = "dlg_rivoru2"});
  comment({.name = "clock", .after = {"dlg_rivoru2"}});
  comment({.name = "patch", .after = {"dlg_rivoru2"}});
  comment({.name = "stairs", .after = {"dlg_rivoru2"}});
  comment({.name = "portraits", .zone = "pictures"});
  collect({.thing = "1_1"});
  clue({.name = "pearl", .after = {"dlg_rivoru2"}});
  clue({.name = "footprints", .after = {"dlg_rivoru2"}});

  // The stand at the corridor door
  take({.item = "gardengnome33",
        .zone = "corridordoor",
        .piece_of = "gardengnome33",
        .after = {"dlg_rivoru2"},
        .zone_after = {Delete("spr_corridordoor_gardengnome33_over")}});

  // Behind the curtain
  use({.item = "curtaintieback",
       .zone = "window",
       .after = {"dlg_rivoru2"},
       .room_after = {Show("spr_hall_window_curtain_open"), Delete("spr_hall_window_curtain_close")},
       .glow_sound = "aud_xx_curtain"});
  clue({.name = "hand1", .zone = "window", .after = {"use_curtaintieback"}, .counts = true});
  take({.item = "sailboatmodel", .zone = "window", .after = {"use_curtaintieback"}});
  // inv_ipbrokenladder does the mending and also wants the hammer from the corridordoor, so the
  // stand there has to be opened before the pictures can be reached.
  take({.item = "ipbrokenladder", .zone = "window", .after = {"use_curtaintieback"}});

  // The stand disappears with this use, so takes_first sees to the gardengnome33 before that.
  use({.item = "sailboatmodel",
       .zone = "corridordoor",
       .after = {"dlg_rivoru2"},
       .takes_first = {"gardengnome33"},
       .room_after = {Show("spr_hall_corridordoor_cap_open"), Delete("spr_hall_corridordoor_stand")},
       .glow_sound = "aud_xx_stand_glow"});
  take({.item = "hammer", .zone = "corridordoor", .after = {"use_sailboatmodel"}});
  take({.item = "knightstatuette", .zone = "corridordoor", .after = {"use_sailboatmodel"}});

  // The ladder, mended, leads up to the pictures.
  use({.item = "woodenladder", .after = {"dlg_rivoru2"}, .room_after = {Reveal("gzz_hall_pictures")}});
  collect({.piece = 3, .zone = "pictures"});
  take({.item = "crestshield", .zone = "pictures", .after = {"use_woodenladder"}, .in_sight = true});

  // Knight and shield open the shelf over the fireplace.
  use({.item = "knightstatuette", .zone = "fireplace", .after = {"dlg_rivoru2"}});
  use({.item = "crestshield", .zone = "fireplace", .after = {"dlg_rivoru2"}});
  together({.events = {"use_knightstatuette", "use_crestshield"},
            .glow = "anm_fireplace_shelf_hh",
            .glow_sound = "aud_xx_metal_glow",
            .open = {PlayToEnd("anm_fireplace_shelf_open", "aud_hide_open")},
            .room_after = {Show("spr_hall_fireplace_shelf_open")}});
  take({.item = "pincers", .zone = "fireplace", .after = {"use_knightstatuette", "use_crestshield"}});
  take({.item = "gauntlet", .zone = "fireplace", .after = {"use_knightstatuette", "use_crestshield"}});

  // The flap under the window
  use({.item = "pincers",
       .zone = "window",
       .after = {"use_curtaintieback"},
       .in_sight = true,
       .room_after = {Show("spr_hall_window_cap_open"), Delete("spr_hall_window_cap_close")},
       .glow_sound = "aud_xx_window"});
  take({.item = "seamripper", .zone = "window", .after = {"use_pincers"}});
  // inv_ipturtle turns it into the flatworld that opens the chest in rm_rizidursoffice, so the
  // office cannot be finished without it.
  take({.item = "ipturtle", .zone = "window", .after = {"use_pincers"}});

  // The seam behind the shield
  use({.item = "seamripper",
       .zone = "pictures",
       .after = {"use_woodenladder"},
       .takes_first = {"crestshield"},
       .room_after = {Show("spr_hall_pictures_hole_open"), Delete("spr_hall_pictures_hole_close")},
       .glow_sound = "aud_xx_rope"});
  // The whole star bears the same name as this piece, so star44 means one piece here and the
  // finished star in the use below.
  take({.item = "star44", .zone = "pictures", .piece_of = "star44", .after = {"use_seamripper"}});
  take({.item = "diamondring", .zone = "pictures", .after = {"use_seamripper"}});

  // The whole star opens the door.
  use({.item = "star44",
       .zone = "corridordoor",
       .after = {"dlg_rivoru2"},
       .takes_first = {"hammer", "knightstatuette"},
       .room_after = {Delete("spr_hall_corridordoor_mg_cap")},
       .then = {CloseZone()}});
  minigame({.name = "mgstar",
            .after = {"use_star44"},
            .plays = {Play("anm_mgstar_win", "aud_disk_slide")},
            .room_after = {Delete("spr_hall_corridordoor_mg_start")}});
  // The door below waits for see_corridor_open and not for win_mgstar, which puts the opening
  // animation between the won minigame and the way out.
  story({.event = "see_corridor_open",
         .after = {"win_mgstar"},
         .plays = {PlayToEnd("anm_hall_corridor_open", "aud_door_open")}});
  door({.to = "corridor", .opened_by = {"see_corridor_open"}});

  // The poker, from the corridor, stirs up the ashes.
  use({.item = "poker",
       .zone = "fireplace",
       .after = {"dlg_rivoru2"},
       .not_with = {"gauntlet"},
       .room_after = {Delete("spr_hall_fireplace_mho"), Show("spr_hall_fireplace_raked")}});
  // By the time this search can start, the poker has replaced spr_hall_fireplace_mho with the
  // raked ashes. The birdpendant comes as the prize and therefore has no take of its own.
  search({.zone = "fireplace",
          .after = {"use_poker"},
          .tasks = {"obj_1", "obj_2", "obj_3", "obj_4", "obj_5", "obj_6", "obj_7"},
          .last_appears = "anm_fireplace_miniho_win",
          .last_sound = "aud_brick_fall",
          .list_at = {430, -5},
          .list_size = {160, 460},
          .tutorial = "tutorial_miniho2",
          .prize = "birdpendant"});
}

template struct Registered<rm_hall, "rm_hall">;
