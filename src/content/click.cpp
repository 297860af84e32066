/*
 * Makes an event happen after enough presses, on several spots or several times on one. Make
 * registers the spots, the outcome and the subscribers; from then on each press comes in through
 * PressSpot. Presses before the last are kept as `pressed` in the event's progress record, not in
 * a member, and Played reads them afresh each time. So a loaded game goes on just as a running one
 * does.
 */
#include "content/click.h"

#include <algorithm>

#include "content/board.h"
#include "content/check.h"
#include "content/story_room.h"
#include "interface/int_lock.h"
#include "rules/progress.h"
#include "shared/audio.h"
#include "shared/profile.h"

namespace {

class ClickFact : public Fact {
 public:
  ClickFact(StoryPlace& place, const ClickRecord& record) : Fact(place, record.event), record_(record) {}

  void Make() override {
    // Everything below needs a first spot, if only for the hint.
    if (record_.spots.empty()) return place.Get<Check>().Needs(event, place.name);  // nobody can press it
    for (const Steps* steps : {&record_.plays, &record_.open, &record_.then})
      place.props.NeedSteps(*steps, event);
    Outcome outcome{.event = event,
                    .zone = record_.zone,
                    .after = record_.after,
                    .waiting = {record_.spots.begin(), record_.spots.end()},
                    .zone_after = record_.zone_after,
                    .room_after = record_.room_after,
                    .hint = {.type = "click", .clk_place = record_.spots.front()}};
    for (size_t spot = 0; spot < record_.spots.size(); ++spot) {
      place.props.Need(Kind::plain, record_.spots[spot], "shut");
      place.props.Press(record_.spots[spot], CURSOR_HAND, [this, spot] { PressSpot(spot); });
    }
    // After the event all spots are shut, including a single one that stayed open between its
    // presses.
    outcome.Here().push_back(Disable.To(outcome.waiting));
    for (const Steps* steps : {&record_.plays, &record_.open}) outcome.AddLeftBy(*steps);
    place.outcomes.Add(outcome);
    place.AddSubscriber(event, [this] { HintAtNext(); });
    place.AddSubscriber(event, [this] { StandAgain(); }, place.name);
    if (!record_.zone.IsEmpty())
      place.AddSubscriber(event, [this] { StandAgain(); }, place.ObjectOf(record_.zone));
  }

 private:
  bool HasOneSpot() const { return record_.spots.size() == 1; }
  // One spot with three plays needs three presses, one spot without plays needs one, and four
  // spots need four.
  int Needed() const {
    return static_cast<int>(HasOneSpot() ? std::max<size_t>(1, record_.plays.size()) : record_.spots.size());
  }

  // What the presses so far have played. The last one counts with the event alone: who leaves before that can
  // press it again.
  std::vector<int> Played() const {
    const auto saved = SavedField<std::vector<int>>(place.Get<Progress>().RecordOf(event).state, "pressed");
    // With three spots [2, 0] is accepted, but [2, 2], [0, 3] and the full [0, 1, 2] count as
    // nothing pressed. So at least one number is free, and HintAtNext finds it inside the list of
    // spots.
    const bool makes_sense = saved && std::ssize(*saved) < Needed() && AreDifferent(*saved, 0, Needed() - 1);
    return makes_sense ? *saved : std::vector<int>();
  }

  // There may be fewer plays than presses; the rest play nothing.
  Steps PlayOf(size_t press) const {
    return press < record_.plays.size() ? Steps{record_.plays[press]} : Steps();
  }

  void PressSpot(size_t spot) {
    std::vector<int> played = Played();
    // A single spot counts its presses, so three of them give 0, 1, 2; among several, the spot's
    // own number is noted.
    const size_t play = HasOneSpot() ? played.size() : spot;
    played.push_back(static_cast<int>(play));
    const bool is_last = std::ssize(played) == Needed();
    if (!record_.sound.IsEmpty()) place.Get<Audio>().PlayAudio("sfx", record_.sound);
    // One of several spots shuts at its first press, or its number would be noted twice and Played
    // would reject the whole list.
    place.scene[record_.spots[spot].text].input = !is_last && HasOneSpot();
    Steps plays = PlayOf(play);
    if (is_last) {
      plays.insert(plays.end(), record_.open.begin(), record_.open.end());
      return place.playback.PlayThen(plays, event, record_.then);
    }
    // For a single spot the ending below carries a lock, which is held until its steps are over,
    // so that one press doesn't run into the next.
    place.Get<Progress>().SetEventStart(event);
    place.Get<Progress>().RecordOf(event).state["pressed"] = played;
    HintAtNext();
    // What lies beside it can be pressed at the same time.
    place.playback.Run(plays, [lock = HasOneSpot() ? place.Get<int_lock>().Hold() : nullptr] {});
  }

  void HintAtNext() {
    // The hint for a single spot stays where Make put it.
    if (HasOneSpot()) return;
    const std::vector<int> played = Played();
    int next = 0;
    while (std::ranges::find(played, next) != played.end()) ++next;
    place.Get<Hints>().hint[event].clk_place = record_.spots[next];
  }

  // The game was left between two presses.
  void StandAgain() {
    // Once the event is done, its outcome tells how things stand.
    if (place.Get<Progress>().IsEventDone(event)) return;
    // In the order of pressing, so that where two plays change the same thing the later one wins,
    // as it did live. Only the changes are applied; nothing is played.
    for (const int play : Played()) {
      for (const Change& change : ChangesOf(PlayOf(play))) place.stage.Apply(change);
      if (!HasOneSpot()) place.scene[record_.spots[play].text].input = false;
    }
  }

  // A copy, since the presses read it long after Make.
  const ClickRecord record_;
};

}  // namespace

void StoryRoom::click(const ClickRecord& record) { Add<ClickFact>(record); }
