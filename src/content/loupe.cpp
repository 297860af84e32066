#include "content/loupe.h"

#include "content/check.h"
#include "content/story_room.h"
#include "rules/items.h"
#include "windows/int_loupe.h"

namespace {

constexpr char magnifier[] = "wondermagnifier";

class LoupeFact : public Fact {
 public:
  LoupeFact(StoryPlace& place, const LoupeRecord& record) : Fact(place, record.event), record_(record) {}

  void Make() override {
    const std::string own = place.Own(), item = std::string("inv_") + magnifier;
    const std::string spot = "obj_" + own + "_use_" + magnifier, clip = "anm_" + own + "_rune";
    place.Get<Items>().ItemMake(magnifier);
    place.Get<Check>().Uses(magnifier, place.name);
    place.props.Need(Kind::plain, place.name + "_loupe", "");
    place.props.Need(Kind::plain, spot, "place");
    place.props.Need(Kind::clip, clip, "clip", "", spot);
    place.props.NeedSteps(record_.then, event);
    place.scene[clip].alp = 0;
    place.scene[place.name + "_loupe"].SetThere(false);
    place.outcomes.Add({.event = event,
                        .after = record_.after,
                        .waiting = {spot},
                        .room_after = record_.room_after,
                        .hint = {.type = "use", .inv_obj = item, .use_place = spot}});
    place.game.Uses(magnifier, event);

    constexpr double layer = 16;  // over the bar, where the glass comes from
    if (!place.hub.Find<int_loupe>("int_loupe")) place.Get<interface>().WidgetAdd("int_loupe", layer);
    place.Get<int_loupe>().LieInBar(item);
    place.Get<int_loupe>().list[place.name] = {event, spot, clip, [this] { Do(); }};
  }

  void Do() override { place.playback.Happened(event, record_.then); }

 private:
  const LoupeRecord record_;
};

}  // namespace

void StoryRoom::loupe(const LoupeRecord& record) { Add<LoupeFact>(record); }
