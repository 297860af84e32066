#pragma once

#include "content/steps.h"

// What must be done before a thing can be found.
struct FreeRecord {
  Name task;
  Names also = {};    // things that the same frees
  Names pieces = {};  // that are dragged onto it; without any it wants a press
  Name sound = {};
  Name glow_sound = "aud_glow";  // of the place, when it is pressed without them
};

// A thing that only counts when what it lacks has been dragged there: the thing before it gives that.
struct LackRecord {
  Name task;
  Name sound = {};
};

// Several things in one line: "spr_<place>_key_1", "spr_<place>_key_2" ...
struct ManyRecord {
  Name task;
  int things;
};

// A thing that can be read, too: until that event a press does so, and nothing is found.
struct ReadRecord {
  Name task, event;
};

// What a hint shows for a task instead of its thing: the way to it, or the thing where it lies in another
// zone. The first whose things can be pressed counts.
struct HintRecord {
  Name task;
  Names things;
  Name zone = {};  // where these lie, unless it is the search's own place
};

// Things to be found by pressing them: in a zone, in an opened item, or in a scene of its own, whose place is
// then a module like a room's. "obj_1" is "spr_<place>_obj_1".
struct SearchRecord {
  Name zone = {};
  Name host = {};  // of a scene: the room that leads to it
  Names after = {};
  Names tasks;
  std::vector<ManyRecord> many = {};

  // --- What more than a press it takes
  std::vector<FreeRecord> freed = {};
  // With these the things are found one after the other: see search_chain.h.
  std::vector<LackRecord> lacking = {};
  ReadRecord read_first = {};
  // The last thing shows when this clip has played, after all others are found.
  Name last_appears = {};
  Name last_sound = {};
  Name last_event = {};  // happens then
  // Each thing is there twice, and the two are found together. This is how their names end: {"", "_m"} for
  // an image in a mirror. What lies in "obj_<place>_not_paired" looks like half a pair, and fits nothing.
  Names pair = {};
  Name last_thing = {};                 // the object of the last one, which is there once, and goes at once
  Name pair_sound = "aud_clk_mini_ho";  // of each press
  int wrong_pairs = 0;  // remarks on two that don't fit, in turn: "bbt_<place>_wrong_pair_1" and so on

  std::vector<HintRecord> hints = {};

  // --- Its list
  // Of a scene: a strip of silhouettes, so many of them in sight. Only those can be found.
  int strip = 0;
  // Its things lie in a panel at the foot of the screen, and are dragged to where they are drawn. A place can
  // be made larger: "obj_<place>_use_<task>".
  bool put_back = false;
  double seen_after = 0;   // what was put back is found at once, and only seen there so many seconds later
  Names picked_up = {};    // tasks whose things lie in the place first, as "spr_<place>_<task>_lying"
  Name title = {};         // of a scene: over the list
  Name frozen_until = {};  // of a scene: until that event its list is covered, and nothing can be found
  Name open_until = {};    // when all is found it stays open, with an empty list, until that event
  // Of a scene: what the player can enlarge. One picture of it that takes presses, "" nothing.
  Name enlarged = "zt_level_internal";
  // In a zone, for a few things of one kind: a badge with their number and the picture "spr_<zone>_counted".
  bool counted = false;
  Point list_at = {};  // beside a zone; none: to its right
  Size list_size = {};

  // --- What happens
  Name tutorial = {};
  Name find_sound = {};
  bool strikes_at_once = false;  // what is found is gone from the list without sparkle and flight
  Action changed = {};           // on the screen again, or something was found
  Steps win = {};                // before the prize is shown
  Name prize = {};               // an item
  Name piece_of = {};            // the item that it becomes a part of
  Name new_task = {};            // from the last find on; its card comes after the prize
  Changes zone_after = {}, room_after = {};
};
