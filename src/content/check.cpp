/*
 * Compares what the places have told about themselves and logs what doesn't fit together. States,
 * Names and the short methods of the header only gather; Run reads it all, so it has to come after
 * the last place has spoken. Findings pass through Report, which keeps back names that are
 * announced as still to come and notes them in `came_`. FindLeftBehind plays the chapter in
 * thought, on the rows of events and the ways alone, and touches no object.
 */
#include "content/check.h"

#include <algorithm>

#include "shared/names.h"
#include "shared/place.h"

// The first place keeps the event; a later one is reported and told who has it.
void Check::States(const std::string& event, const std::string& place) {
  const auto [first, is_new] = stated_.try_emplace(event, place);
  if (!is_new) Report(place, event, "stands already in " + first->second);
}

void Check::Names(const std::string& object, const std::string& place, bool was_missing) {
  if (was_missing) missing_objects_.emplace_back(object, place);
  objects_.insert(object);
}

// The same line is logged once, however often it is found: several ways can lead into the same
// trap.
void Check::Report(const std::string& place, const std::string& name, const std::string& fault) {
  if (to_come_.contains(name))
    came_.insert(name);
  else if (const std::string line = "mistake in " + place + ": " + name + " " + fault;
           told_.insert(line).second)
    platform.Log(line);
}

void Check::Run() {
  const auto is_in = [](const std::vector<Mention>& mentions, const std::string& name) {
    return std::ranges::find(mentions, name, &Mention::first) != mentions.end();
  };
  for (const auto& [event, place] : needed_)
    if (!stated_.contains(event))
      Report(place, event, event.starts_with("zz_") ? "is no zone" : "happens nowhere");
  // An event that comes before its own parents closes a circle: if a needs b and b needs a,
  // neither can ever happen.
  for (const ProgressRow& row : game.progress_names_room)
    if (game.AllBefore(row.parents).contains(row.event)) Report(row.place, row.event, "waits for itself");
  for (const auto& [item, place] : used_)
    if (!is_in(given_, item)) Report(place, "inv_" + item, "is used, and nothing gives it");
  for (const auto& [item, place] : given_)
    if (!is_in(used_, item)) Report(place, "inv_" + item, "is given, and nothing uses it");
  for (const auto& [id, place] : texts_)
    if (!platform.strings.Has(id) || platform.strings[id].empty()) Report(place, id, "has no text");
  // What comes along with an event happens at that moment, so its own parents must have happened
  // by then. If x needs p but comes along with q, p has to lie before q. Parents without a row are
  // passed over here.
  for (const ProgressRow& along : game.taken_along) {
    const std::set<std::string> before = game.AllBefore(along.parents);
    const ProgressRow* row = game.Row(along.event);
    for (const std::string& parent : row ? row->parents : std::vector<std::string>())
      if (!before.contains(parent) && game.Row(parent))
        Report(along.place, along.event,
               "comes along with " + along.parents.back() + ", and before " + parent);
  }
  for (const Way& way : ways_) {
    if (!hub.Find<Place>(way.to)) Report(way.from, way.to, "is no place of the chapter");
    // Between rooms the player arrives with the least he can have: the events the way asks for,
    // and the room he leaves opened.
    if (way.from.starts_with("rm_") && way.to.starts_with("rm_")) {
      std::vector<std::string> before = way.after;
      before.push_back("opn_" + GetObjectName(way.from));
      FindLeftBehind(way.to, before);
    }
    // When an event shuts a way, the player stands where that event happens. The search starts
    // there with just this event and what it needs, and sees whether anything was left behind the
    // shut way.
    if (const ProgressRow* closing = game.Row(way.until)) FindLeftBehind(closing->place, {way.until});
  }
  for (const auto& [object, place] : missing_objects_) Report(place, object, "is missing in its scene file");
  for (const std::string& place : game.room_names) {
    if (!hub.Find<Place>(place)) Report("the chapter", place, "doesn't exist");
    FindIdleObjects(place, place);
  }
  for (const std::string& zone : scene.Children("room_hub"))
    if (zone.starts_with("zz_") || zone.starts_with("deploy_")) FindIdleObjects(zone, zone);
  // Has to stay last: `came_` is complete only when every other comparison has reported.
  for (const std::string& name : to_come_)
    if (!came_.contains(name))
      platform.Log("mistake in the chapter: " + name + " is here, not still to come");
}

