#pragma once

#include "data/records/features.h"
#include "platform/base/enum_names.h"

namespace ludo {

struct GameBoardDataModel;
struct GameboardRewardsDataModel;
struct LeaderboardGameBoardObjectiveDataModel;
struct PlayerModeGameModeRewardsDataModel;
struct RoomDataModel;
struct RoomGroupDataModel;
enum class EObjectiveType;
enum class RewardType;

// A group of cities. Players from all cities of a group can meet in a match.
struct RoomGroupData : Data {
  LUDO_RECORD(RoomGroupData)
  std::string roomGroupName, roomGroupDisplayName;
  int estimatedStartTime = 0;
  int botCountdownTime = 0;  // bots join this many seconds before a match would start without them

  void Init(const RoomGroupDataModel& model);
};

enum class BoardPartPositionType { BottomLeft, TopLeft, TopRight, BottomRight };
LUDO_ENUM_NAMES(BoardPartPositionType, BottomLeft, TopLeft, TopRight, BottomRight)

// The ornament of one quarter of a board.
struct BoardPartData {
  BoardPartPositionType boardPartPosition{};
  SpritePtr decorationImage;
};

// The look of a city's board.
struct GameBoardData : Data {
  LUDO_RECORD(GameBoardData)
  std::string boardName;
  SpritePtr backgroundTexture;
  DataList<BoardPartData> boardParts;
  bool decorationImagesReady = false;  // stays false when a picture is missing, so never wait for it

  void Init(const GameBoardDataModel& model);
};

// A city: the place in the lobby where matches are played.
struct RoomData : Data {
  LUDO_RECORD(RoomData)
  std::string roomName;  // unique, because the player's unlocked cities are found by it
  std::string roomDisplayName, imageUrl, iconSmallUrl, lockedImageUrl;
  SpritePtr roomImage, roomIconSmall, lockedImage;
  bool isImageEmbedded = false;
  std::shared_ptr<RoomGroupData> roomGroup;
  Color themeColorPassive, themeColorActive;
  OrderedMap<std::shared_ptr<CollectionItemData>, int> unlockKeys;  // what it costs to unlock the city
  DataList<CollectionItemData> possibleCollectionItems;
  std::shared_ptr<ChestData> unlockReward;
  int minEntryFee = 0;  // the entry fee with the lowest stake
  std::shared_ptr<GameBoardData> gameBoardData;

  virtual void Init(const RoomDataModel& model);
  std::shared_ptr<Data> Clone() const override;
};

// One kind of reward that can lie on the board.
struct GameBoardRewardData : Record {
  LUDO_RECORD(GameBoardRewardData)
  ludo::RewardType RewardType{};
  int MinValue = 0, MaxValue = 0;  // both included
  int Weight = 0;

  friend bool operator==(const GameBoardRewardData& a, const GameBoardRewardData& b) {
    return a.RewardType == b.RewardType && a.MinValue == b.MinValue && a.MaxValue == b.MaxValue && a.Weight == b.Weight;
  }
};

// The prize of one finishing place.
struct PrizedPlaceRewardData : Record {
  LUDO_RECORD(PrizedPlaceRewardData)
  std::shared_ptr<ChestData> Chest;
  ludo::Color Color = colors::White;

  PrizedPlaceRewardData() = default;
  explicit PrizedPlaceRewardData(ludo::Color color) : Color(color) {}
  // Two prizes are only equal if they have the very same chest object.
  friend bool operator==(const PrizedPlaceRewardData& a, const PrizedPlaceRewardData& b) {
    return a.Chest == b.Chest && a.Color == b.Color;
  }
};

// What matches of one game mode give, in one city and player mode: rewards on the board, experience, and the stakes with their prizes.
struct GameboardRewardsData : Data {
  LUDO_RECORD(GameboardRewardsData)
  std::string gameModeId;
  int initialSpawnCount = 0;     // how many rewards lie on the board at the start
  int additionalSpawnCount = 0;  // how many rewards are added to the board later
  int captureExpReward = 10, homeEntryExpReward = 10;
  std::vector<int> winnerExpReward = {100, 50, 30, 10};
  std::vector<std::shared_ptr<GameBoardRewardData>> GameBoardRewards;
  DataList<FeeMultiplierData> FeeMultipliers;

  void Init(const GameboardRewardsDataModel& model);
  // The largest single reward of this type that the board can give.
  int Most(RewardType type) const;
};

// The items of a leaderboard race that lie on the board.
struct LeaderboardObjectiveData : Data {
  LUDO_RECORD(LeaderboardObjectiveData)
  EObjectiveType Objective{};
  int MinValue = 0, MaxValue = 0, InitialSpawnCount = 0, AdditionalSpawnCount = 0;

  void Init(const LeaderboardGameBoardObjectiveDataModel& model);
};

// The rewards of one player mode, by game mode.
struct PlayerModeGameModeRewardsData : Data {
  LUDO_RECORD(PlayerModeGameModeRewardsData)
  std::shared_ptr<PlayerModeData> playerModeData;
  OrderedMap<std::shared_ptr<GameModeData>, std::shared_ptr<GameboardRewardsData>> gameModeConfigsDictionary;

  void Init(const PlayerModeGameModeRewardsDataModel& model);
  std::shared_ptr<Data> Clone() const override;
};

// A city with what its matches pay. All configured cities are of this class.
struct LudoRoomData : RoomData {
  LUDO_RECORD(LudoRoomData)
  DataList<PlayerModeGameModeRewardsData> playerModeGameModeRewardsDatas;

  void Init(const RoomDataModel& model) override;
  std::shared_ptr<Data> Clone() const override;
};

}  // namespace ludo
