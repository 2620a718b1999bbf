#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <functional>
#include <mutex>
#include <string>
#include <vector>

namespace ludo {

// Strangers who do to a server all that has ever hurt its players, each from an address of its own on this machine (127.0.x.y), and beside
// them players who must not notice: they save, start the game, look for matches and play one.
class Siege {
 public:
  struct Figures {
    std::vector<double> saves, starts, relays, searches;  // milliseconds that each took
    int failures = 0;                                     // of the players'
    std::string firstFailure;
    size_t rounds = 0;  // of attacks
  };

  // `addresses` strangers, so long.
  static Figures Run(uint16_t port, int addresses, std::chrono::seconds duration);

 private:
  Siege(uint16_t port, int addresses) : port(port), addresses(addresses) {}

  // What strangers do, one round after the other.
  void Attack(int thread, int threads);
  void AskAndHangUp(const std::string& from);
  void AskForFriends(const std::string& from);
  void AskLikeARegion(const std::string& from);
  void SitInSilence(const std::string& from);
  void LeaveBeforeTheStart(const std::string& from);
  void LeaveEmptyRooms(const std::string& from);
  void TalkToEachOther(const std::string& from);
  void GrowAccounts(const std::string& from);
  void SendHalf(const std::string& from);

  // What players do.
  void Save();
  void StartGames();
  void SearchMatches(int number);
  void PlayMatch();

  bool IsOver() const { return std::chrono::steady_clock::now() > end; }
  void Rest(int milliseconds) const;
  static std::string NewName() { return "siege-" + std::to_string(++names); }
  void Note(std::vector<double>& figure, std::chrono::steady_clock::time_point since);
  void Fail(const std::string& what);

  const uint16_t port;
  const int addresses;
  std::chrono::steady_clock::time_point end;
  static inline std::atomic<int> names = 0;  // of all sieges: a second one brings new players
  std::atomic<size_t> rounds = 0;
  std::mutex mutex;
  Figures figures;
};

}  // namespace ludo
