#pragma once

#include <map>

#include "data/records/data.h"
#include "platform/base/enum_names.h"
#include "platform/record/json_value.h"

namespace ludo {

struct TutorialActionableObjectDataModel;
struct TutorialBubbleDataModel;
struct TutorialButtonDataModel;
struct TutorialDataModel;
struct TutorialFunctionalTileDataModel;
struct TutorialHandDataModel;
struct TutorialStepDataModel;
struct TutorialTokenDataModel;
enum class BoardTileActionType;
enum class ETokenHolderType : uint8_t;
enum class RewardType;

enum class ETutorialStepType { Start, End };
LUDO_ENUM_NAMES(ETutorialStepType, Start, End)

enum class ETutorialBubbleType { Default, FullScreen };
LUDO_ENUM_NAMES(ETutorialBubbleType, Default, FullScreen)

// What happens in the game that a tutorial step can wait for. Scripts use the texts that are listed below the enum.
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

// The keys by which tutorial scripts name what they point at. These are for objects of the screens; the board has keys for its own pieces.
namespace tutorial_targets {
inline constexpr const char* RollDice = "RollDice";  // the die of the user's panel, which is tapped to roll
inline constexpr const char* Reroll = "Reroll";      // the button beside the die that offers to roll again
inline constexpr const char* Play = "Play";          // the lobby's main button
inline constexpr const char* Ok = "Ok";              // replaces the lobby's main button when the first city has appeared
inline constexpr const char* City = "City";          // the first city in the lobby
// A script can name this only as the object that takes taps. The player can then use everything on the screen during the step.
inline constexpr const char* Everything = "Everything";
}  // namespace tutorial_targets

// A token that stands on the board when the tutorial match begins.
struct TutorialTokenData : Data {
  LUDO_RECORD(TutorialTokenData)
  int tokenId = 0, playerSlotIndex = 0, positionId = 0;
  ETokenHolderType tileType{};

  void Init(const TutorialTokenDataModel& model);
};

// A functional tile that lies on the board when the tutorial match begins.
struct TutorialFunctionalTileData : Data {
  LUDO_RECORD(TutorialFunctionalTileData)
  BoardTileActionType functionalType{};
  int value = 0, positionId = 0;
  ETokenHolderType tileType{};
  RewardType rewardType{};

  void Init(const TutorialFunctionalTileDataModel& model);
};

// The button of a bubble.
struct TutorialButtonData : Data {
  LUDO_RECORD(TutorialButtonData)
  std::string text, action;

  void Init(const TutorialButtonDataModel& model);
};

// The bubble of a step: what it says, and where it stands.
struct TutorialBubbleData : Data {
  LUDO_RECORD(TutorialBubbleData)
  std::string bubbleText;
  ETutorialBubbleType bubbleType{};
  int position = 0, duration = 0;  // nothing reads them
  std::string iconUrl, hexColor;   // the bubble's picture, by its key in TutorialConfig, and the picture's colour
  float delay = 0;
  std::string target;
  float offset = 0, width = 0, pointPositionNormalized = 0;
  bool hideArrow = false;
  std::shared_ptr<TutorialButtonData> tutorialButton;

  void Init(const TutorialBubbleDataModel& model);
};

// Where the hand of a step points.
struct TutorialHandData : Data {
  LUDO_RECORD(TutorialHandData)
  std::string target;
  int delay = 0;  // nothing reads it

  void Init(const TutorialHandDataModel& model);
};

// The only object that the player can tap during a step.
struct TutorialActionableObjectData : Data {
  LUDO_RECORD(TutorialActionableObjectData)
  std::string target;

  void Init(const TutorialActionableObjectDataModel& model);
};

// Conditions, each with the value that the script gives it, if any.
using TutorialConditions = std::map<ETutorialStepCondition, JsonValue>;

// One step of the script.
struct TutorialStepData : Data {
  LUDO_RECORD(TutorialStepData)
  std::string stepName;
  int order = 0;
  bool isCheckpoint = false;  // after a restart, the tutorial goes on with the step after this one
  int diceValue = 0;          // the number that the event "doNextMove" lets the player roll; 0: any
  float delay = 0;            // seconds before the step is shown
  float duration = 0;         // seconds after which the step ends; 0: it ends when its end conditions are met
  std::shared_ptr<TutorialBubbleData> bubble;
  std::shared_ptr<TutorialHandData> hand;
  std::shared_ptr<TutorialActionableObjectData> actionableObject;  // none: nothing takes taps
  bool showGuide = false;
  std::vector<std::string> highlightObjects, startEvents, hideEvents, completeEvents;
  bool ignoreConditionsIfAlreadyStarted = false;
  TutorialConditions tutorialHideConditions, startConditions, endConditions, skipConditions;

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
