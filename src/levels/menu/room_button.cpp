/*
 * Makes a button through Interface::MakeButton that clicks before it acts, and adds a soft ring
 * for when the pointer comes.
 */
#include "levels/menu/room_button.h"

#include "interface/interface.h"
#include "shared/audio.h"

void MakeRoomButton(Hub& hub, const std::string& button, Action press, const std::string& glow) {
  Audio& audio = hub.Get<Audio>();
  hub.Get<Interface>().MakeButton({button,
                                   [&audio, press = std::move(press)] {
                                     audio.PlayAudio("sfx", "audio/aud_click_menu");
                                     press();
                                   },
                                   glow});
  Handler& enter = hub.platform.scene()[button].event_menter;
  // The handler already there is copied and called after the ring, so it isn't lost. This has to
  // follow MakeButton, which is given the glow.
  enter = [&audio, shine = enter](const Event& event) {
    audio.PlayAudio("sfx", "audio/aud_guidance");
    shine(event);
  };
}
