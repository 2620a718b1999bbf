#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/localisation/language.h"
#include "data/records/data.h"
#include "net/web/web_response.h"
#include "platform/loop/task.h"
#include "platform/record/record.h"

namespace ludo {

class ProfileManager;
class WebRequest;
struct ChestDataModel;
struct CollectionItemModel;
struct ConfigDataModel;
struct DailyGiftData;
struct FeeMultiplierDataModel;
struct GameboardRewardsDataModel;
struct InvitationUserModel;
struct PlayerModeDataModel;
struct PlayerModeGameModeRewardsDataModel;
struct RewardData;
struct RoomDataModel;
struct RoomGroupDataModel;
struct SocialUserModel;
struct Sprite;
struct SyncDataModel;
struct UserDataModel;

// The game's one client of the backend, with an operation for each endpoint. It adds the headers that every request needs, handles the
// backend's own status codes, and reports failures to analytics. A request that fails makes its task fail, unless its comment says
// otherwise.
class RequestManager {
 public:
  static constexpr int TimeOut = 20;  // seconds for an answer
  static constexpr int SuccessfulCode = 200;
  static constexpr int DuplicateCode = 270;  // the social account belongs to another player
  static constexpr int MalformedCode = 400;  // the backend will never accept this request
  static constexpr int SignedOutCode = 401;  // the log-in has ended while the request was on its way
  static constexpr int LoginTimeOut = 440;   // the player has been opened on another device
  static constexpr int FailedCode = 470;     // the backend refuses the request
  static constexpr int InvalidCode = 471;    // the reward has been claimed before
  static constexpr int FullCode = 507;       // the backend has no room, and the data stays on the device
  static constexpr const char *LudoHeader = "ludo-client", *SessionHeader = "ludo-session", *AppVersion = "version";
  // Headers for two proofs: that the request comes from this installation, and that the player has logged in with a provider.
  static constexpr const char *DeviceHeader = "ludo-device", *TokenHeader = "ludo-token";
  // The id of a request. It stays the same through silent retries, so that the backend repeats its answer instead of refusing a reward that
  // it has just granted. A request that pays a reward has the reward's name as `requestId`, which stays the same after a restart, too.
  static constexpr const char* RequestHeader = "ludo-request";
  // What the device will give the player after the answer, as a GainModel. The backend keeps it until it gets a save that contains it.
  static constexpr const char* GainHeader = "ludo-gain";

  using Rewards = DataList<RewardData>;

  // --- the player ---

  // Gets the player who has one of these ids. If there is none, the backend makes a new player. Status 440 shows the logged-out message,
  // and fails like any answer without an id.
  static Task<std::shared_ptr<UserDataModel>> GetUserDataAsync(std::string userId, std::string userPublicId, bool generateSession);
  // Whether the backend has refused this device in its last answer, because it knows the player only on other devices. Then the backend's
  // data was restored from an earlier time, or this installation has lost its secret. The next start of the app deals with this.
  static bool IsStranger();
  // Gets the player of an account in which this device has logged in. From then on, the player can only be used on this device.
  static Task<std::shared_ptr<UserDataModel>> TakeOverUserAsync(std::string userId);
  // Writes the whole player to the cache and sends it. Does nothing before there is a player.
  static Task<> SaveUserDataAsync();
  // Only sends the player, after this frame's changes have reached the device's disk. One save is sent at a time, and then the newest of
  // those that wait; the task ends when none is left. Status 440 shows the logged-out message; other refusals are logged. This function and
  // the next three send nothing while there is no network.
  static Task<> SaveUserDataAsync(std::shared_ptr<UserDataModel> userDataModel);
  // Call it in every frame. If the last save didn't reach the backend, this saves the player again as soon as there is a network. In a run
  // that began without a network, `CatchUpManager::CatchUp` does this.
  static void SendWhatIsLeft();
  static Task<> SaveUserLevelAsync();
  // Tells the backend in which room the player has an unfinished match. A failure is only logged.
  static Task<> SetLastUncompleteRoomId(std::string userId, std::string lastUncompleteRoomId);
  // Claims the daily gift. The result is the number of seconds until the next one.
  static Task<int> ClaimDailyGiftAsync(const DailyGiftData& dailyGiftData, std::string requestId = {}, Rewards rewards = {});

  // --- invitations and gifts ---

