#pragma once

#include <deque>
#include <functional>

#include "platform/base/log.h"
#include "platform/loop/task.h"
#include "platform/storage/database.h"

namespace ludo {

// A database of the game, shared by the main thread and the worker. Long work runs on the worker, one piece at a time; what the game writes
// meanwhile waits for its end, so that it is neither undone nor overwritten by it, and is then carried out in order. DbService opens and
// closes these; everything here is called on the main thread.
class DbManager : public Database, public std::enable_shared_from_this<DbManager> {
 public:
  using Database::Database;
  ~DbManager() override { FinishTask(); }

  // Whether the worker holds the database.
  bool RunningTaskExist() const { return isTaskRunning; }
  // Runs `action` on the worker once it is free. A failure is logged and gives the default value.
  template <class T>
  Task<T> AsyncCaller(std::function<T()> action);
  // Runs `write` at once, or at the end of the running task and after all earlier writes. What fails then is logged.
  void Write(std::function<void()> write);
  // Blocks until the running task has ended, and carries out what waited for it.
  void FinishTask();

 private:
  void EndTask(int number);

  bool isTaskRunning = false;
  int taskNumber = 0;
  std::deque<std::function<void()>> pendingQueries;
};

template <class T>
Task<T> DbManager::AsyncCaller(std::function<T()> action) {
  while (isTaskRunning) {
    Task<> nextFrame = Yield();
    co_await nextFrame;
  }
  isTaskRunning = true;
  int number = ++taskNumber;
  T result{};
  try {
    Task<T> work = RunOnWorker(std::move(action));
    result = co_await work;
  } catch (const std::exception& error) {
    Log::Error(std::string("The database work failed: ") + error.what());
  }
  EndTask(number);
  co_return result;
}

}  // namespace ludo
