/*
 * Turns the tree of objects into a flat list of texture copies, in the order of drawing, and puts
 * that list on the screen. Arrange walks the tree through Visit, VisitAll and Show, which end in
 * Add, and then compares the new list with the last one to find the rectangles that changed.
 * Repeat draws from the stored list alone and so shows what was arranged last. A group that fades
 * as one is a range of that list and goes through two layers as large as the screen.
 */
#include "player/painter.h"

#include <cstring>
#include <numbers>

namespace player {
namespace {

// There must be at least one point.
Rect Bounds(const std::vector<Point>& points) {
  const auto [left, right] = std::ranges::minmax(points, {}, &Point::x);
  const auto [top, bottom] = std::ranges::minmax(points, {}, &Point::y);
  return {left.x, top.y, right.x - left.x, bottom.y - top.y};
}

// Rounded to the nearest: 0.5 gives 128. It is clamped first, as a number beyond the range doesn't
// fit into a byte.
Uint8 Byte(double part) { return Uint8(std::clamp(part, 0.0, 1.0) * 255 + 0.5); }

}  // namespace

Rect Scaled(const Rect& rect, double by) {
  return {rect.x + rect.w * (1 - by) / 2, rect.y + rect.h * (1 - by) / 2, rect.w * by, rect.h * by};
}

// The margin is a part of the area's own size, on either side: 100 wide with 0.1 becomes 120 wide
// and begins 10 further left.
Rect WithMargin(const Rect& area, Size margin) {
  const auto [wider, higher] = margin;
  return {area.x - area.w * wider, area.y - area.h * higher, area.w * (1 + 2 * wider),
          area.h * (1 + 2 * higher)};
}

SDL_Rect OnScreen(const Rect& area, const Matrix& space) {
  const Rect bounds =
      Bounds({space.Map({area.x, area.y}), space.Map({area.x + area.w, area.y}),
              space.Map({area.x, area.y + area.h}), space.Map({area.x + area.w, area.y + area.h})});
  // The edges are rounded, not the size, so areas that share an edge still meet. From 0.4 and 10.2
  // wide it reaches from 0 to 11.
  const int left = int(std::lround(bounds.x)), top = int(std::lround(bounds.y));
  return {left, top, int(std::lround(bounds.x + bounds.w)) - left,
          int(std::lround(bounds.y + bounds.h)) - top};
}

View::View(Size screen, const Rect& area) {
  // The smaller scale lets the whole area fit, in the middle. On a screen of 1920 by 1080, an area
  // of 1024 by 768 is scaled by 1.40625, is 1440 wide and begins at 240.
  const double scale = std::min(screen.w / area.w, screen.h / area.h);
  field_ = {scale,
            0,
            0,
            scale,
            screen.w / 2 - (area.x + area.w / 2) * scale,
            screen.h / 2 - (area.y + area.h / 2) * scale};
  shown_ = OnScreen(area, field_);
}

Painter::Painter(SDL_Renderer* renderer, Platform& platform, Drawer& drawer)
    : renderer_(renderer), platform_(platform), pictures_(renderer, platform, drawer) {
  SDL_RendererInfo info;
  has_card_ = SDL_GetRendererInfo(renderer, &info) == 0 && !(info.flags & SDL_RENDERER_SOFTWARE);
}

bool Painter::Copy::operator==(const Copy& other) const {
  return texture == other.texture && SDL_RectEquals(&part, &other.part) &&
         SDL_FRectEquals(&place, &other.place) && angle == other.angle && flip == other.flip &&
         std::memcmp(&colour, &other.colour, sizeof colour) == 0 && blend == other.blend &&
         SDL_RectEquals(&clip, &other.clip);
}

// One pixel of the texture for one of the screen, so nothing is mixed with its neighbours. Such
// copies may be drawn in pieces; FindChanges keeps the others whole.
bool Painter::Copy::IsPlain() const {
  return angle == 0 && place.w == float(part.w) && place.h == float(part.h);
}

SDL_Rect Painter::Copy::Seen() const {
  const double turn = angle * std::numbers::pi / 180, c = std::abs(std::cos(turn)),
               s = std::abs(std::sin(turn));
  const int beside = IsPlain() ? 0 : 1;  // else it is mixed with what lies there
  // Half of what the turned rectangle needs beyond its own width. Turned by 90 degrees, one of 100
  // by 20 gets -40 here and 40 in height, before the pixel beside it.
  const double wider = (place.w * c + place.h * s - place.w) / 2 + beside;
  const double higher = (place.w * s + place.h * c - place.h) / 2 + beside;
  const int left = int(std::floor(place.x - wider)), top = int(std::floor(place.y - higher));
  SDL_Rect seen{left, top, int(std::ceil(place.x + place.w + wider)) - left,
                int(std::ceil(place.y + place.h + higher)) - top};
  SDL_IntersectRect(&seen, &clip, &seen);
  return seen;
}

// Turned or of another size it costs most.
bool Painter::Copy::IsNear(const Copy& other) const {
  constexpr double step = 0.25;     // pixels
  // Whole numbers, so this is 1: a fade may lag behind by one step of 255, but full opacity is
  // always reached.
  constexpr int light = 255 / 128;  // what is quite there stands so
  const bool is_plain = IsPlain() || other.IsPlain();
  Copy moved = other;
  // Plain copies must lie in the same place. For the others, the place and the angle are left out
  // here and measured below.
  if (!is_plain) moved.place = place, moved.angle = angle;
  if (colour.a < 255 && std::abs(colour.a - other.colour.a) <= light) moved.colour.a = colour.a;
  if (!(moved == *this)) return false;
  // A turn moves the edges by the angle times half the size. With 0.1 degrees, a picture 200 high
  // moves by 0.17 pixels sideways, which is near enough; if it is 400 wide, its ends move by 0.35
  // up or down, which isn't.
  const double turn = std::abs(angle - other.angle) * std::numbers::pi / 180;
  return std::abs(place.x - other.place.x) + std::abs(place.w - other.place.w) + turn * place.h / 2 < step &&
         std::abs(place.y - other.place.y) + std::abs(place.h - other.place.h) + turn * place.w / 2 < step;
}

Size Painter::Screen() const {
  int w, h;
  SDL_GetRendererOutputSize(renderer_, &w, &h);
  return {double(w), double(h)};
}

bool Painter::Arrange() {
  view_ = View(Screen(), platform_.VisibleField());
  const Scene& scene = platform_.scene();
  const Object* hovered = scene.Find(platform_.input().Hovered());
  FollowPointer();
  // Only what can be pressed or dragged lights up under the pointer.
  lit_ = hovered && (hovered->event_mdown || hovered->drag) ? hovered : nullptr;
  return Arrange(*scene.Find("zt_root"), view_.Field());
}

// Softly, so that one looks into the room rather than pushes it.
void Painter::FollowPointer() {
  constexpr double slow = 0.3, least = 0.002;  // seconds; a part of the way that nobody sees
  const Input& input = platform_.input();
  const Rect field = platform_.VisibleField();
  const bool follows = input.IsPresent() && !platform_.phone.IsReal() && !is_alone_;
  const double middle = field.x + field.w / 2;
  // From -1 at the left edge of the field to 1 at the right one, and 0 in the middle.
  const double wanted = follows ? std::clamp((input.Position().x - middle) / (field.w / 2), -1.0, 1.0) : 0;
  const double passed = platform_.GameTime() - std::exchange(looked_, platform_.GameTime());
  // Depends on the time that has passed and not on the number of frames: after 0.3 seconds about
  // 63 percent of the way is done, in one step or in many.
  look_ += (wanted - look_) * (1 - std::exp(-passed / slow));
  // It would otherwise come closer without arriving, and the view would keep changing by amounts
  // that nobody sees.
  if (std::abs(wanted - look_) < least) look_ = wanted;
  pictures_.LookTo(look_);
}

void Painter::Draw() {
  Arrange();
  Repeat();
}

void Painter::DrawPlace(const std::string& name, const Rect& area) {
  const Scene& scene = platform_.scene();
  const Object* place = scene.Find(name);
  if (!place) return;
  view_ = View(Screen(), area);
  // It stays so for this painter: no pictures of the interface, no groups that fade as one, and a
  // transparent ground.
  is_alone_ = true;
  const Matrix own = scene.LocalMatrix(*place);
  // VisitAll applies the object's own matrix again, so its shift is taken back here. The area
  // therefore counts from the object's origin, wherever the object stands in the scene.
  Arrange(*place, view_.Field() * Matrix{.x = -own.x, .y = -own.y});
  Repeat();
}

bool Painter::Arrange(const Object& object, const Matrix& space) {
  pictures_.Begin(view_.Scale());
  const std::vector<Copy> last_copies = std::exchange(copies_, {});
  const std::vector<Fade> last_fades = std::exchange(fades_, {});
  is_loading_ = false;
  lived_.clear();
  covered_.clear();
  Visit(object, {space, view_.Shown()});
  // A texture covered in one place may be shown in another. Those that still have a copy are taken
  // out, and only the rest is handed to LetStand.
  std::erase_if(covered_,
                [&](SDL_Texture* each) { return std::ranges::count(copies_, each, &Copy::texture) > 0; });
  pictures_.LetStand(covered_);
  ++platform_.drawn.frames;
  platform_.drawn.pictures = copies_.size();
  FindChanges(last_copies, last_fades);
  return !changed_.empty();
}

// Marks tiles of 32 by 16 pixels in which something differs, and joins them into rectangles. Both
// lists are walked forward together and matched by texture. If A, B became B, A, then B is
// matched, the old A passed over as gone and the new A taken as added, so a changed order marks
// A's place too.
void Painter::FindChanges(const std::vector<Copy>& last_copies, const std::vector<Fade>& last_fades) {
  const SDL_Rect screen{0, 0, int(Screen().w), int(Screen().h)};
  constexpr int tile = 32, high = 16;  // pixels
  // One more for the piece that is left over: 1366 pixels have 42 whole tiles and a part of the
  // 43rd. If nothing is left over, the last one stays empty.
  const int across = screen.w / tile + 1, down = screen.h / high + 1;
  std::vector<Uint8> tiles(size_t(across * down));
  const auto change = [&](SDL_Rect where) {
    if (!SDL_IntersectRect(&where, &screen, &where)) return;
    for (int y = where.y / high; y * high < where.y + where.h; ++y)
      for (int x = where.x / tile; x * tile < where.x + where.w; ++x) tiles[size_t(y * across + x)] = 1;
  };
  // Here the pixels of a texture have changed, which comparing the copies wouldn't show.
  std::ranges::for_each(lived_, change);
  auto last = last_copies.begin();
  for (Copy& copy : copies_) {
    const auto same = std::find_if(last, last_copies.end(),
                                   [&](const Copy& before) { return before.texture == copy.texture; });
    if (same == last_copies.end()) {
      change(copy.Seen());
      continue;
    }
    for (; last != same; ++last) change(last->Seen());
    // Keeps the copy as it was really drawn. The next frame is compared with that one, so many
    // tiny steps add up until they count, instead of being lost one by one.
    if (copy.IsNear(*last)) copy = *last;
    if (!(copy == *last)) change(copy.Seen()), change(last->Seen());
    ++last;
  }
  for (; last != last_copies.end(); ++last) change(last->Seen());

  changed_.clear();
  for (int y = 0; y < down; ++y)
    for (int x = 0; x < across; ++x) {
      // A run of marked tiles in this row. If a rectangle of the same width ends right above it,
      // that one grows: a block of 3 by 4 tiles becomes a single one of 96 by 64 pixels.
      const int first = x;
      while (x < across && tiles[size_t(y * across + x)]) ++x;
      if (x == first) continue;
      const SDL_Rect row{first * tile, y * high, (x - first) * tile, high};
      const auto above = std::ranges::find_if(changed_, [&](const SDL_Rect& each) {
        return each.x == row.x && each.w == row.w && each.y + each.h == row.y;
      });
      if (above != changed_.end())
        above->h += high;
      else
        changed_.push_back(row);
    }
  // Layers that fade are as large as the screen.
  if (fades_ != last_fades || (!fades_.empty() && !changed_.empty())) changed_.assign(1, screen);
  // What is turned or of another size is drawn in one piece: cut in two it wouldn't fit together.
  for (bool has_grown = true; std::exchange(has_grown, false);)
    for (const Copy& copy : copies_) {
      SDL_Rect whole = copy.Seen();
      const auto touched = std::ranges::find_if(
          changed_, [&](const SDL_Rect& each) { return SDL_HasIntersection(&each, &whole); });
      if (copy.IsPlain() || touched == changed_.end()) continue;
      SDL_Rect both;
      SDL_UnionRect(&*touched, &whole, &both);
      // The changed rectangle already holds the whole copy, so there is nothing to do. This also
      // lets the outer loop come to an end.
      if (SDL_RectEquals(&both, &*touched)) continue;
      const auto take = [&](const SDL_Rect& each) {
        if (!SDL_HasIntersection(&each, &whole)) return false;
        SDL_UnionRect(&each, &whole, &whole);
        return true;
      };
      // The rectangle grows with each one that it takes in and may then touch others, so it goes
      // on until none is taken. The result overlaps no other; but it may cut another turned copy,
      // hence the outer loop.
      while (std::erase_if(changed_, take) > 0) {
      }
      changed_.push_back(whole);
      has_grown = true;
    }
  // Tiles at the edge and whole copies may reach beyond the screen.
  for (SDL_Rect& each : changed_) SDL_IntersectRect(&each, &screen, &each);
}

// Puts a text and a line in place of the scene's copies, in the view that was set last. The line
// is 300 wide: with a part of 0.5, 150 of it are bright, and the whole length is laid over it at a
// fifth of its strength. It finds no changes itself, but the next Arrange compares with these
// copies.
void Painter::ArrangeProgress(double part) {
  const Object plain("");
  const Appearance shown{view_.Field(), view_.Shown()};
  copies_.clear();
  fades_.clear();
  Properties words;
  words.text = "str_drawing_pictures";
  words.fontsize = 28;
  const Picture text = pictures_.FromText(words);
  Add(plain, text.texture, {text.area.x + 512, text.area.y + 360, text.area.w, text.area.h}, shown);
  const Rect line{362, 400, 300, 4};
  SDL_Texture* texture = pictures_.FromLook("line", "", {line.w, line.h}, false).texture;
  Add(plain, texture, {line.x, line.y, line.w * part, line.h}, shown);
  Appearance rest = shown;
  rest.alp = 0.2;
  Add(plain, texture, line, rest);
}

void Painter::Visit(const Object& object, Appearance shown) {
  if (!object.visible || object.alp <= 0) return;
  if (is_alone_ && object.res.starts_with("assets/interface/")) return;
  // If each child faded by itself, those below would shine through those above. Within such a
  // group the inner opacities are multiplied into the copies instead, so the ranges never lie in
  // one another.
  const bool fades_as_one = object.alp < 1 && !object.children.empty() && !is_fading_ && !is_alone_;
  if (!fades_as_one) {
    shown.alp *= object.alp;
    return VisitAll(object, shown);
  }
  const size_t begin = copies_.size();
  is_fading_ = true;
  VisitAll(object, shown);
  is_fading_ = false;
  // A single copy has nothing to shine through it, so it takes the opacity itself and spares the
  // layers.
  if (copies_.size() - begin == 1) {
    Copy& alone = copies_[begin];
    alone.colour.a = Byte(alone.colour.a * object.alp / 255);
    if (alone.blend == SDL_BLENDMODE_NONE) alone.blend = SDL_BLENDMODE_BLEND;  // it was opaque
  } else if (copies_.size() > begin) {
    fades_.push_back({begin, copies_.size(), Byte(object.alp)});
  }
}

void Painter::VisitAll(const Object& object, Appearance shown) {
  const Scene& scene = platform_.scene();
  shown.space = shown.space * scene.LocalMatrix(object);
  // What is carried keeps its size and turn, but its origin is given in the field's coordinates,
  // wherever its parents are.
  if (object.carried_at) {
    const Point carried = view_.Field().Map(*object.carried_at);
    shown.space.x = carried.x;
    shown.space.y = carried.y;
  }
  shown.r *= object.color_r;
  shown.g *= object.color_g;
  shown.b *= object.color_b;
  if (object.crop) {
    // The clip is upright, so a turned crop counts with the box around it. It holds for the
    // children too, and if nothing is left, none of them is visited.
    const SDL_Rect crop = OnScreen(*object.crop, shown.space), around = shown.clip;
    if (!SDL_IntersectRect(&crop, &around, &shown.clip)) return;
  }

  const std::vector<Object*>& children = scene.InOrder(object);
  size_t child = 0;
  // Those with a negative pos_z come before the object and so lie beneath it. This relies on
  // InOrder giving them first.
  for (; child < children.size() && children[child]->pos_z < 0; ++child) Visit(*children[child], shown);
  Show(object, shown);
  for (; child < children.size(); ++child) Visit(*children[child], shown);
}

void Painter::Show(const Object& object, const Appearance& shown) {
  if (object.kind == Kind::text || object.kind == Kind::entry) {
    // Before the text, so that the mark lies beneath the letters.
    if (platform_.input().HasFocus(object)) ShowCaret(object, shown);
    const Picture text = pictures_.FromText(object);
    Add(object, text.texture, text.area, shown);
    return;
  }
  const Rect place =
      object.vertices.empty() ? platform_.scene().PictureRect(object) : Bounds(object.vertices);
  if (object.kind == Kind::particles) {
    if (!object.res.empty()) return ShowParticles(object, shown);
    const Rect usual{-60, -60, 120, 120};
    if (object.active)
      ShowLook(object, object.look.empty() ? "light" : object.look, place.w > 0 ? place : usual, shown);
    return;
  }
  if (object.look == "film" && ShowFilm(object, place, shown)) return;
  // The look stands in when there is no picture; while one is still coming, ShowPicture already
  // answers true, so the look doesn't flash up in between.
  if (ShowPicture(object, place, shown)) return;
  if (!object.look.empty() && place.w > 0) ShowLook(object, object.look, place, shown);
}

// Where the next letter comes, or, behind a marked text, what it replaces.
void Painter::ShowCaret(const Object& entry, Appearance shown) {
  Rect place = platform_.scene().PictureRect(entry);
  if (entry.marked) {
    shown.alp *= 0.4;
  } else {
    // Seen for 0.6 of every second.
    if (std::fmod(platform_.GameTime(), 1) > 0.6) return;
    place = {place.x + place.w + 1, place.y, 2, place.h};
  }
  Add(entry, pictures_.FromLook("line", "", {place.w, place.h}, false).texture, place, shown);
}

// The picture of the object itself, or that of the item whose name it bears.
const std::string& Painter::PathOf(const Object& object) const {
  const auto& named = platform_.scene().pictures;
  const auto item = object.res.empty() ? named.find(object.title) : named.end();
  return item != named.end() && object.title.starts_with("inv_") ? item->second : object.res;
}

bool Painter::ShowPicture(const Object& object, const Rect& place, const Appearance& shown) {
  const std::string& path = PathOf(object);
  if (path.empty()) return false;
  if (object.kind == Kind::grid) return ShowFrame(object, path, place, shown);

  const Size size{place.w, place.h};
  const bool is_moment = path.find('@') != path.npos;
  // Either would blur: what is small when it turns, and what is large when its room comes nearer.
  constexpr double largest_small = 50'000;  // square units
  const double area_shown = size.w * size.h;
  const bool is_turned = area_shown > 0 && shown.space.b != 0, is_near = shown.space.a > 1.2;
  const bool is_finer = area_shown < largest_small ? is_turned : is_near;
  // Parts take each other's place at round times, within a thousandth of a second: at none of these moments
  // one may look, or both would be seen, or neither.
  constexpr double beside = 0.005;
  // A clip that isn't played once, or isn't playing, counts as done, and its parts stand where
  // their last key puts them.
  const double acted = object.once && object.playing ? object.frame / frames_per_second + beside : when_done;
  const Picture picture =
      is_moment ? pictures_.FromMoment(path, size) : pictures_.FromFile(path, size, true, acted, is_finer);
  is_loading_ |= picture.is_coming && !is_moment;  // a moment is taken by and by, while the game goes on
  if (!picture.texture) return picture.is_coming;
  Rect area = place.w > 0 ? place : picture.area;
  const double part = object.length > 0 ? object.frame / (object.length * frames_per_second) : 0;
  if (object.look == "fill" || object.look == "drain") {  // from below, as high as it has come
    // With a quarter of the time gone, "fill" shows the lowest quarter of the picture and "drain"
    // the lower three. The texture is cut by the same part, so nothing is squeezed.
    const double high = object.look == "fill" ? part : 1 - part;
    const Rect shown_part{area.x, area.y + area.h * (1 - high), area.w, area.h * high};
    Add(object, picture.texture, shown_part, shown, {0, 1 - high, 1, high});
    return true;
  }
  // The picture reaches beyond its object by this margin, so the place has to grow by as much, or
  // it would be shown too small.
  area = WithMargin(area, picture.margin);
  Appearance glowing = shown;
  // Rises from nothing to full in the middle of the clip and sinks again; it isn't seen when the
  // clip stands.
  if (object.look == "glow") glowing.alp *= object.playing ? std::sin(part * std::numbers::pi) : 0;
  Add(object, picture, area, glowing);
  return true;
}

// In nine pieces: the corners keep their size, and what lies between them stretches.
bool Painter::ShowFrame(const Object& grid, const std::string& path, const Rect& place,
                        const Appearance& shown) {
  const Picture picture = pictures_.FromFile(path, {});
  is_loading_ |= picture.is_coming;
  if (!picture.texture) return picture.is_coming;
  const Rect own = picture.area;
  // Sixteen are four rows of four: the second gives the width of the corner and the fifth its
  // height. Otherwise the corners take nearly half of the picture: one 64 wide gives 31 to each
  // and 2 to the middle.
  const bool is_set = grid.vertices.size() == 16;
  const double corner_w = std::min(is_set ? grid.vertices[1].x - grid.vertices[0].x : own.w, own.w / 2 - 1);
  const double corner_h = std::min(is_set ? grid.vertices[4].y - grid.vertices[0].y : own.h, own.h / 2 - 1);
  double x[] = {place.x, place.x + corner_w, place.x + place.w - corner_w, place.x + place.w};
  double y[] = {place.y, place.y + corner_h, place.y + place.h - corner_h, place.y + place.h};
  const Matrix& m = shown.space;
  if (m.b == 0 && m.c == 0 && m.a * m.d != 0) {  // the pieces meet on whole pixels, without a gap
    // Rounded in pixels of the screen and then brought back, since Add applies the matrix again.
    // Hence the division, and the condition that neither scale is zero.
    for (double& at : x) at = (std::round(at * m.a + m.x) - m.x) / m.a;
    for (double& at : y) at = (std::round(at * m.d + m.y) - m.y) / m.d;
  }
  const double u[] = {0, corner_w / own.w, 1 - corner_w / own.w, 1};
  const double v[] = {0, corner_h / own.h, 1 - corner_h / own.h, 1};
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column)
      Add(grid, picture.texture, {x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]}, shown,
          {u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]});
  return true;
}

