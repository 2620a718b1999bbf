#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/models/api_paths.h"
#include "data/models/user_models.h"
#include "data/records/rewards.h"
#include "data/records/user_data.h"
#include "net/backend/config.h"
#include "net/backend/request_manager.h"
#include "net/web/net_util_functions.h"
#include "persistence/cache/cache_service.h"
#include "platform/base/app_static.h"
#include "platform/base/log.h"
#include "platform/loop/time.h"
#include "services/startup/profile_manager.h"
#include "services/util/util.h"

namespace ludo {
namespace {

// The newest save that waits to be sent, with the run that made it: before it is sent, the app may restart with another player.
struct PlayerSave {
  std::shared_ptr<UserDataModel> model;
  Ref<ProfileManager> profile;
};
AppStatic<std::optional<PlayerSave>> nextSave;
AppStatic<Task<>> sendingSaves;
AppStatic<bool> isStranger;
AppStatic<std::optional<double>> nextTry;  // when to send the player again; none when the backend has the newest save
constexpr double SecondsBetweenTries = 60;

// Nothing is sent until the app knows that the backend has no newer copy of the player. So of two saves, the one with the higher number is
// always the newer one.
bool CanUpload() { return !GameData::IsOffline() && Util::IsInternetReachable() && !Config::HOST_URL().empty(); }

// None while the app starts. A log-in that began before a restart goes on after it, and may ask for the player before they are loaded.
std::shared_ptr<UserData> LoadedPlayer() {
  const DataManager* manager = DataManager::Instance();
  return manager && manager->userData && manager->userData->userDataInited ? manager->userData : nullptr;
}

// Signing out deletes the player from the device. An answer from before a restart may be about another account, so it must not do this.
void SignOutUnlessRestarted(const Ref<ProfileManager>& profile) {
  if (profile) profile->HandleWebResponse();
}

void NoteWhetherStranger(const WebResponse& response) {
  *isStranger = response.Json()["error"].ToScalar().AsText() == std::string(api::Stranger);
}

void LogUnlessSucceeded(const WebResponse& response) {
  if (response.Succeed) return;
  const bool isFull = response.ResponseCode == RequestManager::FullCode;
  Log::Write(isFull ? LogLevel::Warning : LogLevel::Error, response.Url + ": " + response.Error);
}

std::shared_ptr<UserDataModel> ReadPlayer(const WebResponse& response) {
  auto user = NetUtilFunctions::GetResponseObjectFromJson<UserDataModel>(response);
  if (!user || user->Id.value_or("").empty()) throw DataError("The answer names no player");
  return user;
}

}  // namespace

Task<std::shared_ptr<UserDataModel>> RequestManager::GetUserDataAsync(std::string userId, std::string userPublicId, bool generateSession) {
  const Ref<ProfileManager> profile = ProfileManager::Instance();
  WebFields parameters;
  if (!userPublicId.empty()) parameters.Add("userPublicId", userPublicId);
  if (!userId.empty()) parameters.Add("userId", userId);
  if (generateSession && profile) parameters.Add("sessionId", profile->CreateSessionId());
  const WebResponse response = co_await GetTimedRequest(GetUrl(api::GetUser), parameters);
  NoteWhetherStranger(response);
  if (!response.Succeed) RequestFailed("getUser");
  try {
    if (response.ResponseCode == LoginTimeOut) {
      // The player may have gone on here without a network since the last save. So this device sends its stored player. The backend adds
      // the rewards in it that are new to the backend.
      if (const auto stored = CacheService::GetUserDataModel(false))
        PostRequest(GetUrl(api::SaveUserData), WriteJson(*stored), NetUtilFunctions::GetStandartRequestHeaders()).RunWithoutAwait();
      SignOutUnlessRestarted(profile);
    } else {
      NetUtilFunctions::HandleRsponse(response);
    }
    co_return ReadPlayer(response);
  } catch (const std::exception& error) {
    Log::Error(std::string("GetUserDataAsync : ") + error.what());
    throw;
  }
}

bool RequestManager::IsStranger() { return *isStranger; }

Task<std::shared_ptr<UserDataModel>> RequestManager::TakeOverUserAsync(std::string userId) {
  WebFields parameters;
  parameters.Add("userId", userId);
  const WebResponse response = co_await GetTimedRequest(GetUrl(api::GetUser), parameters);
  NetUtilFunctions::HandleRsponse(response);
  co_return ReadPlayer(response);
}

Task<> RequestManager::SaveUserDataAsync() {
  const std::shared_ptr<UserData> player = LoadedPlayer();
  if (!player) co_return;
  // Only a save that can be sent gets a new number. So an older copy of the player keeps its lower number, however long it is played
  // offline.
  if (CanUpload()) player->saveNumber++;
  // The cache gives the models their ids, which are then sent along.
  std::shared_ptr<UserDataModel> model = DataManager::GetUserDataModel(*player);
  CacheService::SaveUserData(model, GameData::IsOffline());
  co_await SaveUserDataAsync(model);
}

Task<> RequestManager::SaveUserDataAsync(std::shared_ptr<UserDataModel> userDataModel) {
  *nextTry = Time::UnscaledNow();  // if there is no network now, send it as soon as there is one
  if (!CanUpload()) co_return;
  *nextSave = {std::move(userDataModel), ProfileManager::Instance()};
  if (!*sendingSaves || sendingSaves->IsCompleted()) *sendingSaves = SendSaves();
  const Task<> sending = *sendingSaves;
  co_await sending;
}

Task<> RequestManager::SendSaves() {
  while (*nextSave) {
    const PlayerSave save = *std::exchange(*nextSave, std::nullopt);
    co_await CacheService::Saved();
    if (*nextSave) continue;  // a newer save has come, and has to reach the disk first
    if (!CanUpload()) co_return;
    *nextTry = Time::UnscaledNow() + SecondsBetweenTries;
    co_await SendSave(save.model, save.profile);
  }
}

void RequestManager::SendWhatIsLeft() {
  const bool isSending = *sendingSaves && !sendingSaves->IsCompleted();
  if (*nextTry && Time::UnscaledNow() >= **nextTry && !isSending && CanUpload()) DataManager::Instance()->SaveUserData();
}

Task<> RequestManager::SendSave(std::shared_ptr<UserDataModel> userDataModel, Ref<ProfileManager> profile) {
  WebFields headers = NetUtilFunctions::GetStandartRequestHeaders();
  if (profile) AddSessionHeader(headers, profile->SessionId());
  const WebResponse response = co_await PostRequest(GetUrl(api::SaveUserData), WriteJson(*userDataModel), headers);
  NoteWhetherStranger(response);
  const bool isRefused = response.ResponseCode >= 400 && response.ResponseCode < 500;
  // The log-in page of a public Wi-Fi answers every request with success, but stores nothing.
  const bool isTaken = response.Succeed && std::holds_alternative<JsonResult>(response.Result);
  if (isTaken || isRefused) nextTry->reset();
  if (response.ResponseCode == LoginTimeOut)
    SignOutUnlessRestarted(profile);
  else
    LogUnlessSucceeded(response);
}

Task<> RequestManager::SaveUserLevelAsync() {
  const std::shared_ptr<UserData> player = LoadedPlayer();
  if (!player || !CanUpload()) co_return;
  const WebFields form{{"level", std::to_string(player->level)}, {"userId", player->UserId}};
  const WebResponse response = co_await PostRequest(GetUrl(api::SaveUserLevel), form);
  if (!response.Succeed) RequestFailed("saveUser");
  NetUtilFunctions::HandleRsponse(response);
}

Task<> RequestManager::SetLastUncompleteRoomId(std::string userId, std::string lastUncompleteRoomId) {
  if (!CanUpload() || userId.empty()) co_return;
  // The backend must not hear of the match before it has the save with the entry fee. If that save fails, the next one brings both.
  co_await CacheService::Saved();
  if (const Task<> sending = *sendingSaves) co_await sending;
  if (*nextTry || !CanUpload()) co_return;
  // Sending the save can take a while, in which the match may have ended.
  const DataManager* manager = DataManager::InstanceIfAny();
  if (manager && manager->userData && manager->userData->lastUncompleteRoomId != lastUncompleteRoomId) co_return;
  const WebFields form{{"userId", userId}, {"lastUncompleteRoomId", lastUncompleteRoomId}};
  LogUnlessSucceeded(co_await PostRequest(GetUrl(api::SetLastUncompleteRoomIdPath), form, NetUtilFunctions::GetFormRequestHeaders()));
}

Task<int> RequestManager::ClaimDailyGiftAsync(const DailyGiftData& dailyGiftData, std::string requestId, Rewards rewards) {
  const std::string giftId = dailyGiftData.id;
  const WebFields form{{"userId", DataManager::Instance()->userData->UserId}, {"giftId", giftId}};
  WebFields headers = NetUtilFunctions::GetFormRequestHeaders();
  AddClaimHeaders(headers, requestId, requestId, rewards);
  const WebResponse response = co_await PostRequest(GetUrl(api::ClaimDailyGift), form, headers);
  NetUtilFunctions::HandleRsponse(response);
  co_return NetUtilFunctions::GetResponseValueFromJson<int>(response);
}

}  // namespace ludo
