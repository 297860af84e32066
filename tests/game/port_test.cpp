// The phone's edition, on a phone that answers at once, late, never or with an error.
#include <cstring>
#include <regex>

#include "interface/int_blackbartext.h"
#include "interface/int_button_hint.h"
#include "interface/int_dialog_video.h"
#include "interface/windows.h"
#include "platform/files.h"
#include "port/port_energy_panel.h"
#include "port/reminders.h"
#include "rules/achievements.h"
#include "rules/minigames.h"
#include "rules/talks.h"
#include "rules/tutorial.h"
#include "shared/game_config.h"
#include "test_level.h"

// Plays the phone's edition on a pretended phone whose answers are chosen in the config. Begin
// gives a test a new phone without memory, while Start alone keeps the phone's file, as when a
// player closes the game and comes back. Ask sends what the phone would send and lets a second
// pass. Shown, Message and CanPlay sum up what lies open and whether the player is free, which
// most tests compare after each deed. ConsentTest builds on this for the first start and for
// phones that sell nothing.
class PortTest : public LevelTest {
 protected:
  PortTest() { Begin({}); }

  // On a phone of its own.
  void Begin(std::map<std::string, std::string> phone) {
    // What the file remembers goes before phone.energy in the config, so the file has to go before
    // the game starts. Otherwise a test would begin with the energy of the one before it.
    std::filesystem::remove(home + "/phone.json");
    config = std::move(phone);
    config["edition.free_to_play"] = "true";
    Start("test_level");
  }

  Phone& phone() { return app->platform.phone; }
  void Ask(const std::string& kind, const std::string& what, const std::string& argument = "") {
    phone().PortWindow(kind, what, argument);
    Run(1);
  }
  // What lies open, the topmost last.
  std::string Shown() {
    std::string shown;
    // Cuts off the 11 characters of "wnd_dialog_" and adds a space, so a shop with a question over
    // it reads "port_shop common ". The lesson and the loading sign aren't among these windows and
    // come last, whatever lies on top.
    for (const std::string& child : scene().Children("int_window"))
      if (child.starts_with("wnd_dialog_")) shown += child.substr(11) + " ";
    if (scene()["port_tutorial"].visible) shown += "tutorial ";
    if (scene()["port_loading"].visible) shown += "loading ";
    return shown;
  }
  // Cuts off the 18 characters that stand before a message's own name, so that "netexit" is left.
  // A shorter text makes substr throw, so call this only after a message was shown.
  std::string Message() { return scene()["txt_dialog_system"].text.substr(18); }
  bool SeesEnergy() { return scene()["obj_energy_panel"].visible; }
  // A window can be gone while the dark back behind it still takes presses or a lock is still
  // held, so all three are asked.
  bool CanPlay() {
    return Shown().empty() && !scene()["spr_int_window_blackback"].input && !Get<int_lock>().IsLocked();
  }
};

TEST_F(PortTest, WhoHasTooLittleEnergyLearnsWhyTakesSomeAndGoesOn) {
  Begin({{"phone.energy", "2"}});
  Get<Travel>().GotoRoom("ho_stars");
  Run(1);
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_hall");
  EXPECT_EQ(Shown(), "tutorial ");
  EXPECT_TRUE(SeesEnergy());
  Press("obj_energy_panel");
  EXPECT_EQ(Shown(), "port_shop tutorial ") << "a present follows";
  // During the lesson the other packs are shut. If this press counted, the energy wouldn't be 2.
  Press("dialog_port_shop_lot2");
  EXPECT_EQ(phone().GetEnergy(), 2) << "only the present can be taken";
  Press("dialog_port_shop_lot1");
  EXPECT_EQ(phone().GetEnergy(), 12);
  EXPECT_EQ(Shown(), "port_shop ");
  Press("dialog_port_shop_button_close");
  EXPECT_EQ(Shown(), "");
  EXPECT_FALSE(SeesEnergy());
  Get<Travel>().GotoRoom("ho_stars");
  Run(1.5);
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "ho_stars");
  // The present of 10 made 12 out of 2, and the scene costs 3. With 2 the player was kept in the
  // hall.
  EXPECT_EQ(phone().GetEnergy(), 9);
  EXPECT_TRUE(SeesEnergy()) << "what a scene costs is seen";
  // The text begins with the minus sign U+2212 and not with a hyphen. The escape takes four
  // digits, so the 3 after them is a character of its own.
  EXPECT_EQ(scene()["txt_energy_panel_paid"].text, "\u22123");
  Run(3);
  EXPECT_FALSE(SeesEnergy());
}

TEST_F(PortTest, APresentThatDoesNotComeIsNotLost) {
  Begin({{"phone.energy", "0"}, {"phone.shop", "error"}});
  // Goes the whole way from the closed door to the present. It needs a shop that is closed, which
  // is why Escape comes before each further call.
  const auto ask_for_present = [this] {
    Get<Travel>().GotoRoom("ho_stars");
    Run(1);
    Press("port_tutorial_button");
    Press("dialog_port_shop_lot1");
  };
  ask_for_present();
  EXPECT_EQ(Shown(), "port_shop common ") << "she is told";
  Press("dialog_common_button_right");
  Escape();
  ask_for_present();
  EXPECT_EQ(Shown(), "port_shop common ") << "it is offered again";
  app->platform.config.Set("phone.shop", "late");
  Press("dialog_common_button_left");
  Escape();
  ask_for_present();  // before the first answer
  Run(5);
  // Two orders were under way by then, and the present is worth 10. Counting both would give 20.
  EXPECT_EQ(phone().GetEnergy(), 10) << "it comes once";
  EXPECT_EQ(Shown(), "port_shop ");
}

TEST_F(PortTest, ALessonCanBeClosedAtAnyStepAndLeavesNothingLocked) {
  Begin({{"phone.energy", "0"}});
  Get<Travel>().GotoRoom("ho_stars");
  Run(1);
  Escape();
  EXPECT_EQ(Shown(), "");
  EXPECT_FALSE(SeesEnergy());

  Ask("shop", "show");
  // As long as the free pack lies there untaken, the first try to close the shop brings the lesson
  // about it instead.
  Press("dialog_port_shop_button_close");
  EXPECT_EQ(Shown(), "port_shop tutorial ") << "the free pack is still there";
  Press("spr_tutorial_close");
  EXPECT_EQ(phone().GetMemory().tutorial_stages, 1);
  Press("dialog_port_shop_lot2");
  EXPECT_EQ(phone().GetEnergy(), 49) << "all shelves are open again";
  Press("dialog_port_shop_button_close");
  EXPECT_EQ(Shown(), "");

  // Two lessons count as known now, so asking for the second shows nothing, while the third is
  // still new.
  phone().SetTutorialStages(2);
  Ask("tutorial", "2");
  EXPECT_EQ(Shown(), "") << "it is known already";
  Ask("tutorial", "3");
  Press("port_tutorial_button");
  EXPECT_EQ(Shown(), "port_shop ");
}

TEST_F(PortTest, TheShopIsNeverLockedForLongHoweverThePhoneAnswers) {
  // Tells whether the shop is still locked just after the order, and how much energy there is in
  // the end. A late answer brings its 49 though the shop was closed in between.
  struct Case {
    const char* answers;
    bool waits;
    int energy;
  };
  for (const Case& phone_is :
       {Case{"", false, 49}, {"error", false, 0}, {"late", true, 49}, {"never", true, 0}}) {
    SCOPED_TRACE(phone_is.answers);
    Begin({{"phone.energy", "0"}, {"phone.shop", phone_is.answers}});
    phone().SetTutorialStages(2);
    Ask("shop", "show");
    Press("dialog_port_shop_lot2");
    EXPECT_EQ(scene()["obj_shop_input_lock"].input, phone_is.waits);
    Escape();
    EXPECT_EQ(Shown(), "") << "nobody has to wait";
    Ask("shop", "show");
    // The order may still be unanswered here. Opening the shop anew must not bring its lock back,
    // or a phone that never answers would keep the shelves shut.
    EXPECT_FALSE(scene()["obj_shop_input_lock"].input);
    Run(20);
    EXPECT_EQ(phone().GetEnergy(), phone_is.energy);
    EXPECT_FALSE(scene()["obj_shop_input_lock"].input);
  }
}

