#pragma once

#include <cstdint>
#include <memory>

namespace ludo {

class RecurrenceRule;
struct ScheduleConfigModel;

// A time window, in Unix seconds, that can come again by an iCalendar rule. A start or end of 0 is open.
class Schedule {
 public:
  // Always open.
  Schedule() = default;
  explicit Schedule(const std::shared_ptr<const ScheduleConfigModel>& model);

  struct Window {
    bool isOpen = false;  // the time asked for lies in it
    int64_t start = 0, end = 0;
  };
  // The first window, whether or not it comes again.
  Window Occurs(int64_t currentTime) const;
  // The window of the occurrence at this time.
  Window HasInstance(int64_t currentTime) const;
  Window OccursReccurent(int64_t currentTime) const { return HasInstance(currentTime); }
  // The occurrence at this time, or else the next one; open when there is one.
  Window NextReccurentOccurance(int64_t currentTime) const;

  int64_t StartTime() const { return startTime; }
  int64_t EndTime() const { return endTime; }
  int64_t Duration() const { return duration; }
  // How many seconds before its start a race is announced.
  int64_t PreDuration() const { return preDuration; }
  // None for a window that comes only once.
  const RecurrenceRule* Recurrence() const { return recurrence.get(); }
  // What it was made from; none for an empty one.
  const std::shared_ptr<const ScheduleConfigModel>& RawSchedule() const { return rawSchedule; }
  void SetStartTime(int64_t newStartTime) { startTime = newStartTime; }

 private:
  Window Bounded(int64_t currentTime, int64_t start, int64_t end) const;

  int64_t startTime = 0, endTime = 0, duration = 0, preDuration = 0;
  std::shared_ptr<const ScheduleConfigModel> rawSchedule;
  std::shared_ptr<const RecurrenceRule> recurrence;
};

}  // namespace ludo
