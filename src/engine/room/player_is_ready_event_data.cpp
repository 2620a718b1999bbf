#include "engine/room/player_is_ready_event_data.h"

#include "platform/record/describe.h"

namespace ludo {

PlayerIsReadyEventData::PlayerIsReadyEventData(int actorNumber, MaybeText userId, MaybeText playerName, MaybeText playerAvatarUrl,
                                               bool isAvatarEmbedded, int goldenDiceCount, int rerollPrice, MaybeText equippedDiceId,
                                               MaybeText equippedTokenId, MaybeText multiplierId, float botDiceWeightModifier,
                                               int botPersonality)
    : EventData(actorNumber),
      ActorNumber(actorNumber),
      UserId(std::move(userId)),
      PlayerName(std::move(playerName)),
      PlayerAvatarUrl(std::move(playerAvatarUrl)),
      IsAvatarEmbedded(isAvatarEmbedded),
      GoldenDiceCount(goldenDiceCount),
      RerollPrice(rerollPrice),
      EquippedDiceId(std::move(equippedDiceId)),
      EquippedTokenId(std::move(equippedTokenId)),
      MultiplierId(std::move(multiplierId)),
      BotDiceWeightModifier(botDiceWeightModifier),
      BotPersonality(botPersonality) {}

LUDO_FIELDS(EventData, Record) { return {FIELD(PlayerId)}; }

LUDO_FIELDS(PlayerIsReadyEventData, EventData) {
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
