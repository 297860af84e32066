// Energy to take and to buy. What there is, and at what price, the phone knows.
#pragma once

#include "port/port_window.h"

class wnd_dialog_port_shop : public PortWindow {
 public:
  using PortWindow::PortWindow;

  void Init() override;
  void Open(const std::string& param, const Action& then) override;
  void Fill() override;
  void Close() override;
  // Offers this pack alone, on the first shelf, for somebody who learns how it is done. "": all again.
  void OfferOnly(const std::string& pack);

 private:
  std::vector<Pack> Offer();
  void MakeShelf(int shelf);
  bool IsOnItsWay(const std::string& pack) const;
  void ShowLot(int shelf, const Pack& pack);
  void Take(size_t shelf);
  void Order(const std::string& pack);
  void Receive(const std::string& pack, bool has_come);
  void Lock(bool on) { scene["obj_shop_input_lock"].input = on; }
  void Leave();

  std::vector<Pack> lots_;  // from the first shelf on
  std::string only_;
  Messages::Subscription answers_;
};