TEST_F(PortTest, NobodyPaysTwiceForAShopThatIsSlow) {
  Begin({{"phone.energy", "0"}, {"phone.shop", "late"}});
  phone().SetTutorialStages(2);
  // The second order is given while the first is unanswered. Both together must bring 49 and not
  // 98.
  for (int presses = 0; presses < 2; ++presses) {
    Ask("shop", "show");
    Press("dialog_port_shop_lot2");
    Press("dialog_port_shop_button_close");
    EXPECT_EQ(Shown(), "") << "nobody has to wait";
  }
  Run(5);
  EXPECT_EQ(phone().GetEnergy(), 49);
}

TEST_F(PortTest, NobodyPaysTwiceForPressingTwice) {
  for (const double later : {0.1, 0.55}) {
    Begin({{"phone.energy", "0"}});
    phone().SetTutorialStages(2);
    Ask("shop", "show");
    // The spot is taken once, before the window can change. The second press then goes to the same
    // place on the screen, whatever lies there by that time.
    const Point paid = MiddleOf("dialog_port_shop_lot2");
    PressAt(paid);
    Run(later);
    PressAt(paid);
    PressAt(MiddleOf("dialog_port_shop_button_close"));
    Run(1);
    EXPECT_EQ(Shown(), "") << "but the way out is free";
    EXPECT_EQ(phone().GetEnergy(), 49) << later;
  }
}

TEST_F(PortTest, TheFreePackIsThereAgainAfterAWhileAndAnswersOnce) {
  std::time_t now = 1'000'000;
  Begin({{"phone.energy", "0"}, {"phone.shop", "late"}});
  // The phone now reads this variable as its time, so Run doesn't bring the free pack nearer, only
  // adding to now does. The data are deleted afterwards, so that the new record begins at this
  // time.
  phone().clock = [&now] { return now; };
  phone().DeletePersonalData();
  phone().SetTutorialStages(2);
  for (int presses = 0; presses < 2; ++presses) {
    Ask("shop", "show");
    Press("dialog_port_shop_lot1");
    Escape();
  }
  Run(5);
  EXPECT_EQ(phone().GetEnergy(), 3) << "however often it was pressed";
  Ask("shop", "show");
  // A free pack comes back after 14400 seconds. With 65 of them left the shelf shows 00:01:05 and
  // can't be pressed.
  now += 14400 - 65;
  Run(1);
  EXPECT_EQ(scene()["txt_dialog_port_shop_lot1"].text, "00:01:05");
  EXPECT_FALSE(scene()["dialog_port_shop_lot1"].input);
  now += 65;
  Run(1);
  EXPECT_TRUE(scene()["dialog_port_shop_lot1"].input);
}

TEST_F(PortTest, EnergyComesBackWithTimeUpToItsLimit) {
  std::time_t now = 1'000'000;
  phone().clock = [&now] { return now; };
  app->platform.config.Set("phone.energy", "1");
  phone().DeletePersonalData();
  EXPECT_EQ(phone().GetEnergy(), 1);
  // One comes back in 600 seconds, so 1735 seconds bring two and make 3 out of 1. The 535 that are
  // over count for the next one, which leaves 65 seconds, or 01:05.
  now += 2 * 600 + 535;
  Ask("energy_panel", "show", "rm_hall");
  EXPECT_EQ(scene()["txt_energy_panel"].text, "3");
  EXPECT_EQ(scene()["txt_timer_autoincriment"].text, "01:05");
  // Time enough for 166 more, but 10 is the limit.
  now += 100'000;
  Run(1);
  EXPECT_EQ(scene()["txt_energy_panel"].text, "10");
  EXPECT_EQ(scene()["grd_energy_panel_3_fill"].draw_width, 120);
  now -= 50'000;  // the clock was set back
  EXPECT_EQ(phone().GetEnergy(), 10);
  // Takes more than there is. The energy stops at 0, and a phone with 0 must not be given what a
  // new one begins with.
  phone().AddEnergy(-15);
  EXPECT_EQ(phone().GetEnergy(), 0) << "it doesn't become a new phone";
}

TEST_F(PortTest, AClockThatWasAheadOnceKeepsNothingShut) {
  const std::time_t now = 1'000'000, years = 300'000'000;
  // The free pack is taken while the clock is 300,000,000 seconds ahead, so the file holds times
  // that lie far in the future once the clock is right.
  phone().clock = [=] { return now + years; };
  app->platform.config.Set("phone.energy", "0");
  phone().DeletePersonalData();
  phone().Buy("free");
  Run(1);
  struct Start {
    std::time_t after;
    int energy;
    double wait;
  };
  // The rows build on each other through the file. The first look sets the times right and leaves
  // the full wait of 14400. After 1300 seconds 13100 are left, and two came back to the 3. A phone
  // that forgot the correction would begin the wait anew.
  for (const Start& start : {Start{0, 3, 14400}, {1300, 5, 13100}, {14400, 10, 0}}) {
    SCOPED_TRACE(start.after);
    FileWriter files;
    Phone phone(app->platform.config, app->platform.messages, [](const std::string&) {}, files, home);
    phone.clock = [&] { return now + start.after; };
    EXPECT_EQ(phone.GetTimeToFreeEnergy(), start.wait);
    EXPECT_EQ(phone.GetEnergy(), start.energy);
  }
}

TEST_F(PortTest, WhateverStandsInThePhonesFileItGoesOnAndTheFileIsKept) {
  FileWriter files;
  const auto begin = [&](const std::string& text) {
    folder.Write("phone.json", text);
    return std::make_unique<Phone>(
        app->platform.config, app->platform.messages, [](const std::string&) {}, files, home);
  };
  // The largest and the smallest signed number of 64 bits, and the largest unsigned one, which
  // fits no signed type. Plain subtraction from the present time would overflow with the first
  // two.
  for (const char* number : {"9223372036854775807", "-9223372036854775808", "18446744073709551615"}) {
    const std::string text = number;
    const auto phone =
        begin(R"({"energy": 3, "since": )" + text + R"(, "free_again": )" + text + R"(, "consent": true})");
    EXPECT_GE(phone->GetTimeToFreeEnergy(), 0);
    EXPECT_GE(phone->GetEnergy(), 3);
    EXPECT_TRUE(phone->GetMemory().consent);
  }
  // The byte EB alone isn't valid UTF-8. The name is saved with the sign U+FFFD in its place, so
  // that the file can be written and read again.
  app->platform.config.Set("phone.user", "Zo\xEB");
  begin("{}")->SignIn("google");
  EXPECT_EQ(begin(ReadFile(home + "/phone.json"))->GetMemory().user, "Zo\uFFFD");
  const std::string damaged = R"({"energy": 275, "sin)";
  // The text breaks off within a key. Adding energy changes what has to be saved, so the text must
  // have been put aside unchanged before a new file takes its place.
  begin(damaged)->AddEnergy(1);
  EXPECT_EQ(ReadFile(home + "/phone.json.damaged"), damaged);
}

TEST_F(PortTest, EveryWindowClosesByItsButtonAndByEscape) {
  const std::pair<const char*, const char*> windows[] = {
      {"netexit", "dialog_system_button_left"},
      {"personaldata", "dialog_system_button_close"},
      {"privacy", "dialog_privacy_button_close"},
      {"promovyr", "dialog_promovyr_button_close"},
      {"signin", "dialog_signin_button_close"},
      {"forgot", "dialog_forgot_button_cancel"},
      {"resetpassword", ""},
      {"passwordchange", "dialog_passwordchange_button_cancel"},
      {"birthdaychange", "dialog_birthdaychange_button_change"},
  };
  for (const auto& [window, button] : windows) {
    SCOPED_TRACE(window);
    for (int times = 0; times < 2; ++times) {
      Ask("dialog", window);
      EXPECT_NE(Shown(), "");
      // The first round closes by Escape, the second by the button. A window without a button in
      // the list is closed by Escape both times. Opening it twice shows that the first closing
      // left nothing behind.
      if (times > 0 && *button)
        Press(button);
      else
        Escape();
      EXPECT_TRUE(CanPlay()) << Shown();
    }
  }
  Ask("dialog", "nonsense");
  Ask("dialog", "system");
  EXPECT_TRUE(CanPlay()) << Shown();
}

