// Reading and writing files so that a fault names its place and a crash costs nothing.
#pragma once

#include <functional>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <stdexcept>
#include <string>
#include <vector>

#include "platform/geometry.h"

namespace pugi {
class xml_document;
class xml_node;
}  // namespace pugi

// A scene, text or configuration file that can't be used. The message names the file and the place.
struct BadFile : std::runtime_error {
  using std::runtime_error::runtime_error;
};

std::string UserFolder();                        // where saved games lie
std::string FolderFor(const std::string& kind);  // of the player's own, such as "Pictures"

bool FileExists(const std::string& path);
// Nothing stands there: nor a link, on the way or at its end, to a disk that isn't there yet.
bool IsGone(const std::string& path);

// What can't be read now is neither gone nor damaged: the next time it may well be there.
enum class Found { whole, none, damaged, unreadable };
Found ReadText(const std::string& path, std::string& text);  // "" unless it is whole
std::string ReadFile(const std::string& path);               // throws BadFile
std::string TextOf(const std::string& path);                 // "" when it can't be read

// Parts of a file that lie one in the other. What the game writes never lies deeper; deeper still, reading it
// would end the game.
constexpr int deepest = 100;

// A discarded value when the text is damaged.
nlohmann::json ParseJson(const std::string& text);
// Throws BadFile, with the line. `check` answers what is wrong with the value of a key, or "".
using CheckValue = std::function<std::string(const std::string& key, const nlohmann::json& value)>;
nlohmann::json ReadJson(const std::string& path, const CheckValue& check = {});

// An XML file that can say where each of its elements stands.
class XmlFile {
 public:
  explicit XmlFile(const std::string& path);  // throws BadFile
  ~XmlFile();

  pugi::xml_node Root() const;
  const std::string& Path() const { return path_; }
  std::string Place(const pugi::xml_node& at) const;  // the file and its line
  [[noreturn]] void Fail(const pugi::xml_node& at, const std::string& fault) const;

 private:
  std::string Place(size_t offset) const;

  std::string path_, text_;
  std::unique_ptr<pugi::xml_document> document_;
};

// Puts the text into the file whole or not at all, also through a power cut. False when it failed;
// the file is then as it was, or as somebody else has changed it meanwhile. Where a link stands, the file
// that it leads to is written.
bool WriteFileSafely(const std::string& path, const std::string& text);
// Keeps a copy of a file beside it, before it is written anew. False when that failed.
bool SetAside(const std::string& path);
// Removes a file with all its copies.
bool RemoveFile(const std::string& path);

// Holds a folder for this game alone, as long as it lasts.
class FolderLock {
 public:
  // `patience`: so many seconds for one that is just closing, without its window.
  explicit FolderLock(const std::string& folder, double patience = 0);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;

  bool IsTaken() const { return is_taken_; }  // by another game

 private:
  int file_ = -1;
  bool is_taken_ = false;
};

// Where the pictures lie that are made from the drawings of a folder or path below assets/.
std::string DrawnPath(const std::string& path);
constexpr double drawn_pixels = 1.5;  // for a unit

// Drawings become WebP, which is eight times smaller than PNG.
inline constexpr const char* picture_endings[] = {".png", ".webp"};
// The file of a picture, by its path without an ending. "": there is none.
std::string PictureFile(const std::string& path);

// Copies a file into a folder of the player's, where it gets a name that is still free. False when that
// failed.
bool KeepCopy(const std::string& file, const std::string& folder, const std::string& name);

// The place and size that a picture has by itself, by its path without an ending: a drawing's viewBox, or the
// pixels of a PNG file. Nothing when there is none.
Rect PictureBox(const std::string& path);
