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

// The file in which rooms outlive their server. A thread of its own writes, as one transaction, whatever has come since the last one, so
// that no player ever waits for the disk. Nothing about the file keeps the server from starting or running: one that is damaged or from
// another version is begun anew, and while the disk is full, only the newest state of each room waits.
class RoomsFile {
 public:
  static constexpr const char* Name = "rooms.db";

  // Gives the rooms of the last program to `restore`, one by one. The file then waits for the first `Write`, which replaces all of them.
  RoomsFile(std::filesystem::path file, const std::function<void(const std::string&)>& restore);
  // Once everything is written, or the disk has refused it.
  ~RoomsFile();

  void Write(std::vector<RoomsCore::SavedRoom> rooms);
  // Whether the file has been begun anew since this was last asked: then it needs every room again.
  bool WasBegunAnew() { return wasBegunAnew.exchange(false); }

 private:
  using Rooms = std::map<std::string, std::string>;  // their bytes by their keys; none for those that are no more

  void Open();
  void Remove();
  void Run();
  // False when it has to be tried again.
  bool Store(const Rooms& rooms);

  const std::filesystem::path file;
  std::mutex mutex;
  std::condition_variable news;
  Rooms waiting;
  bool isStopping = false;
  std::atomic<bool> wasBegunAnew = false;
  // Of the writer, once it runs.
  std::unique_ptr<Database> database;
  bool isOurs = false, hasWarned = false;  // the file has nothing of the last program's any more
  std::thread writer;
};

}  // namespace ludo
