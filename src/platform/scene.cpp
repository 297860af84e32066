/*
 * Keeps the objects in a map by name and in a tree of parents and children, and works out from the
 * tree where an object stands, what it covers and whether it is shown. Link and Unlink alone join
 * and part objects, so that a child's parent and the parent's children agree; Forget takes a whole
 * branch out of the map. What is deleted moves to deleted_ and stays readable for code that still
 * holds a pointer. Matrices aren't stored but computed anew from the properties up the tree, so a
 * changed property needs no further call.
 */
#include "platform/scene.h"

#include <algorithm>
#include <cmath>

#include "platform/text.h"

namespace {

// What a missing object reads as. Fields that aren't listed keep the defaults of Properties, so a
// new one whose default isn't empty, 0 or false has to be added here.
const Properties nothing{.scale_x = 0,
                         .scale_y = 0,
                         .alp = 0,
                         .color_r = 0,
                         .color_g = 0,
                         .color_b = 0,
                         .visible = false,
                         .active = false,
                         .fontsize = 0,
                         .align = 0,
                         .valign = 0,
                         .font = {0, 0, 0}};

}  // namespace

Scene::Scene(const Strings& strings, ErrorHandler on_error)
    : strings(strings), on_error_(std::move(on_error)) {
  const auto node = [this](const char* name, const char* parent) {
    Create(Kind::plain, name);
    Attach(name, parent);
  };
  // Parents come first: Attach does nothing when the parent isn't there yet.
  Create(Kind::plain, "zt_root");
  node("zt_application", "zt_root");
  node("zt_level", "zt_application");
  node("zt_level_internal", "zt_level");
  node("room_hub", "zt_level");
  node("zt_interface", "zt_application");
  node("zt_interface_internal", "zt_interface");
  node("zt_interface_transporter", "zt_interface");
  // Held, not just pointed to: the address can't pass to another object, so comparing with it
  // stays right even after a deletion.
  root_ = Hold("zt_root");
  application_ = Hold("zt_application");
  (*this)["room_hub"].visible = false;
  (*this)["room_hub"].input = false;
  (*this)["zt_interface_transporter"].pos_z = 700;
}

Object* Scene::Find(std::string_view name) const {
  const auto found = objects_.find(name);
  return found == objects_.end() ? nullptr : found->second.get();
}

std::shared_ptr<Object> Scene::Hold(std::string_view name) const {
  const auto found = objects_.find(name);
  return found == objects_.end() ? nullptr : found->second;
}

void Scene::Run(const Action& callback) const {
  if (!callback) return;
  try {
    callback();
  } catch (const std::exception& error) {
    // Without a handler the error goes on to the caller.
    if (!on_error_) throw;
    on_error_(error.what());
  }
}

Object& Scene::operator[](std::string_view name) {
  if (Object* object = Find(name)) {
    Touch(*object);
    return *object;
  }
  // Cleared at each access, since whatever was written through the last reference is still in it.
  // All missing names share this one object.
  static_cast<Properties&>(missing_) = nothing;
  return missing_;
}

// The flag keeps an object from being listed twice, however often it is asked for. Since
// operator[] can't tell reading from writing, reading counts as a change, too.
void Scene::Touch(Object& object) {
  changed_ = true;
  if (object.touched) return;
  object.touched = true;
  touched_.push_back(&object);
}

Object& Scene::Create(Kind kind, const std::string& name) {
  Delete(name);
  // Delete spares the root, so its name still exists here; the caller then gets the missing
  // object.
  if (name.empty() || Exists(name)) return (*this)[""];  // the root stays
  auto owned = std::make_shared<Object>(name);
  Object& object = *owned;
  object.kind = kind;
  object.input = kind == Kind::plain || kind == Kind::grid || kind == Kind::entry;
  object.playing = object.stopwatch = kind == Kind::particles;
  object.length = kind == Kind::clip ? 1 : kind == Kind::video ? 3 : 0;
  if (const auto picture = pictures.find(name); picture != pictures.end()) object.res = picture->second;
  // The key is a view of the object's own name, not of the parameter: it has to live as long as
  // the entry.
  objects_.emplace(object.name, std::move(owned));
  Touch(object);
  return object;
}

