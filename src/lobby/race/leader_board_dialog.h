#pragma once

#include <map>

#include "core/ui/dialog.h"
#include "core/ui/start_button_effects.h"
#include "lobby/race/race_frame.h"
#include "lobby/race/slot_view_item.h"

namespace ludo {

class LudoPlayer;
class Token;

// The standings of the current race, in which the player's row is always visible. If the player has passed others since the last time,
// their row climbs from its old place. While the race runs, the dialog's button leads to a match; afterwards it claims the prize. The
// dialog follows the race only while it is open.
class LeaderBoardDialog : public ADialog, public ListSource {
 public:
  struct LeaderBoardDialogParameters : ADialogParameters {};
  static LeaderBoardDialogParameters ConstructParameters() { return {}; }
  static LeaderBoardDialog& Build(SceneObject& parent);

  void OnCreate() override;
  void SetParameters(const ADialogParameters& /*parameters*/) override {}
  void Show(Callback<void()> onHideCallback) override;
  void Hide() override;

  // Shows the time that is left, and what the button will do.
  void UpdateRemainingLeaderBoardTimer();
  // Rebuilds the list. A climb that is still running is stopped.
  void GenerateLeaderBoardData();

  int GetNumberOfCells(RecyclingList& /*list*/) override { return static_cast<int>(slotViewDataList.size()); }
  float GetCellViewSize(RecyclingList& /*list*/, int /*dataIndex*/) override { return normalSlotViewSize; }
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) override;

 private:
  void BuildList(SceneObject& panel);
  void BuildTimer(SceneObject& panel);

  void StandingsChanged(LudoPlayer* /*player*/, Token* /*token*/) { GenerateLeaderBoardData(); }
  // Pins a copy of the player's row to the upper or lower end of the list when the real row is scrolled out of sight there.
  void UpdateUserSlotViewPosition();

  Routine RankUp(SlotViewData user, int oldUserIndex, int userIndex);
  void StartJump(int dataIndex, RecyclingList::Jump jump);
  void LandMovingSlot(int userIndex);
  void FinishRankUp(int userIndex);
  void StopRankUp();

  void OnPlayButtonClick();
  void OnCloseButtonClick() { Hide(); }
  void ShowLeaderBoardPreview();
  void RefuseClaim();
  void ClaimPrize();
  void PrizeSeen();

  RaceFrame frame;
  Ref<RecyclingList> scroller;
  Template<SlotViewItem> viewItemSlotTemplate{&SlotViewItem::Build};
  Ref<SlotViewItem> topSlotViewItem, botSlotViewItem;  // copies of the player's row, pinned to the list's ends
  Ref<SlotViewItem> botSlotViewItemVFX;                // the copy that climbs
  Ref<Label> timer, playButtonText;
  Ref<SceneObject> clockIcon, checkmarkIcon, preventTouch;
  Ref<Button> tooltipButton, playButton;
  Ref<StartButtonEffects> playButtonEffects;
  std::string bannerUrl;  // unless it is empty, this picture replaces the theme's
  Color colorTimerText, colorFinishTimerText{0.165F, 0.7F, 0.145F, 1};
  std::map<int, std::string> rankSkinChestMap;  // the name of the stake whose chest a rank gets
  int normalRank = 4;                           // from this rank on, all players get the same chest
  int lowestRankWhenInit = 4;                   // the last rank that is visible when the list is at its top
  float normalSlotViewSize = SlotViewItem::Size.y;
  // The climb, in seconds and world units.
  float timeWaitForLeaderboardOpenPopup = 0.7F;
  float scrollOffsetOldPosition = 1, cellOffsetOldPosition = 1, tweenTimeOldPosition = 0.35F;
  float scrollOffsetCurrentPosition = 0.7F, cellOffsetCurrentPosition = 1, tweenTimeCurrentPosition = 1.5F;
  float moveCellDurationPhaseUp = 0.6F, moveCellDurationPhaseDown = 0.25F;
  float overshoot = 0.51F, liftedScale = 1.05F;

  std::shared_ptr<LeaderBoardData> leaderBoardData;  // the race that the timer and the button speak of
  std::vector<SlotViewData> slotViewDataList;
  int currentUserRank = 0;
  RoutineHandle rankUpRoutine;
  bool isReRankUser = false;   // the climb is running and controls the player's row
  bool vfxRankUpStay = false;  // the player's row keeps sparkling after the climb
  bool isJumping = false;
  bool wasClaimRefused = false;
};

}  // namespace ludo
