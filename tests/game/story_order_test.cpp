// The order in which a story can be played, from what comes before each event.
#include <gtest/gtest.h>

#include "shared/level_description.h"

namespace {

// Puts the rows and then the items into a fresh story, arranges it and returns only the names of
// the events. Each triple is an item, an event that gives it and one that uses it; the same pair
// of item and use may be told twice.
std::vector<std::string> Arranged(const std::vector<ProgressRow>& rows,
                                  const std::vector<std::array<std::string, 3>>& items = {}) {
  LevelDescription story;
  for (const ProgressRow& row : rows) story.AddRow(row);
  for (const auto& [item, given_by, used_by] : items) {
    story.Gives(item, given_by);
    story.Uses(item, used_by);
  }
  story.Arrange();
  std::vector<std::string> order;
  for (const ProgressRow& row : story.progress_names_room) order.push_back(row.event);
  return order;
}

using Events = std::vector<std::string>;

}  // namespace

TEST(StoryOrderTest, EachEventComesAfterItsParentsAndOnInTheSamePlace) {
  // After get_lamp, use_key still waits for get_key, so get_coin comes next. In the attic get_hat
  // goes before use_key, though that is possible by then.
  EXPECT_EQ(Arranged({{"get_lamp", "hall"},
                      {"use_key", "hall", {"get_key"}},
                      {"get_coin", "hall"},
                      {"get_key", "attic"},
                      {"get_hat", "attic"}}),
            (Events{"get_lamp", "get_coin", "get_key", "get_hat", "use_key"}));
}

TEST(StoryOrderTest, AnItemIsUsedAfterAllThatGivesIt) {
  // use_star has the first row but waits for both givers, one of them in another room.
  EXPECT_EQ(Arranged({{"use_star", "hall"}, {"get_star1", "hall"}, {"get_star2", "attic"}},
                     {{"star", "get_star1", "use_star"}, {"star", "get_star2", "use_star"}}),
            (Events{"get_star1", "get_star2", "use_star"}));
}

TEST(StoryOrderTest, WhatIsGivenBackAfterAUseDoesNotComeBeforeIt) {
  // win_letter gives the pen but has use_pen_1 among its parents. If use_pen_1 waited for all
  // givers, the two would wait for each other; so it waits for get_pen alone, and use_pen_2 for
  // win_letter.
  EXPECT_EQ(Arranged({{"use_pen_2", "hall"},
                      {"win_letter", "desk", {"use_ink", "use_pen_1"}},
                      {"use_pen_1", "hall"},
                      {"use_ink", "hall"},
                      {"get_pen", "attic"}},
                     {{"pen", "win_letter", "use_pen_1"},
                      {"pen", "get_pen", "use_pen_1"},
                      {"pen", "win_letter", "use_pen_2"}}),
            (Events{"use_ink", "get_pen", "use_pen_1", "win_letter", "use_pen_2"}));
}

TEST(StoryOrderTest, WhatCanNeverHappenStandsAtTheEnd) {
  // Each waits for the other, so neither is ever free. They are kept, in the order of their rows,
  // behind get_c.
  EXPECT_EQ(Arranged({{"use_a", "hall", {"use_b"}}, {"use_b", "hall", {"use_a"}}, {"get_c", "hall"}}),
            (Events{"get_c", "use_a", "use_b"}));
}
