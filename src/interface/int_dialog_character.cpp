/*
 * Stages a talk between drawn people: who stands where, who is lit, what is written and how heads
 * and lips move. DialogCharacterShow comes first, because it fills people_, she_ and behind_, on
 * which the rest builds. ChangePhrase then brings each phrase, and SetChoices follows it, since
 * its wait counts on reading_time_. A person can have several drawings, one for each pose, which
 * WhoIs ties together and TakePose exchanges. Closed clears away things and choices before it
 * tells the caller.
 */
#include "interface/int_dialog_character.h"

#include <algorithm>
#include <functional>

#include "interface/mouth.h"
#include "shared/audio.h"
#include "shared/cast.h"

namespace {

constexpr char look[] = "int_dialog_character_impl", words[] = "obj_int_dialog_character",
               go_on[] = "txt_int_dialog_character_continue",
               choices_name[] = "obj_int_dialog_character_choise", skip[] = "obj_int_dialog_character_skip",
               plate[] = "obj_int_dialog_character_name", hand[] = "spr_int_dialog_character_hand",
               held[] = "spr_int_dialog_character_held", thumb[] = "spr_int_dialog_character_thumb";
constexpr double talk_time = 0.5, hide_time = 0.3, change_time = 0.4;
constexpr double choices_time = 0.5, choices_shown = 512, choices_hidden = 1600;
constexpr size_t most_choices = 3;
constexpr double pose_time = 0.1, speaker_time = 0.3, resting_size = 0.93, above_people = 101, feet = 645;
constexpr double size_behind = 0.84, feet_behind = 632;
// Seconds of each person's drawing: first the gesture with which he speaks, then how he takes what he hears.
constexpr double gesture_end = 3, answer_end = 4.5;
constexpr Colour lit, resting{0.87, 0.87, 0.93};  // who listens stands in cooler light

bool IsHeroine(const std::string& person) { return person.starts_with(heroine); }  // in any pose
std::string Person(const std::string& name) { return "spr_int_dialog_character_" + name; }
// "selvane" and "selvane_asks" are one, in two poses.
std::string WhoIs(const std::string& pose) { return pose.substr(0, pose.find('_')); }

// How he stands until he speaks.
std::string Listening(const std::string& pose, const std::string& heard) {
  // A lasting state goes before all other rules. Otherwise "selvane_asks" listens as "selvane",
  // while the heroine takes the face that belongs to whom she hears, or her plain one.
  for (const char* state : lasting_states)
    if (pose.starts_with(state)) return state;
  if (!IsHeroine(pose)) return WhoIs(pose);
  for (const auto& [speaker, face] : faces_for)
    if (heard.starts_with(speaker)) return face;
  return heroine;
}

// Rows count from 0 and their names from 1: Row("txt", 0) is "txt_int_dialog_character_choise_1".
std::string Row(const char* kind, size_t row) {
  return kind + std::string("_int_dialog_character_choise_") + std::to_string(row + 1);
}

}  // namespace

void int_dialog_character::Init() {
  Get<Interface>().MakeButton({skip, [this] { SkipClick(); }, "spr_int_dialog_character_skip_focus"});
}

void int_dialog_character::WideScreenUpdate() {
  // Keeps its distance from the right edge: 939 at a width of 1024, 1110 at 1366.
  scene[skip].pos_x = 939 + (platform.ApplicationWidth() - 1024) / 2;
}

void int_dialog_character::SkipClick() {
  const Action skip = actions_.skip;  // the next talk may follow at once
  skip();
}

