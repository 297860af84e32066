// What holds for every chapter.
#include <algorithm>

#include "bot/walk.h"
#include "story_test.h"

class ChaptersTest : public StoryTest, public testing::WithParamInterface<std::string> {
 protected:
  static constexpr std::string_view see_clue = "see_clue_";

  static std::string PlaceOf(const Hint& step) { return step.zz.empty() ? step.room : step.zz; }

  // Without a type when nothing points at the event.
  Hint StepOf(const std::string& event) {
    const auto step = Get<Hints>().hint.find(event);
    return step == Get<Hints>().hint.end() ? Hint() : step->second;
  }

  std::string Here() {
    Hand hand(app->platform);
    return Walk(*app, hand).Here();
  }

  // Goes there at once, whatever the way costs, and looks round in the room on the way.
  void LookAt(const Hint& step) {
    const std::string place = PlaceOf(step);
    if (Here() != place) {
      CloseItem();
      Get<Travel>().CloseSubRoomAll();
      WaitUntilFree();
      const bool is_item = place.starts_with("deploy_"), is_zone = place.starts_with("zz_");
      if (!is_item) Get<Travel>().GotoRoom(is_zone ? step.room : place);
      WaitUntilFree();
      CheckHere();
      if (is_item) Get<CompositeItems>().ShowDeployInv(step.zz_gate);
      if (is_zone) Get<Travel>().GotoSubRoom(place);
      WaitUntilFree();
      ASSERT_EQ(Here(), place);
    }
    CheckHere();
  }

  // All that the story allows now, but for puzzles: they have many things to press.
  void CheckHere() {
    const std::string here = Here();
    for (const ProgressRow& row : app->game.progress_names_room) {
      if (Done(row.event) || !Get<Progress>().IsParentEventsDone(row.event)) continue;
      if (row.event.starts_with(see_clue)) {
        for (const std::string& thing : scene().Children(here))
          if (thing.ends_with("_" + row.event.substr(see_clue.size()) + "_popup_light")) {
            Check(thing);
            clues_seen.insert(row.event);
          }
      } else if (const Hint step = StepOf(row.event); PlaceOf(step) == here && step.type != "win") {
        for (const std::string& thing : {step.get_obj, step.use_place, step.clk_place})
          if (!thing.empty()) Check(thing);
      }
    }
  }

  void Check(const std::string& thing) {
    Hand hand(app->platform);
    if (hand.CanReach(thing)) return;
    // Places for items may share a spot: a drop is meant for all that it touches.
    const std::string above = app->platform.input().ReachedAt(MiddleOf(thing));
    const bool is_use_place = std::ranges::any_of(
        Get<Hints>().hint, [&](const auto& record) { return record.second.use_place == above; });
    if (above.empty() || !is_use_place) obstacles.insert(hand.Obstacle());
  }

  std::set<std::string> obstacles, clues_seen;
};

INSTANTIATE_TEST_SUITE_P(, ChaptersTest, testing::ValuesIn(ChapterNames()), ChapterName);

TEST_P(ChaptersTest, NothingIsMisspeltMissingOrSaidTwice) {
  Start(GetParam());
  for (const std::string& line : log) EXPECT_FALSE(line.starts_with("mistake")) << line;
}

TEST_P(ChaptersTest, BeginsAnewWithAnyWordThatIsNoEvent) {
  Start(GetParam());
  const std::vector<ProgressRow> story = app->game.progress_names_room;
  const std::string late = story[story.size() - 2].event, room = Room();
  Start(GetParam(), story.back().event);
  EXPECT_TRUE(Done(late));
  Start(GetParam(), "anew");
  EXPECT_FALSE(Done(late));
  EXPECT_EQ(Room(), room);
}

TEST_P(ChaptersTest, TheCreditsLeadBackToWhereThePlayerWas) {
  Start(GetParam());
  const std::string room = Room();
  Get<Travel>().GotoRoom("rm_credits", false);
  Run(3);
  Press("obj_credits_btn_quit");
  EXPECT_EQ(Room(), "credits") << "the way back comes after the first lines";
  Run(2);
  Press("obj_credits_btn_quit");
  Run(1);
  EXPECT_EQ(Room(), room);
}

TEST_P(ChaptersTest, NothingLiesOverWhatThePlayerNeeds) {
  Start(GetParam());
  std::set<std::string> clues;
  for (const ProgressRow& next : std::vector(app->game.progress_names_room)) {
    if (next.event.starts_with(see_clue)) {
      clues.insert(next.event);  // left unseen, to be looked for as long as the player may come by
      continue;
    }
    const Hint step = StepOf(next.event);
    if (!step.type.empty() && !Done(next.event)) LookAt(step);
    if (step.type == "win") Get<Rooms>().GetPlace()->ShowSolved(next.event);  // as a player leaves it
    Get<Progress>().Happened(next.event);
    WaitUntilFree();
  }
  EXPECT_EQ(obstacles, std::set<std::string>());
  EXPECT_EQ(clues_seen, clues);
}

// With the hint button, and what it marks.
TEST_P(ChaptersTest, HintsAreEnoughToPlayIt) { PlayThrough(GetParam(), "hint_on_step"); }

// Whoever closes the game a moment later would find the rest lying there, and may never come by again. What
// is put together in the bar is handed out at any start.
TEST_P(ChaptersTest, WhatComesAlongIsRecordedWithTheDeed) {
  config["bot.one_chapter"] = "1";
  Start(GetParam());
  Bot bot(*app);
  const std::vector<std::string>& happened = app->zt_global.happened;
  size_t known = happened.size();
  std::set<std::string> taken, late;
  const auto is_taken = [&](const std::string& event) {
    const ProgressRow* row = app->game.Row(event);
    return event.starts_with("get_") && row && !row->place.starts_with("inv_");
  };
  app->platform.after_each_step = [&, play = app->platform.after_each_step] {
    const std::set<std::string> by_itself(happened.begin() + std::min(known, happened.size()),
                                          happened.end());
    if (!std::ranges::all_of(by_itself, is_taken))
      taken.clear();
    else
      taken.insert(by_itself.begin(), by_itself.end());
    if (!Get<int_lock>().IsLocked())
      late.merge(std::exchange(taken, {}));  // else what it belongs to plays on
    play();
    known = happened.size();
  };
  while (!bot.HasEnded()) Run(1);
  EXPECT_TRUE(bot.HasWon()) << bot.Report();
  EXPECT_EQ(late, std::set<std::string>());
}

TEST_P(ChaptersTest, WhatHappensIsHeard) {
  config["developer"] = "true";  // writes down what the bot does, and what sounds
  PlayThrough(GetParam(), "use_alternate_progress");
  for (size_t line = 0; line + 1 < log.size(); ++line) {
    const bool is_use = log[line].find(" is dragged to ") != std::string::npos;
    EXPECT_FALSE(is_use && log[line + 1].starts_with("bot: ")) << log[line];
    const bool is_unknown = log[line].starts_with("Error:: sound");
    EXPECT_FALSE(is_unknown && log[line].find("_voc") == std::string::npos) << log[line];
  }
}
