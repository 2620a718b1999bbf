#include "support/monkey/books.h"

#include <algorithm>
#include <span>

#include "data/data_manager.h"
#include "data/models/config_models.h"
#include "data/models/leaderboard_models.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/leaderboard.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "platform/record/record_json.h"
#include "race/race_opponents.h"
#include "services/util/util.h"
#include "support/game_stage.h"

namespace ludo {
namespace {

constexpr std::string_view Level = "level ", City = "city ";

// The beginning of a name that stands for its kind: "gift-" for "gift-20449", and "prize-MATCH/" for the costs of that match.
std::string KindOf(const std::string& name) {
  const size_t slash = name.find('/');
  return name.substr(0, (slash == std::string::npos ? name.find('-') : slash) + 1);
}

// The keys that a city takes and the chest that it gives.
Holdings OpeningOf(const RoomData& city) {
  Holdings sum = city.unlockReward ? Holdings(ChestData::GetRewardsData({city.unlockReward})) : Holdings();
  for (const auto& [key, needed] : city.unlockKeys) sum.Add(key->id, -needed);
  return sum;
}

// The possible prizes of a race for a player with so many points. The final points of all opponents are known, except of those that chase
// the player.
std::vector<Holdings> PrizesOf(const LeaderBoardData& race, int points) {
  const auto& definitions = DataManager::Instance()->configData->leaderBoardConfigs;
  const auto terms = race.LeaderBoardConfig || definitions.empty() ? race.LeaderBoardConfig : definitions.front();
  if (!terms) return {{}};
  size_t best = 1, worst = 1;
  for (const auto& opponent : race.listPlayers) {
    if (opponent->IsUser) continue;
    const int last = race_opponents::PointsOnSchedule(*terms, opponent->MaxPoint, 1, 1);
    best += !opponent->IsChasingBot && last > points;
    worst += last >= points;
  }
  std::vector<Holdings> prizes;
  bool isAnyWithout = false;
  for (size_t rank = best; rank <= worst; rank++) {
    const size_t before = prizes.size();
    const auto isExact = [&](const ChestRewardByRankData& tier) { return tier.IsRank && static_cast<size_t>(tier.Rank) == rank; };
    for (const ChestRewardByRankData& tier : terms->rewardDatas) {
      const auto last = static_cast<size_t>(tier.Rank * (terms->maximumOfBot + 1) / 100);
      const bool isShared = !tier.IsRank && rank <= last && std::ranges::none_of(terms->rewardDatas, isExact);
      if (isExact(tier) || isShared) prizes.emplace_back(tier.Rewards);
    }
    isAnyWithout |= prizes.size() == before;
  }
  if (isAnyWithout) prizes.emplace_back();
  return prizes;
}

// Chooses one of the possible amounts in each entry, so that they add up to `sum`. False when there is no such choice.
bool Choose(const Holdings& sum, std::span<Books::Entry> entries) {
  if (entries.empty()) return sum.IsEmpty();
  for (const Holdings& amount : entries[0].amounts) {
    if (!Choose(sum - amount, entries.subspan(1))) continue;
    entries[0].amounts = {Holdings(amount)};
    return true;
  }
  return false;
}

}  // namespace

PlayerCopy::PlayerCopy(const UserDataModel& record)
    : has(record),
      match(record.UnfinishedMatch.value_or("")),
      saveNumber(record.SaveNumber),
      isForgetful(record.Heard.size() >= Journal::Kept) {
  for (const std::string& name : record.Heard)
    if (!name.starts_with("old-")) lists[name];
  for (const auto& gain : record.Unheard) lists[gain->Name] = Holdings(gain->What);
  const int paidLevel = record.UnclaimedLevel > 0 ? record.UnclaimedLevel - 1 : record.Level;
  for (int level = 1; level <= paidLevel; level++) lists[std::string(Level) + std::to_string(level)];
  for (const std::string& city : record.UnlockedRooms) lists[std::string(City) + city];
  if (record.HasTutorialPrize) lists[TutorialPrize];
  if (record.HasFirstCityGift) lists[FirstCityGift];
  for (const auto& model : record.QuickLeaderBoardDataModels) {
    const auto race = std::make_shared<LeaderBoardData>(model);
    if (!race->GetPlayerData() || !race->IsUserJoinLeaderBoard || race->IsClaimedReward) continue;
    races[race->PointsName()] = race;
    has.Add(race->PointsName(), race->GetUserPointsInLeaderBoard());
  }
}

void PlayerCopy::GoOnFrom(const PlayerCopy& before) {
  if (isForgetful) lists.insert(before.lists.begin(), before.lists.end());  // they must not come a second time
  pointsToCome = before.pointsToCome;
  pickedUp = before.pickedUp;
}

void Books::Open(const UserDataModel& record) { copies[*record.UserPublicId] = {PlayerCopy(record)}; }

void Books::Hear(const UserDataModel& record) {
  const std::string& id = *record.UserPublicId;
  PlayerCopy copy(record);
  if (copy.isForgetful) copy.lists.insert(told[id].lists.begin(), told[id].lists.end());
  told[id] = std::move(copy);
  for (const auto& gain : record.Unheard) known.try_emplace({id, gain->Name}, 1, Holdings(gain->What));
  for (const auto& gain : record.Late) known[{id, gain->Name}] = {Holdings(gain->What)};
}

void Books::BeginLife() {
  isBeginning = true;
  owed.clear();
}

void Books::Owe(const std::string& name, const Holdings& amount) {
  Promise(name, {amount});
  if (isBeginning || !now->lists.contains(name)) owed.insert(name);
}

const PlayerCopy* Books::Find(const std::string& publicId) const {
  const auto found = copies.find(publicId);
  return found == copies.end() ? nullptr : &found->second.front();
}

// The copies with which the game may have started, the likeliest last.
std::vector<PlayerCopy> Books::StartsOf(const PlayerCopy& after) const {
  std::vector<PlayerCopy> starts;
  if (const auto own = copies.find(playedId); own != copies.end()) starts = own->second;
  // The game uses the newer one of the device's copy and the backend's.
  const auto account = told.find(playedId);
  const auto isOlder = [&](const PlayerCopy& own) { return own.saveNumber < account->second.saveNumber; };
  if (account != told.end() && (starts.empty() || std::ranges::any_of(starts, isOlder)))
    starts.insert(starts.empty() || isOlder(starts.back()) ? starts.end() : starts.begin(), account->second);
  if (starts.empty()) starts.emplace_back(*GameStage::PackagedConfig().UserStartingDataModel);
  std::ranges::stable_partition(starts, [&](const PlayerCopy& one) { return one.match != after.match; });
  return starts;
}

std::optional<std::vector<Books::Entry>> Books::Book(const UserDataModel& record) {
  playedId = *record.UserPublicId;
  riddle.clear();
  PlayerCopy after(record);
  std::vector<PlayerCopy> starts = isBeginning ? StartsOf(after) : std::vector{*now};
  std::optional<std::vector<Entry>> entries;
  for (; !entries && !starts.empty(); starts.pop_back()) {
    const PlayerCopy& before = starts.back();
    entries = Explain(before, after);
    if (!entries) continue;
    if (isBeginning) owed.insert(before.owed.begin(), before.owed.end());
    after.GoOnFrom(before);
    // If a full disk has lost the match, the player never pays for its rerolls.
    if (!isBeginning || (!copies[playedId].empty() && before.match == copies[playedId].back().match)) after.unpaid = before.unpaid;
    if (isBeginning) copies[playedId].push_back(before);  // if the disk is full, the next copy may never be written
  }
  if (!entries) return entries;
  isBeginning = false;
  for (const Entry& entry : *entries) {
    owed.erase(KindOf(entry.name));
    if (entry.name.starts_with("points-"))
      for (const auto& [race, points] : entry.amounts.front().Amounts()) after.pointsToCome -= points;
  }
  std::erase_if(owed, [&](const std::string& name) { return after.lists.contains(name); });
  for (const auto& gain : record.Unheard)
    if (auto& results = known[{playedId, gain->Name}]; !std::ranges::count(results, after.lists[gain->Name]))
      results.push_back(after.lists[gain->Name]);
  now = &copies[playedId].emplace_back(std::move(after));
  now->owed = owed;
  return entries;
}

void Books::Accept(const UserDataModel& record) {
  PlayerCopy after(record);
  std::vector<PlayerCopy>& own = copies[playedId];
  if (!own.empty()) after.GoOnFrom(own.back());
  own = {std::move(after)};
  now = &own.back();
  isBeginning = false;
  owed.clear();
}

void Books::NoteOnDisk() {
  std::vector<PlayerCopy>& own = copies[playedId];
  if (own.size() < 2 || isBeginning) return;
  own.erase(own.begin(), own.end() - 1);
  now = &own.back();
}

std::optional<std::vector<Books::Entry>> Books::Explain(const PlayerCopy& before, const PlayerCopy& after) {
  std::string missing;
  for (const auto& [name, amount] : before.lists)
    if (!after.lists.contains(name) && !(after.isForgetful && name.find('-') != std::string::npos))
      missing += ", nor what has become of " + name;
  if (isBeginning && !before.face.empty() && before.face != after.face) missing += ", nor that " + before.face + " is " + after.face;
  std::vector<std::string> late;
  std::vector<Entry> entries;
  for (const auto& [name, amount] : after.lists) {
    if (before.lists.contains(name)) continue;
    // A known name with a new amount isn't an old gain that comes late. A full disk has lost the first one, and the event has happened
    // again.
    const bool isNews = !amount.IsEmpty() && !std::ranges::count(ResultsOf(name), amount);
    if (known.contains({playedId, name}) && !isNews)
      late.push_back(name);
    else
      entries.push_back({name, PromisedFor(name, before, after)});
  }
  if (!late.empty()) entries.push_back({"late", SumsOf(late, before)});
  // When a race disappears from the record, the player has been paid its prize, even without a tap. The race's points disappear with it.
  for (const auto& [name, race] : before.races) {
    if (after.races.contains(name)) continue;
    int points = before.has[name];
    for (const Entry& entry : entries) points += entry.amounts.empty() ? 0 : entry.amounts.front()[name];
    entries.push_back({name, PrizesOf(*race, points)});
    for (Holdings& prize : entries.back().amounts) prize.Add(name, -points);
  }
  const Holdings change = after.has - before.has;
  if (missing.empty() && Choose(change, entries)) return entries;
  riddle += (riddle.empty() ? "" : "; or ") + ("a change by " + change.ToString() + missing);
  for (const std::string& name : late) riddle += " (" + name + ": " + after.lists.at(name).ToString() + ")";
  for (const Entry& entry : entries) riddle += ", " + entry.name + ": " + (entry.amounts.empty() ? "?" : entry.amounts.front().ToString());
  return std::nullopt;
}

std::vector<Holdings> Books::PromisedFor(const std::string& name, const PlayerCopy& before, const PlayerCopy& after) const {
  if (name.starts_with(Level)) {
    const int former = std::stoi(name.substr(Level.size())) - 1;
    return {Holdings(ChestData::GetRewardsData(DataManager::Instance()->GetLevelUpDataByLevel(former)->chests))};
  }
  if (name.starts_with(City)) return {OpeningOf(*FindConfigured(&ConfigData::roomsData, std::string(name.substr(City.size()))))};
  if (name == PlayerCopy::FirstCityGift) {
    // The key for the first city may have been won by the guest who played on this device before.
    const RoomData& city = *DataManager::Instance()->configData->roomsData.front();
    Holdings opening = OpeningOf(city);
    for (const auto& [key, needed] : city.unlockKeys) opening.Add(key->id, std::max(0, needed - before.has[key->id]));
    return {opening, {}};
  }
  if (name.starts_with("points-")) return {after.lists.at(name)};
  std::vector<Holdings> amounts;
  for (const std::string& key : {name, KindOf(name)})
    if (const auto found = promised.find(key); found != promised.end())
      amounts.insert(amounts.end(), found->second.begin(), found->second.end());
  // If the table of a match is lost, the player gets back everything that the match has cost. If the table has only lost some rerolls, the
  // player gets back their price.
  const std::string prize = LudoGameStartData::PrizeOfCost(name);
  if (areRoomsLost && prize.empty() && name.starts_with("prize-")) amounts.push_back(Holdings() - CostOf(name, before));
  if (prize.empty() || before.lists.contains(prize)) return amounts;
  const Holdings paid = PaidFor(before, prize);
  const bool isLost = !after.lists.contains(prize) && after.match.find(prize.substr(prize.find('-') + 1)) == std::string::npos;
  if (isLost) amounts.push_back(Holdings() - paid);
  for (int price = Util::RerollPrice; price - Util::RerollPrice < -paid[Holdings::Gems]; price *= 2)
    amounts.emplace_back(Holdings::Gems, -paid[Holdings::Gems] - (price - Util::RerollPrice));
  return amounts;
}

// The possible sums of gains that come from elsewhere. The costs of a match only count together with its prize, and can't exceed that.
std::vector<Holdings> Books::SumsOf(const std::vector<std::string>& late, const PlayerCopy& before) const {
  constexpr size_t mostChoices = 64;
  std::vector<Holdings> sums(1);
  for (const std::string& name : late) {
    const std::string prize = LudoGameStartData::PrizeOfCost(name);
    if (!prize.empty() && !std::ranges::count(late, prize)) continue;
    std::vector<Holdings> results = ResultsOf(name);
    if (const auto found = promised.find(name); found != promised.end())
      results.insert(results.end(), found->second.begin(), found->second.end());
    std::vector<Holdings> longer;
    for (const Holdings& sum : sums)
      for (const Holdings& result : results)
        if (const Holdings next = sum + result; longer.size() < mostChoices && !std::ranges::count(longer, next)) longer.push_back(next);
    sums = std::move(longer);
  }
  for (Holdings& sum : sums) {
    const Holdings gained = sum = sum.Gained();
    for (const auto& [what, amount] : gained.Amounts())
      if (what.starts_with(GainModel::Race) && !before.races.contains(what)) sum.Add(what, -amount);
  }
  return sums;
}

Holdings Books::PaidFor(const PlayerCopy& copy, const std::string& prize) const {
  Holdings sum;
  for (auto one = copy.lists.lower_bound(prize + "/"); one != copy.lists.end() && one->first.starts_with(prize + "/"); ++one)
    sum = sum + (one->second.IsEmpty() ? ResultsOf(one->first).back() : one->second);
  return sum;
}

// What a match has cost. If it was begun on another device, only the record tells that.
Holdings Books::CostOf(const std::string& prize, const PlayerCopy& copy) const {
  if (copy.match.empty() || known.contains({playedId, prize + "/fee"})) return PaidFor(copy, prize);
  const auto match = ReadRecord<MatchStartModel>(std::string_view(copy.match));
  return Holdings(Holdings::Coins, -match->PaidCoins) + Holdings(Holdings::Gems, -match->PaidGems);
}

std::vector<Holdings> Books::ResultsOf(const std::string& name) const {
  const auto found = known.find({playedId, name});
  return found == known.end() ? std::vector<Holdings>(1) : found->second;
}

}  // namespace ludo
