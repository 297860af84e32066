/*
 * Lets a thing in a search be found only when its pieces are in place or its cover is open.
 * Without pieces the spot is pressed, which leads to Open; with pieces, loose sprites are dragged
 * to it, and Drop sends them on to Fits or back to where they lay. Both ways report to Searches,
 * which alone knows the progress: IsDone compares Needed with what is freed there. Restore brings
 * the scene in line with that, after a move as well as for a search that was left.
 */
#include "content/search_free.h"

#include <algorithm>

#include "interface/interface.h"
#include "interface/timing.h"
#include "rules/remarks.h"
#include "rules/searches.h"
#include "shared/audio.h"

namespace {

constexpr double place_time = 0.3;
constexpr double answer_time = 0.4;  // the place lights up, and then she speaks
constexpr double above_all = 100;

// "use_obj_1" for a thing that pieces are missing from, and of a single piece "use_obj_3_1".
std::string WhatIsDone(const FreeRecord& record) {
  // The task "obj_1" without pieces gives "clk_obj_1". Both prefixes have four characters, and the
  // constructor counts on that when it cuts them off for the glow.
  if (record.pieces.empty()) return "clk_" + record.task;
  return "use_" + std::string(record.pieces.size() == 1 ? record.pieces.front() : record.task);
}

}  // namespace

// The class declares what_ before spot_, clip_ and glow_, and members are built in that order, so
// it is ready for them. With the search "a" and what_ "use_obj_1", the glow is "anm_a_obj_1_hh".
Freeing::Freeing(StoryPlace& place, const std::string& search, const FreeRecord& record)
    : place_(place),
      scene_(place.scene),
      record_(record),
      search_(search),
      what_(WhatIsDone(record)),
      spot_("obj_" + search + "_" + what_),
      clip_("anm_" + search + "_" + what_),
      glow_("anm_" + search + "_" + what_.substr(4) + "_hh") {}

void Freeing::Make() {
  const bool by_pieces = !record_.pieces.empty();
  place_.props.Need(Kind::plain, spot_, by_pieces ? "place" : "shut");
  if (scene_.Exists(clip_)) place_.props.Need(Kind::clip, clip_, "clip");
  if (!by_pieces) return place_.props.Press(spot_, CURSOR_HAND, [this] { Open(); });
  place_.props.Need(Kind::clip, glow_, "glow", "", spot_);
  place_.props.NeedText("bbt_" + search_ + "_" + what_);
  place_.props.Press(spot_, CURSOR_USE, [this] { TellWhatIsMissing(); });
  for (const std::string piece : record_.pieces) MakePiece(piece);
}

void Freeing::MakePiece(const std::string& piece) {
  const std::string sprite = Sprite(piece), in_place = sprite + "_used";
  place_.props.Need(Kind::sprite, sprite, "tag");
  if (scene_.Exists(in_place)) place_.props.Need(Kind::sprite, in_place, "small");
  place_.props.Press(sprite, CURSOR_HAND, {});
  Object& loose = scene_[sprite];
  // Noted before any drag, as the way home for a piece that is dropped elsewhere.
  homes_[piece] = {loose.pos_x, loose.pos_y};
  loose.drag = loose.clings = true;
  loose.event_dragstart = [this, sprite] {
    // A piece can be caught while it still glides home; that movement must end, or it would pull
    // against the hand.
    scene_.StopAnimation(sprite, pos_xy);
    scene_[sprite].pos_z = above_all;
    place_.Get<Audio>().PlayAudio("sfx", "audio/aud_drag_ho");
  };
  loose.event_drop = [this, piece](const Event& drop) { Drop(piece, drop.is_by_hand); };
}

void Freeing::Drop(const std::string& piece, bool is_by_hand) {
  const std::string sprite = Sprite(piece);
  // Only a drop by hand can fit or bring a remark. Any other sends the piece home silently, even
  // from above the spot.
  if (is_by_hand && scene_.Overlap(sprite, spot_)) return Fits(piece);
  if (is_by_hand) TellWhatIsMissing();
  const Point home = homes_[piece];
  place_.Get<Audio>().PlayAudio("sfx", "audio/aud_drop_ho");
  scene_.Animate(sprite, pos_xy, {{place_time, Ease::smooth, home.x, home.y}},
                 [this, sprite] { scene_[sprite].pos_z = 0; });
}

void Freeing::Fits(const std::string& piece) {
  const std::string sprite = Sprite(piece), in_place = sprite + "_used";
  scene_.Delete(sprite);
  // Freed before its picture appears, so that IsDone below counts this piece already.
  place_.Get<Searches>().Free(piece);
  if (!scene_.Exists(in_place)) return Uncover();
  // After the last piece the spot takes no more presses while the picture fades in; before that it
  // stays open for the others.
  scene_[spot_].input = !IsDone();
  place_.Get<Audio>().PlayAudio("sfx", record_.sound);
  scene_.Animate(in_place, &Properties::alp, {{place_time, Ease::smooth, 1}}, [this] { Restore(); });
}

void Freeing::Open() {
  place_.Get<Searches>().Free(record_.task);
  Uncover();
}

// Until all has moved, the spot keeps presses from what lies below.
void Freeing::Uncover() {
  scene_[spot_].event_mdown = {};
  scene_.Animate(spot_, &Properties::alp, {{appear_time, Ease::linear, 0}});
  place_.playback.PlayClip(clip_, record_.sound, [this] { Restore(); });
}

void Freeing::TellWhatIsMissing() {
  if (IsDone()) return;
  place_.Get<Timing>().AnimPlay(glow_, {}, record_.glow_sound);
  // Nothing waits for that: who searches is quick, and may have left or put it in place by then.
  place_.Get<Timing>().DelayFunc(answer_time, [this] {
    // IsDone has to come first: when all is freed, Restore deletes the spot that the next
    // condition reads.
    if (!IsDone() && place_.platform.input().IsOpen(scene_[spot_]) &&
        !place_.Get<Interface>().IsPlaceHidden())
      place_.Get<Remarks>().ShowBbt("bbt_" + search_ + "_" + what_);
  });
}

bool Freeing::IsFor(const std::string& task) const {
  return record_.task == task || std::ranges::find(record_.also, task, &Name::text) != record_.also.end();
}

std::vector<std::string> Freeing::Needed() const {
  // Open frees the task itself, so IsDone works alike with and without pieces.
  if (record_.pieces.empty()) return {record_.task};
  return {record_.pieces.begin(), record_.pieces.end()};
}

bool Freeing::IsDone() const {
  const std::set<std::string> freed = place_.Get<Searches>().Freed(search_);
  return std::ranges::all_of(Needed(), [&](const std::string& what) { return freed.contains(what); });
}

void Freeing::Restore() {
  for (const std::string& what : place_.Get<Searches>().Freed(search_)) {
    // The list is that of the whole search, so it also holds names that are no pieces of this
    // thing.
    if (!homes_.contains(what)) continue;
    scene_.Delete(Sprite(what));
    scene_[Sprite(what) + "_used"].alp = 1;
  }
  if (!IsDone()) return;
  scene_.Delete(spot_);
  scene_.Delete(glow_);
  place_.stage.Apply(Ended.To({clip_}));
}

// Each inner list is one action: a spot to press, or a piece and then the spot it goes to. Pieces
// that are in place already are not left out.
std::vector<std::vector<std::string>> Freeing::Hints() const {
  if (record_.pieces.empty()) return {{spot_}};
  std::vector<std::vector<std::string>> hints;
  for (const std::string piece : record_.pieces) hints.push_back({Sprite(piece), spot_});
  return hints;
}
