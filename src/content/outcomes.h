// What a place's events change. Items change at once, wherever the player is; the objects of a zone and of
// the room when their place is on the screen. An event that has only begun, such as a puzzle, changes nothing
// yet.
#pragma once

#include <map>
#include <set>

#include "content/together.h"
#include "rules/hints.h"

// An event, and what it changes.
struct Outcome {
  std::string event;
  std::string zone = {};  // where it happens; "" for the place's own view
  Names after = {};       // events that come first
  // Things that appear with the uses, presses and wins among the events before, and can be pressed after all
  // of those.
  std::vector<std::string> waiting = {};
  bool waits_in_sight = false;  // seen before already
  bool answers_early = false;   // can be pressed as soon as it is seen, and tells what is missing
  Changes zone_after = {}, room_after = {};
  Changes zone_alone = {};  // while another event of its group is missing
  Hint hint = {};

  Changes& Here() { return zone.empty() ? room_after : zone_after; }  // where it happens
  void AddLeftBy(const Steps& steps);
};

class Outcomes {
 public:
  explicit Outcomes(StoryPlace& place);

  void Add(const Outcome& outcome);
  void Together(const TogetherRecord& group) { groups_.Add(group); }
  // When all the events have happened, things appear, or what the word says.
  void ChangeAfter(const std::vector<std::string>& events, const std::string& zone,
                   const std::vector<std::string>& things, const ChangeWord& word = Reveal);
  // What appears with an event is seen already while that plays, as soon as its cover goes.
  void Uncover(const std::string& event, const std::string& acting);
  // A thing that several events share is gone after the last of them.
  Change GoneAfterAll(const std::string& thing, const std::string& event);
  // A gate that opens with an event leads to a room for the first time.
  void LeadsTo(const std::string& room, const std::vector<std::string>& opened_by, const std::string& gate);
  void ZoneStays(const std::string& zone) { staying_zones_.insert(zone); }

  void Build();  // when all facts have told theirs
  // Before the player's eyes: what changes there comes and goes slowly.
  void Happen(const std::string& event);

  const Groups& GetGroups() const { return groups_; }

 private:
  void LetWait(const Outcome& outcome);
  void AddLeftBy(TogetherRecord& group) const;
  void Subscribe(const Outcome& outcome);
  void ChangeZone(const Outcome& outcome);
  void ChangeView(const Outcome& outcome);
  void ChangeItems(const Outcome& outcome);
  void Start();
  void Make(const Change& change);
  void SetInView(const Change& change, const Change::Set& set);
  bool AreDone(const std::vector<std::string>& events) const;
  bool IsFinished(const std::string& zone) const;
  std::string ZoneAround(const std::string& zone) const;
  void CheckZz(const std::string& zone);
  void Leave(const std::string& zone);

  Changes ZoneAfter(const Outcome& outcome) const;
  Changes RoomAfter(const Outcome& outcome) const;
  Changes NoLongerAlone(const std::string& event, bool happens_now = false) const;

  StoryPlace& place_;
  Scene& scene_;
  const Progress& progress_;
  Groups groups_;
  std::deque<Outcome> outcomes_;                               // stay where they are: handlers refer to them
  std::map<std::string, std::vector<std::string>> shared_by_;  // thing -> events
  std::vector<std::pair<std::vector<std::string>, Change>> appearing_;  // after all these events
  bool is_watched_ = false;
  std::set<std::string> staying_zones_;
  Changes changes_;  // all of them, in story order
};
