#include "accounts/deferred_deep_linking_manager.h"
#include "accounts/share_sheet.h"
#include "accounts/social_handle_manager.h"
#include "core/localisation/localization_service.h"
#include "core/ui/info_dialog.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/models/social_models.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"
#include "net/backend/request_manager.h"
#include "net/web/net_util_functions.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/app_static.h"
#include "services/util/util.h"

namespace ludo {
namespace {

constexpr float DailyGiftFrequency = 1;

// Whether the backend may have granted a reward of which the player hasn't heard. It outlives a restart of the game, because a claim from
// before goes on, and its answer then reaches nobody.
AppStatic<bool> isClaimUnanswered;

enum class KnownAs { Friend, InvitedUser };

void UpdateGifts(SocialData& row, const UserSocialModel& model) {
  const DataManager& data = *DataManager::Instance();
  const auto config = SocialHandleManager::GiftConfig();
  const int64_t dayEnd = data.EndTimeSendGiftToday, dayLength = config ? config->duration : 0;
  const SentGiftModel* sent = model.SentGift.get();
  const bool isSentToday = (sent && sent->LastSentTime != 0) || (dayEnd > 0 && dayEnd <= dayLength);
  row.IsFriendClaimedGift = !sent || sent->GiftId.value_or("").empty() || sent->IsClaimed();
  row.CanSendGiftToFriend = !sent || (sent->Claimed == 0 && !isSentToday);
  row.IsSentGift = sent && isSentToday && row.IsFriendClaimedGift;

  const ReceivedGiftModel* received = model.ReceivedGift.get();
  row.GiftId = received ? received->GiftId.value_or("") : "";
  row.CanClaimedFriendGift = !row.GiftId.empty() && !received->IsClaimed() && data.RemainCollectGift > 0;
}

void UpdateSocialData(SocialData& row, const UserSocialModel& model, KnownAs kind) {
  row.UserID = model.UserId.value_or("");
  row.Level = model.Level;
  row.LudoUser = LudoUser{model.Name.value_or(""), model.AvatarUrl.value_or("")};
  if (kind == KnownAs::InvitedUser) {  // an invited player can be a friend, too
    row.IsReferralUser = true;
    row.IsClaimedReferralGift = model.IsClaimed();
  }
  UpdateGifts(row, model);
  if (kind == KnownAs::Friend) {
    row.Gems = model.Gems;
    row.Coins = model.Coins;
    row.LastLoginTime = model.LastLoginTime;
    row.IsClaimedFriendGift = model.ReceivedGift && model.ReceivedGift->IsClaimed();
  } else {
    const auto& referrals = DataManager::Instance()->configData->referralConfigData;
    row.CanClaimed = model.Level >= (referrals ? referrals->level : 1);
  }
}

std::optional<SocialUser>& ProfileOn(SocialData& row, ESocialType network) {
  return network == ESocialType::FACEBOOK_SIGNIN ? row.FBUser : network == ESocialType::GOOGLE_SIGNIN ? row.GGUser : row.AppleUser;
}

Task<std::optional<ISocialService::Friends>> AskForFriends(ISocialService& provider) {
  TaskSource<std::optional<ISocialService::Friends>> answer;
  provider.GetFriendList([answer](std::optional<ISocialService::Friends> friends) { answer.SetResult(std::move(friends)); });
  return answer.Task();
}

// Marks a request as under way for as long as it exists.
class UnderWay {
 public:
  explicit UnderWay(bool& mark) : mark(mark) { mark = true; }
  UnderWay(const UnderWay&) = delete;
  ~UnderWay() { mark = false; }

