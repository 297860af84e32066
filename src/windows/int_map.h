// The map of the chapter: a photograph of every room that the player has been to. Whoever presses one and
// lets go on it travels there.
#pragma once

#include "interface/interface.h"

class int_map : public Panel {
 public:
  explicit int_map(Hub& hub) : Panel(hub) { is_waited_for_ = true; }

  void Init() override;
  void MapShow();

 private:
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Opened() override;
  void Closed() override;

  void MakePhotograph(const std::string& room);
  void ShowRoom(const std::string& room, bool is_reachable);
  void ShowCloud(const std::string& room);
  void ShowLegend();
  void ShowName(const std::string& room);
  void HideName();
  void Go(const std::string& room, bool record = true);
};
