#include "support/monkey/auditor.h"

#include "core/ui/popup_manager.h"
#include "core/ui/view.h"
#include "core/util/util.h"
#include "data/data_manager.h"
#include "data/enums/items.h"
#include "data/game_data.h"
#include "data/models/config_models.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/match_rewards.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "lobby/main/lobby_main_view.h"
#include "lobby/tutorial/tutorial_manager.h"
#include "match/controller/ludo_game_controller.h"
#include "match/controller/match_connection.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "net/backend/device_secret.h"
#include "persistence/accounts/facebook_sign_in_social_service.h"
#include "persistence/accounts/social_handle_manager.h"
#include "persistence/prefs/preference_manager.h"
#include "screens/friends/social_friends_view.h"
#include "screens/settings/login_reward_dialog.h"
#include "screens/settings/login_sheet.h"
#include "screens/shop/daily_gift_item_preview_dialog.h"
#include "screens/user_info/user_info_dialog.h"
#include "services/ads/placeholder_ads.h"
#include "services/ads/video_ad_service.h"
#include "services/purchases/placeholder_store.h"
#include "support/monkey/monkey.h"
#include "support/monkey/troop.h"
#include "support/test_backend.h"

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

// Changes when anything in the books does, and is far cheaper to have.
size_t FingerprintOf(const UserData& user) {
  size_t sum = 0;
  const auto mix = [&](auto value) { sum = sum * 1'000'003 + static_cast<size_t>(value); };
  mix(std::hash<std::string>()(Account::FaceOf(user)));
  for (const auto& race : user.leaderBoardDatas) mix(race->GetUserPointsInLeaderBoard());
  for (int value : {user.coins, user.gems, user.exp, user.level}) mix(value);
  for (size_t count : {user.journal.unheard.size(), user.journal.heard.size()}) mix(count);  // a lost match pays nothing, and is over
  for (const auto& [type, entries] : user.userCollectionItems)
    for (const auto& entry : *entries) mix(entry->Count() * 8 + static_cast<int>(entry->state));
  return sum;
}

Holdings PriceAndChestOf(const RoomData& city) {
  Holdings sum = city.unlockReward ? Holdings(ChestData::GetRewardsData({city.unlockReward})) : Holdings();
  for (const auto& [key, needed] : city.unlockKeys) sum.Add(key->id, -needed);
  return sum;
}

// No card shows an item that the configuration lacks.
Holdings ShownOf(const Holdings& prize) {
  Holdings shown;
  for (const auto& [what, amount] : prize.Amounts())
    if (!Holdings::IsItem(what) || FindConfiguredItem(what)) shown.Add(what, amount);
  return shown;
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
  books.NoteEnd(false);
  const auto store = std::make_shared<TellingStore>();
  store->onSale = std::bind_front(&Auditor::NoteSale, this);
  Outside<PurchaseStore>::Use(store);
  const auto ads = std::make_shared<PlaceholderAds>();
  ads->onNotice.Add([this](AdKind, AdNotice notice, const AdInfo& ad) {
    if (notice == AdNotice::RewardReceived) watchedAd = ad.placement;
  });
  Outside<VideoAds>::Use(ads);
  earlierSales.reset();
  dueOfOthers = {};
  if (const auto kept = playedId.empty() ? nullptr : troop.Backend().Player(playedId)) {
    dueOfOthers = kept->Late;
    KnowGains(playedId, kept->Late);  // a save can have told the backend that they have come before anybody looks
  }
  matches.BeginLife();
  offeredRaces.clear();
  isChestOpen = false;
  watchedAd.clear();
  fingerprint = 0;
  // Taken over in a former life, which never came to play it.
  if (!PreferenceManager::GetArrivingPlayer().empty()) playedId.clear();
}

void Auditor::NoteDeath() {
  books.NoteEnd(true);
  Look();
}

