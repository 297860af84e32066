// The framework core: starting levels, going from place to place, and the bus that carries progress.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "shared/module.h"
#include "shared/names.h"

// How a zoom zone opens; what is not given is worked out.
struct ZoneOpening {
  std::string frame = "over_frame";        // "under_frame", "not_frame", "lock"
  std::optional<Point> zz_position_start;  // where the zoom begins and ends: the pointer
  std::optional<Point> zz_position_show;   // where the open zone's centre stands: a little above the middle
  std::optional<Point> button_position;    // of the close button, from the zone's centre
};

// A handler of a progress event, bound to the place whose objects it changes.
struct Subscriber {
  std::string room;  // "instant": no place
  Action func;
  std::string name;  // of the event
  bool queued = false;
};

class common : public Module {
 public:
  using Module::Module;

  // --- Levels
  // Loads the entry module of the point ("menu" when there is none) and hands it the parameter.
  void Start(const std::string& point, const std::string& param);
  void LevelLoad(const std::string& level, const std::string& prg_type, const std::string& start_room,
                 const std::string& key_f_id, const std::vector<std::string>& menu_moduls = {});
  // The menu's rooms; `is_fromgame` is "" on a fresh start, "game" or "mysteryroom" when coming back.
  void MenuLoad(const std::string& is_fromgame, const std::vector<std::string>& modules);
  void LevelSwitch(const std::string& level, const std::string& param = "");

  // --- Profiles
  // Begins a kind of progress anew; of the old record only that it was won is kept.
  void ProgressReset(const std::string& prg, const ProgressCommon* save = nullptr);
  void ProfileSet(const std::string& newprofile);  // makes it the current one
  void ProfileSave();
  static std::string ProfileNameTrim(const std::string& profile_name);

  // --- Rooms
  // Closes the open zones first. While another switch runs, the latest request waits for its end.
  // A room that is not recorded is left again to the one before, also after the game was closed.
  void GotoRoom(const std::string& room, bool record = true);
  void GotoStartRoom(const std::string& room);
  const std::string& GetCurrentRoom() const { return currentroom_; }  // last recorded
  const std::string& GetPrevRoom() const { return previousroom_; }

  // --- Zoom zones. One moves at a time: what is asked for meanwhile follows in its order.
  void GotoSubRoom(const std::string& zz_object, const ZoneOpening& params = {});
  void CloseSubRoom();
  void CloseSubRoomAll();
  void FrameSubroom_Click();              // the player leaves a zone; ignored while one moves
  std::string GetCurrentSubRoom() const;  // "" when none is open
  bool IsInSubRoom() const { return !GetCurrentSubRoom().empty(); }
  std::vector<std::string> GetListSubRoom() const;  // bottom first
  // True when the dragged object was released over the other one, and that one can be reached now:
  // `check_inzz` tells whether it lies in a zone or in the room itself.
  bool ApplyObj(const std::string& objname, const std::string& toobjname,
                std::optional<bool> check_inzz = {});

  // Escape: closes what lies on top, a modal widget, a note or a zone.
  void GoBack();

  // For a room or a zone that has come to rest: what was asked for meanwhile follows.
  void RoomSwitched();
  void GoOn();

  // --- The progress-event bus
  void AddSubscriber(const std::string& event_name, Action func, const std::string& room_name = "instant");
  void AddSubscribersToQueue(const std::string& event_name);
  void CallEventHandler(const std::string& event_name, const std::string& current_room = "");
  void CallRoomEventHandlers(const std::string& room_name);

  // One line for developers: written in developer builds in level-designer mode.
  void LogTrace(int level, const std::string& text);

 private:
  void ProfileInit();
  void ProfileLoad();
  void ProfileRead();
  void InitLevelModules(const std::string& level, const std::vector<std::string>& modules);
  void JumpTo(const std::string& prg_type, const std::string& event);
  bool RoomExists(const std::string& room);
  bool MayEnter(const std::string& room);
  bool IsMoving() const;

  std::string currentroom_, previousroom_;
  bool is_switching_ = false;
  Action next_room_;
  std::vector<Action> next_zones_;
  std::map<std::string, std::vector<std::shared_ptr<Subscriber>>> subscribers_;
  std::vector<std::shared_ptr<Subscriber>> event_queue_;
  int walks_ = 0;                          // through the queue, one inside the other
  std::map<const Subscriber*, int> runs_;  // since the outermost of them began
};
