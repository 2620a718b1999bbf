/*
 * Sets up and places the panel of one seat and passes what happens to its player on to the
 * widgets. OnCreate links the widgets' events to the panel's own; Init must follow, because the
 * widgets and later calls read the player from its two providers. Init also works out the seat's
 * corner and mirrors the layout for it. A change of the screen only sets repositionRequired, and
 * OnLateUpdate does the moving, so several changes in one frame cost one pass. The speech bubble
 * is a popup, which the panel finds again by its index.
 */
#include "match_ui/hud/player_panel_base.h"

#include <cmath>

#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "match_ui/chat/player_message_bubble_popup.h"
#include "match_ui/hud/keyboard_safe_area.h"
#include "match_ui/hud/mirror.h"
#include "platform/device/screen.h"
#include "platform/scene/camera.h"
#include "platform/ui/rect_transform.h"
#include "services/error_reporting/error_reporting_service.h"
#include "tutorial/object_pointer.h"

namespace ludo {
namespace {

// Puts both horizontal anchors at 1, so that the object hangs on its parent's right edge, and
// keeps the vertical ones. An object that was stretched sideways loses its stretch.
void AnchorToTheRight(SceneObject& object) {
  RectTransform& rectangle = object.Rect();
  rectangle.SetAnchors({1, rectangle.AnchorMin().y}, {1, rectangle.AnchorMax().y});
}

}  // namespace

void PlayerPanelBase::OnCreate() {
  playerStateIndicator->onPlayerTakeOver.Add({this, [this] { onPlayerTakeOver.Raise(); }});
  playerDiceReroll->onReroll.Add({this, [this] { onRerollDice.Raise(); }});
  ownerPlayerDiceContainer->onRoll.Add({this, &PlayerPanelBase::RollClicked});
  // Keep the authored place, because UpdatePanelPosition moves a single die away from it and must
  // be able to put the dice back.
  ownerDiceContainerLocalPosition = ownerPlayerDiceContainer->Object().LocalPosition();

  playerStateIndicator->Init(*this);
  playerAvatar->Init();
  ownerPlayerDiceContainer->Init(*this);
  if (enemyPlayerDiceContainer) enemyPlayerDiceContainer->Init(*this);
  playerDiceReroll->Init();
  playerAvatarButton->onClick.Add({this, [this] { OnAvatarClick(); }});

  // FinishedGame only switches on the mark it needs, so they must all be off beforehand.
  for (auto& indicator : playerPlaceIndicators) indicator->SetActive(false);
  defaultPlaceIndicator->SetActive(false);
  rubberBandingLogContainer->SetActive(false);
  if (winToggleContainer) winToggleContainer->SetActive(false);
  Screen::Changed().AddOnce({this, &PlayerPanelBase::OnScreenChanged});
  KeyboardSafeArea::OnScreenVisibleHeightChange().Add({this, [this](bool) { OnScreenChanged(); }});
}

// Call this once per panel. The flips work on the present layout, partly by multiplying positions
// and a scale by -1, so a second call for a seat on the right would turn these back.
void PlayerPanelBase::Init(IGameInfoProvider& infoProvider, IPlayerInfoProvider& playerInfoProvider, float worldBoardSize, int diceCount,
                           int playerMaxCount) {
  gameInfoProvider = &infoProvider;
  ludoPlayerInfoProvider = &playerInfoProvider;
  boardSize = worldBoardSize;
  InitComponents();

  // The parts of the board lie clockwise from the lower left.
  const float half = static_cast<float>(playerMaxCount) / 2, part = static_cast<float>(playerInfoProvider.GetPlayerBoardPartIndex());
  // With four seats half is 2, so parts 0 and 1 are on the left, 2 and 3 on the right. For the
  // height, (1 + part) mod 4 gives 1, 2, 3, 0, and values below 2 mean the bottom: parts 0 and 3.
  // With two seats, the parts get the lower left and the upper right corner.
  playerDirection.x = half > part ? -1 : 1;
  playerDirection.y = std::fmod(half / 2 + part, half * 2) < half ? -1 : 1;
  flipVertical = playerDirection.y > 0;
  flipHorizontal = playerDirection.x > 0;
  if (flipVertical) FlipVertically();
  if (flipHorizontal) FlipHorizontally();

  for (auto& image : playerDistinctiveColorItems) image->color = playerInfoProvider.GetPlayerColor().WithAlpha(image->color.a);
  playerAvatar->SetAvatarFrame();
  UpdateDiceItems(diceCount);
  playerDiceReroll->Hide();
  playerStateIndicator->SetRolledDiceState({});
  goldenDicePanel->SetActive(false);
  playerPlaceContainer->SetActive(false);
}

void PlayerPanelBase::InitComponents() {
  playerStateIndicator->InitPlayer(*ludoPlayerInfoProvider);
  ownerPlayerDiceContainer->InitPlayer(*ludoPlayerInfoProvider);
  if (enemyPlayerDiceContainer) enemyPlayerDiceContainer->InitPlayer(*ludoPlayerInfoProvider);
  playerDiceReroll->InitPlayer(*ludoPlayerInfoProvider, *gameInfoProvider);
  playerDiceReroll->Hide();
}

void PlayerPanelBase::FlipVertically() {
  rubberBandingLogContainer->SetLocalPosition({0, RubberBandingLogContainerVerticalFlipOffset});
  MirrorPivot(*playerPanelContainer, Mirror::Vertically);
  for (auto& part : {playerTopContainer, mainPanel, goldenDicePanel}) MirrorAnchors(*part, Mirror::Vertically);
  if (bubbleMessagePositioner) {
    MirrorAnchors(*bubbleMessagePositioner, Mirror::Vertically);
    const Vec2 place = bubbleMessagePositioner->LocalPosition();
    // Reflects the height and then shifts it by the offset: with -8, a y of 150 becomes -158.
    bubbleMessagePositioner->SetLocalPosition({place.x, bubbleMessageOffsetY - place.y});
  }
  MirrorPivot(*goldenDicePanel, Mirror::Vertically);
  playerDiceReroll->FlipVertical();
}

void PlayerPanelBase::FlipHorizontally() {
  MirrorPivot(*playerPanelContainer, Mirror::Horizontally);
  goldenDicePanel->SetLocalScale(goldenDicePanel->LocalScale() * Vec2{-1, 1});
  MirrorPivot(*goldenDicePanel, Mirror::Horizontally);

  AnchorToTheRight(*playerPlaceContainer);
  MirrorPivot(*playerPlaceContainer, Mirror::Horizontally);
  RectTransform& place = playerPlaceContainer->Rect();
  place.SetAnchoredPosition(place.AnchoredPosition() * Vec2{-1, 1});
  if (bubbleMessagePositioner) {
    AnchorToTheRight(*bubbleMessagePositioner);
    bubbleMessagePositioner->SetLocalPosition(bubbleMessagePositioner->LocalPosition() * Vec2{-1, 1});
  }
  playerStateIndicator->FlipHorizontal();
  playerAvatar->FlipHorizontal();
  if (enemyPlayerDiceContainer) enemyPlayerDiceContainer->FlipHorizontal();
  playerDiceReroll->FlipHorizontal();
}

// Remembers whether there is just one die, because UpdatePanelPosition places that one
// differently. The dice take their new place only at the next repositioning.
void PlayerPanelBase::UpdateDiceItems(int diceCount) {
  singleDice = diceCount == 1;
  ownerPlayerDiceContainer->InitDiceItems(diceCount);
  if (enemyPlayerDiceContainer) enemyPlayerDiceContainer->InitDiceItems(diceCount);
}

void PlayerPanelBase::SetUpDice() {
  ownerPlayerDiceContainer->SetDiceSkin();
  if (enemyPlayerDiceContainer) enemyPlayerDiceContainer->SetDiceSkin();
}

void PlayerPanelBase::UpdatePanelPosition() {
  if (!playerPanelContainer) return;
  // With a board 10 wide, coefficients {1, 1.045}, no offset and the lower left seat, this gives
  // (-5, -5.225): level with the board's side and a little below its edge.
  const Vec2 corner = (boardSizeCoef * playerDirection + boardSizeCoefOffset) * (boardSize / 2);
  if (auto place = playerPanelContainer->Parent()->Rect().ScreenToLocal(Camera::WorldToScreen(corner)))
    playerPanelContainer->Rect().SetAnchoredPosition(*place);

  // A single die lies in the middle of the screen, within reach of both thumbs.
  SceneObject& dice = ownerPlayerDiceContainer->Object();
  // Undo an earlier move to the middle, so that the dice return to the panel when there is no
  // longer just one.
  dice.SetLocalPosition(ownerDiceContainerLocalPosition);
  if (!singleDice) return;
  const Vec2 middle = Camera::ScreenToWorld({std::floor(Screen::Size().x / 2), std::floor(Screen::Size().y / 2)});
  dice.SetPosition({middle.x, playerAvatar->Object().Position().y});
}

void PlayerPanelBase::UpdateColor() {
  for (auto& image : playerDistinctiveColorItems) image->color = ludoPlayerInfoProvider->GetPlayerColor().WithAlpha(image->color.a);
  playerStateIndicator->InitColor();
  playerAvatar->InitColor();
  playerAvatar->SetAvatarFrame();
  ownerPlayerDiceContainer->InitColor();
  if (enemyPlayerDiceContainer) enemyPlayerDiceContainer->InitColor();
}

void PlayerPanelBase::SetPlayerAvatarPreview() { SetPlayerName(ludoPlayerInfoProvider->GetPlayerName()); }

ludo::PlayerDiceContainer& PlayerPanelBase::PlayerDiceContainer() const {
  // Both tests belong to the condition, so a panel without the optional enemy dice uses the
  // owner's dice for every player.
  return *(ludoPlayerInfoProvider->GetIsOwner() || !enemyPlayerDiceContainer ? ownerPlayerDiceContainer : enemyPlayerDiceContainer);
}

// Gives null when there is no pointer, and also during a tutorial match, so callers must cope
// without an arrow.
SceneObject* PlayerPanelBase::PointAt(SceneObject& target, Vec2 direction) const {
  auto* pointer = ObjectPointer::InstanceIfAny();
  if (!pointer || gameInfoProvider->IsTutorialMatch()) return nullptr;
  return pointer->PointOnRectTransform(target, direction, false, false);
}

// Puts the point in the middle of the target's edge that faces the board. If the target reaches
// from y 2 to y 6, its centre is 4 and half its height 2, so the point lies at 2 on an upper panel
// and at 6 on a lower one.
void PlayerPanelBase::RepositionPoint(SceneObject& target, SceneObject& point) {
  Vec2 corners[4];
  target.Rect().WorldCorners(corners);
  const float halfHeight = std::abs(corners[1].y - corners[0].y) / 2;
  point.SetPosition((corners[0] + corners[2]) / 2 - Vec2{0, playerDirection.y * halfHeight});
}

void PlayerPanelBase::OnLateUpdate() {
  if (!repositionRequired) return;
  // Cleared before the work, so that a request made meanwhile is kept for the next frame. The
  // panel moves first, because the pointers and the bubble follow its parts.
  repositionRequired = false;
  UpdatePanelPosition();
  playerStateIndicator->RepositionAutoPlayerPointer();
  ownerPlayerDiceContainer->RepositionDicePointer();
  // The index is -1 until a message has been shown. It can outlive its bubble, so the result of
  // Get is tested as well.
  if (popupInstanceIndex < 0 || !bubbleMessagePositioner) return;
  if (auto* bubble = PopupManager::Instance()->Get<PlayerMessageBubblePopup>(popupInstanceIndex))
    bubble->SetPosition(Camera::WorldToScreen(bubbleMessagePositioner->Position()), false);
}

void PlayerPanelBase::FinishedGame(bool hasPrizedPlace, int place, Color /*placeColor*/) {
  goldenDicePanel->SetActive(false);
  playerDiceReroll->Hide();
  playerStateIndicator->Hide();
  if (!hasPrizedPlace) return;
  playerPlaceContainer->SetActive(true);
  // Place 4 with three indicators gives index 3 and so the default one. Place 0 wraps round to a
  // huge index and also ends at the default. Indicators and texts are tested separately, as their
  // lists may differ in length.
  const size_t index = static_cast<size_t>(place - 1);
  (index < playerPlaceIndicators.size() ? playerPlaceIndicators[index] : defaultPlaceIndicator)->SetActive(true);
  (index < playerPlaceTexts.size() ? playerPlaceTexts[index] : defaultPlaceText)->SetText(std::to_string(place));
}

void PlayerPanelBase::ShowBubbleMessage(const std::string& message, ChatMessageType messageType) {
  // Without a place to point at, no bubble is shown, and a report on the seat goes out instead.
  // Before Init there is no player to ask, so its values stay blank.
  if (!bubbleMessagePositioner) {
    std::string seat = "ActorNumber: , SlotIndex : , IsInitialized : , Place : , IsHomeOpen : ";
    if (auto* player = ludoPlayerInfoProvider) {
      auto text = [](bool value) { return value ? "True" : "False"; };
      seat = "ActorNumber: " + std::to_string(player->GetActorNumber()) + ", SlotIndex : " + std::to_string(player->GetSlotIndex()) +
             ", IsInitialized : " + text(player->GetIsInitialized()) + ", Place : " + std::to_string(player->GetPlace()) +
             ", IsHomeOpen : " + text(player->GetIsHomeOpen());
    }
    ErrorReportingService::Notify("ShowBubbleMessage : [" + seat + "]");
    return;
  }
  auto config = DataManager::Instance()->configData;
  // The old index goes in with the parameters before the new one replaces it.
  popupInstanceIndex = PopupManager::Instance()->Show<PlayerMessageBubblePopup>(PlayerMessageBubblePopup::ConstructParameters(
      Camera::WorldToScreen(bubbleMessagePositioner->Position()), false, message, messageType, flipVertical, flipHorizontal,
      config->chatBubbleVisibilityDuration, config->chatBubbleLettersMaxCount, popupInstanceIndex));
}

void PlayerPanelBase::HideBubbleMessage() {
  auto* bubble = PopupManager::Instance()->Get<PlayerMessageBubblePopup>(popupInstanceIndex);
  if (!bubble) return;
  bubble->StopAllRoutines();
  bubble->Hide();
}

void PlayerPanelBase::SetRubberBandingLog(bool leader, int score, int scoreDiff, bool rubberLogicEnabled, bool reverseRubberLogicEnabled,
                                          bool rubberActive, bool reverseRubberActive, bool notAffecting) {
  rubberBandingLogContainer->SetActive(true);
  // A leader's score stands alone, as in 120; other players also get the difference, as in 120/35.
  rubberBandingValue->SetText(std::to_string(score) + (leader ? "" : "/" + std::to_string(scoreDiff)));
  rubberBandingValueStrike->SetActive(notAffecting && (rubberActive || reverseRubberActive));
  // The first match wins: red for active reverse rubber banding, even if the normal kind is active
  // too, then green, then white if either is merely enabled, else grey. The two marks below show
  // what is enabled, not what is active.
  rubberBandingValue->color = reverseRubberActive                               ? Color{1, 0, 0, 1}
                              : rubberActive                                    ? Color{0, 1, 0, 1}
                              : rubberLogicEnabled || reverseRubberLogicEnabled ? colors::White
                                                                                : Color{0.5F, 0.5F, 0.5F, 1};
  rubberBandingLeaderIcon->SetActive(leader);
  rubberBandingActiveMark->SetActive(rubberLogicEnabled);
  reverseRubberBandingActiveMark->SetActive(reverseRubberLogicEnabled);
}

void PlayerPanelBase::ShowPlayerWinToggle() {
  if (winToggleContainer) winToggleContainer->SetActive(true);
}

}  // namespace ludo
