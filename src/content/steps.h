// Steps happen once, live, one after the other; each waits for its end. A saved game is rebuilt without them:
// what they change is changed there as well.
#pragma once

#include "content/changes.h"

class StoryPlace;

struct Step {
  using Run = std::function<void(StoryPlace&, Action next)>;

  Step(Run run, std::string names = "") : run(std::move(run)), names(std::move(names)) {}
  Step(const Change& change);
  bool IsClip() const { return names.starts_with("anm_") || names.starts_with("vid_"); }

  Run run;
  std::string names;  // a clip, a text, a room or an event
  Changes changes = {};
  std::vector<Step> inside = {};         // that it runs itself
  std::optional<std::string> task = {};  // that the heroine has from then on; "": none
  // Makes and checks what the step needs beyond its names and changes, when its place is built.
  std::function<void(StoryPlace&)> prepare = {};
};
using Steps = std::vector<Step>;
// A step that is over at once.
Step Now(std::function<void(StoryPlace&)> act, std::string names = "");
Changes ChangesOf(const Steps& steps);

Step Play(Name clip, Name sound = "");       // gone afterwards, unless Ended
Step PlayToEnd(Name clip, Name sound = "");  // stays on its last picture; for good, unless in a `then`
Step Wait(double seconds);                   // the player, too
// A thing goes its way: to where each object stands, or stays there, and turns so far from how it stood.
struct Pose {
  Name at;
  double ang = 0, seconds = 0.3;
};
Step Move(Name thing, const std::vector<Pose>& way, Name sound = "");
// The tool goes to a screw, turns it, swinging so far, and the screw is out.
Step TurnOut(Name tool, Name screw, Name sound, double swing, double seconds = 0.8);
Step Slowly(const Changes& changes, double seconds = 0.25);  // things come and go
// A remark with variants, "bbt_crate_1" and so on, shows them in turn or by chance.
Step Remark(Name id, int variants = 1, bool by_chance = false);
Step Noise(Name sound);
Step Voice(Name sound);                          // the story waits until he has spoken, or for a press
Step Music(Name track = "", bool loop = false);  // once, then the rotation goes on
Step Take(Name item);                            // unless it is taken already
Step Task(Name id);                              // a new one: its card comes when the steps are over
Step KeepTask(Name id);                          // from the chapter before, without a card
// A card says that the task is done. Then she has the next one, or none.
Step TaskDone(Name id, Name next = "");
Step CloseZone();
// The cross of a zone does nothing, or again what it is for. The other ways out stay open.
Step BlockClose(bool is_blocked = true);
Step Go(const std::string& room);         // the open zones close first
Step NextChapter(Name level, Name room);  // begins there
Step EndStory();                          // and on to the credits
// On phones the shop would like to hear how the game is liked, and to show what else it has.
Step AskForReview();
Step OfferOtherGames();

// Steps that run next to those that follow, from now on or later.
Step At(double seconds, const Steps& steps);
Step Beside(const Steps& steps);
