/*
 * Registers the test level and its rooms by explicit instantiation, except rm_hall, which borrows
 * rm_attic's maker while TestLevel::Start loads the level.
 */
#include "test_level.h"

template struct Registered<BareRoom, "rm_attic">;
template struct Registered<BareRoom, "rm_yard">;
template struct Registered<BareRoom, "ho_stars">;
template struct Registered<TestLevel, "test_level">;
