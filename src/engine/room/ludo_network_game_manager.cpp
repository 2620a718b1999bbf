/*
 * Turns match data, configuration and the user's profile into the values that a room needs, and
 * hands them over stage by stage. The stages share no state here: each one fetches the current
 * room again and asks it how far it has come. The room stage must run first, because it stores the
 * listener and the providers that the later ones use. The room answers through that listener. The
 * rest passes on what the service reports about players, and delays leaving until winnings are
 * saved.
 */
#include "engine/room/ludo_network_game_manager.h"

#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/items.h"
#include "data/enums/tiles.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "data/records/match_tuning.h"
#include "data/records/user_data.h"
#include "net/rooms/network_game_service.h"
#include "persistence/cache/cache_service.h"
#include "platform/base/log.h"
#include "platform/loop/time.h"
#include "services/util/util.h"

namespace ludo {
namespace {

// How many functional tiles of each kind may come during the match.
std::vector<int> RemainingDynamicTiles(const LudoGameLogicSetup* setup, bool hasRewards) {
  // Kinds without a count of their own keep -1, the value with which the room also fills up a list
  // that is too short. The enum value is the index.
  std::vector<int> counts(EnumMembers<BoardTileActionType>().size(), -1);
  int& boardRewards = counts[static_cast<size_t>(BoardTileActionType::BoardReward)];
  boardRewards = 0;
  // Without rewards or set-up data the board reward stays at 0, while the other kinds keep -1.
  if (!hasRewards || !setup) return counts;
  if (setup->gameboardRewardsData) boardRewards = setup->gameboardRewardsData->additionalSpawnCount;
  // A count of 0 leaves -1 in place. With 3 additional board rewards and 2 for the race, the list
  // holds 3 and 2 at their indexes and -1 elsewhere.
  if (const auto& race = setup->leaderboardObjectiveData; race && race->AdditionalSpawnCount > 0)
    counts[static_cast<size_t>(BoardTileActionType::LeaderboardReward)] = race->AdditionalSpawnCount;
  return counts;
}

}  // namespace

void LudoNetworkGameManager::InitializeRoomIfNecessary(IOwnerProvider& ownerProvider, IRoomLocalState& networkGameRoomLocalState,
                                                       IRoomEventListener& networkGameRoomEventListener, int boardPartsCount,
                                                       int prizedPlaceCount, bool tutorialMatch, bool trainingMatch) {
  const std::shared_ptr<LudoNetworkGameRoom> room = Room();
  if (!room) return;
  // Comes before the check, because a resumed room also needs the listener and providers of the
  // present controller.
  room->InitializeEventListener(ownerProvider, networkGameRoomLocalState, networkGameRoomEventListener);
  if (room->Initialized()) return networkGameRoomEventListener.RoomInitialized();

  const DataManager& data = *DataManager::Instance();
  const LudoGameStartData& match = GameData::Match();
  // Null if the match has another kind of set-up. RemainingDynamicTiles accepts that.
  const auto setup = std::dynamic_pointer_cast<LudoGameLogicSetup>(match.logicSetup);
  const std::shared_ptr<RoomGroupData> group = match.city ? match.city->roomGroup : nullptr;

  MatchRoomSettings settings;
  settings.gameType = match.gameType;
  const bool isWithFriends = settings.gameType == EGameType::MultiplayerWithFriends, isWithBots = settings.gameType == EGameType::VersusAI;
  settings.hasPreDeployedTokens = data.configData->hasPreDeployedTokens && !isWithFriends;
  settings.boardPartsCount = boardPartsCount;
  settings.playerMode = match.playerMode;
  settings.gameRuleId = match.Rules();  // all rules, because other devices may have another version of the mode
  settings.gameModeId = match.GameModeId();
  if (group) settings.gameRoomId = group->id;
  settings.prizedPlaceCount = prizedPlaceCount;
  settings.timersUpdateFrequency = countdownTimersUpdateFrequency;
  settings.gameStartTimer = static_cast<float>(data.CountDownTime);
  // Must come before the bot timer, which is derived from the start timer.
  if (trainingMatch && data.configData->trainingMatchesConfig)
    settings.gameStartTimer = data.configData->trainingMatchesConfig->TrainingMatchStartTime;
  // With a start timer of 30 and a botCountdownTime of 10 this is 20. Without a room group both
  // timers are equal.
  settings.addBotTimer = settings.gameStartTimer - static_cast<float>(group ? group->botCountdownTime : 0);
  settings.remainingDynamicTiles = RemainingDynamicTiles(setup.get(), !tutorialMatch && !isWithFriends && !isWithBots);
  settings.tutorialMatch = tutorialMatch;
  settings.hideGameStartTimer = isWithBots || tutorialMatch;
  // The listener is called back during this call and may run the next stages inside it, so the
  // settings must be complete by now.
  room->InitializeGame(settings);
}

void LudoNetworkGameManager::InitializeLocalPlayerIfNecessary() {
  const std::shared_ptr<LudoNetworkGameRoom> room = Room();
  // The providers are missing until InitializeRoomIfNecessary has run for this room.
  if (!room || !room->localState || !room->ownerProvider) return;
  const std::string userId = room->localState->GetLocalPlayerUserId();
  if (room->IsLocalPlayerReady(userId)) return room->Raise(&IRoomEventListener::LocalPlayerInitialized);

  const std::shared_ptr<LudoNetworkPlayer> player = room->ownerProvider->GetOwnerNetworkPlayer();
  if (!player) return;
  const UserData& user = *DataManager::Instance()->userData;
  // Gives no id when nothing is equipped for the type.
  auto equippedSkin = [&](CollectionItemType type) -> MaybeText {
    const std::shared_ptr<SkinData> skin = user.EquippedSkins.Get(type);
    return skin ? MaybeText(skin->id) : std::nullopt;
  };
  PlayerIsReadyEventData own(player->ActorNumber());
  own.UserId = userId;
  own.PlayerName = room->TutorialMatch() ? ConfigData::TutorialPlayerName : user.playerName;
  own.PlayerAvatarUrl = user.userAvatarUrl;
  own.IsAvatarEmbedded = user.isAvatarEmbedded;
  own.RerollPrice = Util::RerollPrice;
  own.EquippedDiceId = equippedSkin(CollectionItemType::Dice);
  own.EquippedTokenId = equippedSkin(CollectionItemType::Token);
  own.MultiplierId = GameData::Match().FeeMultiplierId();
  own.BotDiceWeightModifier = user.botDiceWeightModifier;
  room->InitializeLocalPlayer(own);
}

void LudoNetworkGameManager::InitializeBoardIfNecessary(std::vector<std::shared_ptr<TokenData>> tokensData,
                                                        std::vector<std::shared_ptr<DynamicTileData>> dynamicTilesData) {
  const std::shared_ptr<LudoNetworkGameRoom> room = Room();
  if (!room) return;
  if (room->BoardInitialized()) return room->Raise(&IRoomEventListener::BoardInitialized);
  // The room writes its flag after tokens and tiles, so the flag stands for a board that is
  // already there.
  room->InitializeBoard(std::move(tokensData), std::move(dynamicTilesData));
}

void LudoNetworkGameManager::InitializeBoardWithPredeployedTokensIfNecessary(
    std::vector<std::shared_ptr<TokenData>> tokensData, std::vector<std::shared_ptr<DynamicTileData>> dynamicTilesData) {
  const std::shared_ptr<LudoNetworkGameRoom> room = Room();
  if (!room) return;
  // Free seats are null and count as done. If seats 0 and 2 are taken and only 0 has tokens, the
  // result is false and the board is laid again.
  const bool hasEverybodyTokens = std::ranges::all_of(
      *room->PlayersStatics(), [&](const auto& seat) { return !seat || !room->GetPlayerTokens(seat->SlotIndex).empty(); });
  // The flag alone proves nothing: InitializeGame can set it before there are any tokens.
  if (room->HasPreDeployedTokens() && hasEverybodyTokens)
    return room->Raise(&IRoomEventListener::BoardInitializedWithPredeployedTokens, false);
  // Passes the configured value and not the room's flag, which starts as false in a match with
  // friends. If the value is false, the room only raises the event.
  room->InitializeBoardWithPredeployedTokens(DataManager::Instance()->configData->hasPreDeployedTokens, std::move(tokensData),
                                             std::move(dynamicTilesData));
}

void LudoNetworkGameManager::InitializeGameStartCountdownTimerIfNecessary() {
  const std::shared_ptr<LudoNetworkGameRoom> room = Room();
  if (!room) return;
  // Checked first, so that a resumed match with friends doesn't go back to waiting for players.
  if (room->GameStarted()) return room->Raise(&IRoomEventListener::GameStarted, true);
  if (room->IsPlayWithFriends()) return room->Raise(&IRoomEventListener::WaitUntilPlayersConnect);
  // Reads the timers from the room, not from the settings, because SyncGameStartCountdownTimer may
  // have lowered them since.
  room->Raise(&IRoomEventListener::CountdownTimersUpdated, room->GameStartTimer(), room->AddBotTimer(), room->TimersUpdateFrequency());
}

void LudoNetworkGameManager::RemovePlayerTokensIfNecessary(int playerSlotIndex) {
  if (const std::shared_ptr<LudoNetworkGameRoom> room = Room(); room && room->GameStarted()) room->RemovePlayerTokens(playerSlotIndex);
}

Task<> LudoNetworkGameManager::RemoveRoomFromLobbyListIfNecessary() {
  const std::shared_ptr<LudoNetworkGameRoom> room = Room();
  if (!room || !LudoPlayerManager().IsLocalPlayerLastInRoom()) co_return;
  room->RemoveFromLobbyList();
  Task<> frame = Delay(Time::Delta());
  co_await frame;
}

Task<> LudoNetworkGameManager::LeaveMultiplayerGame(bool becomeInactive) {
  if (const std::shared_ptr<LudoNetworkGameRoom> room = Room(); room && room->GameStarted() && !room->IsOffline()) {
    // Wait until the device has saved what the player won. Until then, the seat is the only proof: if the app is killed, the player returns
    // to it and is paid.
    co_await CacheService::Saved();
    // A refused save also keeps the seat. The caller's true is never turned into false.
    becomeInactive |= CacheService::GetDbManager()->IsRefused();
  }
  NetworkGameService* service = NetworkGameService::Instance();
  // Checked after the wait, since the device may have dropped out of the room meanwhile.
  if (!service || !service->NetworkGameRunner().InRoom()) co_return;
  Task<bool> leaving = service->NetworkGameRunner().LeaveRoom(becomeInactive);
  co_await leaving;
}

void LudoNetworkGameManager::OnPlayerEnteredRoom(ANetworkGamePlayer& networkPlayer) {
  ANetworkGameManager::OnPlayerEnteredRoom(networkPlayer);
  // The base class hears of every player, the room only of remote ones. The local player has a
  // set-up stage instead.
  if (const auto room = Room(); room && !networkPlayer.IsLocal()) room->PlayerJoined(networkPlayer.ActorNumber());
}

void LudoNetworkGameManager::OnPlayerLeftRoom(ANetworkGamePlayer& networkPlayer) {
  ANetworkGameManager::OnPlayerLeftRoom(networkPlayer);
  if (const auto room = Room(); room && !networkPlayer.IsLocal()) room->PlayerLeftHandler(networkPlayer.ActorNumber());
}

void LudoNetworkGameManager::OnMasterClientSwitched(ANetworkGamePlayer& networkPlayer) {
  ANetworkGameManager::OnMasterClientSwitched(networkPlayer);
  // Outside matches with friends, only the master starts an online match. If the old one left when
  // the seats were already full, the new one has to start it here. On other devices the call does
  // nothing.
  if (const auto room = Room()) room->CheckGameStarted();
}

void LudoNetworkGameManager::OnErrorInfo(const std::string& errorInfo) { Log::Error("Multiplayer Error Info : [" + errorInfo + "]"); }

void LudoNetworkGameManager::OnDebugError(const std::string& message) { Log::Error("Multiplayer Debug Error : [" + message + "]"); }

}  // namespace ludo
