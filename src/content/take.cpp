/*
 * Gives the player an item when its sprite is pressed. Make prepares the picture, the title and
 * the outcome that hands the item over; Do plays the taking live and reports the event through
 * playback. UseItem answers only when a part is dropped on an item that still lacks it. The names
 * of sprite and clip are put together from zone and item, so the drawn objects must follow them.
 */
#include "content/take.h"

#include "content/check.h"
#include "content/composite_item.h"
#include "rules/items.h"
#include "rules/notes.h"
#include "rules/remarks.h"

namespace {

class TakeFact : public Fact {
 public:
  TakeFact(StoryPlace& place, const TakeRecord& record)
      : Fact(place, "get_" + record.item), record_(record) {}

  void Make() override {
    const std::string item = record_.item, zone = record_.zone;
    const std::string sprite = Sprite();
    const Name given_item = record_.gives.IsEmpty() ? record_.item : record_.gives;
    // A piece of something else isn't made as an item here; it is only given as a part of the
    // whole.
    if (record_.piece_of.IsEmpty()) place.Get<Items>().ItemMake(given_item);
    const std::string picture = "inv_" + given_item;
    place.props.Need(Kind::sprite, sprite, "card", picture);
    // The last piece bears the name of the whole, and is only one of its pieces.
    const bool is_last_piece = std::string(record_.piece_of) == item;
    // For item "star44" with piece_of "star44" and no `gives`, the title is "inv_star44_piece",
    // while the picture stays "inv_star44".
    const std::string title = picture + (is_last_piece ? "_piece" : "");
    place.props.NeedText(title);
    place.props.Press(sprite, CURSOR_GET, [this] { Do(); }, title);
    place.props.NeedSteps(record_.then, event);
    place.Get<Check>().MayHave(WhatHeldIt());
    for (const Name& other : record_.also) place.props.NeedSteps({Take(other)}, event);

    Outcome outcome{.event = event,
                    .zone = zone,
                    .after = record_.after,
                    .waiting = {sprite},
                    .waits_in_sight = record_.in_sight,
                    .zone_after = record_.zone_after,
                    .room_after = record_.room_after,
                    .hint = {.type = "get", .get_obj = sprite}};
    Change given = GiveFrom(sprite, given_item, record_.piece_of);
    given.title = title;
    // The gift goes before the record's own changes, and the note it lay on is deleted after them.
    outcome.zone_after.insert(outcome.zone_after.begin(), given);
    if (!record_.on_note.IsEmpty()) {
      outcome.hint.get_obj = Note();
      outcome.zone_after.push_back(Delete.To({Note()}));
    }
    if (const std::string small = zone.empty() ? "" : place.props.NeedInView(sprite);
        place.scene.Exists(small))
      outcome.room_after.push_back(Delete.To({small}));
    place.outcomes.Add(outcome);
  }

  // Nothing waits for the clip that lets go: its end calls an empty action, and the event is
  // reported right after it starts. Items in `also` go through StoryPlace::Do, which skips those
  // already taken.
  void Do() override {
    place.scene.Delete(Sprite() + "_held");
    if (place.playback.Acts(WhatHeldIt())) place.playback.PlayClip(WhatHeldIt(), "", [] {});
    place.playback.Happened(event, record_.then);
    if (place.Get<Notes>().GetOpenedNoteName() == Note()) place.Get<Notes>().Close();
    for (const std::string other : record_.also) place.Do("get_" + other);
  }

  // It lacks that, but nothing is put together where it lies.
  bool UseItem(const std::string& item) override {
    const auto* composite = place.hub.Find<CompositeItem>("inv_" + record_.item);
    // False leaves the item to the facts after this one; true, further down, ends the round in
    // StoryPlace::UseItem.
    if (!composite || !composite->Lacks(item) || place.Get<Items>().DroppedOn(item) != Sprite()) return false;
    place.Get<Remarks>().ShowBbt("bbt_take_out_first");
    return true;
  }

 private:
  std::string Sprite() const { return "spr_" + place.Where(record_.zone) + "_" + record_.item; }
  // A clip that lets go: the nail drops, the string snaps.
  std::string WhatHeldIt() const { return "anm_" + place.Where(record_.zone) + "_" + event; }
  std::string Note() const { return "spr_" + record_.on_note; }

  const TakeRecord record_;
};

}  // namespace

void StoryRoom::take(const TakeRecord& record) { Add<TakeFact>(record); }
