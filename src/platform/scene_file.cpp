/*
 * Builds the objects of a scene from an XML file. A Loader walks the elements from the outside in:
 * each becomes an object, gets its attributes through a table of readers, is attached to its
 * parent and then starts its movements. The readers throw BadValue, which Try turns into a
 * sentence with the object and the key; the Loader then stops at that element. Lesser mistakes are
 * only collected in the scene, and loading goes on. The pictures of the folder have to be known
 * before the first object is made, since Scene::Create looks there for its picture.
 */
#include "platform/scene_file.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <map>
#include <pugixml.hpp>
#include <set>
#include <sstream>

#include "platform/files.h"

namespace {

const std::map<std::string, Kind> kinds = {
    {"plain", Kind::plain}, {"sprite", Kind::sprite}, {"text", Kind::text},
    {"entry", Kind::entry}, {"clip", Kind::clip},     {"video", Kind::video},
    {"timer", Kind::timer}, {"grid", Kind::grid},     {"particles", Kind::particles}};

// Relative, so the keys of the movements below are distances from where the scene file puts the
// object, not places.
constexpr Scene::AnimationOptions repeated{.loop = true, .relative = true, .is_decoration = true};

// Thrown by the readers, which know neither object nor key, and caught in Try, which knows both.
struct BadValue {};

constexpr double most = 100'000;  // of any number: no picture is so large, and nothing takes so long

// Takes exactly that many numbers with commas between them. For two, "10,20" passes; "10" fails
// for want of the comma, "10,20,30" because the text goes on. A space may stand before a number,
// but not after it.
template <int count>
std::array<double, count> Numbers(const char* text) {
  std::array<double, count> numbers;
  for (int i = 0; i < count; ++i) {
    char* end;
    numbers[i] = std::strtod(text, &end);
    if (end == text || *end != (i + 1 < count ? ',' : '\0')) throw BadValue();
    // Written as a negation so that "nan", which strtod accepts, is refused as well: no comparison
    // with it is true.
    if (!(std::abs(numbers[i]) <= most)) throw BadValue();
    // After the last number this points behind the end of the text, but the loop is over and
    // doesn't read there.
    text = end + 1;
  }
  return numbers;
}

double Number(const char* text) { return Numbers<1>(text)[0]; }

double NotNegative(double number) {
  if (number < 0) throw BadValue();
  return number;
}

Rect Area(const char* text) {
  const auto [x, y, w, h] = Numbers<4>(text);
  return {x, y, NotNegative(w), NotNegative(h)};
}

// "0,0 10,0 5,8"
std::vector<Point> Outline(const std::string& text) {
  std::vector<Point> corners;
  std::istringstream words(text);
  // Spaces part the corners, so there can be none inside one: "0, 0" is read as the word "0," and
  // refused.
  for (std::string word; words >> word;) {
    const auto [x, y] = Numbers<2>(word.c_str());
    corners.push_back({x, y});
  }
  // An empty value fails here, too. It couldn't mean "no area", since Scene::Catches takes an
  // empty shape for none and falls back to the rectangle.
  if (corners.size() < 3) throw BadValue();
  return corners;
}

bool Flag(const std::string& text) {
  if (text != "on" && text != "off") throw BadValue();
  return text == "on";
}

using Read = std::function<void(Object&, const char*)>;

// This and the next ones make a reader for one field, so that the table below can name the field
// alone.
Read Text(std::string Properties::* field) {
  return [field](Object& o, const char* text) { o.*field = text; };
}
Read Real(double Properties::* field) {
  return [field](Object& o, const char* text) { o.*field = Number(text); };
}
Read Length(double Properties::* field) {
  return [field](Object& o, const char* text) { o.*field = NotNegative(Number(text)); };
}
Read Whole(int Properties::* field) {
  // Cuts off the fraction: "2.7" gives 2 and "-2.7" gives -2. The limit in Numbers keeps the value
  // within an int.
  return [field](Object& o, const char* text) { o.*field = int(Number(text)); };
}
Read OnOff(bool Properties::* field) {
  return [field](Object& o, const char* text) { o.*field = Flag(text); };
}
Read Pair(double Properties::* first, double Properties::* second) {
  return [=](Object& o, const char* text) {
    // Both numbers are read before either is stored, so a bad pair changes nothing.
    const auto [a, b] = Numbers<2>(text);
    o.*first = a;
    o.*second = b;
  };
}

// All that a scene file or SetAttribute can set, by its key. A key that isn't here is a fault, so
// a new property needs its line here.
const std::map<std::string, Read> attributes = {
    {"at", Pair(&Properties::pos_x, &Properties::pos_y)},
    {"z", Real(&Properties::pos_z)},
    {"size",
     [](Object& o, const char* text) {
       const auto [w, h] = Numbers<2>(text);
       o.draw_width = NotNegative(w);
       o.draw_height = NotNegative(h);
     }},
    {"scale", Pair(&Properties::scale_x, &Properties::scale_y)},
    {"ang", Real(&Properties::ang)},
    {"alp", Real(&Properties::alp)},
    {"visible", OnOff(&Properties::visible)},
    {"active", OnOff(&Properties::active)},
    {"input", OnOff(&Properties::input)},
    {"area", [](Object& o, const char* text) { o.inputrect = Area(text); }},
    {"shape", [](Object& o, const char* text) { o.inputshape = Outline(text); }},
    {"crop", [](Object& o, const char* text) { o.crop = Area(text); }},
    {"drag", OnOff(&Properties::drag)},
    {"drawoff", Pair(&Properties::drawoff_x, &Properties::drawoff_y)},
    {"res", Text(&Properties::res)},
    {"look", Text(&Properties::look)},
    {"title", Text(&Properties::title)},
    {"blendmode", Whole(&Properties::blendmode)},
    {"text", Text(&Properties::text)},
    {"fontsize", Length(&Properties::fontsize)},
    {"maxwidth", Length(&Properties::maxwidth)},
    {"align", Whole(&Properties::align)},
    {"valign", Whole(&Properties::valign)},
    {"font",
     [](Object& o, const char* text) {
       const auto [r, g, b] = Numbers<3>(text);
       o.font = {r, g, b};
     }},
    {"outline", Length(&Properties::outline)},
    {"shadow", OnOff(&Properties::shadow)},
    {"maxlength", Whole(&Properties::maxlength)},
    {"animfunc", Text(&Properties::animfunc)},
    {"length", Length(&Properties::length)},
    {"playing", OnOff(&Properties::playing)},
};

// What moves by itself, again and again, as long as its place is on the screen. The last number is the time.
using Live = void (*)(Scene&, const Object&, const char*);

// Kept apart from the attributes because they need the finished object in the scene. Make starts
// them in the order of this map, not in that of the file.
const std::map<std::string, Live> movements = {
    // "-96,384,0.8": on by so much, and then from the beginning
    {"drift",
     [](Scene& scene, const Object& o, const char* text) {
       const auto [x, y, time] = Numbers<3>(text);
       scene.Animate(o.name, pos_xy, {{0, Ease::linear, 0, 0}, {time, Ease::linear, x, y}}, {}, repeated);
     }},
    // "0,-8,4": there and back
    {"wander",
     [](Scene& scene, const Object& o, const char* text) {
       // With "0,-8,4" the object is 8 off in y after 2 seconds and back after 4, so the
       // repetition has no jump.
       const auto [x, y, time] = Numbers<3>(text);
       scene.Animate(o.name, pos_xy,
                     {{0, Ease::linear, 0, 0}, {time / 2, Ease::smooth, x, y}, {time, Ease::smooth, 0, 0}},
                     {}, repeated);
     }},
    // "0.1,4": by this angle to either side
    {"sway",
     [](Scene& scene, const Object& o, const char* text) {
       // Starts at one side, not in the middle: "0.1,4" stands at -0.1, reaches 0.1 after 2
       // seconds and is back after 4, all added to the object's own angle.
       const auto [angle, time] = Numbers<2>(text);
       scene.Animate(
           o.name, &Properties::ang,
           {{0, Ease::linear, -angle}, {time / 2, Ease::smooth, angle}, {time, Ease::smooth, -angle}}, {},
           repeated);
     }},
    // "0.5,3": fades to this part of its light, and shines again
    {"flicker", [](Scene& scene, const Object& o, const char* text) {
       const auto [part, time] = Numbers<2>(text);
       // The difference to the object's own alp, as the keys are added to it. With a part of 0.5
       // and an alp of 0.8 this is -0.4, so the light falls to 0.4 and comes back.
       const double low = (part - 1) * o.alp;
       scene.Animate(o.name, &Properties::alp,
                     {{0, Ease::linear, 0}, {time / 2, Ease::smooth, low}, {time, Ease::smooth, 0}}, {},
                     repeated);
     }}};

// Answers what is wrong with the value, or "".
std::string Try(const Object& object, const std::string& key, const std::string& value,
                const std::function<void(const char*)>& read) {
  // Only BadValue becomes an answer; any other exception passes through.
  try {
    read(value.c_str());
    return "";
  } catch (const BadValue&) {
    return object.name + ": " + key + "=\"" + value + "\" makes no sense";
  }
}

// Serves for one loading of one file. Fail must not return: the code after each call counts on the
// condition being met.
class Loader {
 public:
  Loader(Scene& scene, const std::string& path) : scene_(scene), file_(path + ".xml") {
    AddPictures(scene, std::filesystem::path(path).parent_path());
  }

