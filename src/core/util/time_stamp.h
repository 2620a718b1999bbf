#pragma once

#include <chrono>
#include <cstdint>
#include <string>

namespace ludo {

// In seconds.
inline constexpr int OneMinute = 60, OneHour = 60 * OneMinute, OneDay = 24 * OneHour;

// Times as whole seconds since 1970 began, which is how they are stored, sent and compared, and short texts for how long something takes.
class TimeStamp {
 public:
  // The Unix time.
  static int64_t SecondUTC();
  static int64_t MillisecondUTC();
  // The player's local time, in seconds since 1970 began by local time. Use it to compare days as the player sees them.
  static int64_t Second();
  // These functions convert between dates and seconds, in UTC and in local time.
  static int64_t SecondUTC(std::chrono::sys_seconds dateTime) { return dateTime.time_since_epoch().count(); }
  static int64_t Second(std::chrono::local_seconds dateTime) { return dateTime.time_since_epoch().count(); }
  static auto DateTimeFromSeconds(int64_t seconds) { return std::chrono::sys_seconds(std::chrono::seconds(seconds)); }
  static auto DateTimeFromLocalSeconds(int64_t seconds) { return std::chrono::local_seconds(std::chrono::seconds(seconds)); }
  // Seconds since a moment given in milliseconds; 0 for a moment that is not set (0 or less).
  static int64_t CompareTimeInSecondsUTC(int64_t pastTimeInMillisecond);

  // A duration in its two largest units: "2d 3h", "3h 5m", "5m 7s". Seconds only appear with `inSecond`; without it, "5m " still ends with
  // the space. `noSpace` leaves out the space.
  static std::string GetTimeString(int64_t timeInSeconds, bool inSecond = false, bool noSpace = false);
};

}  // namespace ludo
