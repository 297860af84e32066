/*
 * Chooses the pointer's picture for the platform. SetCursor puts the plain pointer in place of a
 * telling one where the mode lacks that aid, then leaves the rest to ShowCursor.
 */
#include "shared/cursors.h"

#include "shared/game_modes.h"

void Cursors::SetCursor(CursorId cursor) {
  const bool telling = Get<GameModes>().Has(&CustomGameMode::cursor);
  ShowCursor(telling || cursor == CURSOR_NULL ? cursor : CURSOR_DEFAULT);
}

void Cursors::ShowCursor(CursorId cursor) {
  // Noted before the check for dragging, so that ShowAgain knows what the pointer has come to lie
  // over meanwhile.
  if (cursor != CURSOR_NULL) under_ = cursor;
  // What is dragged in place of the pointer stays so over whatever answers.
  if (platform.cursor.picture.empty() && !platform.input().Dragged().empty()) return;
  // Indexed by CursorId: the rows must keep the order of that enum.
  static const Cursor cursors[] = {{"", 0},
                                   {"cursor", 2},
                                   {"cursor_loupe", 10},
                                   {"cursor_get", 4},
                                   {"cursor_hand", 4},
                                   {"cursor_use", 4},
                                   {"cursor_down", 14},
                                   {"cursor_up", 14},
                                   {"cursor_left", 14},
                                   {"cursor_right", 14},
                                   {"cursor_dialog_character", 10}};
  platform.cursor = cursors[cursor];
  if (!platform.cursor.picture.empty())
    platform.cursor.picture = "assets/interface/cursors/" + platform.cursor.picture;
}
