// The story and, once that is solved, its bonus chapter: each goes on where the player left it, or begins
// anew.
#include "interface/window.h"
#include "interface/windows.h"
#include "platform/files.h"
#include "rules/levels.h"
#include "shared/hub.h"
#include "shared/profile.h"

// Init builds the same buttons for both stories once, and Fill then words and places them from the
// saved progress. The actions look the progress up when they are pressed, so they need no
// rebuilding when it changes. Playing goes straight to Levels, while beginning anew asks first.
// Closing by the centre button is reported as "close".
class wnd_dialog_playchoice : public Window {
 public:
  using Window::Window;

  void Init() override {
    // Spelled std::string on purpose: with auto the elements would be const char*, and neither the
    // sums nor the comparisons with "std" below would work on text.
    for (const std::string story : {"std", "ext"}) {
      const Action play = [this, story] {
        if (story == "std" && zt_global.progress[story].common.gamestart) ReportStatus("continue");
        Get<Levels>().Play(story);
      };
      MakeButton(story + "_button_play", play);
      const std::string photograph = "spr_" + ObjectName(story);
      Get<Interface>().MakeButton({photograph, play, photograph + "_button_play_focus"});
      MakeButton(story + "_button_reset", [this, story] {
        // Reported at the press, before the question is put, so a player who then declines is
        // counted as well.
        if (story == "std") ReportStatus("reset");
        Get<Windows>().Ask("reset", [this, story] {
          // The qualified call passes over the override below, which would report "close" in
          // addition to "reset".
          Window::Close();
          Get<Levels>().PlayAnew(story);
        });
      });
    }
    MakeButton("button_center", [this] { Close(); });
  }

  void Fill() override {
    const bool has_bonus = zt_global.bonusunlock && platform.config.Flag("edition.collector");
    // Two stories stand at -189 and 189, evenly about the middle, in a frame of 800. The story
    // alone stands at 0 in one of 460.
    scene["grd_dialog_playchoice"].draw_width = has_bonus ? 800 : 460;
    Place("std", has_bonus ? -189 : 0, true);
    Place("ext", 189, has_bonus);
  }

  void Close() override {
    ReportStatus("close");
    Window::Close();
  }

 private:
  void ReportStatus(const char* status) { platform.phone.Analytics("MainGameStatus", {{"name", status}}); }

  void Place(const std::string& story, double x, bool is_there) {
    for (const std::string& object : {"spr_" + ObjectName(story), "obj_" + ObjectName(story) + "_buttons"}) {
      scene[object].pos_x = x;
      scene[object].SetThere(is_there);
    }
    const ProgressCommon& common = zt_global.progress[story].common;
    // A story that is won but no longer running isn't new, so it keeps its reset button.
    const bool is_over = common.IsOver(), is_new = !common.gamestart && !common.gamewin;
    Object& play = scene["txt_" + ObjectName(story) + "_button_play"];
    // The order matters: is_new is asked first, and only a story that was begun can be offered as
    // "again" or "continue".
    play.text = is_new    ? "str_dialog_playchoice_play"
                : is_over ? "str_dialog_playchoice_again"
                          : "str_dialog_playchoice_continue";
    play.fontsize = is_new ? 25 : 22;
    scene[ObjectName(story) + "_button_reset"].SetThere(!is_new);
    // The step count makes the name differ whenever the window is filled at a later step, as in
    // "std@1200" and then "std@1500".
    scene["spr_" + ObjectName(story) + "_miniback"].res =
        common.gamestart && MakerOf(common.chapter)
            ? story + "@" + std::to_string(platform.Steps())
            : PictureOf(common, story == "std" ? "rm_agency" : "rm_memoryroom");
  }

  // Where the story begins, or where it has ended or waits for a chapter that is still to come.
  std::string PictureOf(const ProgressCommon& common, const std::string& first_room) const {
    const std::string& room = common.currentroom.empty() ? first_room : common.currentroom;
    // Chapter "level1" and room "rm_agency" give "assets/levels/level1/rm_agency/rm_agency". The
    // ending is added only for the test; the name is returned without it.
    const std::string picture = "assets/levels/" + common.chapter + "/" + room + "/" + room;
    return FileExists(picture + ".svg") ? picture : "assets/levels/menu/rm_menu/rm_menu";
  }
};

template struct Registered<wnd_dialog_playchoice, "wnd_dialog_playchoice">;
