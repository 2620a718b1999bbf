/*
 * Builds the rules for a visible board and mirrors the room's state on it. InitLogic must come
 * first, because it stores the board that the later calls use. StartGame then connects the seats,
 * and ApplyInitialData replaces the items and moves the tokens to the room's places. Positions
 * from the room are looked up with the host index, so that they land on the quarter where this
 * device draws them.
 */
#include "match/logic/ludo_game_logic.h"

#include <algorithm>

#include "data/enums/match.h"
#include "data/records/match_start.h"
#include "match/board/board_arrows.h"
#include "match/board/ludo_board.h"
#include "match/seats/ludo_player.h"

namespace ludo {

LudoGameLogic::LudoGameLogic(IGameInfoProvider& gameInfoProvider, IPlayerStateProvider& playerStateProvider,
                             IStepGenerator& networkGameStepGeneratorProvider, IHostProvider& hostProvider, IOwnerProvider& ownerProvider,
                             Callback<void(const Steps&)> onStepsGeneratedHandler, IPlayersProvider& playersProvider)
    : MatchLogic(gameInfoProvider, playerStateProvider, networkGameStepGeneratorProvider, std::move(onStepsGeneratedHandler),
                 playersProvider),
      hostProvider(hostProvider),
      ownerProvider(ownerProvider) {}

void LudoGameLogic::InitLogic(std::shared_ptr<GameLogicCreator> creator, std::shared_ptr<GameLogicSetupData> setup, Ref<Board> matchBoard) {
  GameLogic::InitLogic(std::move(creator), std::move(setup), matchBoard);
  ludoBoard = dynamic_cast<LudoBoard*>(matchBoard.Get());
  // The cast gives null both for a missing board and for one of another class, so either ends
  // here, before items or rules are touched.
  if (!ludoBoard) throw std::invalid_argument("A match needs a board of this game");
  ludoBoard->Items.RemoveAll();  // the items that the previous rules had laid
  const BoardSettingsPtr settings = ludoBoard->BoardSettings();
  // The sizes are taken from the board itself, so the rules count the same quarters, tiles and
  // tokens as the board that shows them.
  MakeRules({static_cast<int>(ludoBoard->boardParts.size()), settings->LegTilesCount(), settings->tokenSlotsCountPerPlayer});
}

void LudoGameLogic::StartGame(IRoomState& roomState, IRoomActionsHandler& actionsHandler, std::vector<Seat*> seats,
                              Callback<void()> whenEnded) {
  GameLogic::StartGame(std::move(whenEnded));
  BoardArrows::Lay(*ludoBoard, *ArrowsRule);
  StartMatch(roomState, actionsHandler, std::move(seats));
  const TileSpan track = TokenPathDeterminationRule->GetAllNormalTiles();
  ludoBoard->SetSafeSpots({track.begin(), track.end()}, hostProvider.GetHostIndex());
  // Has to follow StartMatch, which receives the seats, because the locks are drawn from the state
  // of each seat's home.
  SetBoardView();
}

void LudoGameLogic::ApplyInitialData(const std::vector<std::shared_ptr<DynamicTileData>>& dynamicTilesData,
                                     const std::vector<std::shared_ptr<TokenData>>& tokens) {
  for (const auto& token : tokens) {
    LudoPlayer* player = token ? GetPlayerBySlotId(token->PlayerSlotIndex) : nullptr;
    // A seat that isn't initialized yet still gets its tokens placed. Only one that is initialized
    // and has left is passed over.
    if (!player || (player->IsInitialized && player->IsLeft())) continue;
    player->MoveTokenToPosition(token->Id, token->PositionId, token->TileType, ETokenMoveType::Normal, 0, nullptr);
  }
  // The old items go first, so applying a state for the second time doesn't lay its items twice.
  RemoveFunctionalTilesFromBoard();
  LayFunctionalTiles(dynamicTilesData);
  SetBoardView();
}

void LudoGameLogic::RemoveFunctionalTilesFromBoard() { ludoBoard->Items.RemoveAll(); }

void LudoGameLogic::LayFunctionalTiles(const std::vector<std::shared_ptr<DynamicTileData>>& tiles) {
  // Skip kinds of tiles that this version doesn't know. A newer version on another device may have sent them.
  const auto isKnown = [&](BoardTileActionType type) {
    return std::ranges::any_of(FunctionalTilesRules, [&](const auto& rule) { return rule->FunctionalType() == type; });
  };
  for (const auto& data : tiles) {
    // Null data, an unknown type and a place that the board lacks all end as a null tile. Such an
    // entry is skipped, and the rest of the list is still laid.
    BoardTile* tile = data && isKnown(data->Type) ? TileAt(data->PositionId, data->TileType) : nullptr;
    if (tile) ludoBoard->Items.Lay(data, *tile, gameInfoProvider.ShowLeaderBoardRewards());
  }
}

// --- closed homes ---

namespace {

// The tile with the lock on the seat's home.
BoardTile* FirstFinishTile(const LudoPlayer& player) {
  return player.PlayerFinishPath.empty() ? nullptr : dynamic_cast<BoardTile*>(player.PlayerFinishPath.front().Get());
}

}  // namespace

// The static cast checks nothing, so the set-up stored in `logicSetup` must be a
// LudoGameLogicSetup.
bool LudoGameLogic::HasClosedHomes() const { return std::static_pointer_cast<LudoGameLogicSetup>(logicSetup)->hasBlockers; }

void LudoGameLogic::SetBoardView() {
  // The tutorial match is left out only here. UpdateBoardViewForPlayer has no such test, so a
  // capture can still change a lock there.
  if (gameInfoProvider.IsTutorialMatch() || !HasClosedHomes()) return;
  for (const Seat* seat : AllPlayers())
    if (BoardTile* tile = FirstFinishTile(static_cast<const LudoPlayer&>(*seat))) tile->SetBlockedState(!seat->IsHomeOpen);
}

void LudoGameLogic::UpdateBoardViewForPlayer(LudoPlayer& player) {
  BoardTile* tile = HasClosedHomes() ? FirstFinishTile(player) : nullptr;
  if (tile) tile->UpdateBlockedState(!player.IsHomeOpen);
}

// --- places ---

LudoPlayer* LudoGameLogic::GetPlayerBySlotId(int slotIndex) const { return static_cast<LudoPlayer*>(SeatAt(slotIndex)); }

// With host index 3, for example, the seat in slot 1 lies on quarter (1 + 3) mod 4 = 0 of the
// visible board.
TokenHolder* LudoGameLogic::HolderAt(int positionId, ETokenHolderType tileType) const {
  return ludoBoard->GetTokenHolderById(positionId, tileType, hostProvider.GetHostIndex());
}

// A holder of another class gives null, just as a missing place does, so callers need only one
// test.
BoardTile* LudoGameLogic::TileAt(int positionId, ETokenHolderType tileType) const {
  return dynamic_cast<BoardTile*>(HolderAt(positionId, tileType));
}

}  // namespace ludo
