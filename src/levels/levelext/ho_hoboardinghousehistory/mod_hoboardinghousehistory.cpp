// The caretaker won't tell what happened in the boarding house, so he draws it: five sheets, each with its
// part of the story, whose coloured words are to be found on it. At last something else hangs in the reeds.
#include "content/story_room.h"
#include "interface/int_lock.h"
#include "interface/task_list.h"
#include "interface/timing.h"
#include "rules/progress.h"
#include "rules/searches.h"

// Tell() is the search's callback for changes: it recolours the words and, when Page() no longer
// agrees with shown_, hands over to TurnTo(), which moves the sheets by way of Grow().
class ho_hoboardinghousehistory : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override;
  void PreOpen() override;
  void Tell();
  void TurnTo(int page);
  void DrawMark(const Action& end);
  void Grow(int page, double to, double start, double end, const Action& then = {});
  int Page() const;

  bool is_new_ = false;
  int shown_ = 0;  // page, the reeds after the last; 0: none yet
};

namespace {

constexpr char own[] = "hoboardinghousehistory", win[] = "win_hoboardinghousehistory";
constexpr char sickle[] = "spr_hoboardinghousehistory_obj6_1",
               drawing[] = "anm_hoboardinghousehistory_mark_write",
               drawn[] = "anm_hoboardinghousehistory_mark_static";
// Twelve words in all, which with obj6_1 make the thirteen tasks in Describe(). A change here
// needs the same change there.
constexpr int words_on[] = {2, 2, 3, 2, 3}, history_pages = std::size(words_on);
constexpr Colour open_word{0.55, 0.2, 0.2}, found_word{0.62, 0.61, 0.56};

std::string Of(const char* kind, int page) {
  return std::string(kind) + "_" + own + "_page" + std::to_string(page);
}
std::string HistorySheet(int page) { return Of("obj", page); }
std::string SmallSheet(int page) { return Of("spr", page) + "_mini"; }
// Thing(3, 2) gives spr_hoboardinghousehistory_obj3_2, the form in which Page() and Tell() look a
// word up among those found.
std::string Thing(int page, int word) {
  return std::string("spr_") + own + "_obj" + std::to_string(page) + "_" + std::to_string(word);
}

}  // namespace

void ho_hoboardinghousehistory::Describe() {
  has_map = false;
  search({.host = "plankedfootway",
          .after = {"use_paper_1", "use_inkpen_1"},
          .tasks = {"obj1_1", "obj1_2", "obj2_1", "obj2_2", "obj3_1", "obj3_2", "obj3_3", "obj4_1", "obj4_2",
                    "obj5_1", "obj5_2", "obj5_3", "obj6_1"},
          .changed = [this] { Tell(); },
          .prize = "sickle4",
          .new_task = "task4_6",
          .room_after = {Give({"inkpen", "paper"})}});
  for (int page = 1; page <= history_pages; ++page) {
    props.Need(Kind::sprite, HistorySheet(page), "sheet");
    props.Need(Kind::sprite, SmallSheet(page), "small");
  }
  props.Need(Kind::clip, drawing, "clip");
  props.Need(Kind::clip, drawn, "clip");
}

void ho_hoboardinghousehistory::PreOpen() {
  StoryRoom::PreOpen();
  // Until the win event has started the mark stays hidden, and DrawMark() shows it when its clip
  // has ended.
  is_new_ = !Get<Progress>().IsEventStart(win);
  scene[drawn].visible = !is_new_;
}

// The first on which something is left to find.
int ho_hoboardinghousehistory::Page() const {
  // With obj1_1, obj1_2 and obj2_1 found this gives 2. A word found on a later sheet changes
  // nothing while an earlier sheet lacks one; with all twelve found the result is 6, which stands
  // for the reeds.
  const std::set<std::string> found = Get<Searches>().Found(own);
  for (int page = 1; page <= history_pages; ++page)
    for (int word = 1; word <= words_on[page - 1]; ++word)
      if (!found.contains(Thing(page, word))) return page;
  return history_pages + 1;
}

void ho_hoboardinghousehistory::Tell() {
  const int page = Page();
  const std::set<std::string> found = Get<Searches>().Found(own);
  for (int told = 1; told <= history_pages; ++told)
    for (int word = 1; word <= words_on[told - 1]; ++word)
      scene[Of("txt", told) + "_task"].param[size_t(word) - 1] =
          InText(found.contains(Thing(told, word)) ? found_word : open_word);
  // A change that leaves the page the same only recolours words, so no sheet is animated twice.
  if (page != shown_) TurnTo(page);
  // Comes after TurnTo(), which has by now brought shown_ up to date.
  scene[sickle].input = shown_ > history_pages;
}

void ho_hoboardinghousehistory::TurnTo(int page) {
  // The new page is noted before anything moves, so a Tell() during the animation doesn't start
  // the same turn again.
  const int before = std::exchange(shown_, page);
  // The action does nothing itself: its capture carries the hold, which lasts as long as some copy
  // of the action does. It goes to the animation that ends last.
  const Action turned = [held = Get<int_lock>().Hold()] {};
  for (int other = 1; other <= history_pages; ++other) scene[SmallSheet(other)].alp = other == page ? 1 : 0;
  if (page > history_pages) {
    scene[sickle].alp = 1;
    scene[std::string("txt_") + own + "_taskpanel"].text = std::string("tsk_") + own + "_task2";
    // When before is 0, all words were found earlier and no sheet lies there to be taken away.
    if (before > 0) Grow(before, 0, 1.4, 2, turned);
  } else if (before > 0) {
    Grow(before, 0, 1.4, 2);  // what was found last is still on its way
    // The old sheet is gone at 2 and this one starts at 2.4, so the two don't overlap.
    Grow(page, 1, 2.4, 3, turned);
  } else if (std::exchange(is_new_, false)) {
    DrawMark([=, this] { Grow(page, 1, 1, 1.6, turned); });
  } else {
    Grow(page, 1, 0, 0, turned);
  }
}

void ho_hoboardinghousehistory::DrawMark(const Action& end) {
  playback.PlayClip(drawing, "aud_mark_draw", [this, end] {
    scene[drawn].visible = true;
    end();
  });
}

// A sheet is laid down, or taken away.
void ho_hoboardinghousehistory::Grow(int page, double to, double start, double end, const Action& then) {
  const std::string sheet = HistorySheet(page);
  // Input changes at once, so a sheet on its way out no longer takes any.
  scene[sheet].input = to > 0;
  // As to is 1 or 0, 1 - to is the opposite state to start from. Grow(2, 0, 1.4, 2) keeps sheet 2
  // at full size until 1.4 and has it shrunk to nothing at 2.
  scene.Animate(sheet, scale_xy,
                {{0, Ease::linear, 1 - to, 1 - to},
                 {start, Ease::linear, 1 - to, 1 - to},
                 {end, Ease::smooth, to, to}});
  scene.Animate(sheet, &Properties::alp,
                {{0, Ease::linear, 1 - to}, {start, Ease::linear, 1 - to}, {end, Ease::smooth, to}}, then);
}

template struct Registered<ho_hoboardinghousehistory, "ho_hoboardinghousehistory">;
