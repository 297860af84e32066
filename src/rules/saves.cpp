#include "rules/saves.h"

#include "interface/timing.h"
#include "interface/windows.h"
#include "rules/collection.h"
#include "shared/chapters.h"
#include "shared/profile.h"

namespace {

// The events of both stories tell them, too.
void RecallFinds(Profile& profile) {
  for (const char* story : {"std", "ext"})
    for (const auto& [event, record] : profile.progress[story].events)
      if (record.done && Collection::IsFind(event)) profile.collection.insert(event);
}

}  // namespace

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

void Saves::ProfileSet(int newprofile) {
  ProfileSave();
  platform.profiles.SetCurrent(newprofile);
  ProfileInit();
  ProfileRead();
  ProfileSave();
}

void Saves::ProfileDelete(int profile) {
  platform.profiles.Delete(profile);
  if (zt_global.owner != profile) return;
  ProfileInit();
  ProfileRead();
}

void Saves::ProfileSave() {
  Profiles& profiles = platform.profiles;
  const bool is_nobodys = zt_global.owner == 0;
  if (zt_global.before_look || (is_nobodys && zt_global.happened.empty())) return;
  if (profiles.files.Works()) profiles.knows_unsaved = false;
  if ((is_nobodys || profiles.IsTaken(zt_global.owner)) && !PlayApart()) return TellUnsaved();
  if (!profiles.Save(zt_global.owner, ToJson(zt_global))) CheckSaved();
}

void Saves::CheckSaved() {
  if (platform.profiles.IsTaken(zt_global.owner)) return ProfileSave();
  if (!platform.profiles.files.Works()) TellUnsaved();
}

// What is played has no file yet, or somebody else's stands there: it becomes a new player's.
bool Saves::PlayApart() {
  Profiles& profiles = platform.profiles;
  const std::string current = profiles.Current();
  if (current == "zt_error") return false;
  const bool is_first = current == "zt_noprofiles";
  const std::string wanted = is_first ? platform.strings["str_profile_first"] : current;
  std::string name = wanted;
  for (int i = 2; !(zt_global.owner = profiles.Add(name)); ++i) name = wanted + " " + std::to_string(i);
  profiles.SetCurrent(zt_global.owner);
  LogTrace("What is played is now kept as " + name);
  if (!is_first) Get<Windows>().Tell("playapart");
  return true;
}

void Saves::TellUnsaved() {
  LogTrace("The game could not be saved", LogLevel::error);
  // Once, until saving has worked again, and not in a level that is being left: nobody would see it.
  Get<Timing>().DelayFunc(0, [this] {
    if (!platform.profiles.knows_unsaved)
      Get<Windows>().Tell("cannotsave", [this] { platform.profiles.knows_unsaved = true; });
  });
}

void Saves::SaveSoon() {
  Get<Timing>().DelayFunc(0, [this] { ProfileSave(); }, "", "tmr_save");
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
  if (zt_global.progress.empty()) ProfileInit();
  if (!zt_global.owner && zt_global.happened.empty()) ProfileRead();
}

void Saves::ProfileRead() {
  Profiles& profiles = platform.profiles;
  if (!profiles.CanBeKept()) TellUnsaved();
  const std::string current = profiles.Current();
  if (current == "zt_error") return LogTrace("The list of players can't be read");
  if (current == "zt_noprofiles") return LogTrace("There is no player yet", LogLevel::information);
  const int number = profiles.CurrentNumber();
  nlohmann::json table;
  const Found found = profiles.Load(number, table);
  if (found == Found::unreadable) return ReadLater();
  LogTrace("The player is now " + current, LogLevel::information);
  if (found == Found::whole) ProfileInit();  // what was begun without it is no part of it
  zt_global.owner = number;
  if (found == Found::none) return;
  bool has_lost_story = true;
  if (found == Found::whole) {
    StoredProfile stored = ProfileFromJson(table, zt_global);
    stored.profile.project = zt_global.project;
    zt_global = std::move(stored.profile);
    if (!table.contains("collection") || !table["collection"].is_array()) RecallFinds(zt_global);
    LogTrace("What " + current + " has played is loaded", LogLevel::information);
    if (!stored.is_mended) return;
    has_lost_story = stored.has_lost_story;
    profiles.SetAside(number);
  }
  LogTrace("Something in the profile " + current + " can't be read. A copy of its file is kept");
  ProfileSave();
  if (has_lost_story) Get<Windows>().Tell("corrupt");
}

// The file may be whole. In the menu it is tried again and again; whoever doesn't wait for it plays apart.
void Saves::ReadLater() {
  constexpr double pause = 2;
  if (!std::exchange(has_told_unread_, true)) {
    LogTrace("The profile " + platform.profiles.Current() + " can't be read now", LogLevel::error);
    Get<Windows>().Tell("unreadable");
  }
  if (hub.is_inmenunow) Get<Timing>().DelayFunc(pause, [this] { ProfileLoad(); }, "", "tmr_read_profile");
}
