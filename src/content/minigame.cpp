/*
 * Joins a room and a puzzle's scene by two gates and makes the win an outcome of the room. Make
 * prepares the gates, the outcome and the puzzle module, which is told the event and what plays
 * around it. GoOn leads the player in without a press once the win is due.
 */
#include "content/minigame.h"

#include "content/check.h"
#include "content/puzzle_module.h"
#include "content/story_room.h"
#include "interface/widgets.h"
#include "rules/progress.h"
#include "rules/rooms.h"
#include "rules/travel.h"
#include "shared/names.h"

namespace {

class MinigameFact : public Fact {
 public:
  MinigameFact(StoryPlace& place, const MinigameRecord& record)
      : Fact(place, "win_" + record.name), record_(record), scene_("mg_" + record.name) {}

  void Make() override {
    const std::string own = record_.name, gate = GateTo(place.name, scene_),
                      way_back = GateTo(scene_, place.name);
    place.Get<Check>().Leads({place.name, scene_});
    place.props.NeedSteps(record_.plays);
    place.props.NeedSteps(record_.then, event);
    place.props.NeedText("ifo_" + own);  // how it is played
    place.props.Need(Kind::sprite, gate, "gate", scene_);
    place.props.PressGate(gate, CURSOR_LOUPE, [this] { Enter(); }, scene_);
    // Here `after` needs at least one event: the gate is brought by their handlers, and an empty
    // list subscribes none.
    if (!record_.is_open)
      place.outcomes.ChangeAfter({record_.after.begin(), record_.after.end()}, "", {gate});
    HangWayBack(place.scene[way_back]);
    place.props.PressGate(
        way_back, CURSOR_DOWN, [this] { place.Get<Travel>().GotoRoom(place.name); }, place.name);
    Outcome outcome{.event = event,
                    .zone = own,
                    .after = record_.after,
                    .zone_after = record_.place_after,
                    .room_after = record_.room_after,
                    .hint = {.type = "win"}};
    // What the solving steps leave behind becomes part of the outcome, so it also holds when they
    // aren't played.
    outcome.AddLeftBy(record_.plays);
    place.outcomes.Add(outcome);
    PuzzleModule* minigame = Puzzle();
    // Without a module for the scene, gates and outcome still stand.
    if (!minigame) return;
    minigame->way_back = way_back;
    minigame->has_map = record_.has_map;
    minigame->BelongTo(place, {.event = event, .plays = record_.plays, .then = record_.then});
    // An open minigame can be entered before its events have come. Begin is then called after each
    // of them while the player is there, so it can come several times.
    if (record_.is_open)
      for (const Name& before : record_.after)
        place.AddSubscriber(
            before,
            [this, minigame] {
              if (place.Get<Rooms>().GetCurrent() == scene_) minigame->Begin();
            },
            scene_);
  }

  bool GoOn() override {
    const Progress& progress = place.Get<Progress>();
    // True means that the player has been led there; a win that has begun, is done or still waits
    // for a parent is left alone.
    if (progress.IsEventStart(event) || progress.IsEventDone(event) || !progress.IsParentEventsDone(event))
      return false;
    Enter();
    return true;
  }

  PuzzleModule* Puzzle() const override { return place.hub.Find<PuzzleModule>(scene_); }

 private:
  void Enter() { place.Get<Travel>().GotoRoom(scene_); }

  // The same plate in every minigame, above the panel that explains it.
  void HangWayBack(Object& plate) const {
    plate.res = "assets/interface/way_back";
    plate.pos_x = 262;
    plate.pos_y = AboveFoot(658, place.platform.config);
    plate.draw_width = 80;
    plate.draw_height = 43;
  }

  const MinigameRecord record_;
  const std::string scene_;
};

}  // namespace

void StoryRoom::minigame(const MinigameRecord& record) { Add<MinigameFact>(record); }
