// A small room that uses the records in the ways that the agency doesn't.
#include "levels/common/room_module.h"
#include "story_test.h"

namespace {

class rm_cellar : public RoomModule {
  using RoomModule::RoomModule;

  void Describe() override {
    zone({.name = "barrel"});
    take({.item = "crowbar"});
    use({.item = "crowbar"});
    take({.item = "key"});
    click({.event = "clk_lock",
           .zone = "barrel",
           .spots = {"obj_barrel_left", "obj_barrel_right"},
           .plays = {Play("anm_barrel_left", ""), Play("anm_barrel_right", "")},
           .open = {Play("anm_barrel_open", "")},
           .zone_after = {Ended("anm_barrel_open")}});
    take({.item = "coin", .zone = "barrel"});
    click({.event = "clk_pump",
           .spots = {"obj_cellar_pump"},
           .plays = {Play("anm_cellar_pump1", ""), Play("anm_cellar_pump2", "")}});
    zone({.name = "crate"});
    take({.item = "oil", .zone = "crate"});
    use({.item = "wax", .zone = "crate", .row = false});
    use({.item = "oil", .plays = {Play("anm_cellar_hatch", "")}});
  }
};

class cellar_level : public EntryModule {
 public:
  using EntryModule::EntryModule;
  void Start(const std::string& param) override {
    interface.WidgetAdd(InterfaceWidget_Inventory, 14);
    interface.WidgetAdd(InterfaceWidget_FrameSubroom, 8);
    interface.LockAdd();
    game = {.room_names = {"rm_cellar"},
            .progress_names_room = {{"get_crowbar", "rm_cellar"},
                                    {"use_crowbar", "rm_cellar", {"get_crowbar"}},
                                    {"get_key", "rm_cellar", {"use_crowbar"}},
                                    {"clk_lock", "rm_cellar"},
                                    {"get_coin", "rm_cellar", {"clk_lock"}},
                                    {"clk_pump", "rm_cellar", {"get_coin"}},
                                    {"get_oil", "rm_cellar"},
                                    {"use_oil", "rm_cellar", {"get_oil"}},
                                    {"opn_cellar", "rm_cellar"}}};
    common.LevelLoad("cellar_level", "std", "rm_cellar", param);
  }
};

const Registered<rm_cellar> registered_room("rm_cellar");
const Registered<cellar_level> registered_level("cellar_level");

}  // namespace

class RecordsTest : public StoryTest {
 protected:
  RecordsTest() { Start("cellar_level"); }
};

TEST_F(RecordsTest, ARoomCanBePlayedBeforeItHasASceneFile) { PlayThrough("cellar_level"); }

TEST_F(RecordsTest, ThingsInTheRoomItselfAreTakenAndUsedThere) {
  Press("spr_cellar_key");
  EXPECT_FALSE(Carries("key")) << "it is still hidden";
  Press("spr_cellar_crowbar");
  Drag("inv_crowbar", "gzz_cellar_barrel");
  EXPECT_TRUE(Carries("crowbar")) << "there is no use for it";
  Drag("inv_crowbar", "obj_cellar_use_crowbar");
  Run(1);
  EXPECT_TRUE(Done("use_crowbar"));
  EXPECT_FALSE(Carries("crowbar"));
  Press("spr_cellar_key");
  EXPECT_TRUE(Carries("key"));
}

TEST_F(RecordsTest, AllSpotsOpenWhatAClickOpensAndAFinishedZoneGoes) {
  Press("gzz_cellar_barrel");
  Press("obj_barrel_right");
  Press("obj_barrel_right");
  EXPECT_FALSE(Done("clk_lock"));
  Press("obj_barrel_left");
  Run(2);
  EXPECT_TRUE(Done("clk_lock"));
  EXPECT_EQ(hub().common.GetCurrentSubRoom(), "zz_barrel");
  Press("spr_barrel_coin");
  EXPECT_TRUE(Carries("coin"));
  EXPECT_FALSE(scene().Exists("gzz_cellar_barrel"));
  EXPECT_EQ(hub().common.GetCurrentSubRoom(), "");

  Start("cellar_level");
  EXPECT_FALSE(scene().Exists("gzz_cellar_barrel"));
  EXPECT_TRUE(Carries("coin"));
}

TEST_F(RecordsTest, AUseThatNeverHappensDoesNotHoldItsZone) {
  Press("gzz_cellar_crate");
  Press("spr_crate_oil");
  Run(2);
  EXPECT_FALSE(scene().Exists("gzz_cellar_crate"));
}

TEST_F(RecordsTest, AUseMayPlayClipsOfItsOwn) {
  GoTo("zz_crate");
  Press("spr_crate_oil");
  Run(2);
  Input& input = app->platform.input();
  input.Press(MiddleOf("inv_oil"));
  input.Move(MiddleOf("obj_cellar_use_oil"));
  input.Release(input.Position());
  Run(0.5);
  EXPECT_TRUE(scene()["anm_cellar_hatch"].playing);
  EXPECT_FALSE(Done("use_oil")) << "the clip is still playing";
  Run(3);
  EXPECT_TRUE(Done("use_oil"));
  EXPECT_EQ(scene()["anm_cellar_use_oil"].alp, 0) << "the usual clip was never played";
}
