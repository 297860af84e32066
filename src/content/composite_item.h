// A thing in the bar that is opened and put together: a place of its own, told in the same facts as a room.
// The item "ipdoll" is the module "inv_ipdoll" and is opened as "deploy_inv_ipdoll", with objects such as
// "obj_ipdoll_use_windingkey". In the bar it wears what has been used on it: "spr_inv_ipdoll_windingkey" is
// laid onto its picture, "inv_ipfolder_letterknife" takes its place.
#pragma once

#include "content/story_room.h"

struct CompositeRecord {
  Steps first_look = {};  // when it is opened for the first time
  Name becomes = "";      // the item that the bar shows as soon as it can be taken
  bool stays = false;     // open after all is done
  bool by_hand = false;   // what it gives must be taken; otherwise it is handed out when it is closed
};

class CompositeItem : public StoryRoom {
 public:
  using StoryRoom::StoryRoom;

  void Load() override;
  void PreOpen() override {}
  void Open() override;
  void PreClose() override;
  void UseItem(const std::string& item) override;
  Name Becomes() const { return record_.becomes; }

 protected:
  void item(const CompositeRecord& record) { record_ = record; }

 private:
  std::string View() const override { return "deploy_" + name; }
  void MakeView() override;
  bool IsShown() const override;
  void Locate(Hint& hint, const std::string& zone) const override;
  void Complete() override;

  std::vector<ProgressRow> Rows() const;
  void LookFirst();
  bool Lacks(const std::string& item) const;
  void ShowState();
  std::string LaidOn(const std::string& part) const;
  void Wear(const std::string& part);

  CompositeRecord record_;
  std::string part_;  // dropped on it in the bar
};
