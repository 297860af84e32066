/*
 * Works out from the scene when each picture of a film begins and ends, and skips ahead by setting
 * the film's frame to the next beginning.
 */
#include "platform/films.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double to_look = 2, letters_per_second = 14;

}  // namespace

std::vector<FilmPicture> PicturesOf(const Scene& scene, const Object& film) {
  const std::string name = "film" + film.name.substr(std::min(film.name.rfind('_'), film.name.size())) + "_";
  std::vector<FilmPicture> pictures;
  double time = 0;
  while (true) {
    const std::string number = std::to_string(pictures.size() + 1);
    const auto next = scene.pictures.find(name + number);
    if (next == scene.pictures.end()) return pictures;
    std::string line = film.title + "_" + number;
    const std::string text = scene.strings[line];
    if (text == line) line.clear();
    const double begins = time;
    // A line of 28 letters keeps its picture for 2 + 28 / 14 = 4 seconds, no line for 2.
    time += to_look + (line.empty() ? 0 : LetterCount(text) / letters_per_second);
    pictures.push_back({next->second, line, begins, time});
  }
}

bool TurnToNextPicture(const Scene& scene, Object& film) {
  const double now = film.frame / frames_per_second + 1e-6;
  const std::vector<FilmPicture> pictures = PicturesOf(scene, film);
  const auto next =
      std::ranges::find_if(pictures, [now](const auto& picture) { return picture.begins > now; });
  if (next == pictures.end()) return false;
  // Rounded up, since a frame before the beginning would still show the old picture and the next
  // call would find the same one again.
  film.frame = int(std::ceil(next->begins * frames_per_second));
  return true;
}
