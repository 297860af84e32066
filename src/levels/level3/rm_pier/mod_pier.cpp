// The pier: it has lost its middle, and the last boat is a wreck.
#include "content/story_room.h"
#include "interface/int_inventory.h"
#include "levels/level3/rm_pier/net_trap.h"
#include "levels/level3/two_leaves.h"

// Sets down what can happen at the pier as a list of rules that Describe registers and event names
// tie together. A use answers to "use_" and its item unless .event gives another name, a take to
// "get_", a puzzle or minigame to "win_", and .after lists the events a rule waits for. The order
// of play follows from these strings. It starts with see_sailing, runs through crates, berth and
// sea chest, and ends in the boat, where three uses set off the departure.
class rm_pier : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

namespace {

// Both animations last 0.6, but only the second gets next: given to both, it would run twice. Fade
// and growth end together, so nothing is cut short when the step is over.
Step Grow(const std::string& board) {
  return {[board](StoryPlace& place, Action next) {
            constexpr double time = 0.6;
            place.scene[board].active = true;
            place.scene.Animate(board, &Properties::alp, {{0, Ease::linear, 0}, {time, Ease::smooth, 1}});
            place.scene.Animate(board, scale_xy, {{0, Ease::linear, 0, 0}, {time, Ease::smooth, 1, 1}},
                                std::move(next));
          },
          board};
}

// While it cuts, it can't lie in the bar as well, or be taken from there.
Step KnifeInBar(bool is_there) {
  // The drag is ended and GiveBack is called before the knife changes, so that it isn't hidden
  // while still held or laid on a rope. Visible and active change together: false takes the knife
  // out of view and out of use, true brings back both.
  return Now([=](StoryPlace& place) {
    Object& knife = place.scene["inv_fishingknife"];
    if (place.platform.input().Dragged() == knife.name) place.platform.input().EndDrag();
    place.Get<int_inventory>().GiveBack();  // it may have been laid on a rope already
    knife.visible = knife.active = is_there;
  });
}

}  // namespace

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

  comment({.name = "net", .until = "get_net"});
  for (const Name animal : {Name("cormorant"), Name("lobster")}) comment({.name = animal});

  // The four fish open a crate.
  take({.item = "fishfigurine44", .zone = "boat", .piece_of = "fishfigurine44", .after = {"see_sailing"}});
  // This crate gives the net, which starts the fishing at the berth, and the axe handle, which
  // yields the axe once blade and wedge are on it.
  use({.item = "fishfigurine44",
       .zone = "lyingboxes",
       .room_after = {Delete("spr_pier_lyingboxes_fishfigurine44"), Show("spr_pier_lyingboxes_flap")},
       .glow_sound = "aud_xx_wood_box3"});
  take({.item = "net", .zone = "lyingboxes", .after = {"use_fishfigurine44"}, .also = {"ipaxehandle"}});
  take({.item = "ipaxehandle", .zone = "lyingboxes", .after = {"use_fishfigurine44"}});

  // A rod drifts in the water, and then fishes for a bucket.
  take({.item = "wedge", .zone = "berth", .after = {"see_sailing"}});
  // The second water clip is started before the first is deleted, so the berth isn't left without
  // water while the puzzle grows into place.
  use({.item = "net",
       .zone = "berth",
       .takes_first = {"wedge"},
       .plays = {Play("vid_berth_use_net", "aud_use_net_pier"), Run("vid_berth_water2_static"), Wait(0.5),
                 Grow("obj_berth_mmg"), Delete("vid_berth_water1_static")}});
  // The area is the object that Grow has brought up and that NetTrap shrinks again once it is
  // solved, so its name must agree in all three places. The rod is hidden before the clip and laid
  // down before it is shown again, so nobody sees it jump. The name "berth" makes the event
  // win_berth.
  puzzle<NetTrap>({.name = "berth",
                   .zone = "berth",
                   .after = {"use_net"},
                   .area = "obj_berth_mmg",
                   .plays = {Hide("spr_berth_fishingrod"), Delete("vid_berth_water2_static"),
                             Play("vid_berth_use_net2", "aud_zz_berth_anim_win"),
                             Lay("spr_berth_fishingrod", {-200, 200}), Show("spr_berth_fishingrod")},
                   .zone_after = {Delete("obj_berth_mmg")},
                   .room_after = {Delete("spr_pier_berth_net")},
                   .then = {Take("fishingrod"), Music("audio/aud_danger_2_mus")}});
  take({.item = "fishingrod", .zone = "berth", .after = {"win_berth"}, .in_sight = true});
  use({.item = "fishingrod", .not_with = {"net"}, .room_after = {Show("spr_pier_bucket_over")}});
  // The sprite deleted here is the one that use_fishingrod has shown.
  take({.item = "bucket",
        .after = {"use_fishingrod"},
        .also = {"axeblade"},
        .room_after = {Delete("spr_pier_bucket_over")}});
  take({.item = "axeblade", .after = {"use_fishingrod"}});

  // The nailed crate
  use({.item = "axe",
       .zone = "lyingboxes",
       .room_after = {Delete("spr_pier_lyingboxes_axe"), Show("spr_pier_lyingboxes_splinters"),
                      Ended("anm_pier_boat")},
       .glow_sound = "aud_xx_wood_box4",
       .then = {Beside({PlayToEnd("anm_pier_boat")})}});
  take({.item = "goldbirdpicture", .zone = "lyingboxes", .after = {"use_axe"}});
  take({.item = "repairkit", .zone = "lyingboxes", .after = {"use_axe"}});

  // The boat: first the water must go, then the hole.
  use({.item = "bucket",
       .zone = "boat",
       .at_drop = {Delete({"obj_boat_water", "spr_boat_back_boat_water"})},
       .plays = {At(2.48, {Ended("anm_boat_use_basket")}),
                 Play("anm_boat_use_bucket", "aud_use_bucket_pier")},
       .clip_goes = true,
       .zone_after = {Ended("anm_boat_use_basket")},
       .room_after = {Show("spr_pier_boat_busket"), Delete("spr_pier_boat_water")}});
  // This bird needs the bucket and the golden one needs the axe, so the sea chest can't open
  // before both paths are done.
  take({.item = "silverbirdpicture", .zone = "boat", .after = {"use_bucket"}});
  use({.item = "repairkit",
       .zone = "boat",
       .after = {"use_bucket"},
       .plays = {PlayToEnd("anm_boat_anim_repair", "aud_use_repairkit_pier")},
       .room_after = {Show("spr_pier_boat_repair")}});

  // Two birds open the sea chest.
  use({.item = "silverbirdpicture", .zone = "berth", .room_after = {Show("spr_pier_berth_silverbird")}});
  use({.item = "goldbirdpicture", .zone = "berth", .room_after = {Show("spr_pier_berth_goldbird")}});
  // Waits for both birds, whichever comes last. The noises at 0.3 and 0.67 are listed ahead of the
  // clip they go with.
  together({.events = {"use_silverbirdpicture", "use_goldbirdpicture"},
            .open = {At(0.3, {Noise("aud_birds_amulet")}), At(0.67, {Noise("aud_chest_open")}),
                     PlayToEnd("anm_berth_chest", "aud_birds_amulet")},
            .room_after = {Show("spr_pier_berth_cap_open")},
            .then = {CloseZone()}});
  // Waits for the same two events as the opening of the chest. Its own win_mgwings frees the four
  // rules below.
  minigame({.name = "mgwings",
            .after = {"use_silverbirdpicture", "use_goldbirdpicture"},
            .plays = {SwingOpen("spr_mgwings_leaf_left", "spr_mgwings_leaf_right"),
                      Delete("obj_mgwings_game"), Play("anm_mgwings_win", "aud_chest_open")},
            .room_after = {Show("spr_pier_berth_wings_open")},
            .then = {Music("audio/aud_danger_1_mus")}});
  comment({.name = "map", .zone = "mgwings", .after = {"win_mgwings"}});
  comment({.name = "bottle", .zone = "mgwings", .after = {"win_mgwings"}});
  take({.item = "fuel", .zone = "mgwings", .after = {"win_mgwings"}});
  take({.item = "capamulet", .zone = "mgwings", .after = {"win_mgwings"}});

  // The brass sailor on the bag gets his cap back.
  use({.item = "capamulet",
       .zone = "lyingboxes",
       .room_after = {Delete("spr_pier_lyingboxes_close_bag"), Ended("anm_pier_lookout")},
       .glow_sound = "aud_xx_bag",
       .then = {Beside({PlayToEnd("anm_pier_lookout")})}});
  take({.item = "handstarter", .zone = "lyingboxes", .after = {"use_capamulet"}, .also = {"fishingknife"}});
  take({.item = "fishingknife", .zone = "lyingboxes", .after = {"use_capamulet"}});

  // She is told where to go, drinks, and is woken. Before that, nobody cuts her ropes.
  use({.item = "fishingknife",
       .zone = "boat",
       .event = "use_stern",
       .glow_sound = "aud_cut_rope",
       .never = true});
  // Two uses of one item would share the name use_fishingknife, so each rope names its own event.
  // No rule here waits for either: the ropes are cut by the steps further down.
  use({.item = "fishingknife",
       .zone = "boat",
       .event = "use_bow",
       .glow_sound = "aud_cut_rope",
       .never = true});
  // Address, starter and fuel each wait for the repaired boat but not for one another, so they can
  // be used in any order.
  use({.item = "address3", .zone = "boat", .after = {"use_repairkit"}, .in_sight = true});
  use({.item = "handstarter",
       .zone = "boat",
       .after = {"use_repairkit"},
       .in_sight = true,
       .glow_sound = "aud_xx_bolt"});
  use({.item = "fuel",
       .zone = "boat",
       .after = {"use_repairkit"},
       .in_sight = true,
       .plays = {PlayToEnd("anm_boat_use_fuel", "aud_use_fuel_pier"), Slowly({Delete("anm_boat_use_fuel")})},
       .clip_goes = true});
  const double stroke = 0.6;  // of the knife; before the next one it goes back
  // Two poses at one rope: the knife comes in at ang and then turns by one stroke. At the bow that
  // is 0 to 0.6; at the stern, with -2 * stroke, it is -1.2 to -0.6. Both cuts turn the same way
  // and equally far.
  const auto cut = [=](Name rope, double ang) {
    return std::vector<Pose>{{rope, ang, 0.5}, {rope, ang + stroke, 0.2}};
  };
  // The order matters. The spots for cutting go first, and the knife leaves the bar before the
  // drawn one moves, coming back only when that one is deleted, so there are never two. Each
  // rope's sprite is deleted after its own cut, or it would vanish before the blade got there.
  together(
      {.events = {"use_address3", "use_fuel", "use_handstarter"},
       .open = {Remark("bbt_boat_cut"), Delete({"obj_boat_use_stern", "obj_boat_use_bow"}), KnifeInBar(false),
                Move("vid_boat_fishingknife", cut("obj_boat_cut_bow", 0), "aud_cut_rope"),
                Delete("spr_boat_rope_bow"),
                Move("vid_boat_fishingknife", cut("obj_boat_cut_stern", -2 * stroke), "aud_cut_rope"),
                Beside({Move("vid_boat_fishingknife", {{"obj_boat_away"}})}),
                Delete({"spr_boat_rope_stern", "vid_boat_fishingknife"}), KnifeInBar(true),
                Hide("anm_boat_use_handstarter"), Play("anm_boat_starter_start_app", "aud_start_engine")},
       .room_after = {Delete("spr_pier_boat_rope")},
       .then = {CloseZone()}});
  // None of the three uses involves the knife, so get_fishingknife is awaited separately.
  story({.event = "see_powerboat",
         .after = {"use_address3", "use_fuel", "use_handstarter", "get_fishingknife"},
         .plays = {Film("powerboat")},
         .then = {Go("rm_boardinghouse")}});
}

// An explicit instantiation: the members of Registered are built for this class although nothing
// else here uses them.
template struct Registered<rm_pier, "rm_pier">;
