#pragma once

#include <map>

#include "core/ui/dialog.h"
#include "core/ui/start_button_effects.h"
#include "lobby/race/race_frame.h"
#include "lobby/race/slot_view_item.h"

namespace ludo {

class LudoPlayer;
class Token;

// The standings of the current race, with the player's row always in sight. After the player has passed others, that row climbs from its
// old place. Its one button leads to a match while the race runs, and takes the prize afterwards. It follows the race only while it is
// open.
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
  // Lists the race anew. A climb that is under way ends there.
  void GenerateLeaderBoardData();

  int GetNumberOfCells(RecyclingList& /*list*/) override { return static_cast<int>(slotViewDataList.size()); }
  float GetCellViewSize(RecyclingList& /*list*/, int /*dataIndex*/) override { return normalSlotViewSize; }
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) override;

 private:
  void BuildList(SceneObject& panel);
  void BuildTimer(SceneObject& panel);

  void StandingsChanged(LudoPlayer* /*player*/, Token* /*token*/) { GenerateLeaderBoardData(); }
  // Pins the player's row to the end of the list behind which the real one lies.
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
  Ref<SlotViewItem> topSlotViewItem, botSlotViewItem;  // pinned
  Ref<SlotViewItem> botSlotViewItemVFX;                // climbs
  Ref<Label> timer, playButtonText;
  Ref<SceneObject> clockIcon, checkmarkIcon, preventTouch;
  Ref<Button> tooltipButton, playButton;
  Ref<StartButtonEffects> playButtonEffects;
  std::string bannerUrl;  // of a picture in the place of the theme's; may be empty
  Color colorTimerText, colorFinishTimerText{0.165F, 0.7F, 0.145F, 1};
  std::map<int, std::string> rankSkinChestMap;  // the stake whose chest a rank gets
  int normalRank = 4;                           // from here on all get the same
  int lowestRankWhenInit = 4;                   // the last rank in sight when the list stands at its top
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
  bool isReRankUser = false;   // the climb owns the player's row
  bool vfxRankUpStay = false;  // which goes on sparkling afterwards
  bool isJumping = false;
  bool wasClaimRefused = false;
};

}  // namespace ludo
