// The string tables, and the little that texts in any language need.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

class Strings {
 public:
  // Adds the table at the path, such as "assets/strings"; a later entry replaces an earlier one.
  // Throws BadFile.
  void Load(const std::string& path);

  // The text of an id; an unknown id comes back unchanged.
  std::string operator[](const std::string& id) const;
  bool Has(const std::string& id) const { return texts_.contains(id); }

 private:
  std::unordered_map<std::string, std::string> texts_;
};

// The length in bytes of the letter that begins at a place of a UTF-8 text; at least 1.
size_t LetterLength(std::string_view text, size_t at);
int LetterCount(std::string_view text);

// A text in capitals, in any language's letters; one that is no UTF-8 comes back unchanged.
std::string UpperCase(std::string_view text);
