// A story room made of records.
#pragma once

#include <deque>
#include <map>
#include <set>

#include "levels/common/mod_common_impl.h"
#include "levels/common/placeholders.h"
#include "levels/common/records.h"
#include "shared/module.h"

class RoomModule : public Place {
 public:
  using Place::Place;

  void Init() final;
  void Open() override;
  void UseItem(const std::string& item) override;
  std::vector<std::string> ZoneEvents(const std::string& zone) const override;

  // What the steps are made of.
  void RunSteps(const Steps& steps, Action end);
  void Apply(const Change& change);
  void PlayClip(const std::string& clip, const std::string& sound, Action end);
  void Pause(double seconds, Action end);
  void ShowRemark(const std::string& id);
  void LeaveZone();

 protected:
  // States the room's facts, in story order.
  virtual void Describe() = 0;

  void zone(const ZoneRecord& record);
  void take(const TakeRecord& record);
  void use(const UseRecord& record);
  void together(const TogetherRecord& record);
  void click(const ClickRecord& record);
  void note(const NoteRecord& record);
  void story(const StoryRecord& record);

 private:
  // What an event changes. The actions are what follows from the kind of its record: for the
  // inventory, for the place of the event, and for the room's view of that place.
  struct Outcome {
    std::string event, zone;
    Changes zone_after, room_after;
    Changes zone_alone = {};
    Action items = {}, in_place = {}, in_view = {};
  };

  void Subscribe(const Outcome& outcome);
  void AppearFor(const std::string& event, const std::string& zone, const std::vector<std::string>& things);
  void NeedForChanges();
  void CheckRecords();
  Hint& HintFor(const std::string& event, const std::string& type, const std::string& zone);
  void NeedClips(const Steps& steps);
  Changes ZoneAfter(const Outcome& outcome) const;
  Changes RoomAfter(const Outcome& outcome) const;
  Changes NoLongerAlone(const Outcome& outcome) const;
  void Undo(const Changes& changes);
  std::string InView(const std::string& thing) const;
  void SetInView(const Change& change, Change::Set set);
  void Happened(const std::string& event, const Steps& then);
  void PlayThen(const Steps& plays, const std::string& event, const Steps& then);
  void Story();

  void TakeNow(const std::string& item);
  bool TryUse(const UseRecord& record);
  void PressPlace(const UseRecord& record);
  void PressSpot(const ClickRecord& record, size_t spot);

  const TogetherRecord* GroupOf(const std::string& event) const;
  bool IsComplete(const TogetherRecord& group, const std::string& about_to_happen = "") const;

  std::string Own() const;                           // "agency"
  std::string Where(const std::string& zone) const;  // the zone, or the room itself
  std::string Gate(const std::string& zone) const;
  std::string GlowOf(const UseRecord& record) const;
  void Press(const std::string& object, CursorId cursor, Action press);

  std::unique_ptr<Placeholders> placeholders_;
  // Records stay where they are: handlers refer to them.
  std::deque<TakeRecord> takes_;
  std::deque<UseRecord> uses_;
  std::deque<ClickRecord> clicks_;
  std::deque<StoryRecord> story_;
  std::deque<TogetherRecord> groups_;
  std::deque<Outcome> outcomes_;
  struct Zone {
    bool stays = false;
    std::vector<std::string> events;  // that finish it
  };
  std::map<std::string, Zone> zones_;
  std::map<std::string, size_t> pressed_;  // how often, for each click
  std::set<std::string> never_;            // events that don't happen in this story
  Changes changes_;                        // all of them, in story order
  bool story_runs_ = false;
};
