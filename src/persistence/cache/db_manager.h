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
// What the game writes during a task is queued and written after it, so that the task can't overwrite it. DbService opens and closes the
// databases. Call everything here on the main thread.
class DbManager : public Database, public std::enable_shared_from_this<DbManager> {
 public:
  // Makes an empty database that lives only in memory.
  DbManager() = default;
  // Reads the file into memory. Throws a DataError when the file is damaged, and a StorageError when it can't be opened for another reason.
  explicit DbManager(const std::filesystem::path& file);
  ~DbManager() override { FinishTask(); }
  // Fills this database with a copy of another database's file.
  void BeginAs(const std::filesystem::path& other);

  // Whether the worker holds the database.
  bool RunningTaskExist() const { return isTaskRunning; }
  // Runs `action` on the worker, after any task that is running. If `action` fails, the error is logged and the result is the default value
  // of T.
  template <class T>
  Task<T> AsyncCaller(std::function<T()> action);
  // Runs `write` at once. If a task is running, `write` is queued until the task has ended, and an error in it is then logged.
  void Write(std::function<void()> write);
  // Blocks until the running task has ended, and carries out the writes that were queued meanwhile.
  void FinishTask();

  // Lets the worker write all changes since the last save to the disk. Does nothing while a task runs; a later save then writes the
  // changes.
  void Save();
  // Waits for a running task, and writes the changes at once. Returns false when the disk refuses; the next save then includes these
  // changes.
  bool SaveNow();
  // Whether the disk has refused the last save, and no later one has succeeded.
  bool IsRefused() const { return file && file->isBehind; }
  // Whether the disk seems to have room for the next save.
  bool CanSave();

 private:
  struct File {
    // FULL: each write waits until the disk has really stored it, so that a power cut loses no more than a killed app does. The game hardly
    // notices the wait, because the worker does nearly all writes.
    explicit File(const std::filesystem::path& path) : database(path) { database.QueryRows("PRAGMA synchronous=FULL"); }
    Database database;
    std::atomic<bool> isBehind = false;
    // Runs a write to the disk. Returns false when it has failed.
    bool Try(const std::function<void()>& write);
  };
  static constexpr double secondsBetweenTries = 2;

  void EndTask(int number);

  std::shared_ptr<File> file;  // null: the database lives only in memory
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
