#pragma once

#include <string>

#include "platform/draw/sprite.h"
#include "platform/object/scene_object.h"

namespace ludo {

enum class ETutorialStepType;

// What a step's bubble says, and where it stands.
struct TutorialBubbleRequest {
  Ref<SceneObject> targetObject;  // none: the bubble belongs to nothing on the screen
  bool fullScreen = false;
  bool worldObject = false;  // the target is a thing of the board
  float offset = 0, width = 0;
  float pointNormalizedPosition = 0;  // where along its edge the bubble has its arrow
  std::string text;
  SpritePtr image;
  Color color;  // of the image
  bool showArrow = false;
  Callback<void()> buttonClick;  // none: no button
  std::string buttonText;
};

// What the tutorial asks of every scene it runs in.
class ITutorialCommonFunctionalityProvider {
 public:
  virtual ~ITutorialCommonFunctionalityProvider() = default;
  virtual void ShowBubble(const TutorialBubbleRequest& bubble) = 0;
  virtual void HideBubble() = 0;
  // Shows a hand that points at the target; it stays until it is removed.
  virtual SceneObject* ShowHand(SceneObject& target, bool worldObject) = 0;
  virtual void RemovePointer(SceneObject* pointer) = 0;
  virtual void SendTutorialStepEvent(int stepOrder, const std::string& stepName, ETutorialStepType stepType) = 0;
  // A step has begun; a step that can be gone on from is done.
  virtual void TutorialStepReached(int stepOrder) = 0;
  virtual void TutorialStepCompleted(int stepOrder, bool isLastStep) = 0;
};

// What the tutorial needs of a match besides.
class ITutorialGameFunctionalityProvider {
 public:
  virtual ~ITutorialGameFunctionalityProvider() = default;
  // The way of a token around the board, drawn over it.
  virtual void ShowBoardPath() = 0;
  // The prize, in the middle of the board.
  virtual void ShowBoardChest(bool isAnimationPlaying) = 0;
  virtual void HideBoardPath() = 0;
  // Lets the turn go on with this die, or any with 0, and only with this token, or any with -1.
  virtual void DoNextGameMove(int diceValue, int clickableTokenId) = 0;
  virtual void ShakeCamera() = 0;
};

// What the tutorial needs of the lobby besides.
class ITutorialLobbyFunctionalityProvider {
 public:
  virtual ~ITutorialLobbyFunctionalityProvider() = default;
  // The first city is opened and builds itself up.
  virtual void ShowLocationUnlock() = 0;
  // It gets its name, and the button with which the player goes on.
  virtual void ShowLocationActive() = 0;
  virtual void StartNextGame() = 0;
};

}  // namespace ludo
