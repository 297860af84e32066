/*
 * Reads text, JSON and XML files whole, replaces files without a moment in which half a text
 * stands there, and finds folders and pictures. ReadText underlies the other readers: ReadFile
 * turns its failure into a BadFile, TextOf into an empty text. ReadJson and XmlFile hold on to the
 * text beside what they parse, since they count its line breaks to name a line. WriteFileSafely
 * fills a second file and renames it over the first, and SetAside relies on that.
 */
#include "platform/files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <pugixml.hpp>
#include <set>
#include <sstream>
#include <thread>

#include "platform/strings.h"

namespace {

// The game runs where its own files lie: a path that begins nowhere would lead there.
std::string WholePath(const char* variable) {
  const char* path = std::getenv(variable);
  return path && *path == '/' ? path : "";
}

std::string HomeFolder() {
  if (const std::string home = WholePath("HOME"); !home.empty()) return home;
  const passwd* user = getpwuid(getuid());
  return user ? user->pw_dir : "/";
}

}  // namespace

std::string UserFolder() {
  const std::string data = WholePath("XDG_DATA_HOME");
  return (data.empty() ? HomeFolder() + "/.local/share" : data) + "/agency";
}

// Desktops name these folders in the player's language, and say where they are: XDG_MUSIC_DIR="$HOME/Musik".
std::string FolderFor(const std::string& kind) {
  const std::string own = HomeFolder(), settings = WholePath("XDG_CONFIG_HOME");
  std::string folder = own + "/" + kind;
  std::istringstream lines(TextOf((settings.empty() ? own + "/.config" : settings) + "/user-dirs.dirs"));
  for (std::string line; std::getline(lines, line);) {
    const std::string key = "XDG_" + UpperCase(kind) + "_DIR=\"";
    // With the opening quote alone, `end` is key.size() - 1 and the line is skipped. A later line
    // for the same kind replaces an earlier one.
    const size_t end = line.rfind('"');
    if (!line.starts_with(key) || end < key.size()) continue;
    folder = line.substr(key.size(), end - key.size());
    if (folder.starts_with("$HOME")) folder.replace(0, 5, own);
  }
  std::error_code ignored;
  return std::filesystem::is_directory(folder, ignored) ? folder : own;
}

bool FileExists(const std::string& path) {
  std::error_code ignored;
  return std::filesystem::is_regular_file(path, ignored);
}

bool IsGone(const std::string& path) {
  std::error_code ignored;
  if (std::filesystem::exists(path, ignored)) return false;
  // The folders on the way are looked at, too: if /games/saves is a link to a disk that isn't
  // mounted, /games/saves/one isn't gone.
  for (std::filesystem::path way = path; way.has_relative_path(); way = way.parent_path())
    if (std::filesystem::is_symlink(way, ignored) && !std::filesystem::exists(way, ignored)) return false;
  return true;
}

Found ReadText(const std::string& path, std::string& text) {
  text.clear();
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);  // nobody waits for a pipe
  if (file < 0) return errno == ENOENT && IsGone(path) ? Found::none : Found::unreadable;
  struct stat kind;
  const bool is_file = fstat(file, &kind) == 0 && S_ISREG(kind.st_mode);
  std::array<char, 1 << 16> part;
  ssize_t size = 0;
  while (is_file && (size = read(file, part.data(), part.size())) > 0) text.append(part.data(), size_t(size));
  close(file);
  // The last read gave 0 at the end of the file, or -1 for a fault. Then the part already read is
  // dropped, so that nobody takes half a file for a whole one.
  if (is_file && size == 0) return Found::whole;
  text.clear();
  return Found::unreadable;
}

std::string ReadFile(const std::string& path) {
  std::string text;
  if (ReadText(path, text) != Found::whole) throw BadFile(path + ": can't be read");
  return text;
}

std::string TextOf(const std::string& path) {
  std::string text;
  ReadText(path, text);
  return text;
}

// The depth is counted before the parser sees the text: 100 levels pass, the 101st gives a
// discarded value. Brackets within a string don't count, and a backslash skips the letter after
// it, so that an escaped quote doesn't end the string.
nlohmann::json ParseJson(const std::string& text) {
  int depth = 0;
  bool in_text = false;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '"') in_text = !in_text;
    if (in_text)
      i += text[i] == '\\';
    else if (text[i] == '{' || text[i] == '[')
      ++depth;
    else if (text[i] == '}' || text[i] == ']')
      --depth;
    if (depth > deepest) return nlohmann::json::value_t::discarded;
  }
  return nlohmann::json::parse(text, nullptr, false);
}

