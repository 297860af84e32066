#include "platform/file_writer.h"

#include <utility>

#include "platform/files.h"

void FileWriter::WriteBeside(bool beside) {
  Wait();
  is_beside_ = beside;
}

bool FileWriter::Write(const std::string& path, const std::string& text) {
  {
    const std::lock_guard lock(mutex_);
    unwritten_[path] = text;
    is_asked_ = true;
    if (std::exchange(is_writing_, true)) return true;
  }
  work_ = std::async(is_beside_ ? std::launch::async : std::launch::deferred, [this] { WriteAll(); });
  if (is_beside_) return true;
  Wait();
  has_failed_ = false;
  return !unwritten_.contains(path);
}

void FileWriter::WriteAll() {
  std::unique_lock lock(mutex_);
  while (std::exchange(is_asked_, false)) {
    const auto files = unwritten_;
    for (const auto& [path, text] : files) {
      lock.unlock();
      const bool done = WriteFileSafely(path, text);
      lock.lock();
      if (!done)
        has_failed_ = true;
      else if (unwritten_[path] == text)
        unwritten_.erase(path);
    }
  }
  is_writing_ = false;
}

void FileWriter::Wait() {
  if (work_.valid()) work_.get();
}

std::string FileWriter::Text(const std::string& path) {
  const std::lock_guard lock(mutex_);
  const auto newer = unwritten_.find(path);
  return newer == unwritten_.end() ? TextOf(path) : newer->second;
}

void FileWriter::Forget(const std::string& path) {
  Wait();
  unwritten_.erase(path);
}
