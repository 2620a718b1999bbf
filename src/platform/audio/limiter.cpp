/*
 * Amplifies each frame, bends peaks above the knee towards the ceiling, and lets the gain recover
 * slowly between calls.
 */
#include "platform/audio/limiter.h"

#include <algorithm>
#include <cmath>

namespace ludo {

void Limiter::Process(int16_t* samples, size_t frames) {
  constexpr float knee = 0.5F, ceiling = 0.92F, recovery = 1 / (0.15F * 44100);
  for (int16_t* frame = samples; frame != samples + 2 * frames; frame += 2) {
    const float peak = static_cast<float>(std::max(std::abs(int{frame[0]}), std::abs(int{frame[1]}))) / 32768 * Gain;
    const float bent = peak <= knee ? peak : knee + (ceiling - knee) * std::tanh((peak - knee) / (ceiling - knee));
    reduction += (1 - reduction) * recovery;
    // A full-scale peak of 3.1 is bent to about 0.92, so reduction falls to about 0.3. Silence
    // never gets here, which avoids dividing by zero.
    if (peak * reduction > bent) reduction = bent / peak;
    for (int channel : {0, 1}) frame[channel] = static_cast<int16_t>(std::lround(static_cast<float>(frame[channel]) * Gain * reduction));
  }
}

}  // namespace ludo
