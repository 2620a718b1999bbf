#pragma once

#include "platform/object/component.h"
#include "tutorial/tutorial_providers.h"

namespace ludo {

class LudoGameController;

// What a match does for the tutorial: begins and ends it, and shows what its steps ask for. The match's controller owns it.
class MatchTutorial : public Component, public ITutorialCommonFunctionalityProvider, public ITutorialGameFunctionalityProvider {
 public:
  Ref<LudoGameController> match;

  void InitializeTutorial();
  void StartTutorialIfNecessary();
  void CompleteTutorialIfNecessary();
  void HideBoardPath() override;

 private:
  void ShowBubble(const TutorialBubbleRequest& bubble) override;
  void HideBubble() override;
  SceneObject* ShowHand(SceneObject& target, bool worldObject) override;
  void RemovePointer(SceneObject* pointer) override;
  void SendTutorialStepEvent(int stepOrder, const std::string& stepName, ETutorialStepType stepType) override;
  void TutorialStepReached(int stepOrder) override;
  void TutorialStepCompleted(int stepOrder, bool isLastStep) override;
  void ShowBoardPath() override;
  void ShowBoardChest(bool isAnimationPlaying) override;
  void DoNextGameMove(int diceValue, int clickableTokenId) override;
  void ShakeCamera() override;
  // The point of the screen at which a bubble for this widget stands.
  Vec2 GetBubblePositionForPointing(SceneObject& target, float offset) const;
};

}  // namespace ludo
