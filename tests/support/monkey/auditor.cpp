#include "support/monkey/auditor.h"

#include "accounts/dialogs/login_sheet.h"
#include "accounts/dialogs/user_info_dialog.h"
#include "accounts/facebook_sign_in_social_service.h"
#include "accounts/parting_saves.h"
#include "accounts/social_handle_manager.h"
#include "core/ui/popup_manager.h"
#include "core/ui/view.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/models/config_models.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/match_rewards.h"
#include "data/records/match_start.h"
#include "data/records/rooms.h"
#include "data/records/user_data.h"
#include "lobby/main/lobby_main_view.h"
#include "match/controller/ludo_game_controller.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "net/backend/device_secret.h"
#include "persistence/cache/grant_ledger.h"
#include "persistence/prefs/preference_manager.h"
#include "screens/settings/login_reward_dialog.h"
#include "screens/shop/daily_gift_item_preview_dialog.h"
#include "services/ads/placeholder_ads.h"
#include "services/ads/video_ad_service.h"
#include "services/purchases/placeholder_store.h"
#include "services/util/util.h"
#include "support/monkey/monkey.h"
#include "support/monkey/troop.h"
#include "support/test_backend.h"
#include "tutorial/tutorial_manager.h"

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

// Changes whenever something in the books may have changed, and is far cheaper to compute than a record.
size_t FingerprintOf(const UserData& user) {
  size_t sum = 0;
  const auto mix = [&](auto value) { sum = sum * 1'000'003 + static_cast<size_t>(value); };
  for (const std::string* text : {&user.playerName, &user.userAvatarUrl, &user.unfinishedMatch}) mix(std::hash<std::string>()(*text));
  for (const auto& race : user.leaderBoardDatas)
    mix(race->GetUserPointsInLeaderBoard() * 4 + race->IsUserJoinLeaderBoard * 2 + race->IsClaimedReward);
  for (int value : {user.coins, user.gems, user.exp, user.level, user.unclaimedLevel, user.hasTutorialPrize * 2 + user.hasFirstCityGift})
    mix(value);
  for (size_t count : {user.journal.unheard.size(), user.journal.heard.size(), user.unlockedRooms.size()}) mix(count);
  for (const auto& [type, entries] : user.userCollectionItems)
    for (const auto& entry : *entries) mix(entry->Count() * 8 + static_cast<int>(entry->state));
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
  // A purchase can be paid, delivered and completed within one frame, so that `Look` alone would miss it.
  void Complete(const std::string& transactionId) override {
    Tell();
    PlaceholderStore::Complete(transactionId);
  }
  void Tell() const {
    for (const Order& order : openOrders) onSale(order);
  }
  std::function<void(const Order&)> onSale;
};

}  // namespace

void Auditor::BeginLife() {
  const auto store = std::make_shared<TellingStore>();
  store->onSale = std::bind_front(&Auditor::NoteSale, this);
  Outside<PurchaseStore>::Use(store);
  const auto ads = std::make_shared<PlaceholderAds>();
  ads->onNotice.Add({this, [this](AdKind, AdNotice notice, const AdInfo& ad) {
                       if (notice == AdNotice::RewardReceived) watchedAd = ad.placement;
                     }});
  Outside<VideoAds>::Use(ads);
  for (auto& [name, isDue] : sales) isDue = true;
  watchedAd.clear();
  BeginBooks();
}

void Auditor::BeginBooks() {
  books.BeginLife();
  matches.BeginLife();
  isChestOpen = false;
  fingerprint = 0;
}

void Auditor::Hear(const UserDataModel& record) {
  books.Hear(record);
  dueOfOthers[*record.UserPublicId] = record.Late;
}

