// The on-screen interface: it adds the widgets of a level, switches them as a whole, knows which of them lie
// open, and lays out what they share. What a widget does stands with the widget.
#pragma once

#include <algorithm>
#include <optional>

#include "shared/hub.h"

// Holds what is drawn above every widget, such as items that fly.
inline constexpr char InterfaceWidget_Top_Name[] = "int_top";
// Seconds within which most things appear, and go again.
inline constexpr double fade_time = 0.3;
// Seconds to read a text, for each of its letters.
inline constexpr double letter_time = 0.05;
// A press around a zone closes it, unless that puts away what was told there.
inline constexpr char around_zone[] = "subroom_input";

// A part of the interface. Its class, its scene file and its object have the same name. A level that has not
// added it can still ask it for anything: without its objects nothing comes of it.
class Widget : public Module {
 public:
  using Module::Module;

  bool IsAdded() const { return !name.empty(); }  // to this level

  virtual void Init() {}              // once, when its objects are there
  virtual void WideScreenUpdate() {}  // the screen has another width

  virtual void SkipClick() {}  // the back key, while it lies on top

  // Something else takes the screen. Unless `at_once`, the player is only on his way to another place, and
  // can still read.
  virtual void MakeRoom(bool /*at_once*/) {}

  // What the widget hangs under, unless that is the screen itself.
  virtual std::string Parent() const { return "zt_interface_internal"; }

  // -1, 1: its "_impl" object keeps to the left or right edge of the screen. The scene file has it as it
  // stands on one 1024 units wide.
  int DIRECTION = 0;
  double usual_x = 0;
};

// A widget that opens and closes. Closed, its "_impl" object isn't there; it takes input only while it is
// open, and while it is modal the back key closes it. Turned back on its way, it goes on from where it
// stands.
class Panel : public Widget {
 public:
  using Widget::Widget;

  void Show();
  void Hide();
  bool IsThere() const { return state_ == State::opening || state_ == State::open; }  // and stays
  bool IsLeaving() const { return state_ == State::closing; }
  void SkipClick() override { Hide(); }

 protected:
  enum class State { closed, opening, open, closing };
  State GetState() const { return state_; }
  double TimeInState() const { return platform.GameTime() - since_; }
  static constexpr double shortest_time = 2;  // to read it
  virtual bool HasBeenRead() const { return state_ == State::open && TimeInState() >= shortest_time; }
  // Whoever presses beside it has read it, and means what lies there, too.
  void PressBeside();

  virtual void ShowAnim(Action end) = 0;
  virtual void HideAnim(Action end) = 0;
  virtual void Opened() {}
  virtual void Closed() {}

  bool is_modal_ = true;
  bool is_waited_for_ = false;    // the player can do nothing while it moves
  bool comes_by_itself_ = false;  // also where a press led to it: nobody has read it yet
  std::string switch_;            // the button that opens it; pressed again, it only closes it

 private:
  void Come(State state);

  State state_ = State::closed;
  double since_ = -1;
  int turns_ = 0;
  std::shared_ptr<void> lock_;  // while it moves
};

// A control: what is pressed, and the glow that answers the pointer.
struct Button {
  std::string object;
  Action press;
  std::string glow = {};  // the "..._focus" inside it, or "spr_<object>_focus", unless it is named
};

// A stretchable frame: the size wanted, and what its pieces need at least.
struct FrameGrid {
  double grid_w, grid_h, corner_w, corner_h, mid_w, mid_h;
};

// How a look lets its frame grow with the content.
struct GridRule {
  double border = 0, min = 0, max = 1e6;
  double SizeFor(double content) const { return std::min(std::max(content + border, min), max); }
};

class Interface : public Module {
 public:
  using Module::Module;

  void Init();

  // --- Widgets, by their names. Without a layer, the k-th widget added since the start gets layer k.
  void WidgetAdd(const std::string& widget, std::optional<double> layer = {},
                 const std::string& folder = "assets/interface");
  void WidgetSetInput(const std::string& widget, bool flag);
  void WidgetSetVisible(const std::string& widget, bool visible, bool fade = false, double time = 0.6);
  // The bar and its buttons, which make room for a talk or a film.
  void InterfaceSetVisible(bool flag, double seconds);
  // Some places have no way to the map.
  void OfferMap(bool is_there) { scene["obj_int_button_map_impl"].SetThere(is_there); }
  // The lower corners of a wide screen are filled. Beside a notch they would stand free.
  bool HasCorners() const {
    return platform.ApplicationWidth() > 1024 && !platform.config.Flag("phone.notch");
  }
  // Off: nothing takes input but the windows and the pause overlay.
  void InterfaceSetInput(bool flag);
  // Off: no time passes in the place, since something covers it.
  void PlaceSetActive(bool flag) { scene["zt_level_internal"].active = flag; }

  // --- Who has the screen. What `takes_screen` (widgets.h) says so when it opens, a room beside the story
  // when it is entered, and whoever leads to another place does, too. All that lies there hears of it, also
  // what is still coming: it goes, or it goes and comes again when the screen is free.
  void MakeRoom(bool at_once);
  // The player looks round in a room beside the story, whose controls wait as they stand.
  void StoryWaits(bool flag);
  bool IsPlaceHidden() const;  // somebody has it: nothing can be used there, nor asks to be read

  // --- The modal widgets on screen, one entry for each time that one was opened. The back key goes to the
  // one that is drawn on top.
  void AddIntToList(const std::string& widget);
  void RemoveIntFromList(const std::string& widget);
  std::string GetIntShown() const;
  std::string HideInt();
  // What lay over the place closes, or the story leads there.
  void PlaceComesByItself() { platform.input().ChangesByItself("zt_level_internal", 0.5); }

  // --- What widgets are made of
  Point PointerOrMiddle() const;  // where something grows out of
  void MakeButton(const Button& button);
  // All around something that lies over the rest: a press there closes it, and the pointer says so.
  void MakeWayOut(const std::string& around, Action leave);
  void ButtonMouseEnterAnim(const std::string& sender, const std::string& focus = "");
  void ButtonMouseLeaveAnim(const std::string& sender, const std::string& focus = "");
  void FrameGridSet(const std::string& name, FrameGrid frame);

 private:
  void LeaveRoomForNotch(const Widget& widget);
  void MakeNotchStrip();
  void WideScreenUpdate(Widget& widget);
  std::string GlowOf(const std::string& control) const;
  void Glow(const std::string& glow, bool on);

  std::vector<Widget*> widgets_;
  std::vector<std::string> modal_;
  bool is_story_waiting_ = false;
  Messages::Subscription textures_;
};
