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

// A chest drops in and opens, its rewards fly out of it as cards, and then come the buttons. After a match it may add a bonus card, whose
// reward costs a video. The code that opens it gives the rewards, before or after, and closes it after Continue.
class ChestRewardOpenDialog : public ADialog {
 public:
  enum class ERewardSource { LevelUp, GameReward };

  struct PostMatchDialogParameters : ADialogParameters {
    DataList<ludo::RewardData> RewardData;
    Callback<void()> OnDialogBecameNonFunctional;  // Continue
    std::string Source;                            // begins the names of the analytics events
    std::string FeeMultiplierId;                   // chooses the chest's look
    Callback<void()> OnPlayAgain;
    ERewardSource RewardSource = ERewardSource::LevelUp;
    IGameInfoProvider* GameInfoProvider = nullptr;
    bool ShowAdReward = false;
  };
  // After a match.
  static PostMatchDialogParameters ConstructParameters(std::string feeMultiplierId, DataList<RewardData> rewardData, std::string source,
                                                       IGameInfoProvider* gameInfoProvider, Callback<void()> onDialogBecameNonFunctional,
                                                       Callback<void()> onPlayAgain, bool showAdReward);
  // In the lobby.
  static PostMatchDialogParameters ConstructParameters(std::string feeMultiplierId, DataList<RewardData> rewardData, std::string source,
                                                       Callback<void()> onDialogBecameNonFunctional,
                                                       Callback<void()> onPlayAgain = nullptr);
  static ChestRewardOpenDialog& Build(SceneObject& parent);

  void OnCreate() override;
  void SetParameters(const ADialogParameters& parameters) override;
  void Show(Callback<void()> onHide) override;
  // The bonus card has shown its reward.
  void AdRewardShown();

  // Picks an option by the weights; `draw` is a number from 0 up to, but not including, their sum.
  static std::shared_ptr<ChestVideoRewardData> GetRandomWeightedReward(const DataList<ChestVideoRewardData>& options, int draw);

 private:
  void BuildButtons();
  // Lets the cards fill the room between title and buttons, however many they are.
  void FitCards();

  void Reset();
  // Fades the page in over the dark that the result leaves behind.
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

  int chestRewardGridMaxSize = 3;              // cards in the first row
  float backgroundFadeTime = 0.25F;            // seconds in which the page covers what was there before
  float rewardExplosionTime = 0.67F;           // seconds that a card flies
  float chestRewardExplosionWaitTime = 0.13F;  // from one card to the next
  // From the chest's end to the buttons, without and with a bonus card.
  float continueButtonappearingWaitTime = 0.5F, continueButtonappearingWaitTimeWithAd = 3;
  Ref<Dusk> dusk;
  Ref<SceneObject> background;
  Ref<Image> backgroundImage;
  std::shared_ptr<GameRewardData> gameRewardData;  // used if the app has no such record yet
  Template<PostMatchCardWithItem> rewardItemTemplate;
  Ref<SceneObject> rewardRows, baseRewardsGrid, claimedRewardsGrid, collectionRewardsGrid;
  Ref<PostMatchChest> chestAnimationContainer;
  Ref<Label> userActionText, titleText, chestRewardsCount;
  AnimationCurve chestRewardTransitionCurve;     // which part of the remaining way a card flies in one frame
  Ref<SceneObject> chestObject;                  // where the cards come from
  Ref<SceneObject> buttonBar, buttonsConatiner;  // where all buttons stand; Continue and Play again
  Ref<Button> continueButton, ctaContinueButton, playAgainButton;
  Ref<Label> playAgainPrice;
  Ref<SceneObject> continueButtonGlare, playAgainButtonGlare;
  Ref<StartButtonEffects> continueButtonAnimations, playAgainButtonAnimations;

  PostMatchDialogParameters given;
  std::vector<Ref<PostMatchCardWithItem>> baseRewardItems;
};

}  // namespace ludo
