// Notes that can be read: a press zooms the small sprite up into a readable picture, another puts it back.
#pragma once

#include <map>
#include <optional>

#include "shared/hub.h"

// Opens or closes a note.
struct NoteEvent {
  std::string event;        // "open", or else it closes
  std::string source_name;  // the small sprite
  Action func_after = {};
  bool need_bbt = true;           // remark on the note once it is open
  std::optional<Point> pos = {};  // where it returns to: the small sprite
};

class Notes : public Module {
 public:
  using Module::Module;

  // `when_read`: each time it has been read and put back.
  void NoteSet(const std::string& note, Action when_read = {});
  void NoteScale(const NoteEvent& event);
  void Close();                                  // the open one, as a press does
  void NoteScaleClose(const std::string& note);  // at once
  void CloseAtOnce() { NoteScaleClose(GetOpenedNoteName()); }
  bool NoteIsClose() const { return opened_note_.empty(); }
  std::string GetOpenedNoteName() const { return opened_note_; }
  // On the opened note: what can be taken from it, or else its picture, which closes it.
  std::string WhatToPress() const;

 private:
  void NoteMoved(const NoteEvent& event, Point open_place);

  std::map<std::string, Action> when_read_;
  std::string opened_note_;
  Point note_return_;
};
