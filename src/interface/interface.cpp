/*
 * Loads the widgets, fits them to the screen's width, opens and closes panels, and sets up buttons
 * and frames. WidgetAdd hangs a widget's objects in place, calls Init, and then notes usual_x,
 * from which each change of width is reckoned. Show and Hide change a panel's state through Come,
 * and the end of their animation calls it again unless the panel has turned round meanwhile. Modal
 * panels are listed in modal_, which decides what the back key reaches and helps to tell whether
 * the place is covered.
 */
#include "interface/interface.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "interface/int_lock.h"
#include "interface/int_popup.h"
#include "interface/widgets.h"
#include "shared/cursors.h"
#include "shared/names.h"

namespace {

constexpr char originhub[] = "zt_interface_internal";
constexpr double hover_time = 0.3, longest_opening = 0.6;

// The lamp, an arrow, a cross: nobody tries there what he has in his hand.
bool IsControl(const std::string& object) {
  // The part may stand anywhere in the name: "obj_int_tutorial_buttons_left" counts because it
  // contains "_button".
  const auto is_in_name = [&](const char* part) { return object.find(part) != std::string::npos; };
  return std::ranges::any_of(std::array{"_button", "_btn_", "_close"}, is_in_name);
}

}  // namespace

void Interface::Init() {
  scene.Create(Kind::plain, InterfaceWidget_Top_Name).pos_z = 665;
  scene.Attach(InterfaceWidget_Top_Name, "zt_interface");
  textures_ = platform.messages.Subscribe("Command_Interface_UpdateTextures", [this](const Record&, Record&) {
    for (Widget* widget : widgets_) WideScreenUpdate(*widget);
  });
}

// --- Widgets

// What keeps to an edge of the screen moves away from it. All else stays as it is, in the field's
// coordinates.
void Interface::LeaveRoomForNotch(const Widget& widget) {
  Object& object = scene[widget.name];
  const bool is_at_foot = HasUse(widget.name, at_foot);
  // To be done once for each widget, since the new pos_x is reckoned from the old one: 0 becomes
  // 20, 100 becomes 115, and a second pass would move it again.
  if (is_at_foot || widget.DIRECTION != 0) {
    object.scale_x = 0.95;
    object.pos_x = 20 + 0.95 * object.pos_x;
  }
  if (!is_at_foot) return;
  object.scale_y = above_notch;
  object.crop = {-1000, 0, 3000, 768};  // what waits below the screen
  MakeNotchStrip();
}

void Interface::MakeNotchStrip() {
  // Several widgets can stand at the foot; they share one strip.
  if (scene.Exists(notch_strip)) return;
  Object& strip = scene.Create(Kind::sprite, notch_strip);
  strip.res = "assets/levels/common/port/bottom_background";
  strip.pos_x = 512;
  strip.pos_y = 775.28;
  strip.pos_z = -20;
  scene.Attach(notch_strip, originhub);
}

void Interface::WidgetAdd(const std::string& name, std::optional<double> layer, const std::string& folder) {
  // Null when nothing was loaded or when it isn't a Widget. It then joins no list and uses up no
  // layer.
  Widget* widget = dynamic_cast<Widget*>(hub.Load(name, folder));
  if (!widget) return LogTrace("There is no widget " + name);
  widgets_.push_back(widget);
  if (!scene.Exists(name)) {
    platform.Log("mistake in " + folder + "/" + name + ".xml: there is no " + name);
    scene.Create(Kind::plain, name);
  }
  scene.Attach(name, widget->Parent());
  // The widget is already in widgets_, so the first one gets layer 1. Those with a layer of their
  // own count too.
  scene[name].pos_z = layer.value_or(double(widgets_.size()));
  scene.Attach(name + "_impl", name);
  if (dynamic_cast<Panel*>(widget)) {  // until it opens
    scene[name + "_impl"].SetThere(false);
    scene[name].input = false;
  }
  widget->Init();
  // Read after Init, which may still move the object, and before WideScreenUpdate shifts it. Taken
  // later, it would contain the shift, and the next update would add that again.
  widget->usual_x = scene[name + "_impl"].pos_x;
  if (platform.config.Flag("phone.notch")) LeaveRoomForNotch(*widget);
  WideScreenUpdate(*widget);
}

