/*
 * Leads the player through the opening of a chest after a match. `SetParameters` must come before
 * `Show`, which reads `given`. `Show` clears the last opening, darkens the screen and lays out the
 * cards unseen; after that the chest animation sets the pace through two callbacks.
 * `ChestOpenComplete` sends the cards flying from the chest to their places, and `ChestHided`
 * brings up the buttons after a wait. Without rewards there is no chest, and the continue button
 * appears right away.
 */
#include "match_ui/finish/chest_reward_open_dialog.h"

#include <algorithm>

#include "core/localisation/localization_service.h"
#include "data/data_manager.h"
#include "data/enums/rewards.h"
#include "data/game_data.h"
#include "match_ui/finish/ad_reward.h"
#include "match_ui/finish/play_again_offer.h"
#include "platform/loop/time.h"
#include "race/leader_board_manager.h"
#include "services/analytics/analytic_events.h"
#include "services/analytics/analytics_service.h"
#include "services/sound/sound_manager.h"
#include "services/util/util.h"

namespace ludo {

ChestRewardOpenDialog::PostMatchDialogParameters ChestRewardOpenDialog::ConstructParameters(
    std::string feeMultiplierId, DataList<RewardData> rewardData, std::string source, IGameInfoProvider* gameInfoProvider,
    Callback<void()> onDialogBecameNonFunctional, Callback<void()> onPlayAgain, bool showAdReward) {
  PostMatchDialogParameters parameters = ConstructParameters(std::move(feeMultiplierId), std::move(rewardData), std::move(source),
                                                             std::move(onDialogBecameNonFunctional), std::move(onPlayAgain));
  // `OffersPlayAgain` looks at this source and at the provider, so these parameters are the ones
  // that can lead to an offer to play again.
  parameters.RewardSource = ERewardSource::GameReward;
  parameters.GameInfoProvider = gameInfoProvider;
  parameters.ShowAdReward = showAdReward;
  return parameters;
}

ChestRewardOpenDialog::PostMatchDialogParameters ChestRewardOpenDialog::ConstructParameters(std::string feeMultiplierId,
                                                                                            DataList<RewardData> rewardData,
                                                                                            std::string source,
                                                                                            Callback<void()> onDialogBecameNonFunctional,
                                                                                            Callback<void()> onPlayAgain) {
  PostMatchDialogParameters parameters;
  parameters.RewardData = std::move(rewardData);
  parameters.OnDialogBecameNonFunctional = std::move(onDialogBecameNonFunctional);
  parameters.Source = std::move(source);
  parameters.FeeMultiplierId = std::move(feeMultiplierId);
  parameters.OnPlayAgain = std::move(onPlayAgain);
  return parameters;
}

void ChestRewardOpenDialog::OnCreate() {
  ADialog::OnCreate();
  Util::AlignBackgroundSprite(*backgroundImage, background->Rect());
  // Existing reward data is left alone. `GenerateAdReward` searches its chests for collectibles,
  // so the dialog's own data fills the gap if there is none.
  if (!GameData::RewardData() && gameRewardData) GameData::RewardData() = gameRewardData;
  continueButton->onClick.Add({this, &ChestRewardOpenDialog::SetDialogAsNonFunctional});
  ctaContinueButton->onClick.Add({this, &ChestRewardOpenDialog::SetDialogAsNonFunctional});
  playAgainButton->onClick.Add({this, &ChestRewardOpenDialog::OnPlayAgainButtonClick});
  buttonsConatiner->SetActive(false);
}

void ChestRewardOpenDialog::SetParameters(const ADialogParameters& parameters) { given = parameters.As<PostMatchDialogParameters>(); }

void ChestRewardOpenDialog::Show(Callback<void()> onHideCallback) {
  ADialog::Show(std::move(onHideCallback));
  // `Reset` stops every routine of the dialog, so it has to run before `CoverScreen` starts, or it
  // would stop the fade too.
  Reset();
  StartRoutine(CoverScreen());
  if (given.RewardData.empty())
    ctaContinueButton->Object().SetActive(true);
  else
    OpenChest();
  AnalyticsService::SendEvent(given.Source + "_" + std::string(AnalyticEvents::RewardView), {});
}

// Puts everything back to the beginning, because the last opening may have stopped at any point or may still be running.
void ChestRewardOpenDialog::Reset() {
  // The routines stop first, because a running `FlyOut` still moves a card that the next line
  // removes.
  StopAllRoutines();
  Util::RemoveObjectsAndClearList(baseRewardItems);
  for (SceneObject* part : {&userActionText->Object(), collectionRewardsGrid.Get(), baseRewardsGrid.Get(), claimedRewardsGrid.Get(),
                            &titleText->Object(), &chestAnimationContainer->Object(), &ctaContinueButton->Object(), buttonsConatiner.Get(),
                            continueButtonGlare.Get(), playAgainButtonGlare.Get()})
    part->SetActive(false);
}

Routine ChestRewardOpenDialog::CoverScreen() {
  dusk->strength = 1;
  Util::SetActiveWithFade(*background, true, backgroundFadeTime);
  co_yield Seconds(backgroundFadeTime);
  dusk->strength = 0.45F;  // as dark as the dialog's background, so that no jump is seen when the dialog closes
}

void ChestRewardOpenDialog::OpenChest() {
  SendSourceEvent(AnalyticEvents::ChestContinue);
  chestAnimationContainer->Object().SetActive(true);
  // From here on the animation is in charge: the first callback releases the cards, the second
  // leads to the buttons.
  chestAnimationContainer->InitChestOpening(given.FeeMultiplierId, {this, &ChestRewardOpenDialog::ChestOpenComplete},
                                            {this, &ChestRewardOpenDialog::ChestHided});
  SoundManager::Instance()->Play(SoundManager::RewardBoxShowSoundID, false);
  LayRewardsOut();
  baseRewardsGrid->SetActive(true);
  collectionRewardsGrid->SetActive(true);
}

PostMatchCardWithItem& ChestRewardOpenDialog::AddCard(SceneObject& grid) {
  PostMatchCardWithItem& card = rewardItemTemplate.Instantiate(grid);
  // Only the container is hidden. The card itself stays in its grid and keeps its place there,
  // which `ShowRewards` later reads as the target of the flight.
  card.Container().SetActive(false);
  baseRewardItems.push_back(card);
  return card;
}

void ChestRewardOpenDialog::LayRewardsOut() {
  // Collectibles are set aside until all other rewards have cards. Only then is the number of
  // merged cards known, which decides the grid for the collectibles.
  DataList<RewardData> collectibles;
  for (const auto& reward : given.RewardData) {
    if (reward->rewardType == RewardType::Collection) {
      // An item that the configuration lacks has no picture, so it gets no card.
      if (reward->collectionItem) collectibles.push_back(reward);
      continue;
    }
    // Rewards of the same type share a card: after a first coin reward, a second one only adds its
    // value to that card.
    auto same = std::ranges::find_if(baseRewardItems, [&](const auto& card) { return card->Data->rewardType == reward->rewardType; });
    if (same == baseRewardItems.end())
      AddCard(*baseRewardsGrid).Init(reward);
    else
      (*same)->AddRewardCount(reward->rewardValue);
  }
  // The collectibles stay together. With a limit of 4, two other cards and two collectibles share
  // the base grid, but with three collectibles all three move to the collection grid.
  const bool fits = baseRewardItems.size() + collectibles.size() <= static_cast<size_t>(chestRewardGridMaxSize);
  for (const auto& reward : collectibles) AddCard(fits ? *baseRewardsGrid : *collectionRewardsGrid).Init(reward);
  // The bonus card comes after that decision and doesn't count towards the limit, but it is
  // included in the number shown on the chest.
  if (given.ShowAdReward) AddAdCard();
  FitCards();
  chestRewardsCount->SetText(std::to_string(baseRewardItems.size()));
}

// If no reward can be drawn, the flag is cleared. Otherwise `ShowButtonsLater` and `ShowButtons`
// would act as if a bonus card were there, and the buttons wouldn't shine.
void ChestRewardOpenDialog::AddAdCard() {
  if (auto reward = GenerateAdReward())
    AddCard(*collectionRewardsGrid).InitAdCard(reward, *this);
  else
    given.ShowAdReward = false;
}

// Adds up the weights until they reach the draw. With weights 5, 3 and 2, a draw of 6 passes the
// first sum of 5 and stops at 8, the second option. A draw above the total gives the first option,
// so the list must not be empty.
std::shared_ptr<ChestVideoRewardData> ChestRewardOpenDialog::GetRandomWeightedReward(const DataList<ChestVideoRewardData>& options,
                                                                                     int draw) {
  int sum = 0;
  for (const auto& option : options) {
    sum += option->weight;
    if (sum >= draw) return option;
  }
  return options.front();
}

void ChestRewardOpenDialog::ChestOpenComplete() {
  SendSourceEvent(AnalyticEvents::ChestOpen);
  titleText->SetText(LocalizationService::YouReceived);
  titleText->Object().SetActive(true);
  baseRewardsGrid->SetActive(true);
  StartRoutine(ShowRewards());
}

Routine ChestRewardOpenDialog::ShowRewards() {
  SoundManager::Instance()->Play(SoundManager::RewardBoxOpenSoundID, false);
  // The routine pauses between cards, so it goes through a copy that later changes to
  // `baseRewardItems` can't disturb.
  const std::vector<Ref<PostMatchCardWithItem>> cards = baseRewardItems;
  for (size_t i = 0; i < cards.size(); i++) {
    // The place in the grid has to be read before the next line moves the container to the chest.
    const Vec2 target = cards[i]->Container().Position();
    cards[i]->Container().SetPosition(chestObject->Position());
    // The chest begins to go as the last card sets off, without waiting for it to land.
    if (i + 1 == cards.size()) chestAnimationContainer->HideChest();
    StartRoutine(FlyOut(cards[i], target));
    co_yield Seconds(chestRewardExplosionWaitTime);
  }
  // Needed when there are no cards, as when the only rewards are collectibles that the
  // configuration lacks: the loop then never hides the chest.
  chestAnimationContainer->HideChest();
}

Routine ChestRewardOpenDialog::FlyOut(Ref<PostMatchCardWithItem> card, Vec2 target) {
  // The container already lies at the chest but stays invisible for this time. `ShowRewards` waits
  // equally long between cards, so each card appears as the next one is started.
  co_yield Seconds(chestRewardExplosionWaitTime);
  SceneObject& flying = card->Container();
  flying.SetActive(true);
  for (float time = 0; time < rewardExplosionTime;) {
    time += Time::Delta();
    const float share = std::clamp(chestRewardTransitionCurve.Evaluate(time / rewardExplosionTime), 0.0F, 1.0F);
    // The share applies to the distance still left, not to the whole way: from 100 away, two
    // frames with a share of 0.5 lead to 50 and then 25. A share of 1 puts the card exactly on its
    // target.
    flying.SetPosition(flying.Position() + (target - flying.Position()) * share);
    co_yield NextFrame();
  }
}

void ChestRewardOpenDialog::ChestHided() { StartRoutine(ShowButtonsLater()); }

Routine ChestRewardOpenDialog::ShowButtonsLater() {
  co_yield Seconds(given.ShowAdReward ? continueButtonappearingWaitTimeWithAd : continueButtonappearingWaitTime);
  // The dialog may have been closed during the wait.
  if (IsOpen()) ShowButtons();
}

bool ChestRewardOpenDialog::OffersPlayAgain() const {
  // The provider is tested before it is dereferenced. An automatic claim that is still counting
  // down rules the offer out.
  return given.RewardSource == ERewardSource::GameReward && given.GameInfoProvider && PlayAgainOffer::IsPossible(*given.GameInfoProvider) &&
         LeaderBoardManager::Instance()->AutoClaimTime() <= 0;
}

void ChestRewardOpenDialog::ShowButtons() {
  // Asked once, so that the price, the single continue button and the pair of buttons all follow
  // the same answer.
  const bool offersPlayAgain = OffersPlayAgain();
  if (offersPlayAgain) playAgainPrice->SetText(PlayAgainOffer::PriceText());
  ctaContinueButton->Object().SetActive(!offersPlayAgain);
  buttonsConatiner->SetActive(offersPlayAgain);
  // While the bonus card still hides its reward, the buttons below don't shine.
  const bool beckons = !given.ShowAdReward;
  continueButtonGlare->SetActive(beckons);
  playAgainButtonGlare->SetActive(beckons);
  continueButtonAnimations->PlayStartButtonAccentAnimation(beckons);
  playAgainButtonAnimations->PlayStartButtonAccentAnimation(beckons);
}

// Turns on the glares that `ShowButtons` held back because of the bonus card.
void ChestRewardOpenDialog::AdRewardShown() {
  continueButtonGlare->SetActive(true);
  playAgainButtonGlare->SetActive(true);
  continueButtonAnimations->PlayStartButtonAccentAnimation(true);
}

void ChestRewardOpenDialog::SendSourceEvent(std::string_view event) const {
  AnalyticEvents::SendEvent(given.Source + "_" + std::string(event));
}

void ChestRewardOpenDialog::SetDialogAsNonFunctional() {
  SendSourceEvent(AnalyticEvents::ChestContinue);
  userActionText->Object().SetActive(false);
  // The dialog doesn't hide itself here, but only tells its owner. The callback is called without
  // a check, so it must be set.
  given.OnDialogBecameNonFunctional();
}

void ChestRewardOpenDialog::OnPlayAgainButtonClick() {
  AnalyticEvents::SendEvent(AnalyticEvents::GameRewardPlayAgain);
  given.OnPlayAgain();
  // Unlike the continue buttons, this one closes the dialog itself, after the callback has run.
  Hide();
}

}  // namespace ludo