void Auditor::Look() {
  const bool isInMatch = Scenes::ActiveName() == "Ludo";
  const DataManager* data = DataManager::InstanceIfAny();
  if ((!isInMatch && !GameStage::IsInLobby()) || !data || !data->IsLoadingSceneCompleted) {
    if (Scenes::ActiveName() != "Loading") return;
    // After a long pause the game begins anew by itself, or with what the account knows better.
    books.NoteEnd(false);
    matches.BeginLife();
    return;
  }
  const UserData& user = *data->userData;
  const std::string id = user.UserPublicId();
  if (playedId != id && troop.running->HasDied()) return;  // the next life begins with what the disk has kept of them
  const bool isAnother = std::exchange(playedId, id) != id;
  if (isAnother) {
    dueOfOthers = {};
    offeredRaces.clear();  // to the books of whoever was played before
    if (troop.Has("family")) OpenShared(user);
  }
  const bool isFirstLook = books.IsInDoubt() && !troop.running->HasDied();
  const auto offerWhatAStartPays = [&](Account& one) {
    OfferFirstCity(one.ledger);
    OfferLateGains(user, one);
  };
  if (isFirstLook) books.Settle(user, offerWhatAStartPays);
  // A full disk can bring back a copy from before the account was last taken over here, and the next start with a network what others have
  // made of it meanwhile.
  const Account& last = books.Of(user);
  if (isFirstLook && troop.Has("family") && !last.Fits(user) && last.IsFromOtherTenureThan(user)) OpenShared(user);
  if (Account* now = &books.Of(user); std::exchange(account, now) != now) fingerprint = 0;
  account->saveNumber = user.saveNumber;
  // What was still open at the end may have been paid, and not all of it is open to the next life.
  const std::string& prize = account->match.gain;
  const bool isPaidAlready = isFirstLook && !account->gains.contains(prize) && troop.gains[id].contains(prize) && user.journal.Has(prize);
  if (isFirstLook && account->Fits(user)) Balance(user);
  // A disk that leads back into a match lets the player end it twice. The first result that has reached the account counts.
  if (isPaidAlready) account->ledger.Owe("prize of " + account->match.name, {});
  // One that the disk has lost is offered again with its match, which the player may decline.
  if (isFirstLook && !user.hasTutorialPrize) account->ledger.Owe("prize of tutorial", {});
  if (!Configured().leaderBoardConfigs.empty())
    for (const auto& race : std::exchange(account->formerRaces, {})) LookAtRace(*race);

  LookAtSales();
  auto* match = isInMatch ? dynamic_cast<LudoGameController*>(GameController::InstanceIfAny()) : nullptr;
  matches.Look(match, user, *account);
  account->ownMatch = user.lastUncompleteRoomId == MatchConnection::OfflineRoomName ? account->match.name : "";
  // A match can end or begin without a change to what the player has.
  if (std::string table = Account::OwnTableOf(user); std::exchange(account->ownTable, table) != table) books.NoteChange();
  if (!match) {
    LookAtGift();
    LookAtFriends();
    LookAtCounters(user);
  }
  LookAtChest();
  LookAtProgress(user);
  LookAtFace(user);
  LookAtRaces(user);
  LookAtTime();
  if (const size_t now = FingerprintOf(user); std::exchange(fingerprint, now) != now) Balance(user);
  if (isFirstLook) {
    account->ledger.Withdraw("return");
    // A death can lose claims that the disk never had. Others have the same amount, and would be booked in their place.
    account->ledger.Withdraw("present");
    account->ledger.Withdraw("invitation");
  }
  CheckDebts();
}

// What another device has done with the account is not to be seen here.
void Auditor::OpenShared(const UserData& user) {
  CheckFormerAccount(user.UserPublicId());
  books.Open(*DataManager::GetUserDataModel(user));
  Ledger& ledger = books.Of(user).ledger;
  const std::string whole = Holdings::Whole("");
  ledger.Book({{"whole items", {Holdings(user).Part(whole).Named(whole)}}});
  if (user.HasUncompleteGame()) matches.Inherit(user.lastUncompleteRoomId, ledger);
  // A match on this device alone comes from its disk, so the books of then go on.
  if (user.lastUncompleteRoomId != MatchConnection::OfflineRoomName) books.BeSureOf(user);
}

void Auditor::LookAtTime() {
  constexpr double tolerance = 120;
  const double error = DataManager::Instance()->ServerTime() - troop.Utc();
  // A server in the phone itself goes by the phone's date.
  const bool isKnown = !GameData::IsOffline() && !troop.Has("home");
  if (wrongTime.IsOver(troop.Now(), isKnown && std::abs(error) > tolerance))
    troop.Fail(player, "takes the time to be " + std::to_string(std::lround(error)) + " s later than it is");
}

void Auditor::NoteSale(const std::string& productId, const std::string& transactionId) {
  const std::string name = "purchase " + transactionId;
  if (books.sales.Contains(name)) return;
  const auto pack = Configured().FindPack(productId);
  books.sales[name].amount.Add(pack->type, pack->value);
  newSales.push_back(name);
  troop.Trace(player, "makes " + name + ": " + books.sales[name].amount.ToString());
}

