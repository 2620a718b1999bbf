/*
 * Turns generated steps into experience, board rewards and race points, and a final place into a
 * chest for the local player. `ClaimRewards` looks up the tiles that the steps use and writes each
 * drawn amount back into its step, so the number travels with the step. Amounts earned during play
 * go to the room through `roomActionsHandler`, while chests go to the device's own `GameData`.
 * `UpdatePrizedPlaceRewards` must have filled the table of places before `AddPlayerPrizedPlace`
 * looks a place up.
 */
#include <algorithm>

#include "data/data_manager.h"
#include "data/enums/items.h"
#include "data/enums/match.h"
#include "data/enums/rewards.h"
#include "data/enums/tiles.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/match_rewards.h"
#include "data/records/match_start.h"
#include "data/records/user_profile.h"
#include "engine/logic/match_logic.h"
#include "engine/seats/seat.h"
#include "platform/base/random.h"

// What the seats earn: rewards during the match, written together with the step that earns them, and prizes at its end.

namespace ludo {
namespace {

// A collection reward without an item is no key. The item is tested before its type is read,
// because it can be null.
bool IsKey(const std::shared_ptr<RewardData>& reward) {
  return reward->rewardType == RewardType::Collection && reward->collectionItem && reward->collectionItem->type == CollectionItemType::Key;
}

// Changes the amount of the first reward of a chest for which `test` holds, if there is one. Puts a changed copy of that reward into the
// chest, because the original belongs to the configuration.
template <class Test>
void SetAmount(ChestData& chest, int amount, Test test) {
  auto found = std::ranges::find_if(chest.fixedRewards, test);
  if (found == chest.fixedRewards.end()) return;
  auto own = std::make_shared<RewardData>();
  own->Init(**found);
  own->rewardValue = amount;
  *found = std::move(own);
}

// Sets amounts and adds no rewards: a kind that the chest lacks stays missing. Pass a duplicated
// chest, because entries of its list are replaced.
void AdjustChest(ChestData& chest, int experience) {
  auto isOf = [](RewardType type) { return [type](const auto& reward) { return reward->rewardType == type; }; };
  SetAmount(chest, MatchLogic::ChestCoin, isOf(RewardType::Coin));
  SetAmount(chest, MatchLogic::ChestGem, isOf(RewardType::Gem));
  SetAmount(chest, experience, isOf(RewardType::Exp));
}

}  // namespace

int MatchLogic::FeeCoefficient(const Seat& seat) const {
  // The player's own stake comes from the match, because the configuration may have dropped it since.
  if (seat.IsOwner()) return GameData::Match().feeMultiplier ? GameData::Match().feeMultiplier->multiplierCoef : 1;
  // Other seats are looked up by the id of their stake. An id that the configuration doesn't list
  // gives the neutral factor 1.
  const auto& stakes = DataManager::Instance()->configData->feeMultipliersData;
  auto stake = std::ranges::find(stakes, seat.MultiplierId, [](const auto& one) { return one->id; });
  return stake == stakes.end() ? 1 : (*stake)->multiplierCoef;
}

// --- places ---

void MatchLogic::UpdatePrizedPlaceRewards() {
  // The table is rebuilt from nothing, because a later call may find fewer places and old entries
  // would otherwise remain.
  prizedPlaceRewards.clear();
  // Without board rewards the stake is ignored on purpose, so that the plain places below are used
  // and no chest is won.
  const std::shared_ptr<FeeMultiplierData> stake = gameboardRewardsData ? GameData::Match().feeMultiplier : nullptr;
  if (!stake || stake->prizedPlaceRewardsData.IsAbsent()) {
    const int places = networkGameRoomState ? networkGameRoomState->GetPrizedPlaceCount() : 1;
    // All places share this one record, so a change made through one place would show at each of
    // them.
    auto plain = std::make_shared<PrizedPlaceRewardData>(colors::White);
    for (int place = 1; place <= places; place++) prizedPlaceRewards[place] = plain;
    return;
  }
  const auto& configured = stake->prizedPlaceRewardsData.Get();
  int places = static_cast<int>(configured.size());
  // The smaller number wins: with 3 configured places and a room that awards 2, only places 1 and
  // 2 get a prize. Before the match starts there is no room to ask, and the configured number
  // stands.
  if (networkGameRoomState) places = std::min(places, networkGameRoomState->GetPrizedPlaceCount());
  // Copies, because the match has its own winner's chest and may change the contents of the others.
  for (int place = 1; place <= places; place++)
    prizedPlaceRewards[place] = std::make_shared<PrizedPlaceRewardData>(*configured[static_cast<size_t>(place - 1)]);
  // The first place takes its chest from the match's setup instead of the stake. The cast is
  // unchecked and relies on the type of setup that `MakeRules` demands.
  if (places > 0) prizedPlaceRewards[1]->Chest = std::static_pointer_cast<LudoGameLogicSetup>(logicSetup)->winnerChest;
}

void MatchLogic::AddPlayerPrizedPlace(Seat& seat, int prizedPlace) { GiveFinishReward(seat, prizedPlace); }

// Other seats, places without a prize and prizes without a chest end here. From the fourth
// finished match on, the chest is handed over unchanged. Each call that gets through appends a
// chest, so call it once for a place.
void MatchLogic::GiveFinishReward(Seat& seat, int prizedPlace) {
  const std::shared_ptr<PrizedPlaceRewardData> prize = prizedPlaceRewards.Get(prizedPlace);
  if (!seat.IsOwner() || !prize || !prize->Chest) return;
  DataManager& data = *DataManager::Instance();
  // This number already includes the match that has just ended.
  const int matches = data.Profile().finishedMatchesCount;
  // The tutorial is tested first, so its chest doesn't depend on the number of finished matches.
  if (gameInfoProvider.IsTutorialMatch()) {
    // The chest is still shared with the setup or the configuration. It must be duplicated before
    // its lists are changed, or later matches would get the changed contents.
    prize->Chest = prize->Chest->Duplicate();
    prize->Chest->additionalRewards.clear();
    std::erase_if(prize->Chest->fixedRewards, IsKey);
    AdjustChest(*prize->Chest, ChestTutorialExp);
  } else if (matches >= 1 && matches <= 3) {
    prize->Chest = prize->Chest->Duplicate();
    prize->Chest->additionalRewards.clear();
    // If there is no such item, the chest just goes without the bonus. Otherwise the first match
    // gives 2, and the second and third give 1 each.
    if (const auto penguin = data.GetTokenPenguin()) {
      auto bonus = std::make_shared<RewardData>();
      bonus->Init(penguin, matches == 1 ? FirstTrainingPenguinCount : SecondAndThirdTrainingPenguinCount);
      prize->Chest->additionalRewards.push_back(std::move(bonus));
    }
    // Only the first match also has fixed coins, gems, experience and keys. The second and third
    // keep the configured amounts.
    if (matches == 1) {
      AdjustChest(*prize->Chest, ChestExp);
      SetAmount(*prize->Chest, FirstTrainingKeysCount, IsKey);
    }
  }
  GameData::RewardData()->chests.push_back(prize->Chest);
}

// --- what steps earn ---

void MatchLogic::ClaimRewards(const Steps& steps) {
  // An amount of 0 writes nothing to the room. The empty last argument marks a reward that came
  // without a bag.
  const auto claimExperience = [&](int slotIndex, int value) {
    if (value > 0) roomActionsHandler->AddPlayerReward(slotIndex, RewardType::Exp, value, std::nullopt);
  };
  for (const auto& step : steps) {
    if (const auto* capture = dynamic_cast<const TokenCaptureStep*>(step.get())) {
      claimExperience(capture->PlayerSlotIndex, CaptureExperience());
    } else if (const auto* move = dynamic_cast<const TokenMoveStep*>(step.get())) {
      // A move caused by a capture earns no home experience, wherever it ends.
      if (move->ResultTileType == ETokenHolderType::Home && move->MoveCause != ETokenMoveCause::Capture)
        claimExperience(move->PlayerSlotIndex, HomeExperience());
    } else if (auto* use = dynamic_cast<DynamicTileUseStep*>(step.get())) {
      // The list is const, but the steps that it points to are not, so the amount can be stored in
      // the step itself. Other uses of tiles keep their value.
      if (use->Type == BoardTileActionType::BoardReward || use->Type == BoardTileActionType::LeaderboardReward)
        use->Value = ClaimTile(*use);
    }
  }
}

int MatchLogic::CaptureExperience() const {
  if (!gameboardRewardsData) return 0;
  return IsTutorialOrFirstTrainingMatch() ? CaptureExp : gameboardRewardsData->captureExpReward;
}

int MatchLogic::HomeExperience() const {
  if (!gameboardRewardsData) return 0;
  return IsTutorialOrFirstTrainingMatch() ? HomeExp : gameboardRewardsData->homeEntryExpReward;
}

int MatchLogic::ClaimTile(const DynamicTileUseStep& step) {
  const Seat* seat = SeatAt(step.PlayerSlotIndex);
  // The list is kept in a local variable because `tile` points into it until the end of the
  // method.
  const auto tiles = networkGameRoomState->GetAllDynamicTiles();
  const auto tile = std::ranges::find_if(tiles, [&](const auto& one) { return one->IsSamePlace({step.PositionId, step.TileType}); });
  if (!seat || tile == tiles.end()) return 0;
  // The kind of reward comes from the tile's record on the board, not from the step. A tile that
  // is neither kind earns 0.
  if (const auto* reward = dynamic_cast<const BoardRewardData*>(tile->get())) return ClaimBoardReward(*seat, reward->RewardType);
  return dynamic_cast<const LeaderboardRewardTileData*>(tile->get()) ? ClaimLeaderboardReward(*seat) : 0;
}

int MatchLogic::ClaimBoardReward(const Seat& seat, RewardType type) {
  if (!gameboardRewardsData) return 0;
  const auto& kinds = gameboardRewardsData->GameBoardRewards;
  const auto kind = std::ranges::find(kinds, type, [](const auto& one) { return one->RewardType; });
  if (kind == kinds.end()) return 0;
  // The upper bound is passed as one more than the largest amount: for 5 to 10 the call gets 5 and
  // 11, so that 10 can still be drawn.
  int value = Random::Int((*kind)->MinValue, (*kind)->MaxValue + 1);
  if (type == RewardType::Exp && isFirstMatch) value = FirstTrainingGameBoardRewardExp;
  roomActionsHandler->AddPlayerReward(seat.SlotIndex, type, value, type);
  return value;
}

// Only the player's own points count, and only while the race goes on: it may have ended during the match.
int MatchLogic::ClaimLeaderboardReward(const Seat& seat) {
  if (!seat.IsOwner() || !leaderboardObjectiveData) return 0;
  // The amount is drawn and returned even if the race no longer takes the item. Then the step
  // still carries a number, but the seat is credited with nothing.
  const int value = Random::Int(leaderboardObjectiveData->MinValue, leaderboardObjectiveData->MaxValue + 1);
  if (TakeRaceItem()) roomActionsHandler->AddPlayerReward(seat.SlotIndex, RewardType::EventCurrency, value, RewardType::EventCurrency);
  return value;
}

// Race points have their own limit and are answered first. For the other kinds the larger of two
// limits counts: if the match names 50 and the configuration 40, the result is 50.
int MatchLogic::MostOnBoard(RewardType type) const {
  if (type == RewardType::EventCurrency) return leaderboardObjectiveData ? leaderboardObjectiveData->MaxValue : 0;
  const LudoGameStartData& match = GameData::Match();
  const int known = type == RewardType::Coin  ? match.mostCoinsOnBoard
                    : type == RewardType::Exp ? match.mostExpOnBoard
                    : type == RewardType::Gem ? match.mostGemsOnBoard
                                              : 0;
  return gameboardRewardsData ? std::max(known, gameboardRewardsData->Most(type)) : known;
}

}  // namespace ludo
