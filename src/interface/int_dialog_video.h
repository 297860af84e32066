// Plays a film over everything else. Whether it runs to its end or is skipped, its end comes once.
#pragma once

#include "interface/mod_interface.h"

class int_dialog_video : public Panel {
 public:
  using Panel::Panel;
  using End = std::function<void(bool is_skipped)>;

  void Init() override;
  void WideScreenUpdate() override;

  // The film is lent from its place until it has faded out. One that still plays is skipped. The button that
  // skips it comes after `skip_time` seconds.
  void DialogVideoShow(const std::string& film, End end, double skip_time = 0);
  void SkipClick() override { Finish(true); }
  // The film on the screen, or "": whoever pauses the game pauses it, too.
  const std::string& GetDialogVideoActive() const { return film_; }

 private:
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Opened() override;
  void Closed() override;
  void Finish(bool is_skipped);
  void GiveBack();
  void ShowSubtitle(const std::string& text);

  std::string film_, place_;  // and where it hangs otherwise
  End end_;
  double skip_time_ = 0;
  Messages::Subscription subtitles_;
};
