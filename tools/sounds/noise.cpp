// Makes the sound of things: something sets a body going, and the body answers with its own tones. So a
// knock on wood, on glass and on iron, or a drawer and a door that scrape, need no more than two words each.
#include <algorithm>
#include <functional>
#include <map>
#include <sstream>

#include "sound.h"
#include "tune.h"

namespace {

// There must be at least one tone, and spread must be above 1, or the row of higher tones in
// Workshop::Make would never reach its end.
struct Body {
  double pitch;               // of the lowest tone, at size 1
  double ring;                // seconds until that has faded
  double touch;               // milliseconds that a knock lasts: the softer, the longer and duller
  double spread;              // how near its many higher tones lie to each other
  std::vector<double> tones;  // the lowest, against the first
};

const std::map<std::string, Body> bodies = {{"wood", {230, 0.09, 0.25, 1.17, {1, 1.83, 2.71}}},
                                            {"box", {105, 0.14, 0.35, 1.16, {1, 1.51, 2.2}}},
                                            {"stone", {620, 0.03, 0.15, 1.2, {1, 1.62}}},
                                            {"iron", {340, 0.5, 0.2, 1.22, {1, 1.47, 2.09, 2.76}}},
                                            {"tin", {780, 0.14, 0.12, 1.16, {1, 1.34, 1.72}}},
                                            {"brass", {2300, 0.45, 0.1, 1.4, {1, 1.51, 2.03}}},
                                            {"glass", {1750, 0.5, 0.1, 1.6, {1, 2.32, 4.25}}},
                                            {"china", {1150, 0.12, 0.12, 1.3, {1, 1.9, 2.8}}},
                                            {"paper", {900, 0.004, 0.1, 1.4, {1}}},
                                            {"cloth", {260, 0.006, 0.8, 1.6, {1}}},
                                            {"air", {170, 0.012, 3.0, 1.7, {1}}},
                                            {"water", {420, 0.015, 0.5, 1.35, {1}}}};

// A length or rate of 0 leaves the source its usual one. Level is in decibels; a pan of -1 is only
// left, 1 only right.
struct Layer {
  std::string source, body;
  double at = 0, length = 0, size = 1, level = 0, pan = 0;
  double rate = 0;    // how many a second
  double sway = 0;    // 0..1: how far it swells and sinks
  double swells = 0;  // in one round of a loop
  std::vector<int> keys{};
};

// Set writes knocks and rubbing into excitation_, and Make sends that through one ringing filter
// for each tone of the body. All layers throw the same dice, so a layer that is added or moved
// changes the chance in those after it.
class Workshop {
 public:
  // The dice get the file's name without its folders, so a text sounds the same wherever it lies.
  Workshop(const std::string& file, size_t samples, bool loop)
      : dice_(file.substr(file.rfind('/') + 1)), samples_(samples), loop_(loop) {}

  // One layer as heard from the middle, at its own loudness.
  Channel Make(const Layer& layer) {
    // Knock and Rub only add, so what the last layer left has to go first.
    excitation_.assign(samples_, 0);
    const Body body = bodies.at(layer.body);
    Set(layer, body);
    Channel heard(samples_);
    std::vector<double> tones = body.tones;
    // Fills up with higher tones until one reaches 9000 hertz. For wood, each lies 1.10 to 1.24
    // times above the one before.
    while (tones.back() * body.pitch / layer.size < 9000)
      tones.push_back(tones.back() * (1 + (body.spread - 1) * dice_.Between(0.6, 1.4)));
    for (const double tone : tones) {
      // A greater size lowers all tones. The limit catches small things, whose tones would
      // otherwise lie too high to be heard or even to be sampled.
      const double pitch = std::min(body.pitch * tone / layer.size, 15000.0);
      const double ring = body.ring * std::sqrt(layer.size) / std::pow(tone, 0.8);
      // After ring seconds the factors have multiplied to exp(-3), so about a twentieth of the
      // tone is left.
      const double fade = std::exp(-3 / (ring * ::rate)), turn = 2 * M_PI * pitch / ::rate;
      // The sine evens out the filter, which by itself answers a low pitch far more strongly than
      // a high one.
      const double gain = std::sin(turn) * dice_.Between(0.4, 1) / std::pow(tone, 0.35);
      double y1 = 0, y2 = 0;
      Round([&](size_t i, bool keep) {
        // A filter with two poles: its last two answers keep it swinging at this pitch while fade
        // lets it die away.
        const double y = gain * excitation_[i] + 2 * fade * std::cos(turn) * y1 - fade * fade * y2;
        y2 = y1, y1 = y;
        if (keep) heard[i] += float(y);
      });
    }
    Sway(layer, heard);
    return heard;
  }

