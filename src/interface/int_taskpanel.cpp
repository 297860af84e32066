/*
 * Fills the panel's title and hides its sprite when the text is empty.
 */
#include "interface/int_taskpanel.h"

void int_taskpanel::SetTitle(const std::string& text) {
  scene["txt_int_taskpanel_title"].text = text;
  scene["spr_int_taskpanel_title"].visible = !text.empty();
}

template struct Registered<int_taskpanel, "int_taskpanel">;
