// The butler's house: its owner lies struck down before the hearth, and a bag that isn't his stands open to a
// quiet conscience.
#include "content/story_room.h"

// Three containers feed the patient. The bicycle's stage gives inkwell and bowlsymbol; the
// bowlsymbol helps to open the medicine box on the shelf, and the inkwell the box with the
// bandage. Bandage and medicine bring the second talk, whose scissors lead by way of the picklock
// to the search and the end of the chapter.
class rm_indoorroom : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

void rm_indoorroom::Describe() {
  zone({.name = "shelf", .frame = "not_frame", .close_at = Point{252, -172}});
  zone({.name = "bicycle"});
  zone({.name = "windowtable"});
  door({.to = "outsidebutlershouse"});

  room({.first_visit = {Music("audio/aud_danger_moment1_mus"), Task("task2_9")}});
  for (const Name furniture : {Name("lamp"), Name("coat"), Name("fireplace")}) comment({.name = furniture});
  collect({.thing = "2_3"});
  collect({.piece = 12, .zone = "bicycle"});

  // Rivoru wakes, and has something in his hand.
  use({.item = "ammonia", .clip_goes = true});
  // .phrase counts from 1, so 3 is the last of these three phrases, the one in which the token is
  // seen in his hand. The two drop places for bandage and medicine are enabled only now, in step
  // with the .after of their uses further down.
  story({.event = "dlg_rivoru4",
         .after = {"use_ammonia"},
         .plays = {Talk("rivoru4", {"rivoru_hurt", "selvane_bends", "rivoru_hurt"}, "obj_indoorroom_rivoru",
                        {{.phrase = 3, .hands = "inv_bicycleridertoken"}})},
         .room_after = {GiveFrom("spr_indoorroom_bicycleridertoken", "bicycleridertoken"),
                        Delete("anm_indoorroom_rivoru"), Show("anm_indoorroom_rivoru_sits"),
                        Enable({"obj_indoorroom_use_bandage", "obj_indoorroom_use_medicine"})},
         .then = {Remark("bbt_indoorroom_rivoru4"), Music("audio/aud_danger_1_mus")}});

  comment({.name = "patient", .after = {"dlg_rivoru4"}});

  // The little stage on the bicycle
  use({.item = "padbike",
       .zone = "bicycle",
       .clip_goes = true,
       .room_after = {Show("spr_indoorroom_bicycle_padbike")},
       .zone_alone = {Show({"spr_bicycle_padbike_hh", "spr_bicycle_padbike_over_hh"})}});
  use({.item = "bicycleridertoken",
       .zone = "bicycle",
       .clip_goes = true,
       .room_after = {Show("spr_indoorroom_bicycle_bicycleridertoken")},
       .zone_alone = {Show("spr_bicycle_bicycleridertoken_hh")}});
  // The pad comes from the entrance of the garden and the token from Rivoru, in either order. The
  // stage opens on the second of them, whichever that is.
  together(
      {.events = {"use_padbike", "use_bicycleridertoken"},
       .glow = "anm_bicycle_bike_hh",
       .open = {PlayToEnd("anm_bicycle_open_bike", "aud_cloth_moves")},
       .room_after = {Show("spr_indoorroom_bicycle_cap_open"), Delete("spr_indoorroom_bicycle_cap_closed")}});
  take({.item = "inkwell",
        .zone = "bicycle",
        .after = {"use_padbike", "use_bicycleridertoken"},
        .in_sight = true});
  take({.item = "bowlsymbol",
        .zone = "bicycle",
        .after = {"use_padbike", "use_bicycleridertoken"},
        .in_sight = true});

  // Snake and bowl open the medicine box.
  const Name snake = "anm_shelf_use_snakesymbol", bowl = "anm_shelf_use_bowlsymbol";
  // The sprocket has no .after and can be taken from the start. It is needed at the window table,
  // not here.
  take({.item = "locksprocket", .zone = "shelf"});
  use({.item = "snakesymbol", .zone = "shelf"});
  use({.item = "bowlsymbol", .zone = "shelf"});
  // The snake comes from the tree in the garden, the bowl from the bicycle. Before the cap opens,
  // the sprocket is taken in case it still lies on the shelf, and the clips of the two symbols are
  // deleted so that they don't stay in front of the opening one.
  together({.events = {"use_snakesymbol", "use_bowlsymbol"},
            .glow = "anm_shelf_symbols_hh",
            .open = {Take("locksprocket"), Delete({snake, bowl}),
                     PlayToEnd("anm_shelf_cap_open", "aud_board_open_indoorroom")},
            .room_after = {Delete({"spr_indoorroom_shelf_box_close", "spr_indoorroom_shelf_snakesymbol",
                                   "spr_indoorroom_shelf_bowlsymbol"}),
                           Show("spr_indoorroom_shelf_box_open")},
            .then = {Remark("bbt_shelf_open")}});
  // The last step of the puzzle, the heated saucer, plays the clip anm_mgmedicinebox_tablette. It
  // is hidden here before the winning clip starts.
  minigame({.name = "mgmedicinebox",
            .after = {"use_snakesymbol", "use_bowlsymbol"},
            .plays = {Hide("anm_mgmedicinebox_tablette"),
                      Play("anm_mgmedicinebox_win", "aud_mgmedicinebox_win")}});
  // This is the paper of recipe 1, the right one. The puzzle makes the sprite of the same name
  // shine when a thing is dropped at its place out of turn.
  note({.name = "mgmedicinebox_paper_1"});
  take({.item = "medicine", .zone = "mgmedicinebox", .after = {"win_mgmedicinebox"}});

  // Inkwell and cogwheel open the box with the bandage.
  use({.item = "inkwell", .zone = "windowtable"});
  use({.item = "locksprocket", .zone = "windowtable"});
  // The inkwell is found on the bicycle and the sprocket on the shelf, so this box can't be opened
  // before the little stage has been.
  together(
      {.events = {"use_inkwell", "use_locksprocket"},
       .glow = "anm_windowtable_box_hh",
       .glow_sound = "aud_xx_penal",
       .open = {PlayToEnd("anm_windowtable_open_box", "aud_casket_open_indoorroom")},
       .room_after = {Delete("spr_indoorroom_windowtable_cap"),
                      Show({"spr_indoorroom_windowtable_bandage", "spr_indoorroom_windowtable_brush"})}});
  take({.item = "bandage",
        .zone = "windowtable",
        .after = {"use_inkwell", "use_locksprocket"},
        .also = {"brush"},
        .in_sight = true});
  take({.item = "brush",
        .zone = "windowtable",
        .after = {"use_inkwell", "use_locksprocket"},
        .in_sight = true});

  // With his head seen to, Rivoru names the masked man.
  use({.item = "bandage", .after = {"dlg_rivoru4"}});
  // Bandage and medicine both wait for dlg_rivoru4 but not for each other. The remark belongs to
  // the medicine alone, while the next talk needs both.
  use({.item = "medicine",
       .after = {"dlg_rivoru4"},
       .clip_goes = true,
       .then = {Remark("bbt_indoorroom_medicine")}});
  // Phrase 4 is again the last one, with the scissors in his hand. They are given once the talk is
  // over, and they cut open the frame bag on the bicycle.
  story(
      {.event = "dlg_rivoru5",
       .after = {"use_bandage", "use_medicine"},
       .plays = {Talk("rivoru5",
                      {"selvane_cares", "rivoru_bandaged", "selvane_ponders", "rivoru_bandaged_refuses"},
                      "obj_indoorroom_rivoru", {{.phrase = 4, .hands = "inv_scissors"}})},
       .room_after = {GiveFrom("spr_indoorroom_scissors", "scissors")},
       .then = {Remark("bbt_indoorroom_rivoru5"), Music("audio/aud_danger_moment2_mus"), Task("task2_10")}});

  // What a butler keeps in his frame bag
  use({.item = "scissors",
       .zone = "bicycle",
       .room_after = {Show({"spr_indoorroom_bicycle_bag_open", "spr_indoorroom_bicycle_hoseclamp",
                            "spr_indoorroom_bicycle_picklock"})},
       .glow_sound = "aud_xx_bag2"});
  take({.item = "hoseclamp", .zone = "bicycle", .after = {"use_scissors"}, .in_sight = true});
  // The picklock is what the story needs next, for the bag on the window table. It names the
  // hoseclamp in .also; the hoseclamp's entry doesn't name the picklock.
  take({.item = "picklock",
        .zone = "bicycle",
        .after = {"use_scissors"},
        .also = {"hoseclamp"},
        .in_sight = true});

  // Tobrin's bag: six things torn in two say where he is going.
  use({.item = "picklock",
       .zone = "windowtable",
       .room_after = {Show("spr_indoorroom_windowtable_bag_open"),
                      Delete("spr_indoorroom_windowtable_bag_close")},
       .glow_sound = "aud_xx_bag3",
       .then = {Remark("bbt_windowtable_bag")}});
  // The six tasks are names without their halves, and .pair holds the two endings: obj_3 stands
  // for obj_3_1 and obj_3_2, which makes twelve pieces to find. The win is named after the zone,
  // win_windowtable, and the outro waits for it.
  search({.zone = "windowtable",
          .after = {"use_picklock"},
          .tasks = {"obj_1", "obj_2", "obj_3", "obj_4", "obj_5", "obj_6"},
          .pair = {"_1", "_2"},
          .list_at = {430, -10},
          .list_size = {160, 200},
          .room_after = {Delete({"spr_indoorroom_windowtable_mho1", "spr_indoorroom_windowtable_mho2",
                                 "spr_indoorroom_windowtable_mho3"})}});
  story({.event = "see_outro",
         .after = {"win_windowtable"},
         .plays = {Film("outro")},
         .then = {NextChapter("level3", "rm_thamescoast")}});

  // Both are picked up in this room, but no use() here asks for them. The names carry the inv_
  // prefix, unlike the .item fields above.
  still_to_come({"inv_brush", "inv_hoseclamp"});
}

template struct Registered<rm_indoorroom, "rm_indoorroom">;