namespace {

// Where a key stands that comes after another place of the text.
size_t PlaceOfKey(const std::string& key, const std::string& text, size_t after) {
  const std::string written = nlohmann::json(key).dump();
  for (size_t at = text.find(written, after); at != text.npos; at = text.find(written, at + 1)) {
    const size_t next = text.find_first_not_of(" \t\r\n", at + written.size());
    if (next != text.npos && text[next] == ':') return at;  // else a value is called so, too
  }
  return after;
}

}  // namespace

nlohmann::json ReadJson(const std::string& path, const CheckValue& check) {
  using Event = nlohmann::json::parse_event_t;
  const std::string text = ReadFile(path);
  const auto fail = [&](size_t at, const std::string& fault) {
    const auto line = 1 + std::count(text.begin(), text.begin() + std::min(at, text.size()), '\n');
    throw BadFile(path + ":" + std::to_string(line) + ": " + fault);
  };
  size_t at = 0;
  std::string key;
  std::vector<std::set<std::string>> known;  // keys of the objects that are being read
  // The parser calls this as it reads, but doesn't say where it is. So each key is searched for in
  // the text behind the last one, which works because keys are reported in the order of the text.
  const auto look = [&](int, Event event, const nlohmann::json& part) {
    if (event == Event::object_start) known.emplace_back();
    if (event == Event::object_end) known.pop_back();
    if (event == Event::key) {
      key = part;
      at = PlaceOfKey(key, text, at + 1);
      if (!known.back().insert(key).second) fail(at, key + " is there twice");
    }
    // Value events come for strings, numbers, booleans and null, not for whole objects or arrays,
    // so `check` sees only those. The key is the last one read.
    const std::string fault = event == Event::value && check ? check(key, part) : "";
    if (!fault.empty()) fail(at, fault);
    return true;
  };
  try {
    return nlohmann::json::parse(text, look);
  } catch (const nlohmann::json::parse_error& error) {
    fail(error.byte, error.what());
  }
  return {};
}

XmlFile::XmlFile(const std::string& path)
    : path_(path), text_(ReadFile(path)), document_(new pugi::xml_document) {
  // The blank between two coloured words counts, too.
  const unsigned all_text = pugi::parse_default | pugi::parse_ws_pcdata;
  const pugi::xml_parse_result result = document_->load_buffer(text_.data(), text_.size(), all_text);
  if (!result) throw BadFile(Place(result.offset) + ": " + result.description());
}

XmlFile::~XmlFile() = default;

pugi::xml_node XmlFile::Root() const { return document_->first_child(); }

void XmlFile::Fail(const pugi::xml_node& at, const std::string& fault) const {
  throw BadFile(Place(at) + ": " + fault);
}

std::string XmlFile::Place(const pugi::xml_node& at) const { return Place(size_t(at.offset_debug())); }

std::string XmlFile::Place(size_t offset) const {
  // pugixml gives -1 as the offset of an empty node. As a size_t that is huge, so it is cut down
  // to the end of the text and names the last line.
  const auto end = text_.begin() + std::min(offset, text_.size());
  return path_ + ":" + std::to_string(1 + std::count(text_.begin(), end, '\n'));
}

namespace {

bool WriteAndFlush(const std::string& path, const std::string& text) {
  const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC | O_NONBLOCK, 0644);
  if (file < 0) return false;
  size_t written = 0;
  while (written < text.size()) {
    const ssize_t part = write(file, text.data() + written, text.size() - written);
    if (part < 0) break;
    written += part;
  }
  const bool flushed = written == text.size() && fsync(file) == 0;
  return close(file) == 0 && flushed;
}

// A rename changes the folder, so the folder must be flushed as well to keep it through a power
// cut. A failure isn't reported, since the file is already replaced.
void FlushFolder(const std::string& path) {
  const int folder = open(path.c_str(), O_RDONLY | O_DIRECTORY);
  if (folder < 0) return;
  fsync(folder);
  close(folder);
}

// Where the links lead that somebody has put in a file's place.
std::string Followed(std::filesystem::path path) {
  constexpr int most_links = 40;  // one may lead to itself
  std::error_code fault;
  for (int link = 0; link < most_links && std::filesystem::is_symlink(path, fault); ++link)
    path = path.parent_path() / std::filesystem::read_symlink(path, fault);
  return path;
}

bool StandsThere(const std::string& path) {
  std::error_code ignored;
  return std::filesystem::exists(std::filesystem::symlink_status(path, ignored));
}

constexpr char aside[] = ".damaged", once_more[] = "+";

}  // namespace

