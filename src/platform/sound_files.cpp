/*
 * Finds the file for a sound's path: a recording beside it, then a made sound of the same name,
 * then one chosen by a word in the name. TuneLength uses the same choice to find the text of a
 * piece, and IsMusic builds on TuneLength.
 */
#include "platform/sound_files.h"

#include <sstream>
#include <utility>
#include <vector>

#include "platform/files.h"

namespace {

constexpr char made[] = "build/sounds/";

// The words that stand for a sound, in the order in which they are looked for.
std::vector<std::pair<std::string, std::string>> ReadWords() {
  std::vector<std::pair<std::string, std::string>> words;
  std::istringstream lines(TextOf("assets/audio/names.txt"));
  for (std::string line; std::getline(lines, line);) {
    line = line.substr(0, line.find('#'));
    const size_t colon = line.find(':');
    if (colon == line.npos) continue;
    std::istringstream in(line.substr(colon + 1));
    for (std::string word; in >> word;) words.emplace_back(word, line.substr(0, colon));
  }
  return words;
}

// Without a slash, npos + 1 is 0 and the whole path is the name.
std::string NameIn(const std::string& path) { return path.substr(path.rfind('/') + 1); }

}  // namespace

double TuneLength(const std::string& path) {
  if (FileExists(path + ".ogg")) return 0;
  const std::string file = NameIn(SoundFile(path));
  // The piece's own text comes first, then that of the sound which stands in for it.
  for (const std::string& name : {NameIn(path), file.substr(0, file.rfind('.'))}) {
    std::istringstream text(TextOf("assets/audio/music/" + name + ".tune"));
    constexpr double rings = 2;  // beyond that, while the game fades it into the next one
    for (std::string line, word; std::getline(text, line);) {
      std::istringstream words(line);
      if (double length; words >> word && word == "length" && words >> length) return length + rings;
    }
  }
  return 0;
}

bool IsMusic(const std::string& path) { return FileExists(path + ".ogg") || TuneLength(path) > 0; }

std::string SoundFile(const std::string& path) {
  if (FileExists(path + ".ogg")) return path + ".ogg";
  std::string name = NameIn(path);
  if (FileExists(made + name + ".ogg")) return made + name + ".ogg";
  // "aud_use_ITEM_PLACE": the place says nothing about the sound.
  const size_t place = name.rfind('_');
  // "aud_use_cipher_agency" becomes "aud_use_cipher", while "aud_use_key" stays, as its last
  // underscore belongs to the prefix.
  if (name.starts_with("aud_use_") && place > std::string("aud_use").size()) name.resize(place);
  // Read once, at the first need. The first word found wins, so a longer word has to stand before
  // a shorter one that it contains.
  static const auto words = ReadWords();
  for (const auto& [word, sound] : words)
    if (name.find(word) != name.npos) return sound == "silence" ? "" : made + sound + ".ogg";
  return "";
}
