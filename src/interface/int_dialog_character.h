// The window of a conversation: who takes part, who speaks now, and what.
#pragma once

#include "interface/mod_interface.h"

class int_dialog_character : public Panel {
 public:
  using Panel::Panel;

  void Init() override;
  void WideScreenUpdate() override;
  void DialogCharacterShow(const std::vector<std::string>& speakers);
  void ChangePhrase(const std::string& text, const std::string& speaker);
  void SkipClick() override;

 private:
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Opened() override;
  void Closed() override;
  void Write(const std::string& text, const std::string& speaker);
  void Speak(const std::string& person, double seconds);

  std::vector<std::string> people_;  // from left to right
  bool is_first_phrase_ = true;
};
