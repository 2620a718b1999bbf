#pragma once

#include "engine/room/ludo_network_game_room.h"
#include "engine/room/ludo_network_player_manager.h"
#include "net/rooms/network_game_manager.h"
#include "platform/loop/task.h"

namespace ludo {

// Sets up a match room stage by stage, and leaves it at the end. The match controller calls one function for each stage. If the room has
// passed that stage already, because another device did it or the match is resumed, the function only calls the controller back, inside the
// call. There is one manager for as long as the app runs.
class LudoNetworkGameManager : public ANetworkGameManager {
 public:
  LudoNetworkGameManager(float countdownTimersUpdateFrequency, std::shared_ptr<ANetworkPlayerManager> playerManager,
                         RoomProvider roomProvider, OpRaiseEvent opRaiseEvent)
      : ANetworkGameManager(std::move(playerManager), std::move(roomProvider), std::move(opRaiseEvent)),
        countdownTimersUpdateFrequency(countdownTimersUpdateFrequency) {}

  // The current match room, or null.
  std::shared_ptr<LudoNetworkGameRoom> Room() const { return std::dynamic_pointer_cast<LudoNetworkGameRoom>(CurrentRoom()); }
  LudoNetworkPlayerManager& LudoPlayerManager() const { return static_cast<LudoNetworkPlayerManager&>(PlayerManager()); }

  // The stages in their order. Without a room they do nothing. The first one also gives the room its listener.
  void InitializeRoomIfNecessary(IOwnerProvider& ownerProvider, IRoomLocalState& networkGameRoomLocalState,
                                 IRoomEventListener& networkGameRoomEventListener, int boardPartsCount, int prizedPlaceCount,
                                 bool tutorialMatch, bool trainingMatch);
  void InitializeLocalPlayerIfNecessary();
  void InitializeBoardIfNecessary(std::vector<std::shared_ptr<TokenData>> tokensData,
                                  std::vector<std::shared_ptr<DynamicTileData>> dynamicTilesData);
  void InitializeBoardWithPredeployedTokensIfNecessary(std::vector<std::shared_ptr<TokenData>> tokensData,
                                                       std::vector<std::shared_ptr<DynamicTileData>> dynamicTilesData);
  void InitializeGameStartCountdownTimerIfNecessary();

  // Takes the tokens of a seat off the board of a match that has started.
  void RemovePlayerTokensIfNecessary(int playerSlotIndex);
  // Closes the room to new players when only this device is left in it. The task ends one frame later.
  Task<> RemoveRoomFromLobbyListIfNecessary();
  // Leaves the service's room, if this device is in one. With `becomeInactive` the player keeps the seat and can come back.
  Task<> LeaveMultiplayerGame(bool becomeInactive);

  void OnPlayerEnteredRoom(ANetworkGamePlayer& networkPlayer) override;
  void OnPlayerLeftRoom(ANetworkGamePlayer& networkPlayer) override;
  void OnMasterClientSwitched(ANetworkGamePlayer& networkPlayer) override;
  void OnErrorInfo(const std::string& errorInfo) override;
  void OnDebugError(const std::string& message) override;

 private:
  float countdownTimersUpdateFrequency;
};

}  // namespace ludo
