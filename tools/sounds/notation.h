#pragma once

#include <map>
#include <string>
#include <vector>

#include "recipe.h"

namespace ludo {

// Reads notes as written in recipes, "C4:1 E4+G4:.5 -:.5 x:1> @phrase*2". They follow each other from `beat` on. Throws
// std::invalid_argument with the reason.
std::vector<Note> ReadNotes(const std::string& text, const std::map<std::string, std::string>& phrases, double beat);

// The semitone number of a note name such as "C4", "F#5" or "Bb3". Throws std::invalid_argument.
double ReadPitch(const std::string& name);

}  // namespace ludo
