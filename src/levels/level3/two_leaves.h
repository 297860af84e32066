// A door or a lid of two leaves: they part in the middle, and each turns on its outer edge.
#pragma once

#include "content/steps.h"

// Each is a hidden sprite that looks like its half, and has its hinge for its origin.
Step SwingOpen(Name left, Name right);
