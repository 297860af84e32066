#include "content/item_landing.h"

#include <algorithm>

#include "content/check.h"
#include "content/story_place.h"
#include "interface/int_inventory.h"
#include "interface/int_lock.h"
#include "shared/audio.h"

namespace {
constexpr double landing_time = 0.35;
constexpr double handing_time = 0.06;  // longer, and one would see it twice: it already comes in her hand
}  // namespace

void ItemLanding::Make() { place_.Get<Check>().MayHave(PictureOfItem()); }

void ItemLanding::Land(const std::string& below, Action end) {
  if (IsHanded()) {
    LetGo();
    Fade(0, handing_time);
    return end();
  }
  Glide([this, below, end = std::move(end)] {
    GiveWay(below);
    end();
  });
}

Point ItemLanding::LetGo() {
  Scene& scene = place_.scene;
  const Point dropped = scene.FieldPosition(spot_.item);
  place_.Get<int_inventory>().InventoryItemRemove(spot_.item);
  Object& item = scene[Show()];
  const Point goal{item.pos_x, item.pos_y};
  const Object* space = scene.Find(scene.Parent(item.name));
  const Point from = space ? scene.FieldMatrix(*space).Unmap(dropped) : dropped;
  item.pos_x = from.x, item.pos_y = from.y;
  item.scale_x = item.scale_y = 60 / item.draw_width;
  return goal;
}

void ItemLanding::Glide(Action end) {
  Scene& scene = place_.scene;
  const Point goal = LetGo();
  const Object& item = scene[Landed()];
  scene.Animate(item.name, scale_xy,
                {{0, Ease::linear, item.scale_x, item.scale_y}, {landing_time, Ease::decelerate, 1, 1}});
  scene.Animate(item.name, pos_xy,
                {{0, Ease::linear, item.pos_x, item.pos_y}, {landing_time, Ease::decelerate, goal.x, goal.y}},
                std::move(end));
}

// A clip that shows nothing but the item takes its place at once, and so can move it; a tool's video, too.
// Others take over slowly.
void ItemLanding::GiveWay(const std::string& below) {
  Scene& scene = place_.scene;
  const std::string landed = Landed(), same = ClipOfItem();
  const auto is_hidden = [&scene](const std::string& part) { return scene[part].alp == 0; };
  const bool is_tool = scene[same].kind == Kind::video;
  if (!same.empty() && (is_tool || std::ranges::all_of(scene.Children(same), is_hidden))) {
    scene[same].alp = 1;
    return scene.Delete(landed);
  }
  Fade(IsHiddenAtOnce(below) ? 0 : overlap_time, appear_time);
}

void ItemLanding::Fade(double stays, double time) {
  Scene& scene = place_.scene;
  scene.Animate(Landed(), &Properties::alp, {{stays, Ease::linear, 1}, {stays + time, Ease::linear, 0}},
                [&scene, landed = Landed()] { scene.Delete(landed); });
}

void ItemLanding::FallOff(const std::string& sound, Action end) {
  Glide([this, sound, end = std::move(end), lock = place_.Get<int_lock>().Hold()] {
    Scene& scene = place_.scene;
    const std::string falling = Landed();
    const double top = scene[falling].pos_y;
    place_.Get<Audio>().PlayAudio("sfx", sound);
    scene.Animate(falling, &Properties::ang, {{0, Ease::linear, 0}, {0.7, Ease::accelerate, 0.6}});
    scene.Animate(falling, &Properties::pos_y, {{0.2, Ease::linear, top}, {0.7, Ease::accelerate, top + 90}},
                  [this, falling, end, lock] {
                    place_.Get<int_inventory>().InventoryItemAdd(spot_.item, falling);
                    end();
                  });
  });
}

bool ItemLanding::IsActedOut() const {
  const auto clip = std::ranges::find_if(spot_.plays, &Step::IsClip);
  return place_.playback.Acts(clip == spot_.plays.end() ? spot_.clip : clip->names);
}

bool ItemLanding::IsHanded() const { return IsActedOut() || place_.playback.HasHand(ClipOfItem()); }

// What the item looks like where it is used.
std::string ItemLanding::Show() {
  Scene& scene = place_.scene;
  const std::string shown = Landed(), space = scene.Parent(spot_.place), picture = PictureOfItem();
  const Object& goal = scene[picture.empty() ? spot_.place : picture];
  const Point at = scene.PositionIn(goal.name, space);
  Object& item = scene.Create(Kind::sprite, shown);
  item.title = spot_.item;
  item.look = "card";
  item.draw_width = item.draw_height = picture.empty() ? 96 : goal.draw_width;
  item.pos_x = at.x;
  item.pos_y = at.y;
  if (!picture.empty()) {  // where only the place is known, its position counts, not the area that it takes
    if (goal.kind == Kind::sprite) item.res = goal.res;  // what was put together looks unlike its first part
    item.drawoff_x = goal.drawoff_x;
    item.drawoff_y = goal.drawoff_y;
    item.ang = goal.ang;
  }
  item.pos_z = 60;
  scene.Attach(shown, space);
  return shown;
}

// Not by a clip that shows the item itself, or lies beside or below what it was used on.
bool ItemLanding::IsHiddenAtOnce(const std::string& below) const {
  const Scene& scene = place_.scene;
  const Object* clip = scene.Find(spot_.clip);
  const std::vector<std::string> order = scene.Children(scene.Parent(spot_.place));
  return clip && PictureOfItem().empty() && scene.IsAt(*clip, scene.FieldPosition(spot_.place)) &&
         std::ranges::find(order, below) < std::ranges::find(order, spot_.clip);
}

std::string ItemLanding::ClipOfItem() const {
  for (const Step& step : spot_.plays)
    if (step.IsClip() && place_.scene[step.names].title == spot_.item) return step.names;
  return place_.scene[spot_.clip].title == spot_.item ? spot_.clip : "";
}

// That, or the item's picture in a clip that shows more.
std::string ItemLanding::PictureOfItem() const {
  for (const std::string& part : place_.scene.Children(spot_.clip))
    if (place_.scene[part].title == spot_.item) return part;
  return ClipOfItem();
}
