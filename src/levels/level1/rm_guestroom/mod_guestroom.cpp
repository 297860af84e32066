// The guest room: locked in for the night, the heroine finds another way to open a door.
#include "content/story_room.h"
#include "levels/level1/rm_guestroom/dolls.h"

// Lays out the guest room as a chain of events named in strings: the use of an item is awaited
// elsewhere as use_ plus its name, a won puzzle as win_ plus its name. The windingkey goes into
// the doll carried in from the office, the doll opens the dollhouse, its puzzle yields the chisel,
// and the chisel uncovers what the bed and the dollhouse roof need. The bed has to come before the
// roof, because it holds the glue. The roof gives the dropper, which joins the acidvial at
// closeddoor and opens the corridor.
class rm_guestroom : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

void rm_guestroom::Describe() {
  zone({.name = "dollhouse"});
  zone({.name = "bed"});
  zone({.name = "closeddoor"});
  note({.name = "bed_note"});

  // see_transition is the story in rm_rizidursoffice that ends with Go to this room.
  room({.after = {"see_transition"}, .first_visit = {Remark("bbt_guestroom_open"), Task("task1_7")}});
  comment({.name = "bellrope", .after = {"opn_guestroom"}});
  comment({.name = "nightstand"});
  comment({.name = "washstand"});
  comment({.name = "window"});
  comment({.name = "mirror"});
  comment({.name = "mousehole"});
  comment({.name = "lady"});
  comment({.name = "armchair"});
  collect({.piece = 6, .zone = "bed"});

  // A doll at the porch opens the front of the doll's house.
  take({.item = "windingkey", .zone = "bed"});
  use({.item = "automaticdoll",
       .zone = "dollhouse",
       .at_drop = {Reveal("obj_dollhouse_mmg")},
       .room_after = {Delete("spr_guestroom_dollhouse_wall")},
       .glow_sound = "aud_xx_windows_doll"});
  // The puzzle plays in obj_dollhouse_mmg, the very object that the automaticdoll reveals at its
  // drop, so both must keep the same name.
  puzzle<Dolls>(
      {.name = "dollhouse",
       .zone = "dollhouse",
       .after = {"use_automaticdoll"},
       .area = "obj_dollhouse_mmg",
       .plays = {PlayToEnd("anm_dollhouse_mmg_win", "aud_get_chisel")},
       .room_after = {Show("spr_guestroom_dollhouse_mmg_win"), Delete("spr_guestroom_dollhouse_mmg")}});
  take({.item = "chisel", .zone = "dollhouse", .after = {"win_dollhouse"}, .also = {"atombadge14"}});
  take({.item = "atombadge14", .zone = "dollhouse", .piece_of = "atombadge24", .after = {"win_dollhouse"}});

  // What the plaster covers
  use({.item = "chisel",
       .zone = "closeddoor",
       .not_with = {"acidvial"},
       .room_after = {Delete("spr_guestroom_closeddoor_chisel")},
       .glow_sound = "aud_xx_debris"});
  take({.item = "crystal2", .zone = "closeddoor", .after = {"use_chisel"}});
  take({.item = "carvedpiece", .zone = "closeddoor", .after = {"use_chisel"}});

  // Two crystals open the flap in the headboard.
  use({.item = "crystal1", .zone = "bed"});
  use({.item = "crystal2", .zone = "bed"});
  // Neither crystal names the other in an .after, so no order is set between them; the flap opens
  // with the second one, and the takes below wait for both.
  together({.events = {"use_crystal1", "use_crystal2"},
            .glow = "anm_bed_crystals_hh",
            .glow_sound = "aud_xx_bed",
            .open = {Take("windingkey"), PlayToEnd("anm_bed_cap_open", "aud_hide_open4")},
            .room_after = {Show("spr_guestroom_bed_cap_open"), Delete("spr_guestroom_bed_cap_close")}});
  take({.item = "glue", .zone = "bed", .after = {"use_crystal1", "use_crystal2"}, .also = {"paperclip"}});
  take({.item = "paperclip", .zone = "bed", .after = {"use_crystal1", "use_crystal2"}});

  // The hatch in the roof wants its sun back, and it must be glued on.
  use({.item = "glue",
       .zone = "dollhouse",
       .glow = "anm_dollhouse_carvedpiece_hh",
       .glow_sound = "aud_xx_boards_doll"});
  // The carvedpiece can be in hand before the glue: the chisel frees it, while the glue needs both
  // crystals. So a try without glue is a normal case, and falls_off names what answers it. The
  // drop clears the animation that the glue left on the roof.
  use({.item = "carvedpiece",
       .zone = "dollhouse",
       .after = {"use_glue"},
       .at_drop = {Delete("anm_dollhouse_use_glue"), At(1.09, {Noise("aud_hide_open6")})},
       .room_after = {Delete("spr_guestroom_dollhouse_cap")},
       .glow = "anm_dollhouse_carvedpiece_hh",
       .glow_sound = "aud_xx_boards_doll",
       .falls_off = "bbt_dollhouse_use_glue"});
  take({.item = "dropper", .zone = "dollhouse", .after = {"use_carvedpiece"}, .also = {"coin"}});
  take({.item = "coin", .zone = "dollhouse", .after = {"use_carvedpiece"}});

  // Acid, drop by drop, eats the lock.
  take({.item = "atombadge24", .zone = "closeddoor", .piece_of = "atombadge24"});
  use({.item = "acidvial",
       .zone = "closeddoor",
       .clip_goes = true,
       .zone_alone = {Show({"spr_closeddoor_acidvial", "spr_closeddoor_acidvial_sh",
                            "spr_closeddoor_acidvial_over", "spr_closeddoor_acidvial_stopper"})}});
  use({.item = "dropper",
       .zone = "closeddoor",
       .clip_goes = true,
       .zone_alone = {Show({"spr_closeddoor_dropper", "spr_closeddoor_dropper_sh"})}});
  together({.events = {"use_acidvial", "use_dropper"},
            .glow = "anm_closeddoor_lock_hh",
            .glow_sound = "aud_xx_door2",
            .open = {Take("atombadge24"), PlayToEnd("anm_closeddoor_open_lock", "aud_acid_handle")},
            .room_after = {Show("spr_guestroom_closeddoor_door_open"),
                           Delete("spr_guestroom_closeddoor_door_close")},
            .then = {Remark("bbt_closeddoor_open")}});
  // The story plays nothing; it joins the two uses into the single event see_glow, by which the
  // door below opens.
  story({.event = "see_glow", .after = {"use_acidvial", "use_dropper"}});
  door({.to = "corridor", .opened_by = {"see_glow"}, .leads_back = true});

  // These are gathered here but have no use in this room; the coin, for one, is asked for by
  // ho_hodragonflies.
  still_to_come({"inv_atombadge24", "inv_coin", "inv_paperclip"});
}

template struct Registered<rm_guestroom, "rm_guestroom">;
