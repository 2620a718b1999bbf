#pragma once

#include "platform/base/enum_names.h"

namespace ludo {

// Collectibles. The numbers are stored and sent: never change them.

enum class CollectionItemType { Key, Dice, Token, Emoji };
LUDO_ENUM_NAMES(CollectionItemType, Key, Dice, Token, Emoji)

enum class CollectionItemState { Acquired, ReadyToClaim, Unlocked, Locked };
LUDO_ENUM_NAMES(CollectionItemState, Acquired, ReadyToClaim, Unlocked, Locked)

enum class Rarity { Common, Uncommon, Rare, Epic, Legendary };
LUDO_ENUM_NAMES(Rarity, Common, Uncommon, Rare, Epic, Legendary)

}  // namespace ludo
