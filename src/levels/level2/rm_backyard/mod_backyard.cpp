// The backyard by night: washing on the line, a maid who saw nothing, and a storeroom without a handle.
#include "content/story_room.h"

namespace {

// She has heard that somebody got in.
Step KathleenStarts() {
  // The offsets are relative to where she stands. She is still until 0.6, then makes two hops, one
  // of 16 and a smaller one of 4, slowing on the way out and speeding up on the way back. The last
  // key is 0, so she ends where she began. Being a Step, it can stand in a .then list among the
  // others.
  return Now([](StoryPlace& place) {
    place.scene.Animate("obj_backyard_kathleen", &Properties::pos_y,
                        {{0.6, Ease::linear, 0},
                         {0.7, Ease::decelerate, -16},
                         {0.84, Ease::accelerate, 0},
                         {0.9, Ease::decelerate, -4},
                         {0.98, Ease::accelerate, 0}},
                        {}, {.relative = true});
  });
}

}  // namespace

// The entries of Describe are tied together by event names. Using "saw" is what others wait for as
// "use_saw", unless .event gives another name. An entry may name an event that is declared further
// down, as the sheet's comment does with use_saw, so a renamed item has to be followed through the
// whole function, and through other rooms that wait for it.
class rm_backyard : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

void rm_backyard::Describe() {
  constexpr Name hammer = "vid_wall_rockhammer";

  zone({.name = "storeroomdoor"});
  zone({.name = "roots"});
  zone({.name = "birdcages", .frame = "under_frame"});
  zone({.name = "wall"});
  note({.name = "birdcages_note"});

  room({.after = {"see_investigation"}, .first_visit = {Music("audio/aud_danger_2_mus")}});
  // The first talk holds the room back: the clues, the birdamulet, the button and the paying of
  // the coin all wait for dlg_kathleen1.
  story({.event = "dlg_kathleen1",
         .after = {"opn_backyard"},
         .plays = {Wait(0.8),
                   Talk("kathleen1", {"selvane_asks", "kathleen_fibs", "selvane_muses", "kathleen_crosses"},
                        "obj_backyard_kathleen")},
         .then = {Remark("bbt_backyard_kathleen1"), Music("audio/aud_danger_1_mus"), Task("task2_1")}});
  for (const Name seen : {Name("dress"), Name("kitchen"), Name("pantry"), Name("cat"), Name("owl")})
    comment({.name = seen, .after = {"dlg_kathleen1"}});
  comment({.name = "sheet", .after = {"use_saw"}});
  comment({.name = "aviary", .after = {"win_hodragonflies"}});
  clue({.name = "handle", .zone = "storeroomdoor", .after = {"dlg_kathleen1"}, .bubbles = 1});
  clue({.name = "crack", .after = {"dlg_kathleen1"}, .bubbles = 1});
  collect({.piece = 7, .zone = "roots", .after = {"dlg_kathleen1"}});

  // A bird holds the cloth of the small cage.
  take({.item = "birdamulet", .zone = "roots", .after = {"dlg_kathleen1"}});
  // Three things hang on this event: the bulb, the rockhammer that opens the wall, and the place
  // where the wingamulet goes later.
  use({.item = "birdamulet",
       .zone = "birdcages",
       .room_after = {Delete({"spr_backyard_birdcages_cloth", "spr_backyard_birdcages_cap"})},
       .glow_sound = "aud_xx_bird_cage"});
  take({.item = "bulb", .zone = "birdcages", .after = {"use_birdamulet"}});
  take({.item = "rockhammer", .zone = "birdcages", .after = {"use_birdamulet"}});

  // What was walled up, with the wind behind it
  take({.item = "button", .zone = "wall", .after = {"dlg_kathleen1"}});
  // Three strokes: the first crack shows after one, the second after two, and both are deleted
  // around the third, when the clip of the breaking wall takes over. The cracks belong to this
  // scene alone; what lasts in the room is the swap from wall_close to wall_open.
  use({.item = "rockhammer",
       .zone = "wall",
       .plays = {Move(hammer, {{"", 0.7, 0.25}, {"", 0, 0.12}}), Show("spr_wall_crack1"),
                 Move(hammer, {{"", 0.6, 0.25}, {"", 0, 0.15}}, "aud_use_rockhammer_backyard"),
                 Show("spr_wall_crack2"), Move(hammer, {{"", 0.8, 0.25}, {"", 0, 0.15}}),
                 At(0.15, {Delete({"spr_wall_crack1", "spr_wall_crack2"})}),
                 Beside({Move(hammer, {{"obj_wall_away", 0.5, 0.3}})}),
                 Beside({Play("anm_wall_howl", "aud_wall_howl")}), Play("anm_wall_use_rockhammer")},
       .room_after = {Delete("spr_backyard_wall_close"), Show("spr_backyard_wall_open")},
       .glow_sound = "aud_xx_metal_glow",
       .then = {Remark("bbt_wall_howl")}});
  // The blade goes into the iphacksaw from beside the storeroom door. With a paperclip2, which
  // isn't found in this room, that item gives the saw for the roots.
  take({.item = "hacksawblade", .zone = "wall", .after = {"use_rockhammer"}});
  take({.item = "spring", .zone = "wall", .after = {"use_rockhammer"}});

  // The box beside the storeroom door: a spring, and on it what is pressed
  use({.item = "spring",
       .zone = "storeroomdoor",
       .clip_goes = true,
       .zone_after = {Show("anm_storeroomdoor_button_hh")},
       .glow_sound = "aud_xx_wood_box"});
  // The button needs the spring under it, hence .after; .falls_off names the remark for a button
  // that finds no hold. The stranger's clip is named twice, as Ended in .room_after and played to
  // its end in .then, so both ways arrive at the same last picture.
  use({.item = "button",
       .zone = "storeroomdoor",
       .after = {"use_spring"},
       .room_after = {Delete({"spr_backyard_storeroomdoor_spring", "spr_backyard_storeroomdoor_cap"}),
                      Ended("anm_backyard_stranger")},
       .then = {Beside({PlayToEnd("anm_backyard_stranger")})},
       .falls_off = "bbt_storeroomdoor_button_sinks"});
  take({.item = "iphacksaw", .zone = "storeroomdoor", .after = {"use_button"}});

  // The hollow behind the roots: one sees between them what it holds
  use({.item = "saw",
       .zone = "roots",
       .not_with = {"hacksawblade"},
       .room_after = {Delete("spr_backyard_roots_close"), Show("spr_backyard_roots_open"),
                      Ended("anm_backyard_sheet")},
       .glow_sound = "aud_xx_roots",
       .then = {Beside({PlayToEnd("anm_backyard_sheet")})}});
  take({.item = "ipspotlightbody", .zone = "roots", .after = {"use_saw"}, .in_sight = true});
  take({.item = "atombadge34",
        .zone = "roots",
        .piece_of = "atombadge44",
        .after = {"use_saw"},
        .in_sight = true});
  take({.item = "wingamulet", .zone = "roots", .after = {"use_saw"}, .in_sight = true});

  // The aviary opens when its bird has both wings and has been paid.
  use({.item = "wingamulet",
       .zone = "birdcages",
       .after = {"use_birdamulet"},
       .in_sight = true,
       .room_after = {Delete("spr_backyard_birdcages_lock"), Show("spr_backyard_birdcages_lock_wing")},
       .glow_sound = "aud_xx_bird_cage2"});
  // The item is coin2 but the event is use_coin, and that is the name the aviary waits for below.
  use({.item = "coin2",
       .zone = "birdcages",
       .event = "use_coin",
       .after = {"dlg_kathleen1"},
       .glow_sound = "aud_xx_bird_cage2"});
  // Wing and coin may come in either order. The wing needs use_birdamulet, so the bulb has been
  // within reach by now but may still lie there; Take("bulb") deals with it before the door swings
  // open.
  together({.events = {"use_wingamulet", "use_coin"},
            .open = {Take("bulb"), PlayToEnd("anm_birdcages_door_open", "aud_aviary_open")},
            .room_after = {Delete({"spr_backyard_birdcages_door_close", "spr_backyard_birdcages_lock_wing"}),
                           Show("spr_backyard_birdcages_door_open"), Reveal("gho_backyard_hodragonflies")},
            .then = {Remark("bbt_birdcages_open")}});
  door({.to = "ho_hodragonflies"});
  // A together with one event lets the room change on something that happens elsewhere, here the
  // win in ho_hodragonflies.
  together({.events = {"win_hodragonflies"},
            .room_after = {Delete("spr_backyard_birdcages_ho"), Show("spr_backyard_birdcages_ho2")}});

  // The tin holds no fruit.
  use({.item = "opener",
       .zone = "wall",
       .after = {"use_rockhammer"},
       .in_sight = true,
       .room_after = {Delete("spr_backyard_wall_cap_close"), Show("spr_backyard_wall_cap_open")},
       .glow_sound = "aud_xx_can"});
  // The lime names the handle in .also, while the handle's own entry names no partner, so the link
  // runs one way.
  take({.item = "lime", .zone = "wall", .after = {"use_opener"}, .also = {"threadedhandle"}});
  take({.item = "threadedhandle", .zone = "wall", .after = {"use_opener"}});
  // The zone is closed first because Kathleen is an object of the room: her start and her remark
  // belong to the view behind the close-up.
  use({.item = "threadedhandle",
       .zone = "storeroomdoor",
       .room_after = {Delete("spr_backyard_storeroomdoor_door_closed"),
                      Show("spr_backyard_storeroomdoor_door_open")},
       .glow_sound = "aud_xx_door",
       .then = {CloseZone(), KathleenStarts(), Remark("bbt_backyard_kathleen_sees")}});
  door({.to = "storeroom", .opened_by = {"use_threadedhandle"}});

  // Fresh earth, dug with what the storeroom has
  use({.item = "kitchenscoop", .zone = "roots", .room_after = {Delete("spr_backyard_roots_ground")}});
  take({.item = "flowerkeysbunch", .zone = "roots", .after = {"use_kitchenscoop"}});
  take({.item = "ipmetalhanger", .zone = "roots", .after = {"use_kitchenscoop"}});

  // Kathleen can't talk away what glows on her apron.
  constexpr Name caught = "kathleen_glows", sorry = "kathleen_glows_pleads";
  use({.item = "glowingflask", .at_drop = {Hide("anm_backyard_kathleen_static")}});
  // The talk has five phrases made of four names, since sorry is said twice. Its event does two
  // things at once: Kathleen is deleted from the room, and the door to the servants' house below
  // is opened.
  story({.event = "dlg_kathleen2",
         .after = {"use_glowingflask"},
         .plays = {Talk("kathleen2", {caught, "selvane_reads", sorry, "selvane_doubts", sorry},
                        "obj_backyard_kathleen")},
         .room_after = {Delete("obj_backyard_kathleen")},
         .then = {Remark("bbt_backyard_kathleen2"), Music("audio/aud_danger_moment2_mus"), Task("task2_5")}});
  door({.to = "servantshouse", .opened_by = {"dlg_kathleen2"}});
}

template struct Registered<rm_backyard, "rm_backyard">;
