#pragma once

#include <functional>
#include <string>

// Hears one line of the log.
using Log = std::function<void(const std::string& line)>;

// How much a line matters; information is written for developers alone.
enum class LogLevel { information, message, warning, error };
