/*
 * Turns lines of text into pieces: a kind, then words with the numbers, colours or outline that
 * follow them. Person::Read splits a file into such lines, and Get picks one by its kind and by
 * what the drawing says. Looking a word up marks it as known, and CheckWords throws for one that
 * is still unmarked, so a word has to be asked for before that call.
 */
#include "looks.h"

#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

// Colours stand 7 characters apart, so place 1 of `#6e522c#ffffff` has its red at characters 8 and
// 9.
V Colour(const std::string& hex, size_t place) {
  const auto part = [&](size_t i) { return float(std::stoi(hex.substr(place * 7 + i, 2), nullptr, 16)); };
  return {part(1), part(3), part(5)};
}

// One colour has 7 characters, three have 21 and five 35; two count as one and four as three, the
// rest being dropped.
Ramp Dyed(const std::string& said) {
  const auto colour = [&](size_t place) { return Colour(said, place); };
  if (said.size() < 21) return Dyed(colour(0));
  if (said.size() < 35) return Dyed(colour(0), colour(1), colour(2));
  return {colour(0), colour(1), colour(2), colour(3), colour(4)};
}

}  // namespace

const Piece::Word* Piece::Look(const std::string& word) const {
  const auto found = words.find(word);
  if (found == words.end()) return nullptr;
  found->second.is_known = true;
  return &found->second;
}

const Ramp& Piece::Dye(const std::string& word) const {
  const Ramp* found = Find(word);
  return found ? *found : At("").dye.value();
}

const Piece::Word& Piece::At(const std::string& word) const {
  const Word* found = Look(word);
  if (!found) throw std::runtime_error(kind + " wants a " + (word.empty() ? "colour" : word));
  return *found;
}

bool Piece::IsWornWith(const std::set<std::string>& said) const {
  bool is_worn = true;
  for (const auto& [name, word] : words) {
    const bool is_when = name.starts_with("when_"), is_unless = name.starts_with("unless_");
    if (!is_when && !is_unless) continue;
    // Marked even when the piece is already ruled out, or CheckWords would call a later condition
    // unknown.
    word.is_known = true;
    is_worn = is_worn && said.contains(name.substr(name.find('_') + 1)) == is_when;
  }
  return is_worn;
}

void Piece::CheckWords() const {
  for (const auto& [name, word] : words)
    if (!word.is_known)
      throw std::runtime_error(kind + ": what is " + (name.empty() ? "its colour" : name) + "?");
}

std::istream& operator>>(std::istream& line, Piece& piece) {
  std::string all, about;
  std::getline(line, all);
  std::istringstream said(all);
  for (std::string text; said >> text;) {
    if (std::islower(text[0])) about = text;
    // What comes before the first lower-case word belongs to "": in `belt #6e522c 19` the colour
    // and the 19 do.
    Piece::Word& word = piece.words[about];
    if (text == about) continue;
    if (text[0] == '#') {
      word.dye = Dyed(text);
    } else if (std::isupper(text[0]) || !word.path.empty()) {
      // Once a path has begun, numbers join it as text until the next lower-case word.
      word.path += text + ' ';
    } else {
      std::replace(text.begin(), text.end(), ',', ' ');
      std::istringstream numbers(text);
      for (float number; numbers >> number;) word.numbers.push_back(number);
    }
  }
  return line;
}

void Person::Read(const std::string& file) {
  std::ifstream text(file);
  if (!text) throw std::runtime_error("there is no " + file);
  pieces.clear();
  for (std::string line; std::getline(text, line);) {
    std::istringstream words(line);
    Piece piece;
    if (words >> piece.kind && piece.kind != "#") words >> piece, pieces.push_back(piece);
  }
}

const Piece& Person::Get(const std::string& kind) const {
  for (const Piece& piece : pieces)
    if (piece.kind == kind && piece.IsWornWith(said)) return piece;
  throw std::runtime_error("he has no " + kind);
}
