/*
 * Maps widget ids to object names, loads the modules behind them and passes requests on to the
 * widget that the hub finds. WidgetAdd calls the widget's Init, from which a widget can call
 * LoadImplementation to load its look, hang it under the widget's node and record it for later
 * changes of width. Modal widgets form a stack of names, and HideInt closes the last one. The
 * inventory, remark, frame and lock calls look their widget up each time, so they may come before
 * it is added.
 */
#include "shared/interface/mod_interface.h"

#include <algorithm>
#include <cmath>

#include "interface/int_lock.h"
#include "shared/hub.h"
#include "shared/interface/int_blackbartext.h"
#include "shared/interface/int_frame_subroom.h"
#include "shared/interface/int_inventory.h"

namespace {

constexpr char originhub[] = "zt_interface_internal";
constexpr double hover_time = 0.3;

int_inventory* Bar(const Hub& hub) { return hub.Find<int_inventory>("int_inventory"); }

}  // namespace

// A fixed size overrides the other rules. The maximum is applied last, so it wins over a larger
// minimum. With border 40, min 200 and max 600, content of 100 gives 200 and content of 700 gives
// 600.
double GridRule::SizeFor(double content) const {
  if (fixed > 0) return fixed;
  double size = content + border;
  if (min > 0) size = std::max(size, min);
  if (max > 0) size = std::min(size, max);
  return size;
}

void interface::Init() {
  widgets_ = {{InterfaceWidget_FrameSubroom, "int_frame_subroom"},
              {InterfaceWidget_Inventory, "int_inventory"},
              {InterfaceWidget_BlackBarText, "int_blackbartext"}};
  scene.Create(Kind::plain, InterfaceWidget_Top_Name).pos_z = 665;
  scene.Attach(InterfaceWidget_Top_Name, "zt_interface");
  // Looks are kept by name and looked up again here, so one that the hub doesn't find is skipped.
  textures_ = platform.messages.Subscribe("Command_Interface_UpdateTextures", [this](const Record&, Record&) {
    for (const std::string& name : looks_) WideScreenUpdate(name);
  });
}

// --- Widgets

std::string interface::ObjectOf(const std::string& widget) const {
  const auto found = widgets_.find(widget);
  return found == widgets_.end() ? "" : found->second;
}

void interface::WidgetAdd(const std::string& widget, std::optional<double> layer) {
  // An explicit layer counts as well: after one widget added with layer 1490, the next one without
  // a layer gets 2.
  ++count_;
  const std::string object = ObjectOf(widget);
  hub.Load(object, "assets/interface");
  if (Widget* added = hub.Find<Widget>(object)) added->Init(layer.value_or(count_));
}

void interface::CustomWidgetAdd(const std::string& widget, const std::string& object, double layer) {
  // The id must be in the map before WidgetAdd looks it up. An id that is there already now leads
  // to the new object.
  widgets_[widget] = object;
  WidgetAdd(widget, layer);
}

void interface::WidgetSetInput(const std::string& widget, bool flag) { scene[ObjectOf(widget)].input = flag; }

void interface::WidgetSetVisible(const std::string& widget, bool visible, bool fade, double time) {
  const std::string object = ObjectOf(widget);
  const double alp = visible ? 1 : 0;
  if (!fade) {
    // A fade still running would go on changing the alpha set below.
    scene.StopAnimation(object, &Properties::alp);
    scene[object].visible = visible;
    scene[object].alp = alp;
    return;
  }
  // Also when fading out: the object has to stay visible until its alpha has reached 0, and the
  // callback then sets the final state.
  scene[object].visible = true;
  scene.Animate(object, &Properties::alp, {{time, Ease::linear, alp}},
                [this, object, visible] { scene[object].visible = visible; });
}

Look* interface::LoadImplementation(const std::string& name) {
  const std::string look_name = "int_" + name + "_impl";
  hub.Load(look_name, "assets/interface");
  Look* look = hub.Find<Look>(look_name);
  if (!look) return nullptr;
  // Init runs before WideScreenUpdate, so a DIRECTION or POSITION that the look sets there already
  // counts for its first placement.
  look->Init();
  scene.Attach(look_name, "int_" + name);
  looks_.push_back(name);
  WideScreenUpdate(name);
  return look;
}

void interface::WideScreenUpdate(const std::string& name) {
  Look* look = hub.Find<Look>("int_" + name + "_impl");
  if (!look) return;
  // Half of what the screen has beyond 1024 units. At a width of 1366 this is 171, so a look with
  // DIRECTION 1 and POSITION 400 stands at 571, and one with DIRECTION -1 and POSITION -400 at
  // -571. With DIRECTION 0 its x is left alone.
  const double wider = 0.5 * (platform.ApplicationWidth() - 1024);
  if (look->DIRECTION != 0) scene["int_" + name + "_impl"].pos_x = look->POSITION + look->DIRECTION * wider;
  look->WideScreenUpdate();
}

