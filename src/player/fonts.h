// Writes laid-out text on a canvas.
#pragma once

#include <SDL_ttf.h>

#include <map>
#include <memory>
#include <string>

#include "platform/log.h"
#include "platform/text.h"
#include "player/canvas.h"

namespace player {

class Fonts {
 public:
  explicit Fonts(Log log);
  ~Fonts();

  // The text's font, outline and shadow apply; its lines have the colours that the layout gives them.
  void Write(Canvas& canvas, const Properties& text, const TextLayout& layout, double opacity = 1);

 private:
  struct Close {
    void operator()(TTF_Font* font) const { TTF_CloseFont(font); }
  };
  TTF_Font* Open(const std::string& file);

  Log log_;
  std::map<std::string, std::unique_ptr<TTF_Font, Close>> fonts_;
};

}  // namespace player
