// The old warehouse: Tobrin's hiding place, where his plan lies open, and he comes in.
#include "content/story_room.h"
#include "rules/notes.h"

// The room is played in two parts. First the globe, the hatch, the saw and the oven lead to the
// travelling case; then Tobrin comes in and leaves, and what he left behind makes the key to the
// pier.
class rm_oldwarehouse : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

namespace {

// An item is held up to be read, and closed like any note.
Step HoldUp(const std::string& page) {
  // The address has no note entry in Describe, so the step itself hands the page to Notes and
  // sends the opening with that page as its source.
  Step step = Now([page](StoryPlace& place) {
    place.Get<Notes>().NoteSet(page);
    place.Get<Notes>().NoteScale({.event = "open", .source_name = page});
  });
  // Runs ahead of the step: the large sheet must exist and start unseen, or it would lie over the
  // picture before anything is opened. For spr_forge_address3 that is spr_forge_address3_big.
  step.prepare = [sheet = page + "_big"](StoryPlace& place) {
    place.props.Need(Kind::sprite, sheet, "sheet");
    place.scene[sheet].alp = 0;
  };
  return step;
}

}  // namespace

void rm_oldwarehouse::Describe() {
  zone({.name = "forge"});
  zone({.name = "hatch"});
  zone({.name = "closet", .frame = "under_frame"});
  zone({.name = "transporter"});
  note({.name = "hatch_note", .first_look = {PlayToEnd("anm_hatch_tobrinsnotebook", "aud_open_diary2")}});
  door({.to = "docks"});

  room({.first_visit = {Task("task3_3")}, .sounds = {{.name = "fire", .zone = "forge"}}});
  clue({.name = "handprint", .zone = "closet", .after = {"opn_oldwarehouse"}, .bubbles = 1});
  collect({.piece = 15, .zone = "hatch"});
  // Three fish of the set are in this room, and they name fishfigurine44 as their whole, which
  // needs one more from elsewhere.
  take({.item = "fishfigurine14", .zone = "closet", .piece_of = "fishfigurine44"});

  // A family on the top of the world opens the globe.
  take({.item = "peoplesfigurine33", .zone = "forge", .piece_of = "peoplesfigurine33"});
  // Complete only with the two pieces from the docks, so the globe can't be opened before the
  // drawer of the garden cart.
  use({.item = "peoplesfigurine33",
       .zone = "closet",
       .room_after = {Show("spr_oldwarehouse_closet_globe")},
       .glow_sound = "aud_xx_globe"});
  // The blade for the saw. The amulet beside it opens the lid of the hatch, under which the saw's
  // grip is found.
  take({.item = "cuttingedge", .zone = "closet", .after = {"use_peoplesfigurine33"}});
  take({.item = "ovenamulet", .zone = "closet", .after = {"use_peoplesfigurine33"}});

  // What fell through the floor lies under a lid.
  use({.item = "ovenamulet",
       .zone = "hatch",
       .room_after = {Show("spr_oldwarehouse_hatch_cap_open"), Delete("spr_oldwarehouse_hatch_cap_close")},
       .glow_sound = "aud_xx_hatch"});
  // The prize is the other part that inv_iplestojigsaw asks for. With both in place it gives the
  // portablejigsaw for the boards before the gate.
  search({.zone = "hatch",
          .after = {"use_ovenamulet"},
          .tasks = {"obj_1", "obj_2", "obj_3", "obj_4", "obj_5", "obj_6"},
          .list_at = {435, 0},
          .list_size = {140, 400},
          .prize = "handle",
          .room_after = {Delete("spr_oldwarehouse_hatch_mho")}});

  // The boards before the gate to the river
  use({.item = "portablejigsaw",
       .zone = "transporter",
       .at_drop = {Delete({"spr_transporter_board1", "spr_transporter_board2", "spr_transporter_board3",
                           "spr_transporter_over_boards"})},
       .plays = {Play("anm_transporter_use_portablejigsaw", "aud_use_portablejigsaw_oldwarehouse"),
                 Slowly({Hide("anm_transporter_use_portablejigsaw")})},
       .clip_goes = true,
       .room_after = {Delete("spr_oldwarehouse_transporter_boards")},
       .glow_sound = "aud_xx_wood_box"});
  // The lever was behind the boards, so the oven can't be opened before they are sawn away.
  take({.item = "ovenlever", .zone = "transporter", .after = {"use_portablejigsaw"}, .in_sight = true});
  take({.item = "fishfigurine24",
        .zone = "transporter",
        .piece_of = "fishfigurine44",
        .after = {"use_portablejigsaw"},
        .in_sight = true});
  comment({.name = "tongs", .zone = "forge"});
  for (const Name thing :
       {Name("tea"), Name("chest"), Name("mermaid"), Name("gull"), Name("ladder"), Name("portrait")})
    comment({.name = thing});

  // The oven
  use({.item = "ovenlever",
       .zone = "forge",
       .room_after = {Delete("spr_oldwarehouse_forge_ovenlever_close")},
       .glow_sound = "aud_xx_metal_door"});
  // This opens the travelling case, and with it the way to the second part of the room.
  take({.item = "dupinssignet", .zone = "forge", .after = {"use_ovenlever"}});
  take({.item = "fishfigurine34", .zone = "forge", .piece_of = "fishfigurine44", .after = {"use_ovenlever"}});

  // The travelling case tells of his plan, and then he stands there himself.
  use({.item = "dupinssignet",
       .zone = "closet",
       .takes_first = {"fishfigurine14"},
       .room_after = {Show("spr_oldwarehouse_closet_cap")},
       .glow_sound = "aud_xx_suitcase",
       .then = {Remark("bbt_closet_case")}});
  // Winning the scene behind this door raises win_hocriminalintent, which sets off the three
  // stories below.
  door({.to = "ho_hocriminalintent", .opened_by = {"use_dupinssignet"}});
  // Film, talk and film form a chain, each waiting for the event of the one before. Tobrin's
  // picture is put into the room here because the talk that follows needs him there.
  story({.event = "see_colliding",
         .after = {"win_hocriminalintent"},
         .plays = {Film("colliding", "audio/aud_danger_1_mus")},
         .room_after = {Show("anm_oldwarehouse_tobrin")}});
  story({.event = "dlg_tobrin1",
         .after = {"see_colliding"},
         .plays = {
             Talk("tobrin1", {"tobrin", "selvane_doubts", "tobrin_regrets"}, "obj_oldwarehouse_tobrin")}});
  // He is gone afterwards and smoke hangs in the room. The hook works in the hatch only after this
  // event, so lead and notebook can't be had any earlier.
  story({.event = "see_arson",
         .after = {"dlg_tobrin1"},
         .plays = {Film("arson", "audio/aud_danger_moment1_mus")},
         .room_after = {Delete("obj_oldwarehouse_tobrin"), Show("anm_oldwarehouse_smoke")},
         .then = {Task("task3_4")}});

  // What he has left on his way out
  use({.item = "hook",
       .zone = "hatch",
       .after = {"see_arson"},
       .at_drop = {Reveal("spr_hatch_note")},
       .room_after = {Show("spr_oldwarehouse_hatch_open"), Delete("spr_oldwarehouse_hatch_close")},
       .glow_sound = "aud_xx_lattice",
       .then = {Remark("bbt_hatch_open")}});
  clue({.name = "cloth3", .zone = "hatch", .after = {"use_hook"}, .bubbles = 1});
  take({.item = "lead", .zone = "hatch", .after = {"use_hook"}});
  // It is tied to hatch_note, the note that shows it, and is then needed in the forge.
  take({.item = "tobrinsnotebook", .zone = "hatch", .after = {"use_hook"}, .on_note = "hatch_note"});

  // Warmth brings out the address in his notebook, and lead becomes a key.
  use({.item = "castingmold", .zone = "forge"});
  // Mould, lead and notebook may come in any order. The still lead is shown only while something
  // else is missing; the joint sequence deletes it.
  use({.item = "lead",
       .zone = "forge",
       .room_after = {Show("spr_oldwarehouse_forge_lead")},
       .zone_alone = {Show("anm_forge_lead_static")}});
  use({.item = "tobrinsnotebook", .zone = "forge"});
  // The notebook may have come last, so its clip is allowed to end first. Then the lead is poured,
  // and the pouring clip is cleared away before the mould opens. The key appears at 0.6, during
  // the opening, and only then is the page cut out. Clips deleted too early would leave gaps in
  // the picture.
  together(
      {.events = {"use_castingmold", "use_lead", "use_tobrinsnotebook"},
       .open = {Ended("anm_forge_use_tobrinsnotebook"), Play("anm_forge_pour_lead", "aud_acid_handle"),
                Delete({"anm_forge_use_lead", "anm_forge_lead_static"}), Hide("anm_forge_pour_lead"),
                Wait(0.4), Delete("anm_forge_use_castingmold"), At(0.6, {Show("spr_forge_transporterkey")}),
                PlayToEnd("anm_forge_get_key", "aud_mould_opens"), Delete("anm_forge_use_tobrinsnotebook"),
                Play("anm_forge_tobrinsnotebook_topage"),
                Play("anm_forge_tobrinsnotebook_getpage", "aud_zz_forge_cut_paper")},
       .room_after = {Show("spr_oldwarehouse_forge_key"),
                      Delete({"spr_oldwarehouse_forge_castingmold", "spr_oldwarehouse_forge_lead",
                              "spr_oldwarehouse_forge_form_up", "spr_oldwarehouse_forge_tobrinsnotebook"})},
       .then = {Take("address3")}});
  // The sequence above takes the page without waiting for the player, and this entry adds what
  // follows: the page is held up to be read.
  take({.item = "address3",
        .zone = "forge",
        .after = {"use_castingmold", "use_lead", "use_tobrinsnotebook"},
        .then = {HoldUp("spr_forge_address3")}});
  // The fish from the oven lies in the same zone and comes along with the key, so it is not left
  // behind.
  take({.item = "transporterkey",
        .zone = "forge",
        .after = {"use_castingmold", "use_lead", "use_tobrinsnotebook"},
        .also = {"fishfigurine34"}});

  // Nothing leads back from the pier, and all fish are needed there.
  use({.item = "transporterkey",
       .zone = "transporter",
       .after = {"use_portablejigsaw"},
       .takes_first = {"fishfigurine14", "fishfigurine24", "fishfigurine34", "address3"},
       .room_after = {Show("spr_oldwarehouse_transporter_key"), Delete("spr_oldwarehouse_transporter_box")},
       .glow_sound = "aud_xx_zz_transporter_down",
       .then = {Remark("bbt_transporter_open")}});
  // The key is refused until the three fish and the address are taken, so nobody comes through
  // here without them.
  door({.to = "pier", .opened_by = {"use_transporterkey"}});
}

template struct Registered<rm_oldwarehouse, "rm_oldwarehouse">;
