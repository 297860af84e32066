/*
 * Plays one talk, phrase by phrase, in the dialog window. Phrases are numbered from 1, one for
 * each entry of `speakers_`, and `turns_` holds what is special about some of them: answers,
 * jumps, things to click. A click leads through `Leave` to `ShowPhrase`, and a number past the
 * last phrase to `Finish`. That hides the window, whose `gone` callback brings the interface back
 * and runs the talk's end. While `phrase_` is 0 no phrase is shown, and clicks do nothing.
 */
#include "rules/talks.h"

#include <algorithm>

#include "interface/int_dialog_character.h"
#include "rules/rooms.h"
#include "shared/audio.h"
#include "shared/names.h"

namespace {

constexpr double anchor_time = 0.3;

}  // namespace

void Talks::DialogCharacterStart(const std::string& talk, std::vector<std::string> speakers, Action end,
                                 const std::string& anchor, std::vector<Turn> turns,
                                 const std::string& place) {
  while (end_) End();
  talk_ = talk;
  place_ = place.empty() ? GetObjectName(Get<Rooms>().GetCurrent()) : place;
  anchor_ = anchor;
  speakers_ = std::move(speakers);
  turns_ = std::move(turns);
  // Answers must lie after their question and within the talk: with three speakers, phrase 2 keeps
  // only 3 of the answers 1, 3 and 4. The searches through questions and answers below rely on it,
  // as they would not come to an end in a circle.
  for (Turn& turn : turns_)
    std::erase_if(turn.answers,
                  [&](size_t answer) { return answer <= turn.phrase || answer > speakers_.size(); });
  asked_.clear();
  end_ = std::move(end);
  Get<Interface>().InterfaceSetVisible(false, fade_time);
  scene.Animate(anchor, &Properties::alp, {{anchor_time, Ease::linear, 0}});
  platform.phone.Analytics("StartCutScene", {{"cutscene_name", talk}});
  Get<int_dialog_character>().DialogCharacterShow(speakers_,
                                                  {.go_on = [this] { DialogCharacterContinueClick(); },
                                                   .skip = [this] { DialogCharacterSkipClick(); },
                                                   .gone = [this] { Gone(); }});
  ShowPhrase(1);
}

// --- The way through it

const Turn& Talks::TurnOf(size_t phrase) const {
  static const Turn straight_on;
  const auto turn = std::ranges::find(turns_, phrase, &Turn::phrase);
  return turn == turns_.end() ? straight_on : *turn;
}

size_t Talks::QuestionFor(size_t answer) const {
  for (const Turn& turn : turns_)
    if (std::ranges::find(turn.answers, answer) != turn.answers.end()) return turn.phrase;
  return 0;
}

bool Talks::CanAsk(size_t phrase) const {
  return std::ranges::any_of(TurnOf(phrase).answers,
                             [this](size_t answer) { return !asked_.contains(answer); });
}

// An answer can lead to questions of its own; when they are asked, those before it are open again.
size_t Talks::Asking() const {
  // Climbs from the phrase to the question it answers until one has an answer left, and gives 0 if
  // none has. If phrase 1 has the answers 2 and 3, then after 2 it gives 1, and after both 0. A
  // phrase with its own `next` stops the climb.
  size_t phrase = phrase_;
  while (phrase > 0 && !CanAsk(phrase)) phrase = TurnOf(phrase).next > 0 ? 0 : QuestionFor(phrase);
  return phrase;
}

size_t Talks::Last(size_t phrase) const {
  size_t last = phrase;
  for (const size_t answer : TurnOf(phrase).answers) last = std::max(last, Last(answer));
  return last;
}

size_t Talks::Next(size_t phrase) const {
  // Without a jump the talk goes on behind all answers of the outermost question: if phrase 1 has
  // the answers 2 and 3, both lead to 4.
  if (TurnOf(phrase).next > 0) return TurnOf(phrase).next;
  const size_t question = QuestionFor(phrase);
  return question > 0 ? Next(question) : Last(phrase) + 1;
}

