#pragma once

#include "platform/record/record.h"

namespace ludo {

// What one device tells all devices in the room.
struct EventData : Record {
  LUDO_RECORD(EventData)
  EventData() = default;
  explicit EventData(int playerId) : PlayerId(playerId) {}

  int PlayerId = 0;  // the actor number
};

// With these values a device announces its player, and the room's master gives the player a seat. They travel as JSON under the names of
// the fields.
struct PlayerIsReadyEventData : EventData {
  LUDO_RECORD(PlayerIsReadyEventData)
  PlayerIsReadyEventData() = default;
  explicit PlayerIsReadyEventData(int actorNumber) : EventData(actorNumber), ActorNumber(actorNumber) {}

  int ActorNumber = 0;
  MaybeText UserId;  // the public id
  MaybeText PlayerName;
  MaybeText PlayerAvatarUrl;
  bool IsAvatarEmbedded = false;
  int GoldenDiceCount = 0;
  int RerollPrice = 0;
  MaybeText EquippedDiceId;
  MaybeText EquippedTokenId;
  MaybeText MultiplierId;  // of the entry fee
  float BotDiceWeightModifier = 0;
  int BotPersonality = -1;  // a human has none
};

}  // namespace ludo