  void Load() {
    const pugi::xml_node root = file_.Root();
    if (std::string_view(root.name()) != "scene") file_.Fail(root, "expected <scene>");
    // No object can have an empty name, so the outermost ones stay detached until somebody
    // attaches them.
    for (const pugi::xml_node& node : root.children()) Make(node, "");
  }

 private:
  void Make(const pugi::xml_node& node, const std::string& parent, int depth = 0) {
    // Comments and text between the elements are passed over.
    if (node.type() != pugi::node_element) return;
    // Bounds the recursion, which goes one call deeper with each level.
    if (depth > deepest) file_.Fail(node, "objects lie too deep in each other");
    const std::string name = node.attribute("name").value();
    const auto kind = kinds.find(node.name());
    if (kind == kinds.end())
      file_.Fail(node, std::string("there is no kind of object called ") + node.name());
    if (name.empty()) file_.Fail(node, "an object without a name");
    if (!made_.insert(name).second) file_.Fail(node, name + " is there twice");

    // Remembers the first file that made the name, and keeps it. A name that is new here but
    // already in the scene was made by code, and Create would delete that object. A name from
    // another file is only told, and its object is replaced; loading the same file again replaces
    // its objects without a word.
    const auto [maker, is_new] = scene_.made_by.try_emplace(name, file_.Path());
    if (is_new && scene_.Exists(name)) file_.Fail(node, name + " is an object of the game's own");
    if (maker->second != file_.Path()) Tell(node, name + " stands in " + maker->second + ", too");

    Object& object = scene_.Create(kind->second, name);
    for (const pugi::xml_attribute& attribute : node.attributes()) Set(object, node, attribute);
    // Comes after the attributes, since one of them may have changed the picture that Create found
    // by name.
    if (!object.res.empty() && (!node.attribute("size") || !node.attribute("at")))
      StandAsDrawn(object, node, PictureBox(object.res));
    // Only a text with an underscore is taken for the key of a string; others may stand there as
    // they are.
    if (object.text.find('_') != object.text.npos && !scene_.strings.Has(object.text))
      Tell(node, name + ": there is no text " + object.text);
    scene_.Attach(name, parent);
    // Flicker reads alp and all movements start from the present values, so they have to wait for
    // the attributes and for StandAsDrawn.
    for (const auto& [movement, live] : movements)
      if (const pugi::xml_attribute wanted = node.attribute(movement.c_str()))
        Demand(node,
               Try(object, movement, wanted.value(), [&](const char* text) { live(scene_, object, text); }));
    // The children come last: they are attached to this object, and StandAsDrawn asks for the size
    // of the outermost one above them.
    for (const pugi::xml_node& child : node.children()) Make(child, name, depth + 1);
  }

