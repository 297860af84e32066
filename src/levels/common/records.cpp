#include "levels/common/records.h"

#include "levels/common/room_module.h"

Name Name::Of(const std::string& kept) {
  Name name;
  name.text = kept;
  return name;
}

Step::Step(const Change& change)
    : run([change](RoomModule& room, Action next) {
        room.Apply(change);
        next();
      }) {}

Step Play(const std::string& clip, const std::string& sound) {
  return Step([=](RoomModule& room, Action next) { room.PlayClip(clip, sound, std::move(next)); }, clip);
}

Step Remark(Name id) {
  return Step([id](RoomModule& room, Action next) {
    room.ShowRemark(id);
    next();
  });
}

Step CloseZone() {
  return Step([](RoomModule& room, Action next) {
    room.LeaveZone();
    next();
  });
}
