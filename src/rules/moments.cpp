/*
 * Starts a silent game of its own that keeps nothing, and brings it to the moment that a picture's
 * text names. TakeTo reads the text and picks one of three ways: a story goes on from the player's
 * profile, a room is visited with that profile, or an event is jumped to and its place entered.
 * For an event it then either collects what can be pressed there or shows a puzzle partly solved.
 * The returned Moment holds the game together with its platform.
 */
#include "rules/moments.h"

#include <algorithm>
#include <sstream>

#include "interface/int_frame_subroom.h"
#include "interface/int_lock.h"
#include "platform/files.h"
#include "rules/application.h"
#include "rules/composite_items.h"
#include "rules/hint_marks.h"
#include "rules/hints.h"
#include "rules/rooms.h"
#include "rules/searches.h"
#include "rules/travel.h"
#include "shared/chapters.h"
#include "shared/hub.h"
#include "shared/place.h"

namespace {

constexpr char nowhere[] = "/dev/null";  // where no folder can be made, nothing is read or kept
constexpr double way_time = 1.5;         // until a place has opened
constexpr double longest_wait = 10;      // until something can be done there

// The step's zz decides the way: "deploy_" opens the composite item, "zz_" goes to the room and
// then into the close-up, another name is itself the place to go to, and none means the room.
void Enter(Hub& hub, const Hint& step) {
  Travel& travel = hub.Get<Travel>();
  const bool is_close_up = step.zz.starts_with("zz_");
  if (step.zz.starts_with("deploy_"))
    hub.Get<CompositeItems>().ShowDeployInv(step.zz_gate);
  else
    travel.GotoRoom(step.zz.empty() || is_close_up ? step.room : step.zz);
  if (is_close_up) travel.GotoSubRoom(step.zz);
  double waited = way_time;
  // Passes 1.5 first and then 1 at a time while input is locked. The last round can begin at 9.5,
  // so it gives up at 10.5 and goes on even if the lock is still there.
  for (hub.platform.Update(way_time); hub.Get<int_lock>().IsLocked() && waited < longest_wait; ++waited)
    hub.platform.Update(1);
}

// What can be pressed or used there for these events.
std::vector<std::string> Targets(Hub& hub, const std::vector<std::string>& events, const std::string& place) {
  std::vector<std::string> targets;
  for (const std::string& event : events) {
    const Hint& step = hub.Get<Hints>().hint[event];
    if (step.type == "win") continue;  // of a puzzle everything counts
    targets.insert(targets.end(), {step.get_obj, step.use_place, step.clk_place});
  }
  if (hub.Get<Searches>().IsShown(place))
    for (const std::vector<std::string>& things : hub.Get<Searches>().GetHints())
      targets.insert(targets.end(), things.begin(), things.end());
  return targets;
}

// The smallest rectangle about both. One without size counts as a point: 10, 10 and 30, 20 give x
// 10, y 10, w 20, h 10.
Rect Around(const Rect& a, const Rect& b) {
  const double left = std::min(a.x, b.x), top = std::min(a.y, b.y);
  return {left, top, std::max(a.x + a.w, b.x + b.w) - left, std::max(a.y + a.h, b.y + b.h) - top};
}

// Where those lie that can be pressed now.
std::vector<Rect> Lit(Hub& hub, const std::vector<std::string>& targets, const std::string& place) {
  const Scene& scene = hub.platform.scene();
  std::vector<Rect> lit;
  for (const std::string& target : targets) {
    const Object* object = scene.Find(target);
    if (!object || !hub.platform.input().IsOpen(*object)) continue;
    const Rect area = hub.Get<HintMarks>().AreaOf(*object);
    const auto corner = [&](double x, double y) {
      const Point on_field = scene.FieldMatrix(*object).Map({area.x + x * area.w, area.y + y * area.h});
      const Point in_place = scene.FieldMatrix(*scene.Find(place)).Unmap(on_field);
      return Rect{in_place.x, in_place.y, 0, 0};
    };
    // An object can be turned against its place, so an upright box about it needs all four
    // corners.
    lit.push_back(Around(Around(corner(0, 0), corner(1, 1)), Around(corner(0, 1), corner(1, 0))));
  }
  return lit;
}

// Of a room, as much as of a zone, if all that is lit fits in.
Rect PartToShow(const Rect& whole, const std::vector<Rect>& lit, bool is_room) {
  constexpr double shape = moment_size.w / moment_size.h, edge = 60;
  // The widest frame of that shape that fits: with a shape of 1.5, a place of 1000 by 500 gives
  // 750.
  double width = std::min(whole.w, whole.h * shape);
  Point middle{whole.x + whole.w / 2, whole.y + whole.h / 2};
  if (is_room && !lit.empty()) {
    Rect all = lit.front();
    for (const Rect& one : lit) all = Around(all, one);
    // Wide enough for all that is lit with 60 on each side, and at least moment_size.w, but the
    // limit of the place wins.
    width = std::min(width, std::max({moment_size.w, all.w + 2 * edge, (all.h + 2 * edge) * shape}));
    middle = {all.x + all.w / 2, all.y + all.h / 2};
  }
  const double height = width / shape;
  // Pushed back inside the place: in one from 0 to 1000, a frame 400 wide about 900 would begin at
  // 700, and begins at 600.
  return {std::clamp(middle.x - width / 2, whole.x, whole.x + whole.w - width),
          std::clamp(middle.y - height / 2, whole.y, whole.y + whole.h - height), width, height};
}

std::shared_ptr<Application> MakeGame(const Config& config) {
  const auto game =
      std::make_shared<Application>(Platform::Options{.home = nowhere, .trace = [](const std::string&) {}});
  game->platform.config = config;
  // These settings come after the copy of the config, which would overwrite them.
  game->platform.config.Set("edition.free_to_play", "false");
  game->platform.config.Set("tutorial", "false");
  game->platform.profiles.knows_unsaved = true;        // or a message would lie over it
  game->platform.settings.Set("performance_mode", 1);  // without sparkles over what can be pressed
  return game;
}

// All of the place that the game begins in, before it goes on. What is searched comes a moment later.
Moment TakeWhole(const std::shared_ptr<Application>& game) {
  constexpr double until_shown = 0.1;
  game->platform.Update(until_shown);
  const std::string place = game->hub->Get<Rooms>().GetCurrent();
  if (place.starts_with("ho")) game->platform.Update(way_time);
  Scene& scene = game->platform.scene();
  if (!scene.Exists(place)) throw BadFile("the game began nowhere");
  Object& shown = scene[place];
  shown.color_r = shown.color_g = shown.color_b = 1;  // it is dark where a film begins
  return {{game, &game->platform}, place, scene.PictureRect(shown)};
}

Moment TakeBack(const std::string& story, const Profile& player, const Config& config) {
  const auto game = MakeGame(config);
  Profile& left = game->zt_global = player;
  left.currentprogress = story;
  // Copied after currentprogress is set: Levels::Start ends a look whose level is not the chapter
  // of the copy's current story.
  left.before_look = std::make_shared<Profile>(left);  // so nothing of it is kept
  game->Start(left.Played().common.chapter);
  return TakeWhole(game);
}

Moment TakeOnVisit(const std::string& level, const std::string& room, const Profile& player,
                   const Config& config) {
  const auto game = MakeGame(config);
  game->zt_global = player;
  game->Start(level, room);
  return TakeWhole(game);
}

}  // namespace

