// The agency: the heroine opens a folder, a desk and a card index, and learns where the trail leads.
#include "levels/common/room_module.h"

class rm_agency : public RoomModule {
  using RoomModule::RoomModule;
  void Describe() override;
};

void rm_agency::Describe() {
  zone({.name = "correspondence", .stays = true});
  zone({.name = "desktop", .stays = true});
  zone({.name = "cardindex", .stays = true});
  note({.name = "correspondence_note", .takes = "decorativehandle"});
  note({.name = "desktop_note"});
  note({.name = "desktop_photo"});

  // Rizidur brings the case and a folder.
  story({.event = "beg_level1"});
  story({.event = "dlg_rizidur1"});
  story({.event = "win_hoghost", .room_after = {Give("ipfolder")}});
  story({.event = "dlg_rizidur2",
         .room_after = {Reveal("obj_agency_gates")},
         .then = {Remark("bbt_agency_rizidur2")}});

  // The drawer of the desk
  take({.item = "glasscutter", .zone = "correspondence"});
  take({.item = "decorativehandle", .zone = "correspondence", .also = {"glasscutter"}});
  use({.item = "decorativehandle",
       .zone = "desktop",
       .zone_after = {Reveal("spr_desktop_note")},
       .room_after = {Show("spr_agency_desktop_drawer_open")},
       .glow_sound = "aud_xx_drawer"});
  take({.item = "cipher", .zone = "desktop"});
  take({.item = "letterknife", .zone = "desktop"});

  // The letter knife opens the folder.
  story({.event = "use_letterknife",
         .zone = "desktop",
         .plays = {Wait(1)},
         .zone_after = {Remove("letterknife")}});
  story({.event = "get_matches",
         .zone = "desktop",
         .zone_after = {Remove("ipfolder"), Give("matches")},
         .then = {Remark("bbt_ipfolder_open")}});

  // The dark card index
  use({.item = "matches",
       .zone = "cardindex",
       .clip_goes = true,
       .zone_after = {Run("anm_cardindex_fire_static"),
                      Reveal({"obj_cardindex_use_cipher", "obj_cardindex_use_magnet"})},
       .room_after = {Show("obj_agency_cardindex_fire")},
       .glow_sound = "aud_matches_hh"});
  story({.event = "see_breaking",
         .zone = "cardindex",
         .plays = {Play("anm_cardindex_breaking", "aud_see_breaking")},
         .then = {Remark("bbt_cardindex_breaking")}});
  use({.item = "cipher",
       .zone = "cardindex",
       .room_after = {Show("spr_agency_cardindex_cipher")},
       .glow_sound = "aud_cipher_hh"});
  story({.event = "win_cardindex1",
         .zone = "cardindex",
         .room_after = {Show("spr_agency_cardindex_door_open"), Delete("spr_agency_cardindex_door_close")}});
  take({.item = "keycard", .zone = "cardindex"});
  take({.item = "monograms", .zone = "cardindex"});

  // The cabinet of the correspondence
  use({.item = "keycard",
       .zone = "correspondence",
       .room_after = {Show("spr_agency_correspondence_cap_open"),
                      Delete("spr_agency_correspondence_cap_close")},
       .glow_sound = "aud_xx_cabinet_door"});
  take({.item = "monogramh", .zone = "correspondence"});

  // Both monograms open the box on the desk.
  use({.item = "monograms",
       .zone = "desktop",
       .clip_goes = true,
       .zone_alone = {Show("spr_desktop_monograms")},
       .glow = "anm_desktop_cap_hh",
       .glow_sound = "aud_xx_casket"});
  use({.item = "monogramh",
       .zone = "desktop",
       .clip_goes = true,
       .zone_alone = {Show("spr_desktop_monogramh")},
       .glow = "anm_desktop_cap_hh",
       .glow_sound = "aud_xx_casket"});
  together({.events = {"use_monograms", "use_monogramh"},
            .open = {Hide("anm_desktop_cap_hh"), Play("anm_desktop_cap_open", "aud_casket_open")},
            .zone_after = {Ended("anm_desktop_cap_open")},
            .room_after = {Delete("spr_agency_desktop_box_close"), Show("spr_agency_desktop_box_open")}});
  take({.item = "vantryid", .zone = "desktop"});
  take({.item = "magnet", .zone = "desktop", .also = {"vantryid"}});

  // The shelf behind the cards holds the address.
  use({.item = "magnet",
       .zone = "cardindex",
       .room_after = {Show("spr_agency_cardindex_shelf_open")},
       .glow_sound = "aud_xx_drawer2"});
  story({.event = "win_cardindex", .zone = "cardindex"});
  take({.item = "address", .zone = "cardindex", .then = {CloseZone()}});
  story({.event = "see_trip",
         .plays = {Wait(1)},
         .room_after = {Remove("address")},
         .then = {Remark("bbt_agency_trip")}});
  use({.item = "address", .glow_sound = "aud_address_hh", .row = false});
}

const Registered<rm_agency> registered("rm_agency");