TEST_F(PortTest, TheGameBeginsWithAnyWindowThatCanBeNamed) {
  // The complaint about a wrong value ends with a word that lists the allowed ones, divided by
  // bars. Taking the names from there brings a new window into this test without a change here.
  std::string known = FaultOfSetting("phone.says", "nonsense");
  std::istringstream windows(known.substr(known.rfind(' ') + 1));
  for (std::string window; std::getline(windows, window, '|');) {
    Begin({{"phone.says", window}});
    EXPECT_NE(Shown(), "") << window;
  }
}

TEST_F(PortTest, MessagesWaitForEachOther) {
  // The third message is the same as the first, yet it is shown too. Waiting messages aren't
  // merged by their name.
  for (const char* message : {"netexit", "anotheruser", "netexit"}) phone().PortWindow("dialog", message);
  Run(1);
  EXPECT_EQ(Message(), "netexit");
  Escape();
  Run(0.5);
  EXPECT_EQ(Message(), "anotheruser");
  Press("dialog_system_button_center");
  EXPECT_EQ(Message(), "netexit");
  Ask("dialog", "privacy");
  // The message is taken away while the legal page lies over it. The page must stay, and closing
  // it must free the player, though the windows didn't close in the order of their opening.
  Get<Windows>().WindowHide("wnd_dialog_system");  // from below
  Run(1);
  EXPECT_EQ(Shown(), "privacy ");
  Escape();
  EXPECT_TRUE(CanPlay());
}

TEST_F(PortTest, ALostConnectionIsTriedAgainAndNeverHoldsThePlayerForLong) {
  const std::pair<const char*, const char*> cases[] = {{"at once", "connectrestored"},
                                                       {"late", "connectrestored"},
                                                       {"never", "serverexit"},
                                                       {"error", "serverexit"}};
  for (const auto& [answer, outcome] : cases) {
    SCOPED_TRACE(answer);
    Begin({{"phone.connection", answer}});
    phone().SetTutorialStages(2);
    Ask("shop", "show");
    Press("dialog_port_shop_lot3");
    EXPECT_EQ(Message(), "netexit");
    Press("dialog_system_button_right");
    // Long enough for a late answer to come and for the waiting to be given up when none does.
    Run(6);
    EXPECT_EQ(Message(), outcome);
    // The first Escape puts the message away and the second closes the shop below it.
    Escape();
    Escape();
    EXPECT_TRUE(CanPlay()) << Shown();
  }
}

TEST_F(PortTest, ASignInLeadsOnAsThePhoneSays) {
  const std::pair<const char*, const char*> cases[] = {
      {"", ""},     {"error", "system "}, {"canceled", "signin "}, {"unknown", "signin "},
      {"late", ""}, {"never", "system "}};
  for (const auto& [answer, after] : cases) {
    SCOPED_TRACE(answer);
    Begin({{"phone.signin", answer}});
    Ask("dialog", "signin");
    Press("dialog_signin_button_google");
    Run(20);
    EXPECT_EQ(Shown(), after);
  }
  // The loop ends with the phone that never answers, and its message still lies open here.
  EXPECT_EQ(Message(), "try_sign_error");
  Press("dialog_system_button_center");
  EXPECT_EQ(Shown(), "signin ");
  // The step of the loop lets five seconds pass, so the second sign-in runs five seconds behind
  // the first. One failure is told and put away, and the other must not touch the window in which
  // a password is being typed.
  for (int times = 0; times < 2; ++times, Run(5)) phone().SignIn("google");
  Run(6);
  Press("dialog_system_button_center");
  scene()["ted_dialog_signin_password"].text = "secret";
  Run(10);
  EXPECT_EQ(Shown(), "signin ") << "a second answer disturbs nobody";
  EXPECT_EQ(scene()["ted_dialog_signin_password"].text, "secret");
}

TEST_F(PortTest, HowASignInWentIsToldWhereverThePlayerIsByThen) {
  Begin({{"phone.signin", "never"}});
  Ask("dialog", "signin");
  Press("dialog_signin_button_google");
  // The level changes within the running game, so the sign-in begun above is still waited for.
  app->Start("level1", "use_cipher");
  Run(1);
  scene().Create(Kind::video, "vid_agency").length = 18;
  scene().Attach("vid_agency", "rm_agency");
  Get<int_dialog_video>().DialogVideoShow("vid_agency", [](bool) {});
  // The film lasts 18 seconds. The sign-in has failed by now, but its message is held back until
  // the film is over.
  Run(17);
  EXPECT_EQ(Shown(), "") << "nobody would read it";
  Run(3);
  EXPECT_EQ(Shown(), "system ");
  EXPECT_EQ(Message(), "try_sign_error");
}

TEST_F(PortTest, WhatWasOrderedComesOnceThoughTheGameWasClosedMeanwhile) {
  struct Case {
    const char* pack;
    const char* answers;
    int energy;
  };
  for (const Case& order :
       {Case{"lot_2", "late", 84}, {"free_tutorial", "late", 10}, {"lot_2", "never", 0}}) {
    SCOPED_TRACE(order.answers);
    Begin({{"phone.energy", "0"}, {"phone.shop", order.answers}});
    phone().Buy(order.pack);
    for (const bool is_open : {true, false}) {
      // No time passes between the order and this first closing, so an order has to be saved as
      // soon as it is given.
      app.reset();  // the power fails
      Start("test_level");
      // After the first start the order is still open, after the second it is settled. An order
      // that never got an answer is given up as well, and its energy stays at 0.
      EXPECT_EQ(phone().IsOrdered(order.pack), is_open);
      if (is_open) phone().Buy(order.pack);  // the player is impatient
      Run(20);
      // The impatient second order must not count: lot_2 brings 84 and not 168, and the next start
      // adds nothing to it.
      EXPECT_EQ(phone().GetEnergy(), order.energy);
    }
  }
}

TEST_F(PortTest, TheLegalPageIsPushedToItsEndAndNoFurther) {
  Ask("dialog", "privacy", "terms");
  const auto page = [this] { return scene()["txt_dialog_privacy"].pos_y; };
  const auto knob = [this] { return scene()["spr_dialog_privacy_scroll_button"].pos_y; };
  // Moves in two steps, since a drag is followed while the finger moves and not only where it lets
  // go.
  const auto push = [this](const char* object, double by) {
    const Point from = MiddleOf(object);
    app->platform.input().Press(from);
    app->platform.input().Move({from.x, from.y + by / 2});
    app->platform.input().Release({from.x, from.y + by});
    Run(0.1);
  };
  push("obj_dialog_privacy_drag", 50);
  EXPECT_EQ(page(), 0);
  push("obj_dialog_privacy_drag", -40);
  EXPECT_EQ(page(), -40);
  // The lowest place of the page. It is below zero, because the text is longer than the window.
  const double end = 530 - 100 - scene().DrawSize("txt_dialog_privacy").h;
  push("obj_dialog_privacy_scroll_button", 100);
  // The finger moves the page by as much as it moves itself, the knob by a share of the whole way:
  // 100 of 530 here, added to the 40 that the page was already pushed.
  EXPECT_NEAR(page(), -40 + end * 100 / 530, 0.01);
  push("obj_dialog_privacy_scroll_button", 1000);
  EXPECT_EQ(page(), end);
  EXPECT_EQ(knob(), 520);
  Escape();
  Ask("dialog", "privacy");
  EXPECT_EQ(scene()["txt_dialog_privacy"].text, "str_port_terms") << "the one that was read last";
  EXPECT_EQ(page(), 0);
}

