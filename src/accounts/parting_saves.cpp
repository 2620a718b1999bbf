#include "accounts/parting_saves.h"

#include "data/data_manager.h"
#include "data/models/api_paths.h"
#include "data/models/user_models.h"
#include "data/records/user_data.h"
#include "net/backend/request_manager.h"
#include "net/web/net_util_functions.h"
#include "persistence/cache/cache_service.h"
#include "services/util/util.h"

namespace ludo {
namespace {

constexpr int StrangerCode = 403;

std::shared_ptr<DbManager> PartingDatabase() {
  std::shared_ptr<DbManager> database = CacheService::GetDbManager();
  database->FinishTask();
  database->Execute("CREATE TABLE IF NOT EXISTS Partings (Player TEXT, Level INTEGER, Json TEXT)");
  return database;
}

// Sends the level first, because a server that doesn't know the player refuses this request. The player's account is then on another
// server. The save must not go to this one, where it would create the player anew.
Task<WebResponse> SendPartingSave(std::string userId, std::string level, std::string json) {
  const WebFields form{{"level", level}, {"userId", userId}};
  const WebResponse response = co_await RequestManager::PostRequest(RequestManager::GetUrl(api::SaveUserLevel), form);
  if (!response.Succeed && response.ResponseCode != RequestManager::LoginTimeOut) co_return response;
  co_return co_await RequestManager::PostRequest(RequestManager::GetUrl(api::SaveUserData), json,
                                                 NetUtilFunctions::GetStandartRequestHeaders());
}

}  // namespace

void PartingSaves::Keep(std::shared_ptr<UserDataModel> player) {
  player->InitReferences();
  PartingDatabase()->Execute("INSERT INTO Partings VALUES (?, ?, ?)", {player->Id, player->Level, WriteJson(*player)});
  PartingDatabase()->Execute("DELETE FROM Partings WHERE Player=? AND Json=''", {player->Id});  // the new row also keeps the player's id
}

bool PartingSaves::HasLeft(const std::string& userId) {
  return !PartingDatabase()->QueryRows("SELECT 1 FROM Partings WHERE Player=?", {userId}).empty();
}

Task<> PartingSaves::Deliver() {
  if (!Util::IsInternetReachable()) co_return;
  for (const Database::Row& save : PartingDatabase()->QueryRows("SELECT Player, Level, Json FROM Partings WHERE Json!=''")) {
    const WebResponse response = co_await SendPartingSave(*save[0].AsText(), *save[1].AsText(), *save[2].AsText());
    if (response.ResponseCode == StrangerCode) continue;
    const bool isRefusedForGood =
        response.ResponseCode == RequestManager::LoginTimeOut || response.ResponseCode == RequestManager::MalformedCode;
    if (!isRefusedForGood) NetUtilFunctions::RequireConfirmation(response);
    PartingDatabase()->Execute("UPDATE Partings SET Json='' WHERE Player=? AND Level=? AND Json=?", save);
  }
}

}  // namespace ludo
