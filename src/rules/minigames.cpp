/*
 * Runs the buttons, the explanation and the saved record of one minigame at a time. MiniGameShow
 * remembers the board and its name, and from then on the player's buttons reach the board through
 * shown_ until MiniGameHide empties the name. An empty current_mg means that nothing runs, which
 * the button methods check first. What has to last, such as the skip timer and the difficulty,
 * lies in the record of the win event.
 */
#include "rules/minigames.h"

#include "interface/int_button_cd.h"
#include "interface/int_button_hint.h"
#include "interface/int_button_skip.h"
#include "interface/int_infopanel.h"
#include "rules/achievements.h"
#include "rules/notes.h"
#include "rules/play_time.h"
#include "rules/progress.h"
#include "rules/rooms.h"
#include "rules/tutorial.h"
#include "shared/audio.h"
#include "shared/names.h"
#include "shared/profile.h"

std::string Minigames::NameOf(const std::string& name) const {
  return name.empty() ? GetObjectName(Get<Rooms>().GetCurrent()) : name;
}

std::string Minigames::Explanation() const {
  const std::string &own = shown_->explained_as, info = shown_->GetInfo();
  return "ifo_" + (own.empty() ? current_mg : own) + (info.empty() ? "" : "_" + info);
}

void Minigames::UpdateInfoText() { Get<int_infopanel>().SetText(Explanation()); }

bool Minigames::MiniGameShow(Minigame& shown, const std::string& name, bool has_difficulty,
                             bool has_long_wait) {
  shown_ = &shown;
  if (!name.empty()) Get<Audio>().PlayAudio("sfx", "audio/aud_start_mmg");
  Get<Tutorial>().TutorialShow("tutorial_minigame");
  current_mg = NameOf(name);
  Get<Achievements>().PassingMgStart(current_mg);

  Progress& progress = Get<Progress>();
  const std::string event = Win();
  // Asked before the start is marked, or it would never be the first time. The defaults are
  // written only then, so that a return finds the values as they were left.
  const bool is_first = !progress.IsEventStart(event);
  progress.SetEventStart(event);
  EventRecord& record = progress.RecordOf(event);
  if (is_first) record.state["skiptimer"] = 1;
  if (is_first && has_difficulty) record.state["difficulty"] = 1;

  Get<int_button_hint>().Hide();
  UpdateInfoText();
  Get<int_infopanel>().Show();
  Get<int_button_cd>().pressed = [this] { ChangeDifficulty(); };
  Get<int_button_cd>().SetVisible(has_difficulty);
  Get<int_button_cd>().Update(int(record.Number("difficulty")));
  Get<int_button_skip>().use = [this] { return Skip(); };
  Get<int_button_skip>().times = !has_long_wait ? 1 : zt_global.gamemode == casual ? 10.0 / 3 : 3.5;
  Get<int_button_skip>().Show();
  Get<int_button_skip>().Reload(record.Number("skiptimer"));
  Get<PlayTime>().LogEvents_Enter_subgame("mg", current_mg);
  return is_first;
}

bool Minigames::MiniGameHide(const std::string& name) {
  const std::string left = NameOf(name), event = "win_" + left;
  if (left != current_mg || Get<Progress>().IsEventDone(event)) return false;
  Get<Achievements>().PassingMgStop(left);
  Get<PlayTime>().LogEvents_Exit_subgame(left);
  // Needs current_mg, so it comes before the name is cleared.
  SaveSkip();
  current_mg.clear();
  Get<int_infopanel>().Hide();
  Get<int_button_skip>().Hide();
  Get<int_button_hint>().Show();
  return true;
}

void Minigames::Leave() {
  // MiniGameShow sets shown_ before the name, so a name means that there is a board.
  if (!current_mg.empty()) shown_->Leave();
}

void Minigames::SaveSkip() {
  // Measure also calls this when nothing runs; the check keeps it from writing to a record for a
  // bare "win_".
  if (!current_mg.empty())
    Get<Progress>().RecordOf(Win()).state["skiptimer"] = Get<int_button_skip>().GetTime();
}

// --- The player's buttons

bool Minigames::Skip() {
  if (current_mg.empty()) return false;
  Get<Audio>().PlayAudio("sfx", "audio/aud_skip_mg");
  // Noted before the board skips: if that leads to MiniGameHide, the name is empty and Win() would
  // point to another record.
  Get<Progress>().RecordOf(Win()).state["skip_clk"] = true;
  shown_->Skip();
  Get<Notes>().Close();  // it lies over the puzzle
  return true;
}

void Minigames::Reset() {
  if (current_mg.empty()) return;
  Get<Audio>().PlayAudio("sfx", "audio/aud_reset_mg");
  shown_->Reset();
  Get<Notes>().Close();
}

void Minigames::ChangeDifficulty() {
  if (current_mg.empty()) return;
  EventRecord& record = Get<Progress>().RecordOf(Win());
  const int difficulty = record.Number("difficulty") > 0 ? 0 : 1;
  record.state["difficulty"] = difficulty;
  Get<int_button_cd>().Update(difficulty);
  shown_->ChangeDifficulty(difficulty);
}
