/*
 * Turns one stroke of a recipe layer into samples. RenderNote fixes the length of the buffer, one
 * source function adds raw sound to it (decaying modes plus a knock for struck timbres, otherwise
 * noise or a wave), and then the optional filter and the envelope rework it in place. Pitch,
 * filter cut-off and gain are curves over time, read at block boundaries. Random numbers come from
 * the caller's generator, which moves on with each draw, so a change in the number or order of
 * draws alters whatever is rendered with it afterwards.
 */
#include "synth.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace ludo {
namespace {

constexpr double Pi = std::numbers::pi;
constexpr int Block = 32;  // moving values are computed once for so many samples

// Pitch 69 is 440 Hz and 12 steps double it, so 81 gives 880 Hz.
double Frequency(double pitch) { return 440 * std::exp2((pitch - 69) / 12); }
double Gain(double decibels) { return std::pow(10, decibels / 20); }

// One of the ways in which a struck object vibrates. Frequency and duration are relative to the lowest one.
struct Mode {
  // The gain is a plain factor, not decibels. The decay multiplies that of the layer: 0.35 in a
  // layer of 2 seconds lets the mode fall to a thousandth in 0.7 seconds.
  double ratio, gain, decay;
};

// Ratios as measured on real objects: a tuned marimba bar, an untuned plank, a clamped tongue, a wine glass, a free bar, a round disc
// (whose pairs of close modes beat against each other) and a drum head.
std::vector<Mode> ModesOf(Timbre body) {
  switch (body) {
    case Timbre::Wood:
      return {{1, 1, 1}, {3.98, 0.45, 0.35}, {9.4, 0.25, 0.15}, {16.2, 0.1, 0.08}};
    case Timbre::Block:
      return {{1, 1, 1}, {1.58, 0.8, 0.8}, {2.31, 0.7, 0.6}, {3.24, 0.55, 0.5}, {4.37, 0.4, 0.35}, {6.1, 0.25, 0.25}};
    case Timbre::Tine:
      return {{1, 1, 1}, {2.002, 0.25, 0.6}, {3.01, 0.07, 0.4}, {5.93, 0.35, 0.18}, {11.6, 0.15, 0.08}};
    case Timbre::Glass:
      return {{1, 1, 1}, {2.32, 0.5, 0.7}, {4.25, 0.35, 0.45}, {6.63, 0.2, 0.3}, {9.38, 0.12, 0.2}};
    case Timbre::Metal:
      return {{1, 1, 1}, {2.756, 0.55, 0.75}, {5.404, 0.4, 0.5}, {8.933, 0.25, 0.3}, {13.34, 0.12, 0.2}};
    case Timbre::Coin:
      return {{1, 0.8, 1},      {1.006, 0.6, 0.95}, {1.73, 0.5, 0.8}, {2.33, 0.8, 0.8}, {2.345, 0.5, 0.75},
              {3.91, 0.6, 0.6}, {4.11, 0.5, 0.55},  {6.3, 0.3, 0.4},  {6.71, 0.3, 0.35}};
    case Timbre::Skin:
      return {{1, 1, 1},           {1.594, 0.6, 0.6}, {2.136, 0.45, 0.45}, {2.296, 0.3, 0.4},
              {2.653, 0.28, 0.35}, {2.918, 0.2, 0.3}, {3.5, 0.15, 0.25}};
    case Timbre::String: {
      std::vector<Mode> modes;
      constexpr double PluckedAt = 0.28, Stiffness = 0.0002;
      for (int n = 1; n <= 14; ++n) {
        // Stiffness pushes the upper modes sharp: the tenth lies at about 10.1 instead of 10. A
        // mode that hardly moves at the plucked point stays weak, such as the seventh with a gain
        // of about 0.018.
        modes.push_back({n * std::sqrt(1 + Stiffness * n * n), std::abs(std::sin(n * Pi * PluckedAt)) / n, 1 / (1 + 0.35 * (n - 1))});
      }
      return modes;
    }
    default:
      return {};
  }
}

// How much noise the blow itself makes, unless the recipe says otherwise.
double KnockOf(Timbre body) {
  switch (body) {
    case Timbre::Block:
      return 0.4;
    case Timbre::Wood:
    case Timbre::Skin:
      return 0.15;
    case Timbre::Tine:
      return 0.08;
    default:
      return 0.04;
  }
}

// The pitch of a stroke after so many seconds.
double PitchAt(const Layer& layer, double pitch, double seconds) {
  // The depth is in semitones, since it is added to the pitch before the conversion to a
  // frequency.
  double wobble = layer.vibratoDepth > 0 ? layer.vibratoDepth * std::sin(2 * Pi * layer.vibratoRate * seconds) : 0;
  return pitch + layer.glide.At(seconds) + wobble;
}

// A hard mallet touches the object for a shorter time, and so also excites its higher modes.
void AddBody(const Layer& layer, double pitch, std::vector<float>& out) {
  double contact = 0.0016 * std::pow(0.04, layer.hardness);
  // Share of a frequency that survives the contact time. At 1000 Hz it is about 0.07 for hardness
  // 0 (1.6 ms) and 0.98 for hardness 1 (0.064 ms).
  auto woken = [&](double frequency) { return 1 / (1 + std::pow(2.2 * frequency * contact, 2)); };
  double lowest = Frequency(PitchAt(layer, pitch, 0));
  bool moves = layer.glide.Moves() || layer.vibratoDepth > 0;
  for (const Mode& mode : ModesOf(layer.timbre)) {
    // Modes that start too near half the sample rate are left out, as they would fold back as
    // false tones.
    if (lowest * mode.ratio > SampleRate * 0.45) continue;
    // Dividing by the share of the lowest mode keeps that one at its own gain, so hardness changes
    // the balance and not the overall level.
    double gain = mode.gain * woken(lowest * mode.ratio) / woken(lowest);
    // 6.908 is the natural logarithm of 1000, so the mode is 60 dB down after its decay time.
    double fade = std::exp(-6.908 / (layer.decay * mode.decay * SampleRate));
    // The mode is a point circling the origin, turned and shrunk by one complex multiplication per
    // sample, which saves a sine and an exponential. It starts on the real axis and the imaginary
    // part is heard, so the sound begins at zero.
    double real = gain, imaginary = 0, turnReal = 0, turnImaginary = 0;
    for (size_t i = 0; i < out.size(); ++i) {
      if (i == 0 || (moves && i % Block == 0)) {
        // A glide can raise a mode after the check above, hence the second limit.
        double frequency = std::min(Frequency(PitchAt(layer, pitch, static_cast<double>(i) / SampleRate)) * mode.ratio, SampleRate * 0.48);
        turnReal = fade * std::cos(2 * Pi * frequency / SampleRate);
        turnImaginary = fade * std::sin(2 * Pi * frequency / SampleRate);
      }
      out[i] += static_cast<float>(imaginary);
      double next = real * turnReal - imaginary * turnImaginary;
      imaginary = real * turnImaginary + imaginary * turnReal;
      real = next;
      // Stops at an amplitude of about 0.00003, tested only once in 1024 samples to keep the loop
      // cheap.
      if ((i & 1023) == 0 && real * real + imaginary * imaginary < 1e-9) break;
    }
  }
}

void AddKnock(const Layer& layer, std::vector<float>& out, SteadyRandom& random) {
  double amount = layer.knock.value_or(KnockOf(layer.timbre));
  if (amount <= 0) return;
  // Time constant of the burst, from 6 ms at hardness 0 down to 1.2 ms at hardness 1. After the
  // seven time constants counted below, less than a thousandth is left.
  double seconds = 0.006 * std::pow(0.2, layer.hardness), low = 0;
  // Coefficient of a one-pole low-pass that opens from 900 Hz at hardness 0 to 8100 Hz at hardness
  // 1.
  double smooth = 1 - std::exp(-2 * Pi * 900 * std::pow(9, layer.hardness) / SampleRate);
  size_t count = std::min(out.size(), static_cast<size_t>(seconds * 7 * SampleRate));
  for (size_t i = 0; i < count; ++i) {
    low += smooth * (random.Next() - low);
    out[i] += static_cast<float>(amount * 2 * low * std::exp(-static_cast<double>(i) / (seconds * SampleRate)));
  }
}

// Smooths the jump of a saw wave, which would otherwise produce false tones (aliasing).
double RoundJump(double phase, double step) {
  if (phase < step) {
    double t = phase / step;
    return t + t - t * t - 1;
  }
  if (phase > 1 - step) {
    double t = (phase - 1) / step;
    return t * t + t + t + 1;
  }
  return 0;
}

void AddWave(const Layer& layer, double pitch, std::vector<float>& out, SteadyRandom& random) {
  // With several voices each call starts at a random phase, so that they don't line up. A single
  // voice starts at 0 and draws no number.
  double phase = layer.voices > 1 ? (random.Next() + 1) / 2 : 0, modulator = 0, step = 0, index = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    if (i % Block == 0) {
      double seconds = static_cast<double>(i) / SampleRate;
      step = std::min(Frequency(PitchAt(layer, pitch, seconds)) / SampleRate, 0.45);
      index = layer.fmIndex.At(seconds);
    }
    double value = 0;
    switch (layer.timbre) {
      case Timbre::Triangle:
        // The shift by a quarter makes the triangle start at 0 and reach 1 at phase 0.25, like the
        // sine.
        value = 1 - 4 * std::abs(std::fmod(phase + 0.25, 1.0) - 0.5);
        break;
      case Timbre::Saw:
        value = 2 * phase - 1 - RoundJump(phase, step);
        break;
      case Timbre::Fm:
        value = std::sin(2 * Pi * phase + index * std::sin(2 * Pi * modulator));
        break;
      default:
        value = std::sin(2 * Pi * phase);
        break;
    }
    out[i] += static_cast<float>(value);
    phase += step;
    phase -= std::floor(phase);
    modulator += step * layer.fmRatio;
    modulator -= std::floor(modulator);
  }
}

