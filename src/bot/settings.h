// How the bot plays, as `--set bot.start=1`. In brackets stands what counts otherwise, if not 0:
//   start             plays from the level that is started to the credits, and ends the game with them;
//                     in the menu it begins that chapter anew, 4 for the bonus chapter
//   one_chapter       ends with the chapter that it began in
//   auto_bonus        goes on with the bonus chapter after the credits
//   force_quit        after each event leaves for the menu and comes back, so many times;
//                     everything must stand as it did. Broken off, it goes on there the next time
//   use_alternate_progress   takes any event that is possible, by chance
//   hint_on_step      presses the hint button and what it marks, like a player who has no idea;
//                     where there is no such button it goes its own way
//   all_objs_touch    presses everything else, too, so many times (1)
//   use_place_clicks  presses a place before an item is used there (1)
//   get_collect       picks up what can be collected, also when it touches nothing else
//   get_screensaver   the same for pieces of a screen saver
//   map_open          opens the map for each event and place, so many times
//   tutorial_skip     wants no more tips
//   ho_skip           ends searches with the developers' key
//   stop_on_mg        ends at a puzzle in a zone or an item, for a person to play it
//   clicker.<event>   any text: goes to its place, and waits there while a person plays this event
//   no_hint_skip      leaves out events that have no record for the hint button (1); 0: it gives up at them
//   clicks_before_fake  presses of one thing in a row, after which it is told of them directly (4).
//                     That is no success: the report names what a player could not have done
//   clicks_before_stop  ... after which the bot gives the event up (6)
//   allow_skip        lets an event happen that was given up, and goes on
//   screenshot_steps_wait    saves a picture each so many tries at an event
//   hint_screenshot_time     ... and so many seconds after a hint (-1: never)
//   step_wait_time    seconds between two steps (1.5)
//   game_lock_check_max      steps until it gives up while the game is locked, or something comes up (30)
//   game_prg_repeats_count   ... and at an event (100)
//   speed             of the game in a window (5)
#pragma once

#include <string>

#include "platform/config.h"

double BotSetting(const Config& config, const std::string& name);
