/*
 * Makes a spot in a room that does nothing but show a text when pressed, and lets events bring it
 * in or take it away.
 */
#include "content/comment.h"

#include "content/story_room.h"
#include "rules/remarks.h"

namespace {

class CommentFact : public Fact {
 public:
  CommentFact(StoryPlace& place, const CommentRecord& record) : Fact(place), record_(record) {}

  void Make() override {
    const std::string own = place.Where(record_.zone) + "_" + record_.name;
    const std::string spot = "obj_" + own, words = "bbt_" + own;
    place.props.Need(Kind::plain, spot, "place");
    place.props.NeedText(words);
    // The text's name is captured by value because a press comes long after Make has returned. The
    // fact itself is captured by pointer, so it must live as long as the spot can be pressed.
    place.props.Press(spot, CURSOR_DEFAULT, [this, words] { place.Get<Remarks>().ShowBbt(words); });
    if (!record_.after.empty())
      place.outcomes.ChangeAfter({record_.after.begin(), record_.after.end()}, record_.zone, {spot}, Enable);
    if (!record_.until.IsEmpty()) place.outcomes.ChangeAfter({record_.until}, "", {spot}, Delete);
  }

 private:
  const CommentRecord record_;
};

}  // namespace

void StoryRoom::comment(const CommentRecord& record) { Add<CommentFact>(record); }
