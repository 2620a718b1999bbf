#pragma once

#include <memory>
#include <string>
#include <vector>

namespace ludo {

class LocalBackend;
class LocalChat;
class LocalRooms;

// Chooses the backend, the rooms and the chat that the game uses. Call one of these functions each time the app starts, after its engine
// and data folder exist. Whichever is called, all requests fail while the device reports no network.
class Online {
 public:
  // Backend, rooms and chat run inside this process. What they store lies in the game's data folder.
  static void UseEmbedded();
  // Like `UseEmbedded`, but with a backend that the caller keeps. The rooms are stored in the device's database, so that a match outlives
  // the app.
  static void UseLocal(std::shared_ptr<LocalBackend> backend, std::vector<std::string> regions);
  // Uses a backend, rooms and chat that the caller keeps, so that several devices, or later runs of the app, can share them.
  static void UseLocal(std::shared_ptr<LocalBackend> backend, std::shared_ptr<LocalRooms> rooms, std::shared_ptr<LocalChat> chat);
  // Uses a server, such as "https://ludo.example.org". Unless the server is on this machine, the system says whether there is a network.
  static void UseServer(std::string url);
  // Plays like a device without a network: every request fails.
  static void UseNothing();
};

}  // namespace ludo
