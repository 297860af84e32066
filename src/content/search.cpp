#include "content/search.h"

#include <algorithm>
#include <deque>

#include "content/check.h"
#include "content/light.h"
#include "content/room_module.h"
#include "content/search_chain.h"
#include "content/search_free.h"
#include "content/search_strip.h"
#include "interface/int_dialog_ho.h"
#include "interface/int_lock.h"
#include "interface/timing.h"
#include "rules/pairs.h"
#include "rules/progress.h"
#include "rules/replays.h"
#include "rules/searches.h"
#include "rules/travel.h"
#include "rules/tutorial.h"
#include "shared/audio.h"
#include "shared/names.h"

namespace {

class SearchFact : public Fact {
 public:
  SearchFact(StoryPlace& place, const SearchRecord& record)
      : Fact(place, "win_" + place.Where(record.zone)),
        record_(record),
        own_(place.Where(record.zone)),
        is_scene_(record.zone.IsEmpty()) {
    for (const FreeRecord& freed : record.freed) freed_.emplace_back(place, freed);
    if (!record.lacking.empty()) chain_.emplace(place, record.tasks, record.lacking);
    if (record.strip > 0) strip_.emplace(place, record.tasks, record.strip);
  }

  void Make() override {
    MakeThings();
    for (Freeing& freeing : freed_) freeing.Make();
    if (chain_) chain_->Make();
    if (strip_) strip_->Make();
    if (record_.counted) {
      place.props.Need(Kind::sprite, "spr_" + own_ + "_counted", "small");
      place.scene["spr_" + own_ + "_counted"].alp = 0;
    }
    place.props.NeedSteps(record_.win);
    place.props.NeedSteps(record_.then);

    Outcome outcome{.event = event,
                    .zone = record_.zone,
                    .after = record_.after,
                    .zone_after = record_.zone_after,
                    .room_after = record_.room_after,
                    .hint = {.type = "win"}};
    if (!record_.last_event.IsEmpty())
      place.outcomes.Add({.event = record_.last_event, .after = record_.after, .hint = outcome.hint});
    if (!record_.prize.IsEmpty()) {
      place.props.Need(Kind::sprite, Win(), "card", "inv_" + std::string(record_.prize));
      place.scene[Win()].alp = 0;
      place.scene[Win()].input = false;
      const bool is_piece = !record_.piece_of.IsEmpty();
      Change given = Give(is_piece ? record_.piece_of : record_.prize);
      if (is_piece) given.piece = record_.prize;
      given.flies = Win();
      outcome.room_after.push_back(given);
    }
    if (!is_scene_) outcome.zone_after.push_back(Delete.To(Things()));
    if (!record_.last_appears.IsEmpty()) outcome.zone_after.push_back(Ended(record_.last_appears));
    place.outcomes.Add(outcome);
    if (is_scene_) MakeWays();
    if (!record_.read_first.event.IsEmpty())
      place.AddSubscriber(
          record_.read_first.event,
          [this] {
            if (place.Get<Searches>().IsShown(Place())) LetBePressed(record_.read_first.task);
          },
          Place());
    place.AddSubscriber(
        event, [this] { Restore(); }, Place());
  }

  bool GoOn() override {
    const Progress& progress = place.Get<Progress>();
    const std::string open_zone = GetObjectName(place.Get<Travel>().GetCurrentSubRoom());
    if (progress.IsEventDone(event) || !progress.IsParentEventsDone(event) || record_.zone != open_zone ||
        place.Get<Searches>().IsShown(Place()))
      return false;
    Show();
    return true;
  }

  void Left(const std::string& zone) override {
    if (record_.zone != zone || !place.Get<Searches>().IsShown(Place())) return;
    place.Get<Searches>().Hide();
    if (is_scene_) place.Get<Audio>().PlayMusEnv();
    if (record_.left) record_.left();
  }

