#include "interface/int_button_task.h"

#include "interface/int_dialog_task.h"
#include "interface/int_inventory.h"
#include "shared/profile.h"

namespace {

constexpr char button[] = "obj_int_button_task";

}  // namespace

void int_button_task::Init() {
  Get<Interface>().MakeButton({button, [this] { Press(); }});
  // A bar that hides itself stays while the pointer is on the note. One that is shut does, too: opening, it
  // would take the note away from under the pointer.
  Object& note = scene[button];
  note.event_menter = [this, glow = note.event_menter](const Event& event) {
    if (Get<int_inventory>().IsOpen()) Get<int_inventory>().InventoryOpen();
    glow(event);
  };
  note.event_mleave = [this, glow = note.event_mleave](const Event& event) {
    Get<int_inventory>().InventoryClose();
    glow(event);
  };
}

void int_button_task::Update() {
  const bool has_task = !zt_global.Played().common.task_current.empty();
  scene[button].input = has_task;
  scene["spr_int_button_task_not_active"].alp = has_task ? 0 : 1;
}

void int_button_task::Press() {
  platform.input().SwitchesByPress(button);
  int_dialog_task& card = Get<int_dialog_task>();
  if (card.IsShown()) return card.Hide();
  platform.phone.Analytics("ClickTask", {});
  card.ShowCard(zt_global.Played().common.task_current, "current_task");
}

template struct Registered<int_button_task, "int_button_task">;
