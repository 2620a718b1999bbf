/*
 * Runs the rules of a match on its board and answers questions about possible moves. InitLogic
 * builds the rules from the setup, then StartGame connects the room and the players and prepares
 * the paths; most of the other methods rely on both. Token positions are first generated as plain
 * data and later put on the board by ApplyInitialData together with the special tiles. During
 * play, turn starts can request new tiles, and most questions go straight to the path rule.
 */
#include "engine/logic/ludo_game_logic.h"

#include "core/util/util.h"
#include "data/data_manager.h"
#include "data/enums/match.h"
#include "data/enums/rules.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "engine/seats/ludo_player.h"
#include "lobby/tutorial/tutorial_manager.h"
#include "match/board/ludo_board.h"

namespace ludo {

// The providers stay owned by the caller. The room state and the actions handler are not among
// them, as they arrive only with StartGame.
LudoGameLogic::LudoGameLogic(IGameInfoProvider& gameInfoProvider, IPlayerStateProvider& playerStateProvider,
                             IStepGenerator& networkGameStepGeneratorProvider, IHostProvider& hostProvider, IOwnerProvider& ownerProvider,
                             Callback<void(const Steps&)> onStepsGeneratedHandler, IPlayersProvider& playersProvider)
    : gameInfoProvider(gameInfoProvider),
      playerStateProvider(playerStateProvider),
      networkGameStepGeneratorProvider(networkGameStepGeneratorProvider),
      hostProvider(hostProvider),
      ownerProvider(ownerProvider),
      playersProvider(playersProvider),
      onStepsGeneratedHandler(std::move(onStepsGeneratedHandler)) {}

// --- set-up ---

void LudoGameLogic::InitLogic(std::shared_ptr<GameLogicCreator> creator, std::shared_ptr<GameLogicSetupData> setup, Ref<Board> matchBoard) {
  GameLogic::InitLogic(creator, setup, matchBoard);
  ludoBoard = dynamic_cast<LudoBoard*>(matchBoard.Get());
  auto rules = std::dynamic_pointer_cast<LudoGameLogicCreator>(creator);
  auto mode = std::dynamic_pointer_cast<LudoGameLogicSetup>(setup);
  // One check covers null arguments and objects of another game, since a failed cast gives null as
  // well. The base class has already been initialised when this throws.
  if (!ludoBoard || !rules || !mode) throw std::invalid_argument("A match needs a board, rules and a setup of this game");
  gameboardRewardsData = mode->gameboardRewardsData;
  leaderboardObjectiveData = mode->leaderboardObjectiveData;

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
  // AddFunctionalTiles goes through the kinds in this order. The rocket rule needs the leg length,
  // so the board must have been accepted before this point.
  FunctionalTilesRules = {rules->RainbowDice(*mode),
                          rules->GoldenDice(*mode),
                          rules->RocketTiles(*mode, ludoBoard->BoardSettings()->LegTilesCount()),
                          rules->SilverDice(*mode),
                          rules->BoardRewardRule(*mode, &gameInfoProvider),
                          rules->LeaderboardRewardRule(*mode, &gameInfoProvider)};
}

// The room state and the actions handler are kept as plain pointers, so both must outlive the
// match.
void LudoGameLogic::StartGame(IRoomState& roomState, IRoomActionsHandler& actionsHandler, std::vector<LudoPlayer*> ludoPlayers,
                              Callback<void()> whenEnded) {
  GameLogic::StartGame(std::move(whenEnded));
  networkGameRoomState = &roomState;
  roomActionsHandler = &actionsHandler;
  UpdatePlayers(std::move(ludoPlayers));
  ArrowsRule->Run(*ludoBoard);
  const BoardSettingsPtr settings = ludoBoard->BoardSettings();
  // Init receives the current players and the safe spots, so the player list is updated before it.
  // The track is read only afterwards and is then handed to the board as a copy.
  TokenPathDeterminationRule->Init(allPlayers, static_cast<int>(ludoBoard->boardParts.size()), settings->tokenSlotsCountPerPlayer,
                                   settings->LegTilesCount(), *SafeSpotsRule);
  const TileSpan track = TokenPathDeterminationRule->GetAllNormalTiles();
  ludoBoard->SetSafeSpots({track.begin(), track.end()}, hostProvider.GetHostIndex());
  TokenPathDeterminationRule->SetBoardView();
}

std::vector<std::shared_ptr<TokenData>> LudoGameLogic::GenerateTokensInitialData() {
  return GenerateTokensInitialData(PredeployedTokensRule->GetPredeployedTokensCount());
}

std::vector<std::shared_ptr<TokenData>> LudoGameLogic::GenerateTokensInitialData(int predeployedTokensCount) {
  std::vector<std::shared_ptr<TokenData>> tokens;
  // Besides saving work, this return protects the division by the number of players below.
  if (allPlayers.empty()) return tokens;
  const ConfigData& config = *DataManager::Instance()->configData;
  const BoardSettingsPtr settings = ludoBoard->BoardSettings();
  const size_t partsPerSeat = ludoBoard->boardParts.size() / allPlayers.size();
  const size_t safeSpots = partsPerSeat * SafeSpotsRule->GetSafeSpots(settings->LegTilesCount()).size();
  // With 4 board parts, 2 players and 1 safe spot per leg, a seat has 2 safe spots, so the step is
  // 3 with the big shift and 1 without. Tokens then take safe tiles 0, 3, 6 or 0, 1, 2. Raising
  // the count to at least 1 keeps the unsigned subtraction from wrapping around. A count of 0 or 1
  // gives step 0, which puts all predeployed tokens on the first safe tile.
  const size_t step = config.preDeployedTokenBigShift ? safeSpots + 1 : std::max<size_t>(safeSpots, 1) - 1;

  for (const LudoPlayer* player : allPlayers) {
    const int slot = player->SlotIndex;
    const TileSpan yard = TokenPathDeterminationRule->GetPlayerTokenSlots(slot);
    const std::vector<std::shared_ptr<TileData>> safeTiles = TokenPathDeterminationRule->GetPlayerSafeTiles(slot);
    for (size_t k = 0; k < player->Tokens.size() && k < yard.size(); k++) {
      std::shared_ptr<TileData> place;
      // Only the first tokens of each seat are predeployed. Depending on the configuration they
      // all stand on the start tile or are spread over the safe tiles.
      if (static_cast<int>(k) < predeployedTokensCount) {
        if (!config.hasPreDeployedTokens)
          place = TokenPathDeterminationRule->GetPlayerStartTile(slot);
        else if (k * step < safeTiles.size())
          place = safeTiles[k * step];
      }
      if (!place) place = yard[k];  // also for a token for which the way has no further safe tile
      tokens.push_back(std::make_shared<TokenData>(player->Tokens[k]->Id, slot, place->PositionId, place->TileType));
    }
  }
  return tokens;
}

// Scripted positions are taken over unchanged and in the given order, without asking the path rule
// or the predeployment rule.
std::vector<std::shared_ptr<TokenData>> LudoGameLogic::GenerateTokensInitialData(const DataList<TutorialTokenData>& scripted) {
  std::vector<std::shared_ptr<TokenData>> tokens;
  for (const auto& token : scripted)
    tokens.push_back(std::make_shared<TokenData>(token->tokenId, token->playerSlotIndex, token->positionId, token->tileType));
  return tokens;
}

// Can be called again for a running match, since the old special tiles are removed before the new
// ones are added. The board view is set last, when tokens and tiles are in place.
void LudoGameLogic::ApplyInitialData(const std::vector<std::shared_ptr<DynamicTileData>>& dynamicTilesData,
                                     const std::vector<std::shared_ptr<TokenData>>& tokens) {
  for (const auto& token : tokens) {
    LudoPlayer* player = token ? GetPlayerBySlotId(token->PlayerSlotIndex) : nullptr;
    // Skips null entries, seats without a player, and initialised players who have left the match.
    if (!player || (player->IsInitialized && player->IsLeft())) continue;
    player->MoveTokenToPosition(token->Id, token->PositionId, token->TileType, ETokenMoveType::Normal, 0, nullptr);
  }
  RemoveFunctionalTilesFromBoard();
  AddFunctionalTiles(dynamicTilesData);
  TokenPathDeterminationRule->SetBoardView();
}

void LudoGameLogic::RemoveFunctionalTilesFromBoard() {
  for (const auto& rule : FunctionalTilesRules) rule->RemoveAllFunctionalTiles();
}

void LudoGameLogic::AddFunctionalTiles(const std::vector<std::shared_ptr<DynamicTileData>>& tiles) {
  for (const auto& rule : FunctionalTilesRules)
    for (const auto& data : tiles) {
      // Each rule picks the entries of its own kind from the full list. Null entries, kinds
      // without a rule and positions without a board tile are passed over silently.
      if (!data || data->Type != rule->FunctionalType()) continue;
      if (BoardTile* tile = TileAt(data->PositionId, data->TileType)) rule->GenerateFunctionalTile(data, *tile);
    }
}

// --- turns ---

void LudoGameLogic::TurnStart(int playerSlotIndex) {
  // Applies only where tiles come back after a turn, and not in the tutorial.
  if (gameInfoProvider.IsTutorialMatch() || !TileRespawnRule->CheckType(DynamicTileRespawnType::AfterTurn)) return;
  const LudoPlayer* player = GetPlayerBySlotId(playerSlotIndex);
  // Steps are generated only where the player of this turn is owned, so the other participants do
  // not produce the same tiles again. The empty lists mean that no tile was just used and no extra
  // place is blocked.
  if (player && IsOwned(*player)) onStepsGeneratedHandler(networkGameStepGeneratorProvider.GenerateDynamicTileAddSteps({}, {}));
}

void LudoGameLogic::DoNextMove(int playerSlotIndex, int predefinedDiceValue, int clickableTokenId) {
  LudoPlayer* player = GetPlayerBySlotId(playerSlotIndex);
  if (!player) return;
  // Wraps the id into the player's token range: with 4 tokens, 6 becomes 2. A negative id is
  // passed on unchanged, and the count is tested first to avoid a division by zero.
  if (clickableTokenId >= 0 && player->TokensCount() > 0) clickableTokenId %= player->TokensCount();
  player->DoNextMove(predefinedDiceValue, clickableTokenId, false);
}

// --- questions ---

PlayableTiles LudoGameLogic::GetAvailableTilesToPlay() {
  PlayableTiles playable;
  const std::shared_ptr<TurnHolderPlayerData> turnHolder = networkGameRoomState ? networkGameRoomState->GetTurnHolder() : nullptr;
  if (!turnHolder) return playable;
  const int slot = turnHolder->PlayerSlotIndex;
  for (const auto& token : playerStateProvider.GetPlayerTokens(slot)) {
    const std::shared_ptr<TileData>& tile = TokenPathDeterminationRule->GetTileDataByPosition(token->PositionId, token->TileType);
    // Tokens that share a place count once.
    if (!tile || playable.Contains(tile)) continue;
    for (const auto& dice : turnHolder->UnusedDices) {
      if (dice->Value == Util::DiceMaxNumber && token->TileType == ETokenHolderType::Yard) {
        playable[tile] = {dice->Value};
        // The highest value is the one that opens the yard, so the remaining dice are not looked
        // at for this token.
        break;
      }
      if (!TokenPathDeterminationRule->CheckCanMoveBy(slot, *token, dice->Value)) continue;
      // Indexing creates the entry, so this stands after the move check; otherwise tiles without
      // any move would appear with an empty list. Two equal dice are listed once.
      std::vector<int>& values = playable[tile];
      if (std::ranges::find(values, dice->Value) == values.end()) values.push_back(dice->Value);
    }
  }
  return playable;
}

std::shared_ptr<TileData> LudoGameLogic::GetTileById(int positionId, ETokenHolderType tileType, int partIndexOffset) {
  return TokenPathDeterminationRule->GetTileDataByPosition(positionId, tileType, partIndexOffset);
}

std::shared_ptr<TileData> LudoGameLogic::GetResultTile(int playerSlotIndex, const TileData& tile, int diceValue) {
  return TokenPathDeterminationRule->GetResultTile(playerSlotIndex, tile, diceValue);
}

// Copies the path into a vector, so the caller's result does not depend on the storage behind the
// span.
std::vector<std::shared_ptr<TileData>> LudoGameLogic::GetMovePath(int playerSlotIndex, int positionId, ETokenHolderType type,
                                                                  int resultTilePositionId, ETokenHolderType resultTileType) {
  const TileSpan path = TokenPathDeterminationRule->GetMovePath(playerSlotIndex, positionId, type, resultTilePositionId, resultTileType);
  return {path.begin(), path.end()};
}

// Can be asked before the rules exist and then answers NoMove.
ELudoMoveType LudoGameLogic::GetMoveType(int rollDiceCount, int unspentDiceCount) {
  return TurnPlayRule ? TurnPlayRule->GetMoveType(rollDiceCount, unspentDiceCount) : ELudoMoveType::NoMove;
}

std::shared_ptr<TileData> LudoGameLogic::GetConnectionTile(int playerSlotIndex) {
  return TokenPathDeterminationRule->GetPlayerConnectionTile(playerSlotIndex);
}

// The returned pointer does not pass on ownership, and it is null if no player has this slot.
LudoPlayer* LudoGameLogic::GetPlayerBySlotId(int slotIndex) const {
  if (slotIndex < 0) return nullptr;  // seats that nobody has taken yet
  auto found = std::ranges::find(allPlayers, slotIndex, &LudoPlayer::SlotIndex);
  return found == allPlayers.end() ? nullptr : *found;
}

// Without a tutorial manager, a match that is not a tutorial gives false.
bool LudoGameLogic::IsTutorialOrFirstTrainingMatch() const {
  if (gameInfoProvider.IsTutorialMatch()) return true;
  TutorialManager* tutorial = TutorialManager::Instance();
  return tutorial && tutorial->IsFirstTrainingMatch();
}

// Uses the same host index as SetSafeSpots in StartGame, so both address the board from the host's
// seat.
TokenHolder* LudoGameLogic::HolderAt(int positionId, ETokenHolderType tileType) const {
  return ludoBoard->GetTokenHolderById(positionId, tileType, hostProvider.GetHostIndex());
}

// Null both for an unknown position and for a holder that is not a board tile.
BoardTile* LudoGameLogic::TileAt(int positionId, ETokenHolderType tileType) const {
  return dynamic_cast<BoardTile*>(HolderAt(positionId, tileType));
}

// Compares slots rather than addresses, so two objects for the same seat count as the same player.
bool LudoGameLogic::IsOwned(const LudoPlayer& player) const {
  return std::ranges::any_of(playersProvider.GetOwnedPlayers(),
                             [&](const LudoPlayer* owned) { return owned->SlotIndex == player.SlotIndex; });
}

}  // namespace ludo
