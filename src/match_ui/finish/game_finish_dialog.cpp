/*
 * Runs the result dialog from its parameters to the player's choice of button. SetParameters must
 * come before Show, which fills the header, builds one item per ranked seat, starts the
 * celebration and then drops the seat pointers. From there the animation clip leads: its first
 * event starts the burst effects of the items, its second the lasting ones and the buttons. The
 * items keep what they need from their seats, while GameInfoProvider is used again at the second
 * event and must still exist then.
 */
#include "match_ui/finish/game_finish_dialog.h"

#include "core/localisation/localization_service.h"
#include "match_ui/finish/play_again_offer.h"
#include "platform/animation/animation_events.h"
#include "platform/ui/layout.h"
#include "services/analytics/analytic_events.h"
#include "services/sound/sound_manager.h"
#include "services/util/util.h"

namespace ludo {

GameFinishDialog::GameFinishDialogParameters GameFinishDialog::ConstructParameters(
    bool userHasRewardedPlace, IPlayerStateProvider* ludoPlayerStateProvider, IGameInfoProvider* gameInfoProvider, Seats playerPlaces,
    Seats notFinishedPlayers, bool tutorialMatch, Callback<void()> onContinueHandler, Callback<void()> onPlayAgainHandler) {
  GameFinishDialogParameters parameters;
  parameters.UserHasRewardedPlace = userHasRewardedPlace;
  parameters.LudoPlayerStateProvider = ludoPlayerStateProvider;
  parameters.GameInfoProvider = gameInfoProvider;
  parameters.OnContinueHandler = std::move(onContinueHandler);
  parameters.PlayerPlaces = std::move(playerPlaces);
  parameters.NotFinishedPlayers = std::move(notFinishedPlayers);
  parameters.TutorialMatch = tutorialMatch;
  parameters.OnPlayAgainHandler = std::move(onPlayAgainHandler);
  return parameters;
}

void GameFinishDialog::OnCreate() {
  ADialog::OnCreate();
  continueBtn->onClick.Add({this, &GameFinishDialog::OnContinueButtonClicked});
  ctaContinueButton->onClick.Add({this, &GameFinishDialog::OnContinueButtonClicked});
  playAgainBtn->onClick.Add({this, &GameFinishDialog::OnPlayAgainButtonClicked});
  // These names must match the events in the clip. Without PlayItemsEffects no button would
  // appear, and the player could not go on from here.
  auto& events = gameFinishAnimator->Object().GetOrAdd<AnimationEvents>();
  events.On("ItemsRepositioned", {this, &GameFinishDialog::ItemsRepositioned});
  events.On("PlayItemsEffects", {this, &GameFinishDialog::PlayItemsEffects});
}

void GameFinishDialog::SetParameters(const ADialogParameters& parameters) { given = parameters.As<GameFinishDialogParameters>(); }

void GameFinishDialog::Show(Callback<void()> onHideCallback) {
  ADialog::Show(std::move(onHideCallback));
  AnalyticEvents::SendEvent(AnalyticEvents::GameResultsView);
  if (given.UserHasRewardedPlace) SoundManager::Instance()->FadeInAmbientSound(SoundManager::AfterVictoryAmbienceSoundID, true, 1);
  // Both variants stay hidden until PlayItemsEffects has chosen one, also when the dialog is shown
  // again.
  ctaContinueButton->Object().SetActive(false);
  buttonsContiner->SetActive(false);
  ShowHeader();
  BuildItems();
  SetEffects();
  // BuildItems and SetEffects read these lists, so they are cleared only after both. To show the
  // dialog again, call SetParameters again, or there will be no seats.
  given.PlayerPlaces.clear();
  given.NotFinishedPlayers.clear();
  gameFinishAnimator->Rebind();
}

void GameFinishDialog::OnDestroy() {
  ADialog::OnDestroy();
  // Asks for an existing sound manager only, because it can be gone before the dialog when the
  // program ends. The fade-out doesn't depend on whether the user has won.
  if (SoundManager* sounds = SoundManager::InstanceIfAny()) sounds->FadeOutAmbientSound(SoundManager::AfterVictoryAmbienceSoundID, 0.5F);
}

void GameFinishDialog::ShowHeader() {
  const bool hasWon = given.UserHasRewardedPlace;
  if (hasWon)
    winText->SetText(LocalizationService::Win);
  else
    loseText->SetText(LocalizationService::Lose);
  crownContainer->SetActive(hasWon);
  winContainer->SetActive(hasWon);
  loseContainer->SetActive(!hasWon);
}

// Walks through the ranks and takes the next placed seat if its place is that rank, otherwise the
// next seat without a place. Places 1 and 3 with two unplaced seats A and B give: first, A, third,
// B. The places must be distinct, in rising order and no higher than the number of seats, because
// only the foremost placed seat is compared.
GameFinishDialog::Seats GameFinishDialog::Ranking(const Seats& placed, const Seats& notFinished) {
  Seats ranking;
  auto nextPlaced = placed.begin(), nextOther = notFinished.begin();
  const int ranks = static_cast<int>(placed.size() + notFinished.size());
  for (int rank = 1; rank <= ranks; rank++) {
    if (nextPlaced != placed.end() && (*nextPlaced)->GetPlace() == rank)
      ranking.push_back(*nextPlaced++);
    else if (nextOther != notFinished.end())
      ranking.push_back(*nextOther++);
  }
  return ranking;
}

// Builds the last rank first, so that better places lie over worse ones.
void GameFinishDialog::BuildItems() {
  Util::RemoveObjectsAndClearList(gameFinishPlayerItems);
  const Seats ranking = Ranking(given.PlayerPlaces, given.NotFinishedPlayers);
  const Formation& formation = ranking.size() > 2 ? rows : duel;
  // The rank counts from 1, so the unsigned counter can stop at 0 without wrapping around; the
  // index into the ranking is one less.
  for (size_t rank = ranking.size(); rank > 0; rank--) {
    IPlayerInfoProvider& player = *ranking[rank - 1];
    // In the tutorial match only the opponents get the item with the fixed picture; the user's own
    // item stays a normal one.
    const bool isTutorialItem = given.TutorialMatch && !player.GetIsOwner();
    const auto& itemTemplate = isTutorialItem ? formation.gameFinishPLayerItemTutorialTemplate : formation.gameFinishPLayerItemTemplate;
    GameFinishPlayerItem& item = itemTemplate.Instantiate(*formation.gameFinishPlayerItemGridTransform);
    item.Object().SetName("Item" + std::to_string(rank));
    gameFinishPlayerItems.push_back(item);
    item.Init(player, *given.GameInfoProvider, isTutorialItem);
    if (rank > 1) item.Object().SetLocalScale(formation.scaleOfOthers);
    item.animator->Play("Enter" + std::to_string(rank));
  }
  Layout::RebuildNow(*formation.gameFinishPlayerItemGridTransform);
}

void GameFinishDialog::SetEffects() {
  // Stays 0 if the user's seat has no place. An effect with place 0 here suits every rewarded
  // place: a user who wins a prize as second gets those, but not the effects for place 1.
  int ownPlace = 0;
  for (IPlayerInfoProvider* player : given.PlayerPlaces) {
    if (!player->GetIsOwner()) continue;
    ownPlace = player->GetPlace();
    break;
  }
  for (const GameFinishEffect& one : gameFinishEffects) {
    // Switch the effect off first, so that it begins from its start each time the dialog is shown.
    one.effect->SetActive(false);
    one.effect->SetActive(given.UserHasRewardedPlace && (one.place < 1 || one.place == ownPlace));
  }
}

void GameFinishDialog::ItemsRepositioned() {
  for (const Ref<GameFinishPlayerItem>& item : gameFinishPlayerItems) item->ItemRepositioned();
}

void GameFinishDialog::PlayItemsEffects() {
  for (const Ref<GameFinishPlayerItem>& item : gameFinishPlayerItems) item->PlayItemEffects();
  // The provider is asked only if the user has no rewarded place. Exactly one of the two button
  // variants becomes active below.
  const bool offersPlayAgain = !given.UserHasRewardedPlace && PlayAgainOffer::IsPossible(*given.GameInfoProvider);
  if (offersPlayAgain) playAgainPrice->SetText(PlayAgainOffer::PriceText());
  ctaContinueButton->Object().SetActive(!offersPlayAgain);
  buttonsContiner->SetActive(offersPlayAgain);
}

void GameFinishDialog::OnContinueButtonClicked() {
  AnalyticEvents::SendEvent(AnalyticEvents::GameResultsContinue);
  given.OnContinueHandler();
}

void GameFinishDialog::OnPlayAgainButtonClicked() {
  AnalyticEvents::SendEvent(AnalyticEvents::GameResultPlayAgain);
  // The handler runs while the dialog is still open, and unlike after Continue, the dialog then
  // closes itself.
  given.OnPlayAgainHandler();
  Hide();
}

}  // namespace ludo