void Painter::ShowLook(const Object& object, const std::string& look, const Rect& place, Appearance shown) {
  const double part = object.length > 0 ? object.frame / (object.length * frames_per_second) : 0;
  const bool glow = look == "glow";
  if (glow && !object.playing) return;
  if (glow) shown.alp *= std::sin(part * std::numbers::pi);
  const auto add = [&](const std::string& name, Size size) {
    const Picture picture = pictures_.FromLook(name, object.title, size, &object == lit_);
    const Rect& area = picture.area;
    Add(object, picture.texture,
        {area.x + place.x + place.w / 2, area.y + place.y + place.h / 2, area.w, area.h}, shown);
  };
  if (glow) {
    const Size wider{1.25 * place.w, 1.25 * place.h};
    add("gleam", wider);  // also in the dark, where nothing shines by itself
    // The helper above holds this appearance by reference, so the second layer becomes light while
    // the first was laid as usual.
    shown.is_light = true;
    return add("glow", wider);
  }
  add(look, {place.w, place.h});

  if (!object.playing || (look != "clip" && look != "film")) return;
  const Rect line{place.x + 14, place.y + place.h - 13, place.w - 28, 3};
  Add(object, pictures_.FromLook("line", "", {line.w, line.h}, false).texture,
      {line.x, line.y, line.w * part, line.h}, shown);
}

