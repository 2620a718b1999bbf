#include "data/records/recurrence_rule.h"

#include <libical/ical.h>

#include <algorithm>
#include <chrono>

namespace ludo {

namespace {

using namespace std::chrono;

// A Monday, the first of January, and the first year of a cycle of the calendar, as the true beginning of time is too.
constexpr int64_t beginningOfTime = sys_seconds(sys_days(year(1601) / 1 / 1)).time_since_epoch().count();

icaltimetype ToCalendar(int64_t time) {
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
  sys_days day = year(time.year) / time.month / time.day;
  return sys_seconds(day).time_since_epoch().count() + time.hour * 3600 + time.minute * 60 + time.second;
}

// Walks the occurrences at or after a time.
class Occurrences {
 public:
  Occurrences(const icalrecurrencetype& rule, int64_t start, int64_t from) : iterator(icalrecur_iterator_new(rule, ToCalendar(start))) {
    // A rule with a limited number of occurrences has to be counted through from its start.
    if (iterator && from > start && rule.count == 0) icalrecur_iterator_set_start(iterator, ToCalendar(from));
  }
  ~Occurrences() {
    if (iterator) icalrecur_iterator_free(iterator);
  }
  Occurrences(const Occurrences&) = delete;

  std::optional<int64_t> Next() {
    icaltimetype time = iterator ? icalrecur_iterator_next(iterator) : icaltime_null_time();
    return icaltime_is_null_time(time) ? std::nullopt : std::optional(FromCalendar(time));
  }

 private:
  icalrecur_iterator* iterator;
};

}  // namespace

std::shared_ptr<const RecurrenceRule> RecurrenceRule::Parse(const std::string& text, int64_t start) {
  icalrecurrencetype rule = icalrecurrencetype_from_string(text.c_str());
  bool isUsable = rule.freq >= ICAL_DAILY_RECURRENCE && rule.freq <= ICAL_YEARLY_RECURRENCE;
  std::shared_ptr<const RecurrenceRule> result;
  if (isUsable) result.reset(new RecurrenceRule(rule, start > 0 ? start : beginningOfTime));
  icalrecurrencetype_clear(&rule);
  return result;
}

RecurrenceRule::RecurrenceRule(const icalrecurrencetype& rule, int64_t start)
    : rule(std::make_shared<icalrecurrencetype>(rule)), start(start) {
  this->rule->rscale = nullptr;  // the text of another calendar, which is not ours to keep
}

std::optional<int64_t> RecurrenceRule::CurrentAt(int64_t time) const {
  if (time < start) return {};
  // Looks back further and further, so that neither frequent nor rare occurrences take long.
  for (int64_t reach = 86400;; reach *= 16) {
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
