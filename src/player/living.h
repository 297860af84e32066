// A picture in which something lives: what tools/drawing/living.py has taken out of a drawing is laid over
// the rest where it is now.
#pragma once

#include <chrono>
#include <future>
#include <memory>
#include <string>
#include <vector>

#include "player/canvas.h"
#include "player/mosaic.h"
#include "player/movements.h"

namespace player {

// Something beside the game, which would wait for it.
template <class Result>
bool IsUnderWay(const std::future<Result>& work) {
  return work.valid() && work.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

class Living {
 public:
  static std::shared_ptr<Living> Load(const std::string& file);  // none: nothing lives in that picture

  Surface Still();  // the picture without what lives in it, as it is drawn
  // To the size in which that is shown, and ready for the moment at which it will be.
  void Fit(const SDL_Surface& still, double seconds, double acted);
  // Brings a texture of that size to the moment: the first time at once, and then as soon as that has been
  // painted beside the game. Tells where it has changed. `acted` are the seconds since its clip began.
  // `look`, from -1 to 1: what is near moves to the left of what is far.
  std::vector<SDL_Rect> Show(double seconds, double acted, double look, SDL_Texture* texture);
  // A group without a picture that carries nothing moves the whole, as a film's camera does. Ways are parts
  // of its width and height.
  Matrix Camera(double acted) const;

 private:
  struct Tile {
    Uint8 light;      // how much a part changes it
    Uint8 shown = 0;  // how much of that part was seen there last
  };
  struct Layer {
    Rect place{};  // in the still picture as it was drawn
    std::string_view drawn;
  };
  struct Fitted {
    Surface picture;
    SDL_Rect box{};     // in the pixels of the whole
    Matrix space = {};  // from its own to these: some are seen larger
  };
  struct Cover {  // what lies before some parts
    Layer layer;
    int carrier = -1;  // that it moves with; or it stands there
    SDL_Rect box{};
    Mosaic<Uint8> hidden = {};
  };
  struct Look {
    SDL_Rect box{};
    Matrix space = {};
    Mosaic<Uint32> inks = {};       // colours are as strong as they are seen
    std::vector<Uint8> light = {};  // for each square how much it changes what is below
    double step = 0;                // pixels; nobody sees it move by less
  };
  struct Part {
    Layer picture;
    int covers[2] = {-1, -1};
    // A film has hundreds of parts, each for a moment: they are unpacked beside the game just before, and go
    // soon after. What is coming belongs to the unpacker until that has ended.
    std::unique_ptr<Look> look = {}, coming = {};
    double expected = 0;  // until when it is seen, as far as that is known
    int carrier = -1;
    Point around;
    double phase = 0;
    std::vector<Movement> movements = {};
    Pose pose{.alp = 0};  // as it is shown
    SDL_Rect reach{};     // the tiles of the whole on which it lies now
    std::vector<Tile> tiles = {};
  };

  struct Piece {  // some tiles side by side
    SDL_Rect place;
    size_t from;  // among the fresh pixels
  };

  Fitted Fit(const Layer& layer, bool can_be_larger) const;
  std::unique_ptr<Look> LookOf(const Layer& layer) const;
  // Has unpacked what is seen now or in a moment. False: some that is seen now is still to come.
  bool LookAhead(double seconds, double acted);
  // How much it hides of the pixels of a tile's line; none: of none.
  const Uint8* HiddenBy(const Cover& cover, int x, int y, Mosaic<Uint8>::Room& room) const;
  static int LightIn(const Look& look, SDL_Rect where);
  void FindTiles(Part& part) const;
  size_t FindChanges(double seconds, double acted, double look);  // tells how many pixels are to be painted
  void PaintAll();
  void Paint(const Piece& piece);
  void Lay(const Part& part, int x, int y, Uint32* to, int pitch) const;

  std::string data_;  // the file
  std::string_view still_;
  std::vector<Cover> covers_;
  std::vector<Part> parts_;
  std::vector<Uint32> below_;                  // the still picture
  std::vector<Uint32> fresh_;                  // what is painted, to be shown next
  int w_ = 0, h_ = 0, across_ = 0, down_ = 0;  // pixels, and tiles
  bool is_opaque_ = true;
  Size drawn_, scale_;         // the still picture as it was drawn, and how much of that it has now
  double painted_ = -1;        // seconds
  double acted_ = -1;          // of its clip, as it is painted
  std::vector<Piece> pieces_;  // what has changed since then
  std::future<void> unpacker_, painter_;  // the last: they must end before the rest goes
};

}  // namespace player
