/*
 * Holds stateless helpers that turn amounts, prices and durations into text, work out day limits,
 * wait for tasks and draw random results. Most compute from their arguments alone. The day rules
 * also read the server's time or the stored first launch, and the clipboard and screen helpers ask
 * the device. Display texts are cut down rather than rounded, except prices, which are rounded to
 * the cent.
 */
#include "services/util/util.h"

#include <algorithm>
#include <cmath>

#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "core/util/time_stamp.h"
#include "data/data_manager.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/errors.h"
#include "platform/base/guard.h"
#include "platform/base/random.h"
#include "platform/device/device.h"
#include "platform/device/screen.h"
#include "platform/text/shown_text.h"

namespace ludo {

std::string Util::ShownName(std::string_view name) {
  std::string shown = ShownText(name);
  // A name that was empty from the start stays empty. Only one that loses all its characters gets
  // the substitute.
  return shown.empty() && !name.empty() ? Localize::GetText("passenger") : shown;
}

std::string Util::NumberToFormattedText(int number, std::string_view separator) {
  // Single precision on purpose: 99999999 reads as "100kk".
  const auto amount = static_cast<float>(number);
  const auto text = [](float whole) { return std::to_string(static_cast<int64_t>(whole)); };
  // Negative amounts leave here too, so they are never grouped or shortened.
  if (amount < 1000) return std::to_string(number);
  if (amount < 100'000) {
    // The rest loses its leading zeros as a number and gets them back here: 12045 gives "12", the
    // separator, then "0" and "45".
    const std::string rest = std::to_string(number % 1000);
    return std::to_string(number / 1000).append(separator) + std::string(3 - rest.size(), '0') + rest;
  }
  std::string suffix = "k";
  float unit = 1000;
  // Each further factor of 1000 adds a "k". For 1550000 the unit ends at 1000000, the remainder
  // 550000 holds 5 tenths, and the text is "1.5kk". A tenth of 0 is left out, so 2000000 reads
  // "2kk".
  for (; amount >= unit * 1000; unit *= 1000) suffix += 'k';
  const float tenth = std::floor(std::fmod(amount, unit) / (unit / 10));
  return text(std::floor(amount / unit)) + (tenth > 0 ? "." + text(tenth) : "") + suffix;
}

std::string Util::PriceText(double price) {
  // Rounding to whole cents first keeps binary fractions from costing a cent. 5.05 becomes 505,
  // then "5", ".0" and "5"; the extra zero is needed below 10 cents.
  const long long cents = std::llround(price * 100);
  return std::to_string(cents / 100) + (cents % 100 < 10 ? ".0" : ".") + std::to_string(cents % 100);
}

std::string Util::IntToTimer(int seconds) {
  using Texts = LocalizationService;
  const int days = seconds / OneDay, hours = seconds % OneDay / OneHour, minutes = seconds % OneHour / OneMinute,
            rest = seconds % OneMinute;
  const auto one = [](int value, const std::string& unit) { return std::to_string(value) + unit + " "; };
  // Smaller units are dropped, and a second unit of zero is left out: 90061 seconds read "1d 1h ",
  // and 3605 seconds show the hour alone. Zero seconds still give a text, from the last line.
  if (days > 0) return hours > 0 ? one(days, "d") + one(hours, "h") : one(days, Texts::DayFormat);
  if (hours > 0) return one(hours, Texts::HourFormat) + (minutes > 0 ? std::to_string(minutes) + Texts::MinuteFromat : "");
  if (minutes > 0) return one(minutes, Texts::MinuteFromat) + (rest > 0 ? one(rest, Texts::SecondFormat) : "");
  return one(rest, Texts::SecondFormat);
}

double Util::GetRemainingTimeInSecondsTillEndOfDay() {
  const auto now = static_cast<int64_t>(DataManager::Instance()->ServerTime());
  return static_cast<double>(TimeStamp::SecondUTC(StartOfTheNextDay(TimeStamp::DateTimeFromSeconds(now))) - now);
}

std::chrono::sys_seconds Util::StartOfTheNextDay(std::chrono::sys_seconds date) {
  // Rounding down before adding the day makes midnight itself lead to the following midnight, so
  // the remaining time never reaches 0.
  return std::chrono::floor<std::chrono::days>(date) + std::chrono::days(1);
}

bool Util::CheckIsXDayPassed(int days) { return (TimeStamp::Second() - PreferenceManager::GetFirstAppLaunchTime()) / OneDay >= days; }

bool Util::IsInternetReachable() { return Device::Network() != Reachability::NotReachable; }

// The predicate is taken by value, because the coroutine can outlive the caller's own object.
Task<> Util::WaitUntil(std::function<bool()> predicate, int sleep) {
  while (!predicate()) {
    Task<> pause = Delay(sleep / 1000.0);
    co_await pause;
  }
}

Task<bool> Util::TaskWhenAll(std::vector<Task<>> tasks) {
  try {
    Task<> all = WhenAll(std::move(tasks));
    co_await all;
    co_return true;
  } catch (...) {
    // The exception ends here, so callers must look at the result instead of catching.
    LogException("TaskWhenAll", std::current_exception());
  }
  co_return false;
}

int Util::CalculatePossibilityByWeight(std::span<const float> weights) {
  float sum = 0;
  for (float weight : weights) sum += weight;
  float drawn = Random::Float(0, sum);
  // Walks through the weights as adjoining stretches. With weights 1 and 3, a draw of 2.5 is past
  // the first, leaves 1.5 and falls into the second: index 1. A weight of 0 is never chosen.
  for (size_t i = 0; i < weights.size(); i++) {
    if (drawn < weights[i]) return static_cast<int>(i);
    drawn -= weights[i];
  }
  return -1;
}

// With 30, a draw of at most 30 succeeds; with 100, every draw does.
bool Util::CalculatePossibilityByPercent(float percent) { return percent >= Random::Float(0, 100); }

std::vector<int> Util::FindMissingNumbers(std::span<const int> numbers, int rangeMin, int rangeMax) {
  std::vector<int> missing;
  for (int number = rangeMin; number <= rangeMax; number++)
    if (std::find(numbers.begin(), numbers.end(), number) == numbers.end()) missing.push_back(number);
  return missing;
}

std::vector<int> Util::FindMissingNumbers(std::span<const int> numbers) {
  if (numbers.empty()) throw NoElementsError("There are no numbers to look between");
  return FindMissingNumbers(numbers, std::ranges::min(numbers), std::ranges::max(numbers));
}

// Adding 1000 and cutting off the first digit keeps the leading zeros: 7 becomes "1007", then
// "007".
std::string Util::GetRandomNumberFormatted() { return std::to_string(1000 + Random::Int(0, 1000)).substr(1); }

void Util::CopyToClipboard(std::string_view textToCopy) { Device::SetClipboardText(textToCopy); }

std::string Util::GetClipboardText() { return Device::ClipboardText(); }

// Taking the shorter side makes the result the same in portrait and landscape.
float Util::GetScreenWidth() { return std::min(Screen::Size().x, Screen::Size().y) / Screen::Dpi(); }

float Util::GetScreenAspectRatio() {
  const Vec2 size = Screen::Size();
  return std::max(size.x, size.y) / std::min(size.x, size.y);
}

}  // namespace ludo
