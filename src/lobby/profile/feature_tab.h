#pragma once

#include <vector>

#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/slider.h"

namespace ludo {

// What the profile view shows below its tabs, in the colour of the current city.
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

// Who the player is, which a tap on face or name changes, and what the coming levels will open.
class PlayerProfileTab : public FeatureTab {
 public:
  static PlayerProfileTab& Build(SceneObject& parent);

  void OnCreate() override;
  void Show() override;

 private:
  void BuildPortrait(SceneObject& column, float height);
  void BuildProgress(SceneObject& column, float height);
  // The screen may have become shorter than the one that the parts were made for.
  void FitScreen();

  Ref<SceneObject> column;
  float neededHeight = 0;
  Ref<Button> editButton;
  Ref<Image> playerAvatar, featureUnlockImage;
  Ref<Label> playerName, userID, featureUnlockHintText;
  Ref<PlayerLevelProgressView> progressContainer;
};

}  // namespace ludo
