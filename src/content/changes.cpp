/*
 * Builds changes as plain descriptions: nothing in a scene moves until somebody calls the
 * functions they carry, with the scene and an object's name.
 */
#include "content/changes.h"

namespace {

Change Set(Name object, Change::Set after) { return {.names = {object}, .after = std::move(after)}; }

// No setter gives an empty function, not one that does nothing, as for `Delete`, `Give` and
// `Remove`.
Change::Set OnObject(ChangeWord::Set set) {
  if (!set) return {};
  return [set](Scene& scene, const std::string& object) { set(scene[object]); };
}

}  // namespace

Change ChangeWord::To(std::vector<std::string> names) const {
  return {kind_, std::move(names), OnObject(after_), OnObject(before_), is_seen_};
}

// With item `a` and piece_of `b` the change names `b` and carries `a` as its piece; without
// piece_of it names `a`.
Change GiveFrom(const std::string& object, Name item, Name piece_of) {
  Change given = Give(piece_of.IsEmpty() ? item : piece_of);
  if (!piece_of.IsEmpty()) given.piece = item;
  given.flies = object;
  return given;
}

// The function may keep `parent`: a Name can only view text fixed at compile time.
Change Hang(Name object, Name parent) {
  return Set(object, [parent](Scene& scene, const std::string& moved) { scene.Attach(moved, parent.text); });
}

Change Picture(Name object, Name path) {
  return Set(object, [path](Scene& scene, const std::string& changed) { scene[changed].res = path; });
}

Change Lay(Name object, Point at) {
  return Set(object, [at](Scene& scene, const std::string& moved) {
    scene[moved].pos_x = at.x;
    scene[moved].pos_y = at.y;
  });
}
