#pragma once

#include "match/items/item_effect.h"

// How the items of the board glitter, burst, fly and arrive: the particles of `assets/effects/items`, their colours and their times.
namespace ludo::item_look {

// Give the object of an item its effect, with everything that this needs later.
BoardRewardItemEffect& AddRewardEffect(SceneObject& item, ItemFloating& icon);
BoardRewardItemEffect& AddBonusEffect(SceneObject& item, ItemFloating& icon);
LBGameBoardItemEffect& AddRaceEffect(SceneObject& item, ItemFloating& icon);

// The pieces of a reward's flight, which tokens use too for what they earn.
enum class Flight { Own, Opponent, OwnBonus, OpponentBonus };
Template<BoardRewardItemFly> RewardFly(Flight flight);
Template<BoardRewardItemReceived> RewardLabel();
// By the value of the reward type.
std::vector<EffectTemplate> RewardArrivals();

}  // namespace ludo::item_look
