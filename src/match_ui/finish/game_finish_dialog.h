#pragma once

#include "core/ui/dialog.h"
#include "match_ui/finish/game_finish_player_item.h"
#include "match_ui/player_info_provider.h"
#include "platform/animation/animator.h"
#include "platform/object/build.h"
#include "platform/ui/button.h"

namespace ludo {

class LinearLayoutGroup;

// The result of a match: every seat from the first place to the last, victory or defeat, and what celebrates the user's place. It ends with
// a button to go on, or with two when another match is offered; they appear when its animation says so. It gives no rewards and stays open
// on Continue: the code that opened it closes it.
class GameFinishDialog : public ADialog {
 public:
  // Seats are read while the dialog is being shown and never later.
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
    // Lays the seats out, the last one made in front.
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

  // Its clip raises `ItemsRepositioned` when the rows stand, then `PlayItemsEffects`, which brings the buttons.
  Ref<Animator> gameFinishAnimator;
  Ref<SceneObject> crownContainer, winContainer, loseContainer;
  Ref<Label> winText, loseText;
  // Two seats stand side by side on large cards, more of them in rows.
  Formation duel, rows;
  Ref<Button> continueBtn, ctaContinueButton, playAgainBtn;
  Ref<Label> playAgainPrice;
  Ref<SceneObject> buttonsContiner;  // Continue and Play again
  std::vector<GameFinishEffect> gameFinishEffects;

  GameFinishDialogParameters given;
  std::vector<Ref<GameFinishPlayerItem>> gameFinishPlayerItems;
};

}  // namespace ludo
