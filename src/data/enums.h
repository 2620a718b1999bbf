/*
 * Defines the enums that records, rules and matches share, each followed by a list that repeats
 * its values in the same order. No number is written out, so a value's position is its number. A
 * new value therefore belongs at the end of its enum and of its list; inserting or reordering
 * would change the meaning of stored numbers.
 */
#pragma once

#include "platform/base/enum_names.h"

namespace ludo {

// What the game's records share. The numbers are stored and sent: never change them.

enum class RewardType { Coin, Gem, Exp, Collection, None, EventCurrency };
// None is 4 here, not 0, so a zero-initialized reward type means Coin.
LUDO_ENUM_NAMES(RewardType, Coin, Gem, Exp, Collection, None, EventCurrency)

enum class CollectionItemType { Key, Dice, Token, Emoji };
LUDO_ENUM_NAMES(CollectionItemType, Key, Dice, Token, Emoji)

enum class CollectionItemState { Acquired, ReadyToClaim, Unlocked, Locked };
LUDO_ENUM_NAMES(CollectionItemState, Acquired, ReadyToClaim, Unlocked, Locked)

enum class Rarity { Common, Uncommon, Rare, Epic, Legendary };
LUDO_ENUM_NAMES(Rarity, Common, Uncommon, Rare, Epic, Legendary)

enum class EGameType { Tutorial, Training, Multiplayer, MultiplayerWithFriends, MultiplayerLocal, VersusAI };
// DescribeMatch stores this number: a match against chosen bots is saved as 5, VersusAI.
LUDO_ENUM_NAMES(EGameType, Tutorial, Training, Multiplayer, MultiplayerWithFriends, MultiplayerLocal, VersusAI)

enum class PlayerModeType { TwoPlayer, FourPlayers, Teams, Friends, Bots, Local };
// TwoPlayer is 0 and thus what PlayerModeType() gives when a match is set up without a player
// mode.
LUDO_ENUM_NAMES(PlayerModeType, TwoPlayer, FourPlayers, Teams, Friends, Bots, Local)

enum class PlayerModeGroup { Default, FriendsAndLocal };
LUDO_ENUM_NAMES(PlayerModeGroup, Default, FriendsAndLocal)

enum class GameModeType : uint8_t { Quick, Classic, Zumvek };
// This type takes one byte, unlike the other enums here, which have the size of int.
LUDO_ENUM_NAMES(GameModeType, Quick, Classic, Zumvek)

enum class EObjectiveType { LeaderBoardReward, None };
// Zero is the race objective and not None, so the absence of an objective has to be set
// explicitly.
LUDO_ENUM_NAMES(EObjectiveType, LeaderBoardReward, None)

enum class EBotPersonalityType { Silent, Passive, Normal, Responsive, Spammy };
LUDO_ENUM_NAMES(EBotPersonalityType, Silent, Passive, Normal, Responsive, Spammy)

enum class ChatMessageType { Custom, Emoji, QuickText };
LUDO_ENUM_NAMES(ChatMessageType, Custom, Emoji, QuickText)

enum class EBotReactionCategoryType {
  // Counting starts at 0 here and ends with 8 for OpportunityForBot.
  Greeting,
  PlayFast,
  CapturesByEnemy,
  CapturesByBot,
  LuckyEnemy,
  LuckyBot,
  ResponseToPlayer,
  OpportunityForEnemy,
  OpportunityForBot
};
LUDO_ENUM_NAMES(EBotReactionCategoryType, Greeting, PlayFast, CapturesByEnemy, CapturesByBot, LuckyEnemy, LuckyBot, ResponseToPlayer,
                OpportunityForEnemy, OpportunityForBot)

enum class EBotReactionContentType { Emoji, CustomText };
LUDO_ENUM_NAMES(EBotReactionContentType, Emoji, CustomText)

enum class EGamePlayGoalsType { Capture, GoHome };
LUDO_ENUM_NAMES(EGamePlayGoalsType, Capture, GoHome)

enum class BoardPartPositionType { BottomLeft, TopLeft, TopRight, BottomRight };
LUDO_ENUM_NAMES(BoardPartPositionType, BottomLeft, TopLeft, TopRight, BottomRight)

enum class FirstPlayerDetectionType { Random, HighestDice };
LUDO_ENUM_NAMES(FirstPlayerDetectionType, Random, HighestDice)

enum class DicePlayType { PlayEachRoll, PlayAfterRolls };
LUDO_ENUM_NAMES(DicePlayType, PlayEachRoll, PlayAfterRolls)

enum class DynamicTileRespawnType { Default, AfterTurn, Nospawn };
LUDO_ENUM_NAMES(DynamicTileRespawnType, Default, AfterTurn, Nospawn)

enum class EarlyVictoryRuleType { Default, OneToken, TwoTokens };
LUDO_ENUM_NAMES(EarlyVictoryRuleType, Default, OneToken, TwoTokens)

// The artwork of a race; each new race takes the next.
enum class ELeaderBoardType { TropicalAdventure, DroneRace, DiveChampions, AcrossSahara, UpUpAndAway };
// New artwork goes at the end, so that a stored race keeps its look.
LUDO_ENUM_NAMES(ELeaderBoardType, TropicalAdventure, DroneRace, DiveChampions, AcrossSahara, UpUpAndAway)

}  // namespace ludo
