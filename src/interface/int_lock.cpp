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

template struct Registered<int_lock, "int_lock">;
