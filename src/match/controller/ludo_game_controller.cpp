/*
 * Builds the match in steps that feed each other: the start data choose the board, the board gets
 * its tokens, the rules get the board, the seats get their board parts, and the panels get the
 * seats. Separate components for connection, playback, chat, end, bots and tutorial hold a
 * reference back to this controller and do their share of the work. Questions about the running
 * match go to the network room and have a harmless answer while there is none. Leaving clears the
 * seats and the board before the next scene loads.
 */
#include "match/controller/ludo_game_controller.h"

#include <algorithm>
#include <cmath>

#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/items.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/match_start.h"
#include "data/records/user_profile.h"
#include "engine/generator/game_step_generator.h"
#include "engine/room/ludo_network_game_manager.h"
#include "engine/room/ludo_network_game_settings.h"
#include "engine/rules/ludo_game_logic_creator.h"
#include "match/board/board_backdrop.h"
#include "match/chat/ludo_chat_manager.h"
#include "match/controller/match_bots.h"
#include "match/controller/match_chat.h"
#include "match/controller/match_connection.h"
#include "match/controller/match_end.h"
#include "match/controller/match_playback.h"
#include "match/controller/match_tutorial.h"
#include "match/logic/ludo_game_logic.h"
#include "match/seats/ludo_player.h"
#include "match_ui/hud/game_view_controller.h"
#include "net/rooms/network_game_service.h"
#include "platform/scene/camera.h"
#include "platform/ui/image.h"
#include "race/leader_board_manager.h"
#include "services/ads/ads_manager.h"
#include "services/error_reporting/error_reporting_service.h"
#include "services/startup/scene_controller.h"
#include "services/util/util.h"
#include "tutorial/tutorial_manager.h"

// Puts the match scene together, and answers questions about the match.