void Auditor::Look() {
  const bool isInMatch = Scenes::ActiveName() == "Ludo";
  const DataManager* data = DataManager::InstanceIfAny();
  if ((!isInMatch && !GameStage::IsInLobby()) || !data || !data->IsLoadingSceneCompleted) {
    if (Scenes::ActiveName() == "Loading" && !books.IsBeginning()) {
      CheckRestart();
      BeginBooks();
    }
    return;
  }
  const UserData& user = *data->userData;
  if (playedId != user.UserPublicId() && troop.running->HasDied()) return;  // the dying app can't store this new player any more
  playedId = user.UserPublicId();
  auto* match = isInMatch ? dynamic_cast<LudoGameController*>(GameController::InstanceIfAny()) : nullptr;
  LookAtSales();
  LookAtBonus();
  LookAtFace();
  if (match) matches.Look(*match, user, books);
  if (!match) LookAtGift();
  const size_t before = std::exchange(fingerprint, FingerprintOf(user));
  if (fingerprint != before) comparedAt = troop.Now();  // a save leaves after the answer to the one before, which can take seconds
  if (fingerprint != before && !Balance(user)) return;
  if (fingerprint == before && troop.running->IsSaved()) books.NoteOnDisk();  // by now the change of the last frame has been written
  if (match) matches.Compare(*match, books);
  if (!match) LookAtFriends();
  if (!match) LookAtCounters(user);
  LookAtChest();
  LookAtTime();
  wasOffline = GameData::IsOffline();
  if (wasOffline) comparedAt = troop.Now() + 10;  // after a start without a network, the game first has to send its changes
  CheckDebts(user);
}

// A game that began without a network restarts when the backend has a newer record of the player. Otherwise it only restarts after a long
// pause.
void Auditor::CheckRestart() {
  if (!wasOffline || troop.Has("home") || !troop.running->HasBeenAwake() || playedId != PreferenceManager::GetUserPublicId()) return;
  const auto kept = troop.Backend().Core().MaySpeakAs(DeviceSecret(), playedId) ? troop.Backend().Player(playedId) : nullptr;
  if (kept && kept->SaveNumber <= books.Now().saveNumber) troop.Fail(player, "sees the game begin anew, and the account has no newer copy");
}

void Auditor::LookAtTime() {
  constexpr double tolerance = 120;
  const double error = DataManager::Instance()->ServerTime() - troop.Utc();
  // A backend on the phone itself uses the phone's date.
  const bool isKnown = !GameData::IsOffline() && !troop.Has("home");
  if (wrongTime.IsOver(troop.Now(), isKnown && std::abs(error) > tolerance))
    troop.Fail(player, "takes the time to be " + std::to_string(std::lround(error)) + " s later than it is");
}

void Auditor::NoteSale(const LocalPurchaseStore::Order& order) {
  const std::string name = "purchase-" + order.transactionId;
  if (books.IsPromised(name)) return;
  buyers[name] = order.buyer;
  const auto pack = Configured().FindPack(order.productId);
  Holdings amount;
  amount.Add(pack->type, pack->value);
  books.Promise(name, {amount});
  newSales.push_back(name);
  troop.Trace(player, "makes " + name + ": " + amount.ToString());
}

void Auditor::LookAtSales() {
  static_cast<TellingStore&>(Outside<PurchaseStore>::Get()).Tell();
  for (const std::string& name : std::exchange(newSales, {}))
    if (!troop.running->HasDied()) sales[name] = false;
  if (!troop.running->IsSaved())
    for (auto& [name, isDue] : sales) isDue = false;  // the next start delivers them
}

// Watching the ad doubles the gift, even if the dialog has been closed meanwhile.
void Auditor::LookAtGift() {
  const bool isOpen = OpenDialog<DailyGiftItemPreviewDialog>();
  if (!std::exchange(isGiftOpen, isOpen) && isOpen) watchedAd.clear();
  const bool isDoubled = watchedAd == AdPlacements::DailyGiftRewardedAd;
  if (!isOpen && !isDoubled) return;
  const DailyGiftData& gift = *Configured().currentDailyGiftData;
  Holdings amount;
  amount.Add(gift.type, gift.rewardAmount * (isDoubled ? 2 : 1));
  books.Promise(UserData::TodaysGift(), {amount});  // the name contains the game's date, which `LookAtTime` checks
}