TEST_F(PortTest, AnInvitationLeadsOnlyToPages) {
  std::vector<std::string> opened;
  // Only the web address may reach open_link. With the other three the button closes the window
  // and opens nothing.
  for (const char* link : {"https://example.com", "file:///etc/passwd", "empty", ""}) {
    app->platform.open_link = [&](const std::string& page) {
      opened.push_back(page);
      return true;
    };
    app->platform.config.Set("vyr_crosspromo.endgame", link);
    Ask("energy_panel", "show", "rm_hall");
    Ask("dialog", "promovyr", "endgame");
    EXPECT_FALSE(SeesEnergy()) << "nothing beside it leads elsewhere";
    Press("dialog_promovyr_button_open");
    EXPECT_EQ(Shown(), "");
    EXPECT_TRUE(SeesEnergy());
  }
  EXPECT_EQ(opened, std::vector<std::string>{"https://example.com"});
}

TEST_F(PortTest, ANewEditionComesFromThePhonesStoreAndElsewhereWhenTheGameIsClosed) {
  std::vector<std::string> opened;
  for (const char* system : {"android", "ios", "pc"}) {
    Begin({{"platform", system}, {"store_page", "https://example.com"}});
    // Begin starts a new game with a platform of its own, so this has to be set anew for each
    // system.
    app->platform.open_link = [&](const std::string&) {
      opened.push_back(system);
      return true;
    };
    Ask("dialog", "serverversion");
    Press("dialog_system_button_right");
    EXPECT_EQ(app->platform.HasQuit(), std::string(system) == "pc");
  }
  EXPECT_EQ(opened, (std::vector<std::string>{"android", "ios"}));
}

TEST_F(PortTest, APackWhosePriceIsNotKnownYetHasItsUsualOneAndTheShopIsAskedAgain) {
  const std::string file = home + "/shop.json";
  const auto price = [this] {
    Ask("shop", "show");
    return scene()["txt_dialog_port_shop_lot1"].text;
  };
  const auto write = [this](const std::string& packs) {
    folder.Write("shop.json", R"({"energy": {"most": 10, "seconds": 600, "free_after": 14400},
                                  "costs": {"openho": 3, "hint": 1, "skip": 2}, )" +
                                  packs + "}");
  };
  // lot_2 stands here without price and energy and gets its usual ones, 4.99$ and 84. lot_9 has
  // energy but no price that could be known, so its shelf stays hidden.
  write(R"("packs": [{"name": "lot_2"}, {"name": "lot_9", "energy": 9}], "offered": ["lot_2", "lot_9"])");
  Begin({{"phone.file", file}});
  phone().SetTutorialStages(2);
  EXPECT_EQ(price(), "4.99$");
  EXPECT_EQ(scene()["txt_shop_lot_count1"].text, "84") << "and as much as usual";
  EXPECT_FALSE(scene()["obj_shop_lot2"].visible) << "nobody knows what that costs";
  Escape();
  // The file is read again when the shop opens, so the new price shows without a new start. The
  // broken file after it leaves the last good price standing.
  write(R"("packs": [{"name": "lot_2", "price": "5 EUR"}], "offered": ["lot_2"])");
  EXPECT_EQ(price(), "5 EUR");
  Escape();
  folder.Write("shop.json", "{");
  EXPECT_EQ(price(), "5 EUR") << "as it was";
  Escape();

  write(R"("offered": ["free"])");
  Begin({{"phone.file", file}, {"phone.energy", "0"}});
  Get<Travel>().GotoRoom("ho_stars");
  Run(1);
  Press("port_tutorial_button");
  Press("dialog_port_shop_lot1");
  // The file names no packs, so the present has the amount that is built in, and not the 10 that
  // it brings in the other tests.
  EXPECT_EQ(phone().GetEnergy(), 300) << "a present that the file doesn't name";
  EXPECT_EQ(phone().GetMemory().tutorial_stages, 2);
}

TEST_F(PortTest, WhateverIsWrongInTheShopsFileTheGameTellsItAndGivesNothingAway) {
  struct Case {
    const char *right, *wrong, *told;
  };
  const std::string whole = ReadFile("assets/phone.json");
  // Each case changes one spot of the good file and names the place that the complaint must point
  // to. A misspelt key is refused like a wrong value, and an error of syntax is told by its line.
  for (const Case& fault :
       {Case{"\"openho\": 3", "\"openho\": \"3\"", "/costs/openho: expected a whole number"},
        {"\"openho\": 3", "\"openho\": -3", "/costs/openho: "},
        {"\"openho\": 3", "\"openho\": 18446744073709551615", "/costs/openho: "},
        {"\"openho\"", "\"openhoo\"", "/costs/openho: "},
        {"\"most\": 10", "\"most\": 0", "/energy/most: "},
        {"\"energy\": 49", "\"energi\": 49", "/packs/2/energi: "},
        {"\"lot_5\"]", "\"lot5\"]", "/offered/4: "},
        {"\"lot_5\"]", "\"lot_5\",]", "shop.json:13: "}}) {
    SCOPED_TRACE(fault.wrong);
    std::string text = whole;
    // Guards the cases themselves: if the good file no longer held the words, nothing would be
    // replaced and the case would prove nothing.
    ASSERT_NE(text.find(fault.right), text.npos);
    folder.Write("shop.json", text.replace(text.find(fault.right), std::strlen(fault.right), fault.wrong));
    config["phone.file"] = home + "/shop.json";
    try {
      Start("menu");
      ADD_FAILURE() << "it went on";
    } catch (const BadFile& told) {
      EXPECT_NE(std::string(told.what()).find(fault.told), std::string::npos) << told.what();
    }
    app.reset();
  }
  config["phone.file"] = home + "/none.json";
  EXPECT_THROW(Start("menu"), BadFile);
  app.reset();
}

TEST_F(PortTest, AReplayedSceneIsPaidForOnceBeforeItBegins) {
  struct Case {
    const char* energy;
    const char* place;
    int left;
  };
  // With 10 the scene opens and leaves 7, though play was pressed twice. With 2 the player stays
  // in the mystery room and pays nothing.
  for (const Case& cup : {Case{"10", "ho_hoghost", 7}, {"2", "rm_mysteryroom", 2}}) {
    Begin({{"phone.energy", cup.energy}});
    app->zt_global.progress["scr"] = {};  // nobody was there before
    Start("menu", "mysteryroom");
    Press("obj_mysteryroom_button_ho");
    const Point play = MiddleOf("obj_mysteryroom_button_play");
    PressAt(play);
    PressAt(play);  // in haste
    Run(1.5);
    EXPECT_EQ(Get<Rooms>().GetCurrent(), cup.place);
    EXPECT_EQ(phone().GetEnergy(), cup.left);
    EXPECT_TRUE(SeesEnergy());
  }
  EXPECT_EQ(Shown(), "tutorial ") << "why not, and what to do";
}

