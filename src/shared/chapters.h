// The chapters of the game, for all that deals with each of them.
#pragma once

#include <algorithm>
#include <string>

struct ChapterRecord {
  int number;         // of its things to collect, "get_collect_item_4_1", and of its cheat, F4
  const char* level;  // its class and its folder
  const char* story;  // the section of progress: "std", or "ext" of the bonus chapter

  bool IsBonus() const { return story == std::string("ext"); }
};

// In the order in which they are played. Players' records keep the numbers: a new chapter takes the next one.
inline constexpr ChapterRecord chapters[] = {
    {1, "level1", "std"}, {2, "level2", "std"}, {3, "level3", "std"}, {4, "levelext", "ext"}};

// The chapter that a story begins with; none for a section of replays.
inline const ChapterRecord* FirstChapterOf(const std::string& story) {
  const auto first = std::ranges::find(chapters, story, &ChapterRecord::story);
  return first == std::end(chapters) ? nullptr : first;
}

// The story that a chapter belongs to. What only tests start is part of the main story.
inline std::string StoryOf(const std::string& level) {
  const auto chapter = std::ranges::find(chapters, level, &ChapterRecord::level);
  return chapter == std::end(chapters) ? "std" : chapter->story;
}
