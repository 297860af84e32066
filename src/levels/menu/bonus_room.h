// A room beside the story that shows what the player has earned. It is entered from the extras, and from
// inside a chapter: there everything stays as it is until the player comes back.
#pragma once

#include "shared/place.h"

class BonusRoom : public Place {
 public:
  void PreOpen() override;
  void Close() override;
  bool GoBack() override;

 protected:
  BonusRoom(Hub& hub, std::string ambience, std::string music)
      : Place(hub), ambience_(std::move(ambience)), music_(std::move(music)) {}

  virtual void Leave();                      // to where the player came from
  void MakeExit(const std::string& button);  // "exit" is the object "obj_collectibles_btn_exit"
  // Tells in a small frame what the pointer is on. `lines` gives what stands there by then.
  void Explain(const std::string& object, std::function<std::vector<std::string>()> lines);
  void HideExplanation();

 private:
  void ShowExplanation(const std::string& object, const std::vector<std::string>& lines);
  std::string Own(const std::string& object) const;  // "obj_btn_exit" of this room

  const std::string ambience_, music_;
};
