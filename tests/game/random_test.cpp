// A player who presses and drags anything at any moment must neither break the game nor get stuck.
#include <random>

#include "shared/game_modes.h"
#include "shared/profile.h"
#include "story_test.h"

class RandomTest : public StoryTest, public testing::WithParamInterface<size_t> {
 protected:
  int Roll(int sides) { return static_cast<int>(random_() % static_cast<unsigned>(sides)); }

  void Play(int actions) {
    for (int action = 0; action < actions && !HasFailure(); ++action) {
      switch (Roll(10)) {
        case 0:
          app->platform.messages.Send("Event_Android_BackPressed");
          break;
        case 1:
          app->platform.input().Leave();
          break;
        case 2:
          if (Roll(10) == 0) Start();
          break;
        case 3:
        case 4:
        case 5:
          HurriedDrag(AnyItem(), AnyTarget());
          break;
        default:
          PressAt(MiddleOf(AnyTarget()));
      }
      Wait(Roll(3) * Roll(60) / 60.0);
    }
  }

  void ExpectTheStoryGoesOn() {
    Run(frame);  // the last press may lead to the menu
    if (hub().is_inmenunow) Start();
    app->zt_global.gamemode = casual;  // where a bot may skip
    PressAt({-500, 20});
    Run(10);
    if (!Get<Notes>().NoteIsClose()) Get<Travel>().GoBack();
    Run(2);
    EXPECT_TRUE(scene().Children("zt_interface_transporter").empty()) << "an item hangs in the air";
    app->zt_global.gamemode = casual;  // the hard modes let nobody skip a puzzle
    Get<GameModes>().UpdateGameMode();
    Bot bot(*app);
    const size_t before = bot.Missing().size();
    while (!bot.HasEnded() && bot.Missing().size() + 5 > before) Run(1);
    EXPECT_TRUE(!bot.HasEnded() || bot.HasWon()) << bot.Report();
    for (const std::string& line : log) EXPECT_FALSE(line.starts_with("error")) << line;
  }

 private:
  void Wait(double seconds) {
    for (; seconds > 0; seconds -= frame) {
      Run(frame);
      locked_ = Get<int_lock>().IsLocked() ? locked_ + frame : 0;
      ASSERT_LT(locked_, 20) << "the player is locked out";
    }
  }

  void HurriedDrag(const std::string& item, const std::string& to) {
    const Point target = MiddleOf(to);
    app->platform.input().Press(MiddleOf(item));
    app->platform.input().Move(target);
    Wait(Roll(20) / 60.0);  // long enough to leave for the menu
    if (Roll(10)) app->platform.input().Release(target);
  }

  std::string AnyItem() {
    const auto slots = scene().Children("obj_int_inventory");
    const std::string slot = slots.empty() ? "" : slots[Roll(static_cast<int>(slots.size()))];
    return "inv_" + slot.substr(std::min(slot.size(), std::string("hub_int_inventory_").size()));
  }

  std::string AnyTarget() {
    std::vector<std::string> targets;
    Collect("zt_root", targets);
    return targets.empty() ? "" : targets[Roll(static_cast<int>(targets.size()))];
  }

  void Collect(const std::string& name, std::vector<std::string>& targets) {
    for (const std::string& child : scene().Children(name)) {
      const Object& object = scene()[child];
      if (!object.input || !object.active) continue;
      if (object.event_mdown || object.drag) targets.push_back(child);
      Collect(child, targets);
    }
  }

  static constexpr double frame = 1 / 30.0;
  std::mt19937 random_{7};
  double locked_ = 0;
};

// Begins at every third event; in four parts, since it takes longest of all.
constexpr size_t parts = 4;
INSTANTIATE_TEST_SUITE_P(, RandomTest, testing::Range(size_t(0), parts));

TEST_P(RandomTest, NeverStopsTheStory) {
  Start();
  const std::vector<ProgressRow> rows = app->game.progress_names_room;
  for (size_t i = 3 * GetParam(); i < rows.size(); i += 3 * parts) {
    SCOPED_TRACE("from " + rows[i].event);
    Start("level1", rows[i].event);
    Play(150);
    ExpectTheStoryGoesOn();
  }
}