void interface::FrameGridSet(const std::string& name, FrameGrid frame) {
  // The corners and the middle piece set the least size: a wanted width of 100 with corners of 40
  // and a middle of 30 becomes 110.
  const double w = std::max(frame.grid_w, 2 * frame.corner_w + frame.mid_w);
  const double h = std::max(frame.grid_h, 2 * frame.corner_h + frame.mid_h);
  // Rounding down keeps the outer vertices on whole units: a width of 111 with corners of 40 gives
  // columns at -55, -15, 15 and 55. The input rectangle and the anchors use the size before
  // rounding.
  const double right = std::floor(w / 2), bottom = std::floor(h / 2);
  const double columns[] = {-right, frame.corner_w - right, right - frame.corner_w, right};
  const double rows[] = {-bottom, frame.corner_h - bottom, bottom - frame.corner_h, bottom};
  Object& grid = scene["grd_" + name];
  // The sixteen vertices are written row by row from the top left, and the old ones must go first,
  // since a frame can be set again with another size.
  grid.vertices.clear();
  for (double y : rows)
    for (double x : columns) grid.vertices.push_back({x, y});
  grid.inputrect = Rect::Around({w, h});

  const std::pair<const char*, Point> anchors[] = {{"_mid", {0, 0}},
                                                   {"_top", {0, -h / 2}},
                                                   {"_bot", {0, h / 2}},
                                                   {"_lft", {-w / 2, 0}},
                                                   {"_rgt", {w / 2, 0}},
                                                   {"_lft_top", {-w / 2, -h / 2}},
                                                   {"_rgt_top", {w / 2, -h / 2}},
                                                   {"_lft_bot", {-w / 2, h / 2}},
                                                   {"_rgt_bot", {w / 2, h / 2}}};
  for (const auto& [ending, place] : anchors) {
    Object& anchor = scene["pnt_" + name + ending];
    anchor.pos_x = place.x;
    anchor.pos_y = place.y;
  }
}

void interface::InterfaceSetInput(bool flag) {
  scene[originhub].input = flag;
  // When the interface goes off, the pause overlay moves out of the node that has just lost its
  // input, and it moves back when input returns.
  scene.Attach("int_pause", flag ? originhub : "zt_interface");
}

// --- The modal widgets

void interface::AddIntToList(const std::string& name) {
  // A name already listed keeps its place in the stack, and an empty one is refused because
  // GetIntShown uses it for "nothing shown".
  if (!name.empty() && std::ranges::find(modal_, name) == modal_.end()) modal_.push_back(name);
}

void interface::RemoveIntFromList(const std::string& name) { std::erase(modal_, name); }

std::string interface::HideInt() {
  // The name is copied before SkipClick, since closing may take the widget off the list. Nothing
  // is removed from the list here.
  const std::string name = GetIntShown();
  if (Widget* widget = hub.Find<Widget>(name)) widget->SkipClick();
  return name;
}

// --- The inventory bar

void interface::InventoryItemAdd(const std::string& item, const std::string& object,
                                 const std::string& resource, Action ending) {
  if (auto* bar = Bar(hub)) bar->AddObject(item, object, std::move(ending), resource);
}

void interface::InventoryItemRemove(const std::string& item) {
  if (auto* bar = Bar(hub)) bar->DeleteObject(item);
}

void interface::InventoryShowObject(const std::string& item) {
  if (auto* bar = Bar(hub)) bar->ShowObject(item);
}

void interface::InventoryOpen() {
  if (auto* bar = Bar(hub)) bar->KeepOpen();
}

void interface::InventoryClose() {
  if (auto* bar = Bar(hub)) bar->Close();
}

void interface::InventoryAutoHideSet(bool autohide, bool force) {
  if (auto* bar = Bar(hub)) bar->SetAutohide(autohide, force);
}

bool interface::InventoryAutoHideGet() {
  const auto* bar = Bar(hub);
  // Without a bar the answer is true.
  return !bar || bar->GetAutohide();
}

// --- Remarks, zone frames and input blockers

void interface::BBTShow(const std::string& text) {
  if (auto* bar = hub.Find<int_blackbartext>("int_blackbartext")) bar->Show(text);
}

void interface::BBTHide() {
  if (auto* bar = hub.Find<int_blackbartext>("int_blackbartext")) bar->Hide();
}

void interface::ShowFrameSubroom(const std::string& zone, const ZoneOpening& opening) {
  if (auto* frame = hub.Find<int_frame_subroom>("int_frame_subroom")) frame->Show(zone, opening);
}

void interface::HideFrameSubroom(const std::string& zone) {
  if (auto* frame = hub.Find<int_frame_subroom>("int_frame_subroom")) frame->HideOf(zone);
}

void interface::LockShow(bool flag) {
  if (auto* lock = hub.Find<int_lock>("int_lock")) lock->Block(flag);
}

void interface::CustomLockShow(const std::string& name, bool flag) {
  if (auto* lock = hub.Find<int_lock>("int_lock")) lock->Block(name, flag);
}

// --- Hover

void interface::ButtonMouseEnterAnim(const std::string& sender, std::string focus) {
  if (focus.empty()) focus = "spr_" + GetObjectName(sender) + "_focus";
  cmn.SetCursor(CURSOR_HAND);
  // The time shrinks with the way left to go, so a glow caught halfway keeps its pace: from alpha
  // 0.4 it takes 0.6 * 0.3 = 0.18 seconds to light up, and 0.12 to go out.
  scene.Animate(focus, &Properties::alp, {{(1 - scene[focus].alp) * hover_time, Ease::decelerate, 1}});
}

void interface::ButtonMouseLeaveAnim(const std::string& sender, std::string focus) {
  if (focus.empty()) focus = "spr_" + GetObjectName(sender) + "_focus";
  cmn.SetCursor(CURSOR_DEFAULT);
  scene.Animate(focus, &Properties::alp, {{scene[focus].alp * hover_time, Ease::accelerate, 0}});
}
