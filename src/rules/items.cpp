#include "rules/items.h"

#include "interface/int_popup.h"
#include "shared/mod_room.h"
#include "shared/place.h"

void Items::ItemMake(const std::string& item) {
  const std::string name = "inv_" + item;
  if (!scene.Exists(name)) {
    Object& made = scene.Create(Kind::sprite, name);
    made.look = "card";
    made.title = name;
    made.draw_width = made.draw_height = 84;
    made.event_menter = [this, name] { Get<int_popup>().PopupShow(name); };
    made.event_mleave = [this] { Get<int_popup>().PopupHide(); };
  }
  scene[name].event_drop = [this, item] {
    if (Place* place = hub.Find<Place>(Get<room>().GetCurrent())) place->UseItem(item);
  };
}
