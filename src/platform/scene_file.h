// The artists' scene files: XML trees of named objects.
//
//   <scene>
//     <sprite name="zz_desktop" size="740,500" look="zone" title="zz_desktop">
//       <sprite name="spr_desktop_note" at="-110,136" size="150,104" input="on" look="note"/>
//     </sprite>
//   </scene>
//
// The element is the object's kind; an object inside another is attached to it, the others wait detached. A
// drawing named like its object and lying beside the file is used for it. Where the file gives no place or
// size, the drawing does: in its viewBox it stands as in the picture of its room or zone.
//
// What moves by itself says so: `drift`, `wander`, `sway` or `flicker` (scene_file.cpp tells what they mean).
#pragma once

#include <string>

#include "platform/scene.h"

// Brings the objects of the file at the path (without its ending) into the scene, afresh in place of
// any that are left. Throws BadFile. False when there is no such file.
bool LoadScene(Scene& scene, const std::string& path);

// One attribute of such a file, for an object that is there already. Answers what is wrong with it, or "".
std::string SetAttribute(Object& object, const std::string& key, const std::string& value);

// Lets objects that are made from now on find the pictures of a folder by their names.
void AddPictures(Scene& scene, const std::string& folder);
