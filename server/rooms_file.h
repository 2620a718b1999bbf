#pragma once

#include <atomic>
#include <condition_variable>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "platform/realtime/rooms_core.h"

namespace ludo {

class Database;

// Keeps the rooms in a file, so that they outlive a restart of the server. A thread of its own writes all changes since the last write as
// one transaction, so no player ever waits for the disk. The server starts and runs whatever happens to the file. If it is damaged or from
// another version, a new file replaces it. While the disk is full, the newest state of each room waits in memory.
class RoomsFile {
 public:
  static constexpr const char* Name = "rooms.db";

  // Gives the rooms that the last run of the server has saved to `restore`, one by one. They stay in the file until the first `Write`
  // replaces all of them.
  RoomsFile(std::filesystem::path file, const std::function<void(const std::string&)>& restore);
  // Returns once all rooms are written, or the disk has refused them.
  ~RoomsFile();

  void Write(std::vector<RoomsCore::SavedRoom> rooms);
  // Whether the file has lost its rooms since the last call. The caller then has to write every room again.
  bool WasBegunAnew() { return wasBegunAnew.exchange(false); }

 private:
  using Rooms = std::map<std::string, std::string>;  // the bytes of each room by its key; empty for a room that has ended

  void Open();
  void Remove();
  void Run();
  // Writes these rooms to the file. False when that has failed and has to be tried again.
  bool Store(const Rooms& rooms);

  const std::filesystem::path file;
  std::mutex mutex;
  std::condition_variable news;
  Rooms waiting;
  bool isStopping = false;
  std::atomic<bool> wasBegunAnew = false;
  // Once the writer's thread runs, only that thread uses these members.
  std::unique_ptr<Database> database;
  bool isOurs = false, hasWarned = false;  // `isOurs`: no rooms of the last run are left in the file
  std::thread writer;
};

}  // namespace ludo
