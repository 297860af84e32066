/*
 * Goes through what a place's facts name and sees that each object, text and clip is known to the
 * checks and, once Begin has run, stands in the scene. NeedSteps and NeedChanged walk the steps
 * and their changes and pass each name on to Need, NeedDrawn or NeedText. Before Begin there are
 * no placeholders, so Need only reports names. Press and PressGate then give the objects their
 * handlers.
 */
#include "content/props.h"

#include "content/check.h"
#include "content/story_place.h"
#include "interface/int_popup.h"
#include "rules/gates.h"
#include "rules/items.h"
#include "rules/key_tasks.h"

Props::Props(StoryPlace& place) : place_(place), scene_(place.scene) {}

void Props::Begin() {
  placeholders_.emplace(scene_, place_.name);
  // From here on a missing object is reported only if the room's view exists; in a room without
  // one, placeholders are expected.
  is_drawn_ = scene_.Exists(place_.View());
}

void Props::Need(Kind kind, const std::string& object, const std::string& look, const std::string& title,
                 const std::string& beside) {
  if (object.empty()) return;
  // This has to come before the placeholder is made, or the object would exist by then and a
  // misspelt name would go unnoticed.
  NeedDrawn(object);
  if (!title.empty()) NeedText(title);
  if (placeholders_) placeholders_->Need(kind, object, look, title, beside);
}

std::string Props::InView(const std::string& thing) const {
  return "spr_" + place_.Own() + "_" + GetObjectName(thing);
}

std::string Props::NeedInView(const std::string& thing) {
  const std::string small = InView(thing);
  // In a drawn room the small picture is optional, and none is made up for it. Callers get the
  // name in both cases, whether or not the object exists.
  if (is_drawn_)
    place_.Get<Check>().MayHave(small);
  else
    Need(Kind::sprite, small, "small");
  return small;
}

void Props::NeedSteps(const Steps& steps, const std::string& event) {
  for (const Step& step : steps) {
    NeedSteps(step.inside, event);
    if (step.prepare) step.prepare(place_);
    if (step.task) place_.Get<KeyTasks>().KeyTaskFollows(event, *step.task);
    if (step.IsClip()) {
      Need(Kind::clip, step.names, "clip");
      scene_[step.names].alp = 0;  // playing shows it
    }
    NeedChanged(step.changes);
    const std::string prefix = GetObjectPrefix(step.names);
    const std::vector<std::string> after = place_.outcomes.GetGroups().With(event);
    if (prefix == "bbt" || prefix == "str") {
      NeedText(step.names);
    } else if (prefix == "get") {
      place_.Get<Check>().Needs(step.names, place_.name);
      // Without an event there is nothing that the taking could go along with, so only the check
      // above hears of it.
      if (event.empty()) continue;
      std::vector<std::string> with = after;
      std::erase(with, step.names);  // it may belong to their group itself
      place_.game.taken_along.push_back({step.names, place_.name, with});
    } else if (prefix == "rm" || prefix == "ho" || prefix == "mg") {
      place_.Get<Check>().Leads({place_.name, step.names, after});
    }
  }
}

void Props::NeedChanged(const Changes& changes) {
  Check& check = place_.Get<Check>();
  for (const Change& change : changes) {
    for (const std::string& changed : change.names) {
      if (change.kind == Change::Kind::give) {
        place_.Get<Items>().ItemMake(changed);
        check.Gives(changed, place_.name);
        if (!change.flies.empty()) NeedDrawn(change.flies);
      } else if (change.kind == Change::Kind::remove) {
        check.Uses(changed, place_.name);
      } else if (change.kind == Change::Kind::set) {
        Need(Kind::sprite, changed, "open");
        // Need comes first, as it may have just made the object whose parent and look are asked
        // for here. In an undrawn room only a zone's sprite that is no note gets a small picture.
        // In a drawn room every seen change is asked about, since NeedInView makes nothing there.
        const bool lies_in_zone = scene_.Parent(changed).starts_with("zz_") &&
                                  GetObjectPrefix(changed) == "spr" && scene_[changed].look != "note";
        if (change.is_seen && (lies_in_zone || is_drawn_)) NeedInView(changed);
      } else {
        NeedDrawn(changed);
      }
    }
  }
}

void Props::NeedDrawn(const std::string& object) {
  place_.Get<Check>().Names(object, place_.name, is_drawn_ && !scene_.Exists(object));
}

void Props::NeedText(const std::string& id) { place_.Get<Check>().NeedsText(id, place_.name); }

void Props::Press(const std::string& object, CursorId cursor, Action press, const std::string& title) {
  Object& pressed = scene_[object];
  pressed.input = true;
  pressed.event_mdown = std::move(press);
  pressed.event_menter = [&place = place_, cursor, title] {
    place.Get<Cursors>().SetCursor(cursor);
    if (!title.empty()) place.Get<int_popup>().PopupShow(title);
  };
  pressed.event_mleave = [&place = place_] { place.Get<Cursors>().SetCursor(CURSOR_DEFAULT); };
}

void Props::PressGate(const std::string& gate, CursorId cursor, Action press, const std::string& title) {
  // No title is passed on, because both pointer handlers that Press sets are replaced below: Gates
  // gets the title and the gate instead.
  Press(gate, cursor, std::move(press));
  scene_[gate].event_menter = [=, &place = place_] {
    place.Get<Gates>().GateMouseEnter(cursor, title, gate);
  };
  scene_[gate].event_mleave = [=, &place = place_] { place.Get<Gates>().GateMouseLeave(gate); };
  const std::string light = gate + "_focus";
  place_.Get<Check>().MayHave(light);
  // A light from the scene file is kept as it is. Otherwise a drawn gate gets one of its own size,
  // attached to it and invisible at first.
  if (scene_.Exists(light) || !is_drawn_) return;
  const Size size = scene_.DrawSize(gate);
  Object& made = scene_.Create(Kind::sprite, light);
  made.look = "gleam";
  made.draw_width = size.w;
  made.draw_height = size.h;
  made.blendmode = 2;
  made.alp = 0;
  scene_.Attach(light, gate);
}
