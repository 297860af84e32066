// A picture in which something lives: what tools/living.py has taken out of a drawing is laid over the rest
// where it is now.
#pragma once

#include <future>
#include <memory>
#include <string>
#include <vector>

#include "player/canvas.h"
#include "player/mosaic.h"
#include "player/movements.h"

namespace player {

class Living {
 public:
  static std::shared_ptr<Living> Load(const std::string& file);  // none: nothing lives in that picture

  Surface Still();                     // the picture without what lives in it, as it is drawn
  void Fit(const SDL_Surface& still);  // to the size in which that is shown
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
    SDL_Rect box{};  // in the pixels of the whole
  };
  struct Cover {  // what lies before some parts
    Layer layer;
    Mosaic<Uint8> hidden = {};
  };
  struct Part {
    Layer picture;
    int cover = -1;
    Mosaic<Uint32> inks = {};       // colours are as strong as they are seen
    Matrix space = {};              // from these to the pixels of the whole: some are seen larger
    std::vector<Uint8> light = {};  // for each square of its picture how much it changes what is below
    double step = 0;                // pixels; nobody sees it move by less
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

  Surface Fit(Layer& layer, Matrix* larger = nullptr) const;
  void Fit(Part& part) const;
  int LightIn(const Part& part, SDL_Rect where) const;
  void FindTiles(Part& part) const;
  size_t FindChanges(double seconds, double acted, double look);  // tells how many pixels are to be painted
  void PaintAll();
  void Paint(const Piece& piece);
  void Lay(const Part& part, int x, int y, Uint32* to, int pitch) const;

  std::string data_;  // the file, as long as something in it is still to be unpacked
  std::string_view still_;
  std::vector<Cover> covers_;
  std::vector<Part> parts_;
  std::vector<Uint32> below_;                  // the still picture
  std::vector<Uint32> fresh_;                  // what is painted, to be shown next
  int w_ = 0, h_ = 0, across_ = 0, down_ = 0;  // pixels, and tiles
  bool is_opaque_ = true;
  Size drawn_, scale_;         // the still picture as it was drawn, and how much of that it has now
  double painted_ = -1;        // seconds
  std::vector<Piece> pieces_;  // what has changed since then
  std::future<void> painter_;  // the last: it must end before the rest goes
};

}  // namespace player
