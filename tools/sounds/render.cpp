/*
 * Turns a Recipe into samples, and measures and stores them. Render has Mix play the layers one by
 * one, bring each to a common loudness and add them up; then follow the room, the closing of the
 * loop or the trim, and the drive. Render measures this finished mix and sets its level last, so a
 * step added after that would change the loudness again. One random source runs through the layers
 * of a take, so the numbers a note gets depend on what was drawn before it.
 */
#include "render.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <numbers>
#include <numeric>

#include "synth.h"

namespace ludo {
namespace {

constexpr double HighestPeak = -2;  // decibels; leaves room for several sounds at once
constexpr double Silence = 0.0005;  // a sound counts as over below this part of its peak
constexpr double LongestTail = 8;   // seconds that a loop may still sound after its end

// `gain` is a factor here, not decibels. The sum grows to the longer of the two.
void Add(const Stereo& part, double gain, Stereo& sum) {
  if (part.Size() > sum.Size()) sum.Resize(part.Size());
  for (size_t i = 0; i < part.Size(); ++i) {
    sum.left[i] += static_cast<float>(gain * part.left[i]);
    sum.right[i] += static_cast<float>(gain * part.right[i]);
  }
}

// A start before 0 is moved to 0. With pan 0 both sides get cos(45°) * √2 = 1 times the gain; with
// pan -1 the left gets 1.41 and the right nothing.
void AddNote(const std::vector<float>& note, double seconds, double pan, double gain, Stereo& sum) {
  size_t start = static_cast<size_t>(std::max(seconds, 0.0) * SampleRate), end = start + note.size();
  if (end > sum.Size()) sum.Resize(end);
  // Constant power from left to right, with the full level in the middle.
  double angle = (pan + 1) * std::numbers::pi / 4, left = gain * std::cos(angle) * std::numbers::sqrt2,
         right = gain * std::sin(angle) * std::numbers::sqrt2;
  for (size_t i = 0; i < note.size(); ++i) {
    sum.left[start + i] += static_cast<float>(left * note[i]);
    sum.right[start + i] += static_cast<float>(right * note[i]);
  }
}

void PlayLayer(const Recipe& recipe, const Layer& layer, size_t take, SteadyRandom& random, Stereo& sum) {
  for (const Note& note : layer.notes) {
    // The length is taken before the delay is added, so a late note isn't shortened. The delay is
    // seeded with the beat in steps of 1/960, 1440 for beat 1.5, which hides tiny rounding
    // differences between layers.
    double start = recipe.SecondsAt(note.beat), seconds = recipe.SecondsAt(note.beat + note.beats) - start;
    // Layers that play on the same beat get the same delay: a die and the board under it make one sound.
    start += layer.looseTime * SteadyRandom(recipe.name + std::to_string(std::lround(note.beat * 960)), take).Next();
    // Pitch, gain and side each draw a number even where their looseness is 0. Giving one of them
    // a value thus leaves the draws of the others as they were.
    double pitch = note.pitch.value_or(layer.pitch) + recipe.takes[take] + layer.loosePitch * random.Next();
    // Dividing by the root keeps the power about equal for any number of voices: four voices play
    // at half the amplitude each.
    double gain = std::pow(10, (note.gain + layer.looseGain * random.Next()) / 20) / std::sqrt(layer.voices);
    double side = std::clamp(layer.pan + layer.spread * random.Next(), -1.0, 1.0);
    for (int voice = 0; voice < layer.voices; ++voice) {
      // Spaces the voices from -1 to 1, so three stand at -1, 0 and 1. A single voice has no
      // distance to divide by; it uses the random `side` instead. `detune` is in hundredths of a
      // semitone.
      double place = layer.voices > 1 ? 2.0 * voice / (layer.voices - 1) - 1 : 0;
      double pan = layer.voices > 1 ? std::clamp(layer.pan + layer.spread * place, -1.0, 1.0) : side;
      // Voices at even distances would produce a regular throbbing.
      double off = layer.voices > 1 ? layer.detune / 100 * (place + 0.4 * random.Next()) : 0;
      AddNote(RenderNote(layer, pitch + off, seconds, random), start, pan, gain, sum);
    }
  }
}

void AddRoom(const Room& room, Stereo& sound) {
  // Makes space for the echo first: 1.5 seconds of room add 1.8, and 10 seconds would add 12 but
  // are held to 8.
  sound.Resize(sound.Size() + static_cast<size_t>(std::min(room.seconds * 1.2, LongestTail) * SampleRate));
  Add(RoomAnswer(sound, room.seconds, room.tone), room.mix, sound);
}

// What still sounds at the end goes on at the start, exactly as it would if the loop had always been playing.
void CloseLoop(Stereo& sound, size_t length) {
  // A tail longer than the loop wraps several times: with length 4, sample 4 is added to 0 and
  // sample 9 to 1. A sound shorter than the loop is filled up with silence.
  for (auto* channel : {&sound.left, &sound.right}) {
    for (size_t i = length; i < channel->size(); ++i) (*channel)[i % length] += (*channel)[i];
    channel->resize(length);
  }
}

void Trim(Stereo& sound, double seconds) {
  if (seconds > 0) sound.Resize(std::min(sound.Size(), static_cast<size_t>(seconds * SampleRate)));
  // Measured after the cut, so the limit follows the peak of what is left. Both channels must be
  // below it for a sample to go.
  double quiet = std::pow(10, Peak(sound) / 20) * Silence;
  size_t end = sound.Size();
  while (end > 0 && std::abs(sound.left[end - 1]) < quiet && std::abs(sound.right[end - 1]) < quiet) --end;
  sound.Resize(end);
  // A fiftieth of a second, or the whole sound if that is shorter. The level rises from 0 at the
  // last sample backwards, so the end doesn't click.
  size_t fade = std::min<size_t>(end, SampleRate / 50);
  for (size_t i = 0; i < fade; ++i) {
    float level = static_cast<float>(i) / static_cast<float>(fade);
    sound.left[end - 1 - i] *= level, sound.right[end - 1 - i] *= level;
  }
}

// Adds up the layers, each balanced by how loud it sounds.
Stereo Mix(const Recipe& recipe, size_t take) {
  SteadyRandom random(recipe.name, take);
  Stereo sound;
  for (const Layer& layer : recipe.layers) {
    Stereo alone;
    PlayLayer(recipe, layer, take, random, alone);
    // Brings the loudest 0.4 seconds of the layer to -30 decibels plus its mix. Loops are measured
    // this way too, so that pauses don't make a sparse layer count as quiet.
    Add(alone, std::pow(10, (layer.mix - 30 - Loudness(alone, false)) / 20), sound);
  }
  if (recipe.room) AddRoom(*recipe.room, sound);
  // Comes after the room, so that the echo wraps around as well.
  if (recipe.loop) {
    CloseLoop(sound, static_cast<size_t>(std::llround(recipe.SecondsAt(recipe.length) * SampleRate)));
  } else {
    Trim(sound, recipe.length * 60 / recipe.tempo);
  }
  Drive(sound, recipe.drive);
  return sound;
}

// Remembers the last two inputs and outputs, so each channel needs a filter of its own that starts
// at zero.
struct Biquad {
  double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;

