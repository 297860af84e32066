#include "content/light.h"

void NeedLight(Scene& scene, const std::string& thing, const std::string& light) {
  if (scene.Exists(light)) return;
  const Properties lit = scene[thing];
  Object& made = scene.Create(Kind::sprite, light);
  made.res = lit.res;
  made.draw_width = lit.draw_width;
  made.draw_height = lit.draw_height;
  made.drawoff_x = lit.drawoff_x;
  made.drawoff_y = lit.drawoff_y;
  made.blendmode = 2;
  made.alp = 0;
  scene.Attach(light, thing);
}
