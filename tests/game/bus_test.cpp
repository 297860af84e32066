// The bus that carries progress to the places that it changes.
#include "test_level.h"

// Checks when the bus runs a handler: at once if its place is open, later if it is not. Listen
// subscribes a handler that writes a line to the log, and Moments returns the lines since it was
// last asked, so each check sees only what is new. The zones must be opened before an event is
// raised for them, with zz_desk below zz_box.
class BusTest : public LevelTest {
 protected:
  void Listen(const std::string& event, const std::string& place, const std::string& line) {
    Get<Bus>().AddSubscriber(event, [=, this] { log.push_back("> " + line); }, place);
  }
  void OpenBothZones() {
    for (const char* zone : {"zz_desk", "zz_box"}) {
      Get<Travel>().GotoSubRoom(zone);
      Run(0.6);
    }
    Moments();
  }
};

TEST_F(BusTest, HandlersRunPlaceByPlaceFromTheBottomZoneToTheRoom) {
  OpenBothZones();
  // The subscriptions are made in another order than they are expected to run, so the order must
  // come from the places.
  Listen("storm", "rm_hall", "hall");
  Listen("storm", "instant", "instant");
  Listen("storm", "zz_box", "upper zone");
  Listen("storm", "zz_desk", "lower zone");
  Listen("storm", "rm_attic", "attic");

  // Raised for zz_box alone, the event reaches that zone and "instant", while the lower zone and
  // the hall keep it waiting. The next event of any name sets them off. The attic is not open and
  // goes on waiting.
  Get<Bus>().CallEventHandler("storm", "zz_box");
  EXPECT_EQ(Moments(), (Lines{"instant", "upper zone"}));
  Get<Bus>().CallEventHandler("nobody listens");
  EXPECT_EQ(Moments(), (Lines{"lower zone", "hall"})) << "what waited runs with the next event";
  Get<Bus>().CallEventHandler("storm");
  EXPECT_EQ(Moments(), (Lines{"instant", "lower zone", "upper zone", "hall"}));
  EXPECT_EQ(Get<Bus>().last_called_event, "storm");
}

TEST_F(BusTest, EachSubscriptionWaitsOnceForItsPlace) {
  Listen("storm", "rm_attic", "attic");
  Listen("storm", "rm_attic", "attic");  // a second one, though it does the same
  Get<Bus>().CallEventHandler("storm");
  Get<Bus>().CallEventHandler("storm");
  EXPECT_EQ(Moments(), Lines{});
  // Two calls and two subscriptions give two lines, not four: each waits once however often the
  // event is raised. On the second visit nothing is left.
  for (const Lines& waited : {Lines{"attic", "attic"}, Lines{}}) {
    Get<Travel>().GotoRoom("rm_attic");
    Lines expected = waited;
    expected.push_back(Get<Rooms>().GetCurrent() + " PreClose");
    EXPECT_EQ(Moments(), expected);
    Run(1);
    Moments();
  }
}

TEST_F(BusTest, AHandlerMayRaiseFurtherEvents) {
  Get<Bus>().AddSubscriber("spark", [this] {
    log.push_back("> spark");
    Get<Bus>().CallEventHandler("fire");
    log.push_back("> spark is over");
  });
  Listen("spark", "rm_hall", "light in the hall");
  Listen("fire", "rm_hall", "fire in the hall");
  Listen("fire", "rm_attic", "fire in the attic");
  Get<Bus>().CallEventHandler("spark");
  // The hall hears "spark" before "fire", though "fire" was raised while "spark" was still being
  // handled. Both are heard before the inner call returns.
  EXPECT_EQ(Moments(), (Lines{"spark", "light in the hall", "fire in the hall", "spark is over"}));
  Get<Travel>().GotoRoom("rm_attic");
  EXPECT_EQ(Moments().front(), "fire in the attic");
}

TEST_F(BusTest, AnEventThatRaisesItselfComesToAnEnd) {
  for (const char* place : {"", "rm_attic"}) {
    SCOPED_TRACE(place);
    Start("test_level");
    int runs = 0;
    const auto raise_again = [&] {
      ++runs;
      Get<Bus>().CallEventHandler("echo", place);
    };
    Get<Bus>().AddSubscriber("echo", raise_again, "rm_hall");
    Get<Bus>().CallEventHandler("echo");
    // The bus stops the chain after 100 runs and logs the event's name. The one left waiting
    // starts with the next event and runs another 100, hence 200 below.
    EXPECT_EQ(runs, 100);
    EXPECT_TRUE(WasLogged("echo"));

    // It waits for the next event, and what stands behind it is heard.
    Moments();
    Listen("storm", "rm_hall", "hall");
    Get<Bus>().CallEventHandler("storm");
    EXPECT_EQ(Moments(), (Lines{"hall"}));
    EXPECT_EQ(runs, 200);
  }
}
