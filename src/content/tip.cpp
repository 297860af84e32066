#include "content/tip.h"

#include <algorithm>

#include "content/check.h"
#include "content/story_room.h"
#include "rules/tutorial.h"

namespace {

class TipFact : public Fact {
 public:
  TipFact(StoryPlace& place, const TipRecord& record) : Fact(place), record_(record) {}

  void Make() override {
    place.props.NeedText("str_" + std::string(record_.page));
    for (const Name& event : record_.after) place.Get<Check>().Needs(event, place.name);
    if (!record_.until.IsEmpty()) place.Get<Check>().Needs(record_.until, place.name);
  }

  bool GoOn() override {
    if (!IsDue()) return false;
    Tutorial& tutorial = place.Get<Tutorial>();
    const bool is_question = tutorial.IsQuestionOpen(record_.page);
    tutorial.TutorialShow(record_.page, is_question ? [this] { place.GoOn(); } : Action(),
                          [this] { return IsDue(); });
    return is_question;
  }

 private:
  bool IsDue() const {
    const auto is_done = [this](const Name& event) { return place.Get<Progress>().IsEventDone(event); };
    return std::ranges::all_of(record_.after, is_done) &&
           (record_.until.IsEmpty() || !is_done(record_.until));
  }

  const TipRecord record_;
};

}  // namespace

void StoryRoom::tip(const TipRecord& record) { Add<TipFact>(record); }