// Copies "a" with its child "b" and the suffix "_2" as "a_2" below the given parent and "b_2"
// below "a_2". The list grows while it is walked, parents before children, so each copy finds its
// parent made.
void Scene::Clone(std::string_view name, const std::string& suffix, std::string_view parent) {
  if (!Exists(name) || suffix.empty()) return;
  // Listed first, since a copy replaces the object that has its name, also one that is being copied.
  struct Copy {
    const Object* from;
    std::string parent;
  };
  std::vector<Copy> copies = {{Find(name), std::string(parent)}};
  for (size_t i = 0; i < copies.size(); ++i) {
    const std::string own_name = copies[i].from->name;
    for (const std::string& child : Children(own_name)) copies.push_back({Find(child), own_name + suffix});
  }
  for (const Copy& copy : copies) {
    // Only the properties are taken over; animations under way stay with the original. A source
    // that Create has just replaced is still readable in deleted_.
    static_cast<Properties&>(Create(copy.from->kind, copy.from->name + suffix)) = *copy.from;
    Attach(copy.from->name + suffix, copy.parent);
  }
}

void Scene::Delete(std::string_view name) {
  Object* object = Find(name);
  if (!object || object == root_.get()) return;
  Unlink(*object);
  Forget(*object);
}

void Scene::Forget(Object& object) {
  // The children aren't unlinked one by one, as that would change the list being walked. Delete
  // has unlinked the topmost object before.
  for (Object* child : object.children) Forget(*child);
  object.deleted = true;
  object.children.clear();
  object.parent = nullptr;
  // Marked only, so that the entries of running_ keep their places.
  for (Running& running : running_)
    if (running.object == &object) running.stopped = true;
  auto node = objects_.extract(object.name);
  deleted_.push_back(std::move(node.mapped()));
  changed_ = true;
}

void Scene::Unlink(Object& object) {
  if (!object.parent) return;
  std::erase(object.parent->children, &object);
  object.parent = nullptr;
  Touch(object);
}

// Attaching again, even to the same parent, gives a new age: the object then comes last among its
// siblings of equal pos_z.
void Scene::Link(Object& object, Object& parent) {
  Unlink(object);
  object.parent = &parent;
  object.age = ++attached_count_;
  parent.children.push_back(&object);
  Touch(object);
}

void Scene::Attach(std::string_view name, std::string_view parent_name) {
  Object* object = Find(name);
  Object* parent = Find(parent_name);
  if (!object || !parent) return;
  // Refuses a parent that is the object itself or hangs below it; a ring would make every walk up
  // the tree endless.
  if (Hangs(*parent, *object)) return;
  Link(*object, *parent);
}

void Scene::AttachInPlace(std::string_view name, std::string_view parent) {
  // Has to be taken before attaching, which changes the matrix. With a parent at 100,50, neither
  // turned nor scaled, an object at 130,70 on the field gets the position 30,20. Its angle and
  // scale stay as numbers, so they may look different.
  const Point place = FieldPosition(name);
  Attach(name, parent);
  // Attach may have refused; then the object keeps its position.
  if (!Exists(parent) || Parent(name) != parent) return;
  const Point inside = FieldMatrix(*Find(parent)).Unmap(place);
  Object& moved = (*this)[name];
  moved.pos_x = inside.x;
  moved.pos_y = inside.y;
}

void Scene::Detach(std::string_view name) {
  Object* object = Find(name);
  if (object) Unlink(*object);
}

std::string Scene::Parent(std::string_view name) const {
  const Object* object = Find(name);
  return object && object->parent ? object->parent->name : "";
}

std::vector<std::string> Scene::Children(std::string_view name) const {
  const Object* object = Find(name);
  if (!object) return {};
  // A copy is sorted, since InOrder arranges the list itself by pos_z.
  std::vector<const Object*> children(object->children.begin(), object->children.end());
  std::ranges::sort(children, {}, &Object::age);
  std::vector<std::string> names;
  for (const Object* child : children) names.push_back(child->name);
  return names;
}

// At equal pos_z the one attached later is nearer. The answer is the object's own list, so
// attaching or deleting children while walking it breaks the walk.
const std::vector<Object*>& Scene::InOrder(const Object& parent) const {
  const auto farther = [](const Object* a, const Object* b) {
    return a->pos_z != b->pos_z ? a->pos_z < b->pos_z : a->age < b->age;
  };
  // Sorted again only when an order has changed; which child stands where in the list is no state of its own.
  auto& children = const_cast<Object&>(parent).children;
  if (!std::is_sorted(children.begin(), children.end(), farther))
    std::sort(children.begin(), children.end(), farther);
  return children;
}

