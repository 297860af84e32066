// How a mouth says something: a vowel opens it, each in its own way, m, b and p shut it, and so does a pause.
#pragma once

#include <string>
#include <vector>

// As they stand side by side in the drawing of whoever speaks; the shut one is in his face.
enum class Mouth { shut, half_open, open, round };

struct Spoken {
  double time;
  Mouth mouth;
};

// Each shape that it takes, and when. It ends shut.
std::vector<Spoken> MouthThatSays(const std::string& text, double seconds);