Moment TakeTo(const std::string& picture, const Profile& player, const Config& config) {
  // In "ch1@find_key open_door=2" the level is ch1, the events are find_key and open_door, and the
  // stage is 2. Without "@", at + 1 wraps to 0 and the level is the whole text, which lets a bare
  // story name through.
  const size_t at = picture.find('@'), end = picture.find('=');
  std::istringstream words(picture.substr(at + 1, end - at - 1));
  const std::vector<std::string> events(std::istream_iterator<std::string>(words), {});
  const std::string level = picture.substr(0, at);
  if (FirstChapterOf(level)) return TakeBack(level, player, config);
  const std::string& next = events.front();
  if (next.starts_with("rm_")) return TakeOnVisit(level, next, player, config);

  const auto game = MakeGame(config);
  game->Start(level, next);
  game->platform.Update(way_time);
  Hub& hub = *game->hub;
  const Hint& step = hub.Get<Hints>().hint[next];
  if (step.room.empty() && step.zz.empty()) throw BadFile(next + " is done nowhere");
  Enter(hub, step);

  Moment moment{{game, &game->platform}, step.zz.empty() ? step.room : step.zz};
  hub.Get<int_frame_subroom>().HideFrame(moment.place);
  if (end == picture.npos) {
    moment.lit = Lit(hub, Targets(hub, events, moment.place), moment.place);
  } else if (Place* owner = hub.Find<Place>(step.zz.starts_with("mg_") ? step.zz : step.room)) {
    // The number is how often ShowSolved is called: 2 calls it twice. Nothing is lit then, so a
    // room is shown as widely as the shape allows.
    for (int stage = std::stoi(picture.substr(end + 1)); stage > 0; --stage) owner->ShowSolved(next);
    game->platform.Update(way_time);
  }
  if (const Object* place = game->platform.scene().Find(moment.place))
    moment.area = PartToShow(game->platform.scene().PictureRect(*place), moment.lit, step.zz.empty());
  return moment;
}
