#include "levels/common/records.h"

#include "levels/common/room_module.h"

Step::Step(const Change& change)
    : run([change](RoomModule& room, Action next) {
        room.Apply({change});
        next();
      }) {}

Step Play(const std::string& clip, const std::string& sound) {
  return Step([=](RoomModule& room, Action next) { room.PlayClip(clip, sound, std::move(next)); }, clip);
}

Step At(double seconds, Steps steps) {
  return Step([=](RoomModule& room, Action next) {
    room.Later(seconds, [&room, steps] { room.RunSteps(steps, {}); });
    next();
  });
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
