// The Thames shore before dawn: the fishermen have seen Tobrin's boat, and locked away the key to the docks.
#include "content/story_room.h"
#include "shared/audio.h"

// Sets down the rules of the Thames shore: zones, things to take and use, and the events that link
// them. Describe registers them all, and .after decides what is open when, so several threads run
// side by side. The swept glass gives the lever for the truck's hood; what lies under it leads to
// the information stand, and the photographs hung there give the key to the docks. Two helpers
// above it build steps that the rules use: one silences the shore's sound, the other hangs up a
// photograph.
class rm_thamescoast : public StoryRoom {
  using StoryRoom::StoryRoom;
  void Describe() override;
};

namespace {

// Used as a timed step when the hose clamp is dropped, at the same 0.7 at which the oil clip is
// deleted, so sound and picture stop together.
Step StopDripping() {
  return Now([](StoryPlace& place) { place.Get<Audio>().StopAllEnv("audio/level3/aud_thamescoast_env"); });
}

// She takes it and puts it into its frame on the board.
Step HangUp(Name photo, Name in_view, Name large, Name clip) {
  // Starts from the ordinary step for the clip and replaces its changes and its run. The changes
  // are the lasting result: the photo shows in the frame and in the view from the room, and the
  // large one is hidden.
  Step step = Play(clip);
  step.changes = {Show({photo, in_view}), Hide(large)};
  // The old run is copied into play before the new one is assigned. Without that copy the step
  // would call itself. The changes are copied too, since the lambda outlives this function.
  step.run = [=, changes = step.changes, play = step.run](StoryPlace& place, const Action& next) {
    // If Acts says no for this clip, it isn't played and the same changes are made slowly instead.
    // Either way next is handed on, so the story doesn't stop here.
    if (!place.playback.Acts(clip)) return Slowly(changes).run(place, next);
    // The large photo disappears as the clip starts, or it would be seen twice. The changes follow
    // only when the clip is over, and next comes after them.
    place.scene[large.text].alp = 0;
    play(place, [&place, changes, next] {
      for (const Change& change : changes) place.stage.Apply(change);
      next();
    });
  };
  return step;
}

}  // namespace

