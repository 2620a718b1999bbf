/*
 * Builds a board for tests from packaged pictures, without a running match. The constructor
 * depends on its order: the board is shaped and initialised first, then come the safe spots, the
 * camera that measures the board, and at last the seats with their tokens, which Put sets into the
 * yards. Sounds are recorded in a list rather than played. AddInterface is a separate step for
 * tests whose effects fly to an avatar.
 */
#include "board_stage.h"

#include "core/theme/theme.h"
#include "data/enums/match.h"
#include "match/board/board_backdrop.h"
#include "match/board/board_surroundings.h"
#include "match/board/tile_tap_detection.h"
#include "platform/draw/sprite_library.h"
#include "platform/object/scenes.h"
#include "platform/scene/camera.h"
#include "platform/ui/canvas.h"
#include "services/startup/scene_controller.h"

namespace ludo {
namespace {

std::shared_ptr<GameBoardData> CityBoard(const std::string& city) {
  auto look = std::make_shared<GameBoardData>();
  look->backgroundTexture = SpriteLibrary::Packaged().Get("boards/" + city);
  for (int i = 0; i < 4; i++) {
    auto part = std::make_shared<BoardPartData>();
    part->boardPartPosition = static_cast<BoardPartPositionType>(i);
    part->decorationImage = SpriteLibrary::Packaged().Get("boards/" + city + "_yard");
    look->boardParts.push_back(part);
  }
  look->decorationImagesReady = true;
  return look;
}

struct StageController : SceneController {};

}  // namespace

EPlayerType TestSeat::GetPlayerType() { return EPlayerType::AI; }

BoardStage::BoardStage(Options options) : AppTest(options.screen) {
  BoardSurroundings::Current().playSound = [this](std::string_view id, int clip) { sounds.emplace_back(id, clip); };

  BoardBackdrop::Build(Scenes::Root()).picture = PackagedSprite("skylines/" + options.city);
  board = BuildLudoBoard(Scenes::Root(), options.kind);
  // Quarters beyond the wanted number are cut before Init, so that it sees only the remaining
  // ones.
  board->boardParts.resize(static_cast<size_t>(options.parts));
  // A copy, so that the changes below don't reach the settings the board was built with.
  auto settings = std::make_shared<LudoBoardSettings>(*board->boardSettings);
  settings->SetLegTilesCount(options.legTiles);
  settings->playersMaxCount = options.parts;
  settings->playersColorAssets.resize(board->boardParts.size());
  board->Init(options.legTiles == 4, settings->tokensCountPerPlayer, CityBoard(options.city), settings, settings->playersColorAssets,
              settings->simpleBoardColorAssets, options.isTutorial);

  std::vector<std::shared_ptr<TileData>> track;
  // With legs of 6 a quarter has 13 tiles, and the safe ones are its 1, the start, and (13 * 2 +
  // 1) / 3 = 9. In quarter 1 these are 14 and 22.
  const int perPart = 2 * options.legTiles + 1;
  for (int id = 0; id < options.parts * perPart; id++)
    track.push_back(std::make_shared<TileData>(id, ETokenHolderType::Normal, id % perPart == 1 || id % perPart == (perPart * 2 + 1) / 3));
  if (options.hasSafeSpots) board->SetSafeSpots(track, 0);

  Camera& camera = SceneObject::New("Camera").Add<Camera>();
  // The first value leaves room above and below, the second makes the width fit. For a board size
  // of 15 and an aspect of 0.5625 they are 13.5 and about 14.6, so the width decides.
  camera.SetSize(std::max(6 + board->BoardSize() / 2, (0.7F + board->BoardSize() / 2) / Camera::Aspect()));
  SceneObject::New("Taps").Add<TileTapDetection>();

  for (int part = 0; part < options.parts; part++) {
    // Held by pointer, so the references given to the tokens stay valid while the list grows.
    seats.push_back(std::make_unique<TestSeat>(part, part + 1));
    board->boardParts[static_cast<size_t>(part)]->EnableTokens();
    const auto& slots = board->boardParts[static_cast<size_t>(part)]->Yard->TokenSlots();
    for (int i = 0; i < settings->tokensCountPerPlayer; i++) {
      TokenOf(part, i).GeneralOverlapIndex = part + 1;
      TokenOf(part, i).InitPlayer(*seats.back(), nullptr);
      Put(part, i, ETokenHolderType::Yard, slots[static_cast<size_t>(i)]->Id);
    }
  }
}

void BoardStage::AddInterface() {
  Canvas& canvas = Canvas::New(Scenes::Root());
  avatar = theme::Picture(canvas.Object(), "Avatar", "avatars/amina", {150, 150}).Object();
  avatar->Rect().Place({0, 0}, {150, 150}, {135, 195});
  avatar->Rect().SetPivot({0.5F, 0.5F});
  avatarAnimator = theme::Animate(*avatar, "match/avatar_bounce");
  SceneObject& effects = theme::Box(canvas.Object(), "Effects");
  SceneObject::New("SceneController").Add<StageController>([&](StageController& scene) {
    scene.canvas = canvas;
    scene.mainCamera = Scenes::Find<Camera>();
    scene.vfxParent = effects;
  });
}

Token& BoardStage::Put(int part, int number, ETokenHolderType type, int id) {
  Token& token = TokenOf(part, number);
  // The token leaves its old place first, or both places would list it. It may stand nowhere yet,
  // as when the constructor places it.
  if (token.TokenHolder) token.TokenHolder->RemoveToken(token, TokenPace::Instant);
  TokenHolder& holder = Holder(type, id);
  token.MoveToTile(holder, nullptr, 0, nullptr);
  holder.AddToken(token, TokenPace::Instant);
  return token;
}

}  // namespace ludo
