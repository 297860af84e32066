// What all content shares: progress events, input locks, notes, remarks, timing and cursors.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "shared/mod_common.h"

enum CursorId {
  CURSOR_NULL,
  CURSOR_DEFAULT,
  CURSOR_LOUPE,
  CURSOR_GET,
  CURSOR_HAND,
  CURSOR_USE,
  CURSOR_DOWN,
  CURSOR_UP,
  CURSOR_LEFT,
  CURSOR_RIGHT,
  CURSOR_DIALOG_CHARACTER
};

// Where the next step lies, for the hint button and for whoever plays by itself.
struct Hint {
  std::string type;  // "get", "use", "click", "win"
  std::string room, zz, zz_gate;
  std::string get_obj;             // get: what to press
  std::string inv_obj, use_place;  // use: what to drop, and where
  std::string clk_place;           // click: what to press
};

// Opens or closes a zoomable note.
struct NoteEvent {
  std::string event;        // "open", or else it closes
  std::string source_name;  // the small sprite
  Action func_after = {};
  bool need_bbt = true;           // remark on the note once it is open
  std::optional<Point> pos = {};  // where it returns to: the small sprite
};

class common_impl : public Module {
 public:
  using Module::Module;

  // --- Progress events: recorded only; who records one also runs its handlers
  void SetEventDone(const std::string& event);
  bool IsEventDone(const std::string& event) const;
  void SetEventStart(const std::string& event);
  bool IsEventStart(const std::string& event) const;
  bool IsParentEventsDone(const std::string& event) const;
  // Removes a zone's gate once all that can be done in the zone is done, and closes the zone.
  void CheckZz(const std::string& room_module, const std::string& zone);
  std::map<std::string, Hint> hint;  // by event

  // --- The object of an inventory item; where it is dropped, the place that is shown uses it
  void ItemMake(const std::string& item);

  // --- Input locks: plain switches, not counts
  void Lock(bool state);
  bool IsLocked() const;
  void CustomLock(bool state, const std::string& name);

  // --- Notes: a press zooms the small sprite up into a readable picture, another puts it back
  void NoteSet(const std::string& note);
  void NoteScale(const NoteEvent& event);
  void NoteScaleClose(const std::string& note);  // at once
  bool NoteIsClose() const { return opened_note_.empty(); }
  std::string GetOpenedNoteName() const { return opened_note_; }

  // --- Remarks on the black bar; one with variants shows them in turn or at random
  void ShowBbt(const std::string& id, int count = 1, bool random = false);
  void WrongApply();

  // --- Playing clips, and doing things later
  // A bare sound name is one of the chapter's. On a missing object the end comes inside the call.
  void AnimPlay(const std::string& object, Action end = {}, const std::string& sound = "");
  void DelayFunc(double delay, Action callback, const std::string& parent = "", const std::string& name = "");
  void PlayEffectHO(const std::string& object, Action end = {}, double duration = 1,
                    const std::string& resource = "assets/interface/resources/effects_ho");
  void PrintText(const std::string& text_object, const std::string& id, double total_time = 3,
                 Action end = {});
  void ShowText(const std::string& text_object);  // completes it at once
  void PlayTimer(Action callback, double delay = 0.3);
  void StopTimer() { scene.Stop("tmr_common_anm"); }
  void AnimDelay(const std::string& animation, double delay, Action end);
  void CubicInterpolation(const std::string& object, double t, double step, const std::vector<Point>& points,
                          Action end);
  void TurnChildGfx(const std::vector<std::string>& parents, bool on);

  // --- Sounds and cursors
  void PlayAudio(const std::string& channel, const std::string& path, bool loop = false, double fade = 0);
  void SetCursor(CursorId cursor);

 private:
  struct Typing {
    std::string id;
    double letter_time;
    Action end;
  };

  ProgressSection& Section() const;
  EventRecord& RecordOf(const std::string& event);
  void NoteMoved(const NoteEvent& event, Point open_place);
  void TypeLetters(const std::string& text_object, size_t shown);

  std::string opened_note_;
  Point note_return_;
  int delay_count_ = 0;
  std::map<std::string, Typing> typing_;
};

// The hub's names for what content calls most. Its room and zone operations are the framework's own.
class cmn : public common_impl {
 public:
  using common_impl::common_impl;

  void GotoRoom(const std::string& name, bool record = true);
  void GotoSubRoom(const std::string& zone, const ZoneOpening& params = {});
  void AddSubscriber(const std::string& event, Action func, const std::string& place = "instant");
  void CallEventHandler(const std::string& event, const std::string& place = "");
  // Written in every build, with date and time.
  void LogTrace(const std::string& line) const;
};
