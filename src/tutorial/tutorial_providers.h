#pragma once

#include <string>

#include "platform/draw/sprite.h"
#include "platform/object/scene_object.h"

namespace ludo {

enum class ETutorialStepType;

// The text and the place of a step's bubble.
struct TutorialBubbleRequest {
  Ref<SceneObject> targetObject;  // none: the bubble doesn't point at anything
  bool fullScreen = false;
  bool worldObject = false;  // the target is on the board, not in the interface
  float offset = 0, width = 0;
  float pointNormalizedPosition = 0;  // where the arrow stands along the bubble's edge
  std::string text;
  SpritePtr image;
  Color color;  // the colour of the image
  bool showArrow = false;
  Callback<void()> buttonClick;  // none: no button
  std::string buttonText;
};

// What every scene must provide in which the tutorial runs.
class ITutorialCommonFunctionalityProvider {
 public:
  virtual ~ITutorialCommonFunctionalityProvider() = default;
  virtual void ShowBubble(const TutorialBubbleRequest& bubble) = 0;
  virtual void HideBubble() = 0;
  // Shows a hand that points at the target, until `RemovePointer` is called.
  virtual SceneObject* ShowHand(SceneObject& target, bool worldObject) = 0;
  virtual void RemovePointer(SceneObject* pointer) = 0;
  virtual void SendTutorialStepEvent(int stepOrder, const std::string& stepName, ETutorialStepType stepType) = 0;
  // The first is called when a step has begun, the second when a checkpoint has been completed. The scene stores them, and the next run of
  // the app goes on from there.
  virtual void TutorialStepReached(int stepOrder) = 0;
  virtual void TutorialStepCompleted(int stepOrder, bool isLastStep) = 0;
};

// What a match must also provide for the tutorial.
class ITutorialGameFunctionalityProvider {
 public:
  virtual ~ITutorialGameFunctionalityProvider() = default;
  // Draws the way that a token takes around the board.
  virtual void ShowBoardPath() = 0;
  // Shows the prize in the middle of the board.
  virtual void ShowBoardChest(bool isAnimationPlaying) = 0;
  virtual void HideBoardPath() = 0;
  // Lets the turn go on. `diceValue` is the number that will be rolled, or 0 for any. `clickableTokenId` is the only token that the player
  // may move, or -1 for any.
  virtual void DoNextGameMove(int diceValue, int clickableTokenId) = 0;
  virtual void ShakeCamera() = 0;
};

// What the lobby must also provide for the tutorial.
class ITutorialLobbyFunctionalityProvider {
 public:
  virtual ~ITutorialLobbyFunctionalityProvider() = default;
  // Opens the first city and plays the animation in which it appears.
  virtual void ShowLocationUnlock() = 0;
  // Shows the city's name and the button with which the player goes on.
  virtual void ShowLocationActive() = 0;
  virtual void StartNextGame() = 0;
};

}  // namespace ludo
