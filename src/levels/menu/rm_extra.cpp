// The extras: pictures and music of the game, and what waits for those who have solved the story.
#include <sstream>

#include "interface/interface.h"
#include "interface/windows.h"
#include "levels/menu/room_button.h"
#include "platform/files.h"
#include "platform/sound_files.h"
#include "rules/levels.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "shared/place.h"
#include "shared/profile.h"

namespace {

// The order counts: the position plus 1 is the number in the button, icon and title names, and the
// first track also serves as the theme behind the pictures.
constexpr const char* tracks[] = {"audio/aud_main_theme_mus", "audio/mus_env/aud_track2_mus_env",
                                  "audio/mus_env/aud_track3_mus_env", "audio/mus_env/aud_track4_mus_env"};

// What stands there, and the room that it leads to; "": the bonus chapter.
constexpr std::pair<const char*, const char*> shelves[] = {
    {"achievements", "rm_achievements"},    {"collectibles", "rm_collectibles"},
    {"collectibles_2", "rm_collectibles2"}, {"bonus_chapter", ""},
    {"mysteryroom", "rm_mysteryroom"},      {"expedition", "rm_expedition"}};

}  // namespace

class rm_extra : public Place {
 public:
  using Place::Place;

  void Init() override {
    std::istringstream lines(TextOf("assets/levels/menu/rm_extra/layers/wallpapers.txt"));
    for (std::string line; std::getline(lines, line);)
      if (!line.starts_with("#")) pictures_.push_back("assets/" + line);

    for (const bool is_music : {false, true}) {
      const std::string button = is_music ? "music" : "wallpapers";
      Add(button, [this, is_music] { ShowScreen(is_music); });
      Handler& press = scene["btn_extra_" + button].event_mdown;
      // Wraps the handler that Add has just set, so that a press for the screen already shown does
      // nothing. The old handler is copied into change before press is overwritten; calling press
      // itself from inside would not end.
      press = [this, is_music, change = press](const Event& event) {
        if (is_music != is_music_) change(event);
      };
    }
    Add("change_lft", [this] { Turn(-1); });
    Add("change_rgt", [this] { Turn(1); });
    for (int track = 0; track < int(std::size(tracks)); ++track) {
      const std::string button = "btn_extra_music_" + std::to_string(track + 1);
      Get<Interface>().MakeButton({button, [=, this] {
                                     platform.input().SwitchesByPress(button);
                                     // A press on the track that is playing stops it; on another
                                     // one it switches over.
                                     Play(playing_ == track ? -1 : track);
                                   }});
    }
    Add("save", [this] {
      // Which of the two is kept depends on the screen shown, and is looked up again when the
      // question calls back.
      Get<Windows>().Ask(is_music_ ? "savemusic" : "savewallpaper",
                         [this] { is_music_ ? KeepTrack() : KeepPicture(); });
    });
    // Does the same as saving a picture; just the question differs.
    Add("set", [this] { Get<Windows>().Ask("setwallpaper", [this] { KeepPicture(); }); });
    for (const auto& [thing, room] : shelves)
      Add(thing, [this, thing, room] {
        // Locked shelves still take the press, to tell the reason. After that an empty room name
        // means the bonus chapter, which is started as a mode of the game and not entered as a
        // room.
        if (const std::string reason = WhyLocked(thing); !reason.empty()) return Get<Windows>().Tell(reason);
        if (*room) return Enter(room);
        platform.phone.Analytics("PlayPG", {{"paidgame_type", "bg"}, {"paidgame_id", ""}});
        Get<Levels>().PlayInMode("ext");
      });
    Add("mainmenu", [this] { Enter("rm_menu"); });
  }

  void PreOpen() override {
    Get<Audio>().EnvPlay({"audio/aud_extra_env"}, 1);
    // Shows the screen that is_music_ stands for, at first the pictures. For music this starts the
    // chosen track again, which Close had silenced.
    ShowScreen(is_music_);
    for (const auto& [thing, room] : shelves) {
      // Asked at every opening, because the unlocking flags of the profile can change between
      // visits.
      const bool is_locked = !WhyLocked(thing).empty();
      scene[std::string("btn_extra_") + thing].alp = is_locked ? 0.4 : 1;
      scene[std::string("spr_extra_") + thing + "_lock"].alp = is_locked ? 1 : 0;
    }
  }

  void Close() override {
    // Ends a track of the music screen but leaves track_ as it is, so the choice is kept. The
    // theme behind the pictures is not recorded in playing_ and is not stopped by this call.
    Play(-1);
    Get<Audio>().StopAllEnv();
  }

  bool GoBack() override {
    Enter("rm_menu");
    return true;
  }

 private:
  void Add(const std::string& button, Action press) {
    MakeRoomButton(hub, "btn_extra_" + button, std::move(press), "spr_extra_" + button + "_focus");
  }

