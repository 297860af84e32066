// What the player collects beside the story: the pieces of a puzzle, one in a room, and three things in each
// chapter. The profile keeps them through all its games.
//
// Each find is an event: "get_collect2_obj_7" of a piece, "get_collect_item_1_2" of a thing.
#pragma once

#include <string>

#include "shared/chapters.h"
#include "shared/hub.h"

class Collection : public Module {
 public:
  using Module::Module;

  static constexpr int all_pieces = 23;
  static constexpr int things_in_chapter = 3, all_things = things_in_chapter * int(std::size(chapters));
  static std::string PieceEvent(int number) { return piece_ + std::to_string(number); }
  static std::string ThingEvent(const std::string& id) { return thing_ + id; }
  static bool IsPiece(const std::string& event) { return event.starts_with(piece_); }
  static bool IsFind(const std::string& event) { return IsPiece(event) || event.starts_with(thing_); }
  static std::vector<std::string> ThingIds();  // "1_2": the second of chapter 1, "4_1": of the bonus chapter
  static int Pieces(const Profile& profile);   // that were found
  static int Things(const Profile& profile);

  // Whatever the edition doesn't have counts as found.
  bool Has(const std::string& event) const;
  void SetCat();  // on the bar: it tells how much is found

 private:
  inline static const std::string piece_ = "get_collect2_obj_", thing_ = "get_collect_item_";
};
