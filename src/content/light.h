#pragma once

#include "platform/scene.h"

// A sprite of that name lies over the thing and shows the same picture.
Object& CoverWith(Scene& scene, const std::string& thing, const std::string& cover);

// The thing's own picture, added to it: so it lights up. Dark at first; nothing when the scene file has one.
void NeedLight(Scene& scene, const std::string& thing, const std::string& light);
