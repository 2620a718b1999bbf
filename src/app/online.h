#pragma once

#include <memory>
#include <string>
#include <vector>

namespace ludo {

class LocalBackend;
class LocalChat;
class LocalRooms;

// Chooses the backend, the rooms and the chat that the game uses. Call one of these functions each time the app starts, after its engine
// and data folder exist. With all of them, no request gets through while the device reports no network.
class Online {
 public:
  // Everything runs inside this process and keeps its data in the game's data folder.
  static void UseEmbedded();
  // The same with a backend that the caller keeps. The rooms are in the device's database, so that a match outlives the app.
  static void UseLocal(std::shared_ptr<LocalBackend> backend, std::vector<std::string> regions);
  // The same with a backend, rooms and chat that the caller keeps, so that several devices, or later runs of the app, can share them.
  static void UseLocal(std::shared_ptr<LocalBackend> backend, std::shared_ptr<LocalRooms> rooms, std::shared_ptr<LocalChat> chat);
  // A server, such as "https://ludo.example.org". Unless it is on this machine, the system says whether there is a network.
  static void UseServer(std::string url);
  // The device has no network.
  static void UseNothing();
};

}  // namespace ludo
