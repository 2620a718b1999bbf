#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "accounts/social_service.h"
#include "core/singletons/mono_singleton.h"
#include "core/util/timer.h"
#include "platform/loop/task.h"

namespace ludo {

class DeferredDeepLinkingManager;
struct DeeplinksData;
struct FriendGiftConfig;
struct UserDataModel;
struct UserSocialModel;

enum class EFriendSyncStatus { NotSynchronized, RequireSynchronized, Synchronizing, Synchronized };

// Binds the player to an account of a log-in provider, so that they can go on with another device. If the account already has a profile,
// the player chooses one. Also keeps the friends and the invited players, with the gifts and rewards between them. It sends all requests to
// the backend and pays the rewards; screens only call it and show the outcome.
class SocialHandleManager : public AManager<SocialHandleManager> {
 public:
  // `needReload`: the player chose the other profile, and the app restarts next.
  using BindCallback = Callback<void(ELoginResult result, bool needReload, const std::string& details)>;
  using RemoteUser = std::shared_ptr<UserSocialModel>;
  using Row = std::shared_ptr<SocialFriendViewData>;

  // What the backend calls the providers.
  static const OrderedMap<ESocialType, std::string> PROVIDER_NAMES;
  // The details of a bind to which the backend didn't answer in time.
  static constexpr const char* TimeOut = "TIME_OUT";

  enum class ClaimKind { FriendGift, Referral };

  // The list of friends has changed; the day's quotas for gifts have changed.
  Event<> onPeopleChanged, onQuotasChanged;

  // Starts the providers, the gift day and the listening for invitations, and sends requests of earlier runs that got no answer. Called
  // once, while the game loads.
  void Init();
  // Does for a start without a network what `Init` had to leave out. `known` is the backend's record of the player.
  void GoOnline(const UserDataModel& known);
  void OnUpdate() override;
  void OnDestroy() override { dailyRemainGift.reset(); }

  // --- accounts ---

  // None for a type without a provider.
  ISocialService* GetProviders(ESocialType type) const { return m_providers.Get(type); }
  std::vector<ESocialType> GetProviders() const;
  // Whether this provider is started, bound and logged in.
  static bool IsSocialSynced(ESocialType type);
  // The log-in has succeeded, but the backend has not yet answered whether it can belong to this player.
  static bool IsBinding(ESocialType type);
  // Whether a step of a bind waits for the backend's answer, which a restart would lose.
  bool IsAwaitingBackend() const { return isAwaitingBackend; }
  // Whether the last bind was the first ever of its account.
  bool IsFirstSync() const { return isFirstSync; }

  // Logs in after a short wait. A type without a provider never answers.
  void Login(ESocialType type, ISocialService::LoginHandler callback);
  // Logs in and ties the account to the player. Of several callers, the last one gets the answer.
  void DoBindAccount(ESocialType type, BindCallback callback);
  // Asks once more, then keeps the chosen profile of a conflict.
  void OverwriteAccountPopup(bool isCurrentProfile, ISocialService& service, ESocialType type, RemoteUser remoteUser);
  // The two choices. Either the account gets the profile on this device, or this device goes on with the account's profile, and the app
  // restarts.
  void OverwriteRemoteProfile(ISocialService& service, ESocialType type, RemoteUser remoteUser);
  void OverwriteCurrentProfile(ISocialService& service, ESocialType type, RemoteUser remoteUser);
  // Gives the player the name and picture of a bound Facebook account, and tells whether it did. Only at a log-in: what the player chooses
  // afterwards stays.
  static void SyncSocialProfile(ISocialService* service, ESocialType type, Callback<void(bool)> callback = nullptr);

  // Logs out of each provider whose log-in leads to another player by now, or is unknown to this backend. The settings then offer it again.
  void ForgetLostLogins(const UserDataModel& known);
  // Asks the backend which log-ins lead to the player, and takes what has come late. False when there is no answer in time.
  Task<bool> CheckLogins();
  void Logout(ESocialType type);
  // Logs out of every provider that is synced.
  void LogOut();
  // Forgets the player and all preferences, and restarts the app as a new guest.
  void LoginBackToGuestAccount();

