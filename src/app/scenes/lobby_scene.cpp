/*
 * Puts the lobby together from parts that build themselves under the parent they are given, then
 * hands its controller those it works with. The order of the calls is also the order of drawing:
 * the sky lies at the back, followed by the controls, the tutorial's bubble and pointer, the
 * dialogs, the effects and the picture for the transition. The nesting decides what can be
 * blocked: views, navigation bar and city popups lie within both blocking objects, while the
 * dialogs lie outside them.
 */
#include "app/scenes/lobby_scene.h"

#include "accounts/dialogs/login_sheet.h"
#include "accounts/dialogs/profile_conflict_dialog.h"
#include "accounts/dialogs/user_info_dialog.h"
#include "core/singletons/coroutine_runner.h"
#include "core/theme/theme.h"
#include "core/ui/info_dialog.h"
#include "core/ui/loading_overlay_dialog.h"
#include "core/ui/problem_explanation_dialog.h"
#include "core/ui/question_dialog.h"
#include "lobby/cities/build_cities.h"
#include "lobby/cities/room_unlock_dialog.h"
#include "lobby/level_up/level_up_dialog.h"
#include "lobby/main/game_lobby_controller.h"
#include "lobby/main/lobby_main_view.h"
#include "lobby/main/lobby_sky.h"
#include "lobby/navigation/navigation_bar.h"
#include "lobby/profile/player_profile_view.h"
#include "lobby/race/leader_board_dialog.h"
#include "lobby/race/leader_board_tutorial_dialog.h"
#include "lobby/rewards/reward_distribute_dialog.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "platform/scene/camera.h"
#include "platform/ui/canvas.h"
#include "screens/collections/collection_item_key_preview_dialog.h"
#include "screens/collections/collection_item_preview_dialog.h"
#include "screens/collections/collections_view.h"
#include "screens/friends/social_friends_view.h"
#include "screens/settings/login_reward_dialog.h"
#include "screens/settings/setting_dialog.h"
#include "screens/settings/support_dialog.h"
#include "screens/setup/local_multiplayer_view.h"
#include "screens/setup/select_mode_view.h"
#include "screens/setup/settings_view.h"
#include "screens/setup/tooltip_popup.h"
#include "screens/shop/chest_dialog.h"
#include "screens/shop/daily_gift_item_preview_dialog.h"
#include "screens/shop/purchase_preview.h"
#include "screens/shop/shop_item_preview.h"
#include "screens/shop/shop_view.h"
#include "tutorial/object_pointer.h"
#include "tutorial/tutorial_bubble.h"
#include "tutorial/tutorial_config.h"

namespace ludo {
namespace {

// One view is shown at a time, in front of the sky and behind the navigation bar.
LobbyMainView& BuildLobbyViews(SceneObject& views) {
  LobbyMainView& main = LobbyMainView::Build(views);
  SelectModeView::Build(views);
  LocalMultiplayerView::Build(views);
  SettingsView::Build(views);
  ShopView::Build(views);
  PlayerProfileView::Build(views);
  CollectionsView::Build(views);
  SocialFriendsView::Build(views);
  // Only the main view is handed on, because the cities, their popups and the controller are
  // connected to it.
  return main;
}

// Each dialog is drawn in front of those that are built before it.
void BuildLobbyDialogs(SceneObject& dialogs) {
  DailyGiftItemPreviewDialog::Build(dialogs);
  ShopItemPreview::Build(dialogs);
  PurchasePreview::Build(dialogs);
  ChestDialog::Build(dialogs);
  CollectionDiceItemPreviewDialog::Build(dialogs);
  CollectionTokenItemPreviewDialog::Build(dialogs);
  CollectionItemKeyPreviewDialog::Build(dialogs);
  RewardDistributeDialog::Build(dialogs);
  LevelUpDialog::Build(dialogs);
  RoomUnlockDialog::Build(dialogs);

  TooltipPopup::Build(dialogs);
  LeaderBoardDialog::Build(dialogs);
  LeaderBoardTutorialDialog::Build(dialogs);

  SettingDialog::Build(dialogs);
  SupportDialog::Build(dialogs);
  LoginRewardDialog::Build(dialogs);
  LoginSheet::Build(dialogs);
  ProfileConflictDialog::Build(dialogs);

  UserInfoDialog::Build(dialogs);
  ChestRewardOpenDialog::Build(dialogs);
  // These general dialogs come last, so that a question, a wait or a problem can appear over any
  // dialog that is already open.
  QuestionDialog::Build(dialogs);
  LoadingOverlayDialog::Build(dialogs);
  InfoDialog::Build(dialogs);
  ProblemExplanationDialog::Build(dialogs);
}

}  // namespace

// Components are created and started in this order. The controller comes last, because its start shows the first view.
void BuildLobbyScene(SceneObject& root) {
  using namespace theme;
  Camera& camera = root.AddChild("Camera").Add<Camera>();
  root.AddChild("Routines").Add<SceneCoroutineRunner>();
  Canvas& canvas = Canvas::New(root);
  LobbySky& sky = LobbySky::Build(canvas.Object());
  // The tutorial and the lobby each block taps on the controls through an object of their own, so that neither allows what the other has
  // blocked.
  SceneObject& tutorialControls = Fill(canvas.Object(), "TutorialControls");
  // The controls lie inside the tutorial's object, not beside it, so a tap must be allowed by
  // both.
  SceneObject& controls = Fill(tutorialControls, "Controls");
  TutorialConfig::Build(canvas.Object(), tutorialControls);
  LobbyMainView& main = BuildLobbyViews(Fill(controls, "Views"));
  NavigationBar& bar = NavigationBar::Build(controls);
  // The cities are connected to the main view and the bar, so both must be built before them.
  BuildCities(main, bar);
  // As a later child of the controls, the popups are drawn in front of the bar, yet are blocked
  // together with it.
  BuildCityPopups(Fill(controls, "Popups"), main);
  // The bubble and the pointer are children of the canvas, so that they stay usable while the
  // tutorial blocks the controls.
  TutorialBubble& bubble = TutorialBubble::Build(canvas.Object());
  ObjectPointer::Build(canvas.Object());
  BuildLobbyDialogs(Fill(canvas.Object(), "Dialogs"));
  // Effects are drawn in front of the dialogs here, whereas the match scene keeps them behind.
  SceneObject& effects = Box(canvas.Object(), "Effects");
  // This is the last child of the canvas, so that it can cover everything else during the
  // transition.
  SceneObject& transition = Backing(canvas.Object(), "board/background").Object();
  root.AddChild("SceneController").Add<GameLobbyController>([&](GameLobbyController& scene) {
    scene.mainCamera = camera;
    scene.canvas = canvas;
    scene.vfxParent = effects;
    scene.tutorialBubble = bubble;
    // The lobby's own block works through this group on the inner object; the tutorial has been
    // given the outer one.
    scene.canvasGroup = controls.Add<CanvasGroup>();
    scene.backgroundImage = sky.Backdrop();
    scene.background = sky.Backdrop().Object();
    scene.loadingTransitionAnimator = Animate(transition, "lobby/fade_in");
    scene.allControlElements = main.controlElements;
    // The bar is built beside the main view, not in it, so it has to join the list here.
    scene.allControlElements.emplace_back(bar.Object());
  });
}

}  // namespace ludo
