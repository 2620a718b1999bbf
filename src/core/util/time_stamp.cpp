/*
 * Reads the clock in microseconds and cuts it down to whole seconds or milliseconds, and turns
 * durations into localised texts. Long durations go through a format with two numbers, while those
 * up to an hour are put together from number and unit.
 */
#include "core/util/time_stamp.h"

#include "core/localisation/format_text.h"
#include "core/localisation/localization_service.h"
#include "platform/loop/time.h"

namespace ludo {

int64_t TimeStamp::SecondUTC() { return Time::UtcMicros() / 1'000'000; }
int64_t TimeStamp::MillisecondUTC() { return Time::UtcMicros() / 1000; }
int64_t TimeStamp::Second() { return Time::LocalMicros() / 1'000'000; }

// Subtracts before dividing, so 1999 milliseconds count as 1 second. A moment in the future gives
// a negative number or 0.
int64_t TimeStamp::CompareTimeInSecondsUTC(int64_t pastTimeInMillisecond) {
  return pastTimeInMillisecond > 0 ? (MillisecondUTC() - pastTimeInMillisecond) / 1000 : 0;
}

std::string TimeStamp::GetTimeString(int64_t timeInSeconds, bool inSecond, bool noSpace) {
  using Texts = LocalizationService;
  // With a day and an hour as units, 183600 seconds give 2 and, from the remaining 10800, 3.
  const auto fill = [timeInSeconds](const std::string& format, int64_t large, int64_t small) {
    return FormatText(format, {std::to_string(timeInSeconds / large), std::to_string(timeInSeconds % large / small)});
  };
  // The bounds themselves belong to the smaller units: exactly one day appears as 24 hours and 0
  // minutes.
  if (timeInSeconds > OneDay) return fill(noSpace ? Texts::DaysHoursFormat : Texts::DaysHoursFormatWithSpace, OneDay, OneHour);
  if (timeInSeconds > OneHour) return fill(noSpace ? Texts::HoursMinutesFormat : Texts::HoursMinutesFormatWithSpace, OneHour, OneMinute);

  // A minute or less is shown as 0 minutes and 0 seconds.
  const int64_t counted = timeInSeconds > OneMinute ? timeInSeconds : 0;
  const std::string seconds = inSecond ? std::to_string(counted % OneMinute) + Texts::SecondFormat : "";
  return std::to_string(counted / OneMinute) + Texts::MinuteFromat + (noSpace ? "" : " ") + seconds;
}

}  // namespace ludo
