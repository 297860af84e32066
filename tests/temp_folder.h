// A folder that lasts as long as a test. It lies in the memory where that can be had: the game saves often,
// and waits for the disk each time.
#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

class TempFolder {
 public:
  TempFolder() {
    const std::string memory = "/dev/shm/";
    std::string pattern = (std::filesystem::exists(memory) ? memory : testing::TempDir()) + "gameXXXXXX";
    path = mkdtemp(pattern.data());
  }
  ~TempFolder() { std::filesystem::remove_all(path); }
  TempFolder(const TempFolder&) = delete;

  // As if it had lain there for long.
  std::string Write(const std::string& name, const std::string& text) const {
    const std::string file = path + "/" + name;
    std::ofstream(file, std::ios::binary) << text;
    std::filesystem::last_write_time(file,
                                     std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
    return file;
  }

  std::string path;
};
