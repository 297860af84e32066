#include "content/room_life.h"

#include "interface/interface.h"
#include "interface/timing.h"
#include "shared/names.h"

namespace {

constexpr char follow_timer[] = "tmr_room_layers";
constexpr double follows_by = 1.0 / 48;  // of its way, in each step of the clock

}  // namespace

void RoomLife::Begin(const std::string& place, const std::vector<LayerRecord>& layers, int clips) {
  End();  // a room that fades over the old one begins before that is left
  place_ = place;
  layers_ = layers;
  clips_ = clips;
  for (const LayerRecord& layer : layers)
    usual_.try_emplace(layer.object, scene[layer.object].pos_x, scene[layer.object].pos_y);
  if (!layers.empty()) Follow();
  if (clips > 0) PlayNext();
}

std::string RoomLife::ClipByChance(const std::string& place, int number) {
  return "vid_" + GetObjectName(place) + "_videonoise_" + std::to_string(number);
}

void RoomLife::End() {
  scene.Delete(follow_timer);
  scene.Delete("tmr_noise_" + GetObjectName(place_));
}

// The timers hang under the room, and rest with it while a zone is open.
void RoomLife::Follow() {
  const Point pointer = Get<Interface>().PointerOrMiddle();
  seen_from_.x += ((pointer.x - 512) / platform.ApplicationWidth() - seen_from_.x) * follows_by;
  seen_from_.y += ((pointer.y - 384) / 768 - seen_from_.y) * follows_by;
  const double narrow = (1366 - platform.ApplicationWidth()) / (1366 - 1024);
  for (const LayerRecord& layer : layers_) {
    const Point usual = usual_[layer.object];
    scene[layer.object].pos_x =
        usual.x + narrow * layer.moves_in + seen_from_.x * layer.depth * layer.sideways;
    scene[layer.object].pos_y = usual.y + seen_from_.y * layer.depth;
  }
  Get<Timing>().DelayFunc(0, [this] { Follow(); }, place_, follow_timer);
}

void RoomLife::PlayNext() {
  Get<Timing>().DelayFunc(
      platform.Random(5, 7),
      [this] {
        const std::string clip = ClipByChance(place_, platform.Random(1, clips_));
        Get<Timing>().AnimPlay(clip, [this, clip] { scene[clip].alp = 0; });
        PlayNext();
      },
      place_, "tmr_noise_" + GetObjectName(place_));
}
