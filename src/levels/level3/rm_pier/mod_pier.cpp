// The pier: it has lost its middle, and the last boat is a wreck.
#include "content/room_module.h"

class rm_pier : public RoomModule {
  using RoomModule::RoomModule;
  void Describe() override;
};

void rm_pier::Describe() {
  zone({.name = "boat"});
  zone({.name = "lyingboxes"});
  zone({.name = "berth"});

  story({.event = "see_sailing",
         .after = {"opn_pier"},
         .plays = {Film("sailing", "audio/aud_danger_moment2_mus")},
         .then = {Task("task3_5")}});
  collect({.thing = "3_2", .after = {"see_sailing"}});
  collect({.piece = 16, .zone = "boat", .after = {"see_sailing"}});

  // The four fish open a crate.
  take({.item = "fishfigurine44", .zone = "boat", .piece_of = "fishfigurine44", .after = {"see_sailing"}});
  use({.item = "fishfigurine44",
       .zone = "lyingboxes",
       .room_after = {Delete("spr_pier_lyingboxes_fishfigurine44")},
       .glow_sound = "aud_xx_wood_box3"});
  take({.item = "net", .zone = "lyingboxes", .after = {"use_fishfigurine44"}, .also = {"ipaxehandle"}});
  take({.item = "ipaxehandle", .zone = "lyingboxes", .after = {"use_fishfigurine44"}});

  // A rod drifts in the water, and then fishes for a bucket.
  take({.item = "wedge", .zone = "berth", .after = {"see_sailing"}});
  use({.item = "net", .zone = "berth", .takes_first = {"wedge"}, .glow_sound = "aud_net_hh"});
  take({.item = "fishingrod", .zone = "berth", .after = {"use_net"}, .in_sight = true});
  use({.item = "fishingrod", .glow_sound = "aud_fishingrod_hh"});
  take({.item = "bucket",
        .after = {"use_fishingrod"},
        .also = {"axeblade"},
        .room_after = {Delete("spr_pier_bucket_over")}});
  take({.item = "axeblade", .after = {"use_fishingrod"}});

  // The nailed crate
  use({.item = "axe",
       .zone = "lyingboxes",
       .room_after = {Delete("spr_pier_lyingboxes_axe")},
       .glow_sound = "aud_xx_wood_box4"});
  take({.item = "goldbirdpicture", .zone = "lyingboxes", .after = {"use_axe"}});
  take({.item = "repairkit", .zone = "lyingboxes", .after = {"use_axe"}});

  // The boat: first the water must go, then the hole.
  use({.item = "bucket",
       .zone = "boat",
       .room_after = {Show("spr_pier_boat_busket"), Delete("spr_pier_boat_water")},
       .glow_sound = "aud_bucket_hh"});
  take({.item = "silverbirdpicture",
        .zone = "boat",
        .after = {"use_bucket"},
        .room_after = {Delete("spr_pier_silver_bird")}});
  use({.item = "repairkit",
       .zone = "boat",
       .after = {"use_bucket"},
       .plays = {Play("anm_boat_anim_repair", "aud_use_repairkit_pier")},
       .zone_after = {Ended("anm_boat_anim_repair")},
       .room_after = {Show("spr_pier_boat_repair")},
       .glow_sound = "aud_repairkit_hh"});

  // Two birds open the sea chest.
  use({.item = "silverbirdpicture", .zone = "berth", .glow_sound = "aud_glow"});
  use({.item = "goldbirdpicture", .zone = "berth", .glow_sound = "aud_glow"});
  together({.events = {"use_silverbirdpicture", "use_goldbirdpicture"},
            .room_after = {Show("spr_pier_berth_cap_open")},
            .then = {CloseZone()}});
  minigame({.name = "mgwings", .after = {"use_silverbirdpicture", "use_goldbirdpicture"}});
  take({.item = "fuel", .zone = "mgwings", .after = {"win_mgwings"}});
  take({.item = "capamulet", .zone = "mgwings", .after = {"win_mgwings"}});

  // The brass sailor on the bag gets his cap back.
  use({.item = "capamulet",
       .zone = "lyingboxes",
       .room_after = {Show("spr_pier_lyingboxes_capamulet"), Delete("spr_pier_lyingboxes_close_bag")},
       .glow_sound = "aud_xx_bag"});
  take({.item = "handstarter", .zone = "lyingboxes", .after = {"use_capamulet"}, .also = {"fishingknife"}});
  take({.item = "fishingknife", .zone = "lyingboxes", .after = {"use_capamulet"}});

  // She is told where to go, drinks, and is woken.
  use({.item = "address3",
       .zone = "boat",
       .after = {"use_repairkit"},
       .room_after = {Show("spr_pier_boat_address3")},
       .glow_sound = "aud_glow"});
  use({.item = "fuel",
       .zone = "boat",
       .after = {"use_repairkit"},
       .clip_goes = true,
       .glow_sound = "aud_fuel_hh"});
  use({.item = "handstarter",
       .zone = "boat",
       .after = {"use_repairkit"},
       .room_after = {Show("spr_pier_boat_handstarter")},
       .glow_sound = "aud_xx_bolt"});
  together(
      {.events = {"use_address3", "use_fuel", "use_handstarter"},
       .open = {Hide("anm_boat_use_handstarter"), Play("anm_boat_starter_start_app", "aud_start_engine")},
       .then = {CloseZone()}});
  story({.event = "see_powerboat",
         .after = {"use_address3", "use_fuel", "use_handstarter"},
         .plays = {Film("powerboat")},
         .then = {Go("rm_boardinghouse")}});
}

const Registered<rm_pier> registered("rm_pier");