TEST_F(PortTest, ASceneIsPaidForUntilThePlayerLeavesItHoweverTheGameEnds) {
  // The power fails at once, during the change of rooms, and well after it. The price must be
  // saved together with the visit, whichever moment it is.
  for (const double played : {0.0, 0.1, 0.3, 2.0}) {
    SCOPED_TRACE(played);
    Begin({});
    Get<Travel>().GotoRoom("rm_hall");
    Run(2);
    Get<Travel>().GotoRoom("ho_stars");
    Run(played);
    app.reset();  // the power fails
    Start("test_level");
    EXPECT_EQ(Get<Rooms>().GetCurrent(), "ho_stars");
    // Of 10 only 3 are gone: starting again within a paid scene costs nothing. Leaving it ends the
    // visit, and the next entry takes the energy from 7 to 4.
    EXPECT_EQ(phone().GetEnergy(), 7);
    Get<Travel>().GotoRoom("rm_hall");
    Run(2);
    Get<Travel>().GotoRoom("ho_stars");
    Run(2);
    EXPECT_EQ(phone().GetEnergy(), 4) << "each visit has its price";

    Begin({});
    app->zt_global.progress["scr"] = {};
    const auto play_again = [this] {
      Start("menu", "mysteryroom");
      Press("obj_mysteryroom_button_ho");
      PressAt(MiddleOf("obj_mysteryroom_button_play"));
    };
    play_again();
    Run(std::max(played, 0.1));  // the level starts in the next step
    app.reset();
    // The same scene is asked for again from the menu. It still counts as the visit that was paid
    // for, so 7 are left until the player leaves it by Escape.
    play_again();
    Run(2);
    EXPECT_EQ(Get<Rooms>().GetCurrent(), "ho_hoghost");
    EXPECT_EQ(phone().GetEnergy(), 7);
    Escape();
    Run(1);
    Press("obj_mysteryroom_button_play");
    Run(2);
    EXPECT_EQ(phone().GetEnergy(), 4);
  }
}

TEST_F(PortTest, AMessageLiesOverALessonAndTheTeaAndIsPutAwayFirst) {
  const auto takes_press = [this](const std::string& object) {
    // Asks what a press in the middle of the object would reach. Being visible isn't enough, since
    // something else may lie over it.
    return app->platform.input().ReachedAt(MiddleOf(object)) == object;
  };
  phone().SetTutorialStages(2);
  Ask("tutorial", "3");
  EXPECT_TRUE(takes_press("port_tutorial_button"));
  EXPECT_TRUE(takes_press("obj_energy_panel"));
  Ask("dialog", "netexit");
  EXPECT_TRUE(takes_press("dialog_system_button_right"));
  EXPECT_FALSE(takes_press("obj_energy_panel"));
  Escape();
  EXPECT_EQ(Shown(), "tutorial ");

  for (const auto& [level, start] : {std::pair{"level1", "use_cipher"}, {"menu", "game"}}) {
    SCOPED_TRACE(level);
    Start(level, start);
    Run(1);
    Get<Windows>().DialogWindowShow("options");
    Run(1);
    EXPECT_TRUE(takes_press("obj_energy_panel")) << "the way to the cupboard";
    Ask("dialog", "netexit");
    EXPECT_FALSE(takes_press("obj_energy_panel"));
  }
}

TEST_F(PortTest, AQuestionOfThePhoneTakesNoPressThatWasMeantForTheGame) {
  phone().AskPlayer("review");
  Run(0.8);
  // This press comes too soon after the question appeared and is swallowed. The message still lies
  // there, and the same button answers a moment later.
  Press("dialog_system_button_right");
  EXPECT_EQ(Message(), "review");
  EXPECT_EQ(Shown(), "system ");
  Press("dialog_system_button_right");
  EXPECT_EQ(Shown(), "common ") << "there is no page in a shop yet";
}

TEST_F(PortTest, BesideANotchTheWayBackHangsAboveThePanel) {
  config["phone.notch"] = "true";
  for (const std::string place : {"ho_hodecoration", "mg_mgstar"}) {
    Start("level1", "win_" + GetObjectName(place));
    Run(2);
    const std::string& way_back = hub().Find<Place>(place)->way_back;
    const Rect area = scene().PressRect(scene()[way_back]).value_or(Rect());
    // Two opposite corners are tried and not the middle, since the panel could cover a part of the
    // object. The matrix carries the points from the object's own measure to the field.
    for (const double part : {0.1, 0.9}) {
      const Point at =
          scene().FieldMatrix(scene()[way_back]).Map({area.x + area.w * part, area.y + area.h * part});
      EXPECT_EQ(app->platform.input().ReachedAt(at), way_back);
    }
  }
}

TEST_F(PortTest, BesideANotchThingsFlyFromWhereTheyLieAndDoorsReachAboveTheBar) {
  config["phone.notch"] = "true";
  Start("level1", "get_letterknife");
  Get<Travel>().GotoSubRoom("zz_desktop");
  Run(1);
  const Point lies = scene().FieldPosition("spr_desktop_letterknife");
  PressAt(MiddleOf("spr_desktop_letterknife"));
  EXPECT_TRUE(Get<int_inventory>().IsReceiving());
  // Compared before time passes, so this is the very point from which the thing sets out. A wrong
  // start would show as a jump.
  EXPECT_EQ(scene().FieldPosition("spr_desktop_letterknife"), lies);

  Start("level1", "see_transition rm_rizidursoffice");
  const Object& door = scene()["grm_rizidursoffice_corridor"];
  // The area is measured from the door's middle, so its upper edge is usually half the height
  // above it. Beside a notch it reaches 20 further up.
  EXPECT_EQ(scene().PressRect(door).value_or(Rect()).y, -door.draw_height / 2 - 20);
}

TEST_F(PortTest, WhoOpensTheTravellingBagIsAskedHowHeLikesTheGame) {
  config["developer"] = "true";                                        // which has the phone tell of the win
  for (const char* beginning : {"win_mggripsack", "mg_mggripsack"}) {  // in the story, and again
    SCOPED_TRACE(beginning);
    Start("level1", beginning);
    // In the story the game begins in front of the bag and has to be led to it. In the replay it
    // is there already.
    if (Get<Rooms>().GetCurrent() == "rm_frontarea") Get<Travel>().GotoRoom("mg_mggripsack");
    Run(2);
    ASSERT_EQ(Get<Rooms>().GetCurrent(), "mg_mggripsack");
    Get<Minigames>().Skip();
    Run(8);
    EXPECT_EQ(Message(), "review");
    // The win must be told once, though skipping and winning are two steps. The log is cleared at
    // the end of each round, so the second one counts from nothing.
    EXPECT_EQ(std::ranges::count_if(
                  log, [](const std::string& line) { return line.starts_with("phone: CompleteMiniGame "); }),
              1);
    log.clear();
  }
}

TEST_F(PortTest, ABirthdayIsShownAndAnAccountPromisesNothing) {
  Begin({{"developer", "true"}});  // whose log tells what is pressed, not what is typed
  Ask("dialog", "myaccount");
  EXPECT_EQ(Message(), "account_info");
  Run(0.5);
  Escape();
  for (int press = 0; press < 2; ++press) PressAt(MiddleOf("dialog_myaccount_information"));  // in haste
  // The second press must not shut what the first one opened.
  EXPECT_TRUE(scene()["obj_dialog_myaccount_popup"].visible);
  Press("dialog_myaccount_button_birthday");
  Drag("scc_dialog_birthdaychange_month", "txt_dialog_birthdaychange_month");  // by two rows, to March
  Drag("scc_dialog_birthdaychange_day", "txt_dialog_birthdaychange");
  Press("dialog_birthdaychange_button_change");
  EXPECT_EQ(scene()["txt_dialog_myaccount_birthday"].text, "str_myaccount_month_3");
  Press("dialog_myaccount_button_mail");
  EXPECT_EQ(Message(), "no_account");
  Escape();
  Press("dialog_myaccount_button_password");
  scene()["ted_dialog_passwordchange_old"].text = "secret";
  Press("dialog_passwordchange_button_ok");
  EXPECT_EQ(Message(), "no_account");
  Escape();
  Press("dialog_myaccount_button_password");
  EXPECT_EQ(scene()["ted_dialog_passwordchange_old"].text, "") << "no password stays there";
  EXPECT_TRUE(WasLogged("dialog_passwordchange_button_ok"));
  // The button's name stands in the log, which proves that presses were being written down when
  // the password was in its field.
  EXPECT_FALSE(WasLogged("secret"));
}

