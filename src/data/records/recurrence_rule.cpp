#include "data/records/recurrence_rule.h"

#include <libical/ical.h>

#include <algorithm>
#include <chrono>
#include <climits>
#include <utility>

#include "core/util/time_stamp.h"

namespace ludo {

namespace {

// Stands for the year 1, in which a rule without a start begins. The calendar of 1601 is the same: the first of January is a Monday, and a
// cycle of leap years begins.
constexpr int64_t beginningOfTime =
    std::chrono::sys_seconds(std::chrono::sys_days(std::chrono::year(1601) / 1 / 1)).time_since_epoch().count();

icaltimetype ToCalendar(int64_t time) {
  using namespace std::chrono;
  sys_seconds point{seconds(time)};
  sys_days day = floor<days>(point);
  year_month_day date(day);
  hh_mm_ss clock(point - day);
  icaltimetype result = icaltime_null_time();
  result.year = static_cast<int>(date.year());
  result.month = static_cast<int>(static_cast<unsigned>(date.month()));
  result.day = static_cast<int>(static_cast<unsigned>(date.day()));
  result.hour = static_cast<int>(clock.hours().count());
  result.minute = static_cast<int>(clock.minutes().count());
  result.second = static_cast<int>(clock.seconds().count());
  result.zone = icaltimezone_get_utc_timezone();
  return result;
}

int64_t FromCalendar(const icaltimetype& time) {
  using namespace std::chrono;
  sys_days day = year(time.year) / time.month / time.day;
  return sys_seconds(day).time_since_epoch().count() + time.hour * 3600 + time.minute * 60 + time.second;
}

// Seconds from one step of a rule to the next. 0 for months and years, because they differ in length.
int64_t StepSeconds(const icalrecurrencetype& rule) {
  switch (rule.freq) {
    case ICAL_SECONDLY_RECURRENCE:
      return rule.interval;
    case ICAL_MINUTELY_RECURRENCE:
      return int64_t{OneMinute} * rule.interval;
    case ICAL_HOURLY_RECURRENCE:
      return int64_t{OneHour} * rule.interval;
    case ICAL_DAILY_RECURRENCE:
      return int64_t{OneDay} * rule.interval;
    case ICAL_WEEKLY_RECURRENCE:
      return int64_t{7} * OneDay * rule.interval;
    default:
      return 0;
  }
}

// Goes through the occurrences, beginning shortly before a given time. libical makes mistakes when it skips ahead in steps of less than a
// day, and when a rule leaves out weeks. So this class does both itself.
class Occurrences {
 public:
  Occurrences(icalrecurrencetype rule, int64_t start, int64_t from) : start(start), left(rule.count > 0 ? rule.count : INT_MAX) {
    // A rule with a limited number of occurrences has to be counted through from its start.
    const bool skips = from > start && rule.count == 0;
    const int64_t step = StepSeconds(rule);
    const int64_t first = skips && step > 0 ? start + (from - start) / step * step : start;
    rule.count = 0;
    if (rule.freq == ICAL_WEEKLY_RECURRENCE) weeks = std::exchange(rule.interval, 1);
    if (rule.week_start != ICAL_NO_WEEKDAY) firstWeekday = std::chrono::weekday(rule.week_start - ICAL_SUNDAY_WEEKDAY);
    iterator = icalrecur_iterator_new(rule, ToCalendar(first));
    if (iterator && skips && step == 0) icalrecur_iterator_set_start(iterator, ToCalendar(from));
  }
  ~Occurrences() {
    if (iterator) icalrecur_iterator_free(iterator);
  }
  Occurrences(const Occurrences&) = delete;

  std::optional<int64_t> Next() {
    while (iterator && left > 0) {
      const icaltimetype next = icalrecur_iterator_next(iterator);
      if (icaltime_is_null_time(next)) break;
      const int64_t time = FromCalendar(next);
      if ((WeekOf(time) - WeekOf(start)).count() / 7 % weeks != 0) continue;
      left--;
      return time;
    }
    return std::nullopt;
  }

 private:
  std::chrono::sys_days WeekOf(int64_t time) const {
    using namespace std::chrono;
    const sys_days day = floor<days>(TimeStamp::DateTimeFromSeconds(time));
    return day - (weekday(day) - firstWeekday);
  }

  icalrecur_iterator* iterator;
  int64_t start;
  int left;
  int weeks = 1;  // 2: only every second week has occurrences
  std::chrono::weekday firstWeekday = std::chrono::Monday;
};

}  // namespace

std::shared_ptr<const RecurrenceRule> RecurrenceRule::Parse(const std::string& text, int64_t start) {
  constexpr std::string_view prefix = "RRULE:";
  icalrecurrencetype rule = icalrecurrencetype_from_string(text.c_str() + (text.starts_with(prefix) ? prefix.size() : 0));
  bool isUsable = rule.interval > 0 && rule.freq >= ICAL_SECONDLY_RECURRENCE && rule.freq <= ICAL_YEARLY_RECURRENCE;
  std::shared_ptr<const RecurrenceRule> result;
  if (isUsable) result.reset(new RecurrenceRule(rule, start > 0 ? start : beginningOfTime));
  icalrecurrencetype_clear(&rule);
  return result;
}

RecurrenceRule::RecurrenceRule(const icalrecurrencetype& rule, int64_t start)
    : rule(std::make_shared<icalrecurrencetype>(rule)), start(start) {
  this->rule->rscale = nullptr;  // this text belongs to the caller, which frees it
}

std::optional<int64_t> RecurrenceRule::CurrentAt(int64_t time) const {
  if (time < start) return {};
  // Looks back further and further, so that neither frequent nor rare occurrences take long.
  for (int64_t reach = OneMinute;; reach *= 16) {
    int64_t from = std::max(start, time - reach);
    std::optional<int64_t> latest;
    Occurrences occurrences(*rule, start, from);
    for (auto one = occurrences.Next(); one && *one <= time; one = occurrences.Next()) latest = one;
    if (latest || from == start || rule->count > 0) return latest;
  }
}

std::optional<int64_t> RecurrenceRule::NextAfter(int64_t time) const {
  Occurrences occurrences(*rule, start, time + 1);
  for (auto one = occurrences.Next(); one; one = occurrences.Next())
    if (*one > time) return one;
  return {};
}

}  // namespace ludo
