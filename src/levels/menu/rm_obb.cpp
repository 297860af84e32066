// Some phones load the game's large files apart. Until they are there, the player sees how far that is.
#include "interface/windows.h"
#include "rules/travel.h"
#include "shared/place.h"

class rm_obb : public Place {
 public:
  using Place::Place;

  void Init() override {
    scene["rm_obb"].input = true;
    // Matters only after a failure: whoever has turned the question down can call it up again by a
    // press anywhere on the hub.
    scene["obj_obb_hub"].event_mdown = [this] {
      if (has_failed_) AskToLoad();
    };
  }

  void Open() override {
    // Binds a message to a method of this room. The handlers capture `this`, so the subscriptions
    // are kept in a member and given up in PreClose.
    const auto on = [this](const char* message, void (rm_obb::*hear)(const Record&)) {
      subscriptions_.push_back(platform.messages.Subscribe(
          message, [=, this](const Record& fields, Record&) { (this->*hear)(fields); }));
    };
    on("Event_ObbDownloadStateChanged", &rm_obb::ShowState);
    on("Event_ObbDownloadProgress", &rm_obb::ShowProgress);
    on("Event_ObbDownloadCompleted", &rm_obb::GoOn);
    LogStep("download");
    // Comes after the subscriptions, so that a message sent right away is heard as well.
    platform.phone.LoadFiles();
  }

  void PreClose() override { subscriptions_.clear(); }

  bool GoBack() override {
    Get<Windows>().Ask("quit", [this] { platform.Quit(); });
    return true;
  }

 private:
  void LogStep(const std::string& step) const { platform.Log("[menu::obb] " + step, LogLevel::information); }

  void ShowState(const Record& fields) {
    // State codes from this one on count as failures and lead to the question; lower ones only
    // change the line of text.
    constexpr double first_failure = 15;
    const auto field = [&](const char* name) { return fields.contains(name) ? fields.at(name) : Value(); };
    LogStep("state " + std::to_string(int(field("stateCode").Number())) + " " + field("state").Text());
    if (field("stateCode").Number() >= first_failure) return Fail();
    // The state's name is part of the key of its text. A state without a text of its own is shown
    // as downloading, so the player doesn't see a bare key.
    const std::string text = "str_rm_obb_progress_" + field("state").Text();
    scene["txt_obb_progress_download"].text =
        platform.strings.Has(text) ? text : "str_rm_obb_progress_OBB_STATE_DOWNLOADING";
  }

  void ShowProgress(const Record& fields) {
    if (!fields.contains("total") || !fields.contains("progress")) return;
    const double total = fields.at("total").Number(), share = fields.at("progress").Number() / total;
    // The division above may have been by zero, which in floating point gives infinity or no
    // number instead of a crash; this line drops such a message. Written as !(total > 0), it also
    // catches a total that is not a number.
    if (!(total > 0) || share < 0 || share > 1) return;
    LogStep("progress " + std::to_string(int(100 * share)) + " %");
    scene["txt_obb_progress"].text = "str_dialog_percent";
    // Cut, not rounded: 50 of 200 gives 25, and a share of 0.999 shows 99 and not yet 100.
    scene["txt_obb_progress"].param[0] = std::to_string(int(100 * share));
  }

  void GoOn(const Record&) {
    LogStep("completed");
    Get<Travel>().GotoRoom("rm_intro");
  }

  // The flag is set before the question, so a press on the hub can repeat it if the player
  // declines.
  void Fail() {
    has_failed_ = true;
    scene["txt_obb_progress"].text = "";
    scene["txt_obb_progress_download"].text = "str_rm_obb_progress_OBB_STATE_FAILED";
    AskToLoad();
  }

  void AskToLoad() {
    // Only a yes clears the failure and loads again. The subscriptions from Open are still there
    // and hear the new attempt.
    Get<Windows>().Ask("obberror", [this] {
      has_failed_ = false;
      scene["txt_obb_progress_download"].text = "str_rm_obb_progress_OBB_STATE_DOWNLOADING";
      platform.phone.LoadFiles();
    });
  }

  std::vector<Messages::Subscription> subscriptions_;
  bool has_failed_ = false;
};

template struct Registered<rm_obb, "rm_obb">;
