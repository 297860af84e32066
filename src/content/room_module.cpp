#include "content/room_module.h"

#include "rules/audio.h"
#include "rules/progress.h"
#include "shared/names.h"
#include "shared/profile.h"

namespace {

// The first visit.
class RoomFact : public Fact {
 public:
  RoomFact(StoryPlace& place, const RoomRecord& record)
      : Fact(place, "opn_" + place.Own()), record_(record) {}

  void Make() override {
    place.NeedSteps(record_.first_visit);
    place.Event({.event = event, .after = record_.after});
  }

  bool GoOn() override {
    if (place.Get<Progress>().IsEventDone(event)) return false;
    place.Happened(event, record_.first_visit);
    return true;
  }

 private:
  const RoomRecord record_;
};

}  // namespace

void RoomModule::room(const RoomRecord& record) {
  room_ = record;
  Add<RoomFact>(record);
}

// Every room has a first visit.
void RoomModule::Complete() {
  if (!room_ && name.starts_with("rm_")) room({});
}

void RoomModule::PreOpen() {
  PlayAmbience();
  if (BeginsWithFilm()) Darken();
}

void RoomModule::PlayAmbience() {
  if (!room_) return;
  const std::string chapter = zt_global.progress[hub.prg_current].common.chapter;
  const std::string heard = room_->env.IsEmpty() ? Own() : std::string(room_->env);
  Get<Audio>().EnvPlay({"audio/" + chapter + "/aud_" + heard + "_env"}, 1);
}

void RoomModule::Open() { GoOn(); }
