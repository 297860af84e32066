// Rizidur's office: what he has locked up of the bride who left him, and her last letter.
#include <numbers>

#include "content/story_room.h"

// Lays out the office as a web of events between two talks. The diamondring starts the first talk,
// which reveals the four zones. From there the folio yields the musiccylinder and the chest yields
// the keyshammers; both make the pianola play, which gives the last piece of celestialbody33, and
// that frees the carvedmirror. With the decorativemirror from the chest it starts the search for
// the letter. The letter brings on the second talk, with Rivoru, and the way to rm_guestroom.
class rm_rizidursoffice : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

void rm_rizidursoffice::Describe() {
  zone({.name = "collection"});
  zone({.name = "chest", .frame = "not_frame", .at = {512, 400}, .close_at = Point{340, -190}});
  zone({.name = "dressingtable"});
  zone({.name = "pianola"});
  door({.to = "corridor"});

  // Both sounds below share this condition: once the pianola plays, one belongs to everything
  // outside its zone and the other to the zone itself.
  const Names plays = {"use_musiccylinder", "use_keyshammers"};
  room({.first_visit = {Task("task1_5")},
        .sounds = {{.name = "piano_playing_rm", .outside = "pianola", .after = plays, .is_music = true},
                   {.name = "piano_playing_zz", .zone = "pianola", .after = plays, .is_music = true}}});

  // The ring makes him trust the heroine with his things.
  collect({.thing = "1_2"});
  use({.item = "diamondring", .at_drop = {Hide("anm_rizidursoffice_rizidur_static")}});
  // The four phrases are counted from one: the diamondring is in hand in 1 and 2, nothing in 3,
  // and in 4 Rizidur brings the celestialbody13 that GiveFrom then adds to celestialbody33. The
  // zones are revealed here, so what happens in them rests on dlg_rizidur3.
  story({.event = "dlg_rizidur3",
         .after = {"use_diamondring"},
         .plays = {Talk("rizidur3", {"selvane", "rizidur", "selvane_ponders", "rizidur"},
                        "obj_rizidursoffice_rizidur",
                        {{.phrase = 1, .hands = "inv_diamondring"},
                         {.phrase = 2, .hands = "inv_diamondring"},
                         {.phrase = 4, .hands = "inv_celestialbody13"}})},
         .room_after = {GiveFrom("spr_rizidursoffice_celestialbody13", "celestialbody13", "celestialbody33"),
                        Delete("obj_rizidursoffice_rizidur"),
                        Reveal({"gzz_rizidursoffice_collection", "gzz_rizidursoffice_chest",
                                "gzz_rizidursoffice_dressingtable", "gzz_rizidursoffice_pianola"})},
         .then = {Remark("bbt_rizidursoffice_rizidur3"), Task("task1_6")}});
  comment({.name = "furniture", .until = "dlg_rizidur3"});
  comment({.name = "desk", .after = {"dlg_rizidur3"}});
  comment({.name = "starclock", .after = {"dlg_rizidur3"}});
  comment({.name = "telescope", .after = {"dlg_rizidur3"}});
  comment({.name = "seapicture", .after = {"dlg_rizidur3"}});
  comment({.name = "cat", .after = {"dlg_rizidur3"}});
  comment({.name = "shelf", .zone = "collection"});
  comment({.name = "keys", .zone = "pianola", .until = "use_keyshammers"});
  comment({.name = "things", .zone = "dressingtable", .until = "use_carvedmirror"});
  comment({.name = "portrait", .zone = "dressingtable"});
  collect({.piece = 5, .zone = "collection"});
  // The note has an event name of its own because the search below lists clk_dressingtable in
  // read_first for its letter task. Renamed here alone, it would leave that task waiting for an
  // event that does not come.
  note({.name = "dressingtable_letter",
        .event = "clk_dressingtable",
        .zone = "dressingtable",
        .after = {"dlg_rizidur3"},
        .first_look = {PlayToEnd("anm_dressingtable_letter", "aud_clk_dressingtable")}});

  // Two locks open the drawer of the pianola.
  take({.item = "turnlock2", .zone = "dressingtable", .after = {"dlg_rizidur3"}});
  use({.item = "turnlock1", .zone = "pianola", .after = {"dlg_rizidur3"}});
  use({.item = "turnlock2", .zone = "pianola", .after = {"dlg_rizidur3"}});
  // The turnlock animations are deleted before the drawer moves, and their room sprites go with
  // the closed drawer; otherwise they would stay in the picture beside an open one.
  together(
      {.events = {"use_turnlock1", "use_turnlock2"},
       .glow = "anm_pianola_turnlocks_hh",
       .open = {Delete({"anm_pianola_use_turnlock1", "anm_pianola_use_turnlock2"}),
                PlayToEnd("anm_pianola_drawer_open", "aud_hide_open5")},
       .room_after = {Delete({"spr_rizidursoffice_pianola_turnlock1", "spr_rizidursoffice_pianola_turnlock2",
                              "spr_rizidursoffice_pianola_drawer_close"}),
                      Show("spr_rizidursoffice_pianola_drawer_open")}});
  take({.item = "whiteelephant",
        .zone = "pianola",
        .after = {"use_turnlock1", "use_turnlock2"},
        .also = {"smalldress"}});
  take({.item = "smalldress", .zone = "pianola", .after = {"use_turnlock1", "use_turnlock2"}});

  // The world on its turtle opens the chest: its ring, whole again, turns once.
  constexpr double full_turn = 2 * std::numbers::pi;
  take(
      {.item = "celestialbody23", .zone = "chest", .piece_of = "celestialbody33", .after = {"dlg_rizidur3"}});
  use({.item = "flatworld",
       .zone = "chest",
       .after = {"dlg_rizidur3"},
       .takes_first = {"celestialbody23"},
       .room_after = {Show("spr_rizidursoffice_chest_turtle")},
       .glow_sound = "aud_xx_chest",
       .then = {CloseZone()}});
  // full_turn is 2 times pi, about 6.28, so the ring ends at the angle where it began. The Delete
  // has to follow the Move, or nothing would be left to turn, and it clears the place for the win
  // animation.
  minigame({.name = "mgshell",
            .after = {"use_flatworld"},
            .plays = {Move("obj_mgshell_items", {{"", full_turn, 1}}, "audio/level1/aud_turn_sign"),
                      Delete({"obj_mgshell_items", "spr_mgshell_chest"}),
                      PlayToEnd("anm_mgshell_win", "aud_chest_open_rizidursoffice")},
            .room_after = {Delete({"spr_rizidursoffice_chest_cap_close", "spr_rizidursoffice_chest_turtle"}),
                           Show("spr_rizidursoffice_chest_cap_open")},
            .then = {Remark("bbt_mgshell_open")}});
  // The zone is mgshell, the minigame's own name, and not chest: both things are taken inside the
  // minigame once it is won.
  take({.item = "decorativemirror", .zone = "mgshell", .after = {"win_mgshell"}});
  take({.item = "keyshammers", .zone = "mgshell", .after = {"win_mgshell"}});

  // The leather book belongs on its stand.
  take({.item = "crystal1", .zone = "collection", .after = {"dlg_rizidur3"}});
  use({.item = "folio",
       .zone = "collection",
       .after = {"dlg_rizidur3"},
       .takes_first = {"crystal1"},
       .room_after = {Show({"spr_rizidursoffice_collection_folio_door_open",
                            "spr_rizidursoffice_collection_use_folio"}),
                      Delete({"spr_rizidursoffice_collection_folio",
                              "spr_rizidursoffice_collection_folio_door"})},
       .glow_sound = "aud_xx_stand"});
  take({.item = "musiccylinder", .zone = "collection", .after = {"use_folio"}});

  // A roll and hammers make the pianola play, and its cap springs open.
  use({.item = "musiccylinder",
       .zone = "pianola",
       .after = {"dlg_rizidur3"},
       .plays = {Play("vid_pianola_use_musiccylinder", "aud_use_musiccylinder_rizidursoffice")},
       .room_after = {Show("spr_rizidursoffice_pianola_musiccylinder")},
       .zone_alone = {Show("spr_pianola_musiccylinder")}});
  use({.item = "keyshammers",
       .zone = "pianola",
       .after = {"dlg_rizidur3"},
       .plays = {Play("vid_pianola_use_keyshammers", "aud_use_keyshammers_rizidursoffice")},
       .room_after = {Show("spr_rizidursoffice_pianola_keyshammers")},
       .zone_alone = {Show("spr_pianola_keyshammers")}});
  // Run starts the playing and lets the list go on, so the cap springs open 1.5 seconds later to a
  // pianola in motion. zone_after holds the same Run, so that it is still playing when the zone is
  // shown afterwards.
  together({.events = {"use_musiccylinder", "use_keyshammers"},
            .glow = "anm_pianola_cap_hh",
            .glow_sound = "aud_xx_hide",
            .open = {Run("vid_pianola_play"), Music("audio/level1/aud_piano_playing_zz_env", true), Wait(1.5),
                     PlayToEnd("anm_pianola_cap_open", "aud_hide_open3")},
            .zone_after = {Run("vid_pianola_play")},
            .room_after = {Delete("spr_rizidursoffice_pianola_cap"),
                           Show({"spr_rizidursoffice_pianola_musiccylinder",
                                 "spr_rizidursoffice_pianola_keyshammers"})},
            .then = {Remark("bbt_pianola_plays")}});
  // Three pieces make celestialbody33: 13 from Rizidur, 23 from the chest, and this one. The other
  // two come first, because use_keyshammers rests on win_mgshell, and that on use_flatworld with
  // its takes_first for celestialbody23. So this piece completes the set.
  take({.item = "celestialbody33",
        .zone = "pianola",
        .piece_of = "celestialbody33",
        .after = {"use_musiccylinder", "use_keyshammers"},
        .also = {"ipdoll"}});
  take({.item = "ipdoll", .zone = "pianola", .after = {"use_musiccylinder", "use_keyshammers"}});

  // Three lights back in the brass sky
  use({.item = "celestialbody33",
       .zone = "collection",
       .after = {"dlg_rizidur3"},
       .room_after = {Show("spr_rizidursoffice_collection_celestialbody33_door_open"),
                      Delete("spr_rizidursoffice_collection_celestialbody33_door")}});
  // Mirror and vial have the same condition and no order between them, so both takes delete
  // spr_collection_acidvial_m in the zone. The room's sprite goes with the take of the vial.
  take({.item = "carvedmirror",
        .zone = "collection",
        .after = {"use_celestialbody33"},
        .also = {"acidvial"},
        .zone_after = {Delete("spr_collection_acidvial_m")}});
  take({.item = "acidvial",
        .zone = "collection",
        .after = {"use_celestialbody33"},
        .zone_after = {Delete("spr_collection_acidvial_m")},
        .room_after = {Delete("spr_rizidursoffice_collection_acidvial_m")}});

  // Between both mirrors lies the letter that the bride left.
  use({.item = "decorativemirror", .zone = "dressingtable", .after = {"dlg_rizidur3"}});
  use({.item = "carvedmirror", .zone = "dressingtable", .after = {"dlg_rizidur3"}});
  together({.events = {"use_decorativemirror", "use_carvedmirror"},
            .open = {Play("anm_dressingtable_mirrors", "aud_mirrors_meet")},
            .zone_after = {Show("anm_dressingtable_miniho")},
            .then = {Remark("bbt_dressingtable_mirrors")}});
  // It waits for the same two events as the call above, so both mirrors must be in place. Its win
  // is awaited as win_dressingtable, after the zone and not after the prize.
  search({.zone = "dressingtable",
          .after = {"use_decorativemirror", "use_carvedmirror"},
          .tasks = {"bracelet", "brush", "letter", "parfum", "pendants", "lipstick"},
          .read_first = {"letter", "clk_dressingtable"},
          .pair = {"", "_m"},
          .list_at = {430, -10},
          .list_size = {160, 200},
          .tutorial = "tutorial_miniho1",
          .prize = "letter",
          .room_after = {Delete({"spr_rizidursoffice_dressingtable_ho_up_over",
                                 "spr_rizidursoffice_dressingtable_ho_beyond_over"})}});

  // Rivoru comes in, reads it, and leads the guest to her room.
  story({.event = "see_visit",
         .after = {"win_dressingtable"},
         .plays = {Film("visit")},
         .room_after = {Show("anm_rizidursoffice_rivoru_back"), Enable("obj_rizidursoffice_use_letter")}});
  // Rivoru passes from one animation to the next: see_visit shows anm_rizidursoffice_rivoru_back,
  // this drop deletes it and plays anm_rizidursoffice_rivoru_app, and dlg_rivoru3 talks through
  // that one and then deletes it. Without the first Delete he would be seen twice.
  use({.item = "letter",
       .after = {"see_visit"},
       .at_drop = {Delete("anm_rizidursoffice_rivoru_back")},
       .plays = {PlayToEnd("anm_rizidursoffice_rivoru_app", "aud_use_letter_rizidursoffice")}});
  story({.event = "dlg_rivoru3",
         .after = {"use_letter"},
         .plays = {Talk("rivoru3", {"rivoru_confesses", "selvane_reads", "rivoru_begs"},
                        "anm_rizidursoffice_rivoru_app", {{.phrase = 1, .hands = "inv_letter"}})},
         .room_after = {Delete("anm_rizidursoffice_rivoru_app")}});
  // Go leads into a room that opens only by its own chain, so what that chain needs from here is
  // demanded first: crystal1 for the bed, smalldress and ipdoll for the automaticdoll, acidvial
  // for the lock. If the ipdoll still lies in the pianola when the talk ends, the film waits for
  // it.
  story({.event = "see_transition",
         .after = {"dlg_rivoru3", "get_crystal1", "get_smalldress", "get_ipdoll", "get_acidvial"},
         .plays = {Film("transition", "audio/aud_danger_1_mus")},
         .then = {Go("rm_guestroom")}});
}

template struct Registered<rm_rizidursoffice, "rm_rizidursoffice">;
