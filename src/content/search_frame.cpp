/*
 * Surrounds one search with what comes before and after it. The host in the record decides whether
 * the search is a scene of its own or lies in a place, and much here asks for that first, since
 * only a scene has a way back and music. Make readies the win, the hidden prize and the way back.
 * Win runs the steps of the win and shows the prize if there is one, and End then reports the win
 * and leaves the scene.
 */
#include "content/search_frame.h"

#include "content/check.h"
#include "interface/int_dialog_ho.h"
#include "interface/int_lock.h"
#include "interface/widgets.h"
#include "rules/replays.h"
#include "rules/travel.h"
#include "shared/audio.h"
#include "shared/names.h"

namespace {

constexpr char search_music[] = "audio/aud_ho_mus";

}  // namespace

SearchFrame::SearchFrame(StoryPlace& place, const SearchRecord& record)
    : place_(place), record_(record), own_(place.Where(record.zone)), is_scene_(!record.host.IsEmpty()) {}

void SearchFrame::Make() {
  place_.props.NeedSteps(record_.win);
  if (!record_.new_task.IsEmpty()) place_.props.NeedSteps({Task(record_.new_task)}, "win_" + own_);
  if (!record_.prize.IsEmpty()) {
    place_.props.Need(Kind::sprite, Prize(), "card", "inv_" + record_.prize);
    // The prize is there from the start, but can be neither seen nor pressed until the win shows
    // it.
    place_.scene[Prize()].alp = 0;
    place_.scene[Prize()].input = false;
  }
  if (!is_scene_) return;
  place_.enlarged = record_.enlarged;
  place_.Get<Check>().Leads({place_.name, ExitRoom()});
  const std::string back = GateTo(place_.name, ExitRoom());
  if (!place_.scene.Exists(back)) return;
  place_.way_back = back;
  Object& plate = place_.scene[back];
  plate.pos_y = AboveFoot(plate.pos_y, place_.platform.config);
  plate.takes_nothing = true;  // one press leaves, whatever is in the hand
  place_.props.Press(back, CURSOR_DOWN, [this] { place_.Get<Travel>().GotoRoom(ExitRoom()); }, ExitRoom());
}

Hint SearchFrame::Way() const {
  if (!is_scene_) return {.type = "win"};
  return {.type = "win", .room = ExitRoom(), .zz = place_.name, .zz_gate = GateTo(ExitRoom(), place_.name)};
}

Change SearchFrame::GivePrize() const { return GiveFrom(Prize(), record_.prize, record_.piece_of); }

void SearchFrame::Begin() {
  if (!is_scene_) return;
  place_.Get<Audio>().PlayMusEnv(search_music, true);
  place_.Get<Audio>().EnvPlay({"aud_" + record_.host + "_env"}, 1);
}

void SearchFrame::Leave() {
  if (is_scene_) place_.Get<Audio>().LeaveMusEnv(search_music);
}

void SearchFrame::Win() {
  // Asked once and captured, so that the callback decides as this line did. A replay runs no steps
  // and gives no prize, but still reaches End.
  const bool is_replayed = place_.Get<Replays>().IsOn();
  const Steps plays = is_replayed ? Steps() : record_.win;
  // The callback owns the hold on the lock, which therefore lasts for as long as the callback is
  // kept.
  place_.playback.Run(plays, [this, is_replayed, held = place_.Get<int_lock>().Hold()] {
    if (record_.prize.IsEmpty() || is_replayed) return End();
    if (record_.counted) place_.Get<Audio>().PlayAudio("sfx", "aud_win_miniho");
    place_.Get<int_dialog_ho>().ShowPrize(Prize(), [this] { End(); });
  });
  Leave();  // unless the win has music of its own
}

void SearchFrame::End() {
  Steps then;
  if (is_scene_) then.push_back(Go(ExitRoom()));
  place_.playback.Happened("win_" + own_, then);
}
