/*
 * Starts a match directly, without the lobby, and plays it to its end. The constructor does what
 * otherwise happens before a match: it connects transports and language, registers the scenes,
 * fills configuration and user data, and chooses mode, stake and start data. Only then does it
 * load the match scene, which builds on all of that. The other methods watch the room from outside
 * while frames run.
 */
#include "match_stage.h"

#include "app/scenes/ludo_scene.h"
#include "core/localisation/localize.h"
#include "data/content/config_sections.h"
#include "data/data_manager.h"
#include "data/enums/game_types.h"
#include "data/enums/modes.h"
#include "data/game_data.h"
#include "data/models/config_document.h"
#include "data/records/building.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "engine/room/ludo_network_game_room.h"
#include "match/seats/ludo_player.h"
#include "persistence/prefs/preference_manager.h"
#include "platform/base/random.h"
#include "platform/loop/time.h"
#include "platform/object/scenes.h"
#include "platform/realtime/local_chat.h"

namespace ludo {

WholeMatch::WholeMatch(Options options) : AppTest(options.screen, options.clock) {
  // The seed comes before the rest of the setup, so that its random draws repeat with the same
  // seed.
  Random::Seed(options.seed);
  if (options.rooms) *makeRoomsTransport = [rooms = options.rooms] { return rooms->MakeTransport(); };
  // The chat is started once, here, and the factory keeps it. Starting it inside the lambda's body
  // would give every transport a chat of its own.
  if (options.rooms) *makeChatTransport = [chat = LocalChat::Start(options.rooms)] { return chat->MakeTransport(); };
  Localize::Connect(PreferenceManager::Store(), nullptr);
  Localize::Init(LanguageCode::EN);
  Scenes::Register("Ludo", BuildLudoScene);
  Scenes::Register("MainScreen", [](SceneObject& root) { root.AddChild("Lobby"); });

  DataManager& data = *DataManager::Instance();
  // Read once per process and shared by all matches, hence const. Tests that change settings do so
  // in the DataManager's configData.
  static const std::shared_ptr<const ConfigDataModel> content = ReadConfigDocument();
  FillSettings(*data.configData, *content);
  data.configData->SetAiPlayers(content->AiPlayers);
  data.SetABTestCountDownTime(12);
  data.InitUserData();
  UserData& user = *data.userData;
  user.UserId = user.userPublicId = options.user;
  user.playerName = options.user;
  user.lastUncompleteRoomId = options.unfinishedRoom;
  user.finishedMatchesCount = options.finishedMatches;
  GameData::CurrentRoom() = data.configData->roomsData.front();
  // options.gameMode has to be the display name of a configured mode, since the result is used
  // below without a check.
  auto gameMode = FindFirst(data.configData->gameModesData, [&](const GameModeData& mode) { return mode.displayName == options.gameMode; });
  const PlayerModeType players = options.playersCount == 2 ? PlayerModeType::TwoPlayer : PlayerModeType::FourPlayers;
  const EGameType gameType = options.gameType.value_or(EGameType::MultiplayerLocal);
  auto stakes = data.GetFeeMultiplierData(players, gameMode->id);
  // Matches with friends have no stake, nor have modes without any. The setup then gets an empty
  // id and a null stake.
  auto stake = stakes.empty() || gameType == EGameType::MultiplayerWithFriends ? nullptr : stakes[0];
  user.SetPlaySetupWithMultiplier(gameType, options.playersCount, players, gameMode->id, stake ? stake->id : "", options.friendsRoom,
                                  !options.friendsRoom.empty());
  // Stays null for a match that is neither against bots nor on shared rooms. VersusAI goes first,
  // even if rooms are given.
  std::shared_ptr<AMatchStartData> start;
  if (gameType == EGameType::VersusAI) {
    OrderedMap<std::string, std::string> bots;
    for (const BotData& bot : data.configData->staticBots) bots[bot.Id] = bot.PlayerName;
    start = std::make_shared<VersusAIMatchStartData>(bots);
  } else if (options.rooms) {
    start = std::make_shared<MultiplayerMatchStartData>(!options.friendsRoom.empty(), options.friendsRoom);
  }
  data.SetUpGameStartData(gameType, options.playersCount, gameMode, data.GetPlayerModeData(players), stake, start);
  Scenes::Load("Ludo");
  // Tests use Match() right after construction, so the scene gets its first frames here.
  Frames(2);
}

bool WholeMatch::IsInMatch() const {
  if (Scenes::ActiveName() != "Ludo") return false;
  auto room = Room();
  return room && room->GameStarted() && !room->GameFinished();
}

// True means that the match is finished or its room is gone. Otherwise a failure has been added
// already. Apart from the limit, the match may not stay at the same step for more than 60 seconds,
// so a stuck match fails early and names the seat whose turn it is. Both are measured in the
// loop's time and looked at every 10 frames.
bool WholeMatch::PlayToEnd(double limit) {
  const double end = Time::Now() + limit;
  // No step has this id, so the first pass records the current one.
  int64_t lastStep = -1;
  double lastChange = Time::Now();
  while (Time::Now() < end) {
    Frames(10);
    auto room = Room();
    if (!room || room->GameFinished()) return true;
    if (room->NextStepId() != lastStep) {
      lastStep = room->NextStepId();
      lastChange = Time::Now();
    } else if (Time::Now() - lastChange > 60) {
      auto holder = room->GetTurnHolder();
      ADD_FAILURE() << "nothing has happened for a minute; step " << lastStep << ", turn of "
                    << (holder ? LogText(*holder) : std::string("nobody"));
      return false;
    }
  }
  ADD_FAILURE() << "the match does not end";
  return false;
}

// Gives slot and place of each seat in seat order, such as "0: 1., 1: 2." when slot 0 came first
// and slot 1 second.
std::string WholeMatch::Places() const {
  std::string places;
  for (const LudoPlayer* seat : Match().LudoPlayers())
    places += (places.empty() ? "" : ", ") + std::to_string(seat->SlotIndex) + ": " + std::to_string(seat->Place) + ".";
  return places;
}

}  // namespace ludo