void Painter::Add(const Object& object, const Picture& picture, const Rect& place, Appearance shown) {
  Add(object, picture.texture, place, shown);
  // The picture from before lies over the new one and vanishes as its fading goes to 0. The new
  // one is there at full strength from the start, so the ground never shines through.
  shown.alp *= picture.fading;
  if (picture.before) Add(object, picture.before, place, shown);
}

void Painter::Add(const Object& object, SDL_Texture* texture, const Rect& place, const Appearance& shown,
                  const Rect& part) {
  const Matrix& m = shown.space;
  // The lengths of the matrix's two axes are the scales, however it is turned.
  const double w = place.w * std::hypot(m.a, m.b), h = place.h * std::hypot(m.c, m.d);
  if (!texture || w <= 0 || h <= 0) return;
  const Point middle = m.Map({place.x + place.w / 2, place.y + place.h / 2});
  // A turn by less than a quarter, and mirroring for the rest.
  const double side = m.a < 0 ? -1 : 1;
  // Half a turn, with a and d at -1, becomes both flips and an angle of 0. So it can still be
  // drawn pixel by pixel.
  const bool upside_down = side * (m.a * m.d - m.b * m.c) < 0;
  Copy copy{
      .texture = texture,
      .place = {float(middle.x - w / 2), float(middle.y - h / 2), float(w), float(h)},
      .angle = std::atan2(side * m.b, side * m.a) * 180 / std::numbers::pi,
      .flip = SDL_RendererFlip((side < 0 ? SDL_FLIP_HORIZONTAL : 0) | (upside_down ? SDL_FLIP_VERTICAL : 0)),
      .colour = {Byte(shown.r), Byte(shown.g), Byte(shown.b), Byte(shown.alp)},
      .blend = object.blendmode == 2 ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND,
      .clip = shown.clip};
  if (shown.is_light) {
    copy.blend = SDL_BLENDMODE_MUL;
    // Multiplying leaves what is below as it was only if the colour goes down together with the
    // opacity; with the opacity alone, a fading light would brighten its place.
    copy.colour.r = copy.colour.g = copy.colour.b = copy.colour.a;
  }
  Uint32 format;
  int own_w, own_h;
  SDL_QueryTexture(texture, &format, nullptr, &own_w, &own_h);
  const int left = int(std::lround(part.x * own_w)), top = int(std::lround(part.y * own_h));
  // The edges are rounded, not the size, so the pieces of a frame meet in the texture as well.
  // None is narrower than a pixel.
  own_w = std::max(1, int(std::lround((part.x + part.w) * own_w)) - left);
  own_h = std::max(1, int(std::lround((part.y + part.h) * own_h)) - top);
  // Kept apart, because FindMoved needs the part in the pixels of the original texture, also after
  // Resize was given the copy.
  const SDL_Rect own_part = copy.part = {left, top, own_w, own_h};
  if (copy.blend == SDL_BLENDMODE_BLEND && copy.colour.a == 255 && copy.angle == 0 &&
      !SDL_ISPIXELFORMAT_ALPHA(format))
    copy.blend = SDL_BLENDMODE_NONE;
  // Shown as large as it is, a picture is sharp only on whole pixels.
  if (copy.angle == 0 && std::abs(w - own_w) <= 0.5 && std::abs(h - own_h) <= 0.5)
    copy.place = {std::round(copy.place.x), std::round(copy.place.y), float(own_w), float(own_h)};
  else if (!has_card_ && copy.angle == 0)
    pictures_.Resize(copy.texture, copy.part, copy.place);
  // Cover takes copies out of the list, which would shift the positions that a fade holds. So it
  // is left out within a group and after the first one.
  if (copy.blend == SDL_BLENDMODE_NONE && copy.IsPlain() && !is_fading_ && fades_.empty())
    Cover(copy.Seen(), copies_.size());
  copies_.push_back(copy);
  if (const std::vector<SDL_Rect>* moved = pictures_.MovedIn(texture)) FindMoved(*moved, own_part, copy);
}

