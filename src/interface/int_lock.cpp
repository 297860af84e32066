#include "interface/int_lock.h"

#include <algorithm>

bool int_lock::IsLocked() const {
  return std::ranges::any_of(scene.Children("int_lock"),
                             [this](const std::string& blocker) { return scene[blocker].input; });
}

void int_lock::CustomLock(bool state, const std::string& name) {
  const std::string blocker = "obj_int_lock_" + name;
  if (state && !scene.Exists(blocker)) scene.Clone("obj_int_lock", "_" + name, "int_lock");
  scene[blocker].input = state;
}

const Registered<int_lock> registered("int_lock");
