// Who and what has made the game: page after page, until the texts end or the player has seen enough.
#include "interface/mod_interface.h"
#include "levels/menu/bonus_room.h"
#include "rules/travel.h"

namespace {

constexpr double page_height = 300, page_time = 5;

}  // namespace

class rm_credits : public BonusRoom {
 public:
  explicit rm_credits(Hub& hub) : BonusRoom(hub, "", "audio/mus_env/aud_track3_mus_env") {}

  void Init() override {
    Get<interface>().MakeButton({"obj_credits_btn_quit", [this] { GoBack(); }});
    scene["spr_credits_collectorsedition"].visible = platform.config.Flag("edition.collector");
  }

  void PreOpen() override {
    group_ = entry_ = 1;
    BonusRoom::PreOpen();
    ShowPage();
  }

  void Close() override {
    for (const std::string& page : scene.Children("obj_credits_middle")) scene.Delete(page);
    BonusRoom::Close();
  }

 private:
  void Leave() override {
    if (!Get<Travel>().Return()) Get<Travel>().GotoRoom("rm_menu");
  }

  // Adds a line below what the page has, if there is such a text. Answers whether there is.
  bool Add(const std::string& pattern, const std::string& number) {
    const std::string id = "credits_" + pattern + "_" + number;
    if (platform.strings[id] == id) return false;
    const std::string line = "txt_credits_" + pattern;
    scene.Clone(line, "_" + number, page_);
    Object& text = scene[line + "_" + number];
    text.text = id;
    text.pos_y = height_;
    height_ += scene.DrawSize(text.name).h;
    return true;
  }

  void ShowPage() {
    for (const std::string& last : scene.Children("obj_credits_middle"))
      scene.Animate(last, &Properties::alp, {{0.9, Ease::linear, 0}}, [this, last] { scene.Delete(last); });
    page_ = "obj_credits_page_" + std::to_string(group_) + "_" + std::to_string(entry_);
    scene.Create(Kind::plain, page_).alp = 0;
    scene.Attach(page_, "obj_credits_middle");
    height_ = 0;
    const std::string group = std::to_string(group_);
    if (entry_ == 1 && !Add("title", group)) return Leave();
    while (height_ < page_height - 60 && Add("subtitle", group + "_" + std::to_string(entry_))) {
      Add("text", group + "_" + std::to_string(entry_++));
      height_ += 12;
    }
    if (platform.strings["credits_subtitle_" + group + "_" + std::to_string(entry_)].starts_with(
            "credits_")) {
      ++group_;
      entry_ = 1;
    }
    scene[page_].pos_y = -height_ / 2;
    scene.Animate(page_, &Properties::alp, {{1.5, Ease::linear, 1}, {page_time, Ease::linear, 1}},
                  [this] { ShowPage(); });
  }

  int group_ = 1, entry_ = 1;  // that come next
  std::string page_;
  double height_ = 0;  // of its lines so far
};

const Registered<rm_credits> registered("rm_credits");
