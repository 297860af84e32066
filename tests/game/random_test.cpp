// A player who presses and drags anything at any moment must neither break the game nor get stuck.
#include <iostream>
#include <random>

#include "rules/replays.h"
#include "shared/game_modes.h"
#include "shared/profile.h"
#include "story_test.h"

// It takes longest of all, so the events that the player begins at are played in parts, side by side. They
// are always the same; with --gtest_shuffle --gtest_repeat=9 others.
constexpr int parts = 4, each = 3;

class RandomTest : public StoryTest, public testing::WithParamInterface<std::tuple<std::string, int>> {
 protected:
  const int seed_ = testing::UnitTest::GetInstance()->random_seed();

  void SetUp() override {
    config["edition.collector"] = config["tutorial"] = "true";
    if (Part() == 0) config["edition.free_to_play"] = "true";  // on a phone whose cup is empty
    config["phone.energy"] = "0";
    config["bot.speed"] = "1";
    config["bot.use_place_clicks"] = "0";
    random_.seed(unsigned(Part() + parts * seed_));
  }

  void TearDown() override {
    if (!HasFailure()) return;
    std::cout << "It was done last:\n";
    for (size_t i = deeds_.size() - std::min(deeds_.size(), size_t(30)); i < deeds_.size(); ++i)
      std::cout << "  " << deeds_[i] << '\n';
  }

  std::string Chapter() const { return std::get<0>(GetParam()); }
  int Part() const { return std::get<1>(GetParam()); }
  int Roll(int sides) { return static_cast<int>(random_() % static_cast<unsigned>(sides)); }

  // It may have led on to the next chapter, or been begun anew.
  std::string Story() const { return Chapter() == "levelext" ? "ext" : "std"; }
  const ProgressCommon& Stand() { return app->zt_global.progress[Story()].common; }

  void Play(int actions) {
    for (int action = 0; action < actions && !HasFailure(); ++action) {
      while (locked_ > 10 && !HasFailure()) Wait(1);  // what was pressed meanwhile may still follow
      switch (Roll(10)) {
        case 0:
          deeds_.push_back("Escape");
          Escape(0);
          break;
        case 1:
          app->platform.input().Leave();
          break;
        case 2:
          if (Roll(10) == 0) Resume();
          break;
        case 3:
        case 4:
          HurriedDrag(AnyItem(), AnyTarget());
          break;
        case 5:
        case 6:
        case 7:
          KnowWhatToDo();
          break;
        default:
          HurriedPress(AnyTarget());
      }
      Wait(Roll(3) * Roll(60) / 60.0);
    }
  }

  void ExpectTheStoryGoesOn() {
    Run(2);  // it may be on its way to the menu
    if (hub().is_inmenunow || Get<Replays>().IsOn() || app->zt_global.currentprogress != Story()) Resume();
    PressAt({-500, 20});
    Run(10);
    const auto looks_at_something = [this] {  // a note, or an album with a thing taken out
      return !Get<Notes>().NoteIsClose() || Get<Rooms>().GetCurrent() != Get<Travel>().GetCurrentRoom();
    };
    for (int i = 0; i < 3 && looks_at_something(); ++i) {
      Get<Travel>().GoBack();
      Run(2);
    }
    EXPECT_TRUE(scene().Children("zt_interface_transporter").empty()) << "an item hangs in the air";
    app->zt_global.gamemode = casual;  // the hard modes let nobody skip a puzzle
    Get<GameModes>().UpdateGameMode();
    Bot bot(*app);
    const size_t before = bot.Missing().size();
    while (!bot.HasEnded() && bot.Missing().size() + 5 > before) Run(1);
    EXPECT_TRUE(!bot.HasEnded() || bot.HasWon() || Stand().gamewin) << bot.Report();
    for (const std::string& line : log) EXPECT_FALSE(line.starts_with("error")) << line;
  }

 private:
  void Resume() {
    deeds_.push_back("the game is closed, and taken up again");
    Start(std::string(Stand().chapter));
  }

  void Wait(double seconds) {
    for (; seconds > 0; seconds -= frame) {
      Run(frame);
      const bool waits = Get<int_lock>().IsLocked() && Get<Interface>().GetIntShown() != "int_window";
      locked_ = waits ? locked_ + frame : 0;
      ASSERT_LT(locked_, 40) << "the player is locked out";
    }
  }

  // One thing that helps the story on, or two.
  void KnowWhatToDo() {
    deeds_.push_back("the bot plays");
    Bot bot(*app);
    Wait(Roll(60) / 20.0);
  }

  void HurriedPress(const std::string& target) {
    deeds_.push_back(target);
    PressAt(MiddleOf(target));
  }

  void HurriedDrag(const std::string& item, const std::string& to) {
    deeds_.push_back(item + " onto " + to);
    const Point target = MiddleOf(to);
    app->platform.input().Press(MiddleOf(item));
    app->platform.input().Move(target);
    Wait(Roll(20) / 60.0);  // long enough to leave for the menu
    if (Roll(10)) app->platform.input().Release(target);
  }

  bool IsOnScreen(const std::string& name) { return Rect{-171, 0, 1366, 768}.Contains(MiddleOf(name)); }

  std::string AnyItem() {
    const std::string slot = "hub_int_inventory_";
    std::vector<std::string> items;
    for (const std::string& child : scene().Children("obj_int_inventory"))
      if (child.starts_with(slot)) items.push_back("inv_" + child.substr(slot.size()));
    std::erase_if(items, [this](const std::string& item) { return !IsOnScreen(item); });
    return AnyOf(items);
  }

  std::string AnyTarget() {
    std::vector<std::string> targets;
    Collect("zt_root", targets);
    return AnyOf(targets);
  }

  std::string AnyOf(const std::vector<std::string>& names) {
    return names.empty() ? "" : names[size_t(Roll(int(names.size())))];
  }

  void Collect(const std::string& name, std::vector<std::string>& targets) {
    for (const std::string& child : scene().Children(name)) {
      const Object& object = scene()[child];
      if (!object.input || !object.active) continue;
      if ((object.event_mdown || object.drag) && IsOnScreen(child)) targets.push_back(child);
      Collect(child, targets);
    }
  }

  static constexpr double frame = 1 / 30.0;
  std::mt19937 random_;
  std::vector<std::string> deeds_;
  double locked_ = 0;
};

TEST_P(RandomTest, NeverStopsTheStory) {
  Start(Chapter());
  std::vector<std::string> beginnings;
  for (const ProgressRow& row : app->game.progress_names_room)
    if (!row.event.starts_with("get_")) beginnings.push_back(row.event);  // some things are taken together
  for (int i = each * Part() + seed_ % each; i < int(beginnings.size()) && !HasFailure(); i += each * parts) {
    const std::string& event = beginnings[size_t(i)];
    SCOPED_TRACE("from " + event);
    Start(Chapter(), event);
    Play(150);
    ExpectTheStoryGoesOn();
  }
}

INSTANTIATE_TEST_SUITE_P(, RandomTest,
                         testing::Combine(testing::ValuesIn(ChapterNames()), testing::Range(0, parts)),
                         [](const auto& played) {
                           return std::get<0>(played.param) + "_" + std::to_string(std::get<1>(played.param));
                         });
