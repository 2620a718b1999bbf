#pragma once

#include "core/singletons/mono_singleton.h"
#include "platform/scene/camera.h"
#include "tutorial/tutorial_providers.h"

namespace ludo {

class Canvas;
class TutorialBubble;
enum class EGameType;

// Base of the controllers of the three scenes (loading, lobby, match). `SceneController::Instance()` is the controller of the loaded scene;
// none if the scene has no controller. It gives dialogs, popups and effects the scene's camera and canvas, serves the tutorial, and starts
// matches for which the player needs to choose nothing.
class SceneController : public AController<SceneController>, public ITutorialCommonFunctionalityProvider {
 public:
  Ref<TutorialBubble> tutorialBubble;
  Ref<Canvas> canvas;
  Ref<Camera> mainCamera;
  // The parent of the interface's effects.
  Ref<SceneObject> vfxParent;

  Camera* MainCamera() const { return mainCamera.Get(); }
  // The camera that shows the interface. The main camera does that as well.
  Camera* UICamera() const { return mainCamera.Get(); }
  SceneObject* VFXParent() const { return vfxParent.Get(); }

  // --- for the tutorial ---
  void ShowBubble(const TutorialBubbleRequest& bubble) override;
  void HideBubble() override;
  SceneObject* ShowHand(SceneObject& target, bool worldObject) override;
  void RemovePointer(SceneObject* pointer) override;
  void SendTutorialStepEvent(int stepOrder, const std::string& stepName, ETutorialStepType stepType) override;
  void TutorialStepReached(int stepOrder) override;
  void TutorialStepCompleted(int stepOrder, bool isLastStep) override;

  // Asks the player for a name and a picture, and stores them.
  void ShowUserInfoDialog(const std::string& okButtonText, Callback<void()> onHide, bool firstShow, bool backToLobby,
                          bool canBeLeft = false);
  // Lets the player change name and picture, or leave them as they are.
  void EditProfile(Callback<void()> onHide, bool backToLobby);
  virtual void ChangeUserInfo(const std::string& newName, const std::string& avatarUrl, bool cahngeToLobby);

  // Prepares a match of the default modes and loads its scene; to be run as a routine. An empty name stands for the default game mode.
  Routine StartDefaultGame(EGameType gameType, std::string gameModeName);

  // Makes the class abstract: only the controllers that the scenes build may exist.
  ~SceneController() override = 0;
};

}  // namespace ludo
