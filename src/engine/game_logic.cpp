#include "engine/game_logic.h"

namespace ludo {

void GameLogic::InitLogic(std::shared_ptr<GameLogicCreator> creator, std::shared_ptr<GameLogicSetupData> setup, Ref<Board> matchBoard) {
  gameLogicCreator = std::move(creator);
  logicSetup = std::move(setup);
  board = std::move(matchBoard);
}

}  // namespace ludo
