#include "content/note.h"

#include "content/check.h"
#include "content/room_module.h"
#include "interface/int_lock.h"
#include "rules/notes.h"
#include "rules/progress.h"

namespace {

class NoteFact : public Fact {
 public:
  NoteFact(StoryPlace& place, const NoteRecord& record) : Fact(place, record.event), record_(record) {}

  void Make() override {
    const std::string own = record_.name, small = "spr_" + own;
    place.props.Need(Kind::sprite, small, "note");
    place.props.Need(Kind::sprite, small + "_big", "sheet", "not_" + own);
    place.props.NeedText("bbt_" + own);
    place.Get<Notes>().NoteSet(small, [this] { Read(); });
    if (!event.empty())
      place.outcomes.Add({.event = event,
                          .zone = record_.zone,
                          .after = record_.after,
                          .hint = {.type = "click", .clk_place = small}});
    Handler open = place.scene[small].event_mdown;
    if (!record_.takes.IsEmpty()) {
      const std::string lying = "get_" + std::string(record_.takes);
      place.Get<Check>().Needs(lying, place.name);
      open = [this, open, lying](const ::Event& event) {
        place.Do(lying);
        open(event);
      };
    }
    place.props.NeedSteps(record_.first_look);
    place.props.Press(small, CURSOR_LOUPE, [this, open, small] {
      open({small});
      if (!std::exchange(was_opened_, true)) LookFirst();
    });
  }

 private:
  void Read() {
    if (!event.empty() && !place.Get<Progress>().IsEventDone(event)) place.playback.Happened(event, {});
  }

  void LookFirst() {
    if (!record_.first_look.empty())
      place.playback.Run(record_.first_look, [lock = place.Get<int_lock>().Hold()] {});
  }

  const NoteRecord record_;
  bool was_opened_ = false;
};

}  // namespace

void RoomModule::note(const NoteRecord& record) { Add<NoteFact>(record); }
