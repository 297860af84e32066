// The storeroom: two dark vaults, where somebody paints a ghost.
#include "content/story_room.h"
#include "levels/level2/rm_storeroom/plants.h"

namespace {

// The riddle comes out of the drawer, and goes back into it.
Step Fly(bool comes) {
  // One step serves both ways by exchanging the ends. With comes the panel goes from (-5, 190) to
  // (5, -27) and grows from 0 to 1; without it, it goes back and shrinks to 0. Transparency
  // follows the same numbers as size, so the panel is invisible at the drawer.
  return {[comes](StoryPlace& place, Action next) {
    constexpr char panel[] = "obj_plantsshelf_mmg";
    constexpr Point drawer{-5, 190}, open{5, -27};
    constexpr double seconds = 0.6;
    const double from = comes ? 0 : 1, to = comes ? 1 : 0;
    const Point start = comes ? drawer : open, end = comes ? open : drawer;
    Scene& scene = place.scene;
    // The panel has to be active before it can be seen to move, whichever way it goes.
    scene[panel].active = true;
    scene.Animate(panel, pos_xy,
                  {{0, Ease::linear, start.x, start.y}, {seconds, Ease::smooth, end.x, end.y}});
    scene.Animate(panel, scale_xy, {{0, Ease::linear, from, from}, {seconds, Ease::smooth, to, to}});
    // All three animations last 0.6 seconds, but next is handed to just this one. Given to each of
    // them, it would start the following step three times.
    scene.Animate(panel, &Properties::alp, {{0, Ease::linear, from}, {seconds, Ease::smooth, to}}, next);
  }};
}

}  // namespace

class rm_storeroom : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

