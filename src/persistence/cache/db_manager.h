#pragma once

#include <atomic>
#include <deque>
#include <functional>

#include "platform/base/log.h"
#include "platform/loop/task.h"
#include "platform/storage/database.h"

namespace ludo {

// A database of the game, shared by the main thread and the worker. All of it lives in memory, where no write can fail because a disk is
// full. Each save brings the changes since the last one to the file, all of them or none. Long work runs on the worker, one task at a time.
// What the game writes meanwhile waits until the task has ended, so that the task neither undoes nor overwrites it, and is then carried out
// in order. DbService opens and closes these; everything here is called on the main thread.
class DbManager : public Database, public std::enable_shared_from_this<DbManager> {
 public:
  // Lives in memory alone.
  DbManager() = default;
  // Takes over what is in the file; Database says what it throws when the file can't be opened.
  explicit DbManager(const std::filesystem::path& file);
  ~DbManager() override { FinishTask(); }
  // Begins as a copy of another database's file.
  void BeginAs(const std::filesystem::path& other);

  // Whether the worker holds the database.
  bool RunningTaskExist() const { return isTaskRunning; }
  // Runs `action` on the worker once it is free. A failure is logged and gives the default value.
  template <class T>
  Task<T> AsyncCaller(std::function<T()> action);
  // Runs `write` at once, or at the end of the running task and after all earlier writes. What fails then is logged.
  void Write(std::function<void()> write);
  // Blocks until the running task has ended, and carries out what waited for it.
  void FinishTask();

  // Lets the worker write all changes since the last save to the disk. While a task runs, this waits for its end.
  void Save();
  // Ends a running task, and writes the changes at once. Returns false when the disk refuses; the next save then includes these changes.
  bool SaveNow();
  // Whether the disk has refused the last save, and no later one has succeeded.
  bool IsRefused() const { return file && file->isBehind; }
  // Whether the next save will find room, as far as one can know.
  bool CanSave();

 private:
  struct File {
    // FULL: each write waits until the disk has it, so that a power cut loses no more than a killed app. The worker has the time for this.
    explicit File(const std::filesystem::path& path) : database(path) { database.QueryRows("PRAGMA synchronous=FULL"); }
    Database database;
    std::atomic<bool> isBehind = false;
    // Runs a write to the disk. Returns false when it has failed.
    bool Try(const std::function<void()>& write);
  };
  static constexpr double secondsBetweenTries = 2;

  void EndTask(int number);

  std::shared_ptr<File> file;  // none for what lives in memory alone
  double nextTry = 0;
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