 private:
  std::string Place() const { return is_scene_ ? place.name : "zz_" + own_; }
  std::string Win() const { return "spr_" + own_ + "_win"; }
  bool IsLast(const std::string& task) const { return task == record_.tasks.back(); }
  bool IsSingle(const std::string& task) const { return !record_.last_thing.IsEmpty() && IsLast(task); }
  size_t Sides(const std::string& task) const { return record_.pair.empty() || IsSingle(task) ? 1 : 2; }
  std::string Thing(const std::string& task, size_t side = 0) const {
    if (IsSingle(task)) return record_.last_thing;
    return "spr_" + own_ + "_" + task + (record_.pair.empty() ? "" : std::string(record_.pair[side]));
  }
  std::string NotPaired() const { return "obj_" + own_ + "_not_paired"; }

  std::vector<std::string> Things() const {
    std::vector<std::string> things;
    for (const std::string task : record_.tasks)
      for (size_t side = 0; side < Sides(task); ++side) things.push_back(Thing(task, side));
    return things;
  }

  void MakeThings() {
    for (const std::string task : record_.tasks) {
      for (size_t side = 0; side < Sides(task); ++side) {
        place.props.Need(Kind::sprite, Thing(task, side), "tag", "tsk_" + own_ + "_" + task);
        place.Get<Check>().Names(Thing(task, side) + "_add", place.name, false);
      }
      if (record_.put_back) MakePlace(task);
    }
    for (const std::string& half : place.scene.Children(NotPaired()))
      for (const char* part : {"", "_add"}) place.Get<Check>().Names(half + part, place.name, false);
    for (const char* list : {"_taskpanel", "_mho_taskpanel"})
      place.Get<Check>().Names("obj_" + own_ + list, place.name, false);
  }

  std::string PlaceOf(const std::string& task) const { return "obj_" + own_ + "_use_" + task; }

  void MakePlace(const std::string& task) {
    const std::string thing = Thing(task), spot = PlaceOf(task);
    place.Get<Check>().Names(spot, place.name, false);
    SetVisible(thing, false);
    if (place.scene.Exists(spot)) return;
    Object& object = place.scene.Create(Kind::plain, spot);
    object.pos_x = place.scene[thing].pos_x;
    object.pos_y = place.scene[thing].pos_y;
    object.input = true;
    object.inputrect = place.scene.PictureRect(place.scene[thing]);
    place.scene.Attach(spot, place.scene.Parent(thing));
  }

  void SetVisible(const std::string& thing, bool is_there) {
    for (const char* part : {"", "_shadow", "_over"}) place.scene[thing + part].alp = is_there ? 1 : 0;
  }

  // The scene hangs between its room's gate and a way back.
  void MakeWays() {
    const std::string host = record_.host, room = "rm_" + host, back = "grm_" + own_ + "_" + host;
    for (const std::string& found_here : {event, std::string(record_.last_event)}) {
      if (found_here.empty()) continue;
      Hint& hint = place.Get<Hints>().hint[found_here];
      hint.room = room;
      hint.zz = place.name;
      hint.zz_gate = "gho_" + host + "_" + own_;
    }
    place.Get<Check>().NeedsPlace(room, place.name);
    if (place.scene.Exists(back))
      place.props.Press(
          back, CURSOR_DOWN, [this, room] { place.Get<Travel>().GotoRoom(room); }, room);
  }

