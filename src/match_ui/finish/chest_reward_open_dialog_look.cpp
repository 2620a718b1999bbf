/*
 * Builds the scene objects of the chest dialog and sizes the block of reward cards. Build makes
 * the parts from back to front and stores them in the dialog's fields; at its end it calls
 * BuildButtons, which needs the container field to be set. FitCards needs the cards, the title and
 * the button bar: it measures the space between the last two and scales both card grids together
 * to fit. The number of columns is also left to FitCards, because it depends on the number of
 * cards.
 */
#include "core/theme/lights.h"
#include "core/ui/start_button_effects.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "match_ui/finish/end_buttons.h"
#include "platform/ui/canvas_group.h"

namespace ludo {
namespace {

// The grids are laid out with these sizes and FitCards calculates with them, so both must use the
// same numbers. Three cards side by side take 3 * 288 - 18 = 846 units, which may grow to
// RewardsWidth, about 1.13 times.
constexpr Vec2 RewardCardSize{270, 360}, RewardCardGap{18, 30};
constexpr float RewardRowsGap = 40, RewardsWidth = 960, RewardsLargestScale = 1.5F;

GridLayoutGroup& AddRow(SceneObject& parent, std::string name) {
  GridLayoutGroup& grid = theme::Box(parent, std::move(name)).Add<GridLayoutGroup>();
  grid.SetCellSize(RewardCardSize);
  grid.SetSpacing(RewardCardGap);
  grid.SetChildAlignment(TextAnchor::UpperCenter);
  return grid;
}

}  // namespace

ChestRewardOpenDialog& ChestRewardOpenDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "ChestRewardOpenDialog");
  SceneObject& container = theme::Fill(object, "Container");
  return object.Add<ChestRewardOpenDialog>([&](ChestRewardOpenDialog& dialog) {
    dialog.container = container;
    dialog.dusk = theme::Darken(container, "ui/vignette_deep");
    dialog.background = theme::Box(container, "Background");
    dialog.background->Rect().SetAnchors({0.5F, 0}, {0.5F, 1});
    dialog.background->Rect().SetSizeDelta({1440, 0});
    dialog.backgroundImage = theme::Backing(*dialog.background, "chests/backdrop");

    PostMatchChest& chest = PostMatchChest::Build(container);
    chest.Object().Rect().SetAnchoredPosition({0, -430});
    dialog.chestAnimationContainer = chest;
    dialog.chestRewardsCount = chest.chestCounterCard->GetInChildren<Label>();
    dialog.chestObject = theme::Box(container, "CardsStart");
    dialog.chestObject->Rect().SetAnchoredPosition({0, -360});

    Label& title = theme::Shrinking(theme::Heading(container, "Title", "", 84), 48);
    title.Object().Rect().Place({0.5F, 0.5F}, {960, 130}, {0, 660});
    // The light below is a child of the title and much larger, so this group keeps it from
    // catching taps too.
    title.Object().Add<CanvasGroup>().takesTaps = false;
    theme::Animate(title.Object(), "result/received");
    // The light behind the cards appears together with the title.
    SceneObject& light = theme::Box(title.Object(), "Light");
    light.Rect().SetAnchoredPosition({0, -700});
    lights::Glow(light, Color::Hex(0xB07CFF).WithAlpha(0.7F), {1300, 1300});
    lights::Rays(light, Color::Hex(0xD9C2FF).WithAlpha(0.35F), 1250);
    SceneObject& rows = theme::Box(container, "Rewards", {1020, 800});
    rows.Add<VerticalLayoutGroup>([](VerticalLayoutGroup& column) {
      column.SetSpacing(RewardRowsGap);
      column.SetChildAlignment(TextAnchor::MiddleCenter);
      column.SetControlledSizes(Sides::Both);
      column.SetExpanded(Sides::Width);
    });
    dialog.baseRewardsGrid = AddRow(rows, "BaseRewards").Object();
    dialog.collectionRewardsGrid = AddRow(rows, "CollectionRewards").Object();
    dialog.claimedRewardsGrid = theme::Box(container, "ClaimedRewards");
    dialog.userActionText = theme::Heading(container, "Action", "", 44);

    dialog.rewardItemTemplate = {&PostMatchCardWithItem::Build};
    dialog.rewardRows = rows;
    dialog.titleText = title;
    // The last value must be 1, so that a card covers all of the remaining way and lands exactly
    // on its target. With 100 units left, a card flies 2 at the start and 12 at half time.
    dialog.chestRewardTransitionCurve = AnimationCurve::Through({{0, 0.02F}, {0.5F, 0.12F}, {1, 1}});
    dialog.BuildButtons();
  });
}

void ChestRewardOpenDialog::FitCards() {
  // Starts at minus one gap, because each grid with cards adds a gap and the last needs none. Four
  // cards above one give -40 + 790 + 400 = 1150.
  Vec2 size{0, -RewardRowsGap};
  for (const auto& grid : {baseRewardsGrid, collectionRewardsGrid}) {
    const auto lies = [&](const auto& card) { return card->Object().Parent() == grid.Get(); };
    const int count = static_cast<int>(std::ranges::count_if(baseRewardItems, lies));
    if (count == 0) continue;
    // Both divisions round up, which spreads the cards evenly: four cards make two rows of two,
    // not three and one.
    const int rows = (count + chestRewardGridMaxSize - 1) / chestRewardGridMaxSize, perRow = (count + rows - 1) / rows;
    grid->Get<GridLayoutGroup>()->SetColumns(perRow);
    const Vec2 taken = RewardCardSize + RewardCardGap;
    size.x = std::max(size.x, taken.x * static_cast<float>(perRow) - RewardCardGap.x);
    size.y += taken.y * static_cast<float>(rows) - RewardCardGap.y + RewardRowsGap;
  }
  constexpr float margin = 24;
  // Title and bar have different parents, so their edges are compared in the container's
  // coordinates.
  const auto edge = [&](SceneObject& part, bool isUpper) {
    const Rect area = part.Rect().Local();
    return container->ToLocal(part.ToWorld({0, isUpper ? area.Top() : area.y})).y;
  };
  const float top = edge(titleText->Object(), false) - margin, foot = edge(*buttonBar, true) + margin;
  rewardRows->Rect().SetSize({rewardRows->Rect().Size().x, size.y});
  rewardRows->Rect().SetAnchoredPosition({0, (top + foot) / 2});
  // The tightest limit wins. A single card could grow 960 / 270 = 3.5 times in width, but stops at
  // 1.5.
  rewardRows->SetLocalScale(std::min({RewardsWidth / size.x, (top - foot) / size.y, RewardsLargestScale}));
}

void ChestRewardOpenDialog::BuildButtons() {
  const EndButtons buttons = EndButtons::Build(theme::Fill(*container, "ButtonArea"));
  buttonBar = buttons.bar;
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
