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
  std::vector<std::string> to_free = {};  // what must be done before it can be found
  std::string lies_as = {};               // until then, as this; and not in the item panel yet
};

struct Search {
  std::string place;  // "ho_howeapon", or a zone: "zz_fireplace"
  std::vector<SearchTask> tasks;
  std::string exitroom = {};  // that a scene leads back to
  std::string new_task = {};  // the heroine's, from the last find on
  // Its things lie in the item panel. Each must be put in its place, "obj_<search>_use_<name>".
  bool is_put_back = false;
  double counts_after = 0;  // so many seconds, in which it isn't seen
  bool is_counted = false;  // in a zone: a badge tells how much is found, and no list what
  std::string beside = {};  // in a zone: the object that the list hangs beside, unless it is the zone
  std::string title = {};   // of a scene's list
  bool is_frozen = false;   // that list is covered
  Point list_at = {};       // in a zone: beside its middle
  Size list_size = {};
  std::string find_sound = {};
  bool strikes_at_once = false;  // what is found neither sparkles nor flies to the list
  Action changed = {};           // something was found, or the search has come on the screen
  Action complete = {};          // the last thing has reached the list. Until this has run, the player waits.
};

struct EventRecord;

class Searches : public Module {
 public:
  using Module::Module;

  void Show(const Search& search);  // it begins, or goes on as it was left
  void Hide();
  bool IsShown(const std::string& place) const { return search_.place == place; }
  const Search& GetShown() const { return search_; }

  void Find(const std::string& thing);
  void Free(const std::string& what, bool is_free = true);  // one of a task's `to_free`
  void Freeze(bool is_frozen);                              // a scene's list

  // Of a search by its own name ("howeapon"), also while it isn't shown.
  std::set<std::string> Found(const std::string& search) const { return ListOf(search, "found"); }
  std::set<std::string> Freed(const std::string& search) const { return ListOf(search, "freed"); }

  // Something can be found here. What uncovers a list is a step of the story, as everywhere.
  bool HasHint() const { return !search_.place.empty() && !search_.is_frozen; }
  void ShowHint();
  // Until it is told otherwise, a hint shows these and nothing else.
  void PointAt(const std::vector<std::string>& things) { pointed_at_ = things; }
  // What the next hint could show.
  std::vector<std::vector<std::string>> GetHints() const;
  bool CanBePressed(const std::string& object) const;

 private:
  std::set<std::string> ListOf(const std::string& search, const char* list) const;
  void SetIn(const char* list, const std::string& what, bool is_in = true);
  EventRecord& Record() const;
  SearchList& List() const;
  bool HasFlaps() const;
  TaskLine Line(const SearchTask& task) const;
  bool IsComplete() const;
  void Win();
  void PutBack(const std::string& thing);
  void End();
  void Collected(size_t line);

  Search search_;
  std::vector<std::string> pointed_at_;
  int on_their_way_ = 0;  // things that fly to the list
};
