// What holds for every chapter.
#include "story_test.h"

class ChaptersTest : public StoryTest, public testing::WithParamInterface<const char*> {};

INSTANTIATE_TEST_SUITE_P(, ChaptersTest, testing::Values("level1", "level2", "level3", "levelext"),
                         [](const auto& chapter) { return std::string(chapter.param); });

TEST_P(ChaptersTest, NothingIsMisspeltMissingOrSaidTwice) {
  Start(GetParam());
  for (const std::string& line : log) EXPECT_FALSE(line.starts_with("mistake")) << line;
}

TEST_P(ChaptersTest, TheCreditsLeadBackToWhereThePlayerWas) {
  Start(GetParam());
  const std::string room = Room();
  Get<Travel>().GotoRoom("rm_credits", false);
  Run(3);
  EXPECT_EQ(Room(), "credits");
  Press("obj_credits_btn_quit");
  Run(1);
  EXPECT_EQ(Room(), room);
}
