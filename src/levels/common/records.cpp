/*
 * Makes the steps of a room: each wraps a call on the room, and either runs `next` itself or hands
 * it on to run when the clip or pause is over.
 */
#include "levels/common/records.h"

#include "levels/common/room_module.h"

Step::Step(const Change& change)
    : run([change](RoomModule& room, Action next) {
        room.Apply(change);
        next();
      }) {}

Step Play(const std::string& clip, const std::string& sound) {
  // The clip's name goes along so that NeedClips can prepare it.
  return Step([=](RoomModule& room, Action next) { room.PlayClip(clip, sound, std::move(next)); }, clip);
}

Step Wait(double seconds) {
  return Step([=](RoomModule& room, Action next) { room.Pause(seconds, std::move(next)); });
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
