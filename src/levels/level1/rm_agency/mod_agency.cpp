// The agency: the heroine opens a folder, a desk and a card index, and learns where the trail leads.
#include "content/story_room.h"
#include "levels/level1/rm_agency/ropes.h"
#include "levels/level1/rm_agency/safe.h"

class rm_agency : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

// The steps are tied together by event names. Taking an item is awaited elsewhere as "get_" and
// its name, using it as "use_", winning a puzzle as "win_". Renaming an item or puzzle therefore
// means changing each .after, .until and .events that waits for it, here and in the folder, whose
// matches wait for "use_letterknife".
void rm_agency::Describe() {
  // Each .zone below names one of these three. Steps without a zone belong to the room itself.
  zone({.name = "correspondence", .stays = true});
  zone({.name = "desktop", .stays = true});
  zone({.name = "cardindex", .stays = true});
  note({.name = "correspondence_note", .takes = "decorativehandle"});
  note({.name = "desktop_note"});
  note({.name = "desktop_photo"});

  // Rizidur brings the case and a folder.
  story({.event = "beg_level1", .plays = {Film("intro", "audio/aud_danger_1_mus", {{4, "aud_house_bell"}})}});
  room({});
  tip({.page = "tutorial_start", .after = {"opn_agency"}});
  // The folder handed over in this talk matters later: it gives the matches, without which the
  // card index stays dark and the cipher and magnet can't be used there.
  story({.event = "dlg_rizidur1",
         .after = {"opn_agency"},
         .plays = {Wait(0.8), Talk("rizidur1", {"rizidur_grieves", "selvane", "rizidur"},
                                   "spr_agency_rizidur", {{.phrase = 3, .hands = "inv_ipfolder"}})},
         .then = {Go("ho_hoghost")}});
  // The talk already goes there by itself. This door is a second way in, opened by the same event.
  door({.to = "ho_hoghost", .opened_by = {"dlg_rizidur1"}});
  // Ends with the event that starts the remarks on the door, pigeon, coat, umbrella and luggage
  // below.
  comment({.name = "furniture", .until = "dlg_rizidur2"});
  // Meanwhile he has leaned on the desk.
  together({.events = {"win_hoghost"},
            .room_after = {Delete("spr_agency_desktop_handle"),
                           Show("spr_agency_correspondence_decorativehandle")}});
  // Starts from the win in the other room, not from anything done here. Both talks use the sprite
  // of Rizidur, so it is deleted only after this second one. The same event lets the handle and
  // the glass cutter be taken.
  story({.event = "dlg_rizidur2",
         .after = {"win_hoghost"},
         .plays = {Wait(0.4), Talk("rizidur2", {"rizidur_bows", "selvane_reads", "rizidur_starts"},
                                   "spr_agency_rizidur")},
         .room_after = {Reveal("obj_agency_gates"), Delete("spr_agency_rizidur")},
         .then = {Remark("bbt_agency_rizidur2"), Music("audio/aud_danger_2_mus"), Task("task1_1")}});
  // The tutorial pages follow one another: these two end when the handle is taken, and page 3_1
  // lasts from then until it is used.
  tip({.page = "tutorial_page_1", .after = {"dlg_rizidur2"}, .until = "get_decorativehandle"});
  tip({.page = "tutorial_page_2", .after = {"dlg_rizidur2"}, .until = "get_decorativehandle"});
  tip({.page = "tutorial_page_3_1", .after = {"get_decorativehandle"}, .until = "use_decorativehandle"});

  comment({.name = "door", .after = {"dlg_rizidur2"}});
  comment({.name = "pigeon", .after = {"dlg_rizidur2"}});
  comment({.name = "coat", .after = {"dlg_rizidur2"}});
  comment({.name = "umbrella", .after = {"dlg_rizidur2"}});
  comment({.name = "luggage", .after = {"dlg_rizidur2"}});
  comment({.name = "telephone", .zone = "desktop"});
  comment({.name = "drawer", .zone = "desktop"});
  collect({.piece = 1, .zone = "correspondence"});

  // The drawer of the desk
  take({.item = "glasscutter", .zone = "correspondence", .after = {"dlg_rizidur2"}});
  take({.item = "decorativehandle",
        .zone = "correspondence",
        .after = {"dlg_rizidur2"},
        .also = {"glasscutter"}});
  // No .after is needed, since the handle itself can't be taken before "dlg_rizidur2".
  use({.item = "decorativehandle",
       .zone = "desktop",
       .at_drop = {Reveal("spr_desktop_note")},
       .room_after = {Show("spr_agency_desktop_drawer_open")},
       .glow_sound = "aud_xx_drawer"});
  // The drawer starts two branches. The letter knife opens the folder for the matches, and the
  // cipher is needed for the safe once the matches are used.
  take({.item = "cipher", .zone = "desktop", .after = {"use_decorativehandle"}});
  take({.item = "letterknife", .zone = "desktop", .after = {"use_decorativehandle"}});
  tip({.page = "tutorial_deploy", .after = {"get_letterknife"}});

  // The dark card index
  use({.item = "matches",
       .zone = "cardindex",
       .clip_goes = true,
       .zone_after = {Run("anm_cardindex_fire_static")},
       .room_after = {Show("obj_agency_cardindex_fire")}});
  story({.event = "see_breaking",
         .zone = "cardindex",
         .after = {"use_matches"},
         .plays = {Film("breaking", "", {{2, "aud_glass_shatters"}})},
         .zone_after = {Show("anm_cardindex_magnet_hh")},
         .room_after = {Show("spr_agency_cardindex_torn")},
         .then = {Remark("bbt_cardindex_breaking"), Task("task1_2")}});
  tip({.page = "tutorial_task", .after = {"see_breaking"}});
  comment({.name = "cards", .zone = "cardindex", .after = {"see_breaking"}});
  // The cipher lies in the drawer beside the letter knife, so the player can have it before there
  // is light. This .after makes it wait.
  use({.item = "cipher", .zone = "cardindex", .after = {"use_matches"}});
  // The name gives "win_cardindex1", while the ropes in the same zone give "win_cardindex". The
  // two differ by one character and release different items, so they mustn't be mixed up.
  puzzle<Safe>(
      {.name = "cardindex1",
       .zone = "cardindex",
       .after = {"use_cipher"},
       .area = "obj_cardindex_mmg1",
       .has_buttons = false,
       .plays = {PlayToEnd("anm_cardindex_mmg1_win", "aud_safe_open")},
       .room_after = {Show("spr_agency_cardindex_door_open"), Delete("spr_agency_cardindex_door_close")},
       .then = {Remark("bbt_cardindex_open")}});
  // The safe feeds both halves of the box on the desk: monogram s directly, and monogram h through
  // the cabinet that this key card opens.
  take({.item = "keycard", .zone = "cardindex", .after = {"win_cardindex1"}});
  take({.item = "monograms", .zone = "cardindex", .after = {"win_cardindex1"}});

  // The cabinet of the correspondence
  use({.item = "keycard",
       .zone = "correspondence",
       .room_after = {Show("spr_agency_correspondence_cap_open"),
                      Delete("spr_agency_correspondence_cap_close")},
       .glow_sound = "aud_xx_cabinet_door"});
  take({.item = "monogramh", .zone = "correspondence", .after = {"use_keycard"}});

  // Both monograms open the box on the desk.
  use({.item = "monograms",
       .zone = "desktop",
       .clip_goes = true,
       .zone_alone = {Show("spr_desktop_monograms")}});
  // Neither monogram names the other in its .after, so they can be set in either order, each with
  // its own picture.
  use({.item = "monogramh",
       .zone = "desktop",
       .clip_goes = true,
       .zone_alone = {Show("spr_desktop_monogramh")}});
  // This step has no event name of its own, so the items in the box wait for both monogram events
  // instead.
  together({.events = {"use_monograms", "use_monogramh"},
            .glow = "anm_desktop_cap_hh",
            .glow_sound = "aud_xx_casket",
            .open = {PlayToEnd("anm_desktop_cap_open", "aud_casket_open")},
            .room_after = {Delete("spr_agency_desktop_box_close"), Show("spr_agency_desktop_box_open")}});
  take({.item = "vantryid", .zone = "desktop", .after = {"use_monograms", "use_monogramh"}});
  take({.item = "magnet",
        .zone = "desktop",
        .after = {"use_monograms", "use_monogramh"},
        .also = {"vantryid"}});

  // The shelf behind the cards holds the address.
  use({.item = "magnet",
       .zone = "cardindex",
       .after = {"use_matches"},
       .room_after = {Show("spr_agency_cardindex_shelf_open")},
       .glow_sound = "aud_xx_drawer2"});
  // Won, the paper moves off and its area is hidden before the parcel and the address are shown.
  // The address below waits for this puzzle's "win_cardindex".
  puzzle<Ropes>(
      {.name = "cardindex",
       .zone = "cardindex",
       .after = {"use_magnet"},
       .area = "obj_cardindex_mmg",
       .drag_mode = false,
       .plays = {Beside({Slowly({Hide("obj_cardindex_mmg_items")}, 0.5)}),
                 Move("obj_cardindex_mmg_items", {{"obj_cardindex_mmg_loose", 0.2, 0.5}}),
                 Hide("obj_cardindex_mmg"), Show("spr_cardindex_parcel"), Reveal("spr_cardindex_address"),
                 Play("anm_cardindex_mmg_win", "aud_paper_open")}});
  // Closing the zone leads back to the room, where the trip, which names no zone, takes place.
  take({.item = "address", .zone = "cardindex", .after = {"win_cardindex"}, .then = {CloseZone()}});
  // Three things gate the way out. The glass cutter has been within reach since the second talk
  // and the identity card since the box was opened, so either may still be missing when the
  // address is found. Only the address is removed here; the other two are left alone.
  story({.event = "see_trip",
         .after = {"get_address", "get_glasscutter", "get_vantryid"},
         .plays = {Film("trip")},
         .room_after = {Remove("address"), Delete("obj_agency_use_address")},
         .then = {Go("rm_frontarea")}});
  // Nothing waits for "use_address": the trip starts from "get_address" and deletes the address's
  // own target in the room.
  use({.item = "address", .never = true});
}

template struct Registered<rm_agency, "rm_agency">;
