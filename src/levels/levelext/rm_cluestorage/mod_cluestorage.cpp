// The store on stilts: in its numbered boxes lie the things of guests who need them no longer.
#include "content/story_room.h"

// Three threads run through the store. The knob opens the hatch with the bones amulet and the
// gloves; the gloves lead to the mended cable and the repair room; the jack and the wheel free the
// wagon's candy box and thread, and the thread brings up the pliers.
class rm_cluestorage : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

void rm_cluestorage::Describe() {
  zone({.name = "wagons"});
  zone({.name = "loader"});
  zone({.name = "gueststhings"});
  zone({.name = "switchbox"});

  // The torn cable hums until it is mended.
  room({.after = {"see_way"},
        .first_visit = {Remark("bbt_cluestorage_open"), Task("task4_8")},
        .sounds = {{.name = "electr_rm", .outside = "switchbox", .until = "use_adhesivetape4"},
                   {.name = "electr_zz", .zone = "switchbox", .until = "use_adhesivetape4"}}});
  clue({.name = "boxes", .after = {"opn_cluestorage"}});
  collect({.thing = "4_3"});

  // The remark about the door ends with the event that opens the way to the repair room below.
  comment({.name = "door", .until = "use_adhesivetape4"});
  for (const Name there : {Name("shelf"), Name("umbrellas"), Name("crates")}) comment({.name = there});

  // The loader's hatch
  take({.item = "knob", .zone = "wagons"});
  take({.item = "ipleatherbelts", .zone = "loader"});
  take({.item = "candlestick", .zone = "switchbox"});
  // Taking an item gives an event too, called get_ and its name. This piece waits until the belts
  // in the same zone are gone.
  collect({.piece = 23, .zone = "loader", .after = {"get_ipleatherbelts"}});
  use({.item = "knob", .zone = "loader", .glow_sound = "aud_xx_met_latch"});
  take({.item = "bonesamulet", .zone = "loader", .after = {"use_knob"}});
  take({.item = "rubbergloves", .zone = "loader", .after = {"use_knob"}});

  // Skull and bones open the lattice before Lorne's things.
  use({.item = "skullamulet",
       .zone = "gueststhings",
       .clip_goes = true,
       .zone_alone = {Show("spr_gueststhings_use_skullamulet")}});
  // Neither amulet waits for the other, so each has a picture for when it lies there alone. This
  // one comes from the loader's hatch, the skull from the chess box on the houseboat.
  use({.item = "bonesamulet",
       .zone = "gueststhings",
       .clip_goes = true,
       .zone_alone = {Show("spr_gueststhings_use_bonesamulet")}});
  // What both amulets bring about stands here and not with either of them, as either may be the
  // second. The room's closed lattice is exchanged for the open one.
  together(
      {.events = {"use_skullamulet", "use_bonesamulet"},
       .glow = "anm_gueststhings_lattice_hh",
       .glow_sound = "aud_xx_lattice",
       .open = {At(0.7, {Noise("aud_lattice_slide")}),
                PlayToEnd("anm_gueststhings_open_lattice", "aud_skull_amulet")},
       .room_after = {Delete("spr_cluestorage_gueststhings_close_door"),
                      Show({"spr_cluestorage_gueststhings_open_door", "spr_cluestorage_gueststhings_ho"})},
       .then = {Remark("bbt_gueststhings_open")}});
  // Has to list the same two events as the group above, or the door and the lattice would
  // disagree.
  door({.to = "ho_hokilledpersonsstuff", .opened_by = {"use_skullamulet", "use_bonesamulet"}});

  // The switchbox, and the door that it keeps shut
  comment({.name = "switch", .zone = "switchbox"});
  use({.item = "rubbergloves", .zone = "switchbox"});
  // The tape waits for the gloves, and their picture goes together with the sparks, in the zone at
  // the drop and in the room afterwards. The candlestick named here is the one that lies in this
  // same zone. This one event also ends both hums and the remark about the door.
  use({.item = "adhesivetape4",
       .zone = "switchbox",
       .after = {"use_rubbergloves"},
       .takes_first = {"candlestick"},
       .at_drop = {Delete({"anm_switchbox_use_rubbergloves", "anm_switchbox_electricity_static"})},
       .room_after = {Show({"spr_cluestorage_switchbox_door", "spr_cluestorage_switchbox_dawn"}),
                      Delete({"spr_cluestorage_switchbox_rubbergloves",
                              "spr_cluestorage_switchbox_electricity"})},
       .then = {Remark("bbt_switchbox_open")}});
  door({.to = "repairroom", .opened_by = {"use_adhesivetape4"}});

  // The wagon is lifted, and gets its wheel.
  use({.item = "jack",
       .zone = "wagons",
       .takes_first = {"knob"},
       .clip_goes = true,
       .zone_after = {Show("anm_wagons_cartwheel4_hh")},
       .room_after = {Delete("spr_cluestorage_wagons_up")},
       .glow_sound = "aud_xx_cart"});
  // The wagon has three states in the room: the jack's use deletes wagons_up, and this one deletes
  // wagons_jack and shows wagons_down. Waiting for use_jack keeps them in that order.
  use({.item = "cartwheel4",
       .zone = "wagons",
       .after = {"use_jack"},
       .room_after = {Delete("spr_cluestorage_wagons_jack"), Show("spr_cluestorage_wagons_down")}});
  // The candy box is one of the weights for the leather belts, as is the candlestick from the
  // switchbox.
  take({.item = "candybox", .zone = "wagons", .after = {"use_cartwheel4"}});
  take({.item = "threadspoil", .zone = "wagons", .after = {"use_cartwheel4"}});

  // The thread winds up the bucket in the loader's shaft.
  use({.item = "threadspoil", .zone = "loader", .room_after = {Show("spr_cluestorage_loader_bucket")}});
  // The last link of the wagon's thread: jack, wheel, thread spool, bucket, pliers.
  take({.item = "pliers4", .zone = "loader", .after = {"use_threadspoil"}});
}

template struct Registered<rm_cluestorage, "rm_cluestorage">;
