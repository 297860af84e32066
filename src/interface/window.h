// The base of all windows, and the controls that they consist of. A window's class, its scene file in
// assets/interface and its object are called "wnd_dialog_" and its name; the objects of its controls begin
// with "dialog_" and its name.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "shared/hub.h"

class Window : public Module {
 public:
  using Module::Module;

  virtual void Init() {}  // once, when its objects are there: here it makes its controls
  // What its opener says; what the words mean stands with the window.
  virtual void Open(const std::string& /*param*/, const Action& /*then*/) {}
  // Shows how things stand: when it opens, and when the window over it has gone.
  virtual void Fill();
  virtual void Close();    // also the back key
  virtual void Enter() {}  // the key, unless it ends what is typed

  bool shows_energy = false;  // that of a phone, and what teaches it, lie over this window

 protected:
  // "left" is the object "dialog_options_button_left".
  void MakeButton(const std::string& button, Action press);
  // "center" alone, or "left" and "right" beside each other.
  void ShowButtons(bool is_one);

  struct Check {
    std::string name;  // "fullscreen": "dialog_options_fullscreen_check"
    std::function<bool()> is_on;
    Action press;
  };
  void MakeCheck(const Check& check);

  struct Slider {
    std::string name;  // "sfx": "dialog_options_sfx_scroll"
    double low, high;
    std::function<double()> value;
    std::function<void(double)> set;        // at each move
    std::string channel = {}, sample = {};  // a sound that tells meanwhile how loud it is
  };
  void MakeSlider(const Slider& slider);

  std::string ObjectName(const std::string& control) const { return name.substr(4) + "_" + control; }

 private:
  void Show(const Slider& slider);
  void Follow(const Slider& slider);

  std::vector<Check> checks_;
  std::vector<Slider> sliders_;
};
