#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "support/raw_client.h"

namespace ludo {

// Strangers who do to a server all that has ever hurt its players: each from an address and a network of its own on this machine
// (127.x.y.1), some from all over one IPv6 network, and some from an address that they share with a crowd of honest players. None of these
// players must notice: they save, start the game, look for matches and play. Others begin to play at that address, come back, and go on on
// a new phone.
class Siege {
 public:
  struct Figures {
    std::vector<double> saves, starts, relays, searches, crowd, firstStarts, returns, newPhones;  // milliseconds that each took
    size_t newPlayers = 0;
    std::map<std::string, int> failures;  // of the players', and how often each
    size_t rounds = 0;                    // of attacks
  };

  // `addresses` strangers, so long, beside so many players who share one.
  static Figures Run(uint16_t port, int addresses, std::chrono::seconds duration, int players);

 private:
  struct Phone;
  Siege(uint16_t port, int addresses) : port(port), addresses(addresses) {}

  // What strangers do, one round after the other.
  void Attack(int thread, int threads);
  void AttackFrom(const std::string& address, int round);
  void AskAndHangUp(const std::string& from);
  void AskForFriends(const std::string& from);
  void AskLikeARegion(const std::string& from);
  void SitInSilence(const std::string& from);
  void LeaveBeforeTheStart(const std::string& from);
  void LeaveEmptyRooms(const std::string& from);
  void TalkToEachOther(const std::string& from);
  void GrowAccounts(const std::string& from);
  void SendHalf(const std::string& from);
  void HoldConnections();
  void MakeAccounts();

  // What players do.
  void Save();
  void StartGames();
  void SearchMatches(int number);
  void PlayMatch();
  void ShareAnAddress(std::vector<Phone>& crowd);
  std::vector<Phone> Gather(int players);
  static void ShowPresence(std::vector<Phone>& crowd);
  void BeginToPlay();
  void MoveInAndOn();
  HttpResponse AskThere(const std::string& path, const std::string& secret, const std::string& body = "") const;
  void StartThere(const Identity& who);
  void SignInThere(const Identity& player, const std::string& name, int expected);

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
