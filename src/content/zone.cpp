/*
 * Sets up a close view within a room: the zone's object, the gate that leads there, how it opens,
 * and the steps that play as it opens and closes. MakePlaces does all of it from the record, and
 * the callbacks it registers go to the zone or run those steps later.
 */
#include "content/zone.h"

#include "content/check.h"
#include "content/story_room.h"
#include "rules/rooms.h"
#include "rules/travel.h"

namespace {

class ZoneFact : public Fact {
 public:
  ZoneFact(StoryPlace& place, const ZoneRecord& record) : Fact(place), record_(record) {}

  void MakePlaces() override {
    const std::string own = record_.name, zone = "zz_" + own, gate = place.Gate(own);
    place.props.Need(Kind::sprite, zone, "zone", zone);
    place.props.Need(Kind::sprite, gate, "gate", zone);
    place.Get<Rooms>().Define(zone);
    place.Get<Check>().States(zone, place.name);
    if (record_.stays) place.outcomes.ZoneStays(own);
    const auto look_closer = [this, zone] { place.Get<Travel>().GotoSubRoom(zone); };
    place.props.PressGate(gate, CURSOR_LOUPE, look_closer, zone);
    if (!record_.also_by.IsEmpty()) {
      place.props.Press(record_.also_by, CURSOR_LOUPE, look_closer, zone);
      // UseFact looks here too: an item dropped on this object opens the zone if that is where it
      // is used.
      place.ways_on[record_.also_by] = zone;
    }
    place.Get<Zones>().usual_opening[zone] = {.frame = record_.frame,
                                              .zz_position_start = record_.from,
                                              .zz_position_show = record_.at,
                                              .button_position = record_.close_at};
    // The callbacks hold the steps by reference, inside record_, so this fact must live as long as
    // they can be called.
    const auto run = [this](const Steps& steps) {
      place.props.NeedSteps(steps);
      return [this, &steps] { place.playback.Run(steps, {}); };
    };
    place.Get<Zones>().Define(zone) = {run(record_.when_opening), run(record_.on_open),
                                       run(record_.when_closing), run(record_.on_close)};
  }

 private:
  const ZoneRecord record_;
};

}  // namespace

void StoryRoom::zone(const ZoneRecord& record) { Add<ZoneFact>(record); }
