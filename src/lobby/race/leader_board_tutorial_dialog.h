#pragma once

#include <string>

#include "core/ui/dialog.h"
#include "lobby/race/race_frame.h"
#include "platform/animation/skeleton.h"

namespace ludo {

// Explains the race in three steps, and is the only place to join it. A player who has already joined sees no start button, and closes the
// dialog with a tap.
class LeaderBoardTutorialDialog : public ADialog {
 public:
  struct LeaderBoardTutorialDialogParameters : ADialogParameters {};
  static LeaderBoardTutorialDialogParameters ConstructParameters() { return {}; }
  static LeaderBoardTutorialDialog& Build(SceneObject& parent);

  void OnCreate() override;
  // Closes the dialog on the back key.
  void OnLateUpdate() override;
  void SetParameters(const ADialogParameters& /*parameters*/) override {}
  void Show(Callback<void()> onHideCallback) override;

 private:
  void BuildPlayStep(SceneObject& stage);
  void BuildCollectStep(SceneObject& stage);
  void BuildPrizeStep(SceneObject& stage);

  void ShowTexts();
  void ShowPictures();
  void SetSkeletonSkin(const std::string& skin);
  void HideTutorial();
  void StartKnockoutRaceAndShowGameModeSelectionView();

  RaceFrame frame;
  Ref<SceneObject> tutorial;  // the page with the steps
  Ref<Button> tapToContinue, startButton;
  Ref<Label> tapToContinueText, title, questionText, firstDescription, secondDescription, thirdDescription, objectiveAmountText;
  Ref<Image> userAvatar, boardObjectives, firstObjective, secondObjective;
  Ref<Skeleton> skeletonGraphic;
  std::string idleAnimatorParameter = "idleClosed", defaultChestSkinName;
  std::string defaultUrlBoardObjectiveImage, defaultUrlObjective;  // unless they are empty, these pictures replace the theme's
};

}  // namespace ludo
