// Finds what is misspelt, missing or said twice in a chapter. Its places tell what they state and what they
// refer to; when all are built, the two are compared, and each mistake is a line for developers.
#pragma once

#include <set>

#include "shared/hub.h"

class Check : public Module {
 public:
  using Module::Module;

  void States(const std::string& event, const std::string& place);  // or a zone
  void Needs(const std::string& event, const std::string& place) { needed_.emplace_back(event, place); }
  void Gives(const std::string& item, const std::string& place) { given_.emplace_back(item, place); }
  void Uses(const std::string& item, const std::string& place) { used_.emplace_back(item, place); }
  void NeedsText(const std::string& id, const std::string& place) { texts_.emplace_back(id, place); }
  // A way into another place, after some events and until another one.
  struct Way {
    std::string from, to;
    std::vector<std::string> after = {};
    std::string until = {};
  };
  void Leads(const Way& way) { ways_.push_back(way); }
  // An object that a fact names. `was_missing`: the place has a scene file, and that lacks it.
  void Names(const std::string& object, const std::string& place, bool was_missing);
  // An object that a scene file may have: it needs no fact that changes it.
  void MayHave(const std::string& object) { objects_.insert(object); }

  // What a chapter that is not finished refers to, or prepares, ahead of time.
  void StillToCome(const std::string& name) { to_come_.insert(name); }
  void Report(const std::string& place, const std::string& name, const std::string& fault);
  void Run();

 private:
  using Mention = std::pair<std::string, std::string>;  // what, and by which place

  void FindIdleObjects(const std::string& parent, const std::string& place);
  void FindLeftBehind(const std::string& place, const std::vector<std::string>& after);

  std::map<std::string, std::string> stated_;
  std::vector<Mention> needed_, given_, used_, texts_, missing_objects_;
  std::vector<Way> ways_;
  std::set<std::string> objects_, to_come_, came_, told_;
};