void Auditor::LookAtSales() {
  if (!earlierSales) {
    earlierSales.emplace();
    // In a family the account that is not audited may have had it.
    for (const auto& [name, sale] : books.sales)
      if (!books.IsDelivered(name)) (*earlierSales)[name] = sale.isSure && !troop.Has("family");
  }
  if (books.IsDiskFull()) earlierSales->clear();  // the next start delivers them
  static_cast<TellingStore&>(Outside<PurchaseStore>::Get()).Tell();
  for (const std::string& name : std::exchange(newSales, {})) books.sales[name].isSure = !troop.running->HasDied();
}

void Auditor::LookAtProgress(const UserData& user) {
  for (; account->level < user.level; account->level++) {
    const DataList<ChestData>& chests = DataManager::Instance()->GetLevelUpDataByLevel(account->level)->chests;
    account->ledger.Owe("level " + std::to_string(account->level + 1), Holdings(ChestData::GetRewardsData(chests)));
  }
  const DataList<RoomData>& cities = Configured().roomsData;
  const auto reached = static_cast<size_t>(std::ranges::find(cities, user.lastUnlockedRoom) - cities.begin()) + 1;
  if (reached > cities.size()) return troop.Fail(player, "has no last city");
  // A city that this configuration lacks comes back with the next.
  if (reached < std::min(account->cities, cities.size()) || user.level < account->level)
    return troop.Fail(player, "has lost a city or a level");
  for (; account->cities < reached; account->cities++)
    account->ledger.Owe(cities.at(account->cities)->id, PriceAndChestOf(*cities.at(account->cities)));
  OfferFirstCity(account->ledger);
}

// The tutorial makes a show of opening it.
void Auditor::OfferFirstCity(Ledger& ledger) {
  if (!GameStage::IsInLobby() || !TutorialManager::Instance()->IsTutorialActive()) return;
  const RoomData& city = *Configured().roomsData.front();
  Holdings opening = PriceAndChestOf(city);
  // The key may have been won by the guest who played on this device before.
  for (const auto& [key, needed] : city.unlockKeys) opening.Add(key->id, std::max(0, needed - ledger.Booked()[key->id]));
  ledger.Offer(city.id, {opening});
}

void Auditor::LookAtRaces(const UserData& user) {
  if (Configured().leaderBoardConfigs.empty()) return;
  for (const auto& race : user.leaderBoardDatas) LookAtRace(*race);
  // Whoever has seen the end of one is paid, also without a tap.
  const auto isOn = [&](const std::string& id) {
    return std::ranges::any_of(user.leaderBoardDatas,
                               [&](const auto& race) { return race->idLeaderBoard == id && !race->IsClaimedReward; });
  };
  for (const auto& [id, points] : account->racePoints)
    if (!isOn(id)) account->ledger.Demand("race " + id);
}

// At the end all opponents have what they were to reach, but for those who chase the player.
void Auditor::LookAtRace(const LeaderBoardData& race) {
  const auto own = race.GetPlayerData();
  const auto& definitions = Configured().leaderBoardConfigs;
  const auto terms = race.LeaderBoardConfig || definitions.empty() ? race.LeaderBoardConfig : definitions.front();
  if (!own || !race.IsUserJoinLeaderBoard || race.IsClaimedReward || !terms) return;
  const int points = own->Point;
  const int before = std::exchange(account->racePoints.try_emplace(race.idLeaderBoard, points).first->second, points);
  account->pointsToCome -= std::max(0, points - before);
  const UserData& user = *DataManager::Instance()->userData;
  for (const auto& [name, results] : troop.gains[user.UserPublicId()]) {
    const int won = results.front().Get(race.PointsName());
    if (won <= 0 || account->wonPoints.contains(name) || !user.journal.Has(name)) continue;
    account->wonPoints.insert(name);
    account->pointsToCome += won;
  }
  for (const auto& gain : user.journal.unheard)
    if (gain->What.Contains(race.PointsName())) account->wonPoints.insert(gain->Name);
  if (points < before || account->pointsToCome < 0)
    troop.Fail(player, "had " + std::to_string(before) + " points in the race and has " + std::to_string(points));
  if (!offeredRaces.emplace(race.idLeaderBoard, own->Point).second) return;
  size_t best = 1, worst = 1;
  for (const auto& opponent : race.listPlayers) {
    if (opponent->IsUser) continue;
    best += !opponent->IsChasingBot && opponent->MaxPoint > own->Point;
    worst += opponent->MaxPoint >= own->Point;
  }
  std::vector<Holdings> prizes;
  size_t prized = 0;  // the last rank with a prize
  for (const ChestRewardByRankData& tier : terms->rewardDatas) {
    const auto rank = static_cast<size_t>(tier.IsRank ? tier.Rank : tier.Rank * (terms->maximumOfBot + 1) / 100);
    if (!tier.IsRank || (rank >= best && rank <= worst)) prizes.emplace_back(tier.Rewards);
    prized = std::max(prized, rank);
  }
  if (worst > prized) prizes.emplace_back();
  account->ledger.Offer("race " + race.idLeaderBoard, std::move(prizes));
}

