#include "platform/films.h"

#include <cmath>

std::vector<std::string> PicturesOf(const Scene& scene, const Object& film) {
  const std::string name = "film" + film.name.substr(std::min(film.name.rfind('_'), film.name.size())) + "_";
  std::vector<std::string> paths;
  while (true) {
    const auto next = scene.pictures.find(name + std::to_string(paths.size() + 1));
    if (next == scene.pictures.end()) return paths;
    paths.push_back(next->second);
  }
}

bool TurnToNextPicture(const Scene& scene, Object& film) {
  const double count = double(PicturesOf(scene, film).size()), frames = film.length * frames_per_second;
  if (count == 0 || frames <= 0) return false;
  const double next = std::floor(film.frame * count / frames + 1e-6) + 1;
  if (next >= count) return false;
  film.frame = int(std::ceil(next * frames / count));
  return true;
}
