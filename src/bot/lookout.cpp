/*
 * Gathers a look over many steps: the views of the room are opened one by one, described and left
 * again, and last come the room itself and the inventory. An empty `look_` marks the start of a
 * round, and the finished look goes to the function that LookRound was given.
 */
#include "bot/lookout.h"

std::string Difference(const Look& before, const Look& after) {
  const auto state = [](const Look& look, const std::string& object) {
    const auto found = look.find(object);
    return found == look.end() ? std::string("hidden") : found->second;
  };
  std::string lines;
  Look all = before;
  all.insert(after.begin(), after.end());
  // `all` serves for its names alone; an object in just one look counts as hidden in the other.
  for (const auto& [object, ignored] : all)
    if (state(before, object) != state(after, object))
      lines += object + " was " + state(before, object) + " and is " + state(after, object) + "; ";
  return lines;
}

void Lookout::Step() {
  if (look_.empty()) {
    if (!walk_.IsInRoom()) return walk_.Leave();
    look_["the player"] = "in " + walk_.Here();
    to_see_ = walk_.Views();
  }
  if (!walk_.IsInRoom()) {
    // A view is crossed off when it has been seen, not when its gate is pressed, so a press
    // without effect is repeated.
    if (!to_see_.empty() && walk_.Here() == to_see_.back().place) {
      Describe(walk_.Here());
      to_see_.pop_back();
    }
    return walk_.Leave();
  }
  if (!to_see_.empty()) {
    const Walk::View& view = to_see_.back();
    if (!walk_.ShowItem(view.gate)) hand_.Press(view.gate);
    return;
  }
  Describe(walk_.Here());
  for (const std::string& slot : game_.platform.scene().Children("obj_int_inventory"))
    look_[slot] = "carried";
  // Both members are emptied before the call, because the function may ask for another round at
  // once.
  const auto then = std::exchange(then_, nullptr);
  then(std::exchange(look_, {}));
}

void Lookout::Describe(const std::string& name, bool is_shown) {
  Scene& scene = game_.platform.scene();
  for (const std::string& child : scene.Children(name)) {
    // Sparkles come and go by themselves, and gates shine for the pointer.
    if (child.starts_with("gfx_") || child.ends_with("_focus")) continue;
    const Object& object = scene[child];
    const bool takes_press = object.input && object.active;
    const bool is_seen = is_shown && (object.alp > 0 || scene.FadesForEver(object));
    if (is_seen || takes_press)
      look_[child] = !is_seen ? "pressed" : takes_press ? "seen and pressed" : "seen";
    Describe(child, is_seen);
  }
}
