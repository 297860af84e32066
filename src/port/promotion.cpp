// An invitation to another game. Where it leads stands in the configuration, "vyr_crosspromo.<occasion>".
#include "port/port_energy_panel.h"
#include "port/port_window.h"

// Opens the link for the current occasion, or just closes. Both ways out run through Close, which
// brings back the energy bar that Open has sent away.
class wnd_dialog_promovyr : public PortWindow {
 public:
  using PortWindow::PortWindow;

  void Init() override {
    const auto look = [this] {
      // The link is read at the press, so it fits the occasion of the last Open.
      platform.OpenLink(Link());
      Close();
    };
    MakeButton("frame_endgame", look);
    MakeButton("button_open", look);
    MakeButton("button_close", [this] { Close(); });
  }

  // The occasion, such as "endgame"; without a word the last one.
  void Open(const std::string& occasion, const Action&) override {
    if (!occasion.empty()) occasion_ = occasion;
    platform.phone.Analytics(
        "OpenCrosspromo",
        {{"game_id", "qarn"}, {"crosspromo_id", "qarnhiddenobjects"}, {"placement_id", ""}, {"ads_id", ""}});
    // The bar stays away whoever wants it, until Close takes this back.
    Get<port_energy_panel>().StepAside(true);
    scene[ObjectName("frame_endgame")].SetThere(occasion_ == "endgame");
    scene["txt_dialog_promovyr"].text =
        platform.config.Flag("edition.collector") ? "str_dialog_promovyr" : "str_dialog_promovyr_standard";
    // Without a web link the button promises only to close.
    scene["txt_dialog_promovyr_button_open"].text =
        Link().starts_with("http") ? "str_dialog_promovyr_button_open" : "str_common_close";
  }

  void Close() override {
    Get<port_energy_panel>().StepAside(false);
    PortWindow::Close();
  }

 private:
  std::string Link() const { return platform.config["vyr_crosspromo." + occasion_]; }

  // Used for the link until an occasion has been named.
  std::string occasion_ = "empty";
};

template struct Registered<wnd_dialog_promovyr, "wnd_dialog_promovyr">;
