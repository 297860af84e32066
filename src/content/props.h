// The objects, texts and clips that a place's facts speak of. What no scene file holds stands there as a
// placeholder, so that a place can be played before it is drawn; what is misspelt is told to developers.
#pragma once

#include <optional>

#include "content/placeholders.h"
#include "content/steps.h"
#include "shared/cursors.h"

class Props {
 public:
  explicit Props(StoryPlace& place);

  void Begin();  // the place is built from now on, and not only asked what happens there
  // An object that neither a scene file nor another fact has made stands there as what it is.
  void Need(Kind kind, const std::string& name, const std::string& look, const std::string& title = "",
            const std::string& beside = "");
  // The small picture of a zone's thing in the room's view of that zone, if it has one. Answers its name.
  std::string NeedInView(const std::string& thing);
  void NeedSteps(const Steps& steps, const std::string& event = "");  // that they follow
  void NeedChanged(const Changes& changes);
  void NeedText(const std::string& id);
  void NeedDrawn(const std::string& object);  // in the scene file, if there is one

  // What is pressed; beside the pointer stands the name.
  void Press(const std::string& object, CursorId cursor, Action press, const std::string& title = "");
  // A way on: what is pressed lights up, too.
  void PressGate(const std::string& gate, CursorId cursor, Action press, const std::string& title);

  // What lies in a zone is drawn small in the room's view of it.
  std::string InView(const std::string& thing) const;

 private:
  StoryPlace& place_;
  Scene& scene_;
  std::optional<Placeholders> placeholders_;
  bool is_drawn_ = false;  // has a scene file
};