// --- Phrases

std::string Talks::Text(size_t phrase) const {
  return "str_" + place_ + "_" + talk_ + "_" + std::to_string(phrase);
}

std::string Talks::Voice() const { return "aud_" + talk_ + "_" + std::to_string(phrase_) + "_voc"; }

void Talks::ShowPhrase(size_t phrase) {
  phrase_ = phrase;
  is_occupied_ = is_leaving_ = false;
  if (phrase_ > speakers_.size()) return Finish(false);
  int_dialog_character& window = Get<int_dialog_character>();
  // A copy, since `shown` is called last and could start another talk, which replaces `turns_`.
  const Turn turn = TurnOf(phrase_);
  if (turn.thing.empty()) {
    Audio& audio = Get<Audio>();
    window.ChangePhrase(Text(phrase_), speakers_[phrase_ - 1], turn.hands, audio.VoiceLength(Voice()));
    audio.PlayVoice(Voice());
  } else {
    // Blocks going on by a click on the window until the thing is pressed. A handler that the
    // thing already has is kept.
    is_occupied_ = true;
    if (!scene[turn.thing].event_mdown)
      scene[turn.thing].event_mdown = [this] { DialogCharacterType_attach_end(); };
    window.ShowThing(turn.thing);
  }
  std::vector<Choice> choices;
  const size_t asking = Asking();
  const std::vector<size_t>& answers = TurnOf(asking).answers;
  const std::vector<std::string>& icons = TurnOf(asking).icons;
  // Texts are numbered by place among all answers, not among those left: when the first has been
  // asked, the second is still "_question_2".
  for (size_t i = 0; i < answers.size(); ++i)
    if (!asked_.contains(answers[i]))
      choices.push_back({Text(asking) + "_question_" + std::to_string(i + 1),
                         i < icons.size() ? icons[i] : "",
                         [this, answer = answers[i]] { DialogCharacterChoiceClk(answer); }});
  window.SetChoices(choices, turn.thing.empty() ? std::optional(turn.wait) : std::nullopt);
  if (turn.shown) turn.shown();
}

void Talks::DialogCharacterType_attach_end() {
  if (phrase_ == 0 || TurnOf(phrase_).thing.empty() || !is_occupied_ || is_leaving_) return;
  is_occupied_ = false;
  DialogCharacterContinueClick();
}

void Talks::DialogCharacterContinueClick() {
  if (phrase_ == 0 || is_occupied_) return;
  // An open question holds the talk: it goes on only when each answer has been taken, or through a
  // phrase with a `next`.
  if (Asking() > 0) return Get<int_dialog_character>().ShowChoices();
  Leave(Next(phrase_));
}

void Talks::DialogCharacterChoiceClk(size_t answer) {
  if (phrase_ == 0) return;
  asked_.insert(answer);
  Leave(answer);
}

void Talks::Leave(size_t next) {
  Get<Audio>().StopAudio("voc", Voice());
  const auto left = TurnOf(phrase_).left;
  if (!left) return ShowPhrase(next);
  is_occupied_ = is_leaving_ = true;
  // Clicks to go on are ignored until `left` calls back. A call that comes after the talk was
  // skipped finds another `phrase_` and does nothing.
  left([this, next, phrase = phrase_] {
    if (phrase == phrase_ && is_occupied_) ShowPhrase(next);
  });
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
  Get<Interface>().InterfaceSetVisible(true, fade_time);
  End();
}

// The speaker is seen in the room again, unless the end has sent him away or into the next talk.
void Talks::End() {
  // Both members are emptied before `end` runs, as it may start the next talk: that would
  // otherwise call `End` again, and its own anchor would be lost. If the next talk has the same
  // anchor, he stays hidden.
  const std::string anchor = std::exchange(anchor_, "");
  if (const Action end = std::exchange(end_, nullptr)) end();
  if (anchor != anchor_) scene.Animate(anchor, &Properties::alp, {{anchor_time, Ease::linear, 1}});
}
