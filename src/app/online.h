#pragma once

#include <memory>
#include <string>
#include <vector>

namespace ludo {

class LocalBackend;
class LocalChat;
class LocalRooms;

// Decides what the game's backend, rooms and chat are. Call one of these in each app life, once its engine and data folder exist and before
// the app starts. Whichever it is, no request gets through while the device reports no network.
class Online {
 public:
  // All inside this process, with their data in the game's data folder.
  static void UseEmbedded();
  // The same with a backend that the caller keeps. The rooms are in the device's database, so that a match outlives the app.
  static void UseLocal(std::shared_ptr<LocalBackend> backend, std::vector<std::string> regions);
  // The same with services that the caller keeps, so that other devices and later lives can share them.
  static void UseLocal(std::shared_ptr<LocalBackend> backend, std::shared_ptr<LocalRooms> rooms, std::shared_ptr<LocalChat> chat);
  // A server, such as "https://ludo.example.org". Unless it is on this machine, the system says whether there is a network.
  static void UseServer(std::string url);
  // A device without a network.
  static void UseNothing();
};

}  // namespace ludo
