#include "content/zone.h"

#include "content/check.h"
#include "content/room_module.h"
#include "rules/mod_room.h"
#include "rules/progress.h"
#include "rules/travel.h"
#include "shared/audio.h"

namespace {

class ZoneFact : public Fact {
 public:
  ZoneFact(StoryPlace& place, const ZoneRecord& record) : Fact(place), record_(record) {}

  void MakePlaces() override {
    const std::string own = record_.name, zone = "zz_" + own, gate = place.Gate(own);
    place.props.Need(Kind::sprite, zone, "zone", zone);
    place.props.Need(Kind::sprite, gate, "gate", zone);
    place.Get<room>().Define(zone);
    place.Get<Check>().States(zone, place.name);
    if (record_.stays) place.outcomes.ZoneStays(own);
    const auto look_closer = [this, zone] { place.Get<Travel>().GotoSubRoom(zone); };
    place.props.PressGate(gate, CURSOR_LOUPE, look_closer, zone);
    if (!record_.also_by.IsEmpty()) place.props.Press(record_.also_by, CURSOR_LOUPE, look_closer, zone);
    place.Get<subroom>().usual_opening[zone] = {
        .frame = record_.frame, .zz_position_show = record_.at, .button_position = record_.close_at};
    place.props.NeedSteps(record_.on_open);
    place.props.NeedSteps(record_.on_close);
    ZoneTable& table = place.Get<subroom>().Define(zone);
    table.Open = [this] {
      if (IsHeard()) place.Get<Audio>().PlayAudio("env", record_.loop, true, 0.3);
      place.playback.Run(record_.on_open, {});
    };
    table.PreClose = [this] { Silence(); };
    table.Close = [this] { place.playback.Run(record_.on_close, {}); };
    if (record_.loop_until.IsEmpty()) return;
    place.Get<Check>().Needs(record_.loop_until, place.name);
    place.AddSubscriber(
        record_.loop_until, [this] { Silence(); }, zone);
  }

 private:
  bool IsHeard() const {
    return !record_.loop.IsEmpty() && !place.Get<Progress>().IsEventDone(record_.loop_until);
  }
  void Silence() {
    if (!record_.loop.IsEmpty()) place.Get<Audio>().StopAudio("env", record_.loop, 0.3);
  }

  const ZoneRecord record_;
};

}  // namespace

void RoomModule::zone(const ZoneRecord& record) { Add<ZoneFact>(record); }
