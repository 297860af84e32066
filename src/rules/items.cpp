#include "rules/items.h"

#include <cmath>

#include "interface/int_inventory.h"
#include "interface/int_lock.h"
#include "interface/int_popup.h"
#include "rules/composite_items.h"
#include "rules/notes.h"
#include "rules/progress.h"
#include "rules/remarks.h"
#include "rules/rooms.h"
#include "shared/audio.h"
#include "shared/names.h"
#include "shared/place.h"

namespace {

constexpr double item_size = 84;
constexpr double missing = 0.22;  // a piece that is still to be found

std::string SlotOf(const std::string& item) { return "hub_int_inventory_" + item; }
std::string CounterOf(const std::string& item) { return "txt_inv_" + item + "_count"; }

}  // namespace

void Items::ItemMake(const std::string& item) {
  const std::string name = "inv_" + item;
  if (!scene.Exists(name)) {
    Object& made = scene.Create(Kind::sprite, name);
    made.look = "card";
    made.title = name;
    made.draw_width = made.draw_height = item_size;
    // One in pieces has no title, and one that was put together has that of what it has become.
    const auto text = [this, name] { return scene[name].title.empty() ? name : scene[name].title; };
    made.event_menter = [this, text] { Get<int_popup>().PopupShow(text()); };
    made.event_mleave = [this, text] {
      if (platform.input().IsLifted()) Get<int_popup>().PopupTell(text());
    };
  }
  const auto is_open = [this, name] { return Get<CompositeItems>().GetCurrentInv() == "deploy_" + name; };
  if (!scene[name].event_dragstart) {  // a magnifier has its own
    scene[name].event_dragstart = [this, item, is_open] {
      was_open_ = is_open() && !Get<int_lock>().IsLocked();
      taken_from_[item] = scene.FieldPosition(SlotOf(item));
      // Where it belongs may lie beneath what is read.
      if (!Get<Notes>().NoteIsClose()) Get<int_lock>().DoAfterwards([this] { Get<Notes>().Close(); });
    };
    scene[name].event_drag = [this, item] {
      if (!IsOverSlot(item)) taken_from_.erase(item);
    };
  }
  scene[name].event_drop = [this, item, name, is_open] {
    const bool is_back = IsOverSlot(item);
    if (hub.Find<Place>(name) && is_back) {
      // A press that slipped. It may have opened since then.
      if (was_open_ || !is_open()) Get<CompositeItems>().ShowDeployInv(name);
      return;
    }
    const std::string beneath = is_back ? "" : DroppedOn(item);
    if (GetObjectPrefix(beneath) == "inv") {
      // Either can be what the other is a part of.
      const auto takes = [this](const std::string& whole, const std::string& part) {
        Place* composite = hub.Find<Place>(whole);
        return composite && composite->TakePart(GetObjectName(part));
      };
      // Or they belong together, but not in the bar.
      const auto tells = [this](const std::string& whole, const std::string& part) {
        const std::string told = "bbt_" + whole + "_with_" + GetObjectName(part);
        if (!platform.strings.Has(told)) return false;
        Get<Remarks>().ShowBbt(told);
        return true;
      };
      if (!takes(beneath, name) && !takes(name, beneath) && !tells(beneath, name) && !tells(name, beneath))
        Get<Remarks>().WrongApply();
      return;
    }
    Place* place = Get<CompositeItems>().GetOpen();
    if (!place) place = Get<Rooms>().GetPlace();
    if (place && place->name != name) place->UseItem(item);
  };
}

std::string Items::DroppedOn(const std::string& item) const {
  const std::string dropped = "inv_" + item;
  return platform.input().ReachedBelow(dropped, scene.FieldPosition(dropped));
}

// Whoever presses in haste lets it go a little further on. Meanwhile the slot may have moved up, since the
// item before it was used. Once it has left that, it is brought to what lies there now.
bool Items::IsOverSlot(const std::string& item) const {
  const Point at = scene.FieldPosition("inv_" + item);
  const auto is_near = [at](Point slot) { return std::hypot(slot.x - at.x, slot.y - at.y) < item_size / 2; };
  const auto taken_from = taken_from_.find(item);
  return is_near(scene.FieldPosition(SlotOf(item))) ||
         (taken_from != taken_from_.end() && is_near(taken_from->second));
}

void Items::ItemAdd(const std::string& item, const std::string& flies, const std::string& title) {
  std::string picture;
  if (pieces_.contains(item)) {
    const Object& piece = scene[flies];
    const auto drawn = scene.pictures.find(piece.title);
    picture = piece.res.empty() && drawn != scene.pictures.end() ? drawn->second : piece.res;
    ShowPieces(item);
  }
  const Action tell = [this, title] {
    Get<Audio>().PlayAudio("sfx", "audio/aud_get_inv_sfx");
    if (Get<Notes>().NoteIsClose()) Get<int_popup>().PopupTell(title);  // else that is read, not covered
  };
  Get<int_inventory>().InventoryItemAdd("inv_" + item, flies, picture, {}, title.empty() ? Action() : tell);
}

void Items::PieceMake(const std::string& item, const std::string& piece, const std::string& event) {
  ItemMake(item);
  const size_t stem = item.find_last_not_of("0123456789") + 1, digits = (item.size() - stem) / 2;
  const std::string name = "inv_" + item, number = piece.substr(stem, piece.size() - digits - stem);
  const std::string picture = "spr_" + name + "_" + number;
  pieces_[item].push_back({event, picture});
  if (scene.pictures.contains(picture)) {
    Object& part = scene.Create(Kind::sprite, picture);
    part.draw_width = part.draw_height = item_size;
    part.alp = missing;
    scene.Attach(picture, name);
    Object& whole = scene[name];  // it is nothing but its pieces
    whole.res = whole.look = whole.title = "";
  }
  if (scene.Exists(CounterOf(item))) return;
  Object& counter = scene.Create(Kind::text, CounterOf(item));
  counter.text = "str_int_inventory_counter";
  counter.param = {"0", item.substr(item.size() - digits)};
  counter.res = "build/Caladea-Bold";  // small, and over a picture
  counter.fontsize = 22;
  counter.font = {1, 0.8549, 0.6941};
  counter.outline = 4;
  counter.pos_x = 32;  // in the corner of the slot, beside what the item shows
  counter.pos_y = 35;
  counter.pos_z = 100;
  scene.Attach(CounterOf(item), name);
}

void Items::ShowPieces(const std::string& item) {
  int held = 0;
  for (const Piece& piece : pieces_[item]) {
    if (!Get<Progress>().IsEventDone(piece.event)) continue;
    ++held;
    scene[piece.picture].alp = 1;
  }
  scene[CounterOf(item)].param[0] = std::to_string(held);
}
