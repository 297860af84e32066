/*
 * Carries out the changes of a place on its scene. Apply does it at once, while Fade animates the
 * opacity from what was seen to what the change leaves. Both share fading_, the opacities being
 * approached, and going_, the objects to be deleted when their fade ends, so a change that arrives
 * during a fade builds on its outcome. ComeNearer and GoBack scale and move the whole place
 * instead.
 */
#include "content/stage.h"

#include <algorithm>

#include "content/light.h"
#include "content/story_place.h"
#include "interface/int_inventory.h"
#include "rules/items.h"

namespace {

constexpr double nearer = 1.7, nearer_time = 0.4;
constexpr Point looked_at = {512, 340};                 // where that comes to lie, over the bar
constexpr double left = -171, right = 1195, low = 768;  // the edges of a place

bool IsSeen(const Object& object) {
  const bool has_picture = object.kind != Kind::plain || !object.children.empty();
  return object.alp > 0 && has_picture && !Scene::Frozen(object);
}

}  // namespace

Stage::Stage(StoryPlace& place) : place_(place), scene_(place.scene) {}

void Stage::Fade(const Change& change) {
  if (change.IsOfItems()) return Apply(change);
  if (change.is_due && !change.is_due()) return;
  const bool goes = change.kind == Change::Kind::destroy;
  for (const std::string& changed : change.names) {
    // Each name is handled alone, since one may be hidden and the next in the middle of a fade.
    // The condition is left out, as it was met above.
    const Change single{.kind = change.kind, .names = {changed}, .after = change.after};
    const Object& object = scene_[changed];
    const bool is_hidden = !IsSeen(object);
    if (going_.contains(changed)) continue;
    if (goes && !is_hidden && fading_.contains(changed) && fading_[changed] == 0) {
      going_.insert(changed);  // it fades already, and is gone afterwards
      scene_[changed].input = false;
      continue;
    }
    const double seen = object.alp;
    const std::string picture = object.res;
    // Read before Apply, which ends a running fade and erases its entry. The opacity and the
    // picture above are kept for the same reason.
    const bool was_fading = fading_.contains(changed);
    // A visible object that is to go must outlast its fade, so its deletion is left to the end of
    // the animation.
    if (!goes || is_hidden) Apply(single);
    if (!is_hidden && scene_[changed].res != picture) FadePicture(changed, picture);
    if (goes && is_hidden) continue;
    const double after = goes ? 0 : scene_[changed].alp;
    if (after == seen || Scene::Frozen(scene_[changed])) continue;
    if (goes) {
      going_.insert(changed);
      scene_[changed].input = false;
    }
    fading_[changed] = after;
    // Apply has set the final opacity already; this returns to what was seen, so that nothing
    // jumps.
    scene_[changed].alp = seen;
    // What acts ends as the place stands, and so goes when that is there: nobody sees the one follow the
    // other. And a hand with its tool has left by then.
    const bool stays_whole = scene_[changed].look == "acts" || scene_[changed].kind == Kind::video;
    const double overlap = stays_whole ? appear_time : overlap_time;
    // What vanishes stays whole during the overlap, then fades. What appears starts at once, and
    // so does what was fading already, which would otherwise halt halfway.
    const double begins = after < seen && !was_fading ? overlap : 0;
    scene_.Animate(changed, &Properties::alp,
                   {{begins, Ease::linear, seen}, {begins + appear_time, Ease::linear, after}},
                   [this, changed] {
                     fading_.erase(changed);
                     if (going_.erase(changed)) scene_.Delete(changed);
                   });
  }
}

// The picture before lies over the new one, and goes.
void Stage::FadePicture(const std::string& object, const std::string& picture) {
  const std::string before = object + "_before";
  CoverWith(scene_, object, before).res = picture;
  scene_.Animate(before, &Properties::alp, {{0, Ease::linear, 1}, {appear_time, Ease::linear, 0}},
                 [this, before] { scene_.Delete(before); });
}

void Stage::Apply(const Change& change) {
  if (change.is_due && !change.is_due()) return;
  for (const std::string& changed : change.names) {
    if (going_.contains(changed)) continue;  // as if it were gone already
    if (const auto fading = fading_.find(changed); fading != fading_.end()) {
      // The fade is brought to its end first, so that the change below starts from the final
      // opacity and not from one in between.
      scene_.StopAnimation(changed, &Properties::alp);
      scene_[changed].alp = fading->second;
      fading_.erase(fading);
    }
    switch (change.kind) {
      case Change::Kind::set: {
        const double seen = scene_[changed].alp;
        change.after(scene_, changed);
        if (scene_[changed].alp > seen) scene_[changed].active = true;  // it has rested until now
        break;
      }
      case Change::Kind::destroy:
        scene_.Delete(changed);
        break;
      case Change::Kind::give:
        place_.Get<Items>().ItemAdd(changed, change.flies, change.title);
        break;
      case Change::Kind::remove:
        place_.Get<int_inventory>().InventoryItemRemove("inv_" + changed);
        break;
    }
  }
}

void Stage::ComeNearer(const std::string& object) {
  if (!scene_.DoDecorationsMove()) return;
  const Point at = scene_.FieldPosition(object);
  // Scaled by 1.7, a point lands at x + 1.7 * at.x, and this x brings it to 512. The limits,
  // -836.5 and 119.7, keep the edges of the place from coming into view: at.x = 512 gives -358.4,
  // which holds, but at.x = 0 gives 512 and is cut to 119.7.
  const double x = std::clamp(looked_at.x - nearer * at.x, right * (1 - nearer), left * (1 - nearer));
  const double y = std::clamp(looked_at.y - nearer * at.y, low * (1 - nearer), 0.0);
  scene_.Animate(place_.name, scale_xy, {{nearer_time, Ease::smooth, nearer, nearer}});
  scene_.Animate(place_.name, pos_xy, {{nearer_time, Ease::smooth, x, y}});
}

void Stage::GoBack(Action end) {
  // ComeNearer may have done nothing, where decorations do not move. The end is then called at
  // once, so the caller goes on either way.
  if (scene_[place_.name].scale_x == 1) return end();
  scene_.Animate(place_.name, scale_xy, {{nearer_time, Ease::smooth, 1, 1}});
  // Both movements last equally long, and only this one carries the end, so it is called once.
  scene_.Animate(place_.name, pos_xy, {{nearer_time, Ease::smooth, 0, 0}}, std::move(end));
}
