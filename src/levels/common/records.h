// The words that rooms are written with. A record states a fact about the room, once: what an event
// changes, and what is played when it happens. From it follow the live action, the rebuilding of a
// saved game, the hint, the objects' start state and their placeholders.
//
// By their names the records find everything else: the item "cipher" of the zone "cardindex" is taken
// by pressing "spr_cardindex_cipher", or used on "obj_cardindex_use_cipher" with the clip
// "anm_cardindex_use_cipher". A record says only what departs from that. When something can happen
// stands in the chapter's list of events; what waits there for a use, a press or a win is hidden until
// then.
#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "platform/object.h"

class RoomModule;

// A name written out in the code.
struct Name {
  Name() = default;
  consteval Name(const char* text) : text(text) {}
  operator std::string() const { return std::string(text); }
  bool operator==(std::string_view other) const { return text == other; }
  bool IsEmpty() const { return text.empty(); }

  std::string_view text;
};
using Names = std::vector<Name>;

// --- Changes say how things stand afterwards, never a step on the way.

struct Change {
  enum class Kind { set, destroy, give, remove };
  using Set = void (*)(Object&);

  Kind kind;
  std::vector<std::string> names;  // of objects, or of items
  Set after = nullptr;
  Set before = nullptr;  // how the objects stand until then

  bool IsOfItems() const { return kind == Kind::give || kind == Kind::remove; }
};

class ChangeWord {
 public:
  constexpr ChangeWord(Change::Set after, Change::Set before)
      : kind_(Change::Kind::set), after_(after), before_(before) {}
  constexpr explicit ChangeWord(Change::Kind kind) : kind_(kind) {}

  Change operator()(Name name) const { return To({name}); }
  Change operator()(std::initializer_list<Name> names) const { return To({names.begin(), names.end()}); }
  Change To(std::vector<std::string> names) const { return {kind_, std::move(names), after_, before_}; }
  void Apply(Object& object) const { after_(object); }

 private:
  Change::Kind kind_;
  Change::Set after_ = nullptr, before_ = nullptr;
};

inline constexpr ChangeWord Show([](Object& o) { o.alp = 1; }, [](Object& o) { o.alp = 0; });
inline constexpr ChangeWord Hide([](Object& o) { o.alp = 0; }, [](Object& o) { o.alp = 1; });
// Can be seen and pressed from now on.
inline constexpr ChangeWord Reveal([](Object& o) { o.alp = 1, o.input = o.active = true; },
                                   [](Object& o) { o.alp = 0, o.input = o.active = false; });
inline constexpr ChangeWord Run([](Object& o) { o.alp = 1, o.playing = true; },
                                [](Object& o) { o.alp = 0, o.playing = false; });
// A clip that shows its last picture.
inline constexpr ChangeWord Ended([](Object& o) { o.alp = 1, o.frame = 999; }, [](Object& o) { o.alp = 0; });
inline constexpr ChangeWord Delete(Change::Kind::destroy);
inline constexpr ChangeWord Give(Change::Kind::give);      // an item comes into the inventory
inline constexpr ChangeWord Remove(Change::Kind::remove);  // ... and leaves it

using Changes = std::vector<Change>;

// --- Steps happen once, live, one after the other; each waits for its end.

struct Step {
  using Run = std::function<void(RoomModule&, Action next)>;

  explicit Step(Run run, std::string clip = "") : run(std::move(run)), clip(std::move(clip)) {}
  Step(const Change& change);

  Run run;
  std::string clip;  // that it plays
};
using Steps = std::vector<Step>;

Step Play(const std::string& clip, const std::string& sound);  // gone afterwards, unless Ended
Step Wait(double seconds);
Step Remark(Name id);
Step CloseZone();

// --- Records

struct ZoneRecord {
  Name name;
  bool stays = false;  // the gate stays when all in the zone is done
};

struct TakeRecord {
  Name item;
  Name zone;   // none: it lies in the room itself
  Names also;  // items that are taken along
  Changes zone_after, room_after;
  Steps then;
};

struct UseRecord {
  Name item;
  Name zone;
  Steps plays;             // in place of the use clip
  bool clip_goes = false;  // the use clip does not stay on its last picture
  Changes zone_after, room_after;
  Changes zone_alone;  // while another event of its group is missing
  Name glow;           // the clip played when the place is pressed without an item, if places share it
  Name glow_sound;
  Steps then;
  bool row = true;  // false: never happens in this story
};

// Events that open something together, in whatever order they come.
struct TogetherRecord {
  Names events;
  Steps open;  // after the last of them
  Changes zone_after, room_after;
};

// Something that opens by pressing it: all its spots, or one spot several times.
struct ClickRecord {
  Name event;
  Name zone;
  Names spots;
  Steps plays;  // one for each spot, or one for each press
  Steps open;   // after the last
  Changes zone_after, room_after;
  Steps then;
};

struct NoteRecord {
  Name name;   // of the small sprite, without "spr_"
  Name takes;  // an item that lies with it and is taken first
};

// What happens by itself as soon as the events before it are done and its place is on screen.
struct StoryRecord {
  Name event;
  Name zone;  // none: the room's own view
  Steps plays;
  Changes zone_after, room_after;
  Steps then;
};
