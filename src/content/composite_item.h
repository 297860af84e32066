// A thing in the bar that is opened and put together: a place of its own, told in the same facts as a room.
// The item "ipdoll" is the module "inv_ipdoll" and is opened as "deploy_inv_ipdoll", with objects such as
// "obj_ipdoll_use_windingkey". In the bar it wears what has been used on it: "spr_inv_ipdoll_windingkey" is
// laid onto its picture, "inv_ipfolder_letterknife" takes its place, and with a text of that name its title.
// As soon as what it becomes can be taken, it shows that.
#pragma once

#include "content/story_room.h"

struct CompositeRecord {
  Steps first_look = {};  // when it is opened for the first time
  bool stays = false;     // open after all is done
  bool by_hand = false;   // what lies in it must be taken; otherwise it is handed out when it is closed
  bool holds = false;     // what it gives lay in it, too; otherwise that is what it becomes
};

class CompositeItem : public StoryRoom {
 public:
  using StoryRoom::StoryRoom;

  void Load() override;
  void PreOpen() override {}
  void Open() override;
  void PreClose() override;
  bool TakePart(const std::string& item) override;
  void PlayAmbience() override;  // that of the room around it
  bool Lacks(const std::string& item) const;
  std::string Becomes() const;  // the item that it is when it is whole; "" for what only holds something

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
  void HandOut();
  void ShowState();
  std::string LaidOn(const std::string& part) const;
  void Wear(const std::string& part);

  CompositeRecord record_;
  std::string part_;  // dropped on it in the bar
};
