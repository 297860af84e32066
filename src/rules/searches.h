// Looking for hidden things: in a scene of its own ("ho_..."), or in a zone. What is found lies in the record
// of the search's win, so that the player can leave and go on.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "shared/hub.h"

class SearchList;
struct TaskLine;

// What a hint shows together.
struct SearchHint {
  std::vector<std::string> things;
  std::string zone = {};  // where they lie, unless it is the search's own place
};

// One line of the list.
struct SearchTask {
  std::string name;                 // its text is "tsk_<search>_<name>"
  std::string picture = {};         // in a strip; none: "spr_<search>_<name>_task" in the place's own list
  std::vector<std::string> things;  // to be found for it
  std::vector<SearchHint> hints;    // the first that lies there and can all be pressed counts
  int counts = 1;                   // on a badge; a pair is one
  std::vector<std::string> to_free = {};  // what must be done before it can be found
  std::string lies_as = {};               // until then, as this; and not in the item panel yet
  bool strikes_at_once = false;           // what is found neither sparkles nor flies to the list
};

struct Search {
  std::string place;  // "ho_howeapon", or a zone: "zz_fireplace"
  std::vector<SearchTask> tasks;
  std::string exitroom = {};  // that a scene leads back to
  std::string new_task = {};  // the heroine's, from the last find on
  // Its things lie in the item panel. Each must be put in its place, "obj_<search>_use_<name>".
  bool is_put_back = false;
  double seen_after = 0;    // there, so many seconds later
  bool is_counted = false;  // in a zone: a badge tells how much is found, and no list what
  std::string beside = {};  // in a zone: the object that the list hangs beside, unless it is the zone
  std::string title = {};   // of a scene's list
  bool is_frozen = false;   // that list is covered
  bool stays_open = false;  // when all is found, until `MayEnd`
  Point list_at = {};       // in a zone: beside its middle
  Size list_size = {};
  std::string find_sound = {};
  Action changed = {};   // something leaves for the list, or the search has come on the screen
  Action complete = {};  // the last thing has reached the list. Until this has run, the player waits.
};

struct EventRecord;

class Searches : public Module {
 public:
  using Module::Module;

  void Show(const Search& search);  // it begins, or goes on as it was left
  void Hide();
  bool IsShown(const std::string& place) const { return search_.place == place; }
  const Search& GetShown() const { return search_; }

  // It counts at once, and leaves for the list. If something is seen before that, `first` shows it, and then
  // calls `leave`.
  void Find(const std::string& thing, const std::function<void(const Action& leave)>& first = {});
  void Free(const std::string& what, bool is_free = true);  // one of a task's `to_free`
  void Freeze(bool is_frozen);                              // a scene's list
  void MayEnd();                                            // one that stays open

  // What was found and freed in a search, by its own name ("howeapon"), also while it isn't shown.
  std::set<std::string> Found(const std::string& search) const { return ListOf(search, "found"); }
  std::set<std::string> Freed(const std::string& search) const { return ListOf(search, "freed"); }

  // Something can be found here. What uncovers a list, or ends a search that stays open, is a step of the
  // story, as everywhere.
  bool HasHint() const;
  void ShowHint();
  // Until it is told otherwise, a hint shows these and nothing else.
  void PointAt(const std::vector<std::string>& things) { pointed_at_ = things; }
  // What the next hint could show.
  std::vector<std::vector<std::string>> GetHints() const;

 private:
  std::set<std::string> ListOf(const std::string& search, const char* list) const;
  void SetIn(const char* list, const std::string& what, bool is_in = true);
  EventRecord& Record() const;
  SearchList& List() const;
  bool HasFlaps() const;
  bool IsListAtFoot() const;  // in place of the bar
  void BringBackBar();        // as soon as nothing more is asked for: what ends the search may lie there
  TaskLine Line(const SearchTask& task) const;
  bool IsAllFound() const;
  bool IsComplete() const { return IsAllFound() && !search_.stays_open; }
  void Win();
  void PutBack(const std::string& thing);
  void Leave(const std::string& thing, size_t line);
  void Collected(const std::string& thing, size_t line);
  void End();

  Search search_;
  std::vector<std::string> pointed_at_;
  std::set<std::string> on_their_way_;  // found things that haven't reached the list
  std::shared_ptr<void> lock_;          // from the win on
};
