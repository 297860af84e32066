// Makes a sound of its text: sounds TEXT TARGET.ogg
// Or only looks for mistakes: sounds TEXT ...
// A text is a piece of music (.tune) or a noise (.noise); assets/audio/README.md tells how they are written.
#include <algorithm>
#include <cstdio>
#include <fstream>
#include <iostream>
#include <sstream>

#include "sound.h"
#include "tune.h"

// Every line gets an entry, even an empty one or a mere remark, so that an index plus one is the
// line's number in messages. A # ends the line only where a word begins with it.
std::vector<std::vector<std::string>> ReadLines(const std::string& file) {
  std::ifstream in(file);
  if (!in) throw Mistake("no file " + file);
  std::vector<std::vector<std::string>> lines;
  for (std::string line; std::getline(in, line);) {
    std::istringstream words(line);
    lines.emplace_back();
    for (std::string word; words >> word && word[0] != '#';) lines.back().push_back(word);
  }
  if (in.bad()) throw Mistake("can't read " + file);
  return lines;
}

// The whole word has to be a number, so 0.5x is refused; both limits are allowed. There must be at
// least one word, as the message names the last.
double NumberAt(const std::vector<std::string>& words, size_t at, int least, int most) {
  if (at >= words.size()) throw Mistake("no number after " + words.back());
  std::istringstream in(words[at]);
  double number;
  if (in >> number && in.peek() == EOF && number >= least && number <= most) return number;
  throw Mistake("no number from " + std::to_string(least) + " to " + std::to_string(most) + ": " + words[at]);
}

namespace {

bool IsMusic(const std::string& text) { return text.ends_with(".tune"); }

void Make(const std::string& text, const std::string& target) {
  const bool music = IsMusic(text);
  Sound sound = music ? PlayTune(ReadTune(text), text.substr(text.rfind('/') + 1)) : MakeNoise(text);

  // Music is quieter than speech and louder than the rain outside; a press never startles.
  const double wanted = music ? -22 : sound.loop ? -32 : -24;
  // In decibels: music measured at -30 is raised by 8. A single noise goes by its loudest moment,
  // as the silence around it would tell too little.
  double gain = Factor(wanted - (music || sound.loop ? Loudness(sound) : LoudestMoment(sound)));
  float peak = 0;
  for (const Channel& channel : sound.channels)
    for (const float value : channel) peak = std::max(peak, std::abs(value));
  if (!peak) throw Mistake(text + ": nothing of it is heard");
  // The peak sets a limit to the gain, which is why silence is refused before this division. The
  // text's own volume comes on top of that limit.
  gain = std::min(gain, Factor(music ? -2.5 : sound.loop ? -10 : -4) / double(peak)) * Factor(sound.volume);
  for (Channel& channel : sound.channels)
    for (float& value : channel) value *= float(gain);

  WriteOgg(sound, target, music ? 0.3f : 0.2f);
}

}  // namespace

int main(int count, char** words) try {
  const std::vector<std::string> files(words + 1, words + count);
  const Mistake usage("usage: sounds TEXT TARGET.ogg, or sounds TEXT ...");
  if (files.empty()) throw usage;
  // Exactly two words, the second an .ogg, make a sound; anything else is a list to be checked,
  // which stops at the first mistake.
  if (files.size() == 2 && files[1].ends_with(".ogg")) {
    Make(files[0], files[1]);
    return 0;
  }
  for (const std::string& text : files)
    if (IsMusic(text))
      ReadTune(text);
    else if (text.ends_with(".noise"))
      ReadNoise(text);
    else
      throw usage;
} catch (const std::exception& mistake) {
  std::cerr << mistake.what() << '\n';
  return 1;
}
