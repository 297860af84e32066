// The boat workshop: Vira waits there for the tide.
#include "content/story_room.h"

class rm_repairroom : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

// Two lines run side by side. Screwdriver and ashtray lead to the mirror and the snake, then to
// the punched card, the pantry and the jack; the pliers lead to the cable. The ending is a line of
// its own, from the bolas through the fight to the last film, and asks for none of the others.
void rm_repairroom::Describe() {
  zone({.name = "cablecoil"});
  zone({.name = "motorcycle"});
  zone({.name = "checkpointwindow"});
  zone({.name = "pantry"});
  door({.to = "cluestorage"});

  room({.first_visit = {Music("audio/aud_danger_moment2_mus"), Remark("bbt_repairroom_open"),
                        Task("task4_9")}});
  collect({.thing = "4_1"});

  // It has two effects: it loosens the mirror on the motorcycle, and as long as it lies in the
  // coil the pliers can't be used there.
  take({.item = "screwdriver4", .zone = "cablecoil"});
  take({.item = "cartwheel4", .zone = "motorcycle"});

  comment({.name = "boat", .until = "use_bolas"});

  // Under the ashtray lives a snake. It falls in love with the one in the mirror.
  constexpr Name snake = "anm_checkpointwindow_show_snake";
  // The place for the mirror is enabled only here, together with the snake it is meant for.
  // .zone_after keeps the snake at the end of its animation, so .then hides it first and plays the
  // animation from there.
  take({.item = "ashtray",
        .zone = "checkpointwindow",
        .zone_after = {Ended(snake), Enable("obj_checkpointwindow_use_motorcyclemirror")},
        .room_after = {Show("spr_repairroom_checkpointwindow_snake")},
        .then = {Hide(snake), PlayToEnd(snake, "aud_get_ashtry")}});
  // The screw turns out, then flies off beside the fading hand, so the two overlap. The hand is
  // also what glows before the use. Last, Take runs the mirror's pickup declared below.
  use({.item = "screwdriver4",
       .zone = "motorcycle",
       .plays = {TurnOut("vid_motorcycle_screw", "spr_motorcycle_screwdriver4_hh_screw",
                         "aud_use_screwdriver4_repairroom", 0.4),
                 Beside({Move("vid_motorcycle_screw", {{"obj_motorcycle_away"}})}),
                 Slowly({Hide("anm_motorcycle_screwdriver4_hh")}, 0.1)},  // the loose mirror is beneath
       .glow = "anm_motorcycle_screwdriver4_hh",
       .then = {Take("motorcyclemirror")}});
  // The loosened screw is what frees it, and the picture of the mounted mirror leaves the room
  // with it.
  take({.item = "motorcyclemirror",
        .zone = "motorcycle",
        .after = {"use_screwdriver4"},
        .room_after = {Delete("spr_repairroom_motorcycle_screwed")}});
  // The single snake is deleted as the mirror drops. In the room the object keeps its name and
  // only gets another picture, so later code must still call it
  // spr_repairroom_checkpointwindow_snake.
  use({.item = "motorcyclemirror",
       .zone = "checkpointwindow",
       .after = {"get_ashtray"},
       .at_drop = {Delete(snake)},
       .room_after = {Picture("spr_repairroom_checkpointwindow_snake",
                              "assets/levels/levelext/rm_repairroom/checkpointwindow_love")}});
  take({.item = "punchedcard", .zone = "checkpointwindow", .after = {"use_motorcyclemirror"}});

  // Tools between the jam
  use({.item = "punchedcard",
       .zone = "pantry",
       .plays = {Hide("anm_pantry_door_hh"),
                 PlayToEnd("anm_pantry_open_door", "aud_use_punchedcard_repairroom")},
       .room_after = {Hide("spr_repairroom_pantry_door_close"),
                      Show({"spr_repairroom_pantry_door_open", "spr_repairroom_pantry_ho"})},
       .glow = "anm_pantry_door_hh",
       .glow_sound = "aud_xx_door4"});
  // The sprite hidden at the end is the one the punched card showed, so the room marks the pantry
  // only while there is something to search for.
  search({.zone = "pantry",
          .after = {"use_punchedcard"},
          .tasks = {"obj1", "obj2", "obj3", "obj4", "obj5", "obj6", "obj7", "obj8"},
          .list_at = {430, 0},
          .list_size = {160, 320},
          .prize = "jack",
          .room_after = {Hide("spr_repairroom_pantry_ho")}});

  // The screwdriver lies in the same coil and has to be taken first.
  use({.item = "pliers4",
       .zone = "cablecoil",
       .takes_first = {"screwdriver4"},
       .room_after = {Delete("spr_repairroom_cablecoil_tied")},
       .glow_sound = "aud_xx_cabel"});
  take({.item = "cable", .zone = "cablecoil", .after = {"use_pliers4"}});

  // Nobody comes near Vira; the weighted belts do. She still shuts the gate to the river.
  constexpr Name caught = "anm_repairroom_reaction", gate = "anm_repairroom_gate";
  // The steps run in order: the throw, her reaction, the remark, the gate, then a pause. Setting
  // alp to 0 only hides her standing sprite while this plays; .room_after deletes it for good.
  use({.item = "bolas",
       .plays = {Play("anm_repairroom_use_bolas", "aud_use_bolas_repairroom"),
                 // At once: otherwise there would be two of her.
                 Now([](StoryPlace& place) { place.scene["spr_repairroom_vira"].alp = 0; }),
                 PlayToEnd(caught), Remark("bbt_repairroom_bolas"), PlayToEnd(gate, "aud_lattice_slide"),
                 Wait(3)},
       .clip_goes = true,
       .room_after = {Delete("spr_repairroom_vira")},
       .at_rest = "spr_repairroom_vira"});
  // It can't start before the bolas have been thrown. Its win is awaited below as win_mgfight,
  // made from .name.
  minigame({.name = "mgfight",
            .after = {"use_bolas"},
            .has_map = false,
            .plays = {Hide("spr_mgfight_stageview"), PlayToEnd("anm_mgfight_win", "aud_lattice_slide"),
                      Hide({"obj_mgfight_game", "obj_mgfight_rotate", "anm_mgfight_circle"})}});
  // Nothing follows this event: after the last film the story itself is ended.
  story(
      {.event = "see_outro4", .after = {"win_mgfight"}, .plays = {LastFilm("outro4")}, .then = {EndStory()}});
}

template struct Registered<rm_repairroom, "rm_repairroom">;
