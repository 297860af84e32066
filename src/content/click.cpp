#include "content/click.h"

#include "content/check.h"
#include "content/story_room.h"
#include "interface/int_lock.h"
#include "shared/audio.h"

namespace {

class ClickFact : public Fact {
 public:
  ClickFact(StoryPlace& place, const ClickRecord& record) : Fact(place, record.event), record_(record) {}

  void Make() override {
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
    outcome.Here().push_back(Disable.To(outcome.waiting));
    for (const Steps* steps : {&record_.plays, &record_.open}) outcome.AddLeftBy(*steps);
    place.outcomes.Add(outcome);
  }

 private:
  void PressSpot(size_t spot) {
    const bool single = record_.spots.size() == 1;
    const size_t needed = single ? std::max<size_t>(1, record_.plays.size()) : record_.spots.size();
    const size_t play = single ? presses_ : spot;
    ++presses_;
    if (!record_.sound.IsEmpty()) place.Get<Audio>().PlayAudio("sfx", record_.sound);
    place.scene[record_.spots[spot].text].input = presses_ < needed && single;
    Steps plays;
    if (play < record_.plays.size()) plays.push_back(record_.plays[play]);
    if (presses_ == needed) {
      plays.insert(plays.end(), record_.open.begin(), record_.open.end());
      return place.playback.PlayThen(plays, event, record_.then);
    }
    const auto next = std::ranges::find_if(record_.spots,
                                           [this](const Name& left) { return place.scene[left.text].input; });
    if (next != record_.spots.end()) place.Get<Hints>().hint[event].clk_place = *next;
    // What lies beside it can be pressed at the same time.
    place.playback.Run(plays, [lock = single ? place.Get<int_lock>().Hold() : nullptr] {});
  }

  const ClickRecord record_;
  size_t presses_ = 0;
};

}  // namespace

void StoryRoom::click(const ClickRecord& record) { Add<ClickFact>(record); }
