/*
 * Lists the fields of a tutorial script. The script holds the tokens and tiles of the board and
 * its steps; a step holds its bubble, its hand and the object to act on, and a bubble can hold a
 * button. Enum values are given by name as text, unlike the numbers in the mode records.
 */
#include "data/models/tutorial_models.h"

#include "platform/record/describe.h"

namespace ludo {

// Steps are read from JSON but not stored with the script, so a stored script alone doesn't bring
// them back.
LUDO_FIELDS(TutorialDataModel, DataModel) {
  return {
      FIELD(Version, "version"),
      FIELD(Tokens, "tokens"),
      FIELD(FunctionalTiles, "functionalTiles"),
      FIELD(Steps, "steps").NotStored(),
  };
}

// Start and hide conditions are lists of text, while end and skip conditions hold JSON values,
// since an entry there may be an object. Each of the eight lists has its "Json" text beside it.
LUDO_FIELDS(TutorialStepDataModel, DataModel) {
  return {
      FIELD(StepName, "stepName"),
      FIELD(Order, "order"),
      FIELD(IsCheckpoint, "isCheckpoint"),
      FIELD(DiceValue, "diceValue"),
      FIELD(Delay, "delay"),
      FIELD(Duration, "duration"),
      FIELD(Bubble, "bubble"),
      FIELD(Hand, "hand"),
      FIELD(ActionableObject, "actionableObject"),
      FIELD(ShowGuide, "showGuide"),
      FIELD(HighlightObjects, "highlightObjects"),
      FIELD(HighlightObjectsJson),
      FIELD(OnStart, "onStart"),
      FIELD(OnStartJson),
      FIELD(OnHide, "onHide"),
      FIELD(OnHideJson),
      FIELD(OnComplete, "onComplete"),
      FIELD(OnCompleteJson),
      FIELD(IgnoreConditionsIfAlreadyStarted, "ignoreConditionsIfAlreadyStarted"),
      FIELD(TutorialHideConditions, "tutorialHideConditions"),
      FIELD(TutorialHideConditionsJson),
      FIELD(StartConditions, "startConditions"),
      FIELD(StartConditionsJson),
      FIELD(EndConditions, "endConditions"),
      FIELD(EndConditionsJson),
      FIELD(SkipConditions, "skipConditions"),
      FIELD(SkipConditionsJson),
  };
}

// Offset is the one number here marked as signed. Duration is a whole number in a bubble, but can
// have a fraction in a step.
LUDO_FIELDS(TutorialBubbleDataModel, DataModel) {
  return {
      FIELD(BubbleText, "bubbleText"),
      FIELD(BubbleType, "bubbleType"),
      FIELD(Position, "position"),
      FIELD(IconUrl, "iconUrl").Picture(),
      FIELD(HexColor, "color"),
      FIELD(Delay, "delay"),
      FIELD(Duration, "duration"),
      FIELD(Target, "target"),
      FIELD(Offset, "offset").Signed(),
      FIELD(Width, "width"),
      FIELD(PointPositionNormalized, "pointPositionNormalized"),
      FIELD(HideArrow, "hideArrow"),
      FIELD(Button, "button"),
  };
}

LUDO_FIELDS(TutorialButtonDataModel, DataModel) {
  return {
      FIELD(Text, "text"),
      FIELD(Action, "action"),
  };
}

LUDO_FIELDS(TutorialHandDataModel, DataModel) {
  return {
      FIELD(Target, "target"),
      FIELD(Delay, "delay"),
  };
}

LUDO_FIELDS(TutorialActionableObjectDataModel, DataModel) {
  return {
      FIELD(Target, "target"),
  };
}

// No record holds this type as a member: it describes the object form of an end or skip condition.
// Value stays a JSON value, so its type can differ by condition.
LUDO_FIELDS(TutorialObjectDataModel, DataModel) {
  return {
      FIELD(Type, "type"),
      FIELD(Value, "value"),
  };
}

// TokenId is plain "id" in JSON.
LUDO_FIELDS(TutorialTokenDataModel, DataModel) {
  return {
      FIELD(TokenId, "id"),
      FIELD(PlayerSlotIndex, "playerSlotIndex"),
      FIELD(PositionId, "positionId"),
      FIELD(TileType, "tileType"),
  };
}

LUDO_FIELDS(TutorialFunctionalTileDataModel, DataModel) {
  return {
      FIELD(FunctionalType, "functionalType"), FIELD(Value, "value"), FIELD(PositionId, "positionId"), FIELD(TileType, "tileType"),
      FIELD(RewardType, "rewardType"),
  };
}

}  // namespace ludo
