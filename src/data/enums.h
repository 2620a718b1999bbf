#pragma once

#include "platform/base/enum_names.h"

namespace ludo {

// What the game's records share. The numbers are stored and sent: never change them.

enum class RewardType { Coin, Gem, Exp, Collection, None, EventCurrency };
LUDO_ENUM_NAMES(RewardType, Coin, Gem, Exp, Collection, None, EventCurrency)

enum class CollectionItemType { Key, Dice, Token, Emoji };
LUDO_ENUM_NAMES(CollectionItemType, Key, Dice, Token, Emoji)

enum class CollectionItemState { Acquired, ReadyToClaim, Unlocked, Locked };
LUDO_ENUM_NAMES(CollectionItemState, Acquired, ReadyToClaim, Unlocked, Locked)

enum class Rarity { Common, Uncommon, Rare, Epic, Legendary };
LUDO_ENUM_NAMES(Rarity, Common, Uncommon, Rare, Epic, Legendary)

enum class EGameType { Tutorial, Training, Multiplayer, MultiplayerWithFriends, MultiplayerLocal, VersusAI };
LUDO_ENUM_NAMES(EGameType, Tutorial, Training, Multiplayer, MultiplayerWithFriends, MultiplayerLocal, VersusAI)

enum class PlayerModeType { TwoPlayer, FourPlayers, Teams, Friends, Bots, Local };
LUDO_ENUM_NAMES(PlayerModeType, TwoPlayer, FourPlayers, Teams, Friends, Bots, Local)

enum class PlayerModeGroup { Default, FriendsAndLocal };
LUDO_ENUM_NAMES(PlayerModeGroup, Default, FriendsAndLocal)

enum class GameModeType : uint8_t { Quick, Classic, Zumvek };
LUDO_ENUM_NAMES(GameModeType, Quick, Classic, Zumvek)

enum class EObjectiveType { LeaderBoardReward, None };
LUDO_ENUM_NAMES(EObjectiveType, LeaderBoardReward, None)

enum class EBotPersonalityType { Silent, Passive, Normal, Responsive, Spammy };
LUDO_ENUM_NAMES(EBotPersonalityType, Silent, Passive, Normal, Responsive, Spammy)

enum class ChatMessageType { Custom, Emoji, QuickText };
LUDO_ENUM_NAMES(ChatMessageType, Custom, Emoji, QuickText)

}  // namespace ludo
