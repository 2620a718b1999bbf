#pragma once

#include "core/ui/dialog.h"
#include "match_ui/finish/game_finish_player_item.h"
#include "match_ui/player_info_provider.h"
#include "platform/animation/animator.h"
#include "platform/object/build.h"
#include "platform/ui/button.h"

namespace ludo {

class LinearLayoutGroup;

// The result of a match: every seat from the first place to the last, victory or defeat, and what celebrates the user's place. After its
// animation, a Continue button appears, and also a Play again button if another match is offered. The dialog gives no rewards, and stays
// open after a tap on Continue: the code that opened it must close it.
class GameFinishDialog : public ADialog {
 public:
  // The dialog reads the seats only inside `Show`, because they may change later.
  using Seats = std::vector<IPlayerInfoProvider*>;

  struct GameFinishDialogParameters : ADialogParameters {
    bool UserHasRewardedPlace = false;
    IPlayerStateProvider* LudoPlayerStateProvider = nullptr;  // nothing reads it
    IGameInfoProvider* GameInfoProvider = nullptr;
    Callback<void()> OnContinueHandler;
    Seats PlayerPlaces, NotFinishedPlayers;
    bool TutorialMatch = false;
    Callback<void()> OnPlayAgainHandler;
  };
  // `playerPlaces` are the seats with a place, the first in front, `notFinishedPlayers` the others. Pass a list of seats of a derived class
  // as `{seats.begin(), seats.end()}`.
  static GameFinishDialogParameters ConstructParameters(bool userHasRewardedPlace, IPlayerStateProvider* ludoPlayerStateProvider,
                                                        IGameInfoProvider* gameInfoProvider, Seats playerPlaces, Seats notFinishedPlayers,
                                                        bool tutorialMatch, Callback<void()> onContinueHandler,
                                                        Callback<void()> onPlayAgainHandler);
  static GameFinishDialog& Build(SceneObject& parent);

  void OnCreate() override;
  void SetParameters(const ADialogParameters& parameters) override;
  void Show(Callback<void()> onHide) override;
  // Ends the ambient sound of a victory, however the player leaves the match.
  void OnDestroy() override;

  // The seats in the order of their ranks. Seats without a place fill the gaps and the end.
  static Seats Ranking(const Seats& placed, const Seats& notFinished);

 private:
  struct Formation {
    Template<GameFinishPlayerItem> gameFinishPLayerItemTemplate, gameFinishPLayerItemTutorialTemplate;
    // Lays the seats out. The one that was made last lies in front.
    Ref<SceneObject> gameFinishPlayerItemGridTransform;
    float scaleOfOthers = 1;  // size of the other seats, compared with the first
  };

  void BuildHeader(SceneObject& stage);
  static Formation BuildFormation(LinearLayoutGroup& group, const GameFinishPlayerItem::Form& form, float scaleOfOthers);

  void ShowHeader();
  void BuildItems();
  void SetEffects();
  void ItemsRepositioned();
  void PlayItemsEffects();
  void OnContinueButtonClicked();
  void OnPlayAgainButtonClicked();

  // Plays the dialog's clip. The clip raises `ItemsRepositioned` when all seats stand at their places, and then `PlayItemsEffects`, which
  // also shows the buttons.
  Ref<Animator> gameFinishAnimator;
  Ref<SceneObject> crownContainer, winContainer, loseContainer;
  Ref<Label> winText, loseText;
  // The two layouts: two seats stand side by side on large cards, more than two stand in rows.
  Formation duel, rows;
  Ref<Button> continueBtn, ctaContinueButton, playAgainBtn;
  Ref<Label> playAgainPrice;
  Ref<SceneObject> buttonsContiner;  // Continue and Play again
  std::vector<GameFinishEffect> gameFinishEffects;

  GameFinishDialogParameters given;
  std::vector<Ref<GameFinishPlayerItem>> gameFinishPlayerItems;
};

}  // namespace ludo
