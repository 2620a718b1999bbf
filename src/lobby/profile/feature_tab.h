#pragma once

#include <vector>

#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/slider.h"

namespace ludo {

// The content of one of the profile view's tabs, in the colours of the current city.
class FeatureTab : public Component {
 public:
  virtual void Show();
  virtual void Hide() { Object().SetActive(false); }

 protected:
  std::vector<Ref<Image>> roomActiveColorItems, roomPassiveColorItems;
};

// The player's level, with the experience gathered in it as a bar and in numbers.
class PlayerLevelProgressView : public Component {
 public:
  static PlayerLevelProgressView& Build(SceneObject& parent);

  void InitPlayerInfoPanel();

 private:
  Ref<Slider> levelProgressBar;
  Ref<Label> levelProgressBarText, level;
};

// Shows the player's name and picture, which a tap lets the player change, and the next feature that a level will unlock.
class PlayerProfileTab : public FeatureTab {
 public:
  static PlayerProfileTab& Build(SceneObject& parent);

  void OnCreate() override;
  void Show() override;

 private:
  void BuildPortrait(SceneObject& column, float height);
  void BuildProgress(SceneObject& column, float height);
  // Scales the content down when the screen has become too short for it.
  void FitScreen();

  Ref<SceneObject> column;
  float neededHeight = 0;
  Ref<Button> editButton;
  Ref<Image> playerAvatar, featureUnlockImage;
  Ref<Label> playerName, userID, featureUnlockHintText;
  Ref<PlayerLevelProgressView> progressContainer;
};

}  // namespace ludo