// The heroine stands on the right, also where she only listens, and whom she meets beside her in the order in
// which they speak. Of three, the one in the middle stands behind, at her side, and smaller.
void int_dialog_character::DialogCharacterShow(const std::vector<std::string>& speakers,
                                               const TalkActions& actions) {
  actions_ = actions;
  scene["obj_int_dialog_character_input"].event_mdown = actions.go_on;
  // The people of the last talk are hidden while the list still names them.
  for (const std::string& person : people_) scene[Person(person)].visible = false;
  people_.clear();
  const auto join = [this](const std::string& pose) {
    if (!pose.empty() && std::ranges::find(people_, pose) == people_.end()) people_.push_back(pose);
  };
  for (const std::string& speaker : speakers) {
    // All but the first listen before they speak.
    if (!people_.empty() && std::ranges::find(people_, WhoIs(speaker), WhoIs) == people_.end())
      join(Listening(speaker, speakers.front()));
    join(speaker);
  }
  const auto first = std::ranges::find_if(people_, IsHeroine);
  // The first of her own poses if she speaks; if not, the face with which she hears the first
  // person; with nobody there, none.
  she_ = first != people_.end() ? *first : people_.empty() ? "" : Listening(heroine, people_.front());
  // If another one opens the talk she has her listening face already, and Hear must not turn her
  // again.
  listens_ = !people_.empty() && !IsHeroine(people_.front());
  join(she_);
  // Adds the faces Hear may choose later, so that they are placed and sized with the rest.
  for (const std::string& speaker : speakers)
    if (!speaker.empty() && !IsHeroine(speaker)) join(Listening(she_, speaker));
  // Others come first and she last, which puts her on the right; within each group the order is
  // kept.
  std::ranges::stable_partition(people_, std::not_fn(IsHeroine));

  std::vector<std::string> places;  // one for each, whatever pose he takes
  for (const std::string& pose : people_)
    if (std::ranges::find(places, WhoIs(pose)) == places.end()) places.push_back(WhoIs(pose));
  behind_ = places.size() == 3 ? places[1] : "";
  // Two people stand 365 apart, at 329.5 and 694.5. Three stand about 287 apart, with the middle
  // one at 512.
  const double count = double(places.size()), distance = std::min(365.0, 860 / count);
  for (const std::string& name : people_) {
    const auto at = std::ranges::find(places, WhoIs(name)) - places.begin();
    const double breath = 3.6 + 0.7 * double(at);  // everybody has a rhythm of his own
    Object& person = scene[Person(name)];
    // Of all the poses of one person just the first in the list is seen; the others wait at the
    // same place.
    person.visible = *std::ranges::find(people_, WhoIs(name), WhoIs) == name;
    // A fade that TakePose began in the last talk may still run and would change alp again.
    scene.StopAnimation(Person(name), &Properties::alp);
    person.alp = 1;
    person.pos_x = 512 + distance * (double(at) - (count - 1) / 2);
    person.scale_x = person.scale_y = resting_size * Size(name);
    person.color_r = resting.r;
    person.color_g = resting.g;
    person.color_b = resting.b;
    const double foot = IsBehind(name) ? feet_behind : feet;
    // The last key returns to the first height, so the loop goes round without a jump.
    scene.Animate(
        Person(name), &Properties::pos_y,
        {{0, Ease::linear, foot}, {breath / 2, Ease::smooth, foot + 4}, {breath, Ease::smooth, foot}}, {},
        {.loop = true});
  }
  is_first_phrase_ = true;
  Show();
}

bool int_dialog_character::IsBehind(const std::string& person) const { return WhoIs(person) == behind_; }

double int_dialog_character::Size(const std::string& person) const {
  return IsBehind(person) ? size_behind : 1;
}

// -1 is to the left, 1 to the right. The one in the middle turns left like the heroine.
double int_dialog_character::Towards(const std::string& person) const {
  return IsHeroine(person) || IsBehind(person) ? -1 : 1;
}

// In the place and the light of the one before, who stays whole below it until it covers him: nobody is seen
// through.
void int_dialog_character::TakePose(const std::string& pose) {
  if (IsHeroine(pose)) she_ = pose;
  for (const std::string& other : people_) {
    const Object& last = scene[Person(other)];
    // Only a visible drawing of the same person is replaced, so a pose that already stands there
    // alone stays untouched.
    if (other == pose || WhoIs(other) != WhoIs(pose) || !last.visible) continue;
    Object& now = scene[Person(pose)];
    // A pose that is itself still fading goes on from where it is and doesn't start from nothing.
    const double seen = now.visible ? now.alp : 0;
    now.visible = true;
    // Half a step is enough to cover the old drawing without passing the next of the depths 0, 1
    // and 10 that LetSpeak gives.
    now.pos_z = std::max(now.pos_z, last.pos_z + 0.5);
    now.scale_x = last.scale_x, now.scale_y = last.scale_y;
    now.color_r = last.color_r, now.color_g = last.color_g, now.color_b = last.color_b;
    // The new drawing is whole after 0.1 s; just then the old one starts to fade, and at 0.2 s it
    // is hidden.
    scene.Animate(Person(pose), &Properties::alp,
                  {{0, Ease::linear, seen}, {pose_time, Ease::decelerate, 1}});
    scene.Animate(Person(other), &Properties::alp,
                  {{pose_time, Ease::linear, 1}, {2 * pose_time, Ease::accelerate, 0}},
                  [this, gone = Person(other)] { scene[gone].visible = false; });
  }
}

