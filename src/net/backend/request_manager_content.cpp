/*
 * Fetches the game's content: the configuration, its single sections, texts, pictures, and the
 * answer that is needed for an upload. Each operation sends a GET request through RequestManager
 * and turns the answer into models, text or a sprite. The sections share two templates, which
 * differ in whether the status is checked before the body is read. The configuration also sets the
 * server's time, so it takes the timed request, which drops answers that are too old.
 */
#include <nlohmann/json.hpp>

#include "data/models/api_paths.h"
#include "data/models/config_models.h"
#include "net/backend/request_manager.h"
#include "net/web/net_util_functions.h"
#include "platform/base/log.h"
#include "platform/draw/sprite.h"
#include "platform/web/http.h"

namespace ludo {
namespace {

// The status is checked before the body is read, so a refused request fails because of its status
// and not because its body is no list.
template <class Model>
Task<RecordList<Model>> GetSection(api::Path path) {
  const WebResponse response = co_await RequestManager::GetRequest(RequestManager::GetUrl(path));
  NetUtilFunctions::HandleRsponse(response);
  co_return NetUtilFunctions::GetResponseListFromJson<Model>(response);
}

// Doesn't check the status, because reading a body that is no list fails anyway.
template <class Model>
Task<RecordList<Model>> GetSectionUnchecked(api::Path path) {
  co_return NetUtilFunctions::GetResponseListFromJson<Model>(co_await RequestManager::GetRequest(RequestManager::GetUrl(path)));
}

}  // namespace

// The public id is optional, and an empty one is left out of the query.
Task<std::shared_ptr<ConfigDataModel>> RequestManager::GetConfigDataAsync(std::string userPublicId) {
  WebFields parameters;
  if (!userPublicId.empty()) parameters.Add("userPublicId", userPublicId);
  const WebResponse response = co_await GetTimedRequest(GetUrl(api::GetConfigData), parameters);
  // This only tells analytics. The task fails at HandleRsponse below, inside the try block, so
  // that the error is logged as well.
  if (!response.Succeed) RequestFailed("getConfigData");
  try {
    NetUtilFunctions::HandleRsponse(response);
    auto config = NetUtilFunctions::GetResponseObjectFromJson<ConfigDataModel>(response);
    // An answer can be readable and still lack the configuration itself. This check comes before
    // the server's time is set, so such an answer doesn't touch the time.
    if (!config->ConfigModel) throw DataError("The answer is no configuration");
    config->SetServerTime(config->ServerTime);
    co_return config;
  } catch (const std::exception& error) {
    Log::Error(std::string("GetConfigDataAsync : ") + error.what());
    throw;
  }
}

Task<RequestManager::Texts> RequestManager::GetLocalizeDataAsync(std::vector<LanguageCode> languages) {
  WebFields parameters;
  // A reference into the parameters, so the loop below writes the query value in place.
  std::string& codes = parameters["langs"];
  // Joins the names with commas: for A, B and C the value grows from "A" to "A,B" to "A,B,C". An
  // empty list sends an empty value.
  for (LanguageCode language : languages) codes.append(codes.empty() ? "" : ",").append(EnumName(language));
  const WebResponse response = co_await GetRequest(GetUrl(api::GetLocalizeData), parameters);
  NetUtilFunctions::HandleRsponse(response);
  // The conversion throws if the JSON isn't an object of objects with text values, and the task
  // fails with it.
  co_return NetUtilFunctions::GetResponseObject(response).Value.Json().get<Texts>();
}

Task<RecordList<FeeMultiplierDataModel>> RequestManager::GetFeeMultiplierData() {
  return GetSection<FeeMultiplierDataModel>(api::GetFeeMultipliers);
}

Task<RecordList<ChestDataModel>> RequestManager::GetChestsAsync() { return GetSection<ChestDataModel>(api::GetChests); }

// For this section and the next two, a failed status shows itself only when the body can't be read
// as a list.
Task<RecordList<PlayerModeDataModel>> RequestManager::GetPlayerModesAsync() {
  return GetSectionUnchecked<PlayerModeDataModel>(api::GetPlayerModes);
}

Task<RecordList<PlayerModeGameModeRewardsDataModel>> RequestManager::GetPlayerModeGameModeRewardsAsync() {
  return GetSectionUnchecked<PlayerModeGameModeRewardsDataModel>(api::GetPlayerModeGameModeRewards);
}

Task<RecordList<GameboardRewardsDataModel>> RequestManager::GetGameboardRewardsDataModelAsync() {
  return GetSectionUnchecked<GameboardRewardsDataModel>(api::GetGameboardRewards);
}

Task<RecordList<RoomDataModel>> RequestManager::GetRoomCitiesAsync() { return GetSection<RoomDataModel>(api::GetRoomCities); }

Task<RecordList<RoomGroupDataModel>> RequestManager::GetRoomGroupDatasAsync() { return GetSection<RoomGroupDataModel>(api::GetRoomGroups); }

Task<RecordList<CollectionItemModel>> RequestManager::GetCollectionItemsAsync() {
  return GetSection<CollectionItemModel>(api::GetCollectionItems);
}

Task<std::string> RequestManager::GenerateUploadUrlAsynd(std::string fileName) {
  // Escaped, so that a character such as "&" in the file name can't begin another parameter.
  const WebFields parameters{{"fileName", Http::Escape(fileName)}};
  const WebResponse response = co_await GetRequest(GetUrl(api::GenerateUploadUrl), parameters);
  co_return NetUtilFunctions::GetResponseObject(response).Content;
}

Task<SpritePtr> RequestManager::GetImageAsync(std::string url) {
  if (url.empty()) co_return nullptr;
  // The address is used as it is, without GetUrl, because pictures may lie on another host.
  const WebResponse response = co_await GetRequest(url);
  NetUtilFunctions::HandleRsponse(response);
  // A successful answer can still hold something else than a picture, such as JSON. Then the task
  // fails with the address in the error.
  const auto* picture = std::get_if<TextureResult>(&response.Result);
  if (!picture) throw InvalidCastError(url + ": the answer is no picture");
  co_return Sprite::Whole(picture->Content, url);
}

}  // namespace ludo
