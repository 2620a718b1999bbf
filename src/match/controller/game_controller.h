#pragma once

#include <string>
#include <vector>

#include "core/singletons/mono_singleton.h"
#include "engine/game_logic.h"
#include "engine/player.h"
#include "match/board/board.h"

namespace ludo {

// Base of the controller of a match scene. It fixes the order in which such a scene is put together, and knows how to leave it. The derived
// class runs the match itself. Each load of the scene makes a new controller.
class GameController : public AController<GameController> {
 public:
  // How much of the world beside and above the board the camera shows, in tiles.
  static constexpr float BoardWidthWorldOffsetCoef = 0.7F, BoardHeightWorldOffsetCoef = 6.0F;

  // The regular board and the plain one; a match uses one of them.
  Ref<ludo::Board> emptyBoard, simpleBoard;
  std::vector<std::string> simpleBoardIds;  // nothing reads it
  std::shared_ptr<GameLogicCreator> gameLogicCreator;

  // The rules of the match.
  std::shared_ptr<ludo::GameLogic> GameLogic;
  // The seats, in the order of their creation.
  std::vector<std::shared_ptr<Player>> Players;
  bool isSimpleBoard = false;

  ludo::Board* Board() const { return (isSimpleBoard ? simpleBoard : emptyBoard).Get(); }
  // The settings of the board in use; null without a board.
  BoardSettingsPtr BoardSettings() const;

  void Initialize() override;
  virtual void InitializeComponents();
  virtual void InitStartData() = 0;
  virtual void InitGameLogic() = 0;
  virtual void InitBoard() = 0;
  virtual void InitCameraSize() = 0;
  virtual void InitPlayers() = 0;
  virtual void InitUI() = 0;
  virtual void InitBackrgoundSize() = 0;
  void OnStart() override { StartGame(); }
  virtual void StartGame();
  virtual void EndGame();
  // Loads another scene. With `returnToLobby` the lobby opens the choice of modes.
  virtual void ExitGame(const std::string& sceneName, bool returnToLobby);

  // Called when the player can't pay another match. Leads them to a cheaper city or, if there is none, to the shop.
  void NotEnoughCoin();
};

}  // namespace ludo
