/*
 * Keeps the carried items in one ordered list and shows a window of it, slots_ wide from left_. A
 * new item takes over its scene object's handlers, gets a slot and may fly in; every change of
 * list or window ends in MoveObjects, which derives the places anew. A dragged item is in out_
 * until it is used up or flies back, and flying_ holds what is on its way. With autohide on, these
 * two sets, open_for_ and is_held_ decide whether the bar may shut. AskToHide looks at them after
 * a short delay, so whoever ends such a reason has to call it.
 */
#include "interface/int_inventory.h"

#include <algorithm>

#include "interface/int_lock.h"
#include "interface/timing.h"
#include "shared/audio.h"
#include "shared/cursors.h"
#include "shared/names.h"
#include "shared/profile.h"

namespace {

constexpr char bar[] = "int_inventory_impl";
constexpr char still_open_timer[] = "int_inventory_timer_active_portable";
constexpr char hide_timer[] = "tmr_int_inventory_hide";
constexpr double longest_open = 10.4, hide_delay = 0.1;  // the first includes the opening
// The gap between the starts of things that came at the same moment.
constexpr double flight_time = 0.8;

std::string HolderOf(const std::string& item) { return "itm_int_inventory_" + GetObjectName(item); }

// The piece number lets several pieces of one item fly at once and be cancelled one by one.
std::string FlightOf(const std::string& item, int piece) {
  return "fly_int_inventory_" + GetObjectName(item) + "_" + std::to_string(piece);
}

}  // namespace

void int_inventory::Init() {
  for (const std::string arrow : {"left", "right"})
    Get<Interface>().MakeButton({"obj_int_inventory_btn_" + arrow, [=, this] {
                                   ArrowClick(arrow);
                                   Get<Audio>().PlayAudio("sfx", "audio/aud_inv_next_stuff");
                                 }});
  for (const char* handle : {"spr_int_inventory_header", "spr_int_inventory"})
    scene[handle].event_mdown = [this] { Press(); };
  const double most = int_inventory_impl::MOST_SLOTS;
  // Stays within 1 to 7 whatever the configuration says, and a fraction is cut off: 5.9 gives 5
  // slots.
  slots_ = int(std::clamp(platform.config.Number("inventory.slots", most), 1.0, most));
  const Size wells = scene.DrawSize("spr_int_inventory_wells");
  // Cuts the picture from the right, to as many wells as there are slots: with 5 of 7 the left 5/7
  // of the width remains.
  scene["spr_int_inventory_wells"].crop = {-wells.w / 2, -wells.h / 2, wells.w * slots_ / most, wells.h};
  for (const char* timer : {still_open_timer, hide_timer}) {
    scene.Create(Kind::timer, timer);
    scene.Attach(timer, name);
  }
  MoveObjects();
}

int int_inventory::IndexOf(const std::string& item) const {
  const auto found = std::ranges::find(items_, item, &Item::name);
  return found == items_.end() ? -1 : int(found - items_.begin());
}

// Translates a list index into a place in the window. With left_ 2 and 5 slots, index 1 gives -1,
// index 4 gives 2, and index 7 gives MOST_SLOTS rather than 5, so that a narrow bar also sends its
// hidden items past the far end.
int int_inventory::PlaceOf(int index) const {
  if (index < left_) return -1;
  return index - left_ < slots_ ? index - left_ : int_inventory_impl::MOST_SLOTS;
}

// Only the first piece matters: later ones fly to a slot that is already filled.
bool int_inventory::HasArrived(const Item& item) const { return !flying_.contains(FlightOf(item.name, 1)); }

// --- Items come and go

void int_inventory::InventoryItemAdd(const std::string& name, const std::string& object,
                                     const std::string& resource, Action ending, Action leaving) {
  // Without the bar the object just goes, and neither callback is called.
  if (!IsAdded()) return scene.Delete(object);
  if (!scene.Exists(name)) return LogTrace("There is no item " + name);
  // While loading, or without an object, the item stands in its slot at once, and `leaving` isn't
  // called, as it belongs to a flight.
  const bool flies = scene.Exists(object) && !platform.IsLoading();
  if (!flies) scene.Delete(object);

  int index = IndexOf(name);
  if (index >= 0) {
    ++items_[index].count;
  } else {
    index = int(items_.size());
    items_.push_back({.name = name});
    BindItem(items_.back());
  }
  // Comes before MakeSlot, which takes the new slot's position from the window.
  BringIntoWindow(index);
  if (items_[index].count == 1) MakeSlot(items_[index]);
  // The flight takes `ending` with it and leaves null behind, so the call at the bottom happens
  // only when nothing flies.
  if (flies) FlyIn(items_[index], object, resource, std::move(leaving), std::exchange(ending, nullptr));
  // The player's own opening ends here, so an autohiding bar can shut after the landing. One
  // opened for content stays.
  if (open_for_ == For::player) open_for_ = For::nobody;
  // Has to follow FlyIn: with autohide on and nobody at the bar, Open does nothing unless flying_
  // has an entry.
  Open();
  MoveObjects();
  if (ending) ending();
}

