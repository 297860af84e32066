#include "rules/talks.h"

#include "interface/int_dialog_character.h"
#include "rules/audio.h"
#include "shared/mod_room.h"
#include "shared/names.h"

namespace {

constexpr double anchor_time = 0.3;

}  // namespace

void Talks::DialogCharacterStart(const std::string& talk, std::vector<std::string> speakers, Action end,
                                 const std::string& anchor) {
  while (end_) End();
  talk_ = talk;
  place_ = GetObjectName(Get<room>().GetCurrent());
  anchor_ = anchor;
  speakers_ = std::move(speakers);
  end_ = std::move(end);
  phrase_ = 1;
  Get<interface>().InterfaceSetVisible(false);
  Get<Audio>().VolumeFadingOn();
  scene.Animate(anchor, &Properties::alp, {{anchor_time, Ease::linear, 0}});
  platform.phone.Analytics("StartCutScene", {{"cutscene_name", talk}});
  Get<int_dialog_character>().DialogCharacterShow(speakers_);
  ShowPhrase();
}

std::string Talks::Voice() const { return "aud_" + talk_ + "_" + std::to_string(phrase_) + "_voc"; }

void Talks::ShowPhrase() {
  if (phrase_ > speakers_.size()) return Finish(false);
  Get<int_dialog_character>().ChangePhrase("str_" + place_ + "_" + talk_ + "_" + std::to_string(phrase_),
                                           speakers_[phrase_ - 1]);
  Get<Audio>().PlayAudio("voc", Voice());
}

void Talks::DialogCharacterContinueClick() {
  if (phrase_ == 0) return;
  Get<Audio>().StopAudio("voc", Voice());
  ++phrase_;
  ShowPhrase();
}

void Talks::Finish(bool is_skipped) {
  if (std::exchange(phrase_, 0) == 0) return;
  Get<Audio>().StopAllVoc();
  Get<Audio>().VolumeFadingOff();
  platform.phone.Analytics("EndCutScene", {{"cutscene_name", "dlg_" + place_ + "_" + talk_},
                                           {"skip", is_skipped ? "true" : "false"}});
  Get<int_dialog_character>().Hide();
}

void Talks::Gone() {
  Get<interface>().InterfaceSetVisible(true);
  End();
}

// The speaker is seen in the room again, unless the end has sent him away or into the next talk.
void Talks::End() {
  const std::string anchor = std::exchange(anchor_, "");
  if (const Action end = std::exchange(end_, nullptr)) end();
  if (anchor != anchor_) scene.Animate(anchor, &Properties::alp, {{anchor_time, Ease::linear, 1}});
}

// What sounds like is the player's own affair again.
void Talks::Leaving() {
  if (phrase_ > 0) Get<Audio>().VolumeFadingOff();
}
