/*
 * Runs the cards for player modes and game modes, and the arrow that swings between the player
 * modes. Init fills a card from its mode's data and sets the toggle silently, so the first look is
 * drawn directly and not through the toggle's event. Later changes arrive in ToggleChanged, which
 * updates the look for on and off but reports to the screen only when a card is switched on. A tap
 * on a locked card is refused by its toggle and answered with a message about the level that opens
 * the mode.
 */
#include "screens/setup/mode_items.h"

#include "core/localisation/localization_service.h"
#include "core/localisation/localize.h"
#include "core/ui/toast_message_manager.h"
#include "data/enums/modes.h"
#include "platform/loop/time.h"
#include "platform/ui/rect_transform.h"
#include "services/util/util.h"

namespace ludo {

static std::string UnlockLevelOf(const FeatureData& mode) { return Localize::GetText("!!LEVEL") + " " + std::to_string(mode.unlockLevel); }

// Answers a refused tap on either kind of card.
static void TellWhatOpens(const FeatureData& mode) {
  ToastMessageManager::Instance()->ShowToastMassage(LocalizationService::UnlocksAtLevel + " " + std::to_string(mode.unlockLevel));
}

// --- player modes ---

void PlayerModeItem::OnCreate() {
  toggle->onValueChanged.Add({this, &PlayerModeItem::ToggleChanged});
  // The data is read when the tap is refused, not here, because Init supplies it only later.
  toggle->onRefused.Add({this, [this] { TellWhatOpens(*data); }});
}

void PlayerModeItem::Init(std::shared_ptr<PlayerModeData> modeData, ToggleGroup& group, bool selected,
                          Callback<void(PlayerModeItem&)> onSelect, bool unlocked) {
  // Has to come first, since TypeIndex and the texts below read the data.
  data = std::move(modeData);
  onSelected = std::move(onSelect);
  Object().SetName(EnumName(data->playerModeType));
  nameText->SetText(data->displayName);
  lockMark->SetActive(!unlocked);
  // Is written for unlocked modes too, where the hidden lock hides it as well.
  unlockLevel->SetText(UnlockLevelOf(*data));
  toggle->SetGroup(&group);
  toggle->SetInteractable(unlocked);
  // The silent call doesn't reach ToggleChanged, which is why ShowState is called at the end.
  toggle->SetOnSilently(selected);
  // The card holds a picture for each type, and this leaves just the one of its own mode visible.
  for (size_t type = 0; type < imageHolders.size(); type++) imageHolders[type]->Object().SetActive(type == TypeIndex());
  for (const auto& effect : activationEffects) effect->SetActive(false);
  ShowState(selected);
}

void PlayerModeItem::ShowState(bool isOn) {
  activeBackground->SetActive(isOn);
  pointingEffect->SetActive(isOn);
  passiveBackground->SetActive(!isOn);
}

void PlayerModeItem::ToggleChanged(bool isOn) {
  ShowState(isOn);
  // The list of effects may be shorter than the list of types, so a type beyond its end simply has
  // none.
  if (TypeIndex() < activationEffects.size()) activationEffects[TypeIndex()]->SetActive(isOn);
  // The card that loses the selection gets here as well. It has to change its look, but must not
  // report itself as selected.
  if (!isOn) return;
  imageHolders.at(TypeIndex())->Replay();
  onSelected(*this);
}

// --- game modes ---

void GameModeItemEffects::OnCreate() {
  // Wrapped in a function so that the handler is looked up at each change. At this point Init
  // hasn't set it yet.
  toggle->onValueChanged.Add({this, [this](bool isOn) { onToggleValueChanged(isOn); }});
}

void GameModeItemEffects::Init(ToggleGroup& group, bool selected, Callback<void(bool)> onToggleValueChangedHandler) {
  onToggleValueChanged = std::move(onToggleValueChangedHandler);
  toggle->SetGroup(&group);
  toggle->SetOnSilently(selected);
  ModeImageAnimator->SetEnabled(false);
}

void GameModeItemEffects::SetPicture(const std::string& url, bool isEmbedded) {
  // The locked shape gets the same picture, so a locked mode can still be recognised by its
  // outline.
  for (const auto& image : {ModeImage, LockedShape}) Util::ShowPicture(*image, url, isEmbedded);
}

// Swaps the picture for the lock with its shape, and makes the toggle refuse taps.
void GameModeItemEffects::SetLockedState(bool locked) {
  ModeImage->Object().SetActive(!locked);
  toggle->SetInteractable(!locked);
  LockContainer->SetActive(locked);
}

void GameModeItem::Init(std::shared_ptr<GameModeData> modeData, ToggleGroup& group, bool selected, Callback<void(GameModeItem&)> onSelect,
                        bool unlocked) {
  data = std::move(modeData);
  onSelected = std::move(onSelect);
  Object().SetName(data->featureName);
  nameText->SetText(data->displayName);
  // Effects() picks the look by the mode's type, so the data must be set before this. A type
  // without a look makes at() throw.
  for (const auto& effects : modeEffects) effects->Object().SetActive(effects == &Effects());
  Effects().Init(group, selected, {this, &GameModeItem::ToggleChanged});
  Effects().OnRefused().Add({this, [this] { TellWhatOpens(*data); }});
  Effects().SetPicture(data->featureImageUrl, data->isIconEmbedded);
  Effects().PassiveName->SetText(data->displayName);
  Effects().UnlockLevel->SetText(UnlockLevelOf(*data));
  Effects().SetLockedState(!unlocked);
  ShowState(selected, true);
}

void GameModeItem::ShowState(bool isOn, bool firstShow) {
  Effects().ActiveFrame->SetActive(isOn);
  Effects().PassiveFrame->SetActive(!isOn);
  nameText->Object().SetActive(isOn);
  // The effect marks a change of selection, so it stays off for the card that is selected when the
  // screen opens.
  activationEffect->SetActive(isOn && !firstShow);
}

void GameModeItem::ToggleChanged(bool isOn) {
  ShowState(isOn, false);
  if (!isOn) return;
  Effects().PlayBounceAnimation();
  onSelected(*this);
}

// --- the arrow between them ---

void PlayerModeSwitchArrow::MoveToPosition(Vec2 position, bool immediately) {
  // Ends a swing that is still under way. Otherwise two routines would set the position in turn.
  StopRoutine(moving);
  moving = StartRoutine(Move({position.x, Object().Rect().AnchoredPosition().y}, immediately));
}

Routine PlayerModeSwitchArrow::Move(Vec2 target, bool immediately) {
  RectTransform& rect = Object().Rect();
  // A quadratic curve whose control point lies beyond the target. From -200 to 200 the control is
  // at 340: halfway through time the arrow is at 170, at 0.8 it is at about 229, and then it comes
  // back to 200.
  const Vec2 start = rect.AnchoredPosition(), control{target.x * flexOffset, target.y};
  // An immediate move skips the loop and so never waits for a frame.
  for (float t = 0; !immediately && t < 1;) {
    t += Time::Delta() / moveDuration;
    rect.SetAnchoredPosition(Lerp(Lerp(start, control, t), Lerp(control, target, t), t));
    co_yield NextFrame();
  }
  // The last step can carry t past 1, so the exact target is set here.
  rect.SetAnchoredPosition(target);
}

}  // namespace ludo