namespace ludo {

namespace {

// Null when the configuration has no default item of this type.
std::shared_ptr<SkinData> DefaultSkin(const ConfigData& config, CollectionItemType type) {
  std::shared_ptr<SkinnedCollectionItemData> item = config.defaultCollectionItemSkins.Get(type);
  return item ? item->skin : nullptr;
}

}  // namespace

LudoGameController::LudoGameController() = default;
LudoGameController::~LudoGameController() = default;

// Without start data the answer is false for every type, so all the questions below are false too.
bool LudoGameController::IsGameType(EGameType type) const {
  return GameData::GameStartData() && GameData::GameStartData()->gameType == type;
}

bool LudoGameController::IsTutorialGame() const { return IsGameType(EGameType::Tutorial); }
bool LudoGameController::IsTrainingGame() const { return IsGameType(EGameType::Training); }
bool LudoGameController::IsLocalMultiplayer() const { return IsGameType(EGameType::MultiplayerLocal); }
bool LudoGameController::IsPlayWithBots() const { return IsGameType(EGameType::VersusAI); }
bool LudoGameController::IsPlayWithFriends() const { return IsGameType(EGameType::MultiplayerWithFriends); }

// Null without the service, or when its manager is of another type. `CurrentRoom` passes the null
// on, so the questions that depend on the room answer null or false instead of failing.
std::shared_ptr<LudoNetworkGameManager> LudoGameController::NetworkGameManager() {
  NetworkGameService* service = NetworkGameService::Instance();
  return service ? std::dynamic_pointer_cast<LudoNetworkGameManager>(service->NetworkGameRunner().GameManager()) : nullptr;
}

std::shared_ptr<LudoNetworkGameRoom> LudoGameController::CurrentRoom() {
  auto manager = NetworkGameManager();
  return manager ? manager->Room() : nullptr;
}

std::shared_ptr<TurnHolderPlayerData> LudoGameController::TurnHolder() const {
  auto room = CurrentRoom();
  return room ? room->GetTurnHolder() : nullptr;
}

// Null until `InitGameLogic` has run.
ludo::LudoGameLogic* LudoGameController::LudoGameLogic() const { return dynamic_cast<ludo::LudoGameLogic*>(GameLogic.get()); }

std::shared_ptr<ludo::LudoGameStartData> LudoGameController::LudoGameStartData() const {
  return std::dynamic_pointer_cast<ludo::LudoGameStartData>(GameData::GameStartData());
}

std::shared_ptr<ludo::MultiplayerMatchStartData> LudoGameController::MultiplayerMatchStartData() const {
  auto start = LudoGameStartData();
  return start ? std::dynamic_pointer_cast<ludo::MultiplayerMatchStartData>(start->matchStartData) : nullptr;
}

std::shared_ptr<ludo::VersusAIMatchStartData> LudoGameController::VersusAIMatchStartData() const {
  auto start = LudoGameStartData();
  return start ? std::dynamic_pointer_cast<ludo::VersusAIMatchStartData>(start->matchStartData) : nullptr;
}

MatchLogic* LudoGameController::Logic() const { return LudoGameLogic(); }

std::vector<Seat*> LudoGameController::GetPlayers() {
  const auto seats = LudoPlayers();
  return {seats.begin(), seats.end()};
}

// The static cast holds because `InitPlayers` puts only `LudoPlayer` objects into `Players`. The
// pointers own nothing and are good only as long as `Players` keeps the seats.
std::vector<LudoPlayer*> LudoGameController::LudoPlayers() const {
  std::vector<LudoPlayer*> seats;
  for (const auto& player : Players) seats.push_back(static_cast<LudoPlayer*>(player.get()));
  return seats;
}

Camera* LudoGameController::MainCamera() const {
  SceneController* scene = SceneController::Instance();
  return scene ? scene->MainCamera() : nullptr;
}

bool LudoGameController::IsGameStarted() const {
  auto room = CurrentRoom();
  return room && room->GameStarted();
}

bool LudoGameController::IsGameFinished() const {
  auto room = CurrentRoom();
  return room && room->GameFinished();
}

bool LudoGameController::IsMasterClient() const {
  auto room = CurrentRoom();
  return room && room->IsLocalPlayerMaster();
}

// --- composition ---

void LudoGameController::InitializeComponents() {
  // The components come before the base's steps, because `InitUI` binds the exit button's callback
  // to `connection` and calls `chat` from another.
  connection = Object().Add<MatchConnection>([this](MatchConnection& one) { one.match = *this; });
  playback = Object().Add<MatchPlayback>([this](MatchPlayback& one) { one.match = *this; });
  chat = Object().Add<MatchChat>([this](MatchChat& one) { one.match = *this; });
  end = Object().Add<MatchEnd>([this](MatchEnd& one) { one.match = *this; });
  bots = Object().Add<MatchBots>([this](MatchBots& one) { one.match = *this; });
  tutorial = Object().Add<MatchTutorial>([this](MatchTutorial& one) { one.match = *this; });
  DataManager& data = *DataManager::Instance();
  const bool noMatchFinished = TutorialManager::IsFirstTrainingMatch();
  data.isFirstTrainingMatch = noMatchFinished && !IsTutorialGame();
  // Must be settled before the base's steps: `Board()` picks the board by this flag, and
  // `InitStartData` takes the settings and the board from it.
  isSimpleBoard = IsTutorialGame() || noMatchFinished || data.configData->useSimpleBoard;
  tutorial->HideBoardPath();
  HideBoardChest();

  // An exception from one of these steps also skips everything below, so the network, the chat and
  // the bots are not set up for a scene without a board.
  GameController::InitializeComponents();

  tutorial->InitializeTutorial();
  NetworkGameService::Instance()->Initialize(data.Profile().UserPublicId(), *LudoNetworkGameSettings::Load());
  chat->InitializeChat();
  InitializeAds();
  bots->Initialize();
}

void LudoGameController::InitStartData() {
  // Null without a board. The checks that throw come only at the end, so the lines up to there
  // have to cope with null settings.
  ludoBoardSettings = BoardSettings();
  boardIsShort = ludoBoardSettings && ludoBoardSettings->LegTilesCount() == ShortBoardLegTileCount;
  LeaderBoardManager::Instance()->ResetCountForEvent();

  const std::shared_ptr<RoomData>& city = GameData::CurrentRoom();
  // A missing city or missing board data is reported but doesn't stop the match. The board then
  // gets null for `gameBoardData`.
  gameBoardData = city ? city->gameBoardData : nullptr;
  if (!city)
    ErrorReportingService::Notify("Error - No room data found for room with id: ");
  else if (!gameBoardData)
    ErrorReportingService::Notify("Error - No game board data found for room with id: " + city->id);

  if (emptyBoard) emptyBoard->Object().SetActive(!isSimpleBoard);
  if (simpleBoard) simpleBoard->Object().SetActive(isSimpleBoard);
  ludoBoard = dynamic_cast<LudoBoard*>(Board());
  UpdateColors(0);

  if (!ludoBoard) throw InvalidOperationError("LudoBoard is null");
  if (!LudoGameStartData()) throw InvalidOperationError("GameStartData is null");
  if (!ludoBoardSettings) throw InvalidOperationError("LudoBoardSettings is null");
}

// Both lists are fetched afresh on each call, so rotations don't add up. The configuration's
// colours come first, and those of the board settings stand in when it has none.
void LudoGameController::UpdateColors(int firstSlot) {
  const ConfigData& config = *DataManager::Instance()->configData;
  PlayersColorAssets = config.playerColorAssets;
  if (PlayersColorAssets.empty() && ludoBoardSettings) PlayersColorAssets = ludoBoardSettings->playersColorAssets;
  SimpleBoardColors = config.simpleColors;
  if (SimpleBoardColors.empty() && ludoBoardSettings) SimpleBoardColors = ludoBoardSettings->simpleBoardColorAssets;
  auto rotate = [firstSlot](auto& colors) {
    // With colours A, B, C, D and `firstSlot` 1 the result is B, C, D, A. Zero, a negative slot or
    // one past the end leaves the order as it is.
    if (firstSlot > 0 && firstSlot < static_cast<int>(colors.size())) std::rotate(colors.begin(), colors.begin() + firstSlot, colors.end());
  };
  rotate(PlayersColorAssets);
  rotate(SimpleBoardColors);
}

void LudoGameController::InitBoard() {
  int tokensPerPlayer = ludoBoardSettings->tokensCountPerPlayer;
  if (IsTutorialGame()) {
    const auto& script = DataManager::Instance()->configData->tutorialData;
    if (!script || script->tokens.empty()) throw DataError("The tutorial match has no tokens");
    const auto& scripted = script->tokens;
    // Counts the scripted tokens that share the first token's slot: slots 0, 0, 2 give 2. That
    // number then holds for every seat.
    tokensPerPlayer = static_cast<int>(
        std::ranges::count_if(scripted, [&](const auto& token) { return token->playerSlotIndex == scripted.front()->playerSlotIndex; }));
  }
  ludoBoard->Init(boardIsShort, tokensPerPlayer, gameBoardData, ludoBoardSettings, PlayersColorAssets, SimpleBoardColors, IsTutorialGame());

  // Numbers the parts 1, 2, 3 and so on, with one index for all tokens of a part.
  // `UpdateTokenOverlapIndexes` depends on this, because it reads only the first token of each
  // seat.
  int row = 0;
  for (const auto& part : ludoBoard->boardParts) {
    row++;
    for (const auto& token : part->Yard->StartTokens) token->GeneralOverlapIndex = row;
  }
  UpdateTokenOverlapIndexes();
}

void LudoGameController::UpdateTokenOverlapIndexes() {
  std::vector<std::vector<Ref<Token>>> seats;
  for (const auto& part : ludoBoard->boardParts) {
    std::vector<Ref<Token>> tokens = part->Yard->StartTokens;
    std::erase(tokens, nullptr);  // the tokens of seats that have left are gone
    // Seats without tokens are left out, so that `front()` below is valid.
    if (!tokens.empty()) seats.push_back(std::move(tokens));
  }
  // Gives the higher index to the seat with the smaller `TokenHeight`. Heights 10, 30, 20 with
  // indexes 1, 2, 3 become 2, 1, 3 after the first pair and 3, 1, 2 after the second; the last
  // pair stays. Indexes are only swapped between whole seats, so each seat keeps a single one and
  // none gets lost.
  for (size_t i = 0; i < seats.size(); i++)
    for (size_t j = i + 1; j < seats.size(); j++) {
      const int first = seats[i].front()->GeneralOverlapIndex, second = seats[j].front()->GeneralOverlapIndex;
      if (!(seats[i].front()->TokenHeight < seats[j].front()->TokenHeight && first < second)) continue;
      for (const auto& token : seats[i]) token->GeneralOverlapIndex = second;
      for (const auto& token : seats[j]) token->GeneralOverlapIndex = first;
    }
}

void LudoGameController::InitGameLogic() {
  // The controller passes itself in several roles, so the rules call back into it and must not be
  // used after it is gone.
  GameLogic =
      std::make_shared<ludo::LudoGameLogic>(*this, *this, *gameStepGenerator, *this, *this,
                                            Callback<void(const Steps&)>(this, &LudoGameController::SynchronizeGeneratedSteps), *this);
  inUse.push_back(GameLogic);
  // `InitStartData` has thrown if the start data or the board were missing, so both can be used
  // here without a test.
  GameLogic->InitLogic(gameLogicCreator, GameData::GameStartData()->logicSetup, Board());
}

void LudoGameController::InitCameraSize() {
  const float tile = ludoBoardSettings->tileSizeInUnits, half = ludoBoard->BoardSize() * 0.5F;
  // The size is half the height of the view, so the width needed is divided by the aspect ratio,
  // and the larger demand wins. With a tile of 1 and a board of 15, the height asks for 13.5 and
  // the width for 8.2 / aspect: 16.4 at an aspect of 0.5, where the width decides, but 8.2 at 1,
  // where the height does.
  const float size = std::max(tile * BoardHeightWorldOffsetCoef + half, (tile * BoardWidthWorldOffsetCoef + half) / Camera::Aspect());
  const float offset = AdsManager::Instance()->TabletCameraOffsetCoef();
  // The offset enlarges the view, so the board looks smaller and the panels shrink by the same
  // factor: 16.4 with an offset of 4.1 gives 0.8. It is set even without a camera, because
  // `InitUI` needs it.
  uiScaleFactor = size / (size + offset);
  if (Camera* camera = MainCamera()) camera->SetSize(size + offset);
}

int LudoGameController::GetUserSlotIndex(int index) const {
  if (IsTutorialGame()) return index;
  const auto parts = static_cast<float>(ludoBoardSettings->playersMaxCount);
  // Spreads the seats evenly over the board parts: on four parts, two seats get slots 0 and 2, and
  // four seats get 0 to 3. `seatsCount` must be set before, or this divides by zero.
  return static_cast<int>(std::floor(parts / static_cast<float>(seatsCount) * static_cast<float>(index)));
}

int LudoGameController::SeatsCountFor(int playersCount) const {
  const int parts = ludoBoardSettings->playersMaxCount;
  // Only a number that divides the parts evenly is kept. On four parts 2 stays 2, while 3 becomes
  // 4, and so does 0, which the first test keeps away from the remainder.
  return playersCount > 0 && parts % playersCount == 0 ? playersCount : parts;
}

void LudoGameController::InitPlayers() {
  const ConfigData& config = *DataManager::Instance()->configData;
  // Set before the loop, because `GetUserSlotIndex` divides by it.
  seatsCount = SeatsCountFor(GameData::GameStartData()->playersCount);
  for (int i = 0; i < seatsCount; i++) {
    // `at` throws if the board has fewer parts than the settings promise.
    LudoBoardPart& part = *ludoBoard->boardParts.at(static_cast<size_t>(GetUserSlotIndex(i)));
    Players.push_back(std::make_shared<LudoPlayer>(DefaultSkin(config, CollectionItemType::Token),
                                                   DefaultSkin(config, CollectionItemType::Dice), part, *ludoBoard, *this,
                                                   *ludoChatManager));
  }
}

void LudoGameController::InitUI() {
  GameViewController& view = *GameViewController::Instance();
  view.Init(*this, {connection.Get(), &MatchConnection::TryExitGame}, {this, [this] { return chat->CheckChatWritingView(); }},
            {this, [this] { return GetActivePlayerIsOwner(); }});
  // Needs the seats and the rules, which the earlier steps have made: the panels take the seats in
  // the order of `Players`, and the number of dice comes from the rules.
  const std::vector<LudoPlayer*> seats = LudoPlayers();
  view.InitPlayerPanels(*this, uiScaleFactor, {seats.begin(), seats.end()}, ludoBoard->BoardSize(), LudoGameLogic()->DiceCount(),
                        ludoBoardSettings->playersMaxCount, IsTutorialGame());
  view.UpdatePlayerPanelsPosition();
  view.SetCurrency();
}

// Only sets the picture of the city, because the backdrop fits it to the screen whenever it is drawn.
void LudoGameController::InitBackrgoundSize() {
  const std::shared_ptr<RoomData>& city = GameData::CurrentRoom();
  // Without a city or a skyline the background keeps the picture it has.
  if (SpritePtr skyline = city ? BoardBackdrop::SkylineOf(*city) : nullptr) background->picture = std::move(skyline);
}

void LudoGameController::OnStart() {
  if (!GameLogic || Players.empty()) return;  // the scene could not be put together, which has been reported
  // Takes the place of the base's start, so `StartGame` is not called from here.
  connection->StartMultiplayer();
  chat->StartChat();
}

void LudoGameController::OnDestroy() {
  // `InstanceIfAny` allows for an ads manager that is already gone. One that outlives this
  // controller would otherwise keep a callback into a destroyed object.
  if (AdsManager* ads = AdsManager::InstanceIfAny()) ads->onBannerLoaded.Remove({this, &LudoGameController::OnBannerLoadedHandler});
  HideBanner();
  analytics.StopTimers();
}

void LudoGameController::ExitGame(const std::string& sceneName, bool returnToLobby) {
  // Must come before the base's call, which loads the next scene. `NotEnoughCoin` also leaves
  // through here, so it clears the board as well.
  ClearBoardAndUI();
  GameController::ExitGame(sceneName, returnToLobby);
}

void LudoGameController::ClearBoardAndUI() {
  HideBoardChest();
  for (LudoPlayer* seat : LudoPlayers()) seat->Remove();
  // The rules may be missing if the scene was never fully put together.
  if (LudoGameLogic()) LudoGameLogic()->RemoveFunctionalTilesFromBoard();
}

}  // namespace ludo
