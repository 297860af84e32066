// What the phone's windows add to those of the game: their parts make room for words of any length, and some
// can be pushed up and down.
#pragma once

#include "interface/window.h"

inline constexpr char port_folder[] = "assets/levels/common/port/";

// Words on a coloured button have their edge and shadow in dark colours of its own.
void EdgeWords(Scene& scene, const std::string& button);

class PortWindow : public Window {
 public:
  using Window::Window;

 protected:
  void MakeButton(const std::string& button, Action press);  // the developers' log tells of its presses
  // "red", "green", "blue" or "gray"
  void SetButtonColor(const std::string& button, const std::string& colour);
  // A wide button, such as "button_left", grows with what is written on it.
  void FitButton(const std::string& button, double least = 240);
  // Underlined words, such as "terms".
  void MakeLink(const std::string& words, Action press);
  // Lays objects out in a row around the middle; with a gap below 0 they overlap.
  void SetObjectsCentered(const std::vector<std::string>& objects, double gap = 15);
  // Hears how far the player pushes it down, and when he has let go.
  void MakeDrag(const std::string& object, std::function<void(double by)> push, Action end = {});

 private:
  double pointer_y_ = 0;
};
