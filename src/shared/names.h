// Every object, place, item and event has its kind in front of the first underscore of its name.
#pragma once

#include <string>
#include <string_view>

// "rm_agency" -> "agency"; "" for a name without an underscore.
inline std::string GetObjectName(std::string_view object) {
  const size_t underscore = object.find('_');
  return underscore == object.npos ? "" : std::string(object.substr(underscore + 1));
}

// "rm_agency" -> "rm"; "" for a name without an underscore.
inline std::string GetObjectPrefix(std::string_view object) {
  const size_t underscore = object.find('_');
  return underscore == object.npos ? "" : std::string(object.substr(0, underscore));
}
