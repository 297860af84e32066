// Looks round: how everything stands that the player could see or press, with every zone of the room visited
// and every item opened. So two moments can be compared.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "bot/walk.h"

using Look = std::map<std::string, std::string>;  // object -> "seen", "pressed"
// What differs between two looks; "" when nothing does.
std::string Difference(const Look& before, const Look& after);

class Lookout {
 public:
  Lookout(Application& game, Hand& hand, Walk& walk) : game_(game), hand_(hand), walk_(walk) {}

  void LookRound(std::function<void(const Look&)> then) { then_ = std::move(then); }
  bool IsLooking() const { return bool(then_); }
  void Step();  // one press on the way round

 private:
  void Describe(const std::string& name, bool is_shown = true);

  Application& game_;
  Hand& hand_;
  Walk& walk_;
  std::function<void(const Look&)> then_;
  std::vector<Walk::View> to_see_;
  Look look_;
};
