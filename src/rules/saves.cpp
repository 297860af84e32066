#include "rules/saves.h"

#include "interface/timing.h"
#include "interface/windows.h"
#include "shared/chapters.h"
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
  section.common.gamewin = save && save->gamewin;
  if (const ChapterRecord* first = FirstChapterOf(prg)) section.common.chapter = first->level;
  if (prg == "scr") section.common.chapter = "levelscr";
  zt_global.progress[prg] = section;
  if (prg == "std") zt_global.feats.modes.clear();
  zt_global.inventory_autohide = false;
}

void Saves::ProfileSet(const std::string& newprofile) {
  ProfileSave();
  // Where not even that can be noted, who plays goes on.
  if (!platform.profiles.SetCurrent(newprofile)) return TellUnsaved();
  ProfileRead();
  ProfileSave();
}

void Saves::ProfileDelete(const std::string& profile) {
  if (!platform.profiles.Delete(profile))
    return LogTrace("The profile " + profile + " can't be deleted", LogLevel::error);
  if (zt_global.owner == profile) ProfileRead();
}

void Saves::ProfileSave() {
  const std::string& owner = zt_global.owner;
  if (owner.empty() || owner == "zt_noprofiles" || zt_global.before_look) return;
  if (platform.profiles.Current() != owner || !platform.profiles.Save(ToJson(zt_global))) TellUnsaved();
}

void Saves::TellUnsaved() {
  LogTrace("The game could not be saved", LogLevel::error);
  // Once, and not in a level that is being left: nobody would see it.
  Get<Timing>().DelayFunc(0, [this] {
    if (!zt_global.knows_unsaved)
      Get<Windows>().Tell("cannotsave", [this] { zt_global.knows_unsaved = true; });
  });
}

void Saves::SaveSoon() {
  Get<Timing>().DelayFunc(
      0, [this] { ProfileSave(); }, "", "tmr_save");
}

void Saves::BeginLook() {
  EndLook();
  hub.Leaving();
  ProfileSave();
  zt_global.before_look = std::make_shared<Profile>(zt_global);
}

void Saves::EndLook() {
  if (!zt_global.before_look) return;
  hub.Leaving();  // now, so that it writes nothing into what is kept
  zt_global = Profile(*zt_global.before_look);
}

std::string Saves::ProfileNameTrim(const std::string& profile_name) {
  std::string_view name = profile_name;
  const std::string_view blanks[] = {" ", "\u00A0", "\u3000"};  // that keyboards have
  for (bool trimmed = true; trimmed;) {
    trimmed = false;
    for (const std::string_view blank : blanks) {
      if (name.starts_with(blank)) name.remove_prefix(blank.size()), trimmed = true;
      if (name.ends_with(blank)) name.remove_suffix(blank.size()), trimmed = true;
    }
  }
  return std::string(name);
}

// The table outlives the level switches and is read once, so that progress counts on even while the
// disk is full.
void Saves::ProfileLoad() {
  if (zt_global.owner != platform.profiles.Current()) ProfileRead();
}

void Saves::ProfileRead() {
  ProfileInit();
  const std::string current = zt_global.owner = platform.profiles.Current();
  if (!platform.profiles.CanBeKept()) TellUnsaved();
  if (current == "zt_error") return LogTrace("The list of players can't be read");
  if (current == "zt_noprofiles") return LogTrace("There is no player yet", LogLevel::information);
  LogTrace("The player is now " + current, LogLevel::information);
  const auto table = platform.profiles.Load();
  if (auto stored = table ? ProfileFromJson(*table, zt_global) : std::nullopt) {
    stored->owner = current;
    stored->project = zt_global.project;
    zt_global = std::move(*stored);
    LogTrace("What " + current + " has played is loaded", LogLevel::information);
    if (!zt_global.is_mended) return;
    LogTrace("Something in the profile " + current + " can't be read. A copy of its file is kept");
    platform.profiles.SetAside();
    return ProfileSave();
  }
  LogTrace("The profile " + current + " can't be read. Its file is kept, and the profile begins anew",
           LogLevel::error);
  platform.profiles.SetAside();
  ProfileSave();
  Get<Windows>().Tell("corrupt");
}