TEST_F(PortTest, TheLampIsDarkAfterAHintAndFullAsSoonAsItCanBePressed) {
  Start("level1", "use_cipher");
  RechargeButton& lamp = Get<int_button_hint>();
  lamp.Reload(1);
  // Near 1 the lamp is just used, and at 0 it can be pressed. It needs about five seconds here, so
  // after 5.1 nothing may be left.
  EXPECT_GT(lamp.GetTime(), 0.95);
  Run(5.1);
  EXPECT_EQ(lamp.GetTime(), 0);
}

TEST_F(PortTest, TheQuestionNamesThePriceAndTheEnergyLeft) {
  for (const auto& [help, price] : {std::pair{"hint", "1"}, {"skip", "2"}}) {
    Get<Windows>().DialogWindowShow("system_with_check", help, [] {});
    EXPECT_EQ(scene()["txt_dialog_system_with_check"].param[0], price);
    EXPECT_EQ(scene()["txt_dialog_system_with_check"].param[1], "10");
  }
}

TEST_F(PortTest, WhatTheHeroineSaysLiesOverTheCounter) {
  Start("level1", "use_cipher");
  Get<port_energy_panel>().ShowPaid(1);
  Get<int_blackbartext>().BBTShow("bbt_wrongapply_1");
  Run(1.5);
  EXPECT_TRUE(SeesEnergy());
  // The counter stays visible under the remark, but a press on its place belongs to the remark. A
  // talk, further down, hides the counter altogether.
  EXPECT_EQ(app->platform.input().ReachedAt(MiddleOf("txt_energy_panel")),
            "obj_int_blackbartext_transpanent");
  Get<Talks>().DialogCharacterStart("rizidur1", {"rizidur"}, [] {});
  Run(0.5);
  EXPECT_FALSE(SeesEnergy());
}

TEST_F(PortTest, TheCupboardAndTheFirstSearchNameWhatTeaIsFor) {
  Begin({{"tutorial", "true"}});
  Start("level1", "use_cipher");
  Ask("shop", "show");
  Escape();
  app->zt_global.Played().common.tutorial.wanted = TutorialRecord::matters;
  Get<Tutorial>().TutorialShow("tutorial_ho1");
  Run(1);
  for (const std::string text : {"txt_dialog_port_shop_prices", "txt_int_tutorial"}) {
    // The price is given as a parameter, which is seen only if the text has a place for it. So
    // both are checked, the {0} in the text and the 3 that goes into it.
    EXPECT_NE(app->platform.strings[scene()[text].text].find("{0}"), std::string::npos) << text;
    EXPECT_EQ(scene()[text].param[0], "3") << text;
  }
}

// Of every text that is the phone's own.
TEST_F(PortTest, WhoPaysWithCoinsIsToldNothingOfTea) {
  Begin({{"edition.currency", "coins"}});
  // Whole words only, so that "steam" isn't taken for tea. Upper and lower case count alike.
  const std::regex id("id=\"(\\w+)\""), tea("\\b(tea|cups?|cupboard)\\b", std::regex::icase);
  int texts = 0;
  for (const auto& file : std::filesystem::recursive_directory_iterator("assets/levels/common/port")) {
    if (file.path().extension() != ".xml") continue;
    const std::string whole = ReadFile(file.path());
    for (std::sregex_iterator found(whole.begin(), whole.end(), id), end; found != end; ++found, ++texts) {
      const std::string text = app->platform.strings[(*found)[1]];
      EXPECT_FALSE(std::regex_search(text, tea)) << (*found)[1] << ": " << text;
    }
  }
  // Without this the test would also pass if the folder held no texts at all.
  EXPECT_GT(texts, 100);
}

