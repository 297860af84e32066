// The hall of the boarding house: a guest lies dead by the fire, and a model of the river hides a way on.
#include "content/story_room.h"
#include "levels/levelext/rm_boardinghousehall/pulse.h"

// The entries hang together by event names: the use of an item is called use_ and its name, and a
// game that is won win_ and its name. A condition has to repeat that spelling exactly. The main
// path runs from the jug to the water, the shovel, the stethoscope and the pulse; what the guest's
// pocket yields then leads by way of the memory room back to the peacock and the model.
class rm_boardinghousehall : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

namespace {

// As it is seen from the hall.
void CompleteModel(StoryPlace& place) {
  // The part is put behind the common prefix, so "bridge" gives
  // spr_boardinghousehall_diorama_bridge. All three are set at once, without a clip, and a new
  // part has to have a picture named in this way.
  for (const char* part : {"coppertower", "bridge", "silvertower"})
    place.scene[std::string("spr_boardinghousehall_diorama_") + part].alp = 1;
}

// No clip of the steps: what the last piece uncovers comes before their last one, and that is the model's.
Step OpenChest() {
  // The action that follows is handed to the playback and not called here, so the steps after this
  // one wait until the playback calls it. Dropping it would leave the list standing.
  return {[](StoryPlace& place, Action next) {
    place.playback.PlayToLastPicture("anm_boardinghousehall_open_chest", "aud_chest_open", std::move(next));
  }};
}

}  // namespace