  // Says who has invited the player. False when the backend knows no other player with this code.
  static Task<bool> SubmitInvitationAsync(std::string userId, std::string referralCode);
  static Task<std::shared_ptr<InvitationUserModel>> GetReferralUsersAsync(std::string userId);
  static Task<bool> ClaimInvitationAsync(std::vector<std::string> users, std::string requestId, Rewards rewards = {});
  // The response has status 200 and a `ReceivedGiftModel`, or 470 when the gift can't be sent.
  static Task<WebResponse> SendFriendGiftAsync(std::string senderId, std::string receiverId);
  // The result is the status: 200, 470 when the gift can't be claimed, or 471 when it has been claimed before.
  static Task<int64_t> ClaimedFriendGiftAsync(std::string giftId, std::string requestId, Rewards rewards = {});

  // --- social accounts; `token` is the provider's proof that `socialId` is the player's ---

  struct SyncResult {
    bool succeed = false;
    int64_t code = 0;                     // 200, 270, or 470 when the player has another account with this provider
    std::shared_ptr<SyncDataModel> data;  // whose social account it is; only with 270
    bool isFirstTime = false;
  };
  struct OverrideResult {
    bool succeed = false;
    int64_t code = 0;  // 200, 270 or 470
  };
  static Task<SyncResult> SyncSocialAccount(std::string userId, std::string provider, std::string socialId, std::string token,
                                            std::string nameOfFirst = {}, Rewards rewardsOfFirst = {});
  // Takes the social account from the player `oldUserId`.
  static Task<OverrideResult> OverrideSocialAccount(std::string userId, std::string oldUserId, std::string socialId, std::string provider,
                                                    std::string token);
  // The players to whom these social ids belong; null when the answer can't be read.
  static Task<std::shared_ptr<SocialUserModel>> GetSocialUserAsync(std::string provider, std::string userId,
                                                                   std::vector<std::string> friends);

  // --- content ---

  static Task<std::shared_ptr<ConfigDataModel>> GetConfigDataAsync(std::string userPublicId);
  // Language code name -> key -> text.
  using Texts = std::map<std::string, std::map<std::string, std::string, std::less<>>, std::less<>>;
  static Task<Texts> GetLocalizeDataAsync(std::vector<LanguageCode> languages);
  // Single sections of the configuration.
  static Task<RecordList<FeeMultiplierDataModel>> GetFeeMultiplierData();
  static Task<RecordList<ChestDataModel>> GetChestsAsync();
  static Task<RecordList<PlayerModeDataModel>> GetPlayerModesAsync();
  static Task<RecordList<PlayerModeGameModeRewardsDataModel>> GetPlayerModeGameModeRewardsAsync();
  static Task<RecordList<GameboardRewardsDataModel>> GetGameboardRewardsDataModelAsync();
  static Task<RecordList<RoomDataModel>> GetRoomCitiesAsync();
  static Task<RecordList<RoomGroupDataModel>> GetRoomGroupDatasAsync();
  static Task<RecordList<CollectionItemModel>> GetCollectionItemsAsync();
  // The result is the JSON text of the answer.
  static Task<std::string> GenerateUploadUrlAsynd(std::string fileName);
  // Downloads a picture. The result is null for an empty address.
  static Task<std::shared_ptr<const Sprite>> GetImageAsync(std::string url);

  // --- the transport ---

  static std::string GetUrl(std::string_view path);
  // These add the client's header and version, and for the backend also the device's secret.
  static Task<WebResponse> GetRequest(std::string url, WebFields parameters = {}, WebFields headers = {});
  static Task<WebResponse> PostRequest(std::string url, WebFields form, WebFields headers = {});
  static Task<WebResponse> PostRequest(std::string url, std::string json, WebFields headers = {});
  static void AddClaimHeaders(WebFields& headers, const std::string& requestId, const std::string& name, const Rewards& rewards);
  static void AddSessionHeader(WebFields& headers, const std::string& sessionId);
  // Whether the backend answers a probe within seconds.
  static Task<bool> CheckInternetConnection();
  // Tells analytics that this request has failed.
  static void RequestFailed(std::string_view requestName);

 private:
  static constexpr int SilentRetryCount = 3, SilentRetryDelayInMilliseconds = 1000;
  static constexpr bool LOG_ENABLE = false;

  static WebRequest& Client();
  // For answers that contain a time. If the app has slept while it waited for the answer, this time is wrong, and the request is sent
  // again.
  static Task<WebResponse> GetTimedRequest(std::string url, WebFields parameters);
  static Task<> SendSaves();
  static Task<> SendSave(std::shared_ptr<UserDataModel> userDataModel, Ref<ProfileManager> profile);
  static WebFields WithClientHeaders(const std::string& url, WebFields headers);
  static void SendRequestSilentFailed(const std::string& url);
  static void DebugLog(std::string_view message);
  static void DebugErrorLog(std::string_view message);
};

}  // namespace ludo
