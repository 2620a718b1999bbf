/*
 * Answers questions about the present match: who sits where, how many players and bots there are,
 * and which tokens, tiles and claims fit a condition. Answers are worked out from the state at the
 * moment of the call, so they follow a change at once. The seat lists hold null for an empty seat,
 * while the lists of tokens, tiles and claims must hold real records. Returned pointers share
 * their records with the state, so a change made through one of them changes the match itself.
 */
#include <algorithm>

#include "data/enums/game_types.h"
#include "data/enums/match.h"
#include "engine/room/ludo_network_game_room.h"

namespace ludo {
namespace {

// Dereferences each entry without looking for null, so the list must have none; ReadRecords drops
// them when it reads a list. Matches keep the order of the list, and no match gives an empty
// vector.
template <class T, class Condition>
std::vector<std::shared_ptr<T>> Where(const std::vector<std::shared_ptr<T>>& records, Condition condition) {
  std::vector<std::shared_ptr<T>> found;
  std::copy_if(records.begin(), records.end(), std::back_inserter(found), [&](auto& record) { return condition(*record); });
  return found;
}

// Skips null entries before it asks the condition, so it also fits the seat lists with their empty
// seats. Gives null if nothing matches.
template <class T, class Condition>
std::shared_ptr<T> First(const std::vector<std::shared_ptr<T>>& records, Condition condition) {
  const auto found = std::find_if(records.begin(), records.end(), [&](auto& record) { return record && condition(*record); });
  return found == records.end() ? nullptr : *found;
}

}  // namespace

// --- seats ---

std::shared_ptr<PlayerStaticData> LudoNetworkGameRoom::GetPlayerStatic(int slotIndex) const {
  // A negative slot becomes a huge number here, so one comparison covers both ends: with four
  // seats, -1 and 4 both give null, just as an empty seat does.
  const auto index = static_cast<size_t>(slotIndex);
  return index < state.playersStatics->size() ? (*state.playersStatics)[index] : nullptr;
}

std::shared_ptr<PlayerDynamicData> LudoNetworkGameRoom::GetPlayerDynamic(int slotIndex) const {
  const auto index = static_cast<size_t>(slotIndex);
  return index < state.playersDynamics->size() ? (*state.playersDynamics)[index] : nullptr;
}

std::shared_ptr<PlayerStaticData> LudoNetworkGameRoom::GetPlayerStaticByActorNumber(int actorNumber) const {
  return First(*state.playersStatics, [&](auto& player) { return player.ActorNumber == actorNumber; });
}

// Takes the slot from the record, not from its place in the list; ReadSeats and TakeSeat keep the
// two equal. Without a seat the result is -1, which GetPlayerStatic turns into null again.
int LudoNetworkGameRoom::GetSlotIndexOfPlayer(int actorNumber) const {
  const std::shared_ptr<PlayerStaticData> player = GetPlayerStaticByActorNumber(actorNumber);
  return player ? player->SlotIndex : -1;
}

bool LudoNetworkGameRoom::IsLocalPlayerReady(std::string_view userId) const {
  return First(*state.playersStatics, [&](auto& player) { return player.Id == userId; }) != nullptr;
}

// The size of the list would count empty seats too. Two players in a list of four seats give 2.
int LudoNetworkGameRoom::GetAllPlayersCount() const {
  return static_cast<int>(std::count_if(state.playersStatics->begin(), state.playersStatics->end(), [](auto& player) { return player; }));
}

int LudoNetworkGameRoom::GetRealPlayersCount() const {
  return static_cast<int>(
      std::count_if(state.playersStatics->begin(), state.playersStatics->end(), [](auto& player) { return player && !player->IsBot; }));
}

int LudoNetworkGameRoom::GetBotsCount() { return GetAllPlayersCount() - GetRealPlayersCount(); }

bool LudoNetworkGameRoom::IsPlayWithFriends() const { return state.gameTypeId == static_cast<int>(EGameType::MultiplayerWithFriends); }

bool LudoNetworkGameRoom::IsPlayWithBots() const { return state.gameTypeId == static_cast<int>(EGameType::VersusAI); }

// Also true while there are no players at all, because none_of holds for an empty range. The cast
// isn't checked, so each entry must really be a LudoNetworkPlayer.
bool LudoNetworkGameRoom::GameIsRecreated() const {
  return std::none_of(Players().begin(), Players().end(),
                      [](auto& entry) { return static_cast<LudoNetworkPlayer&>(*entry.second).JoinedFirstTime(); });
}

// Uses the static record of each active seat without a check, so a seat must not be active without
// one.
std::vector<int> LudoNetworkGameRoom::GetActivePlayersSlotsIndices() {
  std::vector<int> slots;
  for (auto& seat : GetActivePlayers())
    if (!PlayerLeftTheGame(GetPlayerStatic(seat->SlotIndex)->ActorNumber)) slots.push_back(seat->SlotIndex);
  return slots;
}

// Among friends or against bots, all but the last player get a prized place: four players give 3,
// two give 1. Otherwise the room property decides.
int LudoNetworkGameRoom::GetPrizedPlaceCount() {
  return IsPlayWithFriends() || IsPlayWithBots() ? GetAllPlayersCount() - 1 : state.prizedPlaceCount;
}

bool LudoNetworkGameRoom::IsRubberBandingEnabled() {
  const std::vector<int> slots = GetActivePlayersSlotsIndices();
  return std::any_of(slots.begin(), slots.end(), [&](int slot) { return GetPlayerDynamic(slot)->RubberBandingActive; });
}

int LudoNetworkGameRoom::GetGameCaptureCount() {
  int64_t captures = 0;
  for (auto& seat : *state.playersDynamics)
    if (seat && GetPlayerStatic(seat->SlotIndex)) captures += seat->CaptureCount;
  return static_cast<int>(captures);
}

std::vector<std::shared_ptr<PlayerClaimedData>> LudoNetworkGameRoom::GetPlayerClaimedData(int slotIndex) const {
  return Where(*state.playerClaimes, [&](auto& claim) { return claim.PlayerSlotIndex == slotIndex; });
}

// --- tokens and tiles ---

std::vector<std::shared_ptr<TokenData>> LudoNetworkGameRoom::GetTokensInTile(int tilePositionId, ETokenHolderType tileType) {
  return Where(*state.tokens, [&](auto& token) { return token.IsSamePlace({tilePositionId, tileType}); });
}

// Has one entry for each token and each dynamic tile, tokens first. So a tile with two tokens on
// it comes up twice.
std::vector<std::shared_ptr<BaseTileData>> LudoNetworkGameRoom::GetAllBusyTiles() {
  std::vector<std::shared_ptr<BaseTileData>> tiles(state.tokens->begin(), state.tokens->end());
  tiles.insert(tiles.end(), state.dynamicTiles->begin(), state.dynamicTiles->end());
  return tiles;
}

std::vector<std::shared_ptr<DynamicTileData>> LudoNetworkGameRoom::GetDynamicTilesByType(BoardTileActionType type) {
  return Where(*state.dynamicTiles, [&](auto& tile) { return tile.Type == type; });
}

std::shared_ptr<TokenData> LudoNetworkGameRoom::GetPlayerToken(int playerSlotIndex, int tokenId) const {
  return First(*state.tokens, [&](auto& token) { return token.PlayerSlotIndex == playerSlotIndex && token.Id == tokenId; });
}

// If several tokens of this player share the tile, this gives the first of them in the list.
std::shared_ptr<TokenData> LudoNetworkGameRoom::GetPlayerTokenInTile(int playerSlotIndex, int tilePositionId,
                                                                     ETokenHolderType tileType) const {
  return First(*state.tokens, [&](auto& token) {
    return token.PlayerSlotIndex == playerSlotIndex && token.IsSamePlace({tilePositionId, tileType});
  });
}

std::vector<std::shared_ptr<TokenData>> LudoNetworkGameRoom::GetPlayerTokens(int playerSlotIndex) const {
  return Where(*state.tokens, [&](auto& token) { return token.PlayerSlotIndex == playerSlotIndex; });
}

std::vector<std::shared_ptr<TokenData>> LudoNetworkGameRoom::GetPlayerTokensInHome(int playerSlotIndex) const {
  return Where(*state.tokens,
               [&](auto& token) { return token.PlayerSlotIndex == playerSlotIndex && token.TileType == ETokenHolderType::Home; });
}

std::vector<std::shared_ptr<TokenData>> LudoNetworkGameRoom::GetPlayerTokensInYard(int playerSlotIndex) const {
  return Where(*state.tokens,
               [&](auto& token) { return token.PlayerSlotIndex == playerSlotIndex && token.TileType == ETokenHolderType::Yard; });
}

// Leaves out only the tokens in the yard, so enemy tokens that have reached home are included.
std::vector<std::shared_ptr<TokenData>> LudoNetworkGameRoom::GetEnemyTokensOnBoard(int playerSlotIndex) const {
  return Where(*state.tokens,
               [&](auto& token) { return token.PlayerSlotIndex != playerSlotIndex && token.TileType != ETokenHolderType::Yard; });
}

}  // namespace ludo
