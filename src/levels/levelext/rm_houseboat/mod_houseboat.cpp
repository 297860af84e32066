// The houseboat: the caretaker has packed to run, and left a fax machine and a chess box behind.
#include "content/story_room.h"

namespace {

// Without the iron hook, its cord springs back.
Step SpringBack() {
  return {[](StoryPlace& place, Action next) {
    place.scene.Animate("anm_sailoruniform_anim_rope", &Properties::scale_y,
                        {{0.12, Ease::decelerate, 0.92}, {0.3, Ease::smooth, 1.03}, {0.5, Ease::smooth, 1}},
                        std::move(next));
  }};
}

}  // namespace

class rm_houseboat : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

void rm_houseboat::Describe() {
  // She soon has the knack of it.
  constexpr Name wrench = "vid_cabin_use_hexwrench";
  constexpr auto turn_out = [](Name bolt, double seconds) {
    return TurnOut(wrench, bolt, "aud_use_hexkey_houseboat", 0.6, seconds);
  };
  zone({.name = "cabin"});
  zone({.name = "faxrack"});
  zone({.name = "sailoruniform", .frame = "not_frame", .at = {512, 330}, .close_at = Point{320, -205}});
  note({.name = "faxrack_note"});
  door({.to = "plankedfootway"});

  room({.first_visit = {Music("audio/aud_danger_moment2_mus"), Remark("bbt_houseboat_open")}});
  clue({.name = "things4", .bubbles = 2});
  for (const Name homely : {Name("cat"), Name("stove"), Name("porthole"), Name("flag")})
    comment({.name = homely});
  collect({.piece = 22, .zone = "cabin"});
  take({.item = "rope", .zone = "cabin"});
  take({.item = "magnet4", .zone = "faxrack"});
  take({.item = "iphooknozzle",
        .zone = "sailoruniform",
        .zone_after = {Delete("spr_sailoruniform_iphooknozzle_over")},
        .then = {SpringBack()}});

  // Behind the bolted plate at the helm
  take({.item = "hexkey", .zone = "mgchess"});
  use({.item = "hexkey",
       .zone = "cabin",
       .plays = {turn_out("spr_cabin_bolt_1", 0.7), turn_out("spr_cabin_bolt_2", 0.5),
                 turn_out("spr_cabin_bolt_3", 0.35), turn_out("spr_cabin_bolt_4", 0.35),
                 Beside({Move(wrench, {{"obj_cabin_away"}})}),
                 // At once: the one that falls begins just there.
                 Now([](StoryPlace& place) { place.scene["anm_cabin_hexkey_hh"].alp = 0; }),
                 Play("anm_cabin_plate_falls")},
       .room_after = {Delete("spr_houseboat_cabin_bolts")},
       .glow = "anm_cabin_hexkey_hh",  // the plate stays until the last bolt is out
       .glow_sound = "aud_xx_hide"});
  take({.item = "handbattery",
        .zone = "cabin",
        .after = {"use_hexkey"},
        .zone_after = {Delete("spr_cabin_lamp_add")},
        .room_after = {Delete("spr_houseboat_cabin_add_lamp")}});
  take({.item = "captainemblem", .zone = "cabin", .after = {"use_hexkey"}});

  // The badge opens the captain's pocket, and the magnet reaches its bottom.
  use({.item = "captainemblem",
       .zone = "sailoruniform",
       .clip_goes = true,
       .zone_after = {Show("anm_sailoruniform_magnet4_hh")},
       .room_after = {Show("spr_houseboat_sailoruniform_cap_open"),
                      Delete("spr_houseboat_sailoruniform_cap_close")},
       .glow_sound = "aud_xx_pocket"});
  use({.item = "magnet4", .zone = "sailoruniform", .after = {"use_captainemblem"}, .then = {Take("file")}});
  take({.item = "file", .zone = "sailoruniform", .after = {"use_magnet4"}});

  // A stick is chained into the wheel.
  use({.item = "file",
       .zone = "cabin",
       .clip_goes = true,
       .glow_sound = "aud_xx_helm",
       .then = {Take("woodenstick")}});
  take({.item = "woodenstick",
        .zone = "cabin",
        .after = {"use_file"},
        .room_after = {Delete("spr_houseboat_cabin_pick")}});

  // The chess box: its figures have to stand in their niches before the game begins.
  use({.item = "whitequeen", .zone = "mgchess"});
  use({.item = "blackknight", .zone = "mgchess"});
  use({.item = "whiteknight", .zone = "mgchess"});
  together({.events = {"use_whitequeen", "use_blackknight", "use_whiteknight"},
            .room_after = {Show({"spr_houseboat_mgchess_horse", "spr_houseboat_mgchess_queen"})}});
  minigame({.name = "mgchess",
            .after = {"use_whitequeen", "use_blackknight", "use_whiteknight"},
            .is_open = true,
            .plays = {Slowly({Delete("obj_mgchess")}, 0.4), Delete("spr_mgchess_close_cap"),
                      PlayToEnd("anm_mgchess_win", "aud_chess_board_open")},
            .place_after = {Show("spr_mgchess_open_cap")},
            .room_after = {Delete({"spr_houseboat_mgchess_horse", "spr_houseboat_mgchess_queen",
                                   "spr_houseboat_mgchess_close_cap"}),
                           Show("spr_houseboat_mgchess_open_cap")},
            .then = {Music("audio/aud_danger_2_mus")}});
  take(
      {.item = "microphone", .zone = "mgchess", .after = {"win_mgchess"}, .also = {"skullamulet", "hexkey"}});
  take({.item = "skullamulet", .zone = "mgchess", .after = {"win_mgchess"}});

  // The fax machine sends the old photograph to the police, and they answer.
  use({.item = "faxcylinder", .zone = "faxrack", .takes_first = {"magnet4"}});
  comment({.name = "drum", .zone = "faxrack", .after = {"use_faxcylinder"}, .until = "use_microphone"});
  use({.item = "microphone",
       .zone = "faxrack",
       .room_after = {Show("spr_houseboat_faxrack_phone2"), Delete("spr_houseboat_faxrack_phone1")},
       .glow_sound = "aud_xx_phone"});
  use({.item = "evidence",
       .zone = "faxrack",
       .after = {"use_faxcylinder", "use_microphone"},
       .clip_goes = true,
       .then = {Remark("bbt_faxrack_get_wantedsign")}});
  take({.item = "wantedsign", .zone = "faxrack", .after = {"use_evidence"}});
}

template struct Registered<rm_houseboat, "rm_houseboat">;
