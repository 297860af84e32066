/*
 * Keeps zt_global, the state that the game runs on, in step with the stored profile of the current
 * player. ProfileRead does the main work: it resets everything to defaults, then puts the stored
 * table in their place or, when that can't be read, starts a new profile. ProfileSet always goes
 * through it, while ProfileLoad does so only when zt_global belongs to another player.
 */
#include "shared/saves.h"

#include "interface/mod_interface.h"
#include "shared/profile.h"

void Saves::ProfileInit() {
  zt_global = {};
  const bool is_collectors = platform.config.Flag("edition.collector");
  zt_global.project = {platform.strings[is_collectors ? "window_title_ce" : "window_title"],
                       platform.config["project.version"]};
  for (const char* type : {"std", "ext", "scr", "exp"}) ProgressReset(type);
}

void Saves::ProgressReset(const std::string& prg, const ProgressCommon* save) {
  ProgressSection section;
  // Without a save, gamewin is false. Nothing else of the save is carried over, so the section
  // otherwise starts from its defaults.
  section.common.gamewin = save && save->gamewin;
  if (prg == "std") section.common.chapter = "level1";
  if (prg == "ext") section.common.chapter = "levelext";
  if (prg == "scr") section.common.chapter = "levelscr";
  zt_global.progress[prg] = section;
  zt_global.task_current.clear();
  zt_global.tutorial = {};
  zt_global.inventory_autohide = false;
}

void Saves::ProfileSet(const std::string& newprofile) {
  // Comes first, because ProfileRead asks for the current player.
  platform.profiles.SetCurrent(newprofile);
  ProfileRead();
  ProfileSave();
}

void Saves::ProfileSave() {
  if (platform.profiles.Current() == "zt_noprofiles") return;
  if (!platform.profiles.Save(ToJson(zt_global))) LogTrace("The game could not be saved");
}

std::string Saves::ProfileNameTrim(const std::string& profile_name) {
  // For "  Ann " first is 2 and the last letter is at 4, so 4 + 1 - 2 = 3 characters are kept. A
  // name of spaces alone gives "".
  const size_t first = profile_name.find_first_not_of(' ');
  if (first == std::string::npos) return "";
  return profile_name.substr(first, profile_name.find_last_not_of(' ') + 1 - first);
}

// The table outlives the level switches and is read once, so that progress counts on even while the
// disk is full.
void Saves::ProfileLoad() {
  if (zt_global.owner != platform.profiles.Current()) ProfileRead();
}

void Saves::ProfileRead() {
  ProfileInit();
  // The owner is set even for the two names that have no table, so ProfileLoad doesn't read again
  // for them.
  const std::string current = zt_global.owner = platform.profiles.Current();
  if (current == "zt_noprofiles" || current == "zt_error") return;
  const auto table = platform.profiles.Load();
  if (auto stored = table ? ProfileFromJson(*table, zt_global) : std::nullopt) {
    stored->owner = current;
    // The title and version come from the running program, not from the table.
    stored->project = zt_global.project;
    zt_global = std::move(*stored);
    return;
  }
  LogTrace("The profile " + current + " can't be read. Its file is kept, and the profile begins anew");
  // Must come before ProfileSave, which stores the fresh defaults for the same player.
  platform.profiles.SetAside();
  ProfileSave();
  scene.Attach("spr_common_corrupt", InterfaceWidget_Top_Name);
  scene["spr_common_corrupt"].event_mdown = [this] { scene.Delete("spr_common_corrupt"); };
}
