/*
 * Builds the widgets of the standings dialog and sets the numbers that depend on its layout. Build
 * creates the frame first, because BuildList and BuildTimer hang their parts on its panel, and
 * adds the touch blocker last, so that it lies over everything else. BuildList also fixes how many
 * rows are visible, which the pinned copies and the climb rely on later.
 */
#include "core/theme/theme.h"
#include "core/ui/start_button_effects.h"
#include "lobby/race/leader_board_dialog.h"

namespace ludo {

LeaderBoardDialog& LeaderBoardDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "LeaderBoardDialog");
  return object.Add<LeaderBoardDialog>([&](LeaderBoardDialog& dialog) {
    dialog.frame = RaceFrame::Build(object, 1680);
    dialog.container = dialog.frame.container;
    SceneObject& panel = *dialog.frame.panel;
    dialog.BuildList(panel);
    dialog.BuildTimer(panel);
    dialog.tooltipButton = theme::RoundButton(panel, "Help", Tone::Blue, "question", 96);
    dialog.tooltipButton->Object().Rect().Place({0, 1}, {96, 96}, {-20, 20});

    dialog.playButton = theme::TextButton(panel, "RacePlay", Tone::Green, "", {520, 144});
    dialog.playButton->Object().Rect().SetAnchoredPosition({0, -712});
    dialog.playButtonText = theme::Caption(*dialog.playButton);
    dialog.playButtonText->SetFontSize(62);
    dialog.playButtonEffects = StartButtonEffects::AddTo(dialog.playButton->Object());
    // Covers the whole container, and its image catches the touches during a climb. It is active
    // after the build; StopRankUp switches it off when GenerateLeaderBoardData first runs.
    dialog.preventTouch = theme::Fill(*dialog.container, "PreventTouch");
    dialog.preventTouch->Add<Image>();
    // The keys must reach from 1 to normalRank, which is 4. The last entry also serves all lower
    // places.
    dialog.rankSkinChestMap = {{1, "fee_x10"}, {2, "fee_x5"}, {3, "fee_x3"}, {4, "fee_x2"}};
  });
}

void LeaderBoardDialog::BuildList(SceneObject& panel) {
  // Seven whole rows are visible. The others are hidden behind the edges of the frame.
  lowestRankWhenInit = 7;
  // Five sevenths of a list of seven rows are exactly five rows, whereas the default of 0.7 would
  // be 4.9 rows and cut through one. Change it together with the number of visible rows.
  scrollOffsetCurrentPosition = 5.0F / 7;  // a climb ends between two rows
  SceneObject& list = theme::Box(panel, "Standings");
  list.Rect().Place({0.5F, 1}, {SlotViewItem::Size.x, SlotViewItem::Size.y * static_cast<float>(lowestRankWhenInit)},
                    {0, -RaceFrame::SceneryHeight - 100});
  theme::Picture(list, "Well", "ui/panel_inset_dark").Object().Rect().Stretch({-10, -10, -8, -8});
  scroller = theme::List(list, "Rows");

  // The copies are children of the list's box and not of the scrolled content, so they stay in
  // place while the rows move. They are added after the scroller, which puts them in front of the
  // rows.
  const auto addCopy = [&](std::string name, float height) -> SlotViewItem& {
    SlotViewItem& row = SlotViewItem::Build(list);
    row.Object().SetName(std::move(name));
    constexpr float overhang = 5;  // otherwise a thin strip of the row behind would be visible
    // The factor 1 or -1 selects the upper or lower end. With seven rows that were each 100 high,
    // the offset would be (700 - 100) / 2 + 5 = 305 from the centre.
    row.Object().Rect().SetAnchoredPosition({0, height * ((list.Rect().Size().y - SlotViewItem::Size.y) / 2 + overhang)});
    return row;
  };
  topSlotViewItem = addCopy("PinnedTop", 1);
  botSlotViewItem = addCopy("PinnedBottom", -1);
  // Starts at the same place as the lower pinned copy and is drawn in front of it.
  botSlotViewItemVFX = addCopy("Climbing", -1);
  botSlotViewItemVFX->isMovingSlot = true;
}

void LeaderBoardDialog::BuildTimer(SceneObject& panel) {
  SceneObject& plate = theme::Picture(panel, "Timer", "ui/card").Object();
  plate.Rect().Place({0.5F, 1}, {340, 88}, {0, -RaceFrame::SceneryHeight + 20});
  clockIcon = theme::Picture(plate, "Clock", "ui/clock").Object();
  checkmarkIcon = theme::Picture(plate, "Check", "ui/check").Object();
  // Both icons share one place, since UpdateRemainingLeaderBoardTimer shows only one of them at a
  // time.
  for (const auto& icon : {clockIcon, checkmarkIcon}) icon->Rect().Place({0, 0.5F}, {96, 96}, {-6, 4});
  timer = theme::Shrinking(theme::Text(plate, "Time", "", 46));
  timer->Object().Rect().Stretch({84, 20, 4, 10});
  colorTimerText = theme::Ink;
}

}  // namespace ludo
