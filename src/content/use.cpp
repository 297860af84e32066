/*
 * Lets an item be used at a spot in a room or a zone. Make asks for the objects and texts and
 * files what the event changes. A drop that is in order goes from UseItem through Try to Use,
 * which plays the landing and the steps and hands the event to playback. A press, or a drop that
 * can't succeed yet, ends in a remark, mostly with the place lighting up first. Progress decides
 * whether the event is still open.
 */
#include "content/use.h"

#include <algorithm>

#include "content/check.h"
#include "content/composite_item.h"
#include "content/item_landing.h"
#include "interface/int_blackbartext.h"
#include "interface/int_inventory.h"
#include "interface/int_lock.h"
#include "interface/timing.h"
#include "rules/items.h"
#include "rules/progress.h"
#include "rules/remarks.h"
#include "rules/travel.h"
#include "shared/names.h"

namespace {

constexpr double answer_time = 0.4;  // the place lights up, and then she speaks

// ... or what stands there rattles.
const std::vector<Key> rattle = {{0, Ease::linear, 0},     {0.05, Ease::smooth, 5},
                                 {0.13, Ease::smooth, -5}, {0.21, Ease::smooth, 3.5},
                                 {0.29, Ease::smooth, -2}, {0.37, Ease::smooth, 0}};

// With `never` the same class only answers: Make stops before the outcome, CanHappen and CallFor
// return false, and UseItem doesn't get as far as Try.
class UseFact : public Fact {
 public:
  UseFact(StoryPlace& place, const UseRecord& record)
      : Fact(place, record.event.IsEmpty() ? "use_" + record.item : std::string(record.event)),
        record_(record),
        item_("inv_" + record.item),
        zone_(record.zone),
        spot_("obj_" + place.Where(zone_) + "_" + event),
        clip_("anm_" + place.Where(zone_) + "_" + event),
        landing_(place, {item_, spot_, clip_, record.plays}) {}

  bool CanHappen() const override { return !record_.never; }

  void Make() override {
    // Comes first, as glow_ is used below and shares_glow_ when the item lands. The event's group
    // must be known by now for its glow to count.
    FindGlow();
    place.Get<Items>().ItemMake(record_.item);
    place.Get<Check>().Uses(record_.item, place.name);
    place.props.Need(Kind::plain, spot_, "place");
    if (record_.plays.empty() && !record_.never) place.props.Need(Kind::clip, clip_, "clip", item_, spot_);
    place.props.Need(Kind::clip, glow_, "glow", "", spot_);
    place.props.NeedSteps(record_.at_drop);
    place.props.NeedSteps(record_.plays);
    place.props.NeedSteps(record_.then, event);
    place.props.NeedText(Remark());
    if (!record_.falls_off.IsEmpty()) place.props.NeedText(record_.falls_off);
    place.scene[clip_].alp = 0;
    landing_.Make();
    place.props.Press(spot_, CURSOR_USE, [this] { AnswerPress(); });
    if (record_.never) {
      if (!record_.after.empty())
        place.outcomes.ChangeAfter({record_.after.begin(), record_.after.end()}, zone_, {spot_}, Enable);
      return;
    }

    Outcome outcome{.event = event,
                    .zone = zone_,
                    .after = record_.after,
                    .waiting = record_.in_sight ? std::vector<std::string>() : std::vector{spot_},
                    .answers_early = true,
                    .zone_alone = record_.zone_alone,
                    .hint = {.type = "use", .inv_obj = item_, .use_place = spot_}};
    Changes& here = outcome.Here();
    // What lies there while its group waits says what that still lacks.
    if (const TogetherRecord* group = place.outcomes.GetGroups().Of(event))
      place.outcomes.ChangeAfter({group->events.begin(), group->events.end()}, zone_, {spot_}, Delete);
    else
      here.push_back(Delete.To({spot_}));
    if (!record_.stays) here.push_back(Remove(record_.item));
    if (place.scene.Exists(clip_)) here.push_back(record_.clip_goes ? Delete.To({clip_}) : Ended.To({clip_}));
    here.push_back(place.outcomes.GoneAfterAll(glow_, event));
    const Changes at_drop = ChangesOf(record_.at_drop);
    here.insert(here.end(), at_drop.begin(), at_drop.end());
    outcome.AddLeftBy(record_.plays);
    outcome.zone_after.insert(outcome.zone_after.end(), record_.zone_after.begin(), record_.zone_after.end());
    outcome.room_after.insert(outcome.room_after.end(), record_.room_after.begin(), record_.room_after.end());
    // For zone `desk` and item `key` this is `spr_desk_key` in the room's view. Only a hidden one
    // is shown; one that is visible already needs no change.
    const std::string small = place.props.InView("spr_" + zone_ + "_" + record_.item);
    if (place.scene.Exists(small) && place.scene[small].alp == 0 && record_.zone_alone.empty())
      outcome.room_after.push_back(Show.To({small}));
    place.game.Uses(record_.item, event);
    place.outcomes.Add(outcome);
    // These items become conditions of the event, though they may still lie there when the use
    // begins; CanBeUsed lets those pass.
    for (const Name& lying : record_.takes_first) {
      place.Get<Check>().Needs("get_" + lying, place.name);
      place.game.AddRow({event, place.name, {"get_" + lying}});
    }
  }