void rm_boardinghousehall::Describe() {
  zone({.name = "corpse"});
  zone({.name = "reseption4"});
  zone({.name = "fireplace4"});
  zone({.name = "diorama"});
  door({.to = "memoryroom"});

  // The fire has two sounds, one for the hall outside fireplace4 and one for that zone. Both end
  // with use_water, the event that also puts out its pictures.
  room({.first_visit = {Music("audio/aud_danger_moment2_mus"), Remark("bbt_boardinghousehall_open")},
        .sounds = {{.name = "fireplace_rm", .outside = "fireplace4", .until = "use_water"},
                   {.name = "fireplace_zz", .zone = "fireplace4", .until = "use_water"}}});
  clue({.name = "scorch", .after = {"opn_boardinghousehall"}});
  collect({.thing = "4_2"});

  comment({.name = "door"});
  for (const Name belonging : {Name("cup"), Name("hat")}) comment({.name = belonging, .zone = "corpse"});
  comment({.name = "book", .zone = "reseption4"});
  for (const Name there : {Name("poker"), Name("letters"), Name("candle")})
    comment({.name = there, .zone = "fireplace4"});

  // The goldfish spares a jug of water.
  take({.item = "jug", .zone = "corpse"});
  take({.item = "ipsofttoyhare", .zone = "fireplace4"});
  take({.item = "pendulum", .zone = "diorama"});
  // The jug hands over the water itself, by the Take at its end. The water still has its own entry
  // below, which waits for use_jug.
  use({.item = "jug",
       .zone = "reseption4",
       .clip_goes = true,
       .glow_sound = "aud_xx_splash",
       .then = {Take("water")}});
  take({.item = "water", .zone = "reseption4", .after = {"use_jug"}});

  // Fire, then coal, then what lies under it
  use({.item = "water",
       .zone = "fireplace4",
       .not_with = {"jug"},
       .at_drop = {Delete("anm_fireplace4_fire1_static")},
       .clip_goes = true,
       .zone_after = {Run("anm_fireplace4_fire2_static"), Show("spr_fireplace4_over")},
       .room_after = {Delete("anm_boardinghousehall_fire")}});
  // The shovel waits for use_water, so the coal is cleared only after the fire is out. The
  // stethoscope and the silver tower wait for the shovel in turn.
  use({.item = "shovel",
       .zone = "fireplace4",
       .after = {"use_water"},
       .room_after = {
           Delete({"spr_boardinghousehall_fireplace4_coal1", "spr_boardinghousehall_fireplace4_coal2"})}});
  take({.item = "stethoscope", .zone = "fireplace4", .after = {"use_shovel"}, .in_sight = true});
  take({.item = "silvertower", .zone = "fireplace4", .after = {"use_shovel"}, .in_sight = true});

  // The guest. What he had in his pocket belongs to the house.
  use({.item = "stethoscope",
       .zone = "corpse",
       .at_drop = {Show("spr_corpse_suit")},
       .plays = {PlayToEnd("anm_corpse_suit_open", "aud_use_stethoscope_boardinghousehall")},
       .clip_goes = true,
       .room_after = {Show("spr_boardinghousehall_corpse_suit_open"),
                      Delete("spr_boardinghousehall_corpse_suit")},
       .glow = "anm_corpse_suit_hh",
       .glow_sound = "aud_xx_jacket"});
  // The area named here is also a constant in pulse.cpp, which tests the pointer against it:
  // change both together. The suit's picture, shown when the stethoscope was dropped, is deleted
  // before the clip that empties the pocket.
  puzzle<Pulse>({.name = "pulse",
                 .zone = "corpse",
                 .after = {"use_stethoscope"},
                 .area = "obj_pulse_mmg",
                 .has_buttons = false,
                 .is_riddle = true,
                 .plays = {Delete("spr_corpse_suit"), PlayToEnd("anm_corpse_suit_open_inv", "aud_get_stuff")},
                 .then = {Remark("bbt_corpse_pulse")}});
  // The head belongs to the dogs on the glass cupboard in the memory room, so the player has to go
  // back there.
  take({.item = "righthead", .zone = "corpse", .after = {"win_pulse"}});
  // One of three pieces of the tail. The other two, peacocktail13 and peacocktail33, are taken in
  // the memory room.
  take({.item = "peacocktail23", .zone = "corpse", .piece_of = "peacocktail33", .after = {"win_pulse"}});
  // The call's clip runs beside the steps that follow it, and so has to be hidden explicitly when
  // the reversal begins.
  story({.event = "see_police_call",
         .after = {"win_pulse"},
         .plays = {Delete("anm_boardinghousehall_static"), Beside({Play("anm_boardinghousehall_call")}),
                   At(1.5, {Remark("bbt_boardinghousehall_police_call")}), Voice("aud_see_police_call_voc"),
                   At(0.5, {Hide("anm_boardinghousehall_call"), PlayToEnd("anm_boardinghousehall_reversal")}),
                   Play("anm_boardinghousehall_hangs_up", "aud_see_police_call")},
         .room_after = {Show("spr_reseption4_telephone")}});

  // The same event ends this remark and begins that of the telephone, so the two take turns.
  comment({.name = "receiver", .zone = "reseption4", .until = "see_police_call"});
  comment({.name = "telephone", .zone = "reseption4", .after = {"see_police_call"}});

  // The peacock and its tail
  use({.item = "peacocktail33",
       .zone = "fireplace4",
       .room_after = {Show("spr_boardinghousehall_fireplace4_stylus")},
       .glow_sound = "aud_xx_peacock_tail"});
  // The key and the blade are shown while the winning clip plays, but can be taken only after
  // win_mgstonefeathers. The key opens the drawer with the bridge; the blade is for the toy hare
  // from the fireplace.
  minigame(
      {.name = "mgstonefeathers",
       .after = {"use_peacocktail33"},
       .plays = {Wait(0.5), At(1.2, {Show({"spr_mgstonefeathers_drawerkey", "spr_mgstonefeathers_blade"})}),
                 PlayToEnd("anm_mgstonefeathers_win", "aud_feathers_slides")}});
  take({.item = "drawerkey", .zone = "mgstonefeathers", .after = {"win_mgstonefeathers"}});
  take({.item = "blade", .zone = "mgstonefeathers", .after = {"win_mgstonefeathers"}});

  use({.item = "drawerkey",
       .zone = "reseption4",
       .room_after = {Show("spr_boardinghousehall_reseption4_drawer")},
       .glow_sound = "aud_xx_drawer2"});
  take({.item = "bridge", .zone = "reseption4", .after = {"use_drawerkey"}});

  // The model of the river, whole again, opens the chest below it.
  use({.item = "coppertower", .zone = "diorama", .at_drop = {Show("obj_diorama_over_tower1")}});
  // The overlay is named twice, once timed to the clip and once for the zone afterwards. A new
  // name has to go into both.
  use({.item = "bridge",
       .zone = "diorama",
       .at_drop = {At(1.36, {Show("obj_diorama_over_bridge")})},  // where the clip's boat has sailed
       .zone_after = {Show("obj_diorama_over_bridge")}});
  // The three parts come from different places: this one from under the coal, the bridge from the
  // drawer, the copper tower from a pocket in the memory room. None of their uses waits for
  // another.
  use({.item = "silvertower", .zone = "diorama"});
  // The order matters: the parts are set in the hall's picture before the zone closes, so that the
  // hall comes into view with the model whole, and only then does the chest open. The clip that
  // OpenChest plays is the one named as ended in the room's lasting changes.
  together({.events = {"use_coppertower", "use_bridge", "use_silvertower"},
            .glow = "anm_diorama_hh",
            .open = {PlayToEnd("anm_diorama_win", "aud_diorama_lamps"), Now(CompleteModel), CloseZone(),
                     Wait(0.6), OpenChest()},
            .room_after = {Delete("anm_boardinghousehall_chest"), Ended("anm_boardinghousehall_open_chest")},
            .then = {Remark("bbt_boardinghousehall_chest")}});
  // The door repeats the three events of the group above, which has no event name of its own. A
  // further part of the model would have to be added to both lists.
  door({.to = "secretroom", .opened_by = {"use_coppertower", "use_bridge", "use_silvertower"}});
}

template struct Registered<rm_boardinghousehall, "rm_boardinghousehall">;
