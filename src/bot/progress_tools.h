// Lets events of the story happen, or unhappen, without playing them. The chapter then starts again, and the
// player stands where the story goes on: whatever was open or under way has ended.
#pragma once

#include <set>
#include <string>

#include "shared/chapters.h"
#include "shared/hub.h"

class ProgressTools : public Module {
 public:
  using Module::Module;

  // Shows a place of the chapter, in which one can do as one likes: it changes nothing. Where the story
  // hasn't led to yet all stands as it will be found, and a scene or minigame begins anew.
  void Look(const std::string& place);
  bool IsLook() const;
  // Ends a look: all stands as it did before. False where there is no story to change.
  bool ReturnToStory();
  bool IsInStory() const;  // not in the menu, nor in a replay

  // --- How the story stands, also during a look
  bool IsDone(const std::string& event) const;
  std::string ProgressFind() const;                                  // what comes next; "": all has happened
  std::vector<std::string> Changed(const std::string& event) const;  // by ProgressExecute

  // --- Each of these ends a look, and tells in the log what it has changed. The story's last event leads on
  // to the next chapter, or to the credits.
  void BeginChapter(const ChapterRecord& chapter);  // anew, with nothing won or found before
  void ProgressStep();
  // Takes the story to the moment right after an event: what is missing before it happens, or what came after
  // it is undone. A find for the collection stands beside the story, and is found or given back.
  void ProgressExecute(const std::string& event);
  void ProgressExecuteRoom();  // all that comes before the next event of the room shown

  void Happen(const std::vector<std::string>& events);  // those of this chapter, and nothing else
  void Undo(std::set<std::string> events);              // with all that depends on them
  void UndoLast();

  void Win();  // the search or puzzle that is played

 private:
  bool BeginChange();
  void Tell(const std::string& deed) const { LogTrace(deed, LogLevel::message); }
  std::vector<std::string> Events() const;                     // of the story, in its order
  std::set<std::string> Forget(std::set<std::string> events);  // and what depends on them; answers all
  bool ComesByItself(const std::string& event) const;          // as soon as the player stands in its room
  void GoOnAfter(const std::set<std::string>& changed);
  void EndChapter();
};