  // True means that the drop is dealt with, even if only a remark answers it. False comes for an
  // item that is neither the right one, nor in `not_with`, nor about to become the right one.
  bool UseItem(const std::string& item) override {
    if (place.Get<Progress>().IsEventDone(event)) return false;
    if (record_.never && !place.scene[spot_].input) return false;
    const bool is_tried = place.scene[spot_].input &&
                          std::ranges::find(record_.not_with, item, &Name::text) != record_.not_with.end();
    const bool is_unfinished = IsUnfinished(item);
    if (record_.item != item && !is_tried && !is_unfinished) return false;
    Travel& travel = place.Get<Travel>();
    const std::string where = zone_.empty() ? "" : place.ObjectOf(zone_);
    const bool is_in_zone = where.starts_with("zz_");
    if (travel.ApplyObj("inv_" + item, spot_, is_in_zone)) {
      if (record_.never || is_tried)
        Tell();
      else if (is_unfinished)
        place.Get<Remarks>().ShowBbt("bbt_incomplete");
      else
        Try();
      return true;
    }
    // Over the gate of a closed zone, or of a minigame: it opens as if pressed, and the item flies back.
    const Object* gate = place.scene.Find(place.Gate(zone_));
    const bool is_over_gate =
        gate && gate->input && gate->active && travel.ApplyObj("inv_" + item, gate->name, false);
    const auto way = place.ways_on.find(place.Get<Items>().DroppedOn(item));
    const bool is_over_way = way != place.ways_on.end() && way->second == where &&
                             travel.ApplyObj("inv_" + item, way->first, true);
    // Without a zone there is nothing to open, and an item that won't do here opens none either.
    if (record_.never || is_tried || where.empty() || (!is_over_gate && !is_over_way)) return false;
    is_in_zone ? travel.GotoSubRoom(where) : travel.GotoRoom(where);
    return true;
  }

  // Starts from the item, not from a drop. On the thing that lacks it this is a full try; beside
  // it, a usable item only makes the place light up and speak.
  bool CallFor(const std::string& item) override {
    if (item != record_.item || record_.never || !place.IsSeen(zone_)) return false;
    if (place.Get<Progress>().IsEventDone(event)) return false;
    if (IsOnWhatLacksIt())
      Try();
    else if (CanBeUsed())
      Tell("bbt_beside");
    else if (!TellWhatIsMissing())
      place.Get<Remarks>().ShowBbt("bbt_too_early");
    return true;
  }

  // What must come first speaks for it.
  bool TellWhatIsMissing() override {
    if (!place.IsSeen(zone_)) return false;
    // With `after` = {a, b} and a done, b is asked to speak. If nothing is left in `after`, this
    // place speaks for itself.
    const auto earlier = std::ranges::find_if_not(record_.after, IsDone());
    if (earlier != record_.after.end()) return place.TellWhatIsMissing(*earlier);
    TellWhatItLacks();
    return true;
  }

  bool IsDueAt(Point at) const override {
    const Object* spot = place.scene.Find(spot_);
    return spot && spot->input && !place.Get<Progress>().IsEventDone(event) && place.IsSeen(zone_) &&
           place.scene.IsAt(*spot, at) && std::ranges::all_of(record_.after, IsDone());
  }

