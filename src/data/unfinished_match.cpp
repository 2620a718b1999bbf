#include "data/unfinished_match.h"

#include "core/localisation/localize.h"
#include "core/localisation/localize_keys.h"
#include "core/ui/info_dialog.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "data/models/user_models.h"
#include "data/records/match_start.h"
#include "data/records/rewards.h"
#include "data/records/user_data.h"
#include "net/backend/request_manager.h"
#include "persistence/cache/cache_service.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/app_static.h"
#include "platform/object/scenes.h"
#include "platform/record/record_json.h"

namespace ludo {
namespace {

// Whether the player's last attempt to go back to their match has failed.
AppStatic<bool> hasReturnFailed;

bool IsOnThisDevice(const std::string& roomName) { return roomName == UnfinishedMatch::OfflineRoomName; }

void SetWaiting(const std::string& match) {
  DataManager::Instance()->userData->waitingMatch = match;
  CacheService::SaveWaitingMatch(match);
}

std::shared_ptr<MatchStartModel> Read(const std::string& match) {
  try {
    return ReadRecord<MatchStartModel>(std::string_view(match));
  } catch (const DataError&) {
    return nullptr;
  }
}

// Forgets a match on one device alone whose table is missing, because it can't go on without one. If it was played on this device, the
// player gets back what it has cost.
void ForgetLostMatch() {
  const auto match = Read(DataManager::Instance()->userData->unfinishedMatch);
  UnfinishedMatch::Forget(true);
  const std::string here = PreferenceManager::GetInstallationId();
  const bool wasOurs = match && !here.empty() && match->TableId.starts_with(here);
  // `GiveBack` also saves the record, which no longer names the match. So the next start doesn't pay again.
  if (wasOurs) return DataManager::Instance()->GiveBack(match->PaidCoins, match->PaidGems, match->TableId);
  DataManager::Instance()->SaveUserData();
}

// Whether the stored table belongs to the prepared match. If the disk was full, it can belong to an earlier match.
bool HasTableOfMatch() {
  const LudoGameStartData& match = GameData::Match();
  return match.tableId == PreferenceManager::GetMatchTableId() && UnfinishedMatch::HasStoredTable(match.gameType);
}

void AskWhetherToGiveUp() {
  using Texts = LocalizeConstant;
  const auto stay = [] { DialogManager::Instance()->Hide<InfoDialog>(); };
  const auto quit = [] {
    UnfinishedMatch::Forget(false);
    DataManager::Instance()->SaveUserData();
    DialogManager::Instance()->Hide<InfoDialog>();
  };
  const auto match = Read(DataManager::Instance()->userData->unfinishedMatch);
  const bool isFree = match && match->PaidCoins == 0;
  DialogManager::Instance()->Show<InfoDialog>(InfoDialog::ConstructParameters(
      Localize::GetText(Texts::QUIT_TITLE), Localize::GetText(isFree ? "roomQuitTitle" : Texts::QUIT_DESCRIPTION),
      Localize::GetText(Texts::STAY), stay, Localize::GetText(Texts::QUIT), quit, true));
}

}  // namespace

bool UnfinishedMatch::HasStoredTable(EGameType gameType) {
  try {
    return (gameType == EGameType::Tutorial ? PreferenceManager::GetTutorialMatchState() : PreferenceManager::GetLastMatchState())
        .has_value();
  } catch (const std::exception& error) {
    Log::Warning(std::string("The stored match can't be read: ") + error.what());
    return false;
  }
}

bool UnfinishedMatch::Prepare() {
  DataManager& data = *DataManager::Instance();
  const UserData& user = *data.userData;
  *hasReturnFailed = false;
  if (!data.RestoreMatch(user.unfinishedMatch, user.lastUncompleteRoomId)) return false;
  if (!IsOnThisDevice(user.lastUncompleteRoomId) || HasTableOfMatch()) return true;
  if (user.waitingMatch.empty()) return false;
  ForgetLostMatch();
  return Prepare();
}

void UnfinishedMatch::ReturnFailed() { *hasReturnFailed = true; }

bool UnfinishedMatch::Offer(Callback<void(std::string)> leaveFor) {
  const UserData& user = *DataManager::Instance()->userData;
  if (!user.HasUncompleteGame() || IsOnThisDevice(user.lastUncompleteRoomId)) return false;
  const bool staysHere = !leaveFor, canGiveUp = staysHere && *hasReturnFailed;
  const auto later = [=] {
    DialogManager::Instance()->Hide<InfoDialog>();
    if (!staysHere) leaveFor("MainScreen");
  };
  const auto goBack = [=] {
    if (!Prepare()) {
      Drop();
      return later();
    }
    DialogManager::Instance()->Hide<InfoDialog>();
    staysHere ? Scenes::Load("Ludo") : leaveFor("Ludo");
  };
  DialogManager::Instance()->Show<InfoDialog>(
      InfoDialog::ConstructParameters("", Localize::GetText("!!MATCH_WAITS"), Localize::GetText("continue"), goBack,
                                      Localize::GetText(canGiveUp ? LocalizeConstant::QUIT : "!!LATER"),
                                      canGiveUp ? Callback<void()>(AskWhetherToGiveUp) : Callback<void()>(later), staysHere));
  return true;
}

void UnfinishedMatch::MakeWay() {
  UserData& user = *DataManager::Instance()->userData;
  if (IsOnThisDevice(user.lastUncompleteRoomId)) return;
  // Remove the table of an earlier match. It is still there if the app ended together with that match.
  PreferenceManager::SetLastMatchState(std::nullopt);
  if (!user.HasUncompleteGame()) return;
  SetWaiting(user.lastUncompleteRoomId + "\n" + user.unfinishedMatch);
  user.SetUnfinishedMatch("", "");
  DataManager::Instance()->SaveUserData();
}

void UnfinishedMatch::KeepOwnFacts() {
  std::string& named = DataManager::Instance()->userData->unfinishedMatch;
  // The match may be over by now, here or on another device. Then the record may name another match, which must stay.
  if (const auto match = Read(named); match && match->TableId == GameData::Match().tableId) named = WriteJson(DataManager::DescribeMatch());
  DataManager::Instance()->SaveUserData();
}

void UnfinishedMatch::Forget(bool wasOnThisDevice) {
  PreferenceManager::SetLastMatchState(std::nullopt);
  UserData& user = *DataManager::Instance()->userData;
  // The match that was set aside is back already.
  if (wasOnThisDevice && user.HasUncompleteGame() && !IsOnThisDevice(user.lastUncompleteRoomId)) return;
  const std::string waiting = wasOnThisDevice ? user.waitingMatch : "";
  const size_t end = waiting.find('\n');
  if (!waiting.empty()) SetWaiting("");
  if (end != std::string::npos)
    user.SetUnfinishedMatch(waiting.substr(0, end), waiting.substr(end + 1));
  else if (user.HasUncompleteGame())
    user.SetUnfinishedMatch("", "");
}

// The refund has the name of the match's prize. So the player can't get the prize on another device as well.
void UnfinishedMatch::GiveBack() {
  if (!DataManager::Instance()->userData->HasUncompleteGame()) return;
  const LudoGameStartData& match = GameData::Match();
  DataList<RewardData> paid;
  for (const auto& [type, amount] : {std::pair(RewardType::Coin, match.paidCoins), std::pair(RewardType::Gem, match.paidGems)})
    if (amount > 0) paid.emplace_back(std::make_shared<RewardData>())->Init(type, amount);
  Forget(false);
  DataManager::Instance()->Receive(LudoGameStartData::PrizeOf(match.tableId), paid);
}

void UnfinishedMatch::ForgetPaid(const std::string& gain) {
  const UserData& user = *DataManager::Instance()->userData;
  const auto isOf = [&](const std::string& match) {
    const auto model = Read(match);
    return model && !model->TableId.empty() && gain == LudoGameStartData::PrizeOf(model->TableId);
  };
  if (isOf(user.unfinishedMatch)) Forget(false);
  if (const size_t end = user.waitingMatch.find('\n'); end != std::string::npos && isOf(user.waitingMatch.substr(end + 1))) SetWaiting("");
}

void UnfinishedMatch::Drop() {
  const UserData& user = *DataManager::Instance()->userData;
  if (user.HasUncompleteGame()) PreferenceManager::SetTutorialMatchState(std::nullopt);
  if (IsOnThisDevice(user.lastUncompleteRoomId)) return ForgetLostMatch();
  const bool isNamed = user.HasUncompleteGame();
  Forget(!isNamed);
  if (isNamed) DataManager::Instance()->SaveUserData();
}

}  // namespace ludo