  void Show() {
    Search search{.place = Place(),
                  .is_put_back = record_.put_back,
                  .is_counted = record_.counted,
                  .list_at = record_.list_at,
                  .list_size = record_.list_size,
                  .changed = [this] { Changed(); },
                  .complete = [this] { Won(); }};
    if (is_scene_) search.exitroom = "rm_" + std::string(record_.host);
    for (const std::string name : record_.tasks) {
      SearchTask& task = search.tasks.emplace_back(SearchTask{.name = name});
      if (strip_) task.picture = strip_->Silhouette(name);
      if (const Freeing* freeing = FreeingOf(name)) {
        task.hints = freeing->Hints();
        task.to_free = freeing->Needed();
      }
      for (size_t side = 0; side < Sides(name); ++side) task.things.push_back(Thing(name, side));
      if (chain_) task.hints.push_back(chain_->Hint(name));
      LetBePressed(name);
      task.hints.push_back(task.things);
      if (record_.put_back) task.hints.back().push_back(PlaceOf(name));
    }
    LetBePicked();
    if (is_scene_) {
      place.Get<Audio>().PlayMusEnv("audio/aud_ho_mus", true);
      place.Get<Audio>().EnvPlay({"aud_" + std::string(record_.host) + "_env"}, 1);
    }
    if (strip_) strip_->MoveUp(0);
    place.Get<Searches>().Show(search);
    if (!record_.tutorial.IsEmpty()) place.Get<Tutorial>().TutorialShow(record_.tutorial);
  }

  void LetBePressed(const std::string& task) {
    const ReadRecord& read = record_.read_first;
    if (read.task == task && !place.Get<Progress>().IsEventDone(read.event)) return;
    for (size_t side = 0; side < Sides(task); ++side) {
      Object& thing = place.scene[Thing(task, side)];
      thing.event_mdown = record_.put_back ? Handler() : [this, task, side] { Press(task, side); };
      thing.event_menter = thing.event_mleave = {};  // the pointer gives nothing away
    }
  }

  const Freeing* FreeingOf(const std::string& task) const {
    const auto found = std::ranges::find_if(freed_, [&](const Freeing& one) { return one.IsFor(task); });
    return found == freed_.end() ? nullptr : &*found;
  }

  // What has lost its other half
  void LetBePicked() {
    const std::string prefix = "spr_" + own_ + "_";
    for (const std::string& half : place.scene.Children(NotPaired()))
      for (size_t side : {0, 1}) {
        const std::string end = record_.pair[side];
        if (!half.ends_with(end)) continue;
        const std::string task = half.substr(prefix.size(), half.size() - prefix.size() - end.size());
        place.scene[half].input = true;
        place.scene[half].event_mdown = [this, task, side] { Pick(task, side); };
      }
  }

  // --- Finding

  void Press(const std::string& task, size_t side) {
    if (Sides(task) > 1)
      Pick(task, side);
    else
      place.Get<Searches>().Find(Thing(task));
  }

  void Pick(const std::string& task, size_t side) {
    const std::string before[] = {pairs_.Picked(0), pairs_.Picked(1)};
    const bool is_pair = pairs_.Pick(task, side);
    place.Get<Audio>().PlayAudio("sfx", record_.pair_sound);
    Light(Thing(task, side), pairs_.Picked(side).empty() ? 0 : 1);
    std::vector<std::string> partner;
    for (size_t each : {0, 1}) {
      if (!before[each].empty() && pairs_.Picked(each).empty()) Light(Thing(before[each], each), 0);
      const std::string fits = Thing(pairs_.Picked(each), 1 - each);
      if (!pairs_.Picked(each).empty() && place.scene.Exists(fits)) partner = {fits};
    }
    place.Get<Searches>().PointAt(partner);
    if (!is_pair) return;
    for (size_t each : {0, 1}) place.Get<Searches>().Find(Thing(task, each));
  }

  // What is let go at once was lit for a moment, too.
  void Light(const std::string& thing, double stays) {
    NeedLight(place.scene, thing, thing + "_add");
    place.scene.Animate(thing + "_add", &Properties::alp,
                        {{0.15, Ease::linear, 1}, {0.4, Ease::linear, stays}});
  }

  bool IsFound(const std::string& task) const {
    return place.Get<Searches>().Found(own_).contains(Thing(task));
  }

  bool CanBeFound(const std::string& task) const {
    if (chain_ && !chain_->CanBePressed(task)) return false;
    if (strip_ && !strip_->Shows(task)) return false;
    if (const Freeing* freeing = FreeingOf(task)) return freeing->IsDone();
    return record_.last_appears.IsEmpty() || !IsLast(task) || has_last_appeared_;
  }

