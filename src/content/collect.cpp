/*
 * Makes a collectible that can be picked up once. Make registers its sprite, the press and an
 * outcome that deletes it; Do leaves the finding itself to Finds, which gets the event and the
 * sprite.
 */
#include "content/collect.h"

#include "content/story_room.h"
#include "rules/collection.h"
#include "rules/finds.h"

namespace {

class CollectFact : public Fact {
 public:
  // A piece number above 0 makes it a piece, and then `thing` is not used; the event and the
  // sprite's ending are chosen by the same test, so they agree.
  CollectFact(StoryPlace& place, const CollectRecord& record)
      : Fact(place,
             record.piece > 0 ? Collection::PieceEvent(record.piece) : Collection::ThingEvent(record.thing)),
        record_(record),
        sprite_("spr_" + place.Where(record.zone) + (record.piece > 0 ? "_collect2" : "_collect")) {}

  void Make() override {
    place.props.Need(Kind::sprite, sprite_, "card");
    place.props.Press(sprite_, CURSOR_GET, [this] { Do(); });
    Outcome outcome{.event = event,
                    .zone = record_.zone,
                    .after = record_.after,
                    .waiting = {sprite_},
                    .waits_in_sight = record_.in_sight};
    outcome.Here().push_back(Delete.To({sprite_}));
    // In a zone the thing may also have a small picture in the room's view, which has to go with
    // it; not every one has, hence the test.
    if (!record_.zone.IsEmpty())
      if (const std::string small = place.props.NeedInView(sprite_); place.scene.Exists(small))
        outcome.room_after.push_back(Delete.To({small}));
    place.outcomes.Add(outcome);
  }

  void Do() override { place.Get<Finds>().Find(event, sprite_); }

 private:
  const CollectRecord record_;
  const std::string sprite_;
};

}  // namespace

void StoryRoom::collect(const CollectRecord& record) { Add<CollectFact>(record); }
