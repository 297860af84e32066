// What has happened in the story, and what may happen next.
#pragma once

#include "shared/hub.h"

struct EventRecord;

class Progress : public Module {
 public:
  using Module::Module;

  // An event has happened: it is recorded, and the places change.
  void Happened(const std::string& event, const std::string& place = "");

  // --- Records alone
  void SetEventDone(const std::string& event);
  bool IsEventDone(const std::string& event) const;
  void SetEventStart(const std::string& event);
  bool IsEventStart(const std::string& event) const;
  // `with`: an event that counts as done.
  bool IsParentEventsDone(const std::string& event, const std::string& with = "") const;
  std::string GetNext() const;       // the first in story order that has not happened; "": all have
  std::string GetNextPlace() const;  // where the player can go on with the story
  EventRecord& RecordOf(const std::string& event);  // for the event's own state

  // In a damaged or an old save an event can stand as not done though later ones are, or one that came with
  // it: no play gets there, and nobody could go on from it.
  void Mend();

  static bool IsStep(const std::string& event);  // that counts for how far the story has come

 private:
  void Report(const std::string& event);
  void ReportShare(const std::string& event);
};