// Only the player changes them, in the dialog for it or by binding an account that has a face.
void Auditor::LookAtFace(const UserData& user) {
  constexpr double answerTime = 10;
  const bool wasBound = std::exchange(isBound, FacebookSignInSocialService::Instance().BindingStatus() == EBindState::Binded);
  if (OpenDialog<UserInfoDialog>() || (isBound && !wasBound)) changedFaceAt = troop.Now();
  const bool mayChange = troop.Now() < changedFaceAt + answerTime;
  const std::string face = Account::FaceOf(user);
  if (const std::string before = std::exchange(account->face, face); !mayChange && !before.empty() && before != face)
    troop.Fail(player, "was " + before + " and is " + face);
}

// An ad doubles the gift for which it was watched, also when the dialog has been closed meanwhile.
void Auditor::LookAtGift() {
  const bool isOpen = OpenDialog<DailyGiftItemPreviewDialog>();
  if (!std::exchange(isGiftOpen, isOpen) && isOpen) watchedAd.clear();
  const bool isDoubled = watchedAd == AdPlacements::DailyGiftRewardedAd;
  if (!isOpen && !isDoubled) return;
  const DailyGiftData& gift = *Configured().currentDailyGiftData;
  Holdings amount;
  amount.Add(gift.type, gift.rewardAmount * (isDoubled ? 2 : 1));
  account->ledger.Withdraw("gift of day");
  account->ledger.Offer("gift of day " + std::to_string(troop.Day()), {amount});
}

void Auditor::LookAtFriends() {
  const SocialRewardConfigData& social = *Configured().socialRewardConfigData;
  if (OpenDialog<LoginSheet>()) account->ledger.Offer("log-in", {Holdings(social.fbRewardData)});
  if (OpenDialog<LoginRewardDialog>()) account->ledger.Owe("log-in", Holdings(social.fbRewardData));
  const SocialHandleManager* manager = SocialHandleManager::InstanceIfAny();
  if (!manager) return;
  const auto follow = [&](const std::string& name, bool isOffered, bool isTaken, const DataList<RewardData>& rewards) {
    if (isOffered && !isTaken) account->offeredByFriends.insert(name);
    if (!isTaken || !account->offeredByFriends.contains(name)) return;
    account->offeredByFriends.erase(name);
    // A shared account's books begin with what a start has paid, which the list may show only later.
    if (troop.Has("family"))
      account->ledger.Offer(name, {Holdings(rewards)});
    else
      account->ledger.Owe(name, Holdings(rewards));
  };
  for (const auto& [id, row] : manager->SocialUserData()) {
    follow("present " + row->GiftId, row->CanClaimedFriendGift, row->IsClaimedFriendGift, social.friendGiftConfig->rewards);
    follow("invitation of " + id, row->IsReferralUser, row->IsClaimedReferralGift, Configured().referralConfigData->rewardData);
  }
}

