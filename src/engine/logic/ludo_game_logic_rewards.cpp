/*
 * Works out what a seat earns and shows it, as two separate passes. ClaimRewards goes through the
 * generated steps, credits experience and tile rewards through the room's handler and writes each
 * claimed tile value into its step; the methods for captures, home entries and taken items then
 * fly the matching effects. Chests go another way: UpdatePrizedPlaceRewards fills
 * prizedPlaceRewards, and AddPlayerPrizedPlace later takes a chest from there and hands it to
 * GameData. The room and its handler must be bound before steps are claimed, because the claiming
 * methods use both without a test.
 */
#include "core/managers/sound_manager.h"
#include "core/singletons/coroutine_runner.h"
#include "data/data_manager.h"
#include "data/enums/items.h"
#include "data/enums/match.h"
#include "data/enums/rewards.h"
#include "data/enums/tiles.h"
#include "data/game_data.h"
#include "data/records/config_data.h"
#include "data/records/match_rewards.h"
#include "data/records/match_start.h"
#include "data/records/user_data.h"
#include "engine/logic/ludo_game_logic.h"
#include "engine/seats/ludo_player.h"
#include "engine/seats/seat_reports.h"
#include "lobby/leaderboard/leader_board_manager.h"
#include "lobby/tutorial/tutorial_manager.h"
#include "match/board/board_item.h"
#include "match/board/ludo_board.h"
#include "platform/base/random.h"