  bool IsOnlyLastLeft() const {
    if (record_.last_appears.IsEmpty()) return false;
    const std::set<std::string> found = place.Get<Searches>().Found(own_);
    return std::all_of(record_.tasks.begin(), record_.tasks.end() - 1, [&](const std::string task) {
      return found.contains(Thing(task, 0)) && found.contains(Thing(task, Sides(task) - 1));
    });
  }

  void Changed() {
    const std::string text = "txt_" + own_ + (is_scene_ ? "_taskpanel" : "_mho_taskpanel");
    place.scene[text].param[0] = std::to_string(LetBeFound());
    // When what was found has reached its silhouette.
    if (strip_)
      place.Get<Timing>().DelayFunc(1, [this] {
        strip_->MoveUp();
        LetBeFound();
      });
    if (IsOnlyLastLeft()) TurnToLast();
    if (chain_) chain_->GoOn();
    if (record_.changed) record_.changed();
  }

  // What can be, of what is left. Answers how much that is.
  int LetBeFound() {
    int left = 0;
    for (const std::string task : record_.tasks) {
      if (IsFound(task)) continue;
      if (!IsSingle(task)) ++left;
      for (size_t side = 0; side < Sides(task); ++side)
        place.scene[Thing(task, side)].input = CanBeFound(task);
    }
    return left;
  }

  void TurnToLast() {
    const std::string last = record_.tasks.back();
    place.scene.Delete(NotPaired());
    if (IsSingle(last)) place.scene["txt_" + own_ + "_taskpanel"].text = "tsk_" + own_ + "_" + last;
    if (has_last_appeared_) return;
    place.Get<int_lock>().Lock(true);
    place.playback.Run({Wait(0.7), Play(record_.last_appears, record_.last_sound)}, [this] {
      place.Get<int_lock>().Lock(false);
      LastAppears();
      Changed();
    });
  }

  void LastAppears() {
    has_last_appeared_ = true;
    place.outcomes.Apply(Ended(record_.last_appears));
    if (!record_.last_thing.IsEmpty()) place.outcomes.Apply(Reveal(record_.last_thing));
    const std::string then = record_.last_event;
    if (!then.empty() && !place.Get<Progress>().IsEventDone(then)) place.Get<Progress>().Happened(then);
  }

  // After the game was closed.
  void Restore() {
    const std::set<std::string> found = place.Get<Searches>().Found(own_);
    for (const std::string& thing : Things()) {
      if (record_.put_back) SetVisible(thing, found.contains(thing));
      if (record_.put_back || !found.contains(thing)) continue;
      for (const char* part : {"", "_shadow", "_over"}) place.scene.Delete(thing + part);
    }
    for (Freeing& freeing : freed_) freeing.Restore();
    if (chain_) chain_->Restore();
    if (IsOnlyLastLeft()) LastAppears();
  }

  // --- The prize

  void Won() {
    if (is_scene_) place.Get<Audio>().PlayMusEnv();
    place.playback.Run(record_.win, [this] {
      place.Get<int_lock>().CustomLock(false, "search");
      if (record_.prize.IsEmpty() || place.Get<Replays>().IsOn()) return End();
      place.Get<int_dialog_ho>().ShowPrize(Win(), [this] { End(); });
    });
  }

  void End() {
    Steps then = record_.then;
    if (is_scene_)
      then.push_back({[this](StoryPlace&, const Action& next) {
        place.Get<Travel>().GotoRoom("rm_" + std::string(record_.host));
        next();
      }});
    place.playback.Happened(event, then);
  }

  const SearchRecord record_;
  const std::string own_;
  const bool is_scene_;
  std::deque<Freeing> freed_;
  std::optional<SearchChain> chain_;
  std::optional<Strip> strip_;
  Pairs pairs_;
  bool has_last_appeared_ = false;
};

}  // namespace

void RoomModule::search(const SearchRecord& record) { Add<SearchFact>(record); }
