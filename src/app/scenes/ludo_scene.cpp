#include "app/scenes/ludo_scene.h"

#include "accounts/dialogs/user_info_dialog.h"
#include "core/singletons/coroutine_runner.h"
#include "core/theme/theme.h"
#include "core/ui/info_dialog.h"
#include "core/ui/loading_overlay_dialog.h"
#include "core/ui/problem_explanation_dialog.h"
#include "core/ui/question_dialog.h"
#include "engine/rules/ludo_game_logic_creator.h"
#include "match/board/board_backdrop.h"
#include "match/board/board_chest_icon_show.h"
#include "match/board/board_look.h"
#include "match/board/board_surroundings.h"
#include "match/board/board_way.h"
#include "match/board/ludo_board.h"
#include "match/board/tile_tap_detection.h"
#include "match/chat/bot_reaction_controller.h"
#include "match/chat/ludo_chat_manager.h"
#include "match/controller/game_scene_controller.h"
#include "match/controller/ludo_game_controller.h"
#include "match_ui/chat/chat_bottom_bar.h"
#include "match_ui/chat/chat_dialog.h"
#include "match_ui/chat/emoji_popup.h"
#include "match_ui/chat/player_message_bubble_popup.h"
#include "match_ui/chat/player_profile_dialog.h"
#include "match_ui/dice/dice_choose_popup.h"
#include "match_ui/finish/chest_reward_open_dialog.h"
#include "match_ui/finish/game_finish_dialog.h"
#include "match_ui/hints/board_bubble_hint_popup.h"
#include "match_ui/hints/in_game_hint_popup.h"
#include "match_ui/hints/tutorial_full_screen_dialog.h"
#include "match_ui/hud/banner_safe_area.h"
#include "match_ui/hud/game_view_controller.h"
#include "match_ui/wait/estimated_time_dialog.h"
#include "match_ui/wait/room_code_dialog.h"
#include "platform/scene/camera.h"
#include "platform/ui/canvas.h"
#include "services/sound/sound_manager.h"
#include "tutorial/actionable_object.h"
#include "tutorial/object_pointer.h"
#include "tutorial/tutorial_config.h"
#include "tutorial/tutorial_hint_popup.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {
namespace {

// Keeps the buttons of a dialog clear of the ad banner, which is drawn over everything.
void KeepClearOfBanner(ADialog& dialog) {
  dialog.Object().Parent()->GetInChildren<BannerSafeArea>()->furtherAreas.emplace_back(dialog.container->Find("ButtonArea"));
}

void ConnectBoard() {
  BoardSurroundings& surroundings = BoardSurroundings::Current();
  surroundings.playSound = [](std::string_view id, int clip) {
    SoundManager* sounds = SoundManager::Instance();
    if (!sounds) return;
    if (clip == BoardSurroundings::AnyClip)
      sounds->Play(id, false);
    else
      sounds->Play(id, clip, false);
  };
  surroundings.allowsTouches = [] {
    GameViewController* view = GameViewController::InstanceIfAny();
    return view && view->AllowWorldTouches();
  };
  surroundings.shakeCamera = [] {
    if (auto* match = dynamic_cast<LudoGameController*>(GameController::InstanceIfAny())) match->ShakeCamera();
  };
  surroundings.addTutorialTarget = nullptr;
  if (TutorialManager::Instance()->IsTutorialActive()) surroundings.addTutorialTarget = &WorldHighlightActionableObject::AddTo;
}

// The chat bar is drawn in front of the chat dialog, because the bar also closes the dialog. Both keep clear of the ad banner.
ChatBottomBar& BuildChat(SceneObject& canvas, Camera& camera) {
  SceneObject& area = theme::Fill(canvas, "ChatArea");
  canvas.GetInChildren<BannerSafeArea>()->furtherAreas.push_back(area);
  ChatDialog::Build(area);
  ChatBottomBar& bar = ChatBottomBar::Build(area, camera);
  EmojiPopUp::Build(canvas);
  return bar;
}

// Builds everything on which a tutorial step can block the taps. Here and below, each object is drawn in front of those that are built
// before it.
void BuildMatchControls(SceneObject& controls) {
  GameViewController::Build(controls);
  PlayerMessageBubblePopup::Build(theme::Fill(controls, "Bubbles"));  // the bubbles of the other seats are added to this parent later
  BoardBubbleHintPopUp::Build(controls);
  DiceChoosePopup::Build(controls);
}

void BuildPopups(SceneObject& canvas) {
  InGameHintPopUp::Build(canvas);
  ObjectPointer::Build(canvas);
}

void BuildDialogs(SceneObject& canvas) {
  PlayerProfileDialog::Build(canvas);
  LoadingOverlayDialog::Build(canvas);
  const EstimatedTimeDialog& search = EstimatedTimeDialog::Build(canvas, *canvas.Find("BehindSeats"));
  const RoomCodeDialog& room = RoomCodeDialog::Build(canvas);
  canvas.GetInChildren<GameViewController>()->overBoard = {search.container->Find("Stage"), room.container->Find("Panel")};
  KeepClearOfBanner(GameFinishDialog::Build(canvas));
  KeepClearOfBanner(ChestRewardOpenDialog::Build(canvas));
  UserInfoDialog::Build(canvas);
  TutorialHintPopUp::Build(canvas);
  TutorialFullScreenDialog::Build(canvas);
  QuestionDialog::Build(canvas);
  ProblemExplanationDialog::Build(canvas);
  InfoDialog::Build(canvas);  // in front, because it may explain why the connection broke: another phone has opened the account
}

}  // namespace

