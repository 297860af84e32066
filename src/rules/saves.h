// Reads and saves the table that a profile keeps, so that nothing of it is lost.
#pragma once

#include <optional>

#include "shared/hub.h"
#include "shared/profile.h"

class Saves : public Module {
 public:
  using Module::Module;

  // Begins a kind of progress anew; of the old record only that it was won is kept.
  void ProgressReset(const std::string& prg, const ProgressCommon* save = nullptr);
  void ProfileSet(int newprofile);  // makes it the current one
  void ProfileDelete(int profile);  // another one takes its place, if there is any
  // Whatever stands in the file now, unless there is something new in the table that runs. True: another one
  // has come in its place.
  bool ProfileLoad();
  void KeepLoading();  // as long as the player is in the menu
  void ProfileSave();
  // Asked after each step of the clock: whatever has changed in the table comes to the disk. Nobody needs to
  // ask for it.
  void SaveChanges();
  void CheckSaved();  // something has not come to the disk
  // Whatever happens in a look is forgotten when it ends, or when the game is closed. The level that runs
  // then must be forgotten as well, or gone.
  void BeginLook();
  void EndLook();
  static std::string ProfileNameTrim(const std::string& profile_name);

 private:
  void ProfileInit();
  bool ProfileRead();
  bool FindOwner();
  void TellUnread();
  void TellUnsaved();

  bool has_told_unread_ = false;
  std::optional<ProfileTable> saved_;
};
