#pragma once

#include <cstdint>

#include "platform/base/enum_names.h"

namespace ludo {

// Kinds of match records and steps. The numbers travel between players: never change them. A value that comes from a room may be no member
// at all, so every switch over them needs a default.

enum class ETokenHolderType : uint8_t { Normal, Finish, Home, Yard };
LUDO_ENUM_NAMES(ETokenHolderType, Normal, Finish, Home, Yard)

enum class DiceType { Default, Golden, Rainbow };
LUDO_ENUM_NAMES(DiceType, Default, Golden, Rainbow)

enum class ERollType { NewRoll, After6, AfterCapture, AfterHome, Reroll, SilverDice };
LUDO_ENUM_NAMES(ERollType, NewRoll, After6, AfterCapture, AfterHome, Reroll, SilverDice)

enum class ETokenMoveType { Normal, Rocket, Arrow, Straight };
LUDO_ENUM_NAMES(ETokenMoveType, Normal, Rocket, Arrow, Straight)

enum class ETokenMoveCause { Choose, Capture, FunctionalTile };
LUDO_ENUM_NAMES(ETokenMoveCause, Choose, Capture, FunctionalTile)

enum class ERubberBandingType : uint8_t { Off, Positive, Negative };
LUDO_ENUM_NAMES(ERubberBandingType, Off, Positive, Negative)

enum class ELudoMoveType { NoMove, DiceRoll, TokenMove };
LUDO_ENUM_NAMES(ELudoMoveType, NoMove, DiceRoll, TokenMove)

enum class EHintType { NoHint, Capture, SafeSpot, SilverDice, GoHome };
LUDO_ENUM_NAMES(EHintType, NoHint, Capture, SafeSpot, SilverDice, GoHome)

enum class EPlayerType { Human, AI, Multiplayer };
LUDO_ENUM_NAMES(EPlayerType, Human, AI, Multiplayer)

}  // namespace ludo
