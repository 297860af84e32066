// Who is who in a talk. People are told by the pose in which they speak: "selvane", "selvane_asks".
#pragma once

#include <utility>

inline constexpr char heroine[] = "selvane";

// What has been done to somebody is seen before he speaks, too; what he will feel is not.
inline constexpr const char* lasting_states[] = {"kathleen_glows", "rivoru_bandaged", "rivoru_hurt",
                                                 "selvane_bends"};

// With which face the heroine hears whom: a client, a thief, somebody who is afraid. The first that fits.
inline constexpr std::pair<const char*, const char*> faces_for[] = {
    {"kathleen_glows", "selvane_cares"}, {"rivoru_bandaged", "selvane_cares"},
    {"rivoru_begs", "selvane_worries"},  {"rivoru_confesses", "selvane_worries"},
    {"rizidur", "selvane_asks"},         {"russell", "selvane_doubts"},
    {"tobrin", "selvane_doubts"}};

// His elbow is on the ground beside him.
inline constexpr char who_lies[] = "rivoru_hurt";
