/*
 * Ends a seat's game without playing it: writes the home tile straight into the seat's tokens,
 * then has the room update them and add the seat to the finished players.
 */
#include "support/match_setup.h"

#include "data/enums/tiles.h"
#include "engine/room/ludo_network_game_room.h"
#include "engine/rules/token_path_determination_rule.h"
#include "match/controller/ludo_game_controller.h"
#include "match/logic/ludo_game_logic.h"
#include "platform/object/scenes.h"

namespace ludo {

void BringHome(int slotIndex) {
  // Needs a match in the scene, since the result is dereferenced at once.
  LudoGameController& match = *Scenes::Find<LudoGameController>();
  const auto room = match.CurrentRoom();
  const auto& home = match.LudoGameLogic()->TokenPathDeterminationRule->GetPlayerHomeTile(slotIndex);
  for (const auto& token : room->GetPlayerTokens(slotIndex)) {
    // A token holds its tile's position and type separately, so both must change together.
    token->PositionId = home->PositionId;
    token->TileType = home->TileType;
  }
  // Runs once after the loop, when every token of the seat is already home.
  room->UpdateTokens();
  room->AddFinishedPlayer(slotIndex);
}

}  // namespace ludo
