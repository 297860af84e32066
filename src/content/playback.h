// Lets things happen in a place, one after the other: steps, clips, and then the event that they tell.
#pragma once

#include "content/steps.h"

class Playback {
 public:
  explicit Playback(StoryPlace& place) : place_(place) {}

  // A clip among the steps stays on its last picture until the next one has appeared, or all are over. What
  // it says itself, or a later step says of it, counts instead.
  void Run(const Steps& steps, Action end);
  void PlayClip(const std::string& clip, const std::string& sound, Action end);  // gone afterwards
  void PlayToLastPicture(const std::string& clip, const std::string& sound, Action end);
  // The clip's drawing shows how something is done, and begins with what stood there before: look="acts".
  bool Acts(const std::string& clip) const { return LooksLike("acts", clip); }
  // It shows only how her hand brings the item: look="hands".
  bool HasHand(const std::string& clip) const { return LooksLike("hands", clip); }
  // The player waits while an event plays; then it has happened.
  void PlayThen(const Steps& plays, const std::string& event, const Steps& then);
  void Happened(const std::string& event, const Steps& then);
  // While the player has to answer, the lock of the event that plays is off. What follows puts it on again.
  Action Unlocked(Action next);
  bool IsUnderWay() const { return under_way_.use_count() > 1; }

 private:
  // What an event has while its steps run. The callbacks carry it: if they go, it is over as well.
  struct Turn {
    std::shared_ptr<void> under_way;
    std::shared_ptr<void> lock = {};
  };

  bool LooksLike(const std::string& look, const std::string& clip) const;  // and is to move
  void RunFrom(size_t step, const std::shared_ptr<const Steps>& steps, Action end);
  void HideClips(const Steps& steps, size_t before);

  StoryPlace& place_;
  std::shared_ptr<void> under_way_ = std::make_shared<int>();  // each turn has a copy
  std::weak_ptr<Turn> waited_for_;                             // the latest for which the player has to wait
};
