/*
 * Decides whether another match can follow the one that has ended, describes that match and works
 * out its fee. The last match is read from GameData, so it must still be there when these methods
 * run. NextMatch copies its settings and replaces those that no longer fit, and PriceText hands
 * the result to Price.
 */
#include "match_ui/finish/play_again_offer.h"

#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/modes.h"
#include "data/game_data.h"
#include "data/models/user_models.h"
#include "data/records/building.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "services/util/util.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {

bool PlayAgainOffer::IsWithinReach() {
  const bool isLocal = GameData::Match().gameType == EGameType::MultiplayerLocal;  // then the next match needs no connection either
  // The connection matters only when neither exception applies, and then both the game's own
  // offline state and the network check must allow it.
  return isLocal || TutorialManager::ShouldPlayTrainingMatches() || (!GameData::IsOffline() && Util::IsInternetReachable());
}

bool PlayAgainOffer::IsPossible(IGameInfoProvider& match) {
  if (!IsWithinReach()) return false;
  if (match.IsTutorialMatch() || match.IsPlayWithFriendsMatch() || match.IsPlayWithBotsMatch()) return false;
  const DataManager& data = *DataManager::Instance();
  return data.configData->IsGameLooping && !data.CheckIsLevelupAvalible() && !data.CheckRoomUnlockIsAvalible();
}

namespace {

// Only the two types named here carry over. After a match against the computer, for example, the
// next one is a training match while those are due, and otherwise an online match.
EGameType TypeOfNextMatch() {
  const EGameType last = GameData::Match().gameType;
  if (last == EGameType::Multiplayer || last == EGameType::MultiplayerLocal) return last;
  return TutorialManager::ShouldPlayTrainingMatches() ? EGameType::Training : EGameType::Multiplayer;
}

}  // namespace

MatchStartModel PlayAgainOffer::NextMatch() {
  const DataManager& data = *DataManager::Instance();
  const LudoGameStartData& last = GameData::Match();
  const bool wasFree =
      last.gameType == EGameType::Tutorial || last.gameType == EGameType::VersusAI || last.gameType == EGameType::MultiplayerWithFriends;
  const auto stakesOf = [&](PlayerModeType players) { return data.GetFeeMultiplierData(players, last.RulesId()); };
  PlayerModeType players = last.playerMode;
  int playersCount = last.playersCount;
  std::string stake = last.FeeMultiplierId();
  // Without both records there is no stake to compare, so such a match does not count as past and
  // keeps its stake id.
  const bool isPast = last.gameMode && last.feeMultiplier && !FindById(stakesOf(players), stake);
  // A paid match keeps its number of players as long as that mode still has stakes. If only its
  // own stake is gone, just the stake is replaced.
  if (wasFree || (isPast && stakesOf(players).empty())) {
    if (const auto usual = data.configData->GetDefaultPlayerMode()) players = usual->playerModeType;
    // The count must follow the mode, which may have changed on the line before.
    playersCount = players == PlayerModeType::TwoPlayer ? 2 : 4;
  }
  if (wasFree || isPast) {
    // Looked up again, because `players` may differ by now. With no stakes at all, the id stays
    // empty.
    const auto stakes = stakesOf(players);
    stake = stakes.empty() ? "" : stakes[0]->id;
  }
  MatchStartModel next;
  next.GameType = static_cast<int>(TypeOfNextMatch());
  next.PlayersCount = playersCount;
  next.PlayerMode = static_cast<int>(players);
  next.GameModeId = last.GameModeId();
  next.Rules = last.gameMode ? last.gameMode->GameLogicSetup->AllRules() : last.RulesId();
  next.FeeMultiplierId = stake;
  return next;
}

// Fills a temporary start record so that the fee comes from the same Price method as that of a
// real match. The city is the user's current room, not the one of the last match.
int PlayAgainOffer::Price(const MatchStartModel& match) {
  const DataManager& data = *DataManager::Instance();
  LudoGameStartData start;
  start.city = GameData::CurrentRoom();
  start.gameMode = data.GetGameModeData(match.GameModeId);
  start.feeMultiplier = data.GetFeeMultiplierData(match.FeeMultiplierId, static_cast<PlayerModeType>(match.PlayerMode), match.GameModeId);
  return start.Price();
}

std::string PlayAgainOffer::PriceText() {
  const int price = Price(NextMatch());
  // A price of zero or less shows the localised word for free instead of a number.
  return LocalizationService::EntryFee + " : " + (price > 0 ? std::to_string(price) : Localize::GetText("!!FREE"));
}

}  // namespace ludo
