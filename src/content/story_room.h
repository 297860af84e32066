// A story room or a hidden-object scene, written as a list of facts. A fact is stated once; from it follow
// the live action, the rebuilding of a saved game, the hint, the order of the story, the objects' start state
// and their placeholders.
//
// By their names the facts find everything else: the item "cipher" of the zone "cardindex" is taken by
// pressing "spr_cardindex_cipher", or used on "obj_cardindex_use_cipher" with the clip
// "anm_cardindex_use_cipher". A record says only what departs from that. What waits for a use, a press or a
// win before it is hidden until then.
#pragma once

#include "content/click.h"
#include "content/clue.h"
#include "content/collect.h"
#include "content/comment.h"
#include "content/door.h"
#include "content/film.h"
#include "content/loupe.h"
#include "content/minigame.h"
#include "content/note.h"
#include "content/puzzle.h"
#include "content/room_record.h"
#include "content/search.h"
#include "content/story.h"
#include "content/story_place.h"
#include "content/take.h"
#include "content/talk.h"
#include "content/tip.h"
#include "content/use.h"
#include "content/zone.h"

class StoryRoom : public StoryPlace {
 public:
  using StoryPlace::StoryPlace;

  void PreOpen() override;
  void Open() override;
  void Close() override;
  void PlayAmbience() override;
  void ZoneOpened(const std::string& zone) override;
  void ZoneClosed(const std::string& zone) override;

 protected:
  void room(const RoomRecord& record);
  void zone(const ZoneRecord& record);
  void door(const DoorRecord& record);
  void take(const TakeRecord& record);
  void use(const UseRecord& record);
  void click(const ClickRecord& record);
  void minigame(const MinigameRecord& record);
  // `Shown` is the class of its board and its pieces: `puzzle<Ropes>({.name = "cardindex", ...})`.
  template <class Shown>
  void puzzle(const PuzzleRecord& record) {
    puzzle(record, Get<Shown>());
  }
  void note(const NoteRecord& record);
  void clue(const ClueRecord& record);
  void search(const SearchRecord& record);
  void collect(const CollectRecord& record);
  void loupe(const LoupeRecord& record);
  void comment(const CommentRecord& record);
  void story(const StoryRecord& record);
  void tip(const TipRecord& record);

 private:
  void puzzle(const PuzzleRecord& record, PuzzleModule& shown);
  void Complete() override;
  bool IsRoom() const { return name.starts_with("rm_"); }  // or a scene, or an item that is opened
  std::string PathOf(const std::string& sound) const;
  bool IsHeard(const SoundRecord& sound) const;
  void AmbienceChanges();
  void BlinkGates();

  RoomRecord room_;
};
