// The textures that a frame is put together from: loaded or painted when they are first needed, and
// dropped when they have not been shown for a while.
#pragma once

#include <future>
#include <memory>
#include <set>
#include <string>
#include <unordered_map>

#include "platform/platform.h"
#include "player/fonts.h"
#include "player/images.h"
#include "player/looks.h"
#include "player/movements.h"

namespace player {

class Sitting;

struct DestroyTexture {
  void operator()(SDL_Texture* texture) const;
};
using Texture = std::unique_ptr<SDL_Texture, DestroyTexture>;

struct Picture {
  SDL_Texture* texture = nullptr;  // none: nothing to show
  Rect area;                       // its own place around the origin
  Size margin;                     // by these parts of its size it reaches further on each side
  bool is_coming = false;          // there is nothing to show yet
  Living* living = nullptr;        // moves in it
  SDL_Texture* before = nullptr;   // what was shown before anything moved, and how strong that still is
  double fading = 0;
};

class Pictures {
 public:
  // Pictures are drawn and large files loaded beside the game, and can be shown a moment later.
  Pictures(SDL_Renderer* renderer, Platform& platform, Drawer& drawer);

  // Before each frame. What was painted for another size of the screen is stretched until it is painted anew.
  void Begin(double pixels_per_unit);
  void LookTo(double side) { look_ = side; }  // from -1 to 1: living pictures show their depth

  // The picture of a path without its ending; 0 x 0: as large as it is. What lives in it moves only where it
  // is seen; a clip that plays tells since when. What is turned or seen from near keeps more of its pixels,
  // or it would blur.
  Picture FromFile(const std::string& path, Size size, bool is_seen = true, double acted = when_done,
                   bool is_finer = false);
  // The same for a film: what it has shown goes at once, since it is large and won't come again soon.
  Picture FromFilm(const std::string& path, Size size, bool is_seen, double acted);
  // A light that falls only on what another picture shows. Each turn of the light is another picture.
  Picture FromLight(const std::string& light, int turn, const std::string& on, Size size);
  Picture FromMoment(const std::string& picture, Size size);  // as Platform::take_to tells
  Picture FromText(const Properties& text);
  Picture FromLook(const std::string& look, const std::string& title, Size size, bool lit);

  // For the processor, changing a picture's size takes longer than all else: what keeps the size in which it
  // is shown gets a texture of that size.
  void Resize(SDL_Texture*& texture, SDL_Rect& part, SDL_FRect& place);

  void LetStand(const std::vector<SDL_Texture*>& textures) { standing_ = textures; }  // in the next frame
  // Where something has moved in that picture since the last frame.
  const std::vector<SDL_Rect>* MovedIn(SDL_Texture* texture) const;
  // How many of the pictures that this frame asked for are still to be drawn.
  int BeingDrawn() const { return being_drawn_; }
  int BeingLoaded() const { return being_loaded_; }
  int BeginningToLive() const { return beginning_to_live_; }

 private:
  struct Kept {
    Texture texture;
    Rect area;
    Size margin;
    bool is_coming = true;
    std::future<Image> loaded;
    std::shared_ptr<Living> living;
    std::string parts;  // the file of what will live in it
    bool has_parts = false;
    Texture before;  // while it fades
    long began = 0;  // the frame in which that began
    std::shared_ptr<Sitting> sitting;
    double scale = 0;  // for which it is made
    bool is_finer = false;
    long shown = 0;  // the last frame that had it
    long lived = 0;  // the last frame in which it was to live
    bool rests = false;
    bool is_over = false;   // it shows how a clip has ended that plays again
    bool is_brief = false;  // goes as soon as it isn't shown
  };

  void FindKey(const std::string& path, Size size);
  // The picture under the key that was put together last; `make` fills it in as long as it is coming.
  template <class Make>
  Picture Get(Make make, bool is_finer = false);
  void Keep(Kept& kept, const SDL_Surface& painted, const Rect& area, bool is_opaque);
  void Keep(Kept& kept, const Canvas& canvas);
  void Keep(Kept& kept, const std::string& path, const Image& image);
  void LogOnce(const std::string& line);

  SDL_Renderer* renderer_;
  Platform& platform_;
  const Strings& strings_;
  Fonts fonts_;
  std::unordered_map<std::string, Kept> kept_;
  std::string key_;
  std::set<std::string> logged_;
  Drawer& drawer_;
  int being_drawn_ = 0, being_loaded_ = 0, beginning_to_live_ = 0;
  std::vector<std::pair<SDL_Texture*, std::vector<SDL_Rect>>> moved_;
  std::vector<SDL_Texture*> standing_;
  long last_sitting_ = 0;  // the frame in which it began
  double scale_ = 0, look_ = 0;
  long frame_ = 0;
};

}  // namespace player
