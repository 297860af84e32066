// Plays a film over everything else, and tells it. Whether it runs to its end or is skipped, its end comes
// once.
#pragma once

#include <map>

#include "interface/interface.h"

// What belongs to a film beside its pictures, which are counted from 1.
struct FilmSound {
  std::string name = {};  // "aud_trip": the voice of its first picture is "aud_trip_1_voc"
  std::map<size_t, std::string> noises = {};  // a picture's voice waits until that was heard
  Action with_last = {};                      // what its last picture brings
  double skip_time = 0;                       // so many seconds later comes the button that skips the film
};

class int_dialog_video : public Panel {
 public:
  explicit int_dialog_video(Hub& hub) : Panel(hub) { comes_by_itself_ = true; }
  using End = std::function<void(bool is_skipped)>;

  void Init() override;
  void WideScreenUpdate() override;

  // The film is lent from its place until it has faded out. One that still plays is skipped.
  void DialogVideoShow(const std::string& film, End end, const FilmSound& sound = {});
  void SkipClick() override { Finish(true); }
  // The film on the screen, or "": whoever pauses the game pauses it, too.
  const std::string& GetDialogVideoActive() const { return film_; }

 private:
  void ShowAnim(Action end) override;
  void HideAnim(Action end) override;
  void Opened() override;
  void Closed() override { GiveBack(); }
  void Finish(bool is_skipped);
  void GiveBack();
  void TellPicture(size_t number);
  void ShowSubtitle(const std::string& text);
  std::string Voice() const { return sound_.name + "_" + std::to_string(picture_) + "_voc"; }

  std::string film_, place_;  // and where it hangs otherwise
  End end_;
  std::shared_ptr<void> awake_;  // a phone, while it plays
  FilmSound sound_;
  size_t picture_ = 0;
  Messages::Subscription subtitles_;
};
