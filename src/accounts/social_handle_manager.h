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

// Ties the player to an account of a log-in provider, so that another device can take the progress over, and lets the player choose when
// that account already has a profile. Also keeps the friends and the invited players, with the gifts and rewards that pass between them.
// It does all the talking to the backend and pays the rewards; the screens only start things and show the outcome.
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

  // For the list of friends: the people in it have changed; the day's quotas have.
  Event<> onPeopleChanged, onQuotasChanged;

  // Starts the providers, the gift day and the listening for invitations, and takes up what earlier runs left unanswered. Once, while the
  // game loads.
  void Init();
  void OnUpdate() override;
  void OnDestroy() override { dailyRemainGift.reset(); }

  // --- accounts ---

  // None for a type without a provider.
  ISocialService* GetProviders(ESocialType type) const { return m_providers.Get(type); }
  std::vector<ESocialType> GetProviders() const;
  // Whether this provider is started, bound and logged in.
  static bool IsSocialSynced(ESocialType type);
  // The log-in has succeeded, and the backend has yet to answer whether it goes with this player.
  static bool IsBinding(ESocialType type);
  // Whether the last bind was the first ever of its account.
  bool IsFirstSync() const { return isFirstSync; }

  // Logs in after a short wait. A type without a provider never answers.
  void Login(ESocialType type, ISocialService::LoginHandler callback);
  // Logs in and ties the account to the player. Of several callers, the last one gets the answer.
  void DoBindAccount(ESocialType type, BindCallback callback);
  // Asks once more, then keeps the chosen profile of a conflict.
  void OverwriteAccountPopup(bool isCurrentProfile, ISocialService& service, ESocialType type, RemoteUser remoteUser);
  // The two choices: the account goes to the profile on this device; this device goes to the account's profile, and the app restarts.
  void OverwriteRemoteProfile(ISocialService& service, ESocialType type, RemoteUser remoteUser);
  void OverwriteCurrentProfile(ISocialService& service, ESocialType type, RemoteUser remoteUser);
  // Gives the player the name and picture of a bound Facebook account, and tells whether it did. Only at a log-in: what the player chooses
  // afterwards stays.
  static void SyncSocialProfile(ISocialService* service, ESocialType type, Callback<void(bool)> callback = nullptr);

  // Logs out of each provider whose log-in leads to another player by now, or is unknown to this backend. The settings then offer it again.
  void ForgetLostLogins(const UserDataModel& known);
  // Asks the backend for them, for a few seconds, and tells whether it has answered.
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
  // Brings the reward of a claim whose answer was lost.
  Task<> FetchLate();

  // The quotas and what a gift holds; none when the configuration has no gifts.
  static std::shared_ptr<FriendGiftConfig> GiftConfig();
  // These three do nothing, and don't call back, when the row or the quota doesn't allow it, or the same request is under way.
  Task<> SendFriendGiftFunc(Row data, Callback<void(bool)> callback);
  Task<> ClaimedFriendGiftAsync(Row data, Callback<void(bool)> callback);
  Task<> ClaimReferralReward(Row data, Callback<void(bool)> callback);
  // Works out when the gift day ends, and resets the quotas then.
  void SetupRemainTimeToResetGift();

  // Makes a run whole that began without a network. Asked again until the backend answers.
  Task<> CatchUp();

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
  // Asks for a gift or a referral reward, gives it when it is granted, and tells the status. Without a verdict it fails; what was granted
  // all the same comes with the next start.
  Task<int64_t> Redeem(ClaimKind kind, std::string subject);
  void OnGiftDayEnded();
  static void ShowErrorDialog(const std::string& message);
  // Tells the backend who has invited the player, once it knows them, and in each run until it has answered.
  Task<> SubmitInvitation();

  OrderedMap<ESocialType, ISocialService*> m_providers;
  BindCallback m_bindedCallback;
  ESocialType m_bindedType = ESocialType::None;  // once the log-in of a bind has succeeded
  RoutineHandle loggingIn;
  bool isAwaitingBackend = false, isFirstSync = false, isClaimUnanswered = false;
  bool isOutdated = false;  // this run plays by an older configuration or copy of the player than there is, and ends as soon as it may
  double nextCatchUp = 0, restingSince = 0;

  EFriendSyncStatus m_syncStatus = EFriendSyncStatus::NotSynchronized;
  ISocialService::Friends m_socialUsers;
  OrderedMap<std::string, std::shared_ptr<SocialData>> m_socialData;
  std::set<std::string> requestsUnderWay;
  std::unique_ptr<Timer> dailyRemainGift;
};

}  // namespace ludo
