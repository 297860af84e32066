/*
 * Turns a SearchRecord into a search that can be played, as one Fact of its place. The constructor
 * builds those helpers that the record asks for, and Make prepares objects, outcomes and
 * subscriptions before GoOn may show anything. Show hands Searches the tasks with two callbacks,
 * Changed and the win. What has been found is kept by Searches under own_ and asked for anew when
 * needed: from it LetBeFound works out which things take a press, and Restore brings the scene up
 * to date after a new start.
 */
#include "content/search.h"

#include <algorithm>
#include <deque>

#include "content/check.h"
#include "content/search_chain.h"
#include "content/search_frame.h"
#include "content/search_free.h"
#include "content/search_halves.h"
#include "content/search_strip.h"
#include "content/story_room.h"
#include "interface/int_lock.h"
#include "interface/task_list.h"
#include "interface/timing.h"
#include "rules/progress.h"
#include "rules/searches.h"
#include "rules/tutorial.h"
#include "shared/audio.h"

namespace {

class SearchFact : public Fact {
 public:
  SearchFact(StoryPlace& place, const SearchRecord& record)
      : Fact(place, "win_" + place.Where(record.zone)),
        record_(record),
        own_(place.Where(record.zone)),
        is_scene_(!record.host.IsEmpty()),
        frame_(place, record_) {
    for (const FreeRecord& freed : record.freed) freed_.emplace_back(place, own_, freed);
    if (!record.lacking.empty()) chain_.emplace(place, own_, "txt_" + List(), record.tasks, record.lacking);
    if (record.strip > 0) strip_.emplace(place, own_, record.tasks, record.strip);
    if (!record.pair.empty()) halves_.emplace(place, own_, View(), record);
  }

  void Make() override {
    frame_.Make();
    MakeThings();
    for (Freeing& freeing : freed_) freeing.Make();
    if (chain_) chain_->Make();
    if (strip_) strip_->Make();
    if (halves_) halves_->Make();

    Outcome outcome{.event = event,
                    .zone = record_.zone,
                    .after = record_.after,
                    .zone_after = record_.zone_after,
                    .room_after = record_.room_after,
                    .hint = frame_.Way()};
    if (!record_.open_until.IsEmpty()) outcome.after.push_back(record_.open_until);
    if (!record_.last_event.IsEmpty())
      place.outcomes.Add(
          {.event = record_.last_event, .zone = record_.zone, .after = record_.after, .hint = outcome.hint});
    if (!record_.prize.IsEmpty()) outcome.room_after.push_back(frame_.GivePrize());
    if (!is_scene_ && !record_.put_back) outcome.Here().push_back(Delete.To(Things()));
    outcome.AddLeftBy(record_.win);
    if (!record_.last_appears.IsEmpty()) outcome.zone_after.push_back(Ended(record_.last_appears));
    place.outcomes.Add(outcome);
    if (!record_.zone.IsEmpty())
      for (const std::string& thing : Things()) {
        // The room shows a small copy of each thing in the zone. One that is yet to be put back
        // begins invisible, and ChangeView shows it.
        const std::string small = place.props.NeedInView(thing);
        if (record_.put_back) place.scene[small].alp = 0;
      }
    Subscribe();
  }

  bool GoOn() override {
    if (!IsDue(record_.zone, record_.open_until) || IsShown()) return false;
    Show();
    return true;
  }

  void Left(const std::string& zone) override {
    if (record_.zone != zone || !IsShown()) return;
    place.Get<Searches>().Hide();
    frame_.Leave();
  }

 private:
  std::string Place() const { return is_scene_ ? place.name : "zz_" + own_; }
  std::string View() const { return record_.zone.IsEmpty() ? place.View() : Place(); }
  std::string List() const { return own_ + (is_scene_ ? "_taskpanel" : "_mho_taskpanel"); }
  bool IsShown() const { return place.Get<Searches>().IsShown(Place()); }

