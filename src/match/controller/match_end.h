#pragma once

#include "platform/loop/task.h"
#include "platform/object/component.h"

namespace ludo {

class LudoGameController;
class LudoPlayer;

// The end of a match for this device's player: books it with its rewards, shows result and chest, and leads to the next match or out. This
// end comes when the player's own seat has finished, or at the latest when the match ends for all. The match's controller owns it.
class MatchEnd : public Component {
 public:
  static constexpr float GameFinishDelay = 1.0F;  // seconds until the result is shown

  Ref<LudoGameController> match;

  // Stores the result and gives the player the rewards, before the result is shown. `shouldSkipViewsAlreadyShown` is true when the match
  // was over before the app started. Some of the end screens may have been shown then.
  void Book(bool shouldSkipViewsAlreadyShown);
  void ExitAfterGameIsFinish(bool shouldSkipViewsAlreadyShown);
  void ExitAfterPlayerFinished();
  // Whether the end is booked. The player may not have seen it yet.
  bool HasBegun() const { return isBooked; }
  bool PlayAgainBegan() const { return playAgainBegan; }
  void ShowGameFinishDialog(const std::vector<LudoPlayer*>& places, const std::vector<LudoPlayer*>& notFinished);
  // Starts another match like this one, if the player can pay it.
  void PlayAgain();
  // Changes how well bots roll in this player's later matches, depending on the result of this one.
  void UpdateBotDiceWeight();

 private:
  Task<> ConfirmExitGame(bool withPrizeDialog, bool shouldSkipViewsAlreadyShown);
  bool WasProfileAskedFor(bool shouldSkipViewsAlreadyShown) const;
  bool HasPrizedPlace() const;
  void CountFinishedMatch();
  void CalculateRewards();
  void SetCliamedRewards();
  // Removes the prize if the player has had it before. The tutorial can be played again, but pays each player only once.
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

  bool isBooked = false, matchEndBegan = false, playAgainBegan = false;  // each becomes true once in a match
  bool wasUnfinished = false;                                            // whether the player's record listed the match as unfinished
};

}  // namespace ludo