  // --- friends and gifts ---

  EFriendSyncStatus SyncStatus() const { return m_syncStatus; }
  // Friends and invited players by user id, in the order in which they became known.
  const OrderedMap<std::string, std::shared_ptr<SocialData>>& SocialUserData() const { return m_socialData; }
  Task<> SyncFriends();
  // Fetches the invited players: after a running `SyncFriends`, or at once.
  Task<> SyncReferralFriend();
  Task<> GetReferralFriend();
  // Fetches the reward of a claim whose answer was lost.
  Task<> FetchLate();

  // The quotas and what a gift holds; none when the configuration has no gifts.
  static std::shared_ptr<FriendGiftConfig> GiftConfig();
  // These three do nothing, and don't call back, when the row or the quota doesn't allow it, or the same request is under way.
  Task<> SendFriendGiftFunc(Row data, Callback<void(bool)> callback);
  Task<> ClaimedFriendGiftAsync(Row data, Callback<void(bool)> callback);
  Task<> ClaimReferralReward(Row data, Callback<void(bool)> callback);
  // Works out when the gift day ends, and resets the quotas then.
  void SetupRemainTimeToResetGift();

  // --- invitations ---

  static void InviteFriend(const std::string& url);
  static void InviteFriend(const std::string& url, const std::string& title, const std::string& message);
  void OnDeepLink(DeferredDeepLinkingManager& sender, const DeeplinksData& link);

 private:
  // Holds a place in `requestsUnderWay` as long as it lives.
  class RowRequest;

  void OnInit(ISocialService& service, bool result, const std::string& details);
  Routine LoginRoutine(ISocialService* provider, ISocialService::LoginHandler callback);
  void OnBindLogin(ISocialService& service, ELoginResult result, const std::string& details);
  Task<> SyncAccount(ISocialService* service, ESocialType type);
  void ShowProfileConflict(ISocialService& service, ESocialType type, RemoteUser remoteUser);
  Task<> SecureGuestAccount(ISocialService* service, ESocialType type, RemoteUser remoteUser);
  Task<> RecoverRemoteAccount(ISocialService* service, RemoteUser remoteUser);
  // The answer of the backend to a step of a bind. None when the bind is over: the request failed, or took too long.
  template <class T>
  Task<std::optional<T>> AwaitBindRequest(Task<T> request);
  void CompleteBind(ISocialService& service, bool isFirstTime);
  void FailBind(ESocialType type, ELoginResult result, const std::string& details);

  Task<> FetchFriends(ISocialService* provider);
  SocialData& RowOf(const UserSocialModel& model);
  // Asks the backend for a gift or a referral reward, gives it when it is granted, and returns the status. Fails without an answer. If the
  // backend has granted it all the same, the player gets it at the next start.
  Task<int64_t> Redeem(ClaimKind kind, std::string subject);
  void OnGiftDayEnded();
  static void ShowErrorDialog(const std::string& message);
  // Tells the backend who has invited the player, in each run until there is an answer.
  Task<> SubmitInvitation();

  OrderedMap<ESocialType, ISocialService*> m_providers;
  BindCallback m_bindedCallback;
  ESocialType m_bindedType = ESocialType::None;  // once the log-in of a bind has succeeded
  RoutineHandle loggingIn;
  bool isAwaitingBackend = false, isFirstSync = false, isClaimUnanswered = false;

  EFriendSyncStatus m_syncStatus = EFriendSyncStatus::NotSynchronized;
  ISocialService::Friends m_socialUsers;
  OrderedMap<std::string, std::shared_ptr<SocialData>> m_socialData;
  std::set<std::string> requestsUnderWay;
  std::unique_ptr<Timer> dailyRemainGift;
};

}  // namespace ludo