  void Subscribe() {
    GoOnAfter(record_.read_first.event, [this] {
      // LetBePressed left the thing's first object alone until now; called again, with the event
      // done, it gives that the press that finds.
      LetBePressed(record_.read_first.task);
      if (halves_) halves_->PickTo(record_.read_first.task);
    });
    GoOnAfter(record_.frozen_until, [this] {
      place.Get<Searches>().Freeze(false);
      // CanBeFound refuses everything while the event is awaited, so the things must be given
      // their input again once it is done.
      LetBeFound();
    });
    GoOnAfter(record_.open_until, [this] { place.Get<Searches>().MayEnd(); });
    place.AddSubscriber(event, [this] { Restore(); }, place.ObjectOf(record_.zone));
    if (!record_.zone.IsEmpty()) place.AddSubscriber(event, [this] { ChangeView(); }, place.name);
  }

  // The search may be won then: an event of its own, which waits until the awaited one has changed all.
  void GoOnAfter(const Name& awaited, const Action& go_on) {
    if (awaited.IsEmpty()) return;
    const auto after_that = [this, go_on] {
      // Without the search on the screen there is nothing to do: Show asks IsAwaited itself when
      // it is opened later.
      if (IsShown()) place.playback.Run({Wait(0)}, go_on);
    };
    place.AddSubscriber(awaited, after_that, place.ObjectOf(record_.zone));
  }

  // --- The things

  bool IsLast(const std::string& task) const { return task == record_.tasks.back(); }
  // The last task is one object, not a pair or a numbered row, when last_thing names it.
  // LetBeFound leaves it out of its count.
  bool IsSingle(const std::string& task) const { return !record_.last_thing.IsEmpty() && IsLast(task); }
  std::string PlaceOf(const std::string& task) const { return "obj_" + own_ + "_use_" + task; }

  bool IsPickedUp(const std::string& task) const {
    return std::ranges::find(record_.picked_up, task, &Name::text) != record_.picked_up.end();
  }

  // All objects that must be found for a task. The order of the cases matters: a single last thing
  // is no pair even in a search of pairs. A ManyRecord of 3 for the task key, with own_ as desk,
  // gives spr_desk_key_1 to spr_desk_key_3; without one it is spr_desk_key.
  std::vector<std::string> ThingsOf(const std::string& task) const {
    if (IsSingle(task)) return {record_.last_thing};
    if (halves_) return {halves_->Half(task, 0), halves_->Half(task, 1)};
    const std::string thing = "spr_" + own_ + "_" + task;
    const auto many =
        std::ranges::find(record_.many, task, [](const ManyRecord& one) { return one.task.text; });
    if (many == record_.many.end()) return {thing};
    std::vector<std::string> things;
    for (int number = 1; number <= many->things; ++number)
      things.push_back(thing + "_" + std::to_string(number));
    return things;
  }

  std::vector<std::string> Things() const {
    std::vector<std::string> things;
    for (const std::string task : record_.tasks)
      for (const std::string& thing : ThingsOf(task)) things.push_back(thing);
    return things;
  }

  void MakeThings() {
    for (const std::string task : record_.tasks) {
      for (const std::string& thing : ThingsOf(task)) {
        place.props.Need(Kind::sprite, thing, "tag", "tsk_" + own_ + "_" + task);
        place.Get<Check>().MayHave(thing + "_add");
      }
      if (record_.put_back) MakePlace(task);
      if (IsPickedUp(task)) place.props.Need(Kind::sprite, Lying(task), "tag", "tsk_" + own_ + "_" + task);
    }
    for (const HintRecord& hint : record_.hints)
      for (const std::string thing : hint.things) place.props.Need(Kind::plain, thing, "place");
    const std::string list = "obj_" + List();
    const bool has_lines = !record_.put_back && !record_.counted && !place.scene.Exists(list);
    place.Get<Check>().Names(list, place.name, has_lines && record_.tasks.size() > most_lines);
    if (!record_.counted) return;
    place.props.Need(Kind::sprite, "spr_" + own_ + "_counted", "small");
    place.scene["spr_" + own_ + "_counted"].alp = 0;
  }

