#pragma once

#include "platform/scene.h"

// The thing's own picture, added to it: so it lights up. Dark at first; nothing when the scene file has one.
void NeedLight(Scene& scene, const std::string& thing, const std::string& light);