bool WriteFileSafely(const std::string& path, const std::string& text) {
  // The new file lies beside the old one because rename can't cross file systems. `before` is
  // compared once the new text is on the disk: if somebody has changed the file by then, theirs
  // stays.
  const std::string file = Followed(path), fresh = file + ".new", before = TextOf(file);
  if (!WriteAndFlush(fresh, text) || TextOf(file) != before ||
      std::rename(fresh.c_str(), file.c_str()) != 0) {
    std::remove(fresh.c_str());
    return false;
  }
  FlushFolder(std::filesystem::path(file).parent_path().string());
  return true;
}

bool SetAside(const std::string& path) {
  std::string kept = path + aside;
  // Copies are called x.damaged, x.damaged+, x.damaged++ and so on. The first free name is taken,
  // unless a copy before it already holds this very text.
  for (const std::string text = TextOf(path); FileExists(kept); kept += once_more)
    if (TextOf(kept) == text) return true;  // it hasn't been written anew since
  std::error_code failed;
  // The link keeps the old contents because WriteFileSafely puts another file in their place;
  // writing into the same file would change the copy, too. Without Followed, a symbolic link might
  // be kept instead of its file.
  std::filesystem::create_hard_link(Followed(path), kept, failed);  // needs no room on the disk
  if (failed) std::filesystem::copy_file(path, kept, failed);
  return !failed;
}

// The copies are looked for in the order SetAside names them, up to the first name that is free. A
// file that isn't there counts as removed.
bool RemoveFile(const std::string& path) {
  for (std::string kept = path + aside; FileExists(kept); kept += once_more) std::remove(kept.c_str());
  return !StandsThere(path) || std::remove(path.c_str()) == 0;
}

FolderLock::FolderLock(const std::string& folder, double patience) {
  constexpr double pause = 0.05;
  std::error_code ignored;
  std::filesystem::create_directories(folder, ignored);
  // Where nothing can be written nothing can be lost, either.
  file_ = open((folder + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
  // The lock lasts until the descriptor is closed. Only EWOULDBLOCK means that another holds it;
  // other faults count as not taken.
  const auto is_taken = [this] {
    return file_ >= 0 && flock(file_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
  };
  for (double waited = 0; (is_taken_ = is_taken()) && waited < patience; waited += pause)
    std::this_thread::sleep_for(std::chrono::duration<double>(pause));
}

FolderLock::~FolderLock() {
  if (file_ >= 0) close(file_);
}

std::string DrawnPath(const std::string& path) {
  constexpr std::string_view assets = "assets";
  return path.starts_with(assets) ? "build/pictures" + path.substr(assets.size()) : path;
}

std::string PictureFile(const std::string& path) {
  for (const std::string& place : {path, DrawnPath(path)})
    for (const char* ending : picture_endings)
      if (FileExists(place + ending)) return place + ending;
  return "";
}

bool KeepCopy(const std::string& file, const std::string& folder, const std::string& name) {
  const std::string ending = std::filesystem::path(file).extension();
  std::string kept = folder + "/" + name + ending;
  for (int number = 2; FileExists(kept); ++number)
    kept = folder + "/" + name + " " + std::to_string(number) + ending;
  std::error_code fault;
  return std::filesystem::copy_file(file, kept, fault) && !fault;
}

Rect PictureBox(const std::string& path) {
  std::array<char, 1000> head{};
  if (std::ifstream drawing(path + ".svg"); drawing) {
    // Only the first 999 bytes are searched. The last byte of `head` stays 0, so that strstr finds
    // an end.
    drawing.read(head.data(), head.size() - 1);
    const char* box = std::strstr(head.data(), "viewBox=\"");
    Rect rect;
    // Blanks or commas may part the numbers: "0 0 64 32" and "0,0,64,32" give the same. Unless all
    // four are read, the box is empty.
    return box && std::sscanf(box + 9, "%lf%*[ ,]%lf%*[ ,]%lf%*[ ,]%lf", &rect.x, &rect.y, &rect.w,
                              &rect.h) == 4
               ? rect
               : Rect();
  }
  std::ifstream picture(path + ".png", std::ios::binary);
  if (!picture.read(head.data(), 24) || std::memcmp(head.data() + 1, "PNG", 3) != 0) return {};
  // PNG keeps the width at byte 16 and the height at byte 20, highest byte first: 0, 0, 2, 128 is
  // 640. A char can be negative, hence the cast.
  const auto number = [&](int at) {
    const auto byte = [&](int i) { return (unsigned char)head[at + i]; };
    return double(byte(0) << 24 | byte(1) << 16 | byte(2) << 8 | byte(3));
  };
  return {0, 0, number(16), number(20)};
}