void Auditor::LookAtChest() {
  if (watchedAd == AdPlacements::PostMatchRewarded) {
    account->ledger.Owe(Numbered("bonus"), bonus);
    watchedAd.clear();
  }
  ChestRewardOpenDialog* dialog = OpenDialog<ChestRewardOpenDialog>();
  if (std::exchange(isChestOpen, dialog != nullptr) || !dialog) return;

  Holdings shown;
  for (PostMatchCardWithItem* card : dialog->Object().GetAllInChildren<PostMatchCardWithItem>()) {
    if (card->Object().IsDying()) continue;
    if (!card->adElements->IsActiveSelf()) {
      shown.Add(*card->Data, NumberIn(card->RewardCount->Text()));
      continue;
    }
    bonus = Holdings({card->Data});
  }
  if (!GameStage::IsInLobby()) {
    const Holdings& chest = account->match.chest;
    if (shown != ShownOf(chest)) troop.Fail(player, "is shown " + shown.ToString() + " and gets " + chest.ToString());
    return;
  }
  const auto& cityChest = DataManager::Instance()->userData->lastUnlockedRoom->unlockReward;
  if (cityChest && shown == ShownOf(Holdings(ChestData::GetRewardsData({cityChest})))) return;
  for (const Ledger::Claim& claim : account->ledger.Open())
    if (const auto prize = std::ranges::find(claim.amounts, shown, ShownOf); claim.name.starts_with("race") && prize != claim.amounts.end())
      return account->ledger.Owe(std::string(claim.name), Holdings(*prize));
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

// What stands in the player's journal for the first time here, though another copy of them has won it, or a claim whose answer was lost.
void Auditor::OfferLateGains(const UserData& user, Account& one) {
  one.ledger.Withdraw("late");
  if (const auto kept = troop.Backend().Player(user.UserPublicId())) KnowGains(user.UserPublicId(), kept->Late);
  const auto& all = troop.gains[user.UserPublicId()];
  const auto isNew = [&](const std::string& name) { return all.contains(name) && !one.gains.contains(name) && user.journal.Has(name); };
  constexpr size_t mostChoices = 64;
  std::vector<Journal> choices(1);
  for (const auto& [name, results] : all) {
    // What a match has cost counts together with its prize.
    const std::string prize = LudoGameStartData::PrizeOfCost(name);
    if (!isNew(name) || (!prize.empty() && !isNew(prize))) continue;
    std::vector<Journal> longer;
    for (const Journal& choice : choices)
      for (const Amounts& what : results)
        if (longer.size() < mostChoices) longer.emplace_back(choice).Add(name, what);
    choices = std::move(longer);
  }
  std::vector<Holdings> sums;
  for (const Journal& choice : choices) sums.push_back(Holdings::Of(choice.unheard));
  if (std::ranges::any_of(sums, [](const Holdings& sum) { return !sum.IsEmpty(); })) one.ledger.Offer(Numbered("late income"), sums);
}

void Auditor::KnowGains(const std::string& userId, const Gains& gains) {
  for (const auto& gain : gains)
    if (auto& results = troop.gains[userId][gain->Name]; !std::ranges::count(results, gain->What)) results.push_back(gain->What);
}

void Auditor::Balance(const UserData& user) {
  Ledger& ledger = account->ledger;
  LookAtCollection(user);
  books.OfferSales(*account);
  const Holdings actual = account->HoldingsOf(user);
  OfferLateGains(user, *account);
  if (user.coins < 0 || user.gems < 0) return troop.Fail(player, "has less than nothing: " + actual.ToString());
  const auto claims = ledger.Explain(actual);
  if (!claims) {
    for (const Ledger::Claim& claim : ledger.Open()) troop.Trace(player, "open: " + claim.name + ": " + claim.amounts.front().ToString());
    return troop.Fail(player, "nothing explains a change by " + (actual - ledger.Booked()).ToString());
  }
  ledger.Book(*claims);
  account->KnowGainsOf(user.journal);
  KnowGains(user.UserPublicId(), user.journal.unheard);
  for (const Ledger::Claim& claim : *claims) {
    troop.Trace(player, "books " + claim.name + ": " + claim.amounts.front().ToString());
    troop.tally[claim.name.substr(0, claim.name.find_first_of(" _"))]++;
  }
  books.NoteChange();
  const auto shared = troop.sharedAccounts.find(user.UserPublicId());
  if (shared == troop.sharedAccounts.end()) return;
  // Only matches give experience, so all devices together tell how much there can be.
  for (const Ledger::Claim& claim : *claims)
    if (!claim.name.starts_with("late")) shared->second += claim.amounts.front()[Holdings::Exp];
  if (user.exp > shared->second)
    troop.Fail(player, "has " + std::to_string(user.exp) + " exp, and all devices have won " + std::to_string(shared->second));
}

void Auditor::CheckDebts() {
  const LobbyMainView* lobby = GameStage::IsInLobby() ? ShownView<LobbyMainView>() : nullptr;
  if (!rest.IsOver(troop.Now(), lobby && lobby->IsSettled() && !TutorialManager::Instance()->IsTutorialActive())) return;
  for (const Ledger::Claim& claim : account->ledger.Open())
    if (claim.isOwed) troop.Fail(player, "never got or paid " + claim.name + ": " + claim.amounts.front().ToString());
  if (GameData::IsOffline()) return;  // packs wait with the store until the account has been heard of
  for (const auto& [name, isSure] : std::exchange(*earlierSales, {})) {
    if (books.IsDelivered(name)) continue;
    if (isSure) troop.Fail(player, "has paid in vain for " + books.sales[name].amount.ToString());
    books.sales.Erase(name);
  }
  if (troop.running->IsUndisturbed() && troop.Backend().Core().MaySpeakAs(DeviceSecret(), playedId)) CheckWhatAStartBrings();
  if (troop.Now() < comparedAt + 5) return;
  comparedAt = troop.Now();
  for (const auto& [id, exp] : troop.sharedAccounts)
    if (id != playedId && troop.running->IsUndisturbed()) CheckFormerAccount(id);
  CompareWithBackend(*DataManager::Instance()->userData);
}

// What was won here with an account that another device has taken is there, told by the experience that each match gives.
void Auditor::CheckFormerAccount(const std::string& id) {
  const Account* former = books.Find(id);
  const auto kept = former ? troop.Backend().Player(id) : nullptr;
  if (!kept || troop.Has("full") || troop.Has("write") || troop.Has("power")) return;  // the disk may have lost it
  const int won = former->ledger.Booked()[Holdings::Exp], known = Holdings::Of(kept->Late)[Holdings::Exp] + kept->Exp;
  if (known < won) troop.Fail(player, "had won " + std::to_string(won) + " exp with an account that knows of " + std::to_string(known));
}

// But for what a match has cost that hasn't been won.
void Auditor::CheckWhatAStartBrings() {
  for (const auto& gain : DataManager::Instance()->userData->journal.MissingFrom(dueOfOthers))
    if (LudoGameStartData::PrizeOfCost(gain->Name).empty()) troop.Fail(player, "never got " + gain->Name + " of another device");
}

// Wherever balances are shown, they are the player's, once nothing flies there any more.
void Auditor::LookAtCounters(const UserData& user) {
  const AView* view = GameStage::IsInLobby() ? ViewManager::Instance()->CurrentView() : nullptr;
  const auto* lobby = dynamic_cast<const LobbyMainView*>(view);
  const bool isCovered = DialogManager::Instance()->IsAnyDialogOpen() || PopupManager::Instance()->IsAnyPopUpOpened() ||
                         TutorialManager::Instance()->IsTutorialActive();
  std::string wrong;
  if (view && view->IsShowing() && !isCovered && (!lobby || lobby->IsSettled()))
    for (const Label* label : view->Object().GetAllInChildren<Label>(false)) {
      const std::string& kind = label->Object().Parent()->Name();
      if (label->Object().Name() != "Amount" || (kind != "Coins" && kind != "Gems")) continue;
      const std::string right = Util::NumberToFormattedTextWithSpace(kind == "Coins" ? user.coins : user.gems);
      if (label->Text() != right) wrong = "is shown " + label->Text() + " " + kind + " and has " + right;
    }
  if (wrongCounter.IsOver(troop.Now(), !wrong.empty())) troop.Fail(player, wrong);
}

// The account holds what the player would find on another phone.
void Auditor::CompareWithBackend(const UserData& user) {
  const bool isSaved = troop.running->IsSaved();
  // In the game's own process there is no other phone.
  if (isSaved && troop.Has("home")) books.NoteSaved();
  // What was sent during a fault is on its way.
  if (troop.Has("home") || user.UserId.empty() || GameData::IsOffline() || !troop.running->IsInTouch()) return;
  const auto own = DataManager::GetUserDataModel(user), kept = troop.Backend().Player(user.UserId);
  if (!kept) return troop.Fail(player, "is unknown to the backend");
  if (!troop.Backend().Core().MaySpeakAs(DeviceSecret(), user.UserPublicId())) return;  // another device has the account
  const auto digest = [](const UserDataModel& model, int level) {
    // Items are made of their shards on the device alone, until the next start.
    UserDataModel money = model;
    money.UserDiceDataModels = money.UserTokenDataModels = {};
    return Holdings(money).ToString() + ", level " + std::to_string(level) + ", " + std::to_string(model.UnlockedRooms.size()) +
           " cities, match \"" + model.LastUncompleteRoomId.value_or("") + "\"";
  };
  const std::string here = digest(*own, user.level), there = digest(*kept, kept->Level);
  if (here != there) return troop.Fail(player, "has " + here + ", and in the account " + there);
  if (isSaved) books.NoteSaved();
}

}  // namespace ludo
