// Progress events: what has been done, what may come next, and how a level takes it up again.
#include "test_level.h"

// Drives the progress record of a small test level in which use_key waits for get_key and
// opn_attic waits for use_key. The tests mark events as started or done by hand, then check what
// is ready, what was recorded and what the level runs when it starts. Marks pile up within a test,
// so the order of the calls matters.
class ProgressTest : public LevelTest {};

TEST_F(ProgressTest, AnEventIsReadyWhenTheEventsBeforeItAreDone) {
  app->game.progress_names_room.push_back({"use_key", "rm_yard"});  // of two rows the first decides
  struct Case {
    std::vector<std::string> done;
    std::vector<std::string> ready;
  };
  const std::vector<std::string> events = {"get_key", "use_key", "opn_attic", "clk_elsewhere"};
  for (const Case& c :
       {Case{{}, {"get_key", "clk_elsewhere"}}, Case{{"get_key"}, {"get_key", "use_key", "clk_elsewhere"}},
        Case{{"use_key"}, events}}) {
    // Marks are not taken back between cases: the third marks only use_key, but get_key is still
    // done from the second, so opn_attic becomes ready too.
    for (const std::string& event : c.done) Get<Progress>().SetEventDone(event);
    std::vector<std::string> ready;
    std::ranges::copy_if(events, std::back_inserter(ready),
                         [&](const std::string& event) { return Get<Progress>().IsParentEventsDone(event); });
    EXPECT_EQ(ready, c.ready);
  }
}

TEST_F(ProgressTest, AMissingRecordIsMadeWhenItIsNeeded) {
  EXPECT_FALSE(Get<Progress>().IsEventStart("see_stars"));
  EXPECT_FALSE(Get<Progress>().IsEventDone("see_stars"));
  // The two questions above must answer false without making the record they ask about.
  EXPECT_FALSE(app->zt_global.progress["std"].events.contains("see_stars"));

  app->platform.config.Set("developer", "true");
  app->platform.config.Set("level_designer", "true");
  Get<Progress>().SetEventStart("see_stars");
  EXPECT_TRUE(WasLogged("see_stars"));
  EXPECT_TRUE(Get<Progress>().IsEventStart("see_stars"));
  EXPECT_FALSE(Get<Progress>().IsEventDone("see_stars"));
  Get<Progress>().SetEventDone("win_stars");
  EXPECT_TRUE(WasLogged("win_stars"));
  EXPECT_TRUE(Get<Progress>().IsEventDone("win_stars"));
  EXPECT_EQ(app->zt_global.level, 1) << "a win counts";
}

TEST_F(ProgressTest, ALevelRunsAgainWhatHasHappenedInStoryOrder) {
  EXPECT_EQ(app->zt_global.progress["std"].events.size(), 3u) << "a record for each event";
  // Marked against the story's order, with get_key merely started: the level must still run
  // get_key before use_key and hold opn_attic back until its room is entered.
  Get<Progress>().SetEventDone("opn_attic");
  Get<Progress>().SetEventDone("use_key");
  Get<Progress>().SetEventStart("get_key");
  Start("test_level");
  EXPECT_EQ(Moments(), (Lines{"get_key", "use_key", "rm_hall PreOpen", "rm_hall Open"}));
  Get<Travel>().GotoRoom("rm_attic");
  EXPECT_EQ(Moments().front(), "opn_attic");
  Run(1);

  // The developers' jump begins the chapter anew.
  Start("test_level", "anew");
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_hall");
  EXPECT_FALSE(Get<Progress>().IsEventDone("use_key") || Get<Progress>().IsEventStart("get_key"));
}
