// Tells the player of a find for the collection.
#pragma once

#include "interface/notice.h"

class int_button_collectibles : public Notice {
 public:
  explicit int_button_collectibles(Hub& hub) : Notice(hub, -1) {}

  void ShowFind(const std::string& id);  // "1_2": the second of chapter 1
};
