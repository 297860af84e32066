// The files in which the game keeps something. Nothing of them is lost: what can't be written yet is kept and
// tried again with each later one, and what was never read is never written over.
#pragma once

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
  // What counts where somebody else has changed or deleted the file since this game read or wrote it: theirs,
  // ours, or both. Then ours is handed back, to be kept elsewhere, or written again where nothing stands.
  enum class Counts { theirs, ours, both };

  ~FileWriter() { Wait(); }

  // The text as it was written last, or stands on the disk.
  Found Read(const std::string& path, std::string& text);
  // Of a damaged table a copy is kept beside it. One that may still be on its way can't be read yet.
  Found Read(const std::string& path, nlohmann::json& table);
  bool ReadTheirs(const std::string& path, std::string& text);  // false: it is as this game knows it
  bool SetAside(const std::string& path);

  // Files can be written beside the game, which then never waits for the disk. Of several texts for a file
  // the newest counts.
  void WriteBeside(bool beside);
  // False: the file isn't written now. Of what is written beside the game, `Works` tells it later.
  bool Write(const std::string& path, const std::string& text, Counts counts) {
    return Do({path, text, counts});
  }
  bool Remove(const std::string& path) { return Do({path, {}, Counts::ours}); }
  void Wait();                                    // until each file has been tried
  bool Works();                                   // whatever was tried has been written
  std::map<std::string, std::string> TakeBack();  // path -> the text that is to be kept elsewhere

 private:
  struct Job {
    std::string path;
    std::optional<std::string> text;  // none: it is removed
    Counts counts;
    enum { fresh, done, failed, refused } state = fresh;
  };
  // What this game has read in a file or tried to write there, by a hash; "" for no file. None: it couldn't
  // be read.
  using Known = std::optional<std::set<size_t>>;

  bool Do(Job job);
  void DoAll();
  static void Try(Job& job, Known& known);
  std::vector<Job>::iterator Find(const std::string& path);

  std::mutex mutex_;       // for the next four
  std::vector<Job> jobs_;  // not done yet, the oldest first
  std::map<std::string, Known> known_;
  bool is_asked_ = false, is_working_ = false;
  bool is_beside_ = false;
  std::future<void> work_;
};
