// Draws the scene: puts each frame together from pictures, and shows them.
#pragma once

#include "platform/platform.h"
#include "player/pictures.h"

namespace player {

struct FreeRenderer {
  void operator()(SDL_Renderer* renderer) const { SDL_DestroyRenderer(renderer); }
};
using Renderer = std::unique_ptr<SDL_Renderer, FreeRenderer>;

// How the field, or an area, lies on a screen: as large as it fits, in the middle.
class View {
 public:
  View() = default;
  View(Size screen, const Rect& area);

  Point ToField(Point on_screen) const { return field_.Unmap(on_screen); }
  const Matrix& Field() const { return field_; }
  double Scale() const { return field_.a; }
  const SDL_Rect& Shown() const { return shown_; }

 private:
  Matrix field_;
  SDL_Rect shown_{};
};

Rect Scaled(const Rect& rect, double by);        // around its middle
Rect WithMargin(const Rect& area, Size margin);  // as Picture tells it
// The upright rectangle on the screen that holds an area.
SDL_Rect OnScreen(const Rect& area, const Matrix& space);

class Painter {
 public:
  Painter(SDL_Renderer* renderer, Platform& platform, Drawer& drawer);

  void Draw();                                                 // the scene as it stands
  void DrawPlace(const std::string& place, const Rect& area);  // alone
  // `Draw` in two steps: `Arrange` finds the pictures that the scene shows, and `Repeat` draws these. False:
  // nothing has changed.
  bool Arrange();
  void ArrangeProgress(double part);  // in place of a scene whose pictures are still to come
  void Repeat();
  void Repeat(const SDL_Rect& piece);  // that alone, when the rest of the screen is still there
  const std::vector<SDL_Rect>& Changed() const { return changed_; }  // by the last Arrange
  bool HasCard() const { return has_card_; }                         // the computer has one for graphics
  double Scale() const { return view_.Scale(); }                     // pixels for a unit
  // How many pictures the scene as it was drawn last still lacks.
  int BeingDrawn() const { return pictures_.BeingDrawn(); }
  bool IsLoading() const { return is_loading_; }
  bool IsComplete() const {
    return pictures_.BeingDrawn() + pictures_.BeingLoaded() + pictures_.BeginningToLive() == 0;
  }

 private:
  // How an object appears, with all that it gets from those above it.
  struct Appearance {
    Matrix space;  // to the screen
    SDL_Rect clip;
    double r = 1, g = 1, b = 1, alp = 1;
    bool is_light = false;  // that multiplies what it falls on
  };
  // A picture on the screen.
  struct Copy {
    SDL_Texture* texture;
    SDL_Rect part;
    SDL_FRect place;
    double angle;
    SDL_RendererFlip flip;
    SDL_Color colour;
    SDL_BlendMode blend;
    SDL_Rect clip;
    bool operator==(const Copy& other) const;
    bool IsPlain() const;                  // neither turned nor of another size than its part
    SDL_Rect Seen() const;                 // where it lies, at most
    bool IsNear(const Copy& other) const;  // nobody sees the difference
  };

  // Copies that fade as one picture: what lies behind them shows through the whole, not through each.
  struct Fade {
    size_t begin, end;
    Uint8 alp;
    bool operator==(const Fade&) const = default;
  };

  Size Screen() const;
  void FindChanges(const std::vector<Copy>& last_copies, const std::vector<Fade>& last_fades);
  bool Arrange(const Object& object, const Matrix& space);
  void FollowPointer();
  void Visit(const Object& object, Appearance shown);
  void VisitAll(const Object& object, Appearance shown);
  void Show(const Object& object, const Appearance& shown);
  void ShowCaret(const Object& entry, Appearance shown);
  const std::string& PathOf(const Object& object) const;
  bool ShowPicture(const Object& object, const Rect& place, const Appearance& shown);
  bool ShowFilm(const Object& film, const Rect& place, const Appearance& shown);
  bool ShowFrame(const Object& grid, const std::string& path, const Rect& place, const Appearance& shown);
  void ShowParticles(const Object& source, const Appearance& shown);
  void ShowSparkle(const Object& source, const Object& thing, const Appearance& shown);
  void ShowLook(const Object& object, const std::string& look, const Rect& place, Appearance shown);
  void Add(const Object& object, const Picture& picture, const Rect& place, Appearance shown);
  // `part` of the texture, from 0 to 1 each way.
  void Add(const Object& object, SDL_Texture* texture, const Rect& place, const Appearance& shown,
           const Rect& part = {0, 0, 1, 1});
  void Cover(const SDL_Rect& area, size_t end);  // as many of the first copies as lie there
  void FindMoved(const std::vector<SDL_Rect>& moved, const SDL_Rect& part, const Copy& copy);
  void Put(size_t begin, size_t end, const SDL_Rect& piece);
  void Put(const Fade& fade);
  void FitToScreen(Texture& layer) const;

  SDL_Renderer* renderer_;
  bool has_card_;
  Platform& platform_;
  Pictures pictures_;
  View view_;
  double look_ = 0, looked_ = 0;  // where the player looks, from -1 to 1, and since when
  bool is_loading_ = false;       // what is to be seen now, not what comes next
  bool is_alone_ = false;         // a place, without anything behind it and without signs for the player
  const Object* lit_ = nullptr;
  std::vector<Copy> copies_;
  std::vector<Fade> fades_;
  std::vector<SDL_Texture*> covered_;      // by another picture, so that they needn't live
  std::vector<SDL_Rect> lived_, changed_;  // where pictures have moved in themselves; where anything has
  bool is_fading_ = false;
  Texture without_, with_;  // the picture so far, without and with what fades in it
};

}  // namespace player
