/*
 * Turns a record into a use of a magnifier on one spot of the room. Make prepares the item, the
 * layer and the spot, adds the outcome that waits for them, and hands the glass a secret whose
 * callback leads to Do, which reports the event. Whether the record counts points decides on
 * widget, item and layer, and whether point sprites or a clip are prepared.
 */
#include "content/loupe.h"

#include "content/check.h"
#include "content/story_room.h"
#include "rules/items.h"
#include "shared/names.h"
#include "windows/int_loupe.h"

namespace {

class LoupeFact : public Fact {
 public:
  LoupeFact(StoryPlace& place, const LoupeRecord& record) : Fact(place, record.event), record_(record) {}

  void Make() override {
    const bool has_points = record_.points_count > 0;
    const std::string widget = has_points ? "int_loupeext" : "int_loupe",
                      magnifier = has_points ? "tracemagnifier" : "wondermagnifier";
    const std::string own = place.Own(), item = "inv_" + magnifier, spot = "obj_" + own + "_use_" + magnifier,
                      layer = place.name + "_" + GetObjectName(widget);
    place.Get<Items>().ItemMake(magnifier);
    place.Get<Check>().Uses(magnifier, place.name);
    place.props.Need(Kind::plain, layer, "");
    place.props.Need(Kind::plain, spot, "place");
    place.props.NeedSteps(record_.then, event);
    place.scene[layer].SetThere(false);
    int_loupe::Secret secret{.cur_event = event, .spot = spot, .found = [this] { Do(); }};
    if (!record_.opens.IsEmpty()) secret.opens = "inv_" + record_.opens;
    std::vector<std::string> waiting = {spot};
    if (has_points) {
      for (int number = 1; number <= record_.points_count; ++number) {
        const std::string point = "spr_" + own + "_point_" + std::to_string(number);
        place.props.Need(Kind::sprite, point, "small");
        // The points move from where Need has put them into the layer, and so are there only while
        // that is.
        place.scene.Attach(point, layer);
        place.scene[point].input = true;
        waiting.push_back(point);
      }
    } else {
      secret.clip = "anm_" + own + "_rune";
      // The spot has to exist by now: the clip takes its parent, position and size from it.
      place.props.Need(Kind::clip, secret.clip, "clip", "", spot);
      place.scene[secret.clip].alp = 0;
    }
    place.outcomes.Add({.event = event,
                        .after = record_.after,
                        .waiting = waiting,
                        .room_after = record_.room_after,
                        .hint = {.type = "use", .inv_obj = item, .use_place = spot}});
    place.game.Uses(magnifier, event);

    constexpr double over_bar = 16;  // where the glass comes from
    // The first room that needs the glass adds the widget; later ones find it and only add their
    // secret. The list is keyed by room, so a room holds one secret for each of the two widgets.
    if (!place.hub.Find<int_loupe>(widget)) place.Get<Interface>().WidgetAdd(widget, over_bar);
    int_loupe& glass = *place.hub.Find<int_loupe>(widget);
    glass.LieInBar(item);
    glass.list[place.name] = secret;
  }

  void Do() override { place.playback.Happened(event, record_.then); }

 private:
  const LoupeRecord record_;
};

}  // namespace

void StoryRoom::loupe(const LoupeRecord& record) { Add<LoupeFact>(record); }
