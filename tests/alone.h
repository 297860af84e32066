// Players or settings as another game finds them, or the next start of this one.
#pragma once

#include "platform/file_writer.h"

struct OwnFiles {
  FileWriter files;
};

template <class T>
struct Alone : OwnFiles, T {
  explicit Alone(const std::string& path) : T(files, path) {}
};
