/*
 * Shows one seat's face and its state. `Init` hides the ring and the marks, `InitPlayer` binds the
 * seat, and later calls change single parts. The colour and frame come from the bound provider, so
 * before `InitPlayer` those calls do nothing.
 */
#include "match_ui/hud/player_avatar.h"

#include "core/localisation/localization_service.h"
#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "match_ui/hud/mirror.h"
#include "platform/animation/tween.h"
#include "platform/ui/rect_transform.h"
#include "services/util/util.h"

namespace ludo {
namespace {

constexpr float EmptySeatOpacity = 0.3F;

}  // namespace

void PlayerAvatar::Init() {
  turnTimerCircle->Object().SetActive(false);
  leftContainer->SetActive(false);
  muteIndicator->SetActive(false);
  awayIndicator->SetActive(false);
}

void PlayerAvatar::InitPlayer(IPlayerInfoProvider& playerInfoProvider) {
  ludoPlayerInfoProvider = &playerInfoProvider;
  InitColor();
  InitPlayerAvatar(playerInfoProvider.GetAvatarUrl(), playerInfoProvider.GetIsAvatarEmbedded());
}

void PlayerAvatar::InitColor() {
  if (!ludoPlayerInfoProvider) return;
  // Only the hue comes from the seat. Each image keeps its own opacity.
  for (auto& image : playerDistinctiveColorItems) image->color = ludoPlayerInfoProvider->GetPlayerColor().WithAlpha(image->color.a);
}

void PlayerAvatar::InitPlayerAvatar(const std::string& url, bool isAvatarEmbedded) {
  // Resets first, which drops any picture still loading and clears the away mark. The opacity must
  // be restored after this, because the reset makes the face faint.
  RemovePlayerAvatar();
  playerAvatar->color.a = 1;
  Util::ShowPicture(*playerAvatar, url, isAvatarEmbedded);
}

void PlayerAvatar::SetAvatarFrame() {
  if (ludoPlayerInfoProvider) avatarFrame->SetSprite(ludoPlayerInfoProvider->GetColoredAvatarFrame());
}

void PlayerAvatar::RemovePlayerAvatar() {
  SetAway(false);
  // The higher count makes a request that is still under way out of date, so its picture can't
  // replace the empty seat's shape.
  playerAvatar->pictureRequests++;
  if (auto config = DataManager::Instance()->configData) playerAvatar->SetSprite(config->noAvatar);
  playerAvatar->color.a = EmptySeatOpacity;
}

void PlayerAvatar::UpdateTimerValue(float fillAmount) {
  SceneObject& ring = turnTimerCircle->Object();
  // Must be checked before `SetActive` below, so that the ring grows only when it appears and not
  // at each update.
  if (fillAmount > 0 && !ring.IsActiveSelf()) {
    ring.SetLocalScale(0.8F);  // the ring begins small, behind the face, and grows out
    Tween(*this).Append(tween::Scale(ring, 1, 0.25, Ease::OutBack));
  }
  ring.SetActive(fillAmount > 0);
  turnTimerCircle->look.fillAmount = fillAmount;
  // Green as long as there is time, then gold, then red.
  constexpr Color full = Color::Hex(0x62E36B), half = Color::Hex(0xFFC52E), empty = Color::Hex(0xFF4A3D);
  // Full green from 0.75 up, gold at 0.5, red from 0.25 down. For example, 0.625 gives 0.5,
  // halfway between gold and green.
  turnTimerCircle->color = fillAmount > 0.5F ? Lerp(half, full, std::min(1.0F, fillAmount * 4 - 2))
                                             : Lerp(empty, half, std::clamp(fillAmount * 4 - 1, 0.0F, 1.0F));
}

void PlayerAvatar::PlayerLeft() {
  leftContainer->SetActive(true);
  leftText->SetText(LocalizationService::Left);
}

void PlayerAvatar::FlipHorizontal() {
  RectTransform& panel = Object().Rect();
  // The panel is set to the right edge, not mirrored, so a second call would turn the marks and
  // the picture back but leave the panel there.
  panel.SetAnchors({1, panel.AnchorMin().y}, {1, panel.AnchorMax().y});
  panel.SetPivot({1, panel.Pivot().y});
  for (const auto& mark : {muteIndicator, awayIndicator}) {
    MirrorAnchors(*mark, Mirror::Horizontally);
    MirrorPivot(*mark, Mirror::Horizontally);
  }
  SceneObject& picture = playerAvatar->Object();
  picture.SetLocalScale(picture.LocalScale() * Vec2{-1, 1});
}

}  // namespace ludo
