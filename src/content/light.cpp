/*
 * Lays a second sprite over a thing with the picture, size and draw offset copied once, so what
 * changes on the thing later doesn't reach its cover.
 */
#include "content/light.h"

Object& CoverWith(Scene& scene, const std::string& thing, const std::string& cover) {
  // By value, so creating the cover can't leave a dangling reference here.
  const Properties covered = scene[thing];
  Object& made = scene.Create(Kind::sprite, cover);
  made.res = covered.res;
  made.draw_width = covered.draw_width;
  made.draw_height = covered.draw_height;
  made.drawoff_x = covered.drawoff_x;
  made.drawoff_y = covered.drawoff_y;
  scene.Attach(cover, thing);
  return made;
}

void NeedLight(Scene& scene, const std::string& thing, const std::string& light) {
  if (scene.Exists(light)) return;
  Object& made = CoverWith(scene, thing, light);
  made.blendmode = 2;
  made.alp = 0;
}
