/*
 * Shows a page of the tutorial at its point in the story. Make asks for the page's text and for
 * the events the record names. GoOn shows the page if it is due, and returns true only if the page
 * is a question still open.
 */
#include "content/tip.h"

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
    // Called here and also handed on, so that the tutorial can ask the same thing later.
    const std::function<bool()> is_due = [this] { return place.IsNow(record_.after, record_.until); };
    if (!is_due()) return false;
    Tutorial& tutorial = place.Get<Tutorial>();
    const bool is_question = tutorial.IsQuestionOpen(record_.page);
    // Without `until` it is never out of date, and asks for nothing that could be followed.
    tutorial.TutorialShow(record_.page, is_question ? [this] { place.GoOn(); } : Action(),
                          record_.until.IsEmpty() ? nullptr : is_due);
    return is_question;
  }

 private:
  const TipRecord record_;
};

}  // namespace

void StoryRoom::tip(const TipRecord& record) { Add<TipFact>(record); }
