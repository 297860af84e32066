// Conversations: one phrase after the other, while music sinks and the play screen makes room.
#pragma once

#include "shared/hub.h"

class Talks : public Module {
 public:
  using Module::Module;

  // `speakers` has one name for each phrase; the k-th phrase of "rizidur1" in the agency is the text
  // "str_agency_rizidur1_<k>". `anchor`, who stands in the room, is not seen meanwhile. The end comes once,
  // also when the player skips it. A talk that still runs then has been held.
  void DialogCharacterStart(const std::string& talk, std::vector<std::string> speakers, Action end,
                            const std::string& anchor = "");

  // --- For the window
  void DialogCharacterContinueClick();
  void DialogCharacterSkipClick() { Finish(true); }
  void Gone();

  void Leaving() override;

 private:
  void ShowPhrase();
  void Finish(bool is_skipped);
  void End();
  std::string Voice() const;

  std::string talk_, place_, anchor_;
  std::vector<std::string> speakers_;
  size_t phrase_ = 0;  // counts from 1; 0: nobody talks
  Action end_;
};
