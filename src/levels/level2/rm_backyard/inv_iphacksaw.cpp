// A hacksaw without its blade; a paper clip holds the new one.
#include "content/composite_item.h"

class inv_iphacksaw : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    use({.item = "hacksawblade", .glow_sound = "aud_xx_hacksaw"});
    use({.item = "paperclip2",
         .event = "use_paperclip",
         .after = {"use_hacksawblade"},
         .room_after = {Delete("anm_iphacksaw_use_hacksawblade")},
         .glow_sound = "aud_xx_hacksaw2"});
    take({.item = "saw", .after = {"use_paperclip"}});
  }
};

template struct Registered<inv_iphacksaw, "inv_iphacksaw">;
