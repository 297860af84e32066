/*
 * Decides which explaining page may come up, and when, and keeps the player's answers in the saved
 * progress. TutorialShow hands the widget a function that chooses: Wanted rules out what is known,
 * unwanted or past, and WaitsForPlace puts off what can't be seen yet by asking again half a
 * second later. Once a button is pressed, Answer records the page and may lead on to the next one
 * in the table. A page that was put off or refused is not recorded, so it can still be asked for.
 */
#include "rules/tutorial.h"

#include <algorithm>

#include "interface/int_achievements.h"
#include "interface/int_infopanel.h"
#include "interface/int_tutorial.h"
#include "interface/timing.h"
#include "rules/composite_items.h"
#include "rules/notes.h"
#include "rules/replays.h"
#include "rules/rooms.h"
#include "rules/travel.h"
#include "rules/zones.h"
#include "shared/game_modes.h"
#include "shared/profile.h"

namespace {

// A page that is missing here is never shown. Arrow targets count as conditions: unless the name
// starts with "obj_int_", the page waits until the target is seen.
const std::map<std::string, TutorialPage> tutorial_pages = {
    {"tutorial_start", {.asks = true, .matters = true}},
    {"tutorial_page_1", {.at = {600, 350}, .arrows = {{"gzz_agency_correspondence", {0, -75}}}}},
    {"tutorial_page_2", {.at = {760, 350}, .arrows = {{"spr_correspondence_decorativehandle", {0, -50}}}}},
    {"tutorial_page_3_1",
     {.at = {226, 250},
      .arrows = {{"inv_decorativehandle", {0, -70}}, {"obj_agency_desktop_drawer", {0, -60}}}}},
    {"tutorial_deploy", {.arrows = {{"inv_ipfolder", {0, -70}}}, .matters = true}},
    {"tutorial_hint", {.arrows = {{"obj_int_button_hint_impl", {-70, -50}}}}},
    {"tutorial_ho", {.at = {600, 350}, .arrows = {{"gho_frontarea_hodecoration", {0, -80}}}}},
    {"tutorial_location",
     {.arrows = {{"grm_hall_frontarea", {25, -150}}}, .of_room = true, .next = "tutorial_map_1"}},
    {"tutorial_map_1", {.arrows = {{"obj_int_button_map_button", {90, -90}}}}},
    {"tutorial_map_2", {.at = {512, 610}, .is_local = true}},
    {"tutorial_task", {.at = {710, 480}, .arrows = {{"obj_int_button_task", {0, -50}}}}},
    {"tutorial_minigame",
     {.at = {512, 104},
      .arrows = {{"obj_int_infopanel", {0, -90}},
                 {"obj_int_button_skip_impl", {-70, -50}},
                 {"obj_int_button_reset_impl", {0, -70}}},
      .matters = true,
      .is_local = true}},
    {"tutorial_achievements",
     {.at = {512, 200}, .arrows = {{"obj_int_achievements", {-160, 0}}}, .matters = true}},
    {"tutorial_collectibles2", {.matters = true}},
    {"tutorial_collectibles", {.matters = true}},
    {"tutorial_ho1", {.at = {512, 300}, .matters = true, .is_local = true, .next = "tutorial_hint"}},
    {"tutorial_ho2", {.at = {512, 300}, .matters = true, .is_local = true}},
    {"tutorial_miniho1", {.at = {512, 300}, .matters = true, .is_local = true}},
    {"tutorial_miniho2", {.at = {512, 300}, .matters = true, .is_local = true}},
};

}  // namespace

void Tutorial::TutorialShow(const std::string& page, Action end, std::function<bool()> is_due) {
  Get<int_tutorial>().is_busy = [this] {
    return !Get<Notes>().NoteIsClose() || !Get<CompositeItems>().GetCurrentInv().empty() ||
           Get<Zones>().IsAnim();
  };
  Get<int_tutorial>().ShowPage(
      page,
      [=, this, asked_at = Here()] {
        // What is out of date ends here and, unlike an unwanted page, doesn't lead on to its next
        // one. The cast gives both returns of the lambda the same type, which a bare nullptr would
        // not.
        if (is_due && !is_due()) return static_cast<const TutorialPage*>(nullptr);
        const TutorialPage* wanted = Wanted(page, asked_at);
        if (!wanted) ShowNext(page);
        return wanted && !WaitsForPlace(page, *wanted, is_due) ? wanted : nullptr;
      },
      [=, this](const std::string& button) {
        // A page shown without is_due leaves nothing to follow, and IsFollowed is then false.
        is_followed_ = button == "skipall" || button == "no" ? nullptr : is_due;
        Answer(page, button);
      },
      std::move(end));
}

