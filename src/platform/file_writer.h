// The files in which the game keeps something. Nothing of them is lost: what can't be written yet is kept and
// tried again with each later one, and what somebody else has put there is never written over.
#pragma once

#include <atomic>
#include <future>
#include <map>
#include <mutex>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "platform/files.h"

class FileWriter {
 public:
  ~FileWriter() { Wait(); }

  // As it was written last, or stands on the disk. Only what has been read, or wasn't there, can be written.
  Found Read(const std::string& path, std::string& text);
  Found Read(const std::string& path, nlohmann::json& table);  // a copy of a damaged one is kept beside it
  bool SetAside(const std::string& path);

  // Beside the game, nothing waits for the disk. Of several texts for a file the newest counts.
  void WriteBeside(bool beside);
  // False: it isn't written now. Of what is written beside the game, that is told later.
  bool Write(const std::string& path, const std::string& text) { return Do({path, text}); }
  bool Remove(const std::string& path) { return Do({path, {}}); }
  bool TakeFault() { return has_failed_.exchange(false); }
  bool Works() const { return works_; }   // the last one has come to the disk
  bool IsTaken(const std::string& path);  // somebody else's file stands there, so ours wasn't written
  void Wait();                            // until each has been tried

 private:
  struct Job {
    std::string path;
    std::optional<std::string> text;  // none: it is removed
    bool operator==(const Job&) const = default;
  };
  enum class Outcome { done, as_it_was, later, taken };

  bool Do(const Job& job);
  void DoAll();
  static Outcome Try(const Job& job, const std::optional<std::string>& known);

  std::mutex mutex_;                          // for the next five
  std::vector<Job> jobs_;                     // not done yet, the oldest first
  std::map<std::string, std::string> known_;  // what stands in files, as far as this game knows
  std::set<std::string> taken_;
  bool is_asked_ = false, is_working_ = false;
  bool is_beside_ = false;
  std::atomic<bool> has_failed_ = false, works_ = false;
  std::future<void> work_;
};
