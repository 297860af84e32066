// Which file a sound is heard from. Music and noises are made from texts in assets/audio/ when the game is
// built.
#pragma once

#include <string>

// The file of a sound, by the game's path, such as "assets/audio/level1/aud_use_cipher_agency". "": it is
// silent. A sound with neither a recording nor a text of its own gets the one that names.txt finds by the
// words in its name.
std::string SoundFile(const std::string& path);

// Whether a file is a recording, or made from a text for music. A misspelt piece would get some noise.
bool IsMusic(const std::string& path);

// How many seconds a piece of music takes, as the text says from which it is made; 0: it has none.
double TuneLength(const std::string& path);
