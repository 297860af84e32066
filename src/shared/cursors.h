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

  // The picture over what lies in the places. The hard modes don't give away what can be pressed there.
  void SetCursor(CursorId cursor);
  // The picture over controls, in every mode.
  void ShowCursor(CursorId cursor);
  // The picture that what lies under the pointer wants, after something was dragged in its place.
  void ShowAgain() { ShowCursor(under_); }

 private:
  CursorId under_ = CURSOR_DEFAULT;
};
