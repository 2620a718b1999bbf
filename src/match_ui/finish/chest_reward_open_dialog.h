#pragma once

#include "core/theme/dusk.h"
#include "core/ui/dialog.h"
#include "core/ui/start_button_effects.h"
#include "data/records/match_rewards.h"
#include "engine/providers.h"
#include "match_ui/finish/post_match_card_with_item.h"
#include "match_ui/finish/post_match_chest.h"
#include "platform/animation/animation_curve.h"
#include "platform/object/build.h"

namespace ludo {

// A chest drops in and opens, its rewards fly out of it as cards, and then come the buttons. After a match there can be a bonus card, whose
// reward the player gets for watching a video. The code that opens the dialog gives all other rewards, and closes the dialog after a tap on
// Continue.
class ChestRewardOpenDialog : public ADialog {
 public:
  enum class ERewardSource { LevelUp, GameReward };

  struct PostMatchDialogParameters : ADialogParameters {
    DataList<ludo::RewardData> RewardData;
    Callback<void()> OnDialogBecameNonFunctional;  // called after a tap on Continue
    std::string Source;                            // begins the names of the analytics events
    std::string FeeMultiplierId;                   // chooses the chest's look
    Callback<void()> OnPlayAgain;
    ERewardSource RewardSource = ERewardSource::LevelUp;
    IGameInfoProvider* GameInfoProvider = nullptr;
    bool ShowAdReward = false;
  };
  // Parameters for the dialog after a match.
  static PostMatchDialogParameters ConstructParameters(std::string feeMultiplierId, DataList<RewardData> rewardData, std::string source,
                                                       IGameInfoProvider* gameInfoProvider, Callback<void()> onDialogBecameNonFunctional,
                                                       Callback<void()> onPlayAgain, bool showAdReward);
  // Parameters for the dialog in the lobby.
  static PostMatchDialogParameters ConstructParameters(std::string feeMultiplierId, DataList<RewardData> rewardData, std::string source,
                                                       Callback<void()> onDialogBecameNonFunctional,
                                                       Callback<void()> onPlayAgain = nullptr);
  static ChestRewardOpenDialog& Build(SceneObject& parent);

  void OnCreate() override;
  void SetParameters(const ADialogParameters& parameters) override;
  void Show(Callback<void()> onHide) override;
  // Called when the bonus card has shown its reward.
  void AdRewardShown();

  // Picks an option by the weights; `draw` is a number from 0 up to, but not including, their sum.
  static std::shared_ptr<ChestVideoRewardData> GetRandomWeightedReward(const DataList<ChestVideoRewardData>& options, int draw);

 private:
  void BuildButtons();
  // Lets the cards fill the room between title and buttons, however many they are.
  void FitCards();

  void Reset();
  // Fades the dialog's background in, over the dark screen that the result dialog leaves behind.
  Routine CoverScreen();
  void OpenChest();
  void LayRewardsOut();
  PostMatchCardWithItem& AddCard(SceneObject& grid);
  void AddAdCard();
  void ChestOpenComplete();
  Routine ShowRewards();
  Routine FlyOut(Ref<PostMatchCardWithItem> card, Vec2 target);
  void ChestHided();
  Routine ShowButtonsLater();
  void ShowButtons();
  bool OffersPlayAgain() const;
  void SetDialogAsNonFunctional();
  void OnPlayAgainButtonClick();
  void SendSourceEvent(std::string_view event) const;

  int chestRewardGridMaxSize = 3;              // most cards in the first row
  float backgroundFadeTime = 0.25F;            // seconds in which the page covers what was there before
  float rewardExplosionTime = 0.67F;           // seconds for which a card flies
  float chestRewardExplosionWaitTime = 0.13F;  // seconds from one card to the next
  // Seconds from when the chest has vanished until the buttons appear: without a bonus card, and with one.
  float continueButtonappearingWaitTime = 0.5F, continueButtonappearingWaitTimeWithAd = 3;
  Ref<Dusk> dusk;
  Ref<SceneObject> background;
  Ref<Image> backgroundImage;
  std::shared_ptr<GameRewardData> gameRewardData;  // becomes `GameData::RewardData()` if that is still null
  Template<PostMatchCardWithItem> rewardItemTemplate;
  Ref<SceneObject> rewardRows, baseRewardsGrid, claimedRewardsGrid, collectionRewardsGrid;
  Ref<PostMatchChest> chestAnimationContainer;
  Ref<Label> userActionText, titleText, chestRewardsCount;
  AnimationCurve chestRewardTransitionCurve;     // over the time of a flight: the part of the remaining way that a card flies in one frame
  Ref<SceneObject> chestObject;                  // where the cards come from
  Ref<SceneObject> buttonBar, buttonsConatiner;  // the room for all buttons; the pair of Continue and Play again
  Ref<Button> continueButton, ctaContinueButton, playAgainButton;
  Ref<Label> playAgainPrice;
  Ref<SceneObject> continueButtonGlare, playAgainButtonGlare;
  Ref<StartButtonEffects> continueButtonAnimations, playAgainButtonAnimations;

  PostMatchDialogParameters given;
  std::vector<Ref<PostMatchCardWithItem>> baseRewardItems;
};

}  // namespace ludo