// Puts the bar's handlers in front of the object's own, which are kept in the item until
// InventoryItemRemove gives them back. The new ones hold the name, not an index or a reference,
// because items_ shifts and reallocates.
void int_inventory::BindItem(Item& item) {
  const std::string name = item.name;
  const auto zoom = [this, name](bool focused, Handler Item::* own) {
    return [=, this] {
      look_.ItemZoomAnim(GetObjectName(name), focused);
      // Calls a copy, since the handler may remove the item and with it the stored original.
      if (const int index = IndexOf(name); index >= 0) Handler(items_[index].*own)({name});
    };
  };
  Object& object = scene[name];
  item.own_dragstart = std::exchange(object.event_dragstart, [this, name] { StartDrag(name); });
  item.own_drop = std::exchange(object.event_drop, [this](const Event& drop) { StopDrag(drop); });
  item.own_enter = std::exchange(object.event_menter, zoom(true, &Item::own_enter));
  item.own_leave = std::exchange(object.event_mleave, zoom(false, &Item::own_leave));
  object.drag = true;
  LetCling(name);
}

// A press opens what has more in it.
void int_inventory::LetCling(const std::string& item) { scene[item].clings = !scene[item].event_mup; }

// Nests three objects so that their animations don't disturb each other: the slot moves with the
// window, the middle one grows when the first piece arrives, and the holder takes the zoom and the
// drag.
void int_inventory::MakeSlot(Item& item) {
  const std::string name = GetObjectName(item.name), holder = HolderOf(item.name);
  const std::string slot = "hub_int_inventory_" + name, appear = "sub_int_inventory_" + name;
  item.place = PlaceOf(IndexOf(item.name));
  const Point place = int_inventory_impl::SlotPosition(item.place);
  Object& hub_object = scene.Create(Kind::plain, slot);
  hub_object.pos_x = place.x;
  hub_object.pos_y = place.y;
  scene.Attach(slot, "obj_int_inventory");
  scene.Create(Kind::plain, appear);
  scene.Attach(appear, slot);
  Object& holder_object = scene.Create(Kind::plain, holder);
  holder_object.pos_z = 13;
  holder_object.scale_x = holder_object.scale_y = int_inventory_impl::ITEM_SCALE;
  scene.Attach(holder, appear);
  scene.Attach(item.name, holder);
  Object& object = scene[item.name];
  object.pos_x = object.pos_y = 0;
  object.SetThere(true);
}

void int_inventory::FlyIn(const Item& item, const std::string& object, const std::string& res, Action leaving,
                          Action add_end) {
  const std::string name = GetObjectName(item.name), flight = FlightOf(item.name, item.count);
  // Must be read before the object is attached to the carrier, which starts from this point.
  const Point from = scene.FieldPosition(object);
  Object& carrier = scene.Create(Kind::plain, flight);
  carrier.input = false;
  carrier.pos_x = from.x;
  carrier.pos_y = from.y;
  scene.Attach(flight, InterfaceWidget_Top_Name);
  scene.Attach(object, flight);
  scene.StopAnimation(object, pos_xy);  // it may still be on its way to where it was taken
  scene[object].pos_x = scene[object].pos_y = 0;
  // Entered even if the flight has to wait its turn, so the bar stays open for it and RemoveItem's
  // cancelling can reach it.
  flying_.insert(flight);
  const bool first_piece = item.count == 1;
  // The first piece lands in a slot that looks empty. For later ones the item stays visible.
  if (first_piece)
    scene["sub_int_inventory_" + name].scale_x = scene["sub_int_inventory_" + name].scale_y = 0;
  const auto fly = [=, this] {
    if (!flying_.contains(flight)) return;  // used up meanwhile
    if (leaving) leaving();
    look_.ItemFlyAnim(flight, name, first_piece, res, [this, flight, add_end] {
      CancelFlight(flight);
      ShowEmptySlots();
      AskToHide();
      if (add_end) add_end();
    });
  };
  if (!leaving) return fly();
  const double now = platform.GameTime();
  // Counts the things told of at one moment: three of them get 0, 1 and 2 and start after 0, 0.8
  // and 1.6 seconds. The waiting function owns the lock, which thus lasts as long as it does.
  before_it_ = std::exchange(came_at_, now) == now ? before_it_ + 1 : 0;
  if (before_it_ == 0) return fly();
  Get<Timing>().DelayFunc(before_it_ * flight_time, [fly, lock = Get<int_lock>().Hold()] { fly(); });
}

