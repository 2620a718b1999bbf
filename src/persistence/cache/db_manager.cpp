/*
 * Keeps the database in memory and brings it to the file in one of two ways: as the list of
 * recorded changes, or as a full copy when `isBehind` says that the file has missed something.
 * `Save` leaves the list to the worker, while `SaveNow` waits for the worker and writes on the
 * calling thread. Writes that come during a task wait in `pendingQueries` until `EndTask` runs
 * them.
 */
#include "persistence/cache/db_manager.h"

#include "platform/loop/engine.h"
#include "platform/loop/time.h"
#include "platform/storage/disk.h"

namespace ludo {

DbManager::DbManager(const std::filesystem::path& path) : file(std::make_shared<File>(path)) {
  CopyFrom(file->database);
  RememberChanges();
}

void DbManager::BeginAs(const std::filesystem::path& other) {
  CopyFrom(other);
  if (file) file->isBehind = true;
}

void DbManager::Write(std::function<void()> write) {
  if (isTaskRunning)
    pendingQueries.push_back(std::move(write));
  else
    write();
}

void DbManager::FinishTask() {
  if (!isTaskRunning) return;
  Engine::Get().WaitForWorker();
  EndTask(taskNumber);
}

void DbManager::EndTask(int number) {
  // `FinishTask` may already have ended this task. When the task's own coroutine then comes here, it must not end the next task.
  if (!isTaskRunning || number != taskNumber) return;
  // `isTaskRunning` is still true here, so a write that itself calls `Write` lands at the end of
  // the queue and runs in this same loop.
  while (!pendingQueries.empty()) {
    auto write = std::move(pendingQueries.front());
    pendingQueries.pop_front();
    try {
      write();
    } catch (const std::exception& error) {
      Log::Error(std::string("A write to the cache failed: ") + error.what());
    }
  }
  isTaskRunning = false;
}

bool DbManager::File::Try(const std::function<void()>& write) {
  try {
    write();
    isBehind = false;
  } catch (const std::exception& error) {
    if (!isBehind.exchange(true)) Log::Warning(std::string("The device keeps nothing at present: ") + error.what());
  }
  return !isBehind;
}

void DbManager::Save() {
  if (!file || isTaskRunning) return;
  if (file->isBehind) {
    if (Time::Now() >= nextTry) SaveNow();
    return;
  }
  std::vector<Change> changes = TakeChanges();
  if (changes.empty()) return;
  Engine::Get().QueueWork([file = file, changes = std::move(changes)] {
    // If an earlier write has failed, do nothing. `SaveNow` then copies the whole database.
    if (!file->isBehind) file->Try([&] { file->database.Apply(changes); });
  });
}

bool DbManager::SaveNow() {
  FinishTask();
  if (!file) return true;
  // Even without a task, the worker may still be busy with changes that `Save` queued. They must
  // reach the file before the newer ones.
  Engine::Get().WaitForWorker();
  const std::vector<Change> changes = TakeChanges();
  if (!file->isBehind && changes.empty()) return true;
  nextTry = Time::Now() + secondsBetweenTries;
  return file->Try([&] { file->isBehind ? file->database.CopyFrom(*this) : file->database.Apply(changes); });
}

bool DbManager::CanSave() {
  if (!file) return true;
  if (file->isBehind && !SaveNow()) return false;
  if (!Disk::HasRoom(file->database.Path())) file->isBehind = true;
  return !file->isBehind;
}

}  // namespace ludo
