#include "interface/int_lock.h"

#include <algorithm>

int_lock::Held int_lock::Hold() {
  if (Held held = held_.lock()) return held;
  scene["obj_int_lock_held"].input = true;
  const Held held(this, [lock = std::weak_ptr(self_)](void*) {
    if (const auto self = lock.lock()) (*self)->scene["obj_int_lock_held"].input = false;
  });
  held_ = held;
  return held;
}

bool int_lock::IsLocked() const {
  return std::ranges::any_of(scene.Children("int_lock"),
                             [this](const std::string& blocker) { return scene[blocker].input; });
}

void int_lock::CustomLock(bool state, const std::string& name) {
  const std::string blocker = "obj_int_lock_" + name;
  if (state && !scene.Exists(blocker)) scene.Clone("obj_int_lock", "_" + name, "int_lock");
  scene[blocker].input = state;
}

template struct Registered<int_lock, "int_lock">;