void int_inventory::InventoryItemRemove(const std::string& name) {
  const int index = IndexOf(name);
  if (index < 0) return;
  // Moved out before the erase, because the object's own handlers and the piece count are needed
  // below.
  const Item item = std::move(items_[index]);
  items_.erase(items_.begin() + index);
  // Keeps the window full. With 7 items, 5 slots and left_ 2, removing index 3 makes left_ 1, so
  // an earlier item fills the gap; removing one before the window only keeps the same items in
  // sight.
  if (index < left_ || (left_ > 0 && index < left_ + slots_)) --left_;
  if (out_.erase(name)) {
    InventoryClose();
    if (platform.input().Dragged() == name) platform.input().EndDrag();
    Get<Cursors>().ShowAgain();
  }

  Object& object = scene[name];
  object.event_dragstart = item.own_dragstart;
  object.event_drop = item.own_drop;
  object.event_menter = item.own_enter;
  object.event_mleave = item.own_leave;
  scene.Detach(name);  // it may come back later
  CancelFlight(HolderOf(name));
  // Covers flights under way and those still waiting, which find their name gone from flying_ and
  // don't start.
  for (int piece = 1; piece <= item.count; ++piece) CancelFlight(FlightOf(name, piece));
  scene.Delete("hub_int_inventory_" + GetObjectName(name));
  MoveObjects();
  AskToHide();
}

// Serves both the carriers of arriving pieces and the holder of an item that flies back.
void int_inventory::CancelFlight(const std::string& object) {
  platform.flights().Stop(object);
  scene.Delete(object);
  flying_.erase(object);
}

// --- The window of visible slots

void int_inventory::BringIntoWindow(int index) {
  // Scrolls no further than needed: with 5 slots and left_ 0, index 7 gives 7 - 5 + 1 = 3, which
  // shows 3 to 7.
  if (index < left_)
    left_ = index;
  else if (index >= left_ + slots_)
    left_ = index - slots_ + 1;
}

void int_inventory::InventoryShowObject(const std::string& item) {
  const int index = IndexOf(item);
  if (index < 0 || (index >= left_ && index < left_ + slots_)) return;
  BringIntoWindow(index);
  MoveObjects();
}

void int_inventory::ArrowClick(const std::string& arrow) {
  if (is_moving_) return;
  if (arrow == "left" && left_ > 0)
    --left_;
  else if (arrow == "right" && left_ + slots_ < int(items_.size()))
    ++left_;
  else
    return;
  MoveObjects();
}

void int_inventory::MoveObjects() {
  using Move = int_inventory_impl::Move;
  // With no items there is no animation whose end could clear the flag, and the arrows would stay
  // blocked.
  is_moving_ = !items_.empty();
  for (int i = 0; i < int(items_.size()); ++i) {
    // Compares the place of the last move with the new one. Scrolling 7 slots right by one takes
    // index 0 from 0 to -1, so it leaves, and index 7 from 7 to 6, so it enters.
    const int from = std::exchange(items_[i].place, PlaceOf(i)), to = items_[i].place;
    const auto visible = [](int place) { return place >= 0 && place < int_inventory_impl::MOST_SLOTS; };
    const Move move = visible(from) && !visible(to)   ? Move::leaves
                      : !visible(from) && visible(to) ? Move::enters
                                                      : Move::within;
    look_.ItemMoveAnim(GetObjectName(items_[i].name), move, int_inventory_impl::SlotPosition(to),
                       [this] { is_moving_ = false; });
  }
  const auto offer = [this](const std::string& arrow, bool on) {
    scene["obj_int_inventory_btn_" + arrow].input = on;
    scene["spr_int_inventory_btn_" + arrow + "_na"].visible = !on;
  };
  offer("left", left_ > 0);
  offer("right", left_ + slots_ < int(items_.size()));
  ShowEmptySlots();
}

// A slot counts as empty while the first piece for it is still flying. Those beyond slots_ show no
// empty picture at all.
void int_inventory::ShowEmptySlots() {
  for (int slot = 0; slot < int_inventory_impl::MOST_SLOTS; ++slot) {
    const int index = left_ + slot;
    const bool filled = index < int(items_.size()) && HasArrived(items_[index]);
    scene["spr_int_inventory_slot" + std::to_string(slot + 1)].visible = slot < slots_ && !filled;
  }
}

// --- Dragging an item onto the scene

void int_inventory::StartDrag(const std::string& name) {
  // An item on its way back can't be taken up until it has landed.
  if (flying_.contains(HolderOf(name))) return;
  Get<Cursors>().SetCursor(CURSOR_NULL);
  out_.insert(name);
  look_.ItemDragAnim(GetObjectName(name));
  Handler(items_[IndexOf(name)].own_dragstart)({name});
}

