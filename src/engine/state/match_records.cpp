/*
 * Gives each record of the match state its list of stored fields, with a short key for each. A
 * list holds just what its type adds, and the second macro argument names the base whose fields
 * come first, so `TokenData` goes on at "c" after "a" and "b" of `BaseTileData`. The devices of a
 * match read each other's records by these keys, so a changed letter changes the format between
 * them. The one rule computed here is whether a turn's last throw is still unspent.
 */
#include "engine/state/match_records.h"

#include <algorithm>
#include <span>

#include "data/enums/match.h"
#include "data/enums/race.h"
#include "data/enums/rewards.h"
#include "data/enums/tiles.h"
#include "platform/record/describe.h"

namespace ludo {

// The most dice that a turn can list. A real match never has so many.
static constexpr size_t MostDice = 100;
// Limits for a player's name and picture address, in bytes. The backend doesn't accept longer ones either.
static constexpr size_t LongestName = 256, LongestAddress = 4096;

// The dice id comes before the token id here, the reverse of the member order; both are
// `MaybeText`, so swapped arguments still compile. The weight modifier is kept as given, and
// `GetBotDiceWeightModifier` turns 0 or less into 1 on reading.
PlayerStaticData::PlayerStaticData(MaybeText id, int actorNumber, int slotIndex, MaybeText playerName, MaybeText avatarUrl,
                                   bool avatarEmbedded, MaybeText equippedDiceId, MaybeText equippedTokenId, MaybeText multiplierId,
                                   bool isBot, float botDiceWeightModifier, int botPersonality)
    : Id(std::move(id)),
      ActorNumber(actorNumber),
      SlotIndex(slotIndex),
      PlayerName(std::move(playerName)),
      AvatarUrl(std::move(avatarUrl)),
      IsAvatarEmbedded(avatarEmbedded),
      EquippedTokenId(std::move(equippedTokenId)),
      EquippedDiceId(std::move(equippedDiceId)),
      MultiplierId(std::move(multiplierId)),
      IsBot(isBot),
      BotPersonality(botPersonality),
      BotDiceWeightModifier(botDiceWeightModifier) {}

LUDO_FIELDS(BaseTileData, AData) { return {FIELD(PositionId, "a"), FIELD(TileType, "b")}; }

LUDO_FIELDS(TileData, BaseTileData) { return {FIELD(IsSafe, "c")}; }

LUDO_FIELDS(TokenData, BaseTileData) { return {FIELD(Id, "c"), FIELD(PlayerSlotIndex, "d")}; }

LUDO_FIELDS(DynamicTileData, BaseTileData) { return {FIELD(Type, "c"), FIELD(Value, "d")}; }

LUDO_FIELDS(BoardRewardData, DynamicTileData) { return {FIELD(RewardType, "e")}; }

LUDO_FIELDS(LeaderboardRewardTileData, DynamicTileData) { return {FIELD(ObjectiveType, "e").Log("EObjectiveType")}; }

LUDO_FIELDS(DiceData, AData) { return {FIELD(Type, "a"), FIELD(RollType, "b")}; }

// `Value` takes over key "a" from the base's `Type`, which is why the dice type doesn't travel.
// `RollType` keeps "b".
LUDO_FIELDS(DiceResultData, DiceData) { return {FIELD(Value, "a")}; }

LUDO_FIELDS(TurnHolderPlayerData, AData) {
  return {FIELD(PlayerSlotIndex, "a"),
          FIELD(DiceRolls, "b").AtMost(MostDice),
          FIELD(UnusedDices, "c").AtMost(MostDice),
          FIELD(LastRolledDice, "d").AtMost(MostDice),
          FIELD(TurnEnded, "e"),
          FIELD(SixDiceCount, "f"),
          FIELD(AskedAt, "g").NotInLog()};
}

// Compares the tail of `UnusedDices` with the last throw by value and order alone. With 6 and 4
// unused and a last throw of 4, the tail is 4 and the result is true; once the 4 is spent, 6 is
// left and it is false. An empty last throw gives false. The size check must come before
// `last(thrown)`, which is undefined for more elements than the span has. Neither list may hold
// null here, as each element is dereferenced.
bool TurnHolderPlayerData::IsLastThrowUnspent() const {
  const size_t thrown = LastRolledDice.size();
  // A move spends the first die with its value, so dice of earlier throws are spent first. The last throw is unspent if it still ends the
  // list.
  return thrown > 0 && thrown <= UnusedDices.size() &&
         std::ranges::equal(LastRolledDice, std::span(UnusedDices).last(thrown), {}, &DiceResultData::Value, &DiceResultData::Value);
}

LUDO_FIELDS(PlayerStaticData, AData) {
  return {FIELD(Id, "a"),
          FIELD(ActorNumber, "b"),
          FIELD(SlotIndex, "c"),
          FIELD(PlayerName, "d").AtMost(LongestName),
          FIELD(AvatarUrl, "e").AtMost(LongestAddress),
          FIELD(IsAvatarEmbedded, "f"),
          FIELD(EquippedTokenId, "g"),
          FIELD(EquippedDiceId, "h"),
          FIELD(MultiplierId, "i"),
          FIELD(IsBot, "j"),
          FIELD(BotDiceWeightModifier, "k"),
          FIELD(BotPersonality, "l")};
}

LUDO_FIELDS(PlayerDynamicData, AData) {
  return {FIELD(SlotIndex, "a").NotInLog(),           FIELD(GoldenDiceCount, "b").NotInLog(), FIELD(Place, "c").NotInLog(),
          FIELD(IsHomeOpen, "d").NotInLog(),          FIELD(RerollPrice, "e").NotInLog(),     FIELD(Verified, "f").NotInLog(),
          FIELD(RubberBandingActive, "g").NotInLog(), FIELD(CaptureCount, "h").NotInLog()};
}

LUDO_FIELDS(PlayerClaimedData, AData) { return {FIELD(PlayerSlotIndex, "a"), FIELD(TypeId, "b"), FIELD(Value, "c")}; }

LUDO_FIELDS(PlayerClaimedBagData, PlayerClaimedData) { return {FIELD(BagType, "d")}; }

// Key "d" is left out because `TokenMoveDistanceData` uses it for its distance.
LUDO_FIELDS(TokenMoveData, AData) {
  return {FIELD(Token, "a"), FIELD(Value, "b"), FIELD(Tile, "c"), FIELD(Type, "e").NotInLog(), FIELD(ActualTile, "f").NotInLog()};
}

LUDO_FIELDS(TokenMoveDistanceData, TokenMoveData) { return {FIELD(DistanceFromHome, "d")}; }

}  // namespace ludo