  double Process(double x) {
    double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
    x2 = x1, x1 = x, y2 = y1, y1 = y;
    return y;
  }
};

// The weighting by which broadcasters imitate the ear: high tones count for more, and the deepest ones not at all.
std::vector<double> WeightedPower(const std::vector<float>& channel) {
  double k = std::tan(std::numbers::pi * 1681.974 / SampleRate), q = 0.7071752, high = std::pow(10, 3.999844 / 20),
         band = std::pow(high, 0.4996668), scale = 1 + k / q + k * k;
  Biquad shelf{(high + band * k / q + k * k) / scale, 2 * (k * k - high) / scale, (high - band * k / q + k * k) / scale,
               2 * (k * k - 1) / scale, (1 - k / q + k * k) / scale};
  // Reuses k, q and scale, so the shelf must be complete before this line.
  k = std::tan(std::numbers::pi * 38.13547 / SampleRate), q = 0.5003270, scale = 1 + k / q + k * k;
  Biquad rumble{1, -2, 1, 2 * (k * k - 1) / scale, (1 - k / q + k * k) / scale};
  std::vector<double> power(channel.size());
  for (size_t i = 0; i < channel.size(); ++i) power[i] = std::pow(rumble.Process(shelf.Process(channel[i])), 2);
  return power;
}

}  // namespace

double Loudness(const Stereo& sound, bool loop) {
  std::vector<double> left = WeightedPower(sound.left), right = WeightedPower(sound.right);
  // For a loop the window is the whole sound, so nothing is ever subtracted and the result is its
  // mean. Otherwise a running sum finds the loudest window. A sound of 0.1 seconds is still
  // divided by 0.4 and so comes out 6 decibels lower than if it went on.
  size_t window = loop ? sound.Size() : SampleRate * 2 / 5;
  double sum = 0, most = 0;
  for (size_t i = 0; i < sound.Size(); ++i) {
    sum += left[i] + right[i];
    if (i >= window) sum -= left[i - window] + right[i - window];
    most = std::max(most, sum);
  }
  return -0.691 + 10 * std::log10(std::max(most / static_cast<double>(window), 1e-12));
}

double IntegratedLoudness(const Stereo& sound) {
  const std::vector<double> left = WeightedPower(sound.left), right = WeightedPower(sound.right);
  constexpr size_t step = SampleRate / 10, block = 4 * step;
  std::vector<double> powers;
  for (size_t begin = 0; begin + block <= sound.Size(); begin += step) {
    double sum = 0;
    for (size_t i = begin; i < begin + block; i++) sum += left[i] + right[i];
    powers.push_back(sum / block);
  }
  // Removes the quiet blocks for good, so the calls must keep their order: first the fixed limit
  // of -70, then a tenth of the mean power of what is left, which is 10 decibels below it. Adding
  // 0.691 undoes the offset that the powers don't contain yet.
  const auto meanAbove = [&](double least) {
    std::erase_if(powers, [&](double power) { return power <= least; });
    return powers.empty() ? 1e-12 : std::accumulate(powers.begin(), powers.end(), 0.0) / static_cast<double>(powers.size());
  };
  const double audible = meanAbove(std::pow(10, (-70 + 0.691) / 10));
  return -0.691 + 10 * std::log10(meanAbove(audible / 10));
}

double Peak(const Stereo& sound) {
  float peak = 0;
  for (const auto* channel : {&sound.left, &sound.right}) {
    for (float sample : *channel) peak = std::max(peak, std::abs(sample));
  }
  // The floor gives -180 for silence, where the logarithm has no finite value.
  return 20 * std::log10(std::max(peak, 1e-9F));
}

Stereo Render(const Recipe& recipe, size_t take) {
  Stereo sound = Mix(recipe, take);
  double gain = recipe.level - Loudness(sound, recipe.loop);
  if (Peak(sound) + gain > HighestPeak) {
    char why[100];
    // Taking off 0.05 keeps the rounded advice within the limit. If the peak would reach 3.23 at
    // level -6, the limit is -6 - 2 - 3.23 = -11.23, and the message says -11.3 and not -11.2.
    std::snprintf(why, sizeof why, "level: would clip; at most %.1f is possible", recipe.level + HighestPeak - Peak(sound) - gain - 0.05);
    throw RecipeError(recipe.file + ": " + why);
  }
  for (auto* channel : {&sound.left, &sound.right}) {
    for (float& sample : *channel) sample *= static_cast<float>(std::pow(10, gain / 20));
  }
  return sound;
}

std::string WavBytes(const Stereo& sound) {
  bool mono = true;
  // The tolerance is less than a third of a 16-bit step.
  for (size_t i = 0; mono && i < sound.Size(); ++i) mono = std::abs(sound.left[i] - sound.right[i]) < 1e-5F;
  uint32_t channels = mono ? 1 : 2, bytes = static_cast<uint32_t>(sound.Size()) * channels * 2;
  std::string out;
  // Writes the lowest byte first, as WAV demands. Negative samples work too: the cast wraps, and
  // -1 leaves the bytes 255 and 255.
  auto put = [&](uint32_t value, int size) {
    for (int i = 0; i < size; ++i) out += static_cast<char>(value >> 8 * i & 255);
  };
  // The first size leaves out the 8 bytes up to its own end: 44 bytes of header less 8 are 36.
  out += "RIFF", put(36 + bytes, 4), out += "WAVEfmt ", put(16, 4), put(1, 2), put(channels, 2), put(SampleRate, 4);
  put(SampleRate * channels * 2, 4), put(channels * 2, 2), put(16, 2), out += "data", put(bytes, 4);
  for (size_t i = 0; i < sound.Size(); ++i) {
    put(static_cast<uint32_t>(std::lround(sound.left[i] * 32767)), 2);
    if (!mono) put(static_cast<uint32_t>(std::lround(sound.right[i] * 32767)), 2);
  }
  return out;
}

}  // namespace ludo