// When another one begins to speak, the heroine ends her gesture and turns to him. That face stays until she
// speaks again.
void int_dialog_character::Hear(const std::string& speaker) {
  // The exchange notes whether she listens now and answers whether she did before, so she turns
  // only when she goes from speaking to listening. An empty speaker leaves the note as it was.
  if (speaker.empty() || std::exchange(listens_, !IsHeroine(speaker)) || IsHeroine(speaker)) return;
  const std::string face = Listening(she_, speaker);
  Object& drawn = scene[Person(she_)];
  if (!drawn.playing || drawn.frame >= int(gesture_end * frames_per_second)) return TakePose(face);
  // By the time her gesture ends she may speak again or have another pose, and then this turn is
  // out of date.
  drawn.end_trigger = [this, face, before = she_] {
    if (!listens_ || she_ != before) return;
    TakePose(face);
    Gesture(face, false);
  };
}

void int_dialog_character::LetSpeak(const std::string& speaker, const std::string& text, double seconds) {
  // With an empty speaker nobody matches, so everyone goes to rest.
  for (const std::string& person : people_)
    scene[Person(person)].pos_z = IsBehind(person) ? 0 : person == speaker ? 10 : 1;
  // Comes before the animations below, because it copies size and light from the old drawing, and
  // they start from these.
  TakePose(speaker);
  Hear(speaker);
  for (const std::string& person : people_) {
    const bool speaks = person == speaker;
    const double size = (speaks ? 1 : resting_size) * Size(person);
    const Colour& light = speaks ? lit : resting;
    scene.Animate(Person(person), scale_xy, {{speaker_time, Ease::smooth, size, size}});
    scene.Animate(Person(person), color_rgb, {{speaker_time, Ease::linear, light.r, light.g, light.b}});
    // Those who don't speak get no text and no time, which makes them nod once with closed lips.
    Speak(person, speaks ? text : "", speaks ? seconds : 0);
  }
}

void int_dialog_character::ChangePhrase(const std::string& text, const std::string& speaker,
                                        const std::string& item, double spoken) {
  platform.input().ChangesByPress("obj_int_dialog_character_input");
  HideThing();
  HoldOut(item, speaker);
  scene[go_on].visible = true;
  const std::string said = platform.strings[text];
  const double reading = letter_time * double(said.size());
  // Without a recorded length the lips move for as long as the reading takes.
  LetSpeak(speaker, said, spoken > 0 ? spoken : reading);
  // A speaker who holds something out makes no gesture with his drawing.
  for (const std::string& person : people_) Gesture(person, person == speaker && item.empty());
  reading_time_ = std::max(reading, spoken);
  // The first phrase has no old text to fade out; it appears along with the whole panel.
  if (std::exchange(is_first_phrase_, false)) return Write(text, speaker);
  // The time shrinks with what is left to fade: at an alp of 0.5 it takes 0.2 s.
  scene.Animate(words, &Properties::alp, {{scene[words].alp * change_time, Ease::accelerate, 0}},
                [=, this] { Write(text, speaker); });
}

void int_dialog_character::Write(const std::string& text, const std::string& speaker) {
  scene["txt_int_dialog_character"].text = text;
  scene["txt_int_dialog_character_name"].text = speaker.empty() ? "" : "str_dialog_character_" + speaker;
  scene[plate].alp = speaker.empty() ? 0 : 1;
  scene[plate].pos_x = scene[Person(speaker)].pos_x;
  scene.Animate(words, &Properties::alp, {{(1 - scene[words].alp) * change_time, Ease::decelerate, 1}});
}

// Whoever is still in the middle of his gesture ends it first.
void int_dialog_character::Gesture(const std::string& person, bool speaks) {
  if (platform.LivingTime() == 0) return;
  Object& drawn = scene[Person(person)];
  const int answer = int(gesture_end * frames_per_second);
  // A speaker always starts his gesture anew at 0. A listener starts at 3 s, unless he is still in
  // his gesture, which then simply runs on.
  if (speaks || !drawn.playing || drawn.frame >= answer) {
    scene.Play(Person(person));
    drawn.frame = speaks ? 0 : answer;
  }
  // A gesture with a trigger stops at 3 s, so that Hear's turn comes there; a listener's drawing
  // without one runs on to 4.5 s.
  drawn.length = speaks || drawn.end_trigger ? gesture_end : answer_end;
}

