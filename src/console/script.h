// What a developer types into the console: a word and what it is about. It reads and sets how things stand,
// or calls an operation.
#pragma once

#include "shared/hub.h"

class Script : public Module {
 public:
  using Module::Module;

  std::vector<std::string> Run(const std::string& line);  // the lines of the answer
  bool has_failed = false;                                // which then tells why

 private:
  struct Command {
    const char *word, *rest, *what;
    std::string (Script::*run)(const std::string& rest);
  };
  static const std::vector<Command> commands;

  std::string Fail(const std::string& why);
  std::string Happen(const std::string& event);
  std::string Undo(const std::string& event);
  std::string GoToRoom(const std::string& room);
  std::string OpenZone(const std::string& zone);
  std::string PointAt(const std::string& object);
  std::string Press(const std::string& object);
  std::string Drag(const std::string& object_and_target);
  std::string GiveItem(const std::string& item);
  std::string TakeItem(const std::string& item);
  std::string OpenNote(const std::string& note);
  std::string ShowMessage(const std::string& message);
  std::string ShowTip(const std::string& tip);
  std::string PlaySound(const std::string& sound);
  std::string PlayFilm(const std::string& film);
  std::string PlayTalk(const std::string& talk_and_speakers);
  std::string Create(const std::string& object);
  std::string Delete(const std::string& object);
  std::string Attach(const std::string& object_and_parent);
  std::string Parents(const std::string& object);
  std::string Send(const std::string& message);
  std::string Configure(const std::string& setting);
  std::string ReadProfile(const std::string& field);
  std::string Change(const std::string& object, const std::string& attributes);
};
