// An album of all places. The player can visit each as the story has left it, and take what was overlooked.
#include <algorithm>

#include "levels/menu/chapter_places.h"
#include "levels/menu/replay_room.h"
#include "rules/collection.h"
#include "rules/levels.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "shared/place.h"
#include "shared/profile.h"

namespace {

constexpr int on_a_page = 4;

std::string Slot(int slot) { return "expedition_location" + std::to_string(slot + 1); }

}  // namespace

class rm_expedition : public ReplayRoom {
 public:
  using ReplayRoom::ReplayRoom;

  void Init() override {
    places_ = PlacesOfChapters(hub, "rm");
    std::erase_if(places_, [](const ChapterPlace& place) {
      return place.name == "rm_rizidursoffice2";  // the office of the first chapter, for one more talk
    });
    for (int slot = 0; slot < on_a_page; ++slot)
      MakeRoomButton(hub, "obj_" + Slot(slot), [this, slot] { Visit(slot); }, "spr_" + Slot(slot) + "_focus");
    Add("arrow_left", [this] { Turn(-1); });
    Add("arrow_right", [this] { Turn(1); });
    Add("menu", [this] { GoBack(); });
  }

  void PreOpen() override { ShowPage(); }

  void Open() override { Get<Audio>().EnvPlay({"audio/aud_expedition_env"}, 1); }

 private:
  int Pages() const { return (int(places_.size()) + on_a_page - 1) / on_a_page; }
  int Page() const { return std::clamp(zt_global.expedition_page, 0, Pages() - 1); }

  void Turn(int by) {
    zt_global.expedition_page = (Page() + by + Pages()) % Pages();
    ShowPage();
  }

  void ShowPage() {
    for (int slot = 0; slot < on_a_page; ++slot) {
      const size_t place = size_t(Page() * on_a_page + slot);
      Object& photograph = scene["obj_" + Slot(slot)];
      photograph.SetThere(place < places_.size());
      if (place < places_.size()) ShowPlace(slot, places_[place]);
    }
    scene["txt_expedition_page"].param = {std::to_string(Page() + 1), std::to_string(Pages())};
  }

  void ShowPlace(int slot, const ChapterPlace& place) {
    // What was taken on a visit is gone from the photograph, too: so it is a new one.
    scene["spr_" + Slot(slot) + "_back"].res =
        place.chapter + "@" + place.name + " " + std::to_string(zt_global.collection.size());
    scene["txt_" + Slot(slot)].text = place.name;
    ShowFinds(Slot(slot) + "_collectibles", place, Collection::ThingEvent(""));
    ShowFinds(Slot(slot) + "_collectibles2", place, "get_collect2");
  }

  // Dark once all of them are found.
  void ShowFinds(const std::string& kind, const ChapterPlace& place, const std::string& events) {
    int all = 0, found = 0;
    for (const std::string& event : place.finds) {
      if (!event.starts_with(events)) continue;
      ++all;
      found += int(Get<Collection>().Has(event));
    }
    scene["obj_" + kind].visible = all > 0;
    Object& icon = scene["spr_" + kind + "_icon"];
    icon.color_r = icon.color_g = icon.color_b = found == all ? 0.4 : 1;
  }

  void Visit(int slot) {
    const ChapterPlace& place = places_[size_t(Page() * on_a_page + slot)];
    Get<Levels>().LevelSwitch(place.chapter, place.name);
  }

  std::vector<ChapterPlace> places_;
};

template struct Registered<rm_expedition, "rm_expedition">;
