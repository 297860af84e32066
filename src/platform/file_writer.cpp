#include "platform/file_writer.h"

#include <algorithm>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <utility>

Found FileWriter::Read(const std::string& path, std::string& text) {
  const std::lock_guard lock(mutex_);
  taken_.erase(path);
  if (const auto job = std::ranges::find(jobs_, path, &Job::path); job != jobs_.end()) {
    text = job->text.value_or("");
    return job->text ? Found::whole : Found::none;
  }
  const Found found = ReadText(path, text);
  known_.erase(path);
  if (found != Found::unreadable) known_[path] = found == Found::whole ? Known(text) : Known();
  return found;
}

Found FileWriter::Read(const std::string& path, nlohmann::json& table) {
  std::string text;
  const Found found = Read(path, text);
  if (found != Found::whole) return found;
  table = ParseJson(text);
  if (table.is_object()) return Found::whole;
  SetAside(path);
  return Found::damaged;
}

bool FileWriter::SetAside(const std::string& path) {
  Wait();
  if (::SetAside(path)) return true;
  known_.erase(path);
  return false;
}

void FileWriter::WriteBeside(bool beside) {
  Wait();
  is_beside_ = beside;
}

bool FileWriter::Do(const Job& job) {
  {
    const std::lock_guard lock(mutex_);
    std::erase_if(jobs_, [&](const Job& older) { return older.path == job.path; });
    jobs_.push_back(job);
    is_asked_ = true;
    if (std::exchange(is_working_, true)) return true;
  }
  work_ = std::async(is_beside_ ? std::launch::async : std::launch::deferred, [this] { DoAll(); });
  if (is_beside_) return true;
  Wait();
  has_failed_ = false;
  return std::ranges::find(jobs_, job) == jobs_.end() && !taken_.contains(job.path);
}

void FileWriter::DoAll() {
  std::unique_lock lock(mutex_);
  while (std::exchange(is_asked_, false)) {
    const std::vector<Job> jobs = jobs_;
    bool is_some_written = false, is_some_left = false;
    for (const Job& job : jobs) {
      std::optional<Known> known;
      if (const auto found = known_.find(job.path); found != known_.end()) known.emplace(found->second);
      lock.unlock();
      const Outcome outcome = Try(job, known);
      lock.lock();
      is_some_written |= outcome == Outcome::done;
      is_some_left |= outcome == Outcome::later;
      if (outcome == Outcome::later || outcome == Outcome::taken) has_failed_ = true;
      if (outcome == Outcome::later) continue;
      std::erase(jobs_, job);
      if (outcome == Outcome::taken) {
        taken_.insert(job.path);
      } else {
        taken_.erase(job.path);
        known_[job.path] = job.text;
      }
    }
    if (is_some_written || is_some_left) works_ = !is_some_left;
  }
  is_working_ = false;
}

FileWriter::Outcome FileWriter::Try(const Job& job, const std::optional<Known>& known) {
  if (!job.text) return RemoveFile(job.path) ? Outcome::done : Outcome::later;
  std::string there;
  const Found found = ReadText(job.path, there);
  if (found == Found::unreadable) return Outcome::later;
  if (found == Found::whole && there == *job.text) return Outcome::as_it_was;
  const bool is_known = known && (job.is_over || *known == there);
  if (found == Found::whole && !is_known) return Outcome::taken;
  std::error_code ignored;  // then it can't be written, either
  if (found == Found::none)
    std::filesystem::create_directories(std::filesystem::path(job.path).parent_path(), ignored);
  return WriteFileSafely(job.path, *job.text) ? Outcome::done : Outcome::later;
}

bool FileWriter::IsTaken(const std::string& path) {
  const std::lock_guard lock(mutex_);
  return taken_.contains(path);
}

void FileWriter::Wait() {
  if (work_.valid()) work_.get();
}