void Interface::WideScreenUpdate(Widget& widget) {
  // Half of the extra width lies on each side: at 1366 units it is 171, so a widget with DIRECTION
  // -1 goes 171 to the left of usual_x.
  const double wider = 0.5 * (platform.ApplicationWidth() - 1024);
  if (widget.DIRECTION != 0) scene[widget.name + "_impl"].pos_x = widget.usual_x + widget.DIRECTION * wider;
  widget.WideScreenUpdate();
}

void Interface::WidgetSetVisible(const std::string& widget, bool visible, bool fade, double time) {
  const double alp = visible ? 1 : 0;
  if (!fade) {
    // A fade still under way would go on changing alp after it is set here.
    scene.StopAnimation(widget, &Properties::alp);
    scene[widget].visible = visible;
    scene[widget].alp = alp;
    return;
  }
  // Visible from the start also when it fades out, or the fade couldn't be seen; the end of the
  // animation hides it.
  scene[widget].visible = true;
  scene.Animate(widget, &Properties::alp, {{time, Ease::linear, alp}},
                [this, widget, visible] { scene[widget].visible = visible; });
}

void Interface::WidgetSetInput(const std::string& widget, bool flag) {
  scene[widget].input = flag;
  if (!flag) platform.input().EndDrag();  // what was taken out of the bar goes back before that is away
}

void Interface::InterfaceSetVisible(bool flag, double seconds) {
  for (const WidgetRow& widget : ChapterWidgets()) {
    if (!(widget.use & gives_way)) continue;
    // Input changes at once, even where the look takes its time to fade.
    WidgetSetInput(widget.name, flag);
    WidgetSetVisible(widget.name, flag, seconds > 0, seconds);
  }
}

void Interface::MakeRoom(bool at_once) {
  for (Widget* widget : widgets_) widget->MakeRoom(at_once);
}

void Interface::StoryWaits(bool flag) {
  // Set before MakeRoom, so that IsPlaceHidden already answers true to whatever that sets off.
  is_story_waiting_ = flag;
  if (flag) {
    MakeRoom(true);
    // The screen is black. What leaves has gone when there is light again.
    for (const Widget* widget : widgets_)
      if (const Panel* panel = dynamic_cast<const Panel*>(widget); panel && panel->IsLeaving())
        scene[panel->name + "_impl"].visible = false;
  }
  scene[notch_strip].visible = !flag;
  for (const WidgetRow& widget : ChapterWidgets()) {
    if (!(widget.use & of_place)) continue;
    scene[widget.name].visible = !flag;
    // GetIntShown passes over what is paused, so the back key doesn't reach a window that is
    // hidden here.
    scene[widget.name].paused = flag;
  }
}

bool Interface::IsPlaceHidden() const {
  return is_story_waiting_ ||
         std::ranges::any_of(modal_, [](const std::string& shown) { return HasUse(shown, takes_screen); });
}

// Reaches only what hangs under originhub; a widget whose Parent() is another object keeps its
// input.
void Interface::InterfaceSetInput(bool flag) { scene[originhub].input = flag; }

// --- Panels

void Panel::Show() {
  // A panel that is closing isn't there any more, so Show turns it round on its way.
  if (IsThere()) return;
  // This panel may be among the widgets that are told to make room. It must hear that before it
  // begins to open, or it could be sent away by its own opening.
  if (HasUse(name, takes_screen)) Get<Interface>().MakeRoom(true);
  if (is_modal_) Get<Interface>().AddIntToList(name);
  if (comes_by_itself_) platform.input().ChangesByItself(name, longest_opening);
  Come(State::opening);
  // The turn is noted after Come has counted it. If Show makes it 1 and Hide makes it 2 before the
  // animation ends, the end that belongs to 1 does nothing.
  ShowAnim([this, turn = turns_] {
    if (turn != turns_) return;
    if (comes_by_itself_) platform.input().ChangesByItself(name);  // from now on it can be read
    Come(State::open);
  });
}

