#pragma once

#include <memory>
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
// the player chooses between the two. Also keeps the friends and the invited players, with the gifts and rewards between them. This class
// sends all these requests to the backend and pays the rewards. Screens only call it and show the outcome.
class SocialHandleManager : public AManager<SocialHandleManager> {
 public:
  // `needReload`: the player chose the account's profile, and the app restarts next.
  using BindCallback = Callback<void(ELoginResult result, bool needReload, const std::string& details)>;
  using RemoteUser = std::shared_ptr<UserSocialModel>;
  using Row = std::shared_ptr<SocialFriendViewData>;

  // The names that the backend has for the providers.
  static const OrderedMap<ESocialType, std::string> PROVIDER_NAMES;
  // The `details` that a BindCallback gets when the backend didn't answer in time.
  static constexpr const char* TimeOut = "TIME_OUT";

  enum class ClaimKind { FriendGift, Referral };

  // The first is raised when the list of friends has changed, the second when the day's quotas for gifts have changed.
  Event<> onPeopleChanged, onQuotasChanged;

  // Starts the providers, the gift day and the listening for invitations, and sends requests of earlier runs that got no answer. Called
  // once, while the game loads.
  void Init();
  // Call this when the network comes back after a start without one. It does what `Init` had to leave out. `known` is the backend's record
  // of the player.
  void GoOnline(const UserDataModel& known);
  void OnUpdate() override;
  void OnDestroy() override { dailyRemainGift.reset(); }

  // --- accounts ---

  // The provider of this type; none when there is no such provider.
  ISocialService* GetProviders(ESocialType type) const { return m_providers.Get(type); }
  std::vector<ESocialType> GetProviders() const;
  // Whether this provider is started, bound and logged in.
  static bool IsSocialSynced(ESocialType type);
  // Whether the log-in has succeeded, but the backend has not yet answered whether the account can belong to this player.
  static bool IsBinding(ESocialType type);
  // Whether a bind waits for the backend's answer. A restart of the app would lose that answer.
  bool IsAwaitingBackend() const { return isAwaitingBackend; }
  // Whether the account of the last bind had never been bound to a player before.
  bool IsFirstSync() const { return isFirstSync; }

  // Logs in after a short wait. For a type without a provider, `callback` is never called.
  void Login(ESocialType type, ISocialService::LoginHandler callback);
  // Logs in and binds the account to the player. When this is called again before it is done, only the last callback gets the answer.
  void DoBindAccount(ESocialType type, BindCallback callback);
  // Asks the player to confirm the choice between the two profiles, and then carries it out.
  void OverwriteAccountPopup(bool isCurrentProfile, ISocialService& service, ESocialType type, RemoteUser remoteUser);
  // The first gives the account the profile on this device. The second gives this device the account's profile, and restarts the app.
  void OverwriteRemoteProfile(ISocialService& service, ESocialType type, RemoteUser remoteUser);
  void OverwriteCurrentProfile(ISocialService& service, ESocialType type, RemoteUser remoteUser);
  // Gives the player the name and picture of a bound Facebook account, and calls back whether it did. Call it only at a log-in. Otherwise
  // it would overwrite a name that the player has chosen later.
  static void SyncSocialProfile(ISocialService* service, ESocialType type, Callback<void(bool)> callback = nullptr);

  // Logs out of each provider whose log-in now leads to another player, or is unknown to this backend. The settings then offer the log-in
  // again.
  void ForgetLostLogins(const UserDataModel& known);
  // Asks the backend which log-ins lead to the player, and logs out of the others. Also gives the player what they have gained on other
  // devices. Returns false when there is no answer in time.
  Task<bool> CheckLogins();
  void Logout(ESocialType type);
  // Logs out of every provider to which the player is bound and logged in.
  void LogOut();
  // Forgets the player and all preferences, and restarts the app as a new guest.
  void LoginBackToGuestAccount();

  // --- friends and gifts ---

