#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

struct icalrecurrencetype;

namespace ludo {

// When something comes again, by an iCalendar rule such as "FREQ=WEEKLY;BYDAY=SA". All times are Unix seconds, days are those of UTC.
class RecurrenceRule {
 public:
  // Reads a rule; none when the text is no rule. `start` is the first occurrence. What the rule leaves open, such as the time of the day,
  // is taken from `start`. 0 or less stands for the beginning of time.
  static std::shared_ptr<const RecurrenceRule> Parse(const std::string& text, int64_t start);

  // The latest occurrence at this time or before it.
  std::optional<int64_t> CurrentAt(int64_t time) const;
  // The first occurrence after this time.
  std::optional<int64_t> NextAfter(int64_t time) const;

 private:
  RecurrenceRule(const icalrecurrencetype& rule, int64_t start);

  std::shared_ptr<icalrecurrencetype> rule;
  int64_t start;
};

}  // namespace ludo
