// The butler's room. Everything in it stands in rows, and he has hunted the ghost alone.
#include <numbers>

#include "content/story_room.h"
#include "interface/timing.h"
#include "levels/level2/rm_rivorusroom/sideboard_tiles.h"

namespace {

// All eight gears of the tool case turn once, each against its neighbours.
Step TurnGears() {
  // The gears and their shadows are animated at the same time, and next is called after the same
  // 1.1 seconds, so the step after this one starts when the gears have come to rest.
  return {[](StoryPlace& place, Action next) {
    constexpr double full_turn = 2 * std::numbers::pi, seconds = 1.1;
    for (int gear = 0; gear < 8; ++gear) {
      // Neighbours turn against each other, and gear / 4 flips the pattern for the last four.
      // Gears 1 and 3 turn by +2π, 2 and 4 by -2π; with 5 the sum is 4 + 1, odd, so 5 and 7 turn
      // by -2π, 6 and 8 by +2π.
      const double way = (gear + gear / 4) % 2 ? -full_turn : full_turn;
      // The loop counts from 0, the sprites from 1. The shadow gets the same frames as its gear,
      // or the two would drift apart.
      const std::string turned = "spr_mgorder_gear" + std::to_string(gear + 1);
      for (const std::string& each : {turned, turned + "_shadow"})
        place.scene.Animate(each, &Properties::ang, {{0, Ease::linear, 0}, {seconds, Ease::smooth, way}});
    }
    // The animations are given no callback of their own. Without this timer the chain of steps
    // would stop here.
    place.Get<Timing>().DelayFunc(seconds, std::move(next));
  }};
}

}  // namespace

class rm_rivorusroom : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

