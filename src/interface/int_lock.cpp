#include "interface/int_lock.h"

int_lock::Held int_lock::Hold() {
  if (Held held = held_.lock()) return held;
  scene["obj_int_lock"].input = true;
  const Held held(this, [lock = std::weak_ptr(self_)](void*) {
    if (const auto self = lock.lock()) (*self)->scene["obj_int_lock"].input = false;
  });
  held_ = held;
  return held;
}

std::string int_lock::ReachedBelow(Point at) const {
  Object& lock = scene["obj_int_lock"];
  const bool takes_presses = std::exchange(lock.input, false);
  const std::string reached = platform.input().ReachedAt(at);
  lock.input = takes_presses;
  return reached;
}

template struct Registered<int_lock, "int_lock">;
