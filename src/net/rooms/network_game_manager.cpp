/*
 * Sends game events and routes those that arrive. `RaiseEvent` packs an event into a table, gives
 * it to the service and queues a copy for this device. The copy goes through `OnEvent` like a
 * received event, so the sender handles its own event in the same way as the others do.
 */
#include "net/rooms/network_game_manager.h"

#include "core/singletons/main_thread_executer.h"

namespace ludo {

void ANetworkGameManager::RaiseEvent(ENetworkEventCode eventCode, const NetworkEventData& eventData) {
  PropertyTable table = HashtableExtension::ToServiceHashtable(eventData);
  opRaiseEvent(eventCode, table);
  OnLocalEvent(playerManager->LocalPlayer()->ActorNumber(), static_cast<uint8_t>(eventCode), table);
}

void ANetworkGameManager::OnLocalEvent(int actorNumber, uint8_t eventCode, const PropertyTable& table) {
  // Captures a copy of the table, because the one in `RaiseEvent` is gone when the update runs
  // this. The delay also lets `RaiseEvent` return before a handler reacts.
  Callback<void()> echo(this, [this, actorNumber, eventCode, table] { OnEvent(actorNumber, eventCode, table); });
  if (MainThreadExecuter* executer = MainThreadExecuter::Instance()) executer->ExecuteInUpdate(echo);
}

bool ANetworkGameManager::ChangeMasterClientIfAvailble() {
  std::shared_ptr<ANetworkGameRoom> room = CurrentRoom();
  return room && room->ChangeMasterClientIfAvailble();
}

void ANetworkGameManager::OnEvent(int actorNumber, uint8_t eventCode, const PropertyTable& table) {
  std::optional<NetworkEventData> eventData = HashtableExtension::ToNetworkEventData(table);
  if (!eventData) return;
  // `eventCode` only selects the receiver, 1 for the room and 2 for a player. The game's own code
  // is in `eventData->CustomCode`.
  if (eventCode == static_cast<uint8_t>(ENetworkEventCode::Room)) HandleRoomEventRecived(actorNumber, *eventData);
  if (eventCode == static_cast<uint8_t>(ENetworkEventCode::Player)) HandlePlayerEventRecived(actorNumber, *eventData);
}

void ANetworkGameManager::HandleRoomEventRecived(int actorNumber, const NetworkEventData& eventData) {
  // A queued event can arrive after this device has left the room, and is then dropped.
  if (std::shared_ptr<ANetworkGameRoom> room = CurrentRoom()) room->HandleEventRecived(actorNumber, eventData);
}

void ANetworkGameManager::HandlePlayerEventRecived(int actorNumber, const NetworkEventData& eventData) {
  playerManager->HandleEventRecived(actorNumber, eventData);
}

void ANetworkGameManager::OnWebRpcResponse(int16_t /*returnCode*/, uint8_t /*operationCode*/,
                                           const std::optional<PropertyTable>& parameters, const std::string& /*debugMessage*/) {
  if (parameters) HandleWebRpcResponse(*parameters);
}

void ANetworkGameManager::HandleWebRpcResponse(const PropertyTable& parameters) {
  if (std::shared_ptr<ANetworkGameRoom> room = CurrentRoom()) room->HandleWebRpcResponse(parameters);
}

}  // namespace ludo