  // What this use has left on the glow picture, so that it can rattle along while the group still
  // waits. Before the event that is nothing.
  std::vector<std::string> LaidOn(const std::string& picture) const override {
    if (picture != glow_ || !place.Get<Progress>().IsEventDone(event)) return {};
    std::vector<std::string> laid = {clip_};
    for (const Change& alone : record_.zone_alone)
      laid.insert(laid.end(), alone.names.begin(), alone.names.end());
    // Not what lies beside it; and what is part of the picture moves with it anyway.
    Scene& scene = place.scene;
    std::erase_if(laid, [&](const std::string& part) {
      return scene.Parent(part) == glow_ || !scene.IsAt(scene[glow_], scene.FieldPosition(part));
    });
    return laid;
  }

  void Glow() override {
    if (place.Get<Progress>().IsEventDone(event)) return;
    const auto react = [this, resting = std::string(record_.at_rest)](bool on) {
      if (resting.empty()) return;
      place.scene[resting].alp = on ? 0 : 1;
      place.scene[glow_].alp = on ? 1 : 0;
    };
    react(true);
    // A mere light moves nothing. Otherwise the offsets run through 5, -5, 3.5 and -2 to 0, so the
    // parts stop where they stood.
    if (place.scene[glow_].look != "glow") {
      std::vector<std::string> rattling = place.LaidOn(glow_);
      rattling.push_back(glow_);
      for (const std::string& part : rattling)
        place.scene.Animate(part, &Properties::pos_x, rattle, {}, {.relative = true});
    }
    place.Get<Timing>().AnimPlay(glow_, [react] { react(false); }, glow_sound_);
  }

 private:
  // The record comes before the group, and the group before the place's own names. Clip and sound
  // are settled apart, so a place can share the clip and still have a sound of its own.
  void FindGlow() {
    const std::string own = GetObjectName(event) + "_hh";
    Name shared = record_.glow, sound = record_.glow_sound;
    if (const TogetherRecord* group = place.outcomes.GetGroups().Of(event)) {
      if (shared.IsEmpty()) shared = group->glow;
      if (sound.IsEmpty()) sound = group->glow_sound;
    }
    shares_glow_ = !shared.IsEmpty();
    glow_ = shares_glow_ ? std::string(shared) : "anm_" + place.Where(zone_) + "_" + own;
    glow_sound_ = sound.IsEmpty() ? "aud_" + own : std::string(sound);
  }

  // An opened item is nothing else; in a room or a zone a clip shows it, unless that is only a light.
  bool IsOnWhatLacksIt() const {
    if (place.View() != place.name) return true;
    const Object* lacking = place.scene.Find(glow_);
    return lacking && lacking->look != "glow" && place.scene.IsAt(*lacking, place.scene.FieldPosition(item_));
  }

  // What still lies there comes along.
  bool CanComeAlong() const {
    return std::ranges::all_of(record_.takes_first, [this](const Name& lying) {
      return IsDone()("get_" + lying) || place.Get<Progress>().IsParentEventsDone("get_" + lying);
    });
  }

  // All parents in the event's row must be done, except the `get_` events of items that come
  // along, as Use does those itself.
  bool CanBeUsed() const {
    return CanComeAlong() &&
           std::ranges::all_of(place.game.Row(event)->parents, [this](const std::string& earlier) {
             const auto is_it = [&](const Name& lying) { return "get_" + lying == earlier; };
             return IsDone()(earlier) || std::ranges::any_of(record_.takes_first, is_it);
           });
  }

  void Try() {
    // `falls_off` speaks before any other reason. With all of `after` done, the gap is another
    // parent or an item that can't come along yet; otherwise the first event missing in `after`
    // speaks.
    if (CanBeUsed())
      Use();
    else if (!record_.falls_off.IsEmpty())
      landing_.FallOff("aud_xx_" + record_.item, [this] { place.Get<Remarks>().ShowBbt(record_.falls_off); });
    else if (std::ranges::all_of(record_.after, IsDone()))  // it, or what comes along, is still to be found
      place.Get<Remarks>().ShowBbt(CanComeAlong() ? "bbt_incomplete" : "bbt_too_early");
    else if (!TellWhatIsMissing())
      place.Get<Remarks>().ShowBbt("bbt_too_early");
  }