  // A filter that goes round a loop twice ends where it began.
  template <class Step>
  void Round(Step step) const {
    // Only a loop has this first round, and it only fills the filter's memory: with keep false, a
    // step must not write to the sound, or the second round would hear it changed.
    for (size_t i = 0; loop_ && i < samples_; ++i) step(i, false);
    for (size_t i = 0; i < samples_; ++i) step(i, true);
  }

 private:
  void Knock(double time, double strength, double touch) {
    // At least 4 samples, so that even the hardest touch keeps the shape of a push.
    const size_t start = size_t(time * ::rate), width = std::max<size_t>(4, size_t(touch * ::rate / 1000));
    for (size_t i = 0; i < width; ++i) {
      const double push = std::sin(M_PI * double(i) / double(width));
      // Divided by the width, so that a long, soft knock pushes as much in all as a short one and
      // is merely duller.
      Add(start + i, strength * push * dice_.Between(0.7, 1) / double(width));
    }
  }
  void Add(size_t i, double value) {
    // In a loop, what runs over the end goes on at the beginning; otherwise it is dropped.
    if (loop_) i %= samples_;
    if (i < samples_) excitation_[i] += float(value);
  }
  // Rough noise with a shape over 0..1.
  void Rub(const Layer& l, double length, const std::function<double(double)>& shape) {
    double grain = 1;
    const size_t count = size_t(length * ::rate);
    for (size_t i = 0; i < count; ++i) {
      // The roughness: every 180 samples the noise gets another strength.
      if (i % 180 == 0) grain = dice_.Between(0.4, 1);
      Add(size_t(l.at * ::rate) + i, grain * shape(double(i) / double(count)) * dice_.Between(-1, 1));
    }
  }

