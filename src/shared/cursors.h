// The pointer's picture.
#pragma once

#include "shared/hub.h"

enum CursorId {
  CURSOR_NULL,
  CURSOR_DEFAULT,
  CURSOR_LOUPE,
  CURSOR_GET,
  CURSOR_HAND,
  CURSOR_USE,
  CURSOR_DOWN,
  CURSOR_UP,
  CURSOR_LEFT,
  CURSOR_RIGHT,
  CURSOR_DIALOG_CHARACTER
};

class Cursors : public Module {
 public:
  using Module::Module;

  // For what lies in the places. The hard modes don't give away what can be pressed there.
  void SetCursor(CursorId cursor);
  // For controls, in every mode.
  void ShowCursor(CursorId cursor);
  // After something was dragged in place of the pointer: as what lies under it wants it.
  void ShowAgain() { ShowCursor(under_); }

 private:
  CursorId under_ = CURSOR_DEFAULT;
};
