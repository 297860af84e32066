// The collection: three things from each chapter in a lit case. A press shows one large.
#include "interface/interface.h"
#include "levels/menu/bonus_room.h"
#include "rules/collection.h"
#include "shared/audio.h"

namespace {

constexpr char large[] = "obj_collectibles_screen";

std::string Thing(const std::string& id) { return "spr_collectibles_collect_" + id; }
std::string Niche(const std::string& id) { return "obj_collectibles_collect_" + id; }

}  // namespace

class rm_collectibles : public BonusRoom {
 public:
  explicit rm_collectibles(Hub& hub) : BonusRoom(hub, "audio/aud_collectibles_env", "audio/aud_ho_mus") {}

  void Init() override {
    MakeExit("exit");
    for (const std::string& id : Collection::ThingIds()) {
      // IsFound is asked when the explanation is needed, not here in Init. Things not yet found
      // share one text for each first character of their ids: an id "2b" would give
      // "str_collectibles_hidden_2".
      Explain(Niche(id), [this, id] {
        return std::vector{IsFound(id) ? "str_collectibles_name_" + id
                                       : "str_collectibles_hidden_" + id.substr(0, 1)};
      });
      scene[Niche(id)].event_mdown = [this, id] {
        if (IsFound(id)) ShowLarge(id);
      };
    }
    // Reads shown_ at the time of the question, so one explanation serves whatever is large just
    // then.
    Explain("spr_collectibles_collect_big",
            [this] { return std::vector{"str_collectibles_name_" + shown_}; });
    Get<Interface>().MakeWayOut("spr_collectibles_black_back", [this] { PutBack(); });
  }

  void PreOpen() override {
    BonusRoom::PreOpen();
    // Set at each opening, since more may have been found since the last one.
    for (const std::string& id : Collection::ThingIds()) scene[Thing(id)].visible = IsFound(id);
  }

  void Close() override {
    BonusRoom::Close();
    // The room must not open again with a thing still large and its niche empty.
    PutBack();
  }

  // The first step back puts a large thing away. The base class gets its turn when there was none.
  bool GoBack() override { return PutBack() || BonusRoom::GoBack(); }

 private:
  bool IsFound(const std::string& id) const { return Get<Collection>().Has(Collection::ThingEvent(id)); }

  void ShowLarge(const std::string& id) {
    // Comes before Fade, which takes from shown_ the thing that leaves its niche.
    shown_ = id;
    scene["txt_collectibles_screen_title"].text = "str_collectibles_name_" + id;
    scene["txt_collectibles_screen_desc"].text = "str_collectibles_descr_" + id;
    scene["spr_collectibles_collect_big"].res = "assets/levels/menu/rm_collectibles/large_" + id;
    const GridRule height{.border = 40, .min = 100};
    // The frame follows the height of the description, so the text has to be set before it is
    // measured.
    Get<Interface>().FrameGridSet(
        "collectibles_screen_back",
        {480, height.SizeFor(scene.DrawSize("txt_collectibles_screen_desc").h), 20, 20, 2, 2});
    Get<Audio>().PlayAudio("sfx", "audio/aud_zoom_in_zz");
    Fade(true);
  }

  // Answers whether something was large. GoBack relies on that, and without it Close makes no
  // sound.
  bool PutBack() {
    if (shown_.empty()) return false;
    Get<Audio>().PlayAudio("sfx", "audio/aud_zoom_out_zz");
    Fade(false);
    // Cleared after Fade, which still needs the id to bring the thing back to its niche.
    shown_.clear();
    return true;
  }

  // From its niche to the front, and back.
  void Fade(bool to_front) {
    // Input changes at once, without waiting for the fade to end.
    scene[large].input = to_front;
    scene.Animate(large, &Properties::alp, {{fade_time, Ease::linear, to_front ? 1.0 : 0.0}});
    scene.Animate(Thing(shown_), &Properties::alp, {{fade_time, Ease::linear, to_front ? 0.0 : 1.0}});
  }

  // The id of the thing shown large; empty when there is none.
  std::string shown_;
};

template struct Registered<rm_collectibles, "rm_collectibles">;
