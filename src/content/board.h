// The rules of a puzzle: how it stands, what may move, when it is solved. A board knows no object of the
// scene and can be played without one; a PuzzleModule shows it.
#pragma once

#include <nlohmann/json.hpp>
#include <optional>

class Board {
 public:
  virtual ~Board() = default;

  virtual bool IsSolved() const = 0;
  virtual void Solve() = 0;  // the player skips it; of several stages, the one at hand
  virtual void Reset() = 0;  // the player wants to begin anew

  // The board lies in the record of its win, among other fields.
  virtual void Save(nlohmann::json& record) const = 0;
  // What is missing there or makes no sense gives the start.
  virtual void Load(const nlohmann::json& record) = 0;
};

// A field of the record; none when it is missing or holds something else.
template <class T>
std::optional<T> SavedField(const nlohmann::json& record, const char* field) {
  try {
    return record.at(field).get<T>();
  } catch (const nlohmann::json::exception&) {
    return {};
  }
}

// Whether each number from `first` to `last` stands there at most once, and no other.
bool AreDifferent(std::vector<int> numbers, int first, int last);
