// The window of a conversation: who takes part, who speaks now, and what.
#pragma once

#include "interface/interface.h"

// A question that the player can ask.
struct Choice {
  std::string text;
  std::string icon;  // beside it: "lamp" is assets/interface/icons/lamp, and lamp_focus under the pointer
  Action chosen;
};

// What the player does, and what follows when the window has gone.
struct TalkActions {
  Action go_on, skip, gone;
};

class int_dialog_character : public Panel {
 public:
  explicit int_dialog_character(Hub& hub) : Panel(hub) { comes_by_itself_ = true; }

  void Init() override;
  void WideScreenUpdate() override;
  void DialogCharacterShow(const std::vector<std::string>& speakers, const TalkActions& actions);
  // With an item, the speaker holds it out: "inv_star34". `spoken`: how long he is heard, if he is.
  void ChangePhrase(const std::string& text, const std::string& speaker, const std::string& item = "",
                    double spoken = 0);
  // What can be asked next. It waits to be shown, or comes alone so many seconds after the phrase could be
  // read.
  void SetChoices(const std::vector<Choice>& choices, std::optional<double> wait = {});
  void ShowChoices();
  void ShowThing(const std::string& thing);  // of the room, instead of words
  void SkipClick() override;

 private:
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Opened() override;
  void Closed() override;
  bool IsBehind(const std::string& person) const;
  double Size(const std::string& person) const;
  double Towards(const std::string& person) const;  // whom he talks to: 1 is right, -1 left
  void Write(const std::string& text, const std::string& speaker);
  void TakePose(const std::string& pose);
  void Hear(const std::string& speaker);
  void LetSpeak(const std::string& speaker, const std::string& text = "", double seconds = 0);
  void Choose(const Action& chosen);
  void Gesture(const std::string& person, bool speaks);
  void HoldOut(const std::string& item, const std::string& speaker);
  void HideThing();
  void PutThingBack();
  void Speak(const std::string& person, const std::string& text, double seconds);
  void MoveLips(const std::string& person, const std::string& text, double seconds);

  TalkActions actions_;
  std::vector<std::string> people_;  // from left to right
  std::string behind_;               // the others, if three talk
  std::string she_;                  // the heroine's pose
  bool listens_ = false;             // she does
  bool is_first_phrase_ = true;
  bool are_choices_shown_ = false;
  double reading_time_ = 0;
  std::string thing_, thing_home_;
};
