#include "match_ui/finish/play_again_offer.h"

#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "services/util/util.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {

bool PlayAgainOffer::IsWithinReach() {
  const bool isLocal = GameData::Match().gameType == EGameType::MultiplayerLocal;  // and so is the next one
  return isLocal || TutorialManager::ShouldPlayTrainingMatches() || (!GameData::IsOffline() && Util::IsInternetReachable());
}

bool PlayAgainOffer::IsPossible(IGameInfoProvider& match) {
  if (!IsWithinReach()) return false;
  if (match.IsTutorialMatch() || match.IsPlayWithFriendsMatch() || match.IsPlayWithBotsMatch()) return false;
  const DataManager& data = *DataManager::Instance();
  return data.configData->IsGameLooping && !data.CheckIsLevelupAvalible() && !data.CheckRoomUnlockIsAvalible();
}

std::string PlayAgainOffer::PriceText() {
  const int price = GameData::GetGamePrice();
  return LocalizationService::EntryFee + " : " + (price > 0 ? std::to_string(price) : Localize::GetText("!!FREE"));
}

}  // namespace ludo
