// Brings files to the disk so that nothing of them is lost: what can't be written yet is kept, and tried
// again with each later one.
#pragma once

#include <atomic>
#include <future>
#include <map>
#include <mutex>
#include <string>

class FileWriter {
 public:
  ~FileWriter() { Wait(); }

  // Beside the game, nothing waits for the disk. Of several texts for a file the newest counts.
  void WriteBeside(bool beside);
  // False: it can't be written now. Of what is written beside the game, that is told later.
  bool Write(const std::string& path, const std::string& text);
  bool TakeFault() { return has_failed_.exchange(false); }
  void Wait();                                // until each has been tried
  std::string Text(const std::string& path);  // as it was written last
  void Forget(const std::string& path);

 private:
  void WriteAll();

  std::mutex mutex_;  // for the next three
  std::map<std::string, std::string> unwritten_;
  bool is_asked_ = false, is_writing_ = false;
  bool is_beside_ = false;
  std::atomic<bool> has_failed_ = false;
  std::future<void> work_;
};