void rm_thamescoast::Describe() {
  zone({.name = "docksentrance"});
  zone({.name = "infostand", .frame = "under_frame"});
  zone({.name = "truck"});
  // The engine seen in the truck also leads here. It is enabled by the use of the hood lever.
  zone({.name = "hood", .also_by = "obj_truck_engine"});
  note({.name = "truck_note"});
  note({.name = "infostand_note"});

  // Both things given here have their use on this shore: the brush at the gate, the clamp under
  // the hood.
  story({.event = "beg_level3", .room_after = {Give({"brush3", "hoseclamp3"})}});
  room({.after = {"beg_level3"},
        .first_visit = {Music("audio/aud_danger_1_mus"), Remark("bbt_thamescoast_open"), Task("task3_1")},
        .sounds = {{.name = "oil", .zone = "hood", .until = "use_hoseclamp3"}}});

  for (const Name animal : {Name("gull"), Name("cat")}) comment({.name = animal});
  comment({.name = "lobster"});
  comment({.name = "hut"});
  comment({.name = "map", .zone = "infostand"});

  // Broken glass at the gate
  take({.item = "ipplasticblock", .zone = "docksentrance"});
  // Of no use until the hose is tight: its use under the hood waits for use_hoseclamp3.
  take({.item = "valve", .zone = "docksentrance"});
  use({.item = "brush3",
       .zone = "docksentrance",
       .room_after = {Delete("spr_thamescoast_docksentrance_brush3"),
                      Show("spr_thamescoast_docksentrance_swept")},
       .glow_sound = "aud_xx_sharp"});
  // The lever waits for the sweeping, and everything under the hood waits for the lever.
  take({.item = "hoodlever", .zone = "docksentrance", .after = {"use_brush3"}, .in_sight = true});

  // The truck, and what is under its hood
  take({.item = "anchorbadge", .zone = "truck"});
  // Wrench and photo appear at 1.6, before the hood is fully open. The engine is enabled
  // afterwards, which opens the second way into the hood zone.
  use({.item = "hoodlever",
       .zone = "truck",
       .plays = {At(1.6, {Show({"spr_truck_wrench", "spr_truck_fisherphoto13"})}),
                 PlayToEnd("anm_truck_use_hoodlever", "aud_use_hoodlever_thamescoast"),
                 PlayToEnd("anm_truck_hood_open")},
       .zone_after = {Enable("obj_truck_engine")},
       .room_after = {Show({"spr_thamescoast_hood_open", "spr_thamescoast_hood_hose"}),
                      Reveal("gzz_thamescoast_hood"), Delete("spr_thamescoast_hood_close")},
       .then = {Remark("bbt_truck_hood")}});
  take({.item = "wrench", .zone = "truck", .after = {"use_hoodlever"}});
  take({.item = "fisherphoto13", .zone = "truck", .piece_of = "fisherphoto33", .after = {"use_hoodlever"}});
  // This photo and the one in the truck are pieces of fisherphoto33, the item that is later used
  // at the information stand.
  take({.item = "fisherphoto23", .zone = "hood", .piece_of = "fisherphoto33", .after = {"use_hoodlever"}});

  // With the hose tight, the air filter can be opened: a gull collects things there.
  use({.item = "hoseclamp3",
       .zone = "hood",
       .after = {"use_hoodlever"},
       .at_drop = {At(0.7, {Delete("anm_hood_oil_static"), StopDripping()})},
       .room_after = {Show("spr_truck_hoseclamp3"), Delete("spr_thamescoast_hood_oil")},
       .glow_sound = "aud_xx_hood"});
  // The photo in this zone has to be taken before the valve is used, as takes_first asks. The
  // removed cap then clears the way for the search.
  use({.item = "valve",
       .zone = "hood",
       .after = {"use_hoseclamp3"},
       .in_sight = true,
       .takes_first = {"fisherphoto23"},
       .room_after = {Delete({"spr_thamescoast_hood_roundcap", "spr_truck_roundcap"})},
       .glow_sound = "aud_xx_cover2"});
  // The prize links two threads: sandpaper turns ipplasticblock into sharpblock, and only that
  // opens the information stand.
  search({.zone = "hood",
          .after = {"use_valve"},
          .tasks = {"obj_1", "obj_2", "obj_3", "obj_4", "obj_5", "obj_6"},
          .list_at = {425, -10},
          .list_size = {180, 380},
          .prize = "sandpaper"});

  // A sharp edge lifts the pane out of the information stand.
  use({.item = "sharpblock",
       .zone = "infostand",
       .plays = {Play("vid_infostand_use_sharpblock", "aud_use_sharpblock_thamescoast"),
                 Play("anm_infostand_use_sharpblock")},
       .zone_after = {Enable("spr_infostand_note")},
       .room_after = {Delete("spr_thamescoast_infostand_glass"), Ended("anm_thamescoast_boat")},
       .then = {Take("cartwheel"), Beside({PlayToEnd("anm_thamescoast_boat")})}});
  // The use above already ends with Take for this wheel; this rule makes it an item of the zone
  // that waits for the same event.
  take({.item = "cartwheel", .zone = "infostand", .after = {"use_sharpblock"}, .in_sight = true});
  // Taking the wrench also deletes the clip that use_sharpblock has played in the stand.
  take({.item = "openwrench",
        .zone = "infostand",
        .after = {"use_sharpblock"},
        .in_sight = true,
        .zone_after = {Delete("anm_infostand_use_sharpblock")}});
  collect({.piece = 13, .zone = "infostand", .after = {"use_sharpblock"}});

  // Two nuts, and each wants a wrench of its own.
  use({.item = "wrench",
       .zone = "hood",
       .after = {"use_hoodlever"},
       .clip_goes = true,
       .room_after = {Show("spr_truck_wrench_used")},
       .zone_alone = {Show({"spr_hood_wrench", "spr_hood_wrench_shadow"})}});
  // Neither wrench waits for the other, so they may come in any order. This one comes from the
  // information stand and the other from the truck, so both threads must be done before the cap
  // opens.
  use({.item = "openwrench",
       .zone = "hood",
       .after = {"use_hoodlever"},
       .not_with = {"sharpblock"},
       .clip_goes = true,
       .room_after = {Show("spr_truck_openwrench_used")},
       .zone_alone = {
           Show({"spr_hood_openwrench", "spr_hood_openwrench_shadow", "spr_hood_openwrench_over"})}});
  // Runs once both wrenches have been used. The torch appears twice on purpose: room_after sets
  // the end of its clip as the lasting state, while .then plays the clip beside the rest. The boat
  // at the information stand is handled in the same way.
  together(
      {.events = {"use_wrench", "use_openwrench"},
       .glow = "anm_hood_cap_hh",
       .glow_sound = "aud_xx_cover",
       .open = {PlayToEnd("anm_hood_cap_open", "aud_use_wrenches")},
       .room_after = {Delete({"spr_thamescoast_hood_cap", "spr_truck_cap"}), Ended("anm_thamescoast_torch")},
       .then = {Beside({PlayToEnd("anm_thamescoast_torch")})}});
  take({.item = "chesthandle", .zone = "hood", .after = {"use_wrench", "use_openwrench"}});
  // This plate is a composite item: sponge and then polish turn it into improvisedmirror.
  take({.item = "ipchromeplate", .zone = "hood", .after = {"use_wrench", "use_openwrench"}});

  // The sea chest on the truck hides the last photograph.
  use({.item = "chesthandle",
       .zone = "truck",
       .glow_sound = "aud_xx_wood_box",
       .then = {Remark("bbt_truck_chest")}});
  // The chest is a place of its own behind this door, opened by its handle.
  door({.to = "ho_hosailor", .opened_by = {"use_chesthandle"}});

  // Three photographs, hung up one after the other, open the flap.
  use({.item = "fisherphoto33",
       .zone = "infostand",
       .after = {"use_sharpblock"},
       .at_drop = {At(1.9, {Slowly({Show({"spr_infostand_click_photo1_big", "spr_infostand_click_photo2_big",
                                          "spr_infostand_click_photo3_big"})},
                                   0.02)})},
       .zone_after = {Reveal("obj_infostand_click")},
       .glow_sound = "aud_xx_stand",
       .then = {Remark("bbt_infostand_hang")}});
  // Spots and plays list the photos in the same order, so a change to one list needs the same
  // change in the other. At the end zone_after shows all three in their frames and deletes the
  // large ones and the click area, whereas HangUp only hides the large ones. The small views from
  // the room are shown by HangUp alone.
  click({.event = "clk_infostand",
         .zone = "infostand",
         .after = {"use_fisherphoto33"},
         .spots = {"obj_infostand_hang_photo1", "obj_infostand_hang_photo2", "obj_infostand_hang_photo3"},
         .sound = "aud_clk_photo",
         .plays = {HangUp("spr_infostand_click_photo1", "spr_thamescoast_infostand_click_photo1",
                          "spr_infostand_click_photo1_big", "anm_infostand_hang_photo1"),
                   HangUp("spr_infostand_click_photo2", "spr_thamescoast_infostand_click_photo2",
                          "spr_infostand_click_photo2_big", "anm_infostand_hang_photo2"),
                   HangUp("spr_infostand_click_photo3", "spr_thamescoast_infostand_click_photo3",
                          "spr_infostand_click_photo3_big", "anm_infostand_hang_photo3")},
         .open = {Beside({Slowly({Delete("anm_infostand_use_fisherphoto33")})}),
                  PlayToEnd("anm_infostand_cap_open", "aud_board_open")},
         .zone_after = {Show({"spr_infostand_click_photo1", "spr_infostand_click_photo2",
                              "spr_infostand_click_photo3"}),
                        Delete({"spr_infostand_click_photo1_big", "spr_infostand_click_photo2_big",
                                "spr_infostand_click_photo3_big", "obj_infostand_click"})},
         .room_after = {Show("spr_thamescoast_infostand_cap_open"),
                        Delete("spr_thamescoast_infostand_cap_close")},
         .then = {Remark("bbt_infostand_photos")}});
  take({.item = "dish", .zone = "infostand", .after = {"clk_infostand"}});
  // The key waits for all three photographs to be hung, as clk_infostand stands for the whole row
  // of clicks.
  take({.item = "dockskey", .zone = "infostand", .after = {"clk_infostand"}});

  // The key's use and the way through are separate rules: this one makes the event, and the door
  // below opens on it.
  use({.item = "dockskey",
       .zone = "docksentrance",
       .glow_sound = "aud_xx_door",
       .then = {Remark("bbt_docksentrance_open")}});
  door({.to = "docks", .opened_by = {"use_dockskey"}});

  // When the fire there is out, it is morning here, too.
  together({.events = {"use_fognozzle"}, .room_after = {Show({"spr_thamescoast_day", "spr_infostand_day"})}});
}

// An explicit instantiation, as nothing else here uses the class.
template struct Registered<rm_thamescoast, "rm_thamescoast">;
