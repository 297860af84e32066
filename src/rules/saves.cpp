#include "rules/saves.h"

#include "interface/timing.h"
#include "interface/windows.h"
#include "rules/collection.h"
#include "shared/chapters.h"

namespace {

// Of the game's clock, between two looks at the table. What runs all the time would keep the disk busy.
constexpr long steps_between = 6, steps_between_clocks = 600;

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

void Saves::SaveChanges() {
  const long now = platform.Steps();
  if (now % steps_between_clocks == 0) hub.Measure();
  // Without an owner each try reads the players' folder: that is worth it only after a change.
  const bool must_be_kept = zt_global.has_news && zt_global.owner;
  if (must_be_kept || (now % steps_between == 0 && saved_ != zt_global)) ProfileSave();
}

void Saves::ProfileSave() {
  if (zt_global.before_look) return;
  hub.Measure();
  saved_ = zt_global;
  if (!FindOwner()) return;
  Profiles& profiles = platform.profiles;
  if (profiles.knows_unsaved && platform.files.Works()) profiles.knows_unsaved = !profiles.CanBeKept();
  profiles.Save(zt_global.owner, ToJson(zt_global), std::exchange(zt_global.has_news, false));
}

// Who plays before there is a player, or while his own story can't be read, becomes a new one.
bool Saves::FindOwner() {
  if (zt_global.owner) return true;
  if (!zt_global.has_news) return false;
  Profiles& profiles = platform.profiles;
  const bool is_first = profiles.List().empty();
  const Profiles::Player player =
      profiles.AddAnother(is_first ? platform.strings["str_profile_first"] : profiles.Current());
  if (!player.number) return TellUnsaved(), false;
  profiles.SetCurrent(zt_global.owner = player.number);
  if (!is_first) Get<Windows>().Tell("playapart " + player.name);
  return true;
}

// The disk may answer when somebody else plays already. Nobody goes on as another player without hearing of
// it: while a film plays, this is asked again with each step.
void Saves::CheckSaved() {
  if (!Get<Windows>().CanTell()) return;
  Profiles& profiles = platform.profiles;
  for (const auto& [old, player] : profiles.KeepBoth()) {
    if (zt_global.owner == old) profiles.SetCurrent(zt_global.owner = player.number);
    Get<Windows>().Tell("playapart " + player.name);
  }
  if (!platform.files.Works()) TellUnsaved();
}

// Once, until saving has worked again, and not in a level that is being left: nobody would see it.
void Saves::TellUnsaved() {
  if (platform.profiles.knows_unsaved) return;
  const auto told = [this] {
    LogTrace("The game could not be saved", LogLevel::error);
    platform.profiles.knows_unsaved = true;
  };
  const auto tell = [=, this] {
    if (!platform.profiles.knows_unsaved) Get<Windows>().Tell("cannotsave", told);
  };
  Get<Timing>().DelayFunc(0, tell, "", "tmr_tell_unsaved");
}

void Saves::BeginLook() {
  ProfileSave();
  EndLook();
  zt_global.before_look = std::make_shared<Profile>(zt_global);
}

void Saves::EndLook() {
  if (!zt_global.before_look) return;
  const int owner = zt_global.owner;  // who may have become another player meanwhile
  zt_global = Profile(*zt_global.before_look);
  zt_global.owner = owner;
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

// The table outlives the level switches, so that progress counts on even while the disk is full.
bool Saves::ProfileLoad() {
  const bool is_start = zt_global.progress.empty();
  if (is_start) ProfileInit();
  if (zt_global.before_look || zt_global.has_news) return false;
  if (zt_global.owner && !platform.profiles.LookAgain(zt_global.owner)) return false;
  return ProfileRead();
}

void Saves::KeepLoading() {
  constexpr double pause = 2;
  const auto load = [this] {
    ProfileLoad();
    KeepLoading();
  };
  Get<Timing>().DelayFunc(pause, load, "", "tmr_load_profile");
}

bool Saves::ProfileRead() {
  Profiles& profiles = platform.profiles;
  const int number = profiles.CurrentNumber();
  if (!number) {
    if (!profiles.CanBeKept()) TellUnsaved();
    return false;
  }
  nlohmann::json table;
  const Found found = profiles.Load(number, table);
  if (found == Found::unreadable) return TellUnread(), false;
  LogTrace("The player is now " + profiles.Current(), LogLevel::information);
  bool has_lost_story = found == Found::damaged;
  if (found == Found::whole) {
    ProfileInit();  // what was begun without it is no part of it
    StoredProfile stored = ProfileFromJson(table, zt_global);
    stored.profile.project = zt_global.project;
    zt_global = std::move(stored.profile);
    if (!table.contains("collection") || !table["collection"].is_array()) RecallFinds(zt_global);
    if (stored.is_mended) profiles.SetAside(number);
    has_lost_story = stored.has_lost_story;
  }
  zt_global.owner = number;
  if (has_lost_story) {
    LogTrace("Something in the profile " + profiles.Current() + " can't be read. A copy of its file is kept");
    Get<Timing>().DelayFunc(0, [this] { Get<Windows>().Tell("corrupt"); });
  }
  return found == Found::whole;
}

// In the menu it may be there before anybody would hear of it.
void Saves::TellUnread() {
  const auto tell = [this] {
    if (Get<Windows>().is_quiet || std::exchange(has_told_unread_, true)) return;
    LogTrace("The profile " + platform.profiles.Current() + " can't be read now", LogLevel::error);
    Get<Windows>().Tell("unreadable");
  };
  Get<Timing>().DelayFunc(0, tell, "", "tmr_tell_unread");
}
