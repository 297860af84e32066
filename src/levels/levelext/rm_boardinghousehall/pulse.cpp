/*
 * Lets the player carry a tool over the guest's body and press it on one point after another.
 * FollowPointer takes up the tool that the board calls for, PutDown lets it go, and held_ tells
 * the two which one is out. A press is noted in is_pressed_, and its end goes through Release to
 * Touch, which compares the tool's mark with the point. A hit moves the board on, and Show then
 * draws everything anew from it.
 */
#include "levels/levelext/rm_boardinghousehall/pulse.h"

#include "interface/int_blackbartext.h"
#include "interface/timing.h"
#include "rules/hints.h"
#include "rules/progress.h"
#include "rules/remarks.h"

namespace {

constexpr char area[] = "obj_pulse_mmg";

std::string Tool(int tool) { return tool == 1 ? "spr_corpse_stethoscope" : "obj_corpse_hand"; }
std::string Points(int tool) { return "obj_mmgpulse_level" + std::to_string(tool); }
std::string PointOf(int tool, int point) {
  return "spr_mmgpulse_level" + std::to_string(tool) + "_obj" + std::to_string(point);
}
// On the tool: which point it is for.
std::string Mark(int tool, int point) {
  return "spr_mmgpulse_level" + std::to_string(tool) + "_task" + std::to_string(point);
}

template <class Do>
void ForAll(Do act) {
  for (int tool = 1; tool <= PulseBoard::tools; ++tool)
    for (int point = 1; point <= PulseBoard::points; ++point) act(tool, point);
}

}  // namespace

void Pulse::Init() {
  std::vector<std::string> touched = {area};
  for (int tool = 1; tool <= PulseBoard::tools; ++tool) {
    Need(Tool(tool));
    Need(Points(tool));
    // A press lets go of what follows the pointer, too.
    scene[Tool(tool)].event_drop = [this, tool] {
      Release();
      // Release may have changed the tool or put it down, so the drag is taken up again only if
      // this one is still held.
      if (held_ == Tool(tool)) platform.input().StartDrag(held_);
    };
  }
  ForAll([&](int tool, int point) {
    Need(Mark(tool, point));
    scene.Attach(Mark(tool, point), Tool(tool));
    touched.push_back(PointOf(tool, point));
  });
  for (const std::string& under : touched) {
    Need(under);
    scene[under].event_menter = scene[under].event_mleave = [this] { FollowPointer(); };
    scene[under].event_mdown = [this] { is_pressed_ = true; };
    scene[under].event_mup = [this] { Release(); };
  }
}

void Pulse::Show() {
  const bool is_played = Get<Progress>().IsParentEventsDone(Event()) && !board_.IsSolved();
  for (int tool = 1; tool <= PulseBoard::tools; ++tool) {
    const bool is_at_hand = is_played && tool == board_.Tool();
    Fade(Points(tool), is_at_hand ? 1 : 0, 0.3);
    scene[Points(tool)].input = is_at_hand;
  }
  ForAll([this](int tool, int point) {
    const bool is_left = !board_.IsDone(tool, point);
    scene[PointOf(tool, point)].alp = is_left;
    scene[PointOf(tool, point)].input = is_left;
    // Once solved, the board stands at point 4 of tool 2, which no mark matches, so all of them
    // vanish.
    scene[Mark(tool, point)].alp = tool == board_.Tool() && point == board_.Point();
  });
  // Only while the game is played: on a solved board the name would be that of a fourth point,
  // which doesn't exist.
  if (is_played) Get<Hints>().hint[Event()].clk_place = PointOf(board_.Tool(), board_.Point());
  // FollowPointer leaves a held tool alone, so without this the first tool would stay in hand when
  // the second's turn comes.
  PutDown();
  FollowPointer();
}

bool Pulse::IsPointedAt() const {
  const std::string reached = platform.input().ReachedAt(platform.input().Position());
  return reached == area || reached.starts_with("spr_mmgpulse_");
}

void Pulse::FollowPointer() {
  if (!IsPointedAt()) return PutDown();
  if (!held_.empty() || board_.IsSolved()) return;
  // Looks again after a short delay, until the item is let go, the pointer leaves or the board is
  // solved.
  if (!platform.input().Dragged().empty())  // an item from the bar: then the hand isn't free
    return Get<Timing>().DelayFunc(0.1, [this] { FollowPointer(); }, "", "tmr_pulse");
  held_ = Tool(board_.Tool());
  scene[held_].alp = 1;
  Get<Cursors>().SetCursor(CURSOR_NULL);
  platform.input().StartDrag(held_);
  // A press that began before the tool was taken up counts as well.
  is_pressed_ = !platform.input().Pressed().empty();
}

void Pulse::PutDown() {
  is_pressed_ = false;
  if (held_.empty()) return;
  // The name is cleared before the drag ends, so a drop handler that runs meanwhile finds no tool
  // held and doesn't start the drag again.
  scene[std::exchange(held_, "")].alp = 0;
  platform.input().EndDrag();
  Get<Cursors>().ShowAgain();
}

// What counts is where a press ends, unless the player has left meanwhile.
void Pulse::Release() {
  // The flag is cleared as it is read, so a press counts once even if both the drop and the
  // button's release arrive here.
  if (std::exchange(is_pressed_, false) && platform.input().IsOpen(scene[area])) Touch();
}

void Pulse::Touch() {
  const int tool = board_.Tool(), point = board_.Point();
  // A miss leaves the board as it is, and the same point is still wanted.
  if (!scene.Overlap(Mark(tool, point), PointOf(tool, point)))
    return Get<Remarks>().ShowBbt("bbt_mmgpulse_missclick");
  Get<int_blackbartext>().BBTHide();  // that of the last miss
  Sound("aud_pop_it");
  platform.input().ChangesByPress(area);
  board_.Touch();
  Show();
  Moved();
}
