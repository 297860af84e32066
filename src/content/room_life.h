// What moves in a room by itself, and has nothing to do with the story.
#pragma once

#include <map>

#include "shared/hub.h"

// A part of the room's picture that follows the pointer, against it when its depth is below 0. All layers of
// a room together look as if one could see a little round what stands in front.
struct LayerRecord {
  std::string object;
  double depth;         // so many units from one edge of the screen to the other
  double sideways = 1;  // times as far on its way left and right
  double moves_in = 0;  // so many units to the right when the picture is only 1024 wide
};

class RoomLife : public Module {
 public:
  using Module::Module;

  void Begin(const std::string& place, const std::vector<LayerRecord>& layers, int clips);
  static std::string ClipByChance(const std::string& place, int number);
  void End();

 private:
  void Follow();
  void PlayNext();

  std::string place_;
  std::vector<LayerRecord> layers_;
  std::map<std::string, Point> usual_;  // where a layer stands when the pointer is in the middle
  Point seen_from_;                     // 0.5: the pointer is at the edge, and has been for a while
  int clips_ = 0;
};