  EFriendSyncStatus SyncStatus() const { return m_syncStatus; }
  // Whether all people of this tab of the friends screen have been fetched since the start. Before that, an empty list says nothing.
  bool IsKnown(ESocialFriendTab tab) const { return tab == ESocialFriendTab::Facebook ? areFriendsKnown : areInvitedKnown; }
  // Friends and invited players by user id, in the order in which they became known.
  const OrderedMap<std::string, std::shared_ptr<SocialData>>& SocialUserData() const { return m_socialData; }
  Task<> SyncFriends();
  // Fetches the invited players. If `SyncFriends` is running, waits for its end first.
  Task<> SyncReferralFriend();
  Task<> GetReferralFriend();
  // Fetches the reward of a claim if the backend's answer to that claim was lost.
  Task<> FetchLate();

  // The settings for gifts among friends: the quotas, and what a gift holds. None when the configuration has no gifts.
  static std::shared_ptr<FriendGiftConfig> GiftConfig();
  // These three do nothing, and don't call back, when the row or the quota doesn't allow it, or the same request is under way.
  Task<> SendFriendGiftFunc(Row data, Callback<void(bool)> callback);
  Task<> ClaimedFriendGiftAsync(Row data, Callback<void(bool)> callback);
  Task<> ClaimReferralReward(Row data, Callback<void(bool)> callback);
  // Works out when the present gift day ends. At that time the quotas for gifts are reset.
  void SetupRemainTimeToResetGift();

  // --- invitations ---

  static void InviteFriend(const std::string& url);
  static void InviteFriend(const std::string& url, const std::string& title, const std::string& message);
  void OnDeepLink(DeferredDeepLinkingManager& sender, const DeeplinksData& link);

 private:
  void OnInit(ISocialService& service, bool result, const std::string& details);
  Routine LoginRoutine(ISocialService* provider, ISocialService::LoginHandler callback);
  void OnBindLogin(ISocialService& service, ELoginResult result, const std::string& details);
  Task<> SyncAccount(ISocialService* service, ESocialType type);
  void ShowProfileConflict(ISocialService& service, ESocialType type, RemoteUser remoteUser);
  Task<> SecureGuestAccount(ISocialService* service, ESocialType type, RemoteUser remoteUser);
  Task<> RecoverRemoteAccount(ISocialService* service, RemoteUser remoteUser);
  // Waits for the backend's answer to a step of a bind. If the request fails or takes too long, the bind has failed, and the result is
  // none.
  template <class T>
  Task<std::optional<T>> AwaitBindRequest(Task<T> request);
  void CompleteBind(ISocialService& service, bool isFirstTime);
  void FailBind(ESocialType type, ELoginResult result, const std::string& details);

  Task<> FetchFriends(ISocialService* provider);
  SocialData& RowOf(const UserSocialModel& model);
  // Asks the backend for a gift or a referral reward, gives it to the player when the backend agrees, and returns the backend's status
  // code. Throws when there is no answer. If the backend had agreed, the player gets the reward later, at the next start at the latest.
  Task<int64_t> Redeem(ClaimKind kind, std::string subject);
  void OnGiftDayEnded();
  static void ShowErrorDialog(const std::string& message);
  // Tells the backend who has invited the player. Each run of the app tries this again until the backend has answered.
  Task<> SubmitInvitation();

  OrderedMap<ESocialType, ISocialService*> m_providers;
  BindCallback m_bindedCallback;
  ESocialType m_bindedType = ESocialType::None;  // the provider of the current bind, set when its log-in has succeeded
  RoutineHandle loggingIn;
  bool isAwaitingBackend = false, isFirstSync = false;

  EFriendSyncStatus m_syncStatus = EFriendSyncStatus::NotSynchronized;
  ISocialService::Friends m_socialUsers;
  OrderedMap<std::string, std::shared_ptr<SocialData>> m_socialData;
  bool areFriendsKnown = false, areInvitedKnown = false;
  std::unique_ptr<Timer> dailyRemainGift;
};

}  // namespace ludo
