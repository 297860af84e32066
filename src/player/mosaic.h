// Pixels in small squares, as parts of a picture that lives are kept: most of them are empty.
#pragma once

#include <SDL.h>

#include <algorithm>
#include <cstring>
#include <map>
#include <vector>

namespace player {

// Each square has one more column and row, which are the next one's: so whoever mixes a pixel with its
// neighbours finds them beside it. Those of one colour are kept once.
template <class Pixel>
class Mosaic {
 public:
  static constexpr int side = 16, pitch = side + 1;

  Mosaic() = default;
  template <class PixelAt>
  Mosaic(int w, int h, PixelAt pixel_at);

  int W() const { return w_; }
  int H() const { return h_; }
  bool IsEmpty(int column, int row) const { return begin_[size_t(row * across_ + column)] == 0; }
  const Pixel* At(unsigned x, unsigned y) const {
    return &pixels_[begin_[y / side * unsigned(across_) + x / side] + y % side * pitch + x % side];
  }

  // A piece of a line, which may reach beyond it, laid together from its squares. None: nothing is there.
  static constexpr int longest = 33;
  struct Room {
    Pixel pixels[(longest / side + 1) * side];
  };
  const Pixel* Line(int x, int y, Room& room) const;

 private:
  int w_ = 0, h_ = 0, across_ = 0;
  std::vector<Uint32> begin_;  // of each square; 0 is the empty one
  std::vector<Pixel> pixels_;
};

template <class Pixel>
template <class PixelAt>
Mosaic<Pixel>::Mosaic(int w, int h, PixelAt pixel_at)
    : w_(w), h_(h), across_((w + side - 1) / side), begin_(size_t(across_ * ((h + side - 1) / side))) {
  constexpr Uint32 size = pitch * pitch;
  std::map<Pixel, Uint32> plain{{Pixel{}, 0}};
  Uint32 end = size;
  const auto each_square = [&](auto visit) {
    for (size_t i = 0; i < begin_.size(); ++i) {
      const int x = int(i) % across_ * side, y = int(i) / across_ * side;
      visit(begin_[i], x, y, std::min(pitch, w - x), std::min(pitch, h - y));
    }
  };
  // First it finds how many there are, for they are many.
  each_square([&](Uint32& begin, int x, int y, int wide, int high) {
    const Pixel first = pixel_at(x, y);
    bool is_plain = first == Pixel{} || (wide == pitch && high == pitch);
    for (int row = 0; is_plain && row < high; ++row)
      for (int i = 0; is_plain && i < wide; ++i) is_plain = pixel_at(x + i, y + row) == first;
    const auto known = is_plain ? plain.find(first) : plain.end();
    if (known != plain.end()) return void(begin = known->second);
    begin = end;
    if (is_plain) plain[first] = end;
    end += size;
  });
  pixels_.resize(end);
  each_square([&](Uint32 begin, int x, int y, int wide, int high) {
    for (int row = 0; begin > 0 && row < high; ++row)
      for (int i = 0; i < wide; ++i) pixels_[begin + size_t(row * pitch + i)] = pixel_at(x + i, y + row);
  });
}

template <class Pixel>
const Pixel* Mosaic<Pixel>::Line(int x, int y, Room& room) const {
  if (y < 0 || y >= h_ || x >= w_ || x <= -longest) return nullptr;
  const int first = (x + 4 * side) / side - 4;  // also to the left of it
  Uint32 begin[longest / side + 1], any = 0;
  for (int i = 0; i <= longest / side; ++i) {
    const int column = first + i;
    begin[i] = column >= 0 && column < across_ ? begin_[size_t(y / side * across_ + column)] : 0;
    any |= begin[i];
  }
  if (any == 0) return nullptr;
  for (int i = 0; i <= longest / side; ++i)
    std::memcpy(room.pixels + i * side, &pixels_[begin[i] + size_t(y % side * pitch)], side * sizeof(Pixel));
  return room.pixels + (x - first * side);
}

}  // namespace player
