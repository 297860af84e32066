#include "interface/int_dialog_character.h"

#include <algorithm>

#include "rules/talks.h"

namespace {

constexpr char look[] = "int_dialog_character_impl", words[] = "obj_int_dialog_character",
               skip[] = "obj_int_dialog_character_skip", plate[] = "obj_int_dialog_character_name";
constexpr char heroine[] = "selvane";
constexpr double show_time = 0.6, hide_time = 0.3, change_time = 0.4;
constexpr double turn_time = 0.3, resting_size = 0.93, resting_light = 0.6;

std::string Person(const std::string& name) { return "spr_int_dialog_character_" + name; }

}  // namespace

void int_dialog_character::Init() {
  Get<interface>().MakeButton({skip, [this] { SkipClick(); }, "spr_int_dialog_character_skip_focus"});
  scene["obj_int_dialog_character_input"].event_mdown = [this] {
    Get<Talks>().DialogCharacterContinueClick();
  };
}

void int_dialog_character::WideScreenUpdate() {
  scene[skip].pos_x = 939 + (platform.ApplicationWidth() - 1024) / 2;
}

void int_dialog_character::SkipClick() { Get<Talks>().DialogCharacterSkipClick(); }

// The heroine stands on the right, and whom she meets beside her in the order in which they speak.
void int_dialog_character::DialogCharacterShow(const std::vector<std::string>& speakers) {
  for (const std::string& person : people_) scene[Person(person)].visible = false;
  people_.clear();
  for (const std::string& speaker : speakers)
    if (!speaker.empty() && std::ranges::find(people_, speaker) == people_.end()) people_.push_back(speaker);
  std::ranges::stable_partition(people_, [](const std::string& person) { return person != heroine; });

  const double count = double(people_.size()), distance = 730 / std::max(2.0, count);
  double x = 512 - distance * (count - 1) / 2;
  double breath = 3.6;  // everybody has a rhythm of his own
  for (const std::string& name : people_) {
    Object& person = scene[Person(name)];
    person.visible = true;
    person.pos_x = x;
    person.scale_x = person.scale_y = resting_size;
    person.color_r = person.color_g = person.color_b = resting_light;
    scene.Animate(Person(name), &Properties::pos_y,
                  {{0, Ease::linear, 690}, {breath / 2, Ease::smooth, 694}, {breath, Ease::smooth, 690}}, {},
                  {.loop = true});
    x += distance;
    breath += 0.7;
  }
  is_first_phrase_ = true;
  Show();
}

void int_dialog_character::ChangePhrase(const std::string& text, const std::string& speaker) {
  for (const std::string& person : people_) {
    const bool speaks = person == speaker;
    const double size = speaks ? 1 : resting_size, light = speaks ? 1 : resting_light;
    scene[Person(person)].pos_z = speaks ? 10 : 1;
    scene.Animate(Person(person), scale_xy, {{turn_time, Ease::smooth, size, size}});
    scene.Animate(Person(person), color_rgb, {{turn_time, Ease::linear, light, light, light}});
    Speak(person, speaks ? 0.05 * double(platform.strings[text].size()) : 0);
  }
  if (std::exchange(is_first_phrase_, false)) return Write(text, speaker);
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

// The mouth opens at every syllable, and the head nods along.
void int_dialog_character::Speak(const std::string& person, double seconds) {
  std::vector<Key> mouth, head;
  double time = 0;
  while (time < seconds) {
    mouth.emplace_back(time += 0.09, Ease::smooth, platform.Random(5, 10) / 10.0);
    mouth.emplace_back(time += 0.09, Ease::smooth, platform.Random(0, 4) / 10.0);
    if (mouth.size() % 8 == 2) head.emplace_back(time, Ease::smooth, platform.Random(-12, 12) / 1000.0);
  }
  mouth.emplace_back(time + 0.1, Ease::smooth, 0);
  head.emplace_back(time + 0.5, Ease::smooth, 0);
  scene.Animate(Person(person) + "_mouth", &Properties::scale_y, mouth);
  scene.Animate(Person(person), &Properties::ang, head);
}

// --- How it comes and goes. From its first moment until it is gone nothing below takes a press.

void int_dialog_character::ShowAnim(Action end) {
  Object& window = scene[name];
  window.active = window.visible = window.input = true;
  scene[look].input = false;
  scene[words].alp = 1;
  scene.Animate(name, &Properties::alp, {{0, Ease::linear, 0}, {show_time, Ease::smooth, 1}}, std::move(end));
}

void int_dialog_character::Opened() { scene[look].input = true; }

void int_dialog_character::HideAnim(Action end) {
  scene[name].input = true;
  scene[look].input = false;
  scene.Animate(name, &Properties::alp, {{hide_time, Ease::smooth, 0}}, std::move(end));
}

void int_dialog_character::Closed() {
  scene[name].active = scene[name].visible = false;
  Get<Talks>().Gone();
}

const Registered<int_dialog_character> registered("int_dialog_character");
