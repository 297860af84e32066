#include "platform/strings.h"

#include <pugixml.hpp>

#include "platform/files.h"

void Strings::Load(const std::string& path) {
  const XmlFile file(path + ".xml");
  for (const pugi::xml_node& text : file.Root().children()) {
    const std::string id = text.attribute("id").value();
    if (std::string(text.name()) != "text" || id.empty()) file.Fail(text, "expected <text id=\"...\">");
    // Coloured words stand in the text as elements of their own.
    std::string whole;
    for (const pugi::xml_node& part : text.children()) {
      if (part.type() != pugi::node_element) {
        whole += part.value();
        continue;
      }
      whole += "<color";
      for (const char* channel : {"r", "g", "b"})
        whole += std::string(" ") + channel + "='" + part.attribute(channel).value() + "'";
      whole += std::string(">") + part.child_value() + "</color>";
    }
    texts_[id] = whole;
  }
}

const std::string& Strings::operator[](const std::string& id) const {
  const auto found = texts_.find(id);
  return found == texts_.end() ? id : found->second;
}

size_t LetterLength(std::string_view text, size_t at) {
  size_t end = at + 1;
  while (end < text.size() && (text[end] & 0xC0) == 0x80) ++end;
  return end - at;
}

int LetterCount(std::string_view text) {
  int count = 0;
  for (size_t at = 0; at < text.size(); at += LetterLength(text, at)) ++count;
  return count;
}

std::string UpperCase(std::string_view text) {
  std::string upper;
  for (size_t at = 0; at < text.size();) {
    const size_t length = LetterLength(text, at);
    int letter = length == 2 ? (text[at] & 0x1F) << 6 | (text[at + 1] & 0x3F) : (unsigned char)text[at];
    if (length > 2) {
      upper += text.substr(at, length);
      at += length;
      continue;
    }
    const auto within = [&](int first, int last) { return letter >= first && letter <= last; };
    if (within('a', 'z') || (within(0xE0, 0xFE) && letter != 0xF7)) letter -= 0x20;
    else if (within(0x3B1, 0x3C9) && letter != 0x3C2) letter -= 0x20;
    else if (within(0x430, 0x44F)) letter -= 0x20;
    else if (within(0x450, 0x45F)) letter -= 0x50;
    if (letter < 0x80) upper += char(letter);
    else upper += {char(0xC0 | letter >> 6), char(0x80 | (letter & 0x3F))};
    at += length;
  }
  return upper;
}
