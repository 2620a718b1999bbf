#pragma once

#include "match_ui/dice/dice_result_item.h"
#include "match_ui/dice/player_dice_container.h"

namespace ludo {

// What the dice of the player panels look like.
enum class DiceStripKind { Rolled, Watched };  // the player's own dice; those of the others

PlayerDiceContainer& BuildDiceStrip(SceneObject& parent, DiceStripKind kind);
DiceItem& BuildDie(SceneObject& parent, float size);
DiceResultItem& BuildDiceResult(SceneObject& parent);

}  // namespace ludo
