/*
 * Shows one opened item at a time. ShowDeployInv hands Closed over as what follows the closing,
 * and OpenFor leaves the item it wants in next_, from where Closed picks it up and opens it.
 */
#include "rules/composite_items.h"

#include "interface/int_deploy_inv.h"
#include "rules/notes.h"
#include "rules/rooms.h"
#include "rules/travel.h"
#include "shared/bus.h"
#include "shared/place.h"

void CompositeItems::ShowDeployInv(const std::string& item) {
  const std::string opened = "deploy_" + item, open = GetCurrentInv();
  // While "deploy_inv_a" is open, a call for "inv_b" skips this and only hides what is open.
  if (open.empty() || open == opened) platform.input().SwitchesByPress(item);
  if (!open.empty()) return HideDeployInv();
  Get<Notes>().Close();
  Get<Travel>().PutAside();
  Get<Travel>().CloseSubRoomAll();
  Get<int_deploy_inv>().DeployInvShow(opened, [this, opened] { Closed(opened); });
  Get<Bus>().CallRoomEventHandlers(item);
  if (Place* place = GetOpen()) place->PreOpen();
}

void CompositeItems::OpenFor(const std::string& item) {
  if (GetCurrentInv().empty()) return ShowDeployInv(item);
  // Set before the hiding, so that Closed finds it however soon it runs.
  next_ = item;
  HideDeployInv();
}

void CompositeItems::Closed(const std::string& opened) {
  Get<Rooms>().Define(opened);
  Get<Notes>().CloseAtOnce();
  if (Place* place = Get<Rooms>().GetPlace()) place->ZoneClosed(opened);
  // Emptied before the next item opens, or each later closing would open it again.
  if (const std::string next = std::exchange(next_, ""); !next.empty()) ShowDeployInv(next);
}

void CompositeItems::HideDeployInv() { Get<int_deploy_inv>().Hide(); }

std::string CompositeItems::GetCurrentInv() const { return Get<int_deploy_inv>().GetCurrentName(); }

Place* CompositeItems::GetOpen() const { return Get<int_deploy_inv>().GetPlace(); }
