#include "persistence/cache/db_manager.h"

#include "platform/loop/engine.h"

namespace ludo {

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
  // A task that was waited for ends a second time when its coroutine goes on; by then another one may be running.
  if (!isTaskRunning || number != taskNumber) return;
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

}  // namespace ludo
