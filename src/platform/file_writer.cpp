/*
 * Writes files in the background or at once, without overwriting what somebody else has put there.
 * Do queues one job for each path, DoAll works through them, and Try compares the disk with the
 * hashes in known_ to tell our own text from a foreign one. Reads look into the queue first, so
 * they see what is still to be written. mutex_ guards the jobs and hashes and is released while
 * Try is at the disk. Refused texts stay queued until TakeBack fetches them.
 */
#include "platform/file_writer.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <utility>

namespace {

size_t Hash(const std::string& text) { return std::hash<std::string>()(text); }

// Whoever copies it may not be done.
bool WasJustChanged(const std::string& path) {
  constexpr std::chrono::seconds patience(5);
  std::error_code fault;
  const auto age =
      std::filesystem::file_time_type::clock::now() - std::filesystem::last_write_time(path, fault);
  // The distance counts both ways, since a file's time can lie ahead of this clock. If the time
  // can't be read, the file counts as not just changed.
  return !fault && std::chrono::abs(age) < patience;
}

}  // namespace

// The caller holds mutex_ or has waited for the work to end.
std::vector<FileWriter::Job>::iterator FileWriter::Find(const std::string& path) {
  return std::ranges::find(jobs_, path, &Job::path);
}

Found FileWriter::Read(const std::string& path, std::string& text) {
  const std::lock_guard lock(mutex_);
  // A waiting job is newer than the disk. One without text is a removal, so the file already
  // counts as gone.
  if (const auto job = Find(path); job != jobs_.end()) {
    text = job->text.value_or("");
    return job->text ? Found::whole : Found::none;
  }
  const Found found = ReadText(path, text);
  Known& known = known_[path];
  known.reset();
  // A file that isn't there is known as well; only an unreadable one leaves nothing known, and Try
  // won't overwrite a whole file of which nothing is known.
  if (found != Found::unreadable) known = {Hash(text)};
  return found;
}

Found FileWriter::Read(const std::string& path, nlohmann::json& table) {
  std::string text;
  const Found found = Read(path, text);
  if (found != Found::whole) return found;
  table = ParseJson(text);
  if (table.is_object()) return Found::whole;
  // Half a file may be a copy still under way, so it is left in place and forgotten, to be read
  // again later. An older one is damaged for good and is set aside.
  if (WasJustChanged(path)) {
    const std::lock_guard lock(mutex_);
    known_.erase(path);
    return Found::unreadable;
  }
  SetAside(path);
  return Found::damaged;
}

// True only for a whole file whose text is none of those known here. While a job of ours waits, or
// if nothing is known of the file, the answer is false.
bool FileWriter::ReadTheirs(const std::string& path, std::string& text) {
  const std::lock_guard lock(mutex_);
  if (Find(path) != jobs_.end() || ReadText(path, text) != Found::whole) return false;
  const Known& known = known_[path];
  return known && !known->contains(Hash(text));
}

bool FileWriter::SetAside(const std::string& path) {
  // Once the work has ended nothing is writing this file, and known_ can be changed without the
  // lock.
  Wait();
  if (::SetAside(path)) return true;
  known_.erase(path);
  return false;
}

void FileWriter::WriteBeside(bool beside) {
  // Work begun in one manner is finished before the other is chosen.
  Wait();
  is_beside_ = beside;
}

bool FileWriter::Do(Job job) {
  const std::string path = job.path;
  {
    const std::lock_guard lock(mutex_);
    if (const auto older = Find(path); older != jobs_.end()) {
      // A failure is handed on to the job that replaces it, so Works goes on answering false until
      // a write succeeds.
      if (older->state == Job::failed) job.state = Job::failed;
      if (job.counts == Counts::theirs && older->text)
        job.counts = older->counts;  // whose news is in this one, too
      jobs_.erase(older);
    }
    jobs_.push_back(std::move(job));
    is_asked_ = true;
    // A worker that is running will see is_asked_ and go round once more. It tests that and clears
    // is_working_ under the same lock, so no job falls between.
    if (std::exchange(is_working_, true)) return true;
  }
  work_ = std::async(is_beside_ ? std::launch::async : std::launch::deferred, [this] { DoAll(); });
  if (is_beside_) return true;
  Wait();
  // When written at once, a job still in the list has failed or been refused.
  return Find(path) == jobs_.end();
}

void FileWriter::DoAll() {
  std::unique_lock lock(mutex_);
  while (std::exchange(is_asked_, false))
    for (Job job : std::vector(jobs_)) {
      // The loop runs over a copy, as Do may change the list while the lock is open. Refused jobs
      // are left for TakeBack; failed ones are tried again at each new request.
      if (job.state == Job::refused) continue;
      Known known = known_[job.path];
      lock.unlock();
      Try(job, known);
      lock.lock();
      known_[job.path] = known;
      const auto now = Find(job.path);
      if (now == jobs_.end() || now->text != job.text) continue;  // there is a newer one
      now->state = job.state;
      if (job.state == Job::done) jobs_.erase(now);
    }
  is_working_ = false;
}

void FileWriter::Try(Job& job, Known& known) {
  job.state = Job::failed;
  if (!job.text) {
    if (!RemoveFile(job.path)) return;
    // The hash of "" stands for a file that isn't there.
    known = {Hash("")};
    job.state = Job::done;
    return;
  }
  std::string there;
  const Found found = ReadText(job.path, there);
  if (found == Found::unreadable) return;
  if (found == Found::none || there != *job.text) {
    const bool is_ours = known && (job.counts == Counts::ours || known->contains(Hash(there)));
    // A whole file with a foreign text is not overwritten, and a known file that has vanished is
    // not brought back by a job that counts as theirs. With Counts::both the text is kept as
    // refused; otherwise it is dropped as done. If there is no file and nothing is known, the job
    // goes on and writes the first one.
    if (!is_ours && (found == Found::whole || (known && job.counts == Counts::theirs))) {
      job.state = job.counts == Counts::both ? Job::refused : Job::done;
      return;
    }
    std::error_code ignored;  // then it can't be written, either
    std::filesystem::create_directories(std::filesystem::path(job.path).parent_path(), ignored);
    if (!known) known = {Hash(there)};
    known->insert(Hash(*job.text));  // some disks report a fault though it is written
    if (!WriteFileSafely(job.path, *job.text)) {
      // Judged anew from the start. If our text did arrive in spite of the reported fault, the
      // second round finds it there and ends as done.
      if (TextOf(job.path) != there) Try(job, known);  // somebody has changed it meanwhile
      return;
    }
  }
  known = {Hash(*job.text)};
  job.state = Job::done;
}

// False as soon as one job has failed or been refused; an empty list, or jobs not yet tried, give
// true.
bool FileWriter::Works() {
  const std::lock_guard lock(mutex_);
  return std::ranges::all_of(jobs_, [](const Job& job) { return job.state == Job::fresh; });
}

std::map<std::string, std::string> FileWriter::TakeBack() {
  const std::lock_guard lock(mutex_);
  std::map<std::string, std::string> texts;
  // A refused job has a text, since Try refuses none that is a removal. Each text is handed out
  // once and then leaves the list.
  for (const Job& job : jobs_)
    if (job.state == Job::refused) texts[job.path] = *job.text;
  std::erase_if(jobs_, [](const Job& job) { return job.state == Job::refused; });
  return texts;
}

void FileWriter::Wait() {
  // For deferred work this is where it runs. get() empties the future, so a second call returns at
  // once. It must not be called with mutex_ held, which DoAll needs.
  if (work_.valid()) work_.get();
}
