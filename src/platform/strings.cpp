/*
 * Reads tables of texts from XML and looks them up by id, and handles UTF-8 by letters instead of
 * bytes. Load turns coloured elements back into flat tags in the string, so that a text stays one
 * string until it is laid out.
 */
#include "platform/strings.h"

#include <locale.h>

#include <algorithm>
#include <cstdlib>
#include <cwctype>
#include <pugixml.hpp>
#include <set>

#include "platform/files.h"

void Strings::Load(const std::string& path) {
  const XmlFile file(path + ".xml");
  // Only for this file: an id may come again in a later file and then replaces the text.
  std::set<std::string> known;
  for (const pugi::xml_node& text : file.Root().children()) {
    if (text.type() != pugi::node_element) continue;
    const std::string id = text.attribute("id").value();
    if (std::string(text.name()) != "text" || id.empty()) file.Fail(text, "expected <text id=\"...\">");
    if (!known.insert(id).second) file.Fail(text, id + " is there twice");
    // Coloured words stand in the text as elements of their own.
    std::string whole;
    for (const pugi::xml_node& part : text.children()) {
      if (part.type() != pugi::node_element) {
        whole += part.value();
        continue;
      }
      whole += "<color";
      for (const pugi::xml_attribute& channel : part.attributes())
        whole += std::string(" ") + channel.name() + "='" + channel.value() + "'";
      whole += std::string(">") + part.child_value() + "</color>";
    }
    texts_[id] = whole;
  }
}

std::string Strings::operator[](const std::string& id) const {
  const auto found = texts_.find(id);
  return found == texts_.end() ? id : found->second;
}

size_t LetterLength(std::string_view text, size_t at) {
  // Bytes of the form 10xxxxxx continue a letter, so "é" counts 2 bytes.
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
  static const locale_t any_language = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  // Changes the locale of this thread only, and it is put back before the return.
  const locale_t before = uselocale(any_language);
  std::string upper(text);
  std::wstring letters(text.size(), L'\0');
  // A letter takes at least one byte, so there is room for all of them.
  const size_t count = std::mbstowcs(letters.data(), upper.c_str(), letters.size());
  if (count != size_t(-1)) {
    letters.resize(count);
    std::ranges::transform(letters, letters.begin(), std::towupper);
    // A capital can take more bytes than its small letter, so there is room for the longest form
    // before the text is cut to what was written.
    upper.resize(count * MB_CUR_MAX);
    upper.resize(std::wcstombs(upper.data(), letters.c_str(), upper.size()));
  }
  uselocale(before);
  return upper;
}