void AddNoise(const Layer& layer, std::vector<float>& out, SteadyRandom& random) {
  double slow = 0, middle = 0, fast = 0;
  for (float& sample : out) {
    double white = random.Next();
    switch (layer.color) {
      case NoiseColor::White:
        sample += static_cast<float>(white);
        break;
      case NoiseColor::Pink:  // three leaky sums an octave band apart come within half a decibel of 3 dB an octave
        slow = 0.99765 * slow + white * 0.0990460;
        middle = 0.963 * middle + white * 0.2965164;
        fast = 0.57 * fast + white * 1.0526913;
        sample += static_cast<float>(0.35 * (slow + middle + fast + white * 0.1848));
        break;
    }
  }
}

// A state variable filter that stays stable while its cut-off moves.
void Apply(const Filter& filter, std::vector<float>& out) {
  double first = 0, second = 0, g = 0, damping = 1 / filter.resonance;
  for (size_t i = 0; i < out.size(); ++i) {
    if (i % Block == 0) {
      // The cut-off curve holds the base-2 logarithm of the frequency, so 10 means 1024 Hz and
      // even steps are even musical intervals.
      double frequency = std::exp2(filter.cutoff.At(static_cast<double>(i) / SampleRate));
      // The tangent grows without bound towards half the sample rate, so the frequency must stay
      // below it.
      g = std::tan(Pi * std::min(frequency, SampleRate * 0.45) / SampleRate);
    }
    // High, band and low of one sample depend on each other; this is their equation solved for
    // high. The two stored states must be updated only after their old values are used.
    double high = (out[i] - (damping + g) * first - second) / (1 + g * (g + damping));
    double band = g * high + first;
    first = g * high + band;
    double low = g * band + second;
    second = g * band + low;
    // Scaling by the damping holds the band output at a peak gain of 1 whatever the resonance.
    double value = filter.kind == FilterKind::Low ? low : filter.kind == FilterKind::High ? high : band * damping;
    out[i] = static_cast<float>(value);
  }
}