  void Use() {
    place.Get<int_blackbartext>().BBTHide();  // it may have asked for the item
    // Before the steps, so that the conditions that CanBeUsed let pass are dealt with before the
    // event comes.
    for (const std::string lying : record_.takes_first) place.Do("get_" + lying);
    const Step clip(
        [this](StoryPlace& at, Action next) {
          at.playback.PlayToLastPicture(clip_, "aud_" + event + "_" + at.Own(), std::move(next));
        },
        clip_);
    if (record_.stays) place.Get<int_inventory>().ObjectDoNotDrop(item_);
    // An item that stays at the pointer doesn't land, so the steps go on at once. `next` has to be
    // called either way, or nothing after this step would play.
    const auto arrive = [this](StoryPlace&, Action next) {
      // The glow clip is hidden at once if the landing is acted out and the clip is more than a
      // light. It fades if it is this place's own and the item has no clip. Otherwise it is left
      // to the outcome.
      const auto arrived = [this, next = std::move(next)] {
        // A clip that shows the item alone leaves what it is used on as it is.
        if (landing_.IsActedOut() && place.scene[glow_].look != "glow")
          place.stage.Apply(Hide.To({glow_}));
        else if (!shares_glow_ && landing_.ClipOfItem().empty())
          place.stage.Fade(Hide.To({glow_}));
        next();
      };
      record_.stays ? arrived() : landing_.Land(glow_, arrived);
    };
    // In a room it would be done far away.
    const bool is_far = zone_.empty() && place.View() == place.name && landing_.IsActedOut();
    // The order counts: arrive, come nearer, `at_drop`, the use itself, go back. A near use with
    // the usual clip is arrive, `at_drop`, clip, Ended.
    Steps plays = {{arrive}};
    if (is_far) plays.push_back(Now([this](StoryPlace& at) { at.stage.ComeNearer(spot_); }));
    plays.insert(plays.end(), record_.at_drop.begin(), record_.at_drop.end());
    if (!record_.plays.empty())
      plays.insert(plays.end(), record_.plays.begin(), record_.plays.end());
    else if (record_.clip_goes)
      plays.push_back(clip);
    else
      plays.insert(plays.end(), {clip, Ended.To({clip_})});
    if (is_far) plays.push_back({[](StoryPlace& at, Action next) { at.stage.GoBack(std::move(next)); }});
    place.playback.PlayThen(plays, event, record_.then);
  }

  // It must be put together first, and then is what belongs here.
  bool IsUnfinished(const std::string& item) const {
    // Null for an item that isn't put together. If the record wants `rod` and the dropped item
    // becomes `rod`, it counts as unfinished.
    const auto* composite = place.hub.Find<CompositeItem>("inv_" + item);
    return composite && composite->Becomes() == std::string(record_.item);
  }

  std::string Remark() const { return "bbt_" + place.Where(zone_) + "_" + event; }

  std::function<bool(const std::string&)> IsDone() const {
    return [this](const std::string& earlier) { return place.Get<Progress>().IsEventDone(earlier); };
  }

  // Where several places share a spot, the one that is due answers.
  void AnswerPress() {
    Fact* due = place.DueAt(place.platform.input().Position());
    if (due && due != this && due->TellWhatIsMissing()) return;
    if (!place.Get<Progress>().IsEventDone(event)) return TellWhatItLacks();
    // Needs a group with an event still open. Make sees to that: without a group the spot is
    // deleted with this event, and with one only after the last of them.
    const Names& group = place.outcomes.GetGroups().Of(event)->events;
    place.TellWhatIsMissing(*std::ranges::find_if_not(group, IsDone()));
  }

  // Nobody misses what he carries.
  void TellWhatItLacks() {
    constexpr int wordings = 4;
    // `never` is tested first, as Make registers no use for such a place and CanBeUsed reads the
    // event's row.
    const bool is_at_hand = !record_.never && CanBeUsed();
    is_at_hand ? Tell("bbt_at_hand", wordings) : Tell();
  }

  void Tell() { Tell(Remark()); }

  void Tell(const std::string& remark, int wordings = 1) {
    Glow();
    place.GlowWith(event);
    // The lock lives in the delayed function, so it is held until the remark has been called for.
    place.Get<Timing>().DelayFunc(answer_time, [this, remark, wordings, lock = place.Get<int_lock>().Hold()] {
      place.Get<Remarks>().ShowBbt(remark, wordings);
    });
  }

  // Initialised from top to bottom: spot_ and clip_ are built from zone_, and landing_ from item_,
  // spot_ and clip_, so this order must stay.
  const UseRecord record_;
  const std::string item_, zone_;
  const std::string spot_, clip_;  // where it is used, and what plays then
  std::string glow_, glow_sound_;  // what plays without an item
  bool shares_glow_ = false;
  ItemLanding landing_;
};

}  // namespace

void StoryRoom::use(const UseRecord& record) { Add<UseFact>(record); }