// The entries depend on one another through event names such as use_spoon, win_mgorder or
// get_redflower, put together from the kind of entry and its name. A renamed item therefore has to
// be renamed in each .after, .events and .until that waits for it, in the servants' house and in
// the items made of parts as well.
void rm_rivorusroom::Describe() {
  zone({.name = "aquarium"});
  zone({.name = "toolsdesk",
        .frame = "under_frame",
        .at = {512, 320},
        .close_at = Point{407, -230},
        .stays = true});
  zone({.name = "sideboard"});
  zone({.name = "secretaire"});
  note({.name = "rivorusroom_threads"});
  note({.name = "toolsdesk_photo"});
  note({.name = "sideboard_photo"});
  // This side sets no condition. The servants' house opens its own door to this room with
  // see_butlersdoor_open.
  door({.to = "servantshouse"});

  room({.first_visit = {Music("audio/aud_danger_1_mus"), Task("task2_6")}});
  comment({.name = "window"});
  comment({.name = "camera"});
  comment({.name = "bells"});
  collect({.thing = "2_2"});
  collect({.piece = 10, .zone = "aquarium"});

  // The vice has rusted shut on a tin.
  constexpr Name spoon = "vid_toolsdesk_use_spoon";
  // Needed at the vice. It also stands in .takes_first of the fishskeleton, since the flap is in
  // this same zone.
  take({.item = "spoon", .zone = "aquarium"});
  // The greasejar comes from the left side of the fridge in the servants' house. Its grease has to
  // be on the vice before the spoon can turn anything, which is why the spoon below waits for
  // use_greasejar.
  use({.item = "greasejar",
       .zone = "toolsdesk",
       .clip_goes = true,
       .zone_after = {Show({"spr_toolsdesk_greasejar_hh", "spr_toolsdesk_greasejar_hh_sh"})},
       .glow = "anm_toolsdesk_greasejar_hh",
       .glow_sound = "aud_xx_metal_squeak"});
  // The steps run in the order of the list: the spoon dips into the grease, works at the screw
  // between its two ends, and then the greased vice gives way to the handle. The retreat of the
  // spoon and the two finds at 1.1 seconds stand before PlayToEnd because they belong to the time
  // of that clip.
  use({.item = "spoon",
       .zone = "toolsdesk",
       .after = {"use_greasejar"},
       .plays = {Move(spoon, {{"obj_toolsdesk_grease"}}), Show("spr_toolsdesk_spoon_grease"),
                 Move(spoon,
                      {{"obj_toolsdesk_screw", -0.7, 0.7},
                       {"obj_toolsdesk_screw_end", -0.6},
                       {"obj_toolsdesk_screw", -0.7},
                       {"obj_toolsdesk_screw_end", -0.6}},
                      "aud_use_spoon_rivorusroom"),
                 Hide("anm_toolsdesk_greasejar_hh"), Show("spr_toolsdesk_handle"),
                 Beside({Move(spoon, {{"obj_toolsdesk_away", 0, 0.3}})}),
                 // What slides out of the tin stays where the clip has brought it.
                 At(1.1, {Show({"spr_toolsdesk_metaldowel34", "spr_toolsdesk_hardener"})}),
                 PlayToEnd("anm_toolsdesk_use_spoon", "aud_chest_open_rivorusroom")},
       .room_after = {Show({"spr_rivorusroom_toolsdesk_greasejar_part", "spr_rivorusroom_toolsdesk_tool2"}),
                      Delete("spr_rivorusroom_toolsdesk_tool1")},
       .glow = "anm_toolsdesk_greasejar_hh",
       .glow_sound = "aud_xx_metal_squeak"});
  // Pieces 14 and 24 lie in the servants' house, 34 here and 44 below the aquarium. The name
  // metaldowel44 stands both for the last piece and for the whole that the sideboard takes.
  take({.item = "metaldowel34", .zone = "toolsdesk", .piece_of = "metaldowel44", .after = {"use_spoon"}});
  // Goes with the epoxyresin from the clock into inv_ipbrokencandy, which yields the ceramiccandy
  // for the right door of the fridge.
  take({.item = "hardener", .zone = "toolsdesk", .after = {"use_spoon"}});

  // A pike guards the badge.
  constexpr Name net = "vid_aquarium_use_scoopnet", badge = "spr_aquarium_hammerbadge";
  // Net and badge share these poses, so that they rise together; with different ones the badge
  // would slip out of the net.
  const std::vector<Pose> lift = {{"obj_aquarium_lifted", 0, 0.7}};
  // The net is the mended strainer of inv_iptornstrainer. It first goes to the badge, then the
  // reflection disappears, because the badge leaves the spot that it mirrored. At the end Take
  // hands over the badge without a further press.
  use({.item = "scoopnet",
       .zone = "aquarium",
       .plays = {Move(net, {{badge, 0, 0.9}}, "aud_use_scoopnet_rivorusroom"),
                 Delete("spr_aquarium_hammerbadge_reflection"), Beside({Move(badge, lift)}), Move(net, lift),
                 Beside({Move(net, {{"obj_aquarium_away"}})})},
       .glow_sound = "aud_xx_splash",
       .then = {Take("hammerbadge")}});
  // Take("hammerbadge") above refers to this entry, which holds the item back until use_scoopnet.
  take({.item = "hammerbadge", .zone = "aquarium", .after = {"use_scoopnet"}, .in_sight = true});

  // The tool case opens for a member's pin.
  use({.item = "keyholeplate", .zone = "toolsdesk", .glow_sound = "aud_xx_wood_box2"});
  // The pin needs the keyholeplate in place. The metaldowel34 comes first too, and as it appears
  // with use_spoon, the vice is dealt with before the case. The zone closes afterwards, which
  // leads back to the room where the minigame waits.
  use({.item = "hammerbadge",
       .zone = "toolsdesk",
       .after = {"use_keyholeplate"},
       .takes_first = {"metaldowel34"},
       .room_after = {Delete("spr_rivorusroom_toolsdesk_cap")},
       .glow_sound = "aud_xx_wood_box2",
       .then = {CloseZone()}});
  // TurnGears has to stand before Delete: it lets the next step run after its 1.1 seconds, so the
  // gears are seen to turn before they are removed for the winning clip.
  minigame({.name = "mgorder",
            .after = {"use_hammerbadge"},
            .plays = {TurnGears(), Delete({"obj_mgorder_gears", "anm_mgorder_back"}),
                      PlayToEnd("anm_mgorder_win", "aud_order_complete")},
            .room_after = {Delete("spr_rivorusroom_toolsdesk_mg")},
            .then = {Music("audio/aud_danger_2_mus")}});
  // The shard is named in .also so that it comes along with the expander. The story at the end
  // waits for get_coloredshard13, and a shard left behind would hold it up.
  take({.item = "expander", .zone = "mgorder", .after = {"win_mgorder"}, .also = {"coloredshard13"}});
  take({.item = "coloredshard13", .zone = "mgorder", .piece_of = "coloredshard33", .after = {"win_mgorder"}});

  // The drawer without a handle
  use({.item = "expander",
       .zone = "sideboard",
       .room_after = {Show("spr_rivorusroom_sideboard_drawer_open"),
                      Delete("spr_rivorusroom_sideboard_drawer_close")},
       .glow_sound = "aud_xx_drawer2"});
  // The second piece of coloredshard33; the first lies in the tool case. The end of the room waits
  // for both.
  take({.item = "coloredshard23",
        .zone = "sideboard",
        .piece_of = "coloredshard33",
        .after = {"use_expander"}});
  take({.item = "routemaster", .zone = "sideboard", .after = {"use_expander"}, .also = {"coloredshard23"}});

  // The bus reaches its stop, three passengers get on, and the depot opens.
  comment({.name = "labels", .zone = "secretaire"});
  // The passengers can be remarked on until the bus arrives, for then .at_drop below deletes the
  // queue.
  comment({.name = "passengers", .zone = "secretaire", .until = "use_routemaster"});
  // The queue goes as soon as the bus is put down, while the door of the depot gives way to the
  // gates in the picture of the room.
  use({.item = "routemaster",
       .zone = "secretaire",
       .at_drop = {Delete("spr_secretaire_queue")},
       .room_after = {Delete("spr_rivorusroom_secretaire_door"), Show("spr_rivorusroom_secretaire_gates")}});
  // Both finds open something else here: the fishskeleton the flap under the aquarium, the
  // copperring, with the pins, the shutter of the sideboard.
  take({.item = "fishskeleton", .zone = "secretaire", .after = {"use_routemaster"}});
  take({.item = "copperring", .zone = "secretaire", .after = {"use_routemaster"}});

  // The flap under the aquarium
  use({.item = "fishskeleton",
       .zone = "aquarium",
       .takes_first = {"spoon"},
       .room_after = {Show("spr_rivorusroom_aquarium_cap_open"),
                      Delete("spr_rivorusroom_aquarium_cap_close")},
       .glow_sound = "aud_xx_hide"});
  // Completes the four pins. The redflower is taken along, since see_clue waits for it.
  take({.item = "metaldowel44",
        .zone = "aquarium",
        .piece_of = "metaldowel44",
        .after = {"use_fishskeleton"},
        .also = {"redflower"}});
  take({.item = "redflower", .zone = "aquarium", .after = {"use_fishskeleton"}});

  // Pins and ring lift the shutter of the sideboard, and behind it lies the way through the park.
  use({.item = "metaldowel44", .zone = "sideboard"});
  use({.item = "copperring", .zone = "sideboard"});
  // Waits for both events, in whichever order they come. The clips of the pins and the ring are
  // deleted first, because the opening clip takes their place.
  together({.events = {"use_metaldowel44", "use_copperring"},
            .glow = "anm_sideboard_mmg_hh",
            .glow_sound = "aud_xx_drawer",
            .open = {Delete({"anm_sideboard_use_metaldowel44", "anm_sideboard_use_copperring"}),
                     Play("anm_sideboard_mmg_open", "aud_ins_to_drawer")},
            .room_after = {Delete({"spr_rivorusroom_sideboard_metaldowel44",
                                   "spr_rivorusroom_sideboard_copperring", "spr_rivorusroom_sideboard_cap"})},
            .then = {Remark("bbt_sideboard_open")}});
  // Waits for the same two events as the shutter, so the tiles can't be played before it is open.
  // Solving them gives win_sideboard, which the story below needs.
  puzzle<SideboardTiles>({.name = "sideboard",
                          .zone = "sideboard",
                          .after = {"use_metaldowel44", "use_copperring"},
                          .area = "obj_sideboard_mmg",
                          .in_sight = true,
                          .plays = {Play("anm_sideboard_mmg_win", "aud_find_rune")},
                          .room_after = {Show("spr_rivorusroom_sideboard_mmg_win")}});
  // Go leaves the room, so the solved tiles alone are not enough: the two shards and the flower
  // have to be in hand before the film starts.
  story({.event = "see_clue",
         .after = {"win_sideboard", "get_coloredshard13", "get_coloredshard23", "get_redflower"},
         .plays = {Film("clue")},
         .then = {Go("rm_outsidebutlershouse")}});
}

// No other code here names the class. The explicit instantiation makes the compiler generate the
// template for it, under the name by which the room is known.
template struct Registered<rm_rivorusroom, "rm_rivorusroom">;
