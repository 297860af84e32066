// What the makers of sounds share. A sound is stereo, 44100 samples a second.
#pragma once

#include <array>
#include <cmath>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

constexpr double rate = 44100;

using Channel = std::vector<float>;

struct Sound {
  std::array<Channel, 2> channels;
  bool loop = false;  // it goes on from its end to its start
  double volume = 0;  // decibel against others of its kind
};

// A mistake in a source; it ends the build with the place where it stands.
struct Mistake : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// The same numbers on every machine.
class Dice {
 public:
  explicit Dice(const std::string& seed) {
    for (const char c : seed) state_ = (state_ ^ uint8_t(c)) * 1099511628211u;
  }
  double Next() {  // 0..1
    state_ = state_ * 6364136223846793005u + 1442695040888963407u;
    return double(state_ >> 11) / double(1ull << 53);
  }
  double Between(double low, double high) { return low + (high - low) * Next(); }

 private:
  uint64_t state_ = 14695981039346656037u;
};

inline double Factor(double decibel) { return std::pow(10, decibel / 20); }
inline double Decibel(double factor) { return 20 * std::log10(factor + 1e-9); }

std::vector<std::vector<std::string>> ReadLines(
    const std::string& file);  // words; none where only a remark stands
double NumberAt(const std::vector<std::string>& words, size_t at, int least, int most);

// noise.cpp
void ReadNoise(const std::string& file);  // only to find its mistakes
Sound MakeNoise(const std::string& file);

// finish.cpp. Loudness as broadcasters measure it (ITU-R BS.1770), in LUFS.
double Loudness(const Sound& sound);       // of the whole
double LoudestMoment(const Sound& sound);  // of its loudest 0.4 s
void WriteOgg(const Sound& sound, const std::string& file, float quality);
