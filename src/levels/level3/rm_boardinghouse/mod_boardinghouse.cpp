// The boarding house: Tobrin's hiding place, and behind its inner door he himself.
#include "content/story_room.h"
#include "levels/level3/rm_boardinghouse/closet_lock.h"
#include "levels/level3/two_leaves.h"

// The lines of Describe are not a running order. An entry waits for the events in its after list,
// and other entries bring those events about, so a line may name something that stands further
// down.
class rm_boardinghouse : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

namespace {

// The sheet comes up between the rollers, which hide what lies below them.
Step RollOut(Name sheet) {
  // Starting from a plain Reveal keeps whatever else that step carries; only its run is replaced.
  Step step = Reveal(sheet);
  step.run = [sheet](StoryPlace& place, Action next) {
    // The resting height is read before the animation writes to it. A sheet that rests at 100
    // starts at 271 and is back at 100 at time 0.8, so the layout of the scene stays the one place
    // where its position is set.
    const double rest = place.scene[sheet.text].pos_y;
    // The new run has pushed out the one that Reveal brought along, so the sheet must be revealed
    // here, or it would move unseen.
    place.stage.Apply(Reveal(sheet));
    // The animation gets next, so what follows in the sequence waits until the sheet has come to
    // rest.
    place.scene.Animate(sheet.text, &Properties::pos_y,
                        {{0, Ease::linear, rest + 171}, {0.8, Ease::smooth, rest}}, std::move(next));
  };
  return step;
}

}  // namespace

