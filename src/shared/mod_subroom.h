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

  // Only while no zone moves.
  void Open(const std::string& subroom_name, const ZoneOpening& opening);
  void Close();  // the top zone
  void CloseAll();

  std::vector<std::string> GetOpen() const;  // bottom first, without those that close
  std::string GetCurrentSubRoom() const;     // "empty" when none; a closing zone until it is gone
  bool IsAnim() const;                       // a zone zooms in or out

 private:
  enum class State { opening, open, closing };

  struct OpenZone {
    std::string name;
    Point start;  // where it zooms out of and back to
    State state = State::opening;
  };

  void Run(const std::string& zone, Action ZoneTable::*operation);
  void ZoomIn(const std::string& name, Point start, Point show);
  void ZoomOut(OpenZone& zone);
  void Opened(const std::string& name);
  void Closed(const std::string& name);
  void Rest();

  std::vector<OpenZone> zones_;  // bottom first
  std::map<std::string, ZoneTable> tables_;
};
