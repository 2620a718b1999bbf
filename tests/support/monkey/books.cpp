#include "support/monkey/books.h"

#include "data/game_data.h"
#include "data/models/config_models.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/leaderboard.h"
#include "data/records/user_data.h"
#include "match/controller/match_connection.h"
#include "support/game_stage.h"

namespace ludo {

std::string Account::FaceOf(const UserData& user) { return user.playerName + " with " + user.userAvatarUrl; }

std::string Account::OwnTableOf(const UserData& user) {
  const size_t begin = user.unfinishedMatch.find("\"tableId\"");
  if (user.lastUncompleteRoomId != MatchConnection::OfflineRoomName || begin == std::string::npos) return "";
  return user.unfinishedMatch.substr(begin, user.unfinishedMatch.find(',', begin) - begin);
}

// Whether an item that this configuration lacks has been made of its shards can't be seen.
Holdings Account::HoldingsOf(const UserData& user) const {
  Holdings all(user);
  for (const auto& [what, amount] : ledger.Booked().Amounts()) {
    const std::string whole = Holdings::Whole("");
    if (what.starts_with(whole) && !FindConfiguredItem(what.substr(whole.size()))) all.Add(what, amount - all[what]);
  }
  return all;
}

void Account::KnowGainsOf(const Journal& journal) {
  gains.insert(journal.heard.begin(), journal.heard.end());
  for (const auto& gain : journal.unheard) gains.insert(gain->Name);
}

bool Account::IsFromOtherTenureThan(const UserData& user) const {
  constexpr int64_t stepOfTakeOver = 1'000'000;  // far more than anybody saves here
  return std::abs(user.saveNumber - saveNumber) >= stepOfTakeOver;
}

bool Account::Fits(const UserData& user) const {
  const auto hasPoints = [&](const auto& race) {
    const auto known = racePoints.find(race->idLeaderBoard);
    return known == racePoints.end() || known->second <= race->GetUserPointsInLeaderBoard();
  };
  // A full disk can lead back from one match to another that has left the player with as much.
  const std::string table = OwnTableOf(user);
  if (!table.empty() && !ownTable.empty() && table != ownTable) return false;
  const auto claims = ledger.Explain(HoldingsOf(user));
  // What a start gives of late income can lead to the next level before anybody looks.
  const auto brings = [](const Ledger::Claim& claim) { return claim.name.starts_with("late") && claim.amounts.front()[Holdings::Exp] > 0; };
  const bool canRise = claims && std::ranges::any_of(*claims, brings);
  return claims && (level == user.level || (canRise && level < user.level)) && face == FaceOf(user) &&
         std::ranges::all_of(user.leaderBoardDatas, hasPoints);
}

void Books::Open(const UserDataModel& model) {
  const int paidLevel = model.UnclaimedLevel > 0 ? model.UnclaimedLevel - 1 : model.Level;
  Account& account = accounts[*model.UserPublicId] = {Ledger(Holdings(model)), paidLevel, model.UnlockedRooms.size()};
  account.KnowGainsOf(model.GetJournal());
  if (model.HasTutorialPrize) account.ledger.Book({{"prize of tutorial", {Holdings()}}});
  for (const auto& race : model.QuickLeaderBoardDataModels) account.formerRaces.push_back(std::make_shared<LeaderBoardData>(race));
}

Account& Books::Of(const UserData& user) {
  const auto known = accounts.find(user.UserPublicId());
  if (known != accounts.end()) return known->second;
  const UserDataModel& start = *GameStage::PackagedConfig().UserStartingDataModel;
  return accounts[user.UserPublicId()] = {Ledger(Holdings(start)), start.Level, start.UnlockedRooms.size()};
}

void Books::BeSureOf(const UserData& user) {
  for (Accounts& remains : otherRemains) remains[user.UserPublicId()] = Of(user);
  if (ahead) (*ahead)[user.UserPublicId()] = Of(user);
}

const Account* Books::Find(const std::string& publicId) const {
  const auto known = accounts.find(publicId);
  return known == accounts.end() ? nullptr : &known->second;
}

void Books::NoteEnd(bool isWithinFrame) {
  if (IsInDoubt()) return;
  otherRemains = kept;
  if (ahead) otherRemains.push_back(*ahead);
  if (isWithinFrame) otherRemains.push_back(accounts);
}

bool Books::IsDelivered(const std::string& sale) const {
  return std::ranges::any_of(accounts, [&](const auto& one) { return one.second.ledger.IsBooked(sale); });
}

void Books::OfferSales(Account& account) const {
  account.ledger.Withdraw("purchase");
  // What is delivered may also be of the same amount as a purchase that a death has undone.
  for (const bool isSure : {true, false})
    for (const auto& [name, sale] : sales)
      if (sale.isSure == isSure && !IsDelivered(name)) account.ledger.Offer(name, {sale.amount});
}

void Books::Settle(const UserData& user, const std::function<void(Account&)>& offer) {
  if (!IsInDoubt()) return;
  const Accounts last = accounts;
  otherRemains.push_back(accounts);
  // What was kept of the very match that goes on, or from between two, is likelier than what the player has had as much with.
  const std::string table = Account::OwnTableOf(user);
  std::ranges::stable_partition(otherRemains, [&](const Accounts& one) {
    const auto known = one.find(user.UserPublicId());
    return known == one.end() || known->second.ownTable != table;
  });
  for (; !otherRemains.empty(); otherRemains.pop_back()) {
    accounts = std::move(otherRemains.back());
    Account& account = Of(user);
    OfferSales(account);
    offer(account);
    // The backend can know of a match whose table is no longer here. It has cost nothing then, whatever came of it is lost as well.
    if (!account.ownMatch.empty() && user.lastUncompleteRoomId != MatchConnection::OfflineRoomName)
      account.ledger.OfferBack(account.ownMatch);
    if (account.Fits(user)) break;
  }
  if (!GameData::IsOffline())
    ahead.reset();
  else if (!ahead)
    ahead = last;
  if (otherRemains.empty()) accounts = last;  // what has happened since the start has yet to be seen
  otherRemains.clear();
  NoteChange();
}

void Books::NoteDisk(bool isFull) {
  // While nobody has seen which state the disk had kept, each may be the one that stays there.
  if (isFull && !isDiskFull) kept.insert(kept.end(), otherRemains.begin(), otherRemains.end());
  isDiskFull = isFull;
  NoteChange();
}

void Books::NoteChange() {
  if (!isDiskFull) return;
  kept.push_back(accounts);
  for (auto& [id, account] : kept.back()) account.match.forgottenPrice.reset();
}

}  // namespace ludo
