// A message, or a question when its opener says what follows the "yes".
#include <algorithm>

#include "interface/interface.h"
#include "interface/window.h"

class wnd_dialog_common : public Window {
 public:
  using Window::Window;

  void Init() override {
    MakeButton("button_left", [this] {
      // A copy, because yes may open this same window again, and Open would then replace yes_
      // while it is running.
      const Action yes = yes_;  // it may ask the next question
      Close();
      yes();
    });
    MakeButton("button_center", [this] { Close(); });
    MakeButton("button_right", [this] { Close(); });
  }

  void Open(const std::string& message, const Action& yes) override {
    yes_ = yes;
    // The first word picks the text and the rest fills its parameter: "sold lamp 3" gives
    // "str_dialog_common_sold" with "lamp 3". Without a space, end is the whole length and the
    // parameter is "".
    const size_t end = std::min(message.find(' '), message.size());
    scene["txt_dialog_common"].text = "str_dialog_common_" + message.substr(0, end);
    scene["txt_dialog_common"].param = {end < message.size() ? message.substr(end + 1) : ""};
    const GridRule height{.border = 70, .min = 200, .max = 500};
    // The frame is measured after the text and parameter are set, since its height depends on
    // them.
    Get<Interface>().FrameGridSet("dialog_common",
                                  {500, height.SizeFor(scene.DrawSize("txt_dialog_common").h), 79, 79, 2, 2});
    ShowButtons(!yes);
  }

  // Enter dismisses a plain message only; a question has to be answered with a button.
  void Enter() override {
    if (!yes_) Close();
  }

 private:
  Action yes_;
};

template struct Registered<wnd_dialog_common, "wnd_dialog_common">;