void Auditor::LookAtFriends() {
  const SocialRewardConfigData& social = *Configured().socialRewardConfigData;
  if (OpenDialog<LoginSheet>()) books.Promise("login-", {Holdings(social.fbRewardData)});
  if (OpenDialog<LoginRewardDialog>() && !books.Now().ListsAny("login-")) troop.Fail(player, "is thanked for a log-in and gets nothing");
  const SocialHandleManager* manager = SocialHandleManager::InstanceIfAny();
  if (!manager) return;
  const auto follow = [&](const std::string& name, bool isOffered, bool isTaken, const DataList<RewardData>& rewards) {
    if (isTaken && books.IsPromised(name) && !books.Now().isForgetful) books.Owe(name, Holdings(rewards));
    if (isOffered && !isTaken) books.Promise(name, {Holdings(rewards)});
  };
  for (const auto& [id, row] : manager->SocialUserData()) {
    follow("present-" + row->GiftId, row->CanClaimedFriendGift, row->IsClaimedFriendGift, social.friendGiftConfig->rewards);
    follow("invitation-" + id, row->IsReferralUser, row->IsClaimedReferralGift, Configured().referralConfigData->rewardData);
  }
}

// Name and picture may only change after the player has opened the dialog for them, or has bound an account that brings its own.
void Auditor::LookAtFace() {
  constexpr double answerTime = 10;
  const bool wasBound = std::exchange(isBound, FacebookSignInSocialService::Instance().BindingStatus() == EBindState::Binded);
  if (OpenDialog<UserInfoDialog>() || (isBound && !wasBound)) mayChangeFaceUntil = troop.Now() + answerTime;
}

void Auditor::LookAtBonus() {
  if (watchedAd != AdPlacements::PostMatchRewarded) return;
  books.Owe("bonus-", bonus);
  watchedAd.clear();
}

void Auditor::LookAtChest() {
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
    const Holdings& chest = matches.Chest();
    if (shown != ShownOf(chest)) troop.Fail(player, "is shown " + shown.ToString() + " and gets " + chest.ToString());
    return;
  }
  const auto& cityChest = DataManager::Instance()->userData->lastUnlockedRoom->unlockReward;
  if (cityChest && shown == ShownOf(Holdings(ChestData::GetRewardsData({cityChest})))) return;
  if (shown == ShownOf(racePrize)) return;
  troop.Fail(player, "is shown a chest of unknown origin with " + shown.ToString());
}

bool Auditor::Balance(const UserData& user) {
  const std::string face = books.IsBeginning() ? "" : books.Now().face;
  const auto record = DataManager::GetUserDataModel(user);
  auto entries = books.Book(*record);
  // While the disk is full, the game can start with any old record of a player who has moved to another device, or of whom the backend
  // hasn't sent a newer one. The books then begin with that record.
  const bool isAlone = GameData::IsOffline() && !troop.running->IsSaved();
  if (!entries && books.IsBeginning() && (isAlone || !troop.Backend().Core().MaySpeakAs(DeviceSecret(), playedId))) {
    books.Open(*record);
    entries = books.Book(*record);
  }
  if (!entries) {
    troop.Fail(player, "nothing explains " + books.Riddle());
    books.Accept(*record);
    return false;
  }
  if (user.coins < 0 || user.gems < 0) troop.Fail(player, "has less than nothing");
  for (const auto& [name, amounts] : *entries) {
    const Holdings& amount = amounts.front();
    troop.Trace(player, "books " + name + ": " + amount.ToString());
    const size_t slash = name.find('/');
    troop.tally[slash == std::string::npos ? name.substr(0, name.find_first_of(" -")) : name.ends_with("/fee") ? "fee" : "reroll"]++;
    if (name.starts_with(GainModel::Race)) racePrize = amount - Holdings(name, amount[name]);
    if (name.ends_with("/fee")) matches.CheckStake(-amount[Holdings::Coins], user);
  }
  if (!face.empty() && face != books.Now().face && troop.Now() > mayChangeFaceUntil)
    troop.Fail(player, "was " + face + " and is " + books.Now().face);
  return true;
}