void ApplyEnvelope(const Layer& layer, double seconds, bool struck, std::vector<float>& out) {
  double attack = std::max(layer.attack, 0.0005);
  std::optional<double> release = layer.release;
  // Must match the default tail in RenderNote. A struck sound without a release rings on past the
  // end of the note.
  if (!release && !struck) release = 0.02;
  double gain = 0, nextGain = Gain(layer.gain.At(0));
  for (size_t i = 0; i < out.size(); ++i) {
    double now = static_cast<double>(i) / SampleRate;
    // The gain is read one block ahead, so that the line below can slide towards it without steps.
    if (i % Block == 0) gain = nextGain, nextGain = Gain(layer.gain.At(now + static_cast<double>(Block) / SampleRate));
    double level = gain + (nextGain - gain) * static_cast<double>(i % Block) / Block;
    if (now < attack) level *= 0.5 - 0.5 * std::cos(Pi * now / attack);
    if (!struck && layer.decay > 0 && now > attack) {
      // Falls towards the sustain level, not to zero: with a sustain of 0.5 it is at about 0.5005
      // one decay time after the attack.
      level *= layer.sustain + (1 - layer.sustain) * std::exp(-6.908 * (now - attack) / layer.decay);
    }
    if (release && now > seconds) level *= std::exp(-6.908 * (now - seconds) / *release);
    out[i] *= static_cast<float>(level);
  }
  // Fades the rest out within a few milliseconds, so that it doesn't end with a click.
  size_t fade = std::min<size_t>(out.size(), SampleRate / 200);
  // Runs backwards from the last sample, which becomes exactly zero.
  for (size_t i = 0; i < fade; ++i) out[out.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
}

}  // namespace

std::vector<float> RenderNote(const Layer& layer, double pitch, double seconds, SteadyRandom& random) {
  // Relies on the order of the enumeration: Wood and whatever follows it count as struck.
  bool struck = layer.timbre >= Timbre::Wood;
  double length = seconds + layer.release.value_or(0.02);
  if (struck) {
    // The extra tenth lets the longest mode sink about 66 dB before the cut. With a decay of 2 the
    // stroke lasts 2.2 seconds, but a release of 0.1 after a note of 0.5 shortens it to 0.6.
    length = layer.release ? std::min(length, layer.decay * 1.1) : layer.decay * 1.1;
  } else if (layer.sustain <= 0) {
    length = std::min(length, layer.attack + layer.decay * 1.1);
  }
  // The added sample keeps the buffer from being empty when the length is zero.
  std::vector<float> out(static_cast<size_t>(length * SampleRate) + 1);
  if (struck) {
    AddBody(layer, pitch, out);
    AddKnock(layer, out, random);
  } else if (layer.timbre == Timbre::Noise) {
    AddNoise(layer, out, random);
  } else {
    AddWave(layer, pitch, out, random);
  }
  if (layer.filter) Apply(*layer.filter, out);
  // Comes after the filter, whose own ringing would otherwise undo the fade to zero at the end.
  ApplyEnvelope(layer, seconds, struck, out);
  return out;
}

}  // namespace ludo
