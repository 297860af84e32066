// The secret room: a red lamp, photographs of the heroine hung up to dry, and a suitcase packed for a flight.
#include "content/story_room.h"
#include "levels/levelext/rm_secretroom/hidden_books.h"

class rm_secretroom : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

// The zones depend on each other. The suitcase's coin pays the dressing table, whose weight helps
// to open the clock; the clock's paper ball holds the buckle for the suitcase. The bookshelf runs
// apart until its clock hands come back to the clock.
void rm_secretroom::Describe() {
  zone({.name = "suitcase", .frame = "not_frame", .close_at = Point{320, -130}});
  zone({.name = "dressingtable4", .frame = "not_frame", .close_at = Point{320, -190}});
  zone({.name = "clock4", .frame = "under_frame", .at = {512, 400}});
  zone({.name = "bookshelf"});
  door({.to = "boardinghousehall"});

  room({.first_visit = {Music("audio/aud_danger_1_mus"), Remark("bbt_secretroom_open")}});
  clue({.name = "suitcase", .after = {"opn_secretroom"}});
  collect({.piece = 19, .zone = "dressingtable4"});

  for (const Name there : {Name("double"), Name("plan"), Name("bench")}) comment({.name = there});
  for (const Name disguise : {Name("blonde"), Name("curls"), Name("passports")})
    comment({.name = disguise, .zone = "dressingtable4"});
  comment({.name = "head", .zone = "bookshelf"});
  // This remark fits only between the drawing and the solved shelf, while painted and real books
  // still have to be told apart.
  comment({.name = "painted", .zone = "bookshelf", .after = {"use_bookdrawing"}, .until = "win_bookshelf"});

  // The drawer wants to be paid.
  take({.item = "collectcoin", .zone = "suitcase"});
  // One of three pieces of newspaperpart44 in this room; the others are in the clock and behind
  // the bookshelf.
  take({.item = "newspaperpart14", .zone = "dressingtable4", .piece_of = "newspaperpart44"});
  // The piece lies in the way: the coin is accepted only after it is taken.
  use({.item = "collectcoin", .zone = "dressingtable4", .takes_first = {"newspaperpart14"}});
  // Weight and tweezers both wait for the one coin, and either can be taken first.
  take({.item = "clockweight", .zone = "dressingtable4", .after = {"use_collectcoin"}});
  take({.item = "tweezers", .zone = "dressingtable4", .after = {"use_collectcoin"}});

  // With pendulum and weight the clock opens its door, and lifts what hung at the chain's other end.
  constexpr Name ball = "anm_clock4_clk_newspaperpart24";
  // Pendulum and weight are separate events, so they can be hung in either order; together reacts
  // to the second.
  use({.item = "pendulum", .zone = "clock4"});
  use({.item = "clockweight", .zone = "clock4"});
  // .open is the scene that plays once: the lock element rises, is taken, and the paper ball shows
  // while the clock opens. .zone_after shows the ball as well, since that is the state which has
  // to stay.
  together(
      {.events = {"use_pendulum", "use_clockweight"},
       .open = {Move("spr_clock4_lockelement", {{"obj_clock4_lifted", 0, 0.35}}), Take("lockelement"),
                At(0.25, {Show(ball)}), PlayToEnd("anm_clock4_cap_open", "aud_clock_open")},
       .zone_after = {Show(ball)},
       .room_after = {Show("spr_secretroom_clock4_cap_open"), Delete("spr_secretroom_clock4_cap_close")}});
  // The Take in the scene above refers to this pickup, so it needs the same two events.
  take({.item = "lockelement",
        .zone = "clock4",
        .after = {"use_pendulum", "use_clockweight"},
        .in_sight = true});
  // The click doesn't take anything. It gives the ball its unfolded picture, and the pickups of
  // the newspaper piece and the buckle wait for it.
  click({.event = "clk_newspaperpart24",
         .zone = "clock4",
         .after = {"use_pendulum", "use_clockweight"},
         .spots = {"obj_clock4_clk_newspaperpart24"},
         .sound = "aud_clk_crumple",
         .zone_after = {Picture(ball,
                                "assets/levels/levelext/rm_secretroom/anm_clock4_clk_newspaperpart24_open")},
         .room_after = {Delete("spr_secretroom_clock4_paper")}});
  take({.item = "newspaperpart24",
        .zone = "clock4",
        .piece_of = "newspaperpart44",
        .after = {"clk_newspaperpart24"},
        .also = {"snakebuckle"}});
  take({.item = "snakebuckle", .zone = "clock4", .after = {"clk_newspaperpart24"}});
  // The open ball shows both things, so it may go only when both are taken. Deleted with the
  // first, it would take the other's picture along.
  together({.events = {"get_newspaperpart24", "get_snakebuckle"}, .zone_after = {Delete(ball)}});

  // The suitcase
  use({.item = "snakebuckle",
       .zone = "suitcase",
       .takes_first = {"collectcoin"},
       .room_after = {Show("spr_secretroom_suitcase_cap_open"), Delete("spr_secretroom_suitcase_cap_close")},
       .glow_sound = "aud_xx_suitcase",
       .then = {Remark("bbt_suitcase_open")}});
  // The buckle opens both the lid and this door; the coin has to be out of the suitcase before.
  door({.to = "ho_hoculpritsstuff", .opened_by = {"use_snakebuckle"}});
  // A single event is enough for together. The win comes from another place and clears its mark
  // from the suitcase here.
  together({.events = {"win_hoculpritsstuff"}, .room_after = {Delete("spr_secretroom_suitcase_ho")}});

  // The drawing shows which books are real.
  take({.item = "glue4", .zone = "bookshelf"});
  // The glue has to be taken off the shelf before the drawing can be used.
  use({.item = "bookdrawing", .zone = "bookshelf", .takes_first = {"glue4"}});
  // Its win is awaited as win_bookshelf, after .name, by the handle, the newspaper piece and the
  // spoon. The clickable books go before the whole row slides, or they would stay standing in
  // front of it.
  puzzle<HiddenBooks>(
      {.name = "bookshelf",
       .zone = "bookshelf",
       .after = {"use_bookdrawing"},
       .area = "obj_bookshelf_interactive",
       .has_buttons = false,
       .plays = {Delete("obj_bookshelf_click_anim"), PlayToEnd("anm_bookshelf_win", "aud_bookshelf_slide")},
       .room_after = {Delete("spr_secretroom_bookshelf_books"),
                      Show({"spr_secretroom_bookshelf_win", "spr_secretroom_bookshelf_open_secret"})}});
  take({.item = "boxhandle",
        .zone = "bookshelf",
        .after = {"win_bookshelf"},
        .also = {"newspaperpart34"},
        .in_sight = true});
  take({.item = "newspaperpart34",
        .zone = "bookshelf",
        .piece_of = "newspaperpart44",
        .after = {"win_bookshelf"},
        .in_sight = true});

  // The hatch
  use({.item = "basementkey", .then = {Remark("bbt_secretroom_hatch")}});
  // The key is used in the room itself, without a zone, and the same event opens the way down.
  door({.to = "basement", .opened_by = {"use_basementkey"}});

  // A long spoon brings the clock its hands, and the clock gives what it kept behind its dial.
  use({.item = "cocktailspoon",
       .zone = "bookshelf",
       .after = {"win_bookshelf"},
       .not_with = {"tweezers"},
       .glow_sound = "aud_xx_arrows"});
  take({.item = "clockhands", .zone = "bookshelf", .after = {"use_cocktailspoon"}});
  // Opening the clock is not enough: the paper ball must have been unfolded too, as the condition
  // is clk_newspaperpart24. The old picture of the hands' place goes only after the run.
  use({.item = "clockhands",
       .zone = "clock4",
       .after = {"clk_newspaperpart24"},
       .in_sight = true,
       .plays = {Play("vid_clock4_clockhands", "aud_clock_runs"), Wait(0.1),
                 Play("anm_clock4_use_clockhands", "aud_use_clockhands_secretroom")},
       .zone_after = {Delete("spr_clock4_clockhands_back")},
       .room_after = {Show("spr_secretroom_clock4_clockface_open"),
                      Delete("spr_secretroom_clock4_clockface_close")}});
  // It lies behind the dial, which only the hands open.
  take({.item = "pawfigurine", .zone = "clock4", .after = {"use_clockhands"}});
}

template struct Registered<rm_secretroom, "rm_secretroom">;
