// The inventory bar, as the player sees and handles it.
#include "interface/windows.h"
#include "test_level.h"

// The hall holds one place where items can be used, 100 by 100 around 700, 200. The bar has seven
// slots and doesn't hide by itself unless a test switches that on.
class InventoryTest : public LevelTest {
 protected:
  InventoryTest() {
    MakeBar("7");
    Object& place = scene().Create(Kind::plain, "obj_hall_place");
    place.pos_x = 700;
    place.pos_y = 200;
    place.inputrect = Rect::Around({100, 100});
    scene().Attach("obj_hall_place", "rm_hall");
  }

  // The number of slots is written before the widget is added, so that the new bar is built from
  // it. Called again, it replaces the bar.
  void MakeBar(const std::string& slots) {
    app->platform.config.Set("inventory.slots", slots);
    Get<Interface>().WidgetAdd("int_inventory", 14);
    Get<int_inventory>().InventoryAutoHideLoad();
  }

  // Without a thing in the room to start from, the item comes into its slot without a flight.
  void Give(const std::string& item) {
    Make(item);
    Get<int_inventory>().InventoryItemAdd("inv_" + item);
  }

  // Picks a thing up that lies in the room, by its own name; several can be pieces of one item.
  void Take(const std::string& thing, const std::string& item, Action ending = {},
            const std::string& picture = "") {
    // The item is made only if it isn't there yet, so several things can be taken as pieces of the
    // same one. Their own names have to differ.
    Make(item);
    Object& object = scene().Create(Kind::sprite, "spr_hall_" + thing);
    object.pos_x = 300;
    object.pos_y = 200;
    object.draw_width = object.draw_height = 50;
    scene().Attach("spr_hall_" + thing, "rm_hall");
    Get<int_inventory>().InventoryItemAdd("inv_" + item, "spr_hall_" + thing, picture, std::move(ending));
  }

  // An item whose drops are written down, and which is used on its place when the test says how.
  void Make(const std::string& item) {
    // A second call must leave the item and its drop handler as they are.
    if (scene().Exists("inv_" + item)) return;
    Get<Items>().ItemMake(item);
    // The name is captured by value because the handler outlives this call. Every drop is noted
    // first, and the item is used only if the test has set a use and the item lies over the place.
    scene()["inv_" + item].event_drop = [this, item] {
      dropped.push_back(item);
      if (use && scene().Overlap("inv_" + item, "obj_hall_place")) use("inv_" + item);
    };
  }

  double ShownSize(const std::string& object) {
    // The scale across the screen with that of all parents included; 0 for an object that doesn't
    // exist.
    const Object* found = scene().Find(object);
    return found ? scene().FieldMatrix(*found).a : 0;
  }

  // The items in the slots, from left to right; "_" where a slot shows that it is empty.
  std::string Slots() {
    std::string slots;
    // All seven slots are looked at, also on a shorter bar, whose missing slots must then show
    // nothing: with three slots an empty bar reads "___".
    for (int slot = 1; slot <= 7; ++slot) {
      const std::string picture = "spr_int_inventory_slot" + std::to_string(slot);
      if (scene()[picture].visible) slots += "_";
      // An item counts only when it has its full size and lies within one unit of the slot's
      // middle. While something moves the result matches no expected string, so tests let the bar
      // settle first.
      for (const std::string& name : scene().Children("obj_int_inventory"))
        if (name.starts_with("hub_") && ShownSize(name) > 0.99 &&
            std::abs(scene().FieldPosition(name).x - scene().FieldPosition(picture).x) < 1 &&
            scene()["sub_" + name.substr(4)].scale_x == 1)
          slots += GetObjectName(name.substr(std::string("hub_int_").size()));
    }
    return slots;
  }

  // The exact end positions: while the bar moves, both this and IsDown() are false.
  bool IsUp() { return scene().FieldPosition("obj_int_inventory").y == 716; }
  bool IsDown() { return scene().FieldPosition("obj_int_inventory").y == 810; }

  // The part of the bar that is on the screen also while it is shut.
  void PressHandle() { PressAt({516, 760}); }