// His own hand comes up beside the speaker, towards whom he talks to.
void int_dialog_character::HoldOut(const std::string& item, const std::string& speaker) {
  constexpr double below = 900, up = 500, time = 0.5;
  const double beside = IsHeroine(speaker) ? 162 : 176;  // others have wider faces than hers
  // Without an item the pictures stay as they are, so the hand sinks with what it held.
  if (!item.empty()) {
    const double towards = Towards(speaker);
    scene[hand].pos_x = scene[Person(speaker)].pos_x + beside * towards;
    scene[hand].scale_x = scene[held].scale_x = towards;
    scene[hand].res = "assets/people/" + WhoIs(speaker) + "_hand";
    scene[thumb].res = "assets/people/" + WhoIs(speaker) + "_thumb";
    scene[hand].ang = speaker == who_lies ? 0.6 : 0;
    scene[held].ang = -scene[hand].ang;
    scene[held].title = item;
  }
  scene.Animate(hand, &Properties::pos_y, {{time, Ease::smooth, item.empty() ? below : up}});
}

// --- Questions

void int_dialog_character::SetChoices(const std::vector<Choice>& choices, std::optional<double> wait) {
  are_choices_shown_ = false;
  scene[go_on].text =
      choices.empty() ? "str_int_dialog_character_continue" : "str_int_dialog_character_choise_question";
  // The wait of an earlier question may still run, and its end would open the choices.
  scene.StopAnimation(choices_name, &Properties::pos_x);
  scene[choices_name].visible = scene[choices_name].input = false;
  if (choices.empty()) return;
  for (size_t row = 0; row < most_choices; ++row) {
    const bool is_there = row < choices.size();
    scene[Row("obj", row)].visible = is_there;
    if (!is_there) continue;
    scene[Row("txt", row)].text = choices[row].text;
    const std::string icon = Row("spr", row) + "_picture",
                      picture = "assets/interface/icons/" + choices[row].icon;
    scene[icon].visible = scene[icon + "_focus"].visible = !choices[row].icon.empty();
    scene[icon].res = picture;
    scene[icon + "_focus"].res = picture + "_focus";
    // The action is copied into the button, as the list belongs to the caller.
    Get<Interface>().MakeButton({Row("obj", row), [this, chosen = choices[row].chosen] { Choose(chosen); }});
  }
  constexpr double row_height = 40;
  scene[choices_name].pos_x = choices_hidden;
  // Centres fewer rows in the room of three: one row moves down by 40, two by 20, three not at
  // all.
  scene[choices_name].pos_y = row_height / 2 * double(most_choices - std::min(choices.size(), most_choices));
  // Without a wait the choices stay hidden until ShowChoices is called.
  if (!wait) return;
  const double time_to_read = talk_time + change_time + reading_time_;
  // A move to where they already are serves as a clock, which StopAnimation can end. With 4 s of
  // reading and a wait of 2 it runs for 6.9 s.
  scene.Animate(choices_name, &Properties::pos_x, {{time_to_read + *wait, Ease::linear, choices_hidden}},
                [this] { ShowChoices(); });
}

void int_dialog_character::ShowChoices() {
  // The wait and a call from outside may both come; the second does nothing until SetChoices
  // resets the flag.
  if (std::exchange(are_choices_shown_, true)) return;
  if (!platform.input().IsAnswering()) platform.input().ChangesByItself(choices_name, choices_time);
  HideThing();
  // The answers are the heroine's, so she steps into the light.
  LetSpeak(she_);
  Get<Audio>().PlayAudio("sfx", "audio/aud_answers_open");
  scene[go_on].visible = false;
  scene[choices_name].visible = true;
  scene.Animate(words, &Properties::alp, {{change_time, Ease::accelerate, 0}});
  // They take presses only once they have arrived.
  scene.Animate(choices_name, &Properties::pos_x, {{choices_time, Ease::smooth, choices_shown}},
                [this] { scene[choices_name].input = true; });
}

