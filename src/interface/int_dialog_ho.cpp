/*
 * Presents a won picture on a card that grows into view, and lets it go at a press. ShowPrize
 * hangs the picture on the card and shows the panel; ShowAnim brings it in, and Opened starts the
 * trumpets. Hiding leads through HideAnim, where the caller's action runs, to Closed, which
 * deletes the picture.
 */
#include "interface/int_dialog_ho.h"

#include "interface/int_lock.h"
#include "shared/audio.h"
#include "shared/cursors.h"

namespace {

constexpr char won_dialog[] = "obj_int_dialog_ho_impl", prize_card[] = "obj_int_dialog_ho_root";
constexpr char prize[] = "obj_int_dialog_ho";
constexpr char exit_area[] = "obj_int_dialog_ho_exit", focus_area[] = "obj_int_dialog_ho_focus";
constexpr const char* trumpets[] = {"anm_int_dialog_ho_trumpet_1", "anm_int_dialog_ho_trumpet_2"};
constexpr double prize_time = 0.6, prize_size = 200;

}  // namespace

void int_dialog_ho::Init() {
  Get<Interface>().MakeButton({"obj_int_dialog_ho_button", [this] { Hide(); }});
  for (const auto& [area, cursor] : {std::pair(exit_area, CURSOR_DOWN), std::pair(focus_area, CURSOR_GET)}) {
    Object& pressed = scene[area];
    pressed.input = true;
    pressed.event_mdown = [this] { Hide(); };
    pressed.event_menter = [this, cursor] { Get<Cursors>().ShowCursor(cursor); };
    pressed.event_mleave = [this] { Get<Cursors>().ShowCursor(CURSOR_DEFAULT); };
  }
}

void int_dialog_ho::ShowPrize(const std::string& picture, Action taken) {
  taken_ = std::move(taken);
  scene.Attach(picture, prize);
  scene["txt_int_dialog_ho"].text = scene[picture].title;
  Object& shown = scene[picture];
  shown.pos_x = shown.pos_y = 0;
  shown.draw_width = shown.draw_height = prize_size;
  shown.alp = 1;
  shown.visible = true;
  Show();
}

void int_dialog_ho::ShowAnim(Action end) {
  Get<Audio>().PlayAudio("sfx", "audio/aud_ho_win");
  for (const char* trumpet : trumpets) {
    scene.Stop(trumpet);
    scene[trumpet].frame = 0;
  }
  // The dialog stays unseen for the first 0.3 seconds and reaches full strength at 0.6, together
  // with the card.
  scene.Animate(won_dialog, &Properties::alp,
                {{0, Ease::linear, 0}, {prize_time / 2, Ease::linear, 0}, {prize_time, Ease::decelerate, 1}});
  // What Hold returns lives in the callback, so it is kept for as long as the callback is.
  scene.Animate(prize_card, scale_xy, {{0, Ease::linear, 0, 0}, {prize_time, Ease::decelerate, 1, 1}},
                [held = Get<int_lock>().Hold(), end = std::move(end)] { end(); });
}

void int_dialog_ho::Opened() {
  for (const char* trumpet : trumpets) scene.Play(trumpet);
}

void int_dialog_ho::HideAnim(Action end) {
  Get<Audio>().PlayAudio("sfx", "audio/aud_get_inv_sfx");
  scene.Animate(won_dialog, &Properties::alp, {{prize_time / 2, Ease::accelerate, 0}});
  // The end hangs on the card, which takes 0.6 seconds; the fade above is done after 0.3.
  scene.Animate(prize_card, scale_xy, {{prize_time, Ease::accelerate, 0, 0}}, std::move(end));
  // Emptied before the call, so the action runs once, and a new one set during the call isn't
  // lost.
  if (const Action taken = std::exchange(taken_, nullptr)) taken();
}

void int_dialog_ho::Closed() {
  for (const std::string& left : scene.Children(prize)) scene.Delete(left);
}

template struct Registered<int_dialog_ho, "int_dialog_ho">;
