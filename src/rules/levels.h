// Starting a level: building all that it has, and entering it where the player left it.
#pragma once

#include "shared/hub.h"

// Replaces the level that runs, once the running callback has returned.
using StartLevel = std::function<void(const std::string& level, const std::string& param)>;

class Levels : public Module {
 public:
  using Module::Module;

  // Loads the entry module of the point ("menu" when there is none) and hands it the parameter.
  void Start(StartLevel start_another, const std::string& point, const std::string& param);
  void LevelLoad(const std::string& level, const std::string& prg_type, const std::string& start_room,
                 const std::string& key_f_id, const std::vector<std::string>& menu_moduls = {});
  // The menu's rooms; `is_fromgame` is "" on a fresh start, and otherwise the room that the player comes back
  // to, such as "credits", or "game".
  void MenuLoad(const std::string& is_fromgame, const std::vector<std::string>& modules);
  // The player plays the story, "std", or its bonus chapter, "ext", where it was left.
  void Play(const std::string& prg_type);
  // As `Play`, but who begins a story says first how much help is wanted, if that can be chosen.
  void PlayInMode(const std::string& prg_type);
  void PlayAnew(const std::string& prg_type);
  void ReportEnd() const;  // the last film of a story begins
  void EndStory();         // that film is over: the story is won, and the credits follow
  void LevelSwitch(const std::string& level, const std::string& param = "");
  void NextChapter(const std::string& level, const std::string& first_room);

 private:
  void AskForMode(const Action& play);
  void InitLevelModules(const std::string& level, const std::vector<std::string>& modules);
  void LogProject() const;
  void JumpTo(const std::string& target);

  StartLevel start_another_;
};