void Auditor::CheckDebts(const UserData& user) {
  const LobbyMainView* lobby = GameStage::IsInLobby() ? ShownView<LobbyMainView>() : nullptr;
  if (GameData::IsOffline()) comparedAt = troop.Now();  // the game has yet to reach the backend and to send its changes
  if (!rest.IsOver(troop.Now(), lobby && lobby->IsSettled() && !TutorialManager::Instance()->IsTutorialActive())) return;
  for (const std::string& name : books.Owed()) troop.Fail(player, "never got or paid " + name);
  if (user.unclaimedLevel > 0) troop.Fail(player, "never got the chest of level " + std::to_string(user.unclaimedLevel));
  CheckSales();
  if (GameData::IsOffline()) return;
  if (troop.running->IsUndisturbed() && troop.Backend().Core().MaySpeakAs(DeviceSecret(), playedId))
    for (const auto& gain : user.journal.MissingFrom(std::exchange(dueOfOthers[playedId], {})))
      if (LudoGameStartData::PrizeOfCost(gain->Name).empty()) troop.Fail(player, "never got " + gain->Name + " of another device");
  if (troop.Now() < comparedAt + 5) return;
  comparedAt = troop.Now();
  for (const std::string& id : troop.sharedAccounts)
    if (id != playedId && troop.running->IsUndisturbed()) CheckFormerAccount(id);
  CompareWithBackend(user);
}

void Auditor::CheckSales() {
  std::erase_if(sales, [this](const auto& sale) {
    const std::string& buyer = buyers[sale.first];
    const bool isSent = buyer != PreferenceManager::GetUserId() && PartingSaves::HasLeft(buyer) &&
                        GrantLedger::Has("purchase/" + sale.first.substr(sale.first.find('-') + 1));
    const bool isDelivered = isSent || books.HasKnown(sale.first) || books.Now().lists.contains(sale.first);
    if (!isDelivered && sale.second) troop.Fail(player, "has paid in vain for " + sale.first);
    return isDelivered;
  });
}

// Checks an account that another device has taken over: it must contain everything that the player got with it on this device.
void Auditor::CheckFormerAccount(const std::string& id) {
  const PlayerCopy* former = books.Find(id);
  const auto kept = former ? troop.Backend().Player(id) : nullptr;
  if (!kept) return;
  const Journal account = kept->GetJournal(), late{kept->Late};
  for (const auto& [name, amount] : former->lists)
    if (books.HasKnown(name) && !account.Has(name) && !late.Has(name) && !books.WasTold(id, name))
      troop.Fail(player, "had got " + name + " with an account that doesn't know of it");
}

// Checks the visible counters. They must show the player's balances as soon as no reward is flying to them.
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

// Checks that the backend has the same as this device. The player would get the backend's record on another phone.
void Auditor::CompareWithBackend(const UserData& user) {
  // After a fault, some requests may still be on their way.
  if (troop.Has("home") || user.UserId.empty() || GameData::IsOffline() || !troop.running->IsInTouch()) return;
  const auto own = DataManager::GetUserDataModel(user), kept = troop.Backend().Player(user.UserId);
  if (!kept) return troop.Fail(player, "is unknown to the backend");
  if (!troop.Backend().Core().MaySpeakAs(DeviceSecret(), user.UserPublicId())) return;  // another device has the account
  const auto progress = [](const UserDataModel& model, int level) {
    return "level " + std::to_string(level) + ", " + std::to_string(model.UnlockedRooms.size()) + " cities, match \"" +
           model.LastUncompleteRoomId.value_or("") + "\"";
  };
  const Holdings difference = Holdings(*own) - Holdings(*kept);
  const std::string here = progress(*own, user.level), there = progress(*kept, kept->Level);
  if (!difference.IsEmpty()) troop.Fail(player, "has, beyond what is in the account: " + difference.ToString());
  if (here != there) troop.Fail(player, "has " + here + ", and in the account " + there);
}

}  // namespace ludo
