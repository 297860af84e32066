#include "rules/gates.h"

#include "interface/int_popup.h"

namespace {

constexpr double fade_time = 0.3;

}  // namespace

void Gates::Light(const std::string& gate, double alp) {
  const std::string light = gate + "_focus";
  if (!scene.Exists(light)) return;
  const double way = std::abs(alp - scene[light].alp);
  scene.Animate(light, &Properties::alp, {{fade_time * way, Ease::linear, alp}});
}

void Gates::GateMouseEnter(CursorId cursor, const std::string& name, const std::string& gate) {
  Get<Cursors>().ShowCursor(cursor);
  Light(gate, 1);
  if (!name.empty()) Get<int_popup>().PopupShow(name);
}

void Gates::GateMouseLeave(const std::string& gate) {
  Get<Cursors>().ShowCursor(CURSOR_DEFAULT);
  Light(gate, 0);
  Get<int_popup>().PopupHide();
}
