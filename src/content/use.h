#pragma once

#include "content/steps.h"

// A place where an item is used. The event comes after all that gives the item.
// `obj_<zone>_<event>` stands where the item comes to lie; its area takes presses and drops. A picture of the
// item in the clip, be it hidden, tells it better: with size and turn. In the room's view of the zone it is
// seen from then on, if it waits there as `spr_<room>_<zone>_<item>` and no `zone_alone` says otherwise.
struct UseRecord {
  Name item;
  Name zone = {};          // none: the place lies in the room itself
  Name event = {};         // "use_<item>", unless the item has several uses
  Names after = {};        // events that come first
  bool in_sight = false;   // it says what it lacks from the start, also before those
  Names not_with = {};     // items that one might try there: the remark says why they won't do
  Names takes_first = {};  // items that come along if they still lie around
  Steps at_drop = {};      // what changes before the use plays, or beside it, once the item has arrived
  Steps plays = {};        // in place of the use clip
  bool clip_goes = false;  // the use clip does not stay on its last picture
  Changes zone_after = {}, room_after = {};
  Changes zone_alone = {};  // while another event of its group is missing
  Name glow = {};           // the clip played when the place is pressed without an item, if places share it
  Name glow_sound = {};     // "aud_<event>_hh", unless it sounds like something else
  Name at_rest = {};        // what that clip stands for while it plays
  Steps then = {};
  Name falls_off = {};  // what is said when it is used too early, and comes back
  bool stays = false;   // the item is used again right away, and stays at the pointer
  bool never = false;   // the place only tells what it lacks; stated after the item's own place
};
