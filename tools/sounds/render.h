#pragma once

#include <string>

#include "effects.h"
#include "recipe.h"

namespace ludo {

// Plays one take of a recipe, at its final level. Throws RecipeError when that level cannot be reached without clipping.
Stereo Render(const Recipe& recipe, size_t take);

// How loud the sound seems to a person, in decibels below full scale: the loudest 0.4 seconds, or the whole of a loop.
double Loudness(const Stereo& sound, bool loop);
// The loudness of a long recording, in LUFS. Quiet passages don't count (ITU-R BS.1770).
double IntegratedLoudness(const Stereo& sound);

// The highest sample, in decibels below full scale.
double Peak(const Stereo& sound);

// A WAV file of 16 bits a sample, with one channel when both are the same.
std::string WavBytes(const Stereo& sound);

}  // namespace ludo
