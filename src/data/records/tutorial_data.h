#pragma once

#include "data/enums.h"
#include "data/match_enums.h"
#include "data/records/data.h"

namespace ludo {

struct TutorialDataModel;
struct TutorialFunctionalTileDataModel;
struct TutorialStepDataModel;
struct TutorialTokenDataModel;

enum class ETutorialStepType { Start, End };
LUDO_ENUM_NAMES(ETutorialStepType, Start, End)

// What happens in the game that a tutorial step can wait for. Scripts use the texts.
enum class ETutorialStepCondition {
  TouchAnywhere,
  DiceClick,
  DiceRoll,
  DiceChoose,
  TokenClick,
  TokenMove,
  TurnStart,
  Wait,
  AnimationComplete,
  ReRoll,
  PlayerRenameOpen,
  PlayerRenameClose,
  PlayClick,
  StartClick,
  LocationUnlockedClick,
  ButtonClick,
  ReRollActivated,
  ReRollCompleted,
  EndStep,
  LobbySceneLoaded,
  LocationUnlockCompleted,
  LocationActivated,
  StartIntro,
  StartGame,
  SkipFirstMatch
};
LUDO_ENUM_DESCRIPTIONS(ETutorialStepCondition, (TouchAnywhere, "touchAnywhere"), (DiceClick, "diceClick"), (DiceRoll, "diceRoll"),
                       (DiceChoose, "diceChoose"), (TokenClick, "tokenClick"), (TokenMove, "tokenMove"), (TurnStart, "turnStart"),
                       (Wait, "wait"), (AnimationComplete, "animationComplete"), (ReRoll, "reRoll"), (PlayerRenameOpen, "playerRenameOpen"),
                       (PlayerRenameClose, "playerRenameClose"), (PlayClick, "playClick"), (StartClick, "startClick"),
                       (LocationUnlockedClick, "locationUnlockedClick"), (ButtonClick, "buttonClick"), (ReRollActivated, "rerollActivated"),
                       (ReRollCompleted, "rerollCompleted"), (EndStep, "endStep"), (LobbySceneLoaded, "lobbySceneLoaded"),
                       (LocationUnlockCompleted, "locationUnlockCompleted"), (LocationActivated, "locationActivated"),
                       (StartIntro, "startIntro"), (StartGame, "startGame"), (SkipFirstMatch, "skipFirstMatch"))

// Scripts name what they point at by keys. The board gives its pieces theirs; these belong to the screens.
namespace tutorial_targets {
inline constexpr const char *RollDice = "RollDice",  // the die of the user's panel, which is tapped to roll
    *Play = "Play";                                  // the lobby's button
}

// A token that stands on the board when the tutorial match begins.
struct TutorialTokenData : Data {
  LUDO_RECORD(TutorialTokenData)
  int tokenId = 0, playerSlotIndex = 0, positionId = 0;
  ETokenHolderType tileType{};

  void Init(const TutorialTokenDataModel& model);
};

// A functional tile that lies on that board.
struct TutorialFunctionalTileData : Data {
  LUDO_RECORD(TutorialFunctionalTileData)
  BoardTileActionType functionalType{};
  int value = 0, positionId = 0;
  ETokenHolderType tileType{};
  RewardType rewardType{};

  void Init(const TutorialFunctionalTileDataModel& model);
};

// One step of the script.
struct TutorialStepData : Data {
  LUDO_RECORD(TutorialStepData)
  std::string stepName;
  int order = 0;

  void Init(const TutorialStepDataModel& model);
};

// A tutorial script.
struct TutorialData : Data {
  LUDO_RECORD(TutorialData)
  int version = 0;
  DataList<TutorialTokenData> tokens;
  DataList<TutorialFunctionalTileData> functionalTiles;
  DataList<TutorialStepData> steps;

  void Init(const TutorialDataModel& model);
};

}  // namespace ludo
