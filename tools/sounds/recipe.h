#pragma once

#include <array>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace ludo {

// What is wrong with a recipe: "file: field: reason".
struct RecipeError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// A value that may move while a note sounds: straight lines between (seconds since the note began, value) points.
struct Curve {
  std::vector<std::pair<double, double>> points;

  double At(double seconds) const;
  bool Moves() const { return points.size() > 1; }
};

enum class Timbre { Sine, Triangle, Saw, Noise, Fm, Wood, Block, Tine, Glass, Metal, Coin, Skin, String };
enum class NoiseColor { White, Pink };
enum class FilterKind { Low, High, Band };

// One stroke of a layer. Pitches are semitones (69 is A4). A stroke written as "x" has no pitch and uses the layer's.
struct Note {
  double beat = 0, beats = 1;
  std::optional<double> pitch;
  double gain = 0;
};

struct Filter {
  FilterKind kind = FilterKind::Low;
  Curve cutoff;  // the logarithm to base 2 of the frequency, so that sweeps sound even
  double resonance = 0.7;
};

// One instrument with everything it plays. docs/sounds.md tells what each field does.
struct Layer {
  Timbre timbre = Timbre::Sine;
  std::vector<Note> notes;
  double pitch = 60;
  Curve glide, gain;
  double mix = 0;
  double vibratoRate = 0, vibratoDepth = 0;
  double attack = 0, decay = 0, sustain = 1;
  std::optional<double> release;
  double hardness = 0.5;
  std::optional<double> knock;
  NoiseColor color = NoiseColor::White;
  double fmRatio = 1;
  Curve fmIndex;
  std::optional<Filter> filter;
  double pan = 0, spread = 0;
  int voices = 1;
  double detune = 0;
  double looseTime = 0, loosePitch = 0, looseGain = 0;
};

struct Room {
  double seconds = 0.5, mix = 0.2, tone = 0.5;
};

// A sound as written in assets/sounds. Reading checks every field, so that rendering (render.h) can rely on them.
struct Recipe {
  std::string file, name;
  double tempo = 60, length = 0, level = -20, drive = 0;
  bool loop = false;
  std::vector<double> takes;  // each one a clip of its own, moved by so many semitones
  std::vector<Layer> layers;
  std::optional<Room> room;

  double SecondsAt(double beat) const { return beat * 60 / tempo; }
  // The name of a take's file, without extension.
  std::string ClipName(size_t take) const { return takes.size() > 1 ? name + "_" + std::to_string(take + 1) : name; }
};

// Reads a recipe. `file` is named in errors. Its name without the extension names the sound, and is the seed of its random numbers.
Recipe ReadRecipe(const std::string& file, const std::string& text);

}  // namespace ludo