  // Nothing may be left in the layers for flights and drags, and the bar must still be able to
  // shut. It switches auto-hide on for that and off again afterwards, so a test can go on with the
  // next round.
  void ExpectAtRest() {
    EXPECT_TRUE(scene().Children(InterfaceWidget_Top_Name).empty()) << "something still flies";
    EXPECT_TRUE(scene().Children("zt_interface_transporter").empty()) << "something is still carried";
    // A flight or drag that was lost count of would hold the bar open.
    app->zt_global.inventory_autohide = true;
    Get<int_inventory>().InventoryClose();
    Run(0.6);
    EXPECT_TRUE(IsDown());
    app->zt_global.inventory_autohide = false;
    Get<int_inventory>().InventoryAutoHideLoad();
  }

  // What was dropped, in order, whether it was used or not.
  std::vector<std::string> dropped;
  // Empty unless a test sets it; then drops are only noted.
  std::function<void(const std::string&)> use;
};

TEST_F(InventoryTest, AThingTurnsIntoItsItemAndFliesIntoItsSlot) {
  Give("a");
  int endings = 0;
  Take("lamp", "lamp", [&] { ++endings; });
  // The flight holds the thing itself and, as its second child, the picture of the item that it
  // turns into.
  const std::string flight = scene().Children(InterfaceWidget_Top_Name).front();
  const std::string picture = scene().Children(flight).at(1);
  EXPECT_EQ(scene().FieldPosition("spr_hall_lamp"), (Point{300, 200}));
  Run(0.15);
  // The two pictures may differ in their own size, so the scale alone can't be compared; scale
  // times width gives what is seen.
  const auto drawn = [this](const std::string& name) { return ShownSize(name) * scene()[name].draw_width; };
  EXPECT_NEAR(drawn("spr_hall_lamp"), drawn(picture), 1e-9) << "one becomes the other";
  EXPECT_EQ(scene().FieldPosition(picture).x, 300);
  EXPECT_LT(scene().FieldPosition(picture).y, 190) << "it is lifted first";
  Run(0.4);
  EXPECT_GT(scene().FieldPosition(picture).y, 300);
  EXPECT_EQ(Slots(), "a______") << "it is still on its way";
  EXPECT_EQ(endings, 0);
  Run(0.5);
  EXPECT_EQ(Slots(), "alamp_____");
  EXPECT_EQ(endings, 1);
  // 0.7 is the scale of an item that rests in its slot.
  EXPECT_NEAR(ShownSize("inv_lamp"), 0.7, 1e-9);
  EXPECT_FALSE(scene().Exists("spr_hall_lamp"));
  ExpectAtRest();
}

TEST_F(InventoryTest, WhatStillMovesIsTakenWhereItIs) {
  Make("badge");
  scene().Create(Kind::sprite, "spr_hall_badge").pos_y = 200;
  scene().Attach("spr_hall_badge", "rm_hall");
  scene().Animate("spr_hall_badge", &Properties::pos_x, {{0, Ease::linear, 100}, {1, Ease::linear, 300}});
  Run(0.5);
  // Halfway between 100 and 300, so near 200. Without being stopped it would be about 20 further
  // on after the next 0.1 seconds.
  const Point taken = scene().FieldPosition("spr_hall_badge");
  Get<int_inventory>().InventoryItemAdd("inv_badge", "spr_hall_badge");
  Run(0.1);
  EXPECT_EQ(scene().FieldPosition("spr_hall_badge").x, taken.x);
}

TEST_F(InventoryTest, PiecesOfOneItemFlyAtOnceIntoOneSlot) {
  std::vector<int> landed;
  for (int piece = 1; piece <= 3; ++piece) {
    // The number is captured by value, since the ending runs long after the loop variable is gone.
    // The first two pieces start together and the third 0.2 seconds later.
    Take("coin" + std::to_string(piece), "coin", [&, piece] { landed.push_back(piece); });
    if (piece == 2) Run(0.2);
  }
  EXPECT_EQ(Slots(), "_______");
  Run(1.2);
  EXPECT_EQ(Slots(), "coin______");
  EXPECT_EQ(landed, (std::vector{1, 2, 3}));
  ExpectAtRest();
  Get<int_inventory>().InventoryItemRemove("inv_coin");
  EXPECT_EQ(Slots(), "_______") << "all pieces go together";
}

