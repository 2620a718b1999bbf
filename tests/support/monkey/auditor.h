#pragma once

#include <map>

#include "platform/object/component.h"
#include "support/monkey/ledger.h"

namespace ludo {

class LobbyMainView;
class LudoGameController;
class LudoNetworkGameRoom;
struct LeaderBoardData;
class PostMatchCardWithItem;
struct Troop;

// Looks over one player's shoulder at the end of every frame. It enters into the ledger what the screen, the match's table, the store and
// the configuration say is to be had or paid, and never asks the code that pays. Every change of what the player has must be the sum of
// such claims, through all restarts, and all that is owed must be there once the lobby is at rest.
class Auditor {
 public:
  Auditor(Troop& troop, std::string player) : troop(troop), player(std::move(player)) {}

  // Before the game starts: puts a store in place that tells of its sales.
  void BeginLife();
  void Look();
  // What the screen says that the next match costs; none: it offers no match.
  void NotePrice(std::optional<int> amount) { price = amount; }
  static constexpr int UnreadPrice = -1;
  // The disk keeps what there is now, and may lose what comes.
  void NoteLastKept();
  // The game has died in the frame that has just ended: all of it has happened, or nothing.
  void NoteDeath();
  // The game ends while the disk is full. Without the backend the next life begins with what was kept last.
  void NoteEndOnFullDisk();
  // An account that this device may come to play.
  void OpenAccount(const UserDataModel& account);

 private:
  struct Match {
    std::string name, rerolls;  // how the claims for those begin
    int stake = 1, rerollPrice = 0;
    std::optional<int> winnerCoins;  // by the configuration
    Holdings ofBoard, chest;
  };

  void ChooseRemains(const UserData& user);
  void LookAtProgress(const UserData& user);
  void LookAtMatch(LudoGameController& controller, const UserData& user);
  void LookAtRerolls(int price);
  std::string Reroll(int price) const { return match.rerolls + " for " + std::to_string(price); }
  void BeginMatch(LudoGameController& controller, const UserData& user, const std::string& room);
  void LookAtLobby();
  void LookAtSeat(LudoNetworkGameRoom& room, int ownSlot, const std::string& userId);
  void LookAtRace(const LeaderBoardData& race);
  void LookAtFace(const UserData& user);
  void LookAtGift();
  void LookAtFriends();
  void LookAtChest();
  void LookAtCollection(const UserData& user);
  void NoteSale(const std::string& productId, const std::string& transactionId);
  void Balance(const UserData& user);
  void CheckDebts();
  void CompareCounters(const LobbyMainView& lobby);
  void CompareWithBackend(const UserData& user);
  std::string Numbered(const std::string& name) { return name + " " + std::to_string(++lastNumber); }

  struct Account {
    Ledger ledger;
    int level = 0;  // whose chest has been entered
    size_t cities = 0;
    std::vector<std::shared_ptr<LeaderBoardData>> formerRaces = {};  // which may be paid before a lobby has shown them
    std::map<std::string, int> racePoints = {};
    std::string face = {};  // and name
  };

  static Account NewAccount();
  static Holdings HoldingsOf(const UserData& user, const Account& account);

  Troop& troop;
  std::string player;
  std::map<std::string, Account> accounts;  // by public id
  // What a death may have left instead, the likeliest last, and until then what the disk has surely kept.
  struct Remains {
    std::map<std::string, Account> accounts;
    std::map<std::string, Holdings> sales;
  };
  std::vector<Remains> otherRemains;
  std::optional<Remains> lastKept;
  Account* account = nullptr;
  std::map<std::string, Holdings> sales;  // paid and not delivered, by claim
  std::set<std::string> transactions;
  std::string earlierSales;                              // the claim of those of former lives
  std::set<std::string> offeredByFriends, offeredRaces;  // in this life
  Match match;
  bool isResuming = false, isChestOpen = false, hasGiftAd = false;
  std::optional<std::string> unfinishedRoom;  // at the last look of this life
  std::string bonusName;
  Ref<PostMatchCardWithItem> bonusCard;
  size_t fingerprint = 0;
  std::optional<int> price;  // of a match, where the finger has been last
  int turnSlot = -1, turnsOfOthers = 0;
  double restingSince = 0, seatlessSince = 0, comparedAt = 0, changedFaceAt = -1e9, rightTimeAt = 0, lookedAt = 0;
  int lastNumber = 0;
};

}  // namespace ludo
