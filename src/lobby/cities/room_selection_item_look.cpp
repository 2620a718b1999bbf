/*
 * Builds the object tree of a city cell in code and stores references to the parts that the cell's
 * logic changes later. The city comes first, then the lock, then the signs, so that later parts
 * are drawn over earlier ones. Pictures and skeletons that must fade with the city are registered
 * in the fade lists as they are made. Most texts and all key icons stay empty here, because they
 * depend on the city or the player and are filled in afterwards.
 */
#include "core/localisation/localize_text.h"
#include "core/theme/theme.h"
#include "lobby/cities/lobby_main_view_city_skeleton_controller.h"
#include "lobby/cities/lock_skeleton_controller.h"
#include "lobby/cities/room_selection_item.h"
#include "lobby/cities/room_selection_key_item.h"
#include "lobby/cities/room_unlock_listeners.h"
#include "platform/scene/particles.h"
#include "platform/ui/canvas_group.h"

namespace ludo {
namespace {

// LockPlace is shared by the padlock and its explosion, so the sparks burst where the lock hangs.
constexpr Vec2 IslandSize{900, 900}, LockPlace{0, -20};
constexpr Color SignInk = Color::Hex(0xDCE4FF);

// Gives the caller the board, to put content on, and the caption, whose text is set later.
struct Sign {
  SceneObject& board;
  Label& caption;
};

// A small board beside the island's rock.
Sign AddSign(SceneObject& parent, std::string name, float x) {
  SceneObject& board = theme::Box(parent, std::move(name), {340, 148});
  board.Rect().SetAnchoredPosition({x, -304});
  theme::Backing(board, "cities/sign").takesTaps = false;
  // The caption starts empty and shrinks, because the length of the translated text is not known
  // here.
  Label& caption = theme::Shrinking(theme::Text(board, "Caption", "", 34));
  caption.color = SignInk;
  caption.Object().Rect().Place({0.5F, 1}, {300, 56}, {0, -10});
  return {board, caption};
}

}  // namespace

// The builder must set the button and the two captions, since OnCreate uses them without a check.
RoomSelectionItem& RoomSelectionItem::Build(SceneObject& parent) {
  SceneObject& object = theme::Box(parent, "City", IslandSize);
  return object.Add<RoomSelectionItem>([&](RoomSelectionItem& item) {
    item.BuildCity(object);
    item.BuildLock(object);
    // Two nested layers keep two fades apart: ShowPanels switches the outer one, while FadeCity
    // writes the opacity of the inner one.
    SceneObject& signs = theme::Fill(theme::Fill(object, "Panels"), "NearFocus");
    // Taps on the signs pass through to what lies below them.
    item.panels = signs.Add<CanvasGroup>([](CanvasGroup& group) { group.takesTaps = false; });
    item.BuildUnlockedPanel(signs);
    item.BuildProgressPanel(signs);
  });
}

void RoomSelectionItem::BuildCity(SceneObject& object) {
  // Each still picture ignores taps, leaving them to the tap area, and joins the fade list; a
  // picture outside that list would stay visible when the city fades.
  const auto addStill = [&](std::string name) -> Image& {
    Image& still = theme::Fill(object, std::move(name)).Add<Image>();
    still.preserveAspect = true;
    still.takesTaps = false;
    imageFadeElements.emplace_back(still);
    return still;
  };
  lockedCityImage = addStill("Asleep");
  roomIcon = addStill("Still");
  citySkeletonController = LobbyMainViewCitySkeletonController::Build(object, "Island");
  citySkeletonAnimator = theme::Animate(citySkeletonController->Object(), "cities/island");
  // CitySkeleton asks the controller, so the controller has to be built before this line.
  skeletonFadeElements.emplace_back(CitySkeleton());
  skeletonLockedColor = Color::Hex(0xE2E0F6);
  selectedLockedColor = Color::Hex(0xE6E6FA);

  // Smaller than the picture, because the picture's empty corners would take the taps meant for the cities behind.
  SceneObject& area = theme::Box(object, "TapArea", {780, 620});
  area.Rect().SetAnchoredPosition({0, -70});
  // An image with a clear colour draws nothing but can still receive taps. It is kept so that
  // SetRaycastActive can switch them off, and it is left out of the fade list because it must stay
  // clear.
  tapArea = area.Add<Image>();
  tapArea->color = colors::Clear;
  itemButton = object.Add<Button>();
  itemButton->pressedScale = 0.98F;
}

// The container carries the place, the scale and the animation of the lock. The padlock inside it
// holds the closed picture and the bursting skeleton, so one group can fade both.
void RoomSelectionItem::BuildLock(SceneObject& object) {
  SceneObject& container = theme::Box(object, "Lock");
  container.Rect().SetAnchoredPosition(LockPlace);
  SceneObject& padlock = theme::Box(container, "Padlock");
  Image& closed = theme::Picture(padlock, "Closed", "cities/lock");
  lockSkeletonController = ludo::LockSkeletonController::Build(padlock);
  SceneObject& bursting = lockSkeletonController->Object();
  // Only the closed picture shows at first. The listener below gets both objects.
  bursting.SetActive(false);
  container.Add<RoomUnlockLockedContainerAnimationListener>([&](RoomUnlockLockedContainerAnimationListener& listener) {
    listener.lockImage = closed.Object();
    listener.lockSkeleton = bursting;
  });
  theme::Animate(container, "cities/lock");
  lockedContainer = container;
  lockGroup = padlock.Add<CanvasGroup>();
  imageFadeElements.emplace_back(closed);
  skeletonFadeElements.emplace_back(bursting.Get<Skeleton>());

  // The explosion is a sibling of the container, not a child, so hiding or fading the lock doesn't
  // take the sparks with it.
  lockExplosion = theme::Box(object, "LockExplosion");
  lockExplosion->Rect().SetAnchoredPosition(LockPlace);
  SceneObject& sparks = BuildEffect(*lockExplosion, "cities/lock_sparks");
  // Centres the effect on its parent, which already stands at the place of the lock.
  sparks.Rect().SetAnchoredPosition({});
  fXLockParticle = sparks.Get<ParticleSystem>();
}

void RoomSelectionItem::BuildUnlockedPanel(SceneObject& parent) {
  unlockedContainer = theme::Fill(parent, "Unlocked");
  // The boards are 340 wide and stand 350 to either side, so they mirror each other and leave a
  // gap of 360 for the rock.
  const Sign fee = AddSign(*unlockedContainer, "Fee", -350);
  avaliableFee = fee.caption;
  HorizontalLayoutGroup& price = theme::Row(fee.board, "Price", {300, 64}, 8);
  price.Object().Rect().SetAnchoredPosition({0, -28});
  theme::Picture(price.Object(), "Coin", "icons/coin", {56, 56});
  feeAmount = theme::Heading(price.Object(), "Amount", "", 42);
  // The label is as wide as its digits, so the row can place coin and amount together for any fee.
  theme::FitWidth(feeAmount->Object());

  const Sign keys = AddSign(*unlockedContainer, "Rewards", 350);
  possibleRewards = keys.caption;
  possibleKeyItemGrid = theme::Box(keys.board, "Keys", {270, 66});
  possibleKeyItemGrid->Rect().SetAnchoredPosition({0, -28});
  GridLayoutGroup& grid = possibleKeyItemGrid->Add<GridLayoutGroup>();
  // Without spacing, four cells take 264 of the 270 units of the grid's width. AddPossibleKeys
  // fills the grid at each refresh.
  grid.SetCellSize({66, 66});
  grid.SetRows(1);
  grid.SetChildAlignment(TextAnchor::MiddleCenter);
}

void RoomSelectionItem::BuildProgressPanel(SceneObject& parent) {
  // The board grows downwards with the rows of keys; the bar, or a caption, lies along its upper edge.
  SceneObject& board = theme::Box(parent, "Progress", {580, 130});
  // With the pivot at the top edge, a new height from SetKeyItemsCellSize moves only the lower
  // edge.
  board.Rect().SetPivot({0.5F, 1});
  board.Rect().SetAnchoredPosition({0, -214});
  theme::Backing(board, "cities/sign").takesTaps = false;
  // One object has two roles: RefreshPanels switches it on and off, and SetKeyItemsCellSize
  // changes its height.
  nextRoomProgressContainer = keysContainerTransform = board;

  keyLayoutGroup = theme::Fill(board, "Keys").Add<GridLayoutGroup>();
  // The large margin keeps the keys clear of the bar or caption. SetKeyItemsCellSize adds the
  // margins to the board's height, so changes here carry over.
  keyLayoutGroup->SetPadding({20, 20, 56, 14});
  keyLayoutGroup->SetSpacing({8, 4});
  keyLayoutGroup->SetChildAlignment(TextAnchor::MiddleCenter);
  // Only the way to build a counter is stored; FillProgressPanel makes one for each kind of key.
  keyItemTemplate = {&RoomSelectionKeyItem::Build};

  // Caption and bar occupy the same edge, and FillProgressPanel shows just one of them: the
  // caption for a single kind of key, else the bar.
  keysCaption = Localized(theme::OneLine(theme::Text(board, "Caption", "", 32), 26), "currentRoomUnlock");
  keysCaption->color = SignInk;
  keysCaption->Object().Rect().Place({0.5F, 1}, {540, 48}, {0, -10});

  roomUnlockProgressBar = theme::Progress(board, "Bar", Tone::Gold);
  SceneObject& bar = roomUnlockProgressBar->Object();
  bar.Rect().Place({0.5F, 1}, {400, 52}, {-14, 4});
  roomUnlockProgressBarText = theme::Heading(bar, "Count", "", 34);
  // This picture is a placeholder that FillProgressPanel replaces with the city's small icon. Icon
  // and check mark hang below the bar in the tree, so they disappear with it.
  progressGoalIcon = theme::Picture(bar, "Goal", "icons/key");
  progressGoalIcon->Object().Rect().Place({1, 0.5F}, {132, 132}, {96, 10});
  progressNotification = theme::Picture(progressGoalIcon->Object(), "Ready", "ui/check").Object();
  progressNotification->Rect().Place({1, 1}, {56, 56}, {12, 4});
}

}  // namespace ludo