  // What the scene file doesn't say of a picture, its drawing tells.
  void StandAsDrawn(Object& object, const pugi::xml_node& node, const Rect& box) {
    if (!node.attribute("size")) {
      object.draw_width = box.w;
      object.draw_height = box.h;
    }
    // A box in the corner at 0,0 tells no place; the position then stays as it was.
    if (node.attribute("at") || (box.x == 0 && box.y == 0)) return;
    // Climbs to the outermost element, which may be the node itself.
    pugi::xml_node place = node;
    while (place.parent() != file_.Root()) place = place.parent();
    // A place that fills the screen counts from the field's corner, a smaller one from its own middle.
    const Size own = scene_.DrawSize(place.attribute("name").value());
    // A place without a height counts as one that fills the screen. For a box at 200,100 of 50 by
    // 40, a place of 300 by 200 gives 225 - 150 = 75 and 120 - 100 = 20; a large one gives 225 -
    // 171 = 54 and 120.
    const bool is_small = own.h > 0 && own.h < 768;
    object.pos_x = box.x + box.w / 2 - (is_small ? own.w / 2 : 171);
    object.pos_y = box.y + box.h / 2 - (is_small ? own.h / 2 : 0);
  }

  void Set(Object& object, const pugi::xml_node& node, const pugi::xml_attribute& attribute) {
    const std::string key = attribute.name();
    // Make deals with the name and the movements itself; in the table they would be unknown and
    // stop the loading.
    if (key == "name" || key == "lamp" || movements.contains(key))
      return;  // the lamp is for the drawing tools
    Demand(node, SetAttribute(object, key, attribute.value()));
  }

