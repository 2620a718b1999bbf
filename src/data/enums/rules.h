#pragma once

#include "platform/base/enum_names.h"

namespace ludo {

// Settings of a game mode's rules. The numbers are stored and sent: never change them.

enum class FirstPlayerDetectionType { Random, HighestDice };
LUDO_ENUM_NAMES(FirstPlayerDetectionType, Random, HighestDice)

enum class DicePlayType { PlayEachRoll, PlayAfterRolls };
LUDO_ENUM_NAMES(DicePlayType, PlayEachRoll, PlayAfterRolls)

enum class DynamicTileRespawnType { Default, AfterTurn, Nospawn };
LUDO_ENUM_NAMES(DynamicTileRespawnType, Default, AfterTurn, Nospawn)

enum class EarlyVictoryRuleType { Default, OneToken, TwoTokens };
LUDO_ENUM_NAMES(EarlyVictoryRuleType, Default, OneToken, TwoTokens)

// Whether in matches with one die each roll is played at once, and three sixes in a row have no penalty.
enum class AutomaticDiceType { AsConfigured, Off, On };
LUDO_ENUM_NAMES(AutomaticDiceType, AsConfigured, Off, On)

}  // namespace ludo
