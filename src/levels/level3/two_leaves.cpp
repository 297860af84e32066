/*
 * Builds a step that holds both leaves at full width until 0.35, narrows each to a sliver by 1.1
 * and fades it out in the tenth after that.
 */
#include "levels/level3/two_leaves.h"

#include "content/story_place.h"

Step SwingOpen(Name left, Name right) {
  constexpr double unlocked = 0.35, open = 1.1, seen_edge_on = 0.06;
  Step step = Now([=](StoryPlace& place) {
    for (const std::string leaf : {left, right}) {
      place.scene[leaf].alp = 1;
      place.scene.Animate(
          leaf, &Properties::scale_x,
          {{0, Ease::linear, 1}, {unlocked, Ease::linear, 1}, {open, Ease::accelerate, seen_edge_on}});
      place.scene.Animate(leaf, &Properties::alp,
                          {{0, Ease::linear, 1}, {open, Ease::linear, 1}, {open + 0.1, Ease::linear, 0}});
    }
  });
  // The sprites are asked for here, apart from the action above that writes to them.
  step.prepare = [=](StoryPlace& place) {
    for (const Name& leaf : {left, right}) place.props.Need(Kind::sprite, leaf, "open");
  };
  return step;
}