namespace ludo {
namespace {

// A collection reward may come without an item, so the pointer is tested before its type is read.
bool IsKey(const std::shared_ptr<RewardData>& reward) {
  return reward->rewardType == RewardType::Collection && reward->collectionItem && reward->collectionItem->type == CollectionItemType::Key;
}

// Changes the amount of the first reward of a chest for which `test` holds, if there is one. The chest gets a reward of its own for it,
// because it shares its rewards with the configuration.
template <class Test>
void SetAmount(ChestData& chest, int amount, Test test) {
  // Only the first match is changed; a chest without such a reward stays as it is, and none is
  // added.
  auto found = std::ranges::find_if(chest.fixedRewards, test);
  if (found == chest.fixedRewards.end()) return;
  auto own = std::make_shared<RewardData>();
  // The whole reward is copied first and the amount set after it, since Init would otherwise
  // overwrite the new amount.
  own->Init(**found);
  own->rewardValue = amount;
  *found = std::move(own);
}

// Sets coins to 1000, gems to 0 and experience to the given value, each only where the chest
// already has a reward of that kind. The chest must be a duplicate by now: SetAmount swaps entries
// in its list, which would otherwise change a chest that the setup still holds.
void AdjustChest(ChestData& chest, int experience) {
  auto isOf = [](RewardType type) { return [type](const auto& reward) { return reward->rewardType == type; }; };
  SetAmount(chest, LudoGameLogic::ChestCoin, isOf(RewardType::Coin));
  SetAmount(chest, LudoGameLogic::ChestGem, isOf(RewardType::Gem));
  SetAmount(chest, experience, isOf(RewardType::Exp));
}

}  // namespace

// How many times over the stake of this seat counts. The device's own player is looked up by the
// stake of the match, another seat by the id it carries. An id that is not in the configuration
// gives 1, so products with this factor keep their plain value.
int LudoGameLogic::FeeCoefficient(const LudoPlayer& player) const {
  const auto& stakes = DataManager::Instance()->configData->feeMultipliersData;
  const std::string id = player.IsOwner() ? GameData::Match().FeeMultiplierId() : player.MultiplierId;
  auto stake = std::ranges::find(stakes, id, [](const auto& one) { return one->id; });
  return stake == stakes.end() ? 1 : (*stake)->multiplierCoef;
}

// --- places ---

void LudoGameLogic::UpdatePrizedPlaceRewards() {
  // Starts from nothing on each call, so places beyond a reduced count do not linger from an
  // earlier call.
  prizedPlaceRewards.clear();
  const std::shared_ptr<FeeMultiplierData> stake = gameboardRewardsData ? GameData::Match().feeMultiplier : nullptr;
  if (!stake || stake->prizedPlaceRewardsData.IsAbsent()) {
    // Before a room is bound one place is assumed. These places share a single reward object, so a
    // change made through one of them would show in all.
    const int places = networkGameRoomState ? networkGameRoomState->GetPrizedPlaceCount() : 1;
    auto plain = std::make_shared<PrizedPlaceRewardData>(colors::White);
    for (int place = 1; place <= places; place++) prizedPlaceRewards[place] = plain;
    return;
  }
  const auto& configured = stake->prizedPlaceRewardsData.Get();
  int places = static_cast<int>(configured.size());
  // The smaller count wins: with three configured places and a room that rewards two, only places
  // 1 and 2 are filled. The configured list counts from 0 and the places from 1, hence the shift
  // in the loop below.
  if (networkGameRoomState) places = std::min(places, networkGameRoomState->GetPrizedPlaceCount());
  // Copies, because the match has its own winner's chest and may change what is in the others.
  for (int place = 1; place <= places; place++)
    prizedPlaceRewards[place] = std::make_shared<PrizedPlaceRewardData>(*configured[static_cast<size_t>(place - 1)]);
  // This is the setup's own chest and not a copy, which is why GiveFinishReward duplicates it
  // before changing anything.
  if (places > 0) prizedPlaceRewards[1]->Chest = std::static_pointer_cast<LudoGameLogicSetup>(logicSetup)->winnerChest;
}

void LudoGameLogic::AddPlayerPrizedPlace(LudoPlayer& ludoPlayer, int prizedPlace) { GiveFinishReward(ludoPlayer, prizedPlace); }

// Puts the chest of a place into the user's match rewards. Seats of other players, places without
// a reward and rewards without a chest are passed over. The tutorial is tested first, so the count
// of finished matches does not matter there; from the fourth match on the chest goes out as
// configured.
void LudoGameLogic::GiveFinishReward(LudoPlayer& ludoPlayer, int prizedPlace) {
  const std::shared_ptr<PrizedPlaceRewardData> prize = prizedPlaceRewards.Get(prizedPlace);
  if (!ludoPlayer.IsOwner() || !prize || !prize->Chest) return;
  DataManager& data = *DataManager::Instance();
  // The match that has just ended is counted by now.
  const int matches = data.userData->finishedMatchesCount;
  if (gameInfoProvider.IsTutorialMatch()) {
    // The duplicate replaces the chest in prizedPlaceRewards too, so whoever reads the prizes
    // afterwards sees the same contents that the user is given.
    prize->Chest = prize->Chest->Duplicate();
    prize->Chest->additionalRewards.clear();
    std::erase_if(prize->Chest->fixedRewards, IsKey);
    AdjustChest(*prize->Chest, ChestTutorialExp);
  } else if (matches >= 1 && matches <= 3) {
    prize->Chest = prize->Chest->Duplicate();
    prize->Chest->additionalRewards.clear();
    if (const auto penguin = data.GetTokenPenguin()) {
      auto bonus = std::make_shared<RewardData>();
      // After the first match the bonus is 2, after the second and the third 1 each. It is added
      // after the list was cleared, so it is the only additional reward.
      bonus->Init(penguin, matches == 1 ? FirstTrainingPenguinCount : SecondAndThirdTrainingPenguinCount);
      prize->Chest->additionalRewards.push_back(std::move(bonus));
    }
    // Only the first match has its fixed amounts overridden, with 15 experience against 5 in the
    // tutorial. A key is kept here and set to 1, whereas the tutorial removes it.
    if (matches == 1) {
      AdjustChest(*prize->Chest, ChestExp);
      SetAmount(*prize->Chest, FirstTrainingKeysCount, IsKey);
    }
  }
  GameData::RewardData()->chests.push_back(prize->Chest);
}

// --- what steps earn ---

void LudoGameLogic::ClaimRewards(const Steps& steps) {
  const auto claimExperience = [&](int slotIndex, int value) {
    // A value of 0, as in a match without rewards on the way, sends nothing to the room.
    if (value > 0) roomActionsHandler->AddPlayerReward(slotIndex, RewardType::Exp, value, std::nullopt);
  };
  for (const auto& step : steps) {
    if (const auto* capture = dynamic_cast<const TokenCaptureStep*>(step.get())) {
      claimExperience(capture->PlayerSlotIndex, CaptureExperience());
    } else if (const auto* move = dynamic_cast<const TokenMoveStep*>(step.get())) {
      // A token that gets home because of a capture earns no home experience; the capture step
      // itself has earned its own. PlayerTokenFinished follows the same rule for the effect.
      if (move->ResultTileType == ETokenHolderType::Home && move->MoveCause != ETokenMoveCause::Capture)
        claimExperience(move->PlayerSlotIndex, HomeExperience());
    } else if (auto* use = dynamic_cast<DynamicTileUseStep*>(step.get())) {
      // The value is rolled once here and stored in the step, so later users of the step read the
      // same amount instead of rolling again. The list is const, but the steps it points to can be
      // changed.
      if (use->Type == BoardTileActionType::BoardReward || use->Type == BoardTileActionType::LeaderboardReward)
        use->Value = ClaimTile(*use);
    }
  }
}

// Used both for crediting in ClaimRewards and for the effect in PlayerCaptured, so change the
// amount here and not in one of them.
int LudoGameLogic::CaptureExperience() const {
  if (!gameboardRewardsData) return 0;
  return IsTutorialOrFirstTrainingMatch() ? CaptureExp : gameboardRewardsData->captureExpReward;
}

int LudoGameLogic::HomeExperience() const {
  if (!gameboardRewardsData) return 0;
  return IsTutorialOrFirstTrainingMatch() ? HomeExp : gameboardRewardsData->homeEntryExpReward;
}

// Finds the tile by its place in the room's list and rolls by the kind of tile. An unknown seat, a
// place without a tile or a tile of another kind gives 0.
int LudoGameLogic::ClaimTile(const DynamicTileUseStep& step) {
  const LudoPlayer* player = GetPlayerBySlotId(step.PlayerSlotIndex);
  const auto tiles = networkGameRoomState->GetAllDynamicTiles();
  const auto tile = std::ranges::find_if(tiles, [&](const auto& one) { return one->IsSamePlace({step.PositionId, step.TileType}); });
  if (!player || tile == tiles.end()) return 0;
  if (const auto* reward = dynamic_cast<const BoardRewardData*>(tile->get())) return ClaimBoardReward(*player, reward->RewardType);
  return dynamic_cast<const LeaderboardRewardTileData*>(tile->get()) ? ClaimLeaderboardReward(*player) : 0;
}

int LudoGameLogic::ClaimBoardReward(const LudoPlayer& player, RewardType type) {
  if (!gameboardRewardsData) return 0;
  const auto& kinds = gameboardRewardsData->GameBoardRewards;
  const auto kind = std::ranges::find(kinds, type, [](const auto& one) { return one->RewardType; });
  if (kind == kinds.end()) return 0;
  int value = Random::Int((*kind)->MinValue, (*kind)->MaxValue + 1);
  TutorialManager* tutorial = TutorialManager::Instance();
  // The fixed amount replaces the roll before the room is told, so the credited and the returned
  // value agree.
  if (type == RewardType::Exp && tutorial && tutorial->IsFirstTrainingMatch()) value = FirstTrainingGameBoardRewardExp;
  roomActionsHandler->AddPlayerReward(player.SlotIndex, type, value, type);
  return value;
}

// Only the player's own points count, and only while the race goes on: it may have ended during the match.
int LudoGameLogic::ClaimLeaderboardReward(const LudoPlayer& player) {
  if (!player.IsOwner() || !leaderboardObjectiveData) return 0;
  // Rolled even when there is no race manager; the value is then returned without any score being
  // changed.
  const int value = Random::Int(leaderboardObjectiveData->MinValue, leaderboardObjectiveData->MaxValue + 1);
  LeaderBoardManager* race = LeaderBoardManager::Instance();
  if (!race) return value;
  if (race->IsPlayerRacing())
    roomActionsHandler->AddPlayerReward(player.SlotIndex, RewardType::EventCurrency, value, RewardType::EventCurrency);
  // The room gets the plain value and the race the multiplied one: a value of 3 at a coefficient
  // of 2 makes 6 points. The old score has to be read before the update, or the test for the first
  // points could not see the 0.
  const int points = value * FeeCoefficient(player), scoreBefore = race->GetUserScore();
  race->UpdateOwnerScore(points);
  race->CollectedObjectivePerGame++;
  if (scoreBefore == 0 && points >= 1) DataManager::Instance()->userData->LeaderboardFirstObjectiveClaimed = true;
  DataManager::Instance()->SaveUserData();  // the room knows that they are taken, and gives them once
  return value;
}

// --- captures and home entries, as they are seen ---

void LudoGameLogic::ShowExperience(LudoPlayer& player, Token& token, int value) {
  if (value > 0)
    token.Effects().CreateFlyEffect(!player.IsOwner(), RewardType::Exp, value, FeeCoefficient(player), player.AvatarImageTransform(),
                                    player.AvatarAnimator());
}

// Opens the home first and refreshes the board view last, so the view is drawn up with the home
// already open. A token that is not found costs only the arrow handling and the effect.
void LudoGameLogic::PlayerCaptured(LudoPlayer& player, int tokenId) {
  player.OpenHome();
  Token* token = player.GetTokenById(tokenId);
  if (token) {
    ArrowsRule->OnCapture(player, *token);
    ShowExperience(player, *token, CaptureExperience());
  }
  SceneCoroutineRunner* runner = gameInfoProvider.IsTutorialMatch() ? SceneCoroutineRunner::Instance() : nullptr;
  if (!runner) return TokenPathDeterminationRule->UpdateBoardViewForPlayer(player);
  // The lambda keeps its own shared pointer to the rule, which therefore stays alive through the 3
  // seconds of waiting even if the logic lets go of it.
  const Callback<void()> refresh(&player, [&player, rule = TokenPathDeterminationRule] { rule->UpdateBoardViewForPlayer(player); });
  runner->StartRoutine(WaitDelay(TutorialBoardUpdateAfterCaptureDelay, refresh));
}

// Plays the entry effect for any token found, and the finish effect as well when its effects are
// marked as on the last flight.
void LudoGameLogic::PlayerTokenFinished(LudoPlayer& player, int tokenId, bool captureToHome) {
  Token* token = player.GetTokenById(tokenId);
  if (!token) return;
  token->Effects().PlayEnterHomeEffect(player.IsOwner());
  if (token->Effects().isLastFlight) token->Effects().PlayFinishEffect();
  if (!captureToHome) ShowExperience(player, *token, HomeExperience());
}

// --- items on the board ---

int LudoGameLogic::MostOnBoard(RewardType type) const {
  // Event currency is bounded by the race objective alone; the match's figures and the board
  // configuration have no say in it.
  if (type == RewardType::EventCurrency) return leaderboardObjectiveData ? leaderboardObjectiveData->MaxValue : 0;
  const LudoGameStartData& match = GameData::Match();
  const int known = type == RewardType::Coin  ? match.mostCoinsOnBoard
                    : type == RewardType::Exp ? match.mostExpOnBoard
                    : type == RewardType::Gem ? match.mostGemsOnBoard
                                              : 0;
  // The larger of the two figures counts: 40 known from the match and 50 from the configuration
  // give 50.
  return gameboardRewardsData ? std::max(known, gameboardRewardsData->Most(type)) : known;
}

void LudoGameLogic::HandleLBGameBoardRewardItemTaking(LudoPlayer& ludoPlayer, BoardTile& tile, int value) {
  if (auto* item = tile.ActionObject ? tile.ActionObject->GetInChildren<LBGameBoardItem>() : nullptr)
    item->RemoveFromBoard(!ludoPlayer.IsOwner(), value, FeeCoefficient(ludoPlayer), ludoPlayer.AvatarImageTransform(),
                          ludoPlayer.AvatarAnimator());
}

// Without an item on the tile nothing happens, not even the sound. A silver die flies to the
// seat's last dice container, anything else to the avatar.
void LudoGameLogic::HandleBoardRewardItemTaking(LudoPlayer& ludoPlayer, BoardTile& tile, BoardTileActionType stepType, int rewardValue) {
  auto* item = tile.ActionObject ? tile.ActionObject->GetInChildren<BoardRewardItem>() : nullptr;
  if (!item) return;
  const bool isSilverDice = stepType == BoardTileActionType::SilverDice;
  if (isSilverDice) seat_reports::PlaySound(SoundManager::ClaimSilverDieSoundID);
  item->RemoveFromBoard(!ludoPlayer.IsOwner(), rewardValue, FeeCoefficient(ludoPlayer),
                        isSilverDice ? ludoPlayer.LastDiceContainerTransform() : ludoPlayer.AvatarImageTransform(),
                        ludoPlayer.AvatarAnimator(), {&ludoPlayer, &LudoPlayer::BoardBonusPicked});
}

}  // namespace ludo
