// Objects that fly between the scene, the inventory bar and the pointer.
#pragma once

#include "platform/input.h"
#include "platform/scene.h"

struct Flight {
  enum class Way { scene_to_inventory, inventory_to_cursor, cursor_to_inventory };

  Way way;
  std::string object;
  std::string target;
  Action end;
  bool show = false;  // on arrival the target, held at scale 0, gets its full size
  double scale = 1;   // on arrival back in the inventory
};

class Flights {
 public:
  Flights(Scene& scene, const Input& input) : scene_(scene), input_(input) {}

  // While it flies or is carried, the object hangs under "zt_interface_transporter" and keeps its
  // size. At the pointer it then follows until stopped.
  void Start(Flight flight);
  void Stop(const std::string& object);  // leaves it in place; its end never comes
  void Step();

 private:
  struct Flying : Flight {
    std::shared_ptr<Object> moved, goal;  // another object can get the name of one that was deleted
    Point from;
    double time = 0;
    bool over = false;
  };

  void Advance(Flying& flying);
  void Arrive(const Flight& flight);

  Scene& scene_;
  const Input& input_;
  std::vector<Flying> flying_;
};