TEST_F(InventoryTest, TheBarScrollsOverMoreItemsThanItHasSlots) {
  for (const char* item : {"a", "b", "c", "d", "e", "f", "g"}) Give(item);
  Run(0.4);
  const Point left = MiddleOf("obj_int_inventory_btn_left"), right = MiddleOf("obj_int_inventory_btn_right");
  // Seven items fill seven slots exactly, so neither arrow has anywhere to go.
  PressAt(left);
  PressAt(right);
  Run(0.4);
  EXPECT_EQ(Slots(), "abcdefg");
  // A new item brings the window to the end of the row, and the one at the front slides out.
  Give("h");
  Run(0.4);
  EXPECT_EQ(Slots(), "bcdefgh");
  Give("i");
  Run(0.4);
  PressAt(left);
  Run(0.1);
  // This press must be lost: two steps from "cdefghi" would lead to "abcdefg".
  PressAt(left);  // the slots are still moving
  Run(0.4);
  EXPECT_EQ(Slots(), "bcdefgh");
  PressAt(left);
  Run(0.4);
  PressAt(left);
  Run(0.4);
  EXPECT_EQ(Slots(), "abcdefg");
  // The window moves only as far as it must. The last item comes in at the right end, and below,
  // "b" comes in at the left.
  Get<int_inventory>().InventoryShowObject("inv_i");
  Run(0.4);
  EXPECT_EQ(Slots(), "cdefghi");
  Get<int_inventory>().InventoryShowObject("inv_b");
  Run(0.4);
  EXPECT_EQ(Slots(), "bcdefgh");

  // The window has to stay on the same items although their places in the row have all moved up by
  // one.
  Get<int_inventory>().InventoryItemRemove("inv_a");  // before the window
  Run(0.4);
  EXPECT_EQ(Slots(), "bcdefgh");
  PressAt(right);
  Run(0.4);
  EXPECT_EQ(Slots(), "cdefghi");
  // Seven items are left for seven slots, so "b" slides in from the left to fill the gap. Only the
  // next removal leaves a slot empty.
  Get<int_inventory>().InventoryItemRemove("inv_e");  // in it: it stays full
  Run(0.4);
  EXPECT_EQ(Slots(), "bcdfghi");
  Get<int_inventory>().InventoryItemRemove("inv_b");
  Run(0.4);
  EXPECT_EQ(Slots(), "cdfghi_");
}

TEST_F(InventoryTest, ThereAreOneToSevenSlots) {
  // Numbers beyond the range are brought to its nearer end, so 0 and -4 give 1 and 1e12 gives 7.
  // What isn't a number gives 7.
  const std::pair<const char*, int> cases[] = {{"1", 1},  {"3", 3},    {"7", 7},    {"8", 7}, {"0", 1},
                                               {"-4", 1}, {"1e12", 7}, {"many", 7}, {"", 7}};
  for (const auto& [configured, slots] : cases) {
    SCOPED_TRACE(configured);
    MakeBar(configured);
    EXPECT_EQ(Slots(), std::string(slots, '_'));
    const std::string items = "abcdefghi";
    for (char item : items) Give({item});
    Run(0.4);
    // The window stands at the end of the row: with three slots the nine items show "ghi".
    EXPECT_EQ(Slots(), items.substr(items.size() - slots));
    // The items outlast the bar, so they have to go before the next one is made.
    for (char item : items) Get<int_inventory>().InventoryItemRemove(std::string("inv_") + item);
  }
}

TEST_F(InventoryTest, ADropUsesTheItemUpOrLetsItFlyBack) {
  use = [this](const std::string& item) { Get<int_inventory>().InventoryItemRemove(item); };
  Input& input = app->platform.input();
  const auto cursor = [this] { return app->platform.cursor.kind; };
  // The second point is well outside the place, which reaches from 650 to 750 across, so a drop
  // there finds no use.
  const Point place{700, 200}, beside{400, 300};
  // However long the player takes, the item is where the pointer is.
  for (const double haste : {0.0, 0.05, 0.1, 0.5}) {
    SCOPED_TRACE(haste);
    dropped.clear();
    Give("key");
    Run(0.4);
    const Point slot = MiddleOf("inv_key");

    input.Press(slot);
    input.Move(beside);
    EXPECT_EQ(cursor(), 0) << "the item is the pointer";
    Run(haste);
    input.Release(beside);
    EXPECT_EQ(cursor(), 2);
    // The drop is reported even though there was nothing to use the item on.
    EXPECT_EQ(dropped.size(), 1u);
    EXPECT_EQ(scene().FieldPosition("inv_key"), beside);
    Run(0.1);
    const Point halfway = scene().FieldPosition("inv_key");
    // The bar lies at the bottom of the screen, where y is greater, so the item is on its way
    // home.
    EXPECT_GT(halfway.y, beside.y);
    // It can't be caught on its way.
    input.Press(halfway);
    input.Move(place);
    input.Release(place);
    Run(0.4);
    EXPECT_EQ(dropped.size(), 1u);
    EXPECT_EQ(Slots(), "key______");
    EXPECT_EQ(MiddleOf("inv_key"), slot);

    input.Press(slot);
    input.Move(place);
    Run(haste);
    input.Release(place);
    EXPECT_EQ(cursor(), 2);
    // One drop from each of the two drags; the attempt to catch the item in flight added none.
    EXPECT_EQ(dropped.size(), 2u);
    EXPECT_EQ(Slots(), "_______");
    ExpectAtRest();
  }
}

