// The zoom zones that lie open over the room, one on the other.
#pragma once

#include <vector>

#include "shared/mod_common.h"

// What a zone does at its moments, when it does anything.
struct ZoneTable {
  Action PreOpen, Open, PreClose, Close;
};

class subroom : public Module {
 public:
  using Module::Module;

  void Init();
  ZoneTable& Define(const std::string& name) { return tables_[name] = {}; }

  void Open(const std::string& subroom_name, const ZoneOpening& opening);
  void Close();  // the top zone
  void CloseAll();
  std::string GetCurrentSubRoom() const;  // "empty" when none; a closing zone until it is gone
  bool IsOpen(const std::string& name) const;

  bool IsAnim() const;  // a zone zooms in or out
  // Runs at once, or when the zooming has ended; in the order asked for.
  void WhenStill(Action next);

 private:
  enum class State { opening, open, closing };

  struct OpenZone {
    std::string name;
    Point start, show;
    State state;
  };

  void Run(const std::string& zone, Action ZoneTable::*operation);
  void ZoomIn(const OpenZone& zone);
  void ZoomOut(size_t index, bool nested);
  void Opened(const std::string& name);
  void Closed(const std::string& name);
  void RunWaiting();

  std::vector<OpenZone> open_;  // bottom first
  std::map<std::string, ZoneTable> tables_;
  std::vector<Action> waiting_;
};