// What is hidden or shut, and no fact ever changes.
void Check::FindIdleObjects(const std::string& parent, const std::string& place) {
  for (const std::string& child : scene.Children(parent)) {
    const Object& object = *scene.Find(child);
    // A film finds its text under a numbered id: the title `t` is looked up as `t_1`, though the
    // report names `t`.
    const std::string title = object.title + (object.look == "film" && !object.title.empty() ? "_1" : "");
    if (!title.empty() && !platform.strings.Has(title)) Report(place, object.title, "has no text");
    // In a room without a scene file, a plain object only marks where something moves to.
    if (object.kind == Kind::sprite && child.starts_with("spr_") && object.draw_width == 0)
      Report(place, child, "has neither a drawing nor a size");
    const bool is_off = !object.visible && object.kind != Kind::particles;  // these go with the lights
    const bool waits = object.alp == 0 || is_off || !object.active;
    // A hidden object that no fact names is reported alone, and its children are not visited: one
    // line stands for the whole branch.
    if (waits && !objects_.contains(child)) {
      Report(place, child, "stays hidden: no fact names it");
    } else {
      FindIdleObjects(child, place);
    }
  }
}

// Nobody may leave behind what he needs later. Somebody comes here as early as he can, and plays on. Where
// that ends, the first thing in the story that he can't do lacks something from where he can't go back to.
void Check::FindLeftBehind(const std::string& place, const std::vector<std::string>& after) {
  // `done` holds what must have happened by now and nothing optional. `reached` starts empty,
  // because places visited earlier count only if a way leads back to them.
  std::set<std::string> done = game.AllBefore(after), reached;
  // True only for a new place, so going round in a circle doesn't keep the search alive.
  const auto reach = [&](const std::string& to) {
    done.insert("opn_" + GetObjectName(to));
    return reached.insert(to).second;
  };
  // An event without a row counts as done; otherwise whatever waits for it would be stuck for
  // good.
  const auto is_done = [&](const std::string& event) { return done.contains(event) || !game.Row(event); };
  // What happens on an item goes wherever the player goes: a row in `inv_lamp` is within reach as
  // soon as `get_lamp` is done.
  const auto is_here = [&](const ProgressRow& row) {
    return reached.contains(row.place) ||
           (row.place.starts_with("inv_") && is_done("get_" + row.place.substr(4)));
  };
  // Each further round needs a new place or a new event, and both are limited, so the search ends.
  for (bool goes_on = reach(place); goes_on;) {
    goes_on = false;
    for (const Way& way : ways_)
      if (reached.contains(way.from) && std::ranges::all_of(way.after, is_done) && !done.contains(way.until))
        goes_on |= reach(way.to);
    // The first row that can't be done yet. It means something only in a round that got nowhere,
    // since a row further down may still bring what it lacks.
    const ProgressRow* stuck = nullptr;
    for (const ProgressRow& row : game.progress_names_room) {
      if (done.contains(row.event) || !is_here(row)) continue;
      if (std::ranges::all_of(row.parents, is_done))
        goes_on = done.insert(row.event).second;
      else if (!stuck)
        stuck = &row;
    }
    // With progress this starts another round; with nothing stuck it ends the search.
    if (goes_on || !stuck) continue;
    // Say a lock here needs `get_key`, whose place isn't reached: that is the thing left behind.
    // It is then taken as done, so that the search goes on and finds later traps too.
    for (const std::string& parent : stuck->parents)
      if (!is_done(parent) && !is_here(*game.Row(parent))) {
        Report(game.Row(parent)->place, parent,
               "can be left behind by who goes to " + place + ", and " + stuck->event + " needs it");
        goes_on = done.insert(parent).second;
      }
  }
}