  void Tell(const pugi::xml_node& node, const std::string& mistake) {
    scene_.mistakes.push_back(file_.Place(node) + ": " + mistake);
  }

  void Demand(const pugi::xml_node& node, const std::string& fault) {
    if (!fault.empty()) file_.Fail(node, fault);
  }

  Scene& scene_;
  XmlFile file_;
  // The names in this file, where a second one is a fault; made_by in the scene covers all files.
  std::set<std::string> made_;
};

}  // namespace

// Answers "" when the value was set, else what is wrong. An unknown key leaves the object as it
// is, and the movements are unknown here.
std::string SetAttribute(Object& object, const std::string& key, const std::string& value) {
  const auto read = attributes.find(key);
  if (read == attributes.end()) return object.name + " has no property called " + key;
  return Try(object, key, value, [&](const char* text) { read->second(object, text); });
}

void AddPictures(Scene& scene, const std::string& folder) {
  std::error_code ignored;
  // A folder that can't be opened is passed over through the error code. Files in either one are
  // entered under the first folder's path.
  for (const std::string& where : {folder, DrawnPath(folder)})
    for (const auto& entry : std::filesystem::directory_iterator(where, ignored)) {
      // The name ends at the first dot: "tree.big.svg" belongs to the object "tree". The path is
      // stored without an ending, and a later folder with the same name replaces it.
      const std::string file = entry.path().filename(), name = file.substr(0, file.find('.'));
      const auto ends_it = [&](const char* ending) { return file.ends_with(ending); };
      if (ends_it(".svg") || std::ranges::any_of(picture_endings, ends_it))
        scene.pictures[name] = folder + "/" + name;
    }
}

// False means only that there is no such file. A fault inside it goes through Fail, and objects
// made before it aren't removed here.
bool LoadScene(Scene& scene, const std::string& path) {
  if (!FileExists(path + ".xml")) return false;
  Loader(scene, path).Load();
  return true;
}
