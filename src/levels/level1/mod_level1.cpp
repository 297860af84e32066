// Chapter 1.
#include "shared/hub.h"

class level1 : public EntryModule {
 public:
  using EntryModule::EntryModule;

  void Start(const std::string& param) override {
    interface.WidgetAdd(InterfaceWidget_Inventory, 14);
    interface.WidgetAdd(InterfaceWidget_FrameSubroom, 8);
    interface.WidgetAdd(InterfaceWidget_BlackBarText, 1480);
    interface.LockAdd();

    game = {};
    game.room_names = {"rm_agency"};
    game.progress_names_room = {
        {"beg_level1", "rm_agency"},
        {"opn_agency", "rm_agency"},
        {"dlg_rizidur1", "rm_agency", {"opn_agency"}},
        {"win_hoghost", "rm_agency", {"dlg_rizidur1"}},
        {"dlg_rizidur2", "rm_agency", {"win_hoghost"}},
        {"get_glasscutter", "rm_agency", {"dlg_rizidur2"}},
        {"get_decorativehandle", "rm_agency", {"dlg_rizidur2"}},
        {"use_decorativehandle", "rm_agency", {"get_decorativehandle"}},
        {"get_cipher", "rm_agency", {"use_decorativehandle"}},
        {"get_letterknife", "rm_agency", {"use_decorativehandle"}},
        {"use_letterknife", "inv_ipfolder", {"get_letterknife"}},
        {"get_matches", "inv_ipfolder", {"use_letterknife"}},
        {"use_matches", "rm_agency", {"get_matches"}},
        {"see_breaking", "rm_agency", {"use_matches"}},
        {"use_cipher", "rm_agency", {"use_matches", "get_cipher"}},
        {"win_cardindex1", "rm_agency", {"use_cipher"}},
        {"get_keycard", "rm_agency", {"win_cardindex1"}},
        {"get_monograms", "rm_agency", {"win_cardindex1"}},
        {"use_keycard", "rm_agency", {"get_keycard"}},
        {"get_monogramh", "rm_agency", {"use_keycard"}},
        {"use_monograms", "rm_agency", {"get_monograms"}},
        {"use_monogramh", "rm_agency", {"get_monogramh"}},
        {"get_vantryid", "rm_agency", {"use_monograms", "use_monogramh"}},
        {"get_magnet", "rm_agency", {"use_monograms", "use_monogramh"}},
        {"use_magnet", "rm_agency", {"use_matches", "get_magnet"}},
        {"win_cardindex", "rm_agency", {"use_magnet"}},
        {"get_address", "rm_agency", {"win_cardindex"}},
        {"see_trip", "rm_agency", {"get_address"}},
    };
    common.LevelLoad("level1", "std", "rm_agency", param);
    for (const std::string& place : game.room_names)
      cmn.CallEventHandler("update_performance_mode_" + GetObjectName(place));
  }
};

const Registered<level1> registered("level1");
