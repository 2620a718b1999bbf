/*
 * Fills the records of cities, their boards and what matches there pay from the configuration
 * models. The models refer to other records by id, and Init turns these ids into pointers to
 * records in ConfigData. So what is referred to must be configured first: stakes and chests before
 * board rewards, board rewards and game modes before the rewards of a player mode, and those
 * before the cities. Clone looks up such references again by id, so that a copy points to
 * configured records too. Pictures go through LoadImage, so don't count on them when Init returns.
 */
#include "data/records/rooms.h"

#include "data/enums/items.h"
#include "data/enums/race.h"
#include "data/enums/rewards.h"
#include "data/models/leaderboard_models.h"
#include "data/models/mode_models.h"
#include "data/records/building.h"
#include "platform/record/describe.h"

namespace ludo {

LUDO_FIELDS(RoomGroupData, Data) {
  return {FIELD(roomGroupName), FIELD(roomGroupDisplayName), FIELD(estimatedStartTime), FIELD(botCountdownTime)};
}

// boardParts and decorationImagesReady aren't in the list, so code that goes by the fields of the
// record doesn't see them.
LUDO_FIELDS(GameBoardData, Data) { return {FIELD(boardName), FIELD(backgroundTexture)}; }

LUDO_FIELDS(RoomData, Data) {
  return {FIELD(roomName),          FIELD(roomDisplayName),
          FIELD(imageUrl),          FIELD(iconSmallUrl),
          FIELD(lockedImageUrl),    FIELD(roomImage),
          FIELD(roomIconSmall),     FIELD(lockedImage),
          FIELD(isImageEmbedded),   FIELD(roomGroup),
          FIELD(themeColorPassive), FIELD(themeColorActive),
          FIELD(unlockKeys),        FIELD(possibleCollectionItems),
          FIELD(unlockReward),      FIELD(minEntryFee),
          FIELD(gameBoardData)};
}

LUDO_FIELDS(GameBoardRewardData, Record) { return {FIELD(RewardType), FIELD(MinValue), FIELD(MaxValue), FIELD(Weight)}; }

LUDO_FIELDS(PrizedPlaceRewardData, Record) { return {FIELD(Chest), FIELD(Color)}; }

LUDO_FIELDS(GameboardRewardsData, Data) {
  return {FIELD(gameModeId),         FIELD(initialSpawnCount), FIELD(additionalSpawnCount), FIELD(captureExpReward),
          FIELD(homeEntryExpReward), FIELD(winnerExpReward),   FIELD(GameBoardRewards),     FIELD(FeeMultipliers)};
}

LUDO_FIELDS(LeaderboardObjectiveData, Data) {
  return {FIELD(Objective), FIELD(MinValue), FIELD(MaxValue), FIELD(InitialSpawnCount), FIELD(AdditionalSpawnCount)};
}

LUDO_FIELDS(PlayerModeGameModeRewardsData, Data) { return {FIELD(playerModeData), FIELD(gameModeConfigsDictionary)}; }

// Names just the field that this class adds to its base RoomData.
LUDO_FIELDS(LudoRoomData, RoomData) { return {FIELD(playerModeGameModeRewardsDatas)}; }

void RoomGroupData::Init(const RoomGroupDataModel& model) {
  id = Text(model.Id);
  roomGroupName = Text(model.RoomGroupName);
  roomGroupDisplayName = Text(model.RoomGroupDisplayName);
  estimatedStartTime = model.EstimatedStartTime;
  botCountdownTime = model.BotCountdownTime;
}

void GameBoardData::Init(const GameBoardDataModel& model) {
  boardName = Text(model.BoardName);
  boardParts.clear();
  LoadImage(*this, &GameBoardData::backgroundTexture, Text(model.BackgroundTexture));
  // The callbacks below share this one count, so it has to outlast Init. It starts with the size
  // of the model's list, so a part that is skipped below still counts and keeps
  // decorationImagesReady false.
  auto imagesToCome = std::make_shared<size_t>(model.BoardParts.size());
  for (const auto& partModel : model.BoardParts) {
    if (!partModel) continue;
    // The cast below would accept any number. The positions run from 0 (BottomLeft) to 3
    // (BottomRight), so a 4 is reported and its part is dropped.
    if (!IsEnumMember<BoardPartPositionType>(partModel->BoardPartPositionType)) {
      ReportDataError("Error - No board position type exists for value: " + std::to_string(partModel->BoardPartPositionType) +
                      ", defined in board: " + Text(model.Id));
      continue;
    }
    auto part = std::make_shared<BoardPartData>();
    part->boardPartPosition = static_cast<BoardPartPositionType>(partModel->BoardPartPositionType);
    // The part joins the list without waiting for its picture, so decorationImage can still be
    // null when the board is read.
    boardParts.push_back(part);
    // Holds the part by shared pointer, so the part still exists when its picture comes, even if
    // boardParts was cleared in the meantime.
    auto arrived = [this, part, imagesToCome](SpritePtr sprite) {
      part->decorationImage = std::move(sprite);
      // With four valid parts the count goes 3, 2, 1, 0, and only the last picture sets the flag
      // to true.
      decorationImagesReady = --*imagesToCome == 0;
    };
    LoadImage(*this, Text(partModel->DecorationImageUrl), arrived, partModel->IsEmbedded);
  }
}

void RoomData::Init(const RoomDataModel& model) {
  id = Text(model.Id);
  roomName = Text(model.RoomName);
  roomDisplayName = Text(model.RoomDisplayName);
  imageUrl = Text(model.ImageUrl);
  iconSmallUrl = Text(model.IconSmallUrl);
  lockedImageUrl = Text(model.LockedImageUrl);
  // Without a chest in the model, unlockReward stays as it was, which is null for a new record.
  if (model.UnlockRewardChest) {
    unlockReward = std::make_shared<ChestData>();
    unlockReward->Init(*model.UnlockRewardChest);
  }
  isImageEmbedded = model.IsImageEmbedded;
  unlockKeys.clear();
  // A null key, or one whose item isn't configured, is left out of the price. If two entries name
  // the same item, the count of the later one stands.
  for (const auto& key : model.UnlockKeys)
    if (auto item = key ? FindConfiguredItem(CollectionItemType::Key, Text(key->KeyId)) : nullptr) unlockKeys[item] = key->Count;
  possibleCollectionItems = FindItems(model.PossibleItems);
  themeColorActive = ReadColor(model.ThemeColorActiveHex);
  themeColorPassive = ReadColor(model.ThemeColorPassiveHex);
  minEntryFee = model.MinEntryFee;
  // The three loads take their addresses from the fields, so those must be set before.
  LoadImage(*this, &RoomData::roomImage, imageUrl, true, ImagePriority::Important);
  LoadImage(*this, &RoomData::roomIconSmall, iconSmallUrl, true, ImagePriority::Important);
  LoadImage(*this, &RoomData::lockedImage, lockedImageUrl, true, ImagePriority::Important);
  roomGroup = FindConfigured(&ConfigData::roomGroupData, Text(model.RoomGroupId));
  if (model.Board) {
    gameBoardData = std::make_shared<GameBoardData>();
    gameBoardData->Init(*model.Board);
  }
}

// Data::Clone has to return an object of the real class, because the casts here and in
// LudoRoomData::Clone don't check it. The references are then looked up again by id. This matters
// most for unlockKeys: shared pointers compare by address, so a copied item as key wouldn't equal
// the configured one.
std::shared_ptr<Data> RoomData::Clone() const {
  auto copy = std::static_pointer_cast<RoomData>(Data::Clone());
  copy->roomGroup = roomGroup ? FindConfigured(&ConfigData::roomGroupData, roomGroup->id) : nullptr;
  copy->unlockKeys.clear();
  for (const auto& [key, count] : unlockKeys)
    if (auto item = FindConfiguredItem(CollectionItemType::Key, key->id)) copy->unlockKeys[item] = count;
  // An item that isn't configured becomes null here and keeps its position, while unlockKeys above
  // drops it.
  for (auto& item : copy->possibleCollectionItems)
    if (item) item = FindConfiguredItem(item->type, item->id);
  // Init builds this chest from the city's own model, but a copy gets the configured chest with
  // the same id, or null if there is none.
  copy->unlockReward = unlockReward ? FindConfigured(&ConfigData::chests, unlockReward->id) : nullptr;
  return copy;
}

void GameboardRewardsData::Init(const GameboardRewardsDataModel& model) {
  id = Text(model.Id);
  gameModeId = Text(model.GameModeId);
  initialSpawnCount = model.InitialSpawnCount;
  additionalSpawnCount = model.AdditionalSpawnCount;
  captureExpReward = model.CaptureExpReward;
  homeEntryExpReward = model.HomeEntryExpReward;
  winnerExpReward = model.WinnerExpReward.Get();
  GameBoardRewards.clear();
  for (const auto& reward : model.GameBoardRewards) {
    if (!reward) continue;
    auto& kind = *GameBoardRewards.emplace_back(std::make_shared<GameBoardRewardData>());
    kind.RewardType = static_cast<RewardType>(reward->RewardType);
    kind.MinValue = reward->MinValue;
    kind.MaxValue = reward->MaxValue;
    kind.Weight = reward->Weight;
  }
  FeeMultipliers.clear();
  for (const auto& entry : model.FeeMultiplierChestDataModels) {
    // A null entry and an unknown stake end the same way: the error is reported and the stake is
    // left out.
    auto configured = entry ? FindConfigured(&ConfigData::feeMultipliersData, Text(entry->FeeMultiplierId)) : nullptr;
    if (!configured) {
      ReportDataError("The board rewards " + id + " name a stake that is not configured");
      continue;
    }
    RecordList<PrizedPlaceRewardData> places;
    // Keeps a model without a list of places apart from one whose list is empty. Only the second
    // gives a list that is present but has no entries.
    if (!entry->PrizedPlaceRewards.IsAbsent()) places = places.Empty();
    for (const auto& place : entry->PrizedPlaceRewards) {
      // A place without a prize keeps its entry. Otherwise the places after it would get the prize of a better place.
      places.push_back(std::make_shared<PrizedPlaceRewardData>(place ? place->Color().value_or(colors::White) : colors::White));
      if (place) places.Edit().back()->Chest = FindConfigured(&ConfigData::chests, Text(place->ChestId));
    }
    // The stake gets an object of its own, because its chest and places come from this entry.
    // Other board rewards can name the same stake with other prizes.
    FeeMultipliers.push_back(std::make_shared<FeeMultiplierData>());
    FeeMultipliers.back()->Init(*configured, FindConfigured(&ConfigData::chests, Text(entry->ChestId)), std::move(places));
  }
}

// For Exp the search starts with the larger of captureExpReward and homeEntryExpReward. If these
// are 10 and 15 and the board reward goes up to 12, the result is 15. Other types start at 0,
// which is also the result when no board reward has the type. winnerExpReward and the weights
// don't count.
int GameboardRewardsData::Most(RewardType type) const {
  int most = type == RewardType::Exp ? std::max(captureExpReward, homeEntryExpReward) : 0;
  for (const auto& kind : GameBoardRewards)
    if (kind->RewardType == type) most = std::max(most, kind->MaxValue);
  return most;
}

void LeaderboardObjectiveData::Init(const LeaderboardGameBoardObjectiveDataModel& model) {
  Objective = static_cast<EObjectiveType>(model.Objective);
  MinValue = model.MinValue;
  MaxValue = model.MaxValue;
  InitialSpawnCount = model.InitialSpawnCount;
  AdditionalSpawnCount = model.AdditionalSpawnCount;
}

// The model lists only ids of board rewards. The game mode that becomes the key is found through
// the gameModeId of those rewards.
void PlayerModeGameModeRewardsData::Init(const PlayerModeGameModeRewardsDataModel& model) {
  id = Text(model.Id);
  playerModeData = FindConfigured(&ConfigData::playerModesData, Text(model.PlayerModeDataId));
  gameModeConfigsDictionary.clear();
  for (const std::string& rewardsId : model.GameBoardRewardIds) {
    auto rewards = FindConfigured(&ConfigData::gameboardRewardsDataList, rewardsId);
    auto gameMode = rewards ? FindConfigured(&ConfigData::gameModesData, rewards->gameModeId) : nullptr;
    // The first rewards for a game mode win. If two ids lead to the same mode, the second is
    // reported and ignored, just like an id whose rewards or mode aren't configured.
    if (!gameMode || gameModeConfigsDictionary.Contains(gameMode))
      ReportDataError("The rewards " + id + " can't use the board rewards " + rewardsId);
    else
      gameModeConfigsDictionary[gameMode] = rewards;
  }
}

std::shared_ptr<Data> PlayerModeGameModeRewardsData::Clone() const {
  auto copy = std::static_pointer_cast<PlayerModeGameModeRewardsData>(Data::Clone());
  copy->playerModeData = playerModeData ? FindConfigured(&ConfigData::playerModesData, playerModeData->id) : nullptr;
  copy->gameModeConfigsDictionary.clear();
  // The keys are replaced as well as the values, so that a lookup with a configured game mode also
  // works in the copy. A mode that isn't configured is dropped.
  for (const auto& [mode, rewards] : gameModeConfigsDictionary)
    if (auto gameMode = FindConfigured(&ConfigData::gameModesData, mode->id))
      copy->gameModeConfigsDictionary[gameMode] = FindConfigured(&ConfigData::gameboardRewardsDataList, rewards->id);
  return copy;
}

void LudoRoomData::Init(const RoomDataModel& model) {
  RoomData::Init(model);
  playerModeGameModeRewardsDatas.clear();
  // Ids that aren't configured are left out, so the list can be shorter than the one in the model.
  for (const std::string& rewardsId : model.PlayerModeGameModeIds)
    if (auto rewards = FindConfigured(&ConfigData::playerModeGameModeRewardsDataList, rewardsId))
      playerModeGameModeRewardsDatas.push_back(rewards);
}

// RoomData::Clone has already replaced the group, keys, items and chest, so only the rewards are
// left to look up.
std::shared_ptr<Data> LudoRoomData::Clone() const {
  auto copy = std::static_pointer_cast<LudoRoomData>(RoomData::Clone());
  copy->playerModeGameModeRewardsDatas.clear();
  for (const auto& rewards : playerModeGameModeRewardsDatas)
    if (auto found = FindConfigured(&ConfigData::playerModeGameModeRewardsDataList, rewards->id))
      copy->playerModeGameModeRewardsDatas.push_back(found);
  return copy;
}

}  // namespace ludo