Matrix Scene::LocalMatrix(const Object& object) const {
  // What the game sets on the application's node is ignored: the window does the fitting.
  if (&object == application_.get()) return {};
  Matrix m{object.scale_x, 0, 0, object.scale_y, object.pos_x, object.pos_y};
  // With an angle of 0 the matrix above is already right. Scales of 2 and 3 at a quarter turn give
  // about a = 0, b = -2, c = 3, d = 0.
  if (object.ang != 0) {
    const double cos = std::cos(object.ang), sin = std::sin(object.ang);
    m.a = cos * object.scale_x;
    m.b = -sin * object.scale_x;
    m.c = sin * object.scale_y;
    m.d = cos * object.scale_y;
  }
  return m;
}

Matrix Scene::FieldMatrix(const Object& object) const {
  Matrix m = LocalMatrix(object);
  if (object.parent) m = FieldMatrix(*object.parent) * m;
  // A carried object takes its place straight from the field, whatever its parents do, but keeps
  // their turning and scale. What hangs below it follows, as its matrix builds on this one.
  if (object.IsCarried()) {
    m.x = object.carried_at->x;
    m.y = object.carried_at->y;
  }
  return m;
}

Point Scene::FieldPosition(std::string_view name) const {
  const Object* object = Find(name);
  return object ? FieldMatrix(*object).Map({}) : Point{};
}

Point Scene::PositionIn(std::string_view name, std::string_view space) const {
  const Object* object = Find(space);
  return object ? FieldMatrix(*object).Unmap(FieldPosition(name)) : FieldPosition(name);
}

Size Scene::DrawSize(std::string_view name) const {
  const Object* object = Find(name);
  if (!object) return {};
  const Rect picture = PictureRect(*object);
  return {picture.w, picture.h};
}

Rect Scene::PictureRect(const Object& object) const {
  // Texts are measured, so their draw_width and draw_height don't count here.
  if (object.kind == Kind::text || object.kind == Kind::entry) {
    const TextLayout layout = LayOutText(object, strings);
    return {layout.corner.x, layout.corner.y, layout.size.w, layout.size.h};
  }
  Rect picture = Rect::Around({object.draw_width, object.draw_height});
  picture.x += object.drawoff_x;
  picture.y += object.drawoff_y;
  return picture;
}

// An inputrect goes before the picture, whatever its size. An object without either, such as a
// plain node of no size, can't be pressed.
std::optional<Rect> Scene::PressRect(const Object& object) const {
  if (object.inputrect) return object.inputrect;
  const Rect picture = PictureRect(object);
  if (picture.w <= 0 || picture.h <= 0) return {};
  return picture;
}

// A shape replaces the rectangle altogether, even where the rectangle is larger.
bool Scene::Catches(const Object& object, Point inside) const {
  if (!object.inputshape.empty()) return IsWithin(object.inputshape, inside);
  const std::optional<Rect> area = PressRect(object);
  return area && area->Contains(inside);
}

bool Scene::IsAt(const Object& object, Point at) const {
  return Catches(object, FieldMatrix(object).Unmap(at));
}

bool Scene::Frozen(const Object& object) {
  for (const Object* above = &object; above; above = above->parent)
    if (!above->active || above->paused) return true;
  return false;
}

bool Scene::Hangs(const Object& object, const Object& above) {
  const Object* top = &object;
  while (top && top != &above) top = top->parent;
  return top != nullptr;
}

// A detached object isn't shown, even if it is visible: the walk has to end at the root.
bool Scene::IsShown(const Object& object) {
  const Object* top = &object;
  while (top->visible && top->parent) top = top->parent;
  return top->visible && top->name == "zt_root";
}

// Parked is what isn't under the root, and also room_hub with all below it. Being invisible
// elsewhere doesn't count.
bool Scene::IsParked(const Object& object) const {
  const Object* top = &object;
  for (; top->parent; top = top->parent)
    if (top->name == "room_hub") return true;
  return top->name != "zt_root";
}

bool Scene::Overlap(std::string_view a, std::string_view b) const {
  const Object *first = Find(a), *second = Find(b);
  if (!first || !second || IsParked(*first) || IsParked(*second)) return false;
  // Compares rectangles only, turned and scaled as on the field; an inputshape plays no part.
  const std::optional<Rect> first_rect = PressRect(*first), second_rect = PressRect(*second);
  return first_rect && second_rect &&
         ::Overlap(*first_rect, FieldMatrix(*first), *second_rect, FieldMatrix(*second));
}
