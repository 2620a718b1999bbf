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

// Attacks a server with everything that has ever harmed its players. Most attackers have an address and a network of their own on this
// machine (127.x.y.1). Some come from one large IPv6 network, and some from an address that they share with a crowd of honest players. The
// players must not notice anything: they save, start the game, look for matches and play. At the shared address, others also start to play,
// come back, and move to a new phone.
class Siege {
 public:
  struct Figures {
    std::vector<double> saves, starts, relays, searches, crowd, firstStarts, returns, newPhones;  // milliseconds for each
    size_t newPlayers = 0;
    std::map<std::string, int> failures;  // failures of the players' actions, and how often each has happened
    size_t rounds = 0;                    // of attacks
  };

  // Attacks from so many addresses for this time, while so many players share one address.
  static Figures Run(uint16_t port, int addresses, std::chrono::seconds duration, int players);

 private:
  struct Phone;
  Siege(uint16_t port, int addresses) : port(port), addresses(addresses) {}

  // What the attackers do, one round after the other.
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
  static inline std::atomic<int> names = 0;  // counts on over all sieges, so that a second one brings new players
  std::atomic<size_t> rounds = 0;
  std::mutex mutex;
  Figures figures;
};

}  // namespace ludo
