// Draws what is very near to us, and tells where things are in its picture. After its name each order has
// FILE FINE LEFT TOP WIDE HIGH (with so many pixels for a unit what lies in that box), and the words of
// tools/near.py.
#pragma once
#include "looks.h"

void DrawHand(const Person& person, std::istream& orders, std::ostream& told);
// Of somebody who talks.
void DrawSleeve(const Person& person, std::istream& orders, std::ostream& told);
// bend DEGREES long UNITS lamp DEGREES
void DrawArm(const Person& person, std::istream& orders, std::ostream& told);
void DrawBride(const Person& person, std::istream& orders, std::ostream& told);
