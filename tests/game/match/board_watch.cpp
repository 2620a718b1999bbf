/*
 * Compares the displayed board with the room's records once a rolled die has been the newest step
 * for long enough. Look does the timing from frame to frame, and Differences gathers all
 * mismatches into one text, so an empty text means that both agree.
 */
#include "board_watch.h"

#include <gtest/gtest.h>

#include "data/enums/match.h"
#include "data/enums/tiles.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/board/ludo_board.h"
#include "match/controller/ludo_game_controller.h"
#include "match/seats/ludo_player.h"
#include "platform/object/scenes.h"

namespace ludo {

// Lists where the board doesn't show what the room contains.
static std::string Differences(const LudoGameController& controller, LudoNetworkGameRoom& room) {
  LudoBoard& board = *Scenes::Root().GetInChildren<LudoBoard>(false);
  std::string text;
  for (const LudoPlayer* seat : controller.LudoPlayers()) {
    // Seats that aren't set up yet or whose player has left are not compared.
    if (!seat->IsInitialized || seat->IsLeft()) continue;
    for (const auto& record : room.GetPlayerTokens(seat->SlotIndex)) {
      const Token* token = seat->GetTokenById(record->Id);
      const TokenHolder* place = board.GetTokenHolderByData(*record, controller.HostIndex());
      if (token->TokenHolder == place) continue;
      text += "token " + LogText(*record) + " is shown on ";
      text += token->TokenHolder ? EnumName(token->TokenHolder->TileType) + " " + std::to_string(token->TokenHolder->Id) : "no tile";
      text += "\n";
    }
  }
  // The loop over the records finds tiles that are missing or of the wrong type. The count finds
  // leftovers: with two records and three functional tiles, both records may match, but 3 differs
  // from 2.
  size_t functionalTiles = 0;
  Scenes::Root().Visit([&](SceneObject& object) {
    if (const BoardTile* tile = object.Get<BoardTile>(); tile && tile->ActionType != BoardTileActionType::None) functionalTiles++;
  });
  for (const auto& record : room.GetAllDynamicTiles()) {
    const auto* tile = dynamic_cast<BoardTile*>(board.GetTokenHolderByData(*record, controller.HostIndex()));
    if (!tile || tile->ActionType != record->Type) text += "tile " + LogText(*record) + " is not shown\n";
  }
  if (functionalTiles != room.GetAllDynamicTiles().size()) text += "more functional tiles are shown than there are\n";
  return text;
}

void BoardWatch::Look() {
  auto* match = dynamic_cast<LudoGameController*>(GameController::InstanceIfAny());
  const auto room = match ? match->CurrentRoom() : nullptr;
  if (!room || !room->GameStarted() || room->UnplayedSteps()->empty()) return;
  const auto step = room->UnplayedSteps()->back();
  // A new step resets the count to 0, and each further look at the same step adds one. Holding the
  // step in `last` keeps it alive, so a later step can't reuse its address and pass for the same
  // one.
  frames = std::exchange(last, step) == step ? frames + 1 : 0;
  constexpr int longestFlight = 60;  // frames that a captured token may take to fly home; the next step doesn't wait for it
  // Testing for exactly 60 gives one comparison per step, however long the die then lies there.
  if (frames != longestFlight || !dynamic_cast<DiceThrowStep*>(step.get())) return;
  looks++;
  EXPECT_EQ(Differences(*match, *room), "") << "at step " << step->Number;
}

}  // namespace ludo