  // Makes the spot where a thing is dropped: the thing itself is hidden where it is drawn, and a
  // plain object takes over its position, press area and parent. If the scene already has an
  // object of that name, such as a larger one, it is kept, but the thing must be hidden all the
  // same, so that comes first.
  void MakePlace(const std::string& task) {
    const std::string thing = ThingsOf(task)[0], spot = PlaceOf(task);
    place.Get<Check>().MayHave(spot);
    SetVisible(thing, false);
    if (place.scene.Exists(spot)) return;
    Object& object = place.scene.Create(Kind::plain, spot);
    object.pos_x = place.scene[thing].pos_x;
    object.pos_y = place.scene[thing].pos_y;
    object.input = true;
    object.inputrect = place.scene.PictureRect(place.scene[thing]);
    place.scene.Attach(spot, place.scene.Parent(thing));
  }

  std::string Lying(const std::string& task) const { return ThingsOf(task)[0] + "_lying"; }

  void SetVisible(const std::string& thing, bool is_there) {
    for (const std::string& part : PartsOf(thing)) place.scene[part].alp = is_there ? 1 : 0;
  }

  std::vector<std::string> PartsOf(const std::string& thing) const {
    std::vector<std::string> parts = {thing};
    for (const char* companion : companions) parts.push_back(thing + companion);
    return parts;
  }

  const Freeing* FreeingOf(const std::string& task) const {
    const auto found = std::ranges::find_if(freed_, [&](const Freeing& one) { return one.IsFor(task); });
    return found == freed_.end() ? nullptr : &*found;
  }

  // --- On the screen

  void Show() {
    Search search{.place = Place(),
                  .exitroom = frame_.ExitRoom(),
                  .new_task = record_.new_task,
                  .is_put_back = record_.put_back,
                  .seen_after = record_.seen_after,
                  .is_counted = record_.counted,
                  .beside = View(),
                  .title = record_.title,
                  .is_frozen = IsAwaited(record_.frozen_until),
                  .stays_open = IsAwaited(record_.open_until),
                  .list_at = record_.list_at,
                  .list_size = record_.list_size,
                  .find_sound = record_.find_sound,
                  .changed = [this] { Changed(); },
                  .complete = [this] { frame_.Win(); }};
    for (const std::string task : record_.tasks) {
      search.tasks.push_back(Asked(task));
      LetBePressed(task);
    }
    // Who presses something else hears that it isn't asked for.
    place.scene[Place()].event_mdown = [this] {
      if (IsShown()) place.Get<Audio>().PlayAudio("sfx", "audio/aud_ho_nothing");
    };
    if (halves_) halves_->Show();
    if (strip_) strip_->MoveUp(FoundTasks(), 0);
    frame_.Begin();
    place.Get<Searches>().Show(search);
    if (!record_.tutorial.IsEmpty()) place.Get<Tutorial>().TutorialShow(record_.tutorial);
  }

  // Hints are added from the most particular to the plainest, because the first whose things can
  // be pressed counts: the record's own, then what frees the thing, the chain, the thing where it
  // lies, and at last the thing itself.
  SearchTask Asked(const std::string& name) const {
    SearchTask task{.name = name, .things = ThingsOf(name)};
    // A pair is two objects but one find; a row of 3 counts 3.
    task.counts = halves_ ? 1 : int(task.things.size());
    task.strikes_at_once = record_.strikes_at_once || IsSingle(name);
    if (strip_) task.picture = strip_->Silhouette(name);
    for (const HintRecord& hint : record_.hints)
      if (hint.task == name)
        task.hints.push_back(
            {{hint.things.begin(), hint.things.end()}, hint.zone.IsEmpty() ? "" : place.ObjectOf(hint.zone)});
    if (const Freeing* freeing = FreeingOf(name)) {
      for (const std::vector<std::string>& things : freeing->Hints()) task.hints.push_back({things});
      task.to_free = freeing->Needed();
    }
    if (chain_) task.hints.push_back({chain_->Hint(name)});
    if (IsPickedUp(name)) {
      task.lies_as = Lying(name);
      task.to_free = {name};
      task.hints.push_back({{task.lies_as}});
    }
    // A pair is shown together. Things of a row get a hint each, so that one already found doesn't
    // stand in for those still left.
    if (halves_ || task.things.size() == 1)
      task.hints.push_back({task.things});
    else
      for (const std::string& thing : task.things) task.hints.push_back({{thing}});
    if (record_.put_back) task.hints.back().things.push_back(PlaceOf(name));
    return task;
  }

