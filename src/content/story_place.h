// A place whose story is told in facts. They are collected first, and then built in a fixed order, so that
// their own order means nothing but that of the story.
#pragma once

#include <deque>
#include <set>

#include "content/fact.h"
#include "content/placeholders.h"
#include "rules/hints.h"
#include "shared/cursors.h"
#include "shared/place.h"

// An event, and what it changes.
struct Outcome {
  std::string event;
  std::string zone = {};  // where it happens; "" for the place's own view
  Names after = {};       // events that come first
  // Things that appear with the uses, presses and wins among those.
  std::vector<std::string> waiting = {};
  bool waits_in_sight = false;  // seen before already, but not to be pressed
  Changes zone_after = {}, room_after = {};
  Changes zone_alone = {};  // while another event of its group is missing
  Hint hint = {};
};

// Events that open something together, in whatever order they come.
struct TogetherRecord {
  Names events;
  Steps open;  // after the last of them
  Changes zone_after, room_after;
  Steps then;
};

class StoryPlace : public Place {
 public:
  using Module::AddSubscriber;
  using Module::game;
  using Module::Get;
  using Module::hub;
  using Module::platform;
  using Module::scene;
  using Place::Place;

  void Init() final;
  // What happens here, for whoever only wants to know that: this one is never built.
  std::vector<std::string> Events();
  void Load() override;
  void UseItem(const std::string& item) override;
  void ZoneOpened(const std::string& /*zone*/) override { GoOn(); }
  void ZoneClosed(const std::string& zone) override;
  void PreClose() override { Left(""); }
  void Skip(const std::string& event) override;
  void Reset(const std::string& event) override;
  std::vector<std::string> ZoneEvents(const std::string& zone) const override;

  // --- What facts are made of
  std::string Own() const;                           // "agency"
  std::string Where(const std::string& zone) const;  // the zone, or the place itself
  // Its object: "zz_desktop"; or a minigame that belongs to the room: "mg_mgstar".
  std::string ObjectOf(const std::string& zone) const;
  std::string Gate(const std::string& zone) const;
  // An object that neither a scene file nor another fact has made stands there as what it is.
  void Need(Kind kind, const std::string& name, const std::string& look, const std::string& title = "",
            const std::string& beside = "");
  // The small picture of a zone's thing in the room's view of that zone, if it has one. Answers its name.
  std::string NeedInView(const std::string& thing);
  void NeedSteps(const Steps& steps);
  void NeedText(const std::string& id);
  // What is pressed; beside the pointer stands the name.
  void Press(const std::string& object, CursorId cursor, Action press, const std::string& title = "");
  // A way on: it lights up, too.
  void PressGate(const std::string& gate, CursorId cursor, Action press, const std::string& title);
  void ZoneStays(const std::string& zone) { staying_zones_.insert(zone); }
  void Event(const Outcome& outcome);
  // Things appear, or can be pressed, when all the events have happened.
  void AppearAfter(const std::vector<std::string>& events, const std::string& zone,
                   const std::vector<std::string>& things, const ChangeWord& appear = Reveal);

  void GoneAfter(const std::string& event, const std::string& thing);

  // A gate that opens with an event leads to a room for the first time.
  void LeadsTo(const std::string& room, const std::string& opened_by, const std::string& gate);
  // A thing that several events share is gone after the last of them.
  Change GoneAfterAll(const std::string& thing, const std::string& event);

  // --- How things happen
  void RunSteps(const Steps& steps, Action end);
  // While the player has to answer, the lock of the event that plays is off. What follows puts it on again.
  Action Unlocked(Action next);
  void Apply(const Change& change);
  void PlayClip(const std::string& clip, const std::string& sound, Action end);
  // The player waits while an event plays; then it has happened.
  void PlayThen(const Steps& plays, const std::string& event, const Steps& then);
  void Happened(const std::string& event, const Steps& then);
  void Do(const std::string& event);  // unless it is done
  void GoOn();                        // with what is due, if the player is where it happens
  virtual void PlayAmbience() {}
  bool BeginsWithFilm() const;
  // Under a film the place is dark, and comes out of that slowly. So nobody sees it who is led on at once.
  void Darken() { scene.Animate(name, color_rgb, {{0, Ease::linear, 0, 0, 0}}); }
  void Lighten() { scene.Animate(name, color_rgb, {{0.8, Ease::accelerate, 1, 1, 1}}); }

 protected:
  virtual void Describe() = 0;  // states the facts, in story order
  virtual void Complete() {}    // adds what follows from the kind of place

  // A room is its own view.
  virtual std::string View() const { return name; }
  virtual void MakeView();
  virtual bool IsShown() const;  // and nothing lies over it, unless its own zones do
  virtual void Locate(Hint& hint, const std::string& zone) const;

  template <class F, class... Parts>
  void Add(Parts&... record) {
    facts_.push_back(std::make_unique<F>(*this, record...));
  }
  void together(const TogetherRecord& record) { groups_.push_back(record); }
  // What the place refers to or has prepared, though the rest of it doesn't exist yet. It is a mistake to
  // leave a name here that does.
  void still_to_come(const Names& names);

 private:
  void Left(const std::string& zone);
  void Subscribe(const Outcome& outcome);
  void ChangeZone(const Outcome& outcome);
  void ChangeView(const Outcome& outcome);
  void ChangeItems(const Outcome& outcome);
  void MakeChanged(const Changes& changes);
  void Start(const Changes& changes);
  std::string InView(const std::string& thing) const;
  void SetInView(const Change& change, const Change::Set& set);

  PuzzleModule* PuzzleOf(const std::string& event) const;
  const TogetherRecord* GroupOf(const std::string& event) const;
  bool IsComplete(const TogetherRecord& group, const std::string& about_to_happen = "") const;
  Changes ZoneAfter(const Outcome& outcome) const;
  Changes RoomAfter(const Outcome& outcome) const;
  Changes NoLongerAlone(const Outcome& outcome) const;

  std::unique_ptr<Placeholders> placeholders_;
  bool is_drawn_ = false;  // has a scene file
  // All stay where they are: handlers refer to them.
  std::vector<std::unique_ptr<Fact>> facts_;
  std::deque<TogetherRecord> groups_;
  std::deque<Outcome> outcomes_;
  std::map<std::string, std::vector<std::string>> shared_by_;  // thing -> events
  std::set<std::string> staying_zones_;
  std::set<std::string> targets_;  // what can be pressed here
  Changes changes_;                // all of them, in story order
  int under_way_ = 0;              // events whose steps still run
};