void Panel::Hide() {
  if (!IsThere()) return;
  // Taken off the list as it starts to go, so the back key already reaches the next one below.
  if (is_modal_) Get<Interface>().RemoveIntFromList(name);
  Come(State::closing);
  HideAnim([this, turn = turns_] {
    if (turn == turns_) Come(State::closed);
  });
}

// Closes the panel and passes the same press on to what lies below. That is looked up before Hide,
// while all still lies as the player saw it.
void Panel::PressBeside() {
  const Point at = platform.input().Position();
  const std::string reached = platform.input().ReachedBelow(name, at);
  Hide();
  // The press ends here where it would also leave the zone, or open this panel again by its own
  // button.
  if (reached == around_zone || (!reached.empty() && reached == switch_)) return;
  // Where the story waits for this, it goes on first.
  if (is_waited_for_) {
    // Hide has just made Come hold int_lock. Unless TakeUpItem deals with the press, it is
    // repeated later at the place noted above, wherever the pointer is by then.
    int_lock& lock = Get<int_lock>();
    if (!lock.TakeUpItem()) lock.DoAfterwards([this, at] { platform.input().PressLate(at); });
    return;
  }
  scene[name].input = false;
  platform.input().Press(at);
}

// The one place where the state changes. Counting turns_ up makes the end of any earlier animation
// out of date, and Opened or Closed come last, when state, input and lock are settled, so they may
// call Show or Hide themselves.
void Panel::Come(State state) {
  state_ = state;
  since_ = platform.GameTime();
  ++turns_;
  scene[name + "_impl"].SetThere(state != State::closed);
  scene[name].input = state == State::open;
  const bool is_moving = state == State::opening || state == State::closing;
  // Null lets go of the hold. When a panel turns round, the new hold is taken before the old one
  // is dropped, so there is no gap between them.
  lock_ = is_waited_for_ && is_moving ? Get<int_lock>().Hold() : nullptr;
  // Whoever presses where controls change doesn't mean to leave the zone.
  if (is_moving && !is_modal_ && HasUse(name, of_place)) platform.input().ChangesByItself(around_zone);
  if (state == State::open) Opened();
  if (state == State::closed) Closed();
}

// --- The modal widgets

void Interface::AddIntToList(const std::string& widget) { modal_.push_back(widget); }

void Interface::RemoveIntFromList(const std::string& widget) {
  // Searched from the back, so of several entries the latest goes: from {a, b, a}, removing a
  // leaves {a, b}. The base() of a reverse iterator points one further on, hence the std::next.
  const auto last = std::find(modal_.rbegin(), modal_.rend(), widget);
  if (last == modal_.rend()) return;
  modal_.erase(std::next(last).base());
}

// Empty when nothing modal is open. At equal pos_z the one opened later wins, because of the >=.
std::string Interface::GetIntShown() const {
  std::string top;
  for (const std::string& widget : modal_)
    if (!scene[widget].paused && (top.empty() || scene[widget].pos_z >= scene[top].pos_z)) top = widget;
  return top;
}

std::string Interface::HideInt() {
  // Noted before SkipClick, which may take the widget off the list. The name is returned even if
  // the widget chooses to stay open.
  const std::string name = GetIntShown();
  if (Widget* widget = hub.Find<Widget>(name)) widget->SkipClick();
  return name;
}

// --- What widgets are made of

Point Interface::PointerOrMiddle() const {
  const Point pointer = platform.input().Position();
  // A pointer outside the visible field is replaced by the middle of the 1024 by 768 field.
  return platform.VisibleField().Contains(pointer) ? pointer : Point{512, 384};
}