  // Sets what a press on the task's things does. As long as a thing is to be read first, the first
  // object keeps the press it has: with one object the loop doesn't run at all, with a pair it
  // starts at the second. Once the event is done, Subscribe's callback comes here again and the
  // first is included.
  void LetBePressed(const std::string& task) {
    const ReadRecord& read = record_.read_first;
    const bool is_unread = read.task == task && !place.Get<Progress>().IsEventDone(read.event);
    const std::vector<std::string> things = ThingsOf(task);
    for (size_t side = is_unread ? 1 : 0; side < things.size(); ++side) {  // its other half can be chosen
      Object& thing = place.scene[things[side]];
      thing.event_menter = thing.event_mleave = {};  // the pointer gives nothing away
      if (record_.put_back)
        thing.event_mdown = {};
      else if (halves_ && things.size() > 1)
        thing.event_mdown = [this, task, side] { halves_->Pick(task, side); };
      else
        thing.event_mdown = [this](const ::Event& press) { place.Get<Searches>().Find(press.sender); };
    }
    if (!IsPickedUp(task)) return;
    place.scene[Lying(task)].input = true;
    place.scene[Lying(task)].event_mdown = [this, task] { place.Get<Searches>().Free(task); };
  }

  // --- What can be found

  bool IsFound(const std::string& task) const {
    const std::set<std::string> found = place.Get<Searches>().Found(own_);
    return std::ranges::all_of(ThingsOf(task),
                               [&](const std::string& thing) { return found.contains(thing); });
  }

  std::set<std::string> FoundTasks() const {
    std::set<std::string> tasks;
    for (const std::string task : record_.tasks)
      if (IsFound(task)) tasks.insert(task);
    return tasks;
  }

  bool IsAwaited(const Name& event) const {
    return !event.IsEmpty() && !place.Get<Progress>().IsEventDone(event);
  }

  // Each condition can only refuse, until a Freeing: where a task has one, that alone decides, and
  // last_appears is no longer looked at.
  bool CanBeFound(const std::string& task) const {
    if (IsAwaited(record_.frozen_until)) return false;
    if (IsPickedUp(task) && !place.Get<Searches>().Freed(own_).contains(task)) return false;
    if (chain_ && !chain_->CanBePressed(task)) return false;
    if (strip_ && !strip_->Shows(task)) return false;
    if (const Freeing* freeing = FreeingOf(task)) return freeing->IsDone();
    return record_.last_appears.IsEmpty() || !IsLast(task) || has_last_appeared_;
  }

  // The inputs and the count are brought up to date first. TurnToLast can lead back here when its
  // clip has played, and then stops at has_last_appeared_.
  void Changed() {
    place.scene["txt_" + List()].param[0] = std::to_string(LetBeFound());
    // When what is found by now has reached its silhouette, and that has faded.
    if (strip_)
      place.Get<Timing>().DelayFunc(1 + picture_fade_time, [this, gone = FoundTasks()] {
        // The set was taken when the delay began, so a later find waits its own full time before
        // it moves the strip.
        strip_->MoveUp(gone);
        // Other silhouettes may be in sight now, and only things whose silhouette shows can be
        // found.
        LetBeFound();
      });
    ChangeView();
    if (IsOnlyLastLeft()) TurnToLast();
    if (chain_) chain_->GoOn();
    if (record_.changed) record_.changed();
  }

