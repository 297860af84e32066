// What people/models/*.txt and the lines of drawings say: words with their numbers and colours.
#pragma once
#include <istream>
#include <map>
#include <optional>
#include <set>
#include <string>

#include "forms.h"

// Such as `belt #6e522c 19`, one line of somebody's description. From one colour come shade and light; what
// no warm lamp lights says three of them, #dark#own#bright, or all five.
class Piece {
 public:
  struct Word {
    std::vector<float> numbers = {};
    std::optional<Ramp> dye = {};
    std::string path = {};  // of an outline, as in SVG
    mutable bool is_known = false;
  };

  std::string kind;
  std::map<std::string, Word> words;

  bool Has(const std::string& word) const { return Look(word); }
  float operator()(const std::string& word, float otherwise = 0, size_t place = 0) const {
    const Word* found = Look(word);
    return !found || found->numbers.size() <= place ? otherwise : found->numbers[place];
  }
  // The colour of a part of it, if it has one; "" is its own.
  const Ramp* Find(const std::string& word) const {
    const Word* found = Look(word);
    return found && found->dye ? &*found->dye : nullptr;
  }
  const Ramp& Dye(const std::string& word) const;
  V Colour(const std::string& word) const { return Dye(word)[2]; }  // neither lit nor in the shade
  const Word& At(const std::string& word) const;
  // Some are worn only with a word of the drawing, or without it: `when_coat`, `unless_coat`.
  bool IsWornWith(const std::set<std::string>& said) const;
  // To be called when it is done: a word that nobody has asked for is misspelt.
  void CheckWords() const;

 private:
  const Word* Look(const std::string& word) const;
};

// The rest of a line, after its kind.
std::istream& operator>>(std::istream& line, Piece& piece);

// Somebody, and what the drawing says of his clothes.
struct Person {
  std::vector<Piece> pieces;
  std::set<std::string> said;

  void Read(const std::string& file);
  // The first such piece that he wears.
  const Piece& Get(const std::string& kind) const;
};