TEST_F(InventoryTest, OnePressTakesAnItemAndTheNextUsesItOrPutsItBack) {
  use = [this](const std::string& item) { Get<int_inventory>().InventoryItemRemove(item); };
  int answered = 0;
  // The place is a button as well, which shows whether the press that uses the item is also taken
  // as a press on the button. It must not be.
  Get<Interface>().MakeButton({"obj_hall_place", [&] { ++answered; }});
  Give("key");
  Run(0.4);
  const Point slot = MiddleOf("inv_key");
  // Each of these has to bring the item back to its own slot without using it and leave no window
  // open.
  const std::pair<const char*, Action> ways_back[] = {
      {"a press beside everything", [&] { PressAt({400, 300}); }},
      {"a press on the bar", [&] { PressAt(slot); }},
      {"its place closes while it waits there",
       [&] {
         // The press leaves the item waiting while the lock is held, and GiveBack() ends the wait
         // before the lock goes. The share lasts until the end of this function.
         const int_lock::Held busy = Get<int_lock>().Hold();
         PressAt({400, 300});
         Get<int_inventory>().GiveBack();
       }},
      {"the back key", [&] { Escape(0); }},
      {"another window is chosen", [&] { app->platform.input().CutOff(); }},
      {"a window opens", [&] {
         Get<Windows>().DialogWindowShow("options");
         Run(1);
         Escape();
       }}};
  for (const auto& [way, put_back] : ways_back) {
    SCOPED_TRACE(way);
    PressAt(slot);
    // No button is held down during this second, yet the item stays with the pointer.
    Run(1);
    EXPECT_EQ(app->platform.cursor.kind, 0) << "the item is the pointer";
    put_back();
    Run(1);
    EXPECT_EQ(Slots(), "key______");
    EXPECT_EQ(MiddleOf("inv_key"), slot);
    EXPECT_EQ(Get<Interface>().GetIntShown(), "");
  }
  PressAt(slot);
  int_lock::Held busy = Get<int_lock>().Hold();
  // With the lock held, the first press lays the item down on the place and the second must not
  // pick it up or use it twice. It is used as soon as the lock is released.
  for (int impatient = 0; impatient < 2; ++impatient) PressAt(MiddleOf("obj_hall_place")), Run(1);
  EXPECT_EQ(app->platform.input().Dragged(), "") << "it waits there";
  busy = nullptr;
  Run(0.1);
  EXPECT_EQ(Slots(), "_______");
  EXPECT_EQ(answered, 0);
  ExpectAtRest();
}

TEST_F(InventoryTest, WithAnItemInTheHandAnotherOneAndTheButtonsAnswerAtOnce) {
  int answered = 0;
  scene().Attach(scene().Create(Kind::plain, "obj_int_button_lamp").name, "rm_hall");
  scene()["obj_int_button_lamp"].inputrect = Rect::Around({100, 100});
  Get<Interface>().MakeButton({"obj_int_button_lamp", [&] { ++answered; }});
  for (const char* item : {"key", "coin"}) Give(item);
  Run(1);
  const Point coin = MiddleOf("inv_coin");
  // Changing from one item to the other must work while the lock is held as well as when it is
  // free.
  for (const bool is_busy : {true, false}) {
    const int_lock::Held busy = is_busy ? Get<int_lock>().Hold() : nullptr;
    PressAt(MiddleOf("inv_key"));
    PressAt(coin);
    EXPECT_EQ(app->platform.input().Dragged(), "inv_coin");
    // The coin is put back, so that the next round starts with both items in their slots.
    Escape(0);
    Run(1);
  }
  PressAt(coin);
  // The press counts for the button, and the coin goes home without being dropped on it.
  PressAt(MiddleOf("obj_int_button_lamp"));
  Run(1);
  EXPECT_EQ(answered, 1);
  EXPECT_EQ(Slots(), "keycoin_____");
  EXPECT_EQ(dropped, Lines()) << "nothing was tried";
}

