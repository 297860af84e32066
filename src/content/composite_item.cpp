#include "content/composite_item.h"

#include <algorithm>

#include "content/check.h"
#include "interface/int_inventory.h"
#include "interface/int_lock.h"
#include "interface/timing.h"
#include "rules/composite_items.h"
#include "rules/items.h"
#include "rules/progress.h"
#include "rules/rooms.h"
#include "shared/bus.h"
#include "shared/game_modes.h"
#include "shared/names.h"
#include "shared/profile.h"

void CompositeItem::MakeView() {
  props.Need(Kind::sprite, View(), "zone", name);
  Get<Rooms>().Define(View());
  props.Press(View(), CURSOR_DEFAULT, [this] { TellWhatIsMissing(); });
  Get<Items>().ItemMake(Own());
  // Not when it is pressed: it may be about to be tried somewhere, or wait there until the lock is off.
  scene[name].event_mup = [this] {
    if (!Get<int_lock>().IsLocked()) Get<CompositeItems>().ShowDeployInv(name);
  };

  const auto mark = [this](const std::string& sprite, const std::string& parent, const char* picture) {
    Object& made = scene.Create(Kind::sprite, sprite);
    made.res = std::string("assets/levels/common/common_res/") + picture;
    made.pos_z = 100;
    scene.Attach(sprite, parent);
    Get<Check>().MayHave(sprite);
    return &made;
  };
  Object& plus = *mark(name + "_plus", name, "plus_noact");
  plus.pos_x = plus.pos_y = 28;
  plus.draw_width = plus.draw_height = 32;
  Object& glow = *mark(name + "_plus_add", name + "_plus", "plus_add");
  glow.draw_width = glow.draw_height = 48;
  glow.pos_z = -1;  // behind it
}

void CompositeItem::Complete() {
  Get<Check>().Uses(Own(), name);
  props.NeedSteps(record_.first_look);
}

bool CompositeItem::IsShown() const { return Get<CompositeItems>().GetOpen() == this; }

void CompositeItem::Locate(Hint& hint, const std::string&) const {
  hint.room = "int_deploy_inv";
  hint.zz = View();
  hint.zz_gate = name;
}

std::vector<ProgressRow> CompositeItem::Rows() const {
  std::vector<ProgressRow> rows;
  for (const ProgressRow& row : game.progress_names_room)
    if (row.place == name) rows.push_back(row);
  return rows;
}

void CompositeItem::Load() {
  StoryRoom::Load();
  for (const ProgressRow& row : Rows()) {
    AddSubscriber(row.event, [this] { ShowState(); });
    for (const std::string& parent : row.parents) AddSubscriber(parent, [this] { ShowState(); });
  }
  AddSubscriber("update_game_mode", [this] { ShowState(); });
  // A saved game first brings the item back into the bar.
  AddSubscriber(name, [this] { ShowState(); });
  Get<Bus>().AddSubscribersToQueue(name);
  // Who left the game before it was closed has it, too. It comes from where the whole thing lies.
  Get<Timing>().DelayFunc(1, [this] {
    if (IsShown()) return;  // it is handed out when it is closed
    const Point slot = scene.FieldPosition(name);
    scene[View()].pos_x = slot.x;
    scene[View()].pos_y = slot.y;
    HandOut();
  });
}

// In the bar: what has been used on it, and whether something can be done. When all is done, it is gone.
void CompositeItem::ShowState() {
  const std::vector<ProgressRow> rows = Rows();
  const std::string becomes = Becomes();
  const bool is_whole = !becomes.empty() && Get<Progress>().IsParentEventsDone("get_" + becomes);
  bool is_finished = !rows.empty(), is_waiting = false;
  for (const ProgressRow& row : rows) {
    const bool done = Get<Progress>().IsEventDone(row.event);
    const std::string part = GetObjectName(row.event);
    if (is_whole)
      scene.Delete(LaidOn(part));
    else if (done)
      Wear(part);
    is_finished = is_finished && done;
    is_waiting = is_waiting || (!done && Get<Progress>().IsParentEventsDone(row.event));
  }
  if (is_whole) {
    scene[name].title = "inv_" + becomes;
    scene[name].res = scene.pictures[scene[name].title];
  }
  Object& plus = scene[name + "_plus"];
  plus.res = std::string("assets/levels/common/common_res/") + (is_waiting ? "plus" : "plus_noact");
  plus.visible = Get<GameModes>().Has(&CustomGameMode::plus_inv);
  scene[name + "_plus_add"].visible = is_waiting;
  if (!is_finished) return;
  Get<int_inventory>().InventoryItemRemove(name);
  if (!IsShown() || record_.stays) return;
  Get<Interface>().PlaceComesByItself();
  Get<CompositeItems>().HideDeployInv();
}

std::string CompositeItem::LaidOn(const std::string& part) const { return "spr_" + name + "_" + part; }

std::string CompositeItem::Becomes() const {
  if (record_.by_hand || record_.holds) return "";
  for (const ProgressRow& row : Rows())
    if (GetObjectPrefix(row.event) == "get") return GetObjectName(row.event);
  return "";
}

void CompositeItem::Wear(const std::string& part) {
  const std::string changed = name + "_" + part;
  if (const auto picture = scene.pictures.find(changed); picture != scene.pictures.end()) {
    scene[name].res = picture->second;
    if (platform.strings.Has(changed)) scene[name].title = changed;
  }
  const std::string laid_on = LaidOn(part);
  if (!scene.pictures.contains(laid_on) || scene.Exists(laid_on)) return;
  Object& worn = scene.Create(Kind::sprite, laid_on);
  worn.draw_width = worn.draw_height = scene[name].draw_width;
  scene.Attach(laid_on, name);
}

void CompositeItem::Open() {
  const std::string part = std::exchange(part_, "");
  const bool is_first_look = LookAt(name) && !record_.first_look.empty();
  if (!part.empty())
    CallFor(part);  // who brings a part needs no word on what is missing
  else if (is_first_look)
    LookFirst();
  GoOn();
}

// What is told only once isn't replaced by the next press.
void CompositeItem::LookFirst() {
  Steps steps = record_.first_look;
  steps.push_back(Wait(1));
  playback.Run(steps, {});
}

// It opens for what belongs there, and that goes to its place.
bool CompositeItem::TakePart(const std::string& item) {
  if (!Lacks(item)) return false;
  if (IsShown()) return CallFor(item);
  part_ = item;
  Get<CompositeItems>().OpenFor(name);
  return true;
}

bool CompositeItem::Lacks(const std::string& item) const {
  const Hints& hints = Get<Hints>();
  return std::ranges::any_of(Rows(), [&](const ProgressRow& row) {
    const auto step = hints.hint.find(row.event);
    return step != hints.hint.end() && step->second.inv_obj == "inv_" + item &&
           !Get<Progress>().IsEventDone(row.event);
  });
}

void CompositeItem::PlayAmbience() {
  if (StoryPlace* around = dynamic_cast<StoryPlace*>(Get<Rooms>().GetPlace())) around->PlayAmbience();
}

void CompositeItem::PreClose() {
  StoryRoom::PreClose();
  HandOut();
}

void CompositeItem::HandOut() {
  if (record_.by_hand) return;
  for (const ProgressRow& row : Rows())
    if (GetObjectPrefix(row.event) == "get" && Get<Progress>().IsParentEventsDone(row.event)) Do(row.event);
}
