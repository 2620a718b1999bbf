/*
 * Builds the level-up dialog's objects in code and stores those that must change later in the
 * dialog's fields. `LevelUpDialog::Build` makes the full-screen container, the backdrop and a
 * stage, and then hands the stage to the builders for the feature, the star and the rewards.
 * Components are filled in by the callback given to `Add`, because their `OnCreate` already uses
 * these references: the small stars and the large star's controller switch off their effects
 * there. The two captions get their text here, while the level numbers and the feature's name
 * start empty.
 */
#include "core/localisation/localize_text.h"
#include "core/theme/lights.h"
#include "core/theme/theme.h"
#include "lobby/level_up/level_up_animation_listener.h"
#include "lobby/level_up/level_up_dialog.h"
#include "lobby/level_up/level_up_tooltips_launcher.h"
#include "platform/draw/sprite_library.h"
#include "platform/scene/particles.h"

namespace ludo {
namespace {

constexpr Color StarLight = Color::Hex(0x6FC3FF);

// An object that only holds others, at a place counted from its parent's middle.
SceneObject& Spot(SceneObject& parent, std::string name, Vec2 place = {}) {
  SceneObject& spot = theme::Box(parent, std::move(name), {});
  spot.Rect().SetAnchoredPosition(place);
  return spot;
}

// Makes an empty label around the parent's middle, moved by `y`. Its box grows with the font: size
// 50 gives 960 by 80, size 76 about 960 by 122.
Label& Line(SceneObject& parent, std::string name, float size, float y) {
  Label& line = theme::Shrinking(theme::Heading(parent, std::move(name), "", size));
  line.Object().Rect().Place({0.5F, 0.5F}, {960, size * 1.6F}, {0, y});
  return line;
}

}  // namespace

// The landing stays at `x`, while the trail and the picture hang on the flyer, so they can move
// together. The explosion belongs to the landing and so does not follow the flyer.
LevelUpStarTooltip& LevelUpStarTooltip::Build(SceneObject& parent, float x, float side) {
  SceneObject& landing = Spot(parent, "Star", {x, 0});
  // A scale of -1 mirrors everything below the landing, so one flying animation serves both sides.
  landing.SetLocalScale({side, 1});
  SceneObject& flyer = Spot(landing, "Flyer");
  return landing.Add<LevelUpStarTooltip>([&](LevelUpStarTooltip& star) {
    star.fXTooltipTrail = BuildEffect(flyer, "level_up/trail");
    star.tooltipImage = theme::Picture(flyer, "Picture", "level_up/star", {120, 120}).Object();
    star.fXTooltipExplosion = BuildEffect(landing, "level_up/landing");
    star.starTooltipAnimator = theme::Animate(landing, "level_up/flying_star");
  });
}

LevelUpTooltipsLauncher& LevelUpTooltipsLauncher::Build(SceneObject& parent) {
  SceneObject& object = Spot(parent, "FlyingStars");
  // Must come before the component is added. On an active object, the launcher's `OnEnable` would
  // play the sound and send off the first star while the dialog is still being built.
  object.SetActive(false);
  return object.Add<LevelUpTooltipsLauncher>([&](LevelUpTooltipsLauncher& launcher) {
    launcher.tooltip1 = LevelUpStarTooltip::Build(object, -60, -1);
    launcher.tooltip2 = LevelUpStarTooltip::Build(object, 0, 1);
    launcher.tooltip3 = LevelUpStarTooltip::Build(object, 120, -1);
  });
}

void LevelUpDialog::BuildStar(SceneObject& stage) {
  levelContainer = Spot(stage, "Level");
  starIdleBackFX = Spot(*levelContainer, "Light");
  lights::Glow(*starIdleBackFX, StarLight.WithAlpha(0.7F), {820, 820});
  lights::Rays(*starIdleBackFX, StarLight.WithAlpha(0.55F), 900);
  // Kept in a local variable until the controller exists, which switches it on when the long
  // update animation begins.
  SceneObject& gathering = BuildEffect(*levelContainer, "level_up/gathering");

  SceneObject& star = Spot(*levelContainer, "Star");
  // The skeleton and its data must be in place before the controller is added below, whose
  // `OnCreate` takes the skeleton from this object and looks up the events in its data.
  star.Add<Skeleton>([](Skeleton& skeleton) { skeleton.SetData("level_up_star"); });
  SceneObject& number = Spot(*levelContainer, "Number", {0, -4});
  theme::Animate(number, "level_up/number");
  // Two labels lie on top of each other: this one carries the wide blue outline, the next one the
  // plain number. Both need the same text and size, or the outline no longer fits the digits.
  levelTextOutline = theme::Heading(number, "Outline", "", levelFontSize);
  levelTextOutline->SetOutline(10, Color::Hex(0x123C9F));
  levelText = theme::Heading(number, "Text", "", levelFontSize);
  levelText->SetOutline(0, theme::Outline);

  levelUpTitle = Spot(*levelContainer, "Title", {0, -200});
  theme::Animate(*levelUpTitle, "level_up/title");
  Image& ribbon = theme::Picture(*levelUpTitle, "Ribbon", "ui/panel_title_gold");
  ribbon.Object().Rect().SetSize({600, ribbon.Sprite()->size.y});
  Label& title = theme::Shrinking(theme::Heading(ribbon.Object(), "Text", "", 62));
  title.Object().Rect().Stretch({84, 84, 4, 22});
  Localized(title, "!!LEVEL_UP");
  starIdleFrontFX = BuildEffect(*levelContainer, "level_up/twinkle");

  levelUpStarSkeletonController = star.Add<LevelUpStarSkeletonController>([&](LevelUpStarSkeletonController& controller) {
    controller.LevelUpDialog = this;
    controller.fXLevelUpdatePreparation = gathering;
    controller.fXStarShow = BuildEffect(*levelContainer, "level_up/arrival");
    controller.fXLevelUpdateExplosion = BuildEffect(*levelContainer, "level_up/explosion");
    controller.fXRewardThrow = BuildEffect(*levelContainer, "level_up/throw");
  });
}

// The bar ends in a badge with the level that opens the feature.
void LevelUpDialog::BuildFeatureProgress(SceneObject& parent) {
  featureUnlockProgressContainer = Spot(parent, "Progress", {0, -340});
  featureUnlockProgressSlider = theme::Progress(*featureUnlockProgressContainer, "Bar", Tone::Gold, {680, 72});
  SceneObject& bar = featureUnlockProgressSlider->Object();
  progressEffect = BuildEffect(bar, "level_up/filling");
  // 340 is half of the bar's width of 680, so the badge sits at the bar's end. The two numbers
  // must change together.
  SceneObject& end = Spot(bar, "End", {340, 6});
  SceneObject& badge = theme::Picture(end, "Badge", "level_up/star", {170, 170}).Object();
  featureUnlockLevelText = theme::Heading(badge, "Level", "", 52);
  featureLevelAnimator = theme::Animate(badge, "level_up/badge");
  progressStartEffect = BuildEffect(end, "level_up/arrival");

  // Only the object is kept, because switching it on is enough to send off the stars.
  tooltipsLauncher = LevelUpTooltipsLauncher::Build(*featureUnlockProgressContainer).Object();
}

// First the feature waits, dark and locked, in a bubble; then it comes out in full colour.
void LevelUpDialog::BuildFeature(SceneObject& stage) {
  featureUnlockContainer = Spot(stage, "FeatureUnlock", {0, -130});
  // The bubble, the feature, its texts and the progress bar hang below this object, so its
  // animator moves them as one.
  SceneObject& scaled = Spot(*featureUnlockContainer, "Scaled");
  animatorContorller = theme::Animate(scaled, "level_up/feature_place");
  featureUnlockBubble = theme::Picture(scaled, "Bubble", "level_up/bubble", {500, 500});
  theme::Animate(featureUnlockBubble->Object(), "level_up/bubble");
  featureUnlockTargetImage = theme::Icon(featureUnlockBubble->Object(), "Picture", "ui/gift", 320);
  featureUnlockTargetImage->color = Color::Hex(0x7680B8);
  theme::Picture(featureUnlockTargetImage->Object(), "Lock", "ui/lock").Object().Rect().Place({1, 0}, {130, 130}, {30, -30});

  feature = Spot(scaled, "Feature");
  SceneObject& light = Spot(*feature, "Light");
  lights::Glow(light, theme::Gold.WithAlpha(0.7F), {700, 700});
  lights::Rays(light, theme::Gold.WithAlpha(0.6F), 860);
  featureUnlockImage = theme::Icon(*feature, "Picture", "ui/gift", 400);
  newFeatureUnlockedText = Line(*feature, "Name", 76, -280);
  BuildEffect(*feature, "level_up/bubble_burst");
  theme::Animate(*feature, "level_up/feature");
  feature->Add<LevelUpAnimationListener>();

  unlockLeaderboardSpark = BuildEffect(scaled, "level_up/twinkle");
  newFeatureText = Line(scaled, "Kind", 58, 310);
  newFeatureText->color = theme::Gold;
  BuildFeatureProgress(scaled);
}

void LevelUpDialog::BuildRewards(SceneObject& stage) {
  rewardContainer = Spot(stage, "Rewards");
  SceneObject& tray = theme::Picture(*rewardContainer, "Tray", "ui/panel_dark", {1000, 480}).Object();
  receivedChestAnimator = theme::Animate(tray, "level_up/tray");
  Label& received = Localized(Line(tray, "Received", 50, 172), "youReceived");
  receivedChestText = received.Object();
  // All rewards share one row, however many there are.
  HorizontalLayoutGroup& row = theme::Row(*rewardContainer, "Items", {940, ACollectedRewardItem::Size.y}, 0);
  // The row divides its width among the rewards: of 940 units, two equal items get 470 each and
  // four get 235. Heights are left to the items.
  row.SetControlledSizes(Sides::Width);
  row.SetExpanded(Sides::Width);
  row.Object().Rect().SetAnchoredPosition({0, -24});
  chestRewardsGrid = row.Object();
  // Stores the way to build an item, not an item, so the row starts empty.
  rewardItemTemplate = {&LevelUpCollectedRewardItem::Build};
}

LevelUpDialog& LevelUpDialog::Build(SceneObject& parent) {
  SceneObject& object = theme::Fill(parent, "LevelUpDialog");
  return object.Add<LevelUpDialog>([&](LevelUpDialog& dialog) {
    dialog.container = theme::Fill(object, "Container");
    dialog.container->Add<Image>();  // takes the taps from the first frame on
    dialog.blackBackground = theme::Backing(*dialog.container, "level_up/night").Object();
    dialog.blackBackground->SetActive(false);
    // The backdrop above belongs to the whole container, while the stage keeps to the safe area,
    // so that its contents stay clear of screen cut-outs.
    SceneObject& stage = theme::SafeFill(*dialog.container, "Stage");
    // These waits are short, because the first levels come after nearly every match.
    dialog.ShowStarDelay = 0.2F;
    dialog.LevelWaitTime = 0.7F;
    dialog.ProgressWaitTime = 0.6F;
    dialog.ProgressFillTime = 0.8F;
    dialog.ProgressDisappearingWaitTime = 0.35F;
    dialog.rewardMovementWaitTime = 0.25F;
    dialog.BuildFeature(stage);
    dialog.BuildStar(stage);
    dialog.BuildRewards(stage);
    dialog.userActionText = Line(stage, "Prompt", 50, -810);
    dialog.leaderboardIcon = PackagedSprite("race/tropical_adventure");
  });
}

}  // namespace ludo
