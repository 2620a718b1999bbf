#pragma once

#include <cstdint>
#include <memory>

namespace ludo {

class RecurrenceRule;
struct ScheduleConfigModel;

// A time window, in Unix seconds, that can come again by an iCalendar rule. Without a start or an end (0), the window isn't limited on that
// side.
class Schedule {
 public:
  // Makes a window that is always open.
  Schedule() = default;
  explicit Schedule(const std::shared_ptr<const ScheduleConfigModel>& model);

  struct Window {
    bool isOpen = false;  // whether the given time lies in the window
    int64_t start = 0, end = 0;
  };
  // The first window, even if the schedule has further ones.
  Window Occurs(int64_t currentTime) const;
  // The window that began last before this time or at it. It may be over by then.
  Window HasInstance(int64_t currentTime) const;
  Window OccursReccurent(int64_t currentTime) const { return HasInstance(currentTime); }
  // The window in which this time lies, or else the next one. `isOpen` is true for both, and false when no window follows.
  Window NextReccurentOccurance(int64_t currentTime) const;

  int64_t StartTime() const { return startTime; }
  int64_t EndTime() const { return endTime; }
  int64_t Duration() const { return duration; }
  // How many seconds before its start a race is announced.
  int64_t PreDuration() const { return preDuration; }
  // None for a window that comes only once.
  const RecurrenceRule* Recurrence() const { return recurrence.get(); }
  // The model from which this was made; none for a window that is always open.
  const std::shared_ptr<const ScheduleConfigModel>& RawSchedule() const { return rawSchedule; }
  void SetStartTime(int64_t newStartTime) { startTime = newStartTime; }

 private:
  Window Bounded(int64_t currentTime, int64_t start, int64_t end) const;

  int64_t startTime = 0, endTime = 0, duration = 0, preDuration = 0;
  std::shared_ptr<const ScheduleConfigModel> rawSchedule;
  std::shared_ptr<const RecurrenceRule> recurrence;
};

}  // namespace ludo