// By day nobody sees the night's picture below.
void Painter::Cover(const SDL_Rect& area, size_t end) {
  const auto is_covered = [&](const Copy& below) {
    const SDL_Rect seen = below.Seen();
    SDL_Rect both;
    // If the union is no larger than the area, the copy lies wholly within it. One of which
    // nothing is seen goes too.
    SDL_UnionRect(&seen, &area, &both);
    if (SDL_RectEquals(&both, &area)) covered_.push_back(below.texture);
    return bool(SDL_RectEquals(&both, &area));
  };
  const auto last = copies_.begin() + long(end);
  copies_.erase(std::remove_if(copies_.begin(), last, is_covered), last);
}

void Painter::FindMoved(const std::vector<SDL_Rect>& moved, const SDL_Rect& part, const Copy& copy) {
  // The moved places would have to be turned or mirrored as well, so the whole copy counts as
  // changed.
  if (copy.angle != 0 || copy.flip != SDL_FLIP_NONE) return lived_.push_back(copy.Seen());
  const double wider = double(copy.place.w) / part.w, higher = double(copy.place.h) / part.h;
  // Of another size, a pixel is mixed with its neighbours.
  const int beside = wider == 1 && higher == 1 ? 0 : 1 + int(std::ceil(std::max(wider, higher)));
  for (const SDL_Rect& each : moved) {
    const int left = int(std::floor(copy.place.x + (each.x - part.x) * wider)) - beside;
    const int top = int(std::floor(copy.place.y + (each.y - part.y) * higher)) - beside;
    // The left edge was rounded down, so a pixel is added: from 10.6 and 3 wide it reaches 13.6,
    // and 10 and 3 alone would end at 13.
    SDL_Rect seen{left, top, int(std::ceil(each.w * wider)) + 1 + 2 * beside,
                  int(std::ceil(each.h * higher)) + 1 + 2 * beside};
    if (SDL_IntersectRect(&seen, &copy.clip, &seen)) lived_.push_back(seen);
  }
}

