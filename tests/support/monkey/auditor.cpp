#include "support/monkey/auditor.h"

#include "core/ui/system_sheet.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/models/config_models.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "engine/room/ludo_network_game_room.h"
#include "engine/seats/ludo_player.h"
#include "lobby/main/lobby_main_view.h"
#include "lobby/tutorial/tutorial_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_connection.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "persistence/accounts/social_handle_manager.h"
#include "persistence/cache/grant_ledger.h"
#include "screens/friends/social_friends_view.h"
#include "screens/settings/login_reward_dialog.h"
#include "screens/settings/login_sheet.h"
#include "screens/shop/daily_gift_item_preview_dialog.h"
#include "services/purchases/placeholder_store.h"
#include "support/monkey/troop.h"

namespace ludo {
namespace {

const ConfigData& Configured() { return *DataManager::Instance()->configData; }

template <class T>
T* OpenDialog() {
  const DialogManager* dialogs = DialogManager::InstanceIfAny();
  return dialogs ? dialogs->Get<T>() : nullptr;
}

template <class T>
T* ShownView() {
  ViewManager* views = ViewManager::InstanceIfAny();
  T* view = views ? views->Get<T>() : nullptr;
  return view && view->IsShowing() ? view : nullptr;
}

int NumberIn(const std::string& text) {
  int number = 0;
  for (char c : text)
    if (c >= '0' && c <= '9') number = number * 10 + (c - '0');
  return number;
}

// Changes when the holdings do, and is far cheaper to have.
size_t FingerprintOf(const UserData& user) {
  size_t sum = 0;
  const auto mix = [&](int value) { sum = sum * 1'000'003 + static_cast<size_t>(value); };
  for (int value : {user.coins, user.gems, user.exp, user.level}) mix(value);
  for (const auto& [type, entries] : user.userCollectionItems)
    for (const auto& entry : *entries) mix(entry->Count() * 8 + static_cast<int>(entry->state));
  return sum;
}

struct TellingStore : PlaceholderStore {
  // A purchase can be paid, delivered and completed within one frame.
  void Complete(const std::string& transactionId) override {
    Tell();
    PlaceholderStore::Complete(transactionId);
  }
  void Tell() const {
    for (const Order& order : openOrders) onSale(order.productId, order.transactionId);
  }
  std::function<void(const std::string&, const std::string&)> onSale;
};

}  // namespace

void Auditor::BeginLife() {
  const auto store = std::make_shared<TellingStore>();
  store->onSale = std::bind_front(&Auditor::NoteSale, this);
  Outside<PurchaseStore>::Use(store);
  // They come together now.
  Holdings undelivered;
  for (const auto& [name, amount] : std::exchange(sales, {})) undelivered = undelivered + amount;
  if (!undelivered.IsEmpty()) sales[earlierSales = Numbered("purchases")] = undelivered;
  offeredByFriends.clear();
  unfinishedRoom.reset();
  isChestOpen = false;
  bonusCard = nullptr;
}

void Auditor::OpenAccount(const UserDataModel& model) {
  accounts[*model.UserPublicId] = {Ledger(Holdings(model)), model.Level, model.UnlockedRooms.size()};
  for (const auto& race : model.QuickLeaderBoardDataModels) accounts[*model.UserPublicId].formerRaces.push_back(*race->IdLeaderBoard);
}

void Auditor::Look() {
  const bool isInMatch = Scenes::ActiveName() == "Ludo";
  const DataManager* data = DataManager::InstanceIfAny();
  if ((!isInMatch && !GameStage::IsInLobby()) || !data || !data->IsLoadingSceneCompleted) {
    restingSince = troop.Now();
    return;
  }
  const UserData& user = *data->userData;
  // Whoever is not known is new, and has what the configuration gives to those.
  if (!accounts.contains(user.UserPublicId())) {
    const UserDataModel& start = *GameStage::PackagedConfig().UserStartingDataModel;
    accounts[user.UserPublicId()] = {Ledger(Holdings(start)), start.Level, start.UnlockedRooms.size()};
  }
  if (Account* now = &accounts[user.UserPublicId()]; std::exchange(account, now) != now) fingerprint = 0;
  for (const std::string& race : std::exchange(account->formerRaces, {})) OfferRacePrize(race);

  static_cast<TellingStore&>(Outside<PurchaseStore>::Get()).Tell();
  if (auto* controller = isInMatch ? dynamic_cast<LudoGameController*>(GameController::InstanceIfAny()) : nullptr)
    LookAtMatch(*controller, user);
  else
    LookAtLobby(user);
  unfinishedRoom = user.lastUncompleteRoomId;
  LookAtChest();
  LookAtProgress(user);
  if (const size_t now = FingerprintOf(user); std::exchange(fingerprint, now) != now) Balance(user);
  CheckDebts();
}

void Auditor::NoteSale(const std::string& productId, const std::string& transactionId) {
  if (!transactions.insert(transactionId).second) return;
  const auto pack = Configured().FindPack(productId);
  sales[Numbered("purchase")].Add(pack->type, pack->value);
}

void Auditor::LookAtProgress(const UserData& user) {
  for (; account->level < user.level; account->level++) {
    const DataList<ChestData>& chests = DataManager::Instance()->GetLevelUpDataByLevel(account->level)->chests;
    account->ledger.Owe("level " + std::to_string(account->level + 1), Holdings(ChestData::GetRewardsData(chests)));
  }
  const auto priceAndChestOf = [](const RoomData& city) {
    Holdings sum = city.unlockReward ? Holdings(ChestData::GetRewardsData({city.unlockReward})) : Holdings();
    for (const auto& [key, needed] : city.unlockKeys) sum.Add(key->id, -needed);
    return sum;
  };
  const DataList<RoomData>& cities = Configured().roomsData;
  const auto reached = static_cast<size_t>(std::ranges::find(cities, user.lastUnlockedRoom) - cities.begin()) + 1;
  if (reached > cities.size()) return troop.Fail(player, "has no last city");
  if (reached < account->cities || user.level < account->level) return troop.Fail(player, "has lost a city or a level");
  for (; account->cities < reached; account->cities++)
    account->ledger.Owe(cities.at(account->cities)->id, priceAndChestOf(*cities.at(account->cities)));
  // The tutorial makes a show of opening the first.
  if (!GameStage::IsInLobby() || !TutorialManager::Instance()->IsTutorialActive()) return;
  Holdings opening = priceAndChestOf(*cities.front());
  // The key may have been won by the guest who played on this device before.
  for (const auto& [key, needed] : cities.front()->unlockKeys)
    opening.Add(key->id, std::max(0, needed - account->ledger.Booked()[key->id]));
  account->ledger.Offer(cities.front()->id, {opening});
}

void Auditor::BeginMatch(LudoGameController& controller, const UserData& user, const std::string& room) {
  account->ledger.Withdraw("prize");
  match = {.name = controller.IsTutorialGame() ? "tutorial" : controller.IsOffline() ? Numbered("match") : "match " + room};
  if (controller.IsTutorialGame() || controller.IsPlayWithBots() || controller.IsPlayWithFriends() || controller.Connection().IsLeaving())
    return;
  const auto& stake = GameData::Match().feeMultiplier;
  if (stake) match.stake = stake->multiplierCoef;
  if (stake && !controller.IsTrainingGame() && user.finishedMatchesCount >= 3)
    match.winnerCoins = Holdings(stake->chest->fixedRewards)[Holdings::Coins];
  account->ledger.Owe("fee of " + match.name, {Holdings::Coins, -GameData::CurrentRoom()->minEntryFee * match.stake});
}

void Auditor::LookAtMatch(LudoGameController& controller, const UserData& user) {
  const auto room = controller.CurrentRoom();
  LudoPlayer* own = controller.OwnerPlayer();
  // A reroll can be bought in the very frame in which the table goes with the connection.
  account->ledger.Withdraw("reroll");
  if (const int price = room ? 0 : std::exchange(match.rerollPrice, 0))
    account->ledger.Offer(Numbered("reroll"), {Holdings(Holdings::Gems, -price)});
  // So can a match start, when the news of it has waited through a pause.
  const bool hasJustStarted = user.HasUncompleteGame() && unfinishedRoom && *unfinishedRoom != user.lastUncompleteRoomId;
  if (!room && hasJustStarted) BeginMatch(controller, user, user.lastUncompleteRoomId);
  if (room && own && room->GameStarted()) {
    const bool isKnown = controller.IsOffline() ? isResuming : match.name == "match " + room->Name();
    if (!isKnown) BeginMatch(controller, user, room->Name());
    isResuming = true;
    match.ofBoard = {};
    for (const auto& claim : room->GetPlayerClaimedData(own->SlotIndex)) match.ofBoard.Add(claim->TypeId, claim->Value * match.stake);
    LookAtRerolls(own->GetRerollPrice());
  } else if (!own || !own->IsInitialized || (room && !room->GameStarted())) {
    isResuming = user.HasUncompleteGame() && !(room && own);
  }
  if (!own || !isResuming || match.name.empty()) return;

  if (!controller.IsOffline() && OpenDialog<GameFinishDialog>()) troop.CompareResult(player, match.name, controller.LudoPlayers());
  match.chest = Holdings(ChestData::GetRewardsData(GameData::RewardData()->chests));
  if (own->Place == 1 && match.winnerCoins && !match.chest.IsEmpty() && match.chest[Holdings::Coins] != *match.winnerCoins)
    troop.Fail(player, "has played for " + std::to_string(*match.winnerCoins) + " coins and wins " + match.chest.ToString());
  // Who walks out of a match that is over for nobody may go without what they have picked up.
  if (OpenDialog<GameFinishDialog>() || !match.chest.IsEmpty())
    account->ledger.Owe("prize of " + match.name, match.chest + match.ofBoard);
  else
    account->ledger.Offer("prize of " + match.name, {match.ofBoard});
}

// The price doubles with every use. When it is lower again, the room has never heard of a reroll, which then costs nothing.
void Auditor::LookAtRerolls(int price) {
  if (const int before = std::exchange(match.rerollPrice, price); before > 0 && price > before) {
    match.rerolls.emplace_back(Numbered("reroll"), before);
    account->ledger.Owe(match.rerolls.back().first, {Holdings::Gems, -before});
  }
  for (; !match.rerolls.empty() && match.rerolls.back().second >= price; match.rerolls.pop_back())
    account->ledger.Owe(match.rerolls.back().first, {});
}

void Auditor::LookAtLobby(const UserData& user) {
  isResuming = false;
  account->ledger.Withdraw("prize");
  LookAtGift();
  LookAtFriends();
  for (const auto& race : user.leaderBoardDatas)
    if (race->IsUserJoinLeaderBoard && !race->IsClaimedReward) OfferRacePrize(race->idLeaderBoard);
}

void Auditor::OfferRacePrize(const std::string& raceId) {
  if (std::ranges::count(account->ledger.Open(), "race " + raceId, &Ledger::Claim::name)) return;
  std::vector<Holdings> prizes;
  for (const ChestRewardByRankData& rank : Configured().leaderBoardConfigs.front()->rewardDatas) prizes.emplace_back(rank.Rewards);
  account->ledger.Offer("race " + raceId, std::move(prizes));
}

void Auditor::LookAtGift() {
  // The dialog can be closed while its ad is on the way.
  const SystemSheet* sheet = Scenes::Kept().GetInChildren<SystemSheet>(false);
  const bool isAdShown = sheet && sheet->Object().Name() == "PlaceholderAd";
  if (!OpenDialog<DailyGiftItemPreviewDialog>() && !isAdShown) {
    hasGiftAd = false;
    return;
  }
  hasGiftAd = hasGiftAd || isAdShown;
  const DailyGiftData& gift = *Configured().currentDailyGiftData;
  Holdings single;
  single.Add(gift.type, gift.rewardAmount);
  account->ledger.Withdraw("gift of day");
  account->ledger.Offer("gift of day " + std::to_string(troop.Day()), {single, hasGiftAd ? single + single : single});
}

void Auditor::LookAtFriends() {
  const SocialRewardConfigData& social = *Configured().socialRewardConfigData;
  if (OpenDialog<LoginSheet>()) account->ledger.Offer("log-in", {Holdings(social.fbRewardData)});
  if (OpenDialog<LoginRewardDialog>()) account->ledger.Owe("log-in", Holdings(social.fbRewardData));
  const SocialHandleManager* manager = SocialHandleManager::InstanceIfAny();
  if (!manager) return;
  // What has been asked for may be paid at a later start, when no row shows it.
  for (const auto& [kind, subject] : ShownView<SocialFriendsView>() ? GrantLedger::OpenClaims() : std::vector<GrantLedger::Claim>()) {
    using enum GrantLedger::Claim::Kind;
    if (kind == FriendGift) account->ledger.Offer("present " + subject, {Holdings(social.friendGiftConfig->rewards)});
    if (kind == Referral) account->ledger.Offer("invitation of " + subject, {Holdings(Configured().referralConfigData->rewardData)});
  }
  const auto follow = [&](const std::string& name, bool isOffered, bool isTaken, const DataList<RewardData>& rewards) {
    if (isTaken && offeredByFriends.erase(name)) account->ledger.Owe(name, Holdings(rewards));
    if (isOffered && !isTaken) offeredByFriends.insert(name);
  };
  for (const auto& [id, row] : manager->SocialUserData()) {
    follow("present " + row->GiftId, row->CanClaimedFriendGift, row->IsClaimedFriendGift, social.friendGiftConfig->rewards);
    follow("invitation of " + id, row->IsReferralUser, row->IsClaimedReferralGift, Configured().referralConfigData->rewardData);
  }
}

void Auditor::LookAtChest() {
  if (bonusCard && !bonusCard->adElements->IsActiveSelf()) account->ledger.Owe(bonusName, Holdings({bonusCard->Data}));
  ChestRewardOpenDialog* dialog = OpenDialog<ChestRewardOpenDialog>();
  if (std::exchange(isChestOpen, dialog != nullptr) || !dialog) return;

  Holdings shown;
  for (PostMatchCardWithItem* card : dialog->Object().GetAllInChildren<PostMatchCardWithItem>()) {
    if (card->Object().IsDying()) continue;
    if (!card->adElements->IsActiveSelf()) {
      shown.Add(*card->Data, NumberIn(card->RewardCount->Text()));
      continue;
    }
    bonusCard = card;
    account->ledger.Withdraw("bonus");
    account->ledger.Offer(bonusName = Numbered("bonus"), {Holdings({card->Data})});
  }
  if (!GameStage::IsInLobby()) {
    if (shown != match.chest) troop.Fail(player, "is shown " + shown.ToString() + " and gets " + match.chest.ToString());
    return;
  }
  const auto& cityChest = DataManager::Instance()->userData->lastUnlockedRoom->unlockReward;
  if (cityChest && shown == Holdings(ChestData::GetRewardsData({cityChest}))) return;
  for (const Ledger::Claim& claim : account->ledger.Open())
    if (claim.name.starts_with("race") && std::ranges::count(claim.amounts, shown))
      return account->ledger.Owe(std::string(claim.name), shown);
  troop.Fail(player, "is shown a chest of unknown origin with " + shown.ToString());
}

// Enough shards can be turned into their item at any time.
void Auditor::LookAtCollection(const UserData& user) {
  for (const auto& [type, entries] : user.userCollectionItems)
    for (const auto& entry : *entries) {
      const CollectionItemData& item = *entry->collectionItemData;
      const Holdings& booked = account->ledger.Booked();
      if (entry->state != CollectionItemState::Acquired || booked[Holdings::Whole(item.id)] > 0) continue;
      if (type != CollectionItemType::Key && item.shardsAmountToAcquire > 0 && booked[item.id] >= item.shardsAmountToAcquire)
        account->ledger.Offer("making of " + item.id,
                              {Holdings(Holdings::Whole(item.id), 1) - Holdings(item.id, item.shardsAmountToAcquire)});
    }
}

void Auditor::Balance(const UserData& user) {
  Ledger& ledger = account->ledger;
  LookAtCollection(user);
  // Whichever account plays when the store delivers gets it.
  ledger.Withdraw("purchase");
  for (const auto& [name, amount] : sales) ledger.Offer(name, {amount});
  const Holdings actual(user);
  if (user.coins < 0 || user.gems < 0) return troop.Fail(player, "has less than nothing: " + actual.ToString());
  const auto claims = ledger.Explain(actual);
  if (!claims) {
    for (const Ledger::Claim& claim : ledger.Open()) troop.Trace(player, "open: " + claim.name + ": " + claim.amounts.front().ToString());
    return troop.Fail(player, "nothing explains a change by " + (actual - ledger.Booked()).ToString());
  }
  for (const Ledger::Claim& claim : *claims) {
    troop.Trace(player, "books " + claim.name + ": " + claim.amounts.front().ToString());
    troop.tally[claim.name.substr(0, claim.name.find_first_of(" _"))]++;
    sales.erase(claim.name);
  }
}

void Auditor::CheckDebts() {
  constexpr double patience = 3;
  const LobbyMainView* lobby = GameStage::IsInLobby() ? ShownView<LobbyMainView>() : nullptr;
  if (!lobby || !lobby->IsSettled() || TutorialManager::Instance()->IsTutorialActive()) restingSince = troop.Now();
  if (troop.Now() < restingSince + patience) return;
  for (const Ledger::Claim& claim : account->ledger.Open())
    if (claim.isOwed) troop.Fail(player, "never got or paid " + claim.name + ": " + claim.amounts.front().ToString());
  if (sales.contains(earlierSales)) troop.Fail(player, "has paid in vain for " + sales[earlierSales].ToString());
}

}  // namespace ludo
