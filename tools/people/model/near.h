// Draws what is very near to us, from one line, and tells where things are in its picture.
#pragma once
#include <iosfwd>

// hand FILE FINE LEFT TOP WIDE HIGH WHO POSE WORDS: with so many pixels for a unit, what lies in that box
void DrawHand(std::istream& orders, std::ostream& told);
// sleeve FILE FINE LEFT TOP WIDE HIGH WHO WORDS: of somebody who talks
void DrawSleeve(std::istream& orders, std::ostream& told);
// arm FILE FINE LEFT TOP WIDE HIGH bend DEGREES long UNITS lamp DEGREES
void DrawArm(std::istream& orders, std::ostream& told);
// bride FILE FINE LEFT TOP WIDE HIGH WORDS
void DrawBride(std::istream& orders, std::ostream& told);
