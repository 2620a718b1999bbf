#pragma once

#include <optional>

#include "core/ui/radial_grid.h"
#include "screens/setup/fee_multiplier_item.h"
#include "screens/setup/setup_view.h"

namespace ludo {

enum class EGameType;
enum class PlayerModeType;

// Prepares an online match in the current city: how many play, by which rules, and for what stake, which multiplies the entry fee and
// chooses the winner's chest. The match itself takes the fee. The stake that is offered first is that of the last start.
class SelectModeView : public ASetupView {
 public:
  static SelectModeView& Build(SceneObject& parent);

  void OnCreate() override;
  // Runs on every show.
  void Init() override;
  void OnUpdate() override;
  void Show(Callback<void()> onHideCallback) override;
  // The way back always leads to the lobby, wherever the player came from.
  void Hide(bool showPrevious) override;

 private:
  // What a list of stakes belongs to.
  struct StakeSource {
    std::string roomId, gameModeId;
    PlayerModeType playerMode{};
    friend bool operator==(const StakeSource&, const StakeSource&) = default;
    static StakeSource Current();
  };

  void BuildStakePicker(SceneObject& body);
  void BuildBadge(SceneObject& area);
  void BuildFeeAndStart(SceneObject& body);

  static void ValidateModes();
  void PlayerModeChanged(PlayerModeItem& item) override;
  void GameModeChanged(GameModeItem& item) override;
  void ShowTooltipPopup() override;
  void RemoveHand();
  void ShowCoins();

  // --- the stake ---
  void CreateFeeMultiplierItems();
  void InitFeeMultiplierItems();
  void UpdateUnlockedFeeMultiplierItems();
  // Makes the list anew and selects what stands at the same position.
  void ReloadFeeMultiplierItems();
  // Selects the stake of an id, and the lowest one when it isn't there.
  void UpdateFeeMultiplierItems(const std::string& targetId);
  void PlusBtnClick() { AddFeeMultiplier(false); }
  void AddFeeMultiplier(bool firstShow);
  void MinusBtnClick();
  // Step by step, as by the two buttons.
  void StepTo(size_t position);
  void UpdateMultiplierState(bool firstShow);
  void InitEntryFee();
  void UpdateMultiplierDetails(const FeeMultiplierData& stake, bool unlocked);
  void UpdateStartButtonState(bool enough, bool unlocked, bool firstShow);
  // None when the city offers no stake for the selected modes.
  std::shared_ptr<FeeMultiplierData> SelectedFeeMultiplier() const;
  int EntryFee() const;
  bool IsEnoughMoney() const;

  // --- the start ---
  void OnPlayButtonClick();
  void ShowWaysToCoins();
  void PlayGame();
  Routine PlayGameAsync();
  void InitGameData(EGameType gameType) const;
  void PlayGameWithBots() override;

  Ref<Label> coinsText, entryFeeText, unlockText, chestName;
  Ref<Button> minusButton, plusButton;
  Ref<SceneObject> multiplierArea, entryFeeArea, lockedArea;
  Ref<RadialGrid> multiplierGrid;
  float degreesBetweenStakes = 0;
  std::vector<Ref<Image>> multiplierTypeColorImages;
  Ref<Animator> unlockTextAnimator;
  Color activeOutlineColor, inactiveOutlineColor;
  Ref<MultiplierChestEffects> multiplierChestEffects;
  Ref<MultiplierTypeEffects> multiplierTypeEffects;
  Ref<PrizeProgressEffects> prizeProgressEffects;
  Template<FeeMultiplierItem> feeMultiplierTemplate{&FeeMultiplierItem::Build};

  std::vector<Ref<FeeMultiplierItem>> feeMultiplierItems;
  std::optional<StakeSource> feeMultiplierSource;  // none until the items have been made
  size_t selectedFeeMultiplierIndex = 0;
  bool startButtonInteractable = false;  // the player can pay
  int shownCoins = 0;
  double otherPriceShownAt = -1;  // when a tap on "Start" has led to a cheaper city instead
  Ref<SceneObject> hand;
};

}  // namespace ludo
