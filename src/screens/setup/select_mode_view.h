#pragma once

#include <optional>

#include "core/ui/radial_grid.h"
#include "screens/setup/fee_multiplier_item.h"
#include "screens/setup/setup_view.h"

namespace ludo {

enum class EGameType;
enum class PlayerModeType;

// Prepares an online match in the current city. The player chooses the number of players, the rules and the stake, which multiplies the
// entry fee and decides which chest the winner gets. The match itself takes the fee. The stake of the last match is preselected.
class SelectModeView : public ASetupView {
 public:
  static SelectModeView& Build(SceneObject& parent);

  void OnCreate() override;
  // Runs each time the view is shown.
  void Init() override;
  void OnUpdate() override;
  void Show(Callback<void()> onHideCallback) override;
  // The way back always leads to the lobby, wherever the player came from.
  void Hide(bool showPrevious) override;

 private:
  // The selection for which the list of stakes was made.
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
  // Rebuilds the list, and selects the stake at the same position as before.
  void ReloadFeeMultiplierItems();
  // Selects the stake with this id, or the lowest one if there is none with it.
  void UpdateFeeMultiplierItems(const std::string& targetId);
  void PlusBtnClick() { AddFeeMultiplier(false); }
  void AddFeeMultiplier(bool firstShow);
  void MinusBtnClick();
  // The chest, the stakes in the arc and the chest's name show that this stake is chosen. If it is locked, there is only dust.
  void PlayStakeEffects();
  // Goes to a stake one step at a time, as the two buttons do. If it is chosen already, its effects play again, to show that the phone has
  // felt the tap.
  void StepTo(size_t position);
  void UpdateMultiplierState(bool firstShow);
  void InitEntryFee();
  void UpdateMultiplierDetails(const FeeMultiplierData& stake, bool unlocked);
  void UpdateStartButtonState(bool enough, bool unlocked, bool firstShow);
  // The selected stake; none when the city offers no stake for the selected modes.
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
  bool isPlayerInShop = false;           // to get the coins for the chosen stake
  int shownCoins = 0;
  Ref<SceneObject> hand;
};

}  // namespace ludo
