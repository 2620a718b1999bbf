#include "server/rooms_file.h"

#include <chrono>
#include <cstdlib>

#include "platform/base/errors.h"
#include "platform/base/log.h"
#include "platform/storage/database.h"
#include "platform/storage/files.h"

namespace ludo {

namespace {

using namespace std::chrono_literals;

constexpr auto pauseBetweenWrites = 20ms, pauseAfterFailure = 2000ms;
constexpr size_t mostWaiting = 100'000;

// A number that changes with each start of the machine.
int64_t BootNumber() {
  const std::string id = ReadFile("/proc/sys/kernel/random/boot_id").value_or("");
  return std::strtol(id.substr(0, 7).c_str(), nullptr, 16);
}

}  // namespace

RoomsFile::RoomsFile(std::filesystem::path path, const std::function<void(const std::string&)>& restore) : file(std::move(path)) {
  try {
    Open();
    // After a power cut, the file can be half a minute old, and the matches that have begun since then are lost. So after each start of the
    // machine, this leaves out the service's id, which has no key. By the new id the players see that they get their stake back.
    const bool isFromThisBoot = database->QueryRows("PRAGMA user_version").at(0).at(0).AsInteger() == BootNumber();
    for (const Database::Row& row : database->QueryRows("SELECT key, bytes FROM rooms"))
      if (isFromThisBoot || !row.at(0).Text().empty()) restore(row.at(1).AsText().value_or(""));
  } catch (const StorageError& error) {
    Log::Warning(std::string("The saved rooms can't be reached: ") + error.what());
    database.reset();
  } catch (const std::exception& error) {
    Log::Warning(std::string("Saved rooms can't be read, and are gone: ") + error.what());
    Remove();
  }
  writer = std::thread([this] { Run(); });
}

RoomsFile::~RoomsFile() {
  {
    const std::scoped_lock lock(mutex);
    isStopping = true;
  }
  news.notify_one();
  writer.join();
}

void RoomsFile::Open() {
  database = std::make_unique<Database>(file);
  // Each room changes every second, so writes don't wait until they have reached the disk. A killed server loses nothing by that. Only a
  // power cut can damage the file.
  database->QueryRows("PRAGMA synchronous=OFF");
  database->QueryRows("PRAGMA journal_size_limit=16777216");
  database->Execute("CREATE TABLE IF NOT EXISTS rooms (key TEXT PRIMARY KEY, bytes BLOB NOT NULL)");
}

// Deletes the file, because it is damaged or from another version.
void RoomsFile::Remove() {
  database.reset();
  isOurs = false, wasBegunAnew = true;
  std::error_code ignored;
  for (const char* ending : {"", "-wal", "-shm"}) std::filesystem::remove(file.string() + ending, ignored);
}

void RoomsFile::Write(std::vector<RoomsCore::SavedRoom> rooms) {
  if (rooms.empty()) return;
  {
    const std::scoped_lock lock(mutex);
    for (RoomsCore::SavedRoom& room : rooms) waiting[std::move(room.key)] = std::move(room.bytes);
  }
  news.notify_one();
}

void RoomsFile::Run() {
  std::unique_lock lock(mutex);
  for (;;) {
    news.wait(lock, [this] { return isStopping || !waiting.empty(); });
    if (waiting.empty()) return;
    Rooms rooms = std::exchange(waiting, {});
    lock.unlock();
    const bool isStored = Store(rooms);
    lock.lock();
    if (!isStored && isStopping) return;
    if (!isStored) waiting.merge(rooms);  // keeps the newer states that have come meanwhile
    // While nothing can be written, the keys of ended rooms would fill the memory. So forget everything: the caller then writes all rooms
    // again that still exist.
    if (waiting.size() > mostWaiting) waiting.clear(), isOurs = false, wasBegunAnew = true;
    news.wait_for(lock, isStored ? pauseBetweenWrites : pauseAfterFailure, [this] { return isStopping; });
  }
}

bool RoomsFile::Store(const Rooms& rooms) {
  try {
    if (!database) Open();
    std::vector<Database::Change> changes;
    if (!isOurs) changes = {{"DELETE FROM rooms", {}}, {"PRAGMA user_version = " + std::to_string(BootNumber()), {}}};
    for (const auto& [key, bytes] : rooms)
      if (bytes.empty()) changes.push_back({"DELETE FROM rooms WHERE key = ?", {key}});
    for (const auto& [key, bytes] : rooms)
      if (!bytes.empty()) changes.push_back({"INSERT OR REPLACE INTO rooms VALUES (?, CAST(? AS BLOB))", {key, bytes}});
    database->Apply(changes);
    if (!std::exchange(isOurs, true)) database->Execute("VACUUM");  // gives the space of former rooms back to the disk
    hasWarned = false;
    return true;
  } catch (const std::exception& error) {
    if (!std::exchange(hasWarned, true)) Log::Warning(std::string("The rooms can't be saved now: ") + error.what());
    if (!dynamic_cast<const StorageError*>(&error)) Remove();
    return false;
  }
}

}  // namespace ludo
