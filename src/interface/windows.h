// The windows over the game, one on the other: the one on top takes input, those below are shaded. They can
// be closed in any order.
#pragma once

#include "interface/interface.h"

class Windows : public Widget {
 public:
  using Widget::Widget;
  static constexpr Point middle{512, 384};

  // Opens a window by its name, such as "options". What the window does with the parameter and with what
  // follows stands there. One that is open already hears them, too. What is no answer to the player comes by
  // itself: it grows out of the middle, and takes no press that was meant for what was there before.
  void DialogWindowShow(const std::string& window, const std::string& param = "", const Action& then = {},
                        bool is_answer = true);
  // The text "str_dialog_common_<message>", with a button that closes it. What follows a blank, such as a
  // name, is named in the text. It waits until the message before was put away, and while nobody would read
  // it; `told` runs when it is there, `read` when it is put away. One that still waits when the level ends is
  // lost.
  void Tell(const std::string& message, const Action& told = {}, const Action& read = {}) {
    Say({message, {}, told, read, platform.input().IsAnswering()});
  }
  // Asks "str_dialog_common_<question>", with "yes" and "no". The player has called for it, so it comes at
  // once.
  void Ask(const std::string& question, const Action& yes) { Say({question, yes}); }
  bool is_quiet = false;  // no messages now; films are quiet anyway
  bool CanTell() const { return !is_quiet && IsTimeToRead(); }
  // No film plays, and no place is still coming, which would stay black below a window.
  bool IsTimeToRead() const;

  // Any object as a window. It grows out of a point of the field, and shrinks back to it.
  void WindowShow(const std::string& object, Point from, Point at = middle);
  void WindowHide(const std::string& object);
  bool IsOpen(const std::string& object) const;

  std::string Parent() const override { return "zt_interface"; }
  void Init() override;
  void SkipClick() override;

 private:
  struct Open {
    std::string object;
    Point from;
  };
  struct Message {
    std::string text;
    Action yes = {}, told = {}, read = {};
    bool is_answer = true;
  };
  void Say(const Message& message);
  void SayNext();

  std::string Top() const { return open_.empty() ? "" : open_.back().object; }
  void PauseLevel();
  void TakeLayer();
  void Shade(const std::string& object, double light);

  double layer_ = 0;               // the widget's own
  std::vector<Open> open_;         // the one on top last
  std::vector<Message> messages_;  // still to be shown
  Action read_;                    // of the message that is shown
};
