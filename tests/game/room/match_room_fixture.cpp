/*
 * Replaces the global data from which a match starts with new, minimal objects. A test may call it
 * again to change the game type, as long as it does so before it creates the match.
 */
#include "match_room_fixture.h"

#include "data/data_manager.h"
#include "data/records/config_data.h"
#include "data/records/user_data.h"

namespace ludo {

void MatchRoomTest::PrepareData(EGameType gameType) {
  DataManager& data = *DataManager::Instance();
  data.configData = std::make_shared<ConfigData>();
  data.userData = std::make_shared<UserData>();
  data.userData->playerName = "Ann";
  data.CountDownTime = 12;
  auto city = std::make_shared<RoomData>();
  city->roomGroup = std::make_shared<RoomGroupData>();
  city->roomGroup->botCountdownTime = 4;
  GameData::CurrentRoom() = city;
  auto setup = std::make_shared<LudoGameLogicSetup>();
  setup->gameboardRewardsData = std::make_shared<GameboardRewardsData>();
  setup->gameboardRewardsData->additionalSpawnCount = 6;
  auto start = std::make_shared<LudoGameStartData>();
  start->Init(gameType, setup, 4);
  start->gameMode = std::make_shared<GameModeData>();
  start->gameMode->id = "quick";
  // The same object as the current room, so both ways to the city reach one room group.
  start->city = city;
  GameData::GameStartData() = start;
}

}  // namespace ludo
