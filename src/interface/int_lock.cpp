#include "interface/int_lock.h"

void int_lock::Init(double layer) {
  scene.Attach("int_lock", "zt_interface_internal");
  scene["int_lock"].pos_z = layer;
}

void int_lock::Block(const std::string& name, bool flag) {
  const std::string blocker = "obj_int_lock_" + name;
  if (flag && !scene.Exists(blocker)) scene.Clone("obj_int_lock", "_" + name, "int_lock");
  scene[blocker].input = flag;
}

const Registered<int_lock> registered("int_lock");
