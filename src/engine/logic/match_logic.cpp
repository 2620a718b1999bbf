/*
 * Holds the rules of one match and answers questions about it by passing them to those rules.
 * MakeRules comes first and builds them from the creator and the setup; StartMatch then binds the
 * room and gives the path rule its seats and board shape. After that the starting places of the
 * tokens can be generated, turns started and tiles asked for. Most questions about tiles end in
 * TokenPathDeterminationRule, so an answer before these two calls cannot be relied on.
 */
#include "engine/logic/match_logic.h"

#include <algorithm>

#include "data/data_manager.h"
#include "data/enums/match.h"
#include "data/enums/rules.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "engine/seats/seat.h"
#include "services/util/util.h"

namespace ludo {

// The providers are kept as references, so they must outlive this object. The rules and the room
// are not set here.
MatchLogic::MatchLogic(IGameInfoProvider& gameInfoProvider, IPlayerStateProvider& playerStateProvider,
                       IStepGenerator& networkGameStepGeneratorProvider, Callback<void(const Steps&)> onStepsGeneratedHandler,
                       IPlayersProvider& playersProvider)
    : gameInfoProvider(gameInfoProvider),
      playerStateProvider(playerStateProvider),
      networkGameStepGeneratorProvider(networkGameStepGeneratorProvider),
      playersProvider(playersProvider),
      onStepsGeneratedHandler(std::move(onStepsGeneratedHandler)) {}

// --- set-up ---

void MatchLogic::MakeRules(const BoardShape& boardShape) {
  // The casts also give none for a missing creator or setup, so the one test below covers both a
  // wrong type and an absent object. It throws before any member has been changed.
  auto rules = std::dynamic_pointer_cast<LudoGameLogicCreator>(gameLogicCreator);
  auto mode = std::dynamic_pointer_cast<LudoGameLogicSetup>(logicSetup);
  if (!rules || !mode) throw std::invalid_argument("A match needs rules and a setup of this game");
  shape = boardShape;
  // Asked once and kept, so the answer stays the same for the whole match even if the player's
  // record changes meanwhile.
  isFirstMatch = IsPlayersFirstMatch();
  gameboardRewardsData = mode->gameboardRewardsData;
  leaderboardObjectiveData = mode->leaderboardObjectiveData;

  Setup = mode;
  PredeployedTokensRule = rules->PredeployedTokens(*mode);
  DiceInitializationRule = rules->DiceInitialization(*mode);
  RerollAfterSixRule = rules->RerollAfterSix();
  DiceAutorollRule = rules->DiceAutoroll(*mode);
  FirstPlayerDeterminationRule = rules->FirstPlayerDetermination(*mode);
  TurnPlayRule = rules->TurnPlay(*mode);
  GameFinishRule = rules->GameFinish(*mode);
  TokenPathDeterminationRule = rules->TokenPathDetermination(*mode);
  CaptureRewardRule = rules->CaptureRewardRule(*mode);
  SafeSpotsRule = rules->SafeSpots(*mode);
  ArrowsRule = rules->Arrows(*mode);
  TileRespawnRule = rules->TileRespawn(*mode);
  UpdatePrizedPlaceRewards();
  // The order of this list is part of the rules' behaviour, so add a new rule at a considered
  // place. The rocket rule needs the length of a leg, which is why the shape is stored at the top.
  FunctionalTilesRules = {rules->RainbowDice(*mode),
                          rules->GoldenDice(*mode),
                          rules->RocketTiles(*mode, shape.legTilesCount),
                          rules->SilverDice(*mode),
                          rules->BoardRewardRule(*mode, &gameInfoProvider),
                          rules->LeaderboardRewardRule(*mode, &gameInfoProvider)};
}

// Keeps the addresses of the room and its handler, so both must live as long as the match uses
// them. The seats are moved away here; from then on allPlayers is the list to use, and the path
// rule is set up from it.
void MatchLogic::StartMatch(IRoomState& roomState, IRoomActionsHandler& actionsHandler, std::vector<Seat*> seats) {
  networkGameRoomState = &roomState;
  roomActionsHandler = &actionsHandler;
  UpdatePlayers(std::move(seats));
  TokenPathDeterminationRule->Init(allPlayers, shape.partsCount, shape.tokenSlotsCount, shape.legTilesCount, *SafeSpotsRule);
}

std::vector<std::shared_ptr<TokenData>> MatchLogic::GenerateTokensInitialData() {
  return GenerateTokensInitialData(PredeployedTokensRule->GetPredeployedTokensCount());
}

// Gives each seat's tokens a place in order of their number: the first predeployedTokensCount on
// the way, the rest in the yard. Needs StartMatch before it, because the seats and their paths
// come from there.
std::vector<std::shared_ptr<TokenData>> MatchLogic::GenerateTokensInitialData(int predeployedTokensCount) {
  std::vector<std::shared_ptr<TokenData>> tokens;
  // Also guards the division by the number of seats below.
  if (allPlayers.empty()) return tokens;
  const ConfigData& config = *DataManager::Instance()->configData;
  const size_t partsPerSeat = static_cast<size_t>(shape.partsCount) / allPlayers.size();
  const size_t safeSpots = partsPerSeat * SafeSpotsRule->GetSafeSpots(shape.legTilesCount).size();
  // The distance, counted in safe tiles, between two tokens already on the way. With 4 parts, 2
  // seats and 2 safe spots a part, a seat has 4, so the step is 5 with the big shift and 3
  // without: token 1 stands on safe tile 5 or 3, token 2 on 10 or 6. Without the big shift, the
  // maximum keeps the unsigned subtraction from wrapping when there are no safe spots.
  const size_t step = config.preDeployedTokenBigShift ? safeSpots + 1 : std::max<size_t>(safeSpots, 1) - 1;

  for (const Seat* seat : allPlayers) {
    const int slot = seat->SlotIndex;
    const TileSpan yard = TokenPathDeterminationRule->GetPlayerTokenSlots(slot);
    const std::vector<std::shared_ptr<TileData>> safeTiles = TokenPathDeterminationRule->GetPlayerSafeTiles(slot);
    // Stops at the shorter of the token count and the yard, so yard[k] below is always in range.
    for (size_t k = 0; k < static_cast<size_t>(seat->TokensCount()) && k < yard.size(); k++) {
      std::shared_ptr<TileData> place;
      if (static_cast<int>(k) < predeployedTokensCount) {
        // Without the setting, all tokens on the way share the seat's start tile; with it they are
        // spread over its safe tiles.
        if (!config.hasPreDeployedTokens)
          place = TokenPathDeterminationRule->GetPlayerStartTile(slot);
        else if (k * step < safeTiles.size())
          place = safeTiles[k * step];
      }
      if (!place) place = yard[k];  // also for a token for which the way has no further safe tile
      tokens.push_back(std::make_shared<TokenData>(static_cast<int>(k), slot, place->PositionId, place->TileType));
    }
  }
  return tokens;
}

// Takes ids, seats and places exactly as scripted, without asking the rules or the seats.
std::vector<std::shared_ptr<TokenData>> MatchLogic::GenerateTokensInitialData(const DataList<TutorialTokenData>& scripted) {
  std::vector<std::shared_ptr<TokenData>> tokens;
  for (const auto& token : scripted)
    tokens.push_back(std::make_shared<TokenData>(token->tokenId, token->playerSlotIndex, token->positionId, token->tileType));
  return tokens;
}

// --- turns ---

void MatchLogic::TurnStart(int playerSlotIndex) {
  // The tutorial never gets new tiles at the start of a turn, whatever its respawn rule says.
  if (gameInfoProvider.IsTutorialMatch() || !TileRespawnRule->CheckType(DynamicTileRespawnType::AfterTurn)) return;
  const Seat* seat = SeatAt(playerSlotIndex);
  // Only a device that owns the seat generates the tiles; the others would otherwise add tiles of
  // their own for the same turn.
  if (seat && IsOwned(*seat)) onStepsGeneratedHandler(networkGameStepGeneratorProvider.GenerateDynamicTileAddSteps({}, {}));
}

void MatchLogic::DoNextMove(int playerSlotIndex, int predefinedDiceValue, int clickableTokenId) {
  Seat* seat = SeatAt(playerSlotIndex);
  if (!seat) return;
  // Wraps the number round the seat's tokens: 5 with 4 tokens becomes 1. A negative number passes
  // unchanged, and the count is tested first because a remainder by zero is undefined.
  if (clickableTokenId >= 0 && seat->TokensCount() > 0) clickableTokenId %= seat->TokensCount();
  seat->DoNextMove(predefinedDiceValue, clickableTokenId, false);
}

// --- questions ---

PlayableTiles MatchLogic::GetAvailableTilesToPlay() {
  PlayableTiles playable;
  const std::shared_ptr<TurnHolderPlayerData> turnHolder = networkGameRoomState ? networkGameRoomState->GetTurnHolder() : nullptr;
  if (!turnHolder) return playable;
  const int slot = turnHolder->PlayerSlotIndex;
  for (const auto& token : playerStateProvider.GetPlayerTokens(slot)) {
    const std::shared_ptr<TileData>& tile = TokenPathDeterminationRule->GetTileDataByPosition(token->PositionId, token->TileType);
    // Tokens that share a place count once.
    if (!tile || playable.Contains(tile)) continue;
    for (const auto& dice : turnHolder->UnusedDices) {
      // A token in the yard with the highest value is playable without asking the path rule. The
      // assignment replaces values gathered before, and the break leaves out the remaining dice.
      if (dice->Value == Util::DiceMaxNumber && token->TileType == ETokenHolderType::Yard) {
        playable[tile] = {dice->Value};
        break;
      }
      if (!TokenPathDeterminationRule->CheckCanMoveBy(slot, *token, dice->Value)) continue;
      // The entry is made only after a die has passed the check, so no tile appears with an empty
      // list. Equal dice count once: unused 4, 4 and 2 give 4 and 2.
      std::vector<int>& values = playable[tile];
      if (std::ranges::find(values, dice->Value) == values.end()) values.push_back(dice->Value);
    }
  }
  return playable;
}

std::shared_ptr<TileData> MatchLogic::GetTileById(int positionId, ETokenHolderType tileType, int partIndexOffset) {
  return TokenPathDeterminationRule->GetTileDataByPosition(positionId, tileType, partIndexOffset);
}

std::shared_ptr<TileData> MatchLogic::GetResultTile(int playerSlotIndex, const TileData& tile, int diceValue) {
  return TokenPathDeterminationRule->GetResultTile(playerSlotIndex, tile, diceValue);
}

std::vector<std::shared_ptr<TileData>> MatchLogic::GetMovePath(int playerSlotIndex, int positionId, ETokenHolderType type,
                                                               int resultTilePositionId, ETokenHolderType resultTileType) {
  const TileSpan path = TokenPathDeterminationRule->GetMovePath(playerSlotIndex, positionId, type, resultTilePositionId, resultTileType);
  // Copied into a vector of its own, so the caller does not depend on the storage behind the span.
  return {path.begin(), path.end()};
}

// Answers NoMove while no turn rule is set; the tile questions have no such fallback.
ELudoMoveType MatchLogic::GetMoveType(int rollDiceCount, int unspentDiceCount) {
  return TurnPlayRule ? TurnPlayRule->GetMoveType(rollDiceCount, unspentDiceCount) : ELudoMoveType::NoMove;
}

std::shared_ptr<TileData> MatchLogic::GetConnectionTile(int playerSlotIndex) {
  return TokenPathDeterminationRule->GetPlayerConnectionTile(playerSlotIndex);
}

// May give none, so callers test the result before using it.
Seat* MatchLogic::SeatAt(int slotIndex) const { return playersProvider.GetPlayerBySlotIndex(slotIndex); }

bool MatchLogic::IsTutorialOrFirstTrainingMatch() const { return gameInfoProvider.IsTutorialMatch() || isFirstMatch; }

// Compares slot indexes and not addresses, so two seat objects for the same slot count as the same
// seat.
bool MatchLogic::IsOwned(const Seat& seat) const {
  return std::ranges::any_of(playersProvider.GetOwnedPlayers(), [&](const Seat* owned) { return owned->SlotIndex == seat.SlotIndex; });
}

}  // namespace ludo