void Interface::MakeButton(const Button& button) {
  if (!scene.Exists(button.object)) platform.Log("mistake in the interface: there is no " + button.object);
  Object& object = scene[button.object];
  object.input = true;
  // Without a press action, whatever handler the object already has stays.
  if (button.press)
    object.event_mdown = [this, press = button.press] {
      Get<int_popup>().PopupHide();  // whoever presses it knows its name
      press();
    };
  object.takes_nothing = IsControl(button.object);
  // The control can be cloned, and then answers under its copy's name.
  object.event_menter = [this, glow = button.glow](const Event& event) {
    ButtonMouseEnterAnim(event.sender, glow);
  };
  object.event_mleave = [this, glow = button.glow](const Event& event) {
    ButtonMouseLeaveAnim(event.sender, glow);
  };
}

void Interface::MakeWayOut(const std::string& around, Action leave) {
  MakeButton({around, std::move(leave)});
  scene[around].event_menter = [this, around] {
    // This sets the hand cursor, so the arrow has to be set after it. The handler for leaving
    // stays as MakeButton made it.
    ButtonMouseEnterAnim(around);
    Get<Cursors>().ShowCursor(CURSOR_DOWN);
  };
}

std::string Interface::GlowOf(const std::string& control) const {
  // The first child with "_focus" in its name is taken. Asking the control that sent the event
  // lets a clone light its own glow.
  for (const std::string& child : scene.Children(control))
    if (child.find("_focus") != child.npos) return child;
  return "spr_" + GetObjectName(control) + "_focus";
}

void Interface::ButtonMouseEnterAnim(const std::string& sender, const std::string& focus) {
  Get<Cursors>().ShowCursor(CURSOR_HAND);
  if (const std::string& name = scene[sender].title; !name.empty()) Get<int_popup>().PopupShow(name);
  Glow(focus.empty() ? GlowOf(sender) : focus, true);
}

void Interface::ButtonMouseLeaveAnim(const std::string& sender, const std::string& focus) {
  Get<Cursors>().ShowCursor(CURSOR_DEFAULT);
  Glow(focus.empty() ? GlowOf(sender) : focus, false);
}

// Beside the still light "spr_..." there can be one that moves, "anm_...".
void Interface::Glow(const std::string& glow, bool on) {
  // The time is in proportion to the way left, so a quick in and out doesn't jump: from alp 0.4 it
  // takes 0.18 seconds to light up and 0.12 to go out.
  const double now = scene[glow].alp, time = (on ? 1 - now : now) * hover_time;
  const std::string moving = "anm_" + GetObjectName(glow);
  for (const std::string& light : {glow, moving}) {
    if (light == moving && platform.settings["performance_mode"] != 0) continue;
    scene.Animate(light, &Properties::alp,
                  {{0, Ease::linear, now}, {time, on ? Ease::decelerate : Ease::accelerate, on ? 1.0 : 0.0}});
  }
}

// Lays out a frame of nine pieces around its middle, never smaller than two corners and a middle
// piece. A frame 420 wide with corners of 79 gets its columns at -210, -131, 131 and 210.
void Interface::FrameGridSet(const std::string& name, FrameGrid frame) {
  const double w = std::max(frame.grid_w, 2 * frame.corner_w + frame.mid_w);
  const double h = std::max(frame.grid_h, 2 * frame.corner_h + frame.mid_h);
  // Rounded down so that the outer edges lie on whole units: a width of 421 gives 210, not 210.5.
  const double right = std::floor(w / 2), bottom = std::floor(h / 2);
  const double columns[] = {-right, frame.corner_w - right, right - frame.corner_w, right};
  const double rows[] = {-bottom, frame.corner_h - bottom, bottom - frame.corner_h, bottom};
  Object& grid = scene["grd_" + name];
  grid.vertices.clear();
  // Sixteen vertices, row by row from the top left; the mesh relies on this order.
  for (double y : rows)
    for (double x : columns) grid.vertices.push_back({x, y});
  grid.inputrect = Rect::Around({w, h});

  // Points at the middle, edges and corners, for what has to keep its place on the frame as that
  // grows.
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
