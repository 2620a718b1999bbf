/*
 * Remembers the game logic that was constructed last, for `Running` to hand out.
 */
#include "engine/game_logic.h"

#include "platform/base/app_static.h"

namespace ludo {
namespace {

AppStatic<GameLogic*> running;

}  // namespace

GameLogic::GameLogic() { *running = this; }

GameLogic::~GameLogic() {
  // A newer logic may already have registered itself; its pointer must survive the end of the
  // older one.
  if (*running == this) *running = nullptr;
}

GameLogic* GameLogic::Running() { return *running; }

void GameLogic::InitLogic(std::shared_ptr<GameLogicCreator> creator, std::shared_ptr<GameLogicSetupData> setup, Ref<Board> matchBoard) {
  gameLogicCreator = std::move(creator);
  logicSetup = std::move(setup);
  board = std::move(matchBoard);
}

}  // namespace ludo
