// The servants' house: a fridge, a clock and a stove, and the door that the butler keeps locked.
#include "content/story_room.h"
#include "levels/level2/rm_servantshouse/clock.h"

class rm_servantshouse : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

// The order of play follows from the events, not from the lines. The snowflakes give the last of
// the clock's numbers, the clock gives the crowbar, the crowbar opens the oven with the keychain,
// and the keychain opens the cover over the coat. The right side of the fridge comes later, as its
// handle needs the hardener from the butler's room.
void rm_servantshouse::Describe() {
  constexpr Name crowbar = "vid_kitchenstove_crowbar";

  zone({.name = "mannequin", .frame = "not_frame", .close_at = Point{200, -170}});
  zone({.name = "fridge"});
  zone({.name = "clock", .frame = "under_frame", .at = {512, 400}});
  zone({.name = "kitchenstove"});
  zone({.name = "butlersdoor", .frame = "not_frame", .close_at = Point{290, -200}});
  note({.name = "mannequin_note"});
  door({.to = "backyard"});

  collect({.piece = 9, .zone = "clock"});

  // Two snowflakes open the left side of the fridge.
  comment({.name = "cat"});
  comment({.name = "bucket"});
  comment({.name = "plate"});
  comment({.name = "bricks"});
  comment({.name = "laundry"});
  comment({.name = "almond"});
  comment({.name = "bells"});
  comment({.name = "portrait", .zone = "clock"});
  comment({.name = "kettle", .zone = "kitchenstove"});
  comment({.name = "drawers", .zone = "kitchenstove"});
  // Has to be out of the way before the keychain opens the cover, hence .takes_first there.
  take({.item = "snowflake2", .zone = "mannequin"});
  // The first of four pins for the sideboard in the butler's room. It hangs on no event, but it is
  // taken before the ceramiccandy opens the right door.
  take({.item = "metaldowel14", .zone = "fridge", .piece_of = "metaldowel44"});
  // Either snowflake may come first. The picture in .zone_alone is for one without the other; once
  // both are in, together() below opens the door.
  use({.item = "snowflake1",
       .zone = "fridge",
       .clip_goes = true,
       .zone_alone = {Show("spr_fridge_snowflake1")}});
  use({.item = "snowflake2",
       .zone = "fridge",
       .clip_goes = true,
       .zone_alone = {Show("spr_fridge_snowflake2")}});
  // The room changes its picture here and not in the two uses, because a single snowflake leaves
  // the door shut.
  together({.events = {"use_snowflake1", "use_snowflake2"},
            .glow = "anm_fridge_snowflakes_hh",
            .glow_sound = "aud_xx_doors_fridge",
            .open = {PlayToEnd("anm_fridge_door_open", "aud_fridge_open")},
            .room_after = {Show("spr_servantshouse_fridge_door1_open"),
                           Delete("spr_servantshouse_fridge_door1_close")}});
  // The last piece of the clock's numbers; 14, 24 and 34 lie in the storeroom. The clock asks for
  // the whole, which bears the same name as this piece.
  take({.item = "clocknumbers44",
        .zone = "fridge",
        .piece_of = "clocknumbers44",
        .after = {"use_snowflake1", "use_snowflake2"}});
  // Goes to the rusted vice in the butler's room.
  take({.item = "greasejar", .zone = "fridge", .after = {"use_snowflake1", "use_snowflake2"}});

  // With all its numbers, the clock can be set.
  take({.item = "ipbrokencandy", .zone = "clock"});
  // The broken handle lies in the clock's zone and comes out first. This use is what makes the
  // puzzle below available.
  use({.item = "clocknumbers44",
       .zone = "clock",
       .takes_first = {"ipbrokencandy"},
       .glow_sound = "aud_xx_clock",
       .then = {Remark("bbt_clock_weights")}});
  // The hands are turned by cords, which Clock binds itself. Solving it gives win_clock, and with
  // that the door opens on the resin and the crowbar.
  puzzle<Clock>(
      {.name = "clock",
       .zone = "clock",
       .after = {"use_clocknumbers44"},
       .area = "obj_clock_mmg",
       .in_sight = true,
       .has_buttons = false,
       .plays = {PlayToEnd("anm_clock_door_open", "aud_casket_open_servantshouse")},
       .room_after = {Show({"spr_servantshouse_clock_mmg2", "spr_servantshouse_clock_door_open"}),
                      Delete({"spr_servantshouse_clock_mmg1", "spr_servantshouse_clock_door_close"})},
       .then = {Remark("bbt_clock_open")}});
  // One half of the repair in inv_ipbrokencandy; the hardener from the butler's vice is the other.
  take({.item = "epoxyresin", .zone = "clock", .after = {"win_clock"}});
  take({.item = "crowbar", .zone = "clock", .after = {"win_clock"}});

  // The oven
  take({.item = "iptornstrainer", .zone = "kitchenstove"});
  // The strainer is taken before the oven is forced. The clip with the door stays in the zone
  // until the frozenitem is put in, whose .at_drop deletes it.
  use({.item = "crowbar",
       .zone = "kitchenstove",
       .takes_first = {"iptornstrainer"},
       .plays = {Move(crowbar, {{"", -0.3, 0.4}, {"", -0.1, 0.2}, {"", -0.5, 0.4}},
                      "aud_use_crowbar_servantshouse"),
                 Beside({Move(crowbar, {{"obj_kitchenstove_away", -0.4, 0.3}})}),
                 Play("anm_kitchenstove_use_crowbar")},
       .room_after = {Delete("spr_servantshouse_kitchenstove_door")},
       .glow_sound = "aud_xx_lock"});
  take({.item = "keychain", .zone = "kitchenstove", .after = {"use_crowbar"}});

  // Under the dust cover hangs the master's dress coat.
  use({.item = "keychain",
       .zone = "mannequin",
       .takes_first = {"snowflake2"},
       .room_after = {Show({"spr_servantshouse_mannequin2", "spr_servantshouse_mannequin_ho"}),
                      Delete({"spr_servantshouse_mannequin1", "spr_servantshouse_mannequin_note",
                              "spr_servantshouse_mannequin_over", "spr_servantshouse_mannequin_over2"})},
       .glow_sound = "aud_xx_zipper",
       .then = {Remark("bbt_mannequin_open")}});
  // The coat is a place of its own, reached once the keychain has opened the cover.
  door({.to = "ho_hodresscoat", .opened_by = {"use_keychain"}});
  // A single event is enough for together(). It serves here to change this room after something
  // that is won in the other place.
  together({.events = {"win_hodresscoat"}, .room_after = {Delete("spr_servantshouse_mannequin_ho")}});

  // Its pocket held the key of the butler's room.
  take({.item = "metaldowel24", .zone = "butlersdoor", .piece_of = "metaldowel44"});
  // Piece 24 of the pins is in this zone and is taken before the door is unlocked.
  use({.item = "butlerskey",
       .zone = "butlersdoor",
       .not_with = {"crowbar"},
       .takes_first = {"metaldowel24"},
       .glow_sound = "aud_xx_door2"});
  // The opening has an event of its own, and the way to the butler's room waits for it instead of
  // use_butlerskey. So nobody can go through before the door has been seen to open.
  story({.event = "see_butlersdoor_open",
         .after = {"use_butlerskey"},
         .plays = {PlayToEnd("anm_servantshouse_butlersdoor_open", "aud_see_butlersdoor_open")}});
  door({.to = "rivorusroom", .opened_by = {"see_butlersdoor_open"}});

  // Behind the right door of the fridge all has frozen together.
  use({.item = "ceramiccandy",
       .zone = "fridge",
       .takes_first = {"metaldowel14"},
       .room_after = {Show("spr_servantshouse_fridge_door2_open"),
                      Delete("spr_servantshouse_fridge_door2_close")},
       .glow_sound = "aud_xx_doors_fridge"});
  // The frozenitem has no take() of its own, as the search hands it out as its prize. Afterwards
  // its objects are deleted from the zone and its pictures from the room.
  search({.zone = "fridge",
          .after = {"use_ceramiccandy"},
          .tasks = {"obj_1", "obj_2", "obj_3", "obj_4", "obj_5", "obj_6"},
          .pair = {"_1", "_2"},
          .pair_sound = "aud_clk_ice",
          .list_at = {430, -10},
          .list_size = {160, 200},
          .prize = "frozenitem",
          .zone_after = {Delete("obj_fridge_mho")},
          .room_after = {Delete({"spr_servantshouse_fridge_miniho", "spr_servantshouse_fridge_miniho1"})}});
  // Needs the oven open and the keychain out of it. What the frozenitem sets free is taken below
  // after use_frozenitem.
  use({.item = "frozenitem",
       .zone = "kitchenstove",
       .after = {"use_crowbar"},
       .takes_first = {"keychain"},
       .at_drop = {Delete("anm_kitchenstove_use_crowbar")}});
  // Goes into the tool case in the butler's room, where the hammerbadge can't be used without it.
  take({.item = "keyholeplate", .zone = "kitchenstove", .after = {"use_frozenitem"}});
  // Becomes the net of the torn strainer.
  take({.item = "nylonstocking", .zone = "kitchenstove", .after = {"use_frozenitem"}});
}

// Instantiates the registration for this room explicitly, since nothing else here would.
template struct Registered<rm_servantshouse, "rm_servantshouse">;
