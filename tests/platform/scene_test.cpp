#include "platform/scene.h"

#include <gtest/gtest.h>