TEST_F(InventoryTest, AfterADropThePointerShowsWhatLiesUnderIt) {
  Get<Interface>().MakeButton({"obj_hall_place"});
  Give("key");
  Run(0.4);
  // No use is set, so the item flies back. The cursor must show the button under the pointer at
  // once, without waiting for a move.
  Drag("inv_key", "obj_hall_place");
  EXPECT_EQ(app->platform.cursor.kind, 4);
  app->platform.input().Move({400, 300});
  EXPECT_EQ(app->platform.cursor.kind, 2);
}

TEST_F(InventoryTest, AnItemCanBeTakenAwayAtAnyMomentAndComeBack) {
  Input& input = app->platform.input();
  // The button stays down; the moments below or the check decide when it is released.
  const auto drag = [&] {
    input.Press(MiddleOf("inv_key"));
    input.Move({400, 300});
  };
  // Each moment leaves the item in a different state, and the rounds after it expect the same
  // result from all of them.
  const std::pair<const char*, std::function<void()>> moments[] = {
      {"in its slot", [] {}},
      {"its drag begins", drag},
      {"dragged",
       [&] {
         drag();
         Run(0.4);
       }},
      {"flies back",
       [&] {
         drag();
         input.Release({400, 300});
         Run(0.1);
       }},
      {"a piece turns into it", [&] { Take("second", "key"); }},
      {"two pieces fly in",
       [&] {
         Take("second", "key");
         Take("third", "key");
         Run(0.5);
       }},
      {"its first piece flies in",
       [&] {
         // The item is taken out first, so the piece flies to a slot that nothing has filled yet.
         Get<int_inventory>().InventoryItemRemove("inv_key");
         Take("first", "key");
         Run(0.5);
       }},
  };
  for (const auto& [moment, arrive] : moments) {
    // Without a pause the item comes back while whatever its removal set off may still be running;
    // with one, after that has ended.
    for (const double pause : {0.0, 1.0}) {
      SCOPED_TRACE(std::string(moment) + (pause > 0 ? ", back later" : ", back at once"));
      Give("a");
      Give("key");
      Run(0.4);
      arrive();
      // The moment "flies back" has made a drop of its own, which must not count below.
      dropped.clear();
      Get<int_inventory>().InventoryItemRemove("inv_key");
      EXPECT_EQ(Slots(), "a______");
      // Here the drag is let go while the item is away. Without a pause the button is still down
      // when the item returns, and the release below must not drop it.
      if (pause > 0) input.Release({400, 300});
      Run(pause);
      Give("key");
      Run(0.4);
      EXPECT_EQ(Slots(), "akey_____");
      EXPECT_NEAR(ShownSize("inv_key"), 0.7, 1e-9);
      EXPECT_EQ(app->platform.cursor.kind, 2);
      input.Release({400, 300});
      EXPECT_TRUE(dropped.empty()) << "what was taken away can't be dropped";
      ExpectAtRest();
      // After all this an ordinary drag has to work again and report exactly one drop.
      Drag("inv_key", "obj_hall_place");
      EXPECT_EQ(dropped, Lines{"key"});
      for (const char* item : {"inv_a", "inv_key"}) Get<int_inventory>().InventoryItemRemove(item);
    }
  }
}