// Components are created in this order. The match controller comes last, because its creation puts the match together from all the others.
void BuildLudoScene(SceneObject& root) {
  ConnectBoard();
  Camera& camera = root.AddChild("Camera").Add<Camera>();
  Canvas& canvas = Canvas::New(root);
  SceneObject& effects = theme::Box(canvas.Object(), "Effects");
  root.AddChild("SceneController").Add<GameSceneController>([&](GameSceneController& scene) {
    scene.mainCamera = camera;
    scene.canvas = canvas;
    scene.vfxParent = effects;
  });
  root.AddChild("Routines").Add<SceneCoroutineRunner>();
  SceneObject& controls = theme::Fill(canvas.Object(), "Controls");
  BuildMatchControls(controls);
  TutorialConfig::Build(canvas.Object(), controls).uiElementsToHideDuringTutorial = {controls.Find("TopBar")};
  BuildPopups(canvas.Object());
  effects.SetAsLastSibling();  // so that effects over the board are drawn behind the chat and the dialogs
  ChatBottomBar& chatBar = BuildChat(canvas.Object(), camera);
  BuildDialogs(canvas.Object());
  LudoChatManager& chat = root.AddChild("Chat").Add<LudoChatManager>([&](LudoChatManager& one) { one.chatBottomBar = chatBar; });
  root.AddChild("BotReactions").Add<BotReactionController>();
  BoardBackdrop& background = BoardBackdrop::Build(root);
  LudoBoard& board = BuildLudoBoard(root, BoardKind::Regular);
  LudoBoard& simpleBoard = BuildLudoBoard(root, BoardKind::Simple);
  SceneObject &way = BoardWay::Build(root, 6).Object(), &shortWay = BoardWay::Build(root, 4).Object();
  BoardChestIconShow& chest = BoardChestIconShow::Build(root);
  root.AddChild("Taps").Add<TileTapDetection>();
  root.AddChild("Match").Add<LudoGameController>([&](LudoGameController& match) {
    match.emptyBoard = board;
    match.simpleBoard = simpleBoard;
    match.gameLogicCreator = std::make_shared<LudoGameLogicCreator>();
    match.ludoChatManager = chat;
    match.boardPath = way;
    match.boardPathShort = shortWay;
    match.boardChest = chest;
    match.background = background;
  });
}

}  // namespace ludo
