// Changes say how things stand afterwards, never a step on the way: so they serve the live story and the
// rebuilding of a saved game alike.
#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "platform/scene.h"

// What is new appears in so many seconds. What it replaces begins to go when it is half there: so nothing
// shines through, and nothing is seen twice for long.
constexpr double appear_time = 0.25, overlap_time = 0.12;

// A name written out in the code.
struct Name {
  Name() = default;
  consteval Name(const char* text) : text(text) {}
  operator std::string() const { return std::string(text); }
  bool operator==(std::string_view other) const { return text == other; }
  bool IsEmpty() const { return text.empty(); }

  std::string_view text;
};
inline std::string operator+(const std::string& before, Name name) { return before + std::string(name.text); }
using Names = std::vector<Name>;

struct Change {
  enum class Kind { set, destroy, give, remove };
  using Set = std::function<void(Scene&, const std::string& object)>;

  Kind kind = Kind::set;
  std::vector<std::string> names;  // of objects, or of items
  Set after = {};
  Set before = {};                    // how the objects stand until then
  bool is_seen = false;               // also by the small picture of the thing in the room's view
  std::string flies = {};             // give: the object that flies into the bar
  std::string title = {};             // give: the name of what flies, which is told then
  std::string piece = {};             // give: what is given is this piece of the item
  std::function<bool()> is_due = {};  // else nothing changes yet

  bool IsOfItems() const { return kind == Kind::give || kind == Kind::remove; }
};
using Changes = std::vector<Change>;

// A word for changes that need no more than their objects: `Show("spr_a")`, `Delete({"spr_a", "spr_b"})`.
class ChangeWord {
 public:
  using Set = void (*)(Object&);
  constexpr ChangeWord(Set after, Set before, bool is_seen = false)
      : after_(after), before_(before), is_seen_(is_seen) {}
  constexpr explicit ChangeWord(Change::Kind kind) : kind_(kind) {}

  Change operator()(Name name) const { return To({name}); }
  Change operator()(std::initializer_list<Name> names) const { return To({names.begin(), names.end()}); }
  Change To(std::vector<std::string> names) const;

 private:
  Change::Kind kind_ = Change::Kind::set;
  Set after_ = nullptr, before_ = nullptr;
  bool is_seen_ = false;
};

inline constexpr ChangeWord Show([](Object& o) { o.alp = 1; }, [](Object& o) { o.alp = 0; }, true);
inline constexpr ChangeWord Hide([](Object& o) { o.alp = 0; }, [](Object& o) { o.alp = 1; }, true);
// Can be seen and pressed from now on.
inline constexpr ChangeWord Reveal([](Object& o) { o.alp = 1, o.input = o.active = true; },
                                   [](Object& o) { o.alp = 0, o.input = o.active = false; }, true);
// Can be pressed from now on, or no longer.
inline constexpr ChangeWord Enable([](Object& o) { o.input = o.active = true; },
                                   [](Object& o) { o.input = false; });
inline constexpr ChangeWord Disable([](Object& o) { o.input = false; }, [](Object& o) { o.input = true; });
inline constexpr ChangeWord Run([](Object& o) { o.alp = 1, o.playing = true; },
                                [](Object& o) { o.alp = 0, o.playing = false; });
// A clip that shows its last picture, or will when it has played.
inline constexpr ChangeWord Ended([](Object& o) { o.alp = 1, o.frame = o.playing ? o.frame : 999; },
                                  [](Object& o) { o.alp = 0; });
inline constexpr ChangeWord Delete(Change::Kind::destroy);
inline constexpr ChangeWord Give(Change::Kind::give);      // an item comes into the inventory
inline constexpr ChangeWord Remove(Change::Kind::remove);  // an item leaves the inventory

// An item flies from an object into the inventory, alone or as a piece of another item.
Change GiveFrom(const std::string& object, Name item, Name piece_of = {});
Change Hang(Name object, Name parent);
Change Picture(Name object, Name path);  // below the game folder, without its ending
Change Lay(Name object, Point at);
