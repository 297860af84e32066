#include "interface/int_infopanel.h"

#include "interface/int_dialog.h"
#include "rules/minigames.h"
#include "rules/mod_room.h"
#include "rules/travel.h"
#include "shared/names.h"

void int_infopanel::WideScreenUpdate() {
  scene["obj_int_infopanel_reset"].pos_x = -480 - (platform.ApplicationWidth() - 1024) / 2;
}

// A puzzle in a zone is explained under the zone's name.
void int_infopanel::ShowAnim(Action end) {
  const std::string zone = Get<Travel>().GetCurrentSubRoom(), room_shown = Get<room>().GetCurrent();
  const bool lies_in_zone = !zone.empty() && !room_shown.starts_with("mg_");
  const std::string puzzle = lies_in_zone ? GetObjectName(zone) : Get<Minigames>().current_mg;
  scene["txt_int_infopanel_text"].text = "ifo_" + puzzle;
  Slide(0, Ease::decelerate, std::move(end));
}

void int_infopanel::HideAnim(Action end) {
  Get<int_dialog>().DialogHide();
  Slide(90, Ease::accelerate, std::move(end));
}

void int_infopanel::Slide(double to, Ease ease, Action end) {
  const bool comes = to == 0;
  Get<interface>().WidgetSetVisible("int_inventory", !comes, true);
  Get<interface>().WidgetSetInput("int_inventory", !comes);
  scene.Animate("obj_int_infopanel", &Properties::pos_y, {{0.4, ease, to}}, std::move(end));
}

const Registered<int_infopanel> registered("int_infopanel");
