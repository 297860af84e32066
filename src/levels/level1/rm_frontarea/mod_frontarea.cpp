// The front yard of Kestrelmoor: nobody opens, and the bell is cut.
#include "content/story_room.h"

class rm_frontarea : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

// The way through the yard: the glasscutter opens the car with gloves and horn, the gloves clear
// the thorns off sickle and broken bell, and the sickle bares the roundamulet. The amulet leads to
// the bag with pigeon and mechanism. Pigeon and horn open the letter box, its boxcode opens the
// gardener's box, and the tape from there mends the bell that lets the player into the hall.
void rm_frontarea::Describe() {
  zone({.name = "frontentrance"});
  zone({.name = "car"});
  zone({.name = "topiary"});
  zone({.name = "gardenersbox"});
  note({.name = "frontentrance_note"});

  room({.after = {"see_trip"}});
  // Whatever speaks of the window, the parlour, the tower or the three clues waits for this event,
  // so that nothing is remarked on before the film has shown it.
  story({.event = "see_window",
         .after = {"opn_frontarea"},
         .plays = {Film("window", "audio/aud_danger_1_mus")},
         .room_after = {Run({"anm_frontarea_clouds", "anm_frontarea_over"})},
         .then = {Remark("bbt_frontarea_window"), Task("task1_3")}});

  comment({.name = "lightwindow", .after = {"see_window"}});
  // Falls silent once the bell is in place, as that brings on the meeting.
  comment({.name = "parlour", .after = {"see_window"}, .until = "use_electricdoorbell"});
  comment({.name = "tower", .after = {"see_window"}});
  comment({.name = "kestrel"});
  comment({.name = "treehole"});
  comment({.name = "spade", .zone = "gardenersbox"});
  collect({.piece = 2, .zone = "gardenersbox"});

  clue({.name = "cart", .after = {"see_window"}});
  clue({.name = "doorbell", .zone = "frontentrance", .after = {"see_window"}});
  clue({.name = "cloth1", .zone = "topiary", .after = {"see_window"}});

  // The car
  take({.item = "gardengnome13", .zone = "frontentrance", .piece_of = "gardengnome33"});
  // Two clips in a row, first the glass and then the door. Gloves, horn and the use of the
  // roundamulet all wait for this step.
  use({.item = "glasscutter",
       .zone = "car",
       .plays = {Play("anm_car_use_glasscutter", "aud_use_glasscutter_frontarea"),
                 PlayToEnd("anm_car_use_glasscutter2", "aud_door_open2")},
       .clip_goes = true,
       .room_after = {Show("spr_frontarea_car_door_open")},
       .glow_sound = "aud_xx_car_door",
       .then = {Remark("bbt_car_open")}});
  take({.item = "postmanshorn", .zone = "car", .after = {"use_glasscutter"}});
  take({.item = "gloves", .zone = "car", .after = {"use_glasscutter"}});

  // What lies under the thorns
  take({.item = "star14", .zone = "topiary", .piece_of = "star44"});
  use({.item = "gloves",
       .zone = "topiary",
       .room_after = {Delete("spr_frontarea_topiary_thorns")},
       .glow_sound = "aud_xx_prikles"});
  take({.item = "sickle", .zone = "topiary", .after = {"use_gloves"}});
  take({.item = "ipbrokendoorbell", .zone = "topiary", .after = {"use_gloves"}});

  // The ivy at the gardener's box
  take({.item = "nails", .zone = "gardenersbox"});
  // The attic clip is named twice: Ended gives the room its finished state, and PlayToEnd in then
  // plays it before the player's eyes. The veil and the butler below are done the same way, so a
  // changed clip name has to be changed in both places.
  use({.item = "sickle",
       .zone = "gardenersbox",
       .room_after = {Show("spr_frontarea_gardenersbox_shelf"), Ended("anm_frontarea_attic")},
       .glow_sound = "aud_xx_lian",
       .then = {Beside({PlayToEnd("anm_frontarea_attic")})}});
  // Belongs to the same gardengnome33 as the piece from the front entrance; the topiary takes only
  // the whole one.
  take({.item = "gardengnome23",
        .zone = "gardenersbox",
        .piece_of = "gardengnome33",
        .after = {"use_sickle"}});
  take({.item = "roundamulet", .zone = "gardenersbox", .after = {"use_sickle"}});

  // The travelling bag
  use({.item = "roundamulet",
       .zone = "car",
       .after = {"use_glasscutter"},
       .takes_first = {"gloves", "postmanshorn"},
       .then = {CloseZone()}});
  // The amulet merely gives access to the game; winning it raises win_mggripsack, for which the
  // pigeon and the mechanism wait. The items move beside the clip of the bag, through pressed,
  // ajar, sagging and open, and are deleted only when that clip has ended.
  minigame({.name = "mggripsack",
            .after = {"use_roundamulet"},
            .plays = {Beside({Move("obj_mggripsack_items", {{"obj_mggripsack_pressed", 0, 0.15},
                                                            {"obj_mggripsack_ajar", 0, 0.35},
                                                            {"obj_mggripsack_sags", 0, 0.18},
                                                            {"obj_mggripsack_open", 0, 0.55}})}),
                      PlayToEnd("anm_mggripsack_win", "aud_open_gripsack"), Delete("obj_mggripsack_items"),
                      AskForReview()},
            .room_after = {Show("spr_frontarea_car_bag_open")},
            .then = {Remark("bbt_mggripsack_open")}});
  take({.item = "messengerpigeon", .zone = "mggripsack", .after = {"win_mggripsack"}});
  // Goes into the broken doorbell, which also needs the adhesivetape before it yields the
  // electricdoorbell.
  take({.item = "mechanism", .zone = "mggripsack", .after = {"win_mggripsack"}});

  // The letter box opens when both hollows are filled.
  use({.item = "messengerpigeon",
       .zone = "frontentrance",
       .takes_first = {"gardengnome13"},
       .clip_goes = true,
       .zone_alone = {Show("spr_frontentrance_messengerpigeon")}});
  // Either hollow may be filled first, so each has its own picture for the time when it is filled
  // alone.
  use({.item = "postmanshorn",
       .zone = "frontentrance",
       .takes_first = {"gardengnome13"},
       .clip_goes = true,
       .zone_alone = {Show("spr_frontentrance_postmanshorn")}});
  // Runs when the second of the two has been placed, whichever that is. It also enables the note,
  // and boxcode and star24 wait for the same pair of events.
  together({.events = {"use_messengerpigeon", "use_postmanshorn"},
            .glow = "anm_frontentrance_post_hh",
            .glow_sound = "aud_xx_mailbox",
            .open = {PlayToEnd("anm_frontentrance_cap_open", "aud_mailbox_open")},
            .zone_after = {Enable("spr_frontentrance_note")},
            .room_after = {Delete("spr_frontarea_frontentrance_door_close"),
                           Show("spr_frontarea_frontentrance_door_open"), Ended("anm_frontarea_veil")},
            .then = {Beside({PlayToEnd("anm_frontarea_veil")})}});
  take({.item = "boxcode",
        .zone = "frontentrance",
        .after = {"use_messengerpigeon", "use_postmanshorn"},
        .also = {"star24"}});
  take({.item = "star24",
        .zone = "frontentrance",
        .piece_of = "star44",
        .after = {"use_messengerpigeon", "use_postmanshorn"}});

  // The lock of the gardener's box wants three presses.
  constexpr Name lock = "anm_gardenersbox_clk_boxcode";
  // The lock has to be shown at the drop, because the clicks that follow change the picture of
  // this very object.
  use({.item = "boxcode",
       .zone = "gardenersbox",
       .takes_first = {"nails"},
       .at_drop = {Show("anm_gardenersbox_clk_boxcode")},
       .glow_sound = "aud_xx_barn_door"});
  // Each entry in plays answers one press: the first shows lock1, the second lock4, the third
  // lock3. Another entry would ask for another press. Then open runs: 0.6 of waiting leaves the
  // last picture in sight before the lock is deleted and the door moves.
  click({.event = "clk_boxcode",
         .zone = "gardenersbox",
         .after = {"use_boxcode"},
         .spots = {"obj_gardenersbox_clk_boxcode"},
         .sound = "aud_clk_lock",
         .plays = {Picture(lock, "assets/levels/level1/rm_frontarea/anm_gardenersbox_clk_boxcode_xx_lock1"),
                   Picture(lock, "assets/levels/level1/rm_frontarea/anm_gardenersbox_clk_boxcode_xx_lock4"),
                   Picture(lock, "assets/levels/level1/rm_frontarea/anm_gardenersbox_clk_boxcode_xx_lock3")},
         .open = {Wait(0.6), Delete({"anm_gardenersbox_clk_boxcode", "anm_gardenersbox_use_boxcode"}),
                  PlayToEnd("anm_gardenersbox_door_open", "aud_door_open2")},
         .room_after = {Delete({"spr_frontarea_gardenersbox_lock", "spr_frontarea_gardenersbox_boxcode"}),
                        Show("spr_frontarea_gardenersbox_door"), Ended("anm_frontarea_butler")},
         .then = {Beside({PlayToEnd("anm_frontarea_butler")})}});
  take({.item = "adhesivetape", .zone = "gardenersbox", .after = {"clk_boxcode"}});
  take({.item = "boards", .zone = "gardenersbox", .after = {"clk_boxcode"}});

  // The doorbell, mended, brings the butler.
  use({.item = "electricdoorbell",
       .zone = "frontentrance",
       .takes_first = {"gardengnome13"},
       .then = {CloseZone()}});
  // Follows by itself on the placing of the bell, which closes the zone first. Go takes the player
  // into the hall this one time; the door below serves from then on.
  story({.event = "see_meeting",
         .after = {"use_electricdoorbell"},
         .plays = {Film("meeting", "", {{1, "aud_house_bell"}})},
         .room_after = {Show("spr_frontarea_frontentrance_open")},
         .then = {Go("rm_hall")}});
  door({.to = "hall", .opened_by = {"see_meeting"}});

  // The third gnome, from the hall, opens the garden door.
  use({.item = "gardengnome33",
       .zone = "topiary",
       .takes_first = {"star14"},
       .at_drop = {Show("anm_topiary_cap_open")},
       .room_after = {Show("spr_frontarea_topiary_back")},
       .glow_sound = "aud_xx_rock_large",
       .then = {Remark("bbt_topiary_open")}});
  // The door and the tip begin with the same event, but the tip ends when the hidden objects are
  // found.
  door({.to = "ho_hodecoration", .opened_by = {"use_gardengnome33"}});
  tip({.page = "tutorial_ho", .after = {"use_gardengnome33"}, .until = "win_hodecoration"});
  together({.events = {"win_hodecoration"}, .room_after = {Delete("spr_frontarea_topiary_ho")}});
}

template struct Registered<rm_frontarea, "rm_frontarea">;
