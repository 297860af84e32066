// The bar that tells how much energy is left, and when there will be more. A press opens the shop.
#pragma once

#include "interface/interface.h"
#include "port/currency.h"

class port_energy_panel : public Panel {
 public:
  explicit port_energy_panel(Hub& hub) : Panel(hub) { is_modal_ = false; }

  std::string Parent() const override { return "zt_interface"; }
  void Init() override;
  // It is there as long as somebody wants it: a room, such as the menu, or something that lies over the room.
  void Want(const std::string& by, bool wanted);
  void ShowPaid(int price);    // for a moment
  void StepAside(bool aside);  // it is away meanwhile, whoever wants it
  void MakeRoom(bool at_once) override;

 private:
  void Update();
  void Refresh();
  void ShowCount(int energy);
  void ShowTimer(bool is_filling);
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Closed() override;

  const char* Bar() const { return HasCoins(platform.config) ? "obj_coins_panel" : "obj_energy_panel"; }

  std::set<std::string> wanted_by_;
  bool is_aside_ = false;
  Messages::Subscription energy_changes_;
};
