// The butler's garden: a light behind the curtain, a dead telephone, and a door that opens to flowers.
#include "content/story_room.h"

// One long chain runs through the garden. The shard gives the crutch, the crutch the penknife, and
// the knife the cellophane for the lantern. Its violet light leads to ho_hogarden, and that win to
// the film of the criminal. After it the telephone can be mended, its sign scrapes the resin, and
// the resin gives the yellow flower, one of the two that open the door.
class rm_outsidebutlershouse : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

void rm_outsidebutlershouse::Describe() {
  zone({.name = "tree"});
  zone({.name = "callbox", .frame = "under_frame", .at = {512, 400}});
  zone({.name = "flowerbed"});
  zone({.name = "entrance"});

  room({.after = {"see_clue"},
        .first_visit = {Remark("bbt_outsidebutlershouse_open"), Music("audio/aud_danger_moment2_mus"),
                        Task("task2_7")}});
  // The two remarks change over at see_criminal, which also takes the shadow away: "window" is
  // valid until then, "light" from then on.
  comment({.name = "window", .until = "see_criminal"});
  comment({.name = "light", .after = {"see_criminal"}});
  collect({.piece = 11, .zone = "tree"});
  clue({.name = "watch", .zone = "tree", .after = {"opn_outsidebutlershouse"}, .bubbles = 1, .counts = true});
  clue({.name = "hand2", .zone = "entrance", .after = {"opn_outsidebutlershouse"}, .bubbles = 1});

  // The shrine in the flowerbed: three shards make its pane whole.
  take({.item = "iphandlantern", .zone = "tree", .zone_after = {Delete("spr_tree_iphandlantern_over")}});
  take({.item = "coloredshard33", .zone = "callbox", .piece_of = "coloredshard33"});
  use({.item = "coloredshard33",
       .zone = "flowerbed",
       .room_after = {Delete("spr_outsidebutlershouse_flowerbed_cap"),
                      Show("spr_outsidebutlershouse_flowerbed_door")},
       .glow_sound = "aud_xx_box"});
  take({.item = "bluefoil", .zone = "flowerbed", .after = {"use_coloredshard33"}});
  take({.item = "metalcrutch", .zone = "flowerbed", .after = {"use_coloredshard33"}});

  // The hatch beside the door
  use({.item = "metalcrutch",
       .zone = "entrance",
       .room_after = {Delete("spr_outsidebutlershouse_entrance_cap")},
       .glow_sound = "aud_xx_wood_cover"});
  take({.item = "penknife", .zone = "entrance", .after = {"use_metalcrutch"}, .also = {"padbike"}});
  take({.item = "padbike", .zone = "entrance", .after = {"use_metalcrutch"}});
  // The pad's true place is the bicycle inside the house, where its event is use_padbike. This
  // entry has an event name of its own, so that it can't be mistaken for that one, and is marked
  // .never. Once use_padbike has happened, the next line deletes the drop place here.
  use({.item = "padbike", .event = "use_bicycle", .never = true});
  together({.events = {"use_padbike"}, .room_after = {Delete("obj_outsidebutlershouse_use_bicycle")}});

  // The bag between the roots
  use({.item = "penknife",
       .zone = "tree",
       .room_after = {Show("spr_outsidebutlershouse_tree_bag_open"),
                      Delete("spr_outsidebutlershouse_tree_bag_close")},
       .glow_sound = "aud_xx_bag"});
  take({.item = "redcellophane", .zone = "tree", .after = {"use_penknife"}});
  take({.item = "ipwaxbox", .zone = "tree", .after = {"use_penknife"}});

  // Violet light shows where the footprints lead.
  use({.item = "uvlantern", .zone = "flowerbed", .then = {Remark("bbt_flowerbed_trail")}});
  door({.to = "ho_hogarden", .opened_by = {"use_uvlantern"}});
  together({.events = {"win_hogarden"}, .room_after = {Delete("spr_outsidebutlershouse_flowerbed_ho")}});
  // The win in the garden search has two effects, kept apart: the line above clears the flowerbed,
  // and this story shows the film. The film's event then frees the telephone.
  story({.event = "see_criminal",
         .after = {"win_hogarden"},
         .plays = {Film("criminal", "audio/aud_danger_3_mus")},
         .room_after = {Delete("anm_outsidebutlershouse_shadow")},
         .then = {Remark("bbt_outsidebutlershouse_criminal"), Task("task2_8")}});

  // The telephone. After the call its sign hangs by one screw.
  use({.item = "dial", .zone = "callbox", .after = {"see_criminal"}, .then = {CloseZone()}});
  // The sign exists in the close-up and in the room, so both old sprites are deleted and both new
  // ones put in their place. In the close-up it is revealed, for there it can be taken next.
  story({.event = "see_calling",
         .after = {"use_dial"},
         .plays = {Film("calling", "audio/aud_danger_2_mus")},
         .room_after = {Delete({"spr_callbox_nameplate2_1", "spr_outsidebutlershouse_callbox_nameplate2_1"}),
                        Reveal("spr_callbox_nameplate2"), Show("spr_outsidebutlershouse_callbox_nameplate2")},
         .then = {Remark("bbt_outsidebutlershouse_calling")}});
  take({.item = "nameplate2", .zone = "callbox", .after = {"see_calling"}});

  // What the resin holds
  use({.item = "nameplate2",
       .zone = "tree",
       .not_with = {"penknife"},
       .room_after = {Delete("spr_outsidebutlershouse_tree_resin"),
                      Show("spr_outsidebutlershouse_tree_resin_scraped")},
       .glow_sound = "aud_xx_resin"});
  take({.item = "yellowflower", .zone = "tree", .after = {"use_nameplate2"}});
  // The resin frees two things for two places: the flower goes to the door here, the snakesymbol
  // to the shelf inside the house.
  take({.item = "snakesymbol", .zone = "tree", .after = {"use_nameplate2"}});

  // The door opens when it is in full bloom.
  use({.item = "redflower",
       .zone = "entrance",
       .clip_goes = true,
       .zone_alone = {Show("spr_entrance_redflower")}});
  use({.item = "yellowflower",
       .zone = "entrance",
       .clip_goes = true,
       .zone_alone = {Show("spr_entrance_yellowflower")}});
  together({.events = {"use_redflower", "use_yellowflower"},
            .glow = "anm_entrance_flowers_hh",
            .glow_sound = "aud_xx_door3",
            .open = {PlayToEnd("anm_entrance_door_open", "aud_door_open")},
            .room_after = {Delete({"spr_outsidebutlershouse_entrance_door_close",
                                   "spr_outsidebutlershouse_entrance_close_add1",
                                   "spr_outsidebutlershouse_entrance_close_add2"}),
                           Show({"spr_outsidebutlershouse_entrance_door_open",
                                 "spr_outsidebutlershouse_entrance_open_add1",
                                 "spr_outsidebutlershouse_entrance_open_add2"})}});
  // A story without .plays shows nothing. It gathers both flowers under one event, and the door
  // below opens by that name.
  story({.event = "see_indoorroom_open", .after = {"use_redflower", "use_yellowflower"}});
  door({.to = "indoorroom", .opened_by = {"see_indoorroom_open"}});
}

template struct Registered<rm_outsidebutlershouse, "rm_outsidebutlershouse">;
