/*
 * Adds a room's echo to a sound and compresses its peaks. RoomAnswer sends each sample through two
 * Smears per channel and then into eight Delays that feed each other, and returns only what comes
 * back out of them. Drive works on the sound in place.
 */
#include "effects.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "synth.h"

namespace ludo {
namespace {

// A ring of fixed length. Read before Write gives the value written `samples` steps ago; a length
// of 0 is raised to 1.
class Delay {
 public:
  explicit Delay(size_t samples) : buffer(std::max<size_t>(samples, 1)) {}
  double Read() const { return buffer[at]; }
  void Write(double value) {
    buffer[at] = value;
    if (++at == buffer.size()) at = 0;
  }

 private:
  std::vector<double> buffer;
  size_t at = 0;
};

// Turns a click into a short burst, so that single echoes can't be heard.
class Smear {
 public:
  explicit Smear(size_t samples) : delay(samples) {}
  double Process(double in) {
    // An all-pass filter: it spreads a sound in time but leaves the strength of each pitch as it
    // was. A click of 1 comes out as -0.6, then 0.64, then 0.384 and so on, one delay apart.
    double old = delay.Read(), kept = in + 0.6 * old;
    delay.Write(kept);
    return old - 0.6 * kept;
  }

 private:
  Delay delay;
};

}  // namespace

Stereo RoomAnswer(const Stereo& sound, double seconds, double tone) {
  // Eight delays that feed each other. Their lengths have no common factors, so that the echoes don't coincide.
  constexpr std::array<int, 8> Lengths{1117, 1367, 1559, 1801, 2011, 2287, 2503, 2797};
  std::vector<Delay> lines;
  std::array<double, 8> keep{}, dull{};
  for (size_t k = 0; k < Lengths.size(); ++k) {
    lines.emplace_back(Lengths[k]);
    // exp(-6.908) is about 0.001, or -60 dB. Longer delays lose more per pass, so all of them fade
    // equally fast and reach -60 dB after `seconds`.
    keep[k] = std::exp(-6.908 * Lengths[k] / (seconds * SampleRate));
  }
  std::vector<Smear> smears{Smear(142), Smear(379), Smear(107), Smear(277)};
  // Runs from 0.15 to 0.9. The lower it is, the more of the high pitches each pass takes away.
  double open = 0.15 + 0.75 * tone;
  Stereo answer;
  answer.Resize(sound.Size());
  for (size_t i = 0; i < sound.Size(); ++i) {
    double left = smears[1].Process(smears[0].Process(sound.left[i]));
    double right = smears[3].Process(smears[2].Process(sound.right[i]));
    std::array<double, 8> out{};
    double sum = 0;
    for (size_t k = 0; k < lines.size(); ++k) {
      dull[k] += open * (lines[k].Read() - dull[k]);
      out[k] = dull[k] * keep[k];
      sum += out[k];
    }
    // Taking a quarter of the sum from each of eight lines mixes them without adding energy, so
    // the echo can't build up. Another number of lines would need another divisor: 2 / count.
    for (size_t k = 0; k < lines.size(); ++k) lines[k].Write(out[k] - sum / 4 + (k % 2 ? right : left) / 2);
    answer.left[i] = static_cast<float>(out[0] + out[2] - out[4] + out[6]);
    answer.right[i] = static_cast<float>(out[1] - out[3] + out[5] + out[7]);
  }
  return answer;
}

void Drive(Stereo& sound, double decibels) {
  float peak = 0;
  for (auto* channel : {&sound.left, &sound.right}) {
    for (float sample : *channel) peak = std::max(peak, std::abs(sample));
  }
  // Silence must leave here, or the division by `peak` below would fail.
  if (decibels <= 0 || peak <= 0) return;
  double push = std::pow(10, decibels / 20);
  for (auto* channel : {&sound.left, &sound.right}) {
    // A sample at the peak gives tanh(push) / tanh(push) = 1 and stays. At 6 dB, `push` is about
    // 2, and a sample at half the peak rises to about 0.79 of it.
    for (float& sample : *channel) sample = static_cast<float>(peak * std::tanh(push * sample / peak) / std::tanh(push));
  }
}

}  // namespace ludo