void int_inventory::StopDrag(const Event& drop) {
  const std::string name = drop.sender, holder = HolderOf(name);
  if (!out_.contains(name)) return;
  Get<Cursors>().ShowAgain();
  platform.flights().Stop(holder);
  // A hasty drop counts where the pointer is, though the item has not come that far.
  const Point pointer = platform.input().Position();
  scene[holder].pos_x = pointer.x;
  scene[holder].pos_y = pointer.y;
  // A drag that ended in another way than by the player's hand uses nothing.
  if (!drop.is_by_hand) return FlyBack(name);
  scene[name].clings = false;  // who presses again where it waits leaves it there
  const bool is_busy = kept_ == name && Get<int_lock>().IsLocked();  // with what it was used on last
  // The lock may delay this, so Use checks again whether the item is still out.
  Get<int_lock>().DoAfterwards([=, this] { Use(drop, is_busy); });
}

void int_inventory::Use(const Event& drop, bool is_kept) {
  const std::string& name = drop.sender;
  if (!out_.contains(name) || platform.input().Dragged() == name) return;  // taken away or up again meanwhile
  LetCling(name);
  // Set before the item's own drop handler runs, which can then call ObjectDoNotDrop to keep the
  // item at the pointer.
  kept_ = is_kept ? name : "";
  // This reaches the place that is shown, which may use the item up. What also waits there doesn't lie there.
  for (const std::string& waiting : out_) scene[waiting].input = false;
  if (!Get<Interface>().IsPlaceHidden()) Handler(items_[IndexOf(name)].own_drop)(drop);
  for (const std::string& waiting : out_) scene[waiting].input = true;
  if (!out_.contains(name)) return;
  kept_ == name ? platform.input().StartDrag(name) : FlyBack(name);
}

void int_inventory::GiveBack() {
  // Goes through a copy, because FlyBack erases from out_.
  for (const std::string& waiting : std::set(out_))
    if (platform.input().Dragged() != waiting) FlyBack(waiting);
}

// Passes the item from out_ to flying_, so that the bar has a reason to stay open until it lands.
// Input is off during the flight.
void int_inventory::FlyBack(const std::string& name) {
  const std::string holder = HolderOf(name);
  out_.erase(name);
  LetCling(name);
  scene[name].input = false;
  flying_.insert(holder);
  look_.ItemDropAnim(GetObjectName(name), [this, name, holder] {
    flying_.erase(holder);
    scene[name].input = true;
    InventoryClose();
  });
}

// --- Opening and shutting

// A second press in haste must not undo the first, so an opening bar ignores it.
void int_inventory::Press() {
  if (is_opened_) {
    if (look_.IsUp()) InventoryClose();
    return;
  }
  open_for_ = For::player;
  Open();
}

void int_inventory::InventoryOpen() {
  open_for_ = For::content;
  Open();
  // Must come after Open, which arms this timer: what is opened for content has no time limit.
  scene.Stop(still_open_timer);
}

void int_inventory::Open() {
  if (is_opened_ || (zt_global.inventory_autohide && flying_.empty() && open_for_ == For::nobody)) return;
  is_opened_ = true;
  look_.ShowAnim();
  ShutLater();
}

void int_inventory::ShutLater() {
  scene.Arm(still_open_timer, longest_open, [this] { InventoryClose(); });
}

// Only gives up the claim on the bar; a flight, a drag or a hold still keeps it open.
void int_inventory::InventoryClose() {
  open_for_ = For::nobody;
  AskToHide();
}

void int_inventory::InventoryRelease() {
  if (open_for_ != For::content) return;
  open_for_ = For::player;
  ShutLater();
}

void int_inventory::InventoryHold(bool is_held) {
  // Set first, because the close below asks to hide, and that looks at this flag.
  is_held_ = is_held;
  is_held ? InventoryOpen() : InventoryClose();
}

// The reasons are checked when the timer fires, not now, so a flight or drag that begins within
// the 0.1 seconds still keeps the bar open.
void int_inventory::AskToHide() {
  scene.Arm(hide_timer, hide_delay, [this] {
    const bool is_used = open_for_ != For::nobody || !flying_.empty() || !out_.empty() || is_held_;
    if (!is_opened_ || !zt_global.inventory_autohide || is_used) return;
    is_opened_ = false;
    look_.HideAnim();
  });
}

void int_inventory::InventoryAutoHideLoad() {
  if (zt_global.inventory_autohide) return;
  is_opened_ = true;
  look_.ForceShow();
}

void int_inventory::InventoryReplace(bool is_replaced) {
  Get<Interface>().WidgetSetInput(bar, !is_replaced);
  Get<Interface>().WidgetSetVisible(bar, !is_replaced, true);
}

template struct Registered<int_inventory, "int_inventory">;
