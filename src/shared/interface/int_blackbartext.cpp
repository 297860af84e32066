/*
 * Keeps one text on the bar at a time. A text that arrives while another is up is parked in next_,
 * the bar slides up, and the end of that movement brings the parked text down. Input goes off
 * before either movement starts and comes on when the slide down ends.
 */
#include "shared/interface/int_blackbartext.h"

#include "interface/int_blackbartext_impl.h"
#include "shared/hub.h"

void int_blackbartext::Init(double layer) {
  look_ = static_cast<int_blackbartext_impl*>(interface.LoadImplementation("blackbartext"));
  scene.Attach("int_blackbartext", "zt_interface_internal");
  scene["int_blackbartext"].pos_z = layer;
  scene["int_blackbartext"].input = false;
}

void int_blackbartext::Show(const std::string& text) {
  if (!shown_) return SlideDown(text);
  next_ = text;
  SlideUp();
}

void int_blackbartext::Hide() {
  if (!shown_) return;
  shown_ = false;
  // A text still parked would otherwise come down again when the slide ends.
  next_.clear();
  SlideUp();
}

void int_blackbartext::SlideDown(const std::string& text) {
  shown_ = true;
  scene["int_blackbartext"].input = false;
  scene["txt_int_blackbartext"].text = text;
  look_->ShowAnim([this] { scene["int_blackbartext"].input = true; });
}

void int_blackbartext::SlideUp() {
  scene["int_blackbartext"].input = false;
  look_->HideAnim([this] {
    if (const std::string text = std::exchange(next_, ""); !text.empty()) SlideDown(text);
  });
}

const Registered<int_blackbartext> registered("int_blackbartext");