void Painter::Repeat() { Repeat({0, 0, int(Screen().w), int(Screen().h)}); }

// Draws the stored copies within the piece. If anything fades, the piece has to be the whole
// screen, since the finished layer is copied over all of it; FindChanges sees to that.
void Painter::Repeat(const SDL_Rect& piece) {
  // It may be a texture itself, so it is remembered before the layers become the target.
  SDL_Texture* const screen = SDL_GetRenderTarget(renderer_);
  if (fades_.empty()) {
    without_.reset(), with_.reset();
  } else {
    for (Texture* layer : {&without_, &with_}) FitToScreen(*layer);
    SDL_SetRenderTarget(renderer_, without_.get());
  }
  SDL_RenderSetClipRect(renderer_, nullptr);
  SDL_SetRenderDrawColor(renderer_, 0, 0, 0, is_alone_ ? 0 : 255);
  // Without mixing, so that a transparent ground replaces what was there.
  SDL_SetRenderDrawBlendMode(renderer_, SDL_BLENDMODE_NONE);
  SDL_RenderFillRect(renderer_, &piece);
  size_t next = 0;
  // The ranges follow one another without overlapping. What lies between them is put straight onto
  // the layer.
  for (const Fade& fade : fades_) {
    Put(next, fade.begin, piece);
    Put(fade);
    next = fade.end;
  }
  Put(next, copies_.size(), piece);
  if (fades_.empty()) return;
  SDL_SetRenderTarget(renderer_, screen);
  SDL_SetTextureBlendMode(without_.get(), SDL_BLENDMODE_NONE);
  SDL_RenderCopy(renderer_, without_.get(), nullptr, nullptr);
}

