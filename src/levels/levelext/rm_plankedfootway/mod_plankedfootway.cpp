// The caretaker's pier: the porter is in trouble, and behind the reeds lies a houseboat. From here there is
// no way back to the house, only down the river.
#include "content/story_room.h"
#include "levels/levelext/rm_plankedfootway/landscape.h"

class rm_plankedfootway : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;

  // It keeps a reference to this room, and the search below calls it through a captured this; as a
  // member it lives exactly as long as the room.
  Landscape landscape_{*this};
};

// The steps are tied together by event names: where no .event is given, using an item is awaited
// elsewhere as use_ and the item's name. The fight leads to see_tieing, which most of the porch
// and the reeds wait for. Cards and pen then open the history, and its win lets paper and pen be
// used on the searchlight board. The drawing found there goes to the raft.
void rm_plankedfootway::Describe() {
  zone({.name = "raft"});
  zone({.name = "houseporch", .frame = "not_frame", .close_at = Point{395, -215}});
  zone({.name = "carexstash"});
  zone({.name = "spotlight4"});

  room({.after = {"see_pierfight"}, .first_visit = {Remark("bbt_plankedfootway_open"), Task("task4_5")}});
  collect({.piece = 21, .zone = "raft"});
  // The cylinder must go before paper and pen can be laid on the board: both uses name it in
  // .takes_first.
  take({.item = "faxcylinder", .zone = "spotlight4"});

  // A loaded revolver ends the fight.
  take({.item = "ammo4", .zone = "raft"});
  // Both steps of .at_drop share this moment, so the caretaker's sprite goes just as the ducking
  // animation appears. If one of the two times changed alone, he would be there twice or not at
  // all for a while.
  constexpr double shot = 1.05;  // whatever the two were doing, then they duck
  use({.item = "weapon",
       .not_with = {"iprevolver"},
       .at_drop = {At(shot, {PlayToEnd("anm_plankedfootway_people1_duck")}),
                   At(shot,
                      {Slowly({Show("anm_plankedfootway_people1_duck"), Hide("spr_plankedfootway_caretaker")},
                              0)})},
       .clip_goes = true});
  // The turning point of the room. It clears away both animations of the fight, the ducking one
  // included, and only now reveals the porch and the reeds and enables the spots for cards and
  // pen.
  story({.event = "see_tieing",
         .after = {"use_weapon"},
         .plays = {Film("tieing", "audio/aud_danger_moment1_mus")},
         .room_after = {Delete({"anm_plankedfootway_people1_static", "anm_plankedfootway_people1_duck"}),
                        Run("anm_plankedfootway_people2_static"),
                        Enable({"obj_plankedfootway_use_paper_1", "obj_plankedfootway_use_inkpen_1"}),
                        Reveal({"gzz_plankedfootway_houseporch", "gzz_plankedfootway_carexstash"})},
         .then = {Remark("bbt_plankedfootway_tieing")}});

  // These remarks end with the same event that reveals the two zones, so they stand in for the
  // zones until then.
  for (const Name waiting : {Name("porch"), Name("reeds")}) comment({.name = waiting, .until = "see_tieing"});
  // The other way round: these three have something to say only once the fight is over.
  for (const Name there : {Name("porter"), Name("caretaker"), Name("crate")})
    comment({.name = there, .after = {"see_tieing"}});
  for (const Name tried : {Name("flowerpot"), Name("lifebelt"), Name("mat")})
    comment({.name = tried, .zone = "houseporch"});

  // The caretaker won't talk. With cards and a pen he draws what happened in the house.
  take({.item = "paper", .zone = "houseporch", .gives = "cards", .after = {"see_tieing"}});
  // The pen is needed twice, here as use_inkpen_1 and at the searchlight as use_inkpen_2, hence
  // the numbered events.
  take({.item = "inkpen", .zone = "carexstash", .after = {"see_tieing"}});
  // The event is called after the paper, though the item is the cards: the porch's "paper" pickup
  // gives cards. Whatever waits for this step must ask for use_paper_1 and not for use_cards.
  use({.item = "cards", .event = "use_paper_1", .after = {"see_tieing"}});
  use({.item = "inkpen", .event = "use_inkpen_1", .after = {"see_tieing"}});
  // Cards and pen may come in either order; the second of them leads into the history.
  together({.events = {"use_paper_1", "use_inkpen_1"}, .then = {Go("ho_hoboardinghousehistory")}});
  // It asks for the same two events as the jump above, so the way in stays open to a player who
  // comes back without having won.
  door({.to = "ho_hoboardinghousehistory", .opened_by = {"use_paper_1", "use_inkpen_1"}});
  // The win happens in the other place, but its traces are here: the laid out cards and the pen go
  // once it is won.
  story({.event = "see_history",
         .after = {"win_hoboardinghousehistory"},
         .room_after = {Delete({"anm_plankedfootway_use_paper_1", "anm_plankedfootway_use_inkpen_1"})},
         .then = {Remark("bbt_plankedfootway_hoboardinghousehistory")}});

  // What the reeds hide
  use({.item = "sickle4",
       .zone = "carexstash",
       .clip_goes = true,
       .zone_after = {Delete("anm_carexstash_grass1_static"), Run("anm_carexstash_grass2_static"),
                      Show({"anm_carexstash_housekeys", "anm_carexstash_blackknight"})},
       .room_after = {Delete("anm_plankedfootway_zz_carexstash1"), Run("anm_plankedfootway_zz_carexstash2"),
                      Ended("anm_plankedfootway_shadow")},
       .glow = "anm_carexstash_grass1_static",
       .glow_sound = "aud_xx_reeds",
       .then = {Beside({PlayToEnd("anm_plankedfootway_shadow")})}});
  // The keys and the black knight are shown by the sickle's .zone_after, so neither can be taken
  // before use_sickle4. Each pickup deletes its own picture only, and the other stays.
  take({.item = "housekeys",
        .zone = "carexstash",
        .after = {"use_sickle4"},
        .zone_after = {Delete("anm_carexstash_housekeys")}});
  take({.item = "blackknight",
        .zone = "carexstash",
        .after = {"use_sickle4"},
        .zone_after = {Delete("anm_carexstash_blackknight")}});
  // Take names the pickup declared above for this zone, the one that gives the cards. Turning the
  // key therefore brings them without a further click.
  use({.item = "housekeys",
       .zone = "houseporch",
       .after = {"see_tieing"},
       .glow_sound = "aud_xx_door3",
       .then = {Take("paper")}});
  // The rowboat appears twice on purpose: .room_after holds the state that stays, at the
  // animation's end, and .then plays the way there once.
  story({.event = "see_houseboat_door_open",
         .after = {"use_housekeys"},
         .plays = {Delete("obj_plankedfootway_houseporch"),
                   PlayToEnd("anm_plankedfootway_houseboat_door_open", "aud_see_houseboat_door_open")},
         .room_after = {Ended("anm_plankedfootway_rowboat")},
         .then = {Beside({PlayToEnd("anm_plankedfootway_rowboat")})}});
  // It waits for the door's own event rather than for use_housekeys, so nobody goes through before
  // the door has opened.
  door({.to = "houseboat", .opened_by = {"see_houseboat_door_open"}});

  // A box drifts in the water, out of reach.
  use({.item = "hook4",
       .zone = "carexstash",
       .after = {"see_tieing"},
       .room_after = {Delete("spr_plankedfootway_carexstash_box"),
                      Show("spr_plankedfootway_carexstash_chest")}});
  take({.item = "wetpapers", .zone = "carexstash", .after = {"use_hook4"}});

  // The searchlight dries what was in it: the paper opens, and out come a knight and a photograph.
  use({.item = "handbattery",
       .zone = "spotlight4",
       .clip_goes = true,
       .zone_after = {Show("anm_spotlight4_battery_static")},
       .room_after = {Show({"spr_plankedfootway_spotlight4_hot", "spr_plankedfootway_spotlight4_battery"}),
                      Run("anm_plankedfootway_spotlight_light")}});
  // Without the battery there is no light to dry them, so use_handbattery comes first. The two
  // Take steps refer to the pickups declared next.
  use({.item = "wetpapers",
       .zone = "spotlight4",
       .after = {"use_handbattery"},
       .in_sight = true,
       .then = {Take("whiteknight"), Take("evidence")}});
  // It waits for the very event whose .then takes it. Should that event be renamed, this condition
  // and the next one must follow.
  take({.item = "whiteknight", .zone = "spotlight4", .after = {"use_wetpapers"}});
  take({.item = "evidence", .zone = "spotlight4", .after = {"use_wetpapers"}});

  // On the board beside it, Vira's poster, a sheet and a pen: the light finds the way along the river.
  use({.item = "wantedsign",
       .zone = "spotlight4",
       .room_after = {Show("spr_plankedfootway_spotlight4_coordinates")}});
  // The second use of paper needs its own event, and it counts only after the history is won.
  use({.item = "paper",
       .zone = "spotlight4",
       .event = "use_paper_2",
       .after = {"win_hoboardinghousehistory"},
       .in_sight = true,
       .takes_first = {"faxcylinder"}});
  use({.item = "inkpen",
       .zone = "spotlight4",
       .event = "use_inkpen_2",
       .after = {"win_hoboardinghousehistory"},
       .in_sight = true,
       .takes_first = {"faxcylinder"},
       .room_after = {Show("spr_plankedfootway_spotlight4_pen")}});
  // The three may be laid down in any order; the last one reveals the strip. The search below
  // repeats the same three events, and the lists must stay alike, or strip and search would not
  // start together.
  together({.events = {"use_wantedsign", "use_paper_2", "use_inkpen_2"},
            .zone_after = {Reveal("obj_mholandscape")}});
  // Sketches and arrow lights get their names from code in Landscape, and no statement here
  // mentions them, so Landscape has to ask for them itself.
  landscape_.Need();
  // The six tasks are the three strip parts with two each, and the names must match those in
  // Landscape, which builds its landmarks and sketches from them. Each change runs Show, which
  // draws a newly found sketch and sets arrows and hint anew. On winning, the strip goes before
  // the pen starts to draw.
  search(
      {.zone = "spotlight4",
       .after = {"use_wantedsign", "use_paper_2", "use_inkpen_2"},
       .tasks = {"obj1", "obj2", "obj3", "obj4", "obj5", "obj6"},
       .list_at = {450, 0},
       .list_size = {100, 300},
       .find_sound = "aud_clk_wantedsign",
       .strikes_at_once = true,
       .changed = [this] { landscape_.Show(); },
       .win = {Music("audio/aud_danger_1_mus"), Wait(0.7),
               Delete({"obj_mholandscape", "anm_spotlight4_use_inkpen_2"}),
               Play("anm_spotlight4_pen_picture", "aud_drawing")},
       .prize = "locationdrawing",
       .new_task = "task4_7",
       .zone_after = {Delete("anm_spotlight4_use_paper_2")},
       .room_after = {Delete({"spr_plankedfootway_spotlight4_paper", "spr_plankedfootway_spotlight4_pen"})}});

  // The raft knows its way now.
  use({.item = "locationdrawing", .zone = "raft", .glow_sound = "aud_xx_frame", .then = {CloseZone()}});
  // Two conditions in no fixed order: no statement of this room takes the amulet, so the drawing
  // may be on the raft while the film still waits.
  story({.event = "see_way",
         .after = {"use_locationdrawing", "get_skullamulet"},
         .plays = {Film("way", "audio/aud_danger_3_mus")},
         .then = {Go("rm_cluestorage")}});
}

// An explicit instantiation also creates the static members of the template, although nothing else
// here mentions the class. It ties the class to its room name.
template struct Registered<rm_plankedfootway, "rm_plankedfootway">;
