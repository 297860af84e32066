/*
 * Turns a profile into JSON and back so that a value that can't be read costs only itself. The
 * Fields templates name the stored members of each struct once, and the overloads of Read and
 * Stored walk them, going down into nested structs. ProfileFromJson reads over a copy of the
 * defaults, moves fields of an older layout to their story, sets aside what it doesn't know and
 * reports what was lost. ToJson writes the known fields and puts the set-aside ones back among
 * them.
 */
#include "shared/profile.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "shared/chapters.h"

using Json = nlohmann::json;

namespace {

using Sections = std::map<std::string, ProgressSection, std::less<>>;

// Declared ahead for the templates that walk Fields: they meet the progress map as a member, and
// lookup by argument doesn't reach into this unnamed namespace, so a later declaration would not
// be found.
void Read(const Json& json, Sections& progress);
Json Stored(const Sections& progress);

// One place names all that is stored; it serves for reading and for writing.
template <class Visit>
void Fields(TutorialRecord& tutorial, Visit visit) {
  // The strings are the keys in the save. After a renaming, a value under the old key is no longer
  // read, only carried along as unknown.
  visit("wanted", tutorial.wanted);
  visit("shown", tutorial.shown);
}

template <class Visit>
void Fields(ProgressCommon& common, Visit visit) {
  visit("gamestart", common.gamestart);
  visit("gamewin", common.gamewin);
  visit("chapter", common.chapter);
  visit("currentroom", common.currentroom);
  visit("hinttimer", common.hinttimer);
  visit("task_current", common.task_current);
  visit("task_is_new", common.task_is_new);
  visit("strategy_guide_page", common.strategy_guide_page);
  visit("tutorial", common.tutorial);
  visit("looked_at", common.looked_at);
}

template <class Visit>
void Fields(CustomGameMode& mode, Visit visit) {
  visit("skip", mode.skip);
  visit("hint", mode.hint);
  visit("cursor", mode.cursor);
  visit("plus_inv", mode.plus_inv);
  visit("sparkle_area", mode.sparkle_area);
  visit("tutorial", mode.tutorial);
  visit("tasks", mode.tasks);
  visit("text", mode.text);
  visit("hint_value", mode.hint_value);
  visit("skip_value", mode.skip_value);
}

template <class Visit>
void Fields(Project& project, Visit visit) {
  visit("name", project.name);
  visit("version", project.version);
}

template <class Visit>
void Fields(Feats& feats, Visit visit) {
  visit("minigames", feats.minigames);
  visit("scenes", feats.scenes);
  visit("quick_minigames", feats.quick_minigames);
  visit("quick_scenes", feats.quick_scenes);
  visit("hints", feats.hints);
  visit("modes", feats.modes);
}

template <class Visit>
void Fields(Replayed& replayed, Visit visit) {
  visit("place", replayed.place);
  visit("won", replayed.won);
  visit("left", replayed.left);
  visit("kind", replayed.kind);
  visit("number", replayed.number);
}

// The member `unknown` is not listed, as ToJson merges it into the table itself. A new member that
// is missing here is neither saved nor read.
template <class Visit>
void Fields(ProfileTable& profile, Visit visit) {
  visit("project", profile.project);
  visit("gamemode", profile.gamemode);
  visit("gamemode_custom", profile.gamemode_custom);
  visit("inventory_autohide", profile.inventory_autohide);
  visit("agreed", profile.agreed);
  visit("currentprogress", profile.currentprogress);
  visit("progress", profile.progress);
  visit("bonusunlock", profile.bonusunlock);
  visit("secretunlock", profile.secretunlock);
  visit("puzzle_page", profile.puzzle_page);
  visit("achievements", profile.achievements);
  visit("untold", profile.untold);
  visit("feats", profile.feats);
  visit("collection", profile.collection);
  visit("finished", profile.finished);
  visit("level", profile.level);
  visit("bbt", profile.bbt);
  visit("wrongapply", profile.wrongapply);
  visit("replayed", profile.replayed);
  visit("expedition_page", profile.expedition_page);
  visit("previous_scene", profile.previous_scene);
  visit("bot_level", profile.bot_level);
  visit("notification_test", profile.notification_test);
}

// --- Reading

void Read(const Json& json, bool& value) {
  // As in the other overloads, a value of the wrong type leaves what was there, which is the
  // default.
  if (json.is_boolean()) value = json;
}
void Read(const Json& json, std::string& value) {
  if (json.is_string()) value = json;
}
void Read(const Json& json, double& value) {
  if (json.is_number() && std::isfinite(json.get<double>())) value = json;
}
void Read(const Json& json, int& value) {
  // Goes through double so that the range can be checked before the cast: 3000000000 is refused
  // and keeps the old value, 2.7 becomes 2.
  double number = value;
  Read(json, number);
  if (std::abs(number) <= std::numeric_limits<int>::max()) value = int(number);
}
template <class Names>
  requires std::same_as<typename Names::value_type, std::string>
void Read(const Json& json, Names& names) {
  if (!json.is_array()) return;
  // An array replaces the default list instead of adding to it; entries that are no strings are
  // left out. Inserting at the end suits both a vector, which keeps the order, and a set.
  names.clear();
  for (const Json& name : json)
    if (name.is_string()) names.insert(names.end(), name);
}
void Read(const Json& json, std::map<std::string, int>& numbers) {
  if (!json.is_object()) return;
  // The key is made even when its number can't be read: {"a": "x"} gives a = 0 if there was no "a"
  // before.
  for (const auto& [key, value] : json.items()) Read(value, numbers[key]);
}
void Read(const Json& json, std::map<std::string, Json>& states) {
  if (!json.is_object()) return;
  for (const auto& [key, state] : json.items())
    if (state.is_object() || state.is_null()) states[key] = state;
}

// Takes the structs that have a Fields overload. A key that is missing leaves its member alone, so
// older saves get the defaults for newer fields.
template <class T>
  requires requires(T& t) { Fields(t, [](const char*, auto&) {}); }
void Read(const Json& json, T& fields) {
  if (!json.is_object()) return;
  Fields(fields, [&](const char* name, auto& value) {
    if (const auto found = json.find(name); found != json.end()) Read(*found, value);
  });
}

// Nothing where something else stands, so that it costs only itself.
const Json& Part(const Json& json, const char* name) {
  // Static because a reference to it is returned.
  static const Json none = Json::object();
  const auto found = json.is_object() ? json.find(name) : json.end();
  return found != json.end() && found->is_object() ? *found : none;
}

// No play writes anything but 0 and 1; the events after this one tell if it was done.
int Flag(const Json& event, const char* name) {
  const Json value = event.is_object() ? event.value(name, Json()) : Json();
  // Both 1 and true count as set; a 2 or a text gives 0.
  return value == 1 || value == true;
}

void Read(const Json& json, Sections& progress) {
  if (!json.is_object()) return;
  for (const auto& [type, stored] : json.items()) {
    // The section comes into being even if nothing in it can be read; HasLostStory tells such a
    // case from a section that is new.
    ProgressSection& section = progress[type];
    Read(Part(stored, "common"), section.common);
    for (const auto& [name, event] : Part(stored, "events").items()) {
      const bool has_state = event.is_object() && event.contains("state") && event["state"].is_object();
      section.events[name] = {Flag(event, "done"), Flag(event, "start"), has_state ? event["state"] : Json()};
    }
  }
}

// Something else stands where the events of a story were.
bool HasLostStory(const Json& table) {
  const auto is_odd = [](const Json& json, const char* name) {
    return json.contains(name) && !json[name].is_object();
  };
  // Only a thing of the wrong type counts as lost. A table without "progress", or a section
  // without "events", has lost nothing.
  if (is_odd(table, "progress")) return true;
  const Json& progress = Part(table, "progress");
  return std::ranges::any_of(
      progress, [&](const Json& section) { return !section.is_object() || is_odd(section, "events"); });
}

// --- Writing. Each overload gives the value that is stored.

Json Stored(const auto& value) { return value; }
// JSON has no infinity and no NaN; the library would write null for them.
Json Stored(double value) { return std::isfinite(value) ? Json(value) : Json(0); }

// Being constrained, this wins over the plain overload above for each struct that has Fields.
template <class T>
  requires requires(T& t) { Fields(t, [](const char*, auto&) {}); }
Json Stored(const T& fields) {
  Json json = Json::object();
  // Fields takes its struct as non-const because reading shares it. The visitor here sees const
  // values, so the cast lets nothing be changed.
  Fields(const_cast<T&>(fields), [&](const char* name, const auto& value) { json[name] = Stored(value); });
  return json;
}

Json Stored(const Sections& progress) {
  Json json = Json::object();
  for (const auto& [type, section] : progress) {
    Json events = Json::object();
    for (const auto& [name, event] : section.events) {
      events[name] = {{"done", event.done}, {"start", event.start}};
      if (!event.state.is_null()) events[name]["state"] = event.state;
    }
    json[type] = {{"common", Stored(section.common)}, {"events", events}};
  }
  return json;
}

// What stands in a table and not in what is known of it.
Json Unknown(const Json& table, const Json& known) {
  // Stays null until something is found, which is how the recursion skips tables with nothing new
  // in them. From {"level": 3, "x": 1} against {"level": 0} comes {"x": 1}: the key decides, not
  // the value.
  Json unknown;
  for (const auto& [key, value] : table.items()) {
    const auto found = known.find(key);
    if (key == "state" || key == "left") continue;  // no version adds to these
    if (found == known.end())
      unknown[key] = value;
    else if (value.is_object() && found->is_object())
      if (Json inside = Unknown(value, *found); !inside.is_null()) unknown[key] = std::move(inside);
  }
  return unknown;
}

// The other way round: where both tell something, it is the known that counts.
void Add(const Json& unknown, Json& known) {
  // Goes down only where both sides are objects: {"feats": {"x": 1}} added to {"feats": {"hints":
  // 2}} gives feats both keys. A null has no items and adds nothing.
  for (const auto& [key, value] : unknown.items()) {
    const auto found = known.find(key);
    if (found == known.end())
      known[key] = value;
    else if (value.is_object() && found->is_object())
      Add(value, *found);
  }
}

bool Holds(const Json& whole, const Json& part) {
  if (whole.is_array() && part.is_array())  // most are sets: their order tells nothing
    return std::ranges::all_of(part, [&](const Json& each) { return std::ranges::count(whole, each) > 0; });
  // The test goes one way: `whole` may have more keys than `part`, such as defaults for fields
  // that an older save lacks. Numbers are compared by value, so 3 and 3.0 are equal.
  if (!whole.is_object() || !part.is_object()) return whole == part;
  for (const auto& [key, value] : part.items())
    if (const auto found = whole.find(key); found == whole.end() || !Holds(*found, value)) return false;
  return true;
}

// Both stories once had one task, one page of the guide and one list of tips in common.
void Separate(Json& table, Profile& profile) {
  // This key at the top of the table marks the older layout; now it stands in each section's
  // "common".
  if (!table.contains("task_current")) return;
  ProgressCommon shared;
  Read(table, shared);
  ProgressCommon &story = profile.progress["std"].common, &bonus = profile.progress["ext"].common;
  // Both stories get the tips, but the task and the page go only to the one that was being played.
  story.tutorial = bonus.tutorial = shared.tutorial;
  ProgressCommon& played = profile.currentprogress == "ext" ? bonus : story;
  played.task_current = shared.task_current;
  played.strategy_guide_page = shared.strategy_guide_page;
  // If these stayed, they would be kept as unknown and written back, and the next load would take
  // the save for an old one and overwrite the story's task and page.
  for (const char* field : {"task_current", "strategy_guide_page", "tutorial"}) table.erase(field);
}

}  // namespace

