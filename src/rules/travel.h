// Going from place to place: rooms, and the zoom zones over them. One change moves at a time: what is asked
// for meanwhile waits.
#pragma once

#include <functional>
#include <optional>

#include "rules/zones.h"

struct ProgressSection;

class Travel : public Module {
 public:
  using Module::Module;

  void Init();

  // --- Rooms
  // Closes the open zones first. While another switch runs, the latest request waits for its end.
  // A room that is not recorded is only looked into: the zones stay as they are, and the player comes back
  // to the recorded one, also after the game was closed.
  void GotoRoom(const std::string& room, bool record = true);
  bool Return();  // from a room that was only looked into, without cost; false: there is none to go back to
  void GotoStartRoom(const std::string& room);
  const std::string& GetCurrentRoom() const { return currentroom_; }  // last recorded
  const std::string& GetPrevRoom() const { return previousroom_; }
  // A hidden-object scene costs energy in the edition that sells it. A refusal says why.
  bool MayEnter(const std::string& room, const ProgressSection& section);
  void Record(const std::string& room);  // the player is there now, and pays for it

  // --- Zoom zones
  void GotoSubRoom(const std::string& zz_object);  // as its room wants it
  void GotoSubRoom(const std::string& zz_object, const ZoneOpening& params);
  void CloseSubRoom();
  void CloseSubRoomAll();
  void ShutSubRoom();                     // the story closes it, while the player may still press there
  void FrameSubroom_Click();              // the player leaves a zone; ignored while one moves
  std::string GetCurrentSubRoom() const;  // "" when none is open
  bool IsZone(const std::string& name) const;
  bool IsInSubRoom() const { return !GetCurrentSubRoom().empty(); }
  std::vector<std::string> GetListSubRoom() const;  // bottom first
  // True when the dragged object was released over the other one, and that one can be reached now:
  // `check_inzz` tells whether it lies in a zone or in the room itself.
  bool ApplyObj(const std::string& objname, const std::string& toobjname,
                std::optional<bool> check_inzz = {});

  // All that is on the screen: the zones, an opened item, and the room.
  std::vector<std::string> GetPlacesShown() const;
  bool IsMoving() const;  // between two rooms, or into a zone or out of it
  void PutAside();        // what tells of the place that the player leaves, or that he has read

  // Escape: closes what lies on top, a window or another modal widget, a note or a zone. When nothing does,
  // the place decides.
  void GoBack();

 private:
  void GoOn();  // with what was asked for while something moved
  bool RoomExists(const std::string& room);
  bool MustPay(const std::string& room, const ProgressSection& section) const;
  void Enter(const std::string& room, bool record);

  std::string currentroom_, previousroom_;
  bool is_switching_ = false;
  double last_hidden_ = -1;
  Action next_room_;
  std::vector<Action> next_zones_;
};
