#pragma once

#include <functional>
#include <string>

// Hears one line for developers.
using Log = std::function<void(const std::string& line)>;
