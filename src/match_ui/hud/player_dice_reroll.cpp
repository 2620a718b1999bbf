/*
 * Runs the offer to reroll as a countdown in a routine. `Init` and `InitPlayer` come before
 * `Show`, which reads the price from the provider. `ActivateReroll` opens the offer, and it ends
 * either by running out, which calls the time-up listeners, or by `StopWaitingReroll`, which
 * doesn't. A press only raises `onReroll`; payment is a separate call to `DecreaseGems`.
 */
#include "match_ui/hud/player_dice_reroll.h"

#include "core/managers/gameplay_events_manager.h"
#include "core/singletons/coroutine_runner.h"
#include "data/data_manager.h"
#include "data/enums/rewards.h"
#include "data/records/user_data.h"
#include "engine/events/gameplay_events.h"
#include "match_ui/hud/mirror.h"
#include "persistence/cache/cache_service.h"
#include "platform/base/guid.h"
#include "platform/loop/time.h"
#include "platform/ui/interface.h"
#include "services/analytics/analytic_events.h"
#include "tutorial/actionable_object.h"
#include "tutorial/object_pointer.h"
#include "tutorial/tutorial_hint_popup.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {
namespace {

bool IsTutorialActive() { return TutorialManager::Instance()->IsTutorialActive(); }

}  // namespace

void PlayerDiceReroll::Init() {
  diceRerollButton->onClick.Add({this, &PlayerDiceReroll::OnRerollClick});
  StopWaitingReroll();
  GameplayEventsManager::Instance()->SubscribeToEvent({this, &PlayerDiceReroll::OnGameplayEvent});
  if (IsTutorialActive()) diceRerollBg->Add<UIActionableObject>().SetKey(tutorialKey);
}

void PlayerDiceReroll::InitPlayer(IPlayerInfoProvider& playerInfoProvider, IGameInfoProvider& infoProvider) {
  ludoPlayerInfoProvider = &playerInfoProvider;
  gameInfoProvider = &infoProvider;
}

void PlayerDiceReroll::OnGameplayEvent(const AGameplayEvent& gameplayEvent) {
  // Other events leave the flag as it is. It is read when an offer opens, so the dice result must
  // arrive before that.
  if (auto* dice = dynamic_cast<const DiceResultGameplayEvent*>(&gameplayEvent)) isPenalty = dice->IsPenalty;
}

void PlayerDiceReroll::Show() {
  Object().SetActive(true);
  UpdateReroll();
}

void PlayerDiceReroll::Hide() {
  Object().SetActive(false);
  StopWaitingReroll();
}

void PlayerDiceReroll::UpdateReroll() {
  UpdateRerollPrice();
  UpdateRerollState();
}

void PlayerDiceReroll::UpdateRerollPrice() {
  // Overwrites a price set with `SetRerollPrice`. Both labels get it, as one is seen while the
  // offer is closed and the other while it is open.
  diceRerollGemPrice = ludoPlayerInfoProvider->GetRerollPrice();
  for (const auto& price : {diceRerollPrice, openRerollPrice}) price->SetText(std::to_string(diceRerollGemPrice));
}

bool PlayerDiceReroll::CheckGemsAreEnough() const {
  // Without user data the answer is no, so the offer shows as too expensive.
  auto user = DataManager::Instance()->userData;
  return user && user->gems >= diceRerollGemPrice;
}

void PlayerDiceReroll::UpdateRerollState() {
  const bool isEnough = CheckGemsAreEnough();
  diceRerollDisabledContainer->SetActive(!isEnough);
  for (const auto& price : {diceRerollPrice, openRerollPrice}) price->color = isEnough ? colors::White : Color{1, 0, 0, 1};
}

void PlayerDiceReroll::ActivateReroll() {
  // A hidden offer can't be opened. No countdown starts and the tutorial isn't told.
  if (!Object().IsActive()) return;
  auto* runner = SceneCoroutineRunner::Instance();
  // Ends an earlier countdown without its listeners, so that two never drive the ring at once.
  runner->StopRoutine(waiting);
  waiting = runner->StartRoutine(WaitForReroll());
  Interface::OfferAnew(diceRerollButton->Object());
  TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::ReRollActivated);
}

