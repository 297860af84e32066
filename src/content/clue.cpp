/*
 * Puts a pulsing light on a spot and opens its bubbles when it is pressed. The event happens
 * through the callback handed to the popup, not at the press itself. Afterwards the subscriber
 * darkens the light but leaves it pressable, so Do can run again and then only shows the text. The
 * light is two objects: an invisible one that takes the press, and a child that carries the
 * picture.
 */
#include "content/clue.h"

#include "content/story_room.h"
#include "interface/int_cluepopup.h"
#include "rules/progress.h"

namespace {

class ClueFact : public Fact {
 public:
  // `light_` is built from `clue_`, so `clue_` has to be declared before it: members are
  // initialised in the order of their declaration.
  ClueFact(StoryPlace& place, const ClueRecord& record)
      : Fact(place, "see_clue_" + record.name),
        record_(record),
        clue_(place.Where(record.zone) + "_" + record.name),
        light_("spr_" + clue_ + "_popup_light") {}

  void Make() override {
    place.props.Need(Kind::sprite, light_, "light");
    // The texts are counted from 1: three bubbles need the ids that end in `_1`, `_2` and `_3`.
    for (int i = 1; i <= record_.bubbles; ++i)
      place.props.NeedText("pop_clue_" + clue_ + "_" + std::to_string(i));
    place.props.Press(light_, CURSOR_LOUPE, [this] { Do(); });
    if (!record_.after.empty())
      place.outcomes.ChangeAfter({record_.after.begin(), record_.after.end()}, record_.zone, {light_});
    Outcome outcome{.event = event, .after = record_.after};
    // Without a zone in the outcome, the clue is not tied to the zone's end.
    if (record_.counts) outcome.zone = record_.zone;
    place.outcomes.Add(outcome);
    // Told there, where the light has appeared before: so it stays dark after a load.
    place.AddSubscriber(
        event,
        [this] {
          if (!place.Get<Progress>().IsEventDone(event)) return;
          place.scene[light_].alp = 0;
          place.scene[light_].pos_z = 0;  // what it had to lie over can be pressed again
        },
        place.ObjectOf(record_.zone));
    MakeShine();
  }

  // What is pressed stands still, only its picture swells.
  void MakeShine() {
    const std::string shine = light_ + "_shine";
    // The size is read before the look is cleared, and passed on to the picture that takes its
    // place.
    const Size size = place.scene.DrawSize(light_);
    place.scene[light_].look.clear();
    Object& made = place.scene.Create(Kind::sprite, shine);
    made.res = "assets/interface/clue";
    made.draw_width = size.w;
    made.draw_height = size.h;
    place.scene.Attach(shine, light_);
    // Begins and ends at 0.7 with the peak of 1.1 halfway, so the loop of 2.4 seconds has no jump.
    place.scene.Animate(
        shine, scale_xy,
        {{0, Ease::linear, 0.7, 0.7}, {1.2, Ease::smooth, 1.1, 1.1}, {2.4, Ease::smooth, 0.7, 0.7}}, {},
        {.loop = true});
  }

  void Do() override {
    // On a second reading the event is done already and must not happen again.
    const auto read = [this] {
      if (!place.Get<Progress>().IsEventDone(event)) place.playback.Happened(event, {});
    };
    place.Get<int_cluepopup>().CluePopupShow(clue_, record_.bubbles, read, record_.notes_at);
  }

 private:
  const ClueRecord record_;
  const std::string clue_, light_;
};

}  // namespace

void StoryRoom::clue(const ClueRecord& record) { Add<ClueFact>(record); }
