// A magic lantern shows the scenes and the minigames of all chapters, and each can be played again.
#include <algorithm>

#include "levels/menu/chapter_places.h"
#include "levels/menu/replay_room.h"
#include "rules/levels.h"
#include "rules/replays.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "shared/place.h"
#include "shared/profile.h"

namespace {

constexpr char slides[] = "assets/levels/menu/rm_mysteryroom/layers/screens";
constexpr char screen[] = "spr_mysteryroom_screen";
// The name that the clone gets in Change; it has to end in the suffix given to Clone there.
const std::string last_slide = std::string(screen) + "_anm";

}  // namespace

class rm_mysteryroom : public ReplayRoom {
 public:
  using ReplayRoom::ReplayRoom;

  void Init() override {
    for (const std::string kind : {"mg", "ho"}) {
      places_[kind] = PlacesOfChapters(hub, kind);
      Add(kind, [this, kind] {
        // A press on the kind that is already shown is passed over, or the slide would fade into
        // itself. Capturing by reference is enough here, as Change calls the function before it
        // returns.
        if (kind != zt_global.replayed.kind) Change([&] { zt_global.replayed.kind = kind; });
      });
    }
    Add("arrow_left", [this] { Turn(-1); });
    Add("arrow_right", [this] { Turn(1); });
    Add("play", [this] { Play(); });
    Add("menu", [this] { Get<Travel>().GotoRoom("rm_extra"); });
    MakeRoomButton(hub, screen, [this] { Play(); }, "spr_mysteryroom_button_play_focus");
  }

  void PreOpen() override {
    if (Get<Replays>().Settle()) SealIt();
    // The kind comes from the profile and may be empty or unknown. It must be put right before
    // Show, because Places looks it up with at(), which throws for a key that isn't there.
    if (!places_.contains(zt_global.replayed.kind)) zt_global.replayed.kind = "mg";
    Show();
  }

  void Open() override {
    Get<Audio>().StopAllMus();
    Get<Audio>().EnvPlay({"audio/aud_mysteryroom_env"}, 1);
  }

 private:
  const std::vector<ChapterPlace>& Places() const { return places_.at(zt_global.replayed.kind); }
  // Counted from 0. A kind that was never turned starts at 0, and a kept number beyond the end of
  // the list is drawn back to the last place.
  int Number() const {
    const auto& number = zt_global.replayed.number;
    const auto shown = number.find(zt_global.replayed.kind);
    return shown == number.end() ? 0 : std::clamp(shown->second, 0, int(Places().size()) - 1);
  }
  // Counts on each kind having at least one place, as Turn does when it divides by their count.
  const ChapterPlace& Shown() const { return Places()[size_t(Number())]; }

  void Turn(int by) {
    const int count = int(Places().size());
    // Adding `count` keeps the sum from going below zero, so the lantern goes round both ways:
    // with 12 places, 0 and -1 give 11, while 11 and 1 give 0.
    Change([&] { zt_global.replayed.number[zt_global.replayed.kind] = (Number() + by + count) % count; });
  }

  // One slide fades into the next.
  void Change(const std::function<void()>& change) {
    // A quick second press can come while the last slide is still fading; it is removed first, so
    // that its name is free for the new clone.
    scene.Delete(last_slide);
    // Cloned before `change` runs, so that the copy keeps the old picture while Show puts the new
    // one on the screen itself.
    scene.Clone(screen, "_anm", "rm_mysteryroom");
    // The copy takes no input, or it would keep presses from the screen, which is a button too.
    scene[last_slide].input = false;
    change();
    Show();
    scene.Animate(last_slide, &Properties::alp, {{0.3, Ease::smooth, 0}},
                  [this] { scene.Delete(last_slide); });
  }

  void Show() {
    const ChapterPlace& shown = Shown();
    scene[screen].res = std::string(slides) + "/" + shown.name;
    scene["txt_mysteryroom_count"].param = {std::to_string(Number() + 1), std::to_string(Places().size())};
    scene["txt_mysteryroom_name"].text = shown.name;
    scene["spr_mysteryroom_won"].visible = zt_global.replayed.won.contains(shown.name);
    // The plate of the chosen kind is fully opaque, the others are dimmed.
    for (const auto& [kind, places] : places_)
      scene["spr_mysteryroom_plate_" + kind].alp = kind == zt_global.replayed.kind ? 1 : 0.55;
  }

  // It was won just now.
  void SealIt() {
    // Scale 0 keeps the seal out of sight at first; then it springs up to twice its size and comes
    // down to its own, like a stamp.
    scene.Animate("spr_mysteryroom_won", scale_xy,
                  {{0, Ease::linear, 0, 0},
                   {0.4, Ease::linear, 0, 0},
                   {0.45, Ease::linear, 2, 2},
                   {0.7, Ease::accelerate, 1, 1}});
    Get<Audio>().PlayAudio("sfx", "audio/aud_ho_win");
  }

  // Reached from the button and from the screen itself. MayEnter is asked first, so a place that
  // is refused is neither counted in the analytics nor switched to.
  void Play() {
    const ChapterPlace& shown = Shown();
    // It is paid where that is seen, in the scene.
    if (!Get<Travel>().MayEnter(shown.name, zt_global.progress["scr"])) return;
    platform.phone.Analytics("PlayPG",
                             {{"paidgame_type", zt_global.replayed.kind}, {"paidgame_id", shown.name}});
    Get<Levels>().LevelSwitch(shown.chapter, shown.name);
  }

  // Filled in Init and left as it is afterwards, so the references handed out by Places and Shown
  // stay valid.
  std::map<std::string, std::vector<ChapterPlace>> places_;  // by kind
};

template struct Registered<rm_mysteryroom, "rm_mysteryroom">;