bool Tutorial::IsQuestionOpen(const std::string& page) const {
  const TutorialPage* wanted = Wanted(page, Here());
  return wanted && wanted->asks;
}

std::vector<std::string> Tutorial::Here() const {
  std::vector<std::string> places = Get<Travel>().GetPlacesShown();
  // Counts as a place, so a local page asked for over the map is past once the map closes.
  if (Get<Interface>().GetIntShown() == "int_map") places.push_back("int_map");
  return places;
}

const TutorialPage* Tutorial::Wanted(const std::string& name,
                                     const std::vector<std::string>& asked_at) const {
  const auto found = tutorial_pages.find(name);
  const TutorialRecord& record = zt_global.Played().common.tutorial;
  const bool is_story = !hub.is_inmenunow && !Get<Replays>().IsOn();
  if (found == tutorial_pages.end() || !is_story || record.shown.contains(name) ||
      !platform.config.Flag("tutorial") || !Get<GameModes>().Has(&CustomGameMode::tutorial))
    return nullptr;

  const TutorialPage& page = found->second;
  // Once tutorial_map_1 has been shown, for example, tutorial_location is not wanted any more.
  if (record.shown.contains(page.next)) return nullptr;  // who knows that needs no word on how to come there
  // While the question is unanswered only a page that asks passes, and afterwards none that does.
  // Of the others, "everything" lets all through, "matters" those marked so, and "nothing" none.
  const bool is_wanted = page.asks ? record.wanted == TutorialRecord::unasked
                                   : record.wanted == TutorialRecord::everything ||
                                         (record.wanted == TutorialRecord::matters && page.matters);
  // A local page needs exactly the same places as when it was asked for; one of a room only needs
  // that room, so a zone opened over it meanwhile does no harm.
  const bool is_past = (page.is_local && asked_at != Here()) ||
                       (page.of_room && !std::ranges::count(asked_at, Get<Rooms>().GetCurrent())) ||
                       (name == "tutorial_achievements" && !Get<int_achievements>().IsThere());
  return is_wanted && !is_past ? &page : nullptr;
}

// What speaks of a thing that isn't seen now comes when the player is back there, unless the thing is used up
// by then. Controls may be on their way. Over the map and over a puzzle come only their own.
bool Tutorial::WaitsForPlace(const std::string& name, const TutorialPage& page,
                             const std::function<bool()>& is_due) {
  const bool is_covered =
      !page.is_local && (Get<Interface>().IsPlaceHidden() || Get<int_infopanel>().IsThere());
  const auto hidden = std::ranges::find_if(page.arrows, [this](const TutorialArrow& arrow) {
    return !arrow.target.starts_with("obj_int_") && !Get<int_tutorial>().IsSeen(arrow.target);
  });
  if (!is_covered && hidden == page.arrows.end()) return false;
  // Only the first hidden target is waited for; a further one is found at the next try.
  const std::string place = is_covered ? "" : hidden->target;
  // For a target without a parent no new try is set, yet the page isn't shown either. `end` is not
  // passed on, so a retry can't run it a second time.
  if (is_covered || !scene.Parent(place).empty())
    Get<Timing>().DelayFunc(0.5, [=, this] { TutorialShow(name, {}, is_due); }, place, "tmr_" + name);
  return true;
}

void Tutorial::Answer(const std::string& page, const std::string& button) {
  TutorialRecord& record = zt_global.Played().common.tutorial;
  record.shown.insert(page);
  // Any other button means everything while the question is open, and changes nothing later. After
  // "no", tutorial_deploy still comes, since it matters, while tutorial_ho doesn't.
  if (button == "skipall")
    record.wanted = TutorialRecord::nothing;
  else if (button == "no")
    record.wanted = TutorialRecord::matters;
  else if (record.wanted == TutorialRecord::unasked)
    record.wanted = TutorialRecord::everything;
  // Comes last, because Wanted checks the next page against the record just written.
  if (button == "yes" || button == "empty") ShowNext(page);
}

void Tutorial::ShowNext(const std::string& page) {
  const auto found = tutorial_pages.find(page);
  if (found != tutorial_pages.end() && !found->second.next.empty()) TutorialShow(found->second.next);
}