TEST_F(InventoryTest, WithAutoHideTheBarShutsWhenNothingHoldsItOpen) {
  EXPECT_TRUE(IsUp());
  PressHandle();
  Get<int_inventory>().InventoryClose();
  // Longer than the ten seconds or so after which a bar left alone shuts when auto-hide is on.
  Run(12);
  EXPECT_TRUE(IsUp()) << "without auto-hide it stays";
  app->zt_global.inventory_autohide = true;
  PressHandle();
  Run(0.6);
  EXPECT_TRUE(IsDown());

  Give("a");
  Run(0.5);
  EXPECT_TRUE(IsDown()) << "what comes without a flight doesn't open it";
  Take("lamp", "lamp");
  Run(0.5);
  EXPECT_TRUE(IsUp());
  // The lamp is halfway through its flight of about a second. The request is kept and carried out
  // once the lamp has landed.
  Get<int_inventory>().InventoryClose();
  Run(0.25);
  EXPECT_TRUE(IsUp()) << "never under a flight";
  Run(1);
  EXPECT_TRUE(IsDown());

  PressHandle();
  Run(0.2);
  PressHandle();  // in haste: the first press counts
  Run(1);
  EXPECT_TRUE(IsUp());
  app->platform.input().Press(MiddleOf("inv_a"));
  app->platform.input().Move({400, 300});
  // The drag lasts longer than the time after which an idle bar shuts.
  Run(12);
  EXPECT_TRUE(IsUp()) << "never under a drag";
  app->platform.input().Release({400, 300});
  // The item is still flying back, and this too holds the bar open. It shuts once the item is
  // home.
  Run(0.25);
  EXPECT_TRUE(IsUp());
  Run(0.7);
  EXPECT_TRUE(IsDown());

  PressHandle();
  Run(10);
  EXPECT_TRUE(IsUp());
  Run(1.2);
  EXPECT_TRUE(IsDown()) << "left alone";
}

TEST_F(InventoryTest, TheTaskNoteStaysUnderThePointer) {
  Get<Interface>().WidgetAdd("int_button_task", 0);
  scene()["obj_int_button_task"].input = true;
  app->zt_global.inventory_autohide = true;
  // The bar stands open at first, so this press shuts it.
  PressHandle();
  Run(1);
  ASSERT_TRUE(IsDown());
  app->platform.input().Move(MiddleOf("obj_int_button_task"));
  // The pointer rests on the note for a second. If that opened the bar or moved the note, it would
  // no longer be under the pointer.
  Run(1);
  EXPECT_TRUE(IsDown());
  EXPECT_EQ(app->platform.input().Hovered(), "obj_int_button_task");
}

TEST_F(InventoryTest, APieceWithAPictureOfItsOwnFliesAlone) {
  Take("coin1", "coin");
  Run(1.5);
  // Something attached to the item itself, as a counter would be. A piece with its own picture
  // must not carry a copy of it along.
  scene().Create(Kind::text, "txt_inv_coin_count");
  scene().Attach("txt_inv_coin_count", "inv_coin");
  Take("coin2", "coin", {}, "assets/coin2");
  const std::string flight = scene().Children(InterfaceWidget_Top_Name).front();
  const std::string picture = scene().Children(flight).at(1);
  EXPECT_EQ(scene()[picture].res, "assets/coin2");
  EXPECT_TRUE(scene().Children(picture).empty());
}

TEST_F(InventoryTest, ABarThatWasOpenedByAPressShutsAfterATake) {
  app->zt_global.inventory_autohide = true;
  Get<int_inventory>().InventoryClose();
  Run(0.6);
  PressHandle();
  Run(1);
  Take("lamp", "lamp");
  // Left alone, the bar would stay open for some ten seconds. After a take it shuts as soon as the
  // item is in, here within 1.5 seconds.
  Run(0.8);
  EXPECT_TRUE(IsUp());
  Run(0.7);
  EXPECT_TRUE(IsDown());
}

TEST_F(InventoryTest, ContentCanKeepTheBarOpen) {
  app->zt_global.inventory_autohide = true;
  Get<int_inventory>().InventoryClose();
  Run(0.6);
  ASSERT_TRUE(IsDown());
  // The rounds add up to fifteen seconds, more than an idle bar is given, and each ends with a
  // take, which would shut a bar opened by a press. A bar opened by InventoryOpen() must outlast
  // both.
  for (int again = 0; again < 3; ++again) {
    Get<int_inventory>().InventoryOpen();
    Run(5);
    EXPECT_TRUE(IsUp());
    Take("lamp" + std::to_string(again), "lamp");
  }
  Run(1.5);
  EXPECT_TRUE(IsUp());
  Get<int_inventory>().InventoryClose();
  Run(0.6);
  EXPECT_TRUE(IsDown());

  // Both requests come in the same moment, with no time for the bar to move in between.
  Get<int_inventory>().InventoryClose();
  Get<int_inventory>().InventoryOpen();
  Run(1);
  EXPECT_TRUE(IsUp()) << "the later request counts";
  // The player can still shut a bar that the content has opened.
  PressHandle();
  Run(0.6);
  EXPECT_TRUE(IsDown());
}
