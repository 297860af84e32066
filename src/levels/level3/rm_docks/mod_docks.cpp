// The docks by night: somebody has set fire to the only way on.
#include "content/story_room.h"
#include "levels/level3/rm_docks/slats.h"
#include "levels/level3/two_leaves.h"

// The fire bars the way to the old warehouse, and use_fognozzle is the event that clears it. Most
// of the room serves to get hose and nozzle: the nozzle lies behind glass that the helmet from the
// cart breaks, the hose under a cat that wants cream.
class rm_docks : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

namespace {

// Across the picture, and out of sight.
Step LeapAway(const std::string& cat) {
  // The move alone carries next, so the sequence goes on when the cat has crossed. The fading runs
  // beside it and reports to nobody.
  const Step leap([cat](StoryPlace& place, Action next) {
    // Reckoned from where the cat stands: one at 100 runs to 520.
    const double across = place.scene[cat].pos_x + 420;
    place.scene.Animate(cat, &Properties::pos_x, {{1, Ease::linear, across}}, std::move(next));
    // It stays fully visible until 0.6 and is gone at 1, just as the move ends.
    place.scene.Animate(cat, &Properties::alp, {{0.6, Ease::linear, 1}, {1, Ease::linear, 0}});
  });
  constexpr double struck = 0.26;  // by the broom
  // The clip needs appear_time to come up before its own 0.26 counts. Without that share the cat
  // would run before the broom touches it.
  return At(appear_time + struck, {leap});
}

// The clip's own flames burn from now on, and go out one by one. Then it is dark, until the morning comes.
void Quench(StoryPlace& place) {
  // They are cut off at once and not faded, or two sets of flames would burn over each other.
  for (const char* burning : {"spr_docks_flames_high", "spr_docks_flames_low", "anm_docks_fire1_flames"})
    place.scene[burning].alp = 0;
  // Dark begins at 1, is complete at 3.8 and holds until 5. The use of the nozzle below changes
  // the pictures to day at that same 5, while nothing can be seen, and the dark lifts by 6. Move
  // one of these times and the other has to follow.
  place.scene.Animate("spr_docks_dark", &Properties::alp,
                      {{0, Ease::linear, 0},
                       {1, Ease::linear, 0},
                       {3.8, Ease::smooth, 1},
                       {5, Ease::linear, 1},
                       {6, Ease::smooth, 0}});
}

bool IsStillToCome(StoryPlace& place, const std::string& event) {
  return !place.Get<Progress>().IsEventDone(event);
}

// What is mended in two steps lacks the other one, and she says so.
Step AskFor(const std::string& event) {
  // Progress is asked when the step runs, not when the room is described; at that earlier time the
  // answer would be out of date.
  return Now([event](StoryPlace& place) {
    if (IsStillToCome(place, event)) place.TellWhatIsMissing(event);
  });
}

// Left out when that has happened.
Step Before(const std::string& event, Step step) {
  // The step's own run is copied into the new one before it is replaced, so it can still be
  // called. When the event has happened, next is called straight away; without that the sequence
  // would stop here for good.
  step.run = [event, run = step.run](StoryPlace& place, const Action& next) {
    IsStillToCome(place, event) ? run(place, next) : next();
  };
  return step;
}

}  // namespace

