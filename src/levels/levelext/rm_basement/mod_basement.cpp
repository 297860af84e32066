// The basement: the landlady's private harbour, and all that a lady in her trade trains and keeps.
#include "content/story_room.h"
#include "levels/levelext/rm_basement/chest_lock.h"
#include "levels/levelext/rm_basement/torn_page.h"

class rm_basement : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

// Declares the room as a set of rules instead of running it step by step. What must come first
// stands in the after lists, which name events: use_ with an item, get_ with an item taken, win_
// with a puzzle, game or search. A misspelled event name still compiles, so a renamed item or
// puzzle has to be followed through all the lists, also those of other items.
void rm_basement::Describe() {
  // The zones are named first; most rules below refer to them by the same strings.
  zone({.name = "trainingdummy", .frame = "under_frame", .at = {512, 400}});
  zone({.name = "chest4", .stays = true});
  zone({.name = "barcounter"});
  zone({.name = "oldnewspapers"});
  note({.name = "chest4_note"});
  door({.to = "secretroom"});

  room({.first_visit = {Music("audio/aud_danger_moment2_mus"), Remark("bbt_basement_open")}});
  clue({.name = "chair", .after = {"opn_basement"}});
  collect({.piece = 20, .zone = "barcounter"});
  comment({.name = "knife", .zone = "trainingdummy"});
  comment({.name = "teapot", .zone = "barcounter"});
  comment({.name = "watergate"});
  for (const Name there : {Name("stove"), Name("portraits"), Name("papers")}) comment({.name = there});
  // The wigs wait for win_chest4, the end of the search in the chest, not merely for its lock.
  comment({.name = "wigs", .zone = "chest4", .after = {"win_chest4"}});

  // A paw and a hand open the dummy.
  take({.item = "chestcode", .zone = "trainingdummy"});
  take({.item = "palmfigurine", .zone = "barcounter"});
  // Each figurine appears twice, as one sprite in the room and another in the zone itself. Neither
  // waits for the other, so they can be used in either order.
  use({.item = "pawfigurine",
       .zone = "trainingdummy",
       .clip_goes = true,
       .room_after = {Show("spr_basement_trainingdummy_pawfigurine")},
       .zone_alone = {Show("spr_trainingdummy_pawfigurine")}});
  use({.item = "palmfigurine",
       .zone = "trainingdummy",
       .clip_goes = true,
       .room_after = {Show("spr_basement_trainingdummy_palmfigurine")},
       .zone_alone = {Show("spr_trainingdummy_palmfigurine")}});
  // Needs both figurines, whichever came last. The two sprites that their uses have shown in the
  // room are deleted with the cap.
  together({.events = {"use_pawfigurine", "use_palmfigurine"},
            .glow = "anm_trainingdummy_cap_hh",
            .glow_sound = "aud_xx_met_plate",
            .open = {PlayToEnd("anm_trainingdummy_cap_open", "aud_met_squeak")},
            .room_after = {Delete({"spr_basement_trainingdummy_cap", "spr_basement_trainingdummy_pawfigurine",
                                   "spr_basement_trainingdummy_palmfigurine"})}});
  // Waits for the same two events as the cap. The targets are hidden at the start of the winning
  // clip, and the solvent and the revolver are shown 1.1 into it, ready to be taken from there.
  minigame({.name = "mgtraining",
            .after = {"use_pawfigurine", "use_palmfigurine"},
            .plays = {Hide("obj_mgtraining_targets"),
                      At(1.1, {Show({"spr_mgtraining_solvent", "spr_mgtraining_iprevolver"})}),
                      PlayToEnd("anm_mgtraining_win", "aud_hide_open")},
            .place_after = {Delete({"obj_mgtraining_targets", "obj_mgtraining_items"})},
            .room_after = {Delete("spr_basement_trainingdummy_mg")},
            .then = {Music("audio/aud_danger_2_mus")}});
  // Taking the solvent names the revolver, too, which still has a rule of its own below. The
  // solvent is what inv_ipbookstash needs first.
  take({.item = "solvent", .zone = "mgtraining", .after = {"win_mgtraining"}, .also = {"iprevolver"}});
  take({.item = "iprevolver", .zone = "mgtraining", .after = {"win_mgtraining"}});

  // The chest lacks a wheel, and its code.
  use({.item = "lockelement",
       .zone = "chest4",
       .at_drop = {Show(
           {"spr_chestcode_mmg_num2", "spr_chestcode_mmg_lockelement2", "spr_chest4_sh_lockelement2"})},
       .clip_goes = true,
       .glow = "anm_chest4_lockelement_hh",
       .glow_sound = "aud_xx_chest"});
  // The code goes into the chest independently of the missing wheel; only the lock below asks for
  // both.
  use({.item = "chestcode",
       .zone = "chest4",
       .room_after = {Show("spr_basement_chest4_note_code")},
       .glow = "anm_chest4_lockelement_hh",
       .glow_sound = "aud_xx_chest"});
  // The missing wheel's sprite, spr_chestcode_mmg_num2, is the one that ChestLock rolls as wheel
  // 2. It is shown when lockelement is dropped, so the lock must not start before that.
  puzzle<ChestLock>({.name = "chestcode4",
                     .zone = "chest4",
                     .after = {"use_lockelement", "use_chestcode"},
                     .area = "obj_chestcode_mmg",
                     .in_sight = true,
                     .has_buttons = false,
                     .plays = {At(0.62, {Noise("aud_chest_open")}), At(1.05, {Reveal("spr_chest4_note")}),
                               PlayToEnd("anm_chest4_open_cap", "aud_chest_bolts")},
                     .room_after = {Delete("spr_basement_chest4_cap_closed"),
                                    Show({"spr_basement_chest4_cap_open", "spr_basement_chest4_mho"})}});
  // Opens with win_chestcode4 and gives win_chest4. The sprite spr_basement_chest4_mho, which the
  // opened lock has shown in the room, is deleted when the search is done. Its prize, the
  // safeknob, is what the bar counter needs next.
  search({.zone = "chest4",
          .after = {"win_chestcode4"},
          .tasks = {"obj_1", "obj_2", "obj_3", "obj_4", "obj_5", "obj_6"},
          .list_at = {430, 0},
          .list_size = {100, 300},
          .win = {Show("spr_chest4_safeknob"), Wait(0.9), Hide("spr_chest4_safeknob")},
          .prize = "safeknob",
          .new_task = "task4_4",
          .room_after = {Delete("spr_basement_chest4_mho")}});

  // The dial opens the safe, and what the book in it hides the till.
  use({.item = "safeknob", .zone = "barcounter", .room_after = {Show("spr_basement_barcounter_safe")}});
  take({.item = "cocktailspoon", .zone = "barcounter", .after = {"use_safeknob"}});
  // The book holds the lever for the till: inv_ipbookstash gives cashboxlever only after solvent
  // and then tweezers. So the till depends on the training dummy as well as on the chest.
  take({.item = "ipbookstash", .zone = "barcounter", .after = {"use_safeknob"}});
  use({.item = "cashboxlever",
       .zone = "barcounter",
       .room_after = {Show("spr_basement_barcounter_cashbox")},
       .glow_sound = "aud_xx_cashbox"});
  // Both things in the till wait for the lever, and the queen is named here as well as in its own
  // rule.
  take({.item = "newspaperpart44",
        .zone = "barcounter",
        .piece_of = "newspaperpart44",
        .after = {"use_cashboxlever"},
        .also = {"whitequeen"}});
  take({.item = "whitequeen", .zone = "barcounter", .after = {"use_cashboxlever"}});

  // A page that somebody tore up, and hid all over the house
  use({.item = "newspaperpart44",
       .zone = "oldnewspapers",
       .room_after = {Show("spr_basement_oldnewspapers_app_gazette")}});
  // The glue does not wait for the scraps, nor the scraps for the glue; the rule that follows
  // brings them together.
  use({.item = "glue4",
       .zone = "oldnewspapers",
       .plays = {Play("anm_oldnewspapers_use_glue4", "aud_use_glue4_basement"),
                 Delete("obj_oldnewspapers_brush"), PlayToEnd("anm_oldnewspapers_use_brush")},
       .clip_goes = true,
       .room_after = {Show({"spr_basement_oldnewspapers_brush2", "spr_basement_oldnewspapers_glue",
                            "spr_basement_oldnewspapers_glue_2part"}),
                      Delete("spr_basement_oldnewspapers_brush1")}});
  // Runs once glue and scraps are both there. The two objects that are slowly hidden while it
  // plays are also deleted from the zone afterwards, so that they do not come back.
  together(
      {.events = {"use_glue4", "use_newspaperpart44"},
       .open = {Beside({Slowly(
                    {Hide({"anm_oldnewspapers_use_newspaperpart44", "obj_oldnewspapers_papers_back"})},
                    0.1)}),
                Play("anm_oldnewspapers_scraps"), Reveal("obj_mmgoldnewspapers_objects")},
       .zone_after = {Delete({"anm_oldnewspapers_use_newspaperpart44", "obj_oldnewspapers_papers_back"})},
       .then = {Remark("bbt_oldnewspapers")}});
  // Used twice below, for the winning clip and for the zone afterwards, so that both hide the same
  // scraps. They are the sprites that TornPage moves.
  const Change tear_out =
      Hide({"spr_mmgoldnewspapers_obj1", "spr_mmgoldnewspapers_obj2", "spr_mmgoldnewspapers_obj3"});
  // Waits for glue and scraps, as the scene above does, and works on the objects which that scene
  // reveals. Winning shows the address 0.9 into the clip, and the rule below lets it be taken.
  puzzle<TornPage>(
      {.name = "oldnewspapers",
       .zone = "oldnewspapers",
       .after = {"use_glue4", "use_newspaperpart44"},
       .area = "obj_mmgoldnewspapers_objects",
       .is_riddle = false,
       .plays = {tear_out, At(0.9, {Show("spr_oldnewspapers_caretakersaddress")}),
                 PlayToEnd("anm_oldnewspapers_win", "aud_tear_bit_of_paper")},
       .zone_after = {tear_out},
       .room_after = {
           Show({"spr_basement_oldnewspapers_2back_gazette", "spr_basement_oldnewspapers_gazette"}),
           Delete({"spr_basement_oldnewspapers_back_gazette", "spr_basement_oldnewspapers_app_gazette"})}});
  take({.item = "caretakersaddress", .zone = "oldnewspapers", .after = {"win_oldnewspapers"}});

  // The address leads to a pier on the river's map.
  use({.item = "caretakersaddress"});
  // Three threads must be finished before the film plays and leads on to rm_plankedfootway: the
  // address from the torn page is used, the revolver is taken from the dummy, and the queen is
  // taken from the till.
  story({.event = "see_pierfight",
         .after = {"use_caretakersaddress", "get_iprevolver", "get_whitequeen"},
         .plays = {Film("pierfight", "audio/aud_danger_3_mus")},
         .then = {Go("rm_plankedfootway")}});
}

template struct Registered<rm_basement, "rm_basement">;
