#pragma once

#include <cstdint>

namespace ludo {

// The time as game code sees it, read from the clock once at the start of each frame. Game time (`Now`, `Delta`) follows the time scale,
// and stands still while the app is suspended. Unscaled time always goes on at its normal speed. All times are in seconds unless the name
// says otherwise.
class Time {
 public:
  static double Now() { return static_cast<double>(state.scaled) / 1e6; }
  static float Delta() { return static_cast<float>(state.scaledDelta) / 1e6F; }
  static int64_t ScaledMicros() { return state.scaled; }

  static double UnscaledNow() { return static_cast<double>(state.unscaled) / 1e6; }
  static double UnscaledDelta() { return static_cast<double>(state.unscaledDelta) / 1e6; }
  static int64_t UnscaledMicros() { return state.unscaled; }

  static uint64_t FrameCount() { return state.frame; }
  static double Scale() { return state.scale; }
  static void SetScale(double scale) { state.scale = scale; }

  // The date in UTC and in local time: microseconds since 1970, read from the clock at the moment of the call.
  static int64_t UtcMicros();
  static int64_t LocalMicros();

 private:
  friend class AppLife;
  friend class Engine;
  struct State {
    int64_t scaled = 0, scaledDelta = 0, unscaled = 0, unscaledDelta = 0;
    uint64_t frame = 0;
    double scale = 1;
  };
  static State state;
};

inline Time::State Time::state;

}  // namespace ludo
