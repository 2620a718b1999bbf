/*
 * Builds the object tree of the lobby's main view in code and stores references to the parts that
 * are filled, shown or tapped later. Build creates the shared layers and hands them to one builder
 * per group of widgets. The order of those calls matters, because later steps read references that
 * earlier builders have stored. Some widgets start inactive, and some labels start with empty
 * text, so the tree needs filling before it shows anything about the player.
 */
#include "core/localisation/localize_text.h"
#include "core/theme/pop_in.h"
#include "core/theme/theme.h"
#include "data/enums/rewards.h"
#include "data/records/tutorial_data.h"
#include "lobby/cities/city_ornaments.h"
#include "lobby/main/lobby_main_view.h"
#include "lobby/race/leaderboard_button_fly_animation.h"
#include "platform/scene/particles.h"
#include "platform/ui/mask.h"
#include "tutorial/actionable_object.h"

namespace ludo {
namespace {

// Heights of the widgets' centres above the lower edge of the screen.
constexpr float PlayRowY = 335, KeyBarY = 525, RoomNameY = 660;
// The button's centre is at PlayRowY, so it reaches from 240 to 430. The key bar, 100 high around
// 525, spans 475 to 575, and the room name, 130 high around 660, begins at 595. Changing one
// height means checking these gaps.
constexpr Vec2 PlayButtonSize{560, 190};

// Places an object by its centre, around which it then grows and shrinks.
SceneObject& StandAt(SceneObject& object, Vec2 anchor, Vec2 middle) {
  // Both anchors are the same point, so the object keeps its own size whatever the parent's size
  // is, and `middle` counts from that point.
  object.Rect().SetAnchors(anchor, anchor);
  object.Rect().SetAnchoredPosition(middle);
  return object;
}

// The buttons made here share one size and one place, so they take turns on the same spot.
Button& BuildBigButton(SceneObject& parent, std::string name, std::string_view face, std::string_view textKey, float textSize) {
  using namespace theme;
  SceneObject& object = StandAt(Box(parent, std::move(name), PlayButtonSize), {0.5F, 0}, {0, PlayRowY});
  Shadow(object, {30, 30, 10, 46});
  Backing(object, face);
  Label& caption = Localized(Shrinking(Heading(object, "Caption", "", textSize), 40), textKey);
  // The insets are left, right, top and bottom. They leave 456 by 138 units for the text, whose
  // middle is 12 above the button's middle.
  caption.Object().Rect().Stretch({52, 52, 14, 38});
  object.Add<PopIn>();
  return object.Add<Button>();
}

// A button with pictures side by side on its upper edge, above two lines of text.
Button& BuildSideButton(SceneObject& parent, std::string name, Tone tone, std::initializer_list<const char*> pictures,
                        std::string_view textKey, float x) {
  using namespace theme;
  Button& button = TextButton(parent, std::move(name), tone, "", {196, 166});
  SceneObject& object = StandAt(button.Object(), {0.5F, 0}, {x, PlayRowY});
  // The negative spacing makes neighbours overlap: two pictures take 104 + 104 - 26 = 182 of the
  // 196 units. With its centre 16 below the button's upper edge, the row sticks out 36 above it.
  SceneObject& icons = StandAt(Row(object, "Icons", {196, 104}, -26).Object(), {0.5F, 1}, {0, -16});
  for (const char* picture : pictures) Picture(icons, "Icon", picture, {104, 104});
  Label& caption = Localized(Caption(button), textKey);
  TextStyle style = caption.Style();
  // The limit is set along with the size, so that the theme's own maximum doesn't remain in force
  // for this smaller text.
  style.size = style.maxSize = 32;
  style.outline = 3.5F;
  style.lineSpacing = 0.7F;
  caption.SetStyle(style);
  caption.Object().Rect().Stretch({8, 8, 66, 16});
  object.Add<PopIn>();
  return button;
}

}  // namespace

// BuildRaceButton has to run before the fly animation is built, which takes the picture stored
// there. In the same way, the play button and the room name must exist before the last two lines
// add them to the lists.
LobbyMainView& LobbyMainView::Build(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = Fill(parent, "LobbyMainView");
  return object.Add<LobbyMainView>([&](LobbyMainView& view) {
    view.viewContainer = Fill(object, "Container");
    SceneObject& safe = SafeFill(*view.viewContainer);
    const auto stage = [&](std::string name) -> SceneObject& {
      // Leaves the top bar and the lowest 700 units free. The stage and the overlay both come from
      // here, so they cover exactly the same area.
      return Fill(safe, std::move(name)).Rect().Stretch({0, 0, TopBarHeight, 700}).Object();
    };
    // A widget can be hidden by itself, by the tutorial, or by the first show. The last two each have an object of their own around the
    // widgets, so that none of the three undoes what another did.
    const auto controls = [&](std::string name) -> SceneObject& {
      SceneObject& element = Fill(safe, std::move(name));
      // The outer object goes into one list and the inner one into the other. Widgets must be
      // added to the returned inner object, or hiding through the first-show list would miss them.
      view.controlElements.emplace_back(element);
      SceneObject& late = Fill(element, "Shown");
      Animate(late, "lobby/fade_in");
      view.firstTimeShowElements.emplace_back(late);
      return late;
    };
    view.cityStage = stage("CityStage");
    view.BuildRoomName(safe);
    SceneObject& lower = controls("LowerControls");
    view.BuildPreviousCity(lower);
    view.BuildKeyBar(lower);
    view.BuildSideButtons(lower);
    view.BuildPlayButtons(safe);
    SceneObject& upper = controls("UpperControls");
    view.BuildRaceButton(upper);
    view.leaderboardButtonFlyAnimation = LeaderboardButtonFlyAnimation::Build(upper, view.leaderBoardButtonImage->Object());
    view.BuildTopBar(upper);
    view.BuildDebugButtons(upper);
    view.cityOverlay = stage("CityOverlay");
    // These two hang directly under `safe`, without the pair of wrappers. The play button joins
    // just the control elements, and the room name just the elements of the first show.
    view.controlElements.emplace_back(view.playButton->Object());
    view.firstTimeShowElements.push_back(view.roomNameContainer);
  });
}

void LobbyMainView::BuildTopBar(SceneObject& parent) {
  using namespace theme;
  topPanel = Box(parent, "TopBar");
  // The anchors span the parent's upper edge, so a width of 0 makes the bar exactly as wide as the
  // parent.
  topPanel->Rect().Place({0.5F, 1}, {0, TopBarHeight}).SetAnchors({0, 1}, {1, 1});
  playerInfo = PlayerInfoPanel::Build(*topPanel);
  StandAt(playerInfo->Object(), {0, 0.5F}, {175, -6});
  playerInfoButton = playerInfo->Object().Add<Button>();
  coinRewardPanel = PlayerRewardPanel::Build(*topPanel, RewardType::Coin);
  // Measured from the right edge, the coins span -738 to -434, the gems -412 to -156 and the
  // settings button -130 to -34. A wider panel needs the others moved.
  StandAt(coinRewardPanel->Object(), {1, 0.5F}, {-586, -6}).Rect().SetSize({304, 80});
  gemRewardPanel = PlayerRewardPanel::Build(*topPanel, RewardType::Gem);
  StandAt(gemRewardPanel->Object(), {1, 0.5F}, {-284, -6}).Rect().SetSize({256, 80});
  settingButton = RoundButton(*topPanel, "Settings", Tone::Blue, "settings", 96);
  StandAt(settingButton->Object(), {1, 0.5F}, {-82, -6});
  // Maps a reward type to the effect on the widget that receives it. The entry for the race's
  // items is added in BuildRaceButton.
  collectedRewardsTargets[RewardType::Exp] = playerInfo->Object().Get<GetRewardEffect>();
  collectedRewardsTargets[RewardType::Coin] = coinRewardPanel->Target();
  collectedRewardsTargets[RewardType::Gem] = gemRewardPanel->Target();
}

void LobbyMainView::BuildRoomName(SceneObject& parent) {
  using namespace theme;
  roomNameContainer = StandAt(Box(parent, "RoomName", {640, 130}), {0.5F, 0}, {0, RoomNameY});
  roomNameContainer->Add<PopIn>();
  const ornaments::Ribbon ribbon = ornaments::NameRibbon(*roomNameContainer);
  roomNamePanel = ribbon.object;
  roomNamePanel->SetName("Panel");
  // Tails and cloth go into separate lists, so that they can take different colours.
  roomPassiveColorItems.emplace_back(ribbon.tails);
  roomActiveColorItems.emplace_back(ribbon.cloth);
  roomDisplayName = ribbon.name;
  cityInfoButton = RoundButton(*roomNamePanel, "CityInfo", Tone::Gold, "info", 80);
  cityInfoButton->Object().Rect().SetAnchoredPosition({246, 14});
}

// The cities before the one in focus have left the screen. This button leads back to the nearest of them. It looks like a small island in
// the clouds below.
void LobbyMainView::BuildPreviousCity(SceneObject& parent) {
  using namespace theme;
  SceneObject& object = StandAt(Box(parent, "PreviousCity", {190, 190}), {0.5F, 0}, {-440, RoomNameY - 15});
  object.Add<PopIn>();
  // The invisible image makes the whole square take taps, also beside the picture.
  object.Add<Image>().color = colors::Clear;
  previousCityImage = Icon(object, "Picture", "icons/key", 190);
  Animate(previousCityImage->Object(), "lobby/float");
  SceneObject& arrow = StandAt(Picture(object, "Arrow", "ui/round_button_blue", {64, 64}).Object(), {0, 0}, {38, 36});
  Picture(arrow, "Glyph", "ui/glyph_arrow_down", {38, 38}).Object().Rect().SetAnchoredPosition({0, 2});
  previousCityButton = object.Add<Button>();
  object.SetActive(false);
}

void LobbyMainView::BuildKeyBar(SceneObject& parent) {
  using namespace theme;
  nextRoomUnlockContainer = StandAt(Box(parent, "KeyBar", {720, 100}), {0.5F, 0}, {0, KeyBarY});
  nextRoomUnlockContainer->Add<PopIn>();
  SceneObject& bar = Fill(*nextRoomUnlockContainer, "Bounce");
  // This animation runs on the child, while PopIn sits on the container, so the two don't work on
  // the same object.
  nextRoomBounce = Animate(bar, "lobby/key_bar");
  Backing(bar, "lobby/pill").Object().Rect().Stretch({30, 40, 8, 8});
  roomUnlockProgressBar = Progress(bar, "Progress", Tone::Gold);
  // The bar runs from 100 to 600 in the 720 wide container. The key reaches to 112 and the
  // medallion begins at 590, so both ends of the bar are overlapped and show no gap.
  roomUnlockProgressBar->Object().Rect().Stretch({100, 120, 22, 24});
  roomUnlockProgressBarText = Heading(roomUnlockProgressBar->Object(), "Count", "", 40);
  roomUnlockProgressBarText->Object().Rect().Stretch({0, 0, -6, 0});
  nextRoomKeyIcon = Picture(bar, "Key", "icons/key", {120, 120});
  StandAt(nextRoomKeyIcon->Object(), {0, 0.5F}, {52, 2});
  SceneObject& goal = StandAt(Picture(bar, "Goal", "lobby/medallion", {136, 136}).Object(), {1, 0.5F}, {-62, 2});
  nextRoomIcon = Icon(goal, "NextCity", "icons/key", 108);
  nextRoomNotificationIcon = StandAt(Picture(goal, "Badge", "ui/badge", {44, 44}).Object(), {1, 1}, {-18, -18});
  nextRoomNotificationIcon->SetActive(false);
  nextRoomProgressButton = nextRoomUnlockContainer->Add<Button>();
}

void LobbyMainView::BuildPlayButtons(SceneObject& parent) {
  using namespace theme;
  playButton = BuildBigButton(parent, "Play", "lobby/play_button", "play", 104);
  SceneObject& play = playButton->Object();
  play.Add<UIActionableObject>().key = tutorial_targets::Play;
  playButtonGlareEffects = Fill(play, "Glare");
  playButtonGlareEffects->Rect().Stretch({44, 44, 16, 30});
  // Clips the shine, which at 260 units is taller than the 144 units of this area.
  playButtonGlareEffects->Add<Mask>();
  Picture(*playButtonGlareEffects, "Shine", "fx/shine_tint", {130, 260}).color = colors::White.WithAlpha(0.55F);
  Animate(*playButtonGlareEffects, "lobby/glare");
  SceneObject& sparkle = BuildEffect(play, "lobby/play_sparkle");
  Animator& animator = Animate(play, "buttons/start");
  // The effects component needs the animator and the sparkle, so both are created before it.
  playButtonAccentEffects = play.Add<StartButtonEffects>([&](StartButtonEffects& effects) {
    effects.animator = animator;
    effects.accentEffect = sparkle;
    effects.tapAnimationDuration = 0.15F;
    effects.accentAnimationDelay = 4;
  });
  playToUnlockButton = BuildBigButton(parent, "PlayToUnlock", "lobby/play_button_blue", "playToUnlock", 62);
  playToUnlockButton->Object().SetActive(false);
  okButton = BuildBigButton(parent, "Ok", "lobby/play_button", "!!OK", 104);
  okButton->Object().Add<UIActionableObject>().key = tutorial_targets::Ok;
}

// At 402 from the middle and 196 wide, these buttons begin at 304, which is 24 units beyond the
// play button's edge at 280.
void LobbyMainView::BuildSideButtons(SceneObject& parent) {
  friendsAndLocalButton =
      BuildSideButton(parent, "FriendsAndLocal", Tone::Gold, {"modes/friends", "modes/bots"}, "!!FRIENDS_AND_BOTS", -402);
  privateLocalButton = BuildSideButton(parent, "Sandbox", Tone::Purple, {"icons/dice"}, "!!CUSTOM_RULES", 402);
}

void LobbyMainView::BuildRaceButton(SceneObject& parent) {
  using namespace theme;
  // Half of the height is 110, so the upper edge is 20 units below the top bar.
  SceneObject& race = StandAt(Box(parent, "Race", {200, 220}), {0, 1}, {130, -TopBarHeight - 130});
  race.Add<Image>();
  SceneObject& medallion = Picture(race, "Medallion", "lobby/medallion", {176, 176}).Object();
  medallion.Rect().SetAnchoredPosition({0, 20});
  leaderBoardButtonImage = Icon(medallion, "Picture", "ui/trophy", 136);
  Animate(leaderBoardButtonImage->Object(), "lobby/float");
  SceneObject& rank = StandAt(Picture(race, "Rank", "ui/badge_wide", {80, 60}).Object(), {1, 1}, {-22, -24});
  currentUserRank = Shrinking(Heading(rank, "Number", "", 34));
  currentUserRank->Object().Rect().Stretch({6, 6, 0, 6});
  SceneObject& clock = StandAt(Picture(race, "Clock", "lobby/pill", {200, 72}).Object(), {0.5F, 0}, {0, 34});
  timeRemainingLeaderBoard = Shrinking(Heading(clock, "Time", "", 32));
  timeRemainingLeaderBoard->Object().Rect().Stretch({14, 14, 4, 10});
  leaderBoardButton = race.Add<Button>();
  // The race button has no counter, because the race's items have no balance.
  collectedRewardsTargets[RewardType::EventCurrency] = GetRewardEffect::AddTo(race, medallion, "lobby/receive_race");
  // Stays hidden until UpdateRemainingLeaderBoardTimer activates it through leaderBoardButton,
  // which sits on this same object.
  race.SetActive(false);
}

void LobbyMainView::BuildDebugButtons(SceneObject& parent) {
  using namespace theme;
  // Three buttons of 96 with two gaps of 12 need 312 of the 330 units. The column has the same
  // distance from the right edge as the settings button above it.
  SceneObject& column = StandAt(Column(parent, "Debug", {96, 330}, 12).Object(), {1, 1}, {-82, -TopBarHeight - 180});
  // Not to be confused with settingButton, which is the one in the top bar.
  settingsButton = RoundButton(column, "CheatUnlockCity", Tone::Grey, "lock", 96);
  cheatLevelUpButton = RoundButton(column, "CheatLevelUp", Tone::Grey, "star", 96);
  accountResetButton = RoundButton(column, "CheatReset", Tone::Grey, "restore", 96);
}

}  // namespace ludo
