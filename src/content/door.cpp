#include "content/door.h"

#include "content/check.h"
#include "content/room_module.h"
#include "shared/travel.h"

namespace {

class DoorFact : public Fact {
 public:
  DoorFact(StoryPlace& place, const DoorRecord& record) : Fact(place), record_(record) {}

  void Make() override {
    const std::string to = record_.to, target = "rm_" + to, gate = "grm_" + place.Own() + "_" + to;
    place.Need(Kind::sprite, gate, "gate", target);
    place.Get<Check>().NeedsPlace(target, place.name);
    place.PressGate(
        gate, CURSOR_HAND, [this, target] { place.Get<Travel>().GotoRoom(target); }, target);
    if (record_.opened_by.IsEmpty()) return;
    place.AppearAfter({record_.opened_by}, "", {gate});
    if (!record_.leads_back) place.LeadsTo(target, record_.opened_by, gate);
  }

 private:
  const DoorRecord record_;
};

}  // namespace

void RoomModule::door(const DoorRecord& record) { Add<DoorFact>(record); }
