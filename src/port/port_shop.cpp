/*
 * Fills five shelves with the packs that the phone offers and sends orders back to it. Fill
 * fetches the list into lots_, draws it and arms itself again for the next second. A press runs
 * through Take and Order, which locks the window until Event_Shop_Answer brings Receive into play.
 * The tutorial can narrow all this to one pack through OfferOnly, which also blocks the close
 * button. Shelves count from 1, lots_ from 0.
 */
#include "port/port_shop.h"

#include <algorithm>

#include "interface/windows.h"
#include "platform/files.h"
#include "port/currency.h"
#include "port/port_energy_panel.h"
#include "port/port_tutorial.h"

namespace {

constexpr int shelves = 5;
constexpr double button_width = 166;

std::string ClockText(int seconds) {
  // 3725 seconds read "01:02:05".
  char text[32];
  std::snprintf(text, sizeof text, "%02d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60);
  return text;
}

}  // namespace

void wnd_dialog_port_shop::Init() {
  shows_energy = true;
  for (int shelf = 1; shelf <= shelves; ++shelf) MakeShelf(shelf);
  // Goes through Leave, not straight to Close, so that a lesson can come first.
  MakeButton("button_close", [this] { Leave(); });
  answers_ = platform.messages.Subscribe("Event_Shop_Answer", [this](const Record& answer, Record&) {
    Receive(answer.at("pack").Text(), answer.at("bought").Flag());
  });
}

void wnd_dialog_port_shop::MakeShelf(int shelf) {
  const bool has_coins = HasCoins(platform.config);
  const std::string number = std::to_string(shelf);
  // The number ends the names of the copied objects too, which is how the lines below and ShowLot
  // find them.
  scene.Clone("obj_shop_lot", number, "obj_shop_lots");
  // Shelf 3 is the middle: the places are -380, -190, 0, 190 and 380.
  scene["obj_shop_lot" + number].pos_x = 190 * (shelf - 3);
  MakeButton("lot" + number, [this, shelf] { Take(shelf - 1); });

  Object& sold = scene["spr_shop_lot_icon" + number];
  sold.res = port_folder + (has_coins    ? "shop/coins_icon" + number
                            : shelf == 1 ? "common/cup"
                                         : "wnd_dialog_port_shop/spr_shop_lot" + number + "_icon");
  // The pictures differ in size, so each gets its own, and is raised by half its height.
  const Rect drawn = PictureBox(sold.res);
  sold.draw_width = drawn.w;
  sold.draw_height = drawn.h;
  sold.drawoff_y = -drawn.h / 2;
  scene["spr_shop_lot_energy_icon" + number].res =
      port_folder + std::string(has_coins ? "shop/coins_icon" : "common/cup");
  if (has_coins) scene["spr_shop_lot_back" + number].res = port_folder + std::string("shop/coins_item_panel");
}

void wnd_dialog_port_shop::Open(const std::string&, const Action&) {
  platform.phone.AskShopAgain();
  scene["txt_dialog_port_shop_prices"].param = platform.phone.Prices();
  // Close withdraws this wish under the same name.
  Get<port_energy_panel>().Want(name, true);
}

void wnd_dialog_port_shop::Close() {
  // Closing while an order is under way must not leave the lock on; Receive also tells by it
  // whether the shop still waits.
  Lock(false);
  Get<port_energy_panel>().Want(name, false);
  Window::Close();
}

void wnd_dialog_port_shop::OfferOnly(const std::string& pack) {
  only_ = pack;
  Fill();
}

// The smallest first.
std::vector<Pack> wnd_dialog_port_shop::Offer() {
  const PhoneShop& shop = platform.phone.Shop();
  std::vector<Pack> offer;
  std::ranges::copy_if(shop.packs, std::back_inserter(offer), [&](const Pack& pack) {
    // A pack that costs something needs a price from the phone before it can be shown; a free one
    // doesn't.
    return shop.offered.contains(pack.name) && (IsFree(pack.name) || !pack.price.empty());
  });
  // Packs with equal energy keep the phone's order.
  std::ranges::stable_sort(offer, {}, &Pack::energy);
  // Searched among all packs, not only those offered. If it isn't found, the usual offer stays.
  const auto only = std::ranges::find(shop.packs, only_, &Pack::name);
  if (only != shop.packs.end()) {
    // Free packs go before the chosen one is put in front, so a free one doesn't stand there
    // twice.
    std::erase_if(offer, [](const Pack& pack) { return IsFree(pack.name); });
    offer.insert(offer.begin(), *only);
  }
  // Whatever has no shelf falls away from the end, where the largest packs are.
  if (offer.size() > shelves) offer.resize(shelves);
  return offer;
}

// Again each second: the free pack is ready after a while.
void wnd_dialog_port_shop::Fill() {
  lots_ = Offer();
  for (int shelf = 1; shelf <= shelves; ++shelf) {
    Object& lot = scene["obj_shop_lot" + std::to_string(shelf)];
    lot.SetThere(shelf <= int(lots_.size()));
    if (lot.visible) ShowLot(shelf, lots_[shelf - 1]);
  }
  Object& close = scene[ObjectName("button_close")];
  // While one pack is taught the button is dark and dead, so the lesson can't be passed by that
  // way.
  close.input = only_.empty();
  close.color_r = close.color_g = close.color_b = close.input ? 1 : 0.5;
  scene.Arm("tmr_shop_lot1", 1, [this] { Fill(); });
}

// The present stands where the free pack does.
bool wnd_dialog_port_shop::IsOnItsWay(const std::string& pack) const {
  const Phone& phone = platform.phone;
  return phone.IsOrdered(pack) || (pack == "free" && phone.IsOrdered("free_tutorial"));
}

void wnd_dialog_port_shop::ShowLot(int shelf, const Pack& pack) {
  const std::string number = std::to_string(shelf), control = "lot" + number;
  // Only the pack named "free" has a waiting time; the others count as ready.
  const int wait = pack.name == "free" ? int(platform.phone.GetTimeToFreeEnergy()) : 0;
  // With a single pack taught, only the first shelf, where Offer puts it, stays bright and can be
  // pressed.
  const bool is_offered = only_.empty() || shelf == 1;
  const bool can_be_taken = wait == 0 && !IsOnItsWay(pack.name);

  scene["txt_shop_lot_count" + number].text = std::to_string(pack.energy);
  SetObjectsCentered({"txt_shop_lot_count" + number, "spr_shop_lot_energy_icon" + number}, 4);
  Object& button = scene[ObjectName(control)];
  SetButtonColor(control, !can_be_taken ? "gray" : IsFree(pack.name) ? "green" : "blue");
  button.input = is_offered && can_be_taken;
  // The clock goes before "on its way", and that before the price. A free pack with 3725 seconds
  // to go has a gray button with "01:02:05".
  scene["txt_" + ObjectName(control)].text = wait > 0            ? ClockText(wait)
                                             : !can_be_taken     ? "str_dialog_port_shop_on_its_way"
                                             : IsFree(pack.name) ? "str_dialog_port_shop_price_free"
                                                                 : pack.price;
  FitButton(control, button_width);
  Object& lot = scene["obj_shop_lot" + number];
  lot.color_r = lot.color_g = lot.color_b = is_offered ? 1 : 0.5;
}

void wnd_dialog_port_shop::Take(size_t shelf) {
  // A copy, because hiding the lesson below calls OfferOnly, whose Fill replaces lots_ before the
  // name is used.
  const Pack pack = lots_[shelf];
  // Free packs are ordered even without a connection.
  if (!IsFree(pack.name) && !platform.phone.IsConnected())
    return platform.phone.PortWindow("dialog", "netexit");
  if (!only_.empty()) Get<port_tutorial>().Hide();
  Order(pack.name);
}

void wnd_dialog_port_shop::Order(const std::string& pack) {
  // Locked before the purchase, so that even an answer that comes at once finds the lock and takes
  // it off.
  Lock(true);
  platform.phone.Buy(pack);
  Fill();
}

// Why nothing was sold the phone's own shop tells; what is free only this one knows of.
void wnd_dialog_port_shop::Receive(const std::string& pack, bool has_come) {
  // Read before the lock goes. After Close it is off, so a late failure doesn't ask the player
  // anything.
  const bool was_waited_for = scene["obj_shop_input_lock"].input;
  Lock(false);
  platform.input().ChangesByItself("obj_shop_lots");  // nobody buys twice by one double press
  if (has_come && pack == only_) Get<port_tutorial>().Hide();
  Fill();
  // Only a failed free pack leads to the question, whose action places the same order again.
  if (was_waited_for && !has_come && IsFree(pack))
    Get<Windows>().Ask("notdelivered", [this, pack] { Order(pack); });
}

// Nobody should go without the free pack who doesn't know it yet, unless there is something to wait for.
void wnd_dialog_port_shop::Leave() {
  const bool waits = std::ranges::any_of(lots_, [this](const Pack& pack) { return IsOnItsWay(pack.name); });
  // Leads to lesson 1 only at stage 0, with the free pack ready and nothing ordered. Hiding that
  // lesson sets stage 1, so the next press closes the shop.
  if (!waits && platform.phone.GetMemory().tutorial_stages == 0 && platform.phone.GetTimeToFreeEnergy() <= 0)
    Get<port_tutorial>().Teach(1);
  else
    Close();
}

template struct Registered<wnd_dialog_port_shop, "wnd_dialog_port_shop">;
