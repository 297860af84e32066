#include "console/switches.h"

#include <cctype>
#include <sstream>
#include <thread>

#include "interface/timing.h"
#include "rules/gates.h"
#include "shared/names.h"

namespace {

// One of the words of its name tells what something is: "anm_docks_fire1_static".
bool IsEffect(const std::string& name) {
  static const std::set<std::string> effects = {
      "cloud",   "clouds", "drip", "drop", "dust",    "electricity", "fire",   "flame", "flames",
      "flicker", "glow",   "mist", "rain", "ripples", "smoke",       "sparks", "steam", "streaks"};
  const std::string kind = GetObjectPrefix(name);
  if (kind == "fx" || kind == "pfx" || kind == "gfx" || name.ends_with("_anim")) return true;
  if (kind != "anm" && kind != "spr" && kind != "obj") return false;
  bool is_effect = false;
  std::istringstream words(GetObjectName(name));
  for (std::string word; std::getline(words, word, '_');) {
    if (word == "use" || word == "hh") return false;  // a place for an item, or what belongs there
    while (!word.empty() && std::isdigit(static_cast<unsigned char>(word.back()))) word.pop_back();
    is_effect = is_effect || effects.contains(word);
  }
  return is_effect;
}

std::string FontOf(const Object& text) {
  const std::string font = text.res.empty() ? "usual" : text.res.substr(text.res.rfind('/') + 1);
  std::ostringstream told;
  told << font << ' ' << text.fontsize;
  return told.str();
}

bool HasFont(const Object& object) { return object.kind == Kind::text || object.kind == Kind::entry; }

}  // namespace

std::vector<Cheat> Switches::All() {
  const auto turn = [](bool& flag, const char* on, const char* off) { return (flag = !flag) ? on : off; };
  return {
      {'I', "I", "The interface goes or comes",
       [=, this] {
         const std::string done =
             turn(is_interface_hidden_, "The interface is hidden", "The interface is back");
         ShowInterface();
         return done;
       }},
      {'3', "Alt+3", "Sparkles and lights go or come",
       [=, this] {
         game_.hub->Get<Gates>().ToggleLights();
         return turn(are_lights_off_, "Sparkles and lights are off", "Sparkles and lights are back");
       }},
      {'4', "Alt+4", "Fire, smoke, drips and whatever else moves in the air go or come",
       [=, this] {
         const std::string done = turn(are_effects_hidden_, "All effects are hidden", "All effects are back");
         HideEffects();
         return done;
       }},
      {'7', "Alt+7", "Each text shows its font, or its words",
       [=, this] {
         const std::string done = turn(are_fonts_shown_, "Texts show their fonts", "Texts show their words");
         ShowFonts();
         return done;
       }},
      {'8', "Alt+8", "All texts are listed in the log, with their fonts",
       [this] {
         size_t count = 0;
         for (const std::string& name : AllObjects()) {
           if (!HasFont(scene()[name])) continue;
           game_.platform.Log("  " + name + "  " + FontOf(scene()[name]));
           ++count;
         }
         return "These are all " + std::to_string(count) + " texts with their fonts";
       }},
      {0, "", "Few frames are drawn, as on a slow machine, or all",
       [=, this] {
         const std::string done = turn(is_braked_, "Few frames are drawn", "All frames are drawn");
         Brake();
         return done;
       }},
      {0, "", "All sounds go or come", [=, this] {
         Sounds& sounds = game_.platform.sounds;
         const std::string done = turn(sounds.is_muted, "All sounds are off", "All sounds are back");
         sounds.ApplyVolumes();
         return done;
       }}};
}

void Switches::Apply() {
  effects_.clear();
  words_.clear();
  if (is_interface_hidden_) ShowInterface();
  if (are_lights_off_) game_.hub->Get<Gates>().ToggleLights();
  if (are_effects_hidden_) HideEffects();
  if (are_fonts_shown_) ShowFonts();
  Brake();
}

std::vector<std::string> Switches::AllObjects() const {
  std::vector<std::string> all = {"zt_root"};
  if (scene().Parent("room_hub").empty()) all.push_back("room_hub");  // places that aren't shown now
  for (size_t i = 0; i < all.size(); ++i)
    for (const std::string& child : scene().Children(all[i]))
      if (child.find("cheater") == child.npos) all.push_back(child);
  return all;
}

void Switches::ShowInterface() {
  Object& all = scene()["zt_interface"];
  all.visible = all.input = !is_interface_hidden_;
}

void Switches::HideEffects() {
  for (const std::string& name : effects_) scene()[name].visible = true;
  effects_.clear();
  if (!are_effects_hidden_) return;
  for (const std::string& name : AllObjects()) {
    if (!IsEffect(name) || !scene()[name].visible) continue;
    scene()[name].visible = false;
    effects_.insert(name);
  }
}

void Switches::ShowFonts() {
  for (const auto& [name, words] : words_) {
    scene()[name].text = words.text;
    scene()[name].disprawtext = words.is_raw;
  }
  words_.clear();
  if (!are_fonts_shown_) return;
  for (const std::string& name : AllObjects()) {
    Object& text = scene()[name];
    if (text.kind != Kind::text) continue;
    words_[name] = {text.text, text.disprawtext};
    text.text = "[" + FontOf(text) + "]";
    text.disprawtext = true;
  }
}

// The thread that draws is held up once for each frame.
void Switches::Brake() {
  if (!is_braked_) return;
  const long last = std::exchange(braked_frame_, game_.platform.drawn.frames);
  if (braked_frame_ != last) std::this_thread::sleep_for(std::chrono::milliseconds(80));
  game_.hub->Get<Timing>().DelayFunc(0, [this] { Brake(); }, "", "tmr_brake");
}
