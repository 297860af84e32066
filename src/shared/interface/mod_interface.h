// The on-screen interface: the registry of its widgets, and the one door through which all content
// reaches them. A request for a widget that the level has not added does nothing.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "shared/mod_common.h"

inline constexpr char InterfaceWidget_FrameSubroom[] = "InterfaceWidget_FrameSubroom";
inline constexpr char InterfaceWidget_Inventory[] = "InterfaceWidget_Inventory";
inline constexpr char InterfaceWidget_BlackBarText[] = "InterfaceWidget_BlackBarText";
inline constexpr char InterfaceWidget_Lock[] = "InterfaceWidget_Lock";
// Holds what is drawn above every widget, such as items that fly.
inline constexpr char InterfaceWidget_Top_Name[] = "int_top";

// State and logic of a widget; its class and its node have the same name.
class Widget : public Module {
 public:
  using Module::Module;
  virtual void Init(double layer) = 0;
  virtual void Hide() {}
  virtual void SkipClick() { Hide(); }  // the back key, while it is the topmost modal widget
};

// How a widget looks and moves: the module and node "int_<name>_impl".
class Look : public Module {
 public:
  using Module::Module;
  virtual void Init() {}
  virtual void WideScreenUpdate() {}

  int DIRECTION = 0;    // -1, 1: keeps to the left or right edge of the screen
  double POSITION = 0;  // x of its node on a screen 1024 units wide
};

// A stretchable frame: the size wanted, and what its pieces need at least.
struct FrameGrid {
  double grid_w, grid_h, corner_w, corner_h, mid_w, mid_h;
};

// How a look lets its frame grow with the content; 0: no such rule.
struct GridRule {
  double fixed = 0, border = 0, min = 0, max = 0;
  double SizeFor(double content) const;
};

class interface : public Module {
 public:
  using Module::Module;

  void Init();

  // --- Widgets. Without a layer, the k-th widget added since the start gets layer k.
  void WidgetAdd(const std::string& widget, std::optional<double> layer = {});
  void CustomWidgetAdd(const std::string& widget, const std::string& object, double layer = 0);
  void WidgetSetInput(const std::string& widget, bool flag);
  void WidgetSetVisible(const std::string& widget, bool visible, bool fade = false, double time = 0.6);
  Look* LoadImplementation(const std::string& name);
  void WideScreenUpdate(const std::string& name);
  void FrameGridSet(const std::string& name, FrameGrid frame);

  // Off: nothing takes input but the pause overlay.
  void InterfaceSetInput(bool flag);

  // --- The modal widgets on screen, for the back key, which closes the one on top.
  void AddIntToList(const std::string& name);
  void RemoveIntFromList(const std::string& name);
  std::string GetIntShown() const { return modal_.empty() ? "" : modal_.back(); }
  std::string HideInt();

  // --- The inventory bar. `object` flies into the bar; `resource` is the picture it turns into.
  void InventoryItemAdd(const std::string& item, const std::string& object = "",
                        const std::string& resource = "", Action ending = {});
  void InventoryItemRemove(const std::string& item);
  void InventoryShowObject(const std::string& item);
  void InventoryOpen();  // and keeps it open
  void InventoryClose();
  void InventoryAutoHideSet(bool autohide, bool force = false);
  bool InventoryAutoHideGet();
  void InventoryAutoHideLoad() { InventoryAutoHideSet(zt_global.inventory_autohide, true); }

  // --- Remarks, zone frames and input blockers
  void BBTShow(const std::string& text);
  void BBTHide();
  void ShowFrameSubroom(const std::string& zone, const ZoneOpening& opening);
  void HideFrameSubroom(const std::string& zone);
  void LockAdd() { CustomWidgetAdd(InterfaceWidget_Lock, "int_lock", 1490); }
  void LockShow(bool flag);
  void CustomLockShow(const std::string& name, bool flag);

  // --- The glow of a control under the pointer: "spr_<control>_focus" unless it is named.
  void ButtonMouseEnterAnim(const std::string& sender, std::string focus = "");
  void ButtonMouseLeaveAnim(const std::string& sender, std::string focus = "");

 private:
  std::string ObjectOf(const std::string& widget) const;

  std::map<std::string, std::string> widgets_;  // id -> object name
  int count_ = 0;
  std::vector<std::string> modal_;
  std::vector<std::string> looks_;
  Messages::Subscription textures_;
};
