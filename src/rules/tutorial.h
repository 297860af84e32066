// What the game explains, each page once. At the first one the player says how much of it is wanted.
#pragma once

#include <string>
#include <vector>

#include "shared/hub.h"

struct TutorialPage;

class Tutorial : public Module {
 public:
  using Module::Module;

  // `end` runs when the page is gone, or at once when it isn't wanted. What waits for its place may be out of
  // date by then: `is_due` says so. Once it has been read, the player follows it as long as that.
  void TutorialShow(const std::string& page, Action end = {}, std::function<bool()> is_due = {});
  bool IsQuestionOpen(const std::string& page) const;  // the story waits for its answer
  bool IsFollowed() const { return is_followed_ && is_followed_(); }

 private:
  // The places on the screen, with the map.
  std::vector<std::string> Here() const;
  // None: it must not be shown now.
  const TutorialPage* Wanted(const std::string& page, const std::vector<std::string>& asked_at) const;
  bool WaitsForPlace(const std::string& name, const TutorialPage& page, const std::function<bool()>& is_due);
  void ShowNext(const std::string& page);
  void Answer(const std::string& page, const std::string& button);

  std::function<bool()> is_followed_;  // the last page
};