  // Turns the layer's source into pushes. An unknown source is a Mistake, and ReadLayer relies on
  // that to check the word.
  void Set(const Layer& l, const Body& body) {
    const double touch = body.touch * std::sqrt(l.size);
    const auto length = [&](double usual) {
      // What the text says comes first, then the whole loop, then what is usual for the source.
      return l.length ? l.length : loop_ ? double(samples_) / ::rate : usual;
    };
    const auto often = [&](double usual) { return l.rate ? l.rate : usual; };
    if (l.source == "knock") {
      Knock(l.at, 1, touch);
    } else if (l.source == "rattle") {  // loose things
      const double whole = length(0.4);
      // The gaps vary from half to one and a half times the mean, and the knocks grow weaker
      // towards the end.
      for (double t = 0; t < whole; t += dice_.Between(0.5, 1.5) / often(22))
        Knock(l.at + t, dice_.Between(0.2, 1) * (1 - t / whole), touch);
    } else if (l.source == "bounce") {  // something small falls
      double gap = 0.16, strength = 1;
      // Each gap is .72 of the last, which makes eight knocks in about half a second. The text's
      // length and rate have no say here.
      for (double t = 0; gap > 0.012; t += gap, gap *= 0.72, strength *= 0.68)
        Knock(l.at + t, strength, touch);
    } else if (l.source == "ticks") {  // regular, every other one lower
      const double whole = length(0.5);
      // The tiny margin keeps rounding from letting in a tick right at the end, which in a loop
      // would fall on the first one. Half a second at 8 gives four.
      for (int i = 0; i / often(8) < whole - 1e-6; ++i)
        Knock(l.at + i / often(8), i % 2 ? 0.75 : 1, touch * (1 + i % 2 * 0.5));
    } else if (l.source == "drops") {  // by chance
      const double whole = length(1), count = often(30) * whole;
      // The cube makes most drops faint: a throw of .5 becomes .125, and .03 is added so that none
      // is silent.
      for (int i = 0; i < int(count); ++i)
        Knock(l.at + dice_.Between(0, whole), std::pow(dice_.Next(), 3) + 0.03,
              touch * dice_.Between(0.6, 1.6));
    } else if (l.source == "slide") {
      // Swells over the first eighth and fades over the last tenth.
      Rub(l, length(0.5),
          [](double x) { return std::min({1.0, 8 * x, 10 * (1 - x)}) * (0.6 + 0.4 * std::sin(3 * x)); });
    } else if (l.source == "swish") {  // a page, a sleeve
      // The power moves the loudest moment forward, to a little past a third.
      Rub(l, length(0.3), [](double x) { return std::pow(std::sin(M_PI * std::pow(x, 0.7)), 2); });
    } else if (l.source == "flare") {  // at once, then slowly less
      Rub(l, length(0.8), [](double x) { return std::min(1.0, 25 * x) * std::pow(1 - x, 2.5); });
    } else if (l.source == "breath") {  // goes on
      // In a loop it stays even, since fading in and out would be heard at each round.
      Rub(l, length(2), [this](double x) { return loop_ ? 1 : std::min({1.0, 4 * x, 4 * (1 - x)}); });
    } else if (l.source == "creak") {  // sticks and slips
      const double whole = length(0.9);
      double pace = 1;
      // At the usual 150, it slips about 105 times a second at both ends and 225 in the middle.
      // Only a tenth of each new throw goes into pace, so it drifts instead of jittering.
      for (double t = 0; t < whole; t += pace / (often(150) * (0.7 + 0.8 * std::sin(M_PI * t / whole)))) {
        pace = 0.9 * pace + 0.1 * dice_.Between(0.85, 1.15);
        Knock(l.at + t, std::min({1.0, 12 * t / whole, 5 * (1 - t / whole)}) * dice_.Between(0.6, 1), touch);
      }
    } else {
      throw Mistake("nothing can " + l.source);
    }
  }

  // Slow waves that fit into the loop.
  void Sway(const Layer& l, Channel& heard) {
    // Thrown even if the layer doesn't sway, so that turning sway on or off leaves the dice of
    // later layers as they were.
    const double turns[] = {dice_.Between(0, 6.3), dice_.Between(0, 6.3), dice_.Between(0, 6.3)};
    for (size_t i = 0; (l.sway || l.swells) && i < samples_; ++i) {
      const double x = double(i) / double(samples_);
      // The waves make 2, 5 and 11 whole turns, so the end meets the beginning; 2.7 is the sum of
      // their heights and brings them to -1..1.
      double wave = (std::sin(2 * M_PI * 2 * x + turns[0]) + std::sin(2 * M_PI * 5 * x + turns[1]) +
                     0.7 * std::sin(2 * M_PI * 11 * x + turns[2])) /
                    2.7;
      double swell = 1;
      if (l.swells) {  // rises fast, runs out slowly
        // The layer's start shifts the round, and the 2 keeps the value above zero when the wave
        // is below. Only a whole number of swells joins up at the loop's seam.
        const double phase = std::fmod(x * l.swells + 0.04 * wave + l.at + 2, 1);
        swell =
            phase < 0.3 ? std::pow(std::sin(M_PI / 2 * phase / 0.3), 2) : std::pow((1 - phase) / 0.7, 1.6);
      }
      // Without sway the first factor is 1; with a sway of 1 it goes down to nothing. Between
      // swells .08 is still left.
      heard[i] *= float((1 - l.sway + l.sway * (0.5 + 0.5 * wave)) * (0.08 + 0.92 * swell));
    }
  }

