/*
 * Catches presses on a covering object while at least one copy of a hold is alive. Hold switches
 * the input of the cover on, and the deleter of the last copy switches it off again. Actions given
 * to DoAfterwards meanwhile queue up in late_, and GoOn works them off in order.
 */
#include "interface/int_lock.h"

#include "interface/timing.h"
#include "shared/names.h"

namespace {

constexpr char cover[] = "obj_int_lock";

}  // namespace

void int_lock::Init() {
  scene[cover].is_cover = true;
  scene[cover].event_mdown = [this] {
    // A press that lands on an item ends here, even one that came too soon to drag it, so press_
    // doesn't hear of it.
    if (platform.input().IsSecondPress() || TakeUpItem()) return;
    if (const Action press = press_) press();
  };
}

bool int_lock::TakeUpItem() {
  const std::string reached = platform.input().ReachedBelow(cover, platform.input().Position());
  if (GetObjectPrefix(reached) != "inv" || Get<Interface>().IsPlaceHidden()) return false;
  if (platform.input().IsTooSoon(reached)) return true;
  platform.input().ChangesByPress(reached);
  platform.input().StartDrag(reached);
  return true;
}

int_lock::Held int_lock::Hold() {
  if (Held held = held_.lock()) return held;
  scene[cover].input = true;
  const Held held(this, [lock = std::weak_ptr(self_)](void*) {
    if (const auto self = lock.lock()) (*self)->scene[cover].input = false;
  });
  held_ = held;
  return held;
}

void int_lock::DoAfterwards(Action act, std::function<bool()> counts) {
  late_.push_back({std::move(act), std::move(counts)});
  GoOn();
}

void int_lock::GoOn() {
  while (!late_.empty() && !IsLocked()) {
    // Taken out of the queue before it runs, since it may itself call DoAfterwards or Hold; a new
    // hold ends the loop.
    const Action act = std::move(late_.front().act);
    late_.erase(late_.begin());
    act();
  }
  std::erase_if(late_, [](const Late& late) { return late.counts && !late.counts(); });
  if (!late_.empty()) Get<Timing>().DelayFunc(0, [this] { GoOn(); }, name, "tmr_int_lock");
}

template struct Registered<int_lock, "int_lock">;
