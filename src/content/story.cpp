/*
 * Runs a record's steps by themselves once it is due: Make states names and outcome while the
 * place is built, and GoOn later starts `plays` and hands `then` on with the event.
 */
#include "content/story.h"

#include "content/story_room.h"

namespace {

class StoryFact : public Fact {
 public:
  StoryFact(StoryPlace& place, const StoryRecord& record) : Fact(place, record.event), record_(record) {}

  void Make() override {
    place.props.NeedSteps(record_.plays);
    place.props.NeedSteps(record_.then, event);
    Outcome outcome{.event = event,
                    .zone = record_.zone,
                    .after = record_.after,
                    .zone_after = record_.zone_after,
                    .room_after = record_.room_after,
                    .hint = {.type = "click"}};
    outcome.AddLeftBy(record_.plays);
    place.outcomes.Add(outcome);
  }

  const Steps* Due(const std::string& with) const override {
    return IsDue(record_.zone, with) ? &record_.plays : nullptr;
  }

  // True ends the round in StoryPlace::GoOn, so one call starts at most one fact; false lets the
  // next fact be asked.
  bool GoOn() override {
    if (!IsDue(record_.zone)) return false;
    place.playback.PlayThen(record_.plays, event, record_.then);
    return true;
  }

 private:
  const StoryRecord record_;
};

}  // namespace

void StoryRoom::story(const StoryRecord& record) { Add<StoryFact>(record); }