TEST_F(PortTest, RemindersComeWhenEnergyIsFullAndAtAnHourToPlay) {
  constexpr int hour = 3600;
  const auto at = [](const EnergyWait& wait, int clock, const std::string& type) {
    for (const Reminder& reminder : MakeReminders(wait, clock))
      if (reminder.type == type) return reminder.seconds;
    return -1.0;
  };
  const EnergyWait full{10, 10, 600, 0, 0};
  EXPECT_EQ(at({9, 10, 600, 120, 0}, 0, "energy_restore"), 120);
  // From 7 to 10 three are needed. The next one comes in 119.5 seconds, rounded up to 120, and two
  // more take 1200. The reminder follows eight hours after that.
  EXPECT_EQ(at({7, 10, 600, 119.5, 0}, 0, "energy_restore_8hours"), 2 * 600 + 120 + 8 * hour);
  EXPECT_EQ(at(full, 0, "energy_restore"), -1);
  struct Case {
    int clock;
    double free, due;
  };
  // The free pack is announced at 19:00, or at the next 19:00 after it is there. At 18:00 with
  // half an hour to wait that is in one hour. With two hours to wait it would be 20:00, so it
  // moves to the next day, 25 hours ahead.
  for (const Case& c : {Case{18 * hour, 1800, hour},
                        {18 * hour, 7200, 25 * hour},
                        {23 * hour, 7200, 20 * hour},
                        {19 * hour, 0, -1},
                        {0, -1, 19 * hour}})
    EXPECT_EQ(at({10, 10, 600, 0, c.free}, c.clock, "free_energy"), c.due) << c.clock << " " << c.free;
  // At 20:00 three days lead past 19:00, so the reminder waits for the next evening: 95 hours, or
  // 342,000 seconds. At 19:00 sharp it is three days to the second. At 10:00 it is 90 days and
  // nine hours.
  EXPECT_EQ(at(full, 20 * hour, "absence_game_3"), 342'000);
  EXPECT_EQ(at(full, 19 * hour, "absence_game_3"), 259'200);
  EXPECT_EQ(at(full, 10 * hour, "absence_game_90"), 7'808'400);
}

TEST_F(PortTest, ARemindersTimeComesOnceUnlessThePlayerWantsNone) {
  std::time_t now = 1'000'000;
  const auto told = [this] {
    return std::ranges::count_if(
        log, [](const std::string& line) { return line.find("phone: reminder ") != line.npos; });
  };
  Begin({{"developer", "true"}});  // which has the phone tell it
  phone().clock = [&now] { return now; };
  for (const bool is_refused : {false, true}) {
    app->platform.messages.Send("Command_Pause_Show");
    const size_t set = phone().GetReminders().size();
    EXPECT_EQ(set, is_refused ? 0 : 7);  // the free pack, and six for who stays away
    log.clear();
    // A hundred days lie beyond the last reminder, so all that were set fall due at once, and each
    // may be told once.
    now += 100 * 86400;
    Run(1);
    EXPECT_EQ(told(), set);
    app->platform.messages.Send("Command_Pause_Hide");
    Ask("dialog", "reminders");
    // Refuses reminders at the end of the first round, so the second pause sets none and nothing
    // is told.
    Press("dialog_system_button_left");
  }
}

TEST_F(PortTest, NobodyIsAskedForAModeWhereHelpCostsTea) {
  Get<Saves>().ProfileSet(app->platform.profiles.Add("Ann"));
  Start("menu", "game");
  app->zt_global.gamemode = hardcore;  // chosen in another edition
  Press("menu_but_play");
  Run(1);
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_agency");
  EXPECT_EQ(app->zt_global.gamemode, casual);
  Get<Windows>().DialogWindowShow("options");
  for (const char* missing : {"button_gamemode", "fullscreen_check", "cursor_check"})
    EXPECT_FALSE(scene()[std::string("dialog_options_") + missing].visible) << missing;

  Get<Progress>().SetEventDone("get_cipher");
  Start("menu", "game");
  // Beginning anew goes straight from the last question into the game. In this edition no choice
  // of a mode may come between them.
  for (const char* button :
       {"menu_but_play", "dialog_playchoice_std_button_reset", "dialog_common_button_left"})
    Press(button);
  Run(1);
  EXPECT_EQ(Get<Rooms>().GetCurrent(), "rm_agency");
  EXPECT_FALSE(Done("get_cipher"));
}

TEST_F(PortTest, ATapOnAnItemShowsItsName) {
  Start("level1", "use_cipher");
  const auto told = [this] {
    return scene()["obj_int_popup_impl"].visible ? scene()["txt_int_popup"].text : std::string();
  };
  for (const char* item : {"inv_glasscutter", "inv_cipher"}) {
    PressAt(MiddleOf(item));
    // Lifting the finger leaves no pointer over the item. The name has to stay for a while all the
    // same, or nobody could read it.
    app->platform.input().Lift();
    Run(1);
    EXPECT_EQ(told(), item);
  }
  Run(1.5);
  EXPECT_EQ(told(), "");
  // The cipher is still held from the tap above. So the first tap puts it back and the second
  // takes it up again, which shows the name anew.
  for (int tap = 0; tap < 2; ++tap) {  // the first one lays it down
    PressAt(MiddleOf("inv_cipher"));
    app->platform.input().Lift();
    Run(1);
  }
  EXPECT_EQ(told(), "inv_cipher");
}

TEST_F(PortTest, AMedalCanBeReadAfterATap) {
  Begin({{"edition.collector", "true"}});
  Start("level1", "use_cipher");
  Get<Travel>().GotoRoom("rm_achievements", false);
  Run(2);
  PressAt(MiddleOf("spr_achievements_" + Achievements::All().front()));
  app->platform.input().Lift();
  Run(2);
  EXPECT_EQ(scene()["obj_achievements_window"].alp, 1);
  // Five seconds after the tap the window has to be gone by itself, since no pointer can leave the
  // medal.
  Run(3);
  EXPECT_EQ(scene()["obj_achievements_window"].alp, 0);
}

TEST_F(PortTest, WhatIsWonIsReportedWithTheTimeThatItTook) {
  const auto report = [this](const std::string& id) {
    // Gives the first line of this kind, or an empty text if there is none, so a report that never
    // came fails the comparison and doesn't end the program.
    const auto line = std::ranges::find_if(
        log, [&](const std::string& said) { return said.starts_with("phone: " + id + " "); });
    return line == log.end() ? "" : *line;
  };
  config["developer"] = "true";  // which has the phone tell it
  Start("level1", "win_hodecoration");
  Run(60);
  Get<Progress>().SetEventDone("win_hodecoration");
  EXPECT_EQ(report("CompleteHO"), "phone: CompleteHO ho_name=ho_hodecoration");
  EXPECT_TRUE(
      std::regex_search(report("finishProgressionEvent"), std::regex("duration=6\\d .*ho_hodecoration")))
      << report("finishProgressionEvent");

  log.clear();
  Start("level1", "use_cipher");
  Minigame lock(hub());
  for (int times = 0; times < 2; ++times) {
    Get<Minigames>().MiniGameShow(lock, "lock");
    Run(10.5);
    Get<Minigames>().MiniGameHide("lock");
    Run(30);  // elsewhere
  }
  Get<Progress>().SetEventDone("win_lock");
  EXPECT_EQ(report("CompleteMiniGame"), "phone: CompleteMiniGame mg_name=agency|win_lock skip=false");
  // Twice 10.5 seconds in front of the lock make 21. The 30 seconds after each hiding aren't
  // counted.
  EXPECT_NE(report("finishProgressionEvent").find("duration=21 "), std::string::npos)
      << report("finishProgressionEvent");
}

TEST_F(PortTest, APlaceOfItsOwnBeginsOnceAndItsTimeCountsFromTheLastEntry) {
  config["developer"] = "true";
  for (const std::string place : {"mg_mggripsack", "ho_hodecoration"}) {
    SCOPED_TRACE(place);
    const std::string win = "win_" + GetObjectName(place);
    log.clear();
    Start("level1", win);
    // Enters the place twice. The beginning is told the first time only, and the time in the end
    // is that of the second stay: 20 seconds less what the way in took, and not 60.
    for (const double time : {40, 20}) {
      Get<Travel>().GotoRoom("rm_agency");
      Run(2);
      Get<Travel>().GotoRoom(place);
      Run(time);
    }
    Get<Progress>().SetEventDone(win);
    const auto times = [this](const std::string& pattern) {
      return std::ranges::count_if(
          log, [&](const std::string& line) { return std::regex_search(line, std::regex(pattern)); });
    };
    EXPECT_EQ(times("startProgressionEvent"), 1);
    EXPECT_EQ(times("finishProgressionEvent duration=(1[89]|20) "), 1);
  }
}

// Each thing that happens, and what is told of it.
TEST_F(PortTest, WhatHappensIsReportedWhereItHappens) {
  config["developer"] = config["edition.collector"] = "true";
  struct Case {
    Action deed;
    Lines reports = {};
  };
  const auto expect = [this](const std::vector<Case>& cases) {
    for (const auto& [deed, reports] : cases) {
      log.clear();
      deed();
      // A report must come as often as it stands in the list: chosen is named twice and so has to
      // be told twice. A deed without reports checks nothing and only leads on to the next one.
      for (const std::string& report : reports)
        EXPECT_EQ(std::ranges::count_if(
                      log, [&](const auto& line) { return line.find("phone: " + report) != line.npos; }),
                  std::ranges::count(reports, report))
            << report;
    }
  };
  const auto happens = [this](const std::string& event) {
    return [this, event] { Get<Progress>().SetEventDone(event); };
  };
  const auto press = [this](const char* object) { return [this, object] { Press(object); }; };
  const auto show = [this](const char* window) {
    return [this, window] {
      Get<Windows>().DialogWindowShow(window, "", [] {});
      Run(1);
    };
  };
  Start("level1", "use_cipher");
  const std::string possible = "ClickHint progress_name=get_nails",
                    chosen = "ClickHint progress_name=use_cipher";
  // Makes the event undone in the story's record, so that it can happen again and be reported.
  app->zt_global.progress["std"].events["get_cipher"] = {};
  expect({{happens("get_cipher"), {"GetItem item=cipher"}},
          {happens("opn_frontarea"), {"UnlockLocation loc_name=frontarea", "GameProgressMain "}},
          {[this] { Get<Hints>().ShowNextStep(); }, {possible, chosen, chosen}},
          {happens("win_mggripsack"), {"levelUp energy_count=0 energy_type= level=1", "GameProgressMain "}}});
  Start("levelext");
  const auto& rows = app->game.progress_names_room;
  // The last row that counts as a step. The level starts with only this one left, so its event
  // completes the chapter.
  const auto last = std::find_if(rows.rbegin(), rows.rend(),
                                 [](const ProgressRow& row) { return Progress::IsStep(row.event); });
  expect({{happens(last->event), {"GameProgressBonus game_progress_bonus=100.00 %"}}});

  app->platform.profiles.Add("Ann");
  Start("menu", "game");
  app->zt_global.progress["std"].common.gamestart = true;
  expect(
      {{press("menu_button_fb"), {"ClickFB"}},
       {press("dialog_common_button_center")},
       {press("menu_but_play")},
       {press("dialog_playchoice_std_button_reset"), {"MainGameStatus name=reset"}},
       {press("dialog_common_button_right")},
       {press("dialog_playchoice_button_center"), {"MainGameStatus name=close"}},
       {show("gamemode")},
       {press("dialog_gamemode_button_center"), {"ChangeDifficulty difficulty=casual"}},
       {show("addprofile"), {"ShowWindowName"}},
       {[this] { app->platform.input().Type("Bea"), app->platform.input().Enter(), Run(1); }, {"EnterName"}},
       {press("menu_but_moregames"), {"MoreGames"}}});
}

// What stands before a chapter is counted without playing it.
TEST_F(PortTest, TheShareOfTheStoryGrowsFromChapterToChapter) {
  int before = 0, all = 0;
  for (const char* chapter : {"level1", "level2", "level3"}) {
    Start(chapter, "anew");
    const int steps = int(std::ranges::count_if(
        app->game.progress_names_room, [](const ProgressRow& row) { return Progress::IsStep(row.event); }));
    EXPECT_EQ(app->game.steps_before, before) << chapter;
    before += steps;
    // What came before, the chapter's own steps and what comes after must give the same whole. If
    // a chapter promised more steps than the later ones have, the sum would stay below all.
    all = std::max(all, before + app->game.steps_after);
  }
  EXPECT_EQ(before, all);
}

class ConsentTest : public PortTest {
 protected:
  std::string Place() { return Get<Rooms>().GetCurrent(); }
};

TEST_F(ConsentTest, IsGivenBeforeTheIntroAndTakenBackWithAllData) {
  Start("menu");
  EXPECT_EQ(Shown(), "gdpr ");
  Press("dialog_gdpr_button_termsofuse");
  EXPECT_EQ(Shown(), "gdpr privacy ");
  Escape();
  // The first Escape closes the legal page, the second asks whether to leave. The window for
  // consent itself can't be closed that way.
  Escape();
  EXPECT_EQ(Shown(), "gdpr common ") << "who doesn't agree can leave";
  Press("dialog_common_button_right");
  Press("dialog_gdpr_button_accept");
  EXPECT_EQ(Shown(), "system ");
  EXPECT_EQ(Message(), "reminders");
  EXPECT_EQ(scene()["obj_intro_logo"].alp, 0) << "one after the other";
  Escape();
  EXPECT_FALSE(phone().GetMemory().reminders) << "nobody has agreed";
  EXPECT_EQ(Shown(), "");
  EXPECT_GT(scene()["obj_intro_logo"].alp, 0);

  Start("menu");
  EXPECT_EQ(Shown(), "") << "it is remembered";
  app->platform.profiles.Add("Ann");
  Start("menu", "game");
  EXPECT_TRUE(SeesEnergy());
  Press("menu_but_gear");
  EXPECT_FALSE(SeesEnergy());
  Press("menu_but_personaldata");
  Press("dialog_system_button_left");
  EXPECT_NE(scene()["txt_dialog_system"].param[0].find("Ann"), std::string::npos);
  Press("dialog_system_button_center");
  Press("menu_but_personaldata");
  // Asked for while another message is open, so it has to wait. It must outlast the deletion and
  // come after the question about reminders.
  Ask("dialog", "connectrestored");  // waits
  Press("dialog_system_button_right");
  // Moves the setting away from its usual 0.7, so that finding 0.7 in the file's place later
  // proves the deletion.
  app->platform.settings.Set("voice", 0.1);
  Press("dialog_common_button_left");
  Run(1);
  EXPECT_TRUE(app->platform.profiles.List().empty());
  EXPECT_EQ(Alone<Settings>(home + "/settings.json")["voice"], 0.7);
  EXPECT_FALSE(std::filesystem::exists(home + "/phone.json"));
  EXPECT_EQ(Place(), "rm_intro");
  EXPECT_EQ(Shown(), "gdpr ");
  Press("dialog_gdpr_button_accept");
  EXPECT_EQ(Message(), "reminders") << "as on the first day";
  Press("dialog_system_button_right");
  EXPECT_TRUE(phone().GetMemory().reminders);
  EXPECT_EQ(Message(), "connectrestored") << "what waited isn't lost";
}

// The logos take 9 seconds, and what is told while the phone looks whether all is in order at least 3.
TEST_F(ConsentTest, TheIntroWaitsForThePhone) {
  struct Case {
    const char* start;
    const char* connection;
    double logo, film;
  };
  for (const Case& phone_is :
       {Case{"", "", 0, 12}, {"late", "", 3, 15}, {"", "late", 0, 15}, {"", "never", 0, 24}}) {
    SCOPED_TRACE(std::string(phone_is.start) + " " + phone_is.connection);
    Begin({{"phone.start", phone_is.start}, {"phone.connection", phone_is.connection}});
    // Consent is given and the question about reminders counts as asked, so no window holds up the
    // intro and only the phone's answers make a difference.
    phone().SetConsent(true);
    app->platform.settings.Set("notification_prompt", 1);
    Start("menu");
    std::map<std::string, double> seen;
    std::string texts;
    for (double time = 1.5; time < 40 && !seen.contains("film"); time += 0.5, Run(0.5)) {
      // try_emplace keeps the first moment and passes over the later ones. Looking twice a second
      // is exact enough for a tolerance of 2.
      if (scene()["obj_intro_logo"].alp > 0) seen.try_emplace("logo", time);
      if (scene()["vid_intro_video"].alp > 0) seen.try_emplace("film", time);
      const std::string text = scene()["txt_intro_loading_2"].text;
      if (scene()["obj_intro_loading"].visible && !texts.ends_with(text)) texts += text;
    }
    // A late start puts off the logos by 3 seconds and the film with them, from 12 to 15. A late
    // connection leaves the logos alone and puts off the film only.
    EXPECT_NEAR(seen["logo"], phone_is.logo, 2);
    EXPECT_NEAR(seen["film"], phone_is.film, 2);
    EXPECT_TRUE(texts.starts_with("str_loading_2")) << texts;
  }
  EXPECT_EQ(scene()["txt_intro_info"].param[2], "UNKNOWN");
}

TEST_F(ConsentTest, TheGuideBelongsToTheUsualCollectorsEdition) {
  config["edition.collector"] = "true";
  for (const char* is_phone : {"true", "false"}) {
    config["edition.free_to_play"] = is_phone;
    Start("level1", "get_cipher");
    EXPECT_EQ(scene().Exists("int_button_guide"), std::string(is_phone) == "false");
  }
}

TEST_F(ConsentTest, APhoneWhoseGameIsPaidForAsksAndRemindsButSellsNothing) {
  config = {{"platform", "android"}, {"edition.collector", "true"}};
  std::vector<bool> awake;
  Start("menu");
  EXPECT_EQ(Shown(), "gdpr ");
  Press("dialog_gdpr_button_accept");
  Press("dialog_system_button_right");
  phone().keep_awake = [&](bool is_awake) { awake.push_back(is_awake); };
  Run(12);
  EXPECT_FALSE(scene()["obj_intro_loading"].visible);
  EXPECT_EQ(awake, std::vector<bool>{true}) << "while the film plays";
  // Goes on within the same game, so the function set above is still in use and hears that the
  // screen may go dark again.
  app->Start("menu", "game");
  Run(2);
  EXPECT_EQ(awake, (std::vector<bool>{true, false}));
  app->platform.messages.Send("Command_Pause_Show");
  // One less than in the edition that sells energy, because there is no free pack to announce.
  EXPECT_EQ(phone().GetReminders().size(), 6);
  app->platform.messages.Send("Command_Pause_Hide");

  app->platform.profiles.Add("Ann");
  Start("menu", "game");
  Press("menu_but_gear");
  Press("menu_but_personaldata");
  EXPECT_EQ(Message(), "personaldata");
  Escape();
  Press("menu_but_terms");
  EXPECT_EQ(Shown(), "privacy ");
  Escape();
  // Takes away more energy than a phone ever begins with. The search must open all the same, since
  // nothing costs energy here.
  phone().AddEnergy(-100);
  Start("level1", "win_hodecoration");
  for (const char* place : {"rm_agency", "ho_hodecoration"}) Get<Travel>().GotoRoom(place), Run(2);
  EXPECT_EQ(Place(), "ho_hodecoration");
  for (const char* kind : {"shop", "energy_panel", "tutorial"}) Ask(kind, "show");
  EXPECT_EQ(Shown(), "");
  EXPECT_FALSE(scene().Exists("port_energy_panel"));
}

TEST_F(ConsentTest, InTheUsualEditionNothingOfThePhoneIsSeen) {
  config = {};
  Start("menu");
  EXPECT_EQ(Shown(), "");
  Start("menu", "game");
  // The phone's requests reach the game in this edition too, and must be passed over without
  // opening a window or holding a lock.
  for (const char* dialog : {"netexit", "promovyr", "gdpr"}) Ask("dialog", dialog);
  Ask("shop", "show");
  Ask("energy_panel", "show", "rm_menu");
  EXPECT_EQ(Shown(), "");
  EXPECT_FALSE(SeesEnergy());
}
