#include "core/theme/lights.h"
#include "core/ui/start_button_effects.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "match_ui/finish/end_buttons.h"

namespace ludo {
namespace {

GridLayoutGroup& AddRow(SceneObject& parent, std::string name) {
  GridLayoutGroup& grid = theme::Box(parent, std::move(name)).Add<GridLayoutGroup>();
  grid.SetCellSize({270, 360});
  grid.SetSpacing({18, 30});
  grid.SetChildAlignment(TextAnchor::UpperCenter);
  return grid;
}

}  // namespace

ChestRewardOpenDialog& ChestRewardOpenDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "ChestRewardOpenDialog");
  SceneObject& container = theme::Fill(object, "Container");
  SceneObject& background = theme::Box(container, "Background");
  background.Rect().SetAnchors({0.5F, 0}, {0.5F, 1});
  background.Rect().SetSizeDelta({1440, 0});
  Image& backdrop = theme::Backing(background, "chests/backdrop");

  PostMatchChest& chest = PostMatchChest::Build(container);
  chest.Object().Rect().SetAnchoredPosition({0, -430});
  SceneObject& mouth = theme::Box(container, "CardsStart");
  mouth.Rect().SetAnchoredPosition({0, -360});

  Label& title = theme::Shrinking(theme::Heading(container, "Title", "", 84), 48);
  title.Object().Rect().Place({0.5F, 0.5F}, {960, 130}, {0, 660});
  SceneObject& rows = theme::Box(container, "Rewards", {1020, 800});
  rows.Rect().SetAnchoredPosition({0, 60});
  rows.Add<VerticalLayoutGroup>([](VerticalLayoutGroup& column) {
    column.SetSpacing(40);
    column.SetChildAlignment(TextAnchor::MiddleCenter);
    column.SetControlledSizes(Sides::Both);
    column.SetExpanded(Sides::Width);
  });
  SceneObject& baseRow = AddRow(rows, "BaseRewards").Object();
  SceneObject& collectionRow = AddRow(rows, "CollectionRewards").Object();
  SceneObject& claimed = theme::Box(container, "ClaimedRewards");
  Label& action = theme::Heading(container, "Action", "", 44);

  return object.Add<ChestRewardOpenDialog>([&](ChestRewardOpenDialog& dialog) {
    dialog.container = container;
    dialog.background = background;
    dialog.backgroundImage = backdrop;
    dialog.rewardItemTemplate = {&PostMatchCardWithItem::Build};
    dialog.baseRewardsGrid = baseRow;
    dialog.collectionRewardsGrid = collectionRow;
    dialog.claimedRewardsGrid = claimed;
    dialog.chestAnimationContainer = chest;
    dialog.chestRewardsCount = chest.chestCounterCard->GetInChildren<Label>();
    dialog.userActionText = action;
    dialog.titleText = title;
    dialog.chestObject = mouth;
    dialog.chestRewardTransitionCurve = AnimationCurve::Through({{0, 0.02F}, {0.5F, 0.12F}, {1, 1}});
    dialog.BuildButtons();
  });
}

void ChestRewardOpenDialog::BuildButtons() {
  const EndButtons buttons = EndButtons::Build(*container);
  ctaContinueButton = buttons.single;
  buttonsConatiner = buttons.pair;
  continueButton = buttons.goOn;
  playAgainButton = buttons.playAgain;
  playAgainPrice = buttons.price;
  continueButtonGlare = lights::Glare(buttons.goOn);
  playAgainButtonGlare = lights::Glare(buttons.playAgain);
  continueButtonAnimations = StartButtonEffects::AddTo(buttons.goOn.Object());
  playAgainButtonAnimations = StartButtonEffects::AddTo(buttons.playAgain.Object());
}

}  // namespace ludo
