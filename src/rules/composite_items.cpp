#include "rules/composite_items.h"

#include "interface/int_blackbartext.h"
#include "interface/int_deploy_inv.h"
#include "interface/int_popup.h"
#include "rules/travel.h"
#include "shared/bus.h"
#include "shared/names.h"
#include "shared/place.h"

void CompositeItems::ShowDeployInv(const std::string& item) {
  if (!GetCurrentInv().empty()) return HideDeployInv();
  Get<int_popup>().PopupHide();
  Get<int_blackbartext>().BBTHide();
  Get<Travel>().CloseSubRoomAll();
  Get<int_deploy_inv>().DeployInvShow("deploy_" + item);
  Get<Bus>().CallRoomEventHandlers(item);
  if (Place* place = GetOpen()) place->PreOpen();
}

void CompositeItems::HideDeployInv() { Get<int_deploy_inv>().Hide(); }

std::string CompositeItems::GetCurrentInv() const { return Get<int_deploy_inv>().GetCurrentName(); }

Place* CompositeItems::GetOpen() const { return hub.Find<Place>(GetObjectName(GetCurrentInv())); }