  // What is found in a zone goes from the room's view of it, too, or stands there again.
  void ChangeView() {
    if (is_scene_) return;
    for (const std::string& thing : place.Get<Searches>().Found(own_)) {
      const std::string small = place.props.InView(thing);
      if (record_.put_back)
        place.scene[small].alp = 1;
      else
        place.scene.Delete(small);
    }
  }

  // What can be, of what is left. Answers how much that is.
  int LetBeFound() {
    // Counts tasks, not objects, without a single last one: of five tasks, the last single and two
    // others found, 2 are left. Objects already found are not touched, as they may be gone from
    // the scene.
    const std::set<std::string> found = place.Get<Searches>().Found(own_);
    int left = 0;
    for (const std::string task : record_.tasks) {
      if (!IsFound(task) && !IsSingle(task)) ++left;
      for (const std::string& thing : ThingsOf(task))
        if (!found.contains(thing)) place.scene[thing].input = CanBeFound(task);
    }
    return left;
  }

  // Says nothing about the last task itself, so it stays true when that is found too. The range
  // ends one before the end, so a record with last_appears needs at least one task.
  bool IsOnlyLastLeft() const {
    return !record_.last_appears.IsEmpty() &&
           std::all_of(record_.tasks.begin(), record_.tasks.end() - 1,
                       [this](const std::string task) { return IsFound(task); });
  }

  void TurnToLast() {
    const std::string last = record_.tasks.back();
    if (halves_) halves_->ClearAway();
    if (IsSingle(last)) place.scene["txt_" + List()].text = "tsk_" + own_ + "_" + last;
    // Changed comes back here after the clip, and without this the clip would play again and
    // again.
    if (has_last_appeared_) return;
    // The hold on int_lock is part of the callback, so it lasts until the last thing is there.
    place.playback.Run({Wait(0.7), Play(record_.last_appears, record_.last_sound)},
                       [this, held = place.Get<int_lock>().Hold()] {
                         LastAppears();
                         Changed();
                       });
  }

  // Does at once what the clip leads up to, so Restore can use it without the clip. The flag is
  // set first, because CanBeFound asks for it. The event may be done already when a saved game is
  // restored, and must not happen twice.
  void LastAppears() {
    has_last_appeared_ = true;
    place.stage.Apply(Ended(record_.last_appears));
    if (!record_.last_thing.IsEmpty()) place.stage.Apply(Reveal(record_.last_thing));
    const std::string then = record_.last_event;
    if (!then.empty() && !place.Get<Progress>().IsEventDone(then)) place.Get<Progress>().Happened(then);
  }

  // After the game was closed.
  void Restore() {
    const std::set<std::string> found = place.Get<Searches>().Found(own_);
    // Found things are removed with their companions, unless they are put back: then the found
    // ones are shown and the others hidden.
    for (const std::string& thing : Things()) {
      if (record_.put_back) SetVisible(thing, found.contains(thing));
      if (record_.put_back || !found.contains(thing)) continue;
      for (const std::string& part : PartsOf(thing)) place.scene.Delete(part);
    }
    for (const std::string& freed : place.Get<Searches>().Freed(own_))
      if (IsPickedUp(freed)) place.scene.Delete(Lying(freed));
    for (Freeing& freeing : freed_) freeing.Restore();
    if (chain_) chain_->Restore();
    if (IsOnlyLastLeft()) LastAppears();
  }

  // Must be declared before frame_, which is built from it.
  const SearchRecord record_;
  const std::string own_;
  const bool is_scene_;
  SearchFrame frame_;
  // A deque, since adding to its end doesn't move the elements already there, and FreeingOf hands
  // out pointers to them.
  std::deque<Freeing> freed_;
  std::optional<SearchChain> chain_;
  std::optional<Strip> strip_;
  std::optional<Halves> halves_;
  bool has_last_appeared_ = false;
};

}  // namespace

void StoryRoom::search(const SearchRecord& record) { Add<SearchFact>(record); }
