// How a mouth says something: a vowel opens it, each in its own way, m, b and p shut it, and so does a pause.
#pragma once

#include <string>
#include <vector>

#include "platform/object.h"

// For `scale_xy` of the open mouth, which lies over the shut one. It ends shut.
std::vector<Key> MouthThatSays(const std::string& text, double seconds);
