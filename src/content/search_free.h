// A thing in a scene that can only be found when something was done: loose pieces are put in their place, or
// what covers it is opened.
#pragma once

#include "content/search.h"
#include "content/story_place.h"

class Freeing {
 public:
  Freeing(StoryPlace& place, const std::string& search, const FreeRecord& record);

  void Make();
  void Restore();  // as it was left
  bool IsDone() const;
  std::vector<std::string> Needed() const;  // what must be done
  std::vector<std::vector<std::string>> Hints() const;
  bool IsFor(const std::string& task) const;

 private:
  void MakePiece(const std::string& piece);
  void Drop(const std::string& piece, bool is_by_hand);
  void Fits(const std::string& piece);
  void Open();
  void Uncover();
  void TellWhatIsMissing();
  std::string Sprite(const std::string& piece) const { return "spr_" + search_ + "_" + piece; }

  StoryPlace& place_;
  Scene& scene_;
  const FreeRecord record_;
  const std::string search_, what_, spot_, clip_, glow_;
  std::map<std::string, Point> homes_;  // where the loose pieces lie
};
