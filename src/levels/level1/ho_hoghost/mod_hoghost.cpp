// Rizidur tells of the ghost, and the heroine leafs through the album that he has brought. Each page has its
// part of the story, whose coloured words are to be found on it; at the end he holds out a letter.
#include "content/story_room.h"
#include "interface/int_lock.h"
#include "interface/task_list.h"
#include "interface/timing.h"
#include "rules/searches.h"
#include "shared/audio.h"

class ho_hoghost : public StoryRoom {
  using StoryRoom::StoryRoom;

  void Describe() override;
  void PreClose() override;
  void Tell();
  void TurnTo(int page);
  void TurnLeaf(int page, int before);
  void Uncover(int page, int before);
  void ShowPage(int page);
  void ShutAlbum();
  void Fade(const std::string& object, double alp);
  void FallSilent();
  int Page() const;

  int shown_ = 0;  // page, the letter after the last; 0: none yet
};

namespace {

constexpr int words_on_page = 4, ghost_pages = 3;
constexpr double leaf_time = 1;
constexpr Name ghost_words[] = {"month", "traces", "dress", "lock", "brooch", "thread",
                                "ghost", "ring",   "star",  "call", "jewels", "house"};
constexpr char letter[] = "spr_hoghost_letter", leaf[] = "anm_hoghost_switching", give[] = "anm_hoghost_give";
constexpr const char* album[] = {"spr_hoghost_backho", "anm_hoghost_static", "anm_hoghost_over_static"};

std::string GhostSheet(int page) { return "spr_hoghost_page" + std::to_string(page); }
std::string Film(int page) { return "vid_hoghost_rizidur" + std::to_string(page); }
std::string Voice(int page) { return "aud_rizidur_" + std::to_string(page + 2) + "_voc"; }

}  // namespace

void ho_hoghost::Describe() {
  has_map = false;
  Names tasks(std::begin(ghost_words), std::end(ghost_words));
  tasks.push_back("letter");
  search({.host = "agency",
          .after = {"dlg_rizidur1"},
          .tasks = tasks,
          .tutorial = "tutorial_ho1",
          .changed = [this] { Tell(); },
          .prize = "ipfolder"});
  for (int page = 1; page <= ghost_pages; ++page) {
    props.Need(Kind::sprite, GhostSheet(page), "sheet");
    props.Need(Kind::video, Film(page), "clip");
  }
  props.Need(Kind::clip, leaf, "clip");
  props.Need(Kind::clip, give, "clip");
  props.Need(Kind::text, "txt_hoghost_taskpanel", "");
}

void ho_hoghost::PreClose() {
  StoryRoom::PreClose();
  FallSilent();
}

// The first on which something is left to find.
int ho_hoghost::Page() const {
  const std::set<std::string> found = Get<Searches>().Found("hoghost");
  for (int word = 0; word < words_on_page * ghost_pages; ++word)
    if (!found.contains(std::string("spr_hoghost_") + ghost_words[word])) return 1 + word / words_on_page;
  return ghost_pages + 1;
}

void ho_hoghost::Tell() {
  const int page = Page();
  const std::set<std::string> found = Get<Searches>().Found("hoghost");
  scene[letter].input = shown_ > ghost_pages;
  const int told = shown_ == 0 ? page : shown_;
  Object& text = scene["txt_hoghost_taskpanel"];
  text.alp = 1;
  text.text = "tsk_hoghost_page" + std::to_string(told);
  for (int i = 0; i < words_on_page && told <= ghost_pages; ++i) {
    const std::string word = ghost_words[(told - 1) * words_on_page + i];
    text.param[size_t(i)] =
        InText(found.contains("spr_hoghost_" + word) ? TASK_COMPLETED_COLOR : TASK_MARKED_COLOR);
  }
  if (page != shown_) TurnTo(page);
}

void ho_hoghost::TurnTo(int page) {
  const int before = std::exchange(shown_, page);
  if (before == 0) return page > ghost_pages ? ShutAlbum() : ShowPage(page);
  // What was found last is still on its way.
  Get<Timing>().DelayFunc(1, [this, page, before, held = Get<int_lock>().Hold()] {
    FallSilent();
    ShowPage(page);
    if (page <= ghost_pages) return TurnLeaf(page, before);
    for (const std::string& gone : {GhostSheet(before), Film(before)}) Fade(gone, 0);
  });
}

// From the right over the album's middle to the left, where it becomes the page that lies there.
void ho_hoghost::TurnLeaf(int page, int before) {
  constexpr double wide = 2.4, middle = 512, from_middle = 17 * wide;
  scene.Animate(leaf, &Properties::alp,
                {{0, Ease::linear, 1}, {0.85, Ease::linear, 1}, {1, Ease::linear, 0}});
  scene.Animate(leaf, &Properties::scale_x, {{0, Ease::linear, wide}, {1, Ease::smooth, -wide}});
  scene.Animate(leaf, &Properties::pos_x,
                {{0, Ease::linear, middle + from_middle}, {1, Ease::smooth, middle - from_middle}});
  scene.Animate(GhostSheet(page), &Properties::alp, {{0, Ease::linear, 1}});
  scene[GhostSheet(before)].input = false;
  Uncover(page, before);
}

// What the leaf's free edge has passed is the new page; before it one still sees the old one.
void ho_hoghost::Uncover(int page, int before) {
  constexpr double leaf_width = 203, wide = 1366, high = 768;
  if (scene[leaf].alp == 0) {  // it has arrived
    scene[GhostSheet(page)].crop.reset();
    for (const std::string& gone : {GhostSheet(before), Film(before)}) scene[gone].alp = 0;
    return;
  }
  const double edge = leaf_width * scene[leaf].scale_x;
  scene[GhostSheet(before)].crop = Rect{edge - wide, -high / 2, wide, high};
  scene[GhostSheet(page)].crop = Rect{edge, -high / 2, wide, high};
  Get<Timing>().DelayFunc(0, [=, this] { Uncover(page, before); });
}

void ho_hoghost::ShowPage(int page) {
  Get<Timing>().DelayFunc(leaf_time, [held = Get<int_lock>().Hold()] {});
  if (page > ghost_pages) {
    Get<Timing>().AnimPlay(give);
    for (const char* gone : album) Fade(gone, 0);
    if (!Get<Searches>().Found("hoghost").contains(letter)) Fade(letter, 1);
  } else {
    Get<Audio>().PlayAudio("sfx", "aud_blue_morph");
    Get<Audio>().PlayVoice(Voice(page), [] {});
    Get<Timing>().AnimPlay(Film(page));
    Fade(GhostSheet(page), 1);
  }
  Tell();
}

// When the game was left after the last word.
void ho_hoghost::ShutAlbum() {
  for (const char* gone : album) scene.Delete(gone);
  stage.Apply(Ended(give));
  scene[letter].alp = 1;
  Tell();
}

void ho_hoghost::Fade(const std::string& object, double alp) {
  scene[object].input = alp > 0;  // what has gone lies no longer over the rest
  scene.Animate(object, &Properties::alp, {{leaf_time, Ease::linear, alp}});
}

void ho_hoghost::FallSilent() {
  for (int page = 1; page <= ghost_pages; ++page) Get<Audio>().StopAudio("voc", Voice(page), 0.3);
  Get<Audio>().VolumeFadingOff();
}

template struct Registered<ho_hoghost, "ho_hoghost">;
