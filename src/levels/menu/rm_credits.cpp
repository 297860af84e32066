// Who and what has made the game: page after page, until the texts end or the player has seen enough.
#include "levels/menu/bonus_room.h"
#include "levels/menu/room_button.h"
#include "rules/travel.h"

namespace {

constexpr double page_height = 300, page_time = 5;
constexpr double page_goes = 0.9, page_is_there = 1.5;  // each waits until the one before has gone
constexpr char quit[] = "obj_credits_btn_quit";
constexpr int group_before_maker = 4;

}  // namespace

class rm_credits : public BonusRoom {
 public:
  explicit rm_credits(Hub& hub) : BonusRoom(hub, "", "audio/mus_env/aud_track3_mus_env") {}

  void Init() override {
    MakeRoomButton(hub, quit, [this] { Leave(); });
    scene["spr_credits_collectorsedition"].visible = platform.config.Flag("edition.collector");
  }

  void PreOpen() override {
    group_ = entry_ = 1;
    is_maker_next_ = false;
    BonusRoom::PreOpen();
    ShowPage();
    scene[quit].input = false;
    scene.Animate(quit, &Properties::alp, {{0, Ease::linear, 0}, {4, Ease::linear, 0}, {5, Ease::linear, 1}},
                  [this] { scene[quit].input = true; });
  }

  void Close() override {
    for (const std::string& page : scene.Children("obj_credits_middle")) scene.Delete(page);
    BonusRoom::Close();
  }

 private:
  void Leave() override {
    scene.StopAnimation(name, &Properties::alp);  // it may be fading already
    if (!Get<Travel>().Return()) Get<Travel>().GotoRoom("rm_menu");
  }

  // Adds a line below what the page has, if there is such a text. Answers whether there is.
  bool Add(const std::string& pattern, const std::string& number) {
    const std::string id = "credits_" + pattern + "_" + number;
    if (!platform.strings.Has(id)) return false;
    const std::string line = "txt_credits_" + pattern;
    scene.Clone(line, "_" + number, page_);
    Object& text = scene[line + "_" + number];
    text.text = id;
    text.pos_y = height_;
    height_ += scene.DrawSize(text.name).h;
    return true;
  }

  // If there is one, and it fits. What is too long for any page has one of its own.
  bool AddEntry(const std::string& number, bool is_first) {
    const double before = height_;
    if (!Add("subtitle", number)) return false;
    Add("text", number);
    if (height_ > page_height && !is_first) {
      for (const char* line : {"txt_credits_subtitle_", "txt_credits_text_"}) scene.Delete(line + number);
      height_ = before;
      return false;
    }
    height_ += 12;
    return true;
  }

  void BeginPage(const std::string& page) {
    for (const std::string& last : scene.Children("obj_credits_middle"))
      scene.Animate(last, &Properties::alp, {{page_goes, Ease::linear, 0}},
                    [this, last] { scene.Delete(last); });
    page_ = "obj_credits_page_" + page;
    scene.Create(Kind::plain, page_).alp = 0;
    scene.Attach(page_, "obj_credits_middle");
  }

  void EndPage() {
    scene.Animate(
        page_, &Properties::alp,
        {{page_goes, Ease::linear, 0}, {page_is_there, Ease::linear, 1}, {page_time, Ease::linear, 1}},
        [this] { is_maker_next_ ? ShowMaker() : ShowPage(); });
  }

  void ShowPage() {
    const std::string group = std::to_string(group_);
    BeginPage(group + "_" + std::to_string(entry_));
    height_ = 0;
    if (entry_ == 1 && !Add("title", group))
      return scene.Animate(name, &Properties::alp, {{2, Ease::linear, 0}}, [this] { Leave(); });
    const int first = entry_;
    while (AddEntry(group + "_" + std::to_string(entry_), entry_ == first)) ++entry_;
    if (!platform.strings.Has("credits_subtitle_" + group + "_" + std::to_string(entry_))) {
      is_maker_next_ = group_ == group_before_maker;
      ++group_;
      entry_ = 1;
    }
    scene[page_].pos_y = -height_ / 2;
    EndPage();
  }

  void ShowMaker() {
    is_maker_next_ = false;
    BeginPage("maker");
    scene.Clone("spr_credits_logo_bw", "_shown", page_);
    EndPage();
  }

  int group_ = 1, entry_ = 1;  // that come next
  bool is_maker_next_ = false;
  std::string page_;
  double height_ = 0;  // of its lines so far
};

template struct Registered<rm_credits, "rm_credits">;