void int_dialog_character::Choose(const Action& chosen) {
  // Shut at once, so no second answer can be pressed while they slide out; the chosen action
  // follows when they are gone.
  scene[choices_name].input = false;
  Get<Audio>().PlayAudio("sfx", "audio/aud_answers_close");
  scene.Animate(choices_name, &Properties::pos_x, {{choices_time, Ease::smooth, choices_hidden}}, chosen);
}

// --- Something to be seen to

void int_dialog_character::ShowThing(const std::string& thing) {
  // There is room for one thing and one home, so the last one must go back before they are
  // overwritten.
  PutThingBack();
  thing_ = thing;
  thing_home_ = scene.Parent(thing);
  scene.Attach(thing, look);
  scene[thing].pos_z = above_people;
  scene[thing].SetThere(true);
  LetSpeak("");
  scene[go_on].visible = false;
  is_first_phrase_ = false;
  scene.Animate(thing, &Properties::alp, {{0, Ease::linear, 0}, {speaker_time, Ease::linear, 1}});
  scene.Animate(words, &Properties::alp, {{speaker_time, Ease::linear, 0}});
}

void int_dialog_character::HideThing() {
  if (thing_.empty()) return;
  scene[thing_].input = false;
  // If another thing was shown during the fade, ShowThing has put this one back already, and the
  // new one must stay.
  scene.Animate(thing_, &Properties::alp, {{speaker_time, Ease::linear, 0}}, [this, thing = thing_] {
    if (thing == thing_) PutThingBack();
  });
}

void int_dialog_character::PutThingBack() {
  const std::string thing = std::exchange(thing_, "");
  scene[thing].input = false;
  scene[thing].alp = 0;
  scene.Attach(thing, thing_home_);
}

// The speaker leans towards the other and nods along. Others nod once.
void int_dialog_character::Speak(const std::string& person, const std::string& text, double seconds) {
  constexpr double between_nods = 0.72;
  const double lean = -0.035 * Towards(person);
  std::vector<Key> head;
  // For 2 s of speech he nods at 0.54, 1.26 and 1.98 s, each time a little differently, and is
  // upright again at 2.5 s.
  for (double time = 0.54; time < seconds; time += between_nods)
    head.emplace_back(time, Ease::smooth, lean + platform.Random(-20, 20) / 1000.0);
  if (head.empty()) head.emplace_back(0.4, Ease::smooth, lean / 2);
  head.emplace_back(std::max(seconds, head.back().time) + 0.5, Ease::smooth, 0);
  scene.Animate(Person(person), &Properties::ang, head);
  MoveLips(person, text, seconds);
}

// His three open mouths stand side by side. One of them lies before his face, or none.
void int_dialog_character::MoveLips(const std::string& person, const std::string& text, double seconds) {
  const std::string mouths = Person(person) + "_mouth";
  const double wide = scene[mouths].draw_width / 3;
  std::vector<Key> places;
  for (const Spoken& now : MouthThatSays(text, seconds)) {
    // Two keys at the same moment make the strip jump from mouth to mouth; with one it would slide
    // across the face.
    if (!places.empty()) places.emplace_back(now.time, Ease::linear, places.back().values[0]);
    places.emplace_back(now.time, Ease::linear, (2 - int(now.mouth)) * wide);
  }
  scene.Animate(mouths, &Properties::pos_x, places);
}

// --- How it comes and goes. From its first moment until it is gone nothing below takes a press.

void int_dialog_character::ShowAnim(Action end) {
  // The panel blocks what is below at once, but its own buttons wait for Opened.
  scene[name].input = true;
  scene[look].input = false;
  scene[words].alp = 1;
  scene.Animate(name, &Properties::alp, {{0, Ease::linear, 0}, {talk_time, Ease::smooth, 1}}, std::move(end));
}

void int_dialog_character::Opened() { scene[look].input = true; }

void int_dialog_character::HideAnim(Action end) {
  // Whoever presses on doesn't know which phrase is the last.
  platform.input().ChangesByItself("zt_root", hide_time);
  scene[look].input = false;
  scene.Animate(name, &Properties::alp, {{hide_time, Ease::smooth, 0}}, std::move(end));
}

void int_dialog_character::Closed() {
  PutThingBack();
  // Also stops a wait that still runs, so no choices open after the talk.
  SetChoices({});
  // Copied first, because the action may start the next talk, which overwrites actions_.
  const Action gone = actions_.gone;
  gone();
}

template struct Registered<int_dialog_character, "int_dialog_character">;
