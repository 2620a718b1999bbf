#pragma once

#include "match_ui/player_info_provider.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"

namespace ludo {

// The face of a seat on its panel: the picture in its coloured frame, the ring that counts the turn down, and the marks of a player who has
// left, is away or is muted.
class PlayerAvatar : public Component {
 public:
  Ref<Image> playerAvatar, avatarFrame;
  Ref<Image> turnTimerCircle;  // filled as a ring
  Ref<SceneObject> leftContainer;
  Ref<Label> leftText;
  Ref<SceneObject> muteIndicator, awayIndicator;
  std::vector<Ref<Image>> playerDistinctiveColorItems;

  void Init();
  // Binds the avatar to its seat and shows the seat's picture.
  void InitPlayer(IPlayerInfoProvider& playerInfoProvider);
  void InitColor();
  // Shows another picture. An earlier picture that is still being loaded is then ignored.
  void InitPlayerAvatar(const std::string& url, bool isAvatarEmbedded);
  void SetAvatarFrame();
  // Shows only a faint shape, because the seat is empty. So the players who have come stand out.
  void RemovePlayerAvatar();
  // Shows this part (0..1) of the ring; 0 or less hides it.
  void UpdateTimerValue(float fillAmount);
  void PlayerLeft();
  void SetAway(bool isAway) { awayIndicator->SetActive(isAway); }
  void MutePlayer() { muteIndicator->SetActive(true); }
  void UnmutePlayer() { muteIndicator->SetActive(false); }
  // Mirrors the avatar for panels on the right-hand side.
  void FlipHorizontal();

  // The picture, to which rewards from the board fly.
  SceneObject& AvatarTransform() const { return playerAvatar->Object(); }

 private:
  IPlayerInfoProvider* ludoPlayerInfoProvider = nullptr;
};

}  // namespace ludo