  // The message that says why; "" when it is open.
  std::string WhyLocked(const std::string& thing) const {
    // The edition comes first: without the collector's flag every shelf is locked with this one
    // reason, whatever the profile says. With it, the bonus chapter waits for bonusunlock, the two
    // replay rooms wait for secretunlock, and the rest is open.
    if (!platform.config.Flag("edition.collector")) return "forcollectors";
    if (thing == "bonus_chapter" && !zt_global.bonusunlock) return "unlockextra";
    const bool is_replay = thing == "mysteryroom" || thing == "expedition";
    return is_replay && !zt_global.secretunlock ? "unlocksecret" : "";
  }

  void Enter(const std::string& room) {
    // A shelf may name a room that is not registered; then the player gets a message instead of a
    // journey.
    if (hub.Find<Place>(room))
      Get<Travel>().GotoRoom(room);
    else
      Get<Windows>().Tell("still_to_come");
  }

  // Pictures, or music.
  void ShowScreen(bool is_music) {
    // Set before Play is called, since Play ends in ShowNumber, which chooses by it between tracks
    // and pictures.
    is_music_ = is_music;
    Object& list = scene["obj_extra_music_list"];
    list.alp = is_music ? 1 : 0;
    list.input = is_music;
    for (const char* object : {"spr_extra_window_picture", "btn_extra_set"})
      scene[object].SetThere(!is_music);
    Play(is_music ? track_ : -1);
    // Has to follow Play(-1): if the first track was playing, that call stops the very sound that
    // begins here.
    if (!is_music) Get<Audio>().PlayAudio("mus", tracks[0], true);  // the menu's theme
  }

  void Turn(int by) {
    // A reference, so the same sum moves either the track or the picture.
    int& shown = is_music_ ? track_ : picture_;
    const int count = is_music_ ? int(std::size(tracks)) : int(pictures_.size());
    // Adding count lets the step back from the first go to the last: with 4 tracks, (0 - 1 + 4) %
    // 4 = 3.
    shown = (shown + by + count) % count;
    if (is_music_) return Play(track_);
    // picture_ has changed already, but the new picture and its number are set when the old one
    // has faded out.
    scene.Animate("spr_extra_window_picture", &Properties::alp, {{0.4, Ease::linear, 0}}, [this] {
      ShowNumber();
      scene.Animate("spr_extra_window_picture", &Properties::alp, {{0.4, Ease::linear, 1}});
    });
  }

  // The wallpaper of a desk is chosen there; the game can only lay it ready.
  void KeepPicture() {
    // Titles count from 1: picture_ 0 has the text "str_extra_picture_1".
    const std::string title = platform.strings["str_extra_picture_" + std::to_string(picture_ + 1)];
    const std::string folder = platform.config["pictures"];
    const bool is_kept = KeepCopy(PictureFile(pictures_[size_t(picture_)]), folder, title);
    Get<Windows>().Tell(is_kept ? "picturekept " + folder : "nopicture");
  }

  void KeepTrack() {
    const std::string title = platform.strings["str_extra_music_" + std::to_string(track_ + 1)];
    const std::string folder = platform.config["music"];
    // The tracks are listed without "assets/", while the entries of pictures_ had it added in
    // Init.
    const bool is_kept = KeepCopy(SoundFile(std::string("assets/") + tracks[track_]), folder, title);
    Get<Windows>().Tell(is_kept ? "musickept " + folder : "nomusic");
  }

  void ShowNumber() {
    if (!pictures_.empty()) scene["spr_extra_window_picture"].res = pictures_[size_t(picture_)];
    Object& number = scene["txt_extra_play"];
    number.param = {std::to_string((is_music_ ? track_ : picture_) + 1),
                    std::to_string(is_music_ ? std::size(tracks) : pictures_.size())};
  }

  // -1: silence.
  void Play(int track) {
    // playing_ still names the old track here, so it must be stopped before the new value is
    // stored.
    if (playing_ >= 0) Get<Audio>().StopAudio("mus", tracks[playing_], 0.2);
    playing_ = track;
    if (track >= 0) {
      // Silence leaves track_ alone: the light, the number and the save button go on referring to
      // the last track chosen.
      track_ = track;
      Get<Audio>().PlayAudio("mus", tracks[track], true);
    }
    // Goes through all tracks, so that the one playing shows its stop sign and the others their
    // play sign, whatever was shown before.
    for (int i = 0; i < int(std::size(tracks)); ++i) {
      scene["spr_extra_stop_" + std::to_string(i + 1)].alp = i == playing_ ? 1 : 0;
      scene["spr_extra_play_" + std::to_string(i + 1)].alp = i == playing_ ? 0 : 1;
    }
    Object& light = scene["spr_extra_music_choise_light"];
    light.alp = playing_ >= 0 ? 1 : 0;
    light.pos_y = scene["btn_extra_music_" + std::to_string(track_ + 1)].pos_y;
    ShowNumber();
  }

  std::vector<std::string> pictures_;
  bool is_music_ = false;
  // Positions from 0, kept apart, so that changing the screen loses neither.
  int picture_ = 0, track_ = 0;
  // The track that sounds from the list, or -1. It differs from track_ while there is silence.
  int playing_ = -1;
};

template struct Registered<rm_extra, "rm_extra">;
