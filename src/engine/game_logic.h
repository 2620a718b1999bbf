#pragma once

#include <memory>

#include "platform/base/callback.h"
#include "platform/object/engine_object.h"

namespace ludo {

class Board;
struct GameLogicSetupData;

// Makes the rules of a match.
class GameLogicCreator {
 public:
  virtual ~GameLogicCreator() = default;
};

// The rules of one match on its board. The match scene's controller makes a new object whenever it takes over the settings of a room.
class GameLogic {
 public:
  GameLogic();
  virtual ~GameLogic();
  // The logic of the running match; null outside a match.
  static GameLogic* Running();

  virtual void InitLogic(std::shared_ptr<GameLogicCreator> creator, std::shared_ptr<GameLogicSetupData> setup, Ref<Board> matchBoard);
  virtual void StartGame(Callback<void()> whenEnded) { onGameEnded = std::move(whenEnded); }
  // Ends the game, and calls the callback that was given to `StartGame`.
  virtual void EndGame() { onGameEnded(); }

  std::shared_ptr<GameLogicSetupData> logicSetup;
  std::shared_ptr<GameLogicCreator> gameLogicCreator;
  Ref<Board> board;  // none in a match without a screen

 private:
  Callback<void()> onGameEnded;
};

}  // namespace ludo
