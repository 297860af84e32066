/*
 * Slides a text panel in and out where the inventory bar stands; both directions go through Slide,
 * which hides or restores the bar as the movement starts.
 */
#include "interface/int_infopanel.h"

#include "interface/int_dialog.h"
#include "interface/int_inventory.h"

void int_infopanel::WideScreenUpdate() {
  // Half the extra width moves it further left: 1366 wide gives -480 - 171 = -651.
  scene["obj_int_infopanel_reset"].pos_x = -480 - (platform.ApplicationWidth() - 1024) / 2;
}

void int_infopanel::SetText(const std::string& text) { scene["txt_int_infopanel_text"].text = text; }

void int_infopanel::ShowAnim(Action end) { Slide(0, Ease::decelerate, std::move(end)); }

void int_infopanel::HideAnim(Action end) {
  Get<int_dialog>().DialogHide();
  Slide(90, Ease::accelerate, std::move(end));
}

void int_infopanel::Slide(double to, Ease ease, Action end) {
  Get<int_inventory>().InventoryReplace(to == 0);
  scene.Animate("obj_int_infopanel", &Properties::pos_y, {{0.4, ease, to}}, std::move(end));
}

template struct Registered<int_infopanel, "int_infopanel">;
