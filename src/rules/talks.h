// Conversations: one phrase after the other, while music sinks and the play screen makes room.
#pragma once

#include <set>

#include "shared/hub.h"

// Where a phrase leads, if not simply to the one behind it.
struct Turn {
  size_t phrase = 0;  // all are counted from 1
  // The player asks what he likes, each question once, and these later phrases answer. The k-th question of
  // phrase 2 is the text "str_agency_rizidur1_2_question_<k>".
  std::vector<size_t> answers = {};
  std::vector<std::string> icons = {};  // of these questions, where one has any: "lamp"
  double wait = 2;         // so many seconds after the phrase could be read the questions come by themselves
  size_t next = 0;         // goes on there; in an answer, though something is left to ask
  std::string hands = {};  // an item that the speaker holds out
  // Nobody speaks: the player has to see to this thing. Unless it has a press of its own, that is enough;
  // otherwise that tells when he is done.
  std::string thing = {};
  Action shown = {};
  std::function<void(Action next)> left = {};  // before the next phrase, which waits for it
};

class Talks : public Module {
 public:
  using Module::Module;

  // `speakers` has one name for each phrase; the k-th phrase of "rizidur1" in the agency is the text
  // "str_agency_rizidur1_<k>". `anchor`, who stands in the room, is not seen meanwhile. The end comes once,
  // also when the player skips it. A talk that still runs then has been held. `place`: whose talk it is; "":
  // that of the room shown.
  void DialogCharacterStart(const std::string& talk, std::vector<std::string> speakers, Action end,
                            const std::string& anchor = "", std::vector<Turn> turns = {},
                            const std::string& place = "");
  void DialogCharacterType_attach_end();  // the player is done with the thing that was shown

 private:
  // --- What the player does in the window, and when that has gone
  void DialogCharacterContinueClick();
  void DialogCharacterChoiceClk(size_t answer);
  void DialogCharacterSkipClick() { Finish(true); }
  void Gone();

  void ShowPhrase(size_t phrase);
  void Leave(size_t next);
  const Turn& TurnOf(size_t phrase) const;
  size_t QuestionFor(size_t answer) const;  // 0: it answers none
  bool CanAsk(size_t phrase) const;
  size_t Asking() const;  // the phrase whose questions are open now, or 0
  size_t Last(size_t phrase) const;
  size_t Next(size_t phrase) const;
  void Finish(bool is_skipped);
  void End();
  std::string Text(size_t phrase) const;
  std::string Voice() const;

  std::string talk_, place_, anchor_;
  std::vector<std::string> speakers_;
  std::vector<Turn> turns_;
  std::set<size_t> asked_;    // by their answers
  bool is_occupied_ = false;  // with a thing, or with what comes before the next phrase
  bool is_leaving_ = false;   // what comes before the next phrase has begun
  size_t phrase_ = 0;         // counts from 1; 0: nobody talks
  Action end_;
};
