#pragma once

#include "match_ui/dice/dice_result_item.h"
#include "match_ui/dice/player_dice_container.h"

namespace ludo {

// Builds the dice of the player panels.
enum class DiceStripKind { Rolled, Watched };  // the dice that the user rolls; the dice of the other players

PlayerDiceContainer& BuildDiceStrip(SceneObject& parent, DiceStripKind kind);
DiceItem& BuildDie(SceneObject& parent, float size);
DiceResultItem& BuildDiceResult(SceneObject& parent);

}  // namespace ludo
