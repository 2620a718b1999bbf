#pragma once

#include "match/items/item_effect.h"

// How the items of the board glitter, burst, fly and arrive: the particles of `assets/effects/items`, their colours and their times.
namespace ludo::item_look {

// Each of these adds the effects to an item's object, with the templates for the burst and the flight that come later.
BoardRewardItemEffect& AddRewardEffect(SceneObject& item, ItemFloating& icon);
BoardRewardItemEffect& AddBonusEffect(SceneObject& item, ItemFloating& icon);
LBGameBoardItemEffect& AddRaceEffect(SceneObject& item, ItemFloating& icon);

// The parts of a reward's flight. Tokens use them too, for the rewards that they earn.
enum class Flight { Own, Opponent, OwnBonus, OpponentBonus };
Template<BoardRewardItemFly> RewardFly(Flight flight);
Template<BoardRewardItemReceived> RewardLabel();
// The effects when a reward arrives. The index is the value of the `RewardType`.
std::vector<EffectTemplate> RewardArrivals();

}  // namespace ludo::item_look
