#pragma once

#include "platform/loop/task.h"
#include "platform/object/component.h"

namespace ludo {

class LudoGameController;
class LudoPlayer;

// The end of a match for this device's player: books it with its rewards, shows result and chest, and leads to the next match or out. It
// comes when the player's own seat has finished, or else with the end of the match for all. The match's controller owns it.
class MatchEnd : public Component {
 public:
  static constexpr float GameFinishDelay = 1.0F;  // seconds until the result is shown

  Ref<LudoGameController> match;

  // Gives the player the result as soon as the service has accepted it, before it is shown. With the skip flag, the match was over before
  // the app started, which may have shown some of the screens already.
  void Book(bool shouldSkipViewsAlreadyShown);
  void ExitAfterGameIsFinish(bool shouldSkipViewsAlreadyShown);
  void ExitAfterPlayerFinished();
  // Whether the end is booked. The player may not have seen it yet.
  bool HasBegun() const { return isBooked; }
  bool PlayAgainBegan() const { return playAgainBegan; }
  void ShowGameFinishDialog(const std::vector<LudoPlayer*>& places, const std::vector<LudoPlayer*>& notFinished);
  // Starts another match like this one, if the player can pay it.
  void PlayAgain();
  // Makes the bots' dice worse or better for this player, by the result.
  void UpdateBotDiceWeight();

 private:
  Task<> ConfirmExitGame(bool withPrizeDialog, bool shouldSkipViewsAlreadyShown);
  bool WasProfileAskedFor(bool shouldSkipViewsAlreadyShown) const;
  bool HasPrizedPlace() const;
  void CountFinishedMatch();
  void CalculateRewards();
  void SetCliamedRewards();
  // The tutorial can be played again, but pays each player once.
  void WithholdSecondPrize();
  void ApplyRewards();
  void ShowGameFinishView(bool showPrizedPlaces);
  void ShowInterstitial();
  Routine ShowGameFinishDialogWithDelay();
  void HideGameFinishDialog();
  void ShowGameRewardsView();
  void GoOnAfterRewards();
  void ShowPostMatchDialog(Callback<void()> onDialogBecameNonFunctional);
  void HidePostMatchDialog();
  void ShowUserInfoDialog();
  Task<> StartNextMatch();

  bool isBooked = false, matchEndBegan = false, playAgainBegan = false;  // each comes once in a match
  bool wasUnfinished = false;                                            // the player's record listed the match until it was booked
};

}  // namespace ludo
