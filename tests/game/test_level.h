// A level of bare rooms that write down their moments, to test the framework itself.
#pragma once

#include <algorithm>
#include <nlohmann/json.hpp>

#include "game_test.h"

using Lines = std::vector<std::string>;

// Each moment goes to the log and to whoever does something at it, and into the profile, so that a
// saved game tells when it was saved.
class BareRoom : public Place {
 public:
  using Place::Place;

  void Init() override {
    scene.Create(Kind::plain, name);
    for (const ProgressRow& row : game.progress_names_room)
      if (row.place == name) AddSubscriber(row.event, [=, this] { Reach(row.event); }, name);
    if (name != "rm_hall") return;
    scene.Create(Kind::plain, "gzz_hall_desk");
    scene.Attach("gzz_hall_desk", name);
    MakeZone("zz_desk", {400, 300});
    MakeZone("zz_box", {240, 220});
  }
  void PreOpen() override { Reach(name + " PreOpen"); }
  void Open() override { Reach(name + " Open"); }
  void PreClose() override { Reach(name + " PreClose"); }
  void Close() override { Reach(name + " Close"); }

 private:
  void MakeZone(const std::string& zone, Size size) {
    Object& object = scene.Create(Kind::sprite, zone);
    object.draw_width = size.w;
    object.draw_height = size.h;
    Get<Rooms>().Define(zone);
    const auto moment = [=, this](const char* operation) {
      return [=, this] { Reach(zone + " " + operation); };
    };
    Get<Zones>().Define(zone) = {moment("PreOpen"), moment("Open"), moment("PreClose"), moment("Close")};
  }

  void Reach(const std::string& moment) {
    zt_global.Played().common.task_current = moment;
    platform.Log("> " + moment);
    platform.messages.Send(moment);
  }
};

class TestLevel : public EntryModule {
 public:
  using EntryModule::EntryModule;

  void Start(const std::string& param) override {
    Get<Interface>().WidgetAdd("int_frame_subroom", 8);
    Get<Interface>().WidgetAdd("int_lock", 1490);
    Get<Interface>().WidgetAdd("int_window", 1500);
    Get<Interface>().WidgetAdd("int_pause", 2000);
    game = {};
    game.room_names = {"ho_stars", "rm_hall", "rm_attic", "rm_yard"};
    game.progress_names_room = {{"get_key", "rm_hall", {""}},
                                {"use_key", "rm_hall", {"get_key"}},
                                {"opn_attic", "rm_attic", {"get_key", "use_key"}}};
    // The game has a hall, too.
    const MakeModule told = std::exchange(MakerOf("rm_hall"), MakerOf("rm_attic"));
    Get<Levels>().LevelLoad("test_level", "std", "rm_hall", param);
    MakerOf("rm_hall") = told;
  }
};

class LevelTest : public GameTest {
 protected:
  LevelTest() {
    Start("test_level");
    Moments();
  }

  // What the rooms and zones have gone through since this was last asked.
  Lines Moments() {
    Lines moments;
    for (const std::string& line : log)
      if (line.starts_with("> ")) moments.push_back(line.substr(2));
    log.clear();
    return moments;
  }

  // Lets the game do something at a moment, the first time that it comes.
  void At(const std::string& moment, Action action) {
    const auto next = std::make_shared<Action>(std::move(action));
    at_.push_back(app->platform.messages.Subscribe(moment, [next](const Record&, Record&) {
      if (const Action now = std::exchange(*next, nullptr)) now();
    }));
  }

  bool WasLogged(const std::string& part) const {
    return std::ranges::any_of(log, [&](const std::string& line) { return line.find(part) != line.npos; });
  }

 private:
  std::vector<Messages::Subscription> at_;
};