Json ToJson(const ProfileTable& profile) {
  Json json = Stored(profile);
  Add(profile.unknown, json);
  return json;
}

StoredProfile ProfileFromJson(Json table, const Profile& defaults) {
  StoredProfile stored{defaults};
  Profile& profile = stored.profile;
  Read(table, profile);
  if (profile.gamemode < casual || profile.gamemode > custom) profile.gamemode = defaults.gamemode;
  // Checked before Separate, which uses currentprogress to choose the story.
  if (!profile.progress.contains(profile.currentprogress)) profile.currentprogress = defaults.currentprogress;
  Separate(table, profile);
  profile.unknown = Unknown(table, ToJson(profile));
  // The profile now has all that was read and all that was set aside, so what the table holds
  // beyond that could not be used. With "level": "x" the level stays at its default, the key is
  // known and not set aside, and the result is true; a gamemode of 9 does the same.
  stored.is_mended = !Holds(ToJson(profile), table);
  stored.has_lost_story = HasLostStory(table);
  // This and the next change come after the comparison, so that they don't count as mending.
  profile.feats.minigames.erase("oldnewspapers");  // that was a riddle once
  // A replay once stood there, too.
  if (!FirstChapterOf(profile.currentprogress)) profile.currentprogress = defaults.currentprogress;
  return stored;
}

double EventRecord::Number(const char* key) const {
  // Without an object there is nothing to search, and end() leads to the same 0 as a missing key
  // or a value that is no number.
  const auto value = state.is_object() ? state.find(key) : state.end();
  return value != state.end() && value->is_number() ? value->get<double>() : 0;
}