  Dice dice_;
  const size_t samples_;
  const bool loop_;
  Channel excitation_;
};

double Loudest(const Channel& channel) {
  // Not quite zero, because callers divide by the result.
  float peak = 1e-9f;
  for (const float value : channel) peak = std::max(peak, std::abs(value));
  return peak;
}

// ABC notation again: C is the middle c, c the next, ^ a half-step up.
int Key(const std::string& note) {
  // A letter's place in here is its number of half-steps above C, so the blanks are the black
  // keys. A gives 69, and ^c' gives 60 + 1 + 12 + 12 = 85.
  static const std::string letters = "C D EF G A B";
  size_t at = 0;
  int key = 60;
  for (; note[at] == '^' || note[at] == '_'; ++at) key += note[at] == '^' ? 1 : -1;
  // If only signs were written, this reads the zero that ends the string, which is no letter and
  // so is refused below.
  const size_t letter = letters.find(char(std::toupper(note[at])));
  if (letter == letters.npos || note[at] == ' ') throw Mistake("no note " + note);
  key += int(letter) + (std::islower(note[at]) ? 12 : 0);
  for (++at; at < note.size() && (note[at] == '\'' || note[at] == ','); ++at)
    key += note[at] == '\'' ? 12 : -12;
  if (at < note.size() || key < 0 || key > 127) throw Mistake("no note " + note);
  return key;
}

// A little room around everything.
void Reverberate(Sound& sound, const Workshop& workshop, double seconds, double loudness) {
  const std::array<double, 4> walls = {0.0113, 0.0157, 0.0193, 0.0239};
  std::array<Channel, 4> paths;
  // Four delays of unlike length, so that their echoes don't fall together; a longer room also
  // makes them longer.
  for (size_t k = 0; k < 4; ++k) paths[k].resize(size_t(walls[k] * (1 + seconds) * rate));
  std::array<size_t, 4> at{};
  std::array<float, 4> dull{};
  workshop.Round([&](size_t i, bool keep) {
    std::array<float, 4> out;
    float sum = 0;
    for (size_t k = 0; k < 4; ++k) {
      // What is left after one trip, chosen so that the echo has fallen by 60 decibels after the
      // given seconds. These must be above 0, which MakeNoise sees to.
      const float back = float(std::pow(10, -3 * double(paths[k].size()) / rate / seconds));
      // Each trip also dulls the sound, so high tones die away first.
      dull[k] += 0.55f * (paths[k][at[k]] * back - dull[k]);
      sum += out[k] = dull[k];
    }
    const float in = sound.channels[0][i] + sound.channels[1][i];
    for (size_t k = 0; k < 4; ++k) {
      // Taking half the sum from each mixes the four paths without adding or losing energy, so
      // only back and dull make the echo fade.
      paths[k][at[k]] = in / 2 + out[k] - sum / 2;
      at[k] = (at[k] + 1) % paths[k].size();
    }
    if (!keep) return;
    // Each side hears two other paths, which makes the room wide. The sound at i is changed only
    // after it was read, so no echo is fed in twice.
    sound.channels[0][i] += float(loudness) * (out[0] - out[2]);
    sound.channels[1][i] += float(loudness) * (out[1] - out[3]);
  });
}

// A loop has no end of its own; compressing makes one, so it goes where least is heard.
void CloseWhereItIsQuiet(Sound& sound) {
  const size_t samples = sound.channels[0].size(), window = size_t(0.03 * rate);
  const auto energy = [&](size_t i) {
    double sum = 0;
    for (const Channel& channel : sound.channels) sum += double(channel[i % samples]) * channel[i % samples];
    return sum;
  };
  double now = 0, least = 1e9;
  size_t best = 0;
  // Runs past the end by one window, so that stretches across the old seam are tried as well.
  for (size_t i = 0; i < samples + window; ++i) {
    // A running sum: the newest sample comes in and the one that left the window goes out.
    now += energy(i) - (i < window ? 0 : energy(i - window));
    if (i >= window && now < least) least = now, best = (i - window / 2) % samples;
  }
  // Both channels turn by the same amount, or left and right would drift apart.
  for (Channel& channel : sound.channels)
    std::rotate(channel.begin(), channel.begin() + long(best), channel.end());
}

// What a text tells of a sound.
struct Noise {
  std::vector<Layer> layers{};
  double loop = 0, room = 0.35, volume = 0;
  double Length() const { return loop > 0 ? loop : 8; }  // at most; silence at its end is cut off
};

// 0.4 knock wood size 0.5 level -6
Layer ReadLayer(const std::vector<std::string>& words) {
  static const std::map<std::string, double Layer::*> numbers = {
      {"long", &Layer::length}, {"size", &Layer::size}, {"level", &Layer::level},  {"pan", &Layer::pan},
      {"rate", &Layer::rate},   {"sway", &Layer::sway}, {"swells", &Layer::swells}};
  if (words.size() < 3) throw Mistake("write WHEN SOURCE BODY");
  Layer layer{words[1], words[2]};
  layer.at = NumberAt(words, 0, 0, 1000);
  size_t at = 3;
  if (layer.source == "notes") {
    // Notes go on until a word that names a setting: with C e g level -6 the keys are 60, 76 and
    // 79, and level begins the pairs.
    for (; at < words.size() && !numbers.count(words[at]); ++at) layer.keys.push_back(Key(words[at]));
    if (layer.keys.empty()) throw Mistake("write WHEN notes INSTRUMENT NOTE ...");
  } else if (!bodies.count(layer.body)) {
    throw Mistake("no body " + layer.body);
  }
  for (; at < words.size(); at += 2) {
    const auto number = numbers.find(words[at]);
    if (number == numbers.end()) throw Mistake("what is " + words[at]);
    const int least = words[at] == "level" || words[at] == "pan" ? -100 : 0;
    layer.*number->second = NumberAt(words, at + 1, least, 1000);
  }
  // A moment of it tells whether there is such a source.
  if (layer.source == "notes")
    FindInstrument(layer.body);
  else
    Workshop("", 1, false).Make(layer);
  return layer;
}

Noise Read(const std::string& file) {
  Noise noise;
  const std::map<std::string, double*> settings = {
      {"loop", &noise.loop}, {"room", &noise.room}, {"volume", &noise.volume}};
  const std::vector<std::vector<std::string>> lines = ReadLines(file);
  // The try is inside the loop, so that whatever goes wrong in a line is reported with the file
  // and its number.
  for (size_t i = 0; i < lines.size(); ++i) try {
      const std::vector<std::string>& words = lines[i];
      if (words.empty()) continue;
      if (const auto setting = settings.find(words[0]); setting != settings.end())
        *setting->second = words[0] == "volume" ? NumberAt(words, 1, -100, 20) : NumberAt(words, 1, 0, 1000);
      else
        noise.layers.push_back(ReadLayer(words));
    } catch (const std::exception& mistake) {
      throw Mistake(file + ":" + std::to_string(i + 1) + ": " + mistake.what());
    }
  // Only now, because the line that sets the loop's length may stand below the layers.
  for (const Layer& layer : noise.layers)
    if (layer.at >= noise.Length())
      throw Mistake(file + ": " + layer.source + " " + layer.body + " begins after the sound's end, " +
                    std::to_string(int(noise.Length())) + " seconds");
  return noise;
}

// Lets PlayTune play the keys one after the other, ten a second unless a rate is given. Each lasts
// 1.2 seconds by default, so they overlap like a chord that is strummed. The last loop needs at
// least as many samples from PlayTune as the sound has.
void AddNotes(Sound& sound, const Layer& layer, const std::string& seed) {
  const size_t samples = sound.channels[0].size();
  Tune tune{double(samples) / rate - 2, {{&FindInstrument(layer.body), "", {}}}};
  for (size_t i = 0; i < layer.keys.size(); ++i)
    tune.parts[0].notes.push_back({layer.at + double(i) / (layer.rate ? layer.rate : 10),
                                   layer.length ? layer.length : 1.2, layer.keys[i], 0});
  const Sound notes = PlayTune(tune, seed);
  // Both sides share one gain, from the louder of them, so their balance stays.
  const double gain = Factor(layer.level) / std::max(Loudest(notes.channels[0]), Loudest(notes.channels[1]));
  for (size_t side = 0; side < 2; ++side)
    for (size_t i = 0; i < samples; ++i) sound.channels[side][i] += float(gain) * notes.channels[side][i];
}

void AddLayer(Sound& sound, const Layer& layer, Workshop& workshop) {
  const size_t samples = sound.channels[0].size();
  // What surrounds the player comes from both sides a little differently.
  const Channel middle = workshop.Make(layer), sides = sound.loop ? workshop.Make(layer) : Channel(samples);
  // Measured against the layer's own peak, so a level means the same for every body, however
  // strongly it rings.
  const double gain = Factor(layer.level) / Loudest(middle);
  for (size_t i = 0; i < samples; ++i) {
    // The second take is added on the left and taken away on the right, so it cancels if both are
    // played as one. A pan of .5 halves the left and leaves the right as it is.
    sound.channels[0][i] += float(gain * (1 - std::max(0.0, layer.pan))) * (middle[i] + 0.7f * sides[i]);
    sound.channels[1][i] += float(gain * (1 + std::min(0.0, layer.pan))) * (middle[i] - 0.7f * sides[i]);
  }
}

// Nothing below what loudspeakers play, and nothing shrill.
void Soften(Sound& sound, const Workshop& workshop) {
  for (Channel& channel : sound.channels) {
    double low = 0, soft = 0;
    workshop.Round([&](size_t i, bool keep) {
      // low follows only the slowest movement, which is then taken off; soft trails what remains
      // and so rounds off the highest tones.
      low += 0.008 * (channel[i] - low);
      soft += 0.65 * (channel[i] - low - soft);
      if (keep) channel[i] = float(soft);
    });
  }
}

void EndWithTheLastOfIt(Sound& sound) {
  const size_t samples = sound.channels[0].size();
  // Whatever lies 54 decibels under the peak counts as silence.
  const double silence = Factor(-54) * std::max(Loudest(sound.channels[0]), Loudest(sound.channels[1]));
  size_t end = samples;
  while (end > 1 && std::abs(sound.channels[0][end - 1]) < silence &&
         std::abs(sound.channels[1][end - 1]) < silence)
    --end;
  const size_t fade = size_t(0.03 * rate);
  // Leaves room for the fade after the last sound. A very short sound is lengthened with silence
  // to two fades, so that the fade always fits.
  end = std::max(std::min(end + fade, samples), 2 * fade);
  for (Channel& channel : sound.channels) {
    channel.resize(end);
    for (size_t i = 0; i < fade; ++i) channel[end - 1 - i] *= float(i) / float(fade);
  }
}

}  // namespace

// Reading already throws at each mistake, so the result can be dropped.
void ReadNoise(const std::string& file) { Read(file); }

// The order matters: all layers first, then the room around them, then softening of both. Only
// then is the end cut or the loop turned, so that the echo counts when silence is looked for.
Sound MakeNoise(const std::string& file) {
  const Noise noise = Read(file);
  Sound sound;
  sound.loop = noise.loop > 0;
  sound.volume = noise.volume;
  const size_t samples = size_t(noise.Length() * rate);
  for (Channel& channel : sound.channels) channel.resize(samples);
  Workshop workshop(file, samples, sound.loop);
  for (const Layer& layer : noise.layers)
    if (layer.source == "notes")
      AddNotes(sound, layer, file.substr(file.rfind('/') + 1));
    else
      AddLayer(sound, layer, workshop);
  if (noise.room > 0) Reverberate(sound, workshop, noise.room, 0.35);
  Soften(sound, workshop);
  if (sound.loop)
    CloseWhereItIsQuiet(sound);
  else
    EndWithTheLastOfIt(sound);
  return sound;
}