// Light comes first: most of what is declared here waits for use_workingspotlight. After that the
// plants yield the badge and the pulverizer, the badge leads by way of the corkscrew to the
// vinegar, and vinegar and lime make the herbicide. The sink is emptied with the minicable, apart
// from this chain.
void rm_storeroom::Describe() {
  zone({.name = "sink"});
  zone({.name = "spotlight"});
  zone({.name = "reagentsdesk", .frame = "under_frame", .at = {512, 400}});
  zone({.name = "plantsshelf", .frame = "under_frame"});
  door({.to = "backyard"});
  note({.name = "reagentsdesk_note1"});
  note({.name = "reagentsdesk_note2"});

  room({.first_visit = {Remark("bbt_storeroom_open"), Music("audio/aud_danger_moment1_mus"),
                        Task("task2_2")}});
  collect({.thing = "2_1"});
  clue({.name = "cloth2", .bubbles = 1});
  clue({.name = "trace", .zone = "sink", .bubbles = 1, .counts = true});
  take({.item = "switch", .zone = "sink"});
  take({.item = "kitchenscoop", .zone = "spotlight"});

  // A lamp on the empty bracket shows the rest of the room.
  use({.item = "workingspotlight",
       .zone = "spotlight",
       .plays = {At(0.25, {Delete("anm_spotlight_workingspotlight_hh")}),
                 At(0.85, {Show("spr_spotlight_light")}),
                 Play("anm_spotlight_use_workingspotlight", "aud_use_workingspotlight_storeroom")},
       .room_after = {Delete({"spr_storeroom_dark", "obj_storeroom_use_lamp_archway",
                              "obj_storeroom_use_lamp_cabinet"}),
                      Picture("spr_storeroom_back", "assets/levels/level2/rm_storeroom/back2"),
                      Run("anm_storeroom_light"),
                      Reveal({"gzz_storeroom_reagentsdesk", "gzz_storeroom_plantsshelf"})},
       .then = {Remark("bbt_storeroom_lit"), Music("audio/aud_before_action_mus"), CloseZone(),
                Task("task2_3")}});
  // The lamp can be tried at two more places in the dark, but with .never it stays out of them.
  // Each has an event name of its own, as use_workingspotlight is the one that lights the room.
  // Their areas are deleted above when that happens.
  for (const Name dark : {Name("use_lamp_archway"), Name("use_lamp_cabinet")})
    use({.item = "workingspotlight", .event = dark, .never = true});
  // Waits for the light, like the other things that can't be made out in the dark. The dummy below
  // has no such condition.
  comment({.name = "owl", .after = {"use_workingspotlight"}});
  comment({.name = "silk", .after = {"use_workingspotlight"}});
  comment({.name = "sketch", .after = {"use_workingspotlight"}});
  comment({.name = "dummy"});
  clue({.name = "flask", .zone = "reagentsdesk", .after = {"use_workingspotlight"}, .bubbles = 1});
  // The shelf is revealed by the lamp, so its finds wait for use_workingspotlight too.
  collect({.piece = 8, .zone = "plantsshelf", .after = {"use_workingspotlight"}});
  // The storeroom holds three of the four pieces of the clock's numbers: this one, 24 behind the
  // atombadge and 34 behind the plant.
  take({.item = "clocknumbers14",
        .zone = "plantsshelf",
        .piece_of = "clocknumbers44",
        .after = {"use_workingspotlight"},
        .in_sight = true});

  // The drawer below the plants
  use({.item = "flowerkeysbunch",
       .zone = "plantsshelf",
       .after = {"use_workingspotlight"},
       .plays = {PlayToEnd("anm_plantsshelf_use_flowerkeysbunch", "aud_use_flowerkeysbunch_storeroom"),
                 Fly(true)},
       .room_after = {Picture("spr_storeroom_plantsshelf_drawer_close",
                              "assets/levels/level2/rm_storeroom/plantsshelf_flowers")},
       .glow_sound = "aud_xx_drawer3"});
  // The order of the steps matters: the panel flies back into the drawer before it is deleted, and
  // the key's clip goes with it before the drawer is shown opening. In the other order the panel
  // would be gone before it could fly.
  puzzle<Plants>({.name = "plantsshelf",
                  .zone = "plantsshelf",
                  .after = {"use_flowerkeysbunch"},
                  .area = "obj_plantsshelf_mmg",
                  .plays = {Play("anm_plantsshelf_mmg_win", "aud_key_ins_open_drawer"), Fly(false),
                            Delete({"obj_plantsshelf_mmg", "anm_plantsshelf_use_flowerkeysbunch"}),
                            PlayToEnd("anm_plantsshelf_drawer_open", "aud_plants_drawer")},
                  .room_after = {Delete("spr_storeroom_plantsshelf_drawer_close"),
                                 Show("spr_storeroom_plantsshelf_drawer_open")}});
  // Two other pieces of the badge, 14 and 24, are given in Rizidur's office at the beginning of
  // the level. The desk takes the whole, under the same name as this piece.
  take({.item = "atombadge44",
        .zone = "plantsshelf",
        .piece_of = "atombadge44",
        .after = {"win_plantsshelf"}});
  // Has to stand on the desk before either reagent can go into it.
  take({.item = "pulverizer", .zone = "plantsshelf", .after = {"win_plantsshelf"}});

  // Four orbits open the cupboard over the desk.
  use({.item = "atombadge44",
       .zone = "reagentsdesk",
       .after = {"use_workingspotlight"},
       .zone_after = {Show("spr_reagentsdesk_over_frame1")},
       .then = {Take("lightbadge"), Take("clocknumbers24")}});
  // Both things are handed over by .then above without a press. These entries give Take something
  // to refer to and hold the items back until the badge is in.
  take({.item = "lightbadge", .zone = "reagentsdesk", .after = {"use_atombadge44"}});
  take({.item = "clocknumbers24",
        .zone = "reagentsdesk",
        .piece_of = "clocknumbers44",
        .after = {"use_atombadge44"}});
  // Opens the box at the spotlight, which contains the corkscrew for the bottle in the sink.
  use({.item = "lightbadge",
       .zone = "spotlight",
       .room_after = {Delete("spr_storeroom_spotlight_cap"), Show("spr_storeroom_spotlight_open")},
       .glow_sound = "aud_xx_casket"});
  take({.item = "corkscrew", .zone = "spotlight", .after = {"use_lightbadge"}});
  // Two objects play the one corkscrew. The first screws itself in through three poses and is made
  // invisible at once; the second starts from there, rocks the cork loose and carries it away. A
  // gap between the two would show as a flicker.
  use({.item = "corkscrew",
       .zone = "sink",
       .plays = {Move("vid_sink_corkscrew", {{"obj_sink_cork_1"}, {"obj_sink_cork_2"}, {"obj_sink_cork_3"}},
                      "aud_use_corkscrew_storeroom"),
                 Hide("anm_sink_corkscrew_hh"),
                 // At once: the same hand goes on, with the cork.
                 Now([](StoryPlace& place) { place.scene["vid_sink_corkscrew"].alp = 0; }),
                 Move("anm_sink_use_corkscrew", {{"", 0.08, 0.3},
                                                 {"", -0.04, 0.25},
                                                 {"obj_sink_cork_out", 0.12, 0.2},
                                                 {"obj_sink_cork_away", 0, 0.6}})},
       .clip_goes = true,
       .room_after = {Delete("spr_storeroom_sink_whitevinegar_1")},
       .glow_sound = "aud_xx_cork"});
  // Can't be taken before the cork is out; it then goes into the pulverizer.
  take({.item = "whitevinegar", .zone = "sink", .after = {"use_corkscrew"}});

  // The cure for a hungry plant: two reagents in the sprayer, then four flasks of nine
  use({.item = "pulverizer",
       .zone = "reagentsdesk",
       .after = {"use_workingspotlight"},
       .room_after = {Show("obj_storeroom_reagentsdesk_pulverizer")}});
  // Lime and vinegar may come in either order. Both delete the clip of the empty pulverizer,
  // because either can be the first, and .zone_alone shows the one that is in without the other.
  use({.item = "lime",
       .zone = "reagentsdesk",
       .after = {"use_pulverizer"},
       .clip_goes = true,
       .zone_after = {Delete("anm_reagentsdesk_use_pulverizer")},
       .zone_alone = {Show("spr_reagentsdesk_lime")}});
  use({.item = "whitevinegar",
       .zone = "reagentsdesk",
       .after = {"use_pulverizer"},
       .clip_goes = true,
       .zone_after = {Delete("anm_reagentsdesk_use_pulverizer")},
       .zone_alone = {Show("spr_reagentsdesk_whitevinegar")}});
  comment({.name = "cupboard", .after = {"use_lime", "use_whitevinegar"}});
  comment({.name = "pots", .after = {"use_workingspotlight"}});
  comment({.name = "barrel", .after = {"use_workingspotlight"}});
  // With both reagents in, the mixture foams over and the zone closes. The picture
  // spr_storeroom_reagentsdesk_mg then marks the minigame, which waits for the same two events.
  together({.events = {"use_lime", "use_whitevinegar"},
            .open = {PlayToEnd("anm_reagentsdesk_mix", "aud_foams_over")},
            .room_after = {Show("spr_storeroom_reagentsdesk_mg")},
            .then = {CloseZone()}});
  // The bottle is hidden at 1.1 seconds, during the winning clip, and deleted for good with the
  // buttons afterwards.
  minigame({.name = "mgchemistry",
            .after = {"use_lime", "use_whitevinegar"},
            .plays = {At(1.1, {Hide("obj_mgchemistry_bottle")}),
                      PlayToEnd("anm_mgchemistry_win", "aud_mgchemistry_win")},
            .place_after = {Delete({"obj_mgchemistry_bottle", "obj_mgchemistry_buttons"})},
            .then = {Music("audio/aud_danger_2_mus")}});
  // Taking the herbicide finishes the work at the desk, so the mark of the minigame and the
  // pulverizer leave the room with it.
  take({.item = "herbicide",
        .zone = "mgchemistry",
        .after = {"win_mgchemistry"},
        .room_after = {Delete({"spr_storeroom_reagentsdesk_mg", "obj_storeroom_reagentsdesk_pulverizer"})}});
  // The still plant goes as soon as the herbicide is put down, to make way for the dying one. The
  // spray runs beside that clip, and the remark waits for the end of the list. The room then gets
  // the picture of the dead plant.
  use({.item = "herbicide",
       .zone = "plantsshelf",
       .at_drop = {Delete("anm_plantsshelf_plant_static")},
       .plays = {Beside({Play("anm_plantsshelf_use_herbicide", "aud_use_herbicide_storeroom")}),
                 PlayToEnd("anm_plantsshelf_plant_die")},
       .clip_goes = true,
       .room_after = {Picture("spr_storeroom_plantsshelf_plant",
                              "assets/levels/level2/rm_storeroom/anm_plantsshelf_plant_die")},
       .then = {Remark("bbt_plantsshelf_after_use_herbicide")}});
  take({.item = "pliers", .zone = "plantsshelf", .after = {"use_herbicide"}, .in_sight = true});
  // The last of the storeroom's three pieces. The clock in the servants' house can't be set before
  // the plant is dead.
  take({.item = "clocknumbers34",
        .zone = "plantsshelf",
        .piece_of = "clocknumbers44",
        .after = {"use_herbicide"},
        .in_sight = true});

  // What makes the ghost glow lies below the drain.
  use({.item = "minicable",
       .zone = "sink",
       .at_drop = {Delete("anm_sink_back")},
       .room_after = {Delete("obj_storeroom_sink_water")},
       .then = {Remark("bbt_sink_empty")}});
  // Taking it sets the next task, so the task changes with the find and not with the emptying of
  // the sink.
  take({.item = "glowingflask", .zone = "sink", .after = {"use_minicable"}, .then = {Task("task2_4")}});
  // Opens the left side of the fridge together with snowflake2 from the mannequin.
  take({.item = "snowflake1", .zone = "sink", .after = {"use_minicable"}});
}

// The string is the room's full name, with the prefix that door() leaves out.
template struct Registered<rm_storeroom, "rm_storeroom">;
