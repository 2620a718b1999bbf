/*
 * Lists the fields that a device's announcement carries as JSON, the base record adding the actor
 * number.
 */
#include "engine/room/player_is_ready_event_data.h"

#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(EventData, Record) { return {FIELD(PlayerId)}; }

LUDO_FIELDS(PlayerIsReadyEventData, EventData) {
  // The keys are the member names themselves, so renaming a member changes what other devices have
  // to look for.
  return {FIELD(ActorNumber),
          FIELD(UserId),
          FIELD(PlayerName).AtMost(256),
          FIELD(PlayerAvatarUrl).AtMost(4096),
          FIELD(IsAvatarEmbedded),
          FIELD(GoldenDiceCount),
          FIELD(RerollPrice),
          FIELD(EquippedDiceId),
          FIELD(EquippedTokenId),
          FIELD(MultiplierId),
          FIELD(BotDiceWeightModifier),
          FIELD(BotPersonality)};
}

}  // namespace ludo
