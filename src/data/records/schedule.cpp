/*
 * Works out whether a time lies in a window that comes once or repeats by a rule. Each query picks
 * a start and a provisional end, and Bounded then applies the duration and the overall end. Times
 * are compared as plain seconds, with 0 for no limit.
 */
#include "data/records/schedule.h"

#include "data/models/leaderboard_models.h"
#include "data/records/building.h"
#include "data/records/recurrence_rule.h"

namespace ludo {

Schedule::Schedule(const std::shared_ptr<const ScheduleConfigModel>& model) {
  if (!model) return;
  startTime = model->Start;
  endTime = model->End;
  duration = model->Duration;
  preDuration = model->PreDuration;
  // Keep a copy, so that later changes of the model don't change this schedule.
  rawSchedule = Clone(*model);
  // Without a usable rule, recurrence stays null and the window comes only once.
  if (Text(model->Rule).empty()) return;
  recurrence = RecurrenceRule::Parse(*model->Rule, startTime);
  if (!recurrence) ReportDataError("The rule of a schedule can't be used: " + *model->Rule);
}

// The end itself is outside the window. With start 100, duration 50 and endTime 120, the end is
// first 150 and then cut to 120, so 119 is open and 120 isn't.
Schedule::Window Schedule::Bounded(int64_t currentTime, int64_t start, int64_t end) const {
  if (duration > 0) end = start + duration;
  if (endTime > 0 && (endTime < end || end == 0)) end = endTime;
  return {(start == 0 || currentTime >= start) && (end == 0 || currentTime < end), start, end};
}

Schedule::Window Schedule::Occurs(int64_t currentTime) const { return Bounded(currentTime, startTime, endTime); }

Schedule::Window Schedule::HasInstance(int64_t currentTime) const {
  if (!recurrence) return Occurs(currentTime);
  std::optional<int64_t> current = recurrence->CurrentAt(currentTime);
  if (!current) return {false, startTime, endTime};
  // Without a duration, a window lasts until the next one begins. If none follows, the 0 leaves
  // the end open unless endTime limits it.
  return Bounded(currentTime, std::max(*current, startTime), recurrence->NextAfter(currentTime).value_or(0));
}

Schedule::Window Schedule::NextReccurentOccurance(int64_t currentTime) const {
  Window now = HasInstance(currentTime);
  if (now.isOpen || !recurrence) return now;
  std::optional<int64_t> next = recurrence->NextAfter(currentTime);
  // Asks again as of the next start. With starts at 100 and 200 and a duration of 30, time 150
  // gives the open window 200 to 230. If endTime is 180, the result is closed. Callers must
  // compare start with their own time to tell a running window from a coming one.
  return next ? HasInstance(*next) : Window{false, now.start, now.end};
}

}  // namespace ludo
