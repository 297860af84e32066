// A picture whose drawing has changed is drawn again, also while the game runs.
#include "player/drawer.h"

#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <thread>

#include "platform/files.h"

TEST(DrawerTest, DrawsWhatHasChangedSinceItBegan) {
  const std::string file = PictureFile("assets/levels/menu/rm_credits/rm_credits");
  ASSERT_FALSE(file.empty());
  player::Drawer drawer;
  for (const char* time : {"first", "second"}) {
    std::ofstream(file).close();  // as tools/pictures.py leaves it
    EXPECT_TRUE(drawer.IsToCome(file)) << time;
    for (int waited = 0; waited < 3000 && drawer.IsToCome(file); ++waited)
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
    EXPECT_FALSE(ReadFile(file).empty()) << time;
  }
}
