/*
 * Prepares an offline match while the loading bar fills, then opens the match scene. The start
 * begins a routine that first fills in the configuration and the player, then settles mode, number
 * of players and stake, and only then moves the bar. The wishes in the shared options go before
 * what the player chose last, and they count for one match.
 */
#include "app/match_starter.h"

#include <algorithm>

#include "data/content/config_sections.h"
#include "data/data_manager.h"
#include "data/game_data.h"
#include "data/models/config_document.h"
#include "data/records/building.h"
#include "engine/room/room_properties.h"
#include "match/controller/ludo_game_controller.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/loop/time.h"
#include "platform/object/scenes.h"

namespace ludo {

void MatchStarter::OnStart() { StartRoutine(Load()); }

Routine MatchStarter::Load() {
  constexpr float loadingTime = 0.7F;
  PrepareMatch();
  // The bar shows the passed share of the time: after 0.35 of 0.7 seconds it is half full. The
  // preparation is already done by then, so this wait is only for the eye.
  for (float passed = 0; passed < loadingTime; passed += Time::Delta()) {
    progress->SetValue(passed / loadingTime);
    co_yield NextFrame();
  }
  Scenes::Load("Ludo");
}

void MatchStarter::PrepareMatch() {
  DataManager& data = *DataManager::Instance();
  LoadWhatMatchesNeed();
  data.InitUserData();
  UserData& user = *data.userData;
  // Taking the options also empties them, so that the next match follows the player's own choice
  // again.
  const StartOptions wanted = std::exchange(*options, {});
  // A stored match would go on with the rules of the one that is asked for.
  if (!wanted.gameMode.empty() || wanted.playersCount) PreferenceManager::SetLastMatchState(std::nullopt);
  // Without that its end would be booked once more in every life that finds it.
  const auto stored = PreferenceManager::GetLastMatchState();
  // A stored room counts as unfinished only if its property says that the game has started.
  // Without a stored room or that property, the player's record stays as it is.
  const Scalar* isStarted = stored ? stored->Find(PropertyName(ECustomRoomProperties::GameStarted)) : nullptr;
  if (isStarted && *isStarted == Scalar(true)) user.lastUncompleteRoomId = LudoGameController::OfflineRoomName;
  if (!GameData::CurrentRoom()) GameData::CurrentRoom() = data.configData->roomsData.front();

  // A wished mode is found by its displayed name, the player's own by its id. If neither is found,
  // the default mode steps in.
  auto gameMode = FindFirst(data.configData->gameModesData, [&](const GameModeData& mode) {
    return wanted.gameMode.empty() ? mode.id == user.gameModeId : mode.displayName == wanted.gameMode;
  });
  if (!gameMode) gameMode = FindFirst(data.configData->gameModesData, [](const GameModeData& mode) { return mode.IsDefault; });
  PlayerModeType players = user.playerMode;
  // Any wished number but 2 means four players, so 3 gives a match of four.
  if (wanted.playersCount) players = *wanted.playersCount == 2 ? PlayerModeType::TwoPlayer : PlayerModeType::FourPlayers;
  auto playerMode = data.GetPlayerModeData(players);
  auto stakes = data.GetFeeMultiplierData(players, gameMode->id);
  // The first stake on the list is used. If the list is empty, the setup gets an empty id and no
  // stake.
  auto stake = stakes.empty() ? nullptr : stakes[0];
  const int count = players == PlayerModeType::TwoPlayer ? 2 : 4;

  user.SetPlaySetupWithMultiplier(EGameType::MultiplayerLocal, count, players, gameMode->id, stake ? stake->id : "", "", false);
  data.SetUpGameStartData(EGameType::MultiplayerLocal, count, gameMode, playerMode, stake, nullptr);
  user.coins = std::max(user.coins, GameData::GetGamePrice());  // there is no shop yet that could help
}

// There is no real loading yet, which fetches the configuration and the player.
void MatchStarter::LoadWhatMatchesNeed() {
  DataManager& data = *DataManager::Instance();
  UserData& user = *data.userData;
  // Once there are bot players, the configuration counts as loaded, and a later match leaves the
  // player's fields below untouched.
  if (!data.configData->aiPlayersData.empty()) return;
  FillMatches(*data.configData, *ReadConfigDocument());
  data.SetABTestCountDownTime(2);  // nobody but bots will come
  user.userPublicId = PreferenceManager::GetUserPublicId();
  if (user.userPublicId.empty()) user.userPublicId = "player";
  if (user.playerName.empty()) user.playerName = DataManager::GeneratePlayerRandomName();
  user.finishedMatchesCount = PreferenceManager::GetPlayedMatchesCount();
  user.InitBotDiceWeightModifier();
}

}  // namespace ludo
