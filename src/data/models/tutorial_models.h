#pragma once

#include "data/models/data_model.h"

namespace ludo {

struct TutorialStepDataModel;
struct TutorialBubbleDataModel;
struct TutorialButtonDataModel;
struct TutorialHandDataModel;
struct TutorialActionableObjectDataModel;
struct TutorialTokenDataModel;
struct TutorialFunctionalTileDataModel;
enum class RewardType;

// A tutorial script: what stands on the board of the tutorial match, and the steps.
struct TutorialDataModel : DataModel {
  LUDO_RECORD(TutorialDataModel)
  int Version = 0;
  RecordList<TutorialTokenDataModel> Tokens;
  RecordList<TutorialFunctionalTileDataModel> FunctionalTiles;
  RecordList<TutorialStepDataModel> Steps;
};

// One step of a tutorial. Conditions are named by the descriptions of ETutorialStepCondition; an end or skip condition may also be
// an object, a TutorialObjectDataModel.
struct TutorialStepDataModel : DataModel {
  LUDO_RECORD(TutorialStepDataModel)
  MaybeText StepName;
  int Order = 0;
  bool IsCheckpoint = false;
  int DiceValue = 0;
  float Delay = 0, Duration = 0;
  std::shared_ptr<TutorialBubbleDataModel> Bubble;
  std::shared_ptr<TutorialHandDataModel> Hand;
  std::shared_ptr<TutorialActionableObjectDataModel> ActionableObject;
  bool ShowGuide = false;
  MaybeList<std::string> HighlightObjects;
  MaybeText HighlightObjectsJson;
  MaybeList<std::string> OnStart;
  MaybeText OnStartJson;
  MaybeList<std::string> OnHide;
  MaybeText OnHideJson;
  MaybeList<std::string> OnComplete;
  MaybeText OnCompleteJson;
  bool IgnoreConditionsIfAlreadyStarted = false;
  MaybeList<std::string> TutorialHideConditions;
  MaybeText TutorialHideConditionsJson;
  MaybeList<std::string> StartConditions;
  MaybeText StartConditionsJson;
  MaybeList<JsonValue> EndConditions;
  MaybeText EndConditionsJson;
  MaybeList<JsonValue> SkipConditions;
  MaybeText SkipConditionsJson;
};

// The text bubble of a step.
struct TutorialBubbleDataModel : DataModel {
  LUDO_RECORD(TutorialBubbleDataModel)
  MaybeText BubbleText;
  MaybeText BubbleType;  // name of an ETutorialBubbleType
  int Position = 0;
  MaybeText IconUrl;
  MaybeText HexColor;  // with its "#"
  float Delay = 0;
  int Duration = 0;
  MaybeText Target;
  float Offset = 0, Width = 0, PointPositionNormalized = 0;
  bool HideArrow = false;
  std::shared_ptr<TutorialButtonDataModel> Button;
};

// The button of a bubble.
struct TutorialButtonDataModel : DataModel {
  LUDO_RECORD(TutorialButtonDataModel)
  MaybeText Text, Action;
};

// The hand that points at something during a step.
struct TutorialHandDataModel : DataModel {
  LUDO_RECORD(TutorialHandDataModel)
  MaybeText Target;
  int Delay = 0;
};

// What the player must act on in a step.
struct TutorialActionableObjectDataModel : DataModel {
  LUDO_RECORD(TutorialActionableObjectDataModel)
  MaybeText Target;
};

// A condition with a value.
struct TutorialObjectDataModel : DataModel {
  LUDO_RECORD(TutorialObjectDataModel)
  MaybeText Type;
  JsonValue Value;
};

// A token placed for the tutorial match.
struct TutorialTokenDataModel : DataModel {
  LUDO_RECORD(TutorialTokenDataModel)
  int TokenId = 0, PlayerSlotIndex = 0, PositionId = 0;
  MaybeText TileType;  // name of an ETokenHolderType
};

// A functional tile placed for the tutorial match.
struct TutorialFunctionalTileDataModel : DataModel {
  LUDO_RECORD(TutorialFunctionalTileDataModel)
  MaybeText FunctionalType;  // name of a BoardTileActionType
  int Value = 0, PositionId = 0;
  MaybeText TileType;    // name of an ETokenHolderType
  MaybeText RewardType;  // name of a RewardType
};

}  // namespace ludo
