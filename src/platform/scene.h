// The objects of one level start, found by name, and everything that moves them.
//
// The game relies on this everywhere: an object that is missing is harmless. Writing to it, moving,
// animating or deleting it does nothing; reading it gives "", 0 or false.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "platform/object.h"
#include "platform/strings.h"

constexpr double step_time = 1.0 / 60;
constexpr double frames_per_second = 30;  // of clips and videos

class Scene {
 public:
  using ErrorHandler = std::function<void(const std::string& fault)>;
  explicit Scene(const Strings& strings, ErrorHandler on_error = {});

  // --- Objects. A reference is good until the running handler returns; never keep one.
  Object& operator[](std::string_view name);
  bool Exists(std::string_view name) const { return objects_.contains(name); }
  // Makes an object, detached; one that has the name already is deleted.
  Object& Create(Kind kind, const std::string& name);
  // Copies an object and everything below it; each copy's name gets the suffix.
  void Clone(std::string_view name, const std::string& suffix, std::string_view parent);
  void Delete(std::string_view name);  // with all that hangs below; only the root stays
  size_t Count() const { return objects_.size(); }

  // --- The tree. Attaching keeps the position, scale and order as numbers.
  void Attach(std::string_view name, std::string_view parent);
  void AttachInPlace(std::string_view name, std::string_view parent);  // keeps the place on the field
  void Detach(std::string_view name);
  std::string Parent(std::string_view name) const;                 // "" at the top
  std::vector<std::string> Children(std::string_view name) const;  // as attached

  // --- Places, as shown now.
  Point FieldPosition(std::string_view name) const;
  Point PositionIn(std::string_view name, std::string_view space) const;
  Size DrawSize(std::string_view name) const;  // without the object's own scale
  // Whether two objects share an area; never when one is missing, detached or parked.
  bool Overlap(std::string_view a, std::string_view b) const;

  // --- Time. Whatever is started ends once: only a stop, a replacement or a deletion cancels the
  // end, and it never comes inside the call.
  struct AnimationOptions {
    bool loop = false;
    bool relative = false;       // values are added to the value at the start
    bool is_decoration = false;  // see LetDecorationsMove
  };
  void Animate(std::string_view name, const Property& property, const std::vector<Key>& keys, Action end = {},
               AnimationOptions options = {false, false, false});
  void StopAnimation(std::string_view name, const Property& property);
  bool FadesForEver(const Object& object) const;  // to and fro, so that it is seen again and again
  // Whether what only moves for its own sake does: smoke, rain, a flame. Else it stands as it was before it
  // began, and what glows now and then is lit.
  void LetDecorationsMove(bool on);
  bool DoDecorationsMove() const { return do_decorations_move_; }
  void Play(std::string_view name, Action end = {}, const std::string& animfunc = "");  // clip or video, once
  void Stop(std::string_view name);  // clip, video or timer; its end never comes
  void Arm(std::string_view timer, double seconds, Action end, bool playing = true);
  // What moves below that object is in the way of the player's next press: the next step takes it farther. No
  // stopwatch.
  void Hurry(std::string_view above) { hurried_ = Find(above); }
  void Step();

  // --- For the pointer, the flights and the window.
  Object* Find(std::string_view name) const;
  std::shared_ptr<Object> Hold(std::string_view name) const;  // stays readable after its deletion
  // Runs what the game handed over. An error in it ends only that callback.
  void Run(const Action& callback) const;
  const std::vector<Object*>& InOrder(const Object& parent) const;  // children, farthest first
  Matrix LocalMatrix(const Object& object) const;
  Matrix FieldMatrix(const Object& object) const;
  Rect PictureRect(const Object& object) const;
  std::optional<Rect> PressRect(const Object& object) const;  // none: never catches a press
  bool IsAt(const Object& object, Point at) const;            // whether the point lies within it
  bool Catches(const Object& object, Point inside) const;     // the same for one in its own space
  static bool Frozen(const Object& object);                   // some object above, or itself, is inactive
  // Whether anything that takes input may have changed since this was last asked.
  bool TakeChanged() { return std::exchange(changed_, false); }
  const Strings& strings;
  std::unordered_map<std::string, std::string> pictures;  // by object name, of those beside the scene files
  std::unordered_map<std::string, std::string> made_by;   // object name -> the scene file that has it
  std::vector<std::string> mistakes;                      // in scene files, for developers; not told yet

 private:
  // One thing under way: an animation of a property, or the playing of a clip, video or timer.
  struct Running {
    Object* object;
    std::optional<Property> property;  // none: a clip, video or timer
    std::vector<Key> keys;
    double time = 0;
    AnimationOptions options;
    std::array<double, 3> base{};
    Action end;
    bool stopped = false;
    bool ended = false;
    bool rests = true;  // frozen, or moves for ever where nobody sees it or wants it

    bool IsEndless() const;
    bool IsDecoration() const;
    void Stand();
  };

  void Touch(Object& object);
  void LookAtTouched();
  void Unlink(Object& object);
  void Link(Object& object, Object& parent);
  void Forget(Object& object);
  bool IsParked(const Object& object) const;
  static bool Hangs(const Object& object, const Object& above);
  static bool IsShown(const Object& object);  // itself and all above it, up to the root
  void Advance(Running& running);
  void AdvanceAnimation(Running& running);
  void AdvancePlaying(Running& running);
  void Sweep();

  ErrorHandler on_error_;
  std::unordered_map<std::string_view, std::shared_ptr<Object>> objects_;
  std::vector<std::shared_ptr<Object>> deleted_;  // freed after the step, since handlers delete their own
  std::vector<Running> running_;                  // in the order in which they were started
  std::vector<Object*> touched_;
  const Object* hurried_ = nullptr;
  Object missing_{""};
  std::shared_ptr<const Object> root_, application_;
  long attached_count_ = 0;
  bool do_decorations_move_ = true;
  bool changed_ = true;
};
