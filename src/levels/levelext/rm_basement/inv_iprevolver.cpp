// The landlady's revolver. Its drum is empty.
#include "content/composite_item.h"

// Loading comes before taking: the use of ammo4 gives the event use_ammo4, and the item weapon
// waits for it. The names must match, since they are only strings.
class inv_iprevolver : public CompositeItem {
  using CompositeItem::CompositeItem;

  void Describe() override {
    item({.first_look = {Remark("bbt_iprevolver_open")}});
    use({.item = "ammo4",
         .plays = {Play("anm_iprevolver_use_ammo4", "aud_use_ammo4_iprevolver")},
         .clip_goes = true,
         .glow = "anm_iprevolver_ammo4_hh"});
    take({.item = "weapon", .after = {"use_ammo4"}});
  }
};

template struct Registered<inv_iprevolver, "inv_iprevolver">;
