/*
 * Ties a puzzle's record to the module that shows it, as one fact of a room. Make tells the checks
 * what the puzzle names, adds the outcome of its win and hands the story to the module. Later GoOn
 * starts the module when its zone is due, and Left stops it when that zone is left.
 */
#include "content/puzzle.h"

#include "content/check.h"
#include "content/puzzle_module.h"
#include "content/story_room.h"

namespace {

class PuzzleFact : public Fact {
 public:
  PuzzleFact(StoryPlace& place, const PuzzleRecord& record, PuzzleModule& puzzle)
      : Fact(place, "win_" + record.name), record_(record), puzzle_(puzzle) {}

  void Make() override {
    // These steps are given without the event, so an item taken among them isn't noted as taken
    // along with the win, unlike one in `then`.
    place.props.NeedSteps(record_.plays);
    place.props.NeedSteps(record_.then, event);
    // Without it the pieces could be moved before their time.
    place.Get<Check>().Names("the area of " + event, place.name, record_.area.IsEmpty());
    // This must be set before the next line, which builds the text's id from it.
    puzzle_.explained_as = place.Where(record_.zone);
    if (record_.has_buttons) place.props.NeedText("ifo_" + puzzle_.explained_as);  // how it is played
    Outcome outcome{.event = event,
                    .zone = record_.zone,
                    .after = record_.after,
                    .waiting = {record_.area},
                    .waits_in_sight = record_.in_sight,
                    .zone_after = record_.zone_after,
                    .room_after = record_.room_after,
                    .hint = {.type = record_.has_buttons ? "win" : "click", .clk_place = record_.area}};
    outcome.zone_after.push_back(Disable(record_.area));
    outcome.AddLeftBy(record_.plays);
    place.outcomes.Add(outcome);
    puzzle_.BelongTo(place, {.event = event,
                             .name = record_.name,
                             .has_buttons = record_.has_buttons,
                             .is_riddle = record_.is_riddle.value_or(record_.has_buttons),
                             .drag_mode = record_.drag_mode,
                             .plays = record_.plays,
                             .then = record_.then});
    // Init comes after BelongTo, since Event and Need read the story that BelongTo stores.
    puzzle_.Init();
  }

  bool GoOn() override {
    // GoOn may come again while the puzzle is open: Begin does nothing when it is already shown or
    // won.
    if (IsDue(record_.zone)) puzzle_.Begin();
    return false;
  }

  void Left(const std::string& zone) override {
    if (record_.zone == zone) puzzle_.Leave();
  }

  PuzzleModule* Puzzle() const override { return &puzzle_; }

 private:
  const PuzzleRecord record_;
  // Only referred to, so the module has to outlive this fact.
  PuzzleModule& puzzle_;
};

}  // namespace

void StoryRoom::puzzle(const PuzzleRecord& record, PuzzleModule& shown_by) {
  Add<PuzzleFact>(record, shown_by);
}
