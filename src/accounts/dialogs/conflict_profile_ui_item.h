#pragma once

#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

struct UserSocialModel;

// One of the two cards of ProfileConflictDialog. It shows the profile's player, level and balance, and when the profile was last played.
// The card is a button.
class ConflictProfileUIItem : public Component {
 public:
  static ConflictProfileUIItem& Build(SceneObject& parent, std::string name);

  // Shows the profile on this device, or one that the backend has. Afterwards the card isn't marked as chosen.
  void InitData();
  void InitData(const UserSocialModel* model);
  void Picked() { ShowPicked(true); }
  void Unpicked() { ShowPicked(false); }

 private:
  void ShowPicked(bool isPicked);
  void ShowProgress(int level, int coins, int gems);

  SpritePtr defaultProfileBg, pickedProfileBg;
  Ref<Label> playerName, status, gemAmount, coinAmount, currentLevel;
  Ref<Image> avatarImage, bgUI;
  Ref<SceneObject> mask, pickedIcon;
};

}  // namespace ludo