void rm_docks::Describe() {
  zone({.name = "firecorner"});
  zone({.name = "lattice"});
  zone({.name = "stormdrain"});
  zone({.name = "gardencart", .stays = true});
  note({.name = "gardencart_note", .first_look = {PlayToEnd("anm_gardencart_note_big", "aud_clk_diary")}});
  door({.to = "thamescoast"});

  // Each sound ends with the use that removes its source: the nozzle for the fire, the block for
  // the stream.
  room({.first_visit = {Music("audio/aud_danger_moment2_mus"), Task("task3_2")},
        .sounds = {{.name = "fire", .until = "use_fognozzle"},
                   {.name = "stream", .zone = "stormdrain", .until = "use_concreteblock"}}});
  clue({.name = "dirttraces", .after = {"opn_docks"}, .bubbles = 1, .notes_at = Point{540, 390}});
  clue({.name = "falltraces", .after = {"opn_docks"}, .bubbles = 1, .notes_at = Point{268, 390}});
  clue({.name = "label", .zone = "lattice", .after = {"opn_docks"}, .bubbles = 1});
  collect({.thing = "3_1"});
  collect({.piece = 14, .zone = "firecorner"});

  // The sea chest before the customs vault
  use({.item = "anchorbadge",
       .zone = "lattice",
       .room_after = {Delete("spr_docks_lattice_cap"), Show("spr_docks_lattice_cap_open")},
       .glow_sound = "aud_xx_wood_box2"});
  // The hammer belongs to the repair of the garden cart.
  take({.item = "firehammer", .zone = "lattice", .after = {"use_anchorbadge"}});
  // One of two pieces of the family in this room; the other is in the cart's drawer. The third
  // lies in the forge of the old warehouse, and the whole figure is used there.
  take({.item = "peoplesfigurine13",
        .zone = "lattice",
        .piece_of = "peoplesfigurine33",
        .after = {"use_anchorbadge"}});

  // The hose lies in a crate that is nailed shut.
  use({.item = "firehose", .zone = "firecorner", .event = "use_crate", .never = true});
  comment({.name = "bucket", .zone = "firecorner"});
  comment({.name = "piano"});
  comment({.name = "hatch"});
  comment({.name = "can", .zone = "gardencart", .until = "use_fognozzle"});

  // The broom sends the cat from the storm drain to the fire corner.
  take({.item = "broom", .zone = "firecorner"});
  // The cat is drawn in several places, and all must change together, or there would be two cats
  // or none. The still one here goes at the drop, the moving clip is carried off by LeapAway, and
  // room_after removes the cat at the drain and starts the two at the fire corner.
  use({.item = "broom",
       .zone = "stormdrain",
       .not_with = {"dish", "cream"},
       .at_drop = {Delete("anm_stormdrain_cat_static")},
       .plays = {LeapAway("anm_stormdrain_use_broom"), Play("anm_stormdrain_use_broom", "aud_cat_leaves")},
       .clip_goes = true,
       .room_after = {Delete("anm_docks_stormdrain_cat"),
                      Run({"anm_docks_firecorner_cat", "anm_firecorner_cat_static"})},
       .glow_sound = "aud_xx_cat",
       .at_rest = "anm_stormdrain_cat_static"});
  // Out of reach while the cat sits there. It is the pin for the cart.
  take({.item = "fastener", .zone = "stormdrain", .after = {"use_broom"}, .in_sight = true});
  comment({.name = "bars", .zone = "stormdrain", .after = {"use_broom"}});

  // The garden cart: wheel, pin and hammer mend it, and then its drawer wants to be solved.
  const Name under_cart = "anm_gardencart_cart_hh";
  // If it is left lying, the repair below takes it up by itself before the cart changes.
  take({.item = "sponge", .zone = "gardencart"});
  // The picture of the glow is exchanged along with the cart, so that it fits the shape with the
  // wheel on when pin and hammer are offered.
  use({.item = "cartwheel",
       .zone = "gardencart",
       .plays = {Play("anm_gardencart_use_cartwheel", "aud_use_cartwheel_docks"),
                 Picture(under_cart, "assets/levels/level3/rm_docks/anm_gardencart_cart_hh_xx_cart_wheel"),
                 Wait(0.3)},
       .clip_goes = true,
       .room_after = {Show("spr_docks_gardencart_wheel"), Delete("spr_docks_gardencart_balks")},
       .glow = under_cart});
  // Pin and hammer may come in either order. The first one ends by telling which part is missing;
  // for the second, AskFor finds the other event done and says nothing.
  use({.item = "fastener",
       .zone = "gardencart",
       .after = {"use_cartwheel"},
       .clip_goes = true,
       .zone_alone = {Show("spr_gardencart_fastener")},
       .glow = under_cart,
       .then = {AskFor("use_firehammer")}});
  const Name hammer = "anm_gardencart_use_firehammer";
  // The hammer's own clip is for the case that the pin is still missing. With the pin in, the
  // repair follows at once and brings a clip of its own, so this one is left out.
  use({.item = "firehammer",
       .zone = "gardencart",
       .plays = {Before("use_fastener", PlayToEnd(hammer, "aud_use_firehammer_docks"))},
       .room_after = {Show("spr_docks_gardencart_hammer")},
       .glow = under_cart,
       .then = {AskFor("use_fastener")}});
  // Only a hint: never keeps the pin from being used up here, and the separate event use_drawer
  // keeps the hint apart from the real use_fastener. The repair deletes its object.
  use({.item = "fastener", .zone = "gardencart", .event = "use_drawer", .never = true});
  // The traces of the half-mended cart, hammer clip, pin and hint, must be gone before the repair
  // clip runs. The hammer that its own use has shown in the room is taken away again in
  // room_after.
  together({.events = {"use_firehammer", "use_fastener"},
            .open = {Take("sponge"),
                     Delete({"anm_gardencart_use_firehammer", "spr_gardencart_fastener",
                             "obj_gardencart_use_drawer"}),
                     PlayToEnd("anm_gardencart_repair", "aud_cart_repair")},
            .room_after = {Lay("spr_docks_gardencart_cart", {492, 584}),
                           Delete("spr_docks_gardencart_hammer"), Show("spr_docks_gardencart_mmg_final")}});
  // Slats starts and ends its drags itself through the platform's input. Its win_gardencart comes
  // from the puzzle's name, which happens to be that of the zone too.
  puzzle<Slats>({.name = "gardencart",
                 .zone = "gardencart",
                 .after = {"use_firehammer", "use_fastener"},
                 .area = "obj_gardencart_mmg",
                 .drag_mode = false,
                 .plays = {Slowly({Hide("obj_gardencart_mmg")}, 0.4),
                           PlayToEnd("anm_gardencart_use_cart", "aud_metal_draw_roll")},
                 .room_after = {Show("spr_docks_gardencart_drawer")}});
  // It breaks the glass of the fire corner.
  take({.item = "helmet", .zone = "gardencart", .after = {"win_gardencart"}});
  take({.item = "peoplesfigurine23",
        .zone = "gardencart",
        .piece_of = "peoplesfigurine33",
        .after = {"win_gardencart"}});

  // Behind the glass of the fire corner
  use({.item = "helmet",
       .zone = "firecorner",
       .not_with = {"firehammer"},
       .room_after = {Show("spr_docks_firecorner_glass_broken"), Delete("spr_docks_firecorner_glass")}});
  // Block and nozzle lie behind the same glass. Taking the block brings the nozzle along, while
  // the nozzle can also be taken by itself.
  take({.item = "concreteblock",
        .zone = "firecorner",
        .after = {"use_helmet"},
        .also = {"fognozzle"},
        .in_sight = true});
  take({.item = "fognozzle", .zone = "firecorner", .after = {"use_helmet"}, .in_sight = true});

  // Something square stops the stream.
  use({.item = "concreteblock",
       .zone = "stormdrain",
       .plays = {Delete("vid_stormdrain_before"), At(0.66, {Noise("aud_use_concreteblock_docks")}),
                 Play("vid_stormdrain_use_concreteblock")},
       .zone_after = {Run("vid_stormdrain_after"), Show("spr_stormdrain_concreteblock")},
       .room_after = {Show("spr_docks_stormdrain_block"), Delete("vid_docks_stormdrain_docks_stormdrain")}});
  // The stream covers both hooks and polish until the block has stopped it.
  take({.item = "thinhooks", .zone = "stormdrain", .after = {"use_concreteblock"}, .in_sight = true});
  take({.item = "polish", .zone = "stormdrain", .after = {"use_concreteblock"}, .in_sight = true});

  // The vault's locks are on its other side: a mirror shows them, and the hooks reach them.
  use({.item = "improvisedmirror",
       .zone = "lattice",
       .room_after = {Show("spr_docks_lattice_plate")},
       .glow = "anm_lattice_lattice_hh",
       .glow_sound = "aud_xx_lattice"});
  // Mirror and hooks don't wait for each other; the game with the locks waits for both.
  use({.item = "thinhooks",
       .zone = "lattice",
       .takes_first = {"peoplesfigurine13"},
       .room_after = {Show("spr_docks_lattice_pick")},
       .glow = "anm_lattice_lattice_hh",
       .glow_sound = "aud_xx_lattice"});
  // Winning removes the mirror and the hooks that the two uses have put on the lattice, and shows
  // it open in the room and in the zone alike.
  minigame({.name = "mgotherside",
            .after = {"use_improvisedmirror", "use_thinhooks"},
            .plays = {SwingOpen("spr_mgotherside_leaf_left", "spr_mgotherside_leaf_right"),
                      Delete("obj_mgotherside_game"), Play("anm_mgotherside_win", "aud_win_locks")},
            .room_after = {Show({"spr_docks_lattice_latice_open", "spr_lattice_open"}),
                           Delete({"spr_docks_lattice_plate", "spr_docks_lattice_pick",
                                   "spr_docks_lattice_latice_close"})},
            .then = {Music("audio/aud_danger_2_mus")}});
  // It is taken in the zone of the minigame but is also drawn in the room and at the lattice, so
  // both of those pictures have to go.
  take({.item = "blacksmithfigurine",
        .zone = "mgotherside",
        .after = {"win_mgotherside"},
        .room_after = {Delete({"spr_docks_lattice_blacksmith", "spr_lattice_blacksmithfigurine"})}});

  // A take raises get_ and the item's name, as a use raises use_. The vault is remarked on once
  // the figurine is out of it.
  comment({.name = "vault", .after = {"get_blacksmithfigurine"}});

  // A smith for the smithy on the cart
  use({.item = "blacksmithfigurine",
       .zone = "gardencart",
       .at_drop = {Reveal("spr_gardencart_note")},
       .room_after = {Show({"spr_docks_gardencart_door_open", "spr_docks_gardencart_blacksmith_figurine"}),
                      Delete("spr_docks_gardencart_door_close")},
       .glow_sound = "aud_xx_toolbox"});
  take({.item = "cream", .zone = "gardencart", .after = {"use_blacksmithfigurine"}});
  // Not for this room: it is used in the forge of the old warehouse.
  take({.item = "castingmold", .zone = "gardencart", .after = {"use_blacksmithfigurine"}});

  // The cat sits on the fire hose, and leaves it for cream in a dish.
  const Name cat = "anm_firecorner_cat_static", reaction = "anm_firecorner_cat_hh";
  // Before use_broom the cat is still at the storm drain. The dish does not move it yet; it only
  // makes the cream possible.
  use({.item = "dish",
       .zone = "firecorner",
       .after = {"use_broom"},
       .glow = reaction,
       .glow_sound = "aud_xx_cat",
       .at_rest = cat});
  // The upright crate goes before the clip starts, together with the hint that asked for the hose.
  // The boards are heard at 2.49, and what they hid appears at 2.7, so that the crate seems to
  // give it up as it breaks.
  use({.item = "cream",
       .zone = "firecorner",
       .after = {"use_dish"},
       .plays = {Delete(
                     {cat, "anm_firecorner_use_dish", "spr_firecorner_box_up", "obj_firecorner_use_crate"}),
                 At(2.49, {Noise("aud_crate_boards")}),
                 At(2.7, {Show({"spr_firecorner_firehose", "spr_firecorner_iplestojigsaw"})}),
                 Play("anm_firecorner_use_cream", "aud_use_cream_docks")},
       .room_after = {Delete({"spr_docks_firecorner_box_up", "anm_docks_firecorner_cat",
                              "spr_docks_firecorner_dish"}),
                      Show("spr_docks_firecorner_box_down")},
       .glow = reaction,
       .glow_sound = "aud_xx_cat",
       .at_rest = cat});
  take({.item = "firehose", .zone = "firecorner", .after = {"use_cream"}});
  // Its handle and cuttingedge are found in the old warehouse, and the finished saw is used there
  // as well.
  take({.item = "iplestojigsaw", .zone = "firecorner", .after = {"use_cream"}});

  // Hydrant, hose and nozzle put out the fire, and it is morning. The fire itself only says what it wants.
  use({.item = "firehose",
       .plays = {Play("vid_docks_use_firehose", "aud_use_firehose_docks")},
       .room_after = {Show("spr_docks_firehose")}});
  // Needed twice, for the change during the clip and for the room as it stays.
  const Change daylight = Picture("obj_docks_anim", "assets/levels/level3/rm_docks/obj_docks_anim_day");
  // Hose and rubbish go first, then Quench removes the painted flames and starts the dark. The
  // still fire fades after 5, under the lifting dark. room_after then repeats the daylight and
  // deletes for good what the sequence has only hidden.
  use({.item = "fognozzle",
       .after = {"use_firehose"},
       .plays = {Hide({"spr_docks_firehose", "obj_docks_trash"}), Now(Quench),
                 At(5,
                    {Run("anm_docks_fire2_static"), daylight, Slowly({Hide("anm_docks_fire1_static")}, 1)}),
                 Play("vid_docks_use_fognozzle", "aud_use_fognozzle_docks")},
       .room_after = {Show({"spr_docks_fognozzle", "spr_firecorner_day", "spr_lattice_day",
                            "spr_stormdrain_day", "spr_gardencart_day"}),
                      daylight, Run("anm_docks_fire2_static"),
                      Delete({"spr_docks_firehose", "anm_docks_fire1_static", "obj_docks_trash",
                              "obj_docks_use_fire"})},
       .then = {Music("audio/aud_danger_3_mus")}});
  // A hint under its own event, so it can't be mistaken for use_firehose, which the nozzle waits
  // for. Its object goes with the fire.
  use({.item = "firehose", .event = "use_fire", .never = true});
  door({.to = "oldwarehouse", .opened_by = {"use_fognozzle"}});
}

template struct Registered<rm_docks, "rm_docks">;
