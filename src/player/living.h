// A picture in which something lives: what tools/living.py has taken out of a drawing is laid over the rest
// where it is now.
#pragma once

#include <future>
#include <memory>
#include <string>
#include <vector>

#include "player/canvas.h"
#include "player/movements.h"

namespace player {

class Living {
 public:
  static std::shared_ptr<Living> Load(const std::string& file);  // none: nothing lives in that picture

  Surface Still();                     // the picture without what lives in it, as it is drawn
  void Fit(const SDL_Surface& still);  // to the size in which that is shown
  // Brings a texture of that size to the moment: the first time at once, and then as soon as that has been
  // painted beside the game. False: nothing has changed.
  bool Show(double seconds, SDL_Texture* texture);

 private:
  struct Step {
    int x, y;
  };
  // A piece of the picture. Places count in the pixels of the whole, and colours are as strong as they are
  // seen.
  struct Layer {
    SDL_Rect box{};
    std::string_view drawn;
    std::vector<Uint32> pixels = {};
    std::vector<Uint8> cells = {};  // for each of its squares whether anything is there

    bool HasInk(SDL_Rect where) const;
    void Read(Step at, Step step, Uint32* inks) const;
  };
  struct Part {
    Layer picture, cover;  // the second one is as strong as what lies before the part
    int carrier = -1;
    Point around;
    double phase = 0;
    std::vector<Movement> movements = {};
    Pose pose{.alp = 0};
    std::vector<Uint8> tiles = {};  // for each of the whole whether it shows a piece of the part
  };

  struct Piece {  // some tiles side by side
    SDL_Rect place;
    size_t from;  // among the fresh pixels
  };

  void Fit(Layer& layer) const;
  void FindTiles(Part& part) const;
  std::vector<Piece> Paint(double seconds);  // what has changed since the last time
  void Paint(const Piece& piece);
  void Lay(const Part& part, int x, int y, Uint32* to, int pitch) const;

  std::string data_;  // the file, as long as something in it is still to be unpacked
  std::string_view still_;
  std::vector<Part> parts_;
  std::vector<Uint32> below_;                  // the still picture
  std::vector<Uint32> fresh_;                  // what is painted, to be shown next
  int w_ = 0, h_ = 0, across_ = 0, down_ = 0;  // pixels, and tiles
  bool is_opaque_ = true;
  Size drawn_, scale_;   // the still picture as it was drawn, and how much of that it has now
  double painted_ = -1;  // seconds
  std::future<std::vector<Piece>> next_;  // the last: it must end before the rest goes
};

}  // namespace player
