// The files in which the game keeps something. Nothing of them is lost: what can't be written yet is kept and
// tried again with each later one, and what was never read is never written over.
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
  // Also over what somebody else has put there since it was read.
  bool WriteOver(const std::string& path, const std::string& text) { return Do({path, text, true}); }
  bool Remove(const std::string& path) { return Do({path, {}}); }
  bool TakeFault() { return has_failed_.exchange(false); }
  bool Works() const { return works_; }   // nothing waits for the disk to have room again
  bool IsTaken(const std::string& path);  // somebody else's file stands there, so ours wasn't written
  void Wait();                            // until each has been tried

 private:
  struct Job {
    std::string path;
    std::optional<std::string> text;  // none: it is removed
    bool is_over = false;
    bool operator==(const Job&) const = default;
  };
  using Known = std::optional<std::string>;  // none: there was no file
  enum class Outcome { done, as_it_was, later, taken };

  bool Do(const Job& job);
  void DoAll();
  static Outcome Try(const Job& job, const std::optional<Known>& known);

  std::mutex mutex_;                    // for the next five
  std::vector<Job> jobs_;               // not done yet, the oldest first
  std::map<std::string, Known> known_;  // what stands in the files that were read or written
  std::set<std::string> taken_;
  bool is_asked_ = false, is_working_ = false;
  bool is_beside_ = false;
  std::atomic<bool> has_failed_ = false, works_ = false;
  std::future<void> work_;
};