 private:
  bool& mark;
};

const std::string& OwnUserId() { return DataManager::Instance()->Profile().UserId; }

// Asks the backend for the reward for an invited player, and returns the status code of the answer.
Task<int64_t> AskForReferralReward(std::string userId, std::string requestId, DataList<RewardData> rewards) {
  const std::vector<std::string> users = {userId};
  try {
    co_await RequestManager::ClaimInvitationAsync(users, requestId, rewards);
  } catch (const WebError& error) {
    if (error.status != RequestManager::FailedCode && error.status != RequestManager::InvalidCode) throw;
    co_return error.status;
  }
  co_return RequestManager::SuccessfulCode;
}

DataList<RewardData> RewardsOf(SocialHandleManager::ClaimKind kind) {
  const auto gifts = SocialHandleManager::GiftConfig();
  const auto referrals = DataManager::Instance()->configData->referralConfigData;
  using ClaimKind = SocialHandleManager::ClaimKind;
  if (kind == ClaimKind::FriendGift && gifts) return gifts->rewards;
  if (kind == ClaimKind::Referral && referrals) return referrals->rewardData;
  return {};
}

}  // namespace

// --- who they are ---

Task<> SocialHandleManager::SyncFriends() {
  for (const auto& [type, provider] : m_providers) {
    if (provider->InitStatus() != EInitStatus::Initialized || provider->BindingStatus() != EBindState::Binded) continue;
    const std::vector<Task<>> fetch = {FetchFriends(provider)};
    co_await Util::TaskWhenAll(fetch);  // a failure is logged, and the sync ends all the same
    if (IsDestroyed()) co_return;
  }
  if (m_syncStatus != EFriendSyncStatus::RequireSynchronized) m_syncStatus = EFriendSyncStatus::Synchronized;
}

Task<> SocialHandleManager::FetchFriends(ISocialService* provider) {
  std::optional<ISocialService::Friends> friends;
  if (provider->LoginStatus == ELoginStatus::LoggedIn) {
    friends = co_await AskForFriends(*provider);
    if (IsDestroyed()) co_return;
    for (const auto& [socialId, profile] : friends.value_or(ISocialService::Friends())) m_socialUsers[socialId] = profile;
  }
  std::vector<std::string> socialIds;
  for (const auto& [socialId, profile] : m_socialUsers) socialIds.push_back(socialId);
  if (!socialIds.empty()) {
    const auto answer = co_await RequestManager::GetSocialUserAsync(PROVIDER_NAMES.At(provider->TypeSocial()), OwnUserId(), socialIds);
    if (IsDestroyed() || !answer) co_return;
    for (const auto& model : answer->Users) {
      if (!model) continue;
      SocialData& row = RowOf(*model);
      UpdateSocialData(row, *model, KnownAs::Friend);
      const SocialUser* profile = m_socialUsers.Find(model->SocialId.value_or(""));
      ProfileOn(row, provider->TypeSocial()) = profile ? std::optional(*profile) : std::nullopt;
    }
  }
  if (friends && provider->TypeSocial() == ESocialType::FACEBOOK_SIGNIN) areFriendsKnown = true;
}

Task<> SocialHandleManager::SyncReferralFriend() {
  co_await Util::WaitUntil([this] { return IsDestroyed() || m_syncStatus != EFriendSyncStatus::Synchronizing; });
  if (IsDestroyed()) co_return;
  const std::vector<Task<>> fetch = {GetReferralFriend()};
  co_await Util::TaskWhenAll(fetch);
  if (IsDestroyed()) co_return;
  onPeopleChanged.Raise();
}

Task<> SocialHandleManager::GetReferralFriend() {
  if (OwnUserId().empty() || !Util::IsInternetReachable()) co_return;
  const auto answer = co_await RequestManager::GetReferralUsersAsync(OwnUserId());
  if (IsDestroyed() || !answer) co_return;
  for (const auto& model : answer->ReferralUsers)
    if (model) UpdateSocialData(RowOf(*model), *model, KnownAs::InvitedUser);
  areInvitedKnown = true;
}

SocialData& SocialHandleManager::RowOf(const UserSocialModel& model) {
  std::shared_ptr<SocialData>& row = m_socialData[model.UserId.value_or("")];
  if (!row) row = std::make_shared<SocialData>();
  return *row;
}

// --- gifts ---

std::shared_ptr<FriendGiftConfig> SocialHandleManager::GiftConfig() {
  const auto& social = DataManager::Instance()->configData->socialRewardConfigData;
  return social ? social->friendGiftConfig : nullptr;
}

Task<> SocialHandleManager::SendFriendGiftFunc(Row data, Callback<void(bool)> callback) {
  if (!data || !data->SocialData->CanSendGiftToFriend || DataManager::Instance()->RemainSendGift <= 0) co_return;
  SocialData& row = *data->SocialData;
  if (row.IsSending) co_return;
  const UnderWay request(row.IsSending);
  const WebResponse response = co_await RequestManager::SendFriendGiftAsync(OwnUserId(), row.UserID);
  if (IsDestroyed()) co_return;
  if (response.ResponseCode == RequestManager::SuccessfulCode) {
    const auto gift = NetUtilFunctions::GetResponseObjectFromJson<ReceivedGiftModel>(response);
    row.IsOpenPopup = row.CanSendGiftToFriend = false;
    row.IsSentGift = true;
    if (gift && !gift->GiftId.value_or("").empty()) row.IsFriendClaimedGift = false;
    DataManager::Instance()->RemainSendGift--;
    callback(true);
  } else if (response.ResponseCode == RequestManager::FailedCode) {
    ShowErrorDialog(LocalizationService::SendGiftError);
    callback(false);
  }
}

Task<> SocialHandleManager::ClaimedFriendGiftAsync(Row data, Callback<void(bool)> callback) {
  if (!data || !data->SocialData->CanClaimedFriendGift || DataManager::Instance()->RemainCollectGift <= 0) co_return;
  SocialData& row = *data->SocialData;
  if (row.IsCollecting) co_return;
  const UnderWay request(row.IsCollecting);
  const int64_t status = co_await Redeem(ClaimKind::FriendGift, row.GiftId);
  if (IsDestroyed()) co_return;
  if (status == RequestManager::SuccessfulCode) {
    DataManager& game = *DataManager::Instance();
    game.RemainCollectGift--;
    row.CanClaimedFriendGift = false;
    row.IsClaimedFriendGift = true;
    row.CanSendGiftToFriend = game.EndTimeSendGiftToday <= 0;
    callback(true);
  } else if (status == RequestManager::FailedCode || status == RequestManager::InvalidCode) {
    ShowErrorDialog(status == RequestManager::FailedCode ? LocalizationService::ClaimGiftErrorHasNotGift
                                                         : LocalizationService::ClaimGiftErrorHasClaimedGift);
    callback(false);
  }
}

void SocialHandleManager::ShowErrorDialog(const std::string& message) { InfoDialog::Tell("", message); }

void SocialHandleManager::SetupRemainTimeToResetGift() {
  DataManager& data = *DataManager::Instance();
  const auto config = GiftConfig();
  const int64_t now = static_cast<int64_t>(data.ServerTime()), length = config ? config->duration : 0;
  const int64_t end = (length != 0 ? now / length * length + length : 0) + (config ? config->mileStone : 0);
  if (end < 1 || end < now) return;
  data.EndTimeSendGiftToday = end;
  data.RemaingTimeSendGift = static_cast<float>(end - now);
  dailyRemainGift = std::make_unique<Timer>(DailyGiftFrequency, true, false, -1.0F);
  dailyRemainGift->onTick.Add({this, [this](float) {
                                 DataManager& game = *DataManager::Instance();
                                 game.RemaingTimeSendGift =
                                     static_cast<float>(static_cast<double>(game.EndTimeSendGiftToday) - game.ServerTime());
                                 if (game.RemaingTimeSendGift <= 0) OnGiftDayEnded();
                               }});
  dailyRemainGift->Start();
}

void SocialHandleManager::OnGiftDayEnded() {
  DataManager& data = *DataManager::Instance();
  const auto config = GiftConfig();
  if (!config) return;
  dailyRemainGift.reset();
  data.ResetSendFriendGift(config);
  // The new quota lets the player collect gifts that the old one held back.
  for (const auto& [userId, row] : m_socialData)
    row->CanClaimedFriendGift = !row->GiftId.empty() && !row->IsClaimedFriendGift && data.RemainCollectGift > 0;
  SetupRemainTimeToResetGift();
  onQuotasChanged.Raise();
}

// --- invitations ---

void SocialHandleManager::InviteFriend(const std::string& url) {
  InviteFriend(url, LocalizationService::ReferralMessage, LocalizationService::ReferralMessage + "! " + url);
}

void SocialHandleManager::InviteFriend(const std::string& url, const std::string& title, const std::string& message) {
  Outside<ShareSheet>::Get().Open({.title = title, .text = message, .url = url});
}

void SocialHandleManager::OnDeepLink(DeferredDeepLinkingManager& /*sender*/, const DeeplinksData& /*link*/) {
  SubmitInvitation().RunWithoutAwait();
}

Task<> SocialHandleManager::SubmitInvitation() {
  const std::string code = PreferenceManager::GetInvitation();
  const UserProfile& user = DataManager::Instance()->Profile();
  if (code.empty() || GameData::IsOffline() || user.UserId.empty() || user.referralCode.empty()) co_return;
  const bool isOwn = code == user.referralCode;
  if (!isOwn) co_await RequestManager::SubmitInvitationAsync(user.UserId, code);
  if (!IsDestroyed() && PreferenceManager::GetInvitation() == code) PreferenceManager::SetInvitation("");
}

Task<> SocialHandleManager::ClaimReferralReward(Row data, Callback<void(bool)> callback) {
  if (!data) co_return;
  SocialData& row = *data->SocialData;
  if (!row.IsReferralUser || row.IsClaimedReferralGift || !row.CanClaimed || row.IsClaiming) co_return;
  const UnderWay request(row.IsClaiming);
  const int64_t status = co_await Redeem(ClaimKind::Referral, row.UserID);
  if (IsDestroyed() || (status != RequestManager::SuccessfulCode && status != RequestManager::InvalidCode)) co_return;
  row.IsClaimedReferralGift = true;
  callback(status == RequestManager::SuccessfulCode);
}

// --- the rewards of both ---

Task<int64_t> SocialHandleManager::Redeem(ClaimKind kind, std::string subject) {
  const bool isGift = kind == ClaimKind::FriendGift;
  const auto ask = isGift ? RequestManager::ClaimedFriendGiftAsync : AskForReferralReward;
  const std::string name = (isGift ? "present-" : "invitation-") + subject;
  const DataList<RewardData> rewards = RewardsOf(kind);
  const bool hasHadIt = DataManager::Instance()->userData->journal.Has(name);
  *isClaimUnanswered = true;
  int64_t status = co_await ask(subject, name, rewards);
  *isClaimUnanswered = IsDestroyed();
  if (IsDestroyed()) co_return status;  // the player gets the reward when they open the friends, or at the next start
  // If the backend grants a reward a second time, it has lost data. The player doesn't get the reward again.
  if (status == RequestManager::SuccessfulCode && hasHadIt) status = RequestManager::InvalidCode;
  if (status == RequestManager::SuccessfulCode && DataManager::Instance()->Receive(name, rewards))
    DataManager::Instance()->ShowInLobby(rewards);
  co_return status;
}

Task<> SocialHandleManager::FetchLate() {
  const std::shared_ptr<UserData> player = DataManager::Instance()->userData;
  if (!*isClaimUnanswered || GameData::IsOffline()) co_return;
  const auto known = co_await RequestManager::GetUserDataAsync(player->UserId, player->UserPublicId(), false);
  if (IsDestroyed()) co_return;
  *isClaimUnanswered = false;
  DataManager::Instance()->ReceiveLate(*known);
}

}  // namespace ludo
