/*
 * Turns tutorial scripts from their models into the records that the game uses. TutorialData::Init
 * is the way in: it has MakeRecords make the tokens, the functional tiles and the steps. A step
 * then makes its own bubble, hand and actionable object, and a bubble makes its button. Enum
 * values arrive as text: tile, reward and bubble types are looked up by name, conditions by the
 * descriptions in the header. Text that matches nothing leaves the field as it was or drops the
 * condition, so the rest of the script still loads.
 */
#include "data/records/tutorial_data.h"

#include "data/enums/match.h"
#include "data/enums/rewards.h"
#include "data/enums/tiles.h"
#include "data/models/tutorial_models.h"
#include "data/records/building.h"
#include "platform/record/describe.h"

namespace ludo {
namespace {

// Adds the condition that the text names. A text that names none is skipped.
void AddCondition(TutorialConditions& conditions, std::string_view text, JsonValue value = {}) {
  // emplace leaves an existing entry alone, so if a script names a condition twice, the first
  // value counts: "diceRoll" with 3 and then with 5 stays at 3.
  if (auto condition = EnumFromDescription<ETutorialStepCondition>(text)) conditions.emplace(*condition, std::move(value));
}

// For scripts that list conditions as plain texts. The conditions get a default JsonValue, since a
// text has no room for a value.
TutorialConditions ReadConditions(const MaybeList<std::string>& texts) {
  TutorialConditions conditions;
  for (const std::string& text : texts) AddCondition(conditions, text);
  return conditions;
}

// For scripts whose entries may be plain texts or objects with `type` and `value`. Both forms can
// stand in the same list.
TutorialConditions ReadConditions(const MaybeList<JsonValue>& entries) {
  TutorialConditions conditions;
  for (const JsonValue& entry : entries) {
    // An entry {"type": "wait", "value": 2} gives Wait with the value 2. A bare "wait" is taken as
    // the type itself.
    const Scalar type = (entry.IsObject() ? entry["type"] : entry).ToScalar();
    AddCondition(conditions, type.AsText().value_or(""), entry["value"]);
  }
  return conditions;
}

// Makes an optional part of a step or bubble. A missing model gives null, so the pointer in the
// record also tells whether the script has that part.
template <class T, class Model>
std::shared_ptr<T> MakeStepPart(const std::shared_ptr<Model>& model) {
  if (!model) return nullptr;
  auto part = std::make_shared<T>();
  // The Init methods of these parts don't set the id, so it must be copied here.
  part->id = Text(model->Id);
  part->Init(*model);
  return part;
}

}  // namespace

LUDO_FIELDS(TutorialTokenData, Data) { return {FIELD(tokenId), FIELD(playerSlotIndex), FIELD(positionId), FIELD(tileType)}; }

LUDO_FIELDS(TutorialFunctionalTileData, Data) {
  return {FIELD(functionalType), FIELD(value), FIELD(positionId), FIELD(tileType), FIELD(rewardType)};
}

LUDO_FIELDS(TutorialButtonData, Data) { return {FIELD(text), FIELD(action)}; }

LUDO_FIELDS(TutorialBubbleData, Data) {
  return {FIELD(bubbleText),
          FIELD(bubbleType),
          FIELD(position),
          FIELD(duration),
          FIELD(iconUrl),
          FIELD(hexColor),
          FIELD(delay),
          FIELD(target),
          FIELD(offset),
          FIELD(width),
          FIELD(pointPositionNormalized),
          FIELD(hideArrow),
          FIELD(tutorialButton)};
}

LUDO_FIELDS(TutorialHandData, Data) { return {FIELD(target), FIELD(delay)}; }

LUDO_FIELDS(TutorialActionableObjectData, Data) { return {FIELD(target)}; }

// The highlighted objects, the three lists of events and the four condition maps are not named
// here, so code that goes through the described fields doesn't meet them.
LUDO_FIELDS(TutorialStepData, Data) {
  return {FIELD(stepName),
          FIELD(order),
          FIELD(isCheckpoint),
          FIELD(diceValue),
          FIELD(delay),
          FIELD(duration),
          FIELD(bubble),
          FIELD(hand),
          FIELD(actionableObject),
          FIELD(showGuide),
          FIELD(ignoreConditionsIfAlreadyStarted)};
}

LUDO_FIELDS(TutorialData, Data) { return {FIELD(version), FIELD(tokens), FIELD(functionalTiles), FIELD(steps)}; }

void TutorialTokenData::Init(const TutorialTokenDataModel& model) {
  tokenId = model.TokenId;
  playerSlotIndex = model.PlayerSlotIndex;
  positionId = model.PositionId;
  // An unfamiliar name keeps the present value. In a new record that is the value that `{}` gives
  // in the header.
  tileType = EnumFromName<ETokenHolderType>(Text(model.TileType)).value_or(tileType);
}

void TutorialFunctionalTileData::Init(const TutorialFunctionalTileDataModel& model) {
  functionalType = EnumFromName<BoardTileActionType>(Text(model.FunctionalType)).value_or(functionalType);
  value = model.Value;
  positionId = model.PositionId;
  tileType = EnumFromName<ETokenHolderType>(Text(model.TileType)).value_or(tileType);
  rewardType = EnumFromName<RewardType>(Text(model.RewardType)).value_or(rewardType);
}

void TutorialButtonData::Init(const TutorialButtonDataModel& model) {
  text = Text(model.Text);
  action = Text(model.Action);
}

void TutorialBubbleData::Init(const TutorialBubbleDataModel& model) {
  bubbleText = Text(model.BubbleText);
  bubbleType = EnumFromName<ETutorialBubbleType>(Text(model.BubbleType)).value_or(bubbleType);
  position = model.Position;
  duration = model.Duration;
  iconUrl = Text(model.IconUrl);
  hexColor = Text(model.HexColor);
  delay = model.Delay;
  target = Text(model.Target);
  offset = model.Offset;
  width = model.Width;
  pointPositionNormalized = model.PointPositionNormalized;
  hideArrow = model.HideArrow;
  // Null when the bubble has no button, so readers must check it.
  tutorialButton = MakeStepPart<TutorialButtonData>(model.Button);
}

void TutorialHandData::Init(const TutorialHandDataModel& model) {
  target = Text(model.Target);
  delay = model.Delay;
}

void TutorialActionableObjectData::Init(const TutorialActionableObjectDataModel& model) { target = Text(model.Target); }

void TutorialStepData::Init(const TutorialStepDataModel& model) {
  id = Text(model.Id);
  stepName = Text(model.StepName);
  order = model.Order;
  isCheckpoint = model.IsCheckpoint;
  diceValue = model.DiceValue;
  delay = model.Delay;
  duration = model.Duration;
  bubble = MakeStepPart<TutorialBubbleData>(model.Bubble);
  hand = MakeStepPart<TutorialHandData>(model.Hand);
  actionableObject = MakeStepPart<TutorialActionableObjectData>(model.ActionableObject);
  showGuide = model.ShowGuide;
  // assign replaces the earlier contents, so a second Init doesn't add to the lists of the first.
  highlightObjects.assign(model.HighlightObjects.begin(), model.HighlightObjects.end());
  startEvents.assign(model.OnStart.begin(), model.OnStart.end());
  hideEvents.assign(model.OnHide.begin(), model.OnHide.end());
  completeEvents.assign(model.OnComplete.begin(), model.OnComplete.end());
  ignoreConditionsIfAlreadyStarted = model.IgnoreConditionsIfAlreadyStarted;
  // The element type of the model's list picks the overload of ReadConditions. The maps are built
  // anew, and they are sorted by enum value, so the order in the script is lost.
  tutorialHideConditions = ReadConditions(model.TutorialHideConditions);
  startConditions = ReadConditions(model.StartConditions);
  endConditions = ReadConditions(model.EndConditions);
  skipConditions = ReadConditions(model.SkipConditions);
}

void TutorialData::Init(const TutorialDataModel& model) {
  version = model.Version;
  tokens = MakeRecords<TutorialTokenData>(model.Tokens);
  functionalTiles = MakeRecords<TutorialFunctionalTileData>(model.FunctionalTiles);
  steps = MakeRecords<TutorialStepData>(model.Steps);
}

}  // namespace ludo