// The main line: the opened book gives the noteplate, the noteplate the hexagon, the hexagon ink
// and crank. The closet gives gun and cup, the tea chest record and ammunition, the gramophone
// cylinder and amulet, and the casket the last part of the gun and the key to Tobrin.
void rm_boardinghouse::Describe() {
  zone({.name = "reseption"});
  zone({.name = "gramophone", .frame = "not_frame", .close_at = Point{250, -190}});
  zone({.name = "teatable"});
  zone({.name = "memorabilia"});
  note({.name = "reseption_note"});
  note({.name = "reseption_note2"});  // the same, in the press

  room({.after = {"see_powerboat"}, .first_visit = {Music("audio/aud_before_action_mus"), Task("task3_6")}});
  clue({.name = "waterproofbag", .after = {"opn_boardinghouse"}, .bubbles = 1});
  clue({.name = "map3", .zone = "reseption", .after = {"opn_boardinghouse"}, .bubbles = 1});
  collect({.thing = "3_3"});
  comment({.name = "parrot"});

  // The key to the inner door is not where it should hang.
  use({.item = "roomkey", .zone = "reseption", .event = "use_hooks", .never = true});

  // The hint about the hooks above runs under its own event, use_hooks. Only the key's use on the
  // inner door, near the end, raises use_roomkey and silences the bell.
  comment({.name = "bell", .zone = "reseption", .until = "use_roomkey"});

  // The guests' book is tied up with fishing line.
  take({.item = "cup13", .zone = "reseption", .piece_of = "cup33"});
  // The first cup has to be picked up before the line is cut. Opening the book then swaps its
  // closed picture in the room for the open one.
  use({.item = "fishingknife",
       .zone = "reseption",
       .takes_first = {"cup13"},
       .at_drop = {Reveal("spr_reseption_note")},
       .room_after = {Show("spr_boardinghouse_reseption_book_open"),
                      Delete("spr_boardinghouse_reseption_book_close")},
       .glow_sound = "aud_xx_ledger"});
  // It is needed twice over: it must be off the book before the roller works, and it opens the
  // flap of the gramophone.
  take({.item = "noteplate", .zone = "reseption", .after = {"use_fishingknife"}});

  // The press beside it brings out what was written on the sheet above: the way to the imprints.
  take({.item = "solidroller", .zone = "gramophone"});
  // The first sheet is hidden before the second rolls out, so that the two never show together.
  // Hiding serves the sequence; zone_after and room_after then delete the sheet for good, in the
  // zone and in the room's own picture.
  use({.item = "solidroller",
       .zone = "reseption",
       .after = {"use_fishingknife"},
       .in_sight = true,
       .takes_first = {"noteplate"},
       .plays = {At(0.3, {Noise("aud_use_solidroller_boardinghouse")}), Play("anm_reseption_use_solidroller"),
                 Ended("anm_reseption_use_solidroller"), Hide("spr_reseption_note"),
                 At(0.95, {RollOut("spr_reseption_note2")}),
                 Play("vid_reseption_sheet", "aud_zz_reseption_sheet")},
       .zone_after = {Delete("spr_reseption_note")},
       .room_after = {Delete("spr_boardinghouse_reseption_note1")},
       .glow_sound = "aud_xx_roller"});

  // The flap of the gramophone
  use({.item = "noteplate",
       .zone = "gramophone",
       .room_after = {Show("spr_boardinghouse_gramophone_cap_open"),
                      Delete("spr_boardinghouse_gramophone_cap_close")},
       .glow_sound = "aud_xx_hide"});
  take({.item = "hexagon", .zone = "gramophone", .after = {"use_noteplate"}});
  // The pieces cup13, cup23 and cup33 all name cup33 as their whole, and it is under that name
  // that the finished set is used on the tea chest.
  take({.item = "cup23", .zone = "gramophone", .piece_of = "cup33", .after = {"use_noteplate"}});
  for (const Name served : {Name("cake"), Name("sugar")}) comment({.name = served, .zone = "teatable"});
  comment({.name = "chest", .zone = "teatable", .until = "use_cup33"});

  // The honey tin on the tea table
  use({.item = "hexagon",
       .zone = "teatable",
       .room_after = {Show({"spr_boardinghouse_teatable_cap_open",
                            "spr_boardinghouse_teatable_yellow_box_open"}),
                      Delete("spr_boardinghouse_teatable_yellow_box")},
       .glow_sound = "aud_xx_lock_tin"});
  // The ink goes to the sheet in the press, the crank below it to the gramophone.
  take({.item = "ink", .zone = "teatable", .after = {"use_hexagon"}});
  take({.item = "gramophonehandle", .zone = "teatable", .after = {"use_hexagon"}});

  // It can only be spread on the sheet that the roller has brought out, hence the wait for
  // use_solidroller. The sheet's sprite goes at the drop.
  use({.item = "ink",
       .zone = "reseption",
       .after = {"use_solidroller"},
       .at_drop = {Delete("spr_reseption_note2")},
       .room_after = {Show("spr_boardinghouse_reseption_ho")},
       .glow_sound = "aud_xx_roller"});
  door({.to = "ho_hoimprint", .opened_by = {"use_ink"}});

  // The signs wake the buttons of the closet.
  use({.item = "drawncode", .zone = "memorabilia", .glow_sound = "aud_xx_closet_door"});
  // The buttons stay out of reach until drawncode is in place; nothing in this room hands that
  // item out. The event win_password comes from the puzzle's name, and the gun, the cup, piece 17
  // and the casket all wait for it, so a new name must be carried through to each of them.
  puzzle<ClosetLock>(
      {.name = "password",
       .zone = "memorabilia",
       .after = {"use_drawncode"},
       .area = "obj_memorabilia_win_password",
       .has_buttons = false,
       .plays = {SwingOpen("spr_memorabilia_leaf_left", "spr_memorabilia_leaf_right"),
                 Beside({Slowly({Hide({"obj_memorabilia_win_password", "anm_memorabilia_use_drawncode",
                                       "anm_memorabilia_win"})})}),
                 Play("anm_memorabilia_win", "aud_closet_door_open")},
       .zone_after = {Hide("anm_memorabilia_win"),
                      Delete({"obj_memorabilia_win_password", "anm_memorabilia_use_drawncode"})},
       .room_after = {Show("spr_boardinghouse_memorabilia_door_open"),
                      Delete({"spr_boardinghouse_memorabilia_door_close",
                              "spr_boardinghouse_memorabilia_drawncode"})},
       .then = {Music("audio/aud_danger_2_mus")}});
  collect({.piece = 17, .zone = "memorabilia", .after = {"win_password"}});
  // Its own view, inv_ipoldgun, takes cylinder, ammo and trigger in just that order and then gives
  // the revolver. The three parts come from the gramophone, the tea chest and the casket.
  take({.item = "ipoldgun", .zone = "memorabilia", .after = {"win_password"}});
  take({.item = "cup33", .zone = "memorabilia", .piece_of = "cup33", .after = {"win_password"}});

  // A cup on each saucer opens the tea chest.
  use({.item = "cup33",
       .zone = "teatable",
       .room_after = {Show("spr_boardinghouse_teatable_teabox_secret")}});
  take({.item = "record", .zone = "teatable", .after = {"use_cup33"}});
  // It can be picked up before the cylinder, but the gun accepts it only after use_cylinder.
  take({.item = "ammo", .zone = "teatable", .after = {"use_cup33"}});

  // Crank and record make the gramophone play, and its grille springs open.
  use({.item = "gramophonehandle",
       .zone = "gramophone",
       .plays = {Play("vid_gramophone_use_gramophonehandle", "aud_use_gramophonehandle_boardinghouse")},
       .room_after = {Show("spr_boardinghouse_gramophone_gramophonehandle")},
       .zone_alone = {Show("vid_gramophone_use_gramophonehandle")}});
  // Crank and record don't wait for each other, so either may come first. zone_alone keeps the
  // clip of the one that is in place while the other is still missing.
  use({.item = "record",
       .zone = "gramophone",
       .plays = {Play("vid_gramophone_use_record", "aud_use_record_boardinghouse")},
       .room_after = {Show("spr_boardinghouse_gramophone_record")},
       .zone_alone = {Show("vid_gramophone_use_record")}});
  // Starts when both events are done, whichever came last. The clips of putting the parts in give
  // way to clips of the parts at work, and those are named again in zone_after, so that they also
  // run in the state that is left behind.
  together({.events = {"use_gramophonehandle", "use_record"},
            .glow = "anm_gramophone_music_hh",
            .open = {Hide({"vid_gramophone_use_gramophonehandle", "vid_gramophone_use_record"}),
                     Run({"vid_gramophone_gramophonehandle_play", "vid_gramophone_record_play"}),
                     PlayToEnd("anm_gramophone_music", "aud_playing_record")},
            .zone_after = {Run({"vid_gramophone_gramophonehandle_play", "vid_gramophone_record_play"})},
            .room_after = {Show("spr_boardinghouse_gramophone_music")}});
  // Both events are named, since one of them alone leaves the grille shut.
  take({.item = "cylinder", .zone = "gramophone", .after = {"use_gramophonehandle", "use_record"}});
  take({.item = "lockamulet", .zone = "gramophone", .after = {"use_gramophonehandle", "use_record"}});

  // The casket among the souvenirs
  use({.item = "lockamulet",
       .zone = "memorabilia",
       .after = {"win_password"},
       .room_after = {Show("spr_boardinghouse_memorabilia_casket")},
       .glow_sound = "aud_xx_casket"});
  // The casket ends both lines at once: this key opens the inner door, and the trigger completes
  // the gun.
  take({.item = "roomkey", .zone = "memorabilia", .after = {"use_lockamulet"}});
  take({.item = "trigger", .zone = "memorabilia", .after = {"use_lockamulet"}});

  // Behind the inner door Tobrin pours tea.
  use({.item = "roomkey"});
  // The place where the revolver is used is enabled only after the talk, in step with the use
  // below, which waits for dlg_tobrin2.
  story({.event = "dlg_tobrin2",
         .after = {"use_roomkey"},
         .plays = {Talk("tobrin2", {"tobrin_pours", "selvane_points", "tobrin_regrets"},
                        "spr_boardinghouse_tobrin")},
         .room_after = {Enable("obj_boardinghouse_use_revolver")},
         .then = {Music("audio/aud_danger_moment1_mus"), Remark("bbt_boardinghouse_tobrin2"), Task("task3_7"),
                  OfferOtherGames()}});
  // The revolver comes out of inv_ipoldgun, so the gun must be complete before the story can go
  // on.
  use({.item = "revolver", .after = {"dlg_tobrin2"}, .at_drop = {Hide("spr_boardinghouse_tobrin")}});
  minigame({.name = "mgskirmish",
            .after = {"use_revolver"},
            .has_map = false,
            .plays = {Play("anm_mgskirmish_shot")}});
  // The end is one chain: use_roomkey, dlg_tobrin2, use_revolver, win_mgskirmish, see_outro3. A
  // break in it leaves the chapter without its ending.
  story({.event = "see_outro3",
         .after = {"win_mgskirmish"},
         .plays = {LastFilm("outro3")},
         .then = {EndStory()}});
}

template struct Registered<rm_boardinghouse, "rm_boardinghouse">;
