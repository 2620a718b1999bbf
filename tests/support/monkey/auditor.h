#pragma once

#include <map>

#include "platform/object/component.h"
#include "support/monkey/ledger.h"

namespace ludo {

class LudoGameController;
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
  // An account that this device may come to play.
  void OpenAccount(const UserDataModel& account);

 private:
  struct Match {
    std::string name;
    int stake = 1, rerollPrice = 0;
    std::vector<std::pair<std::string, int>> rerolls;  // with their prices
    std::optional<int> winnerCoins;                    // by the configuration
    Holdings ofBoard, chest;
  };

  void LookAtProgress(const UserData& user);
  void LookAtMatch(LudoGameController& controller, const UserData& user);
  void LookAtRerolls(int price);
  void BeginMatch(LudoGameController& controller, const UserData& user, const std::string& room);
  void LookAtLobby(const UserData& user);
  void OfferRacePrize(const std::string& raceId);
  void LookAtGift();
  void LookAtFriends();
  void LookAtChest();
  void LookAtCollection(const UserData& user);
  void NoteSale(const std::string& productId, const std::string& transactionId);
  void Balance(const UserData& user);
  void CheckDebts();
  std::string Numbered(const std::string& name) { return name + " " + std::to_string(++lastNumber); }

  struct Account {
    Ledger ledger;
    int level = 0;  // whose chest has been entered
    size_t cities = 0;
    std::vector<std::string> formerRaces = {};  // which may be paid before a lobby has shown them
  };

  Troop& troop;
  std::string player;
  std::map<std::string, Account> accounts;  // by public id
  Account* account = nullptr;
  std::map<std::string, Holdings> sales;  // paid and not delivered, by claim
  std::set<std::string> transactions;
  std::string earlierSales;                // the claim of those of former lives
  std::set<std::string> offeredByFriends;  // in this life
  Match match;
  bool isResuming = false, isChestOpen = false, hasGiftAd = false;
  std::optional<std::string> unfinishedRoom;  // at the last look of this life
  std::string bonusName;
  Ref<PostMatchCardWithItem> bonusCard;
  size_t fingerprint = 0;
  double restingSince = 0;
  int lastNumber = 0;
};

}  // namespace ludo
