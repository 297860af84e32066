// The puzzle: two pictures that the pieces complete. Who has all of them may keep the pictures.
#include "interface/interface.h"
#include "interface/windows.h"
#include "levels/menu/bonus_room.h"
#include "platform/files.h"
#include "rules/collection.h"
#include "shared/audio.h"
#include "shared/profile.h"

namespace {

constexpr int puzzle_pages = 2;

}  // namespace

class rm_collectibles2 : public BonusRoom {
 public:
  explicit rm_collectibles2(Hub& hub) : BonusRoom(hub, "audio/aud_collectibles2_env", "audio/aud_mg_mus") {}

  void Init() override {
    MakeExit("exit");
    Interface& screen = Get<Interface>();
    screen.MakeButton({"obj_collectibles2_btn_left", [this] { Turn(-1); }});
    screen.MakeButton({"obj_collectibles2_btn_right", [this] { Turn(1); }});
    // The page is not fixed here: KeepPicture looks it up when the question calls it.
    screen.MakeButton({"obj_collectibles2_btn_save",
                       [this] { Get<Windows>().Ask("keeppicture", [this] { KeepPicture(); }); }});
  }

  void PreOpen() override {
    BonusRoom::PreOpen();
    // Pieces are numbered from 1, in the names of the objects as well as in the events.
    for (int piece = 1; piece <= Collection::all_pieces; ++piece)
      scene["spr_collectibles2_collect" + std::to_string(piece)].visible =
          Get<Collection>().Has(Collection::PieceEvent(piece));
    const int found = Collection::Pieces(zt_global);
    // Completeness decides between two states: either the whole picture and the save button are
    // there, or the count of pieces is.
    const bool is_complete = found == Collection::all_pieces;
    scene["spr_collectibles2_collected"].visible = is_complete;
    scene["obj_collectibles2_btn_save"].SetThere(is_complete);
    scene["txt_collectibles2_count"].visible = !is_complete;
    scene["txt_collectibles2_count"].param = {std::to_string(found), std::to_string(Collection::all_pieces)};
    // The page comes from the profile and may lie outside the range: 0 becomes 1. ShowPage would
    // otherwise find no page to open.
    if (zt_global.puzzle_page < 1 || zt_global.puzzle_page > puzzle_pages) zt_global.puzzle_page = 1;
    ShowPage();
  }

  void Close() override {
    BonusRoom::Close();
    // Reported at every closing, whether the puzzle is complete or not. The value is the number of
    // pieces found.
    platform.phone.Analytics("PuzzleCollected",
                             {{"puzzle_completed_id", std::to_string(Collection::Pieces(zt_global))}});
  }

 private:
  void Turn(int by) {
    Get<Audio>().PlayAudio("sfx", "audio/aud_click_menu");
    // Pages count from 1, so the sum is done from 0, and adding puzzle_pages keeps it from going
    // negative. From page 1 to the left: (0 - 1 + 2) % 2 + 1 = 2. From page 2 to the right: (1 + 1
    // + 2) % 2 + 1 = 1.
    zt_global.puzzle_page = (zt_global.puzzle_page - 1 + by + puzzle_pages) % puzzle_pages + 1;
    ShowPage();
  }

  void ShowPage() {
    for (int page = 1; page <= puzzle_pages; ++page)
      for (const std::string part : {"page", "puzzle"}) {
        const std::string shown = "obj_collectibles2_" + (part + std::to_string(page));
        const bool is_open = page == zt_global.puzzle_page;
        // The old page vanishes at once through visible; just the new one is seen fading in.
        scene[shown].visible = is_open;
        // The step at time 0 makes the object transparent first, so that the fade starts from
        // nothing even if it was opaque before.
        scene.Animate(shown, &Properties::alp, {{0, Ease::linear, 0}, {fade_time, Ease::linear, 1}});
      }
  }

  void KeepPicture() {
    const std::string page = std::to_string(zt_global.puzzle_page);
    const std::string folder = platform.config["pictures"];
    // The file and its title go by the same number: page 2 is "puzzle2" with the text
    // "str_picture_2".
    const bool is_kept = KeepCopy(PictureFile("assets/levels/menu/rm_collectibles2/puzzle" + page), folder,
                                  platform.strings["str_picture_" + page]);
    // The folder travels in the message name, after a space, so that the window can tell where the
    // picture is.
    Get<Windows>().Tell(is_kept ? "picturekept " + folder : "nopicture");
  }
};

template struct Registered<rm_collectibles2, "rm_collectibles2">;
