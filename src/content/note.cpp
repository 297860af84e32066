/*
 * Opens a small sprite as a sheet and, where the record names an event, counts it as read when it
 * is put back. Open starts the scaling and takes the item that lies with it, Opened plays the
 * steps and shows the remark, and PutBack reports the event before the closing steps run.
 */
#include "content/note.h"

#include "content/check.h"
#include "content/story_room.h"
#include "interface/int_lock.h"
#include "rules/notes.h"
#include "rules/progress.h"
#include "rules/remarks.h"

namespace {

class NoteFact : public Fact {
 public:
  NoteFact(StoryPlace& place, const NoteRecord& record)
      : Fact(place, record.event), record_(record), small_("spr_" + record.name) {}

  void Make() override {
    place.props.Need(Kind::sprite, small_, "note");
    place.props.Need(Kind::sprite, small_ + "_big", "sheet", "not_" + record_.name);
    place.Get<Check>().MayHave(small_ + "_dark");
    if (!record_.silent) place.props.NeedText(Remark());
    place.Get<Notes>().NoteSet(small_, [this] { PutBack(); });
    for (const Steps* steps : {&record_.first_look, &record_.when_open, &record_.when_back})
      place.props.NeedSteps(*steps);
    if (!record_.takes.IsEmpty()) place.Get<Check>().Needs(Lying(), place.name);
    place.props.Press(small_, CURSOR_LOUPE, [this] { Open(); });
    // Without an event there is no outcome, and IsRead stays false: the first look then depends on
    // LookAt alone.
    if (event.empty()) return;
    place.outcomes.Add({.event = event,
                        .zone = record_.zone,
                        .after = record_.after,
                        .hint = {.type = "click", .clk_place = small_}});
  }

 private:
  void Open() {
    // LookAt stands first so that it is called at each opening, even when the event is done.
    const bool is_first = place.LookAt(small_) && !IsRead();
    if (!is_first)
      for (const Change& seen : ChangesOf(record_.first_look)) place.stage.Apply(seen);
    place.Get<Notes>().NoteScale({.event = "open",
                                  .source_name = small_,
                                  .func_after = [this, is_first] { Opened(is_first); },
                                  .need_bbt = false,
                                  .pos = record_.back_to});
    if (!record_.takes.IsEmpty() && place.Get<Progress>().IsParentEventsDone(Lying())) place.Do(Lying());
  }

  // What it shows by itself comes first, and then the remark.
  void Opened(bool is_first) {
    // By now the note may be closed or another one open; then nothing plays.
    if (place.Get<Notes>().GetOpenedNoteName() != small_) return;
    // The lock lives in the callback: it is held while the first look plays and goes when the
    // callback does.
    place.playback.Run(is_first ? record_.first_look : Steps(), [this, lock = place.Get<int_lock>().Hold()] {
      if (!record_.silent) place.Get<Remarks>().ShowBbt(Remark());
      place.playback.Run(record_.when_open, {});
    });
  }

  void PutBack() {
    // Putting it back too early doesn't count, but the next time can.
    if (!event.empty() && !IsRead() && place.Get<Progress>().IsParentEventsDone(event))
      place.playback.Happened(event, {});
    place.playback.Run(record_.when_back, {});
  }

  bool IsRead() const { return !event.empty() && place.Get<Progress>().IsEventDone(event); }
  std::string Remark() const { return "bbt_" + record_.name; }
  std::string Lying() const { return "get_" + record_.takes; }

  const NoteRecord record_;
  const std::string small_;
};

}  // namespace

void StoryRoom::note(const NoteRecord& record) { Add<NoteFact>(record); }
