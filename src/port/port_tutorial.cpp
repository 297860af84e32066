/*
 * Shows one of four lessons on a sheet that fits its words. Teach checks the step against the
 * stage the phone remembers, lays out the sheet and shows it. A lesson with a pack narrows the
 * shop to that pack; one without wants the energy bar and has a button to the shop. HideAnim takes
 * back both, and Closed may go on from lesson 2 to lesson 4.
 */
#include "port/port_tutorial.h"

#include "interface/windows.h"
#include "port/port_energy_panel.h"
#include "port/port_shop.h"
#include "shared/audio.h"

namespace {

struct Lesson {
  const char* pack;   // the only one that the shop gives meanwhile; "": the step leads to the shop
  const char* arrow;  // that points there
  int stage;          // of the lessons; from then on it is known. 0: told again and again
  Size least;         // of the sheet
  Point at;
};

// Step n stands at index n - 1.
constexpr Lesson lessons[] = {{"free", "shop", 1, {400, 150}, {40, 60}},
                              {"", "bar", 2, {500, 220}, {0, 20}},
                              {"", "", 0, {500, 220}, {0, 20}},
                              {"free_tutorial", "shop", 2, {400, 150}, {40, 60}}};

}  // namespace

void port_tutorial::Init() {
  is_waited_for_ = true;  // who presses twice in haste must not open what lies below it
  const auto button = [this](const char* object, Action press) {
    Get<Interface>().MakeButton({object, [this, press = std::move(press)] {
                                   // The click is heard before the action, whatever that does.
                                   Get<Audio>().PlayAudio("sfx", "audio/aud_click_menu");
                                   press();
                                 }});
  };
  button("port_tutorial_button", [this] { LeadToShop(); });
  EdgeWords(scene, "port_tutorial_button");
  button("spr_tutorial_close", [this] { Hide(); });
}

void port_tutorial::Teach(int step) {
  // Other numbers are ignored, among them the 0 that comes from unreadable words.
  if (step < 1 || step > int(std::size(lessons))) return;
  const int stage = lessons[step - 1].stage;
  // At stage 1, lesson 1 is dropped while 2 and 4 are still told; lesson 3 has stage 0 and passes
  // at any time.
  if (stage > 0 && platform.phone.GetMemory().tutorial_stages >= stage)
    return LogTrace("The lesson " + std::to_string(step) + " is known already", LogLevel::information);
  // Set first, since LayOut and later the closing steps go by it.
  step_ = step;
  LayOut();
  const std::string pack = lessons[step_ - 1].pack;
  if (pack.empty())
    Get<port_energy_panel>().Want(name, true);
  else
    Get<wnd_dialog_port_shop>().OfferOnly(pack);
  Show();
}

void port_tutorial::LayOut() {
  const Lesson& step = lessons[step_ - 1];
  const std::string text = "txt_port_tutorial_text";
  const bool leads_on = !*step.pack;
  scene[text].text = "str_port_tutorial_" + std::to_string(step_);
  scene[text].param = platform.phone.Prices();
  // Measured after words and prices are set, because both change the size.
  const Size words = scene.DrawSize(text);
  constexpr double margin = 100, button_height = 60;
  // In lesson 2, words of 450 by 100 give a width of max(500, 550) = 550 and a height of max(220,
  // 100 + 100 + 60) = 260.
  Get<Interface>().FrameGridSet(
      "port_tutorial_window",
      {std::max(step.least.w, words.w + margin),
       std::max(step.least.h, words.h + margin + (leads_on ? button_height : 0)), 79, 79, 2, 2});
  scene["obj_port_tutorial_window"].pos_x = step.at.x;
  scene["obj_port_tutorial_window"].pos_y = step.at.y;
  scene["port_tutorial_button"].SetThere(leads_on);
  scene["spr_port_tutorial_back"].SetThere(leads_on);
  // Lesson 3 names no arrow, so both disappear.
  for (const std::string arrow : {"shop", "bar"})
    scene["spr_port_tutorial_arrow_" + arrow].visible = arrow == step.arrow;
}

bool port_tutorial::LeadToShop() {
  if (!IsThere() || *lessons[step_ - 1].pack) return false;
  // The shop opens before the lesson hides, because Closed goes on to lesson 4 only if it finds
  // the shop open.
  Get<Windows>().DialogWindowShow("port_shop");
  Hide();
  return true;
}

void port_tutorial::ShowAnim(Action end) {
  scene[name].visible = true;
  scene.Animate(name, &Properties::alp, {{fade_time, Ease::decelerate, 1}}, std::move(end));
}

// However it was closed, the shop and the bar are again as they were.
void port_tutorial::HideAnim(Action end) {
  // Done here and not in Closed, where it would undo the pack that lesson 4 has just set.
  Get<wnd_dialog_port_shop>().OfferOnly("");
  Get<port_energy_panel>().Want(name, false);
  // Lesson 1 counts as known once it goes away, in whatever way.
  if (step_ == 1) platform.phone.SetTutorialStages(1);
  scene.Animate(name, &Properties::alp, {{fade_time, Ease::decelerate, 0}}, std::move(end));
}

void port_tutorial::Closed() {
  scene[name].visible = false;
  if (step_ == 2 && Get<Windows>().IsOpen("wnd_dialog_port_shop")) Teach(4);
}

template struct Registered<port_tutorial, "port_tutorial">;