void Painter::Put(size_t begin, size_t end, const SDL_Rect& piece) {
  SDL_Rect clip{};
  for (size_t i = begin; i < end; ++i) {
    const Copy& copy = copies_[i];
    SDL_Rect seen = copy.Seen();
    if (!SDL_HasIntersection(&seen, &piece)) continue;
    SDL_IntersectRect(&copy.clip, &piece, &seen);
    if (!SDL_RectEquals(&clip, &seen)) SDL_RenderSetClipRect(renderer_, &(clip = seen));
    // Colour, opacity and blending belong to the texture and not to the copy. One texture can have
    // several copies, so they are set anew each time.
    SDL_SetTextureColorMod(copy.texture, copy.colour.r, copy.colour.g, copy.colour.b);
    SDL_SetTextureAlphaMod(copy.texture, copy.colour.a);
    SDL_SetTextureBlendMode(copy.texture, copy.blend);
    SDL_RenderCopyExF(renderer_, copy.texture, &copy.part, &copy.place, copy.angle, nullptr, copy.flip);
  }
  // The layers are copied after this and must not be cut by the last clip.
  SDL_RenderSetClipRect(renderer_, nullptr);
}

// Copies what is there so far, puts the group onto that copy, and lays it back with the group's
// opacity. With 128, half of the group is seen, and where it drew nothing the picture stays as it
// was. At the end without_ is the target again, which Repeat counts on for what follows.
void Painter::Put(const Fade& fade) {
  const auto lay = [this](const Texture& layer, const Texture& on, SDL_BlendMode blend, Uint8 alp) {
    SDL_SetRenderTarget(renderer_, on.get());
    SDL_SetTextureBlendMode(layer.get(), blend);
    SDL_SetTextureAlphaMod(layer.get(), alp);
    SDL_RenderCopy(renderer_, layer.get(), nullptr, nullptr);
  };
  lay(without_, with_, SDL_BLENDMODE_NONE, 255);
  Put(fade.begin, fade.end, {0, 0, int(Screen().w), int(Screen().h)});
  lay(with_, without_, SDL_BLENDMODE_BLEND, fade.alp);
}

void Painter::FitToScreen(Texture& layer) const {
  const int w = int(Screen().w), h = int(Screen().h);
  int own_w = 0, own_h = 0;
  if (layer) SDL_QueryTexture(layer.get(), nullptr, nullptr, &own_w, &own_h);
  // Also true when there is no layer yet, as its size is then 0.
  if (own_w != w || own_h != h)
    layer.reset(SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET, w, h));
}

}  // namespace player