Routine PlayerDiceReroll::WaitForReroll() {
  // Drops the listeners of an earlier offer. One added before this line runs would be lost too.
  onRerollTimeIsUp.Clear();
  ShowOpen(true);
  if (isPenalty) ShowPenalty(true);
  const float length = IsTutorialActive() ? TutorialRerollWaitTime : PlayerRerollWaitTime;
  diceRerollTimer->look.fillAmount = 1;
  // The ring is updated after each frame's time is taken off: with 3 of 5 seconds left, it is
  // filled to 0.6.
  for (float remaining = length; remaining > 0; diceRerollTimer->look.fillAmount = remaining / length) {
    co_yield NextFrame();
    remaining -= Time::Delta();
  }
  StopWaitingReroll();
  // Take the listeners out before the call, because a listener may open the next offer and add listeners to it.
  std::exchange(onRerollTimeIsUp, {}).Raise();
}

void PlayerDiceReroll::StopWaitingReroll() {
  // The tutorial hears of the end only if a countdown was running, so the calls from `Init` or a
  // repeated `Hide` don't report it.
  if (waiting.IsRunning()) {
    if (IsTutorialActive()) {
      PopupManager::Instance()->Hide<TutorialHintPopUp>(0);
      TutorialManager::Instance()->TriggerEvent(ETutorialStepCondition::ReRollCompleted);
    }
    if (auto* runner = SceneCoroutineRunner::Instance()) runner->StopRoutine(waiting);
  }
  waiting = {};
  ShowOpen(false);
  ShowPenalty(false);
}

void PlayerDiceReroll::ShowOpen(bool isOpen) {
  diceRerollButton->SetInteractable(isOpen);
  diceRerollTimer->Object().SetActive(isOpen);
  diceRerollPriceContainer->SetActive(!isOpen);
  diceRerollText->SetActive(isOpen);
  rerollIcon->SetActive(!isOpen);
  rerollIconActive->SetActive(isOpen);
}

void PlayerDiceReroll::ShowPenalty(bool show) {
  // Without the glow, the animator and the arrow are left out as well.
  if (!rerollBackIdleFX) return;
  rerollBackIdleFX->SetActive(show);
  rerollButtonAnimator->SetBool(PenaltyAnimatorBool, show);
  auto* pointer = ObjectPointer::InstanceIfAny();
  if (!pointer) return;
  // Takes the old arrow away before a new one is made, so this button has at most one.
  if (rerollPointer) pointer->StopPointing(rerollPointer.Get());
  rerollPointer = show ? pointer->PointOnRectTransform(Object(), {0, -1}, true, false) : nullptr;
}

void PlayerDiceReroll::OnRerollClick() {
  if (!ludoPlayerInfoProvider->GetIsRerollEnabled()) return;
  if (IsTutorialActive()) AnalyticEvents::SendEvent(AnalyticEvents::TutorialReroll);
  onReroll.Raise();
}

void PlayerDiceReroll::DecreaseGems() {
  auto user = DataManager::Instance()->userData;
  if (!user) return;
  // Expects that `CheckGemsAreEnough` has been asked, since nothing stops the balance here from
  // going below zero. The subtraction comes first because the event below reports the gems that
  // are left.
  user->gems -= diceRerollGemPrice;
  const std::string gem = EnumName(RewardType::Gem);
  DataManager::Instance()->NoteCost(NewGuid(), RewardType::Gem, diceRerollGemPrice);
  AnalyticEvents::SendSpendEvent(gem, gem, diceRerollGemPrice, user->gems, AnalyticEvents::ParametersValue::Reroll,
                                 user->lastUncompleteRoomId, gameInfoProvider->GetRoomConnectionType());
  CacheService::SaveUserResources(*user);
  DataManager::Instance()->SaveUserData();
}

// Must follow `DecreaseGems`, not precede it. It loads the next price, so if that rises from 3 to
// 5, the player would otherwise pay 5 for this roll.
void PlayerDiceReroll::PrepareRerollDice() {
  StopWaitingReroll();
  UpdateReroll();
}

void PlayerDiceReroll::FlipVertical() {
  MirrorAnchors(Object(), Mirror::Vertically);
  MirrorPivot(Object(), Mirror::Vertically);
}

// The negative scale turns the contents over about the pivot. Mirroring the pivot too, say from
// 0.2 to 0.8, lets the rectangle reach as far to each side of that point as before.
void PlayerDiceReroll::FlipHorizontal() {
  Object().SetLocalScale(Object().LocalScale() * Vec2{-1, 1});
  MirrorPivot(Object(), Mirror::Horizontally);
}

}  // namespace ludo
